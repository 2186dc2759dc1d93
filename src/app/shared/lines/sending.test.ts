import { NewLines } from './sending';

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
