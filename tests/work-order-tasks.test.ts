/*
 * Drives the execution page of a work order in a browser and checks both what the user sees and
 * what the test server holds afterwards. A test prepares the factory's data directly, signs in,
 * acts through page locators and reads the same live objects back, mostly by polling because
 * writes arrive after the tap. Changing those objects once the page has loaded plays a colleague
 * who works at the same time. Rules given to server.set make calls go unanswered, lose their reply
 * or come late. So data is prepared before sign-in, and a rule before the tap it is meant for.
 */
import { stored } from './offline';
import { App, expect, signal, test } from './support';

const ROUND = 1047;
/**
 * Takes the fixture type from the test function itself: with overloads, Parameters looks at the
 * last one, whose third argument is the test body, and that body's first argument holds the
 * fixtures.
 */
type Server = Parameters<Parameters<typeof test>[2]>[0]['server'];
/**
 * Searches again on each call and returns the server's own object, not a copy, so writing to the
 * result changes what the page gets next. The exclamation mark only silences the type check: an
 * unknown id gives undefined, and the first property access on it throws.
 */
const workOrder = (server: Server, id = ROUND) => server.factory.workOrders.find(({ wo_id }) => wo_id === id)!;
const rowsOf = (server: Server, group: number) => workOrder(server).tasks[group].rows as Record<string, any>[];

/** How often each of these readings is stored. */
const times = (server: Server, ...values: number[]) => {
  // Collects the readings of all parameters, whichever meter they belong to, so tests use unusual
  // values such as 55.37 that they can count. Number() makes a stored '58.40' equal to 58.4. The
  // counts come back in the order asked: times(server, 55.37, 75.4) gives [1, 0] when the first is
  // stored once and the second is not.
  const readings = server.factory.parameters.flatMap((parameter) => parameter.readings).map(({ reading }) => Number(reading));
  return values.map((value) => readings.filter((reading) => reading === value).length);
};
/** The round under way, with the tasks of one machine open. */
async function openRound(app: App, server: Server, group: number) {
  // The status is set before sign-in so that the page already loads the round as under way. The
  // group number serves twice, as index into the order's tasks and as position of the card on the
  // page, so both must be in the same order.
  workOrder(server).wo_status = 5;
  await app.signIn('tina', `/maintenance/work-order-execute/${ROUND}`);
  await app.top.locator('app-work-order-tasks .orb-card').nth(group).locator('ion-item').first().click();
}
/**
 * hasText matches any part of the text, so a name must not be contained in the text of another
 * row, or the click finds two rows and fails.
 */
const task = (app: App, name: string) => app.top.locator('app-work-order-tasks .orb-row').filter({ hasText: name });
const openTask = (app: App, name: string) => task(app, name).getByText(name).click();
/** The task that is open. */
const shows = (app: App, name: string) => expect(app.top.locator('app-task-entry')).toContainText(name);
const scan = async (app: App, code: string) => {
  await app.alert('Type the code').locator('input').fill(code);
  await app.alert('Type the code').getByRole('button', { name: 'Ok' }).click();
};

test('each task of a round takes what it asks for, and nothing less', async ({ app, server }) => {
  server.set({ config: { 47: 2 } }); // one after the other
  await openRound(app, server, 1);
  // This is the second task, so under the setting above it is refused until the first is done. The
  // first one then asks for the machine's code before it takes a result.
  await task(app, 'Lubricate bearings').getByRole('button', { name: 'Action Done' }).click();
  await app.alert('previous tasks').getByRole('button').click();
  await task(app, 'Check for leaks').getByRole('button', { name: 'Action Done' }).click();
  await scan(app, 'P 102');
  await expect(app.alert('does not match')).toContainText('P 102');
  await app.answer('Close');
  await app.button('Scan').click();
  await scan(app, 'P 101');
  // Once the right code is scanned, the list is narrowed to that machine. The scan itself books
  // nothing, so "Action Done" has to be tapped a second time.
  await expect(app.top.locator('app-work-order-tasks')).not.toContainText('Filler');
  await task(app, 'Check for leaks').getByRole('button', { name: 'Action Done' }).click();
  await expect(app.toast('Successfully saved')).toBeVisible();

  await openTask(app, 'Lubricate bearings');
  // "Issue Fixed" is held up step by step: a torque with a unit is refused, then the missing
  // remark gets the focus, then the photo is asked for. Only after that does the next task open.
  // The angle brackets in the remark must reach the server just as they were typed.
  await app.input('Torque').fill('40 Nm');
  await app.button('Issue Fixed').click();
  await app.alert('Torque').getByRole('button').click();
  await app.input('Torque').fill('40');
  await app.button('Issue Fixed').click();
  await expect(app.input('Remark')).toBeFocused();
  await app.input('Remark').fill('Grease was <dry>');
  await app.choosePhoto({ by: app.button('Issue Fixed') });
  await shows(app, 'Test safety valve');
  await expect(app.button('Action Done')).toBeHidden();
  await app.button('Click to scan NFC tag').click();
  await app.answer('Ok', 'P101-SV');
  await app.button('Problem Found').click();
  await app.input('Remark').fill('Opens too late');
  await app.button('Problem Found').click();
  await app.answer('Create maintenance request');
  await expect(app.row('Asset')).toContainText('P 101 Feed pump');
  await app.input('Request Name').fill('Safety valve opens too late');
  await app.row('Today').click();
  await app.button('Save').click();
  // The request must carry the machine of the task and the order it came from, though the user
  // enters neither.
  const { asset_id } = workOrder(server).tasks[1];
  await expect
    .poll(() => server.factory.requests[0])
    .toMatchObject({ mr_name: 'Safety valve opens too late', mr_asset_id: asset_id, mr_previous_wo_id: ROUND });

  // These rows show how buttons map to codes: "Action Done" is 1, "Issue Fixed" 2 and "Problem
  // Found" 3. An open task has 0, and "Equipment Not Available" gives 4 in later tests. The torque
  // has to be the number 40, as the text '40' would not match.
  expect(rowsOf(server, 1)).toMatchObject([
    { task_result_code: 1 },
    { task_result_code: 2, wo_task_remark: 'Grease was <dry>', wo_task_ff_2: 40 },
    { task_result_code: 3, wo_task_remark: 'Opens too late' },
  ]);
  // An array in toMatchObject must have the same length, so this also proves that exactly one
  // photo was stored, and that it belongs to the second task.
  expect(server.factory.files.filter(({ kind }) => kind === 'wo_task')).toMatchObject([{ owner: String(rowsOf(server, 1)[1].wo_task_id) }]);
});

