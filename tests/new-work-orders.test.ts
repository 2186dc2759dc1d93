/*
 * Tests of work orders that are created on the phone while requests or their answers get lost, and
 * are sent later. Most start with `fillNew` or `openNew`, work on the waiting order, press the
 * sync button and wait with `allSent` before they read the factory. A failure is set before the
 * click it should hit and cleared before the sync that should succeed. Signals hold an answer back
 * until the test lets it go, which fixes what the user is doing at the moment the new number
 * arrives. The request log shows in which order things left the phone.
 */
import { WORK } from '../server/factory/work-orders';
import { openNew, allSent, breakStorage, fillNew, stored, sync, waiting } from './offline';
import { App, Server, expect, password, picture, signal, test } from './support';

const WO = WORK.preventive;
const HOUR = 3_600_000;
/** The app lies in the pocket, where it sends nothing by itself: here the user does. */
test.beforeEach(({ context }) => context.addInitScript(() => Object.defineProperty(document, 'hidden', { get: () => true })));
/**
 * Presses one of the work buttons and confirms its question; it does not wait for the result, so
 * callers check that themselves.
 */
const step = async (app: App, name: string) => {
  await app.button(name).click();
  await app.answer('Ok');
};
/** The requester signs; the work ends with that. */
const sign = async (app: App) => {
  // The drawing must be on the pad before its Save is pressed. The button is looked up inside the
  // pad, because the page has another Save for the feedback.
  await app.draw();
  await app.top.locator('app-signature-pad').getByRole('button', { name: 'Save' }).click();
};
const finish = async (app: App) => {
  await sign(app);
  await app.alert('already finished').getByRole('button').click();
};
/** What has left the phone for a work order, in its order. */
const callsFor = ({ log }: Server, id: unknown) =>
  log.flatMap(({ call, body }) => {
    // Each request becomes readable entries, and the ones that do not matter become an empty list,
    // which `flatMap` drops. One sync request may carry several steps: a body with s 5 and s 6
    // gives 'step 5', 'step 6'.
    if (call.startsWith('POST files')) return `photo ${body['id']}`;
    if (call === 'POST maintenance/sync') return body['d'].map(({ s }: { s: number }) => `step ${s}`);
    return call === `POST maintenance/work_orders/${id}/signature` ? 'signature' : [];
  });

