/*
 * Plays out in a real browser what becomes of entries made while the server can't be reached: they
 * wait on the phone, survive faults and restarts, and are to arrive once and in order. A test
 * signs in while the server still answers, has `server.set` spoil certain calls, makes its
 * changes, and waits for the count of waiting entries before it goes on. Then it lifts or swaps
 * the fault, starts a sync and looks at both ends: at the page through `App`, and at the server's
 * own records and call list through `server.factory` and `server.log`. The order matters, since a
 * page that is opened after the fault has been set may never get its data.
 */
import { startServer } from '../server/server';
import { WORK } from '../server/factory/work-orders';
import { allSent, breakStorage, fillNew, stored, sync, waiting } from './offline';
import { App, expect, password, signal, test } from './support';

/**
 * The work order that the queue page is opened for. Its `wo_status` tells which change came last:
 * 5 after 'start', 4 after 'hold'. So a 5 at the end of a test that did both means that an old
 * value overtook a newer one.
 */
const WO = WORK.preventive;
/** The app lies in the pocket, where it sends nothing by itself: here the user does. */
test.beforeEach(({ context }) => context.addInitScript(() => Object.defineProperty(document, 'hidden', { get: () => true })));

// Nine entries are made and brought down step by step: eight are left after the faulty runs, three
// when the phone goes out, one at the end. That last one is the refused field, which stays until
// its user deletes it.
test('what was entered without a network survives every fault on the way; what is refused stays and is named', async ({
  app,
  page,
  server,
}) => {
  await app.signIn('tina', `/queue/${WO}`);
  // The page has to stand complete before the next line cuts the network, or there would be no
  // buttons to tap.
  await expect(app.button('start')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  const changes = ['start', 'hold', 'task', 'reading', 'feedback', 'field', 'free field', 'employee'];
  for (const [i, change] of changes.entries()) {
    // The count is awaited after each tap, so that the next change starts when this one is known
    // to be waiting. With `i` from 0 to 7 the eight changes give 1 to 8, and the photo makes it 9.
    await app.button(change).click();
    await waiting(app, i + 1);
  }
  await app.choosePhoto();
  await waiting(app, 9);

  // The phone restarts; what the server says is shown as its user left it.
  server.set({ clear: true });
  await page.reload();
  await waiting(app, 9);
  // What the server knows is still the old state, so these values can come only from the entries
  // on the phone. Status 4 stands for both taps, 'start' and then 'hold': the later one is shown.
  const shown = ['"status": 4', '5400', 'Day', 'Belt changed', 'Tom Weber', 'Clean', '"reading": 42'];
  for (const value of shown) await expect(app.top.locator('#shown')).toContainText(value);

  // The runs meet a gateway that gives up, a lost reply and a lost request. One entry is never taken, and holds up no other.
  const refuseField = () => {
    // Clears first, so it also lifts faults that an earlier step left behind, such as the hanging
    // call before the second restart. For the same reason it has to be called before other faults
    // are set, not after them.
    server.set({ clear: true });
    server.set({ match: `PATCH maintenance/work_orders/${WO}/freefields`, answer: 412, body: { message: 'The shift is closed.' } });
  };
  // One run that ends with the refusal: the alert has to name the work order and the reason, and
  // has to be closed before the count can be checked. `left` includes the refused entry itself.
  const runs = async (left: number) => {
    await sync(app).click();
    await expect(app.alert('The shift is closed.')).toContainText(String(WO));
    await app.answer('Close');
    await waiting(app, left);
  };
  refuseField();
  // The three faults differ in what the server has done: with the 504 and the lost request nothing
  // is recorded, with the lost reply the entries are taken though the phone doesn't learn of it.
  // Sending again must be right in both cases.
  server.set({ match: 'PATCH maintenance/work_orders/', answer: 504, times: 2 });
  server.set({ match: 'POST maintenance/sync', answer: 'lost', times: 1 });
  server.set({ match: 'POST files/attachments', answer: 'none', times: 1 });
  await sync(app).click();
  await expect(app.toast('has failed')).toBeVisible();
  await runs(8);
  // In the next one the phone goes out.
  refuseField();
  // Nobody keeps the `give` of this signal, so the promise never resolves and the call hangs until
  // the reload ends it. By then the count has fallen from eight to three, which shows that entries
  // are struck off during a run and not just at its end.
  server.set({ match: 'POST maintenance/sync_parameters', wait: signal().given });
  await sync(app).click();
  await waiting(app, 3);
  await page.reload();
  refuseField();
  await runs(1);

  const { factory } = server;
  const work = factory.workOrders.find(({ wo_id }) => wo_id === WO)!;
  expect(work).toMatchObject({ wo_status: 4, wo_downtime: 5400 });
  expect(work.employees[0].helpers).toBe('Tom Weber');
  expect(work.tasks[0].rows[0]).toMatchObject({ task_result_code: 1, wo_task_remark: 'Clean' });
  // The rows of all task groups are put into one list first, because the reading may stand in any
  // of them.
  expect(work.tasks.flatMap(({ rows }: any) => rows)).toContainEqual(expect.objectContaining({ reading: 42 }));
  expect(work.wo_feedback.at(-1)).toMatchObject({ feedback: 'Belt changed' });
  // The upload was tried more than once, as its first request got lost. Exactly one file shows
  // that the tries didn't add up.
  expect(factory.files.filter(({ name }) => name === 'valve.png')).toHaveLength(1);

  await app.button('Details').click();
  await expect(app.top).toContainText('The shift is closed.');
  await app.row('Failure Analysis').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.top.getByText('Deleted')).toBeVisible();
});

