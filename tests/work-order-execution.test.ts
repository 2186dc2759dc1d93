import { WORK, workingEmployee } from '../server/factory/work-orders';
import { now } from '../server/rows';
import { sync, waiting } from './offline';
import { App, Server, expect, signal, test } from './support';

const SOP = 1032;
const status = (app: App, text: string) => expect(app.row('Status').locator('.orb-badge')).toHaveText(text);
/** The first asset of a work order's tasks. */
const openTasks = (app: App) => app.top.locator('app-work-order-tasks ion-item').first().click();
/** Downloads a work order, and opens it where nothing answers. */
const openCopy = async (app: App, server: Server) => {
  await app.signIn('tina', '/maintenance/work-order-list/execute');
  await app.button('Download').click();
  await app.row(String(WORK.preventive)).click();
  await expect(app.toast('downloaded')).toBeVisible();
  await app.button('Stop').click();
  server.set({ match: '', answer: 'none' });
  await app.row(String(WORK.preventive)).click();
  await expect(app.toast('loaded offline')).toBeVisible();
};

test('a downloaded work order is carried out without a network, and arrives once and whole', async ({ app, page, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.preventive)!;
  await openCopy(app, server);
  await app.button('Start').click();
  await app.answer('Ok');
  await status(app, '5. On going');
  await waiting(app, 2); // with her clock
  await app.button('On hold').click();
  await app.row('4 On hold').click();
  await app.answer('Ok');
  await status(app, '4. On hold');
  await page.waitForTimeout(1000); // clocks have whole seconds
  await app.button('Start').click();
  await app.answer('Ok');
  await status(app, '5. On going');

  await openTasks(app);
  const tasks = work.tasks[0].rows.map(({ task_name }: { task_name: string }) => task_name);
  const done = (task: string) => app.row(task).getByRole('button', { name: 'Action Done' });
  await done(tasks[0]).click();
  await done(tasks[1]).click();
  await app.row(tasks[2]).locator('ion-item').click();
  await app.input('Remark').fill('Belt <replaced>');
  await app.button('Issue Fixed').click();
  await expect(app.top).toContainText(`${tasks[3]}`);
  await app.input(/Reading data/).fill('50.5');
  await app.button('Save').click();
  await expect(app.top).toContainText('Last Reading: 50.5');
  await app.input('Remark').fill('Runs warm');
  await app.button('Action Done').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);

  await app.choosePhoto();
  await app.input('Feedback').fill('Runs again');
  await app.row('Runs again').getByRole('button', { name: 'Save' }).click();
  await expect(app.input('Feedback')).toHaveValue('');

  // Opened again it shows what was done.
  await app.back();
  await app.row(String(WORK.preventive)).click();
  await status(app, '5. On going');
  await expect(app.row('Runs again')).toBeVisible();
  await expect(app.row('valve.png')).toContainText('Not synced');
  await openTasks(app);
  await expect(app.row(tasks[2])).toContainText('Belt <replaced>');
  await app.button('Finish Work order').click();
  await app.alert('A mandatory field is empty: Tested by').getByRole('button').click();
  await expect(app.input('Tested by')).toBeInViewport();
  await app.input('Tested by').fill('Tina');
  await app.button('Finish Work order').click();
  await app.answer('Ok');
  await status(app, '6. Finished');

  server.set({ clear: true });
  await sync(app).click();
  await expect(app.top.locator('app-sync-bar ion-footer')).toHaveCount(0);
  expect(work).toMatchObject({ wo_status: 6 });
  expect(work.tasks[0].rows.map((row: any) => [row.task_result_code, row.wo_task_remark, row.reading])).toEqual([
    [1, '', null],
    [1, '', null],
    [2, 'Belt <replaced>', null],
    [1, 'Runs warm', 50.5],
  ]);
  expect(work.wo_feedback.map(({ feedback }: any) => feedback)).toEqual(['Runs again']);
  expect(work.employees).toHaveLength(1);
  expect(server.factory.files.filter(({ name }) => name === 'valve.png')).toHaveLength(1);
});

