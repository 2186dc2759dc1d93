import { Directive, inject } from '@angular/core';
import { DialogService, RunOptions } from '../../core/dialog.service';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api } from '../../services/api';
import { Attachment, AttachmentOwnerKind } from '../../services/attachment';
import { NativeAttachmentsService } from '../../services/device/attachments';
import type { FieldChange } from '../form/form.component';
import { LoadingStatus, statusOf } from '../list/paged-list';

/** A page that shows or edits the one record its address names. */
@Directive()
export abstract class RecordPage<T extends object, Sections extends object = object> {
  protected api = inject(Api);
  protected dialogCtrl = inject(DialogService);
  protected userService = inject(UserService);
  protected native = inject(NativeAttachmentsService);

  /** The user right that guards the record; only level 2 may change it. */
  protected right?: number;
  get canWrite(): boolean {
    return this.right === undefined || this.userService.getUserRight(this.right) === 2;
  }

  /** The page's own copy of the record; nothing before it is read. */
  item?: T;
  /** What was read beside it: lines, files … */
  sections = {} as Sections;
  /** Files of a record that the server doesn't know yet. */
  newFiles: Attachment[] = [];
  loading_status: LoadingStatus = 0;
  /** The record as the server has it, field by field. */
  private saved: Snapshot = {};
  private readAt = -1;
  private asked = 0;
  private saving: Promise<unknown> = Promise.resolve();
  /** A step was sent, and the record has not been read since. */
  private unsure = false;

  constructor() {
    this.dialogCtrl.guard(() => this.isFormDirty());
  }

  /** Reads the record and its sections, or makes a new one when the address names none. It changes nothing on the page. */
  protected abstract load(): Promise<{ item: T } & Sections>;

  ionViewWillEnter() {
    return this.readAt === this.api.writes ? undefined : this.reload();
  }

  /** Reads again. What the user has changed stays, everything else is as the server has it; "CANCEL" drops the changes too. */
  async reload(discard = false) {
    const reading = ++this.asked;
    if (!this.item) this.loading_status = 1;
    try {
      let readAt: number;
      let loaded: { item: T } & Sections;
      do {
        readAt = this.api.writes;
        loaded = await this.load();
        await this.saving;
        if (reading !== this.asked) return; // a newer one answers
      } while (readAt !== this.api.writes); // what was written meanwhile may be missing
      const { item, ...sections } = loaded;
      const edits = discard ? {} : this.edits();
      this.take(item);
      Object.assign(item, edits);
      this.sections = sections as unknown as Sections;
      this.readAt = readAt;
      this.unsure = false;
      this.loading_status = 0;
    } catch (e) {
      if (reading !== this.asked) return;
      this.loading_status = this.item ? 0 : statusOf(e);
      if (this.loading_status) return;
      if (!this.item) await this.dialogCtrl.close();
      throw e;
    }
  }

  /** The record itself differs from what the server has. */
  get changed(): boolean {
    return Object.keys(this.edits()).length > 0;
  }
  protected edits(): Partial<T> {
    const now = Object.entries(snapshot(this.item ?? {}));
    const fields = now.filter(([field, value]) => value !== this.saved[field]).map(([field]) => field as keyof T);
    return Object.fromEntries(fields.map((field) => [field, this.item![field]])) as Partial<T>;
  }
  /** Something on the page would be lost with it. */
  isFormDirty(): boolean {
    return this.changed || this.newFiles.length > 0;
  }

  /** Sends the record; what was sent counts as saved only when the call succeeded. */
  protected save(call: (item: T) => Promise<unknown>, toast = 'DIALOG.SUCCESSFULLY_SAVED'): Promise<boolean> {
    const item = this.item!;
    const sent = snapshot(item);
    const saved = this.dialogCtrl.run(
      async () => {
        await call(item);
        this.saved = sent;
      },
      { toast },
    );
    this.saving = saved;
    return saved;
  }
  /** Sends the files of a new record, which has its id now. It goes on after the page is left. */
  protected sendFiles(kind: AttachmentOwnerKind, id: Id) {
    const files = this.newFiles;
    this.newFiles = [];
    if (files.length) this.native.uploadAllAttachments(files, kind, id);
  }

  /** Saves one field at once. A choice that the server refuses goes back; typed text stays, as unsaved. */
  protected patch(change: FieldChange, call: () => Promise<unknown>, toast?: string): Promise<boolean> {
    const item = this.item!;
    const fields = Object.keys(change.before);
    const sent = snapshot(Object.fromEntries(Object.entries(item).filter(([field]) => fields.includes(field))));
    const patched = this.saving.then(async () => {
      const done = await this.dialogCtrl.run(call, { overlay: false, toast });
      const now = snapshot(item);
      if (done) Object.assign(this.saved, sent);
      else if (!change.typed) {
        for (const field of fields) if (now[field] === sent[field]) Object.assign(item, { [field]: change.before[field] });
      }
      return done;
    });
    this.saving = patched;
    return patched;
  }

  /**
   * Runs what a button does to the stored record; the cover stays until the record is read again. After a step without an
   * answer nobody knows whether it was done: the next one is sent only when the record still is what the page shows.
   */
  async act(call: () => Promise<unknown>, options?: RunOptions): Promise<boolean> {
    if (this.unsure && !(await this.isAsShown())) return false;
    let sent = false;
    const done = await this.dialogCtrl.run(async () => {
      sent = true;
      try {
        await call();
      } finally {
        this.unsure = true;
      }
      await this.reload().catch((e) => this.dialogCtrl.handle_error(e));
    }, options);
    if (sent && !done) {
      this.reload().catch((e) => {
        if (!(e as HttpErrorInfo).noAnswer) this.dialogCtrl.handle_error(e);
      });
    }
    return done;
  }
  private async isAsShown(): Promise<boolean> {
    const shown = JSON.stringify(this.saved);
    return (await this.dialogCtrl.run(() => this.reload())) && JSON.stringify(this.saved) === shown;
  }

  /** From here on this is what the server has. */
  protected take(item: T) {
    this.item = item;
    this.saved = snapshot(item);
  }
}

/** Each field's value as text. Pictures don't count: they are saved on their own. */
type Snapshot = Record<string, string>;
const snapshot = (item: object): Snapshot =>
  Object.fromEntries(Object.entries(item).flatMap(([field, value]) => (field === 'base64' ? [] : [[field, JSON.stringify(value) ?? '']])));
