/*
 * Runs the real SyncWorkorderService in Angular's TestBed, with fakes for the HTTP backend, the
 * dialogs, the files and the user. The variables below are the world around the app: tests change
 * `work`, `sections` and `server` to play colleagues and bad lines, and read `sent`, `told`,
 * `alerts` and `toasts` to see what came of it. A typical test queues changes by a call that
 * fails, alters the server's state, lets a run go and compares. Calling `start` again while `disk`
 * stays is a restart of the app. `beforeEach` sets this state back, so a test has to set up what
 * it needs itself.
 */
import { HttpBackend, HttpErrorResponse, HttpRequest, HttpResponse, provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import dayjs from 'dayjs';
import { from } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { provideTexts } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { FileService } from '../device/files';
import { WorkOrder, WorkOrderStatus } from '../records/work-order';
import { QueuedWorkOrder } from './entries';
import { Change, SyncWorkorderService } from './sync-workorder.service';

/**
 * Handed to `sendOrQueue` as the call to make, it fails with status 0, as without a network. The
 * change is queued, and nothing shows up in `sent`, since no request was made.
 */
const lost = async () => {
  throw new HttpErrorInfo('HttpErrorResponse', 0);
};
const status = (s: WorkOrderStatus): Change => ({ kind: 'status', wo_id: 7, status: s });
const field = (value: unknown): Change => ({ kind: 'field', wo_id: 7, field: 'wo_impact_function', value });

/** The work order as the server has it. */
let work: Record<string, unknown>;
/** Of somebody who works on it, as his chief has planned it meanwhile. */
const row = { wo_employee_id: 3, wo_allocated_hour: '07:30', wo_worked_time: null };
/** What else it holds. */
let sections: Record<string, any>;

/** The phone's storage, which outlives the app. */
let disk: Map<string, string>;
/** How many records can still be stored. */
let room: number;
/**
 * Read again at each call of `getUserId`, so setting it in the middle of a test changes who is
 * signed in without a restart.
 */
let user: number;
let toasts: string[];
/**
 * One list for each message: the reason first, then the lines of what was entered.
 */
let told: string[][];
let alerts: string[];
/** What he says when he is asked which work order is his. */
let choice: string | undefined;
/** Ends when the user closes what he is told. */
let closed: Promise<unknown>;
/**
 * Reads are left out; writes stand here in the order in which they came, whether they were taken
 * or not.
 */
let sent: { path: string; body: any }[];
/** What the server does with a request; nothing: it takes it. */
let server: (path: string, body: any) => unknown;

/** Starts the app. */
async function start(): Promise<SyncWorkorderService> {
  // Drops the services of the app before, with all they hold in memory. What a second start still
  // knows can only come from `disk`.
  TestBed.resetTestingModule();
  const files = {
    // Records pass through JSON on their way in and out, as on a real disk: the app gets new
    // objects, and what JSON can't hold is lost. A missing name gives undefined.
    readRecord: async (name: string) => JSON.parse(disk.get(name) ?? 'null') ?? undefined,
    async writeRecord(name: string, record: unknown) {
      // Checked before the write, so a refused record leaves the old one as it was. With `room` at
      // 1 the first write passes and the second fails; Infinity stays Infinity however often it is
      // counted down.
      if (room-- < 1) throw new Refusal('DIALOG.NOT_STORED');
      disk.set(name, JSON.stringify(record));
    },
    // Gives no room back, as `room` counts writes and not records.
    removeRecord: async (name: string) => void disk.delete(name),
    recordNames: async () => [...disk.keys()],
    kept: async () => [],
    forget: () => {},
    read: async () => new Blob(['content']),
    remove: async () => {},
  };
  // Every read gets the same answer, whatever its address. `sections` is spread last, so
  // `sections['employees']` takes the place of the default row. `item` is `work` itself and not a
  // copy, which is why tests clone it where they need the state that a user saw.
  const answer = async ({ url, body, method }: HttpRequest<any>) => {
    if (method === 'GET') return new HttpResponse({ body: { data: { item: work, employees: [row], ...sections } } });
    const path = url.split('api/v1/')[1];
    // Noted before the server decides, so refused and hanging requests count as well. A test that
    // finds a step once in `sent` has thus shown that it wasn't even tried a second time.
    sent.push({ path, body });
    // Any number becomes an error with that status, 200 too, which Angular reports when a reply
    // can't be read. A promise keeps the request open until it resolves, so tests can act while it
    // is under way.
    const status = await server(path, body);
    if (typeof status === 'number') throw new HttpErrorResponse({ status, url });
    // Reached only by requests that were taken. Later reads then show the step, and for a start
    // its time as well; other changes leave `work` alone, so tests that need them there set them.
    for (const { s, t } of body.d ?? []) Object.assign(work, { wo_status: s }, s === 5 && { wo_last_start_time: t });
    // Whatever is posted gets number 900, so work that follows a new work order is found under
    // that number.
    return new HttpResponse({ body: { data: { id: 900 } } });
  };
  const dialogs = {
    presentToast: (text: string) => toasts.push(text),
    stdAlert: async (_: string, text: string) => {
      alerts.push(text);
      return { onDidDismiss: () => closed };
    },
    handle_error: async () => {},
    choose: async () => choice,
    // One fixed reason makes the messages predictable: what is refused ends in ": No".
    reason: () => 'No',
    // The message counts as read once `closed` resolves, so a promise that stays open plays a user
    // who hasn't looked yet.
    tellLost: async (entered: string[], why: string) => {
      told.push([why, ...entered]);
      return { onDidDismiss: () => closed };
    },
  };
  // The backend stands after `provideHttpClient`, so it replaces the one given there, while
  // HttpClient itself remains the real one.
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideTexts(),
      { provide: HttpBackend, useValue: { handle: (request: HttpRequest<any>) => from(answer(request)) } },
      { provide: DialogService, useValue: dialogs },
      { provide: FileService, useValue: files },
      {
        provide: UserService,
        useValue: { getUserId: () => user, getEmployee: () => 'T1 Tina', display: String, user: { code: 'T1', name: 'Tina' } },
      },
    ],
  });
  const sync = TestBed.inject(SyncWorkorderService);
  // Tests count what waits straight after the start, so what `disk` holds must have been read by
  // then.
  await sync.queue.ready;
  return sync;
}