test('a start that waited on the phone does not reopen what the requester has signed', async ({ app, server }) => {
  server.set({ config: { 21: '0', 89: 1 } });
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.scheduled)!;
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.scheduled}`);
  await expect(app.row('Status')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await app.button('Start').click();
  await app.answer('Ok');
  await waiting(app, 2); // with her clock
  server.set({ clear: true });

  await app.draw();
  server.set({ match: `POST maintenance/work_orders/${WORK.scheduled}/signature`, answer: 500, times: 1 });
  const finish = app.top.locator('app-signature-pad').getByRole('button', { name: 'Finish Work order' });
  await finish.click();
  await app.alert('server has a problem').getByRole('button').click();
  await finish.click();
  await app.alert(`${WORK.scheduled} is already finished`).getByRole('button').click();
  await expect(app.top).not.toContainText(`W.O. ${WORK.scheduled}`);
  expect(work).toMatchObject({ wo_status: 6, acceptance: { found: true } });
});

test('finished work is validated, confirmed and archived; what stands in its way changes nothing', async ({ app, server }) => {
  server.set({ config: { 26: 1 } }); // with what it has cost
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1021)!;
  work.sp.push({ wo_spare_part_id: 900, sp: 'SP-1001 Seal', wo_sp_planned_quantity: 1, total_issue_qty: null });
  await app.signIn('martin', '/maintenance/work-order-execute/1021');
  await app.button('Confirm Work Order').click();
  await app.alert('not passed all its validation levels').getByRole('button').click();
  await app.button('Shift leader').click();
  await app.button('Return work order').click();
  await app.alert('did not fill the reason').getByRole('button').click();
  await app.input('Description').fill('Checked <twice>');
  await app.button('Close').click();
  await app.answer('Cancel');
  await app.button('Shift leader').click();
  await app.answer('Ok');
  await expect(app.row('Remarks')).toContainText('Checked <twice>');

  await app.button('Archive').click();
  await app.alert('Are You Sure').getByRole('button', { name: 'Ok' }).click();
  await app.alert('not issued yet: SP-1001').getByRole('button').click();
  expect(work.wo_status).toBe(6);
  work.sp[0].total_issue_qty = 1;

  await app.input('Feedback').fill('Typed before');
  await app.button('Confirm Work Order').click();
  await app.row('Downtime').click();
  await app.input('Minute').fill('45');
  await app.button('Ok').click();
  await app.row('Failure Not Completely Fixed').click();
  await app.button('Save').click();
  await app.alert('input a quick feedback').getByRole('button').click(); // what is left to do has to be said
  await app.row('Failure Completely Repaired').click();
  await app.row('Production Losses').click();
  await app.input('Hour').fill('2');
  await app.button('Ok').click();
  await app.input('Feedback').fill('Runs well');
  await app.button('Save').click();
  await app.answer('Cancel'); // what was typed on the page would be lost with it
  await expect(app.input('Feedback')).toHaveValue('Typed before');
  await expect(app.row('Failure Completely Repaired')).toContainText('Martin Keller');
  await expect.poll(() => work.wo_feedback.map(({ feedback }: any) => feedback)).toEqual(['Done, machine runs again.', 'Runs well']);
  expect(work).toMatchObject({ wo_confirmation: 3, wo_downtime: '00:45', wo_prod_losses: 7200 });

  await app.input('Feedback').fill('');
  await app.row('Failure Analysis').click();
  await app.choose('Error Message', 'No bottles');
  await expect.poll(() => work.wo_error_message_id).toBeTruthy(); // what he has changed himself is no news
  await app.button('Archive').click();
  await app.answer('Ok');
  await expect(app.top).not.toContainText('W.O. 1021');
  expect(work.wo_status).toBe(8);
});

test('each level is signed in its turn, and can send the work back', async ({ app, server }) => {
  server.set({ config: { 28: '6,6,7' } }); // an improvement is archived when it is confirmed
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1036)!;
  await app.signIn('tina', '/maintenance/work-order-execute/1036'); // she signs the first level only
  await expect(app.button('Validation 1')).toBeVisible();
  await expect(app.button('Validation 2')).toBeHidden();
  await app.signIn('martin', '/maintenance/work-order-execute/1036');
  await app.button('Validation 3').click();
  await app.alert('previous level').getByRole('button').click();
  for (const step of ['Archive', 'Start']) await expect(app.button(step)).toBeHidden();
  await app.button('Validation 2').click();
  await app.input('Description').fill('Guard tested');
  await app.button('Validation 2').click();
  await app.answer('Ok');
  await expect(app.row('Guard tested')).toBeVisible();
  const remarks = { wo_valid1_remarks: 'Gate closes again.', wo_valid2_remarks: 'Guard tested' };
  await expect.poll(() => work.wo_freefields).toMatchObject(remarks);
  await app.button('Validation 3').click();
  await app.input('Description').fill('Guard rattles');
  await app.button('Return work order').click();
  await app.answer('Ok');
  await status(app, '5. On going');
  expect(work.wo_feedback.at(-1).feedback).toBe('Guard rattles');
});

test('what follows from a work order knows where it comes from', async ({ app, page, server }) => {
  const { requests, workOrders } = server.factory;
  const work = workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  const at = `/maintenance/work-order-execute/${WORK.underWay}`;
  await app.signIn('martin', at);
  await app.button('Create Request').click();
  await app.input('Request Name').fill('Guard rattles');
  await app.row('Today').click();
  await app.button('Save').click();
  await expect.poll(() => requests[0]).toMatchObject({ mr_asset_id: work.wo_asset_id, mr_previous_wo_id: WORK.underWay });

  await app.open(at);
  await app.button('Create outsourced').click();
  await expect(app.row('Type')).toContainText('CM');
  await app.choose('Priority', 'Today');
  await app.choose('Speciality', 'Mechanics');
  await app.button('Save').click();
  await app.answer('Ok');
  await expect(app.row('委外')).toBeVisible();
  const { wo_asset_id, wo_name, wo_type_id } = work;
  expect(workOrders[0]).toMatchObject({ wo_asset_id, wo_name: `委外-${wo_name}`, wo_previous_wo_id: WORK.underWay, wo_type_id });

  workOrders[0].wo_status = 7; // it can still be changed
  await app.open(at);
  await app.top.locator('app-lines', { hasText: 'Follow-up' }).getByText('委外').click();
  await expect(page).toHaveURL(new RegExp(`execute/${workOrders[0].wo_id}$`));
  await expect(app.top.locator('app-lines', { hasText: 'Previous work orders' })).toContainText(String(WORK.underWay));
  await app.button('Update Work Order').click();
  await app.input('Work order name').fill('Guard is welded');
  await app.choose('Priority', 'This week');
  await app.button('Save').click();
  await expect(app.row('Guard is welded')).toBeVisible();
  await app.button('Cancel work order').click();
  await app.answer('Ok', 'Too dear');
  await expect
    .poll(() => workOrders[0])
    .toMatchObject({ wo_name: 'Guard is welded', wo_priority_id: 3, wo_status: 9, cancel_reason: 'Too dear' });

  await app.open('/maintenance/work-order-execute/1042');
  await app.row('1068 Clean').click(); // one of its procedures
  await expect(page).toHaveURL(/execute\/1068$/);
  await app.button('Print').click();
  await expect.poll(() => server.log.at(-1)!.call).toMatch(/^GET print\/work_order\/1068\b/);
});

test('a breakdown ends when its failure is analysed, step by step', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1025)!;
  await app.signIn('martin', '/maintenance/work-order-execute/1025');
  await app.row('Failure Analysis').click();
  for (const [step, choice, group] of [
    [/^\s*Failure Mode/, 'Leaks', 'Machines'],
    [/^\s*Failure Mechanism/, 'Corrosion', 'All'],
    [/^\s*Failure Cause/, 'Wrong operation', 'All'],
    [/^\s*Solution/, 'Lubricated', ''],
  ] as const) {
    await app.button('Finish Work order').click();
    await app.alert('failure analysis are not all filled').getByRole('button').click();
    await app.row(step).click();
    if (group) await app.row(group).click();
    await app.row(choice).click();
    await expect(app.row(step)).toContainText(choice);
  }
  await app.button('Finish Work order').click();
  await app.answer('Ok');
  await expect
    .poll(() => work)
    .toMatchObject({
      wo_status: 6,
      wo_failure_mode_id: 2,
      wo_failure_mechanism_subdivision_id: 2,
      wo_failure_cause_subdivision_id: 3,
      wo_maintenance_activity_id: 4,
    });
});

test('who chooses the same failure again goes on, though the server calls it otherwise', async ({ app, page, server }) => {
  server.factory.workOrders.find(({ wo_id }) => wo_id === 1025)!.wo_failure_mode_id = 2;
  await page.route('**/maintenance/work_orders/1025*', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: (await response.text()).replace(/"failure_mode":"[^"]*"/, '"failure_mode":"Leaking"') });
  });
  await app.signIn('martin', '/maintenance/work-order-execute/1025');
  await app.row('Failure Analysis').click();
  await expect(app.row(/^\s*Failure Mode/)).toContainText('Leaking');
  await app.row(/^\s*Failure Mode/).click();
  await app.row('Machines').click();
  await app.row('Leaks').click();
  await app.button('Finish Work order').click();
  await app.alert('failure analysis are not all filled').getByRole('button').click();
  await app.back(); // nothing was changed
});

test('where people are rated before the work is confirmed, nobody confirms it without', async ({ app, server }) => {
  server.set({ config: { 135: 2, 148: 1 } }); // and whoever confirms stands at the machine
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1006)!;
  const [{ employee_code, employee_name }] = work.employees;
  work.evaluations = [1, 2].map((id) => ({ id, employee_code, employee_name })); // he stands there twice, and has no stars yet
  await app.signIn('martin', '/maintenance/work-order-execute/1006');
  await expect(app.button('Confirm Work Order')).toBeDisabled();
  await app.button('Personnel Evaluation').click();
  await expect(app.top.locator('app-stars')).toHaveCount(2);
  for (const stars of await app.top.locator('app-stars').all()) {
    await expect(app.button('Submit')).toBeDisabled();
    await stars.getByRole('button', { name: '4 ' }).click();
  }
  await app.button('Submit').click();
  await app.answer('Ok');
  await expect(app.button('Confirm Work Order')).toBeEnabled();
  const { evaluations } = server.log.find(({ call }) => /^POST .*1006\/evaluations/.test(call))!.body;
  expect(evaluations).toMatchObject([{ evaluation: 4 }, { evaluation: 4 }]);
  await app.button('Confirm Work Order').click();
  await app.answer('Ok', 'L9');
  await app.alert('does not match').getByRole('button').click();
  await app.button('Confirm Work Order').click();
  await app.answer('Ok', server.factory.assets.find(({ asset_id }) => asset_id === work.wo_asset_id)!.asset_code);
  await expect(app.row('Failure Completely Repaired')).toBeVisible();
});

test('a choice that is refused goes back, typed text stays, and what may not be empty comes back', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  work.wo_freefields.wo_failure_mode_comment = 'Bearing';
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.row('Failure Analysis').click();
  server.set({ match: `PATCH maintenance/work_orders/${WORK.underWay}`, answer: 412, body: { message: 'Locked by the office.' } });
  await app.choose('Failure impact', 'Function reduced');
  await app.alert('Locked').getByRole('button').click();
  await expect(app.row('Failure impact')).not.toContainText('reduced');
  await app.input('Tested by').fill('Tina');
  await app.input('Oil used').click();
  await app.alert('Locked').getByRole('button').click();
  await app.button('Back').click();
  await app.answer('Cancel');
  await expect(app.input('Tested by')).toHaveValue('Tina');

  server.set({ clear: true });
  await app.input('Oil used').fill('2.5');
  await app.input('Comments on the failure mode').fill('');
  await app.row('Downtime').click();
  await app.input('Hour').fill('1');
  await app.input('Minute').fill('30');
  await app.button('Ok').click();
  await expect(app.row('Downtime')).toContainText('01:30');
  await expect(app.input('Comments on the failure mode')).toHaveValue('Bearing');
  await expect
    .poll(() => work)
    .toMatchObject({ wo_downtime: 5400, wo_freefields: { wo_ff_2: 2.5, wo_ff_3: 'Tina', wo_failure_mode_comment: 'Bearing' } });
});

test('work ends with the number that was typed last, and not while it is none', async ({ app, server }) => {
  server.set({ config: { 8: 'pc' } });
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  Object.assign(server.factory.permits[0], { wo_id: WORK.underWay, permit_status: 0 });
  const losses = app.input('Production Losses');
  await app.signIn('martin', '/maintenance/work-order-list/responsible');
  await app.top.getByPlaceholder('Search').fill(String(WORK.underWay));
  await app.row(String(WORK.underWay)).click();
  await losses.fill('12 pc');
  server.set({ match: `PATCH maintenance/work_orders/${WORK.underWay}`, answer: 'none' });
  await app.choose('Shift', 'Late');
  await app.button('Finish Work order').click();
  await app.alert('Production Losses').getByRole('button').click();
  await losses.fill('12');
  await losses.blur();
  await expect(app.row('Production Losses')).not.toContainText('Enter a number');
  server.set({ clear: true });
  const finish = () => app.button('Finish Work order').evaluate((button: HTMLElement) => button.click()); // not every phone moves the focus
  await losses.fill('12.5');
  await finish();
  await app.answer('OK');
  await app.alert('cannot be archived').getByRole('button').click(); // its permit is still open
  await expect.poll(() => work).toMatchObject({ wo_status: 6, wo_prod_losses: 12.5, wo_freefields: { wo_ff_1: 'Late' } });
});

test('people start and stop their clocks; spare parts are planned', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  Object.assign(work, { wo_schedule_time: '2031-03-01 08:00:00', wo_target_time: '2031-03-01 12:30:00' });
  work.sp.push({ wo_spare_part_id: 900, sp: 'SP-1001 Seal', wo_sp_planned_quantity: 1, total_issue_qty: null });
  const clocks = () => work.employees.map(({ wo_worked_time, wo_worked_hour }: any) => [!!wo_worked_time, !!wo_worked_hour]);
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  await app.row('Tina Brandt').getByRole('button', { name: 'Start' }).click();
  await expect(app.row('Tina Brandt').getByRole('button', { name: 'Stop' })).toBeVisible();
  await expect.poll(() => work.employees.find(({ employee_name }: any) => employee_name === 'Tina Brandt').wo_worked_time).toBeTruthy();
  server.set({ match: `PUT maintenance/work_orders/${WORK.underWay}/employees`, answer: 'none' });
  await app.row('Tom Weber').getByRole('button', { name: 'Stop' }).click();
  await expect(app.row('Tom Weber').getByRole('button', { name: 'Stop' })).toBeHidden();
  await waiting(app, 1);
  await app.row('Tom Weber').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.row('Tom Weber')).toBeHidden();
  await expect(sync(app)).toBeHidden(); // his waiting hours went with him
  await expect.poll(clocks).toEqual([
    [true, false],
    [true, true],
  ]);
  server.set({ clear: true });
  await app.top.locator('app-wo-employees').getByRole('button', { name: 'Add', exact: true }).click();
  await app.row('Ben Schulz').click();
  await app.button(/^Add \(1\)/).click();
  await app.button('Save').click();
  await app.row('Ben Schulz').click();
  await app.choose('Speciality', 'Hydraulics');
  await app.button('Save').click();
  await expect
    .poll(() => work.employees.at(-1))
    .toMatchObject({ employee_name: 'Ben Schulz', wo_allocated_hour: '04:30', wo_employee_speciality_id: 4 });

  await app.top.locator('ion-segment-button', { hasText: 'Spare Parts' }).click();
  await expect(app.top.locator('app-wo-spare-parts')).toBeVisible();
  await app.button(/^Add$/).click();
  await app.row('Optical sensor').click();
  await app.input('Planned Quantity').fill('1200');
  await app.button('Save').click();
  await expect(app.row('Optical sensor')).toContainText('0.00 / 1,200.00');
  await app.row('Optical sensor').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.row('Optical sensor')).toBeHidden();
  expect(work.sp.map(({ sp }: any) => sp)).toEqual(['SP-1001 Seal']);

  await app.button('On hold').click();
  await app.row('2 Waiting outsource').click();
  await app.answer('Ok');
  await status(app, '2. Waiting outsource');
  expect(work.wo_status).toBe(2);
});

test('who was added without an answer stands there once', async ({ app, server }) => {
  const sent = () => server.log.filter(({ call, status }) => /^POST maintenance.*employees/.test(call) && status === 200).length;
  const loseReply = () => server.set({ match: 'POST maintenance/work_orders', answer: 'lost', times: 1 });
  const choose = async (...names: string[]) => {
    for (const name of names) await app.row(name).click();
    await app.button(/^Add \(/).click();
    loseReply();
    await app.button('Save').click();
    await expect(app.toast('not connected').last()).toBeVisible();
  };
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  loseReply();
  server.log.length = 0;
  await app.button('Add myself').click();
  await expect(app.toast('not connected').last()).toBeVisible();
  await app.button('Add myself').click();
  await expect(app.toast('Successfully saved')).toBeVisible();
  await expect(app.row('Martin Keller')).toBeVisible();
  expect(sent()).toBe(0);

  await app.top.locator('app-wo-employees').getByRole('button', { name: 'Add', exact: true }).click();
  await choose('Ben Schulz');
  await app.button('Add').click();
  await app.row('Sven Olsen').click(); // who comes on top goes alone
  await app.button(/^Add \(/).click();
  await app.choose('Speciality', 'Hydraulics');
  await app.button('Save').click();
  await app.alert('on the list already').getByRole('button').click(); // so what was corrected for him isn't sent
  await expect(app.row('Ben Schulz')).toBeHidden();
  await app.button('Save').click();
  await expect(app.page.locator('ion-modal')).toHaveCount(0);
  await expect(app.row('Sven Olsen')).toBeVisible();
  expect(server.log.filter(({ call }) => call.includes('employees_batch')).at(-1)!.body).toMatchObject([{ employee: 'E004 Sven Olsen' }]);
  const { employees } = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  expect(employees.filter(({ employee_name }: any) => employee_name === 'Ben Schulz')).toHaveLength(1);

  const works = server.factory.workOrders.slice(0, 2);
  works.forEach((work) => (work.employees = []));
  await app.open('/maintenance/work-order-list/all');
  await app.button('Close').click();
  await app.button('Select several').click();
  for (const { wo_id } of works) await app.row(String(wo_id)).click();
  await app.button('添加人员').click();
  server.log.length = 0;
  await choose('Tom Weber', 'Ben Schulz');
  await app.button('Save').click();
  await app.alert('may have been saved').getByRole('button', { name: 'Cancel' }).click();
  expect(works.map(({ employees }) => employees.length)).toEqual([2, 2]);
  expect(sent()).toBe(0);
});

test('after a step without an answer the next one is sent, whatever the user has changed meanwhile', async ({ app, server }) => {
  server.set({ config: { 45: 1 } }); // whoever starts a repair stands at the machine
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.scheduled)!;
  const { asset_code } = server.factory.assets.find(({ asset_id }) => asset_id === work.wo_asset_id)!;
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.scheduled}`);
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  server.set({ match: '', answer: 'none' });
  await app.button('Add myself').click();
  await expect(app.toast('not connected').last()).toBeVisible();
  await app.input('Feedback').fill('Waits for the key');
  await app.row('Waits for').getByRole('button', { name: 'Save' }).click();
  await app.button('Start').click();
  await app.answer('Ok', 'L9');
  await app.alert('does not match').getByRole('button').click();
  await app.button('Start').click();
  await app.answer('Ok', asset_code);
  await status(app, '5. On going');
  server.set({ clear: true });
  await app.button('Add myself').click();
  await expect.poll(() => work.employees.map(({ employee_name }: any) => employee_name)).toContain('Martin Keller');
});

