import { Injectable, inject } from '@angular/core';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api } from '../api';
import { Attachment } from '../attachment';
import { FileTransferService } from '../device/file-transfer';
import { WorkOrder, WorkOrderStatus } from '../records/work-order';
import { WorkOrderService } from '../records/work-order.service';
import { Change, Changes } from './changes';
import { Copies } from './copies';
import { DRAFT, Entry, QueueName, is, isDraft, isEnd, isOf, pathsOf } from './entries';
import { detailsOf } from './new-work-orders';
import { News, Refused } from './news';
import { OfflineQueue } from './offline-queue';
import { WorkOrderDetails, isShown, lay, statusAfter } from './overlay';
import { Runs } from './run';
import { Works } from './works';

export type { Change } from './changes';
export type { WorkOrderDetails } from './overlay';

/** What has to go before a step takes too long. */
export class StillSending extends Notice {}

/** For so long a step waits for what has to go ahead of it. */
const PATIENCE = 8000;
/** What waits is sent again after so long: each time that nothing answers the pause doubles, … */
const PAUSE = 20_000;
const LONGEST_PAUSE = 600_000;
/** … and once the line answers it ends. */
const SOON = 2000;
const isFile = is('sync_attachment');

/**
 * The door to what technicians do without a network. Whatever they change becomes an entry (`changes`) in the queue (`offline-queue`,
 * kept by `queue-records`), is laid over what is read (`overlay`), and leaves by the only way out (`run`), which first looks on the
 * server: what has arrived doesn't go twice (`arrivals`), and nothing is written over a colleague's work (`conflicts`). Its user hears
 * what was refused or taken back (`news`). A new work order is no exception: it lies there as it was made, and what is done on it are
 * entries under its timestamp, until its number takes that place (`new-work-orders`).
 *
 * A tap stores its entry and starts a run (`keep`), as does the line when it answers again; a step that needs the reply goes by a call
 * of its own (`sendOrQueue`), after what it has to follow (`bring`). What gets no answer holds back only what has to follow it, what
 * the server refuses only the end of its work.
 */
@Injectable({ providedIn: 'root' })
export class SyncWorkorderService {
  private api = inject(Api);
  private changes = inject(Changes);
  private dialogCtrl = inject(DialogService);
  private news = inject(News);
  private runs = inject(Runs);
  private transfer = inject(FileTransferService);
  private userService = inject(UserService);
  private works = inject(Works);
  private woService = inject(WorkOrderService);
  readonly copies = inject(Copies);
  readonly queue = inject(OfflineQueue);

  private running?: Promise<HttpErrorInfo | Refusal | undefined>;
  /** Ends when what was kept until now has been sent, or waits. */
  private keeping: Promise<unknown> = Promise.resolve();
  private nextTry?: ReturnType<typeof setTimeout>;
  readonly ended = this.news.ended;

  constructor() {
    this.queue.kept.subscribe(() => this.tryLater(this.api.isSilent ? PAUSE : 0));
    this.api.answers.subscribe(() => this.tryLater(SOON));
    addEventListener('online', () => this.tryLater(SOON));
    this.tryLater(PAUSE); // the app was ended before all had arrived
  }

  nbToSync(): number {
    return this.queue.waiting.filter((entry) => !this.runs.fresh.has(entry)).length;
  }
  /** What the user entered for other servers. */
  get elsewhere(): Entry[] {
    return this.queue.elsewhere().filter(({ user }) => user === this.userService.getUserId());
  }
  /** A run is under way. */
  get loading(): boolean {
    return !!this.running;
  }
  get lastFailure() {
    return this.runs.lastFailure;
  }

  // ---------- changes ----------

