/*
 * Taps the touchscreen at coordinates rather than on elements, and checks that only what the
 * finger was meant to hit has taken effect. Each test signs in, brings its page to the point in
 * question, taps, and then looks at the page, at the records in server.factory, or at both. Those
 * records are live objects that the tests also write to directly, so what is to be compared later
 * has to be copied before the taps. The pauses between taps belong to the cases themselves:
 * another pause is another case.
 */
import { Locator } from '@playwright/test';
import { WORK, tasksOf } from '../server/factory/work-orders';
import { App, Server, expect, test } from './support';

/** A finger taps a place once, and after each pause again, whatever stands there by then. */
async function tap(target: Locator, ...pauses: number[]) {
  const page = target.page();
  await page.evaluate(() => (document.adoptedStyleSheets = [])); // for a finger nothing is faster than for people
  // The box is measured once, before the first tap, so later taps stay on the spot even when the
  // target has moved or gone. An element that isn't visible has no box: null is then destructured
  // and the test throws.
  const { x, y, width, height } = (await target.boundingBox())!;
  await page.waitForTimeout(400);
  // The leading 0 is the first tap, and each pause counts from the tap before it. With 120, 120,
  // 120 there are four taps, at about 0, 120, 240 and 360 ms.
  for (const pause of [0, ...pauses]) {
    await page.waitForTimeout(pause);
    await page.touchscreen.tap(x + width / 3, y + height / 2);
  }
}

// These put others in their place when they are done. Whoever taps again at once hits none of them; later he is asked.
for (const [what, path, button, next, prepare] of [
  [
    'Cancel of a changed order',
    '/purchase/purchase-order/PO-0033',
    'Cancel',
    'Decline',
    async (app: App, { factory }: Server) => {
      const order = factory.orders.find(({ order_code }) => order_code === 'PO-0033')!;
      await app.input('Description').fill('Changed');
      // Read only when the test polls it after the taps. Any status other than 5 would show that
      // Decline took the second one.
      return () => order.order_status === 5;
    },
  ],
  [
    'Create of an order',
    '/purchase/purchase-order',
    'Create',
    'Decline',
    async (app: App, { factory }: Server) => {
      await app.choose('Supplier', 'BAL/02');
      await app.choose('Location', 'WH Warehouse');
      // The new order is expected at the head of the list. Until it is stored, orders[0] is an
      // older one, so the index must not be resolved earlier.
      return () => factory.orders[0].supplier_id === 2 && factory.orders[0].order_status === 0;
    },
  ],
  [
    'Cancel of a changed calibration',
    '/assets/calibrations/46',
    'Cancel',
    'Archive',
    async (app: App, { factory }: Server) => {
      const calibration = factory.calibrations.find(({ calibration_id }) => calibration_id === 46)!;
      // Copied now, because the record is live: compared with itself after the taps, it would
      // agree whatever had happened.
      const { calibration_status } = calibration;
      await app.input('Remark').fill('Changed');
      return () => calibration.calibration_status === calibration_status;
    },
  ],
  [
    'Save of a calibration with its result',
    '/assets/calibrations/46',
    'Save',
    'Archive',
    async (app: App, { factory }: Server) => {
      const calibration = factory.calibrations.find(({ calibration_id }) => calibration_id === 46)!;
      Object.assign(calibration, { calibration_status: 2, calibration_result: 1 });
      // The result was written behind the page's back, so the page has to read it again. The
      // remark comes after the reload, which would otherwise throw it away.
      await app.page.reload();
      await app.input('Remark').fill('Changed');
      return () => calibration.calibration_status === 2 && calibration.calibration_remarks === 'Changed';
    },
  ],
  [
    'Save of an account',
    '/admin/accounts-list',
    'Save',
    'Reset Password',
    async (app: App, { factory }: Server) => {
      await app.row('Tom Weber').click();
      await app.button('Edit').click();
      await app.input('Phone').fill('123');
      // This proves only that the save arrived. A question opened by the second tap is caught by
      // the count of alerts in the test below.
      return () => factory.people.some(({ employee_phone }) => employee_phone === '123');
    },
  ],
] as const) {
  for (const [pause, late] of [
    [150, 0],
    [150, 200],
    [700, 0],
  ]) {
    // Five cases with three timings each make fifteen tests.
    test(`a second tap on ${what} after ${pause} ms, answered after ${late} ms, decides nothing`, async ({ app, page, server }) => {
      await app.signIn('martin', path);
      const isAsMeant = await prepare(app, server);
      // Set after the preparation, so that signing in and filling the form are not slowed down as
      // well.
      server.set({ match: '', late });
      await tap(app.button(button), pause);
      // After 700 ms the second tap may well count for the new button and open its question.
      // Therefore only the pause of 150 ms demands that the button is there and no alert is; that
      // nothing is decided holds for all three timings.
      if (pause === 150) await expect(app.button(next)).toBeVisible();
      // Both checks that follow pass at the first moment they hold, so the second tap needs time
      // to do its harm before they look.
      await page.waitForTimeout(1100);
      if (pause === 150) await expect(app.alert()).toHaveCount(0);
      await expect.poll(isAsMeant).toBe(true);
    });
  }
}

