import { Injectable, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Refusal } from '../../core/failure';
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
import { Arrivals } from './arrivals';
import {
  EmployeeChange,
  Entry,
  Owned,
  QueueName,
  QueuedWorkOrder,
  WorkOrderFeedback,
  is,
  isOf,
  pathsOf,
  queueLabels,
  queueNames,
  workOf,
} from './entries';
import { OfflineQueue, refused } from './offline-queue';

/** A change that may wait on the phone. `name`: what the user calls the task. */
export type Change =
  | { kind: 'status'; wo_id: Id; status: WorkOrderStatus }
  | { kind: 'task'; wo_id: Id; wo_task_id: Id; name: string; /** Unless it stays as it is. */ remark?: string; code: TaskResultCode }
  | { kind: 'reading'; wo_id: Id; wo_task_id: Id; name: string; value: unknown; /** Its code. */ parameter: string }
  | { kind: 'feedback'; wo_id: Id; text: string }
  | { kind: 'field'; wo_id: Id; field: string; value: unknown; shown?: Record<string, unknown> }
  | { kind: 'freefield'; wo_id: Id; field: string; value: unknown }
  | { kind: 'employee'; wo_id: Id; employee: EmployeeChange };

/** What the server answers to the reading of a work order. */
export interface WorkOrderDetails {
  data: { item: WorkOrder; [section: string]: any };
}
interface DownloadedWorkOrder extends WorkOrderDetails, Owned {
  expires: number;
  mayBeBarred?: boolean;
}
/** A work order's number, and the record as the server got it. */
interface Numbered {
  id: Id;
  known: Partial<QueuedWorkOrder>;
}

const RUN_LIMIT = 120_000;
const KEPT_MS = 12 * 3_600_000;
/** These travel in one request; of task results and readings at most 80. */
const together: QueueName[][] = [['sync_status', 'sync_task', 'sync_feedback'], ['sync_reading']];
const limits: Partial<Record<QueueName, number>> = { sync_task: 80, sync_reading: 80 };

/**
 * What technicians change reaches the server, or waits on the phone: then it is laid over what the server says, and sent when
 * the user asks. Work orders downloaded for work without a network lie here too.
 */
@Injectable({ providedIn: 'root' })
export class SyncWorkorderService {
  private api = inject(Api);
  private arrivals = inject(Arrivals);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private time = inject(TimeService);
  private transfer = inject(FileTransferService);
  private translate = inject(TranslationService);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  readonly queue = inject(OfflineQueue);

  private running?: Promise<HttpErrorInfo | Refusal | undefined>;
  /** A run that the user has started is over. */
  readonly ended = new Subject<void>();
  /** A run is under way. */
  get loading(): boolean {
    return !!this.running;
  }
  /** What the server refused in this run, and why, as the user reads it. It is tried again in the next. */
  private refusals = new Map<Entry, string>();
  /** What went wrong in the last run. */
  lastFailure?: { time: string; text: string };
  /** New work orders that the server has numbered in this run of the app, by their timestamps. */
  readonly numbered = new Map<number, Numbered>();
  /** Work orders downloaded by anybody, with the names of their records. */
  private copies: (Owned & { wo_id: Id; name: string })[] = [];
  private found = this.findCopies().catch(() => {});
  /** Work orders for which a permit or a procedure was made since they were read. */
  private doubts = new Set<string>();

  nbToSync(): number {
    return this.queue.waiting.length;
  }
  /** What the user entered for other servers. */
  get elsewhere(): Entry[] {
    return this.queue.elsewhere().filter(({ user }) => user === this.userService.getUserId());
  }

  // ---------- changes ----------