test('a work order made without a network is carried out and signed there, and arrives whole', async ({ app, server }) => {
  test.slow();
  server.set({ config: { 21: '0', 62: '0', 89: 0 } });
  await fillNew(app, 'Belt slips');
  // The server goes silent only after `fillNew`, which needs it for signing in and for the lists
  // to choose from.
  server.set({ match: '', answer: 'none' });
  await app.button('Save').click();
  await app.answer('Ok');
  server.set({ clear: true });

  // Somebody else takes the phone.
  await app.signIn('tom', '/maintenance/work-order-list/execute');
  // The list must have loaded before the next check, or the missing row would mean nothing. Tom
  // must see neither Tina's waiting work order nor a bar that offers to send it.
  await expect(app.row('Monthly service')).toBeVisible();
  await expect(app.row('Not synced')).toBeHidden();
  await allSent(app);

  await app.signIn('tina', '/maintenance/work-order-list/i_created');
  await app.row('Belt slips').click();
  await app.choose('Priority', 'This week');
  await app.choose('Type', 'Corrective');
  await app.row('More').click();
  // One hour and no minutes must be shown as 01:00, and the server must later receive the same
  // text for both fields.
  for (const field of ['Downtime', 'Production Losses']) {
    await app.row(field).click();
    await app.input('Hour').fill('1');
    await app.input('Minute').fill('0');
    await app.button('Ok').click();
    await expect(app.row(field)).toContainText('01:00');
  }
  await app.choosePhoto({ names: ['belt.png'] });
  await expect(app.toast('Not synced')).toBeVisible();
  await expect(app.row('belt.png')).toBeVisible();
  // Leaving the page and opening it again shows that the photo was stored and not merely
  // displayed.
  await app.back();
  await app.row('Belt slips').click();
  await expect(app.row('belt.png')).toBeVisible();
  await app.input('Feedback').fill('Needs a new belt');
  await app.button('Save').click();
  // The emptied field is the sign that the feedback was taken; only then does the test go on to
  // the signature.
  await expect(app.input('Feedback')).toHaveValue('');
  await app.draw();
  // The feedback has a Save of its own, so the signature's is taken as the last one on the page.
  const accept = () => app.top.getByRole('button', { name: 'Save' }).last().click();
  await accept();
  // Signing work that was never started first asks two questions. Confirming both starts the work
  // but does not finish it, hence the disabled Start and the second `accept` below, which uses the
  // drawing already on the pad.
  for (const question of ['not started yet', 'Confirm start']) await app.alert(question).getByRole('button', { name: 'Ok' }).click();
  await expect(app.button('Start')).toBeDisabled();
  // Within this loop `step` is a button name and hides the helper above.
  for (const step of ['On hold', 'Start']) {
    await app.button(step).click();
    await app.answer('Ok');
  }
  await accept();
  await app.alert('already finished').getByRole('button').click();
  await sync(app).click();
  await allSent(app);

  // The server puts new work orders at the front, so the first row is the one just sent.
  const [made] = server.factory.workOrders;
  expect(made).toMatchObject({ wo_name: 'Belt slips', wo_type_id: 1, wo_priority_id: 3, wo_status: 6, acceptance: { found: true } });
  expect(made).toMatchObject({ wo_downtime: '01:00', wo_prod_losses: '01:00', wo_last_start_time: expect.stringMatching(/^\d/) });
  expect(made.wo_feedback).toEqual([expect.objectContaining({ feedback: 'Needs a new belt' })]);
  // Files hold their owner as text, so the number has to be converted before it is compared.
  const files = server.factory.files.filter(({ kind, owner }) => kind === 'wo' && owner === String(made.wo_id));
  expect(files.map(({ name }) => name)).toEqual(['valve.png', 'belt.png']);
  // Everything entered offline must end up on one work order, not on a second one of the same
  // name.
  expect(server.factory.workOrders.filter(({ wo_name }) => wo_name === 'Belt slips')).toHaveLength(1);
  await expect(app.row('Belt slips')).toContainText(String(made.wo_id));
});

test('the app dies while a feedback and a new work order with its photo are first sent', async ({ app, page, server }) => {
  // The request must have reached the server's log before the page is left; leaving earlier would
  // test an app that died before it sent anything.
  const dieDuring = async (call: string) => {
    await expect.poll(() => server.log.at(-1)!.call).toBe(call);
    await page.goto('about:blank');
  };
  // Nobody keeps this signal, so it is never given and the request hangs until the page goes. The
  // match is also the beginning of the feedback call, which therefore hangs as well.
  server.set({ match: 'POST maintenance/work_orders', answer: 'none', wait: signal().given });
  await fillNew(app, 'Pump leaks');
  await app.button('Save').click();
  await dieDuring('POST maintenance/work_orders');
  await app.open(`/queue/${WO}`);
  await app.button('feedback').click();
  await dieDuring(`POST maintenance/work_orders/${WO}/feedback`);
  server.set({ clear: true });
  await app.open(`/queue/${WO}`);
  // Two entries have survived both deaths: the feedback, and the work order together with its
  // photo.
  await waiting(app, 2);
  await sync(app).click();
  await allSent(app);
  const { workOrders, files } = server.factory;
  expect(workOrders[0]).toMatchObject({ wo_name: 'Pump leaks' });
  // New files go to the end of their list, while new work orders go to the front. The photo must
  // carry the number that the work order got only now.
  expect(files.at(-1)).toMatchObject({ name: 'valve.png', owner: String(workOrders[0].wo_id) });
  expect(workOrders.find(({ wo_id }) => wo_id === WO)!.wo_feedback.at(-1)).toMatchObject({ feedback: 'Belt changed' });
});