for (const made of ['a released procedure', 'a new permit']) {
  test(`${made} also stops the start of the copy on the phone`, async ({ app, server }) => {
    const [somebody] = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.preventive)!.employees;
    const { id: employee_id } = server.signIn('martin').data.user;
    const work = server.factory.workOrders.find(({ wo_id }) => wo_id === SOP)!;
    work.employees.push({ ...somebody, wo_employee_id: 99990, employee_id, employee_name: 'Martin Keller' });
    await app.signIn('martin', '/maintenance/work-order-list/execute');
    await expect(app.row(`${SOP}`)).toBeVisible();
    await app.button('Download').click();
    await app.row(`${SOP}`).click();
    await expect(app.toast('downloaded')).toBeVisible();
    await app.button('Stop').click();
    await app.row(`${SOP}`).click();
    if (made === 'a new permit') {
      await app.button('Create work permit').click();
      await app.choose('Work Permit', 'HGT');
      await app.button('Save').click();
      await expect(app.row('Status')).toContainText('0. Created');
      await app.back();
      await expect(app.button('Start')).toBeVisible();
    } else {
      await app.button('Create SOP work order').click();
      await app.top.locator('app-list ion-item').first().click();
      await app.alert('new sop work order').getByRole('button').click();
    }
    server.set({ match: '', answer: 'none' });
    await app.back();
    await app.row(`${SOP}`).click();
    await expect(app.toast('loaded offline')).toBeVisible();
    await app.button('Start').click();
    await expect(app.alert(made === 'a new permit' ? 'permits are still open' : 'SOP has not been finished')).toBeVisible();
  });
}

