import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { Api } from '../api';
import { Attachment } from '../attachment';
import { Body, Entry, QueueName, is, isEnd, isOf, isSingle, pathsOf, valueOf } from './entries';
import { Entries, QueueRecords } from './queue-records';

/** What becomes of the entries once the server has replied. */
type Settling<T> = (entries: Entries, reply: T) => Entries;

/** The server won't do it. Whatever else goes wrong may be over next time. */
export const refused = (e: unknown): boolean => !(e instanceof HttpErrorInfo) || !(e.noAnswer || !e.status || e.status === 401);

/** What is to reach the server: it is stored on the phone before it is sent, and goes when the server has answered. */
@Injectable({ providedIn: 'root' })
export class OfflineQueue extends QueueRecords {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);

  /** What pages are sending, each with its outcome; files stay, so that a page that still shows one as waiting learns its number. */
  private leaving = new Map<Entry, Promise<any>>();

  constructor() {
    super();
    this.removeLeftFiles().catch(() => {}); // next time
  }

  /** An entry of the signed-in user, for the server in use. */
  make<Name extends QueueName>(queue: Name, body: Body<Name>): Entry<Name> {
    return { ...body, ...this.owner, queue } as unknown as Entry<Name>;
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

  /**
   * Sends what a page has changed. What the server refuses is taken back, and the page hears of it. What gets no answer waits,
   * and counts as done: then it answers nothing.
   */
  send<T>(entries: Entry[], call: () => Promise<T>, after?: Settling<T>): Promise<T | undefined> {
    return this.leave(entries, async () => {
      try {
        // Where nothing answers, nobody could read what others have done meanwhile: then the next run sends it.
        if (!this.api.isSilent && (await this.isTurnOf(entries))) return await this.deliver(entries, call, after);
      } catch (e) {
        if (refused(e)) await this.remove(entries);
        if (!(e as HttpErrorInfo).noAnswer) throw e; // after the session's end it waits for its user
        this.api.forgetWrite();
      }
      if (this.isAlone) await this.removeOlder(entries);
      this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
      return undefined;
    });
  }
  /** Stores entries and has them sent. Nobody sees them as waiting meanwhile, and who sends the same gets the same outcome. */
  leave<T>(entries: Entry[], send: () => Promise<T>): Promise<T> {
    const known = this.leaving.get(entries[0]);
    if (known) return known;
    const outcome = this.alone(async () => {
      const added = entries.filter((entry) => !this.entries.includes(entry));
      if (added.length) await this.change((all) => [...all, ...added]);
      return send();
    });
    const over = () => entries.forEach((entry) => this.leaving.delete(entry));
    for (const entry of entries) this.leaving.set(entry, outcome);
    outcome.then(() => entries[0].queue === 'sync_attachment' || over(), over);
    return outcome;
  }
  /** Sends what is stored; with the reply it is gone. */
  async deliver<T>(entries: Entry[], call: () => Promise<T>, after?: Settling<T>): Promise<T> {
    if (!this.isAlone) throw new HttpErrorInfo('TimeoutError'); // it waits, as if no answer had come
    await this.save();
    const reply = await call();
    // Older entries that the server refused must not overwrite what came after them.
    const gone = [...entries, ...this.older(entries)];
    const settle = (all: Entries) => {
      for (const entry of entries) this.remember(entry, reply);
      return after ? after(all, reply) : all.filter((entry) => !gone.includes(entry));
    };
    await this.change(settle, { done: true });
    return reply;
  }
  /** Of readings and clocks only the newest waits. */
  async removeOlder(entries = this.waiting) {
    await this.remove(entries.filter(isSingle).flatMap((entry) => this.older([entry])));
  }
  /** Work ends when all that was done on it has arrived. */
  isEarly(entry: Entry): boolean {
    return isEnd(entry) && this.waiting.filter(isOf(entry.w)).some((other) => !isEnd(other));
  }
  /** False when an older change of the same value waits: it must not overwrite the newer one. */
  private async isTurnOf(entries: Entry[]): Promise<boolean> {
    if (!this.isAlone) return false;
    await this.catchUp();
    const older = this.older(entries);
    await Promise.allSettled(older.map((entry) => this.leaving.get(entry)));
    return !older.some((entry) => this.entries.includes(entry)) && !entries.some((entry) => this.isEarly(entry));
  }
  /** What the user has changed before to another value. */
  private older(entries: Entry[]): Entry[] {
    const before = (newer: Entry) => this.entries.slice(0, this.entries.indexOf(newer) + 1);
    const isOlder = (newer: Entry) => (entry: Entry) => this.isOwn(entry) && valueOf(entry) === valueOf(newer) && !entries.includes(entry);
    return entries.flatMap((newer) => before(newer).filter(isOlder(newer)));
  }
}
