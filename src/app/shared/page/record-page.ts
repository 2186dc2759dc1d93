import { ApplicationRef, Directive, HostListener, inject } from '@angular/core';
import { DialogService, RunOptions } from '../../core/dialog.service';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api, Path } from '../../services/api';
import { Attachment, AttachmentOwnerKind } from '../../services/attachment';
import { NativeAttachmentsService } from '../../services/device/attachments';
import type { FieldChange } from '../form/form.component';
import { LoadingStatus, statusOf } from '../list/paged-list';

/** A page that shows or edits the one record its address names. */
@Directive()
export abstract class RecordPage<T extends object, Sections extends object = object> {
  protected api = inject(Api);
  private app = inject(ApplicationRef);
  dialogCtrl = inject(DialogService);
  protected userService = inject(UserService);
  protected native = inject(NativeAttachmentsService);

  /** The user right that guards the record; only level 2 may change it. */
  protected right?: number;
  get canWrite(): boolean {
    return this.right === undefined || this.userService.getUserRight(this.right) === 2;
  }

  /** The page it belongs to, as the parts of its address, for whoever came here without that. */
  get above(): Id[] | undefined {
    return undefined;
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
  /** It was just sent as it stands: until something changes there is nothing to save. */
  private isSent = false;
  private couldWrite = false;
  /** The last reading took entries away, and said so. */
  private hasLost = false;
  /** A new record was sent, and no answer came. */
  private mayExist = false;
  private readAt = -1;
  private asked = 0;
  /** Writes of this page, begun or ended. */
  private writes = 0;
  private saving: Promise<unknown> = Promise.resolve();
  /** Fields whose typed text the server refused, or whose value it never answered. */
  private refused = new Map<string, { value: unknown; again: () => void; untold?: HttpErrorInfo }>();
  /** A step was sent, and the record has not been read since. */
  protected unsure = false;
  /** Fields that are chosen together: some of them alone would not fit what a colleague has chosen meanwhile. */
  protected readonly linked: readonly string[] = [];
  protected inView = true;
  private search = location.search;

  constructor() {
    this.dialogCtrl.guard(() => this.isFormDirty());
  }

  /** Reads the record and its sections, or makes a new one when the address names none. It changes nothing on the page. */
  protected abstract load(): Promise<{ item: T } & Sections>;

  ionViewWillEnter() {
    this.inView = true;
    // The framework uses a page again when only the query of its address differs: it names another record now.
    if (this.search !== location.search) this.item = undefined;
    this.search = location.search;
    return this.item && !this.isStale ? undefined : this.reload();
  }
  ionViewWillLeave() {
    this.inView = false;
  }

  /** Something was written since the record was read. */
  get isStale(): boolean {
    return this.readAt !== this.api.writes;
  }
  /** Reads again. What the user has changed stays, everything else is as the server has it. */
  async reload(discard = false) {
    const reading = ++this.asked;
    if (!this.item) this.loading_status = 1;
    try {
      let writes: number;
      let readAt: number;
      let loaded: { item: T } & Sections;
      do {
        writes = this.writes + this.dialogCtrl.saves; // lines save their fields themselves
        readAt = this.api.writes;
        loaded = await this.load();
        await this.saving;
        if (reading !== this.asked) return; // a newer one answers
      } while (writes !== this.writes + this.dialogCtrl.saves); // it may not know yet what was written meanwhile
      const { item, ...sections } = loaded;
      if (item === this.item) return; // a part of a page's record, which the page reads
      this.renew(item, sections as unknown as Sections, discard ? {} : this.edits());
      this.readAt = readAt;
      this.unsure = false;
      this.loading_status = 0;
    } catch (e) {
      if (reading !== this.asked) return;
      const isGone = (e as HttpErrorInfo).status === 404;
      this.loading_status = this.item ? 0 : statusOf(e);
      if (this.loading_status || (!this.item && !this.inView)) return;
      if (!this.item || isGone) await this.leave();
      throw e;
    }
    this.app.tick(); // the next key that is pressed belongs to this copy
  }
  /** Reads again, before something is sent that would change what others are deciding by now. */
  protected async mayStillWrite(): Promise<boolean> {
    this.api.clearCache();
    return (await this.dialogCtrl.run(() => this.reload())) && this.canWrite;
  }
  /** The record as the server has it now. What the user has typed stays in it, unless it can't be changed any more. */
  protected renew(item: T, sections = this.sections, typed = this.edits()) {
    this.take(item);
    this.sections = sections;
    const { canWrite } = this;
    const isLocked = this.couldWrite && !canWrite;
    this.couldWrite = canWrite;
    if (!isLocked) Object.assign(item, typed);
    this.hasLost = false;
    if (isLocked && Object.keys(typed).length) this.tellLost();
  }
  /** Somebody came first: what the user had entered can't be saved any more. */
  protected tellLost() {
    this.hasLost = true;
    this.dialogCtrl.alert('DIALOG.LOCKED_MEANWHILE');
  }
  /** Back to where the user came from, unless he has gone there himself. */
  async leave(otherwise: string | Id[] | undefined = this.above) {
    if (this.inView) await (otherwise ? this.dialogCtrl.pop(otherwise) : this.dialogCtrl.close());
  }

  /** The record itself differs from what the server has. */
  get changed(): boolean {
    return Object.keys(this.edits()).length > 0;
  }
  /** What the user has changed since the record was read or saved. */
  protected edits(): Partial<T> {
    const now = Object.entries(snapshot(this.item ?? {}));
    const fields = now.filter(([field, value]) => value !== this.saved[field]).map(([field]) => field);
    if (fields.some((field) => this.linked.includes(field))) fields.push(...this.linked);
    return Object.fromEntries(fields.map((field) => [field, this.item![field as keyof T]])) as Partial<T>;
  }
  /** Something on the page would be lost with it. */
  isFormDirty(): boolean {
    return this.changed || this.newFiles.length > 0;
  }

  /** Saves a record that the server has: what the user has changed, and nothing that others have changed meanwhile. */
  protected async save(call: (item: T) => Promise<unknown>, toast?: string): Promise<boolean> {
    if (this.isSent && !this.changed) return false;
    return (await this.mayStillWrite()) && this.sendItem(call, toast);
  }
  /** Saves a new record. One that was sent without an answer may be there already: the user is asked to look first. */
  protected async create(call: (item: T) => Promise<unknown>, toast?: string): Promise<boolean> {
    if (this.mayExist && !(await this.dialogCtrl.stdConfirm('CONFIRM', 'DIALOG.MAY_BE_SAVED', 'SAVE', 'CANCEL'))) return false;
    return this.sendItem(async (item) => {
      try {
        await call(item);
      } catch (e) {
        this.mayExist ||= (e as HttpErrorInfo).noAnswer;
        throw e;
      }
    }, toast);
  }
  /** Sends the record; what was sent counts as saved only when the call succeeded. The same is not sent twice. */
  protected async sendItem(call: (item: T) => Promise<unknown>, toast = 'DIALOG.SUCCESSFULLY_SAVED'): Promise<boolean> {
    if (this.isSent && !this.changed) return false;
    const item = this.item!;
    const sent = snapshot(item);
    return this.write(
      this.dialogCtrl.run(
        async () => {
          await call(item);
          this.saved = sent;
          this.isSent = true;
        },
        { toast },
      ),
    );
  }
  /** "CANCEL": the record as it is stored. */
  cancel(toast?: string): Promise<boolean> {
    return this.dialogCtrl.run(() => this.reload(true), { toast });
  }
  /** Sends the files of a new record, which has its id now; `listed`: where they are read. It goes on after the page is left. */
  protected sendFiles(kind: AttachmentOwnerKind, id: Id, listed: Path) {
    const files = this.newFiles;
    this.newFiles = [];
    if (files.length) this.native.uploadAllAttachments(files, kind, id, listed);
  }

  /**
   * Saves one field at once. A choice that the server refuses goes back; typed text, and whatever got no answer, stays as
   * unsaved, and is sent again when a field is left; should that fail too, the user knows it already.
   */
  protected patch(change: FieldChange, call: () => Promise<unknown>, toast?: string, isKnown = false): Promise<boolean> {
    const { fieldName, fieldValue, fields, typed } = change;
    const sent = pick(snapshot(this.item!), fields);
    this.refused.delete(fieldName);
    const send = async () => {
      let stays = typed;
      let untold: HttpErrorInfo | undefined;
      const tried = () =>
        call().catch((e) => {
          stays ||= e.noAnswer; // it may be stored
          if (isKnown && stays) untold = Object.assign(e, { catched: true });
          throw e;
        });
      const done = await this.dialogCtrl.run(tried, { overlay: false, toast });
      const item = this.item! as Record<string, unknown>;
      const now = snapshot(item);
      if (done) Object.assign(this.saved, sent);
      else if (stays) this.refused.set(fieldName, { value: fieldValue, again: () => this.patch(change, call, toast, true), untold });
      else for (const field of fields) if (now[field] === sent[field]) item[field] = JSON.parse(this.saved[field] || 'null');
      if (!done) setTimeout(() => this.readQuietly()); // without an answer it may be stored
      return done;
    };
    return this.write(this.saving.then(send));
  }
  @HostListener('focusout', ['$event'])
  sendRefused(left?: FocusEvent) {
    if ((left?.relatedTarget as Element | null | undefined)?.closest('ion-alert')) return; // it tells of the refusal
    const unsaved = this.edits() as Record<string, unknown>;
    for (const [field, { value, again }] of [...this.refused]) {
      if (unsaved[field] === value) again();
      else this.refused.delete(field); // typed anew, or stored after all
    }
  }
  /**
   * Waits for the fields that are saved one by one, and tries those again that were refused: whether the server has them all.
   * If not, the user hears why.
   */
  async areStored(): Promise<boolean> {
    this.sendRefused();
    await this.saving;
    const failure = [...this.refused.values()].find(({ untold }) => untold)?.untold;
    if (failure) await this.dialogCtrl.handle_error(Object.assign(failure, { catched: false }));
    return !this.changed;
  }

  /**
   * Runs what a button does to the stored record; the cover stays until the record is read again, or the page is left. After a
   * step without an answer nobody knows whether it was done: the next one is sent only when the record still is what the page
   * shows, and the user hears of it when it isn't.
   */
  async act(call: () => Promise<unknown>, { leaves, ...options }: RunOptions & { leaves?: boolean } = {}): Promise<boolean> {
    if (this.unsure && !(await this.isAsShown())) return false;
    let sent = false;
    const step = async () => {
      sent = true;
      this.writes++;
      try {
        const reply: any = await call();
        if (reply?.data?.rowCount === 0) throw new Refusal('DIALOG.UNKNOWN_ERROR'); // it has done nothing
      } finally {
        this.unsure = true;
        this.writes++;
      }
      if (!leaves) await this.reload().catch((e) => this.dialogCtrl.handle_error(e));
    };
    const done = await this.dialogCtrl.run(step, options);
    if (done && leaves) await this.leave();
    if (sent && (leaves ? this.inView : !done)) {
      this.readQuietly();
    }
    return done;
  }
  /** After a failure that was told; a lost network need not be told twice. */
  private async readQuietly() {
    try {
      await this.reload();
    } catch (e) {
      if (!(e as HttpErrorInfo).noAnswer) await this.dialogCtrl.handle_error(e);
    }
  }
  /** Reads again: whether nothing has changed that a step depends on. If it has, the user hears of it. */
  async isAsShown(): Promise<boolean> {
    const { standing } = this;
    if (!(await this.dialogCtrl.run(() => this.reload()))) return false;
    if (this.standing !== standing) await this.lookAgain();
    return this.standing === standing;
  }
  /** Something has changed that the user was deciding on. */
  protected async lookAgain() {
    if (!this.hasLost) await this.dialogCtrl.alert('DIALOG.LOOK_AGAIN');
  }
  /** What the page shows that a step may change, without what is being typed. */
  protected get standing(): string {
    return JSON.stringify(Object.entries(this.saved).sort()); // a field saved on its own may stand last
  }

  /** From here on this is what the server has. */
  protected take(item: T) {
    this.item = item;
    this.saved = snapshot(item);
    this.isSent = false;
  }
  /** Something of the record is being saved: no reading that crosses it wins. */
  write(writing: Promise<boolean>): Promise<boolean> {
    this.writes++;
    this.saving = writing.then(() => this.writes++);
    return writing;
  }
}

/** Each field's value as text. Pictures don't count: they are saved on their own. */
type Snapshot = Record<string, string>;
const snapshot = (item: object): Snapshot =>
  Object.fromEntries(Object.entries(item).flatMap(([field, value]) => (field === 'base64' ? [] : [[field, JSON.stringify(value) ?? '']])));
const pick = (values: Snapshot, fields: string[]): Snapshot => Object.fromEntries(fields.map((field) => [field, values[field]]));