beforeEach(() => {
  work = { wo_id: 7, wo_status: 3, wo_impact_function: 'A' };
  sections = {};
  [alerts, closed] = [[], Promise.resolve()];
  [disk, room, user, toasts, told, sent, server] = [new Map(), Infinity, 1, [], [], [], () => undefined];
});

it('an older change never overwrites a newer one', async () => {
  let sync = await start();
  // Two quick changes of one field; the first gets no answer after a while.
  const slow = sync.sendOrQueue(() => new Promise((resolve) => setTimeout(resolve, 20)).then(lost), field('A'));
  // The second call would succeed at once, but the first is still open for 20 ms. Were B sent now
  // and A later from the queue, the older value would win; so B has to line up behind A.
  await Promise.all([slow, sync.sendOrQueue(async () => 'taken', field('B'))]);
  expect(sync.queue.own('sync_fa').map(({ item }) => 'value' in item && item.value)).toEqual(['A', 'B']);
  // One call for several changes waits when an older change of any of them does.
  expect(await sync.sendOrQueue(async () => 'taken', field('C'), { kind: 'feedback', wo_id: 7, text: 'Seen' })).toBeUndefined();
  expect(sync.nbToSync()).toBe(4);

  // The server refuses the start but takes the pause that followed: the start must not come back with the next run.
  await sync.sendOrQueue(lost, status(5));
  await sync.sendOrQueue(lost, status(4));
  // Unlike a refusal of one entry, this ends the run: B and the rest aren't tried, and all six
  // still wait.
  server = () => 401; // the session is over, and with it the run
  await sync.syncAll();
  expect(sent.map(({ body }) => body.value)).toEqual(['A', 'A']); // a field is tried twice
  expect(sync.nbToSync()).toBe(6);
  // Refuses each request that has the start in it. The run has to part the start from the pause to
  // get the pause through, and must then drop the start, which would otherwise put the work back
  // to 5.
  server = (_, { d = [] }) => (d.some(({ s }: { s: number }) => s === 5) ? 412 : undefined);
  await sync.syncAll();
  expect(sync.lastFailure?.text).toContain('7: No');
  sync = await start();
  expect(sync.nbToSync()).toBe(0);
  expect(sent.flatMap(({ body }) => body.d ?? []).at(-1)).toEqual({ w: 7, s: 4, t: expect.any(String) });
});

it('what is entered while the run sends goes out too, and nothing goes twice', async () => {
  const sync = await start();
  const measured = { wo_id: 7, wo_task_id: 3, name: 'Pressure', parameter: 'P1', time: '2026-01-31 08:00:00' };
  const reading = (value: number): Change => ({ kind: 'reading', ...measured, value });
  await sync.sendOrQueue(lost, reading(1));
  // Changes its own successor first, so that only the first request does this. It then waits for
  // the nested `syncAll`, which therefore must not wait for this very request, or neither would
  // end.
  server = async () => {
    server = () => undefined;
    await Promise.all([sync.sendOrQueue(lost, reading(2)), sync.sendOrQueue(lost, status(5)), sync.syncAll()]);
  };
  await sync.syncAll();
  // The step was entered after reading 2 but goes ahead of it, as the run takes up the queues in
  // their order each time it looks for what is next.
  expect(sent.map(({ body }) => (body.p ? body.p[0].v : body.d[0].s))).toEqual([1, 5, 2]);
  expect(sync.nbToSync()).toBe(0);
});

it('a full phone keeps nothing half, and what the server has is not sent again', async () => {
  let sync = await start();
  await sync.sendOrQueue(lost, { kind: 'feedback', wo_id: 7, text: 'Belt changed' });
  // From here no write succeeds. The new step must be rejected without a trace in memory, and the
  // feedback, once taken, must not go out again although its removal may not reach the disk.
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
  // The field goes to an address ending in /7 and is refused; the feedback goes to the sync
  // address and is taken.
  server = (path) => (path.endsWith('/7') ? 412 : undefined);
  await sync.syncAll();
  room = Infinity;
  await sync.syncAll();
  // The restart reads nothing but the disk, so the feedback must be gone from there too and not
  // just from memory.
  sync = await start();
  expect(sync.queue.waiting.map(({ queue }) => queue)).toEqual(['sync_fa']);

  // Later the phone takes a new change, but not what has to be stored along with it.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
  // The first write passes and the second fails. After the restart the step must not be found, so
  // the one write that passed may not count by itself.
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
  // The five texts leave together and are refused for C. Halving rounds up: A, B, C and D, E; then
  // A, B and C. So C is found alone, and D and E still arrive.
  server = (_, { g }) => (g.some(({ f }: { f: string }) => f === 'C') ? 500 : undefined);
  // The name of a queue that travels with others limits the run to that queue, which is why the
  // step stays behind.
  expect(await sync.run('sync_feedback')).toMatchObject({ message: 'FEEDBACK 7: No' });
  expect(sync.queue.waiting).toMatchObject([{ f: 'C' }, { s: 5 }]);
});

const asEntered = { wo_name: 'Lamp broken', wo_asset_id: 3, wo_description: 'Above the infeed' };
const changed = { wo_description: 'Emergency exit' };
/**
 * Each row has a title, what differs at the server from what was entered, the user's answer and
 * the outcome: sent as a new one, known as the one that had arrived, or still waiting. The answer
 * "800" is the number of the work order found; without an answer nothing needs to be asked.
 */
