/*
 * These tests drive chats, groups and notifications through the app, and several compare the
 * result with what the mock server has stored. Where two people matter, a second browser context
 * plays the colleague, and texts reach it over the push connection. Server rules delay, refuse or
 * lose a reply, and some tests block the push route, so that sending, retrying and catching up can
 * be checked separately. Such a rule has to be set before the tap that causes the request. Many
 * checks count a text on the screen as well as in the server's thread, because a duplicate may
 * arise in either place.
 */
import { Browser } from '@playwright/test';
import type { Row } from '../server/rows';
import { App, DemoUser, expect, signal, test } from './support';

/**
 * Taken from the second parameter of App's constructor, so it follows that class when it changes.
 */
type Server = ConstructorParameters<typeof App>[1];
const LIST = '/collaboration/notification';
const thread = (id: number) => `/collaboration/chat-discussion/${id}`;

/** Somebody else, on a phone of his own. */
async function colleague(browser: Browser, server: Server, user: DemoUser, path: string): Promise<App> {
  // A new context has its own storage, so both users can be signed in side by side.
  const other = new App(await (await browser.newContext()).newPage(), server);
  await other.signIn(user, path);
  // Without this wait the first text could be written before the colleague listens, and his phone
  // would miss the push.
  await expect.poll(() => server.connected(user)).toBe(true);
  return other;
}
/**
 * Returns after the tap without waiting for the server, so a test can look at the text while it is
 * still on its way.
 */
const write = async (app: App, text: string) => {
  await app.top.locator('textarea').fill(text);
  await app.button('Send').click();
};
/**
 * Reads the server's store and not the screen, oldest first, so a test can see what really arrived
 * and how often.
 */
const textsOf = (server: Server, id: number) =>
  server.factory.threads.find((t) => t.id === id)!.messages.map((m: { text: string }) => m.text);
/** What stands in an open thread. */
const bubbles = (app: App, text: string) => app.top.getByRole('log').getByText(text, { exact: true });

/** A microphone that hums; the phone asks for it, and is answered when `answer` is called. */
async function microphone(app: App, asks = false) {
  // An init script runs when a page loads, before the app's own scripts. That is why this must be
  // called before signIn opens the app.
  await app.page.addInitScript((waits) => {
    const sound = async () => {
      // With `asks`, the request hangs until the test evaluates `answer()` in the page, as a
      // permission prompt would.
      if (waits) await new Promise((resolve) => Object.assign(window, { answer: resolve }));
      const context = new AudioContext();
      const target = context.createMediaStreamDestination();
      const tone = context.createOscillator();
      tone.connect(target);
      tone.start();
      // Left on the window so that a test can read whether the app has stopped the track.
      Object.assign(window, { track: target.stream.getTracks()[0] });
      return target.stream;
    };
    // `mediaDevices` is a getter without a setter, so a plain assignment would not replace it.
    Object.defineProperty(navigator, 'mediaDevices', { value: { getUserMedia: sound } });
  }, asks);
}

