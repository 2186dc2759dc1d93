import dayjs from 'dayjs';
import { WorkOrder, WorkOrderStatus } from '../records/work-order';
import { Phone } from './phone.testing';
import { Change, SyncWorkorderService } from './sync-workorder.service';

const LAMP = {
  wo_name: 'Lamp broken ', // as keyboards end a word
  wo_asset_id: 3,
  asset: 'L1-FIL Filler L1',
  wo_description: 'Above the infeed',
  wo_priority_id: 1,
  wo_failure_time: '2026-01-31T08:05',
};
const photo = (path: string) => ({ id: null, name: path, ext: 'jpg', path, src: 'blob:' });
/** As another version of the server may write it. */
const stored = {
  ...LAMP,
  wo_name: 'Lamp broken',
  wo_id: 800,
  wo_status: 0,
  wo_failure_time: '2026-01-31 08:05:00',
  wo_creation_time: dayjs().format('YYYY-MM-DD HH:mm:07'),
};

let phone: Phone;
/** It names the new work order. */
let timestamp: number;
beforeEach(() => (phone = new Phone()));

/** The new work order waits on the phone: its request was lost, or only the answer. */
const make = async (record: Partial<WorkOrder> = LAMP, answer = 0) => {
  const sync = await phone.start();
  phone.server = () => answer;
  await sync.saveNewWo(new WorkOrder(record));
  Object.assign(phone, { sent: [], server: () => undefined });
  [{ timestamp }] = sync.queue.unnumbered;
  return sync;
};
const arrive = (changed: object = {}) => {
  phone.work = { ...stored, ...changed };
  phone.reads = (path) => (path === 'maintenance/work_orders' ? { items: [phone.work] } : undefined);
};
type Tap = Change extends infer One ? Omit<One, 'wo_id' | 'on'> : never;
const step = (status: WorkOrderStatus) => ({ kind: 'status', status }) as Tap;
const field = (name: string, value: unknown) => ({ kind: 'field', field: name, value }) as Tap;
const signature = { kind: 'signature', data_URI: 'data:', asset_id: 3 } as Tap;
/** What its user does on its page. */
const tap = async (sync: SyncWorkorderService, ...taps: Tap[]) => {
  const on = (await sync.newWorkOrder(timestamp))?.data;
  await (
    await sync.keep(taps.map((one) => ({ ...one, wo_id: timestamp, on }) as Change))
  ).reply;
};
const calls = () => phone.sent.map(({ path }) => path.replace('maintenance/', ''));
const steps = () => phone.sent.flatMap(({ body }) => body.d ?? []) as { s: number; t: string }[];

