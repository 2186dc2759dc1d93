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
 * What is to reach the server, on the phone: it is stored before it is sent, and goes when the server has answered. All
 * entries are one record, so that a change of several is stored as a whole or not at all. They are never edited, but replaced
 * by new objects and removed by identity: so whoever sent one can tell whether it still is the one he sent.
 */
@Injectable({ providedIn: 'root' })
export class OfflineQueue {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private urls = inject(UrlService);
  private userService = inject(UserService);

  /** Files that were on the phone when the app started. */
  private left = this.files.kept();
  private entries: Entries = [];
  private reading?: Promise<void>;
  private writing: Promise<unknown> = Promise.resolve();
  /** The phone was full: its record still holds what is gone. Nothing more is sent before it is stored. */
  behind = false;
  /** Never sent. Any other may have reached the server, though no answer came. */
  private fresh = new WeakSet<Entry>();
  /** What pages are sending, each with its outcome; files stay, so that a page that still shows one as waiting learns its number. */
  private leaving = new Map<Entry, Promise<any>>();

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
      const record = defer(() => this.files.readRecord<Entry[] | Record<QueueName, object[]>>(RECORD));
      const stored = (await firstValueFrom(record.pipe(retry({ count: 3, delay: 500 })))) ?? [];
      this.entries = Array.isArray(stored) ? stored : this.converted(stored);
      if (this.entries !== stored) await this.files.writeRecord(RECORD, this.entries).catch(() => {});
      await this.removeFiles(await this.left);
    } catch (e) {
      this.reading = undefined;
      throw e;
    }
  }
  /** Earlier versions kept a list for each queue, for the only server; what new work orders were like when they left is not known. */
  private converted(queues: Record<QueueName, object[]>): Entries {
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
  /** Deletes files that no entry names. While the record can't be stored they stay, and go at the next start. */
  async removeFiles(paths: string[]): Promise<void> {
    const named = this.entries.flatMap(pathsOf);
    if (!this.behind) await Promise.all(paths.filter((path) => !named.includes(path)).map((path) => this.files.remove(path)));
  }

  // ---------- storing ----------

  /** It fails, and everything stays as it was, when the phone can't store the change. */
  async change(edit: (entries: Entries) => Entries): Promise<void> {
    await this.ready;
    await this.inTurn(async () => {
      const after = edit(this.entries);
      await this.files.writeRecord(RECORD, after);
      [this.entries, this.behind] = [after, false];
    });
  }
  /** A change that holds even if the phone can't store it now: the server has done its part. */
  private async settle(edit: (entries: Entries) => Entries): Promise<void> {
    await this.inTurn(async () => {
      [this.entries, this.behind] = [edit(this.entries), true];
      await this.files.writeRecord(RECORD, this.entries);
      this.behind = false;
    }).catch(() => {});
  }
  private inTurn(write: () => Promise<void>): Promise<void> {
    const turn = this.writing.then(write);
    this.writing = turn.catch(() => {});
    return turn;
  }
  remove(entries: Entries): Promise<void> {
    return this.settle((all) => all.filter((entry) => !entries.includes(entry)));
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
      if (entries.some(isSingle)) await this.settle((all) => entries.filter(isSingle).reduce(this.inPlace, all));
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
  async deliver<T>(entries: Entry[], call: (tried: Entry[]) => Promise<T>, after: Settling<T> = this.without(entries)): Promise<T> {
    if (this.behind) await this.change((all) => all);
    const reply = await call(entries.filter((entry) => !this.fresh.delete(entry)));
    await this.settle((all) => after(all, reply));
    return reply;
  }
  /** Waits for older changes of the same values. False when one of them stays: it must not overwrite the newer one. */
  private async isTurnOf(entries: Entry[]): Promise<boolean> {
    const values = entries.map(valueOf);
    const before = this.entries.slice(0, this.entries.indexOf(entries[0]));
    const older = before.filter((entry) => this.isOwn(entry) && values.includes(valueOf(entry)));
    await Promise.allSettled(older.map((entry) => this.leaving.get(entry)));
    return !older.some((entry) => this.entries.includes(entry));
  }
  private inPlace = (all: Entries, newer: Entry): Entries => {
    const older = all.find((entry) => this.isOwn(entry) && valueOf(entry) === valueOf(newer));
    return older === newer ? all : all.filter((entry) => entry !== newer).map((entry) => (entry === older ? newer : entry));
  };
  /** Takes away what the server has now, and older entries that it refused: they must not overwrite what came after them. */
  private without(sent: Entry[]) {
    return (all: Entries): Entries => {
      const newest = new Map(all.flatMap((entry, at) => (sent.includes(entry) ? [[valueOf(entry), at]] : [])));
      return all.filter((entry, at) => !sent.includes(entry) && !(this.isOwn(entry) && at < newest.get(valueOf(entry))!));
    };
  }
}
