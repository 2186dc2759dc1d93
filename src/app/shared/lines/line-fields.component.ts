import { Component, DestroyRef, EventEmitter, Input, OnChanges, Output, SimpleChanges, inject } from '@angular/core';
import { FieldChange, Fields, FormComponent } from '../form/form.component';
import { RecordPage } from '../page/record-page';

/** Sends one field of a line. */
export type SaveField<Line> = (line: Line, field: keyof Line & string) => Promise<unknown>;

/**
 * Fields of one line that are saved as they are edited, while other lines can be edited too: each is a small record of its own.
 * Before it sends one it reads the page again: what a colleague has entered there is told, and not replaced unseen.
 */
@Component({
  selector: 'app-line-fields',
  imports: [FormComponent],
  template: ` <app-form [fields]="fields" [item]="line" [readonly]="readonly" (changed)="send($event)" /> `,
})
export class LineFieldsComponent<Line extends object> extends RecordPage<Line> implements OnChanges {
  private destroyRef = inject(DestroyRef);
  /** It reads the line. */
  @Input({ required: true }) page!: Pick<RecordPage<object>, 'readAgain'>;
  @Input({ required: true }) line!: Line;
  @Input({ required: true }) fields!: Fields<Line>;
  @Input({ required: true }) saveField!: SaveField<Line>;
  @Input() readonly = false;
  /** What is said when a field is stored. */
  @Input() toast = 'DIALOG.SUCCESSFULLY_SAVED';
  /** A field is on its way; whether it got there. */
  @Output() sends = new EventEmitter<Promise<boolean>>();
  /** As it was read last. */
  private stored!: Line;

  override get canWrite(): boolean {
    return !this.readonly;
  }
  protected async load() {
    return { item: this.line };
  }
  /** The page has read its lines again: what is typed and not stored yet stays. */
  ngOnChanges({ line }: SimpleChanges) {
    if (!line) return;
    this.stored = { ...this.line };
    this.renew(this.line);
  }
  override async mustBeOpen(look?: (line: Line, sections: object) => boolean): Promise<void> {
    const { losses } = this.dialogCtrl;
    this.api.clearCache();
    await this.page.readAgain();
    if (this.destroyRef.destroyed) this.tellLost(this.edits()); // a colleague has deleted the line
    if (this.readonly || this.destroyRef.destroyed) throw this.tooLate(losses);
    look?.(this.stored, {});
  }
  override write(writing: Promise<boolean>): Promise<boolean> {
    this.sends.emit(writing);
    return super.write(writing);
  }
  send(change: FieldChange) {
    return this.patch(change, () => this.saveField(this.line, change.fieldName as keyof Line & string), this.toast);
  }
}
