import { Injectable, inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { HttpErrorInfo, Refusal } from '../core/failure';
import { TimeService } from '../core/time.service';
import { TranslationService } from '../core/translation.service';
import { UserService } from '../core/user.service';
import { Api, Path, url } from './api';
import { Attachment } from './attachment';
import { FileTransferService } from './device/file-transfer';
import { FileService } from './device/files';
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
import { TaskResultCode, WorkOrder, WorkOrderEmployee, WorkOrderStatus, WorkOrderTaskGroup } from './work-order';
import { WorkOrderService } from './work-order.service';

type Id = number | string;

/** A change that may wait on the phone. */
export type Change =
  | { kind: 'status'; wo_id: Id; status: WorkOrderStatus }
  | { kind: 'task'; wo_task_id: Id; remark: string; code: TaskResultCode }
  | { kind: 'reading'; wo_task_id: Id; value: unknown; parameter: string }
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

const BATCH = 80;
const RUN_LIMIT = 120_000;
const KEPT_MS = 12 * 3_600_000;
const labels: Record<QueueName, string> = {
  sync_new_wo: 'WORK_ORDER',
  sync_acceptance: 'ACCEPTED_BY',
  sync_attachment: 'ATTACHMENTS',
  sync_fa: 'FAILURE_ANALYSIS',
  sync_status: 'STATUS',
  sync_task: 'TASKS',
  sync_feedback: 'FEEDBACK',
  sync_reading: 'READING',
};

/** The server will never take it, or its file is gone: the others need not wait for it. */
const refused = (e: unknown): e is Error =>
  e instanceof Refusal || (e instanceof HttpErrorInfo && e.status! >= 400 && e.status! < 500 && e.status !== 401 && e.status !== 408);
const sent = <T extends object>({ user, ...entry }: T & { user: Id }) => entry;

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
  /** What the server refused in the last run, and why. It is tried again in the next. */
  readonly refusals = new Map<Entry, string>();
  /** Why the last run ended early. */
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

  /**
   * Sends a change, or keeps it when no answer comes; then it answers nothing, and the change counts as made. Any other
   * failure reaches the caller. While older changes of its kind wait, it waits behind them: an old status must not
   * overwrite a newer one.
   */
  async sendOrQueue<T>(call: () => Promise<T>, change: Change): Promise<T | undefined> {
    await this.queue.ready;
    if (!this.waits(change)) {
      try {
        return await call();
      } catch (e) {
        if (!(e instanceof HttpErrorInfo) || !e.noAnswer) throw e;
        this.api.forgetWrite();
      }
    }
    await this.keep(change);
    this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
    return undefined;
  }

  private waits(change: Change): boolean {
    const same = (a: Id, b: unknown) => String(a) === String(b);
    switch (change.kind) {
      case 'status':
        return this.queue.own('sync_status').some(({ w }) => same(w, change.wo_id));
      case 'task':
        return this.queue.own('sync_task').some(({ i }) => same(i, change.wo_task_id));
      case 'reading':
        return this.queue.own('sync_reading').some(({ i }) => same(i, change.wo_task_id));
      case 'feedback':
        return this.queue.own('sync_feedback').some(({ w }) => same(w, change.wo_id));
      default:
        return this.queue.own('sync_fa').some((entry) => same(entry.id, change.wo_id) && entry.type === patchType(change.kind));
    }
  }

  private keep(change: Change): Promise<void> {
    const t = this.time.now();
    switch (change.kind) {
      case 'status':
        return this.queue.add('sync_status', { w: Number(change.wo_id), s: change.status, t });
      case 'task':
        return this.queue.add('sync_task', { i: change.wo_task_id, r: change.remark, c: change.code, t });
      case 'feedback':
        return this.queue.add('sync_feedback', { w: Number(change.wo_id), f: change.text, t });
      case 'field': {
        const { wo_id: id, field, value, shown } = change;
        const option = field === 'wo_error_message_id' ? 'oldMessage' : '';
        return this.keepPatch({ type: 'fa', id, item: { field, value, option }, shown });
      }
      case 'freefield':
        return this.keepPatch({ type: 'freefield', id: change.wo_id, item: { field: change.field, value: change.value } });
      case 'reading': {
        const { wo_task_id: i, value: v, parameter } = change;
        const reading = { i, v, p: parameter.split(' ')[0], t, synced: false as const, user: this.userService.getUserId() };
        return this.replace('sync_reading', (entry) => String(entry.i) === String(i), reading);
      }
      case 'employee': {
        const { wo_id: id, employee: item } = change;
        const patch: QueuedPatch = { type: 'emp', id, item, user: this.userService.getUserId() };
        return this.replace('sync_fa', (entry) => entry.type === 'emp' && entry.item.wo_employee_id === item.wo_employee_id, patch);
      }
    }
  }
  private keepPatch(patch: Omit<Extract<QueuedPatch, { type: 'fa' }>, 'user'> | Omit<Extract<QueuedPatch, { type: 'freefield' }>, 'user'>) {
    return this.queue.change(({ sync_fa }) => ({ sync_fa: [...sync_fa, { ...patch, user: this.userService.getUserId() } as QueuedPatch] }));
  }
  /** The newer entry takes the place of the older, or the end of the queue. */
  private replace<Name extends QueueName>(name: Name, older: (entry: Entry<Name>) => boolean, newer: Entry<Name>): Promise<void> {
    return this.queue.change((queues) => {
      const entries = queues[name] as readonly Entry<Name>[];
      const at = entries.findIndex((entry) => String(entry.user) === String(newer.user) && older(entry));
      return { [name]: at < 0 ? [...entries, newer] : entries.map((entry, i) => (i === at ? newer : entry)) };
    });
  }

  /** Keeps a work order that could not be created; its files wait with it. */
  async saveNewWo(record: WorkOrder, attachments: Attachment[] = []): Promise<void> {
    const files = attachments.map(({ src, ...file }) => file);
    await this.queue.add('sync_new_wo', { ...record, attachments: files, timestamp: Date.now() });
    this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
  }
  /** Puts the edited version of such a work order in place of the stored one; when that was sent meanwhile, the edits follow. */
  async updateItemSyncNewWo(edited: QueuedWorkOrder): Promise<void> {
    const { timestamp } = edited;
    const latest = { ...edited };
    await this.queue.change((queues) => {
      const others = queues.sync_new_wo.filter((entry) => entry.timestamp !== timestamp);
      if (others.length < queues.sync_new_wo.length) return { sync_new_wo: [...others, latest] };
      return this.numbered.has(timestamp) ? this.followUps(latest, queues) : {};
    });
  }
  clear(name: QueueName): Promise<void> {
    return this.queue.remove(name, this.queue.own(name));
  }

  // ---------- what waits, laid over what was read ----------

  /** A work order as its user left it. */
  async withWaiting<T extends WorkOrderDetails>(details: T): Promise<T> {
    await this.queue.ready;
    const { data } = details;
    const { item } = data;
    const here = (id: unknown) => String(id) === String(item.wo_id);
    const status = this.queue
      .own('sync_status')
      .filter(({ w }) => here(w))
      .at(-1);
    if (status) item.wo_status = status.s;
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
  statusOf(wo_id: Id, status: number): number {
    return (
      this.queue
        .own('sync_status')
        .filter(({ w }) => String(w) === String(wo_id))
        .at(-1)?.s ?? status
    );
  }

  // ---------- the run ----------

  /** Sends everything that waits, or one queue. It ends when all is sent or refused, or when the server can't be reached. */
  async syncAll(only?: QueueName): Promise<void> {
    if (this.loading) return;
    this.loading = true;
    this.refusals.clear();
    try {
      await this.queue.ready;
      for (const name of only ? [only] : queueNames) await this.stages[name]();
      if (this.refusals.size) await this.tellRefusals();
      else this.dialogCtrl.presentToast('PATROL.SUCCESSFULLY_SYNCED');
    } catch (e) {
      this.lastFailure = { time: this.time.now(), text: String(e) };
      if (!(e instanceof HttpErrorInfo && e.noAnswer)) await this.dialogCtrl.handle_error(e);
      this.dialogCtrl.presentToast('PATROL.CANNOT_SYNC');
    } finally {
      this.loading = false;
    }
  }

  private stages: Record<QueueName, () => Promise<void>> = {
    sync_new_wo: () => this.each('sync_new_wo', (entry) => this.create(entry)),
    sync_acceptance: () =>
      this.each('sync_acceptance', async (entry) => {
        const { data_URI, type, asset_id, wo_id } = entry;
        await this.woService.addSignature(wo_id, { data_URI, type, asset_id });
        await this.queue.remove('sync_acceptance', [entry]);
      }),
    sync_attachment: () =>
      this.each('sync_attachment', async (entry) => {
        const { page, target_id, name, ext, path, origin: sourcefrom, thumbnail_base64 } = entry;
        await this.transfer.upload({ id: null, name, ext, path, sourcefrom, thumbnail_base64 }, page, target_id);
        await this.queue.remove('sync_attachment', [entry]);
        await this.files.remove(path);
      }),
    sync_fa: () =>
      this.each('sync_fa', async (entry) => {
        await this.patch(entry);
        await this.queue.remove('sync_fa', [entry]);
      }),
    sync_status: () => this.batches(),
    sync_task: () => this.batches(),
    sync_feedback: () => this.batches(),
    sync_reading: async () => {
      for (let batch; (batch = this.next('sync_reading')).length;) {
        await this.together([batch.map((entry) => ['sync_reading', entry])], url`maintenance/sync_parameters/`, ({ sync_reading }) => ({
          p: sync_reading,
        }));
      }
    },
  };

  /** The entries that this run has not tried yet. */
  private next<Name extends QueueName>(name: Name, most = BATCH): Entry<Name>[] {
    return this.queue
      .own(name)
      .filter((entry) => !this.refusals.has(entry))
      .slice(0, most);
  }

  private async each<Name extends QueueName>(name: Name, send: (entry: Entry<Name>) => Promise<void>) {
    for (let entry; (entry = this.next(name, 1)[0]);) {
      try {
        await send(entry);
      } catch (e) {
        this.refuse(entry, e);
      }
    }
  }
  /** Ends the run unless the failure concerns this entry alone. */
  private refuse(entry: Entry, e: unknown) {
    if (!refused(e)) throw e;
    const told = e instanceof HttpErrorInfo ? e.error?.message : e.message;
    this.refusals.set(entry, this.translate.instant(told || 'DIALOG.BAD_REQUEST'));
  }

  private patch(entry: QueuedPatch) {
    const { id, item } = entry;
    const options = { again: true, timeout: RUN_LIMIT };
    if (entry.type === 'emp')
      return this.api.put(url`maintenance/work_orders/${id}/employees/${entry.item.wo_employee_id!}`, item, options);
    const path = entry.type === 'fa' ? url`maintenance/work_orders/${id}` : url`maintenance/work_orders/${id}/freefields/`;
    return this.api.patch(path, item, options);
  }

  /** Posts a new work order. What was done on it follows under its new id; both are stored in one go. */
  private async create(entry: QueuedWorkOrder) {
    const { timestamp } = entry;
    // Numbered already, but the phone could not store it: it must not be made twice.
    if (!this.numbered.has(timestamp)) {
      const { id } = (await this.woService.post(sent(entry), RUN_LIMIT)).data;
      this.numbered.set(timestamp, { id, known: { ...entry, wo_feedback: [], attachments: [], acceptance: undefined } });
    }
    await this.queue.change((queues) => {
      // Somebody may have gone on working on it while it was sent.
      const latest = queues.sync_new_wo.find((waiting) => waiting.timestamp === timestamp) ?? entry;
      return { sync_new_wo: queues.sync_new_wo.filter((waiting) => waiting !== latest), ...this.followUps(latest, queues) };
    });
  }
  /** What the server does not know yet of a work order that it has numbered, each change under the new id. */
  private followUps(latest: QueuedWorkOrder, queues: Queues): Partial<Queues> {
    const { id, known } = this.numbered.get(latest.timestamp)!;
    this.numbered.set(latest.timestamp, { id, known: latest });
    const { user, wo_status, acceptance, wo_asset_id: asset_id } = latest;
    const t = this.time.now();
    const list = <T>(value: T[] | unknown): T[] => (Array.isArray(value) ? value : []);
    const fresh = <T>(field: 'wo_feedback' | 'attachments') =>
      list<T>(latest[field]).filter((entry) => !list<T>(known[field]).includes(entry));
    const signed = acceptance?.base64 && acceptance.base64 !== known.acceptance?.base64;
    const fields = (Object.keys(latest) as (keyof WorkOrder)[]).filter(
      (field) => field.startsWith('wo_') && !['wo_feedback', 'wo_status'].includes(field) && latest[field] !== known[field],
    );
    return {
      sync_feedback: [
        ...queues.sync_feedback,
        ...fresh<WorkOrderFeedback>('wo_feedback').map((said) => ({ w: Number(id), f: said.feedback, t: said.feedback_saved_time, user })),
      ],
      sync_attachment: [
        ...queues.sync_attachment,
        ...fresh<Attachment>('attachments').map((file) => ({ ...queuedFile(file, 'wo', id), user })),
      ],
      sync_acceptance: [
        ...queues.sync_acceptance,
        ...(signed ? [{ data_URI: acceptance.base64, type: 2 as const, asset_id, wo_id: id, user }] : []),
      ],
      sync_fa: [
        ...queues.sync_fa,
        ...fields.map((field) => ({ type: 'fa' as const, id, item: { field, value: latest[field], option: '' }, user })),
      ],
      sync_status: [
        ...queues.sync_status,
        ...(wo_status !== null && wo_status !== known.wo_status ? [{ w: Number(id), s: wo_status, t, user }] : []),
      ],
    };
  }

  /** Status changes, task results and feedback travel together. */
  private async batches() {
    for (;;) {
      const status = this.next('sync_status', Infinity);
      const tasks = this.next('sync_task');
      const feedback = this.next('sync_feedback', Infinity);
      if (!status.length && !tasks.length && !feedback.length) return;
      const all = [
        ...status.map((entry) => ['sync_status', entry] as Sent),
        ...tasks.map((entry) => ['sync_task', entry] as Sent),
        ...feedback.map((entry) => ['sync_feedback', entry] as Sent),
      ];
      await this.together([all], url`maintenance/sync/`, ({ sync_status, sync_task, sync_feedback }) => ({
        d: sync_status,
        e: sync_task,
        g: sync_feedback,
        h: [],
      }));
    }
  }
  /** Sends entries in one request. A refused batch is sent again entry by entry, to find the one that is to blame. */
  private async together(batches: Sent[][], path: Path, body: (entries: Record<QueueName, object[]>) => object): Promise<void> {
    for (const batch of batches) {
      const of = (name: QueueName) => batch.filter(([queue]) => queue === name).map(([, entry]) => sent(entry));
      const entries = Object.fromEntries(queueNames.map((name) => [name, of(name)])) as Record<QueueName, object[]>;
      try {
        const reply = await this.api.post(path, body(entries), { timeout: RUN_LIMIT });
        if (!reply?.data) throw new HttpErrorInfo('NoData', 500);
        await this.queue.change((queues) => {
          const gone = new Set<unknown>(batch.map(([, entry]) => entry));
          return Object.fromEntries(
            queueNames.map((name) => [name, (queues[name] as readonly Entry[]).filter((entry) => !gone.has(entry))]),
          );
        });
      } catch (e) {
        if (batch.length === 1) this.refuse(batch[0][1], e);
        else if (refused(e))
          await this.together(
            batch.map((entry) => [entry]),
            path,
            body,
          );
        else throw e;
      }
    }
  }

  private async tellRefusals() {
    const lines = [...this.refusals].map(([entry, why]) => {
      const name = queueNames.find((queue) => this.queue.holds(queue, entry))!;
      return `${this.translate.instant(labels[name])} ${about(entry)}: ${why}`;
    });
    await this.dialogCtrl.stdAlert('PATROL.DATA_NOT_SYNCED', lines.join('\n'), 'DIALOG.CLOSE');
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

type Sent = [queue: QueueName, entry: Entry];
const patchType = (kind: Change['kind']) => ({ field: 'fa', freefield: 'freefield', employee: 'emp' })[kind as 'field'];

/** The record that an entry concerns, as the user knows it. */
function about(entry: Entry): string {
  if ('timestamp' in entry) return entry.wo_name;
  if ('name' in entry) return entry.name;
  if ('w' in entry) return String(entry.w);
  return String('i' in entry ? entry.i : 'wo_id' in entry ? entry.wo_id : entry.id);
}