test('results, remarks, feedback and a clock are booked in the lists; what a colleague has written of the hours stays', async ({
  app,
  server,
}) => {
  // Both rows are references into the server's data. What the page books later shows up in them
  // without another lookup, and what is written to them here is what the server then holds.
  const [leaks, oil] = rowsOf(server, 3);
  server.set({ config: { 62: 0 } });
  await openRound(app, server, 3);
  const done = (row: Record<string, any>) => task(app, row['task_name']).getByRole('button', { name: 'Action Done' }).click();
  await done(leaks);
  await expect(app.toast('Successfully saved')).toBeVisible();
  // The page still believes in the 1 it has just booked. A remark that was sent along with the
  // page's own copy of the result would turn this 2 back into 1, which the check after the remark
  // would catch.
  leaks['task_result_code'] = 2; // by a colleague
  await task(app, leaks['task_name']).getByRole('button', { name: 'More' }).click();
  await app.answer('Remarks');
  await app.answer('Confirm', 'Welded');
  await expect.poll(() => leaks).toMatchObject({ task_result_code: 2, wo_task_remark: 'Welded' });
  // The feedback is given at a task but belongs to the whole order, so the machine's code and name
  // are put in front of the text to show what it is about.
  await task(app, 'L2-FIL').last().getByRole('button', { name: 'Feedback' }).click();
  await app.answer('Confirm', 'Floor is wet');
  await expect.poll(() => workOrder(server).wo_feedback.map(({ feedback }: any) => feedback)).toEqual(['L2-FIL Filler L2: Floor is wet']);

  const [row] = workOrder(server).employees;
  row.wo_allocated_hour = '07:55'; // by a colleague
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  await expect(app.top.locator('app-wo-employees').getByRole('button', { name: /^(Add|Delete)$/ })).toHaveCount(0); // she doesn't plan
  await app.top
    .locator('app-wo-employees .orb-row')
    .first()
    .getByRole('button', { name: /Start|Stop/ })
    .click();
  // The worked time is awaited first. Without that, the check of the allocated hours could pass
  // before the clock's request has even reached the server, and would prove nothing.
  await expect.poll(() => row.wo_worked_time).toBeTruthy();
  expect(row.wo_allocated_hour).toBe('07:55');

  await app.top.locator('ion-segment-button', { hasText: 'Tasks' }).click();
  // The result and the change of status are tapped without a pause between them. If the status got
  // there first, the result would meet an order on hold, so the result must be sent ahead. The
  // direct check below needs no polling, because by then the new status is already on the page.
  await done(oil);
  await app.button('On hold').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('4. On hold');
  expect(oil['task_result_code']).toBe(1); // it went ahead of the step
  await done(leaks);
  await app.alert('not started yet').getByRole('button', { name: 'Cancel' }).click();
});

test('a result for work that a colleague has cancelled is refused, and the page shows why', async ({ app, server }) => {
  const [screws] = rowsOf(server, 3);
  await openRound(app, server, 3);
  // Waits until the page has loaded the order as under way. Only then is it cancelled on the
  // server, so the tap is made on an outdated page and the refusal has to come from the server's
  // state.
  await expect(task(app, screws['task_name'])).toBeVisible();
  workOrder(server).wo_status = 9;
  await task(app, screws['task_name']).getByRole('button', { name: 'Action Done' }).click();
  await app.alert('This work order is closed').getByRole('button').click();
  await expect(app.row('Status')).toContainText('9. Cancelled');
  expect(screws['task_result_code']).toBe(0);
});

