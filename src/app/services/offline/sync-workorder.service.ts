import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { Api } from '../api';
import { Attachment } from '../attachment';
import { FileService } from '../device/files';
import { WorkOrder, WorkOrderStatus } from '../records/work-order';
import { WorkOrderService } from '../records/work-order.service';
import { Change, Entry, NewWorkOrder, is, isAmong, isOf } from './changes';
import { Copies } from './copies';
import { OfflineQueue, isChangeOf } from './offline-queue';
import { Outbox, Outcome } from './outbox';
import { WorkOrderDetails, lay, newWorkOrder } from './overlay';
import { Uploads } from './uploads';

export type { Change } from './changes';
export type { WorkOrderDetails } from './overlay';

/** What waits is tried again after so long. */
const PAUSE = 10_000;

/**
 * What technicians do without a network. Each change is stored in the queue, shows at once, and goes out by its page's own call. Without
 * an answer it waits there, until a run sends it: after a while, or when its user says so.
 */
@Injectable({ providedIn: 'root' })
export class SyncWorkorderService {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private outbox = inject(Outbox);
  private time = inject(TimeService);
  private uploads = inject(Uploads);
  private woService = inject(WorkOrderService);
  readonly copies = inject(Copies);
  readonly queue = inject(OfflineQueue);

  /** Changes that waited are on their way. */
  loading = false;
  /** Files that waited are on their way. */
  uploading = false;
  /** What went wrong in the last run. */
  lastFailure?: { time: string; text: string };
  /** Something was sent, or refused: what pages show may be old. */
  readonly ended = this.outbox.ended;

