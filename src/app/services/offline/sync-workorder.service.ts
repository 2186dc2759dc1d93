import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { Api, url } from '../api';
import { Attachment } from '../attachment';
import { FileTransferService } from '../device/file-transfer';
import { FileService } from '../device/files';
import { TaskResultCode, WorkOrder, WorkOrderEmployee, WorkOrderStatus, WorkOrderTaskGroup } from '../records/work-order';
import { WorkOrderService } from '../records/work-order.service';
import { hhmmToSecond } from '../util.service';
import {
  Entry,
  OfflineQueue,
  QueueName,
  QueuedPatch,
  QueuedWorkOrder,
  Queues,
  WorkOrderFeedback,
  queueNames,
  queuedFile,
} from './offline-queue';

/** A change that may wait on the phone. `name`: what the user calls the task. */
export type Change =
  | { kind: 'status'; wo_id: Id; status: WorkOrderStatus }
  | { kind: 'task'; wo_task_id: Id; name: string; remark: string; code: TaskResultCode }
  | { kind: 'reading'; wo_task_id: Id; name: string; value: unknown; parameter: string }
  | { kind: 'feedback'; wo_id: Id; text: string }
  | { kind: 'field'; wo_id: Id; field: string; value: unknown; shown?: Record<string, unknown> }
  | { kind: 'freefield'; wo_id: Id; field: string; value: unknown }
  | { kind: 'employee'; wo_id: Id; employee: WorkOrderEmployee };

/** What the server answers to the reading of a work order. */
export interface WorkOrderDetails {
  data: { item: WorkOrder; [section: string]: any };
}
interface DownloadedWorkOrder extends WorkOrderDetails {
  expires: number;
  user: Id;
}

const RUN_LIMIT = 120_000;
const KEPT_MS = 12 * 3_600_000;
export const queueLabels: Record<QueueName, string> = {
  sync_new_wo: 'WORK_ORDER',
  sync_acceptance: 'ACCEPTED_BY',
  sync_attachment: 'ATTACHMENTS',
  sync_fa: 'FAILURE_ANALYSIS',
  sync_status: 'STATUS',
  sync_task: 'TASKS',
  sync_feedback: 'FEEDBACK',
  sync_reading: 'READING',
};
/** These travel together; of task results and readings at most 80 at once. */
const TOGETHER: readonly QueueName[] = ['sync_status', 'sync_task', 'sync_feedback'];
const BATCH = 80;

type Sent = { [Name in QueueName]: [queue: Name, entry: Entry<Name>] }[QueueName];

/** It lies in the entry: the server will never take it, or it can't even be sent. The others need not wait for it. */
const refused = (e: unknown): boolean =>
  !(e instanceof HttpErrorInfo) || (e.status! >= 400 && e.status! < 500 && e.status !== 401 && e.status !== 408);

/**
 * Keeps what was entered without a network, lays it over what the server says, and sends it when the user asks.
 * Work orders downloaded for work without a network lie here too.
 */
@Injectable({ providedIn: 'root' })
export class SyncWorkorderService {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private time = inject(TimeService);
  private transfer = inject(FileTransferService);
  private translate = inject(TranslationService);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  readonly queue = inject(OfflineQueue);

  /** A run is under way. */
  loading = false;
  /** What the server refused in this run, and why, as the user reads it. It is tried again in the next. */
  private refusals = new Map<Entry, string>();
  /** What went wrong in the last run. */
  lastFailure?: { time: string; text: string };
  /** Work orders whose copies lie on the phone. */
  wo_downloaded: Id[] = [];
  /** New work orders that the server has numbered in this run of the app, as it got them; by their timestamps. */
  readonly numbered = new Map<number, { id: Id; known: QueuedWorkOrder }>();

  constructor() {
    this.findCopies();
  }

  nbToSync(): number {
    return this.queue.count;
  }

  // ---------- changes ----------

  /** The newest change of each line that was sent or kept. */
  private latest = new Map<string, Promise<unknown>>();

  /**
   * Sends a change, or keeps it when no answer comes; then it answers nothing, and the change counts as made. Any other
   * failure reaches the caller. While an older change of its line is on its way or waits, it waits behind: an old status
   * must not overwrite a newer one.
   */
  sendOrQueue<T>(call: () => Promise<T>, change: Change): Promise<T | undefined> {
    const kept = this.entryOf(change);
    const before = this.latest.get(lineOf(kept)) ?? this.queue.ready;
    const outcome = before.catch(() => {}).then(() => this.sendOrKeep(call, kept));
    this.latest.set(lineOf(kept), outcome);
    return outcome;
  }
  private async sendOrKeep<T>(call: () => Promise<T>, kept: Sent): Promise<T | undefined> {
    const [name] = kept;
    if (!this.queue.own(name).some((entry) => lineOf([name, entry] as Sent) === lineOf(kept))) {
      try {
        return await call();
      } catch (e) {
        if (!(e instanceof HttpErrorInfo) || !e.noAnswer) throw e;
        this.api.forgetWrite();
      }
    }
    await this.keep(kept);
    this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
    return undefined;
  }

