import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { FileService } from '../device/files';
import {
  Body,
  Entry,
  Owned,
  QueueName,
  QueuedAttachment,
  QueuedWorkOrder,
  is,
  isOf,
  isTimestamp,
  valueOf,
  withWork,
  workOf,
} from './entries';
import { Maker } from './overlay';
import { Turns } from './turns';

interface Stored {
  entries: Entry[];
  /** Of work orders that were made on this phone, by their timestamps. */
  numbers: Record<string, Id>;
}
const RECORD = 'offline_queue';

/** What is to reach the server, oldest first. It is stored on the phone before it is sent, and leaves when the server has it. */
@Injectable({ providedIn: 'root' })
export class OfflineQueue {
  private files = inject(FileService);
  private urls = inject(UrlService);
  private userService = inject(UserService);

  private stored: Stored = { entries: [], numbers: {} };
  private turns = new Turns(RECORD);
  private reading?: Promise<void>;
  /** Has left, whether the phone had room to store that or not. */
  private gone = new Set<string>();
  /** On its first way: nobody needs to see it wait. */
  readonly fresh = new Set<string>();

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
  make<Name extends QueueName>(queue: Name, body: Body<Name>): Entry<Name> {
    return { ...body, ...this.owner, key: `${Date.now()}-${Math.random()}`, queue } as unknown as Entry<Name>;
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
      const newer = added.map((entry) => {
        const number = numbers[String(workOf(entry))];
        return number ? withWork(entry, number) : entry;
      });
      const isReplaced = (entry: Entry) =>
        this.isOwn(entry) && (!!entry.refusal || isSingle(entry)) && newer.some((one) => valueOf(one) === valueOf(entry));
      const isWorkedOn = (entry: Entry) => entry.queue === 'sync_new_wo' && newer.some(isOf(entry.timestamp));
      const left = entries.filter((entry) => !isReplaced(entry));
      return { entries: [...left.filter((entry) => !isWorkedOn(entry)), ...left.filter(isWorkedOn), ...newer] };
    });
  }
  /** They have arrived, or nobody wants them. A full phone stores that later. */
  async remove(entries: Entry[]): Promise<void> {
    for (const { key } of entries) this.gone.add(key);
    await this.change(() => ({})).catch(() => {});
  }
  /** Another address leads to the same server, inside and outside the plant: what waits is for that from now on. */
  move(from: string, server: string): Promise<void> {
    return this.change(({ entries }) => ({ entries: entries.map((entry) => (entry.server === from ? { ...entry, server } : entry)) }));
  }
  async refuse({ key }: Entry, refusal: string): Promise<void> {
    const noted = (entry: Entry) => (entry.key === key ? { ...entry, refusal } : entry);
    await this.change(({ entries }) => ({ entries: entries.map(noted) }));
  }
  /** A new work order has its number. What was done on it follows, but for what has arrived with it. */
  number(entry: QueuedWorkOrder, id: Id, arrived: Entry[] = []): Promise<void> {
    const keys = [entry, ...arrived].map(({ key }) => key);
    return this.change(({ entries, numbers }) => ({
      entries: entries.filter(({ key }) => !keys.includes(key)).map((one) => (isOf(entry.timestamp)(one) ? withWork(one, id) : one)),
      numbers: { ...numbers, [entry.timestamp]: id },
    }));
  }

  // ---------- what the user sees ----------

  /** All that he has entered here, and the server may not know yet. */
  get entries(): Entry[] {
    return this.stored.entries.filter((entry) => this.isOwn(entry));
  }
  /** What can be sent now. What was done on a work order without a number waits for that. */
  get waiting(): Entry[] {
    return this.entries.filter((entry) => !this.fresh.has(entry.key) && !isTimestamp(workOf(entry)));
  }
  own<Name extends QueueName>(queue: Name): Entry<Name>[] {
    return this.waiting.filter(is(queue));
  }
  /** What was done on the same work order before an entry, and waits. */
  ahead({ key }: Entry): Entry[] {
    const at = this.entries.findIndex((one) => one.key === key);
    const wo_id = at < 0 ? undefined : workOf(this.entries[at]);
    const before = this.entries.slice(0, at);
    return wo_id === undefined ? [] : this.waiting.filter((one) => before.includes(one) && goesBefore(wo_id)(one));
  }
  /** What waits for other servers. */
  elsewhere(address = this.urls.purl): Entry[] {
    return this.stored.entries.filter(({ server }) => server !== address);
  }

  /** Work orders without a number; the one on which something was done last stands at the end. */
  get unnumbered(): QueuedWorkOrder[] {
    return this.entries.filter(is('sync_new_wo'));
  }
  /** What was done on one of them. */
  partsOf({ timestamp }: QueuedWorkOrder): Entry[] {
    return this.entries.filter(isOf(timestamp));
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
  fileAt(path: string): QueuedAttachment | undefined {
    return this.stored.entries.filter(is('sync_attachment')).find((file) => file.path === path);
  }
  /** The user's files that are not on the server yet. */
  async filesOf(page: string, target: Id): Promise<QueuedAttachment[]> {
    await this.ready;
    return this.entries.filter(is('sync_attachment')).filter((file) => file.page === page && String(file.target_id) === String(target));
  }
}

/** It has to reach the server before the next step of its work order. Files can follow, and what is refused holds up nothing. */
export const goesBefore =
  (wo_id: Id) =>
  (entry: Entry): boolean =>
    isOf(wo_id)(entry) && entry.queue !== 'sync_attachment' && !entry.refusal;
/** Of these only the newest waits. */
const isSingle = (entry: Entry): boolean => entry.queue === 'sync_reading' || entry.queue === 'sync_employee';
