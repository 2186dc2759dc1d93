import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { TranslationService } from '../../core/translation.service';
import { Api } from '../api';
import { FileTransferService } from '../device/file-transfer';
import { Arrivals } from './arrivals';
import { Changes } from './changes';
import { Conflicts } from './conflicts';
import { Copies } from './copies';
import { Entry, QueueName, QueuedWorkOrder, areTwins, is, isClock, isEnd, isLast, isOf, isStart, queueNames, workOf } from './entries';
import { isLaidIn } from './new-work-orders';
import { News, Refused } from './news';
import { OfflineQueue, refused } from './offline-queue';
import { Requests } from './requests';
import { Works } from './works';

/** One way through what waits. */
interface Run {
  isMeant: (entry: Entry) => boolean;
  /** What the server refused, and why, as the user reads it. */
  refused: Map<Entry, string>;
  /** What got no answer. */
  unanswered: Entry[];
  failure?: HttpErrorInfo | Refusal;
}
/** These travel in one request; of task results and readings at most 80. */
const together: QueueName[][] = [['sync_status', 'sync_task', 'sync_feedback'], ['sync_reading']];
const limits: Partial<Record<QueueName, number>> = { sync_task: 80, sync_reading: 80 };
const isFile = is('sync_attachment');

/** The one way out: sends what waits, in order. */
@Injectable({ providedIn: 'root' })
export class Runs {
  private api = inject(Api);
  private arrivals = inject(Arrivals);
  private changes = inject(Changes);
  private conflicts = inject(Conflicts);
  private copies = inject(Copies);
  private dialogCtrl = inject(DialogService);
  private news = inject(News);
  private queue = inject(OfflineQueue);
  private requests = inject(Requests);
  private time = inject(TimeService);
  private transfer = inject(FileTransferService);
  private translate = inject(TranslationService);
  private works = inject(Works);

  /** On its first way, where nobody needs to see it wait. */
  readonly fresh = new WeakSet<Entry>();
  /** The calls of their own by which changes go at first, unless they travel with others. */
  readonly calls = new WeakMap<Entry, { entries: Entry[]; send: () => Promise<unknown> }>();
  readonly replies = new WeakMap<Entry, unknown>();
  private request: Promise<unknown> = Promise.resolve();
  /** What went wrong in the last run. */
  lastFailure?: { time: string; text: string };

  /**
   * Sends what is meant of all that waits, in the order of the queues, or one queue before the others; of those that travel in
   * batches one request. It ends when all is sent or refused, or when the server can't be reached, and answers what went wrong.
   */
  async once(isMeant: Run['isMeant'], first?: QueueName): Promise<HttpErrorInfo | Refusal | undefined> {
    const run: Run = { isMeant, refused: new Map(), unanswered: [] };
    const failed = (e: HttpErrorInfo | Refusal) => (run.failure = e);
    const sendAll = async () => {
      await this.sendAll(run, first).catch(failed);
      for (const [entry, refusal] of run.refused) await this.queue.note([entry], { refusal });
    };
    await this.queue.alone(sendAll).catch(failed);
    const refusals = [...new Set([...run.refused].map(([entry, reason]) => this.news.refusalOf(entry, reason)))];
    const { failure } = run;
    const isUnheard = failure instanceof HttpErrorInfo && failure.noAnswer;
    const text = isUnheard ? this.translate.instant('DIALOG.NO_NETWORK') : failure && this.dialogCtrl.reason(failure);
    const lines = [...refusals, ...(text ? [text] : [])];
    this.lastFailure = lines.length ? { time: this.time.now(), text: lines.join('\n') } : undefined;
    return refusals.length && (!failure || isUnheard) ? new Refused(refusals.join('\n')) : failure;
  }
  private async sendAll(run: Run, first?: QueueName) {
    this.works.forget();
    this.api.clearCache();
    this.queue.requireTurn();
    await this.inTurn(() => this.queue.removeOlder()); // another tab could only store them
    const once = together.flat().includes(first!);
    const names = once ? [first!] : [...new Set([first ?? queueNames[0], ...queueNames])];
    const sendNext = async () => {
      const batch = this.next(run, names);
      if (batch.length && !isFile(batch[0])) await this.deliver(run, batch);
      return batch;
    };
    for (let batch; (batch = await this.inTurn(sendNext)).length;) {
      if (isFile(batch[0])) await this.deliver(run, batch); // it may take its time: nothing else waits for that
      if (once) break;
    }
  }
  /** Runs take turns, request by request. */
  private inTurn<T>(work: () => Promise<T>): Promise<T> {
    const outcome = this.request.then(work);
    this.request = outcome.catch(() => {});
    return outcome;
  }
  /** What goes out next: the first of what this run has not tried yet, with all that travels along. */
  private next({ isMeant, refused: tried, unanswered }: Run, names: QueueName[]): Entry[] {
    const { queue } = this;
    const isOver = (entry: Entry) => tried.has(entry) || !isMeant(entry);
    const waiting = queue.own('sync_status');
    const steps = waiting.filter((step) => !isEnd(step) && !isOver(step));
    const isHeld = (entry: Entry) =>
      (entry.queue === 'sync_acceptance' && waiting.some(isOf(entry.wo_id))) ||
      (isClock(entry) && queue.isBehind(entry, steps)) ||
      unanswered.some((other) => areTwins(entry, other)) ||
      queue.isBehind(entry, unanswered) ||
      queue.isOvertaking(entry) ||
      queue.isEarly(entry, (other) => !!other.waived && isOver(other));
    const untried = (name: QueueName) => (queue.own(name) as Entry[]).filter((entry) => !isOver(entry) && !isHeld(entry));
    const [first] = names.flatMap(untried);
    const mates = together.find((queues) => queues.includes(first?.queue));
    const isAwaited = (entry: Entry) => this.calls.has(entry) && !together[0].includes(entry.queue); // somebody needs the reply
    if (!mates || isAwaited(first)) return first ? [first] : [];
    const batch = (name: QueueName) => untried(name).filter((entry) => !isAwaited(entry));
    return mates.filter((name) => names.includes(name)).flatMap((name) => batch(name).slice(0, limits[name]));
  }
  /** A request for several that is refused goes again in halves, until the ones to blame are found. */
  private async deliver(run: Run, batch: Entry[]): Promise<void> {
    const [entry] = batch;
    const { writes } = this.api;
    try {
      if (entry.queue === 'sync_attachment') await this.transfer.bring(entry);
      else if (entry.queue === 'sync_new_wo') await this.deliverNew(entry);
      else await this.queue.deliver(batch, () => this.postInTime(batch));
    } catch (e) {
      if (e instanceof Notice && e.catched) return void run.unanswered.push(...batch); // its user looks first
      if (!refused(e)) {
        // Where not even a reading is answered, the others needn't try.
        if (!(e as HttpErrorInfo).noAnswer || writes === this.api.writes) throw e;
        run.unanswered.push(...batch);
        run.failure = e as HttpErrorInfo;
        return this.works.forget();
      }
      this.works.forget(); // it may have done a part
      const middle = Math.ceil(batch.length / 2);
      if (middle === batch.length) this.refuse(run, entry, e);
      else
        for (const half of [batch.slice(0, middle), batch.slice(middle)]) {
          const left = half.filter((one) => this.queue.waiting.includes(one)); // some may be cleared by now, or void
          if (left.length) await this.deliver(run, left);
        }
    }
  }
  /** Work that can't start doesn't end either, and what has no end isn't signed. */
  private refuse(run: Run, entry: Entry, e: unknown) {
    const isMet = entry.queue === 'sync_status' && (isStart(entry) || isEnd(entry));
    const ends = isMet ? this.queue.waiting.filter((other) => isLast(other) && isOf(entry.w)(other)) : [];
    for (const one of new Set([entry, ...ends])) run.refused.set(one, this.dialogCtrl.reason(e));
  }

