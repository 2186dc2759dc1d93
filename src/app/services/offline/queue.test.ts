import { Phone, addPhoto, feedback, field, lost, status, tick } from './phone.testing';
import { Change } from './sync-workorder.service';

let phone: Phone;
beforeEach(() => (phone = new Phone()));

it('an older change never overwrites a newer one', async () => {
  let sync = await phone.start();
  // Two quick changes of one field; the first gets no answer after a while.
  const slow = sync.sendOrQueue(() => new Promise((resolve) => setTimeout(resolve, 20)).then(lost), field('A'));
  await Promise.all([slow, sync.sendOrQueue(async () => 'taken', field('B'))]);
  expect(sync.queue.own('sync_fa').map(({ item }) => 'value' in item && item.value)).toEqual(['A', 'B']);
  // One call for several changes waits when an older change of any of them does.
  expect(await sync.sendOrQueue(async () => 'taken', field('C'), feedback('Seen'))).toBeUndefined();
  expect(sync.nbToSync()).toBe(4);

  // The server refuses the start but takes the pause that followed: the start must not come back with the next run.
  await sync.sendOrQueue(lost, status(5));
  await sync.sendOrQueue(lost, status(4));
  phone.server = () => 401; // the session is over, and with it the run
  await sync.syncAll();
  expect(phone.sent.map(({ body }) => body.value)).toEqual(['A', 'A']); // a field is tried twice
  expect(sync.nbToSync()).toBe(6);
  phone.server = (_, { d = [] }) => (d.some(({ s }: { s: number }) => s === 5) ? 412 : undefined);
  await sync.syncAll();
  expect(sync.lastFailure?.text).toContain('7: No');
  sync = await phone.start();
  expect(sync.nbToSync()).toBe(0);
  expect(phone.sent.flatMap(({ body }) => body.d ?? []).at(-1)).toEqual({ w: 7, s: 4, t: expect.any(String) });
});

it('a full phone keeps nothing half, and what the server has is not sent again', async () => {
  let sync = await phone.start();
  await sync.sendOrQueue(lost, feedback('Belt changed'));
  phone.room = 0;
  await expect(sync.sendOrQueue(lost, status(5))).rejects.toThrow('NOT_STORED');
  expect(sync.nbToSync()).toBe(1);
  await sync.syncAll();
  await sync.syncAll();
  expect(phone.sent).toHaveLength(1);

  // Two changes of one record: the server takes the first, which must not come back with the other.
  phone.room = Infinity;
  await sync.sendOrQueue(lost, feedback('Oil changed'), field(5));
  phone.room = 0;
  phone.server = (path) => (path.endsWith('/7') ? 412 : undefined);
  await sync.syncAll();
  phone.room = Infinity;
  await sync.syncAll();
  sync = await phone.start();
  expect(sync.queue.waiting.map(({ queue }) => queue)).toEqual(['sync_fa']);

  // Later the phone takes a new change, but not what has to be stored along with it.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 25 * 3_600_000);
  phone.room = 1;
  await expect(sync.sendOrQueue(lost, status(4))).rejects.toThrow('NOT_STORED');
  vi.restoreAllMocks();
  sync = await phone.start();
  expect(sync.queue.waiting.map(({ queue }) => queue)).toEqual(['sync_fa']);
});

it('a record that holds no entries keeps nobody from his others', async () => {
  let sync = await phone.start();
  await sync.sendOrQueue(lost, feedback('Belt changed'));
  phone.disk.set('offline_queue', JSON.stringify({ sync_status: [] }));
  sync = await phone.start();
  await sync.syncAll();
  expect([phone.sent.length, sync.nbToSync()]).toEqual([1, 0]);
});

it('one user neither sees nor sends nor clears what another entered', async () => {
  let sync = await phone.start();
  await sync.sendOrQueue(lost, status(5));
  await sync.copies.download(7);
  phone.user = 2;
  expect([sync.nbToSync(), sync.statusOf(7, 3), sync.copies.ids]).toEqual([0, 3, []]);
  await sync.copies.download(7);
  await sync.sendOrQueue(async () => {}, status(4));
  await sync.clear(sync.queue.own('sync_status'));
  await sync.syncAll();
  expect(phone.sent).toEqual([]);
  sync = await phone.start();
  expect((await sync.copies.read(7))!.data.item.wo_status).toBe(4); // his own
  phone.user = 1;
  await vi.waitFor(() => expect([sync.nbToSync(), sync.copies.ids]).toEqual([1, [7]])); // copies are looked for at the start
  expect((await sync.copies.read(7))!.data.item.wo_status).toBe(5);
});

it('the copy on the phone knows what has arrived', async () => {
  let sync = await phone.start();
  const task = { wo_task_id: 3, task_result_code: 0, wo_task_remark: '', wo_task_result_updater: '', wo_task_result_time: '' };
  phone.sections['tasks'] = [{ rows: [task] }];
  await sync.copies.download(7);
  await sync.sendOrQueue(lost, tick, feedback('Runs'));
  await sync.run();
  sync = await phone.start();
  const copy = () => sync.copies.read(7);
  await vi.waitFor(async () => expect((await copy())!.data['tasks'][0].rows[0].task_result_code).toBe(1));
  expect((await copy())!.data['wo_feedback']).toHaveLength(1);
  Object.assign(task, { task_result_code: 1, wo_task_result_updater: 'Tina' });
  await sync.sendOrQueue(lost, { ...tick, code: 3, remark: 'Bearing is hot', on: (await copy())!.data } as Change);
  await sync.run();
  expect([phone.told, phone.sent.at(-1)!.body.e]).toEqual([[], [expect.objectContaining({ r: 'Bearing is hot' })]]);
  for (const [hours, isThere] of Object.entries({ 11: true, 13: false })) {
    vi.setSystemTime(Date.now() + Number(hours) * 3_600_000);
    sync = await phone.start();
    expect([hours, !!(await copy())]).toEqual([hours, isThere]);
    vi.useRealTimers();
  }
});

it('a step does not wait long for a photo, and names it; one after which it can still be added does not wait at all', async () => {
  vi.useFakeTimers();
  const sync = await phone.start();
  await addPhoto(sync);
  let arrive = (_: unknown) => {};
  phone.server = () => new Promise((resolve) => (arrive = resolve));
  const step = expect(sync.bring(7)).rejects.toMatchObject({ message: 'PATROL.DATA_NOT_SYNCED', details: ['a.jpg'] });
  await vi.advanceTimersByTimeAsync(10_000);
  await step;
  const hears = vi.fn();
  sync.ended.subscribe(hears);
  arrive(undefined);
  await vi.advanceTimersByTimeAsync(100);
  expect(hears).toHaveBeenCalled(); // pages show what came of it
  await addPhoto(sync);
  await sync.bring(7, { files: false });
  expect(sync.nbToSync()).toBe(1);
  vi.useRealTimers();
});
