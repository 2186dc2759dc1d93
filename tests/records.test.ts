import { expect, test } from './support';

test('what was read before a step, and arrives after it, brings nothing back', async ({ app, server }) => {
  const request = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  const { mr_id } = request;
  await app.signIn('martin', `/request/request-view/${mr_id}`);
  await app.page.route('**/requests/**', (route) => route.continue()); // without it this browser holds back equal requests
  await app.top.getByRole('link', { name: 'Update Request' }).click();
  await app.input('Request Name').fill('Belt torn');
  server.set({ match: `GET requests/request/${mr_id}`, late: 5000, times: 1 });
  await app.button('Save').click();
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Validated');
  await app.page.waitForTimeout(4000);
  await expect(app.row('Status')).toContainText('6. Validated');
  await expect(app.row('Belt torn')).toBeVisible();
});

test('a step is sent once, however slowly the record is read afterwards', async ({ app, page, server }) => {
  const { mr_id } = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  const validations = () => server.log.filter(({ call }) => call === `POST requests/request/${mr_id}/valid`);
  await app.signIn('martin', `/request/request-view/${mr_id}`);
  const { x, y } = (await app.button('Validation').boundingBox())!;
  server.set({ match: `GET requests/request/${mr_id}`, late: 1500, times: 1 });
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect.poll(() => validations()[0]?.status).toBe(200);
  await page.mouse.click(x + 5, y + 5);
  await expect(app.row('Status')).toContainText('6. Validated');
  await expect(app.alert()).toHaveCount(0);
  expect(validations()).toHaveLength(1);
});

test('a step whose reply was lost is not sent again: the record tells that it was done', async ({ app, server }) => {
  const { mr_id } = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  await app.signIn('martin', `/request/request-view/${mr_id}`);
  await expect(app.button('Validation')).toBeVisible();
  server.set({ match: 'GET requests/request', answer: 'none', times: 1 }); // the reading that follows is lost too
  server.set({ match: `POST requests/request/${mr_id}/valid`, answer: 'lost', times: 1 });
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Validation').click();
  await expect(app.row('Status')).toContainText('6. Validated');
  expect(server.log.filter(({ call }) => call.endsWith('/valid'))).toHaveLength(1);
});

test('a list that can not be read says so once, on its first page and on the next', async ({ app, server }) => {
  const refuse = (page: number) => server.set({ match: `GET requests/request?p=${page}`, answer: 412, body: { message: 'Too many' } });
  refuse(1);
  await app.signIn('martin', '/request/request-list/all');
  await app.answer('Close');
  await app.page.waitForTimeout(600); // longer than a list waits before it fills the screen
  await expect(app.alert()).toHaveCount(0);
  server.set({ clear: true });
  refuse(2);
  await app.open('/request/request-list/all');
  await app.top.locator('[role=list] ion-item').last().scrollIntoViewIfNeeded();
  await expect(app.alert('Too many')).toBeVisible();
});
