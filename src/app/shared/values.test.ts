import { isLabelOf } from '../core/labels';
import { isSame } from '../core/same';
import { isMarkup } from './values';

it.each([
  ['<p>Belt <b>slips</b></p>', true],
  ['Pump &amp; motor', true],
  ['one<br>two', true],
  ['p<5 bar, then <max', false],
  ['temp <max or pressure >5 bar', false],
  ['a <b and b> a', false],
  ['<details open>', true],
  ['<video autoplay muted src="x.mp4">', true],
  ['<td noWrap>5</td>', true],
  ['<a href="https://x">x</a>', true],
  ['A & B; C', false],
  ['R&D; 5', false],
  [null, false],
])('%s is markup: %s', (text, markup) => {
  expect(isMarkup(text)).toBe(markup);
});

it.each([
  ['P 101 Feed pump', 'P 101', true],
  ['P 101', 'P 101', true],
  ['P 1011 Feed pump', 'P 101', false],
  ['P 101 Feed pump', '', false],
])('"%s" is the label of "%s": %s', (label, code, fits) => {
  expect(isLabelOf(label, code)).toBe(fits);
});

it.each([
  [{ part: '5', quantity: 2 }, true],
  [{ part: 5, quantity: 3 }, false],
  [{ part: 6, quantity: 2 }, false],
])('the line sent before, part 5 and quantity 2, is %j: %s', (stored, same) => {
  expect(isSame<{ part: unknown; quantity: number }>(stored, { part: 5, quantity: 2 }, ['part', 'quantity'])).toBe(same);
});
