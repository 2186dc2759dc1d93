import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { FileService } from '../device/files';
import { Change, Entry, Kind, NewFile, NewWorkOrder, Owned, is, isAmong, isOf, isTimestamp, targetOf } from './changes';
import { Maker } from './overlay';
import { Turns } from './turns';

interface Stored {
  entries: Entry[];
  /** Of work orders that were made on this phone, by their timestamps. */
  numbers: Record<string, Id>;
}
const RECORD = 'offline_changes';

/** What is to reach the server, oldest first. It is stored on the phone before it is sent, and leaves when the server has it. */
@Injectable({ providedIn: 'root' })
export class OfflineQueue {
  private files = inject(FileService);
  private time = inject(TimeService);
  private urls = inject(UrlService);
  private userService = inject(UserService);

  private stored: Stored = { entries: [], numbers: {} };
  private turns = new Turns(RECORD);
  private reading?: Promise<void>;
  /** The keys of entries that have left the queue, whether the phone had room to store that or not. */
  private gone = new Set<string>();
  /** The keys of entries that are being sent by their pages: they aren't shown as waiting, and no run sends them. */
  readonly leaving = new Set<string>();

  constructor() {
    this.ready.catch(() => {}); // whoever needs it tries again
    // Another tab may have sent what this one still shows.
    document.addEventListener('visibilitychange', () => document.hidden || this.refresh().catch(() => {}));
  }

  get owner(): Owned {
    return { user: this.userService.getUserId(), server: this.urls.purl };
  }
  /** The signed-in user, as the server names him. */
  get maker(): Maker {
    return { name: this.userService.user.name, employee: this.userService.getEmployee() };
  }
  isOwn({ user, server }: Owned): boolean {
    return String(user) === String(this.owner.user) && server === this.owner.server;
  }
  entryOf<Content extends Change | NewWorkOrder | NewFile>(content: Content): Entry<Content['kind']> {
    return { time: this.time.now(), ...content, ...this.owner, key: `${Date.now()}-${Math.random()}` } as unknown as Entry<Content['kind']>;
  }

  // ---------- what is stored ----------

  /** Ends when the stored entries are read for the first time. */
  get ready(): Promise<void> {
    return (this.reading ??= this.refresh().catch((e) => {
      this.reading = undefined;
      throw e;
    }));
  }
  /** Reads what is stored by now. */
  refresh(): Promise<void> {
    return this.turns.take(() => this.read());
  }
  private async read() {
    await this.urls.ready; // it tells which entries are the user's own
    const { entries, numbers } = (await this.files.readRecord<Stored>(RECORD)) ?? { entries: [], numbers: {} };
    this.stored = { entries: entries.filter(({ key }) => !this.gone.has(key)), numbers };
  }
  /** Fails, and changes nothing, when the phone has no room. */
  private change(edit: (stored: Stored) => Partial<Stored>): Promise<void> {
    return this.turns.take(async () => {
      await this.read();
      const after = { ...this.stored, ...edit(this.stored) };
      await this.files.writeRecord(RECORD, after);
      this.stored = after;
    });
  }

  /** Of readings and of somebody's row only the newest waits. What the server has refused goes when something newer takes its place. */
  add(added: Entry[]): Promise<void> {
    return this.change(({ entries, numbers }) => {
      const newer = added.map((entry) => numbered(entry, numbers[String(entry.wo_id)]));
      const isReplaced = (entry: Entry) =>
        this.isOwn(entry) &&
        (!!entry.refusal || entry.kind === 'reading' || entry.kind === 'employee') &&
        newer.some((one) => targetOf(one) === targetOf(entry));
      return { entries: [...entries.filter((entry) => !isReplaced(entry)), ...newer] };
    });
  }
  /** Takes out entries that have arrived, or that nobody wants. A full phone stores that later. */
  async remove(entries: Entry[]): Promise<void> {
    for (const { key } of entries) this.gone.add(key);
    await this.change(() => ({})).catch(() => {}); // reading leaves out what is gone: this stores the rest
  }
  /** Notes why the server refuses an entry. It stays, unless something newer has taken its place. */
  async refuse(refused: Entry, refusal: string): Promise<void> {
    await this.change(({ entries }) => {
      const later = entries.slice(entries.findIndex(isAmong([refused])) + 1);
      if (later.some((one) => targetOf(one) === targetOf(refused))) return { entries: entries.filter(({ key }) => key !== refused.key) };
      return { entries: entries.map((entry) => (entry.key === refused.key ? { ...entry, refusal } : entry)) };
    });
  }
  /** A new work order has its number. What has arrived with it goes, and the rest of what was done on it follows under its number. */
  number(timestamp: Id, id: Id, arrived: Entry[]): Promise<void> {
    return this.change(({ entries, numbers }) => ({
      entries: entries.filter((entry) => !isAmong(arrived)(entry)).map((entry) => (isOf(timestamp)(entry) ? numbered(entry, id) : entry)),
      numbers: { ...numbers, [timestamp]: id },
    }));
  }
  /** Another address leads to the same server, inside and outside the plant: what waits is for that from now on. */
  move(from: string, server: string): Promise<void> {
    return this.change(({ entries }) => ({ entries: entries.map((entry) => (entry.server === from ? { ...entry, server } : entry)) }));
  }

