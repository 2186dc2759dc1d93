import { ApplicationRef, Directive, HostListener, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { DialogService, RunOptions } from '../../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api, Path } from '../../services/api';
import { Attachment, AttachmentOwnerKind } from '../../services/attachment';
import { NativeAttachmentsService } from '../../services/device/attachments';
import type { FieldChange } from '../form/form.component';
import { unreadableIn } from '../form/number';
import { LoadingStatus, statusOf } from '../list/paged-list';
import { asText } from '../values';
import { changedByOthers, stateOf } from './changes';
import { pageAbove } from './page-route';

/** What a button does to the stored record. */
export interface Action<Answer = any> extends Omit<RunOptions, 'overlay'> {
  /** Asks what has to be known; nothing when the user backs out. */
  ask?: () => Promise<Answer | undefined>;
  /** That takes a while, like scanning each part: the record is read before it, too. */
  asksMuch?: boolean;
  /** Why it can't be done. Said only when it still is so after a new reading. */
  blocked?: () => string | false | undefined;
  /** The record is gone from here: the page is left. */
  leaves?: boolean;
  /** It only adds something, like a message: whatever others have changed doesn't matter. */
  adds?: boolean;
  /** It may wait on the phone: where nothing answers, what was read before has to do. */
  waits?: boolean;
}

/** How long a step waits for a new reading where nothing answers. */
const PATIENCE = 3000;

/** A page that shows or edits the one record its address names. */
@Directive()
export abstract class RecordPage<T extends object, Sections extends object = object> {
  protected api = inject(Api);
  private app = inject(ApplicationRef);
  private route = inject(ActivatedRoute);
  dialogCtrl = inject(DialogService);
  protected userService = inject(UserService);
  protected native = inject(NativeAttachmentsService);

  /** The user right that guards the record; only level 2 may change it. */
  protected right?: number;
  get hasRight(): boolean {
    return this.right === undefined || this.userService.getUserRight(this.right) === 2;
  }
  /** By its status, or that of the record it belongs to, it can't be changed any more. Asked again before anything is saved. */
  protected isLocked?(item: T, sections: Sections): boolean;
  /** Where some fields can't be changed any more while others can: what was typed there is lost, too. */
  protected isFieldLocked?(field: keyof T & string, item: T, sections: Sections): boolean;
  /** The user may change the record now. */
  get canWrite(): boolean {
    return this.hasRight && !(this.item && this.isLocked?.(this.item, this.sections));
  }

  /** The page it belongs to, for whoever came here without that: as the route says, unless the record decides it. */
  get above(): Id[] | undefined {
    return pageAbove(this.route.snapshot);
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
  /** … and as it was sent last, whatever came of it. */
  private lastSent: Snapshot = {};
  /** It was just sent as it stands: until something changes there is nothing to save. */
  private isSent = false;
  private couldWrite = false;
  /** A new record was sent, and no answer came. */
  private mayExist = false;
  private readAt = -1;
  private asked = 0;
  private reading?: Promise<void>;
  /** All that was read last, as a text. */
  private state = '{}';
  /** Writes of this page, begun or ended. */
  private writes = 0;
  private saving: Promise<unknown> = Promise.resolve();
  /** Fields whose typed text the server refused, or whose value it never answered. */
  private refused = new Map<string, { value: unknown; again: () => void; untold?: HttpErrorInfo }>();
  /** Fields that nobody decides on, whoever changes them. */
  protected readonly besides?: RegExp;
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
  reload(discard = false): Promise<void> {
    return (this.reading = this.readNow(discard));
  }
  private async readNow(discard: boolean): Promise<void> {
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
        if (reading !== this.asked) return this.reading; // the newer one answers
      } while (writes !== this.writes + this.dialogCtrl.saves); // it may not know yet what was written meanwhile
      const { item, ...sections } = loaded;
      if (item === this.item) return; // a part of a page's record, which the page reads
      const state = stateOf(loaded, this.besides);
      this.renew(item, sections as unknown as Sections, discard ? {} : this.edits());
      this.state = state;
      this.readAt = readAt;
      this.loading_status = 0;
    } catch (e) {
      if (reading !== this.asked) return this.reading;
      const isGone = (e as HttpErrorInfo).status === 404;
      this.loading_status = this.item ? 0 : statusOf(e);
      if (this.loading_status || (!this.item && !this.inView)) return;
      if (isGone) this.api.writes++; // the pages behind still show it
      if (!this.item || (isGone && !this.isFormDirty())) await this.leave(); // what is typed can still be copied
      throw e;
    }
    this.app.tick(); // the next key that is pressed belongs to this copy
  }
  /** Reads again, before something is sent that would change what others are deciding by now. */
  protected async mayStillWrite(): Promise<boolean> {
    const { losses } = this.dialogCtrl;
    const { saved } = this;
    const typed = this.edits();
    const read = async () => {
      this.api.clearCache();
      await this.reload();
      const isOverwritten = this.canWrite && this.tellTheirs(Object.keys(typed), saved, this.saved);
      if (isOverwritten || !this.canWrite) throw this.tooLate(losses);
    };
    return (await this.dialogCtrl.run(read)) && this.canWrite && (this.changed || this.dialogCtrl.losses === losses);
  }
  /** What the user would overwrite unseen, as a colleague has changed it meanwhile: he hears it, and means it when he saves again. */
  private tellTheirs(fields: string[], before: Snapshot, now: Snapshot): boolean {
    const mine = snapshot(this.item!);
    const isTheirs = (field: string) =>
      field in before && ![before, this.lastSent, mine].some((one) => field in one && isEqual(one[field], now[field]));
    const theirs = fields.filter(isTheirs).map((field) => [field, valueIn(now, field)]);
    if (theirs.length) this.tellLost(Object.fromEntries(theirs), 'DIALOG.LOOK_AGAIN');
    return theirs.length > 0;
  }
  /** The record as the server has it now. What the user has typed stays in it, unless it can't be changed any more. */
  protected renew(item: T, sections = this.sections, typed = this.edits()) {
    this.take(item);
    this.sections = sections;
    const { canWrite } = this;
    const isLocked = this.couldWrite && !canWrite;
    this.couldWrite = canWrite;
    const isLost = ([field]: [string, unknown]) => isLocked || this.isFieldLocked?.(field as keyof T & string, item, sections);
    const entries = Object.entries(typed);
    Object.assign(item, Object.fromEntries(entries.filter((entry) => !isLost(entry))));
    const lost = entries.filter(isLost);
    if (lost.length) this.tellLost(Object.fromEntries(lost));
  }
  /** Somebody came first: what the user had entered can't be saved any more. He reads it a last time, and can copy it. */
  protected tellLost(typed: object, why?: string) {
    this.readAt = ++this.api.writes; // the pages behind don't know either
    const isText = ([field, value]: [string, unknown]) => !field.endsWith('_id') && ['string', 'number'].includes(typeof value);
    const texts = Object.entries({ ...typed, ...unreadableIn(typed) }).filter(isText);
    this.dialogCtrl.tellLost(
      texts.map(([, value]) => String(value)),
      why,
    );
  }
  /** A colleague was faster. If entries were lost with it, the user has heard it: more of that than `before`. */
  tooLate(before: number): Notice {
    return Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: this.dialogCtrl.losses > before });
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
    const [unreadable] = Object.values(unreadableIn(item));
    if (unreadable) {
      this.dialogCtrl.stdAlert(unreadable, 'DIALOG.ENTER_NUMBER', 'DIALOG.CLOSE');
      return false;
    }
    const sent = (this.lastSent = snapshot(item));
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
    const before = { ...this.saved };
    this.refused.delete(fieldName);
    const send = async () => {
      let stays = typed;
      let untold: HttpErrorInfo | undefined;
      let isTheirs = false;
      const tried = () =>
        this.mustBeAsTyped(fields, isKnown ? {} : before)
          .then(call)
          .catch((e) => {
            isTheirs = e instanceof Notice; // the user has to say so once more
            stays ||= e.noAnswer; // it may be stored
            if (isKnown && stays) untold = Object.assign(e, { catched: true });
            throw e;
          });
      const done = await this.dialogCtrl.run(tried, { overlay: false, toast });
      const item = this.item! as Record<string, unknown>;
      const now = snapshot(item);
      if (done) Object.assign(this.saved, sent);
      else if (isTheirs && stays) this.refused.delete(fieldName);
      else if (stays) this.refused.set(fieldName, { value: fieldValue, again: () => this.patch(change, call, toast, true), untold });
      else for (const field of fields) if (now[field] === sent[field]) item[field] = valueIn(this.saved, field);
      if (!done) setTimeout(() => this.readQuietly()); // without an answer it may be stored
      return done;
    };
    return this.write(this.saving.then(send));
  }
  /**
   * What is saved on its own, here or in a line, belongs to a record that can still be changed: else it fails. Some lines are
   * closed before their record.
   */
  async mustBeOpen(isLocked: RecordPage<T, Sections>['isLocked'] = this.isLocked?.bind(this)): Promise<void> {
    if (!isLocked) return;
    const { losses } = this.dialogCtrl;
    this.api.clearCache();
    const { item, ...sections } = await this.load();
    if (!isLocked(item, sections as unknown as Sections)) return;
    this.renew(item, sections as unknown as Sections);
    this.app.tick(); // lines tell what is lost of theirs
    throw this.tooLate(losses);
  }
  /** … nor is it written over what a colleague has entered there since it was read. */
  private async mustBeAsTyped(fields: string[], before: Snapshot): Promise<void> {
    const { losses } = this.dialogCtrl;
    let now: Snapshot = {};
    await this.mustBeOpen((item, sections) => {
      now = snapshot(item);
      return !!this.isLocked?.(item, sections);
    });
    if (this.tellTheirs(fields, before, now)) throw this.tooLate(losses);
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
    const { losses } = this.dialogCtrl;
    this.sendRefused();
    await this.saving;
    const failure = [...this.refused.values()].find(({ untold }) => untold)?.untold;
    if (failure) await this.dialogCtrl.handle_error(Object.assign(failure, { catched: false }));
    return !this.changed && this.dialogCtrl.losses === losses; // a choice that was refused has gone back
  }

  /**
   * Runs what a button does to the stored record; the cover stays until the record is read again, or the page is left. After the
   * last question it is read: nothing is sent when it isn't as the user saw it when he tapped, and he hears why.
   */
  async act<Answer = any>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer> = {}): Promise<boolean> {
    const { ask, asksMuch, blocked, adds, leaves, waits, confirm, toast } = action;
    const { losses } = this.dialogCtrl;
    const shown = { before: this.state, mine: stateOf(this.onScreen, this.besides), isBlocked: !!blocked?.(), losses };
    const look = () => this.mustBeAsShown(shown, action);
    if ((asksMuch || shown.isBlocked) && !(await this.dialogCtrl.run(look))) return false;
    const answer = await ask?.();
    if (ask && answer === undefined) return false;
    let sent = false;
    const { inView } = this;
    const step = async () => {
      if (inView && !this.inView) throw this.tooLate(-1); // "back" has left the question behind
      if (!adds) await look();
      sent = true;
      this.writes++;
      try {
        const reply: any = await call(answer!);
        if (reply?.data?.rowCount === 0) throw new Refusal('DIALOG.UNKNOWN_ERROR'); // it has done nothing
      } finally {
        this.writes++;
      }
      if (!leaves && !(waits && this.api.isSilent)) await this.reload().catch((e) => this.dialogCtrl.handle_error(e));
    };
    const done = await this.dialogCtrl.run(step, { confirm, toast });
    if (done && leaves) await this.leave();
    if (sent && (leaves ? this.inView : !done)) {
      this.readQuietly();
    }
    return done;
  }
  /** What the user sees: the record as it was read, with what he has changed. */
  protected get onScreen(): object {
    return { item: this.item, ...this.sections };
  }
  /** Reads again, and fails when somebody has changed what the user was deciding on. He sees it now. */
  private async mustBeAsShown(shown: { before: string; mine: string; isBlocked: boolean; losses: number }, { blocked, waits }: Action) {
    this.api.clearCache();
    await this.readAgain(waits);
    if (this.dialogCtrl.losses > shown.losses) throw this.tooLate(shown.losses);
    const why = blocked?.();
    const states = [this.state, shown.before, shown.mine, stateOf(this.onScreen, this.besides)];
    const [now, former, own, shows] = states.map((state) => JSON.parse(state));
    const isChanged = changedByOthers(now, former, own, shows);
    if (isChanged) this.readAt = ++this.api.writes; // the pages behind don't know either
    if (isChanged && !(why && shown.isBlocked)) throw new Notice('DIALOG.LOOK_AGAIN');
    if (why) throw new Notice(why);
  }
  /** Where nothing has answered for a moment, nobody waits for long; what `waits` on the phone can do with what was read before. */
  async readAgain(waits = false): Promise<void> {
    const { isSilent } = this.api;
    if (waits && isSilent) return;
    const reading = this.reload();
    if (!waits && !isSilent) return reading;
    const limit = new Promise<never>((_, fail) => setTimeout(() => fail(new HttpErrorInfo('TimeoutError')), PATIENCE));
    try {
      await Promise.race([reading, limit]);
    } catch (e) {
      this.api.isSilent ||= (e as HttpErrorInfo).noAnswer;
      if (!waits || !this.api.isSilent) throw e;
    }
  }
  /** After a failure that was told; a lost network need not be told twice. */
  private async readQuietly() {
    try {
      await this.reload();
    } catch (e) {
      if (!(e as HttpErrorInfo).noAnswer) await this.dialogCtrl.handle_error(e);
    }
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
const valueIn = (values: Snapshot, field: string) => JSON.parse(values[field] || 'null');
/** Both may be written in the server's way or in ours. */
const isEqual = (a = '', b = '') => a === b || asText(JSON.parse(a || 'null')) === asText(JSON.parse(b || 'null'));
const pick = (values: Snapshot, fields: string[]): Snapshot => Object.fromEntries(fields.map((field) => [field, values[field]]));
