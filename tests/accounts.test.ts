/*
 * Drives the account pages, and the phone links of several records, in a browser against a test
 * server. The tests act through the page and then compare what it shows with the server's own data
 * in `server.factory`. Each test signs in for itself, as the rights of the chosen user decide what
 * can be reached.
 */
import { expect, test } from './support';

test('a new password shows only on the card of the person who gets it', async ({ app, page, server }) => {
  // This is the server's own entry, not a copy, so the password read from it further down is the
  // one set by the reset.
  const tina = server.factory.people.find(({ login }) => login === 'tina')!;
  await app.signIn('martin', '/admin/accounts-list');
  await app.row('Tina Brandt').click();
  await app.button('Reset Password').click();
  await app.answer('Ok');
  const password = app.top.locator('.password');
  await expect(password).toHaveText('••••••••');
  await app.button('Show password').click();
  await expect(password).toHaveText(tina.password!);
  // Gathers both storages of the browser, so the next line proves that the revealed password was
  // written to neither.
  const stored = () => page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }));
  expect(await stored()).not.toContain(tina.password);
  await app.button('Reset Password').click();
  await app.answer('Ok');
  // A second reset hides the password again, although the first one had been revealed.
  await expect(password).toHaveText('••••••••');

  await page.goBack();
  await app.row('Tom Weber').click();
  // Waits until the other account is on screen. Without this, the check for a hidden password
  // could pass while the page is still loading. The same order is kept when the first account is
  // opened again.
  await expect(app.row('tom.weber@')).toBeVisible();
  await expect(password).toBeHidden();
  await page.goBack();
  await app.row('Tina Brandt').click();
  await expect(app.row('tina.brandt@')).toBeVisible();
  await expect(password).toBeHidden();

  // A plain file of the same origin: its storage can be changed here while the app isn't running
  // and can't write the token back. With the token gone, the new password has to work at the login
  // page.
  await app.open('/assets/i18n/en.json');
  await page.evaluate(() => localStorage.removeItem('CapacitorStorage.mobile_refresh_token'));
  await app.open('/login');
  await app.input(/Email/).fill('tina');
  await app.input(/^Password/).fill(tina.password!);
  await app.button('Sign in').click();
  await expect(page).toHaveURL(/tabs\/tab1/);
});

test('an account is changed, and gets another speciality once', async ({ app, server }) => {
  const dora = server.factory.people.find(({ employee_name }) => employee_name === 'Dora Weiss')!;
  // Copied before anything is edited, because `dora` itself changes with the server. The end of
  // the test compares against these values.
  const { employee_email, password } = dora;
  await app.signIn('martin', `/admin/accounts/${dora.employee_code}`);
  await app.button('Edit').click();
  await expect(app.input('Phone')).toBeVisible();
  await app.top.getByRole('button', { name: 'Other Speciality (1)' }).click();
  // The request reaches the server but its answer gets lost, one time only. The app has to find
  // out that the speciality was added and must not add it twice; the count of 2 at the end checks
  // that.
  server.set({ match: 'POST admin/employees_specialities', answer: 'lost', times: 1 });
  await app.button('Add').click();
  await app.row('HYD Hydraulics').click();
  await expect(app.top.getByRole('button', { name: 'Other Speciality (2)' })).toBeVisible(); // it has arrived after all
  await app.top.getByRole('button', { name: 'Other Stock (1)' }).click();
  const stores = app.top.locator('app-lines', { hasText: 'Other Stock' });
  await stores.getByRole('button', { name: 'Add' }).click();
  await app.row('LINE Line store').click();
  await stores.locator('.orb-row', { hasText: 'MAIN Main store' }).getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.top.getByRole('button', { name: 'Other Stock (1)' })).toBeVisible();
  // Arrays have to match in length too, so this proves that one store is left after one was added
  // and one deleted, and that the list of entities was not touched by it.
  expect([dora.sp_locations, dora.locations]).toMatchObject([[{ employee_sp_location_id: 102 }], [{ employee_location_id: 1 }]]);
  await app.top.getByRole('button', { name: 'Other Entity (1)' }).click();
  const entities = app.top.locator('app-lines', { hasText: 'Other Entity' });
  await entities.getByRole('button', { name: 'Add' }).click();
  await expect(app.row('H1 Filling hall')).toBeVisible();
  await expect(app.row('L1 Line 1')).toBeHidden(); // a place, but no entity
  await app.button('Close').click();
  await entities.getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.top.getByRole('button', { name: 'Other Entity (0)' })).toBeVisible();
  // Now the entity is gone while the store stays: each list deletes from its own records.
  expect([dora.sp_locations, dora.locations]).toMatchObject([[{ employee_sp_location_id: 102 }], []]);
  await app.input('Name').fill('Dora Weiss-Lang');
  // Once a field has been changed, nothing can be added to the lists until the form is saved.
  await expect(app.button('Add')).toBeHidden();
  await app.choose('Role', 'Safety officer');
  await app.button('Save').click();
  await expect(app.row('Name')).toContainText('Dora Weiss-Lang');
  await expect(app.row('Role')).toContainText('5. Safety officer');
  expect(dora).toMatchObject({ employee_name: 'Dora Weiss-Lang', employee_role: 5, employee_email });
  // Saving the form must leave the password as it was.
  expect(dora.password).toBe(password);
  expect(dora.specialities.map(({ speciality }: any) => speciality)).toContain('HYD Hydraulics');
  expect(dora.specialities).toHaveLength(2);
});