test('texts, pictures, recordings and records reach the other at once, each once, and their author sees them read', async ({
  app,
  browser,
  server,
}) => {
  test.slow(); // two phones
  await microphone(app);
  await app.signIn('tina', thread(1));
  const martin = await colleague(browser, server, 'martin', thread(1));
  await expect(bubbles(martin, 'On my way.')).toBeVisible();

  // The delay decides the race: with 1500 ms the push overtakes the reply, with 0 the reply has
  // its chance to be first. Either order must leave one bubble.
  for (const [text, late] of [
    ['The push comes first', 1500],
    ['The reply comes first', 0],
  ] as const) {
    server.set({ clear: true, match: 'POST collaboration/discussions/1/messages', late });
    await write(app, text);
    await expect(bubbles(martin, text)).toHaveCount(1);
    // The sender's bubble is counted after the composer has settled. Counted earlier, a second
    // copy brought by the later of push and reply could slip through.
    await expect(app.button('Send')).toBeHidden();
    await expect(app.top.locator('app-chat-composer ion-spinner')).toBeHidden();
    await expect(bubbles(app, text)).toHaveCount(1);
    await expect(app.top.getByText('read', { exact: true })).toBeVisible();
  }

  await app.button('Share').click();
  await app.choosePhoto({ by: app.top.locator('.panel').getByText('Picture') });
  await expect(martin.top.getByRole('log').locator('img[src^="data:image/png"]')).toHaveCount(1);
  // The author's picture may be shown from a local blob or from data; both forms are accepted, but
  // just one picture.
  await expect(app.top.getByRole('log').locator('img[src*="blob:"], img[src^="data:image/png"]')).toHaveCount(1);

  await app.top.locator('.panel').getByText('Work Order').click();
  const order = app.row(/Filler/);
  // The row's text is kept before the tap, because the shared record appears in both logs as a
  // button of that name.
  const name = (await order.innerText()).trim();
  await order.click();
  const record = (phone: App) => phone.top.getByRole('log').getByRole('button', { name });
  await expect(record(app)).toBeInViewport();
  await record(martin).click();
  await expect(martin.page).toHaveURL(/work-order-execute\/\d+/);
  await martin.page.goBack();
  for (const [kind, type, id, address] of [
    ['Spare Parts', 'sp', 'SP-1003', '/stock/spare-part/SP-1003'],
    ['Assets', 'asset', 'L1-FIL', '/assets/register/L1-FIL'],
  ]) {
    await app.top.locator('.panel').getByText(kind).click();
    await app.row(id).click();
    // Waits until the server has the new record; otherwise the last matching button on the other
    // phone could be an older one.
    await expect.poll(() => server.factory.threads[0].messages.at(-1).customObject).toMatchObject({ type, id });
    await martin.top.getByRole('log').getByRole('button', { name: id }).last().click();
    await expect(martin.page).toHaveURL((url) => url.pathname === address);
    await martin.page.goBack();
  }
  const lists = server.log.filter(({ call }) => call.startsWith('GET assets/register?'));
  // The pattern wants `from_page` to be empty at the end of the address, with the scope parameter
  // at 0.
  expect(lists.at(-1)!.call).toMatch(/scope_user_right=0&.*from_page=$/); // any that he may see

  await app.top.locator('app-chat-composer').getByRole('button', { name: 'Voice message' }).click();
  const button = app.button('Hold to talk');
  const { x, y, width, height } = (await button.boundingBox())!;
  await app.page.mouse.move(x + width / 2, y + height / 2);
  await app.page.mouse.down();
  // Recording starts with the press but not necessarily at once; the time below counts from when
  // the button says it is running.
  await expect(app.button('Release to send')).toBeVisible();
  // Held for more than a second, so that the duration checked at the end is above zero.
  await app.page.waitForTimeout(1100);
  await app.page.mouse.up();
  const voice = martin.top.getByRole('log').getByRole('button', { name: 'Voice message' }).last();
  // Wraps the real `play` before the tap. The flag is set after its promise resolves, so a
  // recording that the browser cannot play leaves it unset.
  await martin.page.evaluate(() => {
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = async function () {
      await play.call(this);
      Object.assign(window, { isHeard: true });
    };
  });
  await voice.click();
  await expect.poll(() => martin.page.evaluate('window.isHeard')).toBe(true);
  const sent = () => server.factory.threads[0].messages.at(-1);
  await expect.poll(sent).toMatchObject({ type: 'voice', thread_id: 1 });
  expect(sent().duration).toBeGreaterThan(0);
});

