/*
 * Checks that `withLists` puts empty lists and records where a reply has null or nothing, also in
 * each element of a list, and that a reply of null stays null.
 */
import { withLists } from './api';

// Without a `data` field the reply itself is filled, as with "details".
it.each([
  [['lines', 'files'], { data: { lines: null } }, { data: { lines: [], files: [] } }],
  [
    ['steps', 'steps.roles'],
    { data: { steps: [{ roles: null }, {}, { roles: [1] }] } },
    { data: { steps: [{ roles: [] }, { roles: [] }, { roles: [1] }] } },
  ],
  [['chart.values'], { data: {} }, { data: { chart: { values: [] } } }],
  [['details'], { item: 1 }, { item: 1, details: [] }],
  [['conflicts'], null, null],
  [['signature.', 'values.'], { data: { signature: null } }, { data: { signature: {}, values: {} } }],
])('%j stand there, however the server leaves out what is empty', (lists, reply, expected) => {
  expect(withLists<unknown>(reply, lists)).toEqual(expected);
});
