import { Directive } from '@angular/core';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { Fields, isComplete } from '../form/field';
import { RecordPage } from '../page/record-page';
import { isEmpty } from '../values';

/** All lines of the record, and whatever else of it the line's page needs. */
interface WithLines<Line> {
  lines: readonly Line[];
}

/**
 * The form of one line, over a copy of it: a page with an address, or a modal that hands back the saved line. Either stays
 * when the server refuses. `<app-line-form>` draws it.
 */
@Directive()
export abstract class LinePage<Line extends object, Sections extends WithLines<Line> = WithLines<Line>> extends RecordPage<Line, Sections> {
  abstract fields: Fields<Line>;
  abstract key: keyof Line & string;
  /** Whether the record behind it can't be changed any more. */
  protected abstract override isLocked(line: Line, sections: Sections): boolean;
  protected abstract add(line: Line): Promise<unknown>;
  protected abstract update(line: Line): Promise<unknown>;

  get isNew(): boolean {
    return isEmpty(this.item?.[this.key]);
  }
  get ready(): boolean {
    return isComplete(this.fields, this.item!) && (this.isNew || this.changed);
  }
  protected get toast(): string {
    return this.isNew ? 'DIALOG.SUCCESSFULLY_SAVED' : 'DIALOG.SUCCESSFULLY_UPDATED';
  }
  /** The line that the address names, to be edited. */
  protected copyOf(lines: readonly Line[], id: Id): Line {
    const line = lines.find((other) => String(other[this.key]) === String(id));
    if (!line) throw new HttpErrorInfo('Gone', 404);
    return { ...line };
  }
  /** Where nothing can be added any more, the user hears so, and the page behind is read again. */
  override async ionViewWillEnter() {
    await super.ionViewWillEnter();
    if (!this.item || !this.isNew || this.canWrite) return;
    this.api.markStale();
    throw new Notice('DIALOG.LOOK_AGAIN');
  }
  /** The record is read first: what others have changed in the line stays. */
  async submit(): Promise<void> {
    if (!(await this.save((line) => this.store(line), this.toast))) return;
    await (this.dialog ? this.dialog.dismiss(this.item) : this.leave());
  }
  private async store(line: Line) {
    if (this.isNew) return this.creation.send(() => this.add(line));
    const reply: any = this.changed && (await this.update(line));
    if (reply?.data?.rowCount === 0) throw new Refusal('DIALOG.DATA_NOT_UPDATED');
    return reply;
  }
}
