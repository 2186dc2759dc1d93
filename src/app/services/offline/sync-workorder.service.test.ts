import { HttpBackend, HttpErrorResponse, HttpRequest, HttpResponse, provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { from } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { provideTexts } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { FileService } from '../device/files';
import { WorkOrder, WorkOrderStatus } from '../records/work-order';
import { QueuedWorkOrder } from './entries';
import { Change, SyncWorkorderService } from './sync-workorder.service';

const lost = async () => {
  throw new HttpErrorInfo('HttpErrorResponse', 0);
};
const status = (s: WorkOrderStatus): Change => ({ kind: 'status', wo_id: 7, status: s });
const field = (value: unknown): Change => ({ kind: 'field', wo_id: 7, field: 'wo_impact_function', value });

/** Of somebody who works on it, as his chief has planned it meanwhile. */
const row = { wo_employee_id: 3, wo_allocated_hour: '07:30', wo_worked_time: null };

/** The phone's storage, which outlives the app. */
let disk: Map<string, string>;
/** How many records can still be stored. */
let room: number;
let user: number;
let toasts: string[];
let sent: { path: string; body: any }[];
/** What the server does with a request; nothing: it takes it. */
let server: (path: string, body: any) => unknown;

/** Starts the app. */
async function start(): Promise<SyncWorkorderService> {
  TestBed.resetTestingModule();
  const files = {
    readRecord: async (name: string) => JSON.parse(disk.get(name) ?? 'null') ?? undefined,
    async writeRecord(name: string, record: unknown) {
      if (room-- < 1) throw new Refusal('DIALOG.NOT_STORED');
      disk.set(name, JSON.stringify(record));
    },
    removeRecord: async (name: string) => void disk.delete(name),
    recordNames: async () => [...disk.keys()],
    kept: async () => [],
    forget: () => {},
    read: async () => new Blob(['content']),
    remove: async () => {},
  };
  const answer = async ({ url, body, method }: HttpRequest<any>) => {
    if (method === 'GET') return new HttpResponse({ body: { data: { item: { wo_id: 7, wo_status: 3 }, employees: [row] } } });
    const path = url.split('api/v1/')[1];
    sent.push({ path, body });
    const status = await server(path, body);
    if (typeof status === 'number') throw new HttpErrorResponse({ status, url });
    return new HttpResponse({ body: { data: { id: 900 } } });
  };
  const dialogs = {
    presentToast: (text: string) => toasts.push(text),
    stdAlert: async () => {},
    handle_error: async () => {},
    reason: () => 'No',
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideTexts(),
      { provide: HttpBackend, useValue: { handle: (request: HttpRequest<any>) => from(answer(request)) } },
      { provide: DialogService, useValue: dialogs },
      { provide: FileService, useValue: files },
      { provide: UserService, useValue: { getUserId: () => user, getEmployee: () => '', user: { name: '' } } },
    ],
  });
  const sync = TestBed.inject(SyncWorkorderService);
  await sync.queue.ready;
  return sync;
}

beforeEach(() => {
  [disk, room, user, toasts, sent, server] = [new Map(), Infinity, 1, [], [], () => undefined];
});

it('an older change never overwrites a newer one', async () => {
  let sync = await start();
  // Two quick changes of one field; the first gets no answer after a while.
  const slow = sync.sendOrQueue(() => new Promise((resolve) => setTimeout(resolve, 20)).then(lost), field('A'));
  await Promise.all([slow, sync.sendOrQueue(async () => 'taken', field('B'))]);
  expect(sync.queue.own('sync_fa').map(({ item }) => 'value' in item && item.value)).toEqual(['A', 'B']);
  // One call for several changes waits when an older change of any of them does.
  expect(await sync.sendOrQueue(async () => 'taken', field('C'), { kind: 'feedback', wo_id: 7, text: 'Seen' })).toBeUndefined();
  expect(sync.nbToSync()).toBe(4);

  // The server refuses the start but takes the pause that followed: the start must not come back with the next run.
  await sync.sendOrQueue(lost, status(5));
  await sync.sendOrQueue(lost, status(4));
  server = () => 401; // the session is over, and with it the run
  await sync.syncAll();
  expect(sent.map(({ body }) => body.value)).toEqual(['A', 'A']); // a field is tried twice
  expect(sync.nbToSync()).toBe(6);
  server = (_, { d = [] }) => (d.some(({ s }: { s: number }) => s === 5) ? 412 : undefined);
  await sync.syncAll();
  expect(sync.lastFailure?.text).toContain('7: No');
  sync = await start();
  expect(sync.nbToSync()).toBe(0);
  expect(sent.flatMap(({ body }) => body.d ?? []).at(-1)).toEqual({ w: 7, s: 4, t: expect.any(String) });
});

