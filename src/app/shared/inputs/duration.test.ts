import { checkedHours, checkedMinutes, proposed, stepped, written } from './duration';

it('the value at hand comes before a proposal', () => {
  const between: [string] = ['2026-03-10 11:00:00'];
  expect(proposed({ field: '', current_value: '02:30', between })).toEqual({ hours: '02', minutes: '30' });
  expect(proposed({ field: '', current_value: '' })).toEqual({ hours: '', minutes: '' });
});

it.each([
  ['05:59', 'minutes', 1, '6:00'],
  [':59', 'minutes', 1, '1:00'],
  ['05:58', 'minutes', 1, '05:59'],
  ['05:00', 'minutes', -1, '05:00'],
  [':', 'hours', 1, '01:00'],
  ['00:10', 'hours', -1, '00:10'],
] as const)('%s, %s by %i: %s', (from, part, by, expected) => {
  const [hours, minutes] = from.split(':');
  expect(Object.values(stepped({ hours, minutes }, part, by)).join(':')).toBe(expected);
});

it('puts right what was typed', () => {
  expect(['7', '75', '123', '1a', '', '1234'].map(checkedMinutes)).toEqual(['07', '05', '23', '00', '', '34']);
  expect(['5', '130', '-1', '005'].map(checkedHours)).toEqual(['05', '130', '00', '05']);
});

it('a part left empty is 00', () => {
  const typed = ['2:', ':7', ':', '130:15'].map((text) => text.split(':'));
  expect(typed.map(([hours, minutes]) => written({ hours, minutes }))).toEqual(['02:00', '00:07', '', '130:15']);
});