test('what a colleague has done and said shows beside what is typed, and holds up nobody who finishes', async ({ app, server }) => {
  const [screws, oil] = rowsOf(server, 3);
  server.set({ config: { 1: '0', 22: '0' } });
  await openRound(app, server, 3);
  // The page must show the old state before the colleague's changes are made, otherwise it would
  // simply load them and nothing would have to be merged.
  await expect(task(app, oil['task_name'])).toBeVisible();
  Object.assign(oil, { task_result_code: 3, wo_task_remark: 'Leaks' });
  workOrder(server).wo_feedback.push({ wo_id: ROUND, feedback: 'Belt is cracked', feedback_saved_by: 'E005 Tom Weber' });
  // Both texts stay unsaved while the remark below is booked. That booking brings the colleague's
  // result onto the page, and the refresh must not wipe what has been typed in the meantime.
  await app.input('Tested by').fill('Tina');
  await app.input('Feedback').fill('Nearly done');
  await task(app, screws['task_name']).getByRole('button', { name: 'More' }).click();
  await app.answer('Remarks');
  await app.answer('Confirm', 'Tight');
  await expect(task(app, oil['task_name'])).toContainText('Leaks');
  await app.row('Nearly done').getByRole('button', { name: 'Save' }).click();
  await openTask(app, screws['task_name']);
  await app.input('Torque').fill('40');
  await app.button('Close').click();
  await app.button('Finish Work order').click();
  await app.answer('Ok');
  await expect.poll(() => workOrder(server).wo_status).toBe(6);
  // Both feedbacks must be there in either order: finishing the order or saving one's own feedback
  // may not replace the list with the page's older copy.
  expect(workOrder(server).wo_feedback.map(({ feedback }: { feedback: string }) => feedback)).toEqual(
    expect.arrayContaining(['Belt is cracked', 'Nearly done']),
  );
});

test('whoever may only read sees what became of each task, also where others have buttons for it', async ({ app, server }) => {
  const [leaking, checked] = workOrder(server).tasks[3].rows;
  Object.assign(leaking, { task_result_code: 3 });
  Object.assign(checked, { task_result_code: 1 });
  await app.signIn('rosa', `/maintenance/work-order-execute/${ROUND}`);
  await app.top.locator('app-work-order-tasks .orb-card').nth(3).locator('ion-item').first().click();
  // The result is looked up by its label and not as a button, since this user has no button to
  // press but must still be able to read it.
  await expect(task(app, leaking.task_name).getByLabel('Problem Found')).toBeVisible();
  await expect(task(app, checked.task_name).getByLabel('Action Done')).toBeVisible();
});

test('a round where nothing answers makes nobody wait, and arrives once when the line is back', async ({ app, page, server }) => {
  test.slow();
  const work = workOrder(server);
  // Each copy gets its own id from 90000 on, 30 ticks and then 2 measures up to 90031, so that
  // arrivals can be told apart. The scan is switched off to let the taps follow each other
  // directly.
  const copy = (row: any, i: number, task_name: string) => ({ ...row, task_name, wo_task_id: 90_000 + i, wo_task_man_scan: 0 });
  // Adding 10 gives names from "Tick 10" to "Tick 39". With "Tick 1" the text filter would also
  // find "Tick 10" and the rows after it.
  const ticks = Array.from({ length: 30 }, (_, i) => copy(work.tasks[3].rows[0], i, `Tick ${i + 10}`));
  const measures = [0, 1].map((i) => copy(work.tasks[0].rows[0], i + 30, `Measure ${i}`));
  work.tasks = [{ ...work.tasks[3], rows: [...ticks, ...measures] }];
  await openRound(app, server, 0);
  await expect(task(app, 'Measure 1')).toBeVisible();
  await page.evaluate(() => {
    // Keeps the last count of loading covers that was above zero, so one that appeared just
    // briefly still leaves its trace after it has gone. A final '0' therefore means that none was
    // seen at all. Writing the data attribute does not wake the observer again, as it watches
    // child nodes and not attributes.
    const count = () =>
      (document.body.dataset['covers'] = String(document.querySelectorAll('ion-loading').length || (document.body.dataset['covers'] ?? 0)));
    new MutationObserver(count).observe(document.body, { childList: true, subtree: true });
  });
  // From here on nothing is answered, and each call takes 12 seconds to fail. If the page waited
  // for every call, the 30 ticks alone would need six minutes. Instead, each button must show as
  // pressed at once.
  server.set({ match: '', answer: 'none', wait: 12_000 });
  for (const { task_name } of ticks) {
    const done = task(app, task_name).getByRole('button', { name: 'Action Done' });
    await done.click();
    await expect(done).toHaveAttribute('aria-pressed', 'true');
  }
  await openTask(app, 'Measure 0');
  for (const [i, value] of ['50.13', '51.13'].entries()) {
    await shows(app, `Measure ${i}`);
    await app.input('Reading').fill(value);
    await app.button('Save').click();
    await app.button('Action Done').click();
  }
  await expect(page.locator('ion-modal')).toHaveCount(0);
  expect(await page.evaluate(() => document.body.dataset['covers'] ?? '0')).toBe('0');
  await app.choosePhoto();
  await expect(app.row('valve.png')).toBeVisible();

  server.set({ clear: true });
  // The browser itself never went offline, so the event is raised by hand to tell the page that it
  // can send what it has kept.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect.poll(() => server.factory.files.filter(({ name }) => name === 'valve.png').length, { timeout: 120_000 }).toBe(1);
  await expect(app.page.locator('app-sync-bar ion-footer')).toHaveCount(0, { timeout: 60_000 });
  await expect.poll(() => rowsOf(server, 0).every((row) => row['task_result_code'] === 1), { timeout: 60_000 }).toBe(true);
  const done = server.log.filter(({ status }) => status === 200);
  // Gathers the task ids from the successful calls, whichever way they were sent. A batch lists
  // them in body.e. A single call has its id in the path, so "PUT …/tasks/90030" yields [90030].
  // Other calls yield an empty list and drop out.
  const arrived = done.flatMap(
    ({ call, body }) =>
      body.e?.map(({ i }: any) => i) ??
      call
        .match(/^PUT .*tasks\/(\d+)/)
        ?.slice(1)
        .map(Number) ??
      [],
  );
  // The comparison is exact, so an id that is missing or arrived twice fails the test. The plain
  // sort compares as text, which gives numeric order here because all ids have five digits.
  expect(arrived.sort()).toEqual([...ticks, ...measures].map(({ wo_task_id }) => wo_task_id)); // a request that is lost holds back no other task
  await expect.poll(() => times(server, 50.13, 51.13)).toEqual([1, 1]);
});