test('double taps delete one line, and ask nothing about the next', async ({ app, page, server }) => {
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0034')!;
  const { length } = order.details;
  await app.signIn('martin', '/purchase/purchase-order/PO-0034');
  await tap(app.row('SP-1001').getByRole('button', { name: 'Delete' }), 150); // the second one doesn't close the question
  await tap(app.alert('SP-1001').getByRole('button', { name: 'Ok' }), 150); // nor does it open what lies below
  await expect(app.row('SP-1001')).toBeHidden();
  await page.waitForTimeout(400);
  await expect(app.alert()).toHaveCount(0);
  // Exactly one line less: a second deletion would give length - 2.
  expect(order.details).toHaveLength(length - 1);
});

// Nobody looks at the list again between two ticks.
for (const [path, open, taken] of [
  [
    '/maintenance/work-order-list/confirm',
    async (app: App) => {
      await app.button('Select several').click();
      await app.top.getByRole('searchbox').fill('service');
      // Once this row has gone the filter is in effect. Texts and places read earlier would be
      // those of the unfiltered list.
      await expect(app.row('Run empty')).toBeHidden();
      await app.top.getByRole('searchbox').click();
    },
    'Confirm the selected ones (2)',
  ],
  ['/blocks', (app: App) => app.row(/^\s*employees/).click(), 'Add (2)'],
  ['/collaboration/chat-create', async () => {}, 'Finish (2)'],
] as const) {
  test(`ticks on ${path} take the rows that stood there`, async ({ app, page }) => {
    await app.signIn('martin', path);
    await open(app);
    const rows = app.top.getByRole('listitem');
    await expect(rows.nth(1)).toBeVisible();
    // Texts and places are taken before the first tick, and the taps then go to the places. If the
    // list moved its rows after the first tick, the second would take another row and the
    // comparison at the end would fail.
    const meant = await rows.allInnerTexts();
    const places = [(await rows.nth(0).boundingBox())!, (await rows.nth(1).boundingBox())!];
    for (const { x, y, height } of places) {
      await page.touchscreen.tap(x + 100, y + height / 2);
      await page.waitForTimeout(500);
    }
    await expect(app.button(taken)).toBeVisible();
    // The selector wants the whole value, so an element with a longer name such as
    // "checkbox-outline" doesn't count as ticked.
    const ticked = rows.filter({ has: page.locator('[name=checkbox]') });
    expect(await ticked.allInnerTexts()).toEqual(meant.slice(0, 2));
  });
}

test('a tap before a calendar has loaded hits nothing', async ({ app, page }) => {
  await app.signIn('martin', '/assets/calibrations/46');
  await expect(app.row('Returned')).toBeVisible();
  // Registered when the page already stands, so it delays only scripts requested from here on, by
  // 1.5 seconds.
  await page.route('**/*.js', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1500));
    await route.continue();
  });
  const below = (await app.button('Notifications').boundingBox())!;
  await tap(app.row('Returned'));
  // These taps come about 100 and 600 ms after the one on the row, both while scripts are still
  // held back. Had one reached the button below, the address would no longer end in
  // calibrations/46.
  for (const pause of [100, 500]) {
    await page.waitForTimeout(pause);
    await page.touchscreen.tap(below.x + 20, below.y + 20);
  }
  await expect(page.locator('ion-datetime')).toBeVisible();
  await expect(page).toHaveURL(/calibrations\/46$/);
});

