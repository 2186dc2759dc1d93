import { Locator, Page } from '@playwright/test';
import { App, Server, expect, test } from './support';

/** A finger that is no test's: it taps a place once, and after each pause again. */
async function finger(page: Page) {
  await page.evaluate(() => sessionStorage.setItem('orb_real_taps', '1'));
  await page.waitForTimeout(1100); // it has rested
  return async (target: Locator, ...pauses: number[]) => {
    const { x, y, width, height } = (await target.boundingBox())!;
    for (const pause of [0, ...pauses]) {
      await page.waitForTimeout(pause);
      await page.touchscreen.tap(x + width / 3, y + height / 2);
    }
  };
}

// These put others in their place when they are done, and those ask nothing.
for (const [what, path, button, next, prepare] of [
  [
    'Cancel of a changed order',
    '/purchase/purchase-order/PO-0033',
    'Cancel',
    'Decline',
    async (app: App, { factory }: Server) => {
      const order = factory.orders.find(({ order_code }) => order_code === 'PO-0033')!;
      await app.input('Description').fill('Changed');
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
      return () => factory.people.some(({ employee_phone }) => employee_phone === '123');
    },
  ],
] as const) {
  for (const [pause, late] of [
    [150, 200],
    [700, 0],
  ]) {
    test(`a second tap on ${what} after ${pause} ms decides nothing`, async ({ app, page, server }) => {
      await app.signIn('martin', path);
      const isAsMeant = await prepare(app, server);
      server.set({ match: '', late });
      const tap = await finger(page);
      await tap(app.button(button), pause);
      await expect(app.button(next)).toBeVisible();
      await page.waitForTimeout(1100);
      await expect(app.alert()).toHaveCount(0);
      expect(isAsMeant()).toBe(true);
    });
  }
}

test('when rows move before one of them is deleted, only that one goes which the question names', async ({ app, page, server }) => {
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0034')!;
  const parts = () => order.details.map((line: { sp_id: number }) => `SP-${1000 + line.sp_id}`);
  const before = parts();
  await app.signIn('martin', '/purchase/purchase-order/PO-0034');
  const rows = app.top.locator('.orb-row, ion-item').filter({ hasText: 'SP-' });
  await expect(rows.first()).toBeVisible();
  const [tapped, next] = (await rows.allInnerTexts())
    .map((text) => text.match(/SP-\d+/)![0])
    .filter((code, i, all) => all.indexOf(code) === i);
  const remove = app.row(tapped).getByRole('button', { name: 'Delete' });
  const place = (await remove.boundingBox())!;
  server.set({ match: '', late: 100 });
  const tap = await finger(page);
  await tap(remove, 300); // the second one doesn't close the question
  await page.waitForTimeout(400);
  await tap(app.alert(tapped).getByRole('button', { name: 'Ok' }), 400); // … nor open what lies below it
  await expect(app.row(tapped)).toBeHidden();
  await page.touchscreen.tap(place.x + 20, place.y + 20);
  await expect(app.alert(next)).toBeVisible();
  expect(parts()).toEqual(before.filter((code: string) => code !== tapped));
});