// One entry waits, the question is asked, a second entry joins, and after 'Ok' one is left:
// deleting covers what was there when the user was asked, not what the queue holds when he
// answers.
test('what joins a queue while its user is asked whether to delete it stays', async ({ app, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  const say = app.button('feedback');
  await expect(say).toBeVisible();
  // Taken before the details open. From then on `app.button` searches the modal, since `top`
  // prefers it to the page below, and would no longer find this button.
  const behind = (await say.elementHandle())!;
  server.set({ match: '', answer: 'none' });
  await say.click();
  await waiting(app, 1);
  await app.button('Details').click();
  await app.row('Feedback').getByRole('button', { name: 'Delete' }).click();
  // The question must stand there before the second entry is made, otherwise both would have been
  // there when it was asked and the test would show nothing.
  await expect(app.alert()).toBeVisible();
  // Sends the event straight to the element. A real tap would be stopped by the modal and the
  // alert that lie over it.
  await behind.dispatchEvent('click');
  await expect(app.row('Feedback')).toContainText('2');
  await app.answer('Ok');
  await expect(app.row('Feedback')).toContainText('1');
});

test('what waits is seen value by value, with why it was refused, and one can be dropped', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WO)!;
  // Kept for the end: 'start' and 'hold' are dropped before anything is sent, so the server's
  // status has to be the same as now.
  const before = work.wo_status;
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  for (const change of ['start', 'hold', 'feedback', 'free field', 'employee']) await app.button(change).click();
  await waiting(app, 5);
  await app.button('Details').click();
  for (const kind of ['Failure Analysis', 'Employees']) await expect(app.row(kind)).toContainText('1');
  await app.button(/^Status/).click();
  const entry = app.top.locator('app-waiting-entries .orb-row');
  // `toHaveText` with a single pattern accepts just one matching row. So 'start' and 'hold',
  // though counted as two of the five, appear as one line with the newer value, 4, and deleting
  // that line makes the whole Status row go.
  await expect(entry).toHaveText(new RegExp(`W.O. ${WO} 4. On hold · .*\\d$`)); // the newest
  await entry.getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.row('Status')).toBeHidden();

  server.set({ clear: true });
  server.set({ match: `PATCH maintenance/work_orders/${WO}/freefields`, answer: 412, body: { message: 'The shift is closed.' } });
  // The buttons in the rows send one kind at a time. That way Feedback can get through while
  // Failure Analysis is refused and keeps its entry together with the reason.
  await app.row('Feedback').getByRole('button', { name: 'Click to sync' }).click();
  await expect(app.row('Feedback')).toBeHidden();
  await app.row('Failure Analysis').getByRole('button', { name: 'Click to sync' }).click();
  await app.alert('The shift is closed.').getByRole('button').click();
  await app.button(/^Failure Analysis/).click();
  await expect(entry).toContainText('Day');
  await expect(entry).toContainText('The shift is closed.');
  expect(work.wo_feedback.at(-1)).toMatchObject({ feedback: 'Belt changed' });
  expect(work.wo_status).toBe(before);
});

