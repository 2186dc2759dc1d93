import { Component, Input, OnChanges, SimpleChanges } from '@angular/core';
import type { FieldChange, Fields } from '../form/field';
import { FormComponent } from '../form/form.component';
import { RecordForm } from '../page/record-form';

/** Sends one field of a line. */
export type SaveField<Line> = (line: Line, field: keyof Line & string) => Promise<unknown>;

/**
 * Fields of one line that are saved as they are edited, while other lines can be edited too: each is a small record of its own,
 * which the page reads.
 */
@Component({
  selector: 'app-line-fields',
  imports: [FormComponent],
  template: ` <app-form [fields]="fields" [item]="line" [readonly]="readonly" (changed)="send($event)" /> `,
})
export class LineFieldsComponent<Line extends object> extends RecordForm<Line> implements OnChanges {
  @Input({ required: true }) line!: Line;
  @Input({ required: true }) fields!: Fields<Line>;
  @Input({ required: true }) saveField!: SaveField<Line>;
  @Input() readonly = false;
  /** What is said when a field is stored. */
  @Input() toast = 'DIALOG.SUCCESSFULLY_SAVED';

  get canWrite(): boolean {
    return !this.readonly;
  }
  ngOnChanges({ line }: SimpleChanges) {
    if (line) this.receive(this.line);
  }
  send(change: FieldChange) {
    const entered = Object.fromEntries(change.fields.map((field) => [field, this.line[field as keyof Line]]));
    return this.patch(change, () => this.saveField({ ...this.line, ...entered }, change.fieldName as keyof Line & string), this.toast);
  }
}
