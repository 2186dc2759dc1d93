import { PagedList } from './paged-list';

const all = Array.from({ length: 45 }, (_, i) => ({ wo_id: i, wo_name: 'Oil' }));
const page = (p: number, size: number) => all.slice((p - 1) * size, p * size);

it.each([
  ['as long as asked for', 30, (p: number) => ({ items: page(p, 30), itemsPerPage: 30 })],
  ['shorter, as it tells', 30, (p: number) => ({ items: page(p, 20), itemsPerPage: 20 })],
  ['shorter, and how many there are', 30, (p: number) => ({ items: page(p, 20), totalItems: 45 })],
  ['as long as it likes', 1, (p: number) => ({ items: page(p, 7), itemsPerPage: 30 })],
  ['all of them each time', 30, () => ({ items: all })],
  ['all of them each time, as many as fill a page', 45, () => ({ items: all, itemsPerPage: 45 })],
  ['the whole list, and tells a size', Infinity, () => ({ items: all, itemsPerPage: 30 })],
])('each row stands there once, and the list ends, where the server gives pages %s', async (_, size, reply) => {
  const list = new PagedList(
    async ({ p }) => ({ data: { ...reply(p), items: reply(p).items.map((row) => ({ ...row, age: Math.random() })) } }),
    size,
  );
  await list.initializeList();
  for (let scroll = 0; scroll < 9 && list.haveMore; scroll++) await list.infiniteList();
  expect(list.items.map(({ wo_id }) => wo_id)).toEqual(all.map(({ wo_id }) => wo_id));
  expect(list.haveMore).toBe(false);
  await list.doRefresh();
  expect(list.items).toHaveLength(45);
});