  private entryOf(change: Change): Sent {
    const own = { user: this.userService.getUserId() };
    const t = this.time.now();
    switch (change.kind) {
      case 'status':
        return ['sync_status', { w: Number(change.wo_id), s: change.status, t, ...own }];
      case 'feedback':
        return ['sync_feedback', { w: Number(change.wo_id), f: change.text, t, ...own }];
      case 'task':
        return ['sync_task', { i: change.wo_task_id, r: change.remark, c: change.code, t, name: change.name, ...own }];
      case 'reading': {
        const { wo_task_id: i, value: v, parameter, name } = change;
        return ['sync_reading', { i, v, p: parameter.split(' ')[0], t, synced: false, name, ...own }];
      }
      case 'field': {
        const { wo_id: id, field, value, shown } = change;
        const option = field === 'wo_error_message_id' ? 'oldMessage' : '';
        return ['sync_fa', { type: 'fa', id, item: { field, value, option }, shown, ...own }];
      }
      case 'freefield':
        return ['sync_fa', { type: 'freefield', id: change.wo_id, item: { field: change.field, value: change.value }, ...own }];
      case 'employee':
        return ['sync_fa', { type: 'emp', id: change.wo_id, item: change.employee, ...own }];
    }
  }
  /** A reading and an employee's row take the place of the older one, all others the end of the queue. */
  private keep([name, newer]: Sent): Promise<void> {
    const replaces = name === 'sync_reading' || (name === 'sync_fa' && newer.type === 'emp');
    return this.queue.change((queues) => {
      const entries: readonly Entry[] = queues[name];
      const at = replaces ? entries.findIndex((entry) => setBy(entry) === setBy(newer)) : -1;
      return { [name]: at < 0 ? [...entries, newer] : entries.map((entry, i) => (i === at ? newer : entry)) };
    });
  }

  /** Keeps a work order that could not be created; its files wait with it. */
  async saveNewWo(record: WorkOrder, attachments: Attachment[] = []): Promise<void> {
    const user = this.userService.getUserId();
    await this.queue.change(({ sync_new_wo }) => {
      let timestamp = Date.now(); // it names the work order, also on a phone whose clock was set back
      while (this.numbered.has(timestamp) || sync_new_wo.some((entry) => entry.timestamp === timestamp)) timestamp++;
      return { sync_new_wo: [...sync_new_wo, stored({ ...record, attachments, timestamp, user })] };
    });
    this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
  }
  /** Puts the edited version of such a work order in place of the stored one; when that was sent meanwhile, the edits follow. */
  async updateItemSyncNewWo(edited: QueuedWorkOrder): Promise<void> {
    const latest = stored(edited);
    const { timestamp } = latest;
    let sent: ReturnType<typeof this.numbered.get>;
    try {
      await this.queue.change((queues) => {
        const others = queues.sync_new_wo.filter((entry) => entry.timestamp !== timestamp);
        if (others.length < queues.sync_new_wo.length) return { sync_new_wo: [...others, latest] };
        sent = this.numbered.get(timestamp);
        return sent ? this.followUps(latest, queues) : {};
      });
    } catch (e) {
      if (sent) this.numbered.set(timestamp, sent); // the edits are still to be kept
      throw e;
    }
  }
  /** What is cleared is lost for good, files included. */
  async clear(name: QueueName): Promise<void> {
    const entries: Entry[] = this.queue.own(name);
    await this.queue.remove(name, entries);
    const paths = entries.flatMap((entry) => {
      if ('path' in entry) return [entry.path];
      return 'attachments' in entry ? (entry.attachments ?? []).map(({ path }) => path!) : [];
    });
    await Promise.all(paths.map((path) => this.files.remove(path)));
  }

  // ---------- what waits, laid over what was read ----------

