/*
 * Plays through what becomes of changes that wait on the phone while the server's data moves on. A
 * test sets up the work on a simulated phone, queues changes together with what the page showed
 * (`on`), alters the server's data and then runs the queue. It checks which calls went out, what
 * the user was told and what still waits. The order matters: `on` has to be read before the
 * server's data is altered, or there is no conflict to find. Several tests are driven by tables,
 * and a few read their row's title to decide on the setup.
 */
import dayjs from 'dayjs';
import { WorkOrderStatus } from '../records/work-order';
import { Phone, field, lost, row, status, tick } from './phone.testing';
import { Change, SyncWorkorderService } from './sync-workorder.service';

let phone: Phone;
beforeEach(() => (phone = new Phone()));

/**
 * A negative number gives a time to come: ago(-30) is half an hour from now.
 */
const ago = (minutes: number) => dayjs().subtract(minutes, 'minute').format('YYYY-MM-DD HH:mm:ss');
/**
 * A stopped clock of row 3. `more` lands beside `employee`, not in it: there go `since`, `until`,
 * `fills` and `on`.
 */
const hours = (wo_worked_hour: string, more: object = {}): Change =>
  ({ kind: 'employee', wo_id: 7, employee: { wo_employee_id: 3, wo_worked_hour }, ...more }) as Change;
/**
 * Taken once, while the file loads: `clockStart` carries this text, and a test further down
 * expects exactly the same one in the request.
 */
const started = ago(60);
const startOf = (wo_worked_time: string): Change => ({ kind: 'employee', wo_id: 7, employee: { wo_employee_id: 3, wo_worked_time } });
const clockStart = startOf(started);
/**
 * Replaces the whole section and starts from `row` again, so nothing of an earlier call stays: a
 * start time that is to remain has to be passed once more. Without `wo_worked_hour` the clock
 * still runs.
 */
const setRow = (changed: object) => void (phone.sections['employees'] = [{ ...row, wo_worked_hour: null, ...changed }]);
const reading = (value: number, time = ago(60)) =>
  ({ kind: 'reading', wo_id: 7, wo_task_id: 3, name: 'Hours', value, parameter: 'P1', time }) as Change;
/**
 * Replaces all tasks by this one. The time of the result is made of the name, so it differs as
 * soon as somebody else is the updater: "2026 Tina", then "2026 Martin".
 */
const setTask = (task_result_code: number, by: string, reading: number | null = null) => {
  const task = {
    wo_task_id: 3,
    reading,
    task_result_code,
    wo_task_remark: '',
    wo_task_result_updater: by,
    wo_task_result_time: `2026 ${by}`,
  };
  phone.sections['tasks'] = [{ rows: [task] }];
};
const setLosses = (wo_impact_function: number) => Object.assign(phone.work, { wo_impact_function });
const setStatus = (wo_status: number, is_finisher = false) => Object.assign(phone.work, { wo_status, is_finisher });

/**
 * The reading arrives without an updater, together with the status of cancelled work, so that an
 * equal value alone does not make the entry count as done.
 */
const cancel = (read: number) => [setTask(0, '', read), setStatus(9)];

/**
 * What waits, the change, what happens on the server meanwhile, and the outcome. Some rows differ
 * in one point only: a stop of 02:41 is sent over the server's 02:42, but is told when 07:55
 * stands there. The losses of 12.345 meet 12.35 twice, and only whether they may have left the
 * phone turns "sent" into "told".
 */