  /**
   * Sends a change, or several that one call makes. When no answer comes they wait on the phone: then it answers nothing, and
   * they count as made. What the server refuses reaches the caller.
   */
  sendOrQueue<T>(call: () => Promise<T>, ...changes: Change[]): Promise<T | undefined> {
    return this.queue.send(this.changes.entriesOf(changes), call);
  }
  /**
   * Keeps such changes on the phone, and ends there: nobody waits for the line. They go out by themselves, in their order. What
   * others have changed since is taken back, and the user hears of it. `reply` is what the server answers, or nothing if they wait.
   * `call` sends them at first, unless they travel with others.
   */
  async keep<T>(changes: Change[], call?: () => Promise<T>): Promise<{ reply: Promise<T | undefined> }> {
    const { runs } = this;
    const entries = this.changes.entriesOf(changes);
    for (const entry of entries) runs.fresh.add(entry);
    if (call) runs.calls.set(entries[0], { entries, send: call });
    await this.queue.add(entries);
    this.works.forget();
    const reply = this.keeping.then(() => this.sendKept(entries)) as Promise<T | undefined>;
    this.keeping = reply.catch(() => {});
    return { reply };
  }
  private async sendKept(entries: Entry[]): Promise<unknown> {
    const { queue, runs } = this;
    const waits = () => queue.waiting.some((entry) => entries.includes(entry));
    await queue.sent;
    if (!this.api.isSilent && waits()) {
      const failure = await runs.once((entry) => !isFile(entry) && this.goesByItself(entry));
      if (failure instanceof Refused) this.ended.next();
      await this.news.tell(failure, true);
    }
    for (const entry of entries) runs.fresh.delete(entry);
    runs.calls.delete(entries[0]); // nobody waits for the reply any more
    if (waits()) queue.kept.next();
    if (waits() && this.api.isSilent && !this.isSending) this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
    return runs.replies.get(entries[0]);
  }
  /** Something that was kept is on its first way. */
  get isSending(): boolean {
    return this.queue.waiting.some((entry) => this.runs.fresh.has(entry));
  }
  /** What is cleared is lost for good, files included; a new work order takes along what was done on it. */
  async clear(entries: Entry[]): Promise<void> {
    const all = entries.flatMap((entry) => (entry.queue === 'sync_new_wo' ? [entry, ...this.queue.partsOf(entry)] : entry));
    await this.queue.remove(all);
    await this.queue.removeFiles(all.flatMap(pathsOf));
    this.tryLater(0); // what had to wait for them
  }

  // ---------- new work orders ----------

  /** Creates a work order and answers its number; without an answer it waits, and its files with it. */
  async saveNewWo(record: WorkOrder, attachments: Attachment[] = []): Promise<Id | undefined> {
    const { queue } = this;
    await queue.ready;
    let timestamp = Date.now(); // it names the work order, also on a phone whose clock was set back
    while (queue.numberOf(timestamp) || queue.unnumbered.some((other) => other.timestamp === timestamp)) timestamp++;
    const entry = queue.make('sync_new_wo', { ...record, timestamp });
    const call = async () => ({ id: (await this.woService.add(record)).data.id as Id });
    const files = attachments.map((file) => this.transfer.entryOf(file, 'wo', timestamp));
    return (await queue.send([entry], call, files))?.id;
  }
  /** As its user has left it, also when it has its number by now; nothing when it was deleted. */
  async newWorkOrder(timestamp: Id): Promise<WorkOrderDetails | undefined> {
    const { copies, queue } = this;
    await queue.ready;
    const number = queue.numberOf(timestamp);
    if (number) return copies.read(number);
    const entry = queue.unnumbered.find((one) => String(one.timestamp) === String(timestamp));
    return entry && detailsOf(entry, queue.partsOf(entry), queue.maker);
  }
  /** A feedback that is typed, and not saved. */
  async keepDraft(wo_id: Id, text: string): Promise<void> {
    const isOld = (entry: Entry) => isDraft(entry) && isOf(this.queue.idNow(wo_id))(entry);
    const draft = text && this.queue.make('sync_fa', { type: 'fa', id: wo_id, item: { field: DRAFT, value: text, option: '' } });
    await this.queue.change((all) => [...all.filter((entry) => !isOld(entry)), ...(draft ? [draft] : [])]);
  }

  // ---------- what waits, laid over what was read ----------

  /** A work order as its user left it. */
  async withWaiting<T extends WorkOrderDetails>(details: T): Promise<T> {
    await this.queue.ready.catch(() => {}); // it can be read at least; nothing can be changed before
    return lay(details, this.queue.held.filter(isShown), this.queue.maker);
  }
  /** A work order on which changes were made, whether they have arrived or wait. */
  withChanges<T extends WorkOrderDetails>(details: T, changes: Change[]): T {
    return lay(details, this.changes.entriesOf(changes), this.queue.maker);
  }
  /** The status that a work order has for its user. */
  statusOf<Status extends number>(wo_id: Id, status: Status): Status | WorkOrderStatus {
    const changes = this.queue.own('sync_status').filter((entry) => isOf(wo_id)(entry) && isShown(entry));
    return statusAfter(status, changes.at(-1)?.s);
  }

  // ---------- when a run starts ----------