  // ---------- what the user sees ----------

  /** All that he has entered here, and the server may not know yet. */
  get entries(): Entry[] {
    return this.stored.entries.filter((entry) => this.isOwn(entry));
  }
  /** What can be sent now. What was done on a work order without a number waits for that. */
  get waiting(): Entry[] {
    return this.entries.filter(({ key, kind, wo_id }) => !this.leaving.has(key) && (kind === 'new' || !isTimestamp(wo_id)));
  }
  own<Wanted extends Kind>(kind: Wanted): Entry<Wanted>[] {
    return this.waiting.filter(is(kind));
  }
  /** What waits for other servers. */
  elsewhere(address = this.urls.purl): Entry[] {
    return this.stored.entries.filter(({ server }) => server !== address);
  }

  /** What has to leave before an entry: older changes of the same work order. */
  ahead({ key }: Entry): Entry[] {
    const { entries, leaving } = this;
    const at = entries.findIndex((entry) => entry.key === key);
    if (at < 0) return [];
    const { wo_id } = entries[at]; // by now it may be the number
    return entries.slice(0, at).filter((entry) => isChangeOf(wo_id!)(entry) && !leaving.has(entry.key));
  }
  /** A work order that was made here, and all that was done on it. */
  allOf(wo_id: Id): Entry[] {
    return this.entries.filter(isOf(wo_id));
  }
  /** Work orders without a number; the one on which something was done last stands at the end. */
  get unnumbered(): Entry<'new'>[] {
    const works = this.entries.map(({ wo_id }) => String(wo_id));
    const lastOf = ({ wo_id }: NewWorkOrder) => works.lastIndexOf(String(wo_id));
    return this.entries.filter(is('new')).sort((a, b) => lastOf(a) - lastOf(b));
  }
  numberOf(timestamp: Id): Id | undefined {
    return this.stored.numbers[timestamp];
  }
  /** What names a work order by now: its number, as soon as it has one. */
  idNow(id: Id): Id {
    return this.numberOf(id) ?? id;
  }
  /** Of a work order that was made on this phone. */
  isNumber(id: unknown): boolean {
    return Object.values(this.stored.numbers).some((one) => String(one) === String(id));
  }

  /** The entry of a file that waits, or is on its way. */
  fileAt(path: string): Entry<'file'> | undefined {
    return this.stored.entries.filter(is('file')).find((file) => file.path === path);
  }
  /** The user's files that are not on the server yet. */
  async filesOf(page: string, target: Id): Promise<Entry<'file'>[]> {
    await this.refresh(); // also those that are being stored just now
    return this.entries.filter(is('file')).filter((file) => file.page === page && String(file.target_id) === String(target));
  }
}

/** A change that goes out by itself. Files follow later, and what was refused holds up nothing. */
export const isChange = ({ kind, refusal }: Entry): boolean => kind !== 'new' && kind !== 'file' && !refusal;
/** One of this work order, whose next step waits for it. */
export const isChangeOf =
  (wo_id: Id) =>
  (entry: Entry): boolean =>
    isOf(wo_id)(entry) && isChange(entry);

/** An entry under the number of its work order, if that has one by now. */
function numbered(entry: Entry, wo_id?: Id): Entry {
  if (wo_id === undefined) return entry;
  return { ...entry, wo_id, ...(entry.kind === 'file' && entry.page === 'wo' && { target_id: wo_id }) } as Entry;
}