  /** A work order as its user left it. */
  async withWaiting<T extends WorkOrderDetails>(details: T): Promise<T> {
    await this.queue.ready;
    const { data } = details;
    const { item } = data;
    const here = (id: unknown) => String(id) === String(item.wo_id);
    item.wo_status = this.statusOf(item.wo_id!, item.wo_status!);
    for (const patch of this.queue.own('sync_fa').filter(({ id }) => here(id))) {
      if (patch.type === 'fa') Object.assign(item, { [patch.item.field]: patch.item.value }, patch.shown);
      if (patch.type === 'freefield') data['wo_freefields'] = { ...data['wo_freefields'], [patch.item.field]: patch.item.value };
      if (patch.type === 'emp') {
        const row = patch.item;
        data['employees'] = (data['employees'] ?? []).map((e: WorkOrderEmployee) => (e.wo_employee_id === row.wo_employee_id ? row : e));
      }
    }
    const said = this.queue.own('sync_feedback').filter(({ w }) => here(w));
    const by = this.userService.getEmployee();
    const feedback = said.map(({ w, f, t }) => ({ wo_id: w, feedback: f, feedback_saved_by: by, feedback_saved_time: t }));
    if (said.length) data['wo_feedback'] = [...(data['wo_feedback'] ?? []), ...feedback];
    for (const task of ((data['tasks'] ?? []) as WorkOrderTaskGroup[]).flatMap(({ rows }) => rows)) {
      const result = this.queue
        .own('sync_task')
        .filter(({ i }) => String(i) === String(task.wo_task_id))
        .at(-1);
      if (result) Object.assign(task, { task_result_code: result.c, wo_task_remark: result.r, wo_task_result_time: result.t });
      const reading = this.queue.own('sync_reading').find(({ i }) => String(i) === String(task.wo_task_id));
      if (reading) Object.assign(task, { reading: reading.v, parameter_last_value: reading.v });
    }
    return details;
  }
  /** The status that a work order has for its user. */
  statusOf<Status extends number>(wo_id: Id, status: Status): Status | WorkOrderStatus {
    return (
      this.queue
        .own('sync_status')
        .filter(({ w }) => String(w) === String(wo_id))
        .at(-1)?.s ?? status
    );
  }

  // ---------- the run ----------

  /**
   * Sends everything that waits, in the order of the queues; with `only` one request for one of them. It ends when all is
   * sent or refused, or when the server can't be reached.
   */
  async syncAll(only?: QueueName): Promise<void> {
    if (this.loading) return;
    this.loading = true;
    this.refusals.clear();
    this.lastFailure = undefined;
    try {
      await this.queue.ready;
      for (let batch; (batch = this.next(only ? [only] : queueNames)).length;) {
        await this.deliver(batch);
        if (only) break;
      }
      if (this.refusals.size) await this.tellRefusals();
      else this.dialogCtrl.presentToast('PATROL.SUCCESSFULLY_SYNCED');
    } catch (e) {
      this.tellLater([...this.refusals.values(), e instanceof HttpErrorInfo ? JSON.stringify(e) : String(e)]);
      if (!(e instanceof HttpErrorInfo && e.noAnswer)) await this.dialogCtrl.handle_error(e);
      this.dialogCtrl.presentToast('PATROL.CANNOT_SYNC');
    } finally {
      this.loading = false;
    }
  }
  private tellLater(lines: string[]) {
    this.lastFailure = { time: this.time.now(), text: lines.join('\n') };
  }
  private async tellRefusals() {
    const lines = [...this.refusals.values()];
    this.tellLater(lines);
    await this.dialogCtrl.stdAlert('PATROL.DATA_NOT_SYNCED', lines.join('\n'), 'DIALOG.CLOSE');
  }

  /** What goes out next: the first of what this run has not tried yet, with all that travels along. */
  private next(names: readonly QueueName[]): Sent[] {
    const untried = (name: QueueName) =>
      (this.queue.own(name) as Entry[]).filter((entry) => !this.refusals.has(entry)).map((entry) => [name, entry] as Sent);
    const first = names.find((name) => untried(name).length);
    if (!first) return [];
    if (first === 'sync_reading') return untried(first).slice(0, BATCH);
    if (!TOGETHER.includes(first)) return untried(first).slice(0, 1);
    const together = TOGETHER.filter((name) => names.includes(name));
    return together.flatMap((name) => untried(name).slice(0, name === 'sync_task' ? BATCH : Infinity));
  }

  /** Sends a batch. One that is refused is sent again entry by entry, to find the one that is to blame. */
  private async deliver(batch: Sent[]): Promise<void> {
    try {
      await this.post(batch);
    } catch (e) {
      if (!refused(e)) throw e;
      if (batch.length > 1) for (const one of batch) await this.deliver([one]);
      else this.refuse(batch[0], e);
      return;
    }
    await this.settle(batch);
  }
  private refuse([name, entry]: Sent, e: unknown) {
    this.refusals.set(entry, `${this.translate.instant(queueLabels[name])} ${about(entry)}: ${this.dialogCtrl.reason(e)}`);
  }

