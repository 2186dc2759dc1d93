import { expect, test } from './support';

test('a session that the server refuses ends at the login page, and says so once', async ({ app, page, server }) => {
  await app.signIn('tina');
  await expect(page).toHaveURL(/tabs\/tab1/);
  server.set({ match: 'POST auth/refresh', answer: 401 });
  await page.addInitScript(() => sessionStorage.removeItem('orb_started')); // as at a cold start
  await page.reload();
  await expect(app.alert()).toHaveCount(1);
  await app.answer('Close');
  await expect(app.button('Sign in')).toBeVisible();
});

test('the app starts without a network, and signs out', async ({ app, page, server }) => {
  await app.signIn('tina');
  await expect(page).toHaveURL(/tabs\/tab1/);
  server.set({ match: 'POST auth/refresh', answer: 'none' });
  await page.reload();
  await expect(app.toast(/not connected/).first()).toBeVisible();
  await expect(page).toHaveURL(/tabs\/tab1/);

  server.set({ clear: true });
  await app.open('/tabs/tab4');
  await app.button('Log Out').click();
  await app.answer('OK');
  await expect(app.toast(/successfully logout/)).toBeVisible();
  await app.open('/tabs');
  await expect(app.button('Sign in')).toBeVisible();
});
