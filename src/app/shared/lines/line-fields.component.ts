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
  template: `
    <app-form [fields]="fields" [item]="line" [readonly]="readonly" (changed)="$event.typed || send($event)" (focusout)="sendTyped()" />
  `,
})
export class LineFieldsComponent<Line extends object> extends RecordPage<Line> implements OnChanges {
  @Input({ required: true }) line!: Line;
  @Input({ required: true }) fields!: Fields<Line>;
  @Input({ required: true }) saveField!: SaveField<Line>;
  @Input() readonly = false;
  private sending = new Map<string, unknown>();

  protected async load() {
    return { item: this.line };
  }
  /** The page has read its lines again: what is typed and not stored yet stays. */
  ngOnChanges({ line }: SimpleChanges) {
    if (!line) return;
    const typed = this.edits();
    this.take(this.line);
    Object.assign(this.line, typed);
  }
  /** Typed text goes when its field is left, and again each time until the server has it. */
  sendTyped() {
    for (const [fieldName, fieldValue] of Object.entries(this.edits())) {
      if (this.sending.get(fieldName) !== fieldValue) this.send({ fieldName, fieldValue, before: { [fieldName]: '' }, typed: true });
    }
  }
  async send(change: FieldChange) {
    const { fieldName, fieldValue } = change;
    this.sending.set(fieldName, fieldValue);
    await this.patch(change, () => this.saveField(this.line, fieldName as keyof Line & string), 'DIALOG.SUCCESSFULLY_SAVED');
    this.sending.delete(fieldName);
  }
}
