import { Injectable, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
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
  Step,
  WorkOrderFeedback,
  areTwins,
  changedIn,
  is,
  isClock,
  isEnd,
  isOf,
  isStart,
  labelOf,
  pathsOf,
  queueNames,
  stateIn,
  workOf,
} from './entries';
import { EntryTexts } from './entry-texts';
import { OfflineQueue, refused } from './offline-queue';

/** Of a clock that stops: when it was started, and whether the server may have stopped it itself. */
type ClockStop = Pick<Extract<Entry<'sync_fa'>, { type: 'emp' }>, 'since' | 'fills'>;
/** A change that may wait on the phone. `name`: what the user calls the task; `on`: the work order as he has seen it. */
export type Change = { on?: WorkOrderDetails['data'] } & (
  | { kind: 'status'; wo_id: Id; status: WorkOrderStatus; /** These start with it. */ clocks?: EmployeeChange[] }
  | { kind: 'task'; wo_id: Id; wo_task_id: Id; name: string; /** Unless it stays as it is. */ remark?: string; code: TaskResultCode }
  | { kind: 'reading'; wo_id: Id; wo_task_id: Id; name: string; value: unknown; /** Its code. */ parameter: string; time: string }
  | { kind: 'feedback'; wo_id: Id; text: string }
  | { kind: 'field'; wo_id: Id; field: string; value: unknown; shown?: Record<string, unknown> }
  | { kind: 'freefield'; wo_id: Id; field: string; value: unknown }
  | ({ kind: 'employee'; wo_id: Id; employee: EmployeeChange } & ClockStop)
);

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

/** One way through what waits. */
interface Run {
  isMeant: (entry: Entry) => boolean;
  /** What the server refused, and why, as the user reads it. */
  refused: Map<Entry, string>;
  /** What got no answer. */
  unanswered: Entry[];
  failure?: HttpErrorInfo | Refusal;
}
/** The server refuses some of what waits. */
class Refused extends Refusal {}
/** What has to go before a step takes too long. */
export class StillSending extends Notice {}

const RUN_LIMIT = 120_000;
/** For so long a step waits for what has to go ahead of it. */
const PATIENCE = 8000;
const KEPT_MS = 12 * 3_600_000;
/** What waits is sent again after so long: each time that nothing answers the pause doubles, … */
const PAUSE = 20_000;
const LONGEST_PAUSE = 600_000;
/** … and once the line answers it ends. */
const SOON = 2000;
/** These travel in one request; of task results and readings at most 80. */
const together: QueueName[][] = [['sync_status', 'sync_task', 'sync_feedback'], ['sync_reading']];
const limits: Partial<Record<QueueName, number>> = { sync_task: 80, sync_reading: 80 };

/**
 * What technicians change is stored on the phone, then sent in its order, and leaves the phone when the server has answered;
 * until then it is laid over whatever is read. One way leads out, the run, and what waits together travels together. A tap only
 * starts it (`keep`), as does the line when it answers again; a step that needs the reply goes by a call of its own, unless
 * something waits that it has to follow (`sendOrQueue`): that goes first (`bring`), but nobody waits long for it.
 *
 * What gets no answer waits for its user and its server, and holds back only what has to follow it; files go last. An entry
 * remembers what its maker saw, and whether it was tried. On its way the work order is read (`Arrivals`): what may have arrived
 * doesn't go twice, and what a colleague has changed since is not written over; then it is taken back, and stays until its maker has
 * read it a last time. Hours that were worked are entries of their own, which count whatever becomes of the step beside them. What
 * the server refuses stays, is named, and holds up nothing but the end of the work; where it was a choice, pages show again what the
 * server has. The tabs of a browser share what waits and send it one at a time (`Turns`). Work orders downloaded for work without a
 * network lie here too.
 */
@Injectable({ providedIn: 'root' })
export class SyncWorkorderService {
  private api = inject(Api);
  private arrivals = inject(Arrivals);
  private dialogCtrl = inject(DialogService);
  private texts = inject(EntryTexts);
  private files = inject(FileService);
  private time = inject(TimeService);
  private transfer = inject(FileTransferService);
  private translate = inject(TranslationService);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  readonly queue = inject(OfflineQueue);