test('a work order that its user deletes under the details takes its page with it', async ({ app, server }) => {
  await fillNew(app, 'Fan loud');
  // 'P' fits POST and PUT but not GET: nothing can be saved, while lists and pages still load.
  server.set({ match: 'P', answer: 'none' });
  await app.button('Save').click();
  await app.answer('Ok');
  await app.open('/maintenance/work-order-list/i_created');
  await app.row('Fan loud').click();
  await expect(app.button('Start')).toBeVisible();
  await app.button('Details').click();
  await app.row('Work Order').getByRole('button', { name: 'Delete' }).click();
  await expect(app.alert('valve.png')).toBeVisible(); // it goes with it
  await app.answer('Ok');
  // The page beneath the dialog showed the deleted work order, so closing the dialog must lead to
  // the list and not back to it.
  await app.button('Close').click();
  await expect(app.page).toHaveURL(/work-order-list/);
  await expect(app.row('Fan loud')).toBeHidden();
});

test('the session ends while a work order is saved: its user finds it after signing in', async ({ app, server }) => {
  await fillNew(app, 'Chain loose');
  // The refresh is refused along with the expired session, so the app cannot renew it quietly and
  // has to ask for the password.
  server.set({ expire: true, match: 'POST auth/refresh', answer: 401 });
  await app.button('Save').click();
  await expect(app.alert('session has expired')).toBeVisible();
  server.set({ clear: true });
  await app.answer('Sign in', password);
  // Signing in does not rescue the interrupted Save, which ends with this message. The work order
  // is kept on the phone all the same, as its row in the list shows.
  await app.alert('Timeout').getByRole('button').click();
  await expect(app.page).toHaveURL(/work-order-list/);
  await expect(app.row('Chain loose')).toContainText('Not synced');
  await sync(app).click();
  await allSent(app);
  expect(server.factory.workOrders[0]).toMatchObject({ wo_name: 'Chain loose' });
});

test('two tabs that work on one new work order keep what was entered in both', async ({ app, page, server }) => {
  await app.signIn('tina', '/maintenance/work-order-create?asset_id=3&asset=L1-FIL%20Filler%20L1');
  await app.input('Work order name').fill('Belt slips');
  await app.choose('Type', 'Breakdown');
  await app.choose('Priority', 'Today');
  await app.choose('Speciality', 'Mechanics');
  server.set({ match: 'POST maintenance', answer: 'none' });
  await app.button('Save').click();
  await app.alert('Timeout').getByRole('button').click();
  await app.open('/maintenance/work-order-list/i_created');
  await app.row('Belt slips').click();
  await expect(app.button('Start')).toBeVisible();
  // Waits for the field to empty, so that a following step cannot overtake this feedback.
  const say = async (tab: App, text: string) => {
    await tab.input('Feedback').fill(text);
    await tab.button('Save').click();
    await expect(tab.input('Feedback')).toHaveValue('');
  };
  // A second page in the same browser context shares its storage and session, just like a second
  // tab.
  const other = new App(await page.context().newPage(), server);
  await other.page.goto(page.url());
  await other.input('Description').fill('Belt was torn');
  await say(other, 'Spare ordered');

  await app.button('On hold').click();
  await app.row('2 Waiting outsource').click();
  await app.alert('Are You Sure').getByRole('button', { name: 'Ok' }).click();
  await app.alert('NA# 2').getByRole('button', { name: 'Ok' }).click();
  await app.button('Start').click();
  await app.answer('Ok');
  await expect(app.button('Start')).toBeDisabled();
  await say(app, 'Running again');
  // A reload would cut off a write that is still running, so the test first waits until the text
  // is in the stored file.
  await expect.poll(() => stored(app)).toContain('Running again');
  await page.reload();
  await expect(app.button('Start')).toBeDisabled();
  // The description was typed in the other tab. Finding it here, beside this tab's own feedback,
  // shows that neither tab overwrote the other's entries.
  await expect(app.input('Description')).toHaveValue('Belt was torn');
  for (const text of ['Spare ordered', 'Running again']) await expect(app.top.getByText(text)).toBeVisible();

  // One of them sends it: what is done in the other one follows.
  server.set({ clear: true });
  await sync(app).click();
  await expect(page).toHaveURL(/work-order-execute/);
  // The other tab still shows the work order as it was before it got its number. What is entered
  // there must go to the same one and not create another.
  await say(other, 'Tested');
  await expect(other.page).toHaveURL(/work-order-execute/);
  const said = () => server.factory.workOrders[0].wo_feedback.map(({ feedback }: { feedback: string }) => feedback);
  // The full list in its order rules out feedback that is missing as well as feedback sent twice
  // by the two tabs.
  await expect.poll(said).toEqual(['Spare ordered', 'Running again', 'Tested']);
});

