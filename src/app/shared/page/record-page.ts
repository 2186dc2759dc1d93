import { AfterContentChecked, AfterViewChecked, ApplicationRef, Directive, HostListener, Type, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice } from '../../core/failure';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api, Path } from '../../services/api';
import { Attachment, AttachmentOwnerKind } from '../../services/attachment';
import { NativeAttachmentsService } from '../../services/device/attachments';
import type { Field, FieldChange } from '../form/form.component';
import { FormTexts } from '../form/form-texts';
import { Naming, Table, rowsOf } from '../form/naming';
import { numberRequest, unreadableIn } from '../form/number';
import type { NewLines } from '../lines/sending';
import { UnansweredList, addressOf } from '../lines/unanswered';
import { LoadingStatus, statusOf } from '../list/paged-list';
import { Action, Decisions } from './decisions';
import { FieldSaves, THEIRS_STANDS } from './field-saves';
import { Known, Reason, Shot } from './known';
import { pageAbove } from './page-route';
import { patiently } from './patience';
import { RecordCopy } from './record-copy';

export type { Action, Entered, Send } from './decisions';

/** The way that led up from a page whose record is gone: what is gone there as well was told. */
let wayUp: number | undefined;

/**
 * A page that shows or edits the one record its address names. What its user has entered lies in `copy`, what he knows of the
 * whole page in `screen`; `stepper` takes its steps.
 */
@Directive()
export abstract class RecordPage<T extends object, Sections extends object = object> implements AfterContentChecked, AfterViewChecked {
  protected api = inject(Api);
  private app = inject(ApplicationRef);
  private route = inject(ActivatedRoute);
  private navigation = inject(Router).lastSuccessfulNavigation;
  private naming = inject(Naming);
  private place = this.naming.joinPage();
  private texts = inject(FormTexts);
  dialogCtrl = inject(DialogService);
  protected userService = inject(UserService);
  protected native = inject(NativeAttachmentsService);
  private unansweredList = inject(UnansweredList);
  private address = addressOf(location.pathname);

  /** The user right that guards the record; only level 2 may change it. */
  protected right?: number;
  get hasRight(): boolean {
    return this.right === undefined || this.userService.getUserRight(this.right) === 2;
  }
  /** By its status, or that of the record it belongs to, it can't be changed any more. Asked again before anything is saved. */
  protected isLocked?(item: T, sections: Sections): boolean;
  /** Where some fields can't be changed any more while others can: what was typed there is lost, too. */
  protected isFieldLocked?(field: keyof T & string, item: T, sections: Sections): boolean;
  get canWrite(): boolean {
    return this.hasRight && !(this.item && this.isLocked?.(this.item, this.sections));
  }
  private couldWrite = true;
  /** The page it belongs to, for whoever came here without that: as the route says, unless the record decides it. */
  get above(): Id[] | undefined {
    return pageAbove(this.route.snapshot);
  }

  readonly copy = new RecordCopy<T>(() => this.linked);
  readonly screen = new Known();
  private stepper = new Decisions(this);
  private saves = new FieldSaves(this);
  /** The record as it stands on the page; nothing before it is read. */
  get item(): T | undefined {
    return this.copy.item;
  }
  /** What was read beside it: lines, files … */
  sections = {} as Sections;
  /** Files of a record that the server doesn't know yet. */
  newFiles: Attachment[] = [];
  /**
   * Groups of fields that depend on each other, besides what one choice `brings`: where a colleague has changed one of them, all stand
   * as he chose.
   */
  protected readonly linked: readonly (readonly string[])[] = [];
  /** What nobody decides on, whoever changes it. */
  protected readonly besides?: RegExp;
  /** Tables that name what no form of the page draws, and the values that they show; … */
  protected get forms(): Table[] {
    return [];
  }
  protected get shownValues(): object {
    return this.item!;
  }
  /** … and sections without a titled list. */
  protected readonly sectionNames: Partial<Record<string, string>> = {};
  /** Sends what is new here, where that outlasts the page until an answer comes. */
  protected readonly sending?: NewLines<any>;
  loading_status: LoadingStatus = 0;
  /** It was deleted. */
  isGone = false;
  inView = true;
  private readAt = -1;
  private asked = 0;
  private reading?: Promise<void>;
  /** What the reading under way is for; a newer one in its place is for the same. */
  private reason?: Reason;
  /** Writes of this page, begun or ended. */
  private writes = 0;
  private saving: Promise<unknown> = Promise.resolve();

