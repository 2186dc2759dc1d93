/*
 * Takes the app through the ways a session begins and ends: a refused renewal, a start without a
 * network, a sign-out, and signing in again over a half-filled form. A session is usually ended by
 * making the token expire and refusing `auth/refresh`, so that the next call of the page finds
 * out. These switches last until `times` is used up or `clear` is set, so the server has to be put
 * right before somebody can go on. Some tests open a second `App` in the same browser context:
 * such tabs share localStorage, where the login and the refresh token are kept.
 */
import { Bytes } from '../server/store';
import { WORK } from '../server/factory/work-orders';
import { allSent, sync, waiting } from './offline';
import { App, DemoUser, expect, password, signal, test } from './support';

// As in a user's browser: a page that was left stays in its memory.
test.use({
  // Playwright starts Chromium with this switch by default. Left in, going back would load the
  // page anew, and the test of the browser's way back would not meet a page restored from memory.
  launchOptions: ({ launchOptions }, use) => use({ ...launchOptions, ignoreDefaultArgs: ['--disable-back-forward-cache'] }),
});

/**
 * Signs in through the form, for a login page that is already showing. It returns only when the
 * first tab is reached, so the session exists by then.
 */
async function signIn(app: App, name: string) {
  await app.input(/Email/).fill(name);
  await app.input(/^Password/).fill(password);
  await app.button('Sign in').click();
  await expect(app.page).toHaveURL(/tabs\/tab1/);
}