test('a text stands in its discussion at once; one that was not sent says so, and goes again with a tap', async ({ app, server }) => {
  const sending = 'POST collaboration/discussions/1/messages';
  const box = app.top.locator('textarea');
  await app.signIn('tina', LIST);
  await app.top.locator('ion-segment-button').last().click();
  await app.row('Martin Keller').click();
  // The reply is held back by this signal and not by a fixed time, so the test decides when the
  // failure comes in.
  const reply = signal();
  server.set({ match: sending, late: reply.given, answer: 500, times: 1 });
  await write(app, 'The valve is shut');
  // Seen while the server has not yet answered, so the bubble cannot stem from the reply.
  await expect(bubbles(app, 'The valve is shut')).toBeInViewport();
  await expect(app.button('Send')).toBeHidden(); // the next one waits
  await box.fill('and locked');
  // The user leaves first and the failure arrives afterwards: the alert must show on the list, and
  // the unsent text must still belong to its own discussion.
  await app.page.goBack();
  reply.give();
  await app.answer('Close');
  await app.row('Sven Olsen').click();
  await expect(app.top.getByRole('heading', { name: 'Sven Olsen' })).toBeVisible();
  // Neither the failed text nor the draft may leak into another discussion.
  await expect(bubbles(app, 'The valve is shut')).toHaveCount(0);
  await expect(box).toHaveValue('');

  await app.page.goBack();
  await app.row('Martin Keller').click();
  // The draft was typed while the first text was on its way, and it has outlasted the failure and
  // two changes of page.
  await expect(box).toHaveValue('and locked');
  await app.button('Retry').click();
  await expect(app.button('Retry')).toBeHidden();
  // With "lost" the text is stored but the reply does not arrive, so the app learns of it by
  // another way.
  server.set({ match: sending, answer: 'lost', times: 1 });
  await app.button('Send').click();
  await expect(bubbles(app, 'and locked')).toHaveCount(1);
  // The last two on the server, in the order written: the retried text stands before the one sent
  // after it.
  await expect.poll(() => textsOf(server, 1).slice(-2)).toEqual(['The valve is shut', 'and locked']);
  await expect(app.button('Retry')).toBeHidden(); // it has come back by push

  // With "none" the request fails and nothing is stored, which is why the text can still be
  // deleted for good.
  server.set({ match: sending, answer: 'none', times: 1 });
  await write(app, 'Never mind');
  await app.button('Delete').click();
  await expect(app.alert('Never mind')).toBeVisible();
  await app.answer('OK');
  await expect(bubbles(app, 'Never mind')).toHaveCount(0);
  expect(textsOf(server, 1)).not.toContain('Never mind');
});

test('a text that has arrived without an answer is not sent again, though nobody tells that it is there', async ({ app, page, server }) => {
  // Push is cut off, so the app has to find out by asking the server whether a text is there.
  await page.route('**/push/socket.io/**', (route) => route.abort());
  await app.signIn('tina', LIST);
  await app.top.locator('ion-segment-button').last().click();
  const open = () => app.row('Martin Keller').click();
  // Checks three places: no Retry is left, one bubble is shown, and the server holds one copy.
  const arrived = async (text: string) => {
    await expect(app.button('Retry')).toBeHidden();
    await expect(bubbles(app, text)).toHaveCount(1);
    expect(textsOf(server, 1).filter((one: string) => one === text)).toHaveLength(1);
  };
  await open();
  // Two lost replies, one for each text. A Retry that posted again would use up the second, and
  // "Not much" would then go through without offering Retry.
  server.set({ match: 'POST collaboration/discussions/1/messages', answer: 'lost', times: 2 });
  await write(app, 'Pump 3 leaks');
  await app.button('Retry').click();
  await arrived('Pump 3 leaks');

  await write(app, 'Not much');
  await expect(app.button('Retry')).toBeVisible();
  // This time there is no tap on Retry: opening the discussion again must be enough to find that
  // the text has arrived.
  await page.goBack();
  await open();
  await arrived('Not much');
});

