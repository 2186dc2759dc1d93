/*
 * Checks the arithmetic of durations without a dialog: what is proposed from a work order's times,
 * what a tap on an arrow does, and how typed text is corrected.
 */
import { checkedHours, checkedMinutes, proposed, stepped } from './duration';

/**
 * Handed to `proposed` so that the results don't depend on the clock.
 */
const now = new Date('2026-03-10T12:00:00');
// Corrective work counts from the failure, not the start: 8 March 08:45 to 10 March 12:00 is
// 51:15.
it.each([
  ['the value at hand', { field: 'wo_downtime', current_value: '02:30' }, '02:30'],
  [
    'a failure',
    { field: 'wo_downtime', wo_type: 'CORR', wo_failure_time: '2026-03-08 08:45:00', wo_start_time: '2026-03-10 11:00:00' },
    '51:15',
  ],
  ['planned work', { field: 'wo_prod_losses', wo_last_start_time: '2026-03-10 11:20:00', wo_start_time: '2026-03-01 08:00:00' }, '00:40'],
  ['a start that lies ahead', { field: 'wo_downtime', wo_creation_time: '2026-03-11 08:00:00' }, '00:00'],
  [
    'planned times',
    { field: 'wo_allocated_hour', wo_schedule_time: '2026-03-10 08:00:00', wo_target_time: '2026-03-10 17:30:00' },
    '09:30',
  ],
  ['no target', { field: 'wo_allocated_hour', wo_schedule_time: '2026-03-10 08:00:00' }, ':'],
  ['a field of the customer', { field: { name: 'wo_ff_1' } }, ':'],
])('proposes a duration from %s', (_, request, expected) => {
  const { hours, minutes } = proposed(request, now);
  expect(`${hours}:${minutes}`).toBe(expected);
});

// Minutes carry upwards but never borrow an hour: 05:00 stays as it is.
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
  // The last two digits count, and a tens digit above 5 becomes 0: '123' gives '23', '75' gives
  // '05'.
  expect(['7', '75', '123', '1a', '', '1234'].map(checkedMinutes)).toEqual(['07', '05', '23', '00', '', '34']);
  expect(['5', '130', '-1', '005'].map(checkedHours)).toEqual(['05', '130', '00', '05']);
});