const atDesk: [string, object, string | undefined, 'sent' | 'known' | 'waits'][] = [
  ['the same', {}, undefined, 'known'],
  ['the same, as the planner has changed it,', { wo_priority_id: 4, wo_description: 'Emergency exit' }, undefined, 'known'],
  ['the same, to which the planner gave a better name,', { wo_name: 'L1: lamp broken', asset_code: 'L1-FIL' }, '800', 'known'],
  ['another of its machine and minute', { wo_name: 'Door open', asset_code: 'L1-FIL' }, 'no', 'sent'],
  ['one of its name', { wo_failure_time: '2026-01-30 08:05:00' }, undefined, 'sent'],
  ['one of its name that failed at no known time, his', { wo_failure_time: null }, '800', 'known'],
  ['one of its name that failed at no known time, another', { wo_failure_time: null }, 'no', 'sent'],
  ['one of its name that failed at no known time, and he looks first', { wo_failure_time: null }, 'cancel', 'waits'],
];
for (const [stands, changed, answer, outcome] of atDesk) {
  it(`of a new work order that got no answer ${stands} stands there: ${outcome}`, async () => {
    const sync = await make('wo_failure_time' in changed && !changed.wo_failure_time ? { ...LAMP, wo_failure_time: '' } : LAMP);
    arrive(changed);
    phone.choose = () => answer;
    await sync.syncAll();
    expect([phone.sent.length, sync.nbToSync(), phone.alerts]).toEqual([outcome === 'sent' ? 1 : 0, outcome === 'waits' ? 1 : 0, []]);
  });
}
it('a new work order that never left the phone is not looked for', async () => {
  const sync = await phone.start();
  sync['api'].isSilent = true;
  await sync.saveNewWo(new WorkOrder(LAMP));
  arrive();
  await sync.syncAll();
  expect([phone.sent.length, sync.nbToSync()]).toEqual([1, 0]);
});
it.each(['request', 'answer'])(
  'a power cut stops two machines, and the %s for the first is lost: each gets its work order',
  async (lost) => {
    const sync = await phone.start();
    const works = [3, 4].map((wo_asset_id) => ({ ...LAMP, wo_name: 'Power cut', wo_asset_id, asset: `L${wo_asset_id}` }));
    phone.server = () => 0;
    for (const work of works) {
      sync['api'].isSilent = false;
      await sync.saveNewWo(new WorkOrder(work));
    }
    const timestamps = sync.queue.unnumbered.map((one) => one.timestamp);
    const there = new Map(
      works.map((work) => [String(work.wo_asset_id), { ...stored, ...work, wo_id: work.wo_asset_id, asset_code: work.asset }]),
    );
    if (lost === 'request') there.delete('3');
    phone.reads = (path) =>
      path === 'maintenance/work_orders' ? { items: [...there.values()].reverse() } : { item: there.get(path.split('/')[2]) };
    Object.assign(phone, { sent: [], server: () => undefined });
    await sync.syncAll();
    expect(phone.sent.map(({ body }) => body.asset)).toEqual(lost === 'request' ? ['L3'] : []);
    expect(timestamps.map((timestamp) => sync.queue.numberOf(timestamp))).toEqual([lost === 'request' ? 900 : 3, 4]);
    expect(phone.questions).toBe(0);
  },
);
it('who is asked about one that is like his reads which is meant; "cancel" holds up no other, and "no" counts until his has arrived', async () => {
  const sync = await make({ ...LAMP, wo_failure_time: '' });
  phone.server = () => 0;
  await sync.saveNewWo(new WorkOrder({ ...LAMP, wo_asset_id: 4, asset: 'L2-FIL Filler L2' }));
  arrive({ wo_failure_time: null });
  const asked: unknown[] = [];
  const send = async (answer: string, reply?: number) => {
    phone.choose = (...question) => (asked.push(question), answer);
    Object.assign(phone, { sent: [], server: () => reply });
    await sync.syncAll();
    return phone.sent.map(({ body }) => body.asset);
  };
  expect(await send('cancel')).toEqual(['L2-FIL Filler L2']);
  expect(await send('no', 0)).toEqual(['L1-FIL Filler L1']);
  expect(await send('800')).toEqual(['L1-FIL Filler L1']);
  const question = ['Lamp broken: L1-FIL Filler L1', { 800: expect.stringContaining('Lamp broken'), no: 'NO', cancel: 'CANCEL' }];
  expect(asked).toEqual([question, question]);
});
it('while a new work order has no answer, none of its name is sent', async () => {
  const sync = await make();
  phone.server = () => 0;
  await sync.saveNewWo(new WorkOrder({ ...LAMP, wo_description: 'Emergency exit' }));
  phone.sent = [];
  await sync.syncAll();
  expect(phone.sent.map(({ body }) => body.wo_description)).toEqual(['Above the infeed']);
});

it('work on one that had arrived follows it step by step, each with its time, and the signature comes last', async () => {
  const sync = await make();
  arrive();
  const now = Date.now();
  for (const [i, taps] of [[step(5)], [step(4)], [step(5)], [step(6), signature]].entries()) {
    vi.setSystemTime(now + 3_600_000 * i);
    await tap(sync, ...taps);
  }
  vi.setSystemTime(now + 9 * 3_600_000);
  await sync.syncAll();
  vi.useRealTimers();
  expect(calls()).toEqual(['sync/', 'sync/', 'work_orders/800/signature']);
  expect(steps().map(({ s, t }) => [s, dayjs(t).diff(steps()[0].t, 'hour')])).toEqual([5, 4, 5, 6].map((s, i) => [s, i]));
  expect([phone.told, sync.nbToSync()]).toEqual([[], 0]);
});
it('what a planner has set meanwhile is not written over, and its maker hears what he had entered', async () => {
  const sync = await make();
  arrive({ wo_status: 2, wo_priority_id: 4 });
  await tap(sync, step(5));
  await tap(sync, { ...field('wo_priority_id', 3), says: 'Priority: P3' } as Tap, field('wo_description', 'Behind the filler'));
  await sync.syncAll();
  expect(phone.sent.map(({ body }) => body)).toEqual([{ field: 'wo_description', value: 'Behind the filler', option: '' }]);
  const told = phone.told.flat().join('\n');
  for (const text of ['Priority: P3', '5. ON_GOING']) expect(told).toContain(text);
});
it('a signature that has arrived without an answer does not finish the work again when that was returned', async () => {
  const sync = await make();
  await tap(sync, step(5));
  await tap(sync, step(6), signature);
  phone.work = { wo_id: 900, wo_status: 6 };
  phone.server = (path) => (path.endsWith('signature') ? 0 : undefined);
  await sync.syncAll();
  Object.assign(phone.work, { wo_status: 5 });
  phone.sections = { acceptance: { found: true }, wo_feedback: [{ feedback: 'Still leaks', feedback_saved_by: 'M1 Martin' }] };
  Object.assign(phone, { sent: [], server: () => undefined });
  await sync.syncAll();
  expect([calls(), sync.nbToSync()]).toEqual([[], 0]);
});
it('the signature waits for a photo, and is refused with the start', async () => {
  const sync = await make();
  arrive();
  await tap(sync, step(5));
  await tap(sync, step(6), signature);
  phone.server = (_, { d }) => (d ? 412 : undefined);
  await sync.syncAll();
  expect(calls()).toEqual(['sync/']);
  const [{ wo_id }] = sync.queue.own('sync_acceptance');
  await sync.queue.add([sync['transfer'].entryOf(photo('a'), 'wo', wo_id)]);
  phone.sent = [];
  phone.server = (path) => (path.startsWith('files') ? 0 : undefined);
  await sync.syncAll();
  expect(calls()).toEqual(['sync/', 'files/attachments/']);
  phone.server = () => undefined;
  await sync.syncAll();
  expect(calls().slice(2)).toEqual(['files/attachments/', 'sync/', 'work_orders/800/signature']);
});

