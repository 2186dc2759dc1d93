import { App, expect, picture, test } from './support';

const WO = 1077;
const sync = (app: App) => app.button('Click to sync');
const waiting = (app: App, count: number) => expect(app.button(`Details (${count})`)).toBeVisible();
/** The bar is gone from the page itself: behind a dialog that still closes, no button can be found anyway. */
const allSent = (app: App) => expect(app.page.locator('app-sync-bar ion-footer')).toHaveCount(0);
const choosePhoto = async (app: App) => {
  const chooser = app.page.waitForEvent('filechooser');
  await app.button('Open Album').click();
  await (await chooser).setFiles(picture);
};

test('what was entered without a network survives every fault on the way; what is refused stays and is named', async ({
  app,
  page,
  server,
}) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  const changes = ['start', 'hold', 'task', 'reading', 'feedback', 'field', 'free field', 'employee'];
  for (const [i, change] of changes.entries()) {
    await app.button(change).click();
    await waiting(app, i + 1);
  }
  await choosePhoto(app);
  await waiting(app, 9);

  // The phone restarts; what the server says is shown as its user left it.
  server.set({ clear: true });
  await page.reload();
  await waiting(app, 9);
  const shown = ['"status": 4', '5400', 'Day', 'Belt changed', 'Tom Weber', 'Clean', '"reading": 42'];
  for (const value of shown) await expect(app.top.locator('#shown')).toContainText(value);

  // The run meets a lost request, a lost reply, a gateway that gives up, and a phone that goes out. One entry is never taken.
  const fault = (next?: object) => {
    server.set({ clear: true });
    server.set({ match: `PATCH maintenance/work_orders/${WO}/freefields`, answer: 412, body: { message: 'The shift is closed.' } });
    if (next) server.set({ times: 1, ...next });
  };
  const run = async (next: object, left: number) => {
    fault(next);
    await sync(app).click();
    await waiting(app, left);
    await expect(sync(app)).toBeEnabled();
  };
  await run({ match: 'POST files/attachments', answer: 'none' }, 9);
  await run({ match: 'PATCH maintenance/work_orders/', answer: 504, times: 2 }, 8);
  await run({ match: 'POST maintenance/sync', answer: 'lost' }, 6);
  fault({ match: 'POST maintenance/sync_parameters', wait: 1500 });
  await sync(app).click();
  await waiting(app, 2);
  await page.reload();
  fault();
  await sync(app).click();
  await expect(app.alert('The shift is closed.')).toContainText(String(WO));
  await app.answer('Close');
  await waiting(app, 1);

  const { factory } = server;
  const work = factory.workOrders.find(({ wo_id }) => wo_id === WO)!;
  expect(work).toMatchObject({ wo_status: 4, wo_downtime: 5400 });
  expect(work.employees[0].helpers).toBe('Tom Weber');
  expect(work.tasks[0].rows[0]).toMatchObject({ task_result_code: 1, wo_task_remark: 'Clean' });
  expect(work.tasks.flatMap(({ rows }: any) => rows)).toContainEqual(expect.objectContaining({ reading: 42 }));
  expect(work.wo_feedback.at(-1)).toMatchObject({ feedback: 'Belt changed' });
  expect(factory.files.filter(({ name }) => name === 'valve.png')).toHaveLength(1);

  await app.button('Details').click();
  await expect(app.top).toContainText('The shift is closed.');
  await app.row('Failure Analysis').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.top).toContainText('successful');
});

test('many task results travel in batches of 80, and one tap on their queue sends one batch', async ({ app, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('170 tasks')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await app.button('feedback').click();
  await app.button('170 tasks').click();
  await waiting(app, 171);
  server.set({ clear: true });
  await app.button('Details').click();
  await app.row('Tasks').getByRole('button', { name: 'Click to sync' }).click();
  await expect(app.row('Tasks')).toContainText('90');
  await app.button('Close').click();
  await sync(app).click();
  await allSent(app);
  const batches = server.log.filter(({ call }) => call === 'POST maintenance/sync').map(({ body }) => [body.e.length, body.g.length]);
  expect(batches.slice(-3)).toEqual([
    [80, 0],
    [80, 1],
    [10, 0],
  ]);
});

test('a photo whose upload the phone cut short is sent by the next run', async ({ app, page, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: 'POST files/attachments', answer: 'none', wait: 3000 });
  await choosePhoto(app);
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST files/attachments');
  await page.reload();
  server.set({ clear: true });
  await waiting(app, 1);
  await sync(app).click();
  await allSent(app);
  expect(server.factory.files.filter(({ name }) => name === 'valve.png')).toHaveLength(1);
});

test('a work order made without a network is carried out and signed there, and arrives whole', async ({ app, page, server }) => {
  server.set({ config: { 21: '0', 89: 1 } });
  await app.signIn('tina', '/maintenance/work-order-create?asset_id=3&asset=L1-FIL%20Filler%20L1');
  await app.input('Work order name').fill('Belt slips');
  await app.choose('Type', 'Breakdown');
  await app.choose('Priority', 'Today');
  await app.choose('Speciality', 'Mechanics');
  await choosePhoto(app);
  await expect(app.row('valve.png')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await app.button('Save').click();
  await app.answer('Ok');
  server.set({ clear: true });

  // Somebody else takes the phone.
  await app.signIn('tom', '/maintenance/work-order-list/execute');
  await expect(app.row('Monthly service')).toBeVisible();
  await expect(app.row('Not synced')).toBeHidden();
  await allSent(app);

  await app.signIn('tina', '/maintenance/work-order-list/i_created');
  await app.row('Belt slips').click();
  await app.input('Feedback').fill('Needs a new belt');
  await app.button('Save').click();
  await app.top.locator('canvas').scrollIntoViewIfNeeded();
  const { x, y } = (await app.top.locator('canvas').boundingBox())!;
  await page.mouse.move(x + 40, y + 40);
  await page.mouse.down();
  await page.mouse.move(x + 140, y + 90, { steps: 5 });
  await page.mouse.up();
  const accept = () => app.top.getByRole('button', { name: 'Save' }).last().click();
  await accept();
  for (const question of ['not started yet', 'Confirm start']) await app.alert(question).getByRole('button', { name: 'Ok' }).click();
  await expect(app.button('Start')).toBeDisabled();
  await accept();
  await app.alert('already finished').getByRole('button').click();
  await sync(app).click();
  await allSent(app);

  const [made] = server.factory.workOrders;
  expect(made).toMatchObject({ wo_name: 'Belt slips', wo_status: 6, acceptance: { found: true } });
  expect(made.wo_feedback).toEqual([expect.objectContaining({ feedback: 'Needs a new belt' })]);
  expect(server.factory.files.at(-1)).toMatchObject({ kind: 'wo', owner: String(made.wo_id), name: 'valve.png' });
  expect(server.factory.workOrders.filter(({ wo_name }) => wo_name === 'Belt slips')).toHaveLength(1);
  await expect(app.row('Belt slips')).toContainText(String(made.wo_id));
});
