import { Directive, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { defer, firstValueFrom, retry, timer } from 'rxjs';
import { Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { FileService } from '../device/files';
import { Arrival, Entry, Kept, Owned, is, likenessOf, setWork, valueOf, workOf } from './entries';
import { Maker } from './overlay';
import { Turns } from './turns';

const RECORD = 'offline_queue';
/** How long what has arrived is remembered, and longer while something like it waits. */
const REMEMBERED = 24 * 3_600_000;
export type Entries = readonly Entry[];

/**
 * The entries as the phone keeps them. What one call stands for is one record, kept as a whole or not at all. What was entered is never
 * edited, and an entry stays the same object until it is removed: so whoever is sending one can tell what has become of it. Only how it
 * stands to the server is noted on it, and the number of its work order.
 */
@Directive()
export abstract class QueueRecords {
  protected files = inject(FileService);
  protected urls = inject(UrlService);
  private userService = inject(UserService);

  protected entries: Entries = [];
  private arrivals: Arrival[] = [];
  /** The record in which something lies. */
  private records = new WeakMap<Entry | Arrival, string>();
  /** Records that are to be stored as they are now, and could not be yet. */
  private unsaved = new Set<string>();
  private newest = 0;
  private reading?: Promise<void>;
  private writing: Promise<unknown> = Promise.resolve();
  private turns = new Turns(RECORD, () => this.readAgain());

  constructor() {
    this.ready.catch(() => {}); // whoever needs it tries again
    // Another tab may have sent what this one still shows.
    document.addEventListener('visibilitychange', () => document.hidden || this.alone(() => this.catchUp()).catch(() => {}));
  }

  get owner(): Owned {
    return { user: this.userService.getUserId(), server: this.urls.purl };
  }
  /** The signed-in user, as the server names him. */
  get maker(): Maker {
    return { name: this.userService.user.name, employee: this.userService.getEmployee() };
  }
  isOwn({ user, server }: Owned): boolean {
    return String(user) === String(this.owner.user) && this.urls.serverAt(server) === this.urls.serverAt();
  }

  // ---------- reading ----------

  /** Ends when the stored entries are read; nothing is written before. */
  get ready(): Promise<void> {
    return (this.reading ??= this.read());
  }
  private async read() {
    try {
      await this.urls.ready;
      await firstValueFrom(defer(() => this.load()).pipe(retry({ count: 3, delay: () => this.afterPause() })));
    } catch (e) {
      this.reading = undefined;
      throw e;
    }
  }
  /** Only a browser has other tabs. */
  private async readAgain() {
    if (!Capacitor.isNativePlatform()) {
      await this.reading?.catch(() => {});
      this.files.forget();
      this.reading = undefined;
    }
    await this.ready;
  }
  /** Another tab may be removing what was listed. */
  private afterPause() {
    this.files.forget();
    return timer(500);
  }
  /** What other tabs have stored since the turn began, as they could not send it. */
  protected async catchUp() {
    await (this.writing = this.writing.then(() => this.readAgain()).catch(() => {}));
  }
  /** What no other tab has changed stays the same object. */
  private async load() {
    const names = (await this.files.recordNames()).filter((name) => name.startsWith(RECORD));
    const found: (Entry | Arrival)[] = [];
    for (const name of [...new Set([...names, ...this.unsaved])].sort()) {
      const held = this.contentOf(name);
      const stored = this.unsaved.has(name) ? held : await this.files.readRecord<Entry[]>(name);
      const content = Array.isArray(stored) ? stored : []; // whatever else lies there holds up nothing
      const current = JSON.stringify(content) === JSON.stringify(held) ? held : content;
      for (const one of current) this.records.set(one, name);
      found.push(...current);
      this.newest = Math.max(this.newest, Number(name.slice(RECORD.length + 1)));
    }
    const known = new Set<Entry | Arrival>([...this.entries, ...this.arrivals]);
    if (found.length === known.size && found.every((one) => known.has(one))) return; // in the order in which they are shown
    this.entries = found.filter((one) => !('arrived' in one)) as Entry[];
    this.arrivals = found.filter((one) => 'arrived' in one);
    this.putNumbers(this.entries);
  }
  private contentOf(name: string, entries = this.entries): (Entry | Arrival)[] {
    return [...this.arrivals, ...entries].filter((one) => this.records.get(one) === name);
  }

  // ---------- storing ----------

  /** Tabs of one browser share the queue: none sends, or stores, what another one is sending. */
  alone<T>(work: () => Promise<T>): Promise<T> {
    return this.turns.take(work);
  }
  /** If not, another tab is sending: here something new can be stored, but nothing sent. */
  get isAlone(): boolean {
    return this.turns.isOwn;
  }
  /** Stands before whatever that other tab may be doing, or undo. */
  requireTurn() {
    if (!this.isAlone) throw new Refusal('PATROL.OTHER_TAB_SENDS');
  }
  /** It fails, and everything stays as it was, when the phone can't store the change. One that is `done` anyway holds even then. */
  change(edit: (entries: Entries) => Entries, { done = false } = {}): Promise<void> {
    return this.alone(async () => {
      const change = this.writing.then(async () => {
        const after = edit(this.entries);
        this.putNumbers(after);
        if (this.unsaved.size || this.entries.some((entry) => !after.includes(entry))) this.requireTurn();
        const stored = this.store(after, done);
        if (done) this.entries = after;
        await stored;
        this.entries = after;
      });
      this.writing = change.catch(() => {});
      await change;
    });
  }
  /**
   * What takes the place of something goes into its record, so that no crash leaves both or neither. What could not be stored
   * before goes first: nothing new may lie beside an older state.
   */
  private async store(after: Entries, done: boolean) {
    const [before, now] = [new Set(this.entries), new Set(after)];
    const touched = this.entries.filter((entry) => !now.has(entry)).map((entry) => this.records.get(entry)!);
    const added = after.filter((entry) => !before.has(entry));
    // Another tab may store something in the same moment.
    if (added.length && !touched.length) touched.push(`${RECORD}_${(this.newest = Math.max(Date.now(), this.newest + 1) + Math.random())}`);
    for (const entry of added) this.records.set(entry, touched[0]);
    touched.push(...this.forgetArrivals(after));
    for (const name of touched) this.unsaved.add(name);
    for (const name of this.unsaved) {
      try {
        await this.write(name, after);
        this.unsaved.delete(name);
      } catch (e) {
        if (done) continue;
        for (const stored of touched) this.unsaved.add(stored);
        await this.store(this.entries, true); // as it was
        throw e;
      }
    }
  }
  /** That something has arrived needs no room; but a number is kept, or the work order as it was: it will be found again. */
  private async write(name: string, entries: Entries) {
    const content = this.contentOf(name, entries);
    try {
      if (content.length) return await this.files.writeRecord(name, content);
    } catch (e) {
      if (content.some((one) => !('arrived' in one) || one.timestamp)) throw e;
    }
    return this.files.removeRecord(name);
  }
  /**
   * Comes before each try: whatever becomes of the answer, or of the app, these may have arrived from then on. A new work order stays
   * while the phone has no room for that: what is done on it would follow another one.
   */
  async leaves(entries: Entries): Promise<void> {
    const fresh = entries.filter(({ tried }) => !tried);
    await this.note(fresh, { tried: Date.now() });
    if (!entries.some(is('sync_new_wo')) || !fresh.some((entry) => this.unsaved.has(this.records.get(entry)!))) return;
    for (const entry of fresh) delete entry.tried;
    throw new Refusal('DIALOG.NOT_STORED');
  }
  /** Notes on entries how they stand to the server. A full phone doesn't hold it up. */
  async note(entries: Entries, note: Partial<Kept>): Promise<void> {
    for (const entry of entries) this.mark(entry, () => Object.assign(entry, note));
    await this.save();
  }
  private mark(entry: Entry, edit: () => void) {
    edit();
    if (this.entries.includes(entry)) this.unsaved.add(this.records.get(entry)!);
  }
  /** Stores once more what the phone had no room for. */
  protected async save() {
    if (this.unsaved.size) await this.change((entries) => entries, { done: true });
  }

  // ---------- what has arrived ----------

  /** The number of a new work order that has arrived, for a day. */
  numberOf(timestamp: unknown): Id | undefined {
    return this.arrivals.find((one) => one.timestamp && String(one.timestamp) === String(timestamp))?.id;
  }
  /** Of a work order that was made on this phone. */
  isNumber(id: unknown): boolean {
    return this.arrivals.some((one) => one.timestamp && this.isOwn(one) && String(one.id) === String(id));
  }
  /** What names a work order by now: its number, as soon as it has one. */
  idNow(id: Id): Id {
    return this.numberOf(id) ?? id;
  }
  /** Whatever still names it by its timestamp follows it: from another tab, too, or stored before the app ended. */
  private putNumbers(entries: Entries) {
    for (const entry of entries) {
      const id = this.numberOf(workOf(entry));
      if (id === undefined) continue;
      if (this.isAlone) this.mark(entry, () => setWork(entry, id));
      else setWork(entry, id); // the other tab stores it
    }
  }

  /** What this phone knows to stand on the server, of what is like an entry. */
  arrived(entry: Entry): Arrival[] {
    return this.arrivals.filter((one) => this.isOwn(one) && one.like === likenessOf(entry));
  }
  /** It lies in the record of the entry, which is stored when that goes. */
  protected remember(entry: Entry, reply: unknown) {
    if (valueOf(entry) !== entry) return;
    const { user, server, path, timestamp } = entry as any;
    const { id } = (reply ?? {}) as { id?: Id };
    const arrival: Arrival = { user, server, arrived: Date.now(), like: likenessOf(entry), id, path, timestamp };
    this.records.set(arrival, this.records.get(entry)!);
    this.arrivals.push(arrival);
  }
  /** The records of those that nobody needs any more. */
  private forgetArrivals(entries: Entries): string[] {
    const waiting = new Set(entries.map(likenessOf));
    const old = this.arrivals.filter(({ arrived, like }) => arrived < Date.now() - REMEMBERED && !waiting.has(like));
    this.arrivals = this.arrivals.filter((one) => !old.includes(one));
    return old.map((one) => this.records.get(one)!);
  }
}
