import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { isKept } from '../core/same';
import { StorageService } from '../core/storage.service';
import { UrlService } from '../core/url.service';
import { secondsToHHMM } from './util.service';

interface Known {
  server: string;
  /** Milliseconds by which its clock is ahead of the phone's. */
  ahead?: number;
  /** The latest times that the phone has told it: they stand there as they were sent. */
  told: string[];
}
const KEY = 'server_clock';
const REMEMBERED = 50;
/** How far they are apart is known no better than this. */
const MISREAD = 60_000;
/** Nobody's clock is further away. */
const FARTHEST = 27 * 3_600_000;

/**
 * The server's texts may be of another time zone than the phone's, or its clock goes wrong: a time of the one is compared with a time
 * of the other only here. How far they are apart is learned from replies that tell when the server has done what it was asked.
 */
@Injectable({ providedIn: 'root' })
export class ServerClock {
  private storage = inject(StorageService);
  private urls = inject(UrlService);
  private known: Known = { server: '', told: [] };

  constructor() {
    this.storage.get<Known>(KEY).then(
      (stored) => (this.known = { ...this.known, ...stored }),
      () => {},
    );
  }
  private get mine(): Known {
    const server = this.urls.serverAt();
    if (this.known.server !== server) this.known = { server, told: [] };
    return this.known;
  }
  private keep(known: Partial<Known>) {
    this.known = { ...this.mine, ...known };
    this.storage.set(KEY, this.known).catch(() => {}); // it will be learned again
  }

  /** Looks for the server's time in the reply to something that was done just now. */
  learn(reply: any) {
    const time: unknown = reply?.data?.time ?? reply?.data?.updated;
    if (typeof time !== 'string' || !/^\d{4}-\d\d-\d\d[ T]\d\d:\d\d:\d\d/.test(time)) return;
    const ahead = dayjs(time).diff();
    const isNew = Math.abs(ahead - (this.mine.ahead ?? Infinity)) > MISREAD;
    if (isNew && Math.abs(ahead) < FARTHEST) this.keep({ ahead });
  }
  /** These times of the phone are sent, and the server may write them down. */
  tell(times: (string | null | undefined)[]) {
    const fresh = times.filter((time): time is string => !!time && !this.mine.told.includes(time));
    if (fresh.length) this.keep({ told: [...this.mine.told, ...fresh].slice(-REMEMBERED) });
  }

  /** Both show the same, as far as anybody knows. */
  get isAlike(): boolean {
    return Math.abs(this.mine.ahead ?? 0) <= MISREAD;
  }
  /**
   * Whether the server can time by itself what was done then: not once the phone has slept, nor where it would count from a `start`
   * that a phone in another zone has told it.
   */
  canTime(then?: string | number, start?: string | null): boolean {
    const isTold = this.mine.told.some((sent) => isKept(start, sent));
    return Math.abs(dayjs(then).diff()) < MISREAD && (!start || this.isAlike || !isTold);
  }
  /** When it was, by the phone's clock. */
  momentOf(time: string): number {
    return dayjs(time).valueOf() - (this.isOurs(time) ? 0 : (this.mine.ahead ?? 0));
  }
  /**
   * What the phone has told stands there as it was sent. Of other times those are the server's that have seconds, as people type none,
   * or that were written when the phone had something to tell.
   */
  private isOurs(time: string): boolean {
    const { ahead = 0, told } = this.mine;
    const written = dayjs(time).valueOf() - ahead;
    if (told.some((sent) => isKept(time, sent))) return true;
    return !/:\d\d:(?!00)\d\d/.test(time) && !told.some((sent) => Math.abs(dayjs(sent).valueOf() - written) < 2 * MISREAD);
  }
  /** The same as a text of the phone's. */
  here(time: string | null | undefined): string | null | undefined {
    return time && !time.startsWith('0000') ? dayjs(this.momentOf(time)).format('YYYY-MM-DD HH:mm:ss') : time;
  }
  /** Whether the server has written this time after a moment of the phone; nothing while nobody knows. */
  isSince(time: string, moment: number): boolean | undefined {
    const isKnown = this.mine.ahead !== undefined || this.momentOf(time) < moment - FARTHEST;
    return isKnown ? this.momentOf(time) >= moment : undefined;
  }
  /** "01:30": how long it was from a time that stands on the server until one of the phone; nothing when it wasn't yet. */
  between(start: string, end: string | number): string | undefined {
    const seconds = dayjs(end).diff(this.momentOf(start), 'second', true);
    const misread = this.isOurs(start) ? 0 : MISREAD;
    return seconds * 1000 < -misread ? undefined : secondsToHHMM(Math.max(seconds, 0)) || '00:00';
  }
}
