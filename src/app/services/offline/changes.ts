import { Id } from '../../core/id';
import { Path } from '../api';
import { Attachment, AttachmentOwnerKind } from '../attachment';
import { TaskResultCode, WorkOrder, WorkOrderEmployee, WorkOrderStatus } from '../records/work-order';

/** What was changed in a row of a work order. The rest of it stays as the server has it. */
export type EmployeeChange = Partial<WorkOrderEmployee> & Pick<WorkOrderEmployee, 'wo_employee_id'>;

/**
 * What can be done on a work order without a network. `name` is what the user calls the task, `says` how the form words the changed
 * fields, and `shown` what else they change on the screen.
 */
export type Change = { wo_id: Id } & (
  | { kind: 'status'; status: WorkOrderStatus }
  | { kind: 'task'; wo_task_id: Id; name: string; /** Unless it stays as it is. */ remark?: string; code: TaskResultCode }
  | { kind: 'reading'; wo_task_id: Id; name: string; value: unknown; /** Its code. */ parameter: string; time: string }
  | { kind: 'feedback'; text: string }
  | { kind: 'field'; field: string; value: unknown; shown?: Record<string, unknown>; says: string }
  | { kind: 'freefield'; field: string; value: unknown; says: string }
  | { kind: 'employee'; employee: EmployeeChange; /** But for a clock. */ says?: string }
  | { kind: 'signature'; data_URI: string; asset_id: Id | null }
);

/** A work order that was made on this phone. A timestamp stands in for its number here, and in all that is done on it, until it has one. */
export interface NewWorkOrder {
  kind: 'new';
  wo_id: number;
  record: WorkOrder;
}

/** The message that a file is in a discussion; the rest of its fields travel as they are. `after`: the newest one that stood there. */
export interface FileMessage {
  type: string | null;
  duration: number;
  after?: number;
}
/** A file that was captured for a record of any kind. */
export interface NewFile extends Pick<Attachment, 'name' | 'ext' | 'thumbnail_base64'> {
  kind: 'file';
  page: AttachmentOwnerKind;
  target_id: Id;
  /** Where the record's files are read. Work orders are known. */
  listed?: Path;
  /** The work order, for a file of its own or of one of its tasks. */
  wo_id?: Id;
  message?: FileMessage;
  path: string;
  origin: Attachment['sourcefrom'];
}

/** Whose it is, and the address of the server it is for: nobody else sees, counts or sends it. */
export interface Owned {
  user: Id;
  server: string;
}
type Content = Change | NewWorkOrder | NewFile;
export type Kind = Content['kind'];
/** What waits on the phone until the server has it. */
export type Entry<Wanted extends Kind = Kind> = Extract<Content, { kind: Wanted }> &
  Owned & {
    key: string;
    /** When it was entered. */
    time: string;
    /** Why the server refuses it, as the user has heard; it is sent again when he says so. */
    refusal?: string;
  };

export const is =
  <Wanted extends Kind>(kind: Wanted) =>
  (entry: Entry): entry is Entry<Wanted> =>
    entry.kind === kind;
export const isOf =
  (wo_id: Id) =>
  (entry: Entry): boolean =>
    String(entry.wo_id) === String(wo_id);
export const isAmong =
  (entries: Entry[]) =>
  ({ key }: Entry): boolean =>
    entries.some((entry) => entry.key === key);

/** What it sets: of two entries that set the same thing the later one counts. Files, feedback and new work orders only add. */
export function targetOf(entry: Entry): string {
  const { key, kind, wo_id } = entry;
  switch (kind) {
    case 'status':
    case 'signature':
      return `${kind} ${wo_id}`;
    case 'task':
    case 'reading':
      return `${kind} ${entry.wo_task_id}`;
    case 'field':
    case 'freefield':
      return `${kind} ${wo_id} ${entry.field}`;
    case 'employee':
      return `${kind} ${entry.employee.wo_employee_id} ${Object.keys(entry.employee).sort()}`;
    default:
      return key;
  }
}

/** A new work order has a timestamp in the place of its number: milliseconds, which no number reaches. */
export const isTimestamp = (id: unknown): boolean => Number(id) > 1e12;