const meanwhile: [string, Change, () => unknown, 'sent' | 'told' | 'left out'][] = [
  ['a start that nobody has crossed', status(5), () => {}, 'sent'],
  ['a start, and a colleague holds the work', status(5), () => setStatus(4), 'told'],
  ['a hold, and a colleague has finished the work', status(4), () => setStatus(6), 'told'],
  ['a hold before the end that its maker has made himself', status(4), () => setStatus(6, true), 'left out'],
  ['a finish that had arrived, and is confirmed by now', status(6), () => setStatus(7), 'left out'],
  ['losses that the server has rounded', field(12.345), () => setLosses(12.35), 'sent'],
  ['losses that never left the phone, and a colleague has found more', field(12.345), () => setLosses(12.35), 'told'],
  ['a reading that never left the phone, and a colleague has read the same', reading(5), () => setTask(0, '', 5), 'sent'],
  ['a reading that never left the phone, of work that is cancelled by now with the same one', reading(5), () => cancel(5), 'told'],
  ['a stopped clock', hours('02:41'), () => {}, 'sent'],
  ['a stopped clock that the server has stopped as well', hours('02:41'), () => setRow({ wo_worked_hour: '02:42' }), 'sent'],
  ['a stopped clock, and the chief has entered the hours', hours('02:41'), () => setRow({ wo_worked_hour: '07:55' }), 'told'],
  ['a stopped clock, and the planner has taken a break off', hours('03:00'), () => setRow({ wo_worked_hour: '02:15' }), 'told'],
  ['a stopped clock of somebody who was taken off the work', hours('02:41'), () => (phone.sections['employees'] = []), 'told'],
  ['a started clock that the server has started by its own time', clockStart, () => setRow({ wo_worked_time: ago(59) }), 'left out'],
  ['a started clock that his chief has started for him hours later', startOf(ago(180)), () => setRow({ wo_worked_time: ago(10) }), 'told'],
  ['a result that had arrived', tick, () => setTask(1, 'Tina'), 'sent'],
  ['a result that had arrived, and a colleague has taken it back', tick, () => setTask(0, 'Martin'), 'told'],
  [
    '"not available" for a whole machine, and a colleague has done this task',
    { ...tick, code: 4, fills: true } as Change,
    () => setTask(1, 'Martin'),
    'left out',
  ],
];
for (const [waited, change, happens, outcome] of meanwhile) {
  it(`${waited}: ${outcome}`, async () => {
    const sync = await phone.start();
    // The title is part of the setup here: rewording "never left" changes what the row tests. It
    // has to be set before the change is queued.
    sync['api'].isSilent = waited.includes('never left');
    setTask(0, '');
    setRow({});
    // What the page showed goes along before `happens` alters the server's data; the run can tell
    // a colleague's change only by this difference.
    await sync.sendOrQueue(lost, { ...change, on: phone.seen });
    happens();
    await sync.run();
    // "left out" expects neither a call nor a message.
    expect([phone.sent.length, phone.told.length]).toEqual([outcome === 'sent' ? 1 : 0, outcome === 'told' ? 1 : 0]);
    // Whatever the outcome, the entry is settled and does not wait for another run.
    expect(sync.nbToSync()).toBe(0);
  });
}

/**
 * The start of the clock travels within the entry of the status, as `clocks`, and is not queued by
 * itself. So the fate of the work's start decides on it too.
 */
const begin = async () => {
  const sync = await phone.start();
  const clocks = [{ wo_employee_id: 3, wo_worked_time: '2026-01-31 08:00:00' }];
  await sync.sendOrQueue(lost, { ...status(5), clocks, on: phone.seen } as Change);
  return sync;
};
/**
 * How the title ends, what happens before the sync, and the paths called, in their order. The
 * work's start goes before the clock's; after a refusal the clock is not sent, while a colleague's
 * start of the work leaves the clock's call as the only one. `at` is declared further down, which
 * works because the arrow functions run only within the tests.
 */
const starts: [string, (sync: SyncWorkorderService) => unknown, string[]][] = [
  ['arrives', () => {}, ['maintenance/sync/', 'maintenance/work_orders/7/employees/3']],
  [
    'arrives, before he has stopped it',
    (sync) => sync.sendOrQueue(lost, hours('02:41')),
    ['maintenance/sync/', 'maintenance/work_orders/7/employees/3', 'maintenance/work_orders/7/employees/3'],
  ],
  ['arrives, and the server starts the clock itself', () => setRow({ wo_worked_time: '07:59' }), ['maintenance/sync/']],
  ['is refused', () => (phone.server = () => 412), ['maintenance/sync/']],
  ['comes after a colleague has finished the work', () => setStatus(6), []],
  ['comes after a colleague has started the work', () => Object.assign(phone.work, at(5, 90)), ['maintenance/work_orders/7/employees/3']],
  ['is deleted by its user', (sync) => sync.clear(sync.queue.own('sync_status')), []],
];
for (const [outcome, happens, calls] of starts) {
  it(`a clock starts with the work, whose start ${outcome}`, async () => {
    const sync = await begin();
    await happens(sync);
    await sync.syncAll();
    expect(phone.sent.map(({ path }) => path)).toEqual(calls);
    // The toast of success has to appear exactly when there was neither an alert nor a message
    // about a conflict.
    const isHeard = [phone.alerts, phone.told].some(({ length }) => length);
    expect(phone.toasts.includes('PATROL.SUCCESSFULLY_SYNCED')).toBe(!isHeard);
  });
}

