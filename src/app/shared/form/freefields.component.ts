import { Component, EventEmitter, Input, OnChanges, Output, inject } from '@angular/core';
import { BasicService, FreeFieldDefinition } from '../../core/basic.service';
import { Field, FieldChange, Fields, isComplete } from './field';
import { FormComponent } from './form.component';
import { FreeFieldHost, canEdit, isFFdisplayed, isFFreq } from './free-field-rules';

type Values = Record<string, any>;

const kinds: Record<string, Field<Values>['kind']> = {
  number: 'number',
  string: 'text',
  string_small: 'text',
  text: 'area',
  select: 'select',
  datetime: 'date-time',
  date: 'date',
  time: 'duration',
};

/** The rows of a customer's own fields, also for a page that must know whether they are complete while they don't show. */
export const freeFieldRows =
  (definitions: FreeFieldDefinition[], host: FreeFieldHost, basic: BasicService) =>
  (item: Values): Field<Values>[] =>
    definitions.map((definition) => ({
      key: definition.field ?? definition.name,
      label: definition.description,
      named: true,
      kind: kinds[definition.type] ?? 'label',
      unit: definition.type === 'number' ? definition.unit : undefined,
      signed: true,
      readonly: !canEdit(definition),
      required: isFFreq(definition, host),
      hidden: !isFFdisplayed(definition, host, item),
      options: basic.getSelects(definition.name).map(({ value }) => ({ id: value, label: value })),
    }));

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
  @Input() item: Values = {};
  @Output() getItem = new EventEmitter<FieldChange>();
  fields: Fields<Values> = [];

  ngOnChanges() {
    this.fields = freeFieldRows(this.freeFields, this, this.basic);
  }
  get isAllFieldsValid(): boolean {
    return this.readonly || isComplete(this.fields, this.item);
  }
}
