/*
 * Checks with tables of cases when a customer's own field shows, is required and can be changed. A
 * case lays a few properties over one plain text field and hands it to the rule.
 */
import { FreeFieldDefinition } from '../../core/basic.service';
import { canEdit, isFFdisplayed, isFFreq } from './free-field-rules';

const field = (more: object) => ({ name: 'ff', description: 'Shift', type: 'text', ...more }) as FreeFieldDefinition;

// 'CORR' shows on "mr" although the host's code is empty: `Number('CORR')` is NaN, so not off,
// whereas null becomes 0 and hides the field.
it.each([
  [{}, 'wo', 'PREV', true],
  [{ status: '' }, 'wo', 'PREV', false],
  [{ status: null }, 'mr', '', false],
  [{ status: '1' }, 'wo', 'PREV', true],
  [{ status: 'CORR,PREV' }, 'wo', 'PREV', true],
  [{ status: 'CORR' }, 'wo', 'PREV', false],
  [{ status: 'CORR' }, 'mr', '', true],
])('%j on "%s" of type "%s": shown %s', (more, type, wo_type_code, shown) => {
  expect(isFFdisplayed(field(more), { type, wo_type_code, readonly: false }, {})).toBe(shown);
});

// Only the "mr" case gives a fourth value; the rest run as "wo".
it.each([
  [{}, '', false],
  [{ required: 1 }, '', true],
  [{ required: '1,start' }, 'PREV', true],
  [{ required: '1,start' }, '', 'marked', 'mr'],
  [{ required: 'CORR' }, 'CORR', true],
  [{ required: 'CORR' }, 'PREV', false],
])('%j on type "%s": required %s', (more, wo_type_code, required, type = 'wo') => {
  expect(isFFreq(field(more), { type, wo_type_code, readonly: false })).toBe(required);
});

it('locks a field unless it says otherwise', () => {
  // '' and null become 0 and open the field; undefined becomes NaN, which locks it.
  expect([0, '0', '', null, 1, '1', true, undefined].map((readonly) => canEdit(field({ readonly })))).toEqual([
    true,
    true,
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
});