it('what is entered while the run sends goes out too, and nothing goes twice', async () => {
  const sync = await start();
  const reading = (value: number): Change => ({ kind: 'reading', wo_id: 7, wo_task_id: 3, name: 'Pressure', value, parameter: 'P1' });
  await sync.sendOrQueue(lost, reading(1));
  server = async () => {
    server = () => undefined;
    await Promise.all([sync.sendOrQueue(lost, reading(2)), sync.sendOrQueue(lost, status(5)), sync.syncAll()]);
  };
  await sync.syncAll();
  expect(sent.map(({ body }) => (body.p ? body.p[0].v : body.d[0].s))).toEqual([1, 5, 2]);
  expect(sync.nbToSync()).toBe(0);
});

it('a full phone keeps nothing half, and what the server has is not sent again', async () => {
  let sync = await start();
  await sync.sendOrQueue(lost, { kind: 'feedback', wo_id: 7, text: 'Belt changed' });
  room = 0;
  await expect(sync.sendOrQueue(lost, status(5))).rejects.toThrow('NOT_STORED');
  expect(sync.nbToSync()).toBe(1);
  await sync.syncAll();
  await sync.syncAll();
  expect(sent).toHaveLength(1);

  // Two changes of one record: the server takes the first, which must not come back with the other.
  room = Infinity;
  await sync.sendOrQueue(lost, { kind: 'feedback', wo_id: 7, text: 'Oil changed' }, field(5));
  room = 0;
  server = (path) => (path.endsWith('/7') ? 412 : undefined);
  await sync.syncAll();
  room = Infinity;
  await sync.syncAll();
  sync = await start();
  expect(sync.queue.waiting.map(({ queue }) => queue)).toEqual(['sync_fa']);

  // Later the phone takes a new change, but not what has to be stored along with it.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
  room = 1;
  await expect(sync.sendOrQueue(lost, status(4))).rejects.toThrow('NOT_STORED');
  vi.restoreAllMocks();
  sync = await start();
  expect(sync.queue.waiting.map(({ queue }) => queue)).toEqual(['sync_fa']);
});

it('one tap on a queue sends all that travels together, and names what is refused', async () => {
  const sync = await start();
  for (const text of ['A', 'B', 'C', 'D', 'E']) await sync.sendOrQueue(lost, { kind: 'feedback', wo_id: 7, text });
  await sync.sendOrQueue(lost, status(5));
  server = (_, { g }) => (g.some(({ f }: { f: string }) => f === 'C') ? 500 : undefined);
  expect(await sync.run('sync_feedback')).toMatchObject({ message: 'FEEDBACK 7: No' });
  expect(sync.queue.waiting).toMatchObject([{ f: 'C' }, { s: 5 }]);
});