type Steps = WorkOrderStatus[];
/** … and started for the last time so many minutes ago. */
const at = (wo_status: number, minutes?: number) => ({ wo_status, wo_last_start_time: minutes ? ago(minutes) : null });
/**
 * Title, the work as the page showed it, the steps queued, the work as the server has it by now,
 * and the steps that still go out. The start time separates his own step from a colleague's: with
 * status 5 and a start one minute ago his start has arrived, and only [4] is left; with a start
 * five minutes ago it is a colleague's, and nothing goes out.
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
    Object.assign(phone.work, before);
    setRow({});
    const sync = await phone.start();
    for (const step of steps) {
      // The steps that wait are laid over the server's data, so the second step is entered on a
      // page that shows the first as done.
      const on = (await sync.withWaiting({ data: phone.seen })).data;
      // From 08:00 to 10:00 are the two hours. A step other than the start brings this stop along.
      const stop = hours('02:00', { since: '2026-01-31 08:00:00', until: '2026-01-31 10:00:00', fills: true, on });
      await sync.sendOrQueue(lost, { ...status(step), on }, ...(step === 5 ? [] : [stop]));
    }
    Object.assign(phone.work, now);
    // In this row the work itself looks as it did before; only the colleague's feedback shows that
    // it came back.
    if (title.includes('returned')) phone.sections['wo_feedback'] = [{ feedback: 'Leaks', feedback_saved_by: 'M1 Martin' }];
    await sync.run();
    // Calls for an employee's row have no `d`, hence the empty list.
    expect(phone.sent.flatMap(({ body }) => body.d ?? []).map(({ s }) => s)).toEqual(left);
    const booked = phone.sent.filter(({ path }) => path.includes('employees')).map(({ body }) => body);
    // The hours are booked once, even where no step goes out. A row whose last step is the start
    // has queued no stop, so no such call may appear.
    expect(booked).toMatchObject(steps.at(-1) !== 5 ? [{ wo_worked_time: '2026-01-31 08:00:00', wo_worked_hour: '02:00' }] : []);
    expect(sync.nbToSync()).toBe(0);
  });
}
it('hours for which no clock was started are told with their times, though a colleague has done the same', async () => {
  const sync = await phone.start();
  const on = phone.seen;
  for (const step of [5, 4] as const) await sync.sendOrQueue(lost, { ...status(step), on });
  Object.assign(phone.work, at(4, 90));
  await sync.run();
  // One message for both steps, not one for each, and with times to the second, as no clock has
  // kept the hours.
  expect(phone.told).toEqual([
    ['THEIRS_STANDS', expect.stringMatching(/5\. .* \d\d:\d\d:\d\d$/), expect.stringMatching(/4\. .* \d\d:\d\d:\d\d$/)],
  ]);
});
it('who has stopped his clock before the work has the hours that he knows, whatever the server counts by the work', async () => {
  setRow({});
  const sync = await phone.start();
  const on = phone.seen;
  for (const change of [status(5), hours('02:41'), status(4)]) await sync.sendOrQueue(lost, { ...change, on });
  // The server counts four hours when the steps arrive. `setRow` gives nothing back, so the call
  // passes as usual.
  phone.server = (_, { d }) => d && setRow({ wo_worked_hour: '04:00' });
  await sync.run();
  // The last call is the one for the row, and its 02:41 replaces the server's 04:00.
  expect([phone.told, phone.sent.at(-1)!.body.wo_worked_hour]).toEqual([[], '02:41']);
});

/**
 * The start that stands there when the queue runs, and the hours expected. The clock stopped just
 * now, so a start 30 minutes ago gives 00:30. One that lies 30 minutes after the stop gives no
 * hours, but half a minute after it still counts as 00:00.
 */
const sinceThen: [string, string | null, string | undefined][] = [
  ['as it was', ago(180), '03:00'],
  ['half an hour ago', ago(30), '00:30'],
  ['after she has stopped', ago(-30), undefined],
  ['when she stopped, by a clock that goes a little ahead', ago(-0.5).replace(/:00$/, ':01'), '00:00'],
];
for (const [title, wo_worked_time, expected] of sinceThen) {
  it(`a clock that stops while its start is corrected counts from there: ${title}`, async () => {
    const since = ago(180);
    setRow({ wo_worked_time: since });
    const sync = await phone.start();
    // `Clocks.changed` counts from the row's present start to `until`, so the 03:00 entered here
    // holds only while the start is the old one.
    await sync.sendOrQueue(lost, { ...hours('03:00', { since, until: ago(0) }), on: phone.seen });
    setRow({ wo_worked_time });
    await sync.run();
    // '00:00' is a text that is not empty, so that row expects a call and no message.
    expect(phone.sent.map(({ body }) => body.wo_worked_hour)).toEqual(expected ? [expected] : []);
    expect(phone.told).toHaveLength(expected ? 0 : 1);
  });
}

