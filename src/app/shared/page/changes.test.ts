import { changedByOthers } from './changes';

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
  expect(changedByOthers(now, { rows: [row] }, mine, shows)).toBe(changed);
});