const atDesk: [string, Partial<WorkOrder>, string | undefined, 'sent' | 'known' | 'waits'][] = [
  ['the same', {}, undefined, 'known'],
  ['the same, a day older,', { wo_creation_time: '2026-01-30T08:00:00' }, undefined, 'sent'],
  ['one of its name, which is his', changed, '800', 'known'],
  ['one of its name, which is another', changed, 'no', 'sent'],
  ['one of its name, and he looks first', changed, 'cancel', 'waits'],
];
for (const [stands, stored, answer, outcome] of atDesk) {
  it(`of a new work order that got no answer ${stands} stands there: ${outcome}`, async () => {
    const sync = await start();
    // The request of `saveNewWo` leaves but gets no answer, so the app can't know whether the work
    // order was stored. The next run has to look for it first.
    server = () => 0;
    await sync.saveNewWo(new WorkOrder(asEntered));
    work = { ...asEntered, wo_id: 800, wo_status: 3, wo_creation_time: new Date().toISOString(), ...stored };
    sections['items'] = [work];
    // Emptied so that only the second try counts. For "sent" it must be one request and nothing
    // waiting, for "known" none and nothing, for "waits" none and one.
    [sent, server, choice] = [[], () => undefined, answer];
    await sync.syncAll();
    expect([sent.length, sync.nbToSync(), alerts]).toEqual([outcome === 'sent' ? 1 : 0, outcome === 'waits' ? 1 : 0, []]);
  });
}
it('work on a new one that had arrived follows it step by step, each with its time, ahead of the signature', async () => {
  const sync = await start();
  server = () => 0;
  await sync.saveNewWo(new WorkOrder(asEntered));
  sections['items'] = [(work = { ...asEntered, wo_id: 800, wo_status: 0, wo_creation_time: new Date().toISOString() })];
  [sent, server] = [[], () => undefined];
  const acceptance = { base64: 'data:', found: true, time: '', uploader: '' };
  const steps: Partial<QueuedWorkOrder>[] = [{ wo_status: 5 }, { wo_status: 4 }, { wo_status: 5 }, { wo_status: 6, acceptance }];
  for (const [i, step] of steps.entries()) {
    // The clock isn't set back between the steps, so the hours add up: 0, then 1, then 1 + 2 = 3,
    // then 3 + 3 = 6. These are the distances expected below.
    vi.setSystemTime(Date.now() + 3_600_000 * i);
    await sync.updateItemSyncNewWo({ ...sync.queue.own('sync_new_wo')[0], ...step });
  }
  vi.useRealTimers();
  await sync.syncAll();
  // The signature lies between two requests with steps. Laid end to end, those must still give 5,
  // 4, 5, 6.
  expect(sent.map(({ path }) => path)).toEqual(['maintenance/sync/', 'maintenance/work_orders/800/signature', 'maintenance/sync/']);
  const taken: { s: number; t: string }[] = sent.flatMap(({ body }) => body.d ?? []);
  expect(taken.map(({ s, t }) => [s, dayjs(t).diff(taken[0].t, 'hour')])).toEqual([5, 4, 5, 6].map((s, i) => [s, [0, 1, 3, 6][i]]));
});
it('a new work order that never left the phone is not looked for', async () => {
  const sync = await start();
  // Set before saving, so the request isn't made at all. The one at the server, though just the
  // same, must then be somebody else's, and this one is sent without a search.
  sync['api'].isSilent = true;
  await sync.saveNewWo(new WorkOrder(asEntered));
  sections['items'] = [(work = { ...asEntered, wo_id: 800, wo_creation_time: new Date().toISOString() })];
  await sync.syncAll();
  expect([sent.length, sync.nbToSync()]).toEqual([1, 0]);
});

// A work order without an answer is looked for by what it holds. If a second one of the same name
// went out meanwhile, the search could no longer tell which of the two had arrived; so the second
// is held back until the first is settled.
it('while a new work order has no answer, none of its name is sent', async () => {
  const sync = await start();
  server = () => 0;
  for (const wo_description of ['Above the infeed', 'Emergency exit'])
    await sync.saveNewWo(new WorkOrder({ ...asEntered, wo_description }));
  sent = [];
  await sync.syncAll();
  expect(sent.map(({ body }) => body.wo_description)).toEqual(['Above the infeed']);
});

