import { App, expect, picture, test } from './support';

const ROUND = 1047;
type Server = Parameters<Parameters<typeof test>[2]>[0]['server'];
const workOrder = (server: Server, id = ROUND) => server.factory.workOrders.find(({ wo_id }) => wo_id === id)!;
const rowsOf = (server: Server, group: number) => workOrder(server).tasks[group].rows as Record<string, any>[];

/** The round under way, with the tasks of one machine open. */
async function openRound(app: App, server: Server, group: number) {
  workOrder(server).wo_status = 5;
  await app.signIn('tina', `/maintenance/work-order-execute/${ROUND}`);
  await app.top.locator('app-work-order-tasks .orb-card').nth(group).locator('ion-item').first().click();
}
const task = (app: App, name: string) => app.top.locator('app-work-order-tasks .orb-row').filter({ hasText: name });
const openTask = (app: App, name: string) => task(app, name).getByText(name).click();
/** The task that is open. */
const shows = (app: App, name: string) => expect(app.top.locator('app-task-entry')).toContainText(name);
const scan = async (app: App, code: string) => {
  await app.alert('Type the code').locator('input').fill(code);
  await app.alert('Type the code').getByRole('button', { name: 'Ok' }).click();
};

test('each task of a round takes what it asks for, and nothing less', async ({ app, page, server }) => {
  await openRound(app, server, 1);
  await task(app, 'Check for leaks').getByRole('button', { name: 'Action Done' }).click();
  await scan(app, 'P 102');
  await expect(app.alert('does not match')).toContainText('P 102');
  await app.answer('Close');
  await app.button('Scan').click();
  await scan(app, 'P 101');
  await expect(app.top.locator('app-work-order-tasks')).not.toContainText('Filler');
  await task(app, 'Check for leaks').getByRole('button', { name: 'Action Done' }).click();
  await expect(app.toast('Successfully saved')).toBeVisible();

  await openTask(app, 'Lubricate bearings');
  await app.button('Issue Fixed').click();
  await expect(app.input('Remark')).toBeFocused();
  await app.input('Remark').fill('Grease was <dry>');
  const chooser = page.waitForEvent('filechooser');
  await app.button('Issue Fixed').click();
  await (await chooser).setFiles(picture);
  await shows(app, 'Test safety valve');
  await expect(app.button('Action Done')).toBeHidden();
  await app.button('Click to scan NFC tag').click();
  await app.answer('Ok', 'P101-SV');
  await app.button('Problem Found').click();
  await app.input('Remark').fill('Opens too late');
  await app.button('Problem Found').click();
  await app.answer('Create maintenance request');
  await expect(app.row('Asset')).toContainText('P 101 Feed pump');

  expect(rowsOf(server, 1)).toMatchObject([
    { task_result_code: 1 },
    { task_result_code: 2, wo_task_remark: 'Grease was <dry>' },
    { task_result_code: 3, wo_task_remark: 'Opens too late' },
  ]);
  expect(server.factory.files.filter(({ kind }) => kind === 'wo_task')).toMatchObject([{ owner: String(rowsOf(server, 1)[1].wo_task_id) }]);
});

test("what a colleague writes on a task or of somebody's hours stays, whoever records something there later", async ({ app, server }) => {
  const [leaks] = rowsOf(server, 3);
  server.set({ config: { 62: 0 } });
  await openRound(app, server, 3);
  const [row] = workOrder(server).employees;
  leaks['wo_task_remark'] = 'Crack in the housing!';
  row.wo_allocated_hour = '07:55';
  const done = () => task(app, leaks['task_name']).getByRole('button', { name: 'Action Done' }).click();
  await done();
  await expect(app.toast('Successfully saved')).toBeVisible();
  expect(leaks).toMatchObject({ task_result_code: 1, wo_task_remark: 'Crack in the housing!' });

  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  await app.top
    .locator('app-wo-employees .orb-row')
    .first()
    .getByRole('button', { name: /Start|Stop/ })
    .click();
  await expect(app.toast('Successfully saved').last()).toBeVisible();
  await expect.poll(() => row.wo_worked_time).toBeTruthy();
  expect(row.wo_allocated_hour).toBe('07:55');

  // What he has done himself is no news to him.
  await app.top.locator('ion-segment-button', { hasText: 'Tasks' }).click();
  await task(app, rowsOf(server, 3)[1]['task_name']).getByRole('button', { name: 'Action Done' }).click();
  await expect.poll(() => rowsOf(server, 3)[1]['task_result_code']).toBe(1);
  await app.button('On hold').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('4. On hold');
});