it('what is done on new ones while they are sent, and after, follows them once, also after a restart', async () => {
  let sync = await phone.start();
  vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_000); // the phone's clock stands still
  phone.server = () => 0;
  await sync.saveNewWo(new WorkOrder({ wo_name: 'Belt', wo_asset_id: 3 }), [photo('a')]);
  await sync.saveNewWo(new WorkOrder({ wo_name: 'Pump' }));
  vi.restoreAllMocks();
  [{ timestamp }] = sync.queue.unnumbered;
  phone.sent = [];
  const said = (text: string) => ({ kind: 'feedback', text }) as Tap;
  await tap(sync, said('Seen'), field('wo_downtime', 3600));
  expect(sync.queue.unnumbered.map(({ wo_name }) => wo_name)).toEqual(['Pump', 'Belt']);
  phone.work = { wo_id: 900, wo_downtime: '01:00' };
  phone.reads = (path) => (path === 'maintenance/work_orders' ? { items: [] } : undefined);
  let number = 900;
  phone.server = async (path, { wo_name }) => {
    if (path !== 'maintenance/work_orders') return undefined;
    if (wo_name === 'Belt') await tap(sync, said('Repaired'), step(5), field('wo_downtime', 5400));
    return { id: wo_name === 'Belt' ? 900 : ++number };
  };
  await sync.syncAll();
  phone.server = () => 0;
  sync = await phone.start();
  await tap(sync, said('Tested'));
  phone.server = () => undefined;
  sync = await phone.start();
  await sync.syncAll();

  const bodies = (path: string) => phone.sent.filter((call) => call.path === path).map(({ body }) => body);
  expect(bodies('maintenance/work_orders').map(({ wo_name, wo_downtime }) => [wo_name, wo_downtime])).toEqual([
    ['Belt', 3600],
    ['Pump', null],
  ]);
  const feedback = bodies('maintenance/sync/').flatMap(({ g }) => g.map(({ f, w }: any) => [f, w]));
  expect(feedback).toEqual(['Seen', 'Repaired', 'Tested', 'Tested'].map((text) => [text, 900])); // the last has got no answer at first
  expect(steps().map(({ s }) => s)).toEqual([5]);
  expect(bodies('maintenance/work_orders/900')).toEqual([{ field: 'wo_downtime', value: 5400, option: '' }]);
  expect(bodies('files/attachments/').map((form) => form.get('id'))).toEqual(['900']);
  expect([phone.told, sync.nbToSync()]).toEqual([[], 0]);
});
it('one that just got its number can be opened without a network, with what is typed there', async () => {
  let sync = await make();
  await tap(sync, field('wo_priority_id', 3));
  await sync.keepDraft(timestamp, 'Needs a new');
  await sync.syncAll();
  sync = await phone.start();
  expect((await sync.copies.read(900))!.data.item).toMatchObject({ wo_id: 900, wo_priority_id: 3, unsaveFeedback: 'Needs a new' });
  expect([sync.queue.numberOf(timestamp), sync.nbToSync()]).toEqual([900, 0]);
  await sync.keepDraft(timestamp, ''); // its page is still open, and has saved it
  expect((await sync.copies.read(900))!.data.item).toMatchObject({ unsaveFeedback: '' });
});
