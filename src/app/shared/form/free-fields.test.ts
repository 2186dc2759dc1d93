/*
 * Checks how definitions of a customer's fields become form rows: which are left out, required,
 * only marked, or locked. One definition at a time goes through `freeFieldRows`, and `row` picks
 * its result.
 */
import { BasicService, FreeFieldDefinition } from '../../core/basic.service';
import { freeFieldRows } from './free-fields';

/**
 * `getSelects` is called for each row that shows, whatever its type, so even a text field needs a
 * list here.
 */
const basic = { getSelects: () => [] as object[] } as unknown as BasicService;
const row = (more: object, options?: Parameters<typeof freeFieldRows>[2]) => {
  const definition = { name: 'ff', description: 'Shift', type: 'text', ...more } as FreeFieldDefinition;
  return freeFieldRows([definition], basic, options)[0];
};

// Without a type code nothing is filtered, so 'CORR' shows; with 'PREV' it is left out and `row`
// gives undefined.
it.each([
  [{}, 'PREV', true],
  [{ status: '1' }, 'PREV', true],
  [{ status: 'CORR,PREV' }, 'PREV', true],
  [{ status: 'CORR' }, 'PREV', false],
  [{ status: 'CORR' }, undefined, true],
])('%j on work of type "%s": shown %s', (more, type_code, shown) => {
  expect(!!row(more, { type_code })).toBe(shown);
});

// 'now' lets only '1,start' wait: that becomes 'marked', while a plain 1 stays true.
it.each<[object, Parameters<typeof freeFieldRows>[2], boolean | 'marked']>([
  [{}, {}, false],
  [{ required: 1 }, {}, true],
  [{ required: 1 }, { required: 'marked' }, 'marked'],
  [{ required: 1 }, { required: 'now' }, true],
  [{ required: '1,start' }, {}, true],
  [{ required: '1,start' }, { required: 'now' }, 'marked'],
  [{ required: 'CORR' }, { type_code: 'CORR' }, true],
  [{ required: 'CORR' }, { type_code: 'PREV' }, false],
])('%j with %j: required %s', (more, options, required) => {
  expect(row(more, options).required).toBe(required);
});

it('locks a field unless it says otherwise', () => {
  const isLocked = (readonly: unknown) => row({ readonly }).readonly;
  expect([0, '0', '', null].map(isLocked)).toEqual([false, false, false, false]);
  expect([1, '1', true, undefined].map(isLocked)).toEqual([true, true, true, true]);
});