  constructor() {
    this.dialogCtrl.guard(() => this.isFormDirty() || this.stepper.holdsEntries);
  }
  ngAfterContentChecked() {
    this.screen.drawn.begin();
  }
  ngAfterViewChecked() {
    this.screen.drawn.end();
  }
  /** Reads the record and its sections, or makes a new one when the address names none. It changes nothing on the page. */
  protected abstract load(): Promise<{ item: T } & Sections>;

  ionViewWillEnter() {
    this.inView = true;
    return this.item && !this.isStale ? undefined : this.reload();
  }
  ionViewWillLeave() {
    this.inView = false;
  }
  get isStale(): boolean {
    return this.readAt !== this.api.writes;
  }
  /** Reads for a user who opens the page, or comes back to it. What he has entered stays, unless he discards it. */
  reload(discard = false): Promise<void> {
    this.screen.open();
    return this.refresh(undefined, discard);
  }
  /** After a failure that was told; a lost network need not be told twice. */
  async readQuietly(reason?: Reason): Promise<void> {
    try {
      await this.refresh(reason);
    } catch (e) {
      if (!(e as HttpErrorInfo).noAnswer) await this.dialogCtrl.handle_error(e);
    }
  }
  /**
   * Before something is sent. A slow server is waited for, but where nobody answers at all nobody waits for long; what `waits` on
   * the phone can do with what was read before.
   */
  async readAgain(waits = false, reason?: Reason): Promise<void> {
    if (waits && this.api.isSilent) return;
    if (!waits) await this.saving;
    this.api.clearCache();
    await patiently(this.api, () => this.refresh(reason), waits);
  }
  /** Reads again; "answered": what shows then follows from what the user has done. */
  refresh(reason = this.reason, discard = false): Promise<void> {
    this.reason = reason;
    return (this.reading = this.readNow(discard));
  }
  private async readNow(discard: boolean): Promise<void> {
    const reading = ++this.asked;
    const isFirst = !this.item;
    if (isFirst) this.loading_status = 1;
    try {
      let writes: number;
      let readAt: number;
      let loaded: { item: T } & Sections;
      do {
        writes = this.writes + this.dialogCtrl.saves; // lines save their fields themselves
        readAt = this.api.writes;
        loaded = await this.load();
        await this.saving;
        if (reading !== this.asked) return this.reading; // the newer one answers
      } while (writes !== this.writes + this.dialogCtrl.saves); // it may not know yet what was written meanwhile
      this.readAt = readAt;
      this.isGone = false;
      this.loading_status = 0;
      this.showReading(loaded, discard);
    } catch (e) {
      if (reading !== this.asked) return this.reading;
      this.reason = undefined;
      const isGone = (e as HttpErrorInfo).status === 404;
      this.loading_status = this.item ? 0 : statusOf(e);
      if (this.loading_status || (!this.item && !this.inView)) return;
      this.isGone = isGone;
      if (isGone) this.api.writes++; // the pages behind still show it
      this.stepper.tellKept();
      if (isGone && wayUp === this.navigation()?.id) Object.assign(e as object, { catched: true });
      if (!this.item || (isGone && !this.isFormDirty() && !this.dialogCtrl.isModalDirty)) {
        await this.leave(); // what is typed can still be copied
        if (isGone) wayUp = this.navigation()?.id;
      }
      throw e;
    }
    this.stepper.tellKept();
    if (isFirst) await this.sending?.recall(this);
  }
  private showReading({ item, ...sections }: { item: T } & Sections, discard = false) {
    if (item === this.item) return; // a part of a page's record, which the page reads
    this.screen.drawn.mark(item, 'item');
    this.screen.drawn.mark(sections);
    const before = new Shot(this.item && this.onScreen);
    this.renew(item, sections as unknown as Sections, discard ? {} : undefined);
    this.screen.drawn.mark(this.onScreen);
    this.app.tick(); // the next key that is pressed belongs to this copy, and so does what is typed in its lines
    this.screen.read(before, new Shot(this.onScreen), this.reason);
    this.reason = undefined;
    if (!this.place.closest('ion-modal')) this.unansweredList.shows(this.address, this.onScreen);
  }
  /** The record as the server has it now. What the user has typed stays in it, unless it can't be changed any more. */
  protected renew(item: T, sections = this.sections, typed = this.edits()) {
    const { copy } = this;
    const entries = copy.entries(typed);
    this.take(item);
    this.sections = sections;
    const { canWrite } = this;
    const isLocked = this.couldWrite && !canWrite;
    this.couldWrite = canWrite;
    const fields = entries.map(({ field }) => field);
    const locked = fields.filter((field) => isLocked || this.isFieldLocked?.(field as keyof T & string, item, sections));
    copy.lay(entries);
    this.giveWay(locked);
    const isTaken = (group: readonly string[]) => group.some((field) => fields.includes(field)) && copy.unseen(group).length > 0;
    this.giveWay(copy.groups.filter(isTaken).flat(), THEIRS_STANDS);
  }
  /** What stands in some fields goes, for what the server has there; he hears what he had entered. */
  giveWay(fields: string[], why?: string) {
    const lost = this.copy.giveWay(fields);
    if (Object.keys(lost).length) this.tellLost(lost, why);
  }
  /** From here on this is what the server has. */
  protected take(item: T) {
    this.copy.read(item);
  }
  /** What the user sees of the record. */
  protected get onScreen(): object {
    return { item: this.item, ...this.sections };
  }