test('a reading that is corrected while the first is on its way stands there once, though its reply is lost', async ({ app, server }) => {
  const match = 'POST assets/parameters';
  workOrder(server).tasks[0].rows[0].wo_task_man_scan = 0;
  await openRound(app, server, 0);
  await openTask(app, 'Measure temperature');
  // Two rules for the same call, each used up after one request: one takes away a reply, the other
  // holds one back until first.give() is called below.
  server.set({ match, answer: 'lost', times: 1 });
  const first = signal();
  server.set({ match, late: first.given, times: 1 });
  for (const value of ['50.37', '51.37']) {
    await app.input('Reading').fill(value);
    await app.button('Save').click();
    await expect(app.top).toContainText(`Last Reading: ${value}`);
  }
  // Released only after both values are typed, so the correction is really made while the first
  // reading is still under way. In the end each value must be stored once: sending the first again
  // because its reply was lost may not double it, and the correction may not swallow it.
  first.give();
  await app.button('Close').click();
  await expect(app.page.locator('app-sync-bar ion-footer')).toHaveCount(0, { timeout: 60_000 });
  await expect.poll(() => times(server, 50.37, 51.37)).toEqual([1, 1]);
});

test('a reading that is typed counts when its task is done, unless it is doubted', async ({ app, server }) => {
  await openRound(app, server, 0);
  await openTask(app, 'Measure temperature');
  await app.input('Reading').fill('75.4');
  await app.button('Action Done').click();
  // 75.4 lies above the limit of 70, so the user is asked. Cancelling must keep the text in the
  // field and book neither the reading nor the result. 55.37 then goes through without a question.
  await app.alert('Alarm high reached 70°C').getByRole('button', { name: 'Cancel' }).click();
  await expect(app.input('Reading')).toHaveValue('75.4');
  await app.input('Reading').fill('55.37');
  await app.button('Action Done').click();
  await expect.poll(() => rowsOf(server, 0)[0]).toMatchObject({ reading: 55.37, task_result_code: 1 });
  expect(times(server, 55.37, 75.4)).toEqual([1, 0]);
});

/**
 * Each case has a title, the readings to enter (task, value and, where given, how the server
 * fails) and the expected counts of 55.37 and 56.37. In the first case 55.37 is entered at two
 * tasks of one meter, so it must be stored twice. Taking the equal value that already stands there
 * as proof of arrival would leave it at one.
 */
