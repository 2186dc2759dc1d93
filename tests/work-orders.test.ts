/*
 * Drives the maintenance work-order pages in a browser and checks both sides: what the screen
 * shows, and what reached the simulated server through its `log` and `factory` data. The tests
 * sign in first, then act through the helpers of `app`. `server.set` makes chosen calls slow,
 * refused or unanswered, so that a test can see which entries and choices survive a failure.
 * Objects taken from `server.factory` are kept and read again later, so these checks rely on the
 * server changing them in place.
 */
import { WORK } from '../server/factory/work-orders';
import { App, expect, test } from './support';

test('what is chosen and typed above the list of work orders is what the server is asked', async ({ app, server }) => {
  const asked = () => {
    // The question mark picks list queries and leaves out calls for a single work order, which go
    // on with a slash. Only the last one counts, as earlier choices have sent their own.
    const { call } = server.log.filter(({ call }) => call.startsWith('GET maintenance/work_orders?')).at(-1)!;
    return Object.fromEntries(new URLSearchParams(call.split('?')[1]));
  };
  // `by` is the position of the select in the sorting bar: 0 sets the order, 2 the kind of type.
  // The choice takes effect only with OK.
  const sort = async (by: number, choice: string) => {
    await app.top.locator('app-work-order-sorting ion-select').nth(by).click();
    await app.alert().getByRole('radio', { name: choice }).click();
    await app.answer('OK');
  };
  // An empty string doesn't match, so a date that was set can be told from one that was cleared.
  const day = expect.stringMatching(/^\d{4}-/);
  // The order matters: each step starts from what the ones before it left. The same button is
  // pressed twice, for instance, first to set `filter_status` and then to empty it.
  const choices: [choose: () => Promise<unknown>, asked: Record<string, unknown>][] = [
    [
      () => app.row('UT/AIR').click(),
      { location_id: String(server.factory.locations.find((l) => l.location_code === 'UT/AIR')!.location_id) },
    ],
    [() => app.top.locator('ion-segment-button', { hasText: 'Delayed' }).click(), { list_type: 'delayed' }],
    [() => sort(0, 'Priority'), { order: 'priority', dir: 'DESC' }],
    [() => sort(2, 'Preventive'), { type_type: 'PREV' }],
    [() => app.button('仅看未完成').click(), { filter_status: '0,1,2,3,4,5' }],
    [() => app.button('仅看未完成').click(), { filter_status: '' }],
    [
      async () => {
        await app.button('Filter').click();
        await app.row('结束日期').click();
        // Ok is a button of the filter as well, so the picker has to be there before Ok is
        // pressed.
        await app.top.locator('ion-datetime').waitFor();
        await app.button('Ok').click();
        await app.row('开始日期').click();
        await app.top.locator('ion-datetime').waitFor();
        await app.button('Ok').click();
        // 'All: Priority' chooses every priority and the next tap takes P1 out again, which leaves
        // '2,3,4'. The other chips give one id each.
        for (const chip of ['BR Breakdown', 'All: Priority', 'P1 Immediately', 'HYD Hydraulics', 'Scheduled'])
          await app.button(chip).click();
        await app.button('Ok').click();
      },
      { types: '2', priorities: '2,3,4', specialities: '4', filter_status: '3', from_creation_time: day, to_creation_time: day },
    ],
    [
      async () => {
        await app.button('Filter').click();
        // Clearing must send empty values. Sorting, location and list type are not part of it and
        // are still expected afterwards.
        await app.button('Clear').click();
        await app.button('Ok').click();
      },
      { types: '', priorities: '', specialities: '', filter_status: '', from_creation_time: '', to_creation_time: '' },
    ],
    [() => app.top.getByPlaceholder('Search').fill('Oil & air'), { q: 'Oil & air' }],
    [
      async () => {
        // The scanned code replaces the text typed into the search before, so `q` holds the code
        // alone.
        await app.button('Scan').click();
        await app.answer('OK', 'CMP/01');
      },
      { q: 'CMP/01' },
    ],
  ];
  await app.signIn('martin', '/maintenance/work-order-list/all');
  // Opens the branch in which the first choice then clicks UT/AIR.
  await app.row('Utilities').click();
  let all = {};
  for (const [choose, more] of choices) {
    await choose();
    // Expectations add up, so a choice that drops an earlier one fails. After sorting by priority,
    // the query must still hold `location_id` and `list_type` 'delayed'.
    all = { ...all, ...more };
    await expect.poll(asked).toMatchObject(all);
  }
});