test('what was written without a network outlives the app, and goes out once', async ({ app, page, server }) => {
  const sending = 'POST collaboration/discussions/1/messages';
  await page.route('**/push/socket.io/**', (route) => route.abort());
  await app.signIn('tina', thread(1));
  server.set({ match: sending, answer: 'none', times: 1 });
  await write(app, 'Belt 2 is torn');
  await expect(app.button('Retry')).toBeVisible();
  // Signing out must warn of the one text still waiting. The warning is left unanswered, and the
  // thread is opened anew.
  await app.open('/tabs/tab4');
  await app.button('Log Out').click();
  await expect(app.alert('Data not synced: 1')).toBeVisible();

  await app.open(thread(1));
  server.set({ match: sending, answer: 'lost', times: 1 });
  await app.button('Retry').click();
  // The reload has to wait for this, or it could break off the request before the text is stored.
  await expect.poll(() => textsOf(server, 1).at(-1)).toBe('Belt 2 is torn');
  await page.reload();
  // After the reload the app has its own waiting text and the server's copy of it, and must show
  // them as one.
  await expect(bubbles(app, 'Belt 2 is torn')).toHaveCount(1);
  await expect(app.button('Retry')).toBeHidden();
  expect(textsOf(server, 1).filter((text: string) => text === 'Belt 2 is torn')).toHaveLength(1);
});

test('a group is made, named and given a member, who finds it, and is taken out again', async ({ app, browser, server }) => {
  test.slow(); // two phones
  await app.signIn('martin', LIST);
  const sven = await colleague(browser, server, 'sven', LIST);
  await sven.top.locator('ion-segment-button').last().click();
  await app.top.locator('ion-segment-button').last().click();
  await app.button('Add').click();
  await expect(app.button('Finish')).toBeVisible(); // the list below has a row of the same name
  await app.row('Tina Brandt').click();
  // The search hides nothing from the choice already made: Tina stays chosen, and the button below
  // counts two.
  await app.top.getByRole('searchbox').fill('weber');
  await app.row('Tom Weber').click();
  await app.button('Finish (2)').click();
  await app.answer('Confirm', 'Boiler');
  await app.row('Boiler').click();
  await app.button('Members').click();
  await app.input('Group name').fill('STOCK'); // a text of the app is called so, too
  // The name is saved when the field is left; there is no button to press for it.
  await app.input('Group name').blur();
  await expect(app.toast('Successfully updated')).toBeVisible();

  await app.button('Add').click();
  await app.row('Sven Olsen').click();
  await app.button('Finish (1)').click();
  // Kept as a locator because the same row is looked for again at the end, when it has to be gone.
  const member = app.row('Sven Olsen');
  await expect(member).toBeVisible();
  await app.back();
  await expect(app.top.getByRole('heading', { name: 'STOCK', exact: true })).toBeVisible();
  await write(app, 'Welcome');
  // Sven's list was open the whole time, so the group, its new name and its last text must come in
  // by themselves.
  await expect(sven.row('STOCK')).toContainText('Welcome');
  await sven.row('STOCK').click();
  await expect(sven.top.getByRole('log')).toContainText('Martin Keller'); // several may write there
  await sven.button('Members').click();
  await expect(sven.row('Martin Keller')).toContainText('Owner');
  await expect(sven.top.locator('textarea')).toBeHidden(); // only the owner changes the name
  await expect(sven.top.getByRole('button', { name: /^(Add|Delete)$/ })).toHaveCount(0); // or the members

  await app.button('Members').click();
  await member.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(member).toBeHidden();
  // Three ids remain, for the owner and the two colleagues chosen at the start. The array has to
  // match exactly, so a leftover fourth member would fail.
  expect(server.factory.threads.at(-1)).toMatchObject({ name: 'STOCK', members: [2, 3, 5] });
});