// By the phone it is 10:00:20 and by the server 17:00:20. The clock was started at 15:00:20 server
// time, which to the phone lies five hours ahead; hence it enters 00:00, and two hours are right.
it('who pauses before the phone knows that the server is seven hours ahead has the hours that he has worked', async () => {
  vi.setSystemTime(new Date('2026-03-02T10:00:20'));
  const at = (later: number) => dayjs().add(later, 'hour').format('YYYY-MM-DD HH:mm:ss');
  const since = at(5);
  setRow({ wo_worked_time: since });
  const sync = await phone.start();
  const on = phone.seen;
  await sync.sendOrQueue(lost, { ...status(4), on }, hours('00:00', { since, until: at(0), fills: true, on }));
  // Each answer carries the server's time, from which the phone can learn the difference.
  phone.server = (_, { d }) => {
    if (d) setRow({ wo_worked_time: since, wo_worked_hour: '00:00' });
    return { time: at(7) };
  };
  await sync.run();
  // Before the expectation, so that a failure does not leave the later tests with a fixed date.
  vi.useRealTimers();
  expect([phone.told, phone.sent.at(-1)!.body.wo_worked_hour]).toEqual([[], '02:00']);
});

it('work whose start is refused does not end; pages show what the server has, and what was typed', async () => {
  setTask(0, '');
  const sync = await begin();
  await sync.sendOrQueue(lost, tick, field('B'), status(6));
  // Refuses calls to the work order itself, lists of steps with a start among them, and calls with
  // something in `e`.
  phone.server = (path, { d, e }) => (path.endsWith('/7') || d?.some(({ s }: { s: number }) => s === 5) || e?.length ? 412 : undefined);
  await sync.syncAll();
  await sync.syncAll();
  expect(phone.alerts.join()).not.toContain('GO_ON_ALL_THE_SAME');
  // After two refused runs the status and the task's result are the server's again, while the text
  // typed into the field stays visible.
  const { data } = await sync.withWaiting({ data: phone.seen });
  expect(data).toMatchObject({ item: { wo_status: 3, wo_impact_function: 'B' }, tasks: [{ rows: [{ task_result_code: 0 }] }] });
  phone.server = () => undefined;
  await sync.syncAll();
  const steps = phone.sent.flatMap(({ body }) => body.d ?? []).map(({ s }: { s: number }) => s);
  // Refused calls are recorded as well, so a single 6 at the very end proves that the finish was
  // held back until the start had passed.
  expect([steps.at(-1), steps.filter((s) => s === 6)]).toEqual([6, [6]]);
});

it.each([undefined, 0])('his own steps in a row all arrive, and once, though the answer is %s', async (answer) => {
  const sync = await phone.start();
  const now = Date.now();
  // The steps are entered four, three, two and one hours ago.
  for (const [i, step] of ([5, 4, 5, 4] as const).entries()) {
    vi.setSystemTime(now - 3_600_000 * (4 - i));
    await sync.sendOrQueue(lost, { ...status(step), on: (await sync.withWaiting({ data: phone.seen })).data });
  }
  vi.useRealTimers();
  // The work changes whatever the answer is. `d[2]` is the second start, so the next run finds the
  // paused work with the start time of his own last start, and must not send the steps again.
  phone.server = (_, { d }) => {
    Object.assign(phone.work, { wo_status: 4, wo_last_start_time: d[2].t });
    return answer;
  };
  await sync.run();
  await sync.run();
  expect(phone.sent.map(({ body }) => body.d.map(({ s }: { s: number }) => s))).toEqual([[5, 4, 5, 4]]);
  expect([sync.nbToSync(), phone.told]).toEqual([0, []]);
});

/**
 * One text for both columns, so that an unchanged start is equal to the second.
 */
const began = ago(180);
/**
 * The queued start is 60 minutes ago. Against an unchanged 180 it is sent, against a colleague's
 * 150 it is told, and a server clock at 59 is near enough to be the same start.
 */
const clocks: [string, string, string, 'sent' | 'told' | 'left out'][] = [
  ['is corrected', began, began, 'sent'],
  ['is corrected, by a colleague as well', began, ago(150), 'told'],
  ['showed no time, and runs by that of the server', '0000-00-00 00:00:00', ago(59), 'left out'],
];
for (const [title, before, now, outcome] of clocks) {
  it(`a start got no answer, of a clock that ${title}: ${outcome}`, async () => {
    setRow({ wo_worked_time: before });
    const sync = await phone.start();
    await sync.sendOrQueue(lost, { ...clockStart, on: phone.seen });
    setRow({ wo_worked_time: now });
    await sync.run();
    const sent = phone.sent.map(({ body }) => body.wo_worked_time);
    expect([sent, phone.told.length]).toEqual([outcome === 'sent' ? [started] : [], outcome === 'told' ? 1 : 0]);
  });
}

