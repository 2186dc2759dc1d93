/*
 * Checks how a configured layout becomes the fields of a disposal line, and which labels are
 * reported as missing before a submission. Each case changes one field of an otherwise valid
 * layout.
 */
import { PageConfiguration } from '../shared/approved-documents/page-configuration';
import { lineFields, missingFields } from './disposal-fields';

/**
 * By default the field is a required, editable text that is switched on and stands on tab 22, the
 * one for lines. `more` comes last and overrides any of this.
 */
const layoutOf = (name: string, more: object = {}) => {
  const field = { name, tab_id: 22, translation_key: `The ${name}`, type: 'text', status: 1, required: 1, readonly: 0, ...more };
  return new PageConfiguration({ buttons: [], tabs: [], fields: [field] });
};

it.each<[string, ReturnType<typeof layoutOf>, object | undefined]>([
  ['the asset', layoutOf('asset_id', { type: 'select_asset' }), { key: 'code', id: 'asset_id', required: true }],
  ['a text', layoutOf('model', { readonly: '1' }), { key: 'model', label: 'The model', readonly: true }],
  ['the text beside an id', layoutOf('cur_user_id'), { key: 'cur_user' }],
  ['yes or no', layoutOf('is_fixed_asset', { required: '0' }), { kind: 'select', required: false }],
  ['a number', layoutOf('price', { type: 'number' }), { key: 'price', kind: 'number' }],
  ['a date', layoutOf('start_date', { type: 'date', tab_id: '22' }), { kind: 'date' }],
  ['a hidden one', layoutOf('model', { status: '0' }), undefined],
  ['one of the head', layoutOf('model', { tab_id: null }), undefined],
  ['an unknown type', layoutOf('photo', { type: 'picture' }), undefined],
])('%s of a line', (_, layout, expected) => {
  // Compares just the properties that a case names, but the length of the list has to agree, so
  // undefined in the table means that no field may come out.
  expect(lineFields(layout)).toMatchObject(expected ? [expected] : []);
});

it.each<[string, object, object, boolean]>([
  ['a required one that is empty', {}, { price: null }, true],
  ['a required one that is 0', {}, { price: 0 }, false],
  ['an optional one', { required: '0' }, {}, false],
  ['one of unknown need', { required: undefined }, {}, false],
  ['a locked one', { readonly: 1 }, {}, false],
  ['one on a tab that is off', { tab_status: 0 }, {}, false],
])('%s holds a submission back or not', (_, configured, line, expected) => {
  // One line is complete and the tested one stands there twice. A single expected label thus also
  // shows that one lacking line is enough and that labels aren't repeated.
  const lines = [{ price: 5 }, line, line] as any;
  expect(missingFields(layoutOf('price', { type: 'number', ...configured }), lines)).toEqual(expected ? ['The price'] : []);
});
