import { Directive } from '@angular/core';
import { Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { Fields, isComplete } from '../form/form.component';
import { RecordPage } from '../page/record-page';
import { isEmpty } from '../values';
import { LineList, NewLines } from './sending';

/** All lines of the record, and whatever else of it the line's page needs. */
interface LineSections<Line> {
  lines: readonly Line[];
}

/**
 * The form of one line, over a copy of it: a page with an address, or a modal that hands back the saved line. Either stays
 * when the server refuses. `<app-line-form>` draws it.
 */
@Directive()
export abstract class LinePage<Line extends object, Sections extends LineSections<Line> = LineSections<Line>>
  extends RecordPage<Line, Sections>
  implements LineList<Line>
{
  abstract fields: Fields<Line>;
  abstract key: keyof Line & string;
  abstract same: readonly (keyof Line)[];
  protected abstract add(line: Line): Promise<unknown>;
  protected abstract update(line: Line): Promise<unknown>;

  private newLines = new NewLines<Line>(this);
  /** The new line as it was sent last. */
  private sent?: Line;

  get isNew(): boolean {
    return isEmpty(this.item?.[this.key]);
  }
  get ready(): boolean {
    return isComplete(this.fields, this.item!) && (this.isNew || this.changed);
  }
  /** The page of the record, for whoever came here without it. */
  protected get above(): string | Id[] | undefined {
    return undefined;
  }
  protected get toast(): string {
    return this.isNew ? 'DIALOG.SUCCESSFULLY_SAVED' : 'DIALOG.SUCCESSFULLY_UPDATED';
  }
  shown(): readonly Line[] {
    return this.sections.lines;
  }
  async read(): Promise<readonly Line[]> {
    return (await this.load()).lines;
  }
  /** The line that the address names, to be edited. */
  protected copyOf(lines: readonly Line[], id: Id): Line {
    const line = lines.find((other) => String(other[this.key]) === String(id));
    if (!line) throw new Refusal('DIALOG.NOT_FOUND');
    return { ...line };
  }

  async submit() {
    if (!(await this.save(() => this.store(), this.toast))) return;
    this.take(this.item!);
    await (this.above ? this.dialogCtrl.pop(this.above) : this.dialogCtrl.close(this.item));
  }
  private async store() {
    const stored = this.sent && (await this.newLines.find(this.sent));
    if (stored) this.continue(stored);
    if (this.isNew) {
      const line = (this.sent = { ...this.item! });
      const id = await this.newLines.add(line, () => this.add(line));
      Object.assign(this.item!, { [this.key]: id });
    } else if (this.changed) {
      await this.update(this.item!);
    }
  }
  /** The reply to the new line was lost, but it is there: what was typed since then changes it. */
  private continue(stored: Line) {
    const typed = this.edits();
    this.take({ ...stored });
    Object.assign(this.item!, typed);
  }
}