  private async post(batch: Sent[]): Promise<unknown> {
    const [queue, entry] = batch[0];
    switch (queue) {
      case 'sync_new_wo':
        return this.create(entry);
      case 'sync_acceptance': {
        const { wo_id, data_URI, type, asset_id } = entry;
        return this.woService.addSignature(wo_id, { data_URI, type, asset_id });
      }
      case 'sync_attachment': {
        const { page, target_id, name, ext, path, origin: sourcefrom, thumbnail_base64 } = entry;
        return this.transfer.upload({ id: null, name, ext, path, sourcefrom, thumbnail_base64 }, page, target_id);
      }
      case 'sync_fa':
        return this.patch(entry);
    }
    const of = (wanted: QueueName) => batch.filter(([one]) => one === wanted).map(([, { user, name, ...sent }]: [string, any]) => sent);
    const [path, body] =
      queue === 'sync_reading'
        ? [url`maintenance/sync_parameters/`, { p: of('sync_reading') }]
        : [url`maintenance/sync/`, { d: of('sync_status'), e: of('sync_task'), g: of('sync_feedback'), h: [] }];
    const reply = await this.api.post(path, body, { timeout: RUN_LIMIT });
    if (!reply?.data) throw new HttpErrorInfo('NoData', 500);
    return reply;
  }
  private patch(entry: QueuedPatch) {
    const { id, item } = entry;
    const options = { again: true, timeout: RUN_LIMIT };
    if (entry.type === 'emp')
      return this.api.put(url`maintenance/work_orders/${id}/employees/${entry.item.wo_employee_id!}`, item, options);
    const path = entry.type === 'fa' ? url`maintenance/work_orders/${id}` : url`maintenance/work_orders/${id}/freefields/`;
    return this.api.patch(path, item, options);
  }
  private async create({ user, ...record }: QueuedWorkOrder) {
    const { id } = (await this.woService.post(record, RUN_LIMIT)).data;
    const known = { ...record, user, wo_feedback: [], attachments: [], acceptance: undefined };
    this.numbered.set(record.timestamp, { id, known });
  }

  /** Takes away what the server has now, and older entries that it refused: they must not overwrite what came after them. */
  private async settle(batch: Sent[]): Promise<void> {
    const gone = new Set<Entry>(batch.map(([, entry]) => entry));
    const kept = (entries: readonly Entry[]) => {
      const newest = new Map(entries.flatMap((entry, at) => (gone.has(entry) ? [[setBy(entry), at]] : [])));
      return entries.filter((entry, at) => !gone.has(entry) && !(at < newest.get(setBy(entry))!));
    };
    const [name, entry] = batch[0];
    await this.queue.change(
      (queues) => {
        if (name === 'sync_new_wo') return this.number(entry, queues);
        return Object.fromEntries(queueNames.map((queue) => [queue, kept(queues[queue])]));
      },
      { done: true },
    );
    if (name === 'sync_attachment') await this.files.remove(entry.path);
  }
  /** What was done on a new work order follows under its id. Somebody may have gone on working on it while it was sent. */
  private number(entry: QueuedWorkOrder, queues: Queues): Partial<Queues> {
    const latest = queues.sync_new_wo.find(({ timestamp }) => timestamp === entry.timestamp) ?? entry;
    return { sync_new_wo: queues.sync_new_wo.filter((waiting) => waiting !== latest), ...this.followUps(latest, queues) };
  }
  /** What the server does not know yet of a work order that it has numbered, each change under the new id. */
  private followUps(latest: QueuedWorkOrder, queues: Queues): Partial<Queues> {
    const { id, known } = this.numbered.get(latest.timestamp)!;
    this.numbered.set(latest.timestamp, { id, known: latest });
    const { user, wo_status, acceptance, wo_asset_id: asset_id } = latest;
    const w = Number(id);
    const said = feedbackOf(latest).slice(feedbackOf(known).length);
    const files = (latest.attachments ?? []).filter(({ path }) => !known.attachments?.some((file) => file.path === path));
    const signed = acceptance?.base64 && acceptance.base64 !== known.acceptance?.base64;
    const fields = (Object.keys(latest) as (keyof WorkOrder)[]).filter((field) => EDITED.test(field) && latest[field] !== known[field]);
    return {
      sync_feedback: [...queues.sync_feedback, ...said.map(({ feedback: f, feedback_saved_time: t }) => ({ w, f, t, user }))],
      sync_attachment: [...queues.sync_attachment, ...files.map((file) => ({ ...queuedFile(file, 'wo', id), user }))],
      sync_acceptance: [
        ...queues.sync_acceptance,
        ...(signed ? [{ data_URI: acceptance.base64, type: 2 as const, asset_id, wo_id: id, user }] : []),
      ],
      sync_fa: [
        ...queues.sync_fa,
        ...fields.map((field) => ({ type: 'fa' as const, id, item: { field, value: sentValue(field, latest[field]), option: '' }, user })),
      ],
      sync_status: [
        ...queues.sync_status,
        ...(wo_status !== null && wo_status !== known.wo_status ? [{ w, s: wo_status, t: this.time.now(), user }] : []),
      ],
    };
  }