it('what is done on a new work order while it is sent, and after, follows it once', async () => {
  const sync = await start();
  const photo = (path: string) => ({ id: null, name: path, ext: 'jpg', path, src: 'blob:' });
  // Both are made in the same millisecond, at 1000, and must still be kept apart as two entries.
  vi.spyOn(Date, 'now').mockReturnValue(1000); // the phone's clock stands still
  server = () => 0;
  await sync.saveNewWo(new WorkOrder({ wo_name: 'Belt', wo_asset_id: 3 }), [photo('a')]);
  await sync.saveNewWo(new WorkOrder({ wo_name: 'Pump' }));
  vi.restoreAllMocks();
  [sent, server] = [[], () => undefined];

  // Plays a page that stays open and goes on with its own copy, even after the work order has left
  // the phone and has a number.
  const page = { ...sync.queue.own('sync_new_wo')[0], attachments: [photo('a')], wo_feedback: [] } as QueuedWorkOrder;
  // The page hands over all its feedback each time, not just the new text. The second call brings
  // "Seen" and "Repaired", so the service has to find out what it already has.
  const work = (feedback: string, more: Partial<QueuedWorkOrder>) => {
    page.wo_feedback.push({ wo_id: 1000, feedback, feedback_saved_by: '', feedback_saved_time: '' });
    return sync.updateItemSyncNewWo(Object.assign(page, more));
  };
  await work('Seen', {});
  // Runs while the request for "Belt" is open, so the feedback, the downtime and the start come
  // too late to travel in it. They have to follow under the new number.
  server = (_, { wo_name }) => (wo_name === 'Belt' ? work('Repaired', { wo_downtime: '01:30', wo_status: 5 }) : undefined);
  await sync.syncAll();
  page.attachments!.push(photo('b'));
  await work('Signed', { wo_status: 6, acceptance: { base64: 'data:', found: true, time: '', uploader: '' } });
  await sync.syncAll();

  const bodies = (path: string) => sent.filter((call) => call.path === path).map(({ body }) => body);
  const batches = bodies('maintenance/sync/');
  // Both were saved without an answer, "Belt" first; having been changed since, it now goes out
  // behind "Pump".
  expect(bodies('maintenance/work_orders').map(({ wo_name }) => wo_name)).toEqual(['Pump', 'Belt']);
  expect(batches.flatMap(({ g }) => g.map(({ f }: { f: string }) => f))).toEqual(['Seen', 'Repaired', 'Signed']);
  expect(batches.flatMap(({ d }) => d.map(({ s }: { s: number }) => s))).toEqual([5, 6]);
  expect(bodies('files/attachments/').map((form) => form.get('file').name)).toEqual(['a', 'b']);
  // The downtime was entered as 01:30 and is sent in seconds: 1 × 3600 + 30 × 60 = 5400.
  expect(bodies('maintenance/work_orders/900')).toEqual([{ field: 'wo_downtime', value: 5400, option: '' }]);
  expect(bodies('maintenance/work_orders/900/signature')).toEqual([{ data_URI: 'data:', type: 2, asset_id: 3 }]);
});

it('what the server has refused is written over nothing newer, and no photo is uploaded for it again', async () => {
  const sync = await start();
  // Copies the work order as the user saw it, with "A" in the field. Without the copy, the change
  // made to `work` below would change this as well, and no conflict would show.
  const seen = (value: unknown): Change => ({ ...field(value), on: { item: { ...work } as never } });
  await sync.sendOrQueue(lost, seen('B'));
  await sync.queue.change((entries) => [
    ...entries,
    sync.queue.make('sync_attachment', { page: 'wo', target_id: 7, path: 'a', name: 'a.jpg', ext: 'jpg', origin: 'Camera' }),
  ]);
  server = () => 412;
  // Both requests are refused, and the work can't go on before its user has been asked.
  await expect(sync.bring(7)).rejects.toThrow('GO_ON_ALL_THE_SAME');
  expect(sent.map(({ path }) => path)).toEqual(['maintenance/work_orders/7', 'files/attachments/']);
  [sent, server] = [[], () => undefined];
  work['wo_impact_function'] = 'C'; // by a colleague
  // The field was "A" when he wrote "B" and is "C" by now, so his value is told and taken back.
  // The photo had been refused before; it stays in the queue, but isn't uploaded a second time.
  await expect(sync.bring(7)).rejects.toThrow('LOOK_AGAIN');
  expect(sent).toEqual([]);
  expect(told).toEqual([['LOOK_AGAIN', 'WORK_ORDERS_SHORT 7: FAILURE_IMPACT: B']]);
  expect(sync.queue.waiting.map(({ queue }) => queue)).toEqual(['sync_attachment']);
});

it('what waits goes by itself once the line answers, and is tried ever more rarely until then', async () => {
  vi.useFakeTimers();
  const sync = await start();
  const tries: number[] = [];
  server = () => {
    tries.push(Date.now());
    return 0;
  };
  const call = () => sync.keep([{ kind: 'feedback', wo_id: 7, text: 'Belt changed' }]);
  const begun = Date.now();
  await (
    await call()
  ).reply;
  await vi.advanceTimersByTimeAsync(200_000);
  // The pauses double: 20, 40 and 80 seconds after a try without an answer. The next would come at
  // 300, beyond the 200 that pass here.
  expect(tries.map((time) => Math.round((time - begun) / 1000))).toEqual([0, 20, 60, 140]);
  server = () => undefined;
  // The browser's event cuts the long pause short, so 3 seconds are enough for what would have
  // waited 100 more.
  dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(3000);
  expect(sync.nbToSync()).toBe(0);
  vi.useRealTimers();
});

it('clocks that ran without a network, and nothing else, are laid over what colleagues have written', async () => {
  const sync = await start();
  const [wo_worked_time, wo_worked_hour] = ['2026-01-31 08:00:00', '01:30'];
  for (const change of [{ wo_worked_time }, { wo_worked_hour }]) {
    await sync.sendOrQueue(lost, { kind: 'employee', wo_id: 7, employee: { wo_employee_id: 3, ...change } });
  }
  await sync.syncAll();
  // The bodies are the whole row as the server has it, with the planned hours, and one changed
  // value each. The fake server doesn't store rows, so in the second one the start is null again.
  expect(sent.map(({ body }) => body)).toEqual([
    { ...row, wo_worked_time },
    { ...row, wo_worked_hour },
  ]);
});

const tick: Change = { kind: 'task', wo_id: 7, wo_task_id: 3, name: 'Oil', code: 1 };
const clock: Change = { kind: 'employee', wo_id: 7, employee: { wo_employee_id: 3, wo_worked_hour: '02:41' } };
/**
 * The time holds the name of who entered the result, so a result by somebody else differs in its
 * time as well.
 */