const alike: [string, [string, string, string?][], number[]][] = [
  [
    'at another task of its meter',
    [
      ['Measure 0', '55.37'],
      ['Measure 1', '55.37', 'none'],
    ],
    [2, 0],
  ],
  [
    'from before a correction',
    [
      ['Measure 0', '55.37'],
      ['Measure 0', '56.37'],
      ['Measure 0', '55.37', 'none'],
    ],
    [2, 1],
  ],
];
// Inside this loop "stored" means the expected counts of the case and hides the imported function
// of that name.
for (const [where, entered, stored] of alike) {
  test(`a reading that is lost on its way follows, though the same one stands there ${where}`, async ({ app, page, server }) => {
    const [{ rows }] = workOrder(server).tasks;
    const measures = [0, 1].map((i) => ({ ...rows[0], task_name: `Measure ${i}`, wo_task_id: 90_000 + i, wo_task_man_scan: 0 }));
    // The rows are exchanged inside the existing array, which keeps the server's reference to it
    // valid. The new objects become the server's rows themselves, which is why the last check can
    // read them directly.
    rows.splice(0, Infinity, ...measures);
    await openRound(app, server, 0);
    const match = 'POST assets/parameters';
    for (const [name, value, answer] of entered) {
      await openTask(app, name);
      await app.input('Reading').fill(value);
      if (answer) server.set({ match, answer: 'none', times: 1 });
      // The calls so far are counted before the tap, and the test then waits for exactly one more.
      // This makes sure that the rule set for a single call meets this reading and not the next
      // one. Calls that get no answer are in the log as well.
      const { length } = server.log.filter(({ call }) => call.startsWith(match));
      await app.button('Save').click();
      await expect.poll(() => server.log.filter(({ call }) => call.startsWith(match)).length).toBe(length + 1);
      await app.button('Close').click();
    }
    await page.evaluate(() => dispatchEvent(new Event('online')));
    await expect(app.page.locator('app-sync-bar ion-footer')).toHaveCount(0, { timeout: 60_000 });
    await expect.poll(() => times(server, 55.37, 56.37)).toEqual(stored);
    expect(measures.map((row) => row.reading)).toContain(55.37);
  });
}

test('"Action Done" books only what was typed there, and can be read', async ({ app, page, server }) => {
  const [row] = rowsOf(server, 0);
  row['wo_task_man_scan'] = 0;
  await openRound(app, server, 0);
  await openTask(app, 'Measure temperature');
  await app.input('Reading').fill('55.38');
  await app.button('Save').click();
  await expect.poll(() => times(server, 55.38)).toEqual([1]);
  // Reloading earlier could find the reading still kept on the device, and it might be sent again
  // after the colleague's value.
  await expect.poll(() => stored(app)).not.toContain('55.38'); // the reply has come
  row['reading'] = '58.40'; // by a colleague
  await page.reload();
  await app.top.locator('app-work-order-tasks .orb-card ion-item').first().click();
  await openTask(app, 'Measure temperature');
  await expect(app.input('Reading')).toHaveValue('58.4');
  await app.input('Reading').fill('57,,3');
  await app.button('Action Done').click();
  await app.alert('Enter a number').getByRole('button').click();
  // This is the value the field already showed, so there is nothing new to book. The row must keep
  // the text '58.40', where a booking would have left the number 58.4, and the meter must have no
  // reading of 58.4.
  await app.input('Reading').fill('58.4');
  await app.button('Action Done').click();
  await expect.poll(() => row).toMatchObject({ reading: '58.40', task_result_code: 1 });
  expect(times(server, 55.38, 58.4)).toEqual([1, 0]);
});

/**
 * Each row holds the typed reading, the result button, the answer to the question about the
 * machine's other tasks, the choice that follows a found problem, and the page on which the user
 * ends up. Undefined means that this question is not answered because it is not expected.
 */
const ways: [string, string, string | undefined, string | undefined, RegExp][] = [
  ['55.37', 'Not Done', undefined, undefined, /work-order-execute/],
  ['55.37', 'Equipment Not Available', 'No', undefined, /work-order-execute/],
  ['55.37', 'Equipment Not Available', 'Ok', undefined, /work-order-execute/],
  ['', 'Equipment Not Available', 'Ok', undefined, /work-order-execute/],
  ['55.37', 'Problem Found', undefined, 'Create maintenance request', /request-create/],
];
for (const [reading, result, forAll, follows, next] of ways) {
  const asked = reading ? 'asked once before that is lost' : 'not asked, as nothing is lost';
  test(`"${result}" ${forAll ?? ''} books no typed reading "${reading}": its user is ${asked}`, async ({ app, page, server }) => {
    // One task is left, so the dialog closes after the result and no next task opens.
    rowsOf(server, 0).splice(1);
    await openRound(app, server, 0);
    await openTask(app, 'Measure temperature');
    await app.input('Reading').fill(reading);
    await app.input('Remark').fill('Scale is worn');
    await app.button(result).click();
    if (forAll) await app.answer(forAll);
    if (reading) await app.alert('Not saved data').getByRole('button', { name: 'Ok' }).click();
    if (follows) await app.answer(follows);
    await expect(page).toHaveURL(next);
    // No further dialog may be open, which shows that the warning about the unsaved reading came
    // once and not again on leaving.
    await expect(page.locator('ion-modal, ion-alert')).toHaveCount(0);
    // The remark is awaited before the readings are counted: a count of 0 means something only
    // when the user's input has reached the server.
    await expect.poll(() => rowsOf(server, 0)[0]['wo_task_remark']).toBe('Scale is worn');
    expect(times(server, 55.37)).toEqual([0]);
  });
}

