import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice } from '../../core/failure';
import { StorageService } from '../../core/storage.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { pageAbove } from '../page/page-route';

/**
 * What was sent without an answer outlasts its page, and the app: it lies on the phone until the server's answer is known, or
 * the user drops it. Each page makes its own: a call may end when another page is open, or another user signed in.
 */
export class Unanswered {
  private dialogCtrl = inject(DialogService);
  private route = inject(ActivatedRoute);
  private storage = inject(StorageService);
  private owner = `unanswered_${inject(UserService).getUserId()}_${inject(UrlService).serverAt()}`;
  private page = location.pathname;

  private keyOf(name: string): string {
    return `${this.owner}_${name}`;
  }
  /** Names what is typed in a form of this page; some addresses name their record only in the query, which the page above knows. */
  here(form: string): string {
    return [this.page, ...(pageAbove(this.route.snapshot) ?? []), form].join('_');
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
  /** A full phone doesn't hold it up. */
  keep(name: string, entered: unknown): Promise<void> {
    return this.storage.set(this.keyOf(name), entered).catch(() => {});
  }
  of<T>(name: string): Promise<T | null> {
    return this.storage.get<T>(this.keyOf(name));
  }
  async forget(...names: string[]): Promise<void> {
    await Promise.all(names.map((name) => this.storage.remove(this.keyOf(name))));
  }
  /** Where nothing is kept under a name, it takes over what is kept under a longer one. */
  async takeOver(name: string): Promise<void> {
    const key = this.keyOf(name);
    const keys = await this.storage.keys();
    const longer = keys.find((one) => one.startsWith(`${key},`));
    if (!longer || keys.includes(key)) return;
    const move = this.storage.set(key, await this.storage.get(longer));
    await move.then(() => this.storage.remove(longer)).catch(() => {});
  }
  /** Only the user knows whether what looks like his entry is his. */
  async isHis(): Promise<boolean> {
    const answer = await this.dialogCtrl.stdSelections('CONFIRM', 'DIALOG.IS_IT_YOURS', 'YES', 'NO', 'CANCEL');
    if (!answer) throw backedOut();
    return answer === 'selection1';
  }
}

/** He looks first. */
const backedOut = () => Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: true });