  /**
   * Sends a change, or several that one call makes. When no answer comes they wait on the phone: then it answers nothing, and
   * they count as made. What the server refuses reaches the caller.
   */
  sendOrQueue<T>(call: () => Promise<T>, ...changes: Change[]): Promise<T | undefined> {
    return this.queue.send(
      changes.map((change) => this.entryOf(change)),
      call,
    );
  }
  private entryOf(change: Change): Entry {
    const { queue } = this;
    const t = this.time.now();
    switch (change.kind) {
      case 'status':
        return queue.make('sync_status', { w: Number(change.wo_id), s: change.status, t });
      case 'feedback':
        return queue.make('sync_feedback', { w: Number(change.wo_id), f: change.text, t });
      case 'task': {
        const { wo_task_id: i, remark: r, code: c, name, wo_id } = change;
        return queue.make('sync_task', { i, r, c, t, name, wo_id });
      }
      case 'reading': {
        const { wo_task_id: i, value: v, parameter, name, wo_id } = change;
        return queue.make('sync_reading', { i, v, p: parameter, t, synced: false, name, wo_id });
      }
      case 'field': {
        const { wo_id: id, field, value, shown } = change;
        const option = field === 'wo_error_message_id' ? 'oldMessage' : '';
        return queue.make('sync_fa', { type: 'fa', id, item: { field, value, option }, shown });
      }
      case 'freefield':
        return queue.make('sync_fa', { type: 'freefield', id: change.wo_id, item: { field: change.field, value: change.value } });
      case 'employee':
        return queue.make('sync_fa', { type: 'emp', id: change.wo_id, item: change.employee });
    }
  }

  /** Creates a work order and answers its number; without an answer it waits, and its files with it. */
  async saveNewWo(record: WorkOrder, attachments: Attachment[] = []): Promise<Id | undefined> {
    await this.queue.ready;
    let timestamp = Date.now(); // it names the work order, also on a phone whose clock was set back
    while (this.numbered.has(timestamp) || this.queue.waiting.some(isWorkOrder(timestamp))) timestamp++;
    const entry = this.queue.make('sync_new_wo', stored({ ...record, attachments, timestamp }));
    const call = async () => ({ id: (await this.woService.add(record)).data.id, known: entry });
    return (await this.queue.send([entry], call, this.number(entry)))?.id;
  }
  /** Puts the edited version of such a work order in place of the stored one; when that was sent meanwhile, the edits follow. */
  async updateItemSyncNewWo(edited: QueuedWorkOrder): Promise<void> {
    const latest = stored(edited);
    const { timestamp } = latest;
    let numbered: Numbered | undefined;
    try {
      await this.queue.change((entries) => {
        const before = entries.find(isWorkOrder(timestamp)) as QueuedWorkOrder | undefined;
        if (before) return [...entries.filter((entry) => entry !== before), { ...latest, sent: before.sent ?? bare(before) }];
        numbered = this.numbered.get(timestamp);
        if (!numbered) throw new Refusal('DIALOG.NOT_FOUND'); // deleted, or sent by another tab
        return [...entries, ...this.followUps(latest, numbered)];
      });
    } catch (e) {
      if (numbered) this.numbered.set(timestamp, numbered); // the edits are still to be kept
      throw e;
    }
  }
  /** What is cleared is lost for good, files included. */
  async clear(name: QueueName): Promise<void> {
    const entries = this.queue.own(name);
    await this.queue.remove(entries);
    await this.queue.removeFiles(entries.flatMap(pathsOf));
  }

  // ---------- what waits, laid over what was read ----------

