import { expect, picture, test } from './support';

test('a photo is taken, sent with an expired token, seen and deleted', async ({ app, page, server }) => {
  await app.signIn('tina', '/queue/1077');
  const chooser = page.waitForEvent('filechooser');
  await app.button('Take').click();
  server.set({ expire: true });
  await (await chooser).setFiles(picture);
  await expect(app.toast('Successfully uploaded')).toBeVisible();
  const sent = () => server.factory.files.filter(({ kind, owner }) => kind === 'wo' && String(owner) === '1077');
  const before = sent().length;

  await page.reload();
  const row = app.top.locator('app-attachments ion-item').last();
  await row.click();
  await expect(app.top.locator('swiper-container img, .swiper img').first()).toBeVisible();
  await app.button('Close').click();
  await row.getByRole('button', { name: 'Delete', exact: true }).click();
  await app.answer('Ok');
  await expect(app.toast('Deleted')).toBeVisible();
  expect(sent()).toHaveLength(before - 1);
});

test('a photo that could not be sent is still there after a reload, and arrives once', async ({ app, page, server }) => {
  await app.signIn('tina', '/queue/1077');
  server.set({ match: 'POST files/attachments', answer: 'none' });
  const chooser = page.waitForEvent('filechooser');
  await app.button('Open Album').click();
  await (await chooser).setFiles([picture, { ...picture, name: 'pump.png' }]);
  await expect(app.row('pump.png')).toContainText('Not synced');

  await page.reload();
  server.set({ clear: true });
  const sent = () => server.factory.files.filter(({ owner }) => String(owner) === '1077').map(({ name }) => name);
  const before = sent();
  await app.row('pump.png').getByRole('button', { name: 'Retry', exact: true }).click();
  await expect(app.row('pump.png')).not.toContainText('Not synced');
  await expect(app.row('valve.png')).toContainText('Not synced');
  expect(sent()).toEqual([...before, 'pump.png']);
});
