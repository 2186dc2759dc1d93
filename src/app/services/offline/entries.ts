import { Id } from '../../core/id';
import { asText, isKept } from '../../core/same';
import { Path } from '../api';
import { Attachment, AttachmentOwnerKind } from '../attachment';
import { TaskResultCode, WorkOrder, WorkOrderEmployee, WorkOrderStatus, WorkOrderTaskGroup } from '../records/work-order';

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

/** A new status, and when. */
export interface Step {
  s: WorkOrderStatus;
  t: string;
}

/** What waits in each queue, under the names that the server knows. `name`: what the user calls a task; it is not sent. */
interface Queues {
  /** A work order without a number, as it was made. Until it has one, `timestamp` names it in all that is done on it. */
  sync_new_wo: WorkOrder & { timestamp: number };
  /** The requester's signature, and when he has signed; that is not sent. */
  sync_acceptance: { data_URI: string; type: 2; asset_id: Id | null; wo_id: Id; t?: string };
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
  /**
   * `shown`: what the screen shows with the new value (labels); `says`: what its user reads of it; `fills`: only where nothing stands;
   * `until`: when a clock stops that was started at `since`. None of them is sent.
   */
  sync_fa: { id: Id; shown?: Record<string, unknown>; says?: string; fills?: boolean } & (
    | { type: 'fa'; item: { field: string; value: unknown; option: string } }
    | { type: 'emp'; item: EmployeeChange; since?: string; until?: string }
    | { type: 'freefield'; item: { field: string; value: unknown } }
  );
  /** Of a work order: its new status, and when. `clocks`: they start with it, once it has arrived; they aren't sent. */
  sync_status: { w: number; clocks?: EmployeeChange[] } & Step;
  /** Of a task: its result, and the remark, unless that stays as it is. `fills`: only while it has none. `wo_id`, `fills`: not sent. */
  sync_task: { i: Id; r?: string; c: TaskResultCode; t: string; name: string; wo_id?: Id; fills?: boolean };
  sync_feedback: { w: number; f: string; t: string };
  /** Of a task: the value, and the parameter's code. */
  sync_reading: { i: Id; v: unknown; p: string; t: string; synced: false; name: string; wo_id?: Id };
}
export type QueueName = keyof Queues;
export interface Kept extends Owned {
  /** When it was sent first: nothing that never left the phone can have arrived. */
  tried?: number;
  /** Why the server refuses it, as the user has heard; it is tried again when he says so. */
  refusal?: string;
  /** He knows that the work may end without it. */
  waived?: boolean;
  /** Why it was taken back. It goes when he has read that. */
  lost?: string;
  /** What stood where it goes, as its maker saw it, and before his earlier changes that were still to arrive. */
  seen?: State[];
  /** Numbers of work orders that are like this new one, and none of his. */
  others?: Id[];
}
/** What a work order has where an entry goes, or what that makes of it: each queue has its own fields, somebody's row those changed. */
export interface State extends Partial<WorkOrderEmployee> {
  status?: number;
  /** Since when the work runs. */
  since?: string | null;
  /** Who has said something, or the same. */
  speakers?: string[];
  isSigned?: boolean;
  result?: TaskResultCode | null;
  remark?: string | null;
  /** Who has set the result, and when. */
  setBy?: string;
  reading?: unknown;
  /** Of a field. */
  value?: unknown;
}
export const fieldsOf = (state: State) => Object.keys(state) as (keyof State)[];
type Queued = { [Queue in QueueName]: Kept & { queue: Queue } & Queues[Queue] }[QueueName];
export type Entry<Name extends QueueName = QueueName> = Extract<Queued, { queue: Name }>;
export type Body<Name extends QueueName> = Queues[Name];
export type QueuedWorkOrder = Entry<'sync_new_wo'>;
export type QueuedAttachment = Entry<'sync_attachment'>;
/** A change in the row of somebody who works on a work order. */
export type RowEntry = Extract<Entry<'sync_fa'>, { type: 'emp' }>;

/** Something that only adds is on the server: if anything else like it stands there, that is another one. */
export interface Arrival extends Owned {
  arrived: number;
  like: string;
  id?: Id;
  path?: string;
  /** Of a new work order: it gives its number to whatever still names it by that. */
  timestamp?: number;
}

/** In the order in which a run sends them, with what the user calls them. */
const queueLabels: Record<QueueName, string> = {
  sync_new_wo: 'WORK_ORDER',
  sync_acceptance: 'ACCEPTED_BY',
  sync_fa: 'FAILURE_ANALYSIS',
  sync_status: 'STATUS',
  sync_task: 'TASKS',
  sync_feedback: 'FEEDBACK',
  sync_reading: 'READING',
  sync_attachment: 'ATTACHMENTS',
};
export const queueNames = Object.keys(queueLabels) as QueueName[];
/** People and their clocks travel with the failure analysis, but are none. */
export const labelOf = (entry: Entry): string => (isRowEntry(entry) ? 'EMPLOYEES' : queueLabels[entry.queue]);

