/*
 * Turns definitions of extra fields into the fields of a generic form and passes the form's
 * changes on to the host. The list is rebuilt whenever an input is set anew, while visibility and
 * choices are functions that the form can call later. The host asks `isAllFieldsValid` before it
 * stores the record.
 */
import { Component, EventEmitter, Input, OnChanges, Output, inject } from '@angular/core';
import { BasicService, FreeFieldDefinition } from '../core/basic.service';
import { Field, FieldChange, FormComponent, isComplete } from './form.component';
import { canEdit, isFFdisplayed, isFFreq } from './free-field-rules';

const kinds: Record<string, Field['kind']> = {
  number: 'number',
  string: 'text',
  string_small: 'text',
  text: 'area',
  select: 'select',
  datetime: 'date-time',
  date: 'date',
  time: 'duration',
};

/** The fields that the customer added to a kind of record. */
@Component({
  selector: 'app-freefields',
  imports: [FormComponent],
  template: `<app-form [fields]="fields" [item]="item" [readonly]="readonly" (changed)="getItem.emit($event)" />`,
})
export class FreefieldsComponent implements OnChanges {
  private basic = inject(BasicService);
  /** "wo" matches status lists against the work order's type; "eng_mp_task" hides what is empty. */
  @Input() type = '';
  @Input() wo_type_code = '';
  @Input() readonly = false;
  @Input() freeFields: FreeFieldDefinition[] = [];
  @Input() item: Record<string, any> = {};
  @Output() getItem = new EventEmitter<FieldChange>();
  fields: Field[] = [];

  ngOnChanges() {
    // A type that `kinds` doesn't list becomes a label.
    this.fields = this.freeFields.map((definition) => ({
      key: definition.name,
      label: definition.description,
      kind: kinds[definition.type] ?? 'label',
      unit: definition.type === 'number' ? definition.unit : undefined,
      signed: true,
      readonly: !canEdit(definition),
      required: isFFreq(definition, this),
      // Takes the record as an argument, since a value changed inside `item` doesn't trigger
      // `ngOnChanges`.
      hidden: (item) => !isFFdisplayed(definition, this, item),
      // The text of a choice is its id too, so that text is what identifies it.
      options: () => this.basic.getSelects(definition.name).map(({ value }) => ({ id: value, label: value })),
    }));
  }

  get isAllFieldsValid(): boolean {
    return this.readonly || isComplete(this.fields, this.item);
  }
}