test('a talk with one colleague needs no name; another is reported and called, and one deleted', async ({ app, page, server }) => {
  // Pairs of id and type for the threads in which Tina, member 3, takes part.
  const threads = () => server.factory.threads.filter(({ members }) => members.includes(3)).map(({ id, type }) => [id, type]);
  const before = threads();
  const calls: string[] = [];
  // A `tel:` address loads no page, so the browser's protocol is listened to for the requested
  // navigation. Such a session exists in Chromium browsers alone.
  const browser = await page.context().newCDPSession(page);
  await browser.send('Page.enable');
  browser.on('Page.frameRequestedNavigation', ({ url }) => void calls.push(url));
  // Written the way people write numbers: brackets, spaces and a zero dialled only inside the
  // country. The call at the end must drop them all, giving +49305550102.
  server.factory.people.find(({ login }) => login === 'martin')!.employee_phone = '(+49) (0)30 5550 102';

  await app.signIn('tina', LIST);
  await app.top.locator('ion-segment-button').last().click();
  await app.button('Add').click();
  await expect(app.button('Finish')).toBeVisible();
  await app.row('Tom Weber').click();
  await app.button('Finish (1)').click();
  await expect(app.button('Finish')).toBeHidden();
  await expect(app.row('Tom Weber')).toBeVisible();
  server.set({ match: 'DELETE collaboration/discussions', answer: 'lost', times: 1 });
  await app.row('Sven Olsen').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.row('Sven Olsen')).toBeHidden(); // though nobody said that it is gone
  const [{ id }] = server.factory.threads.slice(-1);
  // Thread 3, the talk with Sven, is gone, and a single talk has been added at the end without
  // anyone being asked for a name.
  expect(threads()).toEqual([...before.filter(([id]) => id !== 3), [id, 'single']]);

  await app.row('Martin Keller').click();
  await app.button('More').click();
  await page.getByRole('button', { name: 'Report' }).click();
  // A blank is no reason: the app answers with an alert, and no report reaches the log counted
  // below.
  await app.top.locator('.ql-editor').fill(' ');
  await app.button('Report').click();
  await app.alert('why you report').getByRole('button').click();
  await app.top.locator('.ql-editor').fill('Shouts');
  server.set({ match: 'POST collaboration/reports', answer: 'lost', times: 1 });
  await app.button('Report').click();
  await app.answer('OK');
  await expect(app.toast('not connected').last()).toBeVisible();
  // The first attempt was stored but its reply was lost, so the second one warns of a possible
  // duplicate before sending.
  await app.button('Report').click();
  await app.answer('OK');
  await app.alert('may have been saved').getByRole('button', { name: 'Cancel' }).click();
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('Shouts'); // it stays there when she signs out
  const reports = server.log.filter(({ call }) => call === 'POST collaboration/reports');
  // One entry, although Report was confirmed twice: cancelling the warning has kept the second
  // from going out.
  expect(reports).toMatchObject([{ body: { thread_id: 1, report_reason: 'Shouts' } }]);

  await app.open(thread(1));
  await app.button('Phone').click();
  await expect.poll(() => calls).toContain('tel:+49305550102');
});

test('nothing is recorded when the finger has left before the phone gives the microphone', async ({ app, server }) => {
  await microphone(app, true);
  await app.signIn('tina', thread(1));
  await app.top.locator('app-chat-composer').getByRole('button', { name: 'Voice message' }).click();
  // The button is held for 300 ms and released while the microphone request still hangs.
  await app.button('Hold to talk').click({ delay: 300 });
  await app.page.evaluate('answer()');
  // The stream arrives after the finger has gone, so the app must stop the track, or the
  // microphone would stay on.
  await expect.poll(() => app.page.evaluate('track.readyState')).toBe('ended');
  await expect(app.button('Hold to talk')).toBeVisible();
  expect(server.log.filter(({ call }) => call.startsWith('POST collaboration'))).toEqual([]);
});

test('what was written while the push node was out of reach shows once it is back', async ({ app, server }) => {
  await app.signIn('tina', thread(1));
  await expect(bubbles(app, 'On my way.')).toBeVisible();
  // The connection must stand before it is interrupted; otherwise this would test a first
  // connection, as another test below does.
  await expect.poll(() => server.connected('tina')).toBe(true);
  const { messages } = server.factory.threads[0];
  // Put straight into the server's array, which sends no push, so the text can show only if the
  // app reads the thread again. The id is changed because the copy would otherwise share its
  // neighbour's.
  messages.push({ ...messages.at(-1), id: 9999, text: 'The line is free' });
  server.set({ interrupt: true });
  await expect(bubbles(app, 'The line is free')).toBeVisible();
  // Showing the text is not enough; the server must also be told that it was read.
  await expect.poll(() => messages.at(-1).status).toBe('read');
});

