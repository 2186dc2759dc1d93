/*
 * Wraps a single date or time in a one-row form by handing itself over as the record. The form
 * writes the choice into `value`, and its change event then passes that on as a string, '' for
 * null.
 */
import { Component, EventEmitter, Input, OnChanges, Output } from '@angular/core';
import type { Field } from './field';
import { FormComponent } from './form.component';

/** One date as a row of its own, for pages that are no plain form. */
@Component({
  selector: 'app-datetime',
  imports: [FormComponent],
  template: `<app-form [fields]="[field]" [item]="this" [readonly]="readonly" (changed)="valueChange.emit(value ?? '')" />`,
})
export class DatetimeComponent implements OnChanges {
  @Input() label = '';
  @Input() value: string | null = null;
  @Input() presentation: 'date-time' | 'date' | 'time' = 'date-time';
  @Input() readonly = false;
  @Input() required = false;
  @Input() laterThanNow = false;
  @Output() valueChange = new EventEmitter<string>();
  field!: Field<DatetimeComponent>;

  /**
   * Angular calls this only when a bound input changes, so one must be bound for `field` to exist.
   */
  ngOnChanges() {
    const { label, presentation: kind, required, laterThanNow } = this;
    this.field = { key: 'value', label, kind, required, laterThanNow };
  }
}