test('its number comes while its user types, takes a photo and is asked: all of it arrives, once', async ({ app, page, server }) => {
  await openNew(app, server, 'Chain loose', 'none');
  const number = signal();
  server.set({ match: 'POST maintenance/work_orders', late: number.given });
  await sync(app).click();
  // The wait begins before the click, since the event could otherwise pass unnoticed; it is
  // awaited only afterwards.
  const chooser = page.waitForEvent('filechooser');
  await app.button('Open Album').click();
  const album = await chooser;
  await app.input('Feedback').fill('Needs a new chain');
  await app.button('Start').click();
  // Three things are open at this moment: the file chooser, the typed but unsaved feedback and the
  // unanswered question about starting. Each is completed only after the number has come.
  number.give();
  await allSent(app);
  await app.answer('Ok');
  await album.setFiles({ ...picture, name: 'chain.png' });
  await expect(app.toast('chain.png')).toBeVisible();
  await app.button('Save').click();
  await expect(page).toHaveURL(/work-order-execute/); // once nothing is typed any more
  await expect(app.button('Start')).toBeDisabled();
  await expect(app.row('chain.png')).toBeVisible();
  const [made] = server.factory.workOrders;
  // Polled because the step and the feedback may still be on their way. Status 5 and a single
  // feedback show that each arrived, and that the feedback was not doubled.
  await expect.poll(() => [made.wo_status, made.wo_feedback.length]).toEqual([5, 1]);
});

test('its number closes no dialog: what is entered there arrives', async ({ app, server }) => {
  await openNew(app, server, 'Chain loose', 'none');
  const number = signal();
  server.set({ match: 'POST maintenance/work_orders', late: number.given });
  await sync(app).click();
  await app.row('More').click();
  await app.row('Downtime').click();
  await app.input('Hour').fill('1');
  await app.input('Minute').fill('30');
  number.give();
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST files/attachments'); // pages have heard of the number
  // The dialog was opened for the work order without a number and is confirmed when it has one;
  // the downtime must reach the numbered one.
  await app.button('Ok').click();
  await expect.poll(() => server.factory.workOrders[0].wo_downtime).toBeTruthy();
});

test('who leaves its page while it gets its number stays where he has gone', async ({ app, page, server }) => {
  await openNew(app, server, 'Fan loud', 'none');
  // The list was open before, so its scripts are already in memory. After the reload they have to
  // be fetched again, which lets the route below hold up the way to the list.
  await page.reload();
  await expect(app.button('Start')).toBeVisible();
  const [list, number] = [signal(), signal()];
  // Set after the reload, so the work order's own page loads normally and only later scripts wait
  // for `list.give()`.
  await page.route('**/*.js', (route) => list.given.then(() => route.continue()));
  server.set({ match: 'POST maintenance/work_orders', late: number.given });
  await sync(app).click();
  await app.button(/^back$/i).click();
  number.give();
  // The bar disappears once the number has been dealt with, so it has arrived while the list is
  // still loading.
  await expect(sync(app)).toBeHidden();
  list.give();
  await app.button('Close').click(); // the list asks for a place
  await expect(app.row('Fan loud')).toContainText(String(server.factory.workOrders[0].wo_id));
  // A wrong jump to the work order's page could come late, and the URL is right already. Only
  // letting time pass gives such a jump the chance to show itself.
  await page.waitForTimeout(1000);
  await expect(page).toHaveURL(/work-order-list/);
});