test('what waited for the work goes before its end; whatever is refused is named, and holds up nothing', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  server.set({ config: { 89: 0, 21: '0', 35: 'CM' } });
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.underWay}`);
  await expect(app.row('Status')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await app.input('Feedback').fill('Runs again');
  await app.row('Runs again').getByRole('button', { name: 'Save' }).click();
  await app.input('Tested by').fill('Tina');
  await app.input('Oil used').fill('2.5');
  await waiting(app, 2);
  await app.page.keyboard.press('Tab');
  await waiting(app, 3);
  server.set({ clear: true });
  server.set({
    match: `PATCH maintenance/work_orders/${WORK.underWay}/freefields`,
    answer: 412,
    body: { message: 'Ask the office.' },
    times: 2,
  });
  await app.button('Finish Work order').click();
  await app.alert('worked hour').getByRole('button', { name: 'Ok' }).click(); // not everybody has entered them
  await app.alert('Are You Sure').getByRole('button', { name: 'Ok' }).click();
  await app.alert('Ask the office.').getByRole('button').click();
  await expect.poll(() => work).toMatchObject({ wo_status: 6, wo_feedback: [{ feedback: 'Runs again' }] });
});

test('who finishes the work does not wait until its photo is uploaded; both arrive', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  server.set({ config: { 89: 0, 21: '0' } });
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await expect(app.button('Finish Work order')).toBeVisible();
  const upload = signal();
  server.set({ match: 'POST files', wait: upload.given, times: 1 });
  await app.choosePhoto();
  await app.button('Finish Work order').click();
  await app.answer('Ok');
  await expect.poll(() => work.wo_status).toBe(6);
  const photos = () => server.factory.files.filter(({ name }) => name === 'valve.png').length;
  expect(photos()).toBe(0);
  upload.give();
  await expect.poll(photos).toBe(1);
});

test('the requester signs while a video is still on its way', async ({ app, server }) => {
  server.set({ config: { 21: '0', 89: 1 } });
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await expect(app.button('On hold')).toBeVisible();
  const upload = signal();
  server.set({ match: 'POST files', wait: upload.given, times: 1 });
  await app.choosePhoto({ names: ['video.png'] });
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST files/attachments');
  await app.draw();
  await app.top.locator('app-signature-pad').getByRole('button', { name: 'Finish' }).click();
  await app.alert('already finished').getByRole('button').click();
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay);
  expect(work).toMatchObject({ wo_status: 6, acceptance: { found: true } });
  const isThere = () => server.factory.files.some(({ name }) => name === 'video.png');
  expect(isThere()).toBe(false);
  upload.give();
  await expect.poll(isThere).toBe(true);
});

test('the copy on the phone finishes nothing that the requester has to sign, once the server answers again', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.preventive)!;
  work.wo_status = 5;
  work.wo_freefields.wo_ff_3 = 'Tina'; // nothing waits: the page shows the copy until she taps
  server.set({ config: { 1: 'PM', 22: '0' } });
  await openCopy(app, server);
  const readings = () =>
    server.log.filter(({ call, status }) => !status && call.startsWith(`GET maintenance/work_orders/${WORK.preventive}`));
  await expect.poll(() => readings().length).toBe(4); // its page has tried twice, each time once more
  server.set({ clear: true });
  server.set({ match: 'GET maintenance/work_orders', wait: 4000 }); // a slow line
  await app.button('Finish Work order').click();
  await app.answer('Ok');
  await app.look();
  await expect(app.top.locator('app-signature-pad')).toBeVisible();
  expect(work.wo_status).toBe(5);
});

test('where nothing has answered the copy on the phone soon shows again, and gives way to a late answer', async ({ app, server }) => {
  const reply = signal();
  await openCopy(app, server);
  await app.back();
  server.set({ clear: true });
  server.set({ match: `GET maintenance/work_orders/${WORK.preventive}`, wait: reply.given });
  await app.row(String(WORK.preventive)).click();
  await status(app, '3. Scheduled');
  server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.preventive)!.wo_status = 5; // a colleague has started it
  reply.give();
  await status(app, '5. On going');
});

test('what was started without a network stays cancelled, if somebody has cancelled it since', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.scheduled)!;
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.scheduled}`);
  await expect(app.row('Status')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await app.button('Start').click();
  await app.answer('Ok');
  await status(app, '5. On going');
  server.set({ clear: true });
  work.wo_status = 9;
  await sync(app).click();
  await app.alert('This work order is closed').getByRole('button').click();
  await status(app, '9. Cancelled');
  await expect(app.button('Start')).toBeHidden();
  expect(work.wo_status).toBe(9);
});