  /** A work order as its user left it. */
  async withWaiting<T extends WorkOrderDetails>(details: T): Promise<T> {
    await this.queue.ready.catch(() => {}); // it can be read at least; nothing can be changed before
    return this.lay(details, this.queue.waiting);
  }
  /** A work order on which changes were made, whether they have arrived or wait. */
  withChanges<T extends WorkOrderDetails>(details: T, changes: Change[]): T {
    const entries = changes.map((change) => this.entryOf(change));
    return this.lay(details, entries);
  }
  private lay<T extends WorkOrderDetails>(details: T, entries: Entry[]): T {
    const { data } = details;
    const { item } = data;
    const here = (id: unknown) => String(id) === String(item.wo_id);
    const status = entries.filter(is('sync_status')).filter(({ w }) => here(w));
    item.wo_status = statusAfter(item.wo_status!, status.at(-1)?.s);
    for (const patch of entries.filter(is('sync_fa')).filter(({ id }) => here(id))) {
      if (patch.type === 'fa') Object.assign(item, { [patch.item.field]: patch.item.value }, patch.shown);
      if (patch.type === 'freefield') data['wo_freefields'] = { ...data['wo_freefields'], [patch.item.field]: patch.item.value };
      if (patch.type === 'emp') {
        const row = patch.item;
        const edited = (e: WorkOrderEmployee) => (e.wo_employee_id === row.wo_employee_id ? { ...e, ...row } : e);
        data['employees'] = (data['employees'] ?? []).map(edited);
      }
    }
    const said = entries.filter(is('sync_feedback')).filter(({ w }) => here(w));
    const by = this.userService.getEmployee();
    const feedback = said.map(({ w, f, t }) => ({ wo_id: w, feedback: f, feedback_saved_by: by, feedback_saved_time: t }));
    if (said.length) data['wo_feedback'] = [...(data['wo_feedback'] ?? []), ...feedback];
    for (const task of ((data['tasks'] ?? []) as WorkOrderTaskGroup[]).flatMap(({ rows }) => rows)) {
      const ofTask = ({ i }: { i: Id }) => String(i) === String(task.wo_task_id);
      for (const { c, r = task.wo_task_remark, t } of entries.filter(is('sync_task')).filter(ofTask)) {
        Object.assign(task, { task_result_code: c, wo_task_remark: r, wo_task_result_time: t });
      }
      const reading = entries.filter(is('sync_reading')).filter(ofTask).at(-1);
      if (reading) Object.assign(task, { reading: reading.v, parameter_last_value: reading.v });
    }
    return details;
  }
  /** The status that a work order has for its user. */
  statusOf<Status extends number>(wo_id: Id, status: Status): Status | WorkOrderStatus {
    const changes = this.queue.own('sync_status').filter(({ w }) => String(w) === String(wo_id));
    return statusAfter(status, changes.at(-1)?.s);
  }

  // ---------- the run ----------

