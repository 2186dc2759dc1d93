import { ApplicationRef, Directive, HostListener, Type, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import type { FreeFieldDefinition } from '../../core/basic.service';
import { DialogService, RunOptions, leaveField } from '../../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api, Path } from '../../services/api';
import { Attachment, AttachmentOwnerKind } from '../../services/attachment';
import { NativeAttachmentsService } from '../../services/device/attachments';
import type { Field, FieldChange, Fields } from '../form/form.component';
import { FormTexts } from '../form/form-texts';
import { unreadableIn } from '../form/number';
import type { NewLines } from '../lines/sending';
import { LoadingStatus, statusOf } from '../list/paged-list';
import { asText } from '../values';
import { changesIn, stateOf } from './changes';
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
  /** Sections and fields that don't matter to it, as colleagues work on them at the same time. */
  besides?: RegExp;
  /** What has to go ahead of it. */
  first?: () => Promise<unknown>;
  /** An earlier try got no answer: whether it was done all the same. */
  isStored?: () => Promise<boolean>;
}
/** What a dialog hands over with what it sends. */
export interface Entered extends RunOptions {
  /** Its inputs that hold what was entered: with them it opens again. */
  entered: object;
  /** What was typed: the user can copy it when the dialog doesn't open any more. */
  typed?: string;
  /** Asked when a try got no answer: whether the server has what was entered. */
  isStored?: () => Promise<boolean>;
}
/** How a dialog over a page sends what was entered in it: as a step of that page. */
export type Send = (call: () => Promise<unknown>, options: Entered) => Promise<boolean>;
/** Of a dialog that had to close. */
interface Kept extends Pick<Entered, 'entered' | 'typed'> {
  isOffered: () => boolean;
}
/** The record as it stood before the one who decides on it. */
interface Seen {
  before: string;
  mine: string;
  isBlocked: boolean;
}

/** Rows of a form, or the customer's own fields. */
type Form = Fields<any> | FreeFieldDefinition[];

/** How long a step waits for a new reading where nothing answers. */
const PATIENCE = 3000;
/** What the user had entered isn't stored: a colleague has entered something else. */
const THEIRS_STANDS = 'DIALOG.THEIRS_STANDS';
/** The way that led up from a page whose record is gone: what is gone there as well was told. */
let wayUp: number | undefined;

/** A page that shows or edits the one record its address names. */
@Directive()
export abstract class RecordPage<T extends object, Sections extends object = object> {
  protected api = inject(Api);
  private app = inject(ApplicationRef);
  private route = inject(ActivatedRoute);
  private navigation = inject(Router).lastSuccessfulNavigation;
  private texts = inject(FormTexts);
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
  /** … and as it was when the user began to change a field. */
  private asKnown: Snapshot = {};
  /** … and as it was sent last, whatever came of it. */
  private lastSent: Snapshot = {};
  /** It was just sent as it stands: until something changes there is nothing to save. */
  private isSent = false;
  private couldWrite = true;
  /** Sends what is new here, where that outlasts the page until an answer comes. */
  protected readonly sending?: NewLines<any>;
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
  /** Groups of fields that are chosen together: where a colleague has changed one of them, all stand as he chose. */
  protected readonly linked: readonly (readonly string[])[] = [];
  /** An input of dialogs: what was typed there before they had to close. */
  protected typed?: Partial<T>;
  /** What was entered in dialogs over this page that had to close: it stands there when they open again. */
  private kept = new Map<unknown, Kept>();
  /** What its sections are called, where others may change them. */
  protected readonly sectionNames: Partial<Record<string, string>> = { lines: 'DETAILS', details: 'DETAILS' };
  /** It was deleted. */
  isGone = false;
  /** How long the last reading took. */
  private took = 0;
  protected inView = true;
  private search = location.search;

