import { Field, isComplete } from '../../shared/form/field';
import { oeeField } from './oee-fields';
import { OeeFieldDefinition, OeeRecord } from './oee.service';

const required = { required: 1 };
const readonly = { readonly: 1 };
const choices = [{ value: 'Line 1' }];

const cases: [type: string, more: Partial<OeeFieldDefinition>, value: string, row: Partial<Field<OeeRecord>>, canSave: boolean][] = [
  ['text', required, '', { required: true, readonly: false }, false],
  ['text', required, '0', { required: true }, true],
  ['number', { unit: 'pc' }, '', { kind: 'number', signed: true, unit: 'pc' }, true],
  ['number', { ...required, ...readonly }, '', { readonly: true }, true], // nobody could enter it
  ['tel', {}, '', { inputmode: 'tel' }, true],
  ['select', required, '', { kind: 'select', required: 'marked', options: [{ id: 'Line 1', label: 'Line 1' }] }, true],
  ['select', { unit: 'A' }, '16', { text: '16 A' }, true],
  ['date', required, '', { kind: 'date' }, true],
  ['time', readonly, '', { kind: 'time', readonly: true }, true],
];

it.each(cases)('a definition of type "%s" with %o gives "%s" a row %o', (type, more, value, row, canSave) => {
  const item = Object.assign(new OeeRecord(), { oee_07: value });
  const field = oeeField({ name: 'oee_07', description: 'Value', type, required: 0, readonly: 0, unit: '', ...more }, item, choices);
  expect(field).toMatchObject({ key: 'oee_07', label: 'Value', named: true, ...row });
  expect(isComplete([field], item)).toBe(canSave);
});