/** What each right (by its page), grant and step of a workflow offers on finished work for the public, which has steps of its own. */
const offers: [kind: 'user_rights' | 'workflows' | 'jsWorflows', number: number, button: string][] = [
  ['user_rights', 1, 'Create Request'],
  ['user_rights', 2, 'Update Work Order'],
  ['user_rights', 17, 'Create Issue'],
  ['user_rights', 49, 'Create work permit'],
  ['workflows', 57, 'Personnel Evaluation'],
  ['jsWorflows', 3, 'Archive'],
  ['jsWorflows', 5, 'Create Follow-up Work Order'],
  ['jsWorflows', 6, 'Cancel work order'],
];
test('each right takes its own button away with it, and no other', async ({ app, server }) => {
  const session = server.factory.people.find(({ login }) => login === 'martin')!.session!;
  const all = offers.map(([, , button]) => button);
  server.factory.workOrders.find(({ wo_id }) => wo_id === 1006)!['ur'] = 247;
  const isOffered = async (name: string) => (await app.button(name).count()) > 0 && (await app.button(name).isEnabled());
  const offered = async () => {
    const shown = await Promise.all(all.map(isOffered));
    return all.filter((_, i) => shown[i]);
  };
  for (const [kind, number, gone] of offers) {
    const rights = session[kind];
    session[kind] = rights.filter(({ p, i, valid_id, page_id = 247 }: any) => (p ?? i ?? valid_id) !== number || page_id !== 247);
    await app.signIn('martin', '/maintenance/work-order-execute/1006');
    await app.top.locator('ion-segment-button', { hasText: 'Spare Parts' }).click();
    await expect.poll(offered).toEqual(all.filter((name) => name !== gone));
    session[kind] = rights;
  }
});

