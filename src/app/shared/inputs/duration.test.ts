/*
 * Checks the arithmetic behind the duration modal: what it proposes, what its arrows do, and how
 * typed parts are shown and stored.
 */
import { isDuration, proposed, stepped, tidied, written } from './duration';

it('the value at hand comes before a proposal', () => {
  const between: [string] = ['2026-03-10 11:00:00'];
  expect(proposed({ current_value: '02:30', between })).toEqual({ hours: '02', minutes: '30' });
  expect(proposed({ current_value: '' })).toEqual({ hours: '', minutes: '' });
  // 95 minutes lie between, so 01:35. The current time is passed in to keep the result fixed.
  expect(proposed({ between }, new Date('2026-03-10 12:35:00'))).toEqual({ hours: '01', minutes: '35' });
  // With an end given, the current time plays no part.
  expect(proposed({ between: ['2026-03-10 11:00:00', '2026-03-10 11:05:00'] })).toEqual({ hours: '00', minutes: '05' });
});

it.each([
  ['05:59', 'minutes', 1, '6:00'],
  [':59', 'minutes', 1, '1:00'],
  ['05:58', 'minutes', 1, '05:59'],
  ['05:00', 'minutes', -1, '05:00'],
  [':', 'hours', 1, '01:00'],
  ['1.5:', 'hours', 1, '02:00'],
  ['00:10', 'hours', -1, '00:10'],
] as const)('%s, %s by %i: %s', (from, part, by, expected) => {
  const [hours, minutes] = from.split(':');
  // Joins the values in the order `stepped` writes them, hours first. Its carry leaves the hour
  // unpadded, hence "6:00".
  expect(Object.values(stepped({ hours, minutes }, part, by)).join(':')).toBe(expected);
});

// what is typed, what then stands there, and what is stored
it.each([
  ['2:', '02:', '02:00'],
  [':7', ':07', '00:07'],
  [':', ':', ''],
  ['130:059', '130:59', '130:59'],
  ['1.5:', '1.5:', undefined],
  ['-1:30', '-1:30', undefined],
  ['1:75', '01:75', undefined],
])('%s', (typed, shown, stored) => {
  const [hours, minutes] = typed.split(':');
  const duration = { hours, minutes };
  expect([hours, minutes].map(tidied).join(':')).toBe(shown);
  // Undefined marks what can't be stored, unlike '' for an empty duration. "1:75" is padded to
  // "01:75" and still refused.
  expect(isDuration(duration) ? written(duration) : undefined).toBe(stored);
});