test('work on one whose answer was lost is booked by its own times, and the signature comes last', async ({ app, page, server }) => {
  // The clock is replaced before the app opens, so the times it notes follow `fastForward` from
  // the start.
  await page.clock.install();
  await openNew(app, server, 'Belt slips', 'lost');
  // Already there: the server created it, and only the phone does not know.
  const [made] = server.factory.workOrders;
  await step(app, 'Start');
  await expect(app.button('Start')).toBeDisabled();
  await page.clock.fastForward(HOUR);
  await finish(app);
  await page.clock.fastForward(3 * HOUR);
  // Emptied so that `callsFor` reports only what this sync sends, without the first attempt to
  // create the work order.
  server.log.length = 0;
  await sync(app).click();
  await allSent(app);
  expect(made).toMatchObject({ wo_status: 6, acceptance: { found: true } });
  expect(made.employees).toMatchObject([{ employee_name: 'Tina Brandt', wo_worked_time: made.wo_start_time }]);
  // Started at 0 h, finished at 1 h, sent at 4 h: the difference must be 1. Booking both steps
  // when they are sent would give about 0. `toBeCloseTo` allows 0.005 h here, which is 18 seconds.
  expect((Date.parse(made.wo_finish_time) - Date.parse(made.wo_start_time)) / HOUR).toBeCloseTo(1);
  // The signature must follow both steps, since it accepts finished work; the photo goes after
  // them.
  expect(callsFor(server, made.wo_id)).toEqual(['step 5', 'step 6', 'signature', `photo ${made.wo_id}`]);
});

test('nobody is asked or told about one that nobody else has touched, however often its answer was lost', async ({ app, server }) => {
  await openNew(app, server, 'Lamp out', 'none');
  await app.choose('Priority', 'This week');
  await step(app, 'Start');
  // The work order never reached the server before; this sync creates it there, but the phone
  // takes the attempt for a failure and keeps everything.
  server.set({ match: 'POST maintenance/work_orders', answer: 'lost' });
  await sync(app).click();
  await expect(app.toast('has failed')).toBeVisible();
  server.set({ clear: true });
  await app.input('Description').fill('Above the infeed');
  // Leaving the field hands the entry over, so it is part of the next sync.
  await app.input('Description').blur();
  await sync(app).click();
  await allSent(app);
  await expect(app.alert()).toHaveCount(0);
  const made = server.factory.workOrders.filter(({ wo_name }) => wo_name === 'Lamp out');
  // One row with all three changes: the repeated request neither made a second work order nor lost
  // what was entered between the attempts.
  expect(made).toMatchObject([{ wo_status: 5, wo_priority_id: 3, wo_description: 'Above the infeed' }]);
});

test('one that has its number is a work order like any other: its page comes, and steps go out at once', async ({ app, page, server }) => {
  await openNew(app, server, 'Chain loose', 'none');
  const photo = signal();
  // Only the photo is held back, so the number arrives while the upload is still open.
  server.set({ match: 'POST files', late: photo.given });
  await sync(app).click();
  await expect(page).toHaveURL(/work-order-execute/); // nobody waits for the photo
  photo.give();
  await step(app, 'Start');
  // Nobody presses the sync button for this step, unlike the steps made before there was a number.
  await expect.poll(() => server.factory.workOrders[0].wo_status).toBe(5);
  await app.button('back').click();
  await expect(app.row('Chain loose')).toBeVisible();
});

test('a full phone shows no signature that it could not store; after a reload "back" leads to the list', async ({ app, page, server }) => {
  await openNew(app, server, 'Guard rattles', 'none');
  await step(app, 'Start');
  await expect(app.button('Start')).toBeDisabled();
  // The function runs inside the page. No count is passed, so writing the stored changes fails
  // until the reload; the start above was stored before.
  await page.evaluate(breakStorage, ['put'] as ['put']);
  await sign(app);
  await app.alert('no space left').getByRole('button').click();
  const pad = app.top.locator('app-signature-pad');
  // The name would suggest an accepted signature. It must be absent and Save still offered, so
  // that the user can try again.
  await expect(pad).not.toContainText('Tina');
  await expect(pad.getByRole('button', { name: 'Save' })).toBeVisible();
  await page.reload();
  // The start has survived the reload; the failed write did not damage what was stored earlier.
  await expect(app.button('Start')).toBeDisabled();
  await app.back();
  await expect(page).toHaveURL(/work-order-list$/);
  await expect(app.alert()).toHaveCount(0);
});
