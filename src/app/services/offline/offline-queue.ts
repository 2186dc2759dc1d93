import { Injectable, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { Api } from '../api';
import { Attachment } from '../attachment';
import { ServerClock } from '../server-clock';
import {
  Body,
  Entry,
  QueueName,
  QueuedWorkOrder,
  is,
  isDraft,
  isEnd,
  isLast,
  isOf,
  isSingle,
  isTimestamp,
  mustFollow,
  pathsOf,
  timesIn,
  valueOf,
  workOf,
} from './entries';
import { Entries, QueueRecords } from './queue-records';

/** What becomes of the entries once the server has replied. */
type Settling<T> = (entries: Entries, reply: T) => Entries;

/** The server won't do it. Whatever else goes wrong may be over next time. */
export const refused = (e: unknown): boolean => !(e instanceof HttpErrorInfo) || !(e.noAnswer || !e.status || e.status === 401);

/** What is to reach the server: it is stored on the phone before it is sent, and goes when the server has answered. */
@Injectable({ providedIn: 'root' })
export class OfflineQueue extends QueueRecords {
  private api = inject(Api);
  private clock = inject(ServerClock);
  private dialogCtrl = inject(DialogService);

  /** What pages are sending, each with its outcome; files stay, so that a page that still shows one as waiting learns its number. */
  private leaving = new Map<Entry, Promise<any>>();
  /** Ends when all changes have left that were made until now, or wait. */
  sent: Promise<unknown> = Promise.resolve();
  /** What the server has refused, as the user knows: only he sends it again. */
  readonly declined = new WeakSet<Entry>();
  /** Is told what the server has taken, before that leaves the phone. */
  arrives = async (_entries: Entry[], _reply: unknown): Promise<void> => {};
  /** Something has not arrived, and waits. */
  readonly kept = new Subject<void>();

  constructor() {
    super();
    this.removeLeftFiles().catch(() => {}); // next time
  }

  /** An entry of the signed-in user, for the server in use. */
  make<Name extends QueueName>(queue: Name, body: Body<Name>): Entry<Name> {
    return { ...body, ...this.owner, queue } as unknown as Entry<Name>;
  }
  /** The user's entries that wait, oldest first. What was done on a work order without a number waits for that. */
  get waiting(): Entry[] {
    const unnumbered = new Set(this.entries.filter(is('sync_new_wo')).map(({ timestamp }) => String(timestamp)));
    return this.open.filter((entry) => !this.leaving.has(entry) && !unnumbered.has(String(workOf(entry))));
  }
  own<Name extends QueueName>(queue: Name): Entry<Name>[] {
    return this.waiting.filter(is(queue));
  }
  /** All that the server may not know yet, also what is on its way. */
  get open(): Entry[] {
    return this.held.filter((entry) => !isDraft(entry));
  }
  /** … with what is typed, and not saved. */
  get held(): Entry[] {
    return this.entries.filter((entry) => this.isOwn(entry) && !entry.lost);
  }
  /** What was taken back, until the user has read it. */
  get lost(): Entry[] {
    return this.entries.filter((entry) => this.isOwn(entry) && entry.lost);
  }
  /** Those that change the same value, itself among them. */
  alike(entry: Entry): Entry[] {
    return [...this.open.filter((other) => other !== entry && valueOf(other) === valueOf(entry)), entry];
  }
  /** What waits for servers to which an address does not lead. */
  elsewhere(address = this.urls.purl): Entry[] {
    return this.entries.filter(({ server }) => this.urls.serverAt(server) !== this.urls.serverAt(address));
  }

  // ---------- new work orders ----------

  /** Those without a number; the one on which something was done last stands at the end. */
  get unnumbered(): QueuedWorkOrder[] {
    const { held } = this;
    const last = new Map(held.map((entry, i) => [String(entry.queue === 'sync_new_wo' ? entry.timestamp : workOf(entry)), i]));
    const place = ({ timestamp }: QueuedWorkOrder) => last.get(String(timestamp))!;
    return held.filter(is('sync_new_wo')).sort((a, b) => place(a) - place(b));
  }
  /** What was done on one of them. */
  partsOf({ timestamp }: QueuedWorkOrder): Entry[] {
    return this.held.filter(isOf(timestamp));
  }

  // ---------- files ----------

  /** The user's files that are not on the server yet. */
  async filesOf(page: string, target: Id): Promise<Entry<'sync_attachment'>[]> {
    await this.ready;
    const files = this.entries.filter(is('sync_attachment'));
    return files.filter((file) => this.isOwn(file) && file.page === page && String(file.target_id) === String(target));
  }
  /** The entry of a file that waits, is on its way or has arrived. */
  fileAt(path: string): Entry<'sync_attachment'> | undefined {
    return [...this.entries, ...this.leaving.keys()].filter(is('sync_attachment')).find((file) => file.path === path);
  }
  /** What becomes of a file that is on its way, or has arrived. */
  outcomeOf(path: string): Promise<Pick<Attachment, 'id'>> | undefined {
    return this.leaving.get(this.fileAt(path)!);
  }
  private async removeLeftFiles() {
    await this.ready;
    await this.removeFiles(await this.files.kept());
  }
  /** Deletes files that no entry names. */
  async removeFiles(paths: string[]): Promise<void> {
    const named = this.entries.flatMap(pathsOf);
    await Promise.all(paths.filter((path) => !named.includes(path)).map((path) => this.files.remove(path)));
  }

  // ---------- sending ----------

  remove(entries: Entries): Promise<void> {
    return this.change((all) => all.filter((entry) => !entries.includes(entry)), { done: true });
  }

  /** Stores changes; a run sends them. It fails on a new work order that its user has deleted meanwhile. */
  add(entries: Entry[]): Promise<void> {
    this.clock.tell(entries.flatMap(timesIn));
    return this.change((before) => {
      const all = [...before, ...entries];
      const made = new Set(all.filter(is('sync_new_wo')).map(({ timestamp }) => String(timestamp)));
      const isGone = (id: unknown) => isTimestamp(id) && !this.numberOf(id) && !made.has(String(id));
      if (entries.map(workOf).some(isGone)) throw new Refusal('DIALOG.NOT_FOUND');
      return all;
    });
  }
  /**
   * Sends what a page has changed, behind all that was changed before. What the server refuses is taken back, and the page hears
   * of it. What gets no answer waits, and counts as done: then it answers nothing. So does what has to follow something that waits.
   * `parts` are stored with them, and follow.
   */
  send<T>(entries: Entry[], call: () => Promise<T>, parts: Entry[] = []): Promise<T | undefined> {
    const before = this.sent;
    const sendIt = async () => {
      await before;
      let isCalled = false;
      const tracked = async () => {
        await this.leaves(entries);
        isCalled = true;
        return call();
      };
      try {
        if (!this.api.isSilent && (await this.isTurnOf(entries))) return await this.deliver(entries, tracked);
      } catch (e) {
        if (refused(e)) await this.remove([...entries, ...parts]);
        const { noAnswer, status } = e as HttpErrorInfo;
        // It waits, also while its user signs in again.
        if (status === 401) await this.dialogCtrl.handle_error(e);
        else if (!noAnswer) throw e;
        if (isCalled) this.api.forgetWrite();
      }
      if (this.isAlone) await this.removeOlder(entries);
      this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
      return undefined;
    };
    const outcome = this.leave(entries, sendIt, parts);
    this.sent = outcome.catch(() => {});
    return outcome;
  }
  /** Ends when what pages are sending of these has left, or waits. */
  async left(isMeant: (entry: Entry) => boolean): Promise<void> {
    await Promise.allSettled([...this.leaving].filter(([entry]) => isMeant(entry)).map(([, outcome]) => outcome));
  }
  /** Stores entries and has them sent. Nobody sees them as waiting meanwhile, and who sends the same gets the same outcome. */
  leave<T>(entries: Entry[], send: () => Promise<T>, parts: Entry[] = []): Promise<T> {
    const known = this.leaving.get(entries[0]);
    if (known) return known;
    const outcome = this.alone(async () => {
      const added = [...entries, ...parts].filter((entry) => !this.entries.includes(entry));
      if (added.length) await this.add(added);
      return send();
    });
    const over = (e?: unknown) => {
      entries.forEach((entry) => this.leaving.delete(entry));
      if (e && refused(e)) entries.forEach((entry) => this.declined.add(entry));
      else if (entries.some((entry) => this.entries.includes(entry))) this.kept.next();
    };
    for (const entry of entries) this.leaving.set(entry, outcome);
    outcome.then(() => entries[0].queue === 'sync_attachment' || over(), over);
    return outcome;
  }
  /** Sends what is stored; with the reply it is gone. */
  async deliver<T>(entries: Entry[], call: () => Promise<T>, after?: Settling<T>): Promise<T> {
    const isEarly = entries.some((entry) => isTimestamp(workOf(entry))); // a file of a work order that has no number yet
    if (!this.isAlone || isEarly) throw new HttpErrorInfo('TimeoutError'); // it waits, as if no answer had come
    await this.save();
    const begun = Date.now();
    const reply = await call();
    // That of a reading repeats the phone's own time, and one that came while the phone slept is old.
    if (this.clock.canTime(begun) && !entries.some(is('sync_reading'))) this.clock.learn(reply);
    const taken = entries.filter((entry) => this.entries.includes(entry) && !entry.lost); // the others were taken back
    await this.arrives(taken, reply).catch(() => {}); // on a full phone the copy stays older
    // Older entries that the server refused must not overwrite what came after them.
    const gone = [...taken, ...this.older(taken)];
    const settle = (all: Entries) => {
      for (const entry of taken) this.remember(entry, reply);
      return after ? after(all, reply) : all.filter((entry) => !gone.includes(entry));
    };
    await this.change(settle, { done: true });
    return reply;
  }
  /** Of readings and clocks only the newest waits. */
  async removeOlder(entries = this.waiting) {
    await this.remove(entries.filter(isSingle).flatMap((entry) => this.older([entry])));
  }
  /** Work ends when all that was done on it has arrived, or its user lets it end without that. */
  isEarly(entry: Entry, isGivenUp = ({ waived }: Entry) => !!waived): boolean {
    return isEnd(entry) && this.open.filter(isOf(entry.w)).some((other) => !isLast(other) && !isGivenUp(other));
  }
  /** The end of its work waits for it. */
  holdsUpEnd(entry: Entry): boolean {
    return this.waiting.filter(isOf(workOf(entry))).some((other) => isEnd(other) && !other.refusal);
  }
  /** It must not overtake any of these. */
  isBehind(entry: Entry, others: readonly Entry[]): boolean {
    const before = this.entries.slice(0, this.entries.indexOf(entry));
    return others.some((other) => !other.refusal && mustFollow(entry, other) && before.includes(other));
  }
  /** What pages are sending goes ahead of what was done after it. */
  isOvertaking(entry: Entry): boolean {
    return this.isBehind(entry, [...this.leaving.keys()]);
  }
  /** False when it has to follow something that waits. */
  private async isTurnOf(entries: Entry[]): Promise<boolean> {
    if (!this.isAlone) return false;
    await this.catchUp();
    return (
      this.older(entries).every(({ refusal }) => refusal) &&
      !entries.some(
        (entry) => this.isEarly(entry, (other) => !!other.waived || entries.includes(other)) || this.isBehind(entry, this.waiting),
      )
    );
  }
  /** What the user has changed before to another value. */
  private older(entries: Entry[]): Entry[] {
    const before = (newer: Entry) => this.entries.slice(0, this.entries.indexOf(newer) + 1);
    const isOlder = (newer: Entry) => (entry: Entry) => this.isOwn(entry) && valueOf(entry) === valueOf(newer) && !entries.includes(entry);
    return entries.flatMap((newer) => before(newer).filter(isOlder(newer)));
  }
}
