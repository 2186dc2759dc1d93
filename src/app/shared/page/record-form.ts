import { Directive, ElementRef, HostListener, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Api } from '../../services/api';
import type { FieldChange } from '../form/field';
import { FormTexts } from '../form/form-texts';
import { RecordCopy } from './record-copy';

/**
 * What a user enters in one record. A part of a page that has a record of its own extends it: the page reads that, and hands it
 * over. A page that reads its record itself is a `RecordPage`.
 */
@Directive()
export abstract class RecordForm<T extends object> {
  protected api = inject(Api);
  dialogCtrl = inject(DialogService);
  protected element: HTMLElement = inject(ElementRef).nativeElement;
  texts = inject(FormTexts);

  readonly copy = new RecordCopy<T>();
  /** The record as it stands here; nothing before it is read. */
  get item(): T | undefined {
    return this.copy.item;
  }
  abstract get canWrite(): boolean;
  /** Fields are sent one after the other: in the same field the last word counts. */
  protected saving = Promise.resolve(true);
  /** What is entered and not stored yet, by its field. */
  private unsent = new Map<string, () => Promise<boolean>>();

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
  /** The record as the server has it now. What the user has entered, and not saved, stays in it. */
  protected receive(item: T, edits = this.edits()) {
    const { isUnsure } = this.copy;
    this.copy.read(item, edits);
    if (isUnsure) void this.sendAll(); // the server answers again: what got no answer goes once more
  }
  /** What was typed for a number and is none is neither sent nor left out: the user hears it. */
  isUnderstood(): boolean {
    const input = this.element.querySelector('app-number-input.wrong input');
    if (!input) return true;
    input.scrollIntoView({ block: 'center' });
    this.dialogCtrl.stdAlert(input.ariaLabel!, 'DIALOG.ENTER_NUMBER', 'DIALOG.CLOSE');
    return false;
  }

  /**
   * Saves one field at once. A choice that the server refuses goes back. Typed text stays, and so does what got no answer: it goes
   * again with the next field, and before a step that stands for it.
   */
  protected patch({ fieldName, fieldValue, fields, typed }: FieldChange, call: () => Promise<unknown>, toast?: string): Promise<boolean> {
    const { copy, dialogCtrl, unsent } = this;
    const valueOf = (field: string) => (this.item as Record<string, unknown>)[field];
    const entered = Object.fromEntries(fields.map((field) => [field, valueOf(field)]));
    const isThere = () => Object.is(valueOf(fieldName), fieldValue);
    const send = async () => {
      if (!isThere()) return true; // what stands there by now goes by itself
      const isDone = await dialogCtrl.run(() => copy.send(call, entered), { overlay: false, toast });
      if (isDone || !isThere()) return isDone;
      if (typed || copy.isUnsure) unsent.set(fieldName, send);
      else copy.restore(fields);
      return false;
    };
    unsent.delete(fieldName); // so that it goes last
    unsent.set(fieldName, send);
    return this.sendAll();
  }
  private sendAll(): Promise<boolean> {
    for (const send of this.unsent.values()) void this.queue(send);
    this.unsent.clear();
    return this.saving;
  }
  protected queue(send: () => Promise<boolean>): Promise<boolean> {
    return (this.saving = this.saving.then(send));
  }
  /** What got no answer goes again when the user leaves any field. */
  @HostListener('focusout')
  protected sendAgain() {
    if (this.copy.isUnsure) void this.sendAll();
  }
  /** Sends what isn't stored yet. False when some of it couldn't be: the user has heard why. */
  async storeAll(): Promise<boolean> {
    return this.isUnderstood() && (await this.sendAll()) && !this.unsent.size;
  }
}
