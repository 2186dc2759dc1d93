/*
 * Checks that work orders made without a connection reach the server once, together with what was
 * done on them meanwhile. A simulated phone records each request in `sent`, and a test replaces
 * its `server` and `reads` to lose answers or to show what has arrived. Most tests first let a
 * creation go unanswered, then run syncAll and compare the requests and the queue. `timestamp` is
 * shared: it has to be set before anything is tapped, because tap addresses the work order by it.
 */
import dayjs from 'dayjs';
import { WorkOrder, WorkOrderStatus } from '../records/work-order';
import { Phone, feedback, lost } from './phone.testing';
import { Change, SyncWorkorderService } from './sync-workorder.service';

/**
 * The blank after "broken" is deliberate: the row that arrives has none, and still has to count as
 * the same work order.
 */
const LAMP = { wo_name: 'Lamp broken ', wo_asset_id: 3, asset: 'L1-FIL Filler L1', wo_description: 'Above the infeed' }; // as keyboards end a word
const photo = (path: string) => ({ id: null, name: path, ext: 'jpg', path, src: 'blob:' });

let phone: Phone;
/** It names the new work order. */
let timestamp: number;
beforeEach(() => (phone = new Phone()));

/** The new work order waits on the phone: its request was lost, or only the answer. */
const make = async (record: Partial<WorkOrder> = LAMP) => {
  const sync = await phone.start();
  phone.server = () => 0;
  await sync.saveNewWo(new WorkOrder(record));
  // Forgets the lost request, so that tests count only what is sent from here on, and lets the
  // server answer again.
  Object.assign(phone, { sent: [], server: () => undefined });
  [{ wo_id: timestamp }] = sync.queue.unnumbered;
  return sync;
};
const arrive = (...rows: object[]) => {
  // Rows found on the server count from 800, while one that is created now gets 900, so the number
  // tells which way was taken. Fields of `row` replace the defaults.
  const items = rows.map((row, i) => ({ wo_id: 800 + i, wo_name: 'Lamp broken', asset_code: 'L1-FIL', ...row }));
  phone.reads = (path) => (path === 'maintenance/work_orders' ? { items } : undefined);
};
/**
 * The conditional type applies Omit to each member of the union separately; a plain Omit on the
 * union would keep only the fields that all kinds share.
 */
type Tap = Change extends infer One ? Omit<One, 'wo_id'> : never;
const step = (status: WorkOrderStatus) => ({ kind: 'status', status }) as Tap;
const field = (name: string, value: unknown) => ({ kind: 'field', field: name, value }) as Tap;
const said = (text: string) => ({ kind: 'feedback', text }) as Tap;
const signature = { kind: 'signature', data_URI: 'data:', asset_id: 3 } as Tap;
/** What its user does on its page. */
const tap = async (sync: SyncWorkorderService, ...taps: Tap[]) =>
  (await sync.keep(taps.map((one) => ({ ...one, wo_id: timestamp }) as Change))).reply;
const calls = () => phone.sent.map(({ path }) => path.replace('maintenance/', ''));
const steps = () => phone.sent.flatMap(({ body }) => body.d ?? []) as { s: number; t: string }[];

it.each([
  ['has arrived', {}, 0],
  ['is not there', { wo_name: 'Door open' }, 1],
  ['is not there, but that of another machine', { asset_code: 'L2-FIL' }, 1],
])('a new work order that got no answer %s: it stands there once', async (_, row, sent) => {
  const sync = await make();
  arrive(row);
  await sync.syncAll();
  // A match sends nothing and adopts 800; another name or another machine means one request and
  // 900. The queue is empty either way.
  expect([phone.sent.length, sync.nbToSync(), sync.queue.numberOf(timestamp)]).toEqual([sent, 0, sent ? 900 : 800]);
});

it('a new work order is sent at once, though nothing has answered for a moment, unless a change waits already', async () => {
  const sync = await phone.start();
  sync['api']['silentUntil'] = Infinity;
  expect(await sync.saveNewWo(new WorkOrder(LAMP))).toBe(900);
  // Set again, so that the second half also starts from silence, whatever the answered request did
  // to it.
  sync['api']['silentUntil'] = Infinity;
  await sync.sendOrQueue(lost, feedback('Leaks'));
  // With a change already waiting, the new work order joins the queue, so there is no number to
  // return yet.
  expect(await sync.saveNewWo(new WorkOrder(LAMP))).toBe(undefined);
  expect(phone.sent).toHaveLength(1);
});

