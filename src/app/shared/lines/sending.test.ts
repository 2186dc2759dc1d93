import { NewLines, isSame } from './sending';

it.each([
  [{ data: { id: 7 } }, 7],
  [{ data: { user: 'E002' } }, undefined],
  [null, undefined],
  [{ data: { id: 0 } }, 'DIALOG.NOTHING_SAVED'],
  [{ rowCount: 0 }, 'DIALOG.NOTHING_SAVED'],
])('a new line that the server answers with %j: %s', async (reply, outcome) => {
  const lines = new NewLines<{ id?: number }>({ key: 'id', same: [], shown: () => [], read: async () => [] });
  const added = await lines.add({}, async () => reply).catch((e) => e.message);
  expect(added).toBe(outcome);
});

it.each([
  [{ part: '5', quantity: 2 }, true],
  [{ part: 5, quantity: 3 }, false],
  [{ part: 6, quantity: 2 }, false],
])('the line sent before, part 5 and quantity 2, is %j: %s', (stored, same) => {
  expect(isSame<{ part: unknown; quantity: number }>(stored, { part: 5, quantity: 2 }, ['part', 'quantity'])).toBe(same);
});
