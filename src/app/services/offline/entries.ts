import { Id } from '../../core/id';
import { Path } from '../api';
import { Attachment, AttachmentOwnerKind } from '../attachment';
import { TaskResultCode, WorkOrder, WorkOrderEmployee, WorkOrderStatus } from '../records/work-order';

/** Whose it is, and the address of the server it is for: nobody else sees, counts or sends it. */
export interface Owned {
  user: Id;
  server: string;
}
export interface WorkOrderFeedback {
  wo_id: number;
  feedback: string;
  feedback_saved_by: string;
  feedback_saved_time: string;
}
export interface WorkOrderSignature {
  base64: string;
  found: boolean;
  time: string;
  uploader: string;
}

/** The message that a file is in a discussion; the rest of its fields travel as they are. `after`: the newest one that stood there. */
export interface FileMessage {
  type: string | null;
  duration: number;
  after?: number;
}

/** What was changed in a row of a work order. The rest of it stays as the server has it. */
export type EmployeeChange = Partial<WorkOrderEmployee> & Pick<WorkOrderEmployee, 'wo_employee_id'>;

/** What waits in each queue, under the names that the server knows. `name`, `wo_id`, `says` and `shown` are for the screen only. */
interface Queues {
  /** A work order without a number, as it was made. Until it has one, `timestamp` names it in all that is done on it. */
  sync_new_wo: WorkOrder & { timestamp: number };
  /** A field of a work order. */
  sync_fa: { id: Id; says: string; shown?: Record<string, unknown> } & (
    { type: 'fa'; item: { field: string; value: unknown; option: string } } | { type: 'freefield'; item: { field: string; value: unknown } }
  );
  /** Of a work order: its new status. */
  sync_status: { w: number; s: WorkOrderStatus; t: string };
  /** Of a task: its result, and the remark, unless that stays as it is. */
  sync_task: { i: Id; r?: string; c: TaskResultCode; t: string; name: string; wo_id: Id };
  /** Of a work order. */
  sync_feedback: { w: number; f: string; t: string };
  /** Of a work order: the row of somebody who works on it. */
  sync_employee: { id: Id; item: EmployeeChange; says?: string };
  /** Of a task: the value, and the parameter's code. */
  sync_reading: { i: Id; v: unknown; p: string; t: string; synced: false; name: string; wo_id: Id };
  /** The requester's signature. */
  sync_acceptance: { data_URI: string; type: 2; asset_id: Id | null; wo_id: Id; t: string };
  /**
   * A captured file. `listed`: where its record's files are read; `wo_id`: the work order of a task, which lists the task's;
   * `message`: what a discussion gets with it.
   */
  sync_attachment: Pick<Attachment, 'name' | 'ext' | 'thumbnail_base64'> & {
    page: AttachmentOwnerKind;
    target_id: Id;
    listed?: Path;
    wo_id?: Id;
    message?: FileMessage;
    path: string;
    origin: Attachment['sourcefrom'];
  };
}
export type QueueName = keyof Queues;
interface Queued extends Owned {
  key: string;
  /** Why the server refuses it, as the user has heard; it is sent again when he says so. */
  refusal?: string;
}
type AnyEntry = { [Queue in QueueName]: Queued & { queue: Queue } & Queues[Queue] }[QueueName];
export type Entry<Name extends QueueName = QueueName> = Extract<AnyEntry, { queue: Name }>;
export type Body<Name extends QueueName> = Queues[Name];
export type QueuedWorkOrder = Entry<'sync_new_wo'>;
export type QueuedAttachment = Entry<'sync_attachment'>;

/** What the user calls them. */
export const labels: Record<QueueName, string> = {
  sync_new_wo: 'WORK_ORDER',
  sync_fa: 'FAILURE_ANALYSIS',
  sync_status: 'STATUS',
  sync_task: 'TASKS',
  sync_feedback: 'FEEDBACK',
  sync_employee: 'EMPLOYEES',
  sync_reading: 'READING',
  sync_acceptance: 'ACCEPTED_BY',
  sync_attachment: 'ATTACHMENTS',
};

export const is =
  <Name extends QueueName>(queue: Name) =>
  (entry: Entry): entry is Entry<Name> =>
    entry.queue === queue;

/** The work order on which an entry was made. */
export function workOf(entry: Entry): Id | undefined {
  if (entry.queue === 'sync_new_wo') return undefined;
  if (entry.queue === 'sync_status' || entry.queue === 'sync_feedback') return entry.w;
  if (entry.queue === 'sync_fa' || entry.queue === 'sync_employee') return entry.id;
  return entry.queue === 'sync_attachment' && entry.page === 'wo' ? entry.target_id : entry.wo_id;
}
export const isOf =
  (wo_id: Id) =>
  (entry: Entry): boolean =>
    String(workOf(entry)) === String(wo_id);
/** An entry whose work order has its number by now. */
export function withWork(entry: Entry, id: Id): Entry {
  if (entry.queue === 'sync_status' || entry.queue === 'sync_feedback') return { ...entry, w: Number(id) };
  if (entry.queue === 'sync_fa' || entry.queue === 'sync_employee') return { ...entry, id };
  return entry.queue === 'sync_attachment' && entry.page === 'wo' ? { ...entry, target_id: id } : ({ ...entry, wo_id: id } as Entry);
}
/** A new work order has a timestamp in the place of its number: milliseconds, which no number reaches. */
export const isTimestamp = (id: unknown): boolean => Number(id) > 1e12;

/** The value that an entry sets. Files, feedback and new work orders only add. */
export function valueOf(entry: Entry): string {
  const { key, queue } = entry;
  if (queue === 'sync_status') return `${queue} ${entry.w}`;
  if (queue === 'sync_task' || queue === 'sync_reading') return `${queue} ${entry.i}`;
  if (queue === 'sync_acceptance') return `${queue} ${entry.wo_id}`;
  if (queue === 'sync_fa') return `${entry.type} ${entry.id} ${entry.item.field}`;
  return queue === 'sync_employee' ? `${queue} ${entry.item.wo_employee_id} ${Object.keys(entry.item).sort()}` : key;
}
/** What servers keep of a file's name: some know neither blanks nor "ä" or "照", and write ".jpg" for ".jpeg". */
export const lettersOf = (name: string): string =>
  name
    .toLowerCase()
    .normalize('NFKD')
    .replace(/[^a-z0-9]|e(?=g$)/g, '');