export const is =
  <Name extends QueueName>(queue: Name) =>
  (entry: Entry): entry is Entry<Name> =>
    entry.queue === queue;
/** A feedback that is typed on a new work order, and not saved: it stays on the phone. */
export const DRAFT = 'unsaveFeedback';
export const isDraft = (entry: Entry): boolean => entry.queue === 'sync_fa' && entry.type === 'fa' && entry.item.field === DRAFT;
export const isRowEntry = (entry: Entry): entry is RowEntry => entry.queue === 'sync_fa' && entry.type === 'emp';
/** Where the phone keeps the files of an entry. */
export const pathsOf = (entry: Entry): string[] => (entry.queue === 'sync_attachment' ? [entry.path] : []);
/** The value that an entry sets: a newer one makes it void. Files, feedback and new work orders only add. */
export function valueOf(entry: Entry): unknown {
  const { queue } = entry;
  if (queue === 'sync_status') return `${queue} ${entry.w}`;
  if (queue === 'sync_task' || queue === 'sync_reading') return `${queue} ${entry.i}`;
  if (queue === 'sync_acceptance') return `${queue} ${entry.wo_id}`;
  if (queue !== 'sync_fa') return entry;
  const field = entry.type === 'emp' ? [entry.item.wo_employee_id, ...Object.keys(entry.item).sort()] : entry.item.field;
  return `${entry.type} ${entry.id} ${field}`;
}
/** What is scheduled has still to start, and what is confirmed or archived is still finished. */
const sameStatus: Record<number, WorkOrderStatus> = { 3: 0, 7: 6, 8: 6 };
const statusIn = ({ wo_status }: WorkOrder) => sameStatus[wo_status!] ?? Number(wo_status);
/** Nothing chosen is 0 here and null there. */
const chosen = (field: string, value: unknown) => (/_id$/.test(field) && String(value) === '0' ? null : (value ?? null));
/** Who works on a work order. "0000-00-00 …" is the server's word for no time. */
export const rowsIn = ({ employees = [] }: Record<string, any>): WorkOrderEmployee[] =>
  employees.map((row: WorkOrderEmployee) => (row.wo_worked_time?.startsWith('0000') ? { ...row, wo_worked_time: null } : row));
/** The row that an entry changes. */
export const rowIn = (data: Record<string, any>, { item }: RowEntry): WorkOrderEmployee | undefined =>
  rowsIn(data).find(({ wo_employee_id }) => String(wo_employee_id) === String(item.wo_employee_id));
