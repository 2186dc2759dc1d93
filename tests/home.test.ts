import type { DemoUser } from './support';
import { expect, password, test } from './support';

const boards: { user: DemoUser; section: string; counter: string; list: string }[] = [
  { user: 'rosa', section: 'List', counter: 'On going', list: 'On going' },
  { user: 'martin', section: 'Certificates / Permits', counter: 'Work Orders Delayed', list: 'Work Orders Delayed' },
  { user: 'tina', section: 'Monthly Metrics', counter: 'Work Orders For Coming 5 days', list: 'Work Orders For Coming 5 days' },
  { user: 'sven', section: 'Work to be done', counter: 'Spare Parts Shortage', list: 'Spare Parts Shortage' },
];
for (const { user, section, counter, list } of boards) {
  test(`${user} sees the board of the role, and the records behind its numbers`, async ({ app }) => {
    await app.signIn(user);
    await expect(app.top.getByRole('heading', { name: section })).toBeVisible();
    const tile = app.button(new RegExp(`^\\d+ ${counter}`));
    const number = Number((await tile.innerText()).match(/\d+/)![0]);
    expect(number).toBeGreaterThan(0);
    await tile.click();
    await expect(app.top.locator('ion-title')).toHaveText(list);
    await expect(app.top.locator('ion-item')).toHaveCount(number);
  });
}

test('the counters change while the maintenance tab is open, and rest while it is not', async ({ app, page, server }) => {
  await page.clock.install();
  await app.signIn('martin', '/tabs/tab2');
  const confirm = app.button(/^To Confirm/);
  await expect(confirm).toContainText(/\d/);
  const before = Number((await confirm.innerText()).match(/\d+/)![0]);
  const reads = () => server.log.filter(({ call }) => call.startsWith('GET admin/employees_indicators')).length;

  server.factory.workOrders.find((wo) => wo['wo_status'] === 5 && wo['ur'] === 2)!['wo_status'] = 6;
  await page.clock.runFor(21_000);
  await expect(confirm).toContainText(String(before + 1));

  await app.button(/^All Requests/).click();
  await expect(page).toHaveURL(/request-list/);
  const read = reads();
  await page.clock.runFor(60_000);
  expect(reads()).toBe(read);
});

test('a search leads to the record, by typing, by scan and by what was found before', async ({ app, page }) => {
  await app.signIn('tina');
  await app.button('Search').click();
  await app.top.locator('ion-searchbar input').fill('L2-LAB');
  await app.row('Labeller L2').click();
  await expect(page).toHaveURL(/\/assets\/register\/L2-LAB$/);

  await page.goBack();
  await app.top.locator('ion-searchbar input').fill('');
  await expect(app.top.getByRole('heading', { name: 'History' })).toBeVisible();
  await app.row('Labeller L2').click();
  await expect(page).toHaveURL(/\/assets\/register\/L2-LAB$/);

  await app.open('/tabs/tab1');
  await app.top.getByRole('link', { name: 'Scan', exact: true }).click();
  await app.answer('OK', 'AHU-1');
  await app.row('Air handling unit').click();
  await expect(page).toHaveURL(/AHU-1$/);
});

test('a scanned address opens; only the own server learns the token', async ({ app, page, server }) => {
  await page.addInitScript(() => {
    const opened: string[] = [];
    Object.assign(window, { opened, open: (address: string) => void opened.push(address) });
  });
  await app.signIn('tina');
  const elsewhere = `https://elsewhere.example/?from=${server.url}`;
  for (const [scanned, opened] of [
    [`${server.url}/label?id=7#top`, /\/label\?id=7&token=[\w-]{36}#top$/],
    [elsewhere, new RegExp(`^${elsewhere.replace('?', '\\?')}$`)],
  ] as const) {
    await app.open('/tabs/tab1');
    await app.top.getByRole('link', { name: 'Scan', exact: true }).click();
    await app.answer('OK', scanned);
    await expect.poll(() => page.evaluate(() => (window as unknown as { opened: string[] }).opened[0])).toMatch(opened);
  }
});

test('language and dark mode hold after a restart', async ({ app, page }) => {
  await app.signIn('tina', '/tabs/tab4');
  await app.top.getByRole('switch').click();
  await app.row('Language').click();
  await app.row('简体中文').click();
  await expect(app.row('语言')).toBeVisible();
  await page.reload();
  await expect(app.row('语言')).toBeVisible();
  await expect(page.locator('body')).toHaveClass(/dark/);
});

test('the password is changed by two texts that only the server can open', async ({ app, server }) => {
  await app.signIn('tina', '/tabs/tab4');
  await app.row('Password').click();
  const change = async (old: string, next: string) => {
    await app.input('Old Password').fill(old);
    await app.input('New Password').fill(next);
    await app.input('Enter again').fill(next);
    await app.button('Save').click();
  };
  await change('Wrong1234', 'Bottling2');
  await expect(app.top.getByRole('alert')).toHaveText('Sorry, the old password is incorrect');
  await change(password, 'Bottling2');
  await expect(app.top).toContainText('Submitted successfully');
  const sent = server.log.find(({ call }) => call.startsWith('PUT admin/employees/'))!;
  expect(JSON.stringify(sent.body)).not.toContain('Wrong');
  expect(server.factory.people.find(({ login }) => login === 'tina')!.password).toBe('Bottling2');
});

test('favourites change when they are saved, not before', async ({ app }) => {
  await app.signIn('martin', '/edit-menu');
  await app.button('Tools').click();
  await app.button('Suppliers').click();
  await app.open('/tabs/tab1');
  await expect(app.button('Tools')).toBeVisible();

  await app.open('/edit-menu');
  await app.button('Tools').click();
  await app.button('Suppliers').click();
  await app.button('Save').click();
  await expect(app.button('Suppliers')).toBeVisible();
  await expect(app.button('Tools')).toBeHidden();
});