test('many task results travel in batches of 80, and one tap on their queue sends them all', async ({ app, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('170 tasks')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await app.button('feedback').click();
  await app.button('170 tasks').click();
  // 170 tasks and the one feedback before them.
  await waiting(app, 171);
  server.set({ clear: true });
  await app.button('Details').click();
  await app.row('Tasks').getByRole('button', { name: 'Click to sync' }).click();
  await expect(app.row('Tasks')).toBeHidden();
  // Only the tasks have gone out so far. The feedback was entered first but still waits, and is
  // sent by the general sync on the page below this modal.
  await app.button('Close').click();
  await sync(app).click();
  await allSent(app);
  const batches = server.log.filter(({ call }) => call === 'POST maintenance/sync').map(({ body }) => [body.e.length, body.g.length]);
  // 170 tasks make 80 + 80 + 10, then the feedback travels alone in the fourth call. Just the last
  // four are compared, because tries made while the network was cut may stand in the log before
  // them.
  expect(batches.slice(-4)).toEqual([
    [80, 0],
    [80, 0],
    [10, 0],
    [0, 1],
  ]);
});

test('a photo whose upload the phone cut short is sent by the next run', async ({ app, page, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  // The wait never ends, so the upload neither succeeds nor fails by itself. It is the reload that
  // breaks it off.
  server.set({ match: 'POST files/attachments', answer: 'none', wait: signal().given });
  await app.choosePhoto();
  // The reload must hit an upload that is under way. Without this wait it could come before the
  // request, and the test would merely show that a waiting photo survives a restart.
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST files/attachments');
  await page.reload();
  server.set({ clear: true });
  await waiting(app, 1);
  await sync(app).click();
  await allSent(app);
  expect(server.factory.files.filter(({ name }) => name === 'valve.png')).toHaveLength(1);
});

test('what the server took without an answer is not sent again', async ({ app, server }) => {
  await fillNew(app, 'Valve stuck');
  // With 'lost' the server does its work and the reply goes missing. The phone has to keep the
  // entry, though a second record must not come of it when it is sent again.
  for (const match of ['POST maintenance', 'POST assets', 'POST files']) server.set({ match, answer: 'lost' });
  await app.button('Save').click();
  await app.answer('Ok');
  await app.open(`/queue/${WO}`);
  server.set({ match: 'PATCH', answer: 412 }); // it has done so already
  // Set after the general 412 and meant to go before it: the first PATCH is carried out without a
  // reply, and a repeat of it is refused.
  server.set({ match: 'PATCH', answer: 'lost', times: 1 });
  for (const [i, change] of ['feedback', 'reading', 'field'].entries()) {
    await app.button(change).click();
    // The new work order already waits, so the count starts at 2: 2, 3 and 4 for the three
    // changes, then 5 with the photo.
    await waiting(app, i + 2);
  }
  await app.choosePhoto();
  await waiting(app, 5);
  server.set({ clear: true });
  await sync(app).click();
  await allSent(app);
  const { workOrders, files, parameters } = server.factory;
  // The newest work order stands first in the list. The comparison below therefore checks two
  // things: that one order has this name, and that it is this one.
  const [made] = workOrders;
  expect(workOrders.filter(({ wo_name }) => wo_name === 'Valve stuck')).toEqual([made]);
  expect(files.filter(({ name }) => name === 'valve.png').map(({ owner }) => owner)).toEqual([String(WO), String(made.wo_id)]);
  const said = workOrders.find(({ wo_id }) => wo_id === WO)!.wo_feedback.map(({ feedback }: any) => feedback);
  expect(said.filter((text: string) => text === 'Belt changed')).toHaveLength(1);
  expect(parameters.flatMap(({ readings }) => readings).filter(({ reading }) => reading === 42)).toHaveLength(1);
});

test('a photo on its way to one work order holds up nothing on another, and who signs out hears of it', async ({ app, page, server }) => {
  await app.signIn('martin', `/maintenance/work-order-execute/${WO}`);
  await expect(app.button('Start')).toBeVisible();
  server.set({ match: 'POST files', answer: 'none' });
  await app.choosePhoto();
  await waiting(app, 1);
  server.set({ clear: true });
  server.set({ match: 'POST files', wait: signal().given });
  await app.open(`/maintenance/work-order-execute/${WORK.underWay}`);
  await sync(app).click();
  // From here on the upload for the first work order is known to hang, with no end to it. That the
  // modal still opens on the second one shows that the two don't wait for each other.
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST files/attachments');
  await app.button('Update Work Order').click();
  await expect(page.locator('ion-modal')).toBeVisible();
  await app.button('Close').click();
  await app.follow('/tabs/tab4'); // a new start would cut it short
  await app.button('Log Out').click();
  // The photo under way counts as not synced, since the server hasn't confirmed it.
  await expect(app.alert('Are you sure')).toContainText('Data not synced: 1');
});

test('a photo that arrived without an answer stands there once, whatever kind of record it belongs to', async ({ app, server }) => {
  const { factory } = server;
  const purchase = factory.lifeCycle.purchases.rows.find(({ status }) => status === 0)!;
  const scrap = factory.operation.scraps.rows.find(({ status }) => status === 0)!;
  const pages = [
    '/assets/register-create/L1-FIL',
    `/life_cycle/purchases/${purchase.code}`,
    `/operation/scraps/${scrap.code}`,
    `/maintenance/permits/${factory.permits[0].permit_id}`,
    '/stock/spare-part-create/SP-1003',
  ];
  // Two rules, because the photos go to two addresses: those of purchases and scraps to the
  // customised one, as the end of the test checks, the others to the usual one.
  for (const match of ['POST files', 'POST customized_24069/24069_attachments']) server.set({ match, answer: 'lost' });
  for (const address of pages) {
    // `signIn` empties localStorage and writes a new session, so it is done once, on the first
    // page. The other four are opened with that session.
    await (address === pages[0] ? app.signIn('martin', address) : app.open(address));
    await app.choosePhoto();
    await expect(app.row('valve.png')).toContainText('Not synced');
  }
  server.set({ clear: true });
  await app.open(`/queue/${WO}`);
  await waiting(app, 5);
  await sync(app).click();
  await allSent(app);
  const owners = factory.files.filter(({ name }) => name === 'valve.png').map(({ kind, owner }) => `${kind} ${owner}`);
  // One line for each of the five pages, in the order they were visited. A photo recorded twice
  // would add a line and fail the comparison.
  expect(owners).toEqual(['asset 3', `lf_purchase ${purchase.id}`, `op_scrap ${scrap.id}`, 'permit 1', 'spare_parts SP-1003']);
  const customised = server.log
    .filter(({ call }) => call.startsWith('POST customized_24069/24069_attachments'))
    .map(({ body }) => body['name']);
  // The log lists calls, not records, so a name appears again when its upload is repeated. The set
  // leaves just the question of which kinds went this way.
  expect([...new Set(customised)]).toEqual(['lf_purchase', 'op_scrap']);
});

test('two tabs of a browser send what waits once, and no old value over a newer one', async ({ app, page, server, context }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: 'P', answer: 'none' });
  await app.button('start').click();
  await waiting(app, 1);
  // A page of the same context, so both tabs share their storage, as two tabs of one browser do.
  // The script in `beforeEach` belongs to the context and applies here too; the stylesheet of the
  // `app` fixture is added to the first page alone.
  const other = new App(await context.newPage(), server);
  await other.open(`/queue/${WO}`);
  await waiting(other, 1);
  await app.button('feedback').click();
  await waiting(app, 2);
  server.set({ clear: true });
  const run = signal();
  server.set({ match: 'POST maintenance/sync', wait: run.given });
  await sync(app).click();
  // The first tab's run is held at the server now. Only then does the second tab start its own, so
  // that the two really overlap.
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST maintenance/sync');
  await sync(other).click();
  run.give();
  await allSent(app);
  // Both tabs have known the waiting 'start', status 5. If the second one still sent it after this
  // 'hold', the status would fall back from 4 to 5.
  await app.button('hold').click();
  await allSent(other);
  await expect.poll(() => server.log.at(-1)).toMatchObject({ call: `PUT maintenance/work_orders/${WO}/status`, status: 200 });
  // The first tab is closed before the second reloads, so nothing it does can correct the outcome
  // any more.
  await page.close();
  await other.page.reload();
  await expect(other.top.locator('#shown')).toContainText('"status": 4');
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WO)!;
  expect(work.wo_status).toBe(4);
  expect(work.wo_feedback.filter(({ feedback }: any) => feedback === 'Belt changed')).toHaveLength(1);
  // Both tabs were told to sync, yet the batch may go out once.
  expect(server.log.filter(({ call }) => call === 'POST maintenance/sync')).toHaveLength(1);
});