/** What a work order has by now where an entry goes; nothing when somebody's row is gone, and where nothing is replaced. */
export function stateIn(data: Record<string, any>, entry: Entry): State | undefined {
  const { item, tasks = [], wo_freefields = {}, wo_feedback = [] } = data;
  switch (entry.queue) {
    case 'sync_status': {
      const since = item.wo_last_start_time || item.wo_start_time || null;
      return { status: statusIn(item), since, speakers: speakersIn(wo_feedback) };
    }
    case 'sync_acceptance':
      return { status: statusIn(item), isSigned: !!data['acceptance']?.found };
    case 'sync_feedback':
      return { speakers: speakersIn((wo_feedback as WorkOrderFeedback[]).filter(({ feedback }) => isKept(feedback, entry.f))) };
    case 'sync_fa': {
      if (entry.type !== 'emp') return { value: chosen(entry.item.field, (entry.type === 'fa' ? item : wo_freefields)[entry.item.field]) };
      const row = rowIn(data, entry);
      return row && Object.fromEntries(changedIn(entry.item).map((field) => [field, row[field] ?? null]));
    }
    case 'sync_task':
    case 'sync_reading': {
      const rows = (tasks as WorkOrderTaskGroup[]).flatMap((group) => group.rows);
      const task = rows.find(({ wo_task_id }) => String(wo_task_id) === String(entry.i));
      if (entry.queue === 'sync_reading') return { reading: task?.reading ?? null };
      const setBy = `${task?.wo_task_result_updater ?? ''} ${task?.wo_task_result_time ?? ''}`;
      return { result: task?.task_result_code ?? null, remark: task?.wo_task_remark ?? null, setBy };
    }
    default:
      return undefined;
  }
}
const speakersIn = (said: WorkOrderFeedback[]) => (Array.isArray(said) ? said.map((one) => one.feedback_saved_by) : []);
/** … and what it makes of that; undefined: it stays as it is. */
export function madeBy(entry: Entry): State {
  if (entry.queue === 'sync_status') return { status: entry.s };
  if (entry.queue === 'sync_task') return { result: entry.c, remark: entry.r };
  if (entry.queue === 'sync_reading') return { reading: entry.v };
  if (entry.queue === 'sync_acceptance') return { isSigned: true };
  if (entry.queue !== 'sync_fa') return {};
  if (entry.type !== 'emp') return { value: entry.item.value };
  const { wo_employee_id, ...changed } = entry.item;
  return changed;
}
export const changedIn = ({ wo_employee_id, ...changed }: EmployeeChange) => Object.keys(changed).sort() as (keyof WorkOrderEmployee)[];
/** The work order on which an entry was made. */
export function workOf(entry: Entry): Id | undefined {
  if (entry.queue === 'sync_new_wo') return undefined;
  if (entry.queue === 'sync_status' || entry.queue === 'sync_feedback') return entry.w;
  if (entry.queue === 'sync_fa') return entry.id;
  return entry.queue === 'sync_attachment' && entry.page === 'wo' ? entry.target_id : entry.wo_id;
}
/** The same entry on a work order that has its number by now. */
export function setWork(entry: Entry, id: Id) {
  if (entry.queue === 'sync_status' || entry.queue === 'sync_feedback') entry.w = Number(id);
  else if (entry.queue === 'sync_fa') entry.id = id;
  else if (entry.queue === 'sync_attachment' && entry.page === 'wo') entry.target_id = id;
  else if (entry.queue !== 'sync_new_wo') entry.wo_id = id;
}
/** A new work order has a timestamp in the place of its number: milliseconds, which no number reaches. */
export const isTimestamp = (id: unknown): boolean => Number(id) > 1e12;
/** When something was done, by the phone's clock, as the server gets it. */
export const timesIn = (entry: Entry): (string | null | undefined)[] => {
  if (entry.queue === 'sync_status') return [entry.t, ...(entry.clocks ?? []).map(({ wo_worked_time }) => wo_worked_time)];
  return isRowEntry(entry) ? [entry.item.wo_worked_time] : [];
};
/** Whether an entry was made on this work order. */
export const isOf =
  (wo_id?: Id) =>
  (entry: Entry): boolean =>
    wo_id !== undefined && String(workOf(entry)) === String(wo_id);
/** Steps of a work order keep their place in what is done on it, and so does what is alike; files follow when they can. */
export function mustFollow(entry: Entry, older: Entry): boolean {
  if ([entry, older].some(is('sync_attachment')) || !isOf(workOf(entry))(older)) return false;
  const isAlike = valueOf(entry) === valueOf(older) || [entry, older].every(is('sync_feedback'));
  return isAlike || [entry, older].some(is('sync_status'));
}
/** It starts the work, or somebody's clock on it. */
export const isStart = (entry: Entry): boolean =>
  entry.queue === 'sync_status' ? entry.s === 5 : isRowEntry(entry) && !!entry.item.wo_worked_time;
/** Its maker saw the clock run: he corrects when it was started. */
export const isCorrection = (entry: Entry): boolean => isRowEntry(entry) && !!entry.seen?.[0]?.wo_worked_time;
/** Somebody's clock: the server may start and stop it with the work. */
export const isClock = (entry: Entry): boolean => isRowEntry(entry) && changedIn(entry.item).some((field) => field.startsWith('wo_worked'));
/** It finishes the work. */
export const isEnd = (entry: Entry): entry is Entry<'sync_status'> => entry.queue === 'sync_status' && entry.s === 6;
/** So does the signature under it, if nothing else has. */
export const isLast = (entry: Entry): boolean => isEnd(entry) || entry.queue === 'sync_acceptance';
/** While one of these has no answer nobody can tell whose it is that stands on the server: the other has to wait. */
export const areTwins = (a: Entry, b: Entry): boolean => a === b || (valueOf(a) === a && likenessOf(a) === likenessOf(b));
/** Of these only the newest waits. */
export const isSingle = (entry: Entry): boolean => entry.queue === 'sync_reading' || isRowEntry(entry);
/** What a server may write down in the same way has the same one: then only numbers tell which is which. */
export function likenessOf(entry: Entry): string {
  const of = (...values: unknown[]) => [entry.queue, ...values].map(asText).join('\n');
  if (entry.queue === 'sync_new_wo') return of(entry.wo_name, entry.wo_asset_id);
  if (entry.queue === 'sync_feedback') return of(entry.w, entry.f);
  // A discussion doesn't tell the names of files.
  return entry.queue === 'sync_attachment' ? of(entry.target_id, entry.message?.type ?? lettersOf(entry.name)) : of(valueOf(entry));
}
/** What servers keep of a file's name: some know neither blanks nor "ä" or "照", and write ".jpg" for ".jpeg". */
export const lettersOf = (name: string): string =>
  name
    .toLowerCase()
    .normalize('NFKD')
    .replace(/[^a-z0-9]|e(?=g$)/g, '');