  private running?: Promise<HttpErrorInfo | Refusal | undefined>;
  /** What pages show may be old: a run that the user has started is over, or something was taken back. */
  readonly ended = new Subject<void>();
  /** A run is under way. */
  get loading(): boolean {
    return !!this.running;
  }
  /** Ends when what was kept until now has been sent, or waits. */
  private keeping: Promise<unknown> = Promise.resolve();
  /** On its first way, where nobody needs to see it wait. */
  private fresh = new WeakSet<Entry>();
  /** The calls of their own by which changes go at first, unless they travel with others. */
  private calls = new WeakMap<Entry, { entries: Entry[]; send: () => Promise<unknown> }>();
  private replies = new WeakMap<Entry, unknown>();
  private request: Promise<unknown> = Promise.resolve();
  /** What was refused, and isn't told yet. */
  private untold: string[] = [];
  private isTelling = false;
  /** How often something was taken back. */
  private losses = 0;
  private nextTry?: ReturnType<typeof setTimeout>;
  /** What went wrong in the last run. */
  lastFailure?: { time: string; text: string };
  /** New work orders that the server has numbered in this run of the app, by their timestamps. */
  readonly numbered = new Map<number, Numbered>();
  /** Work orders downloaded by anybody, with the names of their records. */
  private copies: (Owned & { wo_id: Id; name: string })[] = [];
  private found = this.findCopies().catch(() => {});
  /** Work orders for which a permit or a procedure was made since they were read. */
  private doubts = new Set<string>();

  constructor() {
    this.queue.arrives = (entries, reply) => this.addToCopies(entries, reply);
    this.queue.kept.subscribe(() => this.tryLater(this.api.isSilent ? PAUSE : 0));
    this.api.answers.subscribe(() => this.tryLater(SOON));
    addEventListener('online', () => this.tryLater(SOON));
    this.tryLater(PAUSE); // the app was ended before all had arrived, …
    this.queue.ready.then(
      () => this.tellAll(), // … or its user had read what was taken back
      () => {},
    );
  }

