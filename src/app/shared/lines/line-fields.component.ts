import { Component, Input, OnChanges, SimpleChanges } from '@angular/core';
import { FieldChange, Fields, FormComponent } from '../form/form.component';
import { RecordPage } from '../page/record-page';

/** Sends one field of a line. */
export type SaveField<Line> = (line: Line, field: keyof Line & string) => Promise<unknown>;

/**
 * Fields of one line that are saved as they are edited, while other lines can be edited too: each is a small record of its own.
 */
@Component({
  selector: 'app-line-fields',
  imports: [FormComponent],
  template: ` <app-form [fields]="fields" [item]="line" [readonly]="readonly" (changed)="send($event)" /> `,
})
export class LineFieldsComponent<Line extends object> extends RecordPage<Line> implements OnChanges {
  @Input({ required: true }) line!: Line;
  @Input({ required: true }) fields!: Fields<Line>;
  @Input({ required: true }) saveField!: SaveField<Line>;
  @Input() readonly = false;
  /** What is said when a field is stored. */
  @Input() toast = 'DIALOG.SUCCESSFULLY_SAVED';

  override get canWrite(): boolean {
    return !this.readonly;
  }
  protected async load() {
    return { item: this.line };
  }
  /** The page has read its lines again: what is typed and not stored yet stays. */
  ngOnChanges({ line }: SimpleChanges) {
    if (line) this.renew(this.line);
  }
  send(change: FieldChange) {
    return this.patch(change, () => this.saveField(this.line, change.fieldName as keyof Line & string), this.toast);
  }
}