test('what was written between the opening of a thread and the first connection shows too', async ({ app, server }) => {
  const allowed = signal();
  // Holds back the push requests until the signal is given, so the thread is loaded while no
  // connection exists.
  await app.page.route('**/push/socket.io/**', (route) => allowed.given.then(() => route.continue()));
  await app.signIn('tina', thread(1));
  await expect(bubbles(app, 'On my way.')).toBeVisible();
  const { messages } = server.factory.threads[0];
  // Too late for the first loading and too early for the connection: only a further reading after
  // connecting brings it in.
  messages.push({ ...messages.at(-1), id: 9999, text: 'The line is free' });
  allowed.give();
  await expect(bubbles(app, 'The line is free')).toBeVisible();
});

test('back leads to the page above, also for who opens an address by itself', async ({ app, page }) => {
  // Opened directly, so the browser's history holds no page above; the steps must come from the
  // address, which leads from the form to group 2, its discussion and then the list.
  await app.signIn('martin', '/collaboration/chat-create?thread_id=2');
  for (const above of ['chat-group/2', 'chat-discussion/2', 'notification']) {
    await app.back();
    await expect(page).toHaveURL(new RegExp(`/collaboration/${above}$`));
  }
});

test('older messages come in above what is being read, which stays where it is', async ({ app, page }) => {
  await app.signIn('tina', thread(1));
  const messages = app.top.locator('.message');
  await expect(bubbles(app, 'On my way.')).toBeInViewport();
  await app.top.locator('ion-content').evaluate((content: any) => content.scrollToTop());
  // Count and position are taken after scrolling up, as the values with which the state after
  // loading is compared.
  const count = await messages.count();
  const before = (await messages.first().boundingBox())!.y;
  await page.mouse.move(200, 200);
  await page.mouse.down();
  // A pull of 400 pixels downwards in ten steps, so that the page sees a moving finger and not a
  // jump.
  await page.mouse.move(200, 600, { steps: 10 });
  await page.mouse.up();
  await expect(messages).toHaveCount(2 * count);
  // The message that was first now has the index `count`: if 20 were shown, 40 are there now and
  // the old first one is `nth(20)`. It may shift by less than 20 pixels.
  await expect.poll(async () => Math.abs((await messages.nth(count).boundingBox())!.y - before)).toBeLessThan(20);
});

test('a notification opens its record and counts as read; one without a page stays', async ({ app }) => {
  await app.signIn('martin', LIST);
  const unread = app.top.locator('ion-segment-button').first();
  await expect(unread).toContainText('19');
  await expect(app.top.locator('ion-item').first()).toContainText('Frost tonight'); // the newest
  await app.row('Frost tonight').click();
  // The count falls by one for a notification without a page, too: 19, then 18, and 17 after the
  // issue has been opened.
  await expect(unread).toContainText('18');
  await app.row('Issue ISS').click();
  await expect(app.page).toHaveURL(/stock\/issue\/ISS/);
  await app.page.goBack();
  await expect(app.row('Issue ISS')).not.toContainText('New');
  await expect(unread).toContainText('17');
});

test('without the push node, the server is asked for notifications where it is set so; a fault is told once', async ({
  app,
  page,
  server,
}) => {
  await page.route('**/push/socket.io/**', (route) => route.abort());
  server.set({ config: { 29: 1 } });
  server.set({ match: 'GET admin/employees/', answer: 500 });
  // Installed before signing in, so that the timer behind the repeated requests runs on this
  // clock.
  await page.clock.install();
  await app.signIn('martin', LIST);
  await expect(app.alert()).toHaveCount(1);
  // Counts the requests that failed, which shows that the app goes on asking after a fault.
  const asked = () => server.log.filter(({ call, status }) => call.startsWith('GET admin/employees/') && status === 500).length;
  // One request has failed at the start, so a minute later there are two and after another minute
  // three.
  for (const times of [2, 3]) {
    await page.clock.fastForward(60_000);
    await expect.poll(asked).toBe(times);
  }
  // Gives a second alert time to appear; without it the count of one could be taken too early.
  await page.clock.runFor(1000);
  await expect(app.alert()).toHaveCount(1);
  await app.answer('Close');
  server.set({ clear: true });
  // The next round succeeds, and the list fills without the page being opened again.
  await page.clock.fastForward(60_000);
  await expect(app.row('Frost tonight')).toBeVisible();
});

