import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice } from '../../core/failure';
import { StorageService } from '../../core/storage.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { placesOf } from '../page/places';
import { isSame } from '../values';

/** A line or record that was sent from a form, until its answer comes. */
export interface Sent<Line = any> {
  line: Partial<Line>;
  /** The ids of those that were there before. */
  before: unknown[];
  at: number;
  /** The address of the page that shows such lines, or the start of several. And how they tell which is which. */
  shownOn: string;
  key: keyof Line;
  same: readonly (keyof Line)[];
  /** A page has shown it: from then on only the form that has sent it minds it, as it may still stand there. */
  isShown?: boolean;
  /** Stays in memory: JSON knows no symbols. */
  form?: symbol;
}

/**
 * All that got no answer: one list for the whole app, which lies on the phone as well, as the app may end meanwhile. An entry has the
 * name of its form, or of what it does to which record. It ends when a page has shown it, its user has dropped it, or something
 * newer took its place.
 */
@Injectable({ providedIn: 'root' })
export class Unanswered {
  private dialogCtrl = inject(DialogService);
  private storage = inject(StorageService);
  private url = inject(UrlService);
  private user = inject(UserService);
  /** What a form has sent; or the mere text of what no list shows. */
  private entries = new Map<string, any>();
  private ready = this.read();

  private async read() {
    const keys = (await this.storage.keys()).filter((key) => key.startsWith('unanswered_'));
    for (const key of keys) this.entries.set(key, (await this.storage.get(key)) ?? '');
  }
  private keyOf(name: string): string {
    return `unanswered_${this.user.getUserId()}_${this.url.serverAt()}_${name}`;
  }
  async of<Entry = string>(name: string, form?: symbol): Promise<Entry | undefined> {
    await this.ready;
    const entry = this.entries.get(this.keyOf(name));
    return entry?.isShown && entry.form !== form ? undefined : entry;
  }
  /** A full phone doesn't hold it up. */
  private async keep(key: string, entry: any) {
    await this.ready;
    this.entries.set(key, entry);
    await this.storage.set(key, entry).catch(() => {});
  }
  private async drop(key: string) {
    this.entries.delete(key);
    await this.storage.remove(key);
  }
  forget(name: string): Promise<void> {
    return this.drop(this.keyOf(name));
  }
  /** Where nothing is kept under a name, it takes over what is kept under a longer one. */
  async takeOver(name: string): Promise<void> {
    if (await this.of(name)) return;
    const key = this.keyOf(name);
    const [longer, entry] = [...this.entries].find(([other, { isShown }]) => other.startsWith(`${key},`) && !isShown) ?? [];
    if (!longer) return;
    await this.keep(key, entry);
    await this.drop(longer);
  }
  /** A page shows a record: what was sent from here and stands there has arrived, whatever becomes of it from now on. */
  shows(address: string, record: object): void {
    const isHere = (place = '') => address === place || (place.endsWith('/') && address.startsWith(place));
    const open = [...this.entries].filter(([, entry]) => !entry.isShown && isHere(entry.shownOn));
    if (!open.length) return;
    const rows = [...placesOf(record).values()].map(({ owner }) => owner);
    for (const [key, sent] of open) {
      if (!rows.some((row) => isAnswer(row, sent))) continue;
      sent.isShown = true;
      void this.storage.remove(key);
    }
  }

  /** Sends what was entered. It is kept before: the app may be closed while nothing answers, or another user sign in. */
  async send<Reply>(names: string[], entry: unknown, call: () => Promise<Reply>): Promise<Reply> {
    const keys = names.map((name) => this.keyOf(name));
    await Promise.all(keys.map((key) => this.keep(key, entry)));
    let isAnswered = true;
    try {
      return await call();
    } catch (e) {
      isAnswered = !(e as HttpErrorInfo).noAnswer;
      throw e;
    } finally {
      const own = keys.filter((key) => this.entries.get(key) === entry); // something newer may have taken its place
      if (isAnswered) await Promise.all(own.map((key) => this.drop(key)));
    }
  }
  /** Sends what can't be looked for. The name says what is done to which record, from whatever page; another `text` is another matter. */
  async sendOnce<Reply>(name: string, call: () => Promise<Reply>, text = ''): Promise<Reply> {
    if ((await this.of(name)) === text && !(await this.isWanted([name]))) throw backedOut();
    return this.send([name], text, call);
  }
  /** After a try without an answer only the user can tell whether it has to go again; who has looked isn't asked the next time. */
  async isWanted(names: string[], question?: string): Promise<boolean> {
    const sent = (await Promise.all(names.map((name) => this.of(name)))).filter((text) => text !== undefined);
    if (!sent.length) return !question || this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL');
    const answer = await this.dialogCtrl.choose('CONFIRM', 'DIALOG.MAY_BE_SAVED', { cancel: 'CANCEL', ok: 'SAVE' });
    const isTyped = sent.some(Boolean); // that stands there still: one more tap would send it
    if (answer === 'cancel' && !isTyped) await Promise.all(names.map((name) => this.forget(name)));
    return answer === 'ok';
  }
}

/** Whether a row is what was sent, as far as it tells. */
export const isAnswer = (row: any, { line, before, key, same }: Sent): boolean =>
  !!row[key] && !before.map(String).includes(String(row[key])) && isSame(row, line, same);
/** He looks first. */
export const backedOut = () => Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: true });
