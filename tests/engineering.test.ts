/*
 * Drives the engineering screens in a browser and checks each outcome both on the screen and in
 * the rows of server.factory. The tests keep references to those rows, and the server writes into
 * the same objects, so a stored change can be read straight from them. A test may also alter a row
 * behind the app's back, which plays the part of a second user. With server.set a refusal or a
 * lost answer is arranged, and this has to happen before the tap that sends the request.
 */
import { expect, test } from './support';

test('plans of a group are scheduled and released together; without an answer they go again only when the planner says so', async ({
  app,
  page,
  server,
}) => {
  // Holds the browser at 13:05 UTC today. One or two hours ahead of UTC that is 14:05 or 15:05,
  // hence the 1[45] for the hour in the schedule_time expected below; the minute is sent as a bare
  // 5.
  await page.clock.setFixedTime(`${new Date().toISOString().slice(0, 10)}T13:05:00Z`);
  const { planGroups, plans, workOrders } = server.factory;
  const [first, second, third] = plans;
  // Takes only orders whose wo_status is 0 or unset, and filters the live list at each call, so
  // the same function counts before and after the release.
  const ordersOf = (plan: any) => workOrders.filter(({ mp_id, wo_status }) => mp_id === plan.mp_id && !wo_status);
  const before = [first, second, third].map((plan) => ordersOf(plan).length);
  await app.signIn('martin', `/engineering/mp-groups/${planGroups[0].mp_group_id}`);
  await expect(app.button('Release work order')).toBeDisabled();
  for (const { mp_code } of [first, second]) await app.row(mp_code).click();
  await app.button('Schedule').click();
  await app.button(/^ok$/i).click();
  await expect(app.toast('Successfully updated')).toBeVisible();
  const [call] = server.log.filter(({ call }) => call.startsWith('PUT engineering/mp_groups_details'));
  expect(call.body).toMatchObject({
    details: expect.arrayContaining([first.mp_id, second.mp_id]),
    schedule_time: expect.stringMatching(/^\d{4}-[1-9]\d?-[1-9]\d? 1[45]:5:00$/),
  });
  // Read only after the server has stored the schedule, as the starting point for showing that the
  // release moves the date on.
  const scheduled = first.mp_next_date;
  expect(second.mp_next_date).toBe(scheduled);

  // What was ticked still is. The server makes the work orders, but nobody hears of it.
  server.set({ match: 'POST engineering/mp_groups_release', answer: 'lost', times: 1 });
  await app.button('Release work order').click();
  await app.alert('Are You Sure').getByRole('button', { name: 'Ok' }).click();
  await expect(app.toast('not connected')).toBeVisible();
  // Works only if both plans are still ticked, because the button is disabled without a choice.
  await app.button('Release work order').click();
  await app.answer('Ok');
  // The lost answer was good for one request, so another release would now get through and make a
  // second set of orders. Cancel has to prevent that.
  await app.alert('may have been saved').getByRole('button', { name: 'Cancel' }).click();
  expect(first.mp_next_date > scheduled).toBe(true);
  // Counts of 2, 0 and 1 would have to become 3, 1 and 1: one order for each ticked plan although
  // Release was tapped twice, and none for the third.
  expect([first, second, third].map((plan) => ordersOf(plan).length)).toEqual([before[0] + 1, before[1] + 1, before[2]]);
});

test('a plan that takes the place of a ticked one is not ticked', async ({ app, server }) => {
  const { planGroups, plans } = server.factory;
  const group: any = planGroups[0];
  const { mp_group_id } = group;
  // The id of the detail differs with the plan, 71 for the first and 72 for the second, so the
  // exchanged row is another record in the same place of the list.
  const only = (at: number) => [{ mp_group_details_id: 71 + at, mp_id: plans[at].mp_id, mp_group_id }];
  group.details = only(0);
  await app.signIn('martin', `/engineering/mp-groups/${mp_group_id}`);
  await app.row(plans[0].mp_code).click();
  await app.button('Release work order').click();
  await expect(app.alert('Are You Sure')).toBeVisible();
  // Exchanged while the question is still open. A tick remembered by position would pass to the
  // newcomer, and the button would stay enabled.
  group.details = only(1);
  await app.answer('Ok');
  await app.look();
  await expect(app.row(plans[1].mp_code)).toBeVisible();
  await expect(app.button('Release work order')).toBeDisabled();
});

