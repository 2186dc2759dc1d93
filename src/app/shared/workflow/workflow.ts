import { Id } from '../../core/id';
import { isSame } from '../../core/same';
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
  roles: Named[];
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
export interface Feedback {
  level?: number;
  remarks: string;
}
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
  /** Made ready by `prepared`. */
  workflow?: ApprovalWorkflow;
}
/** How the approval of one record is written: all that its modal knows of the kind of record. */
export interface Approval {
  /** Validators are added and removed below this address. */
  validators: Path;
  /** Basic data tell by it whether a signature is asked for. */
  signature_id: number;
  /** Without one no level can be handed on. */
  page_id?: number;
  sign(step: SignedStep): Promise<unknown>;
}

export const noWorkflow = (): ApprovalWorkflow => ({ state: { next_level: 0 }, list: [], steps: [], history: [] });

/** The approval as it came, made ready to be shown. */
export function prepared(received?: ApprovalWorkflow | null): ApprovalWorkflow {
  const workflow = { ...noWorkflow(), ...received };
  const back = workflow.state.next_level === 1; // what was signed before counts no longer
  const steps = serializeRoles(workflow.steps).map((step) => (back ? { ...step, signatures: [] } : step));
  return { ...workflow, steps };
}
export function serializeRoles(steps: WorkflowStep[]): WorkflowStep[] {
  for (const step of steps) {
    step.role_ids = step.roles.map(({ id }) => id).join(',');
    step.role_names = step.roles.map(({ label }) => label).join(', ');
  }
  return steps;
}

const same = (a: unknown, b: unknown) => String(a) === String(b);
export const isValidator = ({ employees_id }: WorkflowStep, user: Id) => employees_id.some((id) => same(id, user));
export const hasAgreed = ({ signatures }: WorkflowStep, user: Id) =>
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

/** What somebody has answered to a level in this round: each decline and each withdrawal ends one. */
export function answerTo({ history }: ApprovalWorkflow, number: number, employee: string): WorkflowHistoryEntry | undefined {
  const ended = history.map(({ type, result }) => type === 'return' || Number(result) === 2).lastIndexOf(true);
  const his = { type: 'signature', level: number, added_by: employee } as const;
  const isHis = (entry: WorkflowHistoryEntry) => isSame(entry, his, ['type', 'level', 'added_by']);
  return history.slice(Math.max(ended, 0)).filter(isHis).at(-1);
}

/** Said where there is one without. */
export const LEVEL_WITHOUT_PEOPLE = '部分审批层级未添加人员，请确认\nWORKFLOW_P.LEVEL_WITHOUT_PEOPLE';
export const everyStepHasValidators = (workflow = noWorkflow()): boolean => workflow.steps.every(({ employees }) => employees.length > 0);