test('a new account waits for a name and an address, and heads the list', async ({ app, server }) => {
  await app.signIn('martin', '/admin/accounts-list');
  await app.button('Add').click();
  await app.input('Name').fill('Ida Falk');
  // A name alone is not enough; the button stays disabled until the address is there as well.
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Email').fill('ida.falk@factory.example');
  await app.choose('Role', 'Technician');
  await app.row('Entity').click();
  await expect(app.row('H1 Filling hall')).toBeVisible();
  await expect(app.row('L1 Line 1')).toBeHidden();
  await app.row('H1 Filling hall').click();
  await app.button('Save').click();
  await app.answer('OK');
  const made = { employee_name: 'Ida Falk', employee_role: 3, employee_location_id: 2 };
  // Polls because the server gets the account some time after the tap. Index 0 proves that the new
  // account comes first.
  await expect.poll(() => server.factory.people[0]).toMatchObject(made);
  await expect(app.row('Ida Falk')).toBeVisible();
});

test('a tap on a phone number calls whom its row names', async ({ app, page, server }) => {
  const calls: string[] = [];
  // Following a "tel:" link leaves no page to look at, so the requested navigation is watched
  // through the DevTools protocol, which Playwright offers for Chromium only.
  const browser = await page.context().newCDPSession(page);
  await browser.send('Page.enable');
  browser.on('Page.frameRequestedNavigation', ({ url }) => void (url.startsWith('tel:') && calls.push(url)));
  // Takes the first work order that has both a request and a responsible person, since the cases
  // below need the two of them.
  const [work] = server.factory.workOrders.filter(
    ({ wo_responsible_id, wo_status, mr_id }) => mr_id && wo_responsible_id && wo_status === 5,
  );
  const request = server.factory.requests.find(({ mr_id }) => mr_id === work.mr_id)!;
  const numberOf = (id: number) => server.factory.people.find(({ employee_id }) => employee_id === id)!.employee_phone;
  // Each case names a page, the row to tap and the id of the person whose number is expected. The
  // first two share a page, so they show that its rows don't mix up their people.
  for (const [address, row, whose] of [
    [`/maintenance/work-order-execute/${work.wo_id}`, 'Responsible', work.wo_responsible_id],
    [`/maintenance/work-order-execute/${work.wo_id}`, 'Requester', request.mr_requester_id],
    [`/request/request-view/${work.mr_id}`, 'Requester', request.mr_requester_id],
    ['/admin/accounts/E004', 'Phone', 4],
  ]) {
    // Emptied in place, because the listener above keeps adding to this same array.
    calls.length = 0;
    await app.signIn('martin', address);
    // Anchored to the start, so the word has to be the row's label and not a part of its value.
    await app.row(new RegExp(`^\\s*${row}`)).click();
    // Spaces are dropped from the stored number: "12 34" is dialled as "tel:1234". Comparing the
    // whole array also catches a second call.
    await expect.poll(() => calls, `${address}: ${row}`).toEqual([`tel:${numberOf(whose).replace(/ /g, '')}`]);
  }
});

test('accounts are for administrators only, pictures for those of the first level', async ({ app, page }) => {
  await app.signIn('tina', '/admin/accounts/E002');
  // A user without the right lands on the home tab instead of the account.
  await expect(page).toHaveURL(/tabs\/tab1$/);
  await app.signIn('tom', '/admin/accounts/E002');
  await app.top.getByText('Picture').click();
  await expect(app.row('martin.keller@')).toBeVisible();
  // Checked after the account's row is visible. This user may open the account, but tapping its
  // picture offers him no choices.
  await expect(page.locator('ion-action-sheet')).toBeHidden();
});
