import { Directive } from '@angular/core';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { areKept, isSame } from '../../core/same';
import { Fields, isComplete } from '../form/field';
import { rowsOf } from '../form/naming';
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
  /** Whether the record behind it can't be changed any more. */
  protected abstract override isLocked(line: Line, sections: Sections): boolean;
  protected abstract add(line: Line): Promise<unknown>;
  protected abstract update(line: Line): Promise<unknown>;

  protected override readonly sending = new NewLines<Line>(this);

  get isNew(): boolean {
    return isEmpty(this.item?.[this.key]);
  }
  get ready(): boolean {
    return isComplete(this.fields, this.item!) && (this.isNew || this.changed);
  }
  protected get toast(): string {
    return this.isNew ? 'DIALOG.SUCCESSFULLY_SAVED' : 'DIALOG.SUCCESSFULLY_UPDATED';
  }
  get shownOn(): string | undefined {
    return this.above && `/${this.above.slice(1).join('/')}`;
  }
  shown(): readonly Line[] {
    return this.sections.lines;
  }
  /** The line that the address names, to be edited. */
  protected copyOf(lines: readonly Line[], id: Id): Line {
    const line = lines.find((other) => String(other[this.key]) === String(id));
    if (!line) throw new HttpErrorInfo('Gone', 404);
    return { ...line };
  }
  /** Where nothing can be added, by its address neither, the page is left. */
  override async refresh(isSeen?: boolean, discard?: boolean, pause?: number) {
    await super.refresh(isSeen, discard, pause);
    if (this.item && this.isNew && !this.changed && !this.canWrite) await this.leave();
  }
  /** What is kept with a new line until an answer comes, and isn't sent. */
  protected get aside(): object {
    return {};
  }
  /** A new line that is stored by now goes on as that one, though its address still calls it new. */
  protected override renew(item: Line, sections = this.sections, typed = this.edits()) {
    const id = this.item?.[this.key];
    const isStored = !isEmpty(id) && isEmpty(item[this.key]);
    super.renew(isStored ? this.copyOf(sections.lines, id as Id) : item, sections, typed);
  }

  private get lineRows() {
    return rowsOf([this.fields], this.item!);
  }
  /** A line is one statement: whatever a colleague has changed in it, also beside what the user changes, is told before it is saved. */
  protected override theirs(): string[] {
    const fields = super.theirs();
    if (this.isNew) return fields;
    const said = this.lineRows.flatMap(({ key, id, readonly }) => (readonly ? [] : [`item.${key}`, `item.${id}`]));
    const news = this.screen.news().filter(({ called }) => said.includes(called));
    this.screen.tell(news);
    return [...fields, ...news.map(({ called }) => called.replace('item.', ''))];
  }
  /** The line is read first: what others have changed in it stays. */
  async submit(): Promise<void> {
    if (!(await this.save(() => this.storeLine(), this.toast))) return;
    this.copy.finish();
    await (this.above ? this.dialogCtrl.pop(this.above) : this.dialogCtrl.close(this.item));
  }
  private async storeLine() {
    if (this.isNew) await this.sending.goOn(this.copy);
    if (this.isNew) {
      const line = { ...this.item! };
      const id = await this.sending.send({ ...line, ...this.aside }, () => this.add(line));
      Object.assign(this.item!, { [this.key]: id });
    } else if (this.changed) {
      const reply: any = await this.update(this.item!);
      if (reply?.data?.rowCount === 0 && !(await this.isStored())) throw new Refusal('DIALOG.DATA_NOT_UPDATED');
    }
  }
  /** The server had nothing to change: it may have what was typed already, by a try that got no answer. */
  private async isStored(): Promise<boolean> {
    const id = this.item![this.key] as Id;
    const edited = Object.keys(this.edits()) as (keyof Line)[];
    const stored = this.copyOf((await this.load()).lines, id);
    return areKept(stored, this.item!, edited) || !isSame(stored, this.copyOf(this.shown(), id), edited);
  }
}
