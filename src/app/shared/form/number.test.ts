/*
 * Pins down how typed text becomes a number where languages separate thousands differently, and
 * that written numbers can be read back. Each language is passed in, so the page's own doesn't
 * matter.
 */
import { meaningsOf, numberIn, writtenNumber } from './number';

it.each([
  // typed, meant in English, and in German where that differs
  ['8.5', 8.5],
  ['8,5', 8.5],
  ['8,', 8],
  [',5', 0.5],
  ['-0,25', -0.25],
  ['12,345', 12345, 12.345],
  ['12.345', 12.345, NaN], // twelve thousand, or twelve?
  ['0,125', 0.125],
  ['1234,567', 1234.567],
  ['12,500.00', 12500],
  ['1.234,5', 1234.5],
  ['1,234,567', 1234567],
  ['-12.345.678', -12345678],
  ['12 500', 12500],
  ['1\u202f250,000', 1250],
  ["1'250’000.5", 1250000.5],
  ['１２，５', 12.5],
  ['−5', -5],
  [' ', null],
  ['12345 h', NaN],
  ['1-2', NaN],
  ['3 m3', NaN],
  ['1 2', NaN],
  ['1,2,3', NaN],
  ['1.234.5', NaN],
  ['1,234.567,8', NaN],
  ['1e5', NaN],
  ['-', NaN],
])('"%s" is %d', (typed, english, german: number | null = english) => {
  // Rows of two expect the same in German; "12,345" has a third value, as a comma groups thousands
  // in English only.
  expect([numberIn(typed, 'en'), numberIn(typed, 'de')]).toEqual([english, german]);
});

it('only its writer knows what a single point before three digits means, where it also stands between thousands', () => {
  for (const language of ['de', 'es', 'id', 'vi']) expect(meaningsOf('-1.500', language), language).toEqual([-1500, -1.5]);
  for (const language of ['en', 'fr', 'th', 'zh-CN']) expect(meaningsOf('1.500', language), language).toEqual([1.5]);
  // A whole number leaves only 1500. "0.125" and "1.5000" can't be grouped: one starts with zero,
  // the other has four digits after the point.
  expect([meaningsOf('1.500', 'de', true), meaningsOf('0.125', 'de'), meaningsOf('1.5000', 'de')]).toEqual([[1500], [0.125], [1.5]]);
});

it('a written number is read again, and one without decimals in its only way', () => {
  for (const language of ['en', 'de', 'fr']) expect(numberIn(writtenNumber(-12345.5, language), language)).toBe(-12345.5);
  // The flag settles "1.000" but rounds nothing: "1.5" stays 1.5.
  expect([numberIn('1.000', 'de', true), numberIn('1.5', 'de', true)]).toEqual([1000, 1.5]);
});
