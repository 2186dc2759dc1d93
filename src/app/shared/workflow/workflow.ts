import { Id } from '../../core/id';
import type { Path } from '../../services/api';

interface Named {
  id: Id;
  label: string;
}
/** 1 agreed, 2 declined */
export type Verdict = 1 | 2;

/** A level that was signed. */
export interface WorkflowSignature {
  level: number;
  name: string;
  employee_id: Id | null;
  /** Code and name. */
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
  /** Whose members may become validators; none: everybody. */
  roles?: Named[];
  /** Its validators. */
  employees: Named[];
  employees_id: Id[];
  signatures: WorkflowSignature[];
  role_ids?: string;
  role_names?: string;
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
/** What a validator writes to his answer. */
export type Feedback = Pick<WorkflowSignature, 'remarks'>;
export interface SignedStep extends WorkflowStep {
  result: Verdict;
  remarks: string;
  esignature: ElectronicSignature;
}

/** What is being decided, as the approval needs to know it. */
export interface ApprovedRecord {
  id: Id;
  /** What its address names it by. */
  code: Id;
  /** As documents have it: up to 2 the creator works on it, 5 in approval, 6 approved. */
  status: number;
  added_by_id: Id | null;
  workflow?: ApprovalWorkflow;
  /** What is being decided, as a text: it is only compared. */
  paper: string;
}
/** How the approval of one record is read and written: all that its modal knows of the kind of record. */
export interface Approval {
  /** What is being decided, as the page below shows it. Nobody signs another one. */
  paper: string;
  /** Validators are added and removed below this address. */
  validators: Path;
  /** Basic data tell by it whether a signature is asked for. */
  signature_id: number;
  /** Without one no level can be handed on. */
  page_id?: number;
  read(): Promise<ApprovedRecord>;
  sign(step: SignedStep): Promise<unknown>;
}

export const noWorkflow = (): ApprovalWorkflow => ({ state: { next_level: 0 }, list: [], steps: [], history: [] });

/** The approval as it came, made ready to be shown: each time one is read. */
export function prepared(received?: ApprovalWorkflow | null): ApprovalWorkflow {
  const workflow = received ?? noWorkflow();
  const back = workflow.state.next_level === 1; // what was signed before counts no longer
  const steps = serializeRoles(workflow.steps).map((step) => (back ? { ...step, signatures: [] } : step));
  return { ...workflow, steps };
}
export function serializeRoles(steps: WorkflowStep[]): WorkflowStep[] {
  for (const step of steps) {
    const { roles = [] } = step;
    step.role_ids = roles.map(({ id }) => id).join(',');
    step.role_names = roles.map(({ label }) => label).join(', ');
  }
  return steps;
}

const same = (a: unknown, b: unknown) => String(a) === String(b);
const isValidator = ({ employees_id }: WorkflowStep, user: Id) => employees_id.some((id) => same(id, user));
const hasAgreed = ({ signatures }: WorkflowStep, user: Id) =>
  signatures.some(({ employee_id, result }) => same(employee_id, user) && result === 1);

/** Whoever has signed is done, but for the first level, which may be signed again while it is its turn. */
export const canSign = ({ status, workflow }: ApprovedRecord, step: WorkflowStep, user: Id): boolean =>
  status === 5 && step.level === workflow!.state.next_level && isValidator(step, user) && (step.level === 1 || !hasAgreed(step, user));

/** Hands a level to a colleague: the present one, or one that is still to come. */
export const canTransfer = (step: WorkflowStep, status: number, next_level: number, user: Id): boolean =>
  status === 5 && step.level !== 1 && step.level >= next_level && isValidator(step, user) && !hasAgreed(step, user);

/** The creator chooses the validators, but for those of the first level, which the server gives. */
export const canChooseValidators = ({ status, added_by_id }: ApprovedRecord, step: WorkflowStep, user: Id): boolean =>
  same(added_by_id, user) && step.level !== 1 && status <= 2;

/** How often somebody has signed a level, also where it counts no longer. */
export const signaturesOf = ({ list, history }: ApprovalWorkflow, number: number, user: Id, label: string): number =>
  list.filter(({ level, employee_id }) => level === number && same(employee_id, user)).length +
  history.filter(({ type, level, added_by }) => type === 'signature' && level === number && added_by === label).length;

/** Said where there is one without. */
export const LEVEL_WITHOUT_PEOPLE = '部分审批层级未添加人员，请确认\nWORKFLOW_P.LEVEL_WITHOUT_PEOPLE';
export const everyStepHasValidators = (workflow = noWorkflow()): boolean => workflow.steps.every(({ employees }) => employees.length > 0);
