import { Injectable, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Refusal, isRefused } from '../../core/failure';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { Api } from '../api';
import { Attachment } from '../attachment';
import { FileTransferService } from '../device/file-transfer';
import { FileService } from '../device/files';
import { WorkOrder, WorkOrderStatus } from '../records/work-order';
import { WorkOrderService } from '../records/work-order.service';
import { Change, Changes } from './changes';
import { Copies } from './copies';
import { Entry, QueueName, is } from './entries';
import { detailsOf } from './new-work-orders';
import { OfflineQueue, goesBefore } from './offline-queue';
import { Outbox, Outcome, isAmong, travelsWithOthers } from './outbox';
import { WorkOrderDetails, lay } from './overlay';

export type { Change } from './changes';
export type { WorkOrderDetails } from './overlay';

/** What waits is tried again after so long. */
const PAUSE = 10_000;

/**
 * What technicians do without a network. Each change is stored in the queue, shows at once, and goes out by its page's own call. Without
 * an answer it waits there, until a run sends it: when the line answers again, or when its user says so.
 */
@Injectable({ providedIn: 'root' })
export class SyncWorkorderService {
  private api = inject(Api);
  private changes = inject(Changes);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private outbox = inject(Outbox);
  private time = inject(TimeService);
  private transfer = inject(FileTransferService);
  private woService = inject(WorkOrderService);
  readonly copies = inject(Copies);
  readonly queue = inject(OfflineQueue);

  /** A run is under way. */
  loading = false;
  /** What went wrong in the last run. */
  lastFailure?: { time: string; text: string };
  /** Something was sent, or refused: what pages show may be old. */
  readonly ended = new Subject<void>();
  /** The change that was made last, on its way. */
  private last: Promise<unknown> = Promise.resolve();

  constructor() {
    this.api.answers.subscribe(() => this.sendQuietly());
    addEventListener('online', () => this.sendQuietly());
    setInterval(() => this.sendQuietly(), PAUSE);
  }

  nbToSync(): number {
    return this.queue.waiting.length;
  }
  /** What the user entered for other servers. */
  get elsewhere(): Entry[] {
    return this.queue.elsewhere().filter(({ user }) => user === this.queue.owner.user);
  }

  // ---------- changes ----------

  /**
   * Sends a change, or several that one call makes. The phone has them first. When no answer comes they wait there: then it answers
   * nothing, and they count as made. What the server refuses reaches the caller.
   */
  sendOrQueue<T>(call: () => Promise<T>, ...changes: Change[]): Promise<T | undefined> {
    return this.sendAsked(this.entriesOf(changes), call);
  }
  /** Nothing is left of what the server refuses. `files` follow by themselves. */
  private async sendAsked<T>(entries: Entry[], call: () => Promise<T>, files: Entry[] = []): Promise<T | undefined> {
    await this.store(entries, files);
    return this.inTurn(async () => {
      try {
        return await this.sendNow(entries, call);
      } catch (e) {
        await this.queue.remove([...entries, ...files]);
        throw e;
      }
    });
  }
  /**
   * Keeps changes for which nobody waits: it ends when the phone has them. What the server refuses stays there, and is told. Without a
   * call of its own a run sends them.
   */
  async keep<T>(changes: Change[], call?: () => Promise<T>): Promise<{ reply: Promise<T | undefined> }> {
    const entries = this.entriesOf(changes);
    await (call ? this.store(entries) : this.queue.add(entries));
    const send = async () => {
      try {
        if (call) return await this.sendNow(entries, call);
        this.tell(await this.outbox.run(goesBefore(this.queue.idNow(changes[0].wo_id))));
      } catch (e) {
        this.tell({ refusals: await Promise.all(entries.map((entry) => this.outbox.refuse(entry, e))) });
      }
      return undefined;
    };
    return { reply: this.inTurn(send) };
  }
  private entriesOf(changes: Change[]): Entry[] {
    return changes.map((change) => this.changes.entryOf(change));
  }
  private store(entries: Entry[], files: Entry[] = []): Promise<void> {
    for (const { key } of entries) this.queue.fresh.add(key);
    return this.queue.add([...entries, ...files]);
  }
  /** Changes leave in the order in which they were made, and what was refused is known before the next one goes. */
  private inTurn<T>(send: () => Promise<T>): Promise<T> {
    const sending = this.last.then(send);
    this.last = sending.catch(() => {});
    return sending;
  }
  private async sendNow<T>(entries: Entry[], call: () => Promise<T>): Promise<T | undefined> {
    const { api, outbox, queue } = this;
    try {
      const ahead = queue.ahead(entries[0]);
      if (ahead.length && !api.isSilent) await this.tell(await outbox.run(isAmong(ahead)));
      const reply = await outbox.first(entries, call);
      if (!queue.waiting.some(isAmong(entries))) return reply;
    } catch (e) {
      if (isRefused(e)) throw e;
      api.forgetWrite();
      if ((e as HttpErrorInfo).status === 401) await this.dialogCtrl.handle_error(e); // it waits while its user signs in again
    }
    this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
    return undefined;
  }
  /** What is cleared is lost for good, files included; a new work order takes along what was done on it. */
  async clear(entries: Entry[]): Promise<void> {
    const all = entries.flatMap((entry) => (entry.queue === 'sync_new_wo' ? [entry, ...this.queue.partsOf(entry)] : entry));
    await this.queue.remove(all);
    this.api.writes++; // pages still show it
    await Promise.all(all.filter(is('sync_attachment')).map(({ path }) => this.files.remove(path)));
  }