  /** Its steps and fields travel in it; the rest follows under its number, and when it had arrived, all of it. */
  private async deliverNew(entry: QueuedWorkOrder): Promise<void> {
    const { queue } = this;
    const send = async (): Promise<{ id: Id; laid?: Entry[] }> => {
      const found = await this.arrivals.workOrder(entry);
      if (found) return { id: found };
      const parts = queue.partsOf(entry);
      const laid = parts.filter(isLaidIn);
      await queue.leaves([entry, ...laid]);
      return { id: await this.requests.create(entry, parts), laid };
    };
    const sendAndKeep = async () => {
      const reply = await send();
      await this.copies.keepNumbered(entry, reply.id).catch(() => {}); // on a full phone it has to be read
      return reply;
    };
    const settle = (all: readonly Entry[], { laid }: { laid?: Entry[] }) => all.filter((one) => one !== entry && !laid?.includes(one));
    const { id, laid } = await queue.deliver([entry], sendAndKeep, settle);
    if (laid) await this.goOn(queue.waiting.filter(isOf(id)));
  }
  /** What is late is taken back before the others leave. */
  private async postInTime(batch: Entry[]): Promise<unknown> {
    const arrived = await this.arrivals.among(batch);
    const open = batch.filter((entry) => !arrived.has(entry));
    const late = await this.conflicts.late(open);
    const lost = new Map([...late].filter(([, why]) => why));
    if (lost.size) await this.news.takeBack(lost);
    const others = open.filter((entry) => !late.has(entry));
    const steps = batch.filter(is('sync_status'));
    const next = await this.after(steps);
    const reply = others.length ? await this.post(others) : undefined;
    for (const entry of others) this.replies.set(entry, reply);
    if (steps.length) this.works.forget();
    const clocks = steps.flatMap((entry) => this.changes.clocksOf(entry));
    if (clocks.length) await this.queue.change((entries) => [...entries, ...clocks], { done: true });
    await this.goOn(next);
    return reply;
  }
  /** Steps, clocks and the signature, which go on from what these steps make of the work order. */
  private async after(steps: Entry<'sync_status'>[]): Promise<Entry[]> {
    const follows = (entry: Entry) => entry.queue === 'sync_status' || entry.queue === 'sync_acceptance' || isClock(entry);
    const isNext = (entry: Entry) =>
      !!entry.seen && follows(entry) && steps.some(isOf(workOf(entry))) && !steps.some((step) => step === entry);
    const waiting = this.queue.waiting.filter(isNext);
    const late = await this.conflicts.late(waiting);
    return waiting.filter((entry) => !late.has(entry));
  }
  /** Whatever the server has made of it by itself, their maker goes on from there. */
  private async goOn(entries: Entry[]): Promise<void> {
    if (entries.length) this.works.forget();
    for (const entry of entries) {
      const now = await this.conflicts.state(entry).catch(() => undefined);
      if (now) await this.queue.note([entry], { seen: [now, ...(entry.seen ?? [])] });
    }
  }
  private async post(batch: Entry[]): Promise<unknown> {
    const call = this.calls.get(batch[0]);
    this.calls.delete(batch[0]); // its next try may find that it has arrived
    if (call && String(call.entries.map((one) => batch.indexOf(one))) === String([...batch.keys()])) {
      await this.queue.leaves(batch);
      return call.send();
    }
    for (const one of batch) await this.conflicts.mustBeFree(one);
    await this.queue.leaves(batch);
    return this.requests.send(
      batch,
      batch.some((one) => this.fresh.has(one)),
    );
  }
}
