import { ChangeDetectorRef, Directive, Type, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonModalToken } from '@ionic/angular/common';
import { RunOptions, leaveField } from '../../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { textOf } from '../../core/same';
import { UserService } from '../../core/user.service';
import type { CallOptions, Path } from '../../services/api';
import { Attachment, AttachmentOwnerKind } from '../../services/attachment';
import { NativeAttachmentsService } from '../../services/native-attachments';
import { LoadingStatus, statusOf } from '../list/paged-list';
import { Creation } from '../sending';
import { pageAbove } from './page-route';
import { RecordForm } from './record-form';

/** So long anybody waits for an answer before something that can wait on the phone. */
export const PATIENCE = 3000;

/** What a button does to the stored record. */
export interface Action<Answer = any> extends Omit<RunOptions, 'overlay'> {
  /** Asks what has to be known; nothing when the user backs out. */
  ask?: () => Promise<Answer | undefined>;
  /** It isn't possible, or why it isn't: asked at the tap, and again once the record is read anew. */
  blocked: () => string | boolean | undefined;
  /** What the user puts his name to. If it has changed since his tap, he has to look at it again. */
  signs?: () => unknown;
  /** The record is gone from here: the page is left. */
  leaves?: boolean;
  /** It may wait on the phone: where nothing answers, what was read before has to do. */
  waits?: boolean;
  /** With `waits`: before it is sent the record is read, even on a line on which nothing has answered for a moment. */
  evenIfSilent?: boolean;
  /** The user stands for what was typed in `savingForms`: it isn't taken before the server has that. */
  needsFields?: boolean;
  /** What has to go ahead of it. */
  first?: () => Promise<unknown>;
}
/** How a dialog sends what was entered in it: as a step of the page below. */
export type Send = (call: () => Promise<unknown>, options: RunOptions) => Promise<boolean>;

/** How a record is read once more. */
export interface Reading {
  /** What the user has entered goes. Otherwise it stays. */
  discard?: boolean;
  /** Without an answer within three seconds, what was read before has to do. */
  ifAnswered?: boolean;
  /** With `ifAnswered`: it is tried even where nothing has answered for a moment. */
  evenIfSilent?: boolean;
}

/** A page that shows or edits the one record its address names. */
@Directive()
export abstract class RecordPage<T extends object, Sections extends object = object> extends RecordForm<T> {
  private route = inject(ActivatedRoute);
  private view = inject(ChangeDetectorRef);
  /** The one in which it stands; nothing for a page with an address. */
  protected dialog = inject(IonModalToken, { optional: true });
  protected userService = inject(UserService);
  protected native = inject(NativeAttachmentsService);

  /** The user right that guards the record; only level 2 may change it. */
  protected right?: number;
  get hasRight(): boolean {
    return this.right === undefined || this.userService.getUserRight(this.right) === 2;
  }
  /** By its status, or that of the record it belongs to, it can't be changed any more. */
  protected isLocked?(item: T, sections: Sections): boolean;
  /** Where some fields can't be changed any more while others can. */
  protected isFieldLocked?(field: string): boolean;
  get canWrite(): boolean {
    return this.hasRight && !(this.item && this.isLocked?.(this.item, this.sections));
  }
  /** The page it belongs to, for whoever came here without that: as the route says, unless the record decides it. */
  get above(): Id[] | undefined {
    return pageAbove(this.route.snapshot);
  }

  /** What was read beside the record, like its lines and files. */
  sections = {} as Sections;
  /** Files of a record that the server doesn't know yet. */
  newFiles: Attachment[] = [];
  protected readonly creation = new Creation();
  /** A new record as it was sent last. */
  private sent?: T;
  loading_status: LoadingStatus = 0;
  inView = true;
  /** What stands there may be old: it is read anew. */
  isReading = false;
  /** So many writes had been sent when it was read. */
  private readAfter = -1;

  // ---------- reading ----------

  /** Reads the record and its sections, or makes a new one when the address names none. It changes nothing on the page. */
  protected abstract load(options?: CallOptions): Promise<{ item: T } & Sections>;

