import { inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import type { Field } from '../form/field';
import { freeFieldRows } from '../form/freefields.component';

interface Options {
  /** What the record calls them, where the definitions have other names. */
  nameOf?: (name: string) => string;
  /** Those can be entered, too, that are read-only elsewhere. */
  areOpen?: boolean;
  /** 'marked': the record can be saved without those that are required, and those of other types are headings. */
  required?: 'marked';
}

/** The fields that the customer has added to a kind of record, as rows of a card. To be called where `inject` works. */
export function freeFields(module: string, { nameOf = (name) => name, areOpen, required }: Options = {}) {
  const basic = inject(BasicService);
  const definitions = basic.getFreefields(module).map(({ readonly, ...definition }) => ({
    ...definition,
    field: nameOf(definition.name),
    readonly: areOpen ? 0 : readonly,
  }));
  const rows = freeFieldRows(definitions, { type: '', wo_type_code: '', readonly: false }, basic);
  return (item: object): Field<any>[] =>
    rows(item).map((row, i) => ({
      ...row,
      kind: row.kind === 'label' && !required ? 'text' : row.kind,
      unit: definitions[i].unit,
      required: row.required && (required ?? true),
    }));
}