it('two failures of one name and machine are two work orders', async () => {
  const sync = await make();
  // make() left the server answering, so the second creation has to be lost as well.
  phone.server = () => 0;
  await sync.saveNewWo(new WorkOrder(LAMP));
  Object.assign(phone, { sent: [], server: () => undefined });
  arrive({});
  await sync.syncAll();
  // The one row on the server can account for only one of the two; the other is still sent.
  expect([phone.sent.length, sync.nbToSync()]).toEqual([1, 0]);
});

it('work on one that had arrived follows it, each step with its time, and the signature comes last', async () => {
  const sync = await make();
  arrive({});
  const now = Date.now();
  for (const [i, taps] of [[step(5)], [step(4)], [step(5)], [step(6), signature]].entries()) {
    // Moves the clock on by an hour per round, so the four steps are made at 0, 1, 2 and 3 hours.
    vi.setSystemTime(now + 3_600_000 * i);
    await tap(sync, ...taps);
  }
  vi.useRealTimers();
  await sync.syncAll();
  expect(calls()).toEqual(['sync/', 'work_orders/800/signature']);
  // Status 5 occurs at hours 0 and 2 and both are expected: a later step doesn't replace an
  // earlier one, even with the same status.
  expect(steps().map(({ s, t }) => [s, dayjs(t).diff(steps()[0].t, 'hour')])).toEqual([5, 4, 5, 6].map((s, i) => [s, i]));
  expect(sync.nbToSync()).toBe(0);
});

it('what is done on new ones while they are sent, and after, follows them once, also after a restart', async () => {
  let sync = await phone.start();
  phone.server = () => 0;
  await sync.saveNewWo(new WorkOrder({ wo_name: 'Belt', wo_asset_id: 3 }), [photo('a')]);
  await sync.saveNewWo(new WorkOrder({ wo_name: 'Pump' }));
  [{ wo_id: timestamp }] = sync.queue.unnumbered;
  phone.sent = [];
  await tap(sync, said('Seen'), field('wo_downtime', 3600));
  // The taps on Belt move it behind Pump, as the work order that was touched last stands at the
  // end.
  expect(sync.queue.unnumbered.map(({ record }) => record.wo_name)).toEqual(['Pump', 'Belt']);
  phone.work = { wo_id: 900, wo_downtime: '01:00' };
  phone.reads = (path) => (path === 'maintenance/work_orders' ? { items: [] } : undefined);
  let number = 900;
  phone.server = async (path, { wo_name }) => {
    if (path !== 'maintenance/work_orders') return undefined;
    // Not awaited: these changes are made while the creation of Belt is still under way, too late
    // to travel in it, and the answer doesn't wait for them.
    if (wo_name === 'Belt') void tap(sync, said('Repaired'), step(5), field('wo_downtime', 5400));
    return { id: wo_name === 'Belt' ? 900 : ++number };
  };
  await sync.syncAll();
  // The changes tapped during the run may still be on their way when syncAll ends.
  await vi.waitFor(() => expect(sync.nbToSync()).toBe(0));
  phone.server = () => 0;
  sync = await phone.start();
  // Still addressed by the timestamp after a restart, so the link from timestamp to number must
  // have been stored.
  await tap(sync, said('Tested'));
  phone.server = () => undefined;
  sync = await phone.start();
  await sync.syncAll();

  const bodies = (path: string) => phone.sent.filter((call) => call.path === path).map(({ body }) => body);
  // Belt takes the downtime along that was entered before sending; nothing was entered for Pump.
  expect(bodies('maintenance/work_orders').map(({ wo_name, wo_downtime }) => [wo_name, wo_downtime])).toEqual([
    ['Belt', 3600],
    ['Pump', null],
  ]);
  const feedback = bodies('maintenance/sync/').flatMap(({ g }) => g.map(({ f, w }: any) => [f, w]));
  expect(feedback).toEqual(['Seen', 'Repaired', 'Tested', 'Tested'].map((text) => [text, 900])); // the last has got no answer at first
  expect(steps().map(({ s }) => s)).toEqual([5]);
  // Only 5400 goes out as a change of its own, since 3600 travelled in the new work order.
  expect(bodies('maintenance/work_orders/900')).toEqual([{ field: 'wo_downtime', value: 5400, option: '' }]);
  // The photo follows separately, once, under the number instead of the timestamp.
  expect(bodies('files/attachments/').map((form) => form.get('id'))).toEqual(['900']);
  expect(sync.nbToSync()).toBe(0);
});