  ionViewWillEnter() {
    this.inView = true;
    return this.item && !this.isStale ? undefined : this.reload();
  }
  ionViewWillLeave() {
    this.inView = false;
  }
  get isStale(): boolean {
    return this.readAfter !== this.api.writes;
  }
  /** The page shows what the server has by now. */
  async reload({ discard, ifAnswered, evenIfSilent }: Reading = {}): Promise<void> {
    if (ifAnswered && !evenIfSilent && this.api.isSilent) return;
    if (this.item) this.api.clearCache();
    else this.loading_status = 1;
    this.isReading = true;
    try {
      const { item, ...sections } = await this.loadNewest(ifAnswered ? { timeout: PATIENCE } : {});
      this.renew(item, sections as unknown as Sections, discard ? {} : this.edits());
      this.loading_status = 0;
      this.view.detectChanges(); // what stands on the page, like its steps, goes by it at once
    } catch (e) {
      if (!ifAnswered || !(e as HttpErrorInfo).noAnswer) await this.notLoaded(e);
    } finally {
      this.isReading = false;
    }
  }
  private async loadNewest(options: CallOptions, mayRepeat = true): Promise<{ item: T } & Sections> {
    const { writes } = this.api;
    const loaded = await this.load(options);
    if (mayRepeat && writes !== this.api.writes) return this.loadNewest(options, false); // it may not know what was saved meanwhile
    this.readAfter = writes;
    return loaded;
  }
  /** Without an answer a new page offers to try again. A record that is gone, or closed to its user, takes its page with it. */
  private async notLoaded(e: unknown): Promise<void> {
    const isGone = (e as HttpErrorInfo).status === 404;
    if (isGone) this.api.markStale(); // the pages behind still show it
    if (!this.item) {
      this.loading_status = statusOf(e);
      if (this.loading_status || !this.inView) return; // it offers to try again, or its user has left
    }
    if (!this.item || (isGone && !this.isFormDirty())) await this.leave();
    throw e;
  }
  /** Puts on the page what was read. Pages in which something else follows the record override it. */
  protected renew(item: T, sections = this.sections, edits = this.edits()) {
    this.sections = sections;
    this.receive(item, edits);
  }
  /** After something may have been stored, like in a dialog. Where nothing was sent, nothing is read. */
  async reloadIfStale(): Promise<void> {
    if (this.isStale) await this.showStored();
  }
  /** Something was stored. When only this reading fails, nobody hears of it: that would sound as if it weren't. */
  private async showStored(reading?: Reading): Promise<void> {
    await this.reload(reading).catch(() => {});
  }
  /** Before the record is changed it is read. What can't be changed any more goes back, and its user hears what he had typed. */
  async mustBeOpen(reading?: Reading): Promise<void> {
    await this.reload(reading);
    const isClosed = !!this.isLocked?.(this.item!, this.sections);
    const locked = Object.keys(this.edits()).filter((field) => isClosed || this.isFieldLocked?.(field));
    if (!isClosed && !locked.length) return;
    const typed = this.texts.of([], this.item!, locked);
    this.copy.restore(locked);
    this.api.markStale(); // the pages behind still show it as it was
    throw new Notice('DIALOG.LOCKED_MEANWHILE', typed);
  }

  // ---------- saving ----------

