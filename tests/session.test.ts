import { App, expect, password, test } from './support';

// As in a user's browser: a page that was left stays in its memory.
test.use({
  launchOptions: ({ launchOptions }, use) => use({ ...launchOptions, ignoreDefaultArgs: ['--disable-back-forward-cache'] }),
});

async function signIn(app: App, name: string) {
  await app.input(/Email/).fill(name);
  await app.input(/^Password/).fill(password);
  await app.button('Sign in').click();
  await expect(app.page).toHaveURL(/tabs\/tab1/);
}

for (const [answer, body, reason] of [
  [401, {}, /session has expired/],
  [401, { keys: { manufacturer: 'Acme', model: 'Rugged 5', time: '08:15' } }, /another device: Acme Rugged 5, 08:15/],
  [403, { code: 590 }, /account is locked/],
] as const) {
  test(`a session refused with ${answer} ${JSON.stringify(body)} ends at the login page, and says why once`, async ({
    app,
    page,
    server,
  }) => {
    await app.signIn('tina');
    await expect(page).toHaveURL(/tabs\/tab1/);
    server.set({ match: 'POST auth/refresh', answer, body });
    await page.addInitScript(() => sessionStorage.removeItem('orb_started')); // as at a cold start
    await page.reload();
    await expect(app.alert(reason)).toBeVisible();
    await expect(app.alert()).toHaveCount(1);
    await app.answer(/ok|close/i);
    await expect(app.button('Sign in')).toBeVisible();
  });
}

test('the app starts without a network, and signs out', async ({ app, page, server }) => {
  await app.signIn('tina');
  await expect(page).toHaveURL(/tabs\/tab1/);
  server.set({ match: 'POST auth/refresh', answer: 'none' });
  await page.reload();
  await expect(app.toast(/not connected/).first()).toBeVisible();
  await expect(page).toHaveURL(/tabs\/tab1/);
  await expect.poll(() => server.connected('tina')).toBe(false);

  server.set({ clear: true });
  await page.getByRole('tab', { name: 'Maintenance' }).click(); // asks the server for its numbers
  await expect.poll(() => server.connected('tina')).toBe(true);
  await expect(app.button(/^To Confirm/)).toContainText(/\d/);
  await page.reload();
  await expect(app.button(/^To Confirm/)).toContainText(/\d/); // still signed in
  await app.open('/tabs/tab4');
  await app.button('Log Out').click();
  await app.answer('OK');
  await expect(app.toast(/successfully logout/)).toBeVisible();
  await app.open('/tabs');
  await expect(app.button('Sign in')).toBeVisible();
});

test("after signing out, the browser's way back shows nothing of the former user", async ({ app, page }) => {
  await app.signIn('tina', '/tabs/tab4');
  await expect(app.top.getByText('Tina Brandt')).toBeVisible();
  await app.button('Log Out').click();
  await app.answer('OK');
  await signIn(app, 'martin');
  await page.evaluate(() => void setTimeout(() => history.back()));
  await expect(page).toHaveURL(/tabs\/tab4/);
  await expect(app.top.getByText('Martin Keller')).toBeVisible();
});

test('all tabs of a browser belong to who signed in last, and to nobody once he has signed out', async ({ app, page, server }) => {
  await app.signIn('tina');
  await expect(page).toHaveURL(/tabs\/tab1/);
  const second = new App(await page.context().newPage(), server);
  await second.open('/tabs/tab4');
  server.set({ match: 'POST auth/logout', answer: 'none' });
  await second.button('Log Out').click();
  await second.answer('OK');
  await expect(app.button('Sign in')).toBeVisible();
  await second.open('/tabs');
  await expect(second.button('Sign in')).toBeVisible();

  await signIn(app, 'tina');
  const me = page.getByRole('tab', { name: 'Me', exact: true });
  await me.click();
  await expect(app.top.getByText('Tina Brandt')).toBeVisible();
  await signIn(second, 'martin');
  await expect(page).toHaveURL(/tabs\/tab1/);
  await me.click();
  await expect(app.top.getByText('Martin Keller')).toBeVisible();
});
