import { Injectable, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice } from '../../core/failure';
import { StorageService } from '../../core/storage.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { Api } from '../../services/api';
import { pageAbove } from '../page/page-route';
import { placesOf } from '../page/places';
import { isSame } from './sending';

/** A line or record that was sent without an answer. */
export interface Sent<Line = any> {
  line: Partial<Line>;
  /** The ids of those that were there before. */
  before: unknown[];
  at: number;
  /** The address of the page that shows such lines; with a slash at its end, of the pages below. And how they tell which is which. */
  shownOn: string;
  key: keyof Line;
  same: readonly (keyof Line)[];
}

const PATIENCE = 3000;

/** All that got no answer: one list for the whole app, which lies on the phone as well, as the app may end meanwhile. */
@Injectable({ providedIn: 'root' })
export class UnansweredList {
  private storage = inject(StorageService);
  private entries = new Map<string, any>();
  readonly ready = this.read();

  private async read() {
    const keys = (await this.storage.keys()).filter((key) => key.startsWith('unanswered_'));
    for (const key of keys) this.entries.set(key, await this.storage.get(key));
  }
  async get(key: string): Promise<any> {
    await this.ready;
    return this.entries.get(key) ?? null;
  }
  /** A full phone doesn't hold it up. */
  async set(key: string, entry: unknown): Promise<void> {
    await this.ready;
    this.entries.set(key, entry);
    await this.storage.set(key, entry).catch(() => {});
  }
  async delete(key: string): Promise<void> {
    await this.ready;
    if (this.entries.delete(key)) await this.storage.remove(key);
  }
  /** The first whose key begins so. */
  async find(start: string): Promise<string | undefined> {
    await this.ready;
    return [...this.entries.keys()].find((key) => key.startsWith(start));
  }
  /** A page shows a record: what stands there has arrived, whatever becomes of it from now on. */
  shows(address: string, record: object): void {
    const isHere = (place = '') => address === place || (place.endsWith('/') && address.startsWith(place));
    const open = [...this.entries].filter(([, entry]) => isHere(entry?.shownOn));
    if (!open.length) return;
    const rows = [...placesOf(record).values()].map(({ owner }) => owner as Record<string, unknown>);
    for (const [key, { line, before, key: id, same }] of open as [string, Sent][]) {
      const isIt = (row: any) => row[id] && !before.map(String).includes(String(row[id])) && isSame(row, line, same);
      if (rows.some(isIt)) void this.delete(key);
    }
  }
}

/**
 * What a page sends, and what outlasts it while nobody knows the answer: it stays until a page has shown it, its user has
 * dropped it, or something newer took its place. A call may end when another page is open, or another user signed in.
 */
export class Unanswered {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private list = inject(UnansweredList);
  private route = inject(ActivatedRoute);
  private owner = `unanswered_${inject(UserService).getUserId()}_${inject(UrlService).serverAt()}`;
  private page = location.pathname;

  private keyOf(name: string): string {
    return `${this.owner}_${name}`;
  }
  /** Names what is typed in a form of this page; some addresses name their record only in the query, which the page above knows. */
  here(form: string): string {
    return [this.page, ...(pageAbove(this.route.snapshot) ?? []), form].join('_');
  }
  /** The page that shows what is entered here: the one above, unless this is a dialog over it. */
  get shownOn(): string {
    return addressOf(pageAbove(this.route.snapshot)?.slice(1).join('/') ?? this.page);
  }
  /** Sends what was entered. It is kept before: the app may be closed while nothing answers. */
  async send<Reply>(name: string | string[], entered: unknown, call: () => Promise<Reply>): Promise<Reply> {
    const names = [name].flat();
    await Promise.all(names.map((one) => this.keep(one, entered)));
    let isAnswered = true;
    try {
      return await call();
    } catch (e) {
      isAnswered = !(e as HttpErrorInfo).noAnswer;
      throw e;
    } finally {
      if (isAnswered) await this.forget(...names);
    }
  }
  /** Sends what can't be looked for. The name says what is done to which record, from whatever page; another `text` is another matter. */
  async sendOnce<Reply>(name: string, call: () => Promise<Reply>, text = ''): Promise<Reply> {
    if ((await this.of(name)) === text && !(await this.isWanted([name]))) throw backedOut();
    return this.send(name, text, call);
  }
  /** After a try without an answer only the user can tell whether it has to go again; who has looked isn't asked the next time. */
  async isWanted(names: string[], question?: string): Promise<boolean> {
    const sent = await Promise.all(names.map((name) => this.of(name)));
    if (sent.every((one) => one === null)) return !question || this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL');
    const answer = await this.dialogCtrl.choose('CONFIRM', 'DIALOG.MAY_BE_SAVED', { cancel: 'CANCEL', ok: 'SAVE' });
    const isTyped = sent.some(Boolean); // that stands there still: one more tap would send it
    if (answer === 'cancel' && !isTyped) await this.forget(...names);
    return answer === 'ok';
  }
  keep(name: string, entered: unknown): Promise<void> {
    return this.list.set(this.keyOf(name), entered);
  }
  of<T>(name: string): Promise<T | null> {
    return this.list.get(this.keyOf(name));
  }
  async forget(...names: string[]): Promise<void> {
    await Promise.all(names.map((name) => this.list.delete(this.keyOf(name))));
  }
  /** Where nothing is kept under a name, it takes over what is kept under a longer one. */
  async takeOver(name: string): Promise<void> {
    const longer = (await this.of(name)) === null && (await this.list.find(`${this.keyOf(name)},`));
    if (!longer) return;
    await this.keep(name, await this.list.get(longer));
    await this.list.delete(longer);
  }
  /** Looks for something, but not for long where nothing answers. */
  soon<Answer>(look: () => Promise<Answer>): Promise<Answer> {
    return this.api.within(PATIENCE, look);
  }
  /** Only the user knows whether what looks like his entry is his. */
  async isHis(): Promise<boolean> {
    const answer = await this.dialogCtrl.stdSelections('CONFIRM', 'DIALOG.IS_IT_YOURS', 'YES', 'NO', 'CANCEL');
    if (!answer) throw backedOut();
    return answer === 'selection1';
  }
}

/** An address without what the browser writes otherwise. */
export const addressOf = (path: string): string => decodeURIComponent(path).replace(/^\/?/, '/');
/** He looks first. */
const backedOut = () => Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: true });