test('what is done in two tabs of a browser while one of them sends arrives once, and in its order', async ({ app, server, context }) => {
  await app.signIn('tina', `/queue/${WO}`);
  const other = new App(await context.newPage(), server);
  await other.open(`/queue/${WO}`);
  for (const tab of [app, other]) await expect(tab.button('start')).toBeVisible();
  server.set({ match: 'P', answer: 'none' });
  await app.button('feedback').click();
  await waiting(app, 1);
  server.set({ clear: true });
  const run = signal();
  server.set({ match: 'POST maintenance/sync', wait: run.given, times: 1 });
  await sync(app).click();
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST maintenance/sync');
  await other.button('start').click();
  // Waits until the 'start' of the other tab is stored, and only then taps 'hold' in this one.
  // This fixes the order that the server has to end up with: 5 first, then 4.
  await expect.poll(() => stored(other)).toContain('status');
  await app.button('hold').click();
  run.give();
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WO)!;
  await expect.poll(() => work.wo_status).toBe(4);
  await allSent(app);
  // The reload makes the second tab read the shared queue anew, so its empty queue isn't just what
  // it remembers.
  await other.page.reload();
  await allSent(other);
  expect(work.wo_feedback.filter(({ feedback }: any) => feedback === 'Belt changed')).toHaveLength(1);
});

