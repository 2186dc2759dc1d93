import { Injectable, inject } from '@angular/core';
import { defer, firstValueFrom, retry } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { Api } from '../api';
import { Attachment } from '../attachment';
import { FileService } from '../device/files';
import { WorkOrder } from '../records/work-order';
import { Body, Entry, Owned, QueueName, is, isSingle, pathsOf, valueOf } from './entries';

const RECORD = 'offline_queue';
type Entries = readonly Entry[];
/** What becomes of the entries once the server has replied. */
type Settling<T> = (entries: Entries, reply: T) => Entries;

/** The server won't do it. Whatever else goes wrong may be over next time. */
export const refused = (e: unknown): boolean => !(e instanceof HttpErrorInfo) || !(e.noAnswer || !e.status || e.status === 401);

/**
 * What is to reach the server, on the phone: it is stored before it is sent, and goes when the server has answered. What one
 * call stands for is one record, kept as a whole or not at all. Entries are never edited, but replaced by new objects and
 * removed by identity: so whoever sent one can tell whether it still is the one he sent.
 */
@Injectable({ providedIn: 'root' })
export class OfflineQueue {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private urls = inject(UrlService);
  private userService = inject(UserService);

  private entries: Entries = [];
  /** The record in which an entry lies. */
  private records = new WeakMap<Entry, string>();
  private newest = 0;
  private reading?: Promise<void>;
  private writing: Promise<unknown> = Promise.resolve();
  /** Never sent. Any other may have reached the server, though no answer came. */
  private fresh = new WeakSet<Entry>();
  /** What has reached the server since the app started. */
  readonly arrived = new Set<Entry>();
  /** What pages are sending, each with its outcome; files stay, so that a page that still shows one as waiting learns its number. */
  private leaving = new Map<Entry, Promise<any>>();
  /** Files that have lain on the phone for long when the app started. */
  private left = this.files.kept();

  constructor() {
    this.ready.catch(() => {}); // whoever needs it tries again
  }

  /** Ends when the stored entries are read; nothing is written before. */
  get ready(): Promise<void> {
    return (this.reading ??= this.read());
  }
  private async read() {
    try {
      await this.urls.ready;
      this.entries = await firstValueFrom(defer(() => this.load()).pipe(retry({ count: 3, delay: 500 })));
      await this.removeFiles(await this.left);
    } catch (e) {
      this.reading = undefined;
      throw e;
    }
  }
  private async load(): Promise<Entries> {
    const names = (await this.files.recordNames()).filter((name) => name.startsWith(RECORD)).sort();
    const found: Entry[] = [];
    for (const name of names) {
      const stored = (await this.files.readRecord<Entry[] | Record<QueueName, object[]>>(name)) ?? [];
      const entries = Array.isArray(stored) ? stored : this.converted(stored);
      if (entries !== stored) await this.files.writeRecord(name, entries).catch(() => {});
      for (const entry of entries) this.records.set(entry, name);
      found.push(...entries);
      this.newest = Number(name.slice(RECORD.length + 1));
    }
    return found;
  }
  /** Earlier versions kept a list for each queue, for the only server; what new work orders were like when they left is not known. */
  private converted(queues: Record<QueueName, object[]>): Entry[] {
    const { server } = this.owner;
    const more = (queue: string) => (queue === 'sync_new_wo' ? { queue, server, sent: new WorkOrder() } : { queue, server });
    return Object.entries(queues).flatMap(([queue, entries]) => entries.map((entry) => ({ ...entry, ...more(queue) }) as Entry));
  }

  // ---------- whose they are ----------

