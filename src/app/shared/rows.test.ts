/*
 * Checks that `recognize` hands the keys of an earlier reading on to the rows of a later one and
 * puts them back in their former order. The cases of the table go through `stands`, which writes
 * the resulting list as a string of letters; the last test runs thousands of rows against the
 * clock.
 */
import { keyOf, recognize } from './rows';

type Row = Record<string, unknown>;
/** Each former row is called by its letter, a new one "+". */
const stands = (before: Row[], now: Row[]) => {
  // Must come before `recognize`: the former rows get their keys here, and a recognized row is
  // then found under the same one. There are letters for four former rows.
  const letters = new Map(before.map((row, i) => [keyOf(row), 'abcd'[i]]));
  recognize({ now }, { now: before });
  return now.map((row) => letters.get(keyOf(row)) ?? '+').join('');
};

// In the second case ids 4, 3, 1 follow 1, 2, 3. Rows 3 and 1 are found again and share their two
// places in the former order, so the list becomes 4, 1, 3: "+ac".
it.each<[string, before: Row[], now: Row[], stands: string]>([
  ['in another order', [{ id: 1 }, { id: 2 }, { id: 3 }], [{ id: '3' }, { id: '1' }, { id: '2' }], 'abc'],
  ['a new one on top, one gone', [{ id: 1 }, { id: 2 }, { id: 3 }], [{ id: 4 }, { id: 3 }, { id: 1 }], '+ac'],
  ['of one part twice', [{ sp_id: 1, line_id: 7 }], [{ sp_id: 1, line_id: 8 }, { sp_id: 1, line_id: 7 }], '+a'], // prettier-ignore
  ['with another part on it', [{ sp_id: 1, line_id: 7 }, { sp_id: 2, line_id: 8 }], [{ sp_id: 2, line_id: 8 }, { sp_id: 3, line_id: 7 }], 'ab'], // prettier-ignore
  ['another line that says the same', [{ id: 1, name: 'Hose' }], [{ id: 2, name: 'Hose' }], '+'],
  ['another one in its place, of the same record', [{ record_id: 5, id: 1 }], [{ record_id: 5, id: 2 }], '+'],
  [
    'without an id, and with an age',
    [{ level: 1, by: 'Ann', age: 1 }, { level: 2, by: 'Bob', age: 2 }], // prettier-ignore
    [{ level: 2, by: 'Bob', age: 31 }, { level: 3, by: 'Eve', age: 33 }, { level: 1, by: 'Tom', age: 32 }], // prettier-ignore
    'a+b',
  ],
  [
    'the latest ones of many',
    [{ time: 3, is: 'ok' }, { time: 2, is: 'ok' }, { time: 1, is: 'ok' }], // prettier-ignore
    [{ time: 4, is: 'ok' }, { time: 3, is: 'ok' }, { time: 2, is: 'ok' }], // prettier-ignore
    'cab',
  ],
  ['that wait for their id', [{ id: 1 }, { name: 'Hose' }], [{ name: 'Hose' }, { id: 1 }], 'ab'],
])('rows of a new reading are recognized: %s', (_, before, now, expected) => {
  expect(stands(before, now)).toBe(expected);
});

it('thousands of rows without ids hold nobody up', () => {
  // With `age` 0 all ages are 0, with 1 they run from 1 to 5000, and `value` repeats after seven
  // rows. Just `time` differs from row to row in both readings, so the rows are matched by it.
  const points = (age: number) => Array.from({ length: 5000 }, (_, i) => ({ time: `${i}:00`, value: i % 7, age: age && age + i }));
  const [now, later] = [points(0), points(1)];
  const begin = performance.now();
  // Two cases share the time limit: first rows that are equal, then rows whose age has changed in
  // each.
  recognize(now, points(0));
  recognize(later, now);
  expect(performance.now() - begin).toBeLessThan(1000); // each with each would take minutes
  expect(later.map(keyOf)).toEqual(now.map(keyOf));
});