// The reason depends on the body as well as the status: `keys` names the other device, and 403
// means a locked account only together with code 590. Without these, 401, 403 and 400 all read as
// an expired session.
for (const [answer, body, reason] of [
  [401, {}, /session has expired/],
  [401, { keys: { manufacturer: 'Acme', model: 'Rugged 5', time: '08:15' } }, /another device: Acme Rugged 5, 08:15/],
  [403, { code: 590 }, /account is locked/],
  [403, {}, /session has expired/],
  [400, {}, /session has expired/],
] as const) {
  test(`a session refused with ${answer} ${JSON.stringify(body)} ends at the login page, and says why once`, async ({
    app,
    page,
    server,
  }) => {
    await app.signIn('tina');
    await expect(page).toHaveURL(/tabs\/tab1/);
    server.set({ match: 'POST auth/refresh', answer, body });
    // An init script runs before the scripts of the page, so the flag is gone by the time the app
    // starts.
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
  // No answer is not a refusal: the app must stay on its first tab and not go to the login page.
  server.set({ match: 'POST auth/refresh', answer: 'none' });
  await page.reload();
  await expect(app.toast(/not connected/).first()).toBeVisible();
  await expect(page).toHaveURL(/tabs\/tab1/);
  await expect.poll(() => server.connected('tina')).toBe(false);

  // From here the server answers again, and the next call is enough to restore the session and the
  // connection for messages, without signing in.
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

test('behind a guest network the app starts on what is stored, and goes on once its server answers', async ({ app, page, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.preventive)!;
  await app.signIn('tina', '/maintenance/work-order-list/execute');
  // The work order has to be on the device before the network changes, or there would be nothing
  // to start from.
  await app.button('Download').click();
  await app.row(String(WORK.preventive)).click();
  await expect(app.toast('downloaded')).toBeVisible();
  // A guest network answers with its own web page. Its 401 and 403 are the statuses that end a
  // session elsewhere in these tests, but here they do not come from the server and must not sign
  // her out.
  const terms = new Bytes(Buffer.from('<html>Please accept our terms</html>'), 'text/html');
  for (const answer of [401, 403]) {
    server.set({ match: '', answer, body: terms });
    await app.open(`/maintenance/work-order-execute/${WORK.preventive}`);
    await expect(app.toast('loaded offline')).toBeVisible();
  }
  await app.button('Start').click();
  await app.answer('Ok');
  await waiting(app, 2); // with her clock
  // The server has to be reachable again before the two waiting entries are sent.
  server.set({ clear: true });
  await sync(app).click();
  await allSent(app);
  expect(work.wo_status).toBe(5);
  await page.reload();
  await expect(app.button('On hold')).toBeEnabled();
  // No alert after the reload means that the session has outlived all the foreign refusals.
  await expect(app.alert()).toHaveCount(0);
});

test("after signing out, the browser's way back shows nothing of the former user", async ({ app, page }) => {
  await app.signIn('tina', '/tabs/tab4');
  await expect(app.top.getByText('Tina Brandt')).toBeVisible();
  await app.button('Log Out').click();
  await app.answer('OK');
  await signIn(app, 'martin');
  // The step back is put off by a timer, so that `evaluate` can return before the navigation takes
  // away the page it runs in.
  await page.evaluate(() => void setTimeout(() => history.back()));
  await expect(page).toHaveURL(/tabs\/tab4/);
  await expect(app.top.getByText('Martin Keller')).toBeVisible();
});

for (const [how, reason] of [
  ['a call', /session has expired/],
  ['the poll', /another device: Acme Rugged 5, 08:15/],
] as const) {
  test(`what was entered is found again after signing in, when ${how} finds the session gone`, async ({ app, page, server }) => {
    server.set({ config: { 29: 1 } });
    // The clock must be in place before the app sets its timers. Then 61 seconds pass at once
    // below, and the poll comes due without a real wait.
    await page.clock.install();
    await app.signIn('tom', '/purchase/requisition');
    await app.input('Description').fill('Like this one');
    await app.choose('Location', 'L2');
    await app.choosePhoto();
    await expect(app.row('valve.png')).toBeVisible();

    const keys = { manufacturer: 'Acme', model: 'Rugged 5', time: '08:15' };
    if (how === 'a call') {
      // Refused only once, so the second click on Create goes through after signing in.
      server.set({ match: 'POST purchase/requisitions', answer: 401, times: 1 });
      await app.button('Create').click();
    } else {
      server.set({ match: 'GET admin/employees/', answer: 401, body: { keys }, times: 1 });
      await page.clock.fastForward(61_000);
    }
    await expect(app.alert(reason)).toBeVisible();
    // A wrong password must leave the question open, so that he can try again without losing the
    // form.
    await app.answer('Sign in', 'wrong');
    await expect(app.alert('password is wrong')).toBeVisible();
    await app.answer('Sign in', password);
    await app.button('Create').click();
    await expect(page).toHaveURL(/requisition\/REQ-0069$/);
    await expect(app.row('valve.png')).toBeVisible();
    expect(server.factory.requisitions[0]).toMatchObject({ requisition_description: 'Like this one' });
    // Exactly one file: the picture has to survive the new sign-in and must not be sent twice.
    await expect.poll(() => server.factory.files.filter(({ name }) => name === 'valve.png')).toHaveLength(1);
  });
}

test('whoever signs out in one tab has left them all, and finds there what he had entered', async ({ app, page, server }) => {
  // A page of the same context shares the stored session, so signing in on one tab is enough for
  // all three.
  const open = async () => new App(await page.context().newPage(), server);
  const [busy, last] = [await open(), await open()];
  await app.signIn('tom');
  await busy.open('/purchase/requisition');
  await busy.input('Description').fill('Like this one');
  await busy.choose('Location', 'L2');
  await last.open('/tabs/tab4');
  // The sign-out gets no answer from the server, so what the other tabs notice has to come from
  // the browser itself.
  server.set({ match: 'POST auth/logout', answer: 'none' });
  await last.button('Log Out').click();
  await last.answer('OK');
  await expect(app.button('Sign in')).toBeVisible();
  await expect(last.button('Sign in')).toBeVisible();
  // The tab without entries has gone to the login page, while this one keeps its form and asks for
  // the password over it.
  await busy.answer('Sign in', password);
  await busy.button('Create').click();
  await expect(busy.page).toHaveURL(/requisition\/REQ-0069$/);
  expect(server.factory.requisitions[0]).toMatchObject({ requisition_description: 'Like this one' });
});

test("a colleague's sign-in in another tab leaves a half-filled form alone", async ({ app, page, server }) => {
  const busy = new App(await page.context().newPage(), server);
  await app.signIn('tom');
  await expect(page).toHaveURL(/tabs\/tab1/);
  await busy.open('/purchase/requisition');
  await busy.input('Description').fill('Like this one');
  await busy.choose('Location', 'L2');
  // The renewal is refused once, to the first tab. The later sign-ins and renewals work again.
  server.set({ expire: true, match: 'POST auth/refresh', answer: 401, times: 1 }); // he has signed in on his phone
  await app.open('/tabs');
  await app.answer('Close');
  await signIn(app, 'martin');
  // Martin is signed in by now, but the form is Tom's. Create has to ask for Tom's password first,
  // and takes the form only on the second click.
  await busy.button('Create').click();
  await busy.answer('Sign in', password);
  await busy.button('Create').click();
  await expect(busy.page).toHaveURL(/requisition\/REQ-0069$/);
  expect(server.factory.requisitions[0]).toMatchObject({ requisition_description: 'Like this one' });
});

test('whoever signs out stays signed out, though his token was just being renewed', async ({ app, page, server }) => {
  const next = new App(await page.context().newPage(), server);
  await app.signIn('tom', '/tabs/tab4');
  await expect(app.top.getByText('Tom Weber')).toBeVisible();
  // A plain file of the same origin gives access to the shared localStorage without starting the
  // app, which would try to renew the token itself.
  await next.open('/assets/i18n/en.json');
  const reply = signal();
  // The server keeps the sign-out waiting for 30 seconds, longer than the rest of the test should
  // take, so nothing below can depend on its answer.
  server.set({ match: 'POST auth/logout', answer: 'none', wait: 30_000 });
  server.set({ expire: true, match: 'POST auth/refresh', late: reply.given, times: 1 });
  await page.getByRole('tab', { name: 'Maintenance' }).click();
  // The renewal must be on its way before he signs out, or there would be no late reply to bring a
  // token back.
  await expect.poll(() => server.log.filter(({ call }) => call.startsWith('POST auth/refresh')).length).toBeGreaterThan(0);
  await expect(page).toHaveURL(/tab2/);
  await page.getByRole('tab', { name: 'Me', exact: true }).click();
  await app.button('Log Out').click();
  await app.answer('OK');
  const token = () => next.page.evaluate(() => localStorage.getItem('CapacitorStorage.mobile_refresh_token'));
  await expect.poll(token).toBeNull();
  // Listening starts before the reply is let go; otherwise it could pass unnoticed and the wait
  // would not end.
  const renewed = page.waitForResponse(/auth\/refresh/);
  reply.give();
  await renewed;
  await page.close(); // before the server has answered to the sign-out
  // If the late renewal had stored its new token, this start would find it and sign him in again.
  await next.open('/');
  await expect(next.button('Sign in')).toBeVisible();
});

test('a phone whose session has ended gets no more messages', async ({ app, server }) => {
  await app.signIn('tina');
  await expect.poll(() => server.connected('tina')).toBe(true);
  server.set({ expire: true, match: 'POST auth/refresh', answer: 401 });
  // The list needs the server, so opening it is what meets the expired token and the refused
  // renewal.
  await app.follow('/maintenance/work-order-list/execute');
  await expect(app.alert(/session has expired/)).toBeVisible();
  await expect.poll(() => server.connected('tina')).toBe(false);
});

/**
 * In each case `field` opens a choice, `choose` completes it, and `text` is what the row has to
 * show afterwards. The date is confirmed without picking a day, so the current year is expected. A
 * tick needs its own Save before it counts as chosen.
 */
const ended: [what: string, by: DemoUser, address: string, field: string, choose: (app: App) => Promise<void>, text: string][] = [
  [
    'a date',
    'martin',
    '/assets/register-lifecycle?asset_code=L1-FIL',
    'Warranty Date',
    (app) => app.button('Ok').click(),
    String(new Date().getFullYear()),
  ],
  ['a priority', 'martin', '/request/request-view/544', 'Priority · Required', (app) => app.row('Today').click(), 'Today'],
  ['an answer', 'tina', '/maintenance/permits/5', 'Anything that burns', (app) => app.row('Removed').click(), 'Removed'],
  [
    'a tick',
    'tina',
    '/maintenance/permits/5',
    'Measures taken',
    async (app) => {
      await app.row('Area fenced off').click();
      await app.button('Save').click();
    },
    'Area fenced off',
  ],
];
for (const [what, by, address, field, choose, text] of ended) {
  test(`${what} that is chosen as the session ends is found again after signing in, and goes out`, async ({ app, server }) => {
    server.set({ config: { 138: '1' } }); // who validates gives the priority
    // Emptied beforehand, so that the text found at the end can only come from the choice made in
    // the test.
    server.factory.assets.find(({ asset_code }) => asset_code === 'L1-FIL')!.asset_warranty_date = '';
    server.factory.requests[0].mr_priority_id = 0;
    await app.signIn(by, address);
    await app.row(field).click();
    // The choice is already open at this point, so its result is what runs into the ended session.
    server.set({ expire: true, match: 'POST auth/refresh', answer: 401 });
    await choose(app);
    await expect(app.alert(/session has expired/)).toBeVisible();
    // Refused attempts are in the log too, so only those with status 200 count. There must be
    // exactly one: none would mean a lost value, two a value sent twice.
    const patches = () => server.log.filter(({ call, status }) => call.startsWith('PATCH') && status === 200);
    server.set({ clear: true });
    await app.answer('Sign in', password);
    await expect(app.row(text)).toBeVisible();
    await app.button('back').click();
    await expect.poll(patches).toHaveLength(1);
    await app.open(address);
    await expect(app.row(text)).toBeVisible();
  });
}

// The wrong password stands for somebody who gives up and ends at the login page. The right one
// signs in whoever the stored login names, here martin, and leads to the first tab.
for (const [who, entered, next] of [
  ['nobody', 'wrong', 'Sign in'],
  ['somebody else', password, 'Home'],
] as const) {
  test(`when ${who} signs in again, nothing stays of what the former user had entered`, async ({ app, page, server }) => {
    await app.signIn('tom', '/purchase/requisition');
    await app.input('Description').fill('Like this one');
    await app.choose('Location', 'L2');
    const login = JSON.stringify({ username: 'martin' }); // has signed in last, in another tab
    // The function runs in the browser and cannot see the variables of the test, so the login is
    // handed over as an argument.
    await page.evaluate((login) => localStorage.setItem('CapacitorStorage.login', login), login);
    server.set({ match: 'POST purchase/requisitions', answer: 401, times: 1 });
    await app.button('Create').click();
    await app.answer('Sign in', entered);
    if (who === 'nobody') {
      await app.answer('Close');
      await app.answer('Ok');
    }
    await expect(app.top.getByText(next, { exact: true }).first()).toBeVisible();
    await expect(app.input('Description')).toHaveCount(0);
    // A new requisition is put first in the list, as the tests above show, so the first one tells
    // whether Tom's entry was sent under another name.
    expect(server.factory.requisitions[0].requisition_description).not.toBe('Like this one');
  });
}

test('he signs in again also while the app waits for what finds the session gone', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.finished)!;
  // The assignment yields the array itself, so `part` is the very object in the work order, and
  // the last line can watch it change.
  const [part] = (work.sp = [{ wo_spare_part_id: 900, sp_id: 3, sp: 'SP-1003', wo_sp_cond_ok: null, wo_sp_remarks: '' }]);
  await app.signIn('martin', `/lines/${WORK.finished}`);
  await app.button(/Check/).click();
  await app.input('Remarks').fill('Scratched');
  const reply = signal();
  // Going back saves the remark, and the page waits for the result. The 401 is held until then, so
  // the session is found gone in the middle of that wait.
  server.set({ match: 'PATCH', answer: 401, late: reply.given });
  await app.button('back').click();
  reply.give();
  await expect(app.alert(/session has expired/)).toBeVisible();
  server.set({ clear: true });
  await app.answer('Sign in', password);
  // The question must be gone after one sign-in, not asked again for the same refused call.
  await expect(app.alert(/session has expired/)).toHaveCount(0);
  await app.answer('Cancel'); // stays on the page
  await app.input('Remarks').fill('Scratched, too');
  await app.input('Remarks').blur();
  await expect.poll(() => part.wo_sp_remarks).toBe('Scratched, too');
});

test('whoever signs out is signed out, however soon he closes the app', async ({ app, page, server }) => {
  await app.signIn('tina', '/tabs/tab4');
  server.set({ match: 'POST auth/logout', answer: 'none', wait: 30_000 });
  await app.button('Log Out').click();
  await app.answer('OK');
  const kept = () => page.evaluate(() => localStorage.getItem('CapacitorStorage.mobile_refresh_token'));
  // The limit of 3 seconds is far below the 30 that the server waits, so the token has to be
  // removed without its answer.
  await expect.poll(kept, { timeout: 3000 }).toBeNull(); // the next start looks there
  await expect(app.button('Sign in')).toBeVisible();
});

test('the server hears that somebody has signed out, also when his line is slow', async ({ app, page, server }) => {
  await app.signIn('tina', '/tabs/tab4');
  await page.route('**/auth/logout*', async (route) => {
    // The call reaches the server 2.5 seconds late. It arrives only if the app lets it go on
    // instead of giving it up.
    await new Promise((resolve) => setTimeout(resolve, 2500));
    await route.continue();
  });
  await app.button('Log Out').click();
  await app.answer('OK');
  await expect(app.button('Sign in')).toBeVisible();
  // Until the call is in the log, `?.` gives undefined and the poll goes on.
  await expect.poll(() => server.log.find(({ call }) => call.startsWith('POST auth/logout'))?.status).toBe(200);
});
