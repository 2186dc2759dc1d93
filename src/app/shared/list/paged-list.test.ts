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
  let reads = 0;
  const list = new PagedList(
    async ({ p }) => ({ data: { ...reply(p), items: reply(p).items.map((row) => ({ ...row, age: Math.random(), read: reads++ })) } }),
    size,
  );
  await list.initializeList();
  for (let scroll = 0; scroll < 9 && list.haveMore; scroll++) await list.infiniteList();
  expect(list.items.map(({ wo_id }) => wo_id)).toEqual(all.map(({ wo_id }) => wo_id));
  expect(list.haveMore).toBe(false);
  await list.doRefresh();
  expect(list.items).toHaveLength(45);
});

const files = (...ids: number[]) => ({ asset_code: 'L1', tasks: [{ task_id: 1, attachments: ids.map((id) => ({ id })) }] });
const said = (text: string) => ({ text, time: '2025-03-03 08:00' });
it.each<[string, pages: object[][], rows: object[]]>([
  ['a machine with more files', [[files(1, 2)], [files(3)]], [files(1, 2), files(3)]],
  ['a code like the one before', [[{ code: '4.1' }], [{ code: '4.2' }]], [{ code: '4.1' }, { code: '4.2' }]],
  ['one row more, without ids', [[said('Oil')], [said('Belt')]], [said('Oil'), said('Belt')]],
  ['what was said twice, and without ids', [[said('Oil'), said('Oil')], [said('Belt')]], [said('Oil'), said('Oil'), said('Belt')]],
  [
    'what has moved there since',
    [
      [said('Oil'), said('Belt')],
      [said('Belt'), said('Seal')],
    ],
    [said('Oil'), said('Belt'), said('Seal')],
  ],
])('the next page brings %s', async (_, pages, rows) => {
  const list = new PagedList(async ({ p }) => {
    const items = (pages[p - 1] ?? []).map((row) => ({ ...row, age: Math.random() }));
    return { data: { items } };
  }, 1);
  await list.initializeList();
  while (list.haveMore) await list.infiniteList();
  expect(list.items).toMatchObject(rows);
});