test('only who may write allows dangerous work: nobody else can draw on the pad', async ({ app, server }) => {
  const { assets, workOrders } = server.factory;
  const work = workOrders.find(({ wo_id }) => wo_id === WORK.scheduled)!;
  work.wo_asset_id = assets.find(({ asset_authorisation_required }) => asset_authorisation_required === 2)!.asset_id;
  const pad = app.top.locator('app-signature-pad', { hasText: 'Authorised by' });
  const picture = () => pad.locator('canvas').evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL());
  const draws = async () => {
    await pad.locator('canvas').scrollIntoViewIfNeeded();
    const before = await picture();
    await app.draw(pad.locator('canvas'));
    return (await picture()) !== before;
  };
  await app.signIn('sven', `/maintenance/work-order-execute/${WORK.scheduled}`);
  for (const warning of ['Lock out the main switch.', 'Nobody works here alone.']) await expect(app.top).toContainText(warning);
  expect(await draws()).toBe(false);
  await expect(pad.getByRole('button')).toHaveCount(0);
  for (const step of ['Start', 'Update Work Order', 'Add myself']) await expect(app.button(step)).toBeHidden();
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.scheduled}`);
  expect(await draws()).toBe(true);
  await pad.getByRole('button', { name: 'Save' }).click();
  await expect(pad).toContainText('Tina');
  expect(work).toMatchObject({ wo_status: 3, authorization: { found: true }, acceptance: { found: false } });

  const asset = assets.find(({ asset_id }) => asset_id === work.wo_asset_id)!;
  const reminders = ['You need to be authorized', 'needs a work permit'];
  for (const [needed, shown] of [
    [1, reminders[0]],
    [3, reminders[1]],
  ] as const) {
    asset['asset_authorisation_required'] = needed;
    await app.page.reload();
    for (const reminder of reminders) await expect(app.top.getByText(reminder)).toHaveCount(reminder === shown ? 1 : 0);
  }
});

test('a signature stays on its pad until it is stored, or can be stored no more', async ({ app, server }) => {
  server.set({ config: { 89: 1 } });
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  const finish = app.button('Finish Work order');
  const asksToLeave = async () => {
    await app.button('back').click();
    await app.alert('leave this page').getByRole('button', { name: 'Cancel' }).click();
  };
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await finish.click();
  await app.alert('Please sign').getByRole('button').click();
  await app.draw();
  await asksToLeave();
  server.set({
    match: `POST maintenance/work_orders/${WORK.underWay}/signature`,
    answer: 412,
    body: { message: 'The line is running.' },
    times: 1,
  });
  await finish.click();
  await app.alert('The line is running.').getByRole('button').click();
  await asksToLeave();

  work.wo_status = 9;
  await finish.click();
  await app.look();
  await expect(finish).toBeHidden();
  await app.back();
  await expect(app.top).not.toContainText(`W.O. ${WORK.underWay}`);
  expect(work.acceptance.found).toBe(false);

  work.wo_status = 5;
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  const pad = app.top.locator('app-signature-pad canvas');
  const isWhite = () =>
    pad.evaluate((canvas: HTMLCanvasElement) =>
      canvas
        .getContext('2d')!
        .getImageData(0, 0, 80, canvas.height)
        .data.every((value) => value === 255),
    );
  await app.draw();
  expect(await isWhite()).toBe(false);
  await app.button('Enlarge').click();
  await app.button('Clear').click();
  await app.draw();
  await app.button('Save').click();
  await expect.poll(isWhite).toBe(true); // beside the new one nothing is left of the first
  await finish.click();
  await app.alert(`${WORK.underWay} is already finished`).getByRole('button').click();
  await expect(app.top).not.toContainText(`W.O. ${WORK.underWay}`);
  expect(work).toMatchObject({ wo_status: 6, acceptance: { found: true, base64: expect.stringContaining('data:image/png') } });
});

test('work that was finished on a copy is signed afterwards', async ({ app, server }) => {
  server.set({ config: { 89: 1 } });
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  work.wo_status = 6;
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.draw();
  await app.button('Finish Work order').click();
  await app.alert(`${WORK.underWay} is already finished`).getByRole('button').click();
  await expect.poll(() => work).toMatchObject({ wo_status: 6, acceptance: { found: true } });
});

test('only a pause stops a clock without a network, and a colleague may have started the work', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.preventive)!;
  const clock = (name: string) => app.row('Tina Brandt').getByRole('button', { name });
  const people = () => app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.preventive}`);
  await people();
  await expect(clock('Start')).toBeVisible();
  work.wo_status = 5;
  await clock('Start').click();
  await expect(clock('Stop')).toBeVisible();
  await expect.poll(() => work.employees[0].wo_worked_time).toBeTruthy();
  await expect(app.toast('Successfully saved')).toBeVisible();
  server.set({ match: '', answer: 'none' });
  await app.button('On hold').click();
  await app.row('1 Waiting spare part').click();
  await app.answer('Ok');
  await status(app, '1. Waiting spare part');
  await expect(clock('Stop')).toBeVisible();
});