  constructor() {
    this.dialogCtrl.guard(() => this.isFormDirty() || this.kept.size > 0);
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
    const isFirst = !this.item;
    const began = Date.now();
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
      const { item, ...sections } = loaded;
      if (item === this.item) return; // a part of a page's record, which the page reads
      const state = stateOf(loaded, this.besides);
      const typed = discard ? {} : this.edits();
      const lost = this.giveWay(typed, item);
      this.renew(item, sections as unknown as Sections, typed);
      if (lost.length) this.tellLost(Object.fromEntries(lost), THEIRS_STANDS);
      this.state = state;
      this.readAt = readAt;
      this.isGone = false;
      this.took = Date.now() - began;
      this.loading_status = 0;
    } catch (e) {
      if (reading !== this.asked) return this.reading;
      const isGone = (e as HttpErrorInfo).status === 404;
      this.loading_status = this.item ? 0 : statusOf(e);
      if (this.loading_status || (!this.item && !this.inView)) return;
      this.isGone = isGone;
      if (isGone) this.api.writes++; // the pages behind still show it
      this.tellKept();
      if (isGone && wayUp === this.navigation()?.id) Object.assign(e as object, { catched: true });
      if (!this.item || (isGone && !this.isFormDirty() && !this.dialogCtrl.isModalDirty)) {
        await this.leave(); // what is typed can still be copied
        if (isGone) wayUp = this.navigation()?.id;
      }
      throw e;
    }
    this.app.tick(); // the next key that is pressed belongs to this copy
    this.tellKept();
    if (isFirst) await this.recall();
  }
  /**
   * What was sent from here on an earlier visit without an answer stands here again, before anything else can be typed, unless
   * the server has it by now. Each visit finds it until it is sent or dropped.
   */
  protected async recall(): Promise<void> {
    const { sending } = this;
    const sent = await sending?.recall();
    if (!sent) return;
    const blank = { ...this.item! };
    await this.restore(sent);
    this.mayExist = true;
    let stored: object | undefined;
    const look = async () => (stored = await this.lookFor(sent));
    if (this.inView) await this.dialogCtrl.run(() => look().catch(() => {})); // if nobody knows, it is looked for again before it is sent
    if (!stored) {
      if (!this.inView || !(await this.dialogCtrl.stdConfirm('ALERT', 'DIALOG.STANDS_AGAIN', 'DELETE', 'OK'))) return;
      if (!(await this.dialogCtrl.confirm())) return;
      await sending!.forget(sent);
    }
    if (stored) this.hasArrived?.(stored);
    this.mayExist = false;
    await this.restore(blank);
    this.renew(blank, this.sections, {});
    if (stored && !sending!.asks) await (await this.dialogCtrl.alert('DIALOG.HAS_ARRIVED')).onDidDismiss();
  }
  /** What was sent without an answer, if the server has it. Nobody waits for long where nothing answers. */
  protected lookFor(sent: object): Promise<object | undefined> {
    return this.api.within(PATIENCE, () => this.sending!.find(sent));
  }
  /** Puts what was typed into the form. */
  protected async restore(typed: object): Promise<void> {
    Object.assign(this.item!, typed);
  }
  /** What was sent on an earlier visit is stored: what belongs to it can follow. */
  protected hasArrived?(stored: object): void;
  /** Reads again, before something is sent that would change what others are deciding by now. */
  protected async mayStillWrite(): Promise<boolean> {
    const { losses } = this.dialogCtrl;
    const typed = Object.keys(this.edits());
    const read = async () => {
      this.api.clearCache();
      await this.reload();
      if (!this.canWrite) throw this.tooLate(losses);
      const theirs = this.theirs(typed, this.asKnown, this.saved);
      this.asKnown = this.saved; // he means it when he saves again
      if (!theirs.length) return;
      this.readAt = ++this.api.writes; // the pages behind don't know either
      throw new Notice('DIALOG.LOOK_AGAIN', this.texts.of(this.formRows, valuesOf(this.saved), theirs, true));
    };
    return (await this.dialogCtrl.run(read)) && this.canWrite && (this.changed || this.dialogCtrl.losses === losses);
  }
  /** Of some fields those that a colleague has changed since they were `known`: the user would overwrite them unseen. */
  private theirs(fields: readonly string[], known: Snapshot, now: Snapshot): string[] {
    const own = [this.lastSent, snapshot(this.item!)];
    const isOwn = (field: string) => own.some((one) => field in one && isEqual(one[field], now[field]));
    return fields.filter((field) => !isEqual(known[field], now[field]) && !isOwn(field));
  }
  /** Takes out of what the user has changed the groups in which a colleague has chosen something else. */
  private giveWay(typed: Record<string, unknown>, item: T): [string, unknown][] {
    const now = snapshot(item);
    const isTheirs = (group: readonly string[]) =>
      group.some((field) => field in typed) && this.theirs(group, this.asKnown, now).length > 0;
    const taken = this.linked.filter(isTheirs).flat();
    const lost = Object.entries(typed).filter(([field]) => taken.includes(field));
    for (const [field] of lost) Reflect.deleteProperty(typed, field);
    return lost.filter(([field, value]) => JSON.stringify(value) !== this.saved[field]);
  }
  /** The record as the server has it now. What the user has typed stays in it, unless it can't be changed any more. */
  protected renew(item: T, sections = this.sections, typed = this.edits()) {
    const { asKnown } = this;
    this.take(item);
    this.asKnown = { ...this.saved, ...Object.fromEntries(Object.entries(asKnown).filter(([field]) => field in typed)) };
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
    this.dialogCtrl.tellLost(this.texts.of(this.formRows, { ...typed, ...unreadableIn(typed) }), why);
  }
  /** The tables of its forms: they name what is told of a field. */
  protected get forms(): Form[] {
    const { fields = [], freeFields = [] } = this as { fields?: Form; freeFields?: Form };
    return [fields, freeFields];
  }
  /** … and what they show. */
  protected get shownValues(): object {
    return this.item!;
  }
  private get formRows(): Field<any>[] {
    const rows = this.forms.flatMap((form): (Field<any> | FreeFieldDefinition)[] =>
      typeof form === 'function' ? form(this.shownValues) : form,
    );
    return rows.map((row) => ('key' in row ? row : { key: row.field ?? row.name, label: row.description, named: true }));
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
    if (!this.item) return this.typed ?? {};
    const now = Object.entries(snapshot(this.item));
    const fields = now.filter(([field, value]) => value !== this.saved[field]).map(([field]) => field);
    const isTouched = (group: readonly string[]) => group.some((field) => fields.includes(field));
    fields.push(...this.linked.filter(isTouched).flat());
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
  /** The same on a page that stays: it shows what the server has made of it, and who has saved it. */
  protected async saveHere(call: (item: T) => Promise<unknown>, toast?: string): Promise<void> {
    if (await this.save(call, toast)) await this.reload();
  }
  /** Saves a new record. One that was sent without an answer may be there already: unless `sending` looks, the user is asked to. */
  protected async create(call: (item: T) => Promise<unknown>, toast?: string): Promise<boolean> {
    const isUnsure = this.mayExist && !this.sending;
    if (isUnsure && !(await this.dialogCtrl.stdConfirm('CONFIRM', 'DIALOG.MAY_BE_SAVED', 'SAVE', 'CANCEL'))) return false;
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
    if (!this.isUnderstood()) return false;
    const item = this.item!;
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
  /** What was typed for a number and is none is neither sent nor left out: the user hears it. */
  isUnderstood(): boolean {
    const [[field, text] = []] = Object.entries(unreadableIn(this.item!));
    if (!field) return true;
    const row = this.formRows.find(({ key }) => key === field);
    this.dialogCtrl.stdAlert(row ? `${this.texts.name(row)}: ${text}` : text!, 'DIALOG.ENTER_NUMBER', 'DIALOG.CLOSE');
    return false;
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
   * unsaved, and is sent again when a field is left; should that fail too, the user knows it already. Where a colleague was
   * faster, his value stands, and the user hears what he had entered.
   */
  protected patch(change: FieldChange, call: () => Promise<unknown>, toast?: string, isKnown = false): Promise<boolean> {
    const { fieldName, fieldValue, fields, typed } = change;
    const sent = pick(snapshot(this.item!), fields);
    const known = { ...this.asKnown };
    this.refused.delete(fieldName);
    const send = async () => {
      let stays = typed;
      let untold: HttpErrorInfo | undefined;
      const tried = async () => {
        try {
          await this.mustBeAsKnown(fields, known);
          Object.assign(this.lastSent, sent);
          await call();
        } catch (e: any) {
          const isTaken = e instanceof Notice;
          if (isTaken && !e.catched) {
            e.catched = true;
            this.tellLost(valuesOf(sent), this.canWrite ? THEIRS_STANDS : undefined);
          }
          stays = !isTaken && (typed || e.noAnswer); // without an answer it may be stored
          if (isKnown && stays) untold = Object.assign(e, { catched: true });
          throw e;
        }
      };
      const done = await this.dialogCtrl.run(tried, { overlay: false, toast });
      const item = this.item! as Record<string, unknown>;
      const now = snapshot(item);
      if (done) this.settle(sent);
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
  /** … nor is it written over what a colleague has entered there since it was `known`. */
  private async mustBeAsKnown(fields: string[], known: Snapshot): Promise<void> {
    let now: Snapshot = {};
    await this.mustBeOpen((item, sections) => {
      now = snapshot(item);
      return !!this.isLocked?.(item, sections);
    });
    if (!this.theirs(fields, known, now).length) return;
    this.settle(pick(now, fields));
    throw new Notice('DIALOG.LOOK_AGAIN');
  }
  /** The server has them, and the user knows. */
  private settle(values: Snapshot) {
    for (const one of [this.saved, this.asKnown]) Object.assign(one, values);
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
    return this.isUnderstood() && !this.changed && this.dialogCtrl.losses === losses; // a choice that was refused has gone back
  }
  /** Forms on this page that save their fields one by one: the server has them all before such a step is taken. */
  formsBefore(_step: Action<any>): RecordPage<any, any>[] {
    return [];
  }
  private async isEntered(step: Action<any>): Promise<boolean> {
    const forms = this.formsBefore(step).filter((form) => form.changed);
    let areStored = true;
    const wait = async () => {
      areStored = (await Promise.all(forms.map((form) => form.areStored()))).every(Boolean);
    };
    return !forms.length || ((await this.dialogCtrl.run(wait)) && areStored);
  }
  /** What is typed in such forms, and not stored yet. */
  protected typedIn(forms: RecordPage<any, any>[]): object {
    return Object.assign({}, ...forms.map((form) => form.edits()));
  }

  /**
   * Runs what a button does to the stored record; the cover stays until the record is read again, or the page is left. After the
   * last question it is read: nothing is sent when it isn't as the user saw it when he tapped, and he hears why.
   */
  async act<Answer = any>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer> = {}): Promise<boolean> {
    const seen = this.seen(action);
    return (await this.isEntered(action)) && this.perform(call, action, seen);
  }
  /**
   * A step for which much is entered, in a dialog: `ask` comes before that. As it covers the page, it closes when others have
   * changed the record since it opened; then the user sees that, and finds his entries when he opens it again. `part`: of
   * several for which the same dialog opens. It answers what the dialog hands back.
   */
  async actIn<Result>(dialog: Type<unknown>, inputs: object, action: Action = {}, part: unknown = dialog): Promise<Result | undefined> {
    const { ask, ...step } = action;
    const seen = this.seen(step);
    if (!(await this.isEntered(step)) || !(await this.dialogCtrl.run(() => this.mustBeAsShown(seen, step)))) return undefined;
    if (ask && !(await ask())) return undefined;
    let close = () => {};
    const closing = new Promise<void>((resolve) => (close = resolve));
    let isUnsure = false;
    const send: Send = async (call, { entered, typed, isStored, ...options }) => {
      const sendIt = () =>
        call().catch((e) => {
          isUnsure ||= e.noAnswer;
          throw e;
        });
      let isLate = false;
      const late = () => {
        isLate = true;
        this.kept.set(part, { entered, typed, isOffered: () => !step.blocked?.() });
        this.tellKept();
      };
      const isDone = await this.perform(sendIt, { ...step, ...options, isStored: isUnsure ? isStored : undefined }, seen, late);
      if (isLate) close();
      return isDone;
    };
    const entered = this.kept.get(part)?.entered;
    this.kept.delete(part);
    return this.dialogCtrl.open<Result>(dialog, { ...inputs, ...entered, send }, undefined, closing);
  }
  /** What was entered for a step that can't be taken any more is told a last time. */
  private tellKept() {
    for (const [part, { typed, isOffered }] of this.kept) {
      if (!this.isGone && isOffered()) continue;
      this.kept.delete(part);
      if (typed) this.dialogCtrl.tellLost([typed]);
    }
  }
  private async perform<Answer>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>, seen: Seen, late?: () => void) {
    const { ask, asksMuch, adds, first, isStored, leaves, waits, confirm, toast } = action;
    const { losses } = this.dialogCtrl;
    const look = () => this.mustBeAsShown(seen, action, losses, late);
    if ((asksMuch || seen.isBlocked) && !(await this.dialogCtrl.run(look))) return false;
    const answer = await ask?.();
    if (ask && answer === undefined) return false;
    let sent = false;
    const { inView } = this;
    const send = async () => {
      if (!adds) await look();
      await first?.();
      sent = true;
      this.writes++;
      try {
        const reply: any = await call(answer!);
        if (reply?.data?.rowCount === 0) throw new Refusal('DIALOG.UNKNOWN_ERROR'); // it has done nothing
      } finally {
        this.writes++;
      }
    };
    const step = async () => {
      if (inView && !this.inView) throw this.tooLate(-1); // "back" has left the question behind
      if (!(await isStored?.())) await send();
      if (!leaves && !(waits && this.api.isSilent)) await this.reload().catch((e) => this.dialogCtrl.handle_error(e));
    };
    const done = await this.dialogCtrl.run(step, { confirm, toast });
    if (done && leaves) await this.leave();
    if (sent && (leaves ? this.inView : !done)) this.readQuietly();
    return done;
  }
  /** What the user sees: the record as it was read, with what he has changed. */
  protected get onScreen(): object {
    return { item: this.item, ...this.sections };
  }
  private seen({ blocked }: Action<any>): Seen {
    leaveField();
    return { before: this.state, mine: stateOf(this.onScreen, this.besides), isBlocked: !!blocked?.() };
  }
  /** What others have changed of that on which the user was deciding. */
  private changesSince({ before, mine }: Seen, { besides }: Action<any>): string[] {
    return changesIn({ now: this.state, before, mine, shows: stateOf(this.onScreen, this.besides) }, besides);
  }
  /** The same as he knows it: fields with their values by now, and the names of sections. */
  private namesOf(changes: string[]): string[] {
    const rows = this.formRows.filter(({ hidden }) => !hidden);
    const fields = changes.filter((name) => rows.some(({ key, id }) => name === key || name === id));
    const sections = changes.flatMap((name) => this.sectionNames[name] ?? []);
    return [...this.texts.of(rows, this.shownValues, fields, true), ...sections.map((label) => this.texts.name({ key: '', label }))];
  }
  /** Reads again, and fails when somebody has changed it: the user sees that now. */
  private async mustBeAsShown(seen: Seen, action: Action<any>, losses = this.dialogCtrl.losses, late?: () => void) {
    const { blocked, waits } = action;
    if (!waits) await this.dialogCtrl.settled(); // what is saved in a line is told there
    this.api.clearCache();
    await this.readAgain(waits);
    if (this.dialogCtrl.losses > losses) throw this.tooLate(losses);
    const why = blocked?.();
    const changes = this.changesSince(seen, action);
    if (changes.length) {
      this.readAt = ++this.api.writes; // the pages behind don't know either
      late?.();
      if (this.dialogCtrl.losses > losses) throw this.tooLate(losses);
      if (!why || !seen.isBlocked) throw new Notice('DIALOG.LOOK_AGAIN', this.namesOf(changes));
    }
    if (why) throw new Notice(why);
  }
  /** Where nothing answers, nobody waits for long; what `waits` on the phone can do with what was read before. */
  async readAgain(waits = false): Promise<void> {
    if (waits && this.api.isSilent) return;
    if (!waits) await this.saving;
    const patience = waits ? PATIENCE : Math.max(PATIENCE, 3 * this.took); // a slow line isn't a silent one
    const reading = this.api.within(patience, () => this.reload());
    const limit = new Promise<never>((_, fail) => setTimeout(() => fail(new HttpErrorInfo('TimeoutError')), patience));
    try {
      await Promise.race([reading, limit]);
    } catch (e) {
      this.api.isSilent ||= (e as HttpErrorInfo).noAnswer;
      if (!waits || !this.api.isSilent) throw e;
    }
  }
  /** After a failure that was told; a lost network need not be told twice. */
  protected async readQuietly() {
    try {
      await this.reload();
    } catch (e) {
      if (!(e as HttpErrorInfo).noAnswer) await this.dialogCtrl.handle_error(e);
    }
  }

  /** From here on this is what the server has. */
  protected take(item: T) {
    this.item = item;
    this.saved = this.asKnown = snapshot(item);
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
const valuesOf = (values: Snapshot) => Object.fromEntries(Object.keys(values).map((field) => [field, valueIn(values, field)]));
/** Both may be written in the server's way or in ours. */
const isEqual = (a = '', b = '') => a === b || asText(JSON.parse(a || 'null')) === asText(JSON.parse(b || 'null'));
const pick = (values: Snapshot, fields: string[]): Snapshot => Object.fromEntries(fields.map((field) => [field, values[field]]));