const setTask = (task_result_code: number, by: string) => {
  const task = { wo_task_id: 3, task_result_code, wo_task_remark: '', wo_task_result_updater: by, wo_task_result_time: `2026 ${by}` };
  sections['tasks'] = [{ rows: [task] }];
};
const setHours = (wo_worked_hour: string | null) => void (sections['employees'] = [{ ...row, wo_worked_hour }]);
const clockStart: Change = { kind: 'employee', wo_id: 7, employee: { wo_employee_id: 3, wo_worked_time: '2026-01-31 08:00:00' } };
const setStatus = (wo_status: number, is_finisher = false) => Object.assign(work, { wo_status, is_finisher });
/**
 * What happens at the server between the tap and the run decides the outcome. "Sent" goes out;
 * "told" is taken back with a message; "left out" is dropped silently, as it is the user's own or
 * is overtaken by it. For the stopped clock of 02:41, the server's 02:42 counts as the same stop,
 * while 07:55 is what somebody has entered.
 */
const meanwhile: [string, Change, () => unknown, 'sent' | 'told' | 'left out'][] = [
  ['a start that nobody has crossed', status(5), () => {}, 'sent'],
  ['a start, and a colleague holds the work', status(5), () => setStatus(4), 'told'],
  ['a hold, and a colleague has finished the work', status(4), () => setStatus(6), 'told'],
  ['a hold before the end that its maker has made himself', status(4), () => setStatus(6, true), 'left out'],
  ['a finish that had arrived, and is confirmed by now', status(6), () => setStatus(7), 'left out'],
  ['a stopped clock', clock, () => {}, 'sent'],
  ['a stopped clock that the server has stopped as well', clock, () => setHours('02:42'), 'sent'],
  ['a stopped clock, and the chief has entered the hours', clock, () => setHours('07:55'), 'told'],
  [
    'a started clock that the server has started by its own time',
    clockStart,
    () => (sections['employees'] = [{ ...row, wo_worked_time: '2026-01-31 08:05:00' }]),
    'sent',
  ],
  ['a result that had arrived', tick, () => setTask(1, 'Tina'), 'sent'],
  ['a result that had arrived, and a colleague has taken it back', tick, () => setTask(0, 'Martin'), 'told'],
];
for (const [waited, change, happens, outcome] of meanwhile) {
  it(`${waited}: ${outcome}`, async () => {
    const sync = await start();
    setTask(0, '');
    setHours(null);
    // Cloned before `happens` runs, so the change carries the state in which the user tapped. The
    // run compares the server's present state with this one.
    await sync.sendOrQueue(lost, { ...change, on: structuredClone({ item: work, ...sections }) as never });
    happens();
    await sync.run();
    expect([sent.length, told.length]).toEqual([outcome === 'sent' ? 1 : 0, outcome === 'told' ? 1 : 0]);
    expect(sync.nbToSync()).toBe(0);
  });
}

/**
 * Leaves one waiting start that carries the start of the clock with it. There is no entry for the
 * clock of its own, so the fate of the step decides about it.
 */
const begin = async () => {
  const sync = await start();
  const on = structuredClone({ item: work, ...sections }) as never;
  const clocks = [{ wo_employee_id: 3, wo_worked_time: '2026-01-31 08:00:00' }];
  await sync.sendOrQueue(lost, { ...status(5), clocks, on } as Change);
  return sync;
};
/**
 * Each row names what becomes of the start and lists the addresses that are called. When the start
 * is refused, deleted or overtaken by the end of the work, no clock may start. When a colleague
 * has started the work, the step is spared but the clock still runs for this user. `at` is
 * declared further down; that works because these functions run later, within the tests.
 */
const starts: [string, (sync: SyncWorkorderService) => unknown, string[]][] = [
  ['arrives', () => {}, ['maintenance/sync/', 'maintenance/work_orders/7/employees/3']],
  [
    'arrives, before he has stopped it',
    (sync) => sync.sendOrQueue(lost, clock),
    ['maintenance/sync/', 'maintenance/work_orders/7/employees/3', 'maintenance/work_orders/7/employees/3'],
  ],
  [
    'arrives, and the server starts the clock itself',
    () => (sections['employees'] = [{ ...row, wo_worked_time: '07:59' }]),
    ['maintenance/sync/'],
  ],
  ['is refused', () => (server = () => 412), ['maintenance/sync/']],
  ['comes after a colleague has finished the work', () => setStatus(6), []],
  ['comes after a colleague has started the work', () => Object.assign(work, at(5, 90)), ['maintenance/work_orders/7/employees/3']],
  ['is deleted by its user', (sync) => sync.clear(sync.queue.own('sync_status')), []],
];
for (const [outcome, happens, calls] of starts) {
  it(`a clock starts with the work, whose start ${outcome}`, async () => {
    const sync = await begin();
    await happens(sync);
    await sync.syncAll();
    expect(sent.map(({ path }) => path)).toEqual(calls);
    const isHeard = [alerts, told].some(({ length }) => length);
    // The success message and any other exclude each other: whoever is told of a refusal or a
    // conflict must not read that all went well.
    expect(toasts.includes('PATROL.SUCCESSFULLY_SYNCED')).toBe(!isHeard);
  });
}

type Steps = WorkOrderStatus[];
/**
 * A negative number gives a time to come: `ago(-5)` is five minutes from now.
 */
const ago = (minutes: number) => dayjs().subtract(minutes, 'minute').format('YYYY-MM-DD HH:mm:ss');
/** … and started for the last time so many minutes ago. */
const at = (wo_status: number, minutes?: number) => ({ wo_status, wo_last_start_time: minutes ? ago(minutes) : null });
/**
 * Each row holds the server's state before, the steps tapped without an answer, its state at the
 * run, and the steps that may still go out. The start time tells whose start it is: after 5 and 4,
 * a start one minute old is the user's own that had arrived, so 4 remains; one of five minutes is
 * a colleague's, and nothing goes out.
 */