  /** Sends what waits, and tells the user how it went. */
  async syncAll(first?: QueueName): Promise<void> {
    if (this.loading) return;
    const { losses } = this.news;
    const failure = await this.run(first);
    this.ended.next();
    await this.news.tell(failure);
    if (failure instanceof Refusal || this.news.losses > losses) return; // he has heard it
    const waits = !first && this.nbToSync() > 0; // for a photo that is on its way
    this.dialogCtrl.presentToast(failure ? 'PATROL.CANNOT_SYNC' : waits ? 'PATROL.NOT_SYNCED' : 'PATROL.SUCCESSFULLY_SYNCED');
  }
  /** Sends by itself what waits. */
  private tryLater(pause: number) {
    clearTimeout(this.nextTry);
    this.nextTry = setTimeout(async () => {
      this.news.tellAll();
      const isMeant = (entry: Entry) => this.goesByItself(entry);
      if (!this.queue.waiting.some(isMeant)) return;
      if (!this.loading && !document.hidden) {
        const failure = await this.begin(isMeant);
        if (!failure || failure instanceof Refused) this.ended.next();
        await this.news.tell(failure, true);
      }
      if (this.queue.waiting.some(isMeant)) this.tryLater(Math.min(Math.max(pause * 2, PAUSE), LONGEST_PAUSE));
    }, pause);
  }
  /**
   * New work orders stay until their user sends them: he may still be working on them. What was refused does too, but for one more
   * try when it holds up the end of the work; and that never goes by itself without it.
   */
  private goesByItself(entry: Entry): boolean {
    const { declined, waiting } = this.queue;
    if (entry.queue === 'sync_new_wo' || declined.has(entry)) return false;
    if (entry.queue === 'sync_attachment' && entry.message) return false; // who looks whether it has arrived has read the others'
    if (entry.refusal) return !entry.waived && this.queue.holdsUpEnd(entry);
    return !isEnd(entry) || !waiting.filter(isOf(entry.w)).some(({ refusal, waived }) => refusal && waived);
  }
  /** Everything that waits; of those that travel in batches, one queue alone. */
  run(first?: QueueName): Promise<HttpErrorInfo | Refusal | undefined> {
    return this.begin(() => true, first);
  }
  private begin(isMeant: (entry: Entry) => boolean, first?: QueueName) {
    const run = async () => {
      try {
        return await this.runs.once(isMeant, first);
      } finally {
        this.running = undefined;
      }
    };
    return (this.running ??= run());
  }
  /**
   * Sends all that waits for a work order: after its next step it would undo that, or come too late. What the server refuses is
   * told once: then the user can go on all the same. What takes long goes on, but he doesn't wait for it. Files needn't go before a
   * step after which the work order still takes them.
   */
  async bring(wo_id: Id, { files = true } = {}): Promise<void> {
    const { news, queue, runs } = this;
    const { losses } = news;
    const isRefused = ({ refusal, queue: name }: Entry) => refusal && name === 'sync_attachment'; // it takes long, for nothing
    const isAhead = (entry: Entry) => isOf(wo_id)(entry) && (files || !isFile(entry));
    const isMeant = (entry: Entry) => isAhead(entry) && !isRefused(entry);
    const send = async () => {
      await Promise.all([queue.left(isAhead), queue.open.some((entry) => isMeant(entry) && runs.fresh.has(entry)) && this.keeping]);
      const failure = queue.waiting.some(isMeant) ? await runs.once(isMeant) : undefined;
      await queue.left(isAhead); // another run may have begun to send it
      return failure;
    };
    const sending = send();
    const failure = await Promise.race([sending, new Promise<'late'>((resolve) => setTimeout(resolve, PATIENCE, 'late'))]);
    if (failure === 'late') {
      sending.then(async (e) => {
        this.ended.next();
        await news.tell(e, true);
        this.tryLater(0);
      });
      throw new StillSending('PATROL.DATA_NOT_SYNCED', news.namesOf(queue.open.filter((entry) => isMeant(entry) && !entry.refusal)));
    }
    if (news.losses > losses) throw Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: true }); // he has heard it
    const left = queue.waiting.filter((entry) => isAhead(entry) && !entry.waived);
    if (!left.length) return;
    const refusals = left.filter(({ refusal }) => refusal);
    if (!refusals.length || left.some((entry) => !entry.refusal && !isEnd(entry))) throw failure ?? new Refusal('PATROL.DATA_NOT_SYNCED');
    throw new Refusal(`${refusals.map((entry) => news.refusalOf(entry)).join('\n')}\n\n${await news.waive(refusals)}`);
  }
}
