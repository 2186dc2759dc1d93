import { inject } from '@angular/core';
import { BasicService, FreeFieldDefinition } from '../../core/basic.service';
import { covers } from '../values';
import type { Field } from './field';

interface Options {
  /** What the record calls them, where the definitions have other names. */
  nameOf?: (name: string) => string;
  /** The type of the work order that has them: some show, or are required, only with certain types. */
  type_code?: string;
  /** Those can be entered, too, that are read-only elsewhere. */
  areOpen?: boolean;
  /** Those of a type that isn't known take text; elsewhere they are headings. */
  others?: 'text';
  /** 'marked': the record can be saved without those that are required; 'now': without those that are required once work starts. */
  required?: 'marked' | 'now';
}

const kinds: Record<string, Field<any>['kind']> = {
  number: 'number',
  string: 'text',
  string_small: 'text',
  text: 'area',
  select: 'select',
  datetime: 'date-time',
  date: 'date',
  time: 'duration',
};
const AT_START = '1,start';

/** The fields that the customer has added to a kind of record, as rows of a form. To be called where `inject` works. */
export const freeFields = (module: string, options?: Options): Field<any>[] => {
  const basic = inject(BasicService);
  return freeFieldRows(basic.getFreefields(module), basic, options);
};

export function freeFieldRows(definitions: FreeFieldDefinition[], basic: BasicService, options: Options = {}): Field<any>[] {
  const { nameOf = (name) => name, type_code, areOpen, others = 'label', required } = options;
  const isShown = ({ status }: FreeFieldDefinition) => type_code === undefined || status === undefined || covers(status, type_code);
  const isNeeded = (rule: FreeFieldDefinition['required']) => rule === AT_START || covers(rule, type_code ?? '');
  const canWait = (rule: FreeFieldDefinition['required']) => required === 'marked' || (required === 'now' && rule === AT_START);
  return definitions.filter(isShown).map((definition) => ({
    key: nameOf(definition.name),
    label: definition.description,
    named: true,
    kind: kinds[definition.type] ?? others,
    unit: definition.unit,
    signed: true,
    readonly: !areOpen && Number(definition.readonly) !== 0, // one that doesn't say so can't be changed
    required: isNeeded(definition.required) && (canWait(definition.required) ? 'marked' : true),
    options: basic.getSelects(definition.name).map(({ value }) => ({ id: value, label: value })),
  }));
}