  nbToSync(): number {
    return this.queue.waiting.filter((entry) => !this.fresh.has(entry)).length;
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
  /**
   * Keeps such changes on the phone, and ends there: nobody waits for the line. They go out by themselves, in their order. What
   * others have changed since is taken back, and the user hears of it. `reply` is what the server answers, or nothing if they wait.
   * `call` sends them at first, unless they travel with others.
   */
  async keep<T>(changes: Change[], call?: () => Promise<T>): Promise<{ reply: Promise<T | undefined> }> {
    const entries = changes.map((change) => this.entryOf(change));
    for (const entry of entries) this.fresh.add(entry);
    if (call) this.calls.set(entries[0], { entries, send: call });
    await this.queue.add(entries);
    this.arrivals.forget();
    const reply = this.keeping.then(() => this.sendKept(entries)) as Promise<T | undefined>;
    this.keeping = reply.catch(() => {});
    return { reply };
  }
  private async sendKept(entries: Entry[]): Promise<unknown> {
    const { queue } = this;
    const waits = () => queue.waiting.some((entry) => entries.includes(entry));
    await queue.sent;
    if (!this.api.isSilent && waits()) {
      const failure = await this.runOnce((entry) => !isFile(entry) && this.goesByItself(entry));
      if (failure instanceof Refused) this.ended.next();
      await this.tell(failure, true);
    }
    for (const entry of entries) this.fresh.delete(entry);
    this.calls.delete(entries[0]); // nobody waits for the reply any more, and the server would take a late clock for one of now
    if (waits()) queue.kept.next();
    if (waits() && this.api.isSilent && !this.isSending) this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
    return this.replies.get(entries[0]);
  }
  /** Something that was kept is on its first way. */
  get isSending(): boolean {
    return this.queue.waiting.some((entry) => this.fresh.has(entry));
  }
  private entryOf(change: Change): Entry {
    const entry = this.newEntry(change);
    const waiting = this.queue.alike(entry).flatMap(({ seen = [] }) => seen);
    return change.on ? { ...entry, seen: [stateIn(change.on, entry), ...waiting] } : entry;
  }
  private newEntry(change: Change): Entry {
    const { queue } = this;
    const t = this.time.now();
    switch (change.kind) {
      case 'status':
        return queue.make('sync_status', { w: Number(change.wo_id), s: change.status, t, clocks: change.clocks });
      case 'feedback':
        return queue.make('sync_feedback', { w: Number(change.wo_id), f: change.text, t });
      case 'task': {
        const { wo_task_id: i, remark: r, code: c, name, wo_id } = change;
        return queue.make('sync_task', { i, r, c, t, name, wo_id });
      }
      case 'reading': {
        const { wo_task_id: i, value: v, parameter, name, wo_id, time } = change;
        return queue.make('sync_reading', { i, v, p: parameter, t: time, synced: false, name, wo_id });
      }
      case 'field': {
        const { wo_id: id, field, value, shown } = change;
        const option = field === 'wo_error_message_id' ? 'oldMessage' : '';
        return queue.make('sync_fa', { type: 'fa', id, item: { field, value, option }, shown });
      }
      case 'freefield':
        return queue.make('sync_fa', { type: 'freefield', id: change.wo_id, item: { field: change.field, value: change.value } });
      case 'employee':
        return queue.make('sync_fa', { type: 'emp', id: change.wo_id, item: change.employee, since: change.since, fills: change.fills });
    }
  }

  /** What starts with a step: the server may have seen to it itself, and then nothing is changed. */
  private clocksOf({ w: id, clocks = [] }: Entry<'sync_status'>): Entry[] {
    return clocks.map((item) => this.queue.make('sync_fa', { type: 'emp', id, item, fills: true }));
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
        if (before) {
          const { tried } = before;
          const sent = tried ? (before.sent ?? bare(before)) : undefined;
          return [...entries.filter((entry) => entry !== before), { ...latest, steps: this.stepsOf(latest, before), tried, sent }];
        }
        numbered = this.numbered.get(timestamp);
        if (!numbered) throw new Refusal('DIALOG.NOT_FOUND'); // deleted, or sent by another tab
        return [...entries, ...this.followUps({ ...latest, steps: this.stepsOf(latest, numbered.known) }, numbered)];
      });
    } catch (e) {
      if (numbered) this.numbered.set(timestamp, numbered); // the edits are still to be kept
      throw e;
    }
  }
  /** What is cleared is lost for good, files included. */
  async clear(entries: Entry[]): Promise<void> {
    await this.queue.remove(entries);
    await this.queue.removeFiles(entries.flatMap(pathsOf));
    this.tryLater(0); // what had to wait for them
  }

  // ---------- what waits, laid over what was read ----------

  /** A work order as its user left it. */
  async withWaiting<T extends WorkOrderDetails>(details: T): Promise<T> {
    await this.queue.ready.catch(() => {}); // it can be read at least; nothing can be changed before
    return this.lay(details, this.queue.open.filter(isShown));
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
    item.wo_last_start_time = status.filter(isStart).at(-1)?.t ?? item.wo_last_start_time;
    const withClocks = entries.flatMap((entry) => [entry, ...(entry.queue === 'sync_status' ? this.clocksOf(entry) : [])]);
    for (const patch of withClocks.filter(is('sync_fa')).filter(({ id }) => here(id))) {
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
        const wo_task_result_updater = this.userService.user.name;
        Object.assign(task, { task_result_code: c, wo_task_remark: r, wo_task_result_time: t, wo_task_result_updater });
      }
      const reading = entries.filter(is('sync_reading')).filter(ofTask).at(-1);
      if (reading) Object.assign(task, { reading: reading.v, parameter_last_value: reading.v });
    }
    return details;
  }
  /** The status that a work order has for its user. */
  statusOf<Status extends number>(wo_id: Id, status: Status): Status | WorkOrderStatus {
    const changes = this.queue.own('sync_status').filter((entry) => isOf(wo_id)(entry) && isShown(entry));
    return statusAfter(status, changes.at(-1)?.s);
  }

  // ---------- the run ----------

  /** Sends what waits, and tells the user how it went. */
  async syncAll(first?: QueueName): Promise<void> {
    if (this.loading) return;
    const { losses } = this;
    const failure = await this.run(first);
    this.ended.next();
    await this.tell(failure);
    if (failure instanceof Refusal || this.losses > losses) return; // he has heard it
    const waits = !first && this.nbToSync() > 0; // for a photo that is on its way
    this.dialogCtrl.presentToast(failure ? 'PATROL.CANNOT_SYNC' : waits ? 'PATROL.NOT_SYNCED' : 'PATROL.SUCCESSFULLY_SYNCED');
  }
  /** Sends by itself what waits. */
  private tryLater(pause: number) {
    clearTimeout(this.nextTry);
    this.nextTry = setTimeout(async () => {
      this.tellAll();
      const isMeant = (entry: Entry) => this.goesByItself(entry);
      if (!this.queue.waiting.some(isMeant)) return;
      if (!this.loading && !document.hidden) {
        const failure = await this.begin(isMeant);
        if (!failure || failure instanceof Refused) this.ended.next();
        await this.tell(failure, true);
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
    if (entry.passed) return !entry.waived && this.queue.holdsUpEnd(entry);
    return !isEnd(entry) || !waiting.filter(isOf(entry.w)).some(({ passed, waived }) => passed && waived);
  }
  /**
   * Sends everything that waits, in the order of the queues, or one queue before the others; of those that travel in batches
   * one request. It ends when all is sent or refused, or when the server can't be reached, and answers what went wrong.
   */
  run(first?: QueueName): Promise<HttpErrorInfo | Refusal | undefined> {
    return this.begin(() => true, first);
  }
  private begin(isMeant: Run['isMeant'], first?: QueueName) {
    const run = async () => {
      try {
        return await this.runOnce(isMeant, first);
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
    const { fresh, losses, queue } = this;
    const isRefused = ({ passed, queue: name }: Entry) => passed && name === 'sync_attachment'; // it takes long, for nothing
    const isAhead = (entry: Entry) => isOf(wo_id)(entry) && (files || !isFile(entry));
    const isMeant = (entry: Entry) => isAhead(entry) && !isRefused(entry);
    const send = async () => {
      await Promise.all([queue.left(isAhead), queue.open.some((entry) => isMeant(entry) && fresh.has(entry)) && this.keeping]);
      const failure = queue.waiting.some(isMeant) ? await this.runOnce(isMeant) : undefined;
      await queue.left(isAhead); // another run may have begun to send it
      return failure;
    };
    const sending = send();
    const failure = await Promise.race([sending, new Promise<'late'>((resolve) => setTimeout(resolve, PATIENCE, 'late'))]);
    if (failure === 'late') {
      sending.then(async (e) => {
        this.ended.next();
        await this.tell(e, true);
        this.tryLater(0);
      });
      const names = queue.open.filter((entry) => isMeant(entry) && !entry.passed).map((entry) => this.texts.of(entry));
      throw new StillSending('PATROL.DATA_NOT_SYNCED', names);
    }
    if (this.losses > losses) throw Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: true }); // he has heard it
    const left = queue.waiting.filter((entry) => isAhead(entry) && !entry.waived);
    if (!left.length) return;
    const refusals = left.filter(({ passed }) => passed);
    if (!refusals.length || left.some((entry) => !entry.passed && !isEnd(entry))) throw failure ?? new Refusal('PATROL.DATA_NOT_SYNCED');
    throw new Refusal(`${refusals.map((entry) => this.refusal(entry)).join('\n')}\n\n${await this.waive(refusals)}`);
  }
  /** The user hears that he can go on without these. */
  private async waive(entries: Entry[]): Promise<string> {
    await this.queue.replace(entries, (entry) => ({ ...entry, waived: true }));
    return this.translate.instant('PATROL.GO_ON_ALL_THE_SAME');
  }
  private refusal(entry: Entry): string {
    return `${this.translate.instant(labelOf(entry))} ${about(entry)}: ${entry.passed}`;
  }

  // ---------- what the user hears of it ----------

  /** `isQuiet`: he has not asked for the run, and what may go better next time needn't be told. */
  private async tell(failure?: HttpErrorInfo | Refusal, isQuiet = false) {
    if (!failure || (isQuiet && failure instanceof Refusal && !(failure instanceof Refused))) return;
    if (!(failure instanceof Refusal)) return failure.noAnswer ? undefined : this.dialogCtrl.handle_error(failure);
    const holdUp = this.queue.waiting.filter((entry) => entry.passed && !entry.waived && this.queue.holdsUpEnd(entry));
    const goOn = holdUp.length ? [`${this.translate.instant('PATROL.CLICK_SYNC')}: ${await this.waive(holdUp)}`] : [];
    this.untold.push([failure.message, ...goOn].join('\n\n'));
    this.tellAll();
  }
  /** They stay on the phone until their maker has read a last time what he had entered. */
  private async takeBack(late: Map<Entry, string>) {
    await this.queue.replace([...late.keys()], (entry) => ({ ...entry, lost: late.get(entry) }));
    this.losses++;
    this.api.writes++; // pages behind show them
    this.ended.next();
    this.tellAll();
  }
  /** One message at a time: what comes while he reads stands in the next. */
  private async tellAll() {
    if (this.isTelling) return;
    this.isTelling = true;
    try {
      while (this.untold.length || this.queue.lost.length) await this.tellNext();
    } finally {
      this.isTelling = false;
    }
  }
  private async tellNext() {
    const refusals = this.untold.splice(0).join('\n\n');
    if (refusals) return (await this.dialogCtrl.stdAlert('PATROL.DATA_NOT_SYNCED', refusals, 'DIALOG.CLOSE')).onDidDismiss();
    const { lost } = this.queue;
    const reasons = [...new Set(lost.map((entry) => entry.lost!))];
    const [why, ...lines] = reasons.flatMap((reason) => [
      this.translate.instant(reason),
      ...lost.filter((entry) => entry.lost === reason).map((entry) => this.texts.of(entry)),
    ]);
    await (await this.dialogCtrl.tellLost(lines, why)).onDidDismiss();
    return this.queue.remove(lost);
  }

  // ---------- one run ----------

  private async runOnce(isMeant: Run['isMeant'], first?: QueueName): Promise<HttpErrorInfo | Refusal | undefined> {
    const run: Run = { isMeant, refused: new Map(), unanswered: [] };
    const failed = (e: HttpErrorInfo | Refusal) => (run.failure = e);
    const pass = (entry: Entry): Entry => ({ ...entry, passed: run.refused.get(entry) });
    const sendAll = async () => {
      await this.sendAll(run, first).catch(failed);
      await this.queue.replace([...run.refused.keys()], pass);
    };
    await this.queue.alone(sendAll).catch(failed);
    const refusals = [...new Set([...run.refused.keys()].map((entry) => this.refusal(pass(entry))))];
    const { failure } = run;
    const isUnheard = failure instanceof HttpErrorInfo && failure.noAnswer;
    const text = isUnheard ? this.translate.instant('DIALOG.NO_NETWORK') : failure && this.dialogCtrl.reason(failure);
    const lines = [...refusals, ...(text ? [text] : [])];
    this.lastFailure = lines.length ? { time: this.time.now(), text: lines.join('\n') } : undefined;
    return refusals.length && (!failure || isUnheard) ? new Refused(refusals.join('\n')) : failure;
  }
  private async sendAll(run: Run, first?: QueueName) {
    this.arrivals.forget();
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
    const steps = queue.own('sync_status').filter((step) => !isEnd(step) && !isOver(step));
    const isHeld = (entry: Entry) =>
      ((isClock(entry) || entry.queue === 'sync_acceptance') && queue.isBehind(entry, steps)) ||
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
      else if (entry.queue === 'sync_new_wo') await this.queue.deliver(batch, () => this.numberOf(entry), this.number(entry));
      else await this.queue.deliver(batch, () => this.postInTime(batch));
    } catch (e) {
      if (e instanceof Notice && e.catched) return void run.unanswered.push(...batch); // its user looks first
      if (!refused(e)) {
        // Where not even a reading is answered, the others needn't try.
        if (!(e as HttpErrorInfo).noAnswer || writes === this.api.writes) throw e;
        run.unanswered.push(...batch);
        run.failure = e as HttpErrorInfo;
        return this.arrivals.forget();
      }
      this.arrivals.forget(); // it may have done a part
      const middle = Math.ceil(batch.length / 2);
      if (middle === batch.length) this.refuse(run, entry, e);
      else
        for (const half of [batch.slice(0, middle), batch.slice(middle)]) {
          const left = half.filter((one) => this.queue.waiting.includes(one)); // some may be cleared by now, or void
          if (left.length) await this.deliver(run, left);
        }
    }
  }
  /** Work that can't start doesn't end either. */
  private refuse(run: Run, entry: Entry, e: unknown) {
    const isBegin = entry.queue === 'sync_status' && isStart(entry);
    const ends = isBegin ? this.queue.waiting.filter((other) => isEnd(other) && isOf(entry.w)(other)) : [];
    for (const one of [entry, ...ends]) run.refused.set(one, this.dialogCtrl.reason(e));
  }
  /** What is late is taken back before the others leave. */
  private async postInTime(batch: Entry[]): Promise<unknown> {
    const late = await this.arrivals.late(batch);
    const lost = new Map([...late].filter(([, why]) => why));
    if (lost.size) await this.takeBack(lost);
    const others = batch.filter((entry) => !late.has(entry));
    const steps = batch.filter(is('sync_status'));
    const next = await this.after(steps);
    const reply = others.length ? await this.post(others) : undefined;
    for (const entry of others) this.replies.set(entry, reply);
    const clocks = steps.flatMap((entry) => this.clocksOf(entry));
    if (clocks.length) await this.queue.change((entries) => [...entries, ...clocks], { done: true });
    if (next.length) this.arrivals.forget();
    for (const entry of next) {
      const now = await this.arrivals.state(entry).catch(() => undefined);
      if (now) await this.queue.note([entry], { seen: [now, ...entry.seen!] });
    }
    return reply;
  }
  /** Steps and clocks that go on from what these steps make of the work order. */
  private async after(steps: Entry<'sync_status'>[]): Promise<Entry[]> {
    const follows = (entry: Entry) => entry.seen && (entry.queue === 'sync_status' || isClock(entry)) && steps.some(isOf(workOf(entry)));
    const waiting = this.queue.waiting.filter((entry) => follows(entry) && !steps.some((step) => step === entry));
    const late = await this.arrivals.late(waiting);
    return waiting.filter((entry) => !late.has(entry));
  }
  private async post(batch: Entry[]): Promise<unknown> {
    const [entry] = batch;
    const call = this.calls.get(entry);
    this.calls.delete(entry); // its next try may find that it has arrived
    if (call && String(call.entries.map((one) => batch.indexOf(one))) === String([...batch.keys()])) {
      await this.queue.leaves(batch);
      return call.send();
    }
    for (const one of batch) await this.arrivals.mustBeFree(one);
    const arrived = await this.arrivals.among(batch);
    if (arrived.size === batch.length) return undefined;
    await this.queue.leaves(batch);
    if (entry.queue === 'sync_fa') return this.patch(entry);
    if (entry.queue === 'sync_acceptance') {
      const { wo_id, data_URI, type, asset_id } = entry;
      return this.woService.addSignature(wo_id, { data_URI, type, asset_id });
    }
    const of = (wanted: QueueName) =>
      batch
        .filter((one) => one.queue === wanted && !arrived.has(one))
        .map(({ queue, passed, waived, seen, tried, user, server, name, wo_id, clocks, ...sent }: any) => sent);
    const [path, body] =
      entry.queue === 'sync_reading'
        ? [url`maintenance/sync_parameters/`, { p: of('sync_reading') }]
        : [url`maintenance/sync/`, { d: of('sync_status'), e: of('sync_task'), g: of('sync_feedback'), h: [] }];
    const isAwaited = batch.some((one) => this.fresh.has(one)); // by what is done next
    const reply = await this.api.post(path, body, isAwaited ? {} : { timeout: RUN_LIMIT });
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
      if (entry.fills && changedIn(entry.item).every((field) => row[field])) return undefined;
      const wo_worked_time = row.wo_worked_time || (entry.since ?? null);
      return this.api.put(url`maintenance/work_orders/${id}/employees/${wo_employee_id!}`, { ...row, wo_worked_time, ...item }, options);
    }
    const path = entry.type === 'fa' ? url`maintenance/work_orders/${id}` : url`maintenance/work_orders/${id}/freefields/`;
    return this.api.patch(path, item, options);
  }

  // ---------- new work orders ----------

  private async numberOf(entry: QueuedWorkOrder): Promise<Numbered> {
    const found = await this.arrivals.workOrder(entry);
    if (found) return { id: found, known: entry.sent ?? entry };
    const { queue, passed, waived, tried, user, server, sent, steps, ...record } = entry;
    await this.queue.leaves([entry]);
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
    const { acceptance, wo_asset_id: asset_id, steps = this.stepsOf(latest, known) ?? [] } = latest;
    const said = feedbackOf(latest);
    const before = feedbackOf(known).length;
    const files = (latest.attachments ?? []).filter(({ path }) => !known.attachments?.some((file) => file.path === path));
    const signed = acceptance?.base64 && acceptance.base64 !== known.acceptance?.base64;
    const fields = (Object.keys(latest) as (keyof WorkOrder)[]).filter((field) => EDITED.test(field) && latest[field] !== known[field]);
    return [
      ...said.slice(before).map(({ feedback: text, feedback_saved_time: t }, i) => {
        const on = { item: latest, wo_feedback: said.slice(0, before + i) };
        return { ...this.entryOf({ kind: 'feedback', wo_id: id, text, on }), t } as Entry;
      }),
      ...files.map((file) => this.transfer.entryOf(file, 'wo', id)),
      ...steps.slice(known.steps?.length ?? 0).map((step) => this.queue.make('sync_status', { w: Number(id), ...step })),
      ...(signed ? [this.queue.make('sync_acceptance', { data_URI: acceptance.base64, type: 2, asset_id, wo_id: id })] : []),
      ...fields.map((field) => this.entryOf({ kind: 'field', wo_id: id, field, value: sentValue(field, latest[field]) })),
    ];
  }
  /** All that were taken on a new work order, the last perhaps just now. */
  private stepsOf({ wo_status: s }: QueuedWorkOrder, { wo_status, steps }: Partial<QueuedWorkOrder>): Step[] | undefined {
    return s === null || s === wo_status ? steps : [...(steps ?? []), { s, t: this.time.now() }];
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
    await this.editCopy(wo_id, () => ({ ...details, ...this.queue.owner, expires: Date.now() + KEPT_MS }));
  }
  /** What has arrived stands in the copy from then on: without a network nothing else knows it. */
  private async addToCopies(entries: Entry[], reply: unknown): Promise<void> {
    for (const wo_id of new Set(entries.map((entry) => String(workOf(entry))))) {
      const files = entries.filter(is('sync_attachment')).filter(({ page }) => page === 'wo');
      const added = files.map(({ name, ext }) => ({ ...(reply as Attachment), name, ext }));
      await this.editCopy(wo_id, (copy) => {
        if (added.length) copy.data['attachments'] = [...(copy.data['attachments'] ?? []), ...added];
        return this.lay(copy, entries);
      });
    }
  }
  /** One edit after the other, and nobody reads it meanwhile. */
  private editCopy(wo_id: Id, edit: (copy: DownloadedWorkOrder) => DownloadedWorkOrder): Promise<void> {
    const edited = this.found.then(async () => {
      const copy = this.copyOf(wo_id);
      const details = copy && (await this.files.readRecord<DownloadedWorkOrder>(copy.name));
      if (details) await this.files.writeRecord(copy.name, edit(details));
    });
    this.found = edited.catch(() => {});
    return edited;
  }
  /** Comes before whatever may bar the start of the work. On a full phone, which can't remember that, the copy has to go. */
  async doubt(wo_id: Id): Promise<void> {
    this.doubts.add(String(wo_id));
    await this.editCopy(wo_id, (copy) => ({ ...copy, mayBeBarred: true })).catch(() => {
      const copy = this.copyOf(wo_id)!;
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
/** A choice that the server has refused goes back; what was typed stays. */
const isShown = (entry: Entry): boolean => !entry.passed || !['STATUS', 'TASKS', 'EMPLOYEES'].includes(labelOf(entry));
/** The record that an entry concerns, as the user knows it. */
function about(entry: Entry): unknown {
  if (entry.queue === 'sync_new_wo') return entry.wo_name;
  if ('name' in entry) return entry.name;
  return 'w' in entry ? entry.w : 'id' in entry ? entry.id : entry.wo_id;
}
const isFile = is('sync_attachment');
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
