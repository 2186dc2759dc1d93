/*
 * Runs a PagedList over an array cut into pages of the asked size, and checks both the rows it
 * holds and how many requests that took.
 */
import { PagedList } from './paged-list';

it.each([
  [45, 2],
  [60, 3], // only an empty page tells that the last full one was the last
])('%d rows are read in %d pages as the user scrolls, and again as they stand when he pulls', async (count, pages) => {
  const rows = Array.from({ length: count }, (_, id) => ({ id }));
  const asked: number[] = [];
  const list = new PagedList(async ({ p, itemsPerPage }) => {
    asked.push(p);
    return { data: { items: rows.slice((p - 1) * itemsPerPage, p * itemsPerPage) } };
  });
  await list.initializeList();
  while (list.haveMore) await list.infiniteList();
  expect(list.items).toEqual(rows);
  expect(asked).toHaveLength(pages);
  // Index 40 is on page 2, so refreshing page 1 alone would fail.
  rows[40] = { id: 99 };
  await list.doRefresh();
  expect(list.items).toEqual(rows);
});