/** Each from a page that settles another type. */
const found: [way: string, find: (app: App) => Promise<void>, wo_type: string, wo_type_id: number][] = [
  [
    'search',
    async (app) => {
      await app.row('Please select an asset').click();
      await app.top.getByPlaceholder('Search').fill('L1-FIL');
      await app.row('L1-FIL Filler L1').click();
      // The search leaves the type open to choice: the page starts with 'work_orders' and
      // Breakdown makes it 2. The other two ways keep the type that their page brings.
      await app.choose('Type', 'Breakdown');
    },
    'work_orders',
    2,
  ],
  [
    'code',
    async (app) => {
      await app.button('Scan').click();
      await app.answer('OK', 'L1-FIL');
    },
    'wo_public',
    5,
  ],
  [
    'tag',
    async (app) => {
      await app.button('NFC').click();
      await app.answer('OK', 'E2001002');
    },
    'wo_overhaul',
    8,
  ],
];
for (const [way, find, wo_type, wo_type_id] of found) {
  test(`a work order is made for an asset found by its ${way}`, async ({ app, server }) => {
    await app.signIn('tina', `/maintenance/work-order-create?wo_type=${wo_type}`);
    await find(app);
    // Waits until the asset has been looked up before the rest is filled in.
    await expect(app.row('Asset')).toContainText('L1-FIL Filler L1');
    await app.input('Work order name').fill('Belt slips');
    await app.choose('Priority', 'Today');
    await app.choose('Speciality', 'Mechanics');
    await app.row('Schedule Time').click();
    await app.day(15).click();
    await app.button('Ok').click();
    await app.choosePhoto();
    await app.button('Save').click();
    await app.alert('Work Order Created').getByRole('button').click();
    await expect(app.row('Belt slips')).toBeVisible();
    // The newest work order is expected at the front of the server's list.
    const [work] = server.factory.workOrders;
    expect(work).toMatchObject({ wo_name: 'Belt slips', wo_asset_id: assetId(server), wo_type_id, wo_priority_id: 2, wo_speciality_id: 1 });
    // The Swedish locale writes year, month, day and time in an order that `Date.parse` reads.
    // Both times are parsed as wall-clock time, so the zone of the machine running the test
    // doesn't matter; the limit is five minutes.
    const clock = new Date().toLocaleString('sv', { timeZone: 'Europe/Berlin' }); // the phone's
    expect(Date.parse(clock) - Date.parse(work.wo_failure_time)).toBeLessThan(300_000);
    // The target lies two hours after the schedule: 08:00 gives 10:00, a difference of 7,200,000
    // ms.
    expect(Date.parse(work.wo_target_time) - Date.parse(work.wo_schedule_time)).toBe(2 * 3_600_000);
    // The photo belongs to the id of the new work order and may arrive after it, hence the
    // polling.
    await expect.poll(() => server.factory.files.at(-1)).toMatchObject({ kind: 'wo', owner: String(work.wo_id), name: 'valve.png' });
  });
}
/**
 * Defined below the loop, yet ready in time: the loop only registers the tests, and their bodies
 * run later.
 */
const assetId = (server: { factory: any }) => server.factory.assets.find((a: any) => a.asset_code === 'L1-FIL').asset_id;