  /** Something on the page would be lost with it. */
  override isFormDirty(): boolean {
    return super.isFormDirty() || this.newFiles.length > 0;
  }
  /** Back to where the user came from, unless he has gone there himself. */
  async leave(otherwise: string | Id[] | undefined = this.above) {
    if (this.inView) await (this.dialog ? this.dialog.dismiss() : this.dialogCtrl.pop(otherwise));
  }
  /** "CANCEL": the record as it is stored. */
  cancel(toast?: string): Promise<boolean> {
    return this.dialogCtrl.run(() => this.reload({ discard: true }), { toast });
  }
  /** Saves what the user has changed, on top of the record as the server has it by now. */
  protected save(call: (item: T) => Promise<unknown>, toast?: string, stays = false): Promise<boolean> {
    const save = async () => {
      await this.mustBeOpen();
      await this.copy.send(() => call(this.item!));
      if (stays) await this.showStored();
    };
    return this.sendItem(save, toast);
  }
  /** Saves on a page that stays, and shows what the server has made of the record. */
  protected async saveHere(call: (item: T) => Promise<unknown>, toast?: string): Promise<void> {
    await this.save(call, toast, true);
  }
  /** Saves a new record. After a try without an answer `find` looks for what was sent, and adds what its user has changed since. */
  protected create(
    call: (item: T) => Promise<unknown>,
    toast?: string,
    find?: (sent: T, changes: Partial<T>) => Promise<unknown>,
  ): Promise<boolean> {
    const add = () => {
      this.sent = { ...this.item! };
      return call(this.item!);
    };
    const look = () => {
      const sent = this.sent!;
      const changes = Object.entries(this.item!).filter(([field, value]) => value !== sent[field as keyof T]);
      return find!(sent, Object.fromEntries(changes) as Partial<T>);
    };
    return this.sendItem(() => this.copy.send(() => this.creation.send(add, find && look)), toast);
  }
  private async sendItem(send: () => Promise<unknown>, toast = 'DIALOG.SUCCESSFULLY_SAVED'): Promise<boolean> {
    const isSent = this.copy.isSaved && !this.changed; // a second tap, before the page has gone
    return !isSent && this.isUnderstood() && this.dialogCtrl.run(send, { toast });
  }
  /** Sends the files of a new record, which has its id now; `listed`: where they are read. It goes on after the page is left. */
  sendFiles(kind: AttachmentOwnerKind, id: Id, listed: Path) {
    const files = this.newFiles;
    this.newFiles = [];
    if (files.length) this.native.uploadAllAttachments(files, kind, id, listed);
  }

  // ---------- steps ----------

  /** Forms on this page that save their fields one by one. */
  get savingForms(): RecordForm<any>[] {
    return [];
  }
  /**
   * Takes a step: asks, reads the record again, sends, and shows what has become of it, or leaves. If it isn't possible any more its
   * user hears why, and sees the record as it is.
   */
  async act<Answer = any>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>): Promise<boolean> {
    const { ask, confirm, deletes, first, leaves, signs, toast, waits } = action;
    const signed = textOf(signs?.());
    if (!(await this.isPossible(action))) return false;
    const answer = await ask?.();
    if (ask && answer === undefined) return false;
    const step = async () => {
      await this.mustBePossible(action);
      if (textOf(signs?.()) !== signed) throw new Notice('DIALOG.LOOK_AGAIN');
      await first?.();
      const reply: any = await call(answer!).catch((e) => {
        void this.showStored(); // it may have been done all the same
        throw e;
      });
      if (reply?.data?.rowCount === 0) throw new Refusal('DIALOG.UNKNOWN_ERROR'); // it has done nothing
      if (!leaves) await this.showStored({ ifAnswered: waits });
    };
    const isDone = await this.dialogCtrl.run(step, { confirm, deletes, toast });
    if (isDone && leaves) await this.leave();
    return isDone;
  }
  /** Takes a step for which much is entered in a dialog: that gets `send`, and stays open when the step is refused. */
  async actIn<Result>(dialog: Type<unknown>, inputs: object, { ask, ...action }: Action): Promise<Result | undefined> {
    if (!(await this.isPossible(action)) || (ask && !(await ask()))) return undefined;
    const send: Send = (call, options) => this.act(call, { ...action, ...options });
    return this.dialogCtrl.open<Result>(dialog, { ...inputs, send });
  }
  /** Before anybody is asked: what was typed is stored, and what seems impossible is read once more, as the page may be old. */
  private async isPossible({ blocked, needsFields, waits }: Action): Promise<boolean> {
    leaveField();
    if (needsFields && !(await this.storeFields())) return false;
    return !blocked() || this.dialogCtrl.run(() => this.mustBePossible({ blocked, waits }));
  }
  private async storeFields(): Promise<boolean> {
    const forms = this.savingForms.filter((form) => form.changed);
    if (!forms.length) return true;
    let isStored = false;
    const store = async () => {
      isStored = (await Promise.all(forms.map((form) => form.storeAll()))).every(Boolean);
    };
    await this.dialogCtrl.run(store);
    return isStored;
  }
  private async mustBePossible({ blocked, evenIfSilent, waits }: Action): Promise<void> {
    await this.reload({ ifAnswered: waits, evenIfSilent });
    const why = blocked();
    if (!why) return;
    this.api.markStale(); // the pages behind still show it as it was
    throw new Notice(why === true ? 'DIALOG.LOOK_AGAIN' : why);
  }
}