  // ---------- new work orders ----------

  /** Creates a work order and answers its number; without an answer it waits, and its files with it. */
  async saveNewWo(record: WorkOrder, attachments: Attachment[] = []): Promise<Id | undefined> {
    const entry = this.queue.make('sync_new_wo', { ...record, timestamp: Date.now() });
    const files = attachments.map((file) => this.transfer.entryOf(file, 'wo', entry.timestamp));
    const create = async () => {
      const { id } = (await this.woService.add(record)).data;
      await this.queue.number(entry, id).catch(() => {}); // on a full phone
      return id;
    };
    return this.sendAsked([entry], create, files);
  }
  /** As its user has left it; nothing when it was deleted, or has its number. */
  async newWorkOrder(timestamp: Id): Promise<WorkOrderDetails | undefined> {
    const { queue } = this;
    await queue.ready;
    const entry = queue.unnumbered.find((one) => String(one.timestamp) === String(timestamp));
    return entry && detailsOf(entry, queue.partsOf(entry), queue.maker);
  }

  // ---------- what waits, laid over what was read ----------

  /** A work order as its user left it. */
  async withWaiting<T extends WorkOrderDetails>(details: T): Promise<T> {
    await this.queue.ready.catch(() => {}); // it can be read at least; nothing can be changed before
    return lay(details, this.queue.entries, this.queue.maker);
  }
  /** A work order on which changes were made, whether they have arrived or wait. */
  withChanges<T extends WorkOrderDetails>(details: T, changes: Change[]): T {
    return lay(details, this.entriesOf(changes), this.queue.maker);
  }
  /** The status that a work order has for its user. */
  statusOf<Status extends number>(wo_id: Id, status: Status): Status | WorkOrderStatus {
    return this.queue.own('sync_status').filter(goesBefore(wo_id)).at(-1)?.s ?? status;
  }

  // ---------- when a run starts ----------

  /** Sends all that waits, or one kind of it, and tells the user how it went. */
  async syncAll(only?: QueueName): Promise<void> {
    if (this.loading) return;
    const isMeant = (entry: Entry) => !only || entry.queue === only;
    const { failure, refusals } = await this.run(isMeant, !!only && travelsWithOthers(only));
    if (failure && !failure.noAnswer) await this.dialogCtrl.handle_error(failure);
    if (!refusals.length) this.dialogCtrl.presentToast(failure ? 'PATROL.CANNOT_SYNC' : 'PATROL.SUCCESSFULLY_SYNCED');
  }
  /**
   * New work orders stay until their user sends them: he may still be working on them. So does what was refused, and a file for a
   * chat: who looks whether that has arrived has read what others say there.
   */
  private async sendQuietly() {
    const isMeant = (entry: Entry) => entry.queue !== 'sync_new_wo' && !entry.refusal && !('message' in entry && entry.message);
    if (!this.loading && !document.hidden && this.queue.waiting.some(isMeant)) await this.run(isMeant);
  }
  private async run(isMeant: (entry: Entry) => boolean, once = false): Promise<Outcome> {
    const before = this.nbToSync();
    this.loading = true;
    const outcome = await this.outbox.run(isMeant, once);
    this.loading = false;
    const { failure, refusals } = outcome;
    const lines = [...refusals, ...(failure ? [this.dialogCtrl.reason(failure)] : [])];
    this.lastFailure = lines.length ? { time: this.time.now(), text: lines.join('\n') } : undefined;
    this.tell(outcome);
    if (this.nbToSync() < before) this.ended.next();
    return outcome;
  }
  /** It ends when its user has read it. Pages show what the server has instead. */
  private async tell({ refusals }: Outcome) {
    if (!refusals.length) return;
    this.ended.next();
    const alert = await this.dialogCtrl.stdAlert('PATROL.DATA_NOT_SYNCED', refusals.join('\n'), 'DIALOG.CLOSE');
    await alert.onDidDismiss();
  }
  /** Sends all that waits for a work order before a step that can't wait. What is refused holds it up once. */
  async bring(wo_id: Id): Promise<void> {
    const { failure, refusals } = await this.outbox.run(goesBefore(wo_id));
    if (refusals.length) throw new Refusal(refusals.join('\n'));
    if (failure) throw failure;
  }
}