it('what is said again counts by how often it stands there, whatever the clock of the phone says', async () => {
  const sync = await phone.start();
  const said = (feedback_saved_by: string) => ({ feedback: 'Checked', feedback_saved_by, feedback_saved_time: '2020-01-01 08:00:00' });
  // A function, as the second message needs the page as it is by then.
  const say = (): Change => ({ kind: 'feedback', wo_id: 7, text: 'Checked ', on: phone.seen }); // as keyboards end a word
  phone.sections['wo_feedback'] = [said('T1 Tina')];
  await sync.sendOrQueue(lost, say());
  // A colleague's equal words do not count as his: Tina's still stand there once, as when she
  // wrote, so hers are sent.
  phone.sections['wo_feedback'].push(said('M1 Martin'));
  await sync.run();
  expect(phone.sent).toHaveLength(1);
  // Now hers stand there twice before she writes again. The third makes the difference, and the
  // total stays at one call.
  phone.sections['wo_feedback'].push(said('T1 Tina'));
  await sync.sendOrQueue(lost, say());
  phone.sections['wo_feedback'].push(said('T1 Tina')); // it has arrived
  await sync.run();
  expect([phone.sent.length, sync.nbToSync()]).toEqual([1, 0]);
});

// Of a meter, to which the server adds what is read; it keeps minutes, and two decimals.
const readings: [string, object, { reading: number; time: string }[], string | undefined, 'sent' | 'known' | 'waits'][] = [
  ['at its task, and it is his', { reading: 7.13 }, [], 'yes', 'known'],
  ["at its task, and it is a colleague's", { reading: 7.13 }, [{ reading: 7.13, time: '2026-01-31 11:20' }], 'no', 'sent'],
  ['nowhere', {}, [{ reading: 7.13, time: '2026-01-31 08:04' }], undefined, 'sent'],
  ['at its second', {}, [{ reading: 7.13, time: '2026-01-31 08:05:37' }], undefined, 'known'],
  ['at its task, and he looks first', { reading: 7.13 }, [], 'cancel', 'waits'],
  ['at its minute', { reading: 7.13 }, [{ reading: 7.13, time: '2026-01-31 08:05' }], undefined, 'known'],
  ['at its minute, but not at its task', {}, [{ reading: 7.13, time: '2026-01-31 08:05' }], undefined, 'sent'],
  ['at its minute, and was corrected', { reading: 8 }, [{ reading: 7.13, time: '2026-01-31 08:05' }], undefined, 'known'],
  [
    'at its minute, and was taken back',
    {},
    [
      { reading: 5, time: '2026-01-31 09:10' },
      { reading: 7.13, time: '2026-01-31 08:05' },
    ],
    undefined,
    'known',
  ],
];
for (const [where, task, series, answer, outcome] of readings) {
  it(`a reading that got no answer stands ${where}: ${outcome}`, async () => {
    // Unless `more` says otherwise the task keeps the 5 that stood there before.
    const tasks = (more: object) => [{ rows: [{ wo_task_id: 3, reading: 5, ...more }] }];
    phone.sections['tasks'] = tasks({});
    const sync = await phone.start();
    // On the server this would be 7.13 at 08:05.
    await sync.sendOrQueue(lost, { ...reading(7.126, '2026-01-31 08:05:37'), on: phone.seen });
    phone.sections['tasks'] = tasks(task);
    // Labels and differences belong together by their position.
    const chart = { labels: series.map(({ time }) => time), diffs: series.map((one) => one.reading), values: [] };
    phone.reads = (path) => (path.startsWith('assets') ? { item: { parameter_type: '2' }, chart } : undefined);
    phone.choose = () => answer;
    await sync.syncAll();
    const counts = [phone.sent, phone.told].map(({ length }) => length);
    // A row without an answer expects that nobody is asked. "known" means no call and nothing
    // waiting; only "waits" keeps the entry.
    expect([...counts, sync.nbToSync(), phone.questions]).toEqual([
      outcome === 'sent' ? 1 : 0,
      0,
      outcome === 'waits' ? 1 : 0,
      answer ? 1 : 0,
    ]);
  });
}
