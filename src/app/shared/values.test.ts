import { isMarkup } from './values';

it.each([
  ['<p>Belt <b>slips</b></p>', true],
  ['Pump &amp; motor', true],
  ['one<br>two', true],
  ['p<5 bar, then <max', false],
  ['A & B; C', false],
  [null, false],
])('%s is markup: %s', (text, markup) => {
  expect(isMarkup(text)).toBe(markup);
});