test('what is said in one tab of a browser while another one uploads stands in its field until the phone has it', async ({
  app,
  server,
  context,
}) => {
  const path = `/maintenance/work-order-execute/${WORK.underWay}`;
  await app.signIn('martin', path);
  const other = new App(await context.newPage(), server);
  await other.open(path);
  for (const tab of [app, other]) await expect(tab.button('On hold')).toBeVisible();
  // Holds one upload for good, so the first tab is still busy while the second one saves.
  server.set({ match: 'POST files', wait: signal().given, times: 1 });
  await app.choosePhoto();
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST files/attachments');
  await other.input('Feedback').fill('Runs again');
  await other.row('Runs again').getByRole('button', { name: 'Save' }).click();
  // The empty field is the sign that the text has been stored. The reload right after it would
  // lose the text if the field were emptied any earlier.
  await expect(other.input('Feedback')).toHaveValue('');
  await other.page.reload();
  await expect(other.row('Runs again')).toBeVisible();
});

test('a step that has to wait for a refused status says so once, and why', async ({ app, server }) => {
  await app.signIn('martin', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: 'P', answer: 'none' });
  await app.button('start').click();
  await waiting(app, 1);
  server.set({ clear: true });
  server.set({ match: 'POST maintenance/sync', answer: 412, body: { message: 'The shift is closed.' } });
  await app.open(`/maintenance/work-order-execute/${WO}`);
  // This step needs the waiting 'start' to go out first, and that is refused. The user should get
  // the reason in one alert, not a second one for the step itself.
  await app.button('Update').click();
  await expect(app.alert()).toContainText('The shift is closed.');
  await expect(app.alert()).toHaveCount(1);
  await app.answer('Close');
  await waiting(app, 1);
});

test('work that is cancelled by now takes no more changes: their user hears it', async ({ app, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('task')).toBeVisible();
  server.set({ match: 'P', answer: 'none' });
  await app.button('task').click();
  await waiting(app, 1);
  server.set({ clear: true });
  // Changes the server's record directly, as if somebody had cancelled the work while the phone
  // was without a network.
  server.factory.workOrders.find(({ wo_id }) => wo_id === WO)!.wo_status = 9;
  await sync(app).click();
  await expect(app.alert('This work order is closed')).toBeVisible();
  await app.answer('Close');
  // The refused entry isn't thrown away; it goes on waiting.
  await waiting(app, 1);
});