test('an alarming reading on the last task is followed up, though its dialog has closed', async ({ app, page, server }) => {
  rowsOf(server, 0).splice(1);
  await openRound(app, server, 0);
  await openTask(app, 'Measure temperature');
  await app.input('Reading').fill('75');
  // The signal holds the server's reply back until reply.give(). The dialog is gone by then, so
  // the question about a follow-up order has to be asked by something that outlives it.
  const reply = signal();
  server.set({ match: 'POST assets/parameters', late: reply.given });
  await app.button('Action Done').click();
  await app.alert('Alarm high reached 70°C').getByRole('button', { name: 'Ok' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  reply.give();
  await app.alert('follow-up work order').getByRole('button', { name: 'Ok' }).click();
  await expect(page).toHaveURL(/work-order-create.*previous_wo_id=1047/);
});

test('a reading that is answered late reaches only the task it was meant for', async ({ app, server }) => {
  await openRound(app, server, 0);
  await openTask(app, 'Measure temperature');
  await app.button('Action Done').click();
  await app.alert('input the parameter value').getByRole('button').click();
  await app.input('Reading').fill('75 °C');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Reading').fill('75');
  const reply = signal();
  server.set({ match: 'POST assets/parameters', late: reply.given });
  await app.button('Save').click();
  await app.alert('Alarm high reached 70°C').getByRole('button', { name: 'Ok' }).click();
  await expect(app.button('Save')).toBeDisabled();
  // The user moves on while the reading is still unanswered. "Not Done" leaves the result at 0,
  // and the next task asks for the machine's code first.
  await app.button('Not Done').click();
  await scan(app, 'L2-FIL');
  await shows(app, 'Check emergency stop');
  await app.input('Remark').fill('Lamp is broken');
  // The reply comes while another task is open with a half-finished remark. The follow-up question
  // may appear there, but the reading must not land in that task, nor may the typed text be lost.
  reply.give();
  await app.alert('follow-up work order').getByRole('button', { name: 'Cancel' }).click();
  await expect(app.input('Remark')).toHaveValue('Lamp is broken');
  await app.button('Issue Fixed').click();
  await shows(app, 'Check guard switches');
  await app.button('Close').click();
  await expect(task(app, 'Measure temperature')).toContainText('75 °C');
  // The list must match in length, so the two empty objects stand for rows that have to exist but
  // are not checked further.
  expect(rowsOf(server, 0)).toMatchObject([
    { reading: 75, task_result_code: 0 },
    { reading: null, task_result_code: 2, wo_task_remark: 'Lamp is broken' },
    { reading: null, task_result_code: 0 },
    {},
    {},
  ]);
});

test('what a tap in the list leaves open is entered in the task itself, and counts for that task only', async ({ app, page, server }) => {
  const done = (name: string) => task(app, name).getByRole('button', { name: 'Action Done' }).click();
  await openRound(app, server, 0);
  // The tap in the list cannot book this task because something is still needed, so it opens the
  // task instead. It is the last of its group, hence the dialog closes after it, whereas "Check
  // guard switches" leads on to the task that follows it.
  await done('Clean the sensors');
  await app.input('Remark').fill('All clean');
  await app.button('Action Done').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await done('Check guard switches');
  await app.button('Click to scan RFID tag').click();
  await app.button('Action Done').click();
  await shows(app, 'Check belt tension');
  await expect(app.button('Problem Found')).toBeHidden(); // the plan names what can be found
  const first = signal();
  // Holds the first choice back while the second is tapped. The later choice has to win, whatever
  // the order of the replies, so the row must end with 'mp_task_ff_2'.
  server.set({ match: `POST maintenance/work_orders/${ROUND}/tasks_freefields`, wait: first.given, times: 1 });
  await app.row('gives way up to').click();
  await app.row('gives way further').click(); // he corrects himself at once
  first.give();
  await expect(app.row('gives way further').locator('[name=checkbox]')).toBeVisible();
  await app.button('Collect task').click();
  await app.input('Task Name').fill('Replace the belt');
  await app.button('Create').click();
  await expect(app.button('Create')).toBeHidden();
  await app.button('Equipment not available').click();
  // "No" limits the result to this task: the belt gets 4, while its neighbours keep 1 and the
  // first task of the same machine stays at 0.
  await app.alert('every task linked').getByRole('button', { name: 'No' }).click();
  await shows(app, 'Clean the sensors');
  const [{ task_result_code }, , guard, belt, sensors] = rowsOf(server, 0);
  await expect.poll(() => belt).toMatchObject({ wo_task_result: 'mp_task_ff_2', task_result_code: 4 });
  expect(guard).toMatchObject({ task_result_code: 1 });
  expect(sensors).toMatchObject({ task_result_code: 1, wo_task_remark: 'All clean' });
  expect(task_result_code).toBe(0);
  expect(server.log.find(({ call }) => call.startsWith('POST assets/register'))).toMatchObject({
    call: 'POST assets/register/L2-FIL/tasks_collected',
    body: { name: 'Replace the belt', wo_id: ROUND, wo_task_id: belt['wo_task_id'] },
  });

  await app.signIn('sven', `/maintenance/work-order-execute/${ROUND}`); // he may only read
  await app.row('CMP/01').click();
  await expect(app.row('Drain condensate')).toBeVisible();
  await expect(app.top.locator('app-work-order-tasks').getByRole('button', { name: /Done$|More/ })).toHaveCount(1); // the filter's
  await app.row('CMP/01').getByRole('link', { name: 'Asset' }).click();
  // The machine's code contains a slash, which must be encoded in the address or it would split
  // the code into two path segments.
  await expect(page).toHaveURL(/register\/CMP%2F01$/);
});

for (const network of [true, false]) {
  test(`${network ? 'with' : 'without'} a network a machine is set as not available in all its groups, and no remark is lost`, async ({
    app,
    server,
  }) => {
    const [, , done, noted] = rowsOf(server, 0);
    // Results that are already booked must survive when the whole machine is set as not available,
    // so one task in this machine's first group is marked as done beforehand.
    for (const row of [done, rowsOf(server, 2)[0]]) row['task_result_code'] = 1;
    Object.assign(noted, { wo_task_remark: 'Ask Tom first' });
    await openRound(app, server, 3);
    if (!network) server.set({ match: '', answer: 'none' });
    await task(app, 'Check oil level').getByRole('button', { name: 'More' }).click();
    await app.answer('Equipment Not Available');
    await app.alert('every task linked').getByRole('button', { name: 'Ok' }).click();
    if (!network) {
      // Six changes wait to be sent: four of the five tasks in the first group, as one is already
      // done, and both in the last group. This matches the codes below, six times 4 and a single
      // 1.
      await expect(app.button('Details (6)')).toBeVisible();
      server.set({ clear: true }); // it goes by itself
    }
    const codes = () => [...rowsOf(server, 0), ...rowsOf(server, 3)].map((row) => row['task_result_code']);
    await expect.poll(codes).toEqual([4, 4, 1, 4, 4, 4, 4]);
    expect(noted['wo_task_remark']).toBe('Ask Tom first');
    expect(rowsOf(server, 1)[0]['task_result_code']).toBe(0);
    await app.button('Not Done').click();
    await expect(app.top.locator('app-work-order-tasks h2')).toHaveText(['P 101 Feed pump', /^CMP\/01/]);
  });
}

test('the meter is heard only while its task is open, one reading at a time', async ({ app, page, server }) => {
  await page.addInitScript(() => {
    const every = setInterval;
    // Timers with a pause of 4000 ms are not started. Their callback is kept as window.measure, so
    // the test decides when the meter is read, and 0 is returned as the timer's id. Other timers
    // run as usual. The script must be added before the page is opened, since it takes effect on
    // later loads.
    const take = (measure: () => void, pause: number) => (pause === 4000 ? Object.assign(window, { measure }) && 0 : every(measure, pause));
    Object.assign(window, { setInterval: take });
  });
  const measure = () => page.evaluate(() => (window as any).measure());
  await openRound(app, server, 0);
  await openTask(app, 'Measure temperature');
  await app.button('Connect').click();
  await expect(app.button('Disconnect')).toBeVisible();
  await measure();
  await app.alert('54.5 °C').getByRole('button', { name: 'Cancel' }).click();
  await expect(app.alert()).toHaveCount(0);
  await measure();
  await expect(app.alert('-1.5 °C')).toBeVisible();
  // A further measurement while the question about -1.5 is open must neither replace it nor add a
  // second one.
  await measure();
  await app.alert('-1.5 °C').getByRole('button', { name: 'Ok' }).click();
  await app.alert('follow-up work order').getByRole('button', { name: 'Ok' }).click();
  await expect(app.row('Asset')).toContainText('L2-FIL Filler L2');
  await expect(page).toHaveURL(/wo_previous_wo_id=1047/);
  await measure();
  // An alert that stays away cannot be waited for: toBeHidden would pass at once. The half second
  // gives a wrong one time to appear.
  await page.waitForTimeout(500);
  await expect(app.alert()).toBeHidden();
  expect(rowsOf(server, 0)[0]['reading']).toBe(-1.5);
});

test('outsourced work is asked for, declined, and approved level by level', async ({ app, server }) => {
  const id = 1034;
  const { wo_freefields } = workOrder(server, id);
  Object.assign(wo_freefields, {
    wo_ff_15: 'Overhaul',
    wo_ff_17: '机械设备',
    wo_ff_18: 'All',
    wo_ff_20: 0,
  });
  await app.signIn('martin', `/maintenance/work-order-execute/${id}`);
  await expect(app.button('创建委外审批')).toBeDisabled();
  await app.input('维护金额').fill('12000元');
  await app.choose('维护性质', '合同保修外');
  await app.choose('申请人', 'Martin Keller');
  await app.button('创建委外审批').click();
  // An amount with a currency sign is refused, and the plain number is accepted and later stored
  // as the number 12000. After that the approval cannot be started until each level has somebody
  // assigned.
  await app.alert('维护金额').getByRole('button').click();
  await app.input('维护金额').fill('12000');
  await app.button('创建委外审批').click();
  await app.button('发起审批').click();
  await app.alert('部分审批层级未添加人员').getByRole('button').click();
  await app.row('审批流程').click();
  await expect(app.top.getByText('采购部门')).toBeVisible(); // the page below has such a button, too
  await app.top.getByRole('button', { name: 'Add' }).last().click();
  await app.row('Sven Olsen').click();
  await expect(app.row('Sven Olsen')).toBeVisible();
  await app.button('Close').click();
  await app.button('发起审批').click();
  await app.answer('Ok');
  await expect(app.button('发起审批')).toBeHidden();

  const sign = async (user: 'rosa' | 'tina' | 'sven', verdict: string, remark = '') => {
    await app.signIn(user, `/maintenance/work-order-execute/${id}`);
    await app.row('审批流程').click();
    await app.input('反馈').fill(remark);
    await app.button(verdict).click();
    await expect(app.toast('Successfully saved')).toBeVisible();
  };
  await sign('rosa', '同意');
  await sign('tina', '驳回', 'Too dear');
  expect(wo_freefields.outsource_status).toBe(5);
  // After the refusal the approval starts from the first level again, so the first approver signs
  // a second time. The users sign one after another, as the levels follow each other, and the
  // status goes from 5 to 6 with the last one.
  for (const user of ['rosa', 'tina', 'sven'] as const) await sign(user, '同意');
  expect(wo_freefields).toMatchObject({
    outsource_status: 6,
    wo_ff_14: '已批准',
    wo_ff_16: 'E002 Martin Keller',
    wo_ff_19: '合同保修外',
    wo_ff_20: 12000,
  });
});

test('a field of a task that got no answer goes out with "Action Done"', async ({ app, server }) => {
  const [screws] = rowsOf(server, 3);
  await openRound(app, server, 3);
  await openTask(app, screws['task_name']);
  server.set({ match: 'PATCH', answer: 'none' });
  await app.input('Torque').fill('40');
  // Leaving the field is what sends it. As that call gets no answer, the value exists only on the
  // page until "Action Done" takes it along.
  await app.input('Torque').blur();
  await expect(app.toast('not connected')).toBeVisible();
  server.set({ clear: true });
  await app.button('Action Done').click();
  await expect.poll(() => screws).toMatchObject({ wo_task_ff_2: 40, task_result_code: 1 });
  await expect(app.alert()).toHaveCount(0);
});

test('who leaves a task is asked before an option is lost that got no answer; it goes with his next tap', async ({ app, server }) => {
  const belt = rowsOf(server, 0)[3];
  await openRound(app, server, 0);
  await openTask(app, belt['task_name']);
  server.set({ match: `POST maintenance/work_orders/${ROUND}/tasks_freefields`, answer: 'none' });
  await app.row('gives way further').click();
  await expect(app.toast('not connected').first()).toBeVisible();
  await app.button('Action Done').click();
  // The option is not on the server yet, so the task may not close silently. After "Cancel" it
  // must still be ticked, and the next tap sends the option together with the result.
  await app.alert('leave this page').getByRole('button', { name: 'Cancel' }).click();
  await expect(app.row('gives way further').locator('[name=checkbox]')).toBeVisible();
  server.set({ clear: true });
  await app.button('Action Done').click();
  await shows(app, 'Clean the sensors');
  await expect.poll(() => belt).toMatchObject({ wo_task_result: 'mp_task_ff_2', task_result_code: 1 });
});

for (const way of ['Close', 'Action Done']) {
  test(`values that are on their way when their task is left by "${way}" are no loss`, async ({ app, server }) => {
    const [screws] = rowsOf(server, 3);
    await openRound(app, server, 3);
    await openTask(app, screws['task_name']);
    await expect(app.input('Torque')).toBeVisible();
    for (const match of ['GET', 'PATCH']) server.set({ match, late: 400 }); // an ordinary mobile network
    await app.input('Tool used').fill('Wrench');
    // Filling the second field takes the focus from the first and so sends it; the second is sent
    // only by the tap that leaves the task. Both calls are thus still running when the task
    // closes, and that must not raise a warning.
    await app.input('Torque').fill('40');
    await app.button(way).click();
    // Looks for this task by name, because "Action Done" may open the next task in the same kind
    // of dialog.
    await expect(app.top.locator('app-task-entry').filter({ hasText: screws['task_name'] })).toHaveCount(0);
    await expect(app.alert()).toHaveCount(0);
    await expect.poll(() => screws).toMatchObject({ wo_task_ff_1: 'Wrench', wo_task_ff_2: 40 });
  });
}
