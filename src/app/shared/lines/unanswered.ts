import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, looksFirst } from '../../core/failure';
import { isSame } from '../../core/same';
import { StorageService } from '../../core/storage.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { rowsWithin } from '../rows';

/** A line or record that was sent from a form, until its answer comes. */
export interface Sent<Line = any> {
  line: Partial<Line>;
  /** The ids of those that were there before. */
  before: unknown[];
  at: number;
  /** The address of the page that shows such lines, or the start of several. And in what one of them has to say the same. */
  shownOn: string;
  key: keyof Line;
  same: readonly (keyof Line)[];
  /** That a page shows it isn't all: only its user knows whose it is, or something has to follow it. */
  stays: boolean;
  /** Its id, once a page has shown it. Unless it `stays`, only the form that has sent it minds it from then on: it may still stand there. */
  shown?: unknown;
  /** Stays in memory: JSON knows no symbols. */
  form?: symbol;
}

/**
 * All that got no answer: one list for the whole app, which lies on the phone as well, as the app may end meanwhile. An entry has the
 * name of its form, or of what it does to which record. It ends when a page has shown it, its user has dropped it, or something
 * newer took its place. Where others enter the same, its user is asked first.
 */
@Injectable({ providedIn: 'root' })
export class Unanswered {
  private dialogCtrl = inject(DialogService);
  private storage = inject(StorageService);
  private url = inject(UrlService);
  private user = inject(UserService);
  /** What a form has sent, and shows again; or the mark of a text that no list shows. */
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
    return entry?.shown && !entry.stays && entry.form !== form ? undefined : entry;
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
  /** The name of one that no page has shown, by how it begins. */
  async named(start: string): Promise<string | undefined> {
    await this.ready;
    const open = [...this.entries].find(([key, { shown }]) => key.startsWith(this.keyOf(start)) && !shown);
    return open?.[0].slice(this.keyOf('').length);
  }
  /** A page shows a record: what was sent from here and stands there has arrived, whatever becomes of it from now on. These rows. */
  shows(address: string, record: object): object[] {
    const isHere = (place = '') => address === place || (place.endsWith('/') && address.startsWith(place));
    const open = [...this.entries].filter(([, entry]) => !entry.shown && isHere(entry.shownOn));
    const rows = open.length ? rowsWithin(record) : [];
    return open.flatMap(([key, sent]): object[] => {
      const row: any = rows.find((row) => isNew(row, sent) && isSame(row, sent.line, sent.same));
      if (!row) return [];
      sent.shown = row[sent.key];
      void (sent.stays ? this.storage.set(key, sent) : this.storage.remove(key)).catch(() => {});
      return [row];
    });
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
    const mark = markOf(text.trim());
    if ((await this.of(name)) === mark && !(await this.isWanted([name]))) throw looksFirst();
    return this.send([name], mark, call);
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

/** Tells one text from another, and nobody what was written: it lies on the phone also when its user has signed out. */
const markOf = (text: string): string =>
  text && String([...text].reduce((mark, letter) => (Math.imul(mark, 31) + letter.codePointAt(0)!) | 0, 0));
/** Whether a row wasn't there before. */
export const isNew = (row: any, { before, key }: Sent): boolean => !!row[key] && !before.map(String).includes(String(row[key]));
