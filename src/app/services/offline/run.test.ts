/*
 * Drives the sending of queued changes from end to end, with `Phone` in the place of the device
 * and the server. A test starts the app by `phone.start()`, enters changes, sets `phone.server` to
 * decide what each request gets, and lets one or more runs go. It then compares the requests in
 * `phone.sent` with what still waits in the service. `phone` is made anew before each test, so its
 * requests and answers don't carry over.
 */
import dayjs from 'dayjs';
import { Phone, addPhoto, enter, feedback, lost, status, tick } from './phone.testing';
import { Change } from './sync-workorder.service';

let phone: Phone;
beforeEach(() => (phone = new Phone()));
const result = (wo_task_id: number, name: string): Change => ({ ...tick, wo_task_id, name }) as Change;
/**
 * Steps, task results and feedback of a request are laid end to end in this order, so a step
 * stands first even when it was entered last.
 */
const batches = () => phone.sent.filter(({ path }) => path === 'maintenance/sync/').map(({ body: { d, e, g } }) => [d, e, g].flat());

it('what is entered while the run sends goes out too, and nothing goes twice', async () => {
  const sync = await phone.start();
  const measured = { wo_id: 7, wo_task_id: 3, name: 'Pressure', parameter: 'P1', time: '2026-01-31 08:00:00' };
  const reading = (value: number): Change => ({ kind: 'reading', ...measured, value });
  await enter(sync, reading(1));
  // The first request swaps the handler for one that accepts, then adds two changes and asks for
  // another run, all while it is still open itself.
  phone.server = async () => {
    phone.server = () => undefined;
    await Promise.all([sync.keep([reading(2)]), sync.keep([status(5)]), sync.syncAll()]);
  };
  await sync.syncAll();
  await vi.waitFor(() => expect(sync.nbToSync()).toBe(0));
  // Sorted, because what counts here is that each value goes out once, not which goes first. A
  // reading has its value in `p`, a step in `d`.
  expect(phone.sent.map(({ body }) => (body.p ? body.p[0].v : body.d[0].s)).sort()).toEqual([1, 2, 5]);
});

it('one tap on a queue sends all that travels together, and names what is refused', async () => {
  const sync = await phone.start();
  await enter(sync, ...['A', 'B', 'C', 'D', 'E'].map(feedback), status(5));
  // One bad text spoils the whole request, so the batch is halved: A, B, C and D, E, then A, B and
  // C alone. Four texts arrive and C is named.
  phone.server = (_, { g }) => (g.some(({ f }: { f: string }) => f === 'C') ? 500 : undefined);
  await sync.syncAll(({ kind }) => kind === 'feedback');
  expect(phone.alerts).toEqual(['FEEDBACK WORK_ORDERS_SHORT 7: No\nC']);
  // The step stays because the filter meant feedback only, not because anything refused it.
  expect(sync.queue.waiting).toMatchObject([{ text: 'C' }, { status: 5 }]);
});

it('what is refused while two runs cross stays one entry, and is stored once when the server takes it', async () => {
  const sync = await phone.start();
  await enter(sync, feedback('Leaks'));
  // The first request is refused at once; later ones take 20 ms, which keeps them open while the
  // other run goes on. Two requests in the end are the refused one and the accepted one.
  phone.server = () => {
    phone.server = () => new Promise((resolve) => setTimeout(resolve, 20));
    return 412;
  };
  await Promise.all([sync.flushWorkOrder(7).catch(() => {}), sync.syncAll()]);
  await sync.syncAll();
  expect([phone.sent.length, sync.nbToSync()]).toEqual([2, 0]);
});

it('what waits goes by itself, now and then and once the line answers', async () => {
  vi.useFakeTimers();
  const sync = await phone.start();
  await enter(sync, feedback('Belt changed'));
  // Angular reports a request without any response as status 0.
  phone.server = () => 0;
  await vi.advanceTimersByTimeAsync(25_000);
  expect(phone.sent).toHaveLength(2);
  phone.server = () => undefined;
  dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(100);
  expect(sync.nbToSync()).toBe(0);
  vi.useRealTimers();
});

