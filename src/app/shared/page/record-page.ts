import { AfterContentChecked, AfterViewChecked, ApplicationRef, DestroyRef, Directive, Type, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { HttpErrorInfo, Notice } from '../../core/failure';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import type { Path } from '../../services/api';
import { Attachment, AttachmentOwnerKind } from '../../services/attachment';
import { NativeAttachmentsService } from '../../services/device/attachments';
import type { NewLines } from '../lines/sending';
import { Unanswered } from '../lines/unanswered';
import { LoadingStatus, statusOf } from '../list/paged-list';
import { recognize } from '../rows';
import { Action, Decisions } from './decisions';
import type { Told } from '../form/naming';
import { Known } from './known';
import { pageAbove } from './page-route';
import { onlyProtects, patiently } from './patience';
import { Place } from './places';
import { RecordForm } from './record-form';
import { StepDialogs } from './step-dialogs';

export type { Action } from './decisions';
export type { Send } from './step-dialogs';

/** So soon a page asks again for what its user has stored, and then ever more rarely. */
const SOON = 3000;
const LONGEST_PAUSE = 60_000;

/** The way that led up from a page whose record is gone: what is gone there as well was told. */
let wayUp: number | undefined;

/**
 * A page that shows or edits the one record its address names. What its user has entered lies in `copy`, what he knows of the
 * whole page in `screen`; `stepper` takes its steps.
 */
@Directive()
export abstract class RecordPage<T extends object, Sections extends object = object>
  extends RecordForm<T>
  implements AfterContentChecked, AfterViewChecked
{
  private app = inject(ApplicationRef);
  private route = inject(ActivatedRoute);
  private navigation = inject(Router).lastSuccessfulNavigation;
  protected userService = inject(UserService);
  protected native = inject(NativeAttachmentsService);
  protected unanswered = inject(Unanswered);
  private address = decodeURIComponent(location.pathname);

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
  /** The page it belongs to, for whoever came here without that: as the route says, unless the record decides it. */
  get above(): Id[] | undefined {
    return pageAbove(this.route.snapshot);
  }

  readonly screen = new Known(this.address);
  private stepper = new Decisions(this);
  private dialogs = new StepDialogs(this, this.stepper);
  /** What was read beside it: lines, files … */
  sections = {} as Sections;
  /** Files of a record that the server doesn't know yet. */
  newFiles: Attachment[] = [];
  /** What nobody decides on, whoever changes it. */
  protected readonly besides?: RegExp;
  /** What sections without a titled list are called. */
  protected readonly sectionNames: Partial<Record<string, string>> = {};
  /** Sends what is new here, where that outlasts the page until an answer comes. */
  protected readonly sending?: NewLines<any>;
  loading_status: LoadingStatus = 0;
  /** It was deleted. */
  isGone = false;
  inView = true;
  /** So many writes had been sent when it was read. */
  private readAfter = -1;
  private asked = 0;
  private reading?: Promise<void>;
  /** Its user looks at what the reading under way will show, and so at that of a newer one in its place. */
  isSeen = false;
  /** Writes of this page, begun or ended: a reading that one of them has crossed may not know it yet. */
  private crossings = 0;
  private saving: Promise<unknown> = Promise.resolve();

  constructor() {
    super();
    this.dialogCtrl.guard(() => this.dialogs.holdEntries);
    inject(DestroyRef).onDestroy(() => {
      this.inView = false;
      this.screen.drawn.leave(this.isDialog ? this.address : `/${this.above?.slice(1).join('/')}`);
    });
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
  private get isDialog(): boolean {
    return !!this.element.closest('ion-modal');
  }
  /** A dialog lies above it. */
  private get isCovered(): boolean {
    return !this.isDialog && this.dialogCtrl.isDialogOpen;
  }
  get isStale(): boolean {
    return this.readAfter !== this.api.writes;
  }
  /** Reads for a user who looks at the page anew. What he has entered stays, unless he discards it. */
  reload(discard = false): Promise<void> {
    if (!this.isCovered) this.screen.see();
    return this.refresh(!this.isCovered, discard);
  }
  /** For a user who looks at what he has stored. Where the server refuses to tell, it is stored all the same. */
  async showStored(): Promise<void> {
    await this.refresh(true)
      .catch(onlyProtects)
      .catch((e) => this.dialogCtrl.handle_error(e));
  }
  /** In the background: a lost network need not be told. */
  override async readQuietly(pause?: number): Promise<void> {
    try {
      await this.refresh(undefined, false, pause);
    } catch (e) {
      if (!(e as HttpErrorInfo).noAnswer) await this.dialogCtrl.handle_error(e);
    }
  }
  /**
   * Before something is sent. A slow server is waited for, but where nobody answers at all nobody waits for long; what `waits` on
   * the phone can do with what was read before, and so can anything that the server takes though it refuses to be read.
   */
  async readAgain(waits = false): Promise<void> {
    if (waits && this.api.isSilent) return;
    this.isSeen = false; // he decides on what he has seen before that is read
    if (!waits) await this.saving;
    this.api.clearCache();
    await patiently(this.api, () => this.refresh(), waits);
  }
  refresh(isSeen = this.isSeen, discard = false, pause = SOON): Promise<void> {
    this.isSeen = isSeen;
    return (this.reading = this.readNow(discard, pause));
  }
  private async readNow(discard: boolean, pause: number): Promise<void> {
    const reading = ++this.asked;
    const isFirst = !this.item;
    if (isFirst) this.loading_status = 1;
    try {
      let crossings: number;
      let readAfter: number;
      let loaded: { item: T } & Sections;
      do {
        crossings = this.crossings + this.dialogCtrl.saves; // lines save their fields themselves
        readAfter = this.api.writes;
        loaded = await this.load();
        await this.saving;
        if (reading !== this.asked) return this.reading; // the newer one answers
      } while (crossings !== this.crossings + this.dialogCtrl.saves);
      this.readAfter = readAfter;
      this.isGone = false;
      this.loading_status = 0;
      this.showReading(loaded, discard);
      wayUp = undefined;
    } catch (e) {
      if (reading !== this.asked) return this.reading;
      if (isFirst) this.copy.item = undefined; // it can't be drawn
      const { noAnswer, status } = e as HttpErrorInfo;
      this.isSeen = false;
      if (noAnswer && this.item) this.readLater(reading, pause);
      const isGone = status === 404;
      this.loading_status = this.item ? 0 : statusOf(e);
      if (this.loading_status || (!this.item && !this.inView)) return;
      this.isGone = isGone;
      if (isGone) this.api.writes++; // the pages behind still show it
      this.dialogs.tell();
      if (isGone && wayUp === this.navigation()?.id) Object.assign(e as object, { catched: true });
      if (!this.item || (isGone && !this.dialogCtrl.isPageDirty(this.element) && !this.dialogCtrl.isModalDirty)) {
        await this.leave(); // what is typed can still be copied
        if (isGone) wayUp = this.navigation()?.id;
      }
      throw e;
    }
    this.dialogs.tell();
    if (isFirst) await this.sending?.recall(this);
  }
  /** What was stored since shows as soon as somebody answers. Nothing is asked while nobody looks. */
  private readLater(reading: number, pause: number) {
    setTimeout(() => {
      if (reading !== this.asked || !this.inView || this.readAfter === this.api.writes) return;
      if (document.hidden) this.readLater(reading, pause);
      else void this.readQuietly(Math.min(pause * 2, LONGEST_PAUSE));
    }, pause);
  }
  private showReading({ item, ...sections }: { item: T } & Sections, discard = false) {
    recognize({ item, ...sections }, this.item && this.onScreen);
    this.screen.drawn.mark(item, 'item');
    this.screen.drawn.mark(sections);
    const before = this.item ? this.onScreen : {};
    this.renew(item, sections as unknown as Sections, discard ? {} : undefined);
    this.screen.drawn.mark(this.onScreen);
    this.app.tick(); // the next key that is pressed belongs to this copy, and so does what is typed in its lines
    this.screen.read(before, this.onScreen, this.isSeen);
    this.isSeen = false;
    if (!this.isDialog) this.screen.own(this.unanswered.shows(this.address, this.onScreen));
  }
  /** What a reading has brought goes to the page: the one place for what else has to follow it. */
  protected renew(item: T, sections = this.sections, typed = this.edits()) {
    this.sections = sections;
    this.receive(item, typed, (field) => !!this.isFieldLocked?.(field as keyof T & string, item, sections));
  }
  /** What the user sees of the record. */
  protected get onScreen(): object {
    return { item: this.item, ...this.sections };
  }

  /** Something on the page would be lost with it. */
  override isFormDirty(): boolean {
    return super.isFormDirty() || this.newFiles.length > 0;
  }
  protected override outdateOthers() {
    this.readAfter = ++this.api.writes;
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
  protected async save(call: (item: T) => Promise<unknown>, toast?: string, stays = false): Promise<boolean> {
    if (this.copy.isSaved && !this.changed) return false;
    return (await this.mayStillWrite()) && this.sendItem(call, toast, { stays });
  }
  /** The same on a page that stays: it is covered until it shows what the server has made of that. */
  protected async saveHere(call: (item: T) => Promise<unknown>, toast?: string): Promise<void> {
    await this.save(call, toast, true);
  }
  /** Saves a new record. One that was sent without an answer may be there already: unless `sending` looks, the user is asked to. */
  protected async create(call: (item: T) => Promise<unknown>, toast?: string): Promise<boolean> {
    const isUnsure = this.copy.isUnsure && !this.sending;
    if (isUnsure && !(await this.dialogCtrl.stdConfirm('CONFIRM', 'DIALOG.MAY_BE_SAVED', 'SAVE', 'CANCEL'))) return false;
    return this.sendItem(call, toast, { isNew: true });
  }
  /** Sends the record; what was sent counts as saved only when the call succeeded. The same is not sent twice. */
  protected async sendItem(
    call: (item: T) => Promise<unknown>,
    toast = 'DIALOG.SUCCESSFULLY_SAVED',
    { isNew = false, stays = false } = {},
  ): Promise<boolean> {
    const { copy } = this;
    if ((copy.isSaved && !this.changed) || !this.isUnderstood()) return false;
    if (isNew) copy.begin();
    const send = async () => {
      await this.write(copy.send(() => call(this.item!)));
      if (stays) await this.showStored();
    };
    return this.dialogCtrl.run(send, { toast });
  }
  /** Reads again, before something is sent that would change what others are deciding by now. */
  protected async mayStillWrite(): Promise<boolean> {
    const { losses } = this.dialogCtrl;
    const isComplete = this.naming.areComplete(this.element);
    const look = async () => {
      await this.readAgain();
      if (!this.canWrite) throw this.tooLate(losses);
      // What a colleague has entered may rule out what stands here.
      if (isComplete && !this.naming.areComplete(this.element)) throw new Notice('DIALOG.LOOK_AGAIN', this.tellNews(this.newsFor()).texts);
      return this.mustBeSeen();
    };
    const isKnown = await this.dialogCtrl.run(async () => {
      for (let told = 0; told < 3 && (await look()); told++); // a value that moves by itself holds up nobody
    });
    return isKnown && this.canWrite && (this.changed || this.dialogCtrl.losses === losses);
  }
  /** Sends the files of a new record, which has its id now; `listed`: where they are read. It goes on after the page is left. */
  sendFiles(kind: AttachmentOwnerKind, id: Id, listed: Path) {
    const files = this.newFiles;
    this.newFiles = [];
    if (files.length) this.native.uploadAllAttachments(files, kind, id, listed);
  }
  /** Something of the record is being saved: no reading that crosses it wins. */
  override write<Reply>(writing: Promise<Reply>): Promise<Reply> {
    this.saving = this.crossing(() => writing).catch(() => {});
    return writing;
  }
  async crossing<Reply>(call: () => Promise<Reply>): Promise<Reply> {
    this.crossings++;
    try {
      return await call();
    } finally {
      this.crossings++;
    }
  }

  /** Some lines are closed before their record. */
  override async mustBeOpen(): Promise<void> {
    const { losses } = this.dialogCtrl;
    this.api.clearCache();
    const loaded = await this.load().catch(onlyProtects);
    if (!loaded) return;
    const isLate = this.isLocked?.(loaded.item, loaded);
    this.showReading(loaded);
    if (isLate) throw this.tooLate(losses);
  }

  /** Runs what a button does to the stored record: see `Decisions`. */
  act<Answer = any>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>): Promise<boolean> {
    return this.stepper.act(call, action);
  }
  /** The same for a step for which much is entered, in a dialog. `part`: of several for which the same dialog opens. */
  actIn<Result>(dialog: Type<unknown>, inputs: object, action: Action, part: unknown = dialog): Promise<Result | undefined> {
    return this.dialogs.open(dialog, inputs, action, part);
  }
  /** Forms on this page that save their fields one by one: the server has them before such a step is taken. */
  formsBefore(_step: Partial<Action<any>>): RecordForm<any>[] {
    return [];
  }
  /** What is typed in such forms, and not stored yet. */
  protected typedIn(forms: RecordForm<any>[]): object {
    return Object.assign({}, ...forms.map((form) => form.copy.edits()));
  }
  /** What others have changed of all that the page shows, but for what doesn't matter to a step. */
  newsFor(ignored?: RegExp): Place[] {
    return this.screen.news(this.besides, ignored);
  }
  /** He looks at it. */
  showNews(news: Place[]) {
    this.naming.show(this.element, news);
  }
  /** The user hears of it, by the names that he knows: fields with their values by now, and titles of sections. */
  tellNews(news: Place[]): Told {
    this.screen.tell(news);
    if (news.length) this.outdateOthers();
    const titles = { attachments: 'ATTACHMENTS', ...this.sectionNames };
    return this.naming.changes(this.element, news, { rows: this.formRows, titles });
  }
}