test("a colleague's newer remark outlives a result that waited, and one for the whole machine", async ({ app, server }) => {
  const [screws, oil] = rowsOf(server, 3);
  screws['wo_task_remark'] = 'Small crack';
  await openRound(app, server, 3);
  const done = task(app, screws['task_name']).getByRole('button', { name: 'Action Done' });
  await expect(done).toBeVisible();
  screws['task_result_code'] = 3;
  await done.click();
  await app.alert('Look at it again').getByRole('button').click();
  expect(screws['task_result_code']).toBe(3);
  server.set({ match: '', answer: 'none' });
  await done.click();
  await expect(app.button('Details (1)')).toBeVisible();
  server.set({ clear: true });
  screws['wo_task_remark'] = 'Crack is through';
  await app.button('Click to sync').click();
  await expect(app.toast('successful')).toBeVisible();
  expect(screws).toMatchObject({ task_result_code: 1, wo_task_remark: 'Crack is through' });

  await openTask(app, oil['task_name']);
  await expect(app.button('Equipment not available')).toBeVisible();
  oil['wo_task_remark'] = 'Leaks at the seal';
  await app.button('Equipment not available').click();
  await app.alert('every task linked').getByRole('button', { name: 'Ok' }).click();
  await expect.poll(() => rowsOf(server, 0)[0]['task_result_code']).toBe(4);
  expect(oil).toMatchObject({ task_result_code: 4, wo_task_remark: 'Leaks at the seal' });
});

test('a reading that is answered late reaches only the task it was meant for', async ({ app, server }) => {
  await openRound(app, server, 0);
  await openTask(app, 'Measure temperature');
  await app.button('Action Done').click();
  await app.alert('input the parameter value').getByRole('button').click();
  await app.input('Reading').fill('75 °C');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Reading').fill('75');
  server.set({ match: 'POST assets/parameters', late: 2500 });
  await app.button('Save').click();
  await app.alert('Alarm high reached 70°C').getByRole('button', { name: 'Ok' }).click();
  await expect(app.button('Save')).toBeDisabled();
  await app.button('Not Done').click();
  await scan(app, 'L2-FIL');
  await shows(app, 'Check emergency stop');
  await app.input('Remark').fill('Lamp is broken');
  await app.alert('follow-up work order').getByRole('button', { name: 'Cancel' }).click();
  await expect(app.input('Remark')).toHaveValue('Lamp is broken');
  await app.button('Issue Fixed').click();
  await shows(app, 'Check guard switches');
  await app.button('Close').click();
  await expect(task(app, 'Measure temperature')).toContainText('75 °C');
  expect(rowsOf(server, 0)).toMatchObject([
    { reading: 75, task_result_code: 0 },
    { reading: null, task_result_code: 2, wo_task_remark: 'Lamp is broken' },
    { reading: null, task_result_code: 0 },
    {},
    {},
  ]);
});

for (const network of [true, false]) {
  test(`${network ? 'with' : 'without'} a network a machine is set as not available in all its groups, and no remark is lost`, async ({
    app,
    server,
  }) => {
    const [, , done, noted] = rowsOf(server, 0);
    Object.assign(done, { task_result_code: 1 });
    Object.assign(noted, { wo_task_remark: 'Ask Tom first' });
    await openRound(app, server, 3);
    if (!network) server.set({ match: '', answer: 'none' });
    await task(app, 'Check oil level').getByRole('button', { name: 'More' }).click();
    await app.answer('Equipment Not Available');
    await app.alert('every task linked').getByRole('button', { name: 'Ok' }).click();
    if (!network) {
      await expect(app.button('Details (6)')).toBeVisible();
      server.set({ clear: true });
      await app.button('Click to sync').click();
      await expect(app.toast('successful')).toBeVisible();
    }
    const codes = () => [...rowsOf(server, 0), ...rowsOf(server, 3)].map((row) => row['task_result_code']);
    await expect.poll(codes).toEqual([4, 4, 1, 4, 4, 4, 4]);
    expect(noted['wo_task_remark']).toBe('Ask Tom first');
    expect(rowsOf(server, 1)[0]['task_result_code']).toBe(0);
  });
}

test('the meter is heard only while its task is open', async ({ app, page, server }) => {
  await openRound(app, server, 0);
  await openTask(app, 'Measure temperature');
  await app.button('Connect').click();
  await app.alert('54.5 °C').getByRole('button', { name: 'Cancel' }).click();
  await app.alert('-1.5 °C').getByRole('button', { name: 'Ok' }).click();
  await app.alert('follow-up work order').getByRole('button', { name: 'Ok' }).click();
  await expect(app.row('Asset')).toContainText('L2-FIL Filler L2');
  await page.waitForTimeout(4000);
  await expect(app.alert()).toBeHidden();
  expect(rowsOf(server, 0)[0]['reading']).toBe(-1.5);
});

test('outsourced work is asked for, declined, and approved level by level', async ({ app, server }) => {
  const id = 1034;
  const { wo_freefields } = workOrder(server, id);
  Object.assign(wo_freefields, {
    wo_ff_15: 'Overhaul',
    wo_ff_16: 'E002 Martin Keller',
    wo_ff_17: '机械设备',
    wo_ff_18: 'All',
    wo_ff_20: 0,
  });
  await app.signIn('martin', `/maintenance/work-order-execute/${id}`);
  await expect(app.button('创建委外审批')).toBeDisabled();
  await app.choose('维护性质', '合同保修外');
  await app.button('创建委外审批').click();
  await app.button('发起审批').click();
  await app.alert('部分审批层级未添加人员').getByRole('button').click();
  await app.row('审批流程').click();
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
  for (const user of ['rosa', 'tina', 'sven'] as const) await sign(user, '同意');
  expect(wo_freefields).toMatchObject({ outsource_status: 6, wo_ff_14: '已批准', wo_ff_19: '合同保修外' });
});