  /** Sends what waits, and tells the user how it went. */
  async syncAll(first?: QueueName): Promise<void> {
    if (this.loading) return;
    const failure = await this.run(first);
    this.ended.next();
    if (!failure) return void this.dialogCtrl.presentToast('PATROL.SUCCESSFULLY_SYNCED');
    if (failure instanceof Refusal) {
      await this.dialogCtrl.stdAlert('PATROL.DATA_NOT_SYNCED', failure.message, 'DIALOG.CLOSE');
      return this.passRefused();
    }
    if (!failure.noAnswer) await this.dialogCtrl.handle_error(failure);
    this.dialogCtrl.presentToast('PATROL.CANNOT_SYNC');
  }
  /**
   * Sends everything that waits, in the order of the queues, or one queue before the others; of those that travel in batches
   * one request. It ends when all is sent or refused, or when the server can't be reached, and answers what went wrong.
   */
  run(first?: QueueName): Promise<HttpErrorInfo | Refusal | undefined> {
    return (this.running ??= this.runOnce(first));
  }
  /**
   * Sends all that waits for a work order: after its next step it would undo that, or come too late. What the server refuses is
   * told once: then the user can go on all the same.
   */
  async bring(wo_id: Id): Promise<void> {
    const isMeant = (entry: Entry) => String(workOf(entry)) === String(wo_id);
    const waits = () => this.queue.waiting.some(isOf(wo_id));
    await this.running;
    const failure = this.queue.waiting.some(isMeant) && (await (this.running ??= this.runOnce(undefined, isMeant)));
    if (!waits()) return;
    if (!(failure instanceof Refusal) || !this.refusals.size) throw failure || new Refusal('PATROL.DATA_NOT_SYNCED');
    await this.passRefused();
    throw new Refusal(`${failure.message}\n\n${this.translate.instant('PATROL.GO_ON_ALL_THE_SAME')}`);
  }
  private async passRefused() {
    for (const entry of this.refusals.keys()) {
      const pass = (one: Entry): Entry => (one === entry ? { ...one, passed: true } : one);
      await this.queue.change((entries) => entries.map(pass), { done: true });
    }
  }
  private async runOnce(first?: QueueName, isMeant?: (entry: Entry) => boolean) {
    const failure = await this.queue.alone(() => this.sendAll(first, isMeant)).catch((e) => e);
    this.running = undefined;
    const text = failure?.noAnswer ? this.translate.instant('DIALOG.NO_NETWORK') : failure && this.dialogCtrl.reason(failure);
    const lines = [...this.refusals.values(), ...(text ? [text] : [])];
    this.lastFailure = lines.length ? { time: this.time.now(), text: lines.join('\n') } : undefined;
    return failure ?? (lines.length ? new Refusal(lines.join('\n')) : undefined);
  }
  private async sendAll(first?: QueueName, isMeant = (_: Entry) => true) {
    this.refusals.clear();
    this.lastFailure = undefined;
    this.api.clearCache();
    this.queue.requireTurn();
    await this.queue.removeOlder(); // another tab could only store them
    const once = together.flat().includes(first!);
    const names = once ? [first!] : [...new Set([first ?? queueNames[0], ...queueNames])];
    for (let batch; (batch = this.next(names, isMeant)).length;) {
      await this.deliver(batch);
      if (once) break;
    }
  }
  /** What goes out next: the first of what this run has not tried yet, with all that travels along. */
  private next(names: QueueName[], isMeant: (entry: Entry) => boolean): Entry[] {
    const isUntried = (entry: Entry) => !this.refusals.has(entry) && isMeant(entry) && !this.queue.isEarly(entry);
    const untried = (name: QueueName) => (this.queue.own(name) as Entry[]).filter(isUntried);
    const [first] = names.flatMap(untried);
    const mates = together.find((queues) => queues.includes(first?.queue));
    if (!mates) return first ? [first] : [];
    return mates.filter((name) => names.includes(name)).flatMap((name) => untried(name).slice(0, limits[name]));
  }
  /** A request for several that is refused goes again in halves, until the ones to blame are found. */
  private async deliver(batch: Entry[]): Promise<void> {
    const [entry] = batch;
    try {
      if (entry.queue === 'sync_attachment') await this.transfer.bring(entry);
      else if (entry.queue === 'sync_new_wo') await this.queue.deliver(batch, () => this.numberOf(entry), this.number(entry));
      else await this.queue.deliver(batch, () => this.post(batch));
    } catch (e) {
      if (!refused(e)) throw e;
      const middle = Math.ceil(batch.length / 2);
      if (middle === batch.length)
        this.refusals.set(entry, `${this.translate.instant(queueLabels[entry.queue])} ${about(entry)}: ${this.dialogCtrl.reason(e)}`);
      else
        for (const half of [batch.slice(0, middle), batch.slice(middle)]) {
          const left = half.filter((one) => this.queue.waiting.includes(one)); // some may be cleared by now, or void
          if (left.length) await this.deliver(left);
        }
    }
  }
  private async post(batch: Entry[]): Promise<unknown> {
    const [entry] = batch;
    for (const one of batch) await this.arrivals.mustStillCount(one);
    if (entry.queue === 'sync_fa') return this.patch(entry);
    if (entry.queue === 'sync_acceptance') {
      const { wo_id, data_URI, type, asset_id } = entry;
      return this.woService.addSignature(wo_id, { data_URI, type, asset_id });
    }
    const arrived = await this.arrivals.among(batch);
    if (arrived.size === batch.length) return undefined;
    const of = (wanted: QueueName) =>
      batch
        .filter((one) => one.queue === wanted && !arrived.has(one))
        .map(({ queue, passed, user, server, name, wo_id, ...sent }: any) => sent);
    const [path, body] =
      entry.queue === 'sync_reading'
        ? [url`maintenance/sync_parameters/`, { p: of('sync_reading') }]
        : [url`maintenance/sync/`, { d: of('sync_status'), e: of('sync_task'), g: of('sync_feedback'), h: [] }];
    const reply = await this.api.post(path, body, { timeout: RUN_LIMIT });
    if (!reply?.data) throw new HttpErrorInfo('NoData', 500);
    return reply;
  }
  private async patch(entry: Entry<'sync_fa'>) {
    const { id, item } = entry;
    const options = { again: true, timeout: RUN_LIMIT };
    if (entry.type === 'emp') {
      const { employees = [] } = (await this.woService.read(id)).data;
      const { wo_employee_id } = entry.item;
      const row = employees.find((one: WorkOrderEmployee) => one.wo_employee_id === wo_employee_id);
      if (!row) return undefined; // taken off the work meanwhile
      return this.api.put(url`maintenance/work_orders/${id}/employees/${wo_employee_id!}`, { ...row, ...item }, options);
    }
    const path = entry.type === 'fa' ? url`maintenance/work_orders/${id}` : url`maintenance/work_orders/${id}/freefields/`;
    return this.api.patch(path, item, options);
  }