test('an old page changes nothing of what others have stopped, and counts from the newest start, also while the work waits', async ({
  app,
  server,
}) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  const rows = (work.employees = ['martin', 'tom', 'tina'].map((login) => {
    const person = server.factory.people.find((one) => one.login === login)!;
    return { ...workingEmployee(person, person.employee_id), wo_worked_time: now(-20 / 24), wo_worked_hour: null as string | null };
  }));
  const row = (name: string) => app.top.locator('app-wo-employees .orb-row', { hasText: name });
  const stop = (name: string) => row(name).getByRole('button', { name: 'Stop' });
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  await expect(stop('Tina')).toBeVisible();
  work.wo_status = 1; // by now it waits for spare parts
  for (const [at, name] of ['Martin', 'Tom'].entries()) {
    await expect(stop(name)).toBeVisible();
    rows[at].wo_worked_hour = '06:10';
    await stop(name).click();
    await expect(app.alert(new RegExp(`has changed since.*${name}`, 's'))).toBeVisible();
    await app.answer('Close');
    await expect(row(name)).toContainText('06:10');
  }
  rows[2].wo_worked_time = now(-6 / 24);
  await stop('Tina').click();
  await expect(row('Tina')).toContainText('06:00');
  await expect.poll(() => rows.map(({ wo_worked_hour }) => wo_worked_hour)).toEqual(['06:10', '06:10', '06:00']);
  expect(work.wo_status).toBe(1);
});