const crossed: [string, object, Steps, object, Steps][] = [
  ['nobody has come between', at(3), [5, 4], at(3), [5, 4]],
  ['the first has arrived', at(3), [5, 4], at(5, 1), [4]],
  ['all have arrived', at(3), [5, 4], at(4, 1), []],
  ['it is scheduled by now', at(0), [5, 6], at(3), [5, 6]],
  ['a colleague has paused the work since', at(4, 300), [5], at(4, 5), []],
  ['a colleague has started it again since', at(5, 300), [4], at(5, 90), []],
  ['a colleague has started it instead', at(3), [5, 4], at(5, 5), []],
  ['a colleague has started it instead, before the end', at(3), [5, 6], at(5, 5), []],
  ['a colleague waits for parts', at(3), [5, 4], at(1), []],
  ['a colleague has finished it', at(3), [5, 6], at(6, 90), []],
  ['the finished work was returned', at(5, 90), [6], at(5, 90), []],
];
for (const [title, before, steps, now, left] of crossed) {
  it(`the steps ${steps} got no answer, and ${title}: "${left}" goes out, and what was worked is booked`, async () => {
    Object.assign(work, before);
    setHours(null);
    const sync = await start();
    for (const step of steps) {
      // Taken with what already waits, as a page shows it. For the steps 5 and 4, the second is
      // thus entered on work that is started, though the server still has the old status.
      const on = (await sync.withWaiting({ data: structuredClone({ item: work, ...sections }) as never })).data;
      const employee = { wo_employee_id: 3, wo_worked_hour: '02:00' };
      const hours: Change = { kind: 'employee', wo_id: 7, employee, since: '2026-01-31 08:00:00', fills: true, on };
      // A start has no hours yet; a pause or an end brings those worked since eight o'clock.
      await sync.sendOrQueue(lost, { ...status(step), on }, ...(step === 5 ? [] : [hours]));
    }
    Object.assign(work, now);
    // Dated five minutes ahead, so that it is later than the steps, as words written when the work
    // was returned would be.
    if (title.includes('returned'))
      sections['wo_feedback'] = [{ feedback: 'Leaks', feedback_saved_by: 'M1 Martin', feedback_saved_time: ago(-5) }];
    await sync.run();
    expect(sent.flatMap(({ body }) => body.d ?? []).map(({ s }) => s)).toEqual(left);
    const booked = sent.filter(({ path }) => path.includes('employees')).map(({ body }) => body);
    // Hours count even where no step goes out, since the work was done whatever colleagues did.
    // The row had no start, so it is filled in with the one that came along; a lone start books
    // nothing.
    expect(booked).toEqual(steps.at(-1) !== 5 ? [{ ...row, wo_worked_time: '2026-01-31 08:00:00', wo_worked_hour: '02:00' }] : []);
    expect(sync.nbToSync()).toBe(0);
  });
}
it('hours for which no clock was started are told with their times, though a colleague has done the same', async () => {
  const sync = await start();
  const on = structuredClone({ item: work }) as never;
  for (const step of [5, 4] as const) await sync.sendOrQueue(lost, { ...status(step), on });
  // A colleague has started 90 minutes ago and paused, so both steps are void. No hours came with
  // them, so the message with the two times is the one place where the user can still see them.
  Object.assign(work, at(4, 90));
  await sync.run();
  expect(told).toEqual([['LOOK_AGAIN', expect.stringMatching(/5\. .* \d\d:\d\d$/), expect.stringMatching(/4\. .* \d\d:\d\d$/)]]);
});
it('who has stopped his clock before the work has the hours that he knows, whatever the server counts by the work', async () => {
  setHours(null);
  const sync = await start();
  const on = structuredClone({ item: work, ...sections }) as never;
  for (const change of [status(5), clock, status(4)]) await sync.sendOrQueue(lost, { ...change, on });
  // The server books its own 04:00 as soon as a step arrives. That must not look like a
  // colleague's entry: the clock goes on to send 02:41, and nothing is told.
  server = (_, { d }) => d && setHours('04:00');
  await sync.run();
  expect([told, sent.at(-1)!.body.wo_worked_hour]).toEqual([[], '02:41']);
});

it('work whose start is refused does not end; pages show what the server has, and what was typed', async () => {
  setTask(0, '');
  const sync = await begin();
  await sync.sendOrQueue(lost, tick, field('B'), status(6));
  // Refuses the field, any request with the start in it, and any with a task result. The end has
  // to be held back by the app, since this server would take it.
  server = (path, { d, e }) => (path.endsWith('/7') || d?.some(({ s }: { s: number }) => s === 5) || e?.length ? 412 : undefined);
  await sync.syncAll();
  await sync.syncAll();
  expect(alerts.join()).not.toContain('GO_ON_ALL_THE_SAME');
  const { data } = await sync.withWaiting({ data: structuredClone({ item: work, ...sections }) as never });
  // The page shows the status and the result that the server has, not the refused ones. The field
  // still shows "B", so that what was typed isn't lost from view.
  expect(data).toMatchObject({ item: { wo_status: 3, wo_impact_function: 'B' }, tasks: [{ rows: [{ task_result_code: 0 }] }] });
  server = () => undefined;
  await sync.syncAll();
  const steps = sent.flatMap(({ body }) => body.d ?? []).map(({ s }: { s: number }) => s);
  // `sent` also holds refused requests, so a single 6 shows that the end wasn't even tried before
  // its start was taken.
  expect([steps.at(-1), steps.filter((s) => s === 6)]).toEqual([6, [6]]);
});

it('a step does not wait long for a photo, and names it; one after which it can still be added does not wait at all', async () => {
  vi.useFakeTimers();
  const sync = await start();
  await addPhoto(sync);
  let arrive = (_: unknown) => {};
  server = () => new Promise((resolve) => (arrive = resolve));
  // The expectation is attached before the clock moves. The rejection falls into the ten seconds
  // below and would otherwise count as unhandled.
  const step = expect(sync.bring(7)).rejects.toMatchObject({ message: 'PATROL.DATA_NOT_SYNCED', details: ['a.jpg'] });
  await vi.advanceTimersByTimeAsync(10_000);
  await step;
  const hears = vi.fn();
  sync.ended.subscribe(hears);
  // The upload ends long after the step has given up on it, and those who listen to `ended` must
  // still hear of it.
  arrive(undefined);
  await vi.advanceTimersByTimeAsync(100);
  expect(hears).toHaveBeenCalled(); // pages show what came of it
  await addPhoto(sync);
  // The server still leaves uploads hanging, so this could not end in time if it waited for the
  // photo, which remains in the queue.
  await sync.bring(7, { files: false });
  expect(sync.nbToSync()).toBe(1);
  vi.useRealTimers();
});

