import { Phone, addPhoto, feedback, field, lost, status, tick } from './phone.testing';
import { Change } from './sync-workorder.service';

let phone: Phone;
beforeEach(() => (phone = new Phone()));
const result = (wo_task_id: number, name: string, remark?: string): Change => ({ ...tick, wo_task_id, name, remark }) as Change;
const batches = () => phone.sent.filter(({ path }) => path === 'maintenance/sync/').map(({ body: { d, e, g } }) => [d, e, g].flat());

it('what is entered while the run sends goes out too, and nothing goes twice', async () => {
  const sync = await phone.start();
  const measured = { wo_id: 7, wo_task_id: 3, name: 'Pressure', parameter: 'P1', time: '2026-01-31 08:00:00' };
  const reading = (value: number): Change => ({ kind: 'reading', ...measured, value });
  await sync.sendOrQueue(lost, reading(1));
  phone.server = async () => {
    phone.server = () => undefined;
    await Promise.all([sync.sendOrQueue(lost, reading(2)), sync.sendOrQueue(lost, status(5)), sync.syncAll()]);
  };
  await sync.syncAll();
  expect(phone.sent.map(({ body }) => (body.p ? body.p[0].v : body.d[0].s))).toEqual([1, 5, 2]);
  expect(sync.nbToSync()).toBe(0);
});

it('one tap on a queue sends all that travels together, and names what is refused', async () => {
  const sync = await phone.start();
  for (const text of ['A', 'B', 'C', 'D', 'E']) await sync.sendOrQueue(lost, feedback(text));
  await sync.sendOrQueue(lost, status(5));
  phone.server = (_, { g }) => (g.some(({ f }: { f: string }) => f === 'C') ? 500 : undefined);
  expect(await sync.run('sync_feedback')).toMatchObject({ message: 'FEEDBACK WORK_ORDERS_SHORT 7: No' });
  expect(sync.queue.waiting).toMatchObject([{ f: 'C' }, { s: 5 }]);
});

it('what the server has refused is written over nothing newer, and no photo is uploaded for it again', async () => {
  const sync = await phone.start();
  await sync.sendOrQueue(lost, { ...field('B'), on: phone.seen });
  await addPhoto(sync);
  phone.server = () => 412;
  await expect(sync.bring(7)).rejects.toThrow('GO_ON_ALL_THE_SAME');
  expect(phone.sent.map(({ path }) => path)).toEqual(['maintenance/work_orders/7', 'files/attachments/']);
  Object.assign(phone, { sent: [], server: () => undefined });
  phone.work['wo_impact_function'] = 'C'; // by a colleague
  await expect(sync.bring(7)).rejects.toThrow('LOOK_AGAIN');
  expect(phone.sent).toEqual([]);
  expect(phone.told).toEqual([['THEIRS_STANDS', 'WORK_ORDERS_SHORT 7: Impact: B']]);
  expect(sync.queue.waiting.map(({ queue }) => queue)).toEqual(['sync_attachment']);
});

it('what is refused while two runs cross stays one entry, and is stored once when the server takes it', async () => {
  const sync = await phone.start();
  await sync.sendOrQueue(lost, feedback('Leaks'));
  phone.server = () => {
    phone.server = () => new Promise((resolve) => setTimeout(resolve, 20));
    return 412;
  };
  await Promise.all([sync.bring(7).catch(() => {}), sync.syncAll()]);
  await sync.syncAll();
  expect([phone.sent.length, sync.nbToSync()]).toEqual([2, 0]);
});

it('what waits goes by itself once the line answers, and is tried ever more rarely until then', async () => {
  vi.useFakeTimers();
  const sync = await phone.start();
  const tries: number[] = [];
  phone.server = () => {
    tries.push(Date.now());
    return 0;
  };
  const begun = Date.now();
  await (
    await sync.keep([feedback('Belt changed')])
  ).reply;
  await vi.advanceTimersByTimeAsync(200_000);
  expect(tries.map((time) => Math.round((time - begun) / 1000))).toEqual([0, 20, 60, 140]);
  phone.server = () => undefined;
  dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(3000);
  expect(sync.nbToSync()).toBe(0);
  vi.useRealTimers();
});