test('a project is submitted, validated and cancelled only when the server says so', async ({ app, page, server }) => {
  const project = server.factory.engineeringProjects.find(({ project_code }) => project_code === 'PRJ-029')!;
  const { project_adjusted_end_date } = project;
  project.project_adjusted_end_date = '0000-00-00';
  const refusal = { answer: 412, body: { message: 'The budget is being checked.' }, times: 1 };
  // Also an assertion: the tap fails if no alert with the refusal has come up.
  const refused = () => app.alert('being checked').getByRole('button').click();
  await app.signIn('sven', '/engineering/projects/PRJ-029');
  await expect(app.button('Submit')).toBeVisible();
  await expect(app.button('Validate project')).toBeHidden();
  await expect(app.button('Close project')).toBeDisabled(); // one of its dates is missing
  // Puts the date back into the row only; the open page still holds the zero date until it is
  // reloaded.
  Object.assign(project, { project_adjusted_end_date });
  await page.reload();
  server.set({ match: 'PUT engineering/projects', ...refusal });
  await app.button('Submit').click();
  await refused();
  await app.input('Budget').fill('7000');
  await app.button('Save').click();
  await expect(app.toast('Successfully updated')).toBeVisible();
  await expect(app.row('Status')).toContainText('0. Created');
  // The refusal was used up by Submit, so Save goes through. It must not carry the refused status
  // along, or the row would no longer hold 0.
  expect(project).toMatchObject({ project_status: 0, project_budget: '7000' });

  project.project_status = 5; // a colleague was faster
  // The page still shows the status it loaded, and so still offers Submit. The 5 on the server has
  // to survive the tap and then appear on the screen.
  await app.button('Submit').click();
  await app.look();
  await expect(app.row('Status')).toContainText('5. On going');
  expect(project.project_status).toBe(5);
  Object.assign(project, { project_status: 1, project_feedback: '<p>No money left</p>' });

  await app.signIn('tina', '/engineering/projects/PRJ-029');
  await app.button('Validate project').click();
  await expect(app.row('Status')).toContainText('5. On going');
  await expect(app.button('Submit')).toBeHidden();
  await app.top.getByRole('button', { name: 'Work Orders' }).click();
  await app.button('Add').click();
  await expect(page).toHaveURL(/work-order-create\?wo_project_id=29$/);

  await app.signIn('sven', '/engineering/projects/PRJ-029');
  server.set({ match: 'POST engineering/projects/PRJ-029/cancel', ...refusal });
  await app.button('Cancel project').click();
  await app.answer('OK', 'money');
  await refused();
  await expect(app.top.getByText('money', { exact: true })).toBeVisible();
  await expect(app.row('Status')).toContainText('5. On going');
  await app.button('Cancel project').click();
  // No reason is typed this time. The one from the refused attempt must still be sent, and it is
  // added as a paragraph of its own behind the feedback that was there.
  await app.answer('OK');
  await expect(app.row('Status')).toContainText('9. Cancelled');
  expect(project.project_feedback).toBe('<p>No money left</p><p>money</p>');

  // Looks the asset up through an order known by its external cost of 120.1. The total of 196.4
  // expected for it therefore includes 76.3 of other costs.
  const { wo_asset_id } = server.factory.workOrders.find(({ wo_external_cost }) => wo_external_cost === 120.1)!;
  const { asset_code } = server.factory.assets.find(({ asset_id }) => asset_id === wo_asset_id)!;
  await app.open('/engineering/projects/PRJ-032');
  await app.top.getByRole('button', { name: 'Costs' }).click();
  await app.row(asset_code).click();
  await expect(app.row('Total')).toContainText('196.4');
  await app.back();
  await app.top.getByRole('button', { name: 'Documents' }).click();
  await app.row('DOC P/101').click();
  await expect(app.row('Attachment')).toContainText('pump.manual');
  await app.back();
  await app.button('Close project').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Closed');
  await expect(app.button('Close project')).toBeHidden();
});

