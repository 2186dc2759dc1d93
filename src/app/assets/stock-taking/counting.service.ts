import { Injectable, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { StorageService } from '../../core/storage.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { Turns } from '../../services/offline/turns';
import { CodeReader } from '../../shared/inputs/code-reader';
import { StockTakingScan, StockTakingService } from './stock-taking.service';

/** What was counted for one stock-taking. */
export interface Count {
  code: string;
  /** Where it lies on the phone. */
  key: string;
  /** What the server doesn't have yet. The list is replaced, not changed: who sends or drops it means what it held then. */
  waiting: readonly StockTakingScan[];
  /** What lay on the phone when this tab last looked: by it one tells what another tab has counted or sent since. */
  stored: readonly StockTakingScan[];
  turns: Turns;
  /** It will be stored soon. */
  storing?: ReturnType<typeof setTimeout>;
}

/** While tags come in by the hundred they are stored once a second. */
const PAUSE = 1000;

/**
 * Counts assets by their tags and labels. What was read waits on the phone, under its user, server and stock-taking, until
 * the server has it.
 */
@Injectable({ providedIn: 'root' })
export class CountingService {
  private stockTakings = inject(StockTakingService);
  private storage = inject(StorageService);
  private urls = inject(UrlService);
  private userService = inject(UserService);
  private counts = new Map<string, Count>();
  /** Something of it was sent, whatever came of that: its stock-taking shows old counts. */
  readonly sent = new Subject<Count>();
  readonly reader = new CodeReader({ unknown: (epc_rfid) => this.add(this.reading!, { epc_rfid, asset_code: '' }) });
  /** What the reader reads for, or has read for last. */
  private reading?: Count;

  /** Others use the reader, too. */
  get isReading(): boolean {
    return this.reader.status !== 'stopped';
  }

  /** What was counted for a stock-taking, also before the app was started. */
  async open(code: string): Promise<Count> {
    const key = `counted_${this.userService.getUserId()}_${this.urls.serverAt()}_${code}`;
    const count: Count = this.counts.get(key) ?? { code, key, waiting: [], stored: [], turns: new Turns(key, () => this.catchUp(count)) };
    this.counts.set(key, count);
    await count.turns.take(async () => {});
    return count;
  }
  private async catchUp(count: Count): Promise<void> {
    const there = (await this.storage.get<StockTakingScan[]>(count.key)) ?? [];
    const { stored, waiting } = count;
    const sent = without(stored, there);
    count.waiting = [...without(waiting, sent), ...without(there, [...stored, ...waiting])];
    count.stored = there;
  }

  /** Reads tags until it is stopped, and gathers them. */
  start(count: Count): Promise<void> {
    this.reading = count;
    return this.reader.start();
  }
  /** Stops the reader; the stock-taking for which it has read. */
  async stop(): Promise<Count | undefined> {
    const { reader, reading } = this;
    if (!(await reader.stop())) return undefined;
    await this.store(reading!);
    return reading;
  }

  /** Answers the scan that waits: the same one may have come before. */
  add(count: Count, scan: StockTakingScan): StockTakingScan {
    const before = count.waiting.find((other) => nameOf(other) === nameOf(scan));
    if (before) return before;
    count.waiting = [...count.waiting, scan];
    count.storing ??= setTimeout(() => this.store(count), PAUSE);
    return scan;
  }
  /** Sends what waits, or some of it. It leaves the phone when the server has it. */
  async send(count: Count, scans = count.waiting): Promise<void> {
    if (count.storing) await this.store(count);
    const sent = [...scans]; // more may come meanwhile
    try {
      await this.stockTakings.upload(count.code, sent);
      await this.drop(count, sent);
    } finally {
      this.sent.next(count);
    }
  }
  drop(count: Count, scans = count.waiting): Promise<void> {
    const dropped = new Set(scans);
    count.waiting = count.waiting.filter((scan) => !dropped.has(scan));
    return this.store(count);
  }
  private store(count: Count): Promise<void> {
    clearTimeout(count.storing);
    count.storing = undefined;
    return count.turns.take(async () => {
      const { key, waiting } = count;
      await (waiting.length ? this.storage.set(key, waiting) : this.storage.remove(key));
      count.stored = waiting;
    });
  }
}

const nameOf = ({ epc_rfid, asset_code }: StockTakingScan) => JSON.stringify([epc_rfid, asset_code]);
function without(scans: readonly StockTakingScan[], others: readonly StockTakingScan[]): StockTakingScan[] {
  const names = new Set(others.map(nameOf));
  return scans.filter((scan) => !names.has(nameOf(scan)));
}
