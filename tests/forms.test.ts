import { expect, test } from './support';

test('a form is filled in by hand: whole rows take the tap, the keyboard leads on, nothing is chosen by accident', async ({
  app,
  page,
}) => {
  await app.signIn('martin', '/blocks?show=form');
  const focused = () => page.evaluate(() => document.activeElement!.getAttribute('aria-label'));
  const changes = app.top.locator('#changes');

  await app.top.getByText('text', { exact: true }).click();
  await page.keyboard.type('One line');
  await page.keyboard.press('Enter');
  expect(await focused()).toBe('number');
  await page.keyboard.type('1-2'); // no number: it does not stay as if it had been taken
  await page.keyboard.press('Enter');
  expect(await focused()).toBe('area');
  await expect(app.input('number')).toHaveValue('');
  await expect(app.input('text')).toHaveValue('One line');

  await app.row('Instandhaltung').click();
  await page.keyboard.press('Tab');
  await expect(changes).toHaveText('');
  await app.input('Instandhaltung').fill('North');
  await app.input('Temperature').fill('0');
  await app.row('Exposure').click();
  await app.button('Cancel').click();
  await expect(changes).toHaveText('ff_1=North ff_2=0');
  await app.row('Exposure').click();
  await app.input('Hour').fill('0');
  await app.input('Minute').fill('75');
  await app.button('Ok').click();
  await app.row('Exposure').click();
  await expect(app.input('Minute')).toHaveValue('05');
  await app.button('Clear').click();
  await app.button('Ok').click();
  await expect(changes).toHaveText('ff_1=North ff_2=0 ff_3=00:05 ff_3=');

  // A double tap opens one picker and chooses nothing in it.
  await app.row('Picked').click({ clickCount: 2, delay: 60 });
  await expect(app.row('Baltic Seals')).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(1);
  await app.row('Baltic Seals').click({ clickCount: 2, delay: 60 });
  await expect(app.row('Picked')).toContainText('Baltic Seals');
  await app.button(/^Clear$/).click();
  await expect(app.row('Picked')).not.toContainText('Baltic Seals');
});