  get owner(): Owned {
    return { user: this.userService.getUserId(), server: this.urls.purl };
  }
  isOwn({ user, server }: Owned): boolean {
    return String(user) === String(this.owner.user) && this.urls.serverAt(server) === this.urls.serverAt();
  }
  /** An entry of the signed-in user, for the server in use. */
  make<Name extends QueueName>(queue: Name, body: Body<Name>): Entry<Name> {
    const entry = { ...body, ...this.owner, queue } as unknown as Entry<Name>;
    this.fresh.add(entry);
    return entry;
  }
  /** The user's entries that wait, oldest first. */
  get waiting(): Entry[] {
    return this.entries.filter((entry) => this.isOwn(entry) && !this.leaving.has(entry));
  }
  own<Name extends QueueName>(queue: Name): Entry<Name>[] {
    return this.waiting.filter(is(queue));
  }
  /** What waits for servers to which an address does not lead. */
  elsewhere(address = this.urls.purl): Entry[] {
    return this.entries.filter(({ server }) => this.urls.serverAt(server) !== this.urls.serverAt(address));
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
  /** Deletes files that no entry names. */
  async removeFiles(paths: string[]): Promise<void> {
    const named = this.entries.flatMap(pathsOf);
    await Promise.all(paths.filter((path) => !named.includes(path)).map((path) => this.files.remove(path)));
  }

  // ---------- storing ----------

  /** It fails, and everything stays as it was, when the phone can't store the change. One that is `done` on the server holds even then. */
  async change(edit: (entries: Entries) => Entries, { done = false } = {}): Promise<void> {
    await this.ready;
    const change = this.writing.then(async () => {
      const after = edit(this.entries);
      const stored = this.store(after);
      if (done) this.entries = after;
      await stored;
      this.entries = after;
    });
    this.writing = change.catch(() => {});
    await (done ? this.writing : change);
  }
  /** What takes the place of something goes into its record, so that no crash leaves both or neither. */
  private async store(after: Entries) {
    const [before, now] = [new Set(this.entries), new Set(after)];
    const touched = new Set(this.entries.filter((entry) => !now.has(entry)).map((entry) => this.records.get(entry)!));
    const added = after.filter((entry) => !before.has(entry));
    if (added.length && !touched.size) touched.add(`${RECORD}_${(this.newest = Math.max(Date.now(), this.newest + 1))}`);
    for (const entry of added) this.records.set(entry, [...touched][0]);
    const write = (name: string) => {
      const kept = after.filter((entry) => this.records.get(entry) === name);
      return kept.length ? this.files.writeRecord(name, kept) : this.files.removeRecord(name);
    };
    await Promise.all([...touched].map(write));
  }
  remove(entries: Entries): Promise<void> {
    return this.change((all) => all.filter((entry) => !entries.includes(entry)), { done: true });
  }

  // ---------- sending ----------

  /**
   * Sends what a page has changed. What the server refuses is taken back, and the page hears of it. What gets no answer waits,
   * and counts as done: then it answers nothing.
   */
  send<T>(entries: Entry[], call: () => Promise<T>, after?: Settling<T>): Promise<T | undefined> {
    return this.leave(entries, async () => {
      try {
        if (await this.isTurnOf(entries)) return await this.deliver(entries, call, after);
      } catch (e) {
        if (refused(e)) await this.remove(entries);
        if (!(e as HttpErrorInfo).noAnswer) throw e; // after the session's end it waits for its user
        this.api.forgetWrite();
      }
      await this.remove(this.older(entries.filter(isSingle)));
      this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
      return undefined;
    });
  }
  /** Stores entries and has them sent. Nobody sees them as waiting meanwhile, and who sends the same gets the same outcome. */
  leave<T>(entries: Entry[], send: () => Promise<T>): Promise<T> {
    const known = this.leaving.get(entries[0]);
    if (known) return known;
    const added = entries.filter((entry) => !this.entries.includes(entry));
    const outcome = (added.length ? this.change((all) => [...all, ...added]) : this.ready).then(send);
    const over = () => entries.forEach((entry) => this.leaving.delete(entry));
    for (const entry of entries) this.leaving.set(entry, outcome);
    outcome.then(() => entries[0].queue === 'sync_attachment' || over(), over);
    return outcome;
  }
  /** Sends what is stored; with the reply it is gone. `call` is told which entries may have arrived already. */
  async deliver<T>(entries: Entry[], call: (tried: Entry[]) => Promise<T>, after?: Settling<T>): Promise<T> {
    const reply = await call(entries.filter((entry) => !this.fresh.delete(entry)));
    for (const entry of entries) this.arrived.add(entry);
    // Older entries that the server refused must not overwrite what came after them.
    if (after) await this.change((all) => after(all, reply), { done: true });
    else await this.remove([...entries, ...this.older(entries)]);
    return reply;
  }
  /** False when an older change of the same value waits: it must not overwrite the newer one. */
  private async isTurnOf(entries: Entry[]): Promise<boolean> {
    const older = this.older(entries);
    await Promise.allSettled(older.map((entry) => this.leaving.get(entry)));
    return !older.some((entry) => this.entries.includes(entry));
  }
  /** What the user has changed before to another value. */
  private older(entries: Entry[]): Entry[] {
    const before = (newer: Entry) => this.entries.slice(0, this.entries.indexOf(newer) + 1);
    const isOlder = (newer: Entry) => (entry: Entry) => this.isOwn(entry) && valueOf(entry) === valueOf(newer) && !entries.includes(entry);
    return entries.flatMap((newer) => before(newer).filter(isOlder(newer)));
  }
}