  // ---------- new work orders ----------

  private async numberOf(entry: QueuedWorkOrder): Promise<Numbered> {
    const found = await this.arrivals.workOrder(entry);
    if (found) return { id: found, known: entry.sent ?? entry };
    const { queue, passed, user, server, sent, ...record } = entry;
    return { id: (await this.woService.post(record, RUN_LIMIT)).data.id, known: entry };
  }
  /** What was done on a new work order follows under its number. Somebody may have gone on working on it while it was sent. */
  private number({ timestamp }: QueuedWorkOrder) {
    return (entries: readonly Entry[], { id, known }: Numbered): readonly Entry[] => {
      const latest = entries.find(isWorkOrder(timestamp)) as QueuedWorkOrder | undefined;
      const others = entries.filter((entry) => entry !== latest);
      return latest ? [...others, ...this.followUps(latest, { id, known: bare(known) })] : others;
    };
  }
  /** What the server does not know yet of a work order that it has numbered, each change under the new id. */
  private followUps(latest: QueuedWorkOrder, { id, known }: Numbered): Entry[] {
    this.numbered.set(latest.timestamp, { id, known: latest });
    const { wo_status, acceptance, wo_asset_id: asset_id } = latest;
    const said = feedbackOf(latest).slice(feedbackOf(known).length);
    const files = (latest.attachments ?? []).filter(({ path }) => !known.attachments?.some((file) => file.path === path));
    const signed = acceptance?.base64 && acceptance.base64 !== known.acceptance?.base64;
    const fields = (Object.keys(latest) as (keyof WorkOrder)[]).filter((field) => EDITED.test(field) && latest[field] !== known[field]);
    return [
      ...said.map(({ feedback: f, feedback_saved_time: t }) => this.queue.make('sync_feedback', { w: Number(id), f, t })),
      ...files.map((file) => this.transfer.entryOf(file, 'wo', id)),
      ...(signed ? [this.queue.make('sync_acceptance', { data_URI: acceptance.base64, type: 2, asset_id, wo_id: id })] : []),
      ...fields.map((field) => this.entryOf({ kind: 'field', wo_id: id, field, value: sentValue(field, latest[field]) })),
      ...(wo_status !== null && wo_status !== known.wo_status ? [this.entryOf({ kind: 'status', wo_id: id, status: wo_status })] : []),
    ];
  }

  // ---------- copies for work without a network ----------

