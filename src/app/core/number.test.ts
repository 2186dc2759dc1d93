/*
 * Checks how typed and stored numbers are read and written under each page language, which both
 * functions take from the document's lang attribute.
 */
import { numberIn, writtenNumber } from './number';

afterEach(() => (document.documentElement.lang = ''));

// A row without a third value expects the same in both languages; toEqual counts NaN as equal to
// NaN.
it.each([
  // typed, meant in English, and in German where that differs
  ['8.5', 8.5],
  ['8,5', 8.5],
  ['8,', 8],
  ['-0,125', -0.125],
  ['1,250', NaN, 1.25],
  ['1.250', 1.25, NaN],
  ['1250,500', 1250.5],
  ['1.250,50', NaN],
  [' ', null],
  ['12 h', NaN],
  ['-', NaN],
])('"%s" is %d', (typed, english, german: number | null = english) => {
  // Object.assign returns the element, which is truthy, so the call after && runs once the
  // language is set.
  const inLanguage = (lang: string) => Object.assign(document.documentElement, { lang }) && numberIn(typed);
  expect([inLanguage('en'), inLanguage('de')]).toEqual([english, german]);
});

it.each([
  ['12.500', '12.5', '12,5'],
  [-0.125, '-0.125', '-0,125'],
  [null, '', ''],
])('the stored %s shows as "%s", in German as "%s"', (stored, english, german) => {
  const inLanguage = (lang: string) => Object.assign(document.documentElement, { lang }) && writtenNumber(stored);
  expect([inLanguage('en'), inLanguage('de')]).toEqual([english, german]);
});