  /** The record itself differs from what the server has. */
  get changed(): boolean {
    return Object.keys(this.edits()).length > 0;
  }
  protected edits(): Partial<T> {
    return this.copy.edits();
  }
  /** Something on the page would be lost with it. */
  isFormDirty(): boolean {
    return this.changed || this.newFiles.length > 0;
  }
  /** Somebody came first: what the user had entered can't be saved any more. He reads it a last time, and can copy it. */
  protected tellLost(typed: object, why?: string) {
    this.readAt = ++this.api.writes; // the pages behind don't know either
    this.dialogCtrl.tellLost(this.texts.of(this.formRows, { ...typed, ...unreadableIn(typed) }), why);
  }
  private get formRows(): Field<any>[] {
    return [...this.naming.rows(this.place), ...rowsOf(this.forms, this.shownValues)];
  }
  /** A colleague was faster. If entries were lost with it, the user has heard it: more of that than `before`. */
  tooLate(before: number): Notice {
    return Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: this.dialogCtrl.losses > before });
  }
  /** Back to where the user came from, unless he has gone there himself. */
  async leave(otherwise: string | Id[] | undefined = this.above) {
    if (this.inView) await (otherwise ? this.dialogCtrl.pop(otherwise) : this.dialogCtrl.close());
  }
  /** "CANCEL": the record as it is stored. */
  cancel(toast?: string): Promise<boolean> {
    return this.dialogCtrl.run(() => this.reload(true), { toast });
  }

  /** Saves a record that the server has: what the user has changed, and nothing that others have changed meanwhile. */
  protected async save(call: (item: T) => Promise<unknown>, toast?: string): Promise<boolean> {
    if (this.copy.isSaved && !this.changed) return false;
    return (await this.mayStillWrite()) && this.sendItem(call, toast);
  }
  /** The same on a page that stays: it shows what the server has made of it, and who has saved it. */
  protected async saveHere(call: (item: T) => Promise<unknown>, toast?: string): Promise<void> {
    if (await this.save(call, toast)) await this.refresh('answered');
  }
  /** Saves a new record. One that was sent without an answer may be there already: unless `sending` looks, the user is asked to. */
  protected async create(call: (item: T) => Promise<unknown>, toast?: string): Promise<boolean> {
    const isUnsure = this.copy.isUnsure && !this.sending;
    if (isUnsure && !(await this.dialogCtrl.stdConfirm('CONFIRM', 'DIALOG.MAY_BE_SAVED', 'SAVE', 'CANCEL'))) return false;
    return this.sendItem(call, toast, true);
  }
  /** Sends the record; what was sent counts as saved only when the call succeeded. The same is not sent twice. */
  protected async sendItem(call: (item: T) => Promise<unknown>, toast = 'DIALOG.SUCCESSFULLY_SAVED', isNew = false): Promise<boolean> {
    const { copy } = this;
    if ((copy.isSaved && !this.changed) || !this.isUnderstood()) return false;
    if (isNew) copy.begin();
    return this.write(this.dialogCtrl.run(() => copy.send(() => call(this.item!)), { toast }));
  }
  /** Reads again, before something is sent that would change what others are deciding by now. */
  protected async mayStillWrite(): Promise<boolean> {
    const { losses } = this.dialogCtrl;
    const look = async () => {
      this.api.clearCache();
      await this.refresh();
      if (!this.canWrite) throw this.tooLate(losses);
      this.mustBeSeen();
    };
    return (await this.dialogCtrl.run(look)) && this.canWrite && (this.changed || this.dialogCtrl.losses === losses);
  }
  /** Fails when the user would replace what a colleague has entered: he hears it once, and means it when he saves again. */
  private mustBeSeen() {
    const fields = this.unseen();
    if (!fields.length) return;
    this.readAt = ++this.api.writes; // the pages behind don't know either
    throw new Notice('DIALOG.LOOK_AGAIN', this.texts.of(this.formRows, this.copy.values, fields, true));
  }
  /** What stands here is saved by a step of the page that reads it. */
  protected saveAsPart(call: () => Promise<unknown>): Promise<unknown> {
    this.mustBeSeen();
    return this.copy.send(call);
  }
  /** The fields in which he would. */
  protected unseen(): string[] {
    const fields = this.copy.unseen();
    this.copy.tell(fields);
    return fields;
  }
  /** What was typed for a number and is none is neither sent nor left out: the user hears it. */
  isUnderstood(): boolean {
    const [[field, text] = []] = Object.entries(unreadableIn(this.item!));
    if (!field) return true;
    const row = this.formRows.find(({ key }) => key === field);
    this.dialogCtrl.stdAlert(row ? `${this.texts.name(row)}: ${text}` : text!, numberRequest(text!, row?.whole), 'DIALOG.CLOSE');
    return false;
  }
  /** Sends the files of a new record, which has its id now; `listed`: where they are read. It goes on after the page is left. */
  sendFiles(kind: AttachmentOwnerKind, id: Id, listed: Path) {
    const files = this.newFiles;
    this.newFiles = [];
    if (files.length) this.native.uploadAllAttachments(files, kind, id, listed);
  }
  /** Something of the record is being saved: no reading that crosses it wins. */
  write<Reply>(writing: Promise<Reply>): Promise<Reply> {
    this.saving = this.crossing(() => writing).catch(() => {});
    return writing;
  }
  async crossing<Reply>(call: () => Promise<Reply>): Promise<Reply> {
    this.writes++;
    try {
      return await call();
    } finally {
      this.writes++;
    }
  }

  /** Saves one field at once: see `FieldSaves`. */
  protected patch(change: FieldChange, call: () => Promise<unknown>, toast?: string): Promise<boolean> {
    return this.saves.save(change, call, toast);
  }
  @HostListener('focusout', ['$event'])
  sendRefused(left?: FocusEvent) {
    if ((left?.relatedTarget as Element | null | undefined)?.closest('ion-alert')) return; // it tells of the refusal
    this.saves.sendAgain();
  }
  /** Whether the server has all that was entered; what it refused before is sent again. */
  areStored(): Promise<boolean> {
    return this.saves.areStored();
  }
  /** Reads again: what is saved on its own belongs to a record that can still be changed. Some lines are closed before it. */
  async mustBeOpen(isLocked: RecordPage<T, Sections>['isLocked'] = this.isLocked?.bind(this)): Promise<void> {
    const { losses } = this.dialogCtrl;
    this.api.clearCache();
    const loaded = await this.load();
    const isLate = isLocked?.(loaded.item, loaded);
    this.showReading(loaded);
    if (isLate) throw this.tooLate(losses);
  }

  /** Runs what a button does to the stored record: see `Decisions`. */
  act<Answer = any>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer> = {}): Promise<boolean> {
    return this.stepper.act(call, action);
  }
  /** The same for a step for which much is entered, in a dialog. `part`: of several for which the same dialog opens. */
  actIn<Result>(dialog: Type<unknown>, inputs: object, action: Action = {}, part: unknown = dialog): Promise<Result | undefined> {
    return this.stepper.actIn(dialog, inputs, action, part);
  }
  /** Forms on this page that save their fields one by one: the server has them all before such a step is taken. */
  formsBefore(_step: Action<any>): RecordPage<any, any>[] {
    return [];
  }
  /** What is typed in such forms, and not stored yet. */
  protected typedIn(forms: RecordPage<any, any>[]): object {
    return Object.assign({}, ...forms.map((form) => form.edits()));
  }
  /** What others have changed of all that the page shows, but for what doesn't matter to a step. */
  newsFor(ignored?: RegExp): string[] {
    return this.screen.news(this.besides, ignored);
  }
  /** The user hears of it, by the names that he knows: fields with their values by now, and titles of sections. */
  tellNews(news: string[]): string[] {
    this.screen.tell(news);
    this.readAt = this.api.writes;
    const { formRows: rows, shownValues: values, sectionNames } = this;
    return this.naming.changes(this.place, this.onScreen, news, { rows, values, titles: { attachments: 'ATTACHMENTS', ...sectionNames } });
  }
}