test('a refused photo, and the clock of somebody taken off the work, hold up nothing; their user hears of both', async ({
  app,
  page,
  server,
}) => {
  const path = `/maintenance/work-order-execute/${WORK.underWay}`;
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  await app.signIn('martin', path);
  await expect(app.button('Finish')).toBeVisible();
  server.set({ match: 'PUT', answer: 'none' });
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  const button = { name: /Start|Stop/ };
  const clock = app.top.locator('app-wo-employees .orb-row').filter({ has: page.getByRole('button', button) });
  // The text of the row is read now, because it is the only link to the employee who has to be
  // taken off the work further down.
  const whose = await clock.first().innerText();
  await clock.first().getByRole('button', button).click();
  await waiting(app, 1);
  server.set({ clear: true });
  // Keeps those whose name doesn't occur in the row that was tapped. The clock entry on the phone
  // then belongs to somebody the server no longer finds on this work order.
  work.employees = work.employees.filter(({ employee }: any) => !whose.includes(employee));
  await app.open(path);
  await sync(app).click();
  await expect(app.alert('Employees')).toContainText(String(WORK.underWay));
  await app.answer('Close');
  server.set({ match: 'POST files', answer: 413 });
  await app.choosePhoto();
  await app.answer('Close');
  await app.button('Finish').click();
  await app.answer('Ok');
  // Status 6 comes from 'Finish'. It is reached after both refusals, so neither of them stood in
  // its way.
  await expect.poll(() => work.wo_status).toBe(6);
});

test('the phone is full during a sync and restarts: nothing is sent twice, and no old value comes back', async ({ app, page, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  for (const [i, change] of ['start', 'feedback'].entries()) {
    await app.button(change).click();
    await waiting(app, i + 1);
  }
  server.set({ clear: true });
  // Runs in the page as it is loaded now, so the fault lasts until the reload. It comes after both
  // entries are stored, and hits the sync and the first 'hold'.
  await page.evaluate(breakStorage, ['put'] as ['put']);
  await sync(app).click();
  await allSent(app);
  await app.button('hold').click();
  await expect(app.alert('no space left')).toBeVisible();
  await page.reload();
  // The first 'hold' found no space and has to be entered again. The old 'start' must not come
  // back from storage after it: the last call has to be this status, and the work order has to end
  // at 4.
  await app.button('hold').click();
  await expect.poll(() => server.log.at(-1)).toMatchObject({ call: `PUT maintenance/work_orders/${WO}/status`, status: 200 });
  await allSent(app);
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WO)!;
  expect(work.wo_status).toBe(4);
  expect(work.wo_feedback.filter(({ feedback }: any) => feedback === 'Belt changed')).toHaveLength(1);
});

test('fields that are filled in on a slow line are on the phone at once, whenever the app ends', async ({ app, page, server }) => {
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await expect(app.input('Tested by')).toBeVisible();
  server.set({ match: 'PATCH maintenance', wait: signal().given });
  await app.input('Tested by').fill('Tina');
  await app.input('Oil used').fill('3');
  // Filling the second field takes the focus from the first. Nothing follows the second one, so it
  // has to be left explicitly.
  await app.input('Oil used').blur();
  // The PATCH is still hanging, so finding both fields in storage shows that saving them doesn't
  // wait for the server.
  for (const field of ['wo_ff_2', 'wo_ff_3']) await expect.poll(() => stored(app)).toContain(field);
  server.set({ clear: true });
  await page.reload();
  await waiting(app, 2);
  await expect(app.input('Tested by')).toHaveValue('Tina');
  await sync(app).click();
  await allSent(app);
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  // The typed '3' arrives as a number, while the name stays text.
  expect(work.wo_freefields).toMatchObject({ wo_ff_2: 3, wo_ff_3: 'Tina' });
});

