/*
 * Pins down in tables of cases how texts and values are compared, recognised and judged complete.
 * Each row gives the input and the expected answer.
 */
import { isLabelOf } from '../core/labels';
import { isKept } from '../core/same';
import { isComplete } from './form/field';
import { isMarkup } from './values';

// A lone `<` is not enough: "a <b and b> a" has neither a closing tag nor a line break, and null
// is tested as the text "null".
it.each([
  ['<p>Belt <b>slips</b></p>', true],
  ['one<br>two', true],
  ['p<5 bar, then <max', false],
  ['a <b and b> a', false],
  [null, false],
])('%s is markup: %s', (text, markup) => {
  expect(isMarkup(text)).toBe(markup);
});

// The code must end where the label's code ends, so "P 101" doesn't fit "P 1011 Feed pump", and an
// empty code fits nothing here.
it.each([
  ['P 101 Feed pump', 'P 101', true],
  ['P 101', 'P 101', true],
  ['P 1011 Feed pump', 'P 101', false],
  ['P 101 Feed pump', '', false],
])('"%s" is the label of "%s": %s', (label, code, fits) => {
  expect(isLabelOf(label, code)).toBe(fits);
});

// Case, repeated blanks, line endings and number format may differ, but leading zeros and a blank
// inside a code count.
it.each([
  ['SP-10 A', 'sp-10  a', true],
  ['Leaks\r\nagain', 'Leaks\nagain ', true],
  ['0000-00-00', '', true],
  ['3.00', 3, true],
  ['007', '7', false],
  ['SP-11', 'SP-10', false],
  ['SP-1 0', 'SP-10', false],
])('"%s" may be kept of "%s": %s', (stored, sent, kept) => {
  expect(isKept(stored, sent)).toBe(kept);
});

it.each([
  [{ id: 5, name: '' }, true],
  [{ id: 0, name: 'Nobody' }, true],
  [{ id: 0, name: '' }, false],
  [{ id: '0', name: null }, false],
  [{ id: 5, time: '0000-00-00 00:00:00' }, false],
  [{ id: 5, count: 0 }, true],
])('%j has all that is required: %s', (item, complete) => {
  // Turns each key but `id` into a field. The name field also points to the record's `id`, so id 5
  // passes with an empty name.
  const fields = Object.keys(item).flatMap((key) => (key === 'id' ? [] : [{ key, id: key === 'name' ? 'id' : undefined, label: key }]));
  expect(
    isComplete<any>(
      fields.map((field) => ({ ...field, required: true })),
      item,
    ),
  ).toBe(complete);
});