it('nobody waits for a request that hangs on a line on which nothing answers', async () => {
  const sync = await phone.start();
  await enter(sync, feedback('Belt changed'));
  phone.server = () => new Promise(() => {});
  void sync.syncAll();
  await vi.waitFor(() => expect(phone.sent).toHaveLength(1));
  // Set by hand, as the hanging request itself gives no sign. The next change must then be queued
  // at once, which makes two with the one under way.
  sync['api']['silentUntil'] = Infinity;
  expect(await sync.sendOrQueue(lost, status(5))).toBe(undefined);
  expect(sync.nbToSync()).toBe(2);
});

it('what has just got no answer is not tried again before the next change: nobody would wait so long', async () => {
  const sync = await phone.start();
  // Both calls fail without touching `phone.server`, so an empty `phone.sent` proves that no run
  // tried the entries again behind them.
  const hang = () => {
    sync['api']['silentUntil'] = Infinity;
    return lost();
  };
  await Promise.all([sync.sendOrQueue(hang, status(5)), sync.sendOrQueue(lost, status(4))]);
  expect([phone.sent.length, sync.nbToSync()]).toEqual([0, 2]);
});

it.each([0, 200, 413, 502, 503])('a photo whose upload ends with %i holds back nothing else', async (answer) => {
  const sync = await phone.start();
  await addPhoto(sync);
  await addPhoto(sync, 'b.jpg');
  await enter(sync, feedback('Belt changed'), status(6));
  // Only a.jpg gets the bad answer. The second photo, the step and the feedback must pass it,
  // which leaves one entry.
  phone.server = (_, body) => (body instanceof FormData && (body.get('file') as File).name === 'a.jpg' ? answer : undefined);
  await sync.syncAll();
  expect(batches()).toEqual([[expect.objectContaining({ s: 6 }), expect.objectContaining({ f: 'Belt changed' })]]);
  expect(sync.nbToSync()).toBe(1);
  phone.server = () => undefined;
  await sync.syncAll();
  expect(sync.nbToSync()).toBe(0);
});

// The server stores names in its own spelling, so a plain comparison would miss the photo and
// upload it twice.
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

it('feedback and readings that have arrived without an answer stand there once; the same words of another day or person are others', async () => {
  const sync = await phone.start();
  const reading: Change = { kind: 'reading', wo_id: 7, wo_task_id: 3, name: 'Pressure', parameter: 'P1', value: 7, time: '' };
  const said = (feedback_saved_time: string, by = 'T1 Tina') => ({ feedback: 'Checked', feedback_saved_by: by, feedback_saved_time });
  phone.sections['wo_feedback'] = [said('2026-01-30 08:00:00'), said(dayjs().format('YYYY-MM-DD HH:mm:ss'), 'T2 Tom')];
  phone.sections['tasks'] = [{ rows: [{ wo_task_id: 3, reading: 5 }] }];
  await enter(sync, reading, feedback('Checked ')); // as keyboards end a word
  phone.server = () => 0;
  await sync.syncAll();
  expect(batches()).toHaveLength(1);
  // Now the words stand there with the very time that was sent. The reading never went out, but 7
  // is found as "7.00", so the second run sends nothing.
  phone.sections['wo_feedback'].push(said(batches()[0][0].t));
  phone.sections['tasks'][0].rows[0].reading = '7.00';
  await sync.syncAll();
  expect([phone.sent.length, sync.nbToSync()]).toEqual([1, 0]);
});

it('results that are refused are told in one message, and hold up nothing', async () => {
  const sync = await phone.start();
  // Bodies without task results, such as uploads, have no `e`, hence the default.
  phone.server = (_, { e = [] }) => (e.length ? 412 : undefined);
  await enter(sync, ...[2, 3, 4].map((i) => result(i, `Task ${i}`)), status(6));
  await sync.syncAll();
  expect(phone.alerts).toEqual([[2, 3, 4].map((i) => `TASKS Task ${i}: No\nACTION_DONE`).join('\n')]);
  expect(sync.queue.waiting.map(({ kind }) => kind)).toEqual(['task', 'task', 'task']);
});