it('what is done on a new work order while it is sent, and after, follows it once', async () => {
  const sync = await start();
  const photo = (path: string) => ({ id: null, name: path, ext: 'jpg', path, src: 'blob:' });
  vi.spyOn(Date, 'now').mockReturnValue(1000); // the phone's clock stands still
  server = () => 0;
  await sync.saveNewWo(new WorkOrder({ wo_name: 'Belt', wo_asset_id: 3 }), [photo('a')]);
  await sync.saveNewWo(new WorkOrder({ wo_name: 'Pump' }));
  vi.restoreAllMocks();
  [sent, server] = [[], () => undefined];

  const page = { ...sync.queue.own('sync_new_wo')[0], attachments: [photo('a')], wo_feedback: [] } as QueuedWorkOrder;
  const work = (feedback: string, more: Partial<QueuedWorkOrder>) => {
    page.wo_feedback.push({ wo_id: 1000, feedback, feedback_saved_by: '', feedback_saved_time: '' });
    return sync.updateItemSyncNewWo(Object.assign(page, more));
  };
  await work('Seen', {});
  server = (_, { wo_name }) => (wo_name === 'Belt' ? work('Repaired', { wo_downtime: '01:30', wo_status: 5 }) : undefined);
  await sync.syncAll();
  page.attachments!.push(photo('b'));
  await work('Signed', { wo_status: 6, acceptance: { base64: 'data:', found: true, time: '', uploader: '' } });
  await sync.syncAll();

  const bodies = (path: string) => sent.filter((call) => call.path === path).map(({ body }) => body);
  const batches = bodies('maintenance/sync/');
  expect(bodies('maintenance/work_orders').map(({ wo_name }) => wo_name)).toEqual(['Pump', 'Belt']);
  expect(batches.flatMap(({ g }) => g.map(({ f }: { f: string }) => f))).toEqual(['Seen', 'Repaired', 'Signed']);
  expect(batches.flatMap(({ d }) => d.map(({ s }: { s: number }) => s))).toEqual([5, 6]);
  expect(bodies('files/attachments/').map((form) => form.get('file').name)).toEqual(['a', 'b']);
  expect(bodies('maintenance/work_orders/900')).toEqual([{ field: 'wo_downtime', value: 5400, option: '' }]);
  expect(bodies('maintenance/work_orders/900/signature')).toEqual([{ data_URI: 'data:', type: 2, asset_id: 3 }]);
});

it('clocks that ran without a network, and nothing else, are laid over what colleagues have written', async () => {
  const sync = await start();
  const [wo_worked_time, wo_worked_hour] = ['2026-01-31 08:00:00', '01:30'];
  for (const change of [{ wo_worked_time }, { wo_worked_hour }]) {
    await sync.sendOrQueue(lost, { kind: 'employee', wo_id: 7, employee: { wo_employee_id: 3, ...change } });
  }
  await sync.syncAll();
  expect(sent.map(({ body }) => body)).toEqual([
    { ...row, wo_worked_time },
    { ...row, wo_worked_hour },
  ]);
});

it('one user neither sees nor sends nor clears what another entered', async () => {
  let sync = await start();
  await sync.sendOrQueue(lost, status(5));
  await sync.storeInStorage(7);
  user = 2;
  expect([sync.nbToSync(), sync.statusOf(7, 3), sync.wo_downloaded]).toEqual([0, 3, []]);
  await sync.storeInStorage(7);
  await sync.sendOrQueue(async () => {}, status(4));
  await sync.clear('sync_status');
  await sync.syncAll();
  expect(sent).toEqual([]);
  sync = await start();
  expect((await sync.getStorageWo(7))!.data.item.wo_status).toBe(3);
  user = 1;
  await vi.waitFor(() => expect([sync.nbToSync(), sync.wo_downloaded]).toEqual([1, [7]])); // copies are looked for at the start
  expect((await sync.getStorageWo(7))!.data.item.wo_status).toBe(5);
});

it('what an earlier version of the app has kept is still sent', async () => {
  const photo = { page: 'wo', target_id: 7, path: 'captured/a.png', ext: 'png', name: 'a.png', origin: 'Library', user: 1 };
  const made = { ...new WorkOrder({ wo_name: 'Belt', wo_status: 5 }), timestamp: 1000, attachments: [], user: 1 };
  const queues = { sync_new_wo: [made], sync_attachment: [photo], sync_status: [{ w: 7, s: 4, t: '2026-01-31 08:00:00', user: 1 }] };
  disk.set('offline_queue', JSON.stringify(queues));
  const sync = await start();
  expect([sync.nbToSync(), sync.statusOf(7, 3)]).toEqual([3, 4]);
  await sync.syncAll();
  expect(sent.map(({ path }) => path)).toEqual(['maintenance/work_orders', 'files/attachments/', 'maintenance/sync/']);
  expect(sent[0].body).toEqual(JSON.parse(JSON.stringify({ ...made, user: undefined })));
  expect(sync.nbToSync()).toBe(0);
});
