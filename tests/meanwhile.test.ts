/*
 * Carries out work orders while answers stay away or the server's rows change underneath, and
 * checks what is stored in the end. Where the line is cut, the order is opened first, then
 * server.set stops the answers, the user acts, and after clear the waiting changes are sent by
 * sync. A colleague's change is written into server.factory after the page has read the order, so
 * that the app works with an older state than the server.
 */
import { now } from '../server/rows';
import { allSent, choosePhoto, sync, waiting } from './offline';
import { App, Server, expect, test } from './support';

// A work order is carried out while a colleague works on it too, or the line is slow.

const HOUR = 3_600_000;
const workOrder = (server: Server, id: number) => server.factory.workOrders.find(({ wo_id }) => wo_id === id)!;
/**
 * The row is found only after its segment was opened. What comes back is a locator, which searches
 * anew at each use and so stays usable after a reload.
 */
const clockOf = async (app: App, name: string) => {
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  return app.top.locator('app-wo-employees .orb-row', { hasText: name });
};

test('hours count from the start of a clock as it was corrected while it stopped without a network', async ({ app, server }) => {
  const work = workOrder(server, 1010);
  const row = work.employees.find(({ employee_name }: any) => employee_name === 'Tom Weber');
  // Three hours ago, far enough from the corrected start to tell which of the two was used.
  row.wo_worked_time = now(-3 / 24);
  await app.signIn('martin', '/maintenance/work-order-execute/1010');
  const clock = await clockOf(app, 'Tom Weber');
  await expect(clock).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await clock.getByRole('button', { name: 'Stop' }).click();
  await waiting(app, 1);
  // The Swedish format puts year, month and day first and then the time, so 16 characters keep
  // everything but the seconds. The zone is the one in which the server's rows are written.
  const halfAnHourAgo = new Date(Date.now() - HOUR / 2).toLocaleString('sv', { timeZone: 'Europe/Berlin' });
  row.wo_worked_time = halfAnHourAgo.slice(0, 16); // as the planner has typed it
  server.set({ clear: true });
  await sync(app).click();
  await allSent(app);
  // The corrected start has lost its seconds, so the minutes may come out as 30 or 31. Counting
  // from the old start would give about three hours.
  expect(row.wo_worked_hour).toMatch(/^00:3[01]$/);
});

test.describe('on a phone whose clock stands in another zone than that of the server', () => {
  test.use({ timezoneId: 'Asia/Shanghai' });
  test('a clock counts the hours between its start and its stop', async ({ app, page, server }) => {
    const work = workOrder(server, 1010);
    const row = work.employees.find(({ employee_name }: any) => employee_name === 'Tina Brandt');
    // With neither a start nor hours the row offers "Start".
    Object.assign(row, { wo_worked_time: null, wo_worked_hour: null });
    // Has to come before the page is loaded, so that the app takes its time from the clock that is
    // moved later.
    await page.clock.install();
    await app.signIn('tina', '/maintenance/work-order-execute/1010');
    const clock = await clockOf(app, 'Tina Brandt');
    await clock.getByRole('button', { name: 'Start' }).click();
    await expect(app.toast('saved')).toBeVisible();
    await page.reload();
    // Called for opening the segment again after the reload; the locator from before still serves.
    await clockOf(app, 'Tina Brandt');
    await expect(clock.getByRole('button', { name: 'Stop' })).toBeVisible();
    server.set({ match: '', answer: 'none' });
    // Moves the time of the browser only. Shanghai is six or seven hours ahead of Berlin, so
    // mixing the two zones would be far off 01:00.
    await page.clock.fastForward(HOUR);
    await clock.getByRole('button', { name: 'Stop' }).click();
    await expect(clock).toContainText('01:00');
    await waiting(app, 1);
    server.set({ clear: true });
    await sync(app).click();
    await expect.poll(() => row.wo_worked_hour).toBe('01:00');
  });
});

