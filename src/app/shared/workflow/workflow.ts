import { Id } from '../../core/id';
import type { Path } from '../../services/api';

interface Named {
  id: Id;
  label: string;
}
export const Verdict = { agreed: 1, declined: 2 } as const;
export type Verdict = (typeof Verdict)[keyof typeof Verdict];

/** How far a record has come that is approved level by level. Up to `withdrawn` its creator works on it. */
export const ApprovalStatus = { created: 0, declined: 1, withdrawn: 2, onHold: 4, inApproval: 5, approved: 6, cancelled: 9 } as const;

/** A level that was signed. */
export interface WorkflowSignature {
  level: number;
  name: string;
  employee_id: Id | null;
  /** Code and name of the signer. */
  added_by: string;
  added_time: string;
  remarks: string;
  result: Verdict;
}
export interface WorkflowHistoryEntry extends Omit<WorkflowSignature, 'employee_id'> {
  /** Signed, handed to a colleague, or withdrawn by the creator. */
  type: 'signature' | 'transfer' | 'return';
  transfer_to: string;
}
/** One level of an approval. */
export interface WorkflowStep {
  level: number;
  name: string;
  /** Members of these roles may become validators; without roles everybody may. */
  roles: Named[];
  /** The validators. */
  employees: Named[];
  employees_id: Id[];
  signatures: WorkflowSignature[];
}
export interface ApprovalWorkflow {
  /** The level whose validators sign now. */
  state: { next_level: number };
  list: WorkflowSignature[];
  steps: WorkflowStep[];
  history: WorkflowHistoryEntry[];
}

/** What a validator types where the customer asks for a signature; empty texts elsewhere. */
export interface ElectronicSignature {
  login: string;
  password: string;
}
export interface SignedStep extends WorkflowStep {
  role_ids: string;
  role_names: string;
  result: Verdict;
  remarks: string;
  esignature: ElectronicSignature;
}

/** What the approval needs to know of the record that is being decided. */
export interface ApprovedRecord {
  id: Id;
  code: Id;
  /** An `ApprovalStatus`. */
  status: number;
  added_by_id: Id | null;
  /** Made ready by `prepared`. */
  workflow?: ApprovalWorkflow;
}
/** How the approval of a record is written. */
export interface Approval {
  /** Validators are added and removed below this address. */
  validators: Path;
  /** The customer's setting that tells whether validators have to sign. */
  signature_id: number;
  /** The number of the record's page at the server. Without it no level can be handed to a colleague. */
  page_id?: number;
  sign(step: SignedStep): Promise<unknown>;
}

export const noWorkflow = (): ApprovalWorkflow => ({ state: { next_level: 0 }, list: [], steps: [], history: [] });

export function prepared(received?: ApprovalWorkflow | null): ApprovalWorkflow {
  const workflow = { ...noWorkflow(), ...received };
  const back = workflow.state.next_level === 1; // back at the start, earlier signatures don't count
  const steps = workflow.steps.map((step) => (back ? { ...step, signatures: [] } : step));
  return { ...workflow, steps };
}

/** The roles of a step as texts. */
export const rolesOf = ({ roles }: WorkflowStep) => ({
  role_ids: roles.map(({ id }) => id).join(','),
  role_names: roles.map(({ label }) => label).join(', '),
});

const same = (a: unknown, b: unknown) => String(a) === String(b);
const isValidator = ({ employees_id }: WorkflowStep, user: Id) => employees_id.some((id) => same(id, user));
const hasAgreed = ({ signatures }: WorkflowStep, user: Id) =>
  signatures.some(({ employee_id, result }) => same(employee_id, user) && result === Verdict.agreed);

/** Nobody agrees twice with a level, except with the first one. */
export const canSign = ({ status, workflow }: ApprovedRecord, step: WorkflowStep, user: Id): boolean =>
  status === ApprovalStatus.inApproval &&
  step.level === workflow!.state.next_level &&
  isValidator(step, user) &&
  (step.level === 1 || !hasAgreed(step, user));

/** The present level and later ones can be handed to a colleague. */
export const canTransfer = (step: WorkflowStep, status: number, next_level: number, user: Id): boolean =>
  status === ApprovalStatus.inApproval && step.level !== 1 && step.level >= next_level && isValidator(step, user) && !hasAgreed(step, user);

/** The creator chooses the validators of all levels but the first, whose validators the server gives. */
export const canChooseValidators = ({ status, added_by_id }: ApprovedRecord, step: WorkflowStep, user: Id): boolean =>
  same(added_by_id, user) && step.level !== 1 && status <= ApprovalStatus.withdrawn;

export const LEVEL_WITHOUT_PEOPLE = '部分审批层级未添加人员，请确认\nWORKFLOW_P.LEVEL_WITHOUT_PEOPLE';
export const everyStepHasValidators = (workflow = noWorkflow()): boolean => workflow.steps.every(({ employees }) => employees.length > 0);