it.each([undefined, 0])('his own steps in a row all arrive, and once, though the answer is %s', async (answer) => {
  const sync = await start();
  const page = () => sync.withWaiting({ data: structuredClone({ item: work }) as never });
  const now = Date.now();
  for (const [i, step] of ([5, 4, 5, 4] as const).entries()) {
    // The four steps lie 4, 3, 2 and 1 hours back, so each has a time of its own and the second
    // start can be told from the first.
    vi.setSystemTime(now - 3_600_000 * (4 - i));
    await sync.sendOrQueue(lost, { ...status(step), on: (await page()).data });
  }
  vi.useRealTimers();
  server = (_, { d }) => {
    // The server takes the whole batch even when its answer is lost. It then shows the pause and
    // the time of the second start, `d[2]`, from which the next run must see that all four have
    // arrived.
    Object.assign(work, { wo_status: 4, wo_last_start_time: d[2].t });
    return answer;
  };
  await sync.run();
  await sync.run();
  expect(sent.map(({ body }) => body.d.map(({ s }: { s: number }) => s))).toEqual([[5, 4, 5, 4]]);
  expect([sync.nbToSync(), told]).toEqual([0, []]);
});

// Times at the server are from 2020 throughout, so they can't tell what is new. At first one text
// by Tina stood there; Martin's doesn't raise her count, so hers is sent. The second time two
// stood there and now there are three: it has arrived, and no request follows.
it('what is said again counts by how often it stands there, whatever the clock of the phone says', async () => {
  const sync = await start();
  const said = (feedback_saved_by: string) => ({ feedback: 'Checked', feedback_saved_by, feedback_saved_time: '2020-01-01 08:00:00' });
  const say = (): Change => ({ kind: 'feedback', wo_id: 7, text: 'Checked', on: structuredClone({ item: work, ...sections }) as never });
  sections['wo_feedback'] = [said('T1 Tina')];
  await sync.sendOrQueue(lost, say());
  sections['wo_feedback'].push(said('M1 Martin'));
  await sync.run();
  expect(sent).toHaveLength(1);
  sections['wo_feedback'].push(said('T1 Tina'));
  await sync.sendOrQueue(lost, say());
  sections['wo_feedback'].push(said('T1 Tina')); // it has arrived
  await sync.run();
  expect([sent.length, sync.nbToSync()]).toEqual([1, 0]);
});

it('the copy on the phone knows what has arrived', async () => {
  let sync = await start();
  setTask(0, '');
  await sync.storeInStorage(7);
  await sync.sendOrQueue(lost, tick, { kind: 'feedback', wo_id: 7, text: 'Runs' });
  await sync.run();
  sync = await start();
  const copy = () => sync.getStorageWo(7);
  // The copy is brought up to date after the start, so the test waits for it.
  await vi.waitFor(async () => expect((await copy())!.data['tasks'][0].rows[0].task_result_code).toBe(1));
  expect((await copy())!.data['wo_feedback']).toHaveLength(1);
  setTask(1, 'Tina');
  // Based on the copy, which knows code 1. Had the copy still shown 0, the user's own earlier
  // result would look like a colleague's, and the remark would be taken back.
  await sync.sendOrQueue(lost, { ...tick, code: 3, remark: 'Bearing is hot', on: (await copy())!.data });
  await sync.run();
  expect([told, sent.at(-1)!.body.e]).toEqual([[], [expect.objectContaining({ r: 'Bearing is hot' })]]);
  for (const [hours, isThere] of Object.entries({ 11: true, 13: false })) {
    // Keys of an object are strings, hence the conversion. The real clock returns after each
    // round, so 11 and 13 hours both count from now: a copy is still there after the first and
    // gone after the second.
    vi.setSystemTime(Date.now() + Number(hours) * 3_600_000);
    sync = await start();
    expect([hours, !!(await copy())]).toEqual([hours, isThere]);
    vi.useRealTimers();
  }
});

it('one user neither sees nor sends nor clears what another entered', async () => {
  let sync = await start();
  await sync.sendOrQueue(lost, status(5));
  await sync.storeInStorage(7);
  user = 2;
  // For the second user nothing waits, `statusOf` falls back on the 3 handed to it, and the first
  // one's copy doesn't show.
  expect([sync.nbToSync(), sync.statusOf(7, 3), sync.wo_downloaded]).toEqual([0, 3, []]);
  await sync.storeInStorage(7);
  await sync.sendOrQueue(async () => {}, status(4));
  // Clears and sends as the second user. The first one's start must survive both, which the last
  // lines show: his count is still 1, and his copy stands at 5.
  await sync.clear(sync.queue.own('sync_status'));
  await sync.syncAll();
  expect(sent).toEqual([]);
  sync = await start();
  expect((await sync.getStorageWo(7))!.data.item.wo_status).toBe(4); // his own
  user = 1;
  await vi.waitFor(() => expect([sync.nbToSync(), sync.wo_downloaded]).toEqual([1, [7]])); // copies are looked for at the start
  expect((await sync.getStorageWo(7))!.data.item.wo_status).toBe(5);
});

