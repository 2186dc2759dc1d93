/*
 * Watches the start of the app: how much the login page loads, and that a first visitor gets from
 * the privacy notice to the tabs and stays signed in.
 */
import { gzipSync } from 'node:zlib';
import { expect, password, test } from './support';

test('what the login page loads stays small', async ({ app, page }) => {
  const sizes: Promise<number>[] = [];
  page.on('response', (response) => {
    // Each body is measured as gzip would send it; one that cannot be read counts as 0 instead of
    // failing the sum.
    sizes.push(
      response.body().then(
        (body) => gzipSync(body).length,
        () => 0,
      ),
    );
  });
  await page.addInitScript(() => localStorage.setItem('CapacitorStorage.privacy_agreed', 'true'));
  await app.open('/login');
  await expect(app.button('Sign in')).toBeVisible();
  // Counted before the other areas come in the background.
  const loaded = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  expect(loaded / 1024).toBeLessThan(300);
});

test('first run: privacy notice, sign-in, tabs; then the session holds', async ({ app, page, server }) => {
  await page.addInitScript(() => sessionStorage.setItem('orb_started', '1'));
  await app.open('/');
  await app.button('Agree').click();
  await app.input(/Email/).fill('tina');
  await app.input(/^Password/).fill(password);
  await app.button('Sign in').click();
  await expect(page).toHaveURL(/tabs\/tab1/);

  // The reload then has to arrive at the tabs again without anybody typing the password.
  server.set({ expire: true });
  await page.reload();
  await expect(page).toHaveURL(/tabs\/tab1/);
});
