import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice } from '../../core/failure';
import { StorageService } from '../../core/storage.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { pageAbove } from '../page/page-route';

/**
 * What was sent from a page without an answer outlasts it, and the app: it lies on the phone until the server's answer is
 * known, or the user drops it. Each page makes its own: a call may end when another page is open, or another user signed in.
 */
export class Unanswered {
  private dialogCtrl = inject(DialogService);
  private route = inject(ActivatedRoute);
  private storage = inject(StorageService);
  private page = `unanswered_${inject(UserService).getUserId()}_${inject(UrlService).serverAt()}_${location.pathname}`;

  /** `form` tells apart what is entered on one page; some addresses name their record only in the query, which the page above knows. */
  private keyOf(form: string): string {
    return [this.page, ...(pageAbove(this.route.snapshot) ?? []), form].join('_');
  }
  /** Sends what was entered. It is kept before: the app may be closed while nothing answers. */
  async send<Reply>(form: string | string[], entered: object, call: () => Promise<Reply>): Promise<Reply> {
    const parts = [form].flat();
    await Promise.all(parts.map((part) => this.keep(part, entered)));
    let isAnswered = true;
    try {
      return await call();
    } catch (e) {
      isAnswered = !(e as HttpErrorInfo).noAnswer;
      throw e;
    } finally {
      if (isAnswered) await Promise.all(parts.map((part) => this.forget(part)));
    }
  }
  /** Sends what can't be looked for. */
  async sendOnce<Reply>(what: string, call: () => Promise<Reply>): Promise<Reply> {
    if (!(await this.isWanted([what]))) throw backedOut();
    return this.send(what, {}, call);
  }
  /** After a try without an answer only the user can tell whether it has to go again. */
  async isWanted(parts: string[], question?: string): Promise<boolean> {
    const sent = await Promise.all(parts.map((part) => this.of(part)));
    if (sent.some(Boolean)) return this.dialogCtrl.stdConfirm('CONFIRM', 'DIALOG.MAY_BE_SAVED', 'SAVE', 'CANCEL');
    return !question || this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL');
  }
  /** A full phone doesn't hold it up. */
  keep(form: string, entered: object): Promise<void> {
    return this.storage.set(this.keyOf(form), entered).catch(() => {});
  }
  of<T>(form: string): Promise<T | null> {
    return this.storage.get<T>(this.keyOf(form));
  }
  forget(form: string): Promise<void> {
    return this.storage.remove(this.keyOf(form));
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