it('what an earlier version of the app has kept is still sent', async () => {
  const photo = { page: 'wo', target_id: 7, path: 'captured/a.png', ext: 'png', name: 'a.png', origin: 'Library', user: 1 };
  const made = { ...new WorkOrder({ wo_name: 'Belt', wo_status: 5 }), timestamp: 1000, attachments: [], user: 1 };
  const queues = { sync_new_wo: [made], sync_attachment: [photo], sync_status: [{ w: 7, s: 4, t: '2026-01-31 08:00:00', user: 1 }] };
  // One record with a list for each queue, whose entries have just their user and their fields.
  // The start has to take them over as waiting entries.
  disk.set('offline_queue', JSON.stringify(queues));
  const sync = await start();
  expect([sync.nbToSync(), sync.statusOf(7, 3)]).toEqual([3, 4]);
  await sync.syncAll();
  expect(sent.map(({ path }) => path)).toEqual(['maintenance/work_orders', 'maintenance/sync/', 'files/attachments/']);
  // The user tells whose entry it is and isn't part of the work order. The way through JSON drops
  // his undefined field and turns dates into text, as in the stored record.
  expect(sent[0].body).toEqual(JSON.parse(JSON.stringify({ ...made, user: undefined })));
  expect(sync.nbToSync()).toBe(0);
});

const feedback = (text: string): Change => ({ kind: 'feedback', wo_id: 7, text });
const result = (wo_task_id: number, name: string, remark?: string): Change => ({
  kind: 'task',
  wo_id: 7,
  wo_task_id,
  name,
  remark,
  code: 1,
});
/**
 * Puts the photo straight into the queue, so no upload is tried before the test lets a run go.
 */
const addPhoto = ({ queue }: SyncWorkorderService) =>
  queue.add([queue.make('sync_attachment', { page: 'wo', target_id: 7, path: 'a', name: 'a.jpg', ext: 'jpg', origin: 'Camera' })]);
const batches = () => sent.filter(({ path }) => path === 'maintenance/sync/').map(({ body: { d, e, g } }) => [d, e, g].flat());

it.each([0, 200, 502, 503])('a photo whose upload ends with %i holds back only the end of the work', async (answer) => {
  const sync = await start();
  await addPhoto(sync);
  await sync.sendOrQueue(lost, feedback('Belt changed'));
  await sync.sendOrQueue(lost, status(6));
  server = (path) => (path.startsWith('files') ? answer : undefined);
  await sync.syncAll();
  // The feedback passes the photo, but the end of the work waits for it. No alert is shown, as
  // none of these answers is a refusal that the user would have to decide on.
  expect(batches()).toEqual([[expect.objectContaining({ f: 'Belt changed' })]]);
  expect([alerts, sync.queue.waiting.map(({ passed }) => passed)]).toEqual([[], [undefined, undefined]]);
  server = () => undefined;
  await sync.syncAll();
  expect(batches().at(-1)).toMatchObject([{ s: 6 }]);
  expect(sync.nbToSync()).toBe(0);
});

it('what is ticked while a request is under way travels together, behind what waited, after one reading', async () => {
  const sync = await start();
  await sync.sendOrQueue(lost, feedback('First'));
  server = async () => {
    server = () => undefined;
    // Three ticks come in while the first request is open. They can't join it any more, but must
    // leave together in the next one instead of in three.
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
  // One read before each of the two requests, however many entries they carry.
  expect(read).toHaveBeenCalledTimes(2);
  expect(sync.nbToSync()).toBe(0);
});

it('results that are refused are told in one message, and the work does not end without them unless its user says so', async () => {
  const sync = await start();
  server = (_, { e = [] }) => (e.length ? 412 : undefined);
  // The replies are awaited as well, so the refusals of the three have come back before the
  // message is checked.
  await Promise.all([2, 3, 4].map((i) => sync.keep([result(i, `Task ${i}`)]))).then((kept) => Promise.all(kept.map(({ reply }) => reply)));
  expect(alerts).toEqual([[2, 3, 4].map((i) => `TASKS Task ${i}: No`).join('\n')]);
  await sync.sendOrQueue(lost, status(6));
  await sync.syncAll();
  expect(alerts[1]).toContain('GO_ON_ALL_THE_SAME');
  expect(
    batches()
      .flat()
      .filter(({ s }) => s),
  ).toEqual([]);
  // The first run asked and held the end back. Starting another one after that message is the
  // user's word to go on, so now the end leaves without the three results.
  await sync.syncAll();
  expect(batches().at(-1)).toMatchObject([{ s: 6 }]);
});

it('what is taken back is told before the others leave, in one message, and again until its maker has read it', async () => {
  let sync = await start();
  const on = structuredClone({ item: work }) as never;
  await sync.sendOrQueue(lost, { ...field('B'), on }, { ...result(3, 'Oil', 'Topped up'), on }, feedback('Seen'));
  Object.assign(work, { wo_impact_function: 'C' });
  sections['tasks'] = [{ rows: [{ wo_task_id: 3, task_result_code: 3, wo_task_remark: 'Leaks' }] }];
  // The user doesn't close the message, and the server doesn't answer either. So the run below
  // can't end and isn't awaited.
  closed = new Promise(() => {});
  const { writes } = sync['api'];
  server = () => new Promise(() => {});
  sync.syncAll();
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  // The message is there although the one request that has left is still open, so it can't have
  // waited for the answer.
  expect(told).toHaveLength(1);
  expect(sync['api'].writes).toBeGreaterThan(writes); // pages behind read again
  [told, closed] = [[], Promise.resolve()];
  sync = await start();
  // After the restart the message must come from the disk. Once it is closed, `lost` is emptied,
  // and it won't be told again.
  await vi.waitFor(() => expect(sync.queue.lost).toEqual([]));
  expect(told).toEqual([['LOOK_AGAIN', 'WORK_ORDERS_SHORT 7: FAILURE_IMPACT: B', 'Oil: ACTION_DONE\nTopped up']]);
});