  /** The user's downloaded work orders. */
  get wo_downloaded(): Id[] {
    return this.copies.filter((copy) => this.queue.isOwn(copy)).map(({ wo_id }) => wo_id);
  }
  private copyOf(wo_id: Id) {
    return this.copies.find((copy) => this.queue.isOwn(copy) && String(copy.wo_id) === String(wo_id));
  }
  /** Reads a work order and keeps a copy for twelve hours. */
  async storeInStorage(wo_id: Id): Promise<void> {
    const details = await this.api.get<WorkOrderDetails>(url`maintenance/work_orders/${wo_id}`);
    const { owner } = this.queue;
    const name = this.copyOf(wo_id)?.name ?? `wo_${wo_id}_${owner.user}_${Date.now()}`;
    await this.files.writeRecord(name, { ...details, ...owner, expires: Date.now() + KEPT_MS });
    this.doubts.delete(String(wo_id));
    if (!this.copyOf(wo_id)) this.copies.push({ ...owner, wo_id, name });
    this.dialogCtrl.presentToast('PATROL.WORK_ORDER_DOWNLOADED');
  }
  /** A newer reading replaces the copy, where there is one: what bars the start of the work must stand in it too. */
  async renewCopy(details: WorkOrderDetails): Promise<void> {
    const wo_id = details.data.item.wo_id!;
    this.doubts.delete(String(wo_id));
    await this.found;
    const copy = this.copyOf(wo_id);
    if (copy) await this.files.writeRecord(copy.name, { ...details, ...this.queue.owner, expires: Date.now() + KEPT_MS });
  }
  /** Comes before whatever may bar the start of the work. On a full phone, which can't remember that, the copy has to go. */
  async doubt(wo_id: Id): Promise<void> {
    this.doubts.add(String(wo_id));
    await this.found;
    const copy = this.copyOf(wo_id);
    const details = copy && (await this.files.readRecord<DownloadedWorkOrder>(copy.name));
    if (!details) return;
    await this.files.writeRecord(copy.name, { ...details, mayBeBarred: true }).catch(() => {
      this.copies = this.copies.filter((one) => one !== copy);
      return this.files.removeRecord(copy.name);
    });
  }
  /** Until the server is read again, nobody knows whether its work may start. */
  mayBeBarred(wo_id: Id): boolean {
    return this.doubts.has(String(wo_id));
  }
  /** The copy with what was done since, or nothing. */
  async getStorageWo(wo_id: Id): Promise<WorkOrderDetails | undefined> {
    await this.found;
    const name = this.copyOf(wo_id)?.name;
    const copy = name && (await this.files.readRecord<DownloadedWorkOrder>(name));
    if (!copy) return undefined;
    if (copy.mayBeBarred) this.doubts.add(String(wo_id));
    return this.withWaiting(copy);
  }
  private async findCopies() {
    await this.queue.ready;
    for (const name of (await this.files.recordNames()).filter((name) => name.startsWith('wo_'))) {
      const copy = await this.files.readRecord<DownloadedWorkOrder>(name);
      if (!copy || copy.expires < Date.now()) {
        await this.files.removeRecord(name);
        continue;
      }
      const { user, server = this.queue.owner.server, data } = copy;
      if (!copy.server) await this.files.writeRecord(name, { ...copy, server }); // from an earlier version
      this.copies.push({ user, server, wo_id: data.item.wo_id!, name });
    }
  }
}

/** A status that waits doesn't bring back work that is over. */
const statusAfter = <Status extends number>(now: Status, waiting?: WorkOrderStatus): Status | WorkOrderStatus =>
  waiting === undefined || now > 7 || (now > 5 && waiting < 6) ? now : waiting;
/** The record that an entry concerns, as the user knows it. */
function about(entry: Entry): unknown {
  if (entry.queue === 'sync_new_wo') return entry.wo_name;
  if ('name' in entry) return entry.name;
  return 'w' in entry ? entry.w : 'id' in entry ? entry.id : entry.wo_id;
}
const isWorkOrder = (timestamp: number) => (entry: Entry) => entry.queue === 'sync_new_wo' && entry.timestamp === timestamp;
/** As it is stored: the addresses under which the screen shows files end with the app, and the page goes on editing its lists. */
const stored = <T extends Partial<QueuedWorkOrder>>(record: T): T => ({
  ...record,
  attachments: record.attachments?.map(({ src, ...file }) => file),
  wo_feedback: Array.isArray(record.wo_feedback) ? [...record.wo_feedback] : record.wo_feedback,
});
/** The record itself, without what was done on it. */
const bare = ({ sent, attachments, acceptance, authorisationImage, wo_feedback, ...record }: Partial<QueuedWorkOrder>) => record;
/** One from the creation page holds an empty text there. */
const feedbackOf = ({ wo_feedback }: Partial<QueuedWorkOrder>): WorkOrderFeedback[] => (Array.isArray(wo_feedback) ? wo_feedback : []);
/** Fields of a new work order that are sent on their own; times come with the status, labels with their ids. */
const EDITED = /^wo_(?!id$|status$|feedback$|start_time|last_start_time|finish_time|.*_label$)/;
/** Durations travel in seconds; losses in a unit of their own have no colon. */
const sentValue = (field: string, value: unknown) =>
  ['wo_downtime', 'wo_prod_losses'].includes(field) && String(value).includes(':') ? hhmmToSecond(value) : value;