  constructor() {
    addEventListener('online', () => this.runQuietly());
    setInterval(() => this.runQuietly(), PAUSE);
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
   * Sends a change for whose answer the user waits, or several that one call makes. Without an answer they wait on the phone: then it
   * answers nothing, and they count as made. What the server refuses is thrown, and nothing is left of it.
   */
  async sendOrQueue<T>(call: () => Promise<T>, ...changes: Change[]): Promise<T | undefined> {
    return this.outbox.send(await this.store(changes), call, 'goes');
  }
  /**
   * Keeps changes for which nobody waits: it ends when the phone has them. The reply stands in an object, because `await` would wait for
   * it, too. What the server refuses stays in the queue, and its user is told. Without a `call` a run sends them.
   */
  async keep<T>(changes: Change[], call?: () => Promise<T>): Promise<{ reply: Promise<T | undefined> }> {
    if (call) return { reply: this.outbox.send(await this.store(changes), call, 'stays') };
    await this.queue.add(changes.map((change) => this.queue.entryOf(change)));
    return { reply: this.flushAndTell(changes[0].wo_id) };
  }
  /** Sends what waits for a work order. As long as that has no number, nothing goes. */
  private async flushAndTell(wo_id: Id): Promise<undefined> {
    void this.outbox.tell(await this.outbox.flush(isChangeOf(this.queue.idNow(wo_id))));
  }
  /** Stores what is about to leave. */
  private async store(contents: (Change | NewWorkOrder)[], files: Entry[] = []): Promise<Entry[]> {
    const entries = contents.map((content) => this.queue.entryOf(content));
    for (const { key } of entries) this.queue.leaving.add(key);
    await this.queue.add([...entries, ...files]);
    return entries;
  }
  /** What is cleared is lost for good, files included; a new work order takes along what was done on it. */
  async clear(entries: Entry[]): Promise<void> {
    const all = entries.flatMap((entry) => (entry.kind === 'new' ? this.queue.allOf(entry.wo_id) : entry));
    await this.queue.remove(all);
    this.api.markStale(); // pages still show it
    await Promise.all(all.filter(is('file')).map(({ path }) => this.files.remove(path)));
  }

  // ---------- new work orders ----------

  /** Creates a work order and answers its number; without an answer it waits, and its files with it. */
  async saveNewWo(record: WorkOrder, attachments: Attachment[] = []): Promise<Id | undefined> {
    const wo_id = Date.now();
    const files = attachments.map((file) => this.uploads.entryOf(file, 'wo', wo_id));
    const entries = await this.store([{ kind: 'new', wo_id, record }], files);
    const create = async () => {
      const { id } = (await this.woService.add(record)).data;
      await this.queue.number(wo_id, id, entries).catch(() => {}); // on a full phone
      return id;
    };
    try {
      return await this.outbox.send(entries, create, 'goes');
    } catch (e) {
      await this.queue.remove(files); // they are still in the form
      throw e;
    }
  }
  /** As its user has left it; nothing when it was deleted, or has its number. */
  async newWorkOrder(timestamp: Id): Promise<WorkOrderDetails | undefined> {
    const { queue } = this;
    await queue.ready;
    const entry = queue.unnumbered.find(isOf(timestamp));
    return entry && newWorkOrder(entry, queue.entries, queue.maker);
  }

  // ---------- what waits, laid over what was read ----------

  /** A work order as its user left it. */
  async withWaiting<T extends WorkOrderDetails>(details: T): Promise<T> {
    await this.queue.ready.catch(() => {}); // it can be read at least; nothing can be changed before
    return lay(details, this.queue.entries, this.queue.maker);
  }
  /** A work order on which changes were made, whether they have arrived or wait. */
  withChanges<T extends WorkOrderDetails>(details: T, changes: Change[]): T {
    const { queue } = this;
    return lay(
      details,
      changes.map((change) => queue.entryOf(change)),
      queue.maker,
    );
  }
  /** The status that a work order has for its user. */
  statusOf<Status extends number>(wo_id: Id, status: Status): Status | WorkOrderStatus {
    return this.queue.own('status').filter(isChangeOf(wo_id)).at(-1)?.status ?? status;
  }

  // ---------- when a run starts ----------

  /** Sends all that waits, or some of it, and tells the user how it went. */
  async syncAll(isMeant: (entry: Entry) => boolean = () => true): Promise<void> {
    if (this.loading) return;
    const { failure, refusals } = await this.run(isMeant);
    if (failure && !failure.noAnswer) await this.dialogCtrl.handle_error(failure);
    if (!refusals.size && !this.uploading) this.dialogCtrl.presentToast(failure ? 'PATROL.CANNOT_SYNC' : 'PATROL.SUCCESSFULLY_SYNCED');
  }
  /**
   * New work orders stay until their user sends them: he may still be working on them. So does what was refused, and a file for a
   * chat: to look whether it has arrived marks the chat as read.
   */
  private async runQuietly() {
    const isMeant = (entry: Entry) => entry.kind !== 'new' && !entry.refusal && !(entry.kind === 'file' && entry.message);
    if (!this.loading && !document.hidden && this.queue.waiting.some(isMeant)) await this.run(isMeant);
  }
  /** First the changes, then the files. Those may take minutes: meanwhile the user can change and send other things. */
  private async run(isMeant: (entry: Entry) => boolean): Promise<Outcome> {
    this.loading = true;
    let outcome = await this.tellOf(() => this.outbox.flush(isMeant));
    this.loading = false;
    if (!outcome.failure && !this.uploading) {
      this.uploading = true;
      const files = await this.tellOf(() => this.outbox.uploadFiles(isMeant));
      this.uploading = false;
      outcome = { failure: files.failure, refusals: new Map([...outcome.refusals, ...files.refusals]) };
    }
    const lines = [...outcome.refusals.values(), ...(outcome.failure ? [this.dialogCtrl.reason(outcome.failure)] : [])];
    this.lastFailure = lines.length ? { time: this.time.now(), text: lines.join('\n') } : undefined;
    return outcome;
  }
  /** The user hears what was refused, and pages show what the server has by now. */
  private async tellOf(send: () => Promise<Outcome>): Promise<Outcome> {
    const before = this.queue.waiting;
    const outcome = await send();
    if (outcome.refusals.size)
      void this.outbox.tell(outcome); // pages hear of it, too
    else if (!before.every(isAmong(this.queue.waiting))) this.ended.next();
    return outcome;
  }
  /**
   * Sends all that waits for a work order before a step that can't wait. What the server refuses stops the step once, so that its user
   * reads why; the next tap passes.
   */
  async flushWorkOrder(wo_id: Id): Promise<void> {
    const { failure, refusals } = await this.outbox.flush(isChangeOf(wo_id));
    if (refusals.size) throw new Refusal([...refusals.values()].join('\n'));
    if (failure) throw failure;
  }
}
