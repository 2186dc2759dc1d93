import { Directive, HostListener, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Notice } from '../../core/failure';
import { Api } from '../../services/api';
import type { Field, FieldChange } from '../form/field';
import { FormTexts } from '../form/form-texts';
import { Naming, Table, rowsOf } from '../form/naming';
import { numberRequest, unreadableIn } from '../form/number';
import { FieldSaves, THEIRS_STANDS } from './field-saves';
import { RecordCopy } from './record-copy';

/**
 * What a user enters in one record, and what the server has of it. A part of a page that has a record of its own extends it: the
 * page reads that, and hands it over. A page that reads its record itself is a `RecordPage`.
 */
@Directive()
export abstract class RecordForm<T extends object> {
  protected api = inject(Api);
  dialogCtrl = inject(DialogService);
  naming = inject(Naming);
  protected element = this.naming.joinPage();
  protected texts = inject(FormTexts);

  readonly copy = new RecordCopy<T>(() => this.linked);
  private saves = new FieldSaves(this);
  private couldWrite = true;
  /** The record as it stands here; nothing before it is read. */
  get item(): T | undefined {
    return this.copy.item;
  }
  abstract get canWrite(): boolean;
  /**
   * Groups of fields that depend on each other, besides what one choice `brings`: where a colleague has changed one of them, all stand
   * as he chose.
   */
  protected readonly linked: readonly (readonly string[])[] = [];
  /** Tables that name what no form on the screen draws. */
  protected get forms(): Table[] {
    return [];
  }

  constructor() {
    this.dialogCtrl.guard(() => this.isFormDirty());
  }
  /** The record itself differs from what the server has. */
  get changed(): boolean {
    return Object.keys(this.edits()).length > 0;
  }
  protected edits(): Partial<T> {
    return this.copy.edits();
  }
  /** Something here would be lost with it. */
  isFormDirty(): boolean {
    return this.changed;
  }

  /** The record as the server has it now. What the user has typed stays in it, unless it can't be changed any more. */
  protected receive(item: T, typed = this.edits(), isFieldLocked: (field: string) => boolean = () => false) {
    const { copy } = this;
    const entries = copy.entries(typed);
    copy.read(item);
    const { canWrite } = this;
    const isLocked = this.couldWrite && !canWrite;
    this.couldWrite = canWrite;
    const fields = entries.map(({ field }) => field);
    const locked = fields.filter((field) => isLocked || isFieldLocked(field));
    copy.lay(entries);
    this.giveWay(locked);
    const isTaken = (group: readonly string[]) => group.some((field) => fields.includes(field)) && copy.theirs(group).length > 0;
    this.giveWay(copy.groups.filter(isTaken).flat(), THEIRS_STANDS);
  }
  /** What stands in some fields goes, for what the server has there; he hears what he had entered. */
  giveWay(fields: string[], why?: string) {
    const lost = this.copy.giveWay(fields);
    const theirs = why ? this.texts.of(this.formRows, this.item!, Object.keys(lost), true) : [];
    if (Object.keys(lost).length) this.tellLost(lost, why, theirs);
  }
  /** Somebody came first: what the user had entered can't be saved any more. He reads it a last time, and can copy it. */
  protected tellLost(typed: object, why?: string, theirs: string[] = []) {
    this.outdateOthers();
    const lost = this.texts.of(this.formRows, { ...typed, ...unreadableIn(typed) });
    this.dialogCtrl.tellLost([...lost, ...theirs.map((text) => `→ ${text}`)], why);
  }
  /** Others have changed it: the pages behind don't know either. */
  protected outdateOthers() {
    this.api.writes++;
  }
  /** A colleague was faster. If entries were lost with it, the user has heard it: more of that than `before`. */
  tooLate(before: number): Notice {
    return Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: this.dialogCtrl.losses > before });
  }
  /** What names its fields, each once: the forms on the screen know the record as it stands there, not as it is told. */
  protected get formRows(): Field<any>[] {
    const rows = [...this.naming.rows(this.element), ...rowsOf(this.forms, this.item!)].map((row) => ({ ...row, text: undefined }));
    return rows.filter(({ key }, i) => rows.findIndex((row) => row.key === key) === i);
  }

  /** What stands here is saved by a step of the page that reads it. */
  async saveAsPart(call: () => Promise<unknown>): Promise<unknown> {
    await this.mustBeSeen();
    return this.copy.send(call);
  }
  /** The user hears what he would replace of a colleague's, and goes on if he means it: whether there was anything. */
  protected async mustBeSeen(): Promise<boolean> {
    const fields = this.theirs();
    if (!fields.length) return false;
    this.outdateOthers();
    await this.dialogCtrl.goOn(this.texts.of(this.formRows, this.copy.values, fields, true));
    return true;
  }
  /** The fields in which he would. */
  protected theirs(): string[] {
    const fields = this.copy.theirs();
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
  /** Before that it is read again, wherever it lies, and fails when it can't be changed any more. */
  async mustBeOpen(): Promise<void> {}
  /** A page that reads has to know of what is on its way, … */
  write<Reply>(writing: Promise<Reply>): Promise<Reply> {
    return writing;
  }
  /** … and reads again when that has failed. */
  async readQuietly(): Promise<void> {}
}
