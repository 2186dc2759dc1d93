/*
 * Checks through `sendEach` which replies count as stored: with an id or `rowCount` of 0 the row
 * stays and an error is thrown.
 */
import { sendEach } from './sending';

it.each([
  [{ data: { id: 7 } }, []],
  [{ data: { user: 'E002' } }, []],
  [null, []],
  [{ data: { id: 0 } }, ['row']],
  [{ rowCount: 0 }, ['row']],
])('a row that the server answers with %j leaves the list only when it is stored', async (reply, left) => {
  const rows = ['row'];
  const outcome = await sendEach(rows, rows, async () => reply).catch((e) => e.message);
  expect([outcome, rows]).toEqual([left.length ? 'DIALOG.NOTHING_SAVED' : undefined, left]);
});