test('the types of documents stay, also when the server tells none the second time', async ({ app, server }) => {
  await app.signIn('martin', '/engineering/documents-list');
  const types = app.top.locator('ion-segment-button');
  // A count does not wait for the page, so the second type must be visible before the number is
  // taken.
  await expect(types.nth(1)).toBeVisible();
  const count = await types.count();
  const items = [{ code: 'D-1', label: 'D-1 Only one', ext: 'pdf' }];
  // Without a limit on times, this answer holds for the rest of the test: one document and an
  // empty list of types.
  server.set({ match: 'GET engineering/documents?', answer: 200, body: { data: { items, document_types: [] } } });
  await types.first().click();
  await expect(app.row('Only one')).toBeVisible();
  await expect(types).toHaveCount(count);
});

test('a plan and a task keep all else when something of them is changed', async ({ app, server }) => {
  const [plan] = server.factory.plans;
  const task = server.factory.tasks[1];
  // Copies, because the server changes the rows in place; plain references would compare each row
  // with itself.
  const before = [{ ...plan }, { ...task }];
  await app.signIn('martin', `/engineering/maintenance-plans/${plan.mp_code}`);
  await app.button('Edit').click();
  await app.input('Preparation').fill('2');
  await app.choose('Speciality', 'Hydraulics');
  await app.button('Save').click();
  await expect(app.toast('Successfully updated')).toBeVisible();
  await app.back();
  await expect(app.row('Speciality')).toContainText('HYD Hydraulics');
  await expect(app.row('Preparation')).toContainText('2 Day(s)');
  expect(plan).toMatchObject({ ...before[0], mp_speciality_id: 4, mp_preparation: 2 });

  // A second edit right after the first. It must start from the saved values, or it would bring
  // back the old speciality and preparation.
  await app.button('Edit').click();
  await app.input('Period').fill('3');
  await app.button('Save').click();
  await expect.poll(() => plan).toMatchObject({ ...before[0], mp_speciality_id: 4, mp_preparation: 2, mp_period: 3 });

  const { length } = server.factory.workOrders;
  // Makes the calendar open in May 2031 and propose 07:00. Only the day is changed to the 15th, so
  // the new order must be scheduled for 2031-05-15 07:00.
  plan.mp_next_date = '2031-05-06 07:00:00';
  await app.open(`/engineering/maintenance-plans/${plan.mp_code}`);
  await app.button('Release work order').click();
  const day = app.page.locator('ion-datetime [data-year="2031"][data-month="5"][data-day="15"]');
  await expect(async () => {
    await day.click(); // the calendar may still be turning its pages
    await expect(day).toHaveAttribute('aria-pressed', 'true', { timeout: 1000 });
  }).toPass({ timeout: 15_000 });
  await app.button(/^ok$/i).click();
  await expect.poll(() => server.factory.workOrders.length).toBe(length + 1);
  // New work orders are put at the front of the list, so the one just released has index 0.
  expect(server.factory.workOrders[0]).toMatchObject({ mp_id: plan.mp_id, wo_schedule_time: expect.stringMatching(/^2031-05-15 07:00/) });

  await app.open(`/engineering/tasks/${task.task_id}`);
  await app.button('Edit').click();
  await app.input('Proof').fill('');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Proof').fill('Photo');
  // The angle brackets are part of the text. Treated as markup, "<200 ml>" would vanish from the
  // row on the screen or from the stored field.
  await app.input('Tool needed').fill('Grease gun <200 ml>');
  await app.button('Save').click();
  await expect(app.row('Tool needed')).toContainText('Grease gun <200 ml>');
  await expect(app.row('Normal')).toContainText('Even and clean');
  await expect.poll(() => task).toMatchObject({ ...before[1], task_ff_3: 'Grease gun <200 ml>', task_ff_4: 'Photo' });
});