test('the requester signs while a video is still on its way', async ({ app, server }) => {
  server.set({ config: { 21: '0', 89: 1 } });
  const work = workOrder(server, 1010);
  await app.signIn('martin', '/maintenance/work-order-execute/1010');
  await expect(app.button('On hold')).toBeVisible();
  // Keeps the upload under way for 20 seconds, long enough to sign meanwhile.
  server.set({ match: 'POST files', wait: 20_000, times: 1 });
  await choosePhoto(app, 'video.png');
  // Once the upload is in the log it has begun, and only then is the signature drawn.
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST files/attachments');
  await app.draw();
  await app.top.locator('app-signature-pad').getByRole('button', { name: 'Finish' }).click();
  await app.alert('already finished').getByRole('button').click();
  expect(work).toMatchObject({ wo_status: 6, acceptance: { found: true } });
  const isThere = () => server.factory.files.some(({ name }) => name === 'video.png');
  // Shows that the order was finished before the video arrived. The limit of 30 seconds below
  // leaves room for the 20 of the upload.
  expect(isThere()).toBe(false);
  await expect.poll(isThere, { timeout: 30_000 }).toBe(true);
});

test('a permit that a colleague has opened stops the start, also right after an answer was lost', async ({ app, server }) => {
  const work = workOrder(server, 1003);
  await app.signIn('tina', '/maintenance/work-order-execute/1003');
  await app.input('Feedback').fill('Guard is open');
  // The feedback reaches the server, but the app doesn't learn of it and has it still to sync when
  // "Start" is tapped.
  server.set({ match: 'POST', answer: 'lost', times: 1 });
  await app.row('Guard is open').getByRole('button', { name: 'Save' }).click();
  await expect(app.input('Feedback')).toHaveValue('');
  await expect(app.toast('Not synced')).toBeVisible();
  // Ties an open permit to this order after the page has read it, so only the server knows.
  Object.assign(server.factory.permits[0], { wo_id: 1003, permit_status: 0 });
  await app.button('Start').click();
  await app.answer('Ok');
  // Either message will do; what counts is that the status stays at 3.
  await app
    .alert(/permits are still open|has changed since/)
    .getByRole('button')
    .click();
  await expect(app.row('Status').locator('.orb-badge')).not.toContainText('On going');
  expect(work.wo_status).toBe(3);
});

test('a task that a colleague has done meanwhile keeps its result, and nobody hears of it, when the whole machine is not available', async ({
  app,
  server,
}) => {
  // Object.assign returns the order itself, so status and tasks belong to the server's row.
  const { tasks } = Object.assign(workOrder(server, 1047), { wo_status: 5 });
  const rows = [...tasks[0].rows, ...tasks[3].rows];
  await app.signIn('tina', '/maintenance/work-order-execute/1047');
  // nth counts from 0, so this opens the card that belongs to tasks[3].
  await app.top.locator('app-work-order-tasks .orb-card').nth(3).locator('ion-item').first().click();
  const task = app.top.locator('app-work-order-tasks .orb-row', { hasText: 'Check oil level' });
  await expect(task).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await task.getByRole('button', { name: 'More' }).click();
  await app.answer('Equipment Not Available');
  await app.alert('every task linked').getByRole('button', { name: 'Ok' }).click();
  await expect(app.button(/Details \(\d/)).toBeVisible();
  // The colleague's result comes after the user's answer was queued and before it is sent, so the
  // sync meets a row that is done already.
  Object.assign(rows[0], { task_result_code: 1, wo_task_result_updater: 'Martin Keller', wo_task_result_time: now() });
  server.set({ clear: true });
  await sync(app).click();
  await expect(app.toast('successful')).toBeVisible();
  // Index 0 is the colleague's row and keeps 1, while the others get 4: three rows would give 1,
  // 4, 4.
  expect(rows.map((row) => row.task_result_code)).toEqual(rows.map((_, i) => (i ? 4 : 1)));
});