it.each([0, 200, 502, 503])('a photo whose upload ends with %i holds back only the end of the work', async (answer) => {
  const sync = await phone.start();
  await addPhoto(sync);
  await sync.sendOrQueue(lost, feedback('Belt changed'));
  await sync.sendOrQueue(lost, status(6));
  phone.server = (path) => (path.startsWith('files') ? answer : undefined);
  await sync.syncAll();
  expect(batches()).toEqual([[expect.objectContaining({ f: 'Belt changed' })]]);
  expect([phone.alerts, sync.queue.waiting.map(({ refusal }) => refusal)]).toEqual([[], [undefined, undefined]]);
  phone.server = () => undefined;
  await sync.syncAll();
  expect(batches().at(-1)).toMatchObject([{ s: 6 }]);
  expect(sync.nbToSync()).toBe(0);
});

it.each([
  ['照片.png', 'png'],
  ['Ölstand 3.jpeg', 'Olstand_3.jpg'],
])('a photo "%s" that has arrived without an answer, and is "%s" there, is uploaded once', async (name, there) => {
  const sync = await phone.start();
  await addPhoto(sync, name);
  phone.server = () => 0;
  await sync.syncAll();
  phone.sections['attachments'] = [{ id: 50, name: there }];
  phone.server = () => undefined;
  await sync.syncAll();
  expect([phone.sent.length, sync.nbToSync()]).toEqual([1, 0]);
});

it('what is ticked while a request is under way travels together, behind what waited, after one reading', async () => {
  const sync = await phone.start();
  await sync.sendOrQueue(lost, feedback('First'));
  phone.server = async () => {
    phone.server = () => undefined;
    for (const i of [2, 3, 4]) await sync.keep([result(i, `Task ${i}`)]);
  };
  const read = vi.spyOn(sync['api'], 'get');
  await (
    await sync.keep([feedback('Second')])
  ).reply;
  expect(batches().map((batch) => batch.map(({ f, i }) => f ?? i))).toEqual([
    ['First', 'Second'],
    [2, 3, 4],
  ]);
  expect(read).toHaveBeenCalledTimes(2);
  expect(sync.nbToSync()).toBe(0);
});

it('results that are refused are told in one message, and the work does not end without them unless its user says so', async () => {
  const sync = await phone.start();
  phone.server = (_, { e = [] }) => (e.length ? 412 : undefined);
  const kept = await Promise.all([2, 3, 4].map((i) => sync.keep([result(i, `Task ${i}`)])));
  await Promise.all(kept.map(({ reply }) => reply));
  expect(phone.alerts).toEqual([[2, 3, 4].map((i) => `TASKS Task ${i}: No`).join('\n')]);
  await sync.sendOrQueue(lost, status(6));
  await sync.syncAll();
  expect(phone.alerts[1]).toContain('GO_ON_ALL_THE_SAME');
  const steps = () =>
    batches()
      .flat()
      .filter(({ s }) => s);
  expect(steps()).toEqual([]);
  await sync.syncAll();
  expect(steps()).toMatchObject([{ s: 6 }]);
});

it('what is taken back is told before the others leave, in one message, and again until its maker has read it', async () => {
  let sync = await phone.start();
  const on = phone.seen;
  await sync.sendOrQueue(lost, { ...field('B'), on }, { ...result(3, 'Oil', 'Topped up'), on }, feedback('Seen'));
  Object.assign(phone.work, { wo_impact_function: 'C' });
  phone.sections['tasks'] = [{ rows: [{ wo_task_id: 3, task_result_code: 3, wo_task_remark: 'Leaks' }] }];
  phone.closed = new Promise(() => {});
  const { writes } = sync['api'];
  phone.server = () => new Promise(() => {});
  sync.syncAll();
  await vi.waitFor(() => expect(phone.sent).toHaveLength(1));
  expect(phone.told).toHaveLength(1);
  expect(sync['api'].writes).toBeGreaterThan(writes); // pages behind read again
  Object.assign(phone, { told: [], closed: Promise.resolve() });
  sync = await phone.start();
  await vi.waitFor(() => expect(sync.queue.lost).toEqual([]));
  expect(phone.told).toEqual([['THEIRS_STANDS', 'WORK_ORDERS_SHORT 7: Impact: B', 'Oil: ACTION_DONE\nTopped up']]);
});