test('several finished work orders are confirmed at once; what was entered stays until the server has it', async ({ app, server }) => {
  await app.signIn('martin', '/maintenance/work-order-list/confirm');
  await app.button('Select several').click();
  const rows = app.top.locator('app-list [role=list] ion-item');
  // Without this wait, a list still empty would pass the next check, which counts the rows that
  // are not finished.
  await expect(rows.first()).toBeVisible();
  await expect(rows.filter({ hasNotText: '6 Finished' })).toHaveCount(0);
  const chosen = server.factory.workOrders.filter(({ wo_status }) => wo_status === 6).slice(0, 2);
  for (const { wo_id } of chosen) {
    // Each search hides the row chosen before; the (2) on the button shows that the choice
    // outlives it.
    await app.top.getByPlaceholder('Search').fill(String(wo_id));
    await expect(rows).toHaveCount(1);
    await app.row(String(wo_id)).click();
  }
  await app.button('Confirm the selected ones (2)').click();
  await app.row('Fully Executed').or(app.row('Failure Completely Repaired')).click();
  await app.input('Feedback').fill('Well done');
  chosen[0].wo_status = 9; // by a colleague
  await app.button('Save').click();
  await app.alert(`This work order is closed: ${chosen[0].wo_id}`).getByRole('button').click();
  // One closed work order refuses the whole batch, so the other must be untouched.
  expect(chosen[1].wo_status).toBe(6);
  chosen[0].wo_status = 6;
  server.set({ match: 'POST maintenance/work_orders_confirmation_batch', answer: 'none', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await expect(app.input('Feedback')).toHaveValue('Well done');
  await app.button('Save').click();
  // After a call without an answer the app can't know whether it was saved, so it asks before
  // sending again.
  await app.alert('may have been saved').getByRole('button', { name: 'Save' }).click();
  await expect(app.toast('Successfully saved')).toBeVisible();
  await expect(app.button('Confirm the selected ones')).toBeHidden();
  await expect(rows).toHaveCount(0); // it was the last one found
  const confirmed = server.factory.workOrders.filter(({ wo_confirmor }) => wo_confirmor.includes('Martin'));
  expect(confirmed.map(({ wo_confirmation, wo_feedback }) => [wo_confirmation, wo_feedback.at(-1).feedback])).toEqual([
    [3, 'Well done'],
    [3, 'Well done'],
  ]);
});

test('several that may have been confirmed are chosen no more: they have left the list', async ({ app, server }) => {
  const rows = app.top.locator('app-list [role=list] ion-item');
  await app.signIn('martin', '/maintenance/work-order-list/confirm');
  await app.button('Select several').click();
  for (const { wo_id } of server.factory.workOrders.filter(({ wo_status }) => wo_status === 6).slice(0, 2)) {
    await app.top.getByPlaceholder('Search').fill(String(wo_id));
    await expect(rows).toHaveCount(1);
    await app.row(String(wo_id)).click();
  }
  // The count is part of the name, so each later click on this button also proves that both are
  // still chosen.
  const confirm = app.button('Confirm the selected ones (2)');
  await confirm.click();
  await app.button('Close').click();
  // Opens the dialog anew each time, so it must have been closed before the next call.
  const save = async (answer: 412 | 'lost') => {
    await confirm.click();
    await app.row('Fully Executed').or(app.row('Failure Completely Repaired')).click();
    server.set({ match: 'POST maintenance/work_orders_confirmation_batch', answer, times: 1 });
    await app.button('Save').click();
  };
  await save(412);
  await app.alert().getByRole('button').click();
  await app.button('Close').click();
  await save('lost'); // what was refused was still chosen
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Close').click();
  // The search still holds the id of the last one chosen, so no rows means that this one has left
  // the list.
  await expect(rows).toHaveCount(0);
  await expect(confirm).toBeHidden();
});

test('work orders are downloaded as fast as they are tapped, each once', async ({ app, server }) => {
  await app.signIn('tina', '/maintenance/work-order-list/execute');
  const rows = app.top.locator('app-list [role=list] ion-item');
  await app.button('Download').click();
  await expect(rows.nth(3)).toBeVisible();
  // With a second for each work order, the taps below overlap.
  server.set({ match: 'GET maintenance/work_orders/', wait: 1000 });
  // Events are dispatched directly, without waiting for the row to be ready. Row 1 is tapped
  // twice: five taps, four downloads.
  for (const i of [0, 1, 1, 2, 3]) await rows.nth(i).dispatchEvent('click');
  await expect(rows.getByLabel('downloaded')).toHaveCount(4);
  server.set({ match: '', answer: 'none' });
  await rows.nth(4).dispatchEvent('click');
  await expect(app.toast('not connected')).toBeVisible();
  await app.open('/maintenance/work-order-list/execute');
  await app.button('Show downloaded').click();
  // The fifth, which failed, must not be among those kept.
  await expect(rows).toHaveCount(4);
});

test('people are added to several work orders; without a network the choice stays', async ({ app, server }) => {
  const chosen = server.factory.workOrders.slice(0, 2);
  // Emptied so that the final check sees only the people added here.
  for (const work of chosen) work.employees = [];
  await app.signIn('tina', '/maintenance/work-order-list/all');
  await app.button('Close').click();
  await expect(app.row('1078')).toBeVisible();
  await expect(app.button('Select several')).toBeHidden(); // she doesn't plan
  await app.signIn('martin', '/maintenance/work-order-list/all');
  await app.button('Close').click();
  await app.button('Select several').click();
  const rows = app.top.locator('app-list [role=list] ion-item');
  // Row 3 is chosen and taken back, which leaves rows 0 and 1. They must be the two in `chosen`,
  // so the list has to show the server's order.
  for (const i of [3, 0, 1, 3]) await rows.nth(i).click(); // one is taken back
  await app.button(/添加人员.*\(2\)/).click();
  await app.row('Tom Weber').click();
  await app.row('Anna Roth').click();
  await app.button(/^Add \(2\)/).click();
  await app.row('Anna Roth').getByRole('button', { name: 'Delete' }).click();
  await app.choose('Speciality', 'Hydraulics');
  // Without `times` this lasts until it is cleared below.
  server.set({ match: 'POST maintenance/work_orders/0/employees_batch', answer: 'none' });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await expect(app.row('Tom Weber')).toBeVisible();
  server.set({ clear: true });
  await app.button('Save').click();
  await app.answer('Save');
  await expect(app.toast('Successfully saved')).toBeVisible();
  // The lists must match in length too, so Anna, who was removed, or Tom added twice would fail.
  for (const { employees } of chosen) expect(employees).toMatchObject([{ employee: 'E005 Tom Weber', wo_employee_speciality_id: 4 }]);
});

test('a label that can not be looked up leaves no other asset in its place', async ({ app, server }) => {
  await app.signIn('tina', '/maintenance/work-order-create?asset_id=3&asset=L1-FIL%20Filler%20L1');
  await expect(app.row('L1-FIL')).toBeVisible();
  server.set({ match: 'GET assets/register', answer: 'none' });
  await app.button('Scan').click();
  await app.answer('OK', 'L2-FIL');
  await expect(app.toast('not connected')).toBeVisible();
  // The asset from the address is gone and the row asks for one again; otherwise the work order
  // could be made for L1-FIL although L2-FIL was scanned.
  await expect(app.row('Asset · Required')).toBeVisible();
});

test('a dialog that can not be read closes alone; one whose saving fails stays, with its entries', async ({ app, server }) => {
  await app.signIn('martin', `/dialogs/${WORK.finished}`);
  server.set({ match: `GET maintenance/work_orders/${WORK.finished}`, answer: 500, times: 1 });
  await app.button('confirm').click();
  await app.alert('server has a problem').getByRole('button').click();
  // Pressing another button of the page shows that only the failed dialog has closed.
  await app.button('free table').click();
  await expect(app.top.getByText('Measured values')).toBeVisible();
  await app.button('Add').click();
  await app.input('Measuring point').fill('Bearing A');
  server.set({ match: `POST maintenance/work_orders/${WORK.finished}/freetables`, answer: 'none', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await expect(app.input('Measuring point')).toHaveValue('Bearing A');
  await app.button('Save').click();
  await app.answer('Save');
  await expect(app.top.getByRole('cell', { name: 'Bearing A' })).toBeVisible();

  // Taken before the lubricants are entered and compared at the end, when it must hold both
  // tables: the measuring point in `wo_ft1` and, with Oil deleted, only Grease in `wo_ft2`.
  const { freetables } = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.finished)!;
  await app.open(`/maintenance/work-order-execute/${WORK.finished}`);
  await app.row('Lubricants').click();
  for (const name of ['Oil', 'Grease']) {
    await app.button('Add').click();
    await app.input('Lubricant').fill(name);
    await app.button('Save').click();
  }
  await app.top.getByRole('row', { name: 'Oil' }).getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.top.getByRole('row', { name: 'Oil' })).toBeHidden();
  expect(freetables).toMatchObject({ wo_ft1: [{ wo_ft1_field_1: 'Bearing A' }], wo_ft2: [{ wo_ft2_field_1: 'Grease' }] });
});

test('a dialog goes with the page below it', async ({ app, page }) => {
  await app.signIn('martin', '/tabs/tab2');
  await app.top.getByText('All Work Orders').click();
  await expect(app.row('Utilities')).toBeVisible();
  // One step back has to remove both the list and the choice of location lying over it.
  await page.goBack();
  await expect(app.row('Utilities')).toBeHidden();
  await expect(app.top.getByText('All Work Orders')).toBeVisible();
});
