/*
 * Checks when the "New" mark of app-notifications shows, in a browser against the server from the
 * support module. The tests write to server.factory.threads directly, which tells the app nothing,
 * while server.set sends a push or breaks the connection. So a message can arrive by push, or be
 * there to be found only by reading. Waiting on server.connected gives the order: a break has to
 * be seen before the next step counts.
 */
import { Server, expect, test } from './support';

const readAll = (server: Server) => {
  for (const { messages } of server.factory.threads) for (const message of messages) message.status = 'read';
};

test('what arrives while a page is open marks the bell, also after the connection broke', async ({ app, server }) => {
  const { jwt } = server.signIn('martin').data;
  const { push_id } = server.signIn('tina').data.user;
  const arrivals = {
    notification: () => server.set({ push: { to: 'tina', alert: 'The press stands still' } }),
    'chat message': () =>
      fetch(`${server.url}/orbek/api/v1/collaboration/discussions/1/messages`, {
        method: 'POST',
        headers: { authorization: `Bearer ${jwt}` },
        body: JSON.stringify({ message_text: 'Are you there?', message_type: 'text' }),
      }),
  };
  for (const [what, send] of Object.entries(arrivals)) {
    await test.step(what, async () => {
      // The message of an earlier round must not light the mark before this round has sent
      // anything.
      readAll(server);
      await app.signIn('tina', '/request/request-list');
      const mark = app.top.locator('app-notifications').getByText('New');
      await expect(app.top.getByRole('link', { name: 'Notifications' })).toBeVisible();
      await expect(mark).toBeHidden();
      await expect.poll(() => server.connected('tina')).toBe(true);
      expect(server.registrations.at(-1)).toMatchObject({ employee_push_id: push_id, device_token: '' });
      server.set({ interrupt: true });
      // Both polls are needed: waiting for true alone could be met by the old connection before it
      // breaks.
      await expect.poll(() => server.connected('tina')).toBe(false);
      await expect.poll(() => server.connected('tina')).toBe(true);
      await send();
      await expect(mark).toBeVisible();
    });
  }
});

test('the bell knows what was written before the start and while the connection was broken; what an open thread shows is read', async ({
  app,
  page,
  server,
}) => {
  const { messages } = server.factory.threads[0];
  const mark = app.top.locator('app-notifications').getByText('New');
  // A copy of the last message keeps its sender and other fields; only the id, text and unread
  // status are new.
  const write = (id: number) => messages.push({ ...messages.at(-1), id, text: `Question ${id}`, status: 'received' });
  const interrupt = async () => {
    server.set({ interrupt: true });
    await expect.poll(() => server.connected('tina')).toBe(false);
  };
  readAll(server);
  write(9001);
  await app.signIn('tina', '/request/request-list');
  await expect(mark).toBeVisible();

  await app.open('/collaboration/notification');
  await app.top.locator('ion-segment-button').last().click();
  await app.row('Martin Keller').click();
  await expect(app.top.getByRole('log').getByText('Question 9001')).toBeVisible();
  await expect(mark).toBeHidden();
  await interrupt();
  write(9002);
  await expect(app.top.getByRole('log').getByText('Question 9002')).toBeVisible();
  // toBeHidden passes at once, so a mark that comes late gets half a second to appear.
  await page.waitForTimeout(500);
  await expect(mark).toBeHidden();
  await app.back();
  await expect(app.row('Martin Keller')).toContainText('Question 9002');
  await expect(mark).toBeHidden();
  await expect.poll(() => server.connected('tina')).toBe(true);
  await interrupt();
  write(9003); // nobody looks at the thread any more
  await expect(mark).toBeVisible();
  // 9001 and 9002 were shown in the open thread and count as read, which leaves 9003 alone.
  await expect(app.row('Martin Keller').locator('ion-badge')).toHaveText('1');

  readAll(server);
  await app.open('/request/request-list');
  await expect.poll(() => server.connected('tina')).toBe(true);
  await expect(mark).toBeHidden();
  await interrupt();
  write(9004);
  await expect(mark).toBeVisible();
});

test('what the phone has announced goes with the session', async ({ app, page, server }) => {
  await page.addInitScript(() => {
    // Takes the place of the browser's Notification and keeps the shown text in localStorage,
    // where the test can read it. It has to be there before the app's scripts run, hence the init
    // script.
    class Notice {
      static permission = 'granted';
      static requestPermission = async () => 'granted';
      constructor(_: string, { body }: NotificationOptions) {
        localStorage['announced'] = body;
      }
      addEventListener() {}
      close() {
        localStorage['announced'] = '';
      }
    }
    Object.assign(window, { Notification: Notice });
  });
  const announced = () => page.evaluate(() => localStorage['announced']);
  await app.signIn('tina', '/tabs/tab4');
  await expect.poll(() => server.connected('tina')).toBe(true);
  server.set({ push: { to: 'tina', alert: 'The press stands still' } });
  await expect.poll(announced).toBe('The press stands still');
  await app.button('Log Out').click();
  await app.answer('OK');
  await expect(app.button('Sign in')).toBeVisible();
  // Only close() writes the empty text, so this tells that the notice was closed at logout.
  expect(await announced()).toBe('');
});