  // ---------- copies for work without a network ----------

  /** Reads a work order and keeps a copy for twelve hours. */
  async storeInStorage(wo_id: Id): Promise<void> {
    const details = await this.api.get<WorkOrderDetails>(url`maintenance/work_orders/${wo_id}`);
    const copy: DownloadedWorkOrder = { ...details, expires: Date.now() + KEPT_MS, user: this.userService.getUserId() };
    await this.files.writeRecord(`wo_${wo_id}`, copy);
    if (!this.wo_downloaded.includes(wo_id)) this.wo_downloaded = [...this.wo_downloaded, wo_id];
    this.dialogCtrl.presentToast('PATROL.WORK_ORDER_DOWNLOADED');
  }
  /** The copy with what was done since, or nothing. */
  async getStorageWo(wo_id: Id): Promise<WorkOrderDetails | undefined> {
    const copy = await this.files.readRecord<DownloadedWorkOrder>(`wo_${wo_id}`);
    return copy && String(copy.user) === String(this.userService.getUserId()) ? this.withWaiting(copy) : undefined;
  }
  private async findCopies() {
    for (const name of await this.files.recordNames()) {
      if (!name.startsWith('wo_')) continue;
      const copy = await this.files.readRecord<DownloadedWorkOrder>(name);
      if (!copy || copy.expires < Date.now()) await this.files.removeRecord(name);
      else if (String(copy.user) === String(this.userService.getUserId())) {
        this.wo_downloaded = [...this.wo_downloaded, copy.data.item.wo_id!];
      }
    }
  }
}

/** The record that an entry concerns, as the user knows it. */
function about(entry: Entry): string {
  if ('timestamp' in entry) return entry.wo_name;
  if ('name' in entry) return entry.name;
  return recordOf(entry);
}
function recordOf(entry: Entry): string {
  if ('w' in entry) return String(entry.w);
  if ('i' in entry) return String(entry.i);
  return String('id' in entry ? entry.id : 'wo_id' in entry ? entry.wo_id : entry.path);
}
/** Changes of one kind to one record keep their order. */
const lineOf = ([name, entry]: Sent) => [name, 'type' in entry && entry.type, recordOf(entry)].join(' ');
/** Names what an entry sets, so that a newer one makes it void; feedback, files and new work orders only add. */
function setBy(entry: Entry): unknown {
  if ('f' in entry || 'path' in entry || 'timestamp' in entry) return entry;
  const part = 'item' in entry ? ('field' in entry.item ? entry.item.field : entry.item.wo_employee_id) : '';
  return [entry.user, 'type' in entry && entry.type, recordOf(entry), part].join(' ');
}

/** As it is stored: the addresses under which the screen shows files end with the app, and the page goes on editing its lists. */
const stored = (record: QueuedWorkOrder): QueuedWorkOrder => ({
  ...record,
  attachments: record.attachments?.map(({ src, ...file }) => file),
  wo_feedback: Array.isArray(record.wo_feedback) ? [...record.wo_feedback] : record.wo_feedback,
});
/** One from the creation page holds an empty text there. */
const feedbackOf = ({ wo_feedback }: QueuedWorkOrder): WorkOrderFeedback[] => (Array.isArray(wo_feedback) ? wo_feedback : []);
/** Fields of a new work order that are sent on their own; times come with the status, labels with their ids. */
const EDITED = /^wo_(?!id$|status$|feedback$|start_time|last_start_time|finish_time|.*_label$)/;
/** Durations travel in seconds; losses in a unit of their own have no colon. */
const sentValue = (field: string, value: unknown) =>
  ['wo_downtime', 'wo_prod_losses'].includes(field) && String(value).includes(':') ? hhmmToSecond(value) : value;