test('the bell opens where something is new; a discussion that a colleague has deleted goes from the list', async ({ app, server }) => {
  await app.signIn('tina', '/request/request-list');
  await expect(app.top.locator('app-notifications').getByText('New')).toBeVisible();
  await app.top.getByRole('link', { name: 'Notifications' }).click();
  // A discussion is visible without a tap on the second segment, so the link has led to where the
  // news is.
  await expect(app.row('Sven Olsen')).toBeVisible();
  const { threads } = server.factory;
  // Removed from the server's array behind the app's back, so the list still shows the row until
  // it is tapped and the server refuses it.
  threads.splice(2, 1);
  await app.row('Sven Olsen').click();
  await app.answer('Close');
  await expect(app.row('Martin Keller')).toBeVisible();
  await expect(app.row('Sven Olsen')).toBeHidden();
});

test('a picture that could not be sent stays in its discussion, also after a restart, and reaches it once', async ({ app, server }) => {
  // This is the server's own array and not a copy, so the functions below see what arrives later.
  const { messages } = server.factory.threads[0];
  const before = messages.length;
  // Looks past the messages that were there at the start and keeps the thread id, which would show
  // a picture sent to the wrong discussion.
  const sent = () => messages.slice(before).map(({ type, thread_id }: Row) => [type, thread_id]);
  const unsent = app.top.locator('app-chat-composer .orb-row');
  const send = () => app.choosePhoto({ by: app.top.locator('.panel').getByText('Picture') });
  await app.signIn('tina', thread(1));
  await app.button('Share').click();
  server.set({ match: 'POST collaboration/discussions/1/messages', answer: 500, times: 1 });
  await send();
  await app.answer('Close');
  // The waiting picture belongs to thread 1 and must not turn up in another composer.
  await app.open(thread(3));
  await expect(app.top.getByRole('log')).toBeVisible();
  await expect(unsent).toBeHidden();
  await app.open(thread(1));
  await unsent.getByRole('button', { name: 'Retry' }).click();
  await expect(unsent).toBeHidden();
  await expect.poll(sent).toEqual([['image', 1]]);

  // It has arrived, but nobody could tell.
  await app.button('Share').click();
  server.set({ match: 'POST collaboration/discussions/1/messages', answer: 'lost', times: 1 });
  // The reply is lost and the thread cannot be read either, so the app has no way to learn that
  // the picture is there.
  server.set({ match: 'GET collaboration/discussions/1', answer: 'none' });
  await send();
  await expect(unsent).toBeVisible();
  server.set({ clear: true });
  // The reload empties the page's memory; the picture can be offered again only if it was stored
  // on the device.
  await app.page.reload();
  await unsent.getByRole('button', { name: 'Retry' }).click();
  await expect(unsent).toBeHidden();
  // Two pictures for two sendings: this Retry must find the stored one and not add a third.
  expect(sent()).toHaveLength(2);
  // Counted from the thread as a whole, because it may have held pictures before the test.
  const pictures = messages.filter(({ type }: Row) => type === 'image').length;
  await expect(app.top.getByRole('log').getByRole('button', { name: 'Picture' })).toHaveCount(pictures);

  server.set({ match: 'POST collaboration/discussions/1/messages', answer: 500, times: 1 });
  await app.button('Share').click();
  await send();
  await app.answer('Close');
  // A refused picture can also be given up, and then leaves the composer without being sent.
  await unsent.getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(unsent).toBeHidden();
});
