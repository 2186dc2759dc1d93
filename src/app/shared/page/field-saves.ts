import { inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice } from '../../core/failure';
import type { FieldChange } from '../form/field';
import type { RecordForm } from './record-form';

/** What the user had entered isn't stored: a colleague has entered something else. */
export const THEIRS_STANDS = 'DIALOG.THEIRS_STANDS';

/** Of a field whose text the server has refused, or whose value it never answered. */
interface Unsaved {
  value: unknown;
  again: () => Promise<boolean>;
  /** He has heard why only of the first try. */
  untold?: HttpErrorInfo;
}

/**
 * Saves the fields of a form one by one, in the order in which they are entered. A choice that the server refuses goes back; typed
 * text, and whatever got no answer or found the session gone, stays as unsaved, and is sent again when a field is left. Where a
 * colleague was faster, his value stands, and the user hears what he had entered.
 */
export class FieldSaves {
  private dialogCtrl = inject(DialogService);
  private unsaved = new Map<string, Unsaved>();
  private last: Promise<unknown> = Promise.resolve();

  constructor(private form: RecordForm<any>) {}

  save(change: FieldChange, call: () => Promise<unknown>, toast?: string, isKnown = false): Promise<boolean> {
    const { fieldName, fieldValue, fields, typed } = change;
    const { dialogCtrl, form } = this;
    const entered = Object.fromEntries(fields.map((field) => [field, form.item[field]]));
    const isThere = () => form.item[fieldName] === fieldValue;
    this.unsaved.delete(fieldName);
    const send = async () => {
      if (!isThere()) return true; // something else was entered since, and follows
      let stays = typed;
      let untold: HttpErrorInfo | undefined;
      const tried = async () => {
        try {
          await form.mustBeOpen();
          this.mustBeSeen(fields);
          if (isThere()) await form.copy.send(call, entered); // else the former value stands there again, or another one, which follows
        } catch (e: any) {
          const isSignedOut = e.status === 401;
          stays = !(e instanceof Notice) && (typed || e.noAnswer || isSignedOut); // without an answer it may be stored
          if (isKnown && stays && !isSignedOut) untold = Object.assign(e, { catched: true });
          throw e;
        }
      };
      const isDone = await dialogCtrl.run(tried, { overlay: false, toast });
      if (isDone) return true;
      if (stays) this.unsaved.set(fieldName, { value: fieldValue, again: () => this.save(change, call, toast, true), untold });
      else if (isThere()) form.copy.giveWay(fields);
      setTimeout(() => form.readQuietly());
      return false;
    };
    const saving = form.write(this.last.then(send));
    this.last = saving;
    return saving;
  }
  /** Nothing is written over what a colleague has entered there since. */
  private mustBeSeen(fields: string[]) {
    if (!this.form.copy.theirs(fields).length) return;
    this.form.giveWay(fields, THEIRS_STANDS);
    throw Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: true });
  }
  /** What was refused goes out again, unless something else stands there by now. */
  sendAgain() {
    const edits = this.form.copy.edits();
    for (const [field, { value, again }] of [...this.unsaved]) {
      if (edits[field] === value) void again();
      else this.unsaved.delete(field);
    }
  }
  /** Waits for them, and tries those again that were refused: whether the server has them all. If not, the user hears why. */
  async areStored(): Promise<boolean> {
    const { losses } = this.dialogCtrl;
    this.sendAgain();
    await this.last;
    const failure = [...this.unsaved.values()].find(({ untold }) => untold)?.untold;
    if (failure) await this.dialogCtrl.handle_error(Object.assign(failure, { catched: false }));
    const { form } = this;
    if (!form.isUnderstood()) return false;
    if (!this.unsaved.size) form.giveWay(Object.keys(form.copy.edits()), THEIRS_STANDS); // what nobody sends any more holds nobody back
    return !form.changed && this.dialogCtrl.losses === losses; // a choice that was refused has gone back
  }
}