// Nobody looks at the list again between two ticks.
for (const [path, open, taken] of [
  [
    '/maintenance/work-order-list/confirm',
    async (app: App) => {
      await app.button('Select several').click();
      await app.top.getByRole('searchbox').fill('service');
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
    const meant = await rows.allInnerTexts();
    const places = [(await rows.nth(0).boundingBox())!, (await rows.nth(1).boundingBox())!];
    await finger(page);
    for (const { x, y, height } of places) {
      await page.touchscreen.tap(x + 100, y + height / 2);
      await page.waitForTimeout(500);
    }
    await expect(app.button(taken)).toBeVisible();
    const ticked = rows.filter({ has: page.locator('[name=checkbox]') });
    expect(await ticked.allInnerTexts()).toEqual(meant.slice(0, 2));
  });
}

test('a tap goes through a message that asks nothing', async ({ app, page }) => {
  await app.signIn('tina', '/tabs/tab2');
  await app.button('To Execute').click();
  await app.button('Download').click();
  await expect(app.row('Monthly service')).toBeVisible();
  const tap = await finger(page);
  await tap(app.row('Monthly service'));
  await expect(app.toast('downloaded')).toBeVisible();
  await page.waitForTimeout(400); // it has come down
  await tap(app.button(/^back$/i));
  await expect(page).toHaveURL(/tab2$/, { timeout: 1000 });
});

test('what stands where it stood takes each tap, and every click without a finger counts', async ({ app, page }) => {
  await app.signIn('martin', '/risks/work-permits/HOT');
  const tap = await finger(page);
  await tap(app.button('Add Level'), 120, 120, 120); // one was there
  await expect(app.row(/^\s*Level/)).toContainText('5');

  await app.open('/blocks');
  await app.row(/^\s*employees/).click();
  await expect(app.row('Tina Brandt')).toBeVisible();
  await page.waitForTimeout(400);
  for (const row of [0, 1, 2]) await tap(app.top.getByRole('listitem').nth(row));
  await app.button('Add (3)').evaluate((button: HTMLElement) => button.click());
  await expect(app.row(/^\s*employees/)).toContainText('Tina Brandt');
});

test('what opens above a tapped row takes each tap that is meant for it', async ({ app, page }) => {
  await page.setViewportSize({ width: 390, height: 620 }); // the calendar lies over its row
  await app.signIn('martin', '/risks/certificate-list');
  await app.row('Electrical work').click();
  await app.top.getByRole('button', { name: 'Renewals (1)' }).click();
  await app.button('Add').click();
  let tap = await finger(page);
  await tap(app.row('Expiration Date'));
  const month = page.locator('.calendar-month-year').first();
  const [from, to] = [0, 4].map((months) => {
    const now = new Date();
    return new Date(now.getFullYear(), now.getMonth() + months).toLocaleString('en-US', { month: 'long', year: 'numeric' });
  });
  await expect(month).toHaveText(from);
  await page.waitForTimeout(1100);
  await tap(page.getByRole('button', { name: 'Next month' }), 400, 400, 400);
  await expect(month).toHaveText(to);

  await page.setViewportSize({ width: 390, height: 1060 }); // … and the question over its own
  await app.open('/purchase/purchase-order/PO-0034');
  const remove = app.row('SP-1001').getByRole('button', { name: 'Delete' });
  await expect(remove).toBeVisible();
  tap = await finger(page);
  await tap(remove);
  const cancel = app.alert('SP-1001').getByRole('button', { name: 'Cancel' });
  await expect(cancel).toBeVisible();
  await page.waitForTimeout(400);
  await tap(cancel);
  await expect(app.alert()).toHaveCount(0);
});

test('a page that is being left takes no click: one renewal is stored, however often "Save" is hit', async ({ app, page, server }) => {
  const [certificate] = server.factory.certificates;
  await app.signIn('martin', '/risks/certificate-list');
  await app.row('Electrical work').click();
  await app.top.getByRole('button', { name: 'Renewals (1)' }).click();
  await app.button('Add').click();
  await app.row('Expiration Date').click();
  await app.button('Ok').click();
  await app.input('Issuer').fill('Fire brigade');
  await app.button('Save').evaluate((save: HTMLElement) => {
    const hail = setInterval(() => (save.isConnected ? save.click() : clearInterval(hail)), 4);
  });
  await expect(app.top.getByRole('button', { name: 'Renewals (2)' })).toBeVisible();
  await page.waitForTimeout(500);
  expect(certificate.renewals).toMatchObject([{}, { certificate_renewal_issuer: 'Fire brigade' }]);
});

test('a double tap on "Next question" passes over none', async ({ app, page }) => {
  await app.signIn('tina', '/risks/exams/2');
  await app.row('What do you say').click();
  const next = app.button('Next question');
  await expect(next).toBeVisible();
  const tap = await finger(page);
  await tap(next, 120);
  await page.waitForTimeout(500);
  await expect(app.top.getByText('2/4')).toBeVisible();
  await tap(next);
  await expect(app.top.getByText('3/4')).toBeVisible();
});
