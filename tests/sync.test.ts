import { App, expect, picture, test } from './support';

const WO = 1077;
const sync = (app: App) => app.button('Click to sync');
const waiting = (app: App, count: number) => expect(app.button(`Details (${count})`)).toBeVisible();

test('what was entered without a network survives a reload and every fault on the way, and arrives once', async ({ app, page, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  const changes = ['start', 'hold', 'task', 'reading', 'feedback', 'field', 'free field', 'employee'];
  for (const [i, change] of changes.entries()) {
    await app.button(change).click();
    await waiting(app, i + 1);
  }
  const chooser = page.waitForEvent('filechooser');
  await app.button('Open Album').click();
  await (await chooser).setFiles(picture);
  await waiting(app, 9);

  // The phone restarts; what the server says is shown as its user left it.
  server.set({ clear: true });
  await page.reload();
  await waiting(app, 9);
  const shown = ['"status": 4', '5400', 'Day', 'Belt changed', 'Tom Weber', 'Clean', '"reading": 42'];
  for (const value of shown) await expect(app.top.locator('#shown')).toContainText(value);

  // The run meets a lost request, a lost reply, a gateway that gives up, and a phone that goes out.
  const { factory } = server;
  const work = factory.workOrders.find(({ wo_id }) => wo_id === WO)!;
  const run = async (fault: object, left: number) => {
    server.set({ clear: true });
    server.set({ times: 1, ...fault });
    await sync(app).click();
    await waiting(app, left);
    await expect(sync(app)).toBeEnabled();
  };
  await run({ match: 'POST files/attachments', answer: 'none' }, 9);
  await run({ match: 'PATCH maintenance/work_orders/', answer: 504, times: 2 }, 8);
  await run({ match: 'POST maintenance/sync', answer: 'lost' }, 5);
  server.set({ clear: true });
  server.set({ match: 'POST maintenance/sync_parameters', wait: 1500 });
  await sync(app).click();
  await waiting(app, 1);
  await page.reload();
  server.set({ clear: true });
  await sync(app).click();
  await expect(sync(app)).toBeHidden();

  expect(work).toMatchObject({ wo_status: 4, wo_downtime: 5400, wo_freefields: { wo_ff_1: 'Day' } });
  expect(work.employees[0].helpers).toBe('Tom Weber');
  expect(work.tasks[0].rows[0]).toMatchObject({ task_result_code: 1, wo_task_remark: 'Clean' });
  expect(work.wo_feedback.at(-1)).toMatchObject({ feedback: 'Belt changed' });
  expect(factory.files.filter(({ name }) => name === 'valve.png')).toHaveLength(1);
});

test('what the server refuses stays, is named, and holds up nothing else', async ({ app, server }) => {
  await app.signIn('tina', `/queue/${WO}`);
  await expect(app.button('170 tasks')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await app.button('feedback').click();
  await app.button('field').click();
  await app.button('170 tasks').click();
  await waiting(app, 172);

  server.set({ clear: true });
  server.set({ match: `PATCH maintenance/work_orders/${WO}`, answer: 412, body: { message: 'The downtime is closed.' } });
  await sync(app).click();
  await expect(app.alert('The downtime is closed.')).toContainText(String(WO));
  await app.answer('Close');
  await waiting(app, 1);
  const batches = server.log.filter(({ call }) => call === 'POST maintenance/sync').map(({ body }) => body.e.length);
  expect(batches).toEqual([80, 80, 10]);
});

test('a work order made without a network waits for its own user, and arrives with its photo', async ({ app, page, server }) => {
  await app.signIn('tina', '/maintenance/work-order-create');
  await app.row('Please select an asset').click();
  await app.row('Filler L1').click();
  await app.input('Work order name').fill('Belt slips');
  await app.choose('Type', 'Breakdown');
  await app.choose('Priority', 'Today');
  await app.choose('Speciality', 'Mechanics');
  const chooser = page.waitForEvent('filechooser');
  await app.button('Open Album').click();
  await (await chooser).setFiles(picture);
  server.set({ match: '', answer: 'none' });
  await app.button('Save').click();
  await app.answer('Ok');
  server.set({ clear: true });

  await app.signIn('tom', '/maintenance/work-order-list/execute');
  await expect(app.row('Not synced')).toBeHidden();
  await expect(sync(app)).toBeHidden();

  await app.signIn('tina', '/maintenance/work-order-list/execute');
  await app.row('Belt slips').click();
  await app.input('Feedback').fill('Needs a new belt');
  await app.button('Save').click();
  await sync(app).click();
  await expect(sync(app)).toBeHidden();
  const [made] = server.factory.workOrders;
  expect(made).toMatchObject({ wo_name: 'Belt slips', wo_feedback: [expect.objectContaining({ feedback: 'Needs a new belt' })] });
  expect(server.factory.files.at(-1)).toMatchObject({ kind: 'wo', name: 'valve.png' });
  expect(server.log.filter(({ call }) => call === 'POST maintenance/work_orders')).toHaveLength(2);
});