test('a queue that cannot be read at once is still there', async ({ app, page, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: 'P', answer: 'none' });
  await app.button('feedback').click();
  await waiting(app, 1);
  // Unlike `page.evaluate`, an init script runs again at each load of this page, so reading is
  // disturbed after the later reloads as well.
  await page.addInitScript(breakStorage, ['get', 2] as ['get', number]);
  server.set({ clear: true });
  await page.reload();
  await expect(app.button('start')).toBeVisible();
  server.set({ match: 'P', answer: 'none' });
  await app.button('start').click();
  // The feedback from before the reload and the new 'start' make 2. A count of 1 would mean that
  // the new entry had overwritten a queue that couldn't be read yet.
  await waiting(app, 2);
  server.set({ clear: true });
  await page.reload();
  await waiting(app, 2);
  await app.open('/tabs/tab4');
  await app.button('Log Out').click();
  await expect(app.alert('Are you sure')).toContainText('Data not synced: 2');
});

test('an entry that the server always fails on holds back no other', async ({ app, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: 'P', answer: 'none' });
  const changes = ['field', 'free field', 'start', 'feedback', 'reading'];
  for (const [i, change] of changes.entries()) {
    await app.button(change).click();
    await waiting(app, i + 1);
  }
  server.set({ clear: true });
  server.set({ match: `PATCH maintenance/work_orders/${WO}`, answer: 500 });
  // Without an answer of its own this rule lets the call through. It is set last so that it goes
  // before the broader one above, which would match this address too; just 'field' keeps failing,
  // and four of the five entries arrive.
  server.set({ match: `PATCH maintenance/work_orders/${WO}/freefields` });
  await sync(app).click();
  // The message is meant for people: a brace would point to raw JSON or a placeholder that was not
  // filled in.
  await expect(app.alert(`Failure Analysis W.O. ${WO}: `)).not.toContainText('{');
  await app.answer('Close');
  await waiting(app, 1);
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WO)!;
  expect(work).toMatchObject({ wo_status: 5, wo_freefields: { wo_ff_1: 'Day' } });
});

test('what waits reaches no other server, but its own under another address', async ({ app, page, server }) => {
  // A second server with records of its own, so that an entry sent to the wrong place would show
  // up there.
  const other = await startServer();
  const status = ({ factory }: typeof server) => factory.workOrders.find(({ wo_id }) => wo_id === WO)!.wo_status;
  const before = status(server);
  // Signs in by hand at the given address. `answer` is the reply to the question that comes up
  // when the address changes: with 'No' the waiting entries are kept back, with 'Yes' they may be
  // sent there.
  const moveTo = async (address: string, answer: string) => {
    await app.open('/login');
    await app.button('Server and language').click();
    await app.top.getByRole('radio', { name: 'Server 1' }).click();
    await app.input('http://').fill(address);
    await app.button('Valid').click();
    await app.answer(answer);
    await app.input(/Email/).fill('tina');
    await app.input(/^Password/).fill(password);
    await app.input(/^Password/).press('Enter');
    // The sign-in has to be through before the next page is opened, or that would cut it off.
    await expect(page).toHaveURL(/tabs/);
    await app.open(`/queue/${WO}`);
    await expect(app.button('start')).toBeVisible();
  };
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: 'PUT', answer: 'none' });
  await app.button('start').click();
  await waiting(app, 1);
  server.set({ clear: true });

  // Ends the session without 'Log Out', which would ask about the data that is not synced.
  await page.evaluate(() => localStorage.removeItem('CapacitorStorage.mobile_refresh_token'));
  await moveTo(`localhost:${other.port}`, 'No');
  await waiting(app, 1);
  await expect(sync(app)).toBeHidden();
  await app.button('Details').click();
  await expect(app.row('For another server')).toContainText(server.url);

  await page.evaluate(() => localStorage.removeItem('CapacitorStorage.mobile_refresh_token'));
  // The same host and port in capitals, so the address reads differently but leads to the server
  // the entry was made for.
  await moveTo(`LOCALHOST:${server.port}`, 'Yes');
  await sync(app).click();
  await allSent(app);
  // The first server has taken the 'start' and stands at 5, while the second still has the status
  // that the first one began with.
  expect([before, status(server), status(other)]).toEqual([before, 5, before]);
  // The fixture closes just the server it started itself.
  await other.close();
});
