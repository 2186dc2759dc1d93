/*
 * Checks what counts as a change by others when a record is read again. The first table hands
 * plain records to the comparison; the second goes through the states as texts, with a pattern of
 * fields that the step doesn't mind.
 */
import { changesByOthers, changesIn, stateOf } from './changes';

const row = { id: 1, qty: '9.00', result: null, done_by: null };
it.each([
  ['nothing', { rows: [row] }, { rows: [{ ...row }] }, false],
  ['a number written another way', { rows: [row] }, { rows: [{ ...row, qty: 9, result: '' }] }, false],
  ['a colleague changes a row', { rows: [row] }, { rows: [{ ...row, qty: 999 }] }, true],
  ['a colleague adds one', { rows: [row] }, { rows: [row, { id: 2 }] }, true],
  ['a colleague deletes one', { rows: [row] }, { rows: [] }, true],
  ['a colleague signs', { rows: [row] }, { rows: [{ ...row, done_by: 'Tom' }] }, true],
  ['the own answer, with a stamp', { rows: [{ ...row, result: 1 }] }, { rows: [{ ...row, result: '1', done_by: 'Tina' }] }, false],
  ['another answer than the own one', { rows: [{ ...row, result: 1 }] }, { rows: [{ ...row, result: 2, done_by: 'Tom' }] }, true],
  ['the own new row, with its id', { rows: [row, { text: 'Hi' }] }, { rows: [row, { id: 2, text: 'Hi', saved_by: 'Tina' }] }, false],
  ['the own answer, still to be stored', { rows: [{ ...row, result: 1 }] }, { rows: [row] }, false],
  ['the own answer, refused or taken back', { rows: [{ ...row, result: 1 }] }, { rows: [row] }, true, { rows: [row] }],
  ['another field of the row that the user changes', { rows: [{ ...row, result: 1 }] }, { rows: [{ ...row, result: 1, qty: 99 }] }, true],
])('%s', (_, mine, now, changed, shows: object = mine) => {
  // The record as read before is the same in each case, and the page still shows what the user
  // made unless a case says otherwise. In the case "refused or taken back" the server has null as
  // before, but the page no longer shows his 1, so it counts. A list is reported by its own name,
  // not by row or field.
  expect(changesByOthers(now, { rows: [row] }, mine, shows)).toEqual(changed ? ['rows'] : []);
});

it.each([
  ['the status', { wo_status: 9 }, ['wo_status']],
  ['a task', { tasks: [{ remark: 'Loose' }] }, []],
  ['a field of a row that matters', { people: [{ id: 1, hours: 2 }] }, []],
  ['a row that matters', { people: [{ id: 2 }] }, ['people']],
])('a step besides tasks and hours minds %s: %s', (_, change, changes) => {
  // The pattern is tested against field names at any depth: `hours` is dropped inside `people`
  // too, while a new `id` there still counts.
  const before = { wo_status: 5, tasks: [{ remark: '' }], people: [{ id: 1, hours: null }] };
  const [mine, now] = [before, { ...before, ...change }].map((record) => stateOf(record));
  expect(changesIn({ now, before: mine, mine, shows: mine }, /^(tasks|hours)$/)).toEqual(changes);
});