test('a clock that is started as the session ends runs once its user has signed in again', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  const person = server.factory.people.find(({ login }) => login === 'tina')!;
  work.employees = [workingEmployee(person, person.employee_id)];
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  server.set({ expire: true, match: 'POST auth/refresh', answer: 401 });
  await app.row('Tina').getByRole('button', { name: 'Start' }).click();
  await expect(app.alert(/session has expired/)).toBeVisible();
  server.set({ clear: true });
  await app.answer('Close');
  await app.signIn('tina', '/maintenance/work-order-list/execute');
  await sync(app).click();
  await expect.poll(() => work.employees[0].wo_worked_time).toBeTruthy();
});

test('a clock whose start was refused can be started again', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  const person = server.factory.people.find(({ login }) => login === 'tina')!;
  work.employees = [workingEmployee(person, person.employee_id)];
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  const start = app.row('Tina').getByRole('button', { name: 'Start' });
  server.set({ match: `GET maintenance/work_orders/${WORK.underWay}`, answer: 500, times: 1 });
  await start.click();
  await app.answer('Close');
  await start.click();
  await expect.poll(() => work.employees[0].wo_worked_time).toBeTruthy();
  await expect(sync(app)).toBeHidden();
});

test('a procedure follows the signature, though the work is archived by then', async ({ app, server }) => {
  server.set({ config: { 89: 1 } });
  const { plans, workOrders } = server.factory;
  const work = workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  plans.find(({ asset_sop_after_wo }) => asset_sop_after_wo === 1)!['mp_asset_id'] = work.wo_asset_id;
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.draw();
  await app.button('Finish Work order').click();
  await app.alert(`${WORK.underWay} is already finished`).getByRole('button').click();
  await expect(app.alert('create a SOP')).toBeVisible();
  work.wo_status = 8;
  await app.answer('Ok');
  await app.top.locator('app-list ion-item').first().click();
  await expect(app.alert('new sop work order')).toBeVisible();
  expect(workOrders.filter(({ sop_of }) => sop_of === WORK.underWay)).toHaveLength(1);
});

for (const tapped of ['clock', 'work']) {
  test(`a clock that runs by now isn't started anew (${tapped})`, async ({ app, server }) => {
    const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.preventive)!;
    const clock = { wo_worked_time: '2026-01-02 03:04:05', wo_worked_hour: null };
    const row = app.row('Tina Brandt');
    await app.signIn('tina', `/maintenance/work-order-execute/${WORK.preventive}`);
    await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
    await expect(row).toContainText('Start');
    work.wo_status = 5;
    work.employees.forEach((person: any) => Object.assign(person, clock));
    if (tapped === 'clock') await row.getByRole('button', { name: 'Start' }).click();
    else {
      await app.top.locator('ion-footer').getByRole('button', { name: 'Start' }).click();
      await app.answer('Ok');
    }
    await expect(row).toContainText('Stop');
    await app.page.waitForTimeout(500);
    expect(work.employees).toMatchObject([clock]);
  });
}

for (const network of [true, false]) {
  const title = `two people pause for lunch and go on${network ? '' : ', the second one without a network'}: the hours of both count`;
  test(title, async ({ app, browser, page, server }) => {
    server.set({ config: { 62: 0 } });
    const path = `/maintenance/work-order-execute/${WORK.underWay}`;
    const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
    const people = ['Martin Keller', 'Tina Brandt'].map((name) =>
      server.factory.people.find(({ employee_name }) => employee_name === name)!,
    );
    work.employees = people.map((person, i) => ({ ...workingEmployee(person, i + 1), wo_worked_time: now(-4 / 24) }));
    const first = new App(await (await browser.newContext()).newPage(), server);
    await first.signIn('martin', path);
    await page.clock.install();
    await app.signIn('tina', path);
    for (const phone of [first, app]) await phone.reachable(phone.top.locator('ion-segment-button', { hasText: 'Employees' })).click();
    if (!network) await page.route('**/api/**', (route) => route.abort());
    const both = async (step: 'On hold' | 'Start') => {
      for (const [i, phone] of [first, app].entries()) {
        await phone.top.locator('ion-footer').getByRole('button', { name: step }).click();
        await phone.answer('Ok');
        const row = phone.top.locator('app-wo-employees .orb-row', { hasText: people[i]['employee_name'] });
        await expect(row.getByRole('button', { name: 'Stop' })).toBeVisible({ visible: step === 'Start' });
      }
    };
    await both('On hold');
    if (!network) await page.clock.fastForward('01:00:00');
    await both('Start');
    for (const row of work.employees.slice(0, network ? 2 : 1)) row.wo_worked_time = now(-7 / 24); // three hours later
    if (!network) await page.clock.fastForward('03:00:00');
    await both('On hold');
    await expect(app.row('Tina Brandt')).toContainText('07:0');
    await page.unroute('**/api/**');
    await expect(sync(app)).toBeHidden(); // what waits goes by itself
    const hours = () => work.employees.map(({ wo_worked_hour }: any) => wo_worked_hour);
    await expect.poll(hours).toEqual([expect.stringContaining('07:0'), expect.stringContaining('07:0')]);
  });
}

test('work of some types begins and ends with a photo', async ({ app, server }) => {
  server.set({ config: { 149: 'CM', 150: 'CM' } });
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.scheduled)!;
  const photos = () => server.factory.files.filter(({ kind, owner }) => kind === 'wo' && String(owner) === String(WORK.scheduled)).length;
  const before = photos();
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.scheduled}`);
  for (const [step, status] of [
    ['Start', 5],
    ['Finish Work order', 6],
  ] as const) {
    await app.choosePhoto({ by: app.button(step) });
    await expect.poll(() => work.wo_status).toBe(status);
  }
  await expect.poll(photos).toBe(before + 2);
});