test('a tap goes through a message that asks nothing', async ({ app, page }) => {
  await app.signIn('tina', '/tabs/tab2');
  await app.button('To Execute').click();
  await app.button('Download').click();
  await expect(app.row('Monthly service')).toBeVisible();
  await tap(app.row('Monthly service'));
  // The message has to be up before the next tap, or the test would show nothing about tapping
  // through it.
  await expect(app.toast('downloaded')).toBeVisible();
  await tap(app.button(/^back$/i));
  await expect(page).toHaveURL(/tab2$/);
});

test('what stands where it stood takes each tap, and every click without a finger counts', async ({ app }) => {
  await app.signIn('martin', '/risks/work-permits/HOT');
  // Four taps, as the first has no pause of its own: 1 + 4 = 5.
  await tap(app.button('Add Level'), 120, 120, 120); // one was there
  await expect(app.row(/^\s*Level/)).toContainText('5');

  await app.open('/blocks');
  await app.row(/^\s*employees/).click();
  await expect(app.row('Tina Brandt')).toBeVisible();
  for (const row of [0, 1, 2]) await tap(app.top.getByRole('listitem').nth(row));
  // Called inside the page, click() sends a click with no touch before it.
  await app.button('Add (3)').evaluate((button: HTMLElement) => button.click());
  await expect(app.row(/^\s*employees/)).toContainText('Tina Brandt');
});

test('one renewal is stored, however often "Save" is tapped until its page has gone', async ({ app, page, server }) => {
  const [certificate] = server.factory.certificates;
  await app.signIn('martin', '/risks/certificate-list');
  await app.row('Electrical work').click();
  await app.top.getByRole('button', { name: 'Renewals (1)' }).click();
  await app.button('Add').click();
  await app.row('Expiration Date').click();
  await app.button('Ok').click();
  await app.input('Issuer').fill('Fire brigade');
  await tap(app.button('Save'), 60, 60, 60);
  await expect(app.top.getByRole('button', { name: 'Renewals (2)' })).toBeVisible();
  await page.waitForTimeout(500);
  // For arrays toMatchObject also compares the length, so a third renewal would fail. The empty
  // object accepts whatever the first one holds.
  expect(certificate.renewals).toMatchObject([{}, { certificate_renewal_issuer: 'Fire brigade' }]);
});

test('a double tap on a result ticks one task, and on a clock only starts it', async ({ app, page, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.round)!;
  work.wo_status = 5;
  // Both times start as null, which tells the two taps apart: the first must fill wo_worked_time,
  // while a second that counted would stop the clock and show in wo_worked_hour.
  work.employees = [{ wo_employee_id: 1, employee_id: 3, employee: 'E003 Tina Brandt', wo_worked_time: null, wo_worked_hour: null }];
  for (const task of tasksOf(work)) Object.assign(task, { parameter_id: 0, mp_task_ff_clickable: 0, mp_task_req_pic: 0, req_remarks: 0 });
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.round}`);
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  await tap(app.row('Tina Brandt').getByRole('button', { name: 'Start' }), 200);
  await expect.poll(() => work.employees[0].wo_worked_time).toBeTruthy();
  await page.waitForTimeout(600);
  expect(work.employees[0].wo_worked_hour).toBe(null);

  await app.top.locator('ion-segment-button', { hasText: 'Tasks' }).click();
  await app.top.locator('app-work-order-tasks ion-item').first().click();
  const done = () => tasksOf(work).filter(({ task_result_code }) => task_result_code === 1).length;
  const before = done();
  await tap(app.button('Action Done'), 200);
  // Polling alone would be content with before + 1 and miss a second task ticked a moment later.
  await page.waitForTimeout(600);
  await expect.poll(done).toBe(before + 1);
});

test('a double tap on "Next question" passes over none', async ({ app, page }) => {
  await app.signIn('tina', '/risks/exams/2');
  await app.row('What do you say').click();
  const next = app.button('Next question');
  await expect(next).toBeVisible();
  await tap(next, 120);
  await page.waitForTimeout(500);
  // Had both taps counted, this would read 3/4. The single tap afterwards shows that the button
  // still works.
  await expect(app.top.getByText('2/4')).toBeVisible();
  await tap(next);
  await expect(app.top.getByText('3/4')).toBeVisible();
});
