/*
 * Drives the app's start in a browser: what loads first, the first run, signing in, and replacing
 * a forgotten password. The tests act through `app` and check two sides, the page that the user
 * sees and `server.log` with the calls that arrived. Rules given to `server.set` decide how calls
 * are answered, so a test that goes on after a forced failure clears them first. Sessions end here
 * by removing the refresh token from localStorage, which leaves the rest of the stored state for
 * the next load to show.
 */
import { startServer } from '../server/server';
import { rounds } from './rounds';
import { App, expect, password, test } from './support';

/**
 * Typed with a space behind it and expected in the request without it, while the spaces inside
 * stay.
 */
const phone = '+49 30 5550 103';

/**
 * Returns as soon as Enter is pressed, so the caller has to wait for the page, alert or toast it
 * expects. A `secret` of undefined also falls back to the usual password, which the table of
 * failures below relies on.
 */
async function signIn(app: App, name: string, secret = password) {
  await app.input(/Email/).fill(name);
  await app.input(/^Password/).fill(secret);
  await app.input(/^Password/).press('Enter');
}

// An init script runs before the page's own scripts on each load, so the mark is also there after
// a later `app.open`.
test.beforeEach(
  ({ page }) => page.addInitScript(() => sessionStorage.setItem('orb_started', '1')), // no cover over the first seconds
);

test('only scripts of the app itself run, and its styles load', async ({ app, page }) => {
  await app.open('/');
  await expect(app.button('Agree')).toBeVisible();
  await expect(page.locator('link[rel=stylesheet][media=all]')).toHaveCount(1);
  const strange = await page.evaluate(() => {
    const picture = new Image();
    // A handler given as an attribute is inline script, which a content security policy can
    // forbid. If it ran, `alt` would become "ran".
    picture.setAttribute('onerror', 'this.alt = "ran"');
    // Added after the attribute, so on the same event it is called after the inline handler. Once
    // the promise resolves, `alt` has its final value.
    const failed = new Promise((done) => picture.addEventListener('error', done));
    // Set last, when both handlers are in place. The address holds empty data and no image, so the
    // error comes without any request.
    picture.src = 'data:,';
    return failed.then(() => picture.alt);
  });
  expect(strange).toBe('');
});

test('over a slow line, the first page waits for few files', async ({ app, page, server }) => {
  await app.signIn('tina');
  const tab = app.top.locator('app-tiles').getByRole('button').first();
  await expect(tab).toBeVisible(); // the server's settings are kept
  // The result is a list of lists: `flat()` counts the files, the outer length counts the rounds
  // they came in.
  const home = await rounds(page, server.url, tab);
  expect(home.flat().length).toBeLessThanOrEqual(18);
  expect(home).toHaveLength(3);

  await page.evaluate(() => localStorage.removeItem('CapacitorStorage.mobile_refresh_token'));
  const login = await rounds(page, server.url, app.button('Sign in'));
  expect(login.flat().length).toBeLessThanOrEqual(18);
  expect(login).toHaveLength(3);
  // Neither page may pull in the other's chunk: "/login-" must not be among the files of the home
  // page, nor "/home-" among those of the login page.
  expect([home.join(), login.join()]).toEqual([expect.not.stringContaining('/login-'), expect.not.stringContaining('/home-')]);

  await page.evaluate(() => localStorage.clear()); // nobody has ever used the app here
  const first = await rounds(page, server.url, app.button('Agree'));
  expect(first.flat().length).toBeLessThanOrEqual(18);
  expect(first).toHaveLength(3);
});

test.describe('first run in Chinese', () => {
  test.use({ locale: 'zh-CN' });
  test('leads from the notice over the slides to the tabs, and shows neither again', async ({ app, page }) => {
    await app.open('/');
    await app.button('同意').click();
    await app.button('立即体验').click();
    await app.input(/邮箱/).fill('tina');
    await app.input(/^密码/).fill(password);
    await app.button('登录').click();
    await expect(page).toHaveURL(/tabs\/tab1/);
    // Ends the session but keeps everything else stored. The next start must therefore go straight
    // to the login form, with the name filled in, and not to the notice or the slides.
    await page.evaluate(() => localStorage.removeItem('CapacitorStorage.mobile_refresh_token'));
    await app.open('/');
    await expect(app.input(/邮箱/)).toHaveValue('tina');
  });
});

test.describe('signing in', () => {
  test.beforeEach(async ({ app, page }) => {
    // Without this the notice would be asked about first. It takes effect because the script is
    // added before the page is opened.
    await page.addInitScript(() => localStorage.setItem('CapacitorStorage.privacy_agreed', 'true'));
    await app.open('/login');
  });

  test('each failure says why, and is sent once', async ({ app, page, server }) => {
    // A missing `name` means tina and a missing `secret` the right password, so each case differs
    // from a good login in one thing.
    const cases: { name?: string; secret?: string; answer?: number | 'none'; alert?: RegExp; toast?: RegExp }[] = [
      { secret: 'Factory2', alert: /user name or the password is wrong/ },
      { name: 'lena', alert: /account is locked/ },
      { name: 'bert', alert: /from outside the company network/ },
      { answer: 500, alert: /server/i },
      { answer: 'none', toast: /not connected/ },
    ];
    for (const { name = 'tina', secret, answer, alert, toast } of cases) {
      // Empties the array in place, so the count below covers this attempt alone.
      server.log.length = 0;
      server.set(answer ? { match: 'POST login', answer } : { clear: true });
      await signIn(app, name, secret);
      if (toast) await expect(app.toast(toast)).toBeVisible();
      if (alert) {
        await expect(app.alert(alert)).toHaveCount(1);
        await app.answer(/OK|Close/i);
      }
      // The calls are counted once the loading overlay has gone, so that a repeat sent while it
      // was still showing is counted, too.
      await expect(page.locator('ion-loading')).toHaveCount(0);
      expect(server.log.filter(({ call }) => call === 'POST login')).toHaveLength(1);
    }
    // The last case left the server not answering, and the good login would fail as well.
    server.set({ clear: true });
    await signIn(app, 'tina');
    await expect(page).toHaveURL(/tabs\/tab1/);
  });

  test('whoever reads that it has failed is not signed in, and the next one is', async ({ app, page, server }) => {
    const fail = async () => {
      // The login call itself is answered. What fails is the loading of data after it, so the user
      // is halfway in when the toast appears.
      server.set({ match: 'GET admin/basic_data', answer: 'none' });
      await signIn(app, 'tina');
      await expect(app.toast(/not connected/).first()).toBeVisible();
      server.set({ clear: true });
    };
    await fail();
    // A fresh load must not find a session left over from the failed attempt.
    await app.open('/');
    await expect(app.button('Sign in')).toBeVisible();
    await fail();
    await signIn(app, 'martin');
    await expect(page).toHaveURL(/tabs\/tab1/);
    await app.open('/tabs/tab4');
    await app.button('Log Out').click();
    await app.answer('OK');
    // The form offers the name of the last one who got in, not tina's, whose attempt failed.
    await expect(app.input(/Email/)).toHaveValue('martin');
  });

  test('an empty field takes the focus; nothing is sent', async ({ app, server }) => {
    await app.button('Sign in').click();
    await expect(app.input(/Email/)).toBeFocused();
    await app.input(/Email/).fill('tina');
    await app.input(/Email/).press('Enter');
    await expect(app.input(/^Password/)).toBeFocused();
    expect(server.log.filter(({ call }) => call.startsWith('POST login'))).toEqual([]);
  });

  test('a phone remembers the password only when asked to', async ({ app, page }) => {
    // Capacitor reads this global when it starts and takes its name as the platform. The page
    // opened by `beforeEach` is too early for it, so it counts from the next `app.open` on. The
    // token also lies under another key here than in the browser tests above.
    await page.addInitScript(() => Object.assign(window, { CapacitorCustomPlatform: { name: 'phone', plugins: {} } }));
    const remember = app.top.getByRole('checkbox');
    // The second pass starts from what the first one left: the box is ticked, the dots are shown,
    // and the same click now unticks it.
    for (const [before, ticked, after] of [
      ['', true, '••••••••'],
      ['••••••••', false, ''],
    ] as const) {
      await app.open('/login');
      await expect(app.input(/^Password/)).toHaveAttribute('placeholder', before);
      await remember.click();
      await expect(remember).toBeChecked({ checked: ticked });
      await signIn(app, 'tina');
      await expect(page).toHaveURL(/tabs\/tab1/);
      await page.evaluate(() => localStorage.removeItem('capacitor-storage_mobile_refresh_token'));
      await app.open('/login');
      await expect(app.input(/Email/)).toHaveValue('tina');
      await expect(app.input(/^Password/)).toHaveAttribute('placeholder', after);
    }
    // Searches the whole storage as one text, whatever key a copy might lie under.
    expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(password);
  });

  test('nobody reads a remembered password, and no other server gets it', async ({ app, page }) => {
    await page.addInitScript(() => Object.assign(window, { CapacitorCustomPlatform: { name: 'phone', plugins: {} } }));
    await app.open('/login');
    await app.top.getByRole('checkbox').click();
    await signIn(app, 'tina');
    await expect(page).toHaveURL(/tabs\/tab1/);
    await page.evaluate(() => localStorage.removeItem('capacitor-storage_mobile_refresh_token'));
    await app.open('/login');
    const secret = app.input(/^Password/);
    // A remembered password shows only as dots in the placeholder. The value of the field stays
    // empty, so there is nothing in it to read.
    const isKnown = (known: boolean) => expect(secret).toHaveAttribute('placeholder', known ? '••••••••' : '');
    await isKnown(true);
    await expect(secret).toHaveValue('');
    await app.button('Server and language').click();
    await app.row('Server 1').click();
    await app.input('http://').fill('plant.example');
    await app.button('Valid').click();
    // The password belongs to one server. Choosing another hides it without deleting it, since
    // going back to localhost brings the dots back.
    await isKnown(false);
    await app.button('Server and language').click();
    await app.row('localhost').click();
    await app.button('Valid').click();
    await isKnown(true);
    await app.button('Sign in').click();
    await expect(page).toHaveURL(/tabs\/tab1/);

    await page.evaluate(() => localStorage.removeItem('capacitor-storage_mobile_refresh_token'));
    await app.open('/login');
    await isKnown(true);
    await app.input(/Email/).fill('martin');
    // Moves the focus out of the name field, and with it the page takes note that the name has
    // changed.
    await secret.focus();
    await isKnown(false);
    await expect(app.top.getByRole('checkbox')).not.toBeChecked();
    await app.button('Server and language').click();
    await app.row('Server 1').click();
    await app.button('Valid').click();
    await expect(app.input(/Email/)).toHaveValue('martin');
    await isKnown(false);
  });

  test('goes to the server that the user tested', async ({ app, page, server }) => {
    // A second server with a log of its own, so the two logs tell where the login went.
    const own = await startServer();
    await app.button('Server and language').click();
    await expect(app.button('Valid')).toBeVisible();
    const host = app.top.locator('ion-input input').first();
    await host.fill('https://localhost:1/');
    await app.top.getByRole('button', { name: 'Test' }).first().click();
    await expect(app.toast(/not connected/)).toBeVisible();
    // The slash and the space at the end must both be dropped before paths are added.
    await host.fill(`${own.url}/ `); // pasted whole
    await app.top.getByRole('button', { name: 'Test' }).first().click();
    await app.answer('Close');
    await signIn(app, 'tina');
    await expect(page).toHaveURL(/tabs\/tab1/);
    expect(own.log.map(({ call }) => call)).toContain('POST login');
    expect(server.log).toHaveLength(0);
    await own.close();
  });

  test('a forgotten password is replaced by a code sent to the phone', async ({ app, page }) => {
    await app.button('Forgot your password?').click();
    // The backslash is a character of the label itself.
    await app.input(/Email \\/).fill(`${phone} `); // as a phone's keyboard completes it
    await app.button('Submit').click();
    await expect(app.button(/Submit \(\d+\)/)).toBeDisabled();
    const confirm = app.button('Confirm');
    await app.input(/code/i).fill('654321');
    const [fresh, again] = [app.top.locator('input[name=password1]'), app.top.locator('input[name=password2]')];
    // One rule is broken at a time: "abcdef" has no digit, "abc12" has only five characters, and
    // "abcde1" and "abcde2" differ. The code is already filled in, so the button depends on the
    // passwords alone.
    for (const [first, second, valid] of [
      ['abcdef', 'abcdef', false],
      ['abc12', 'abc12', false],
      ['abcde1', 'abcde2', false],
      ['abcde1', 'abcde1', true],
    ] as const) {
      await fresh.fill(first);
      await again.fill(second);
      await (valid ? expect(confirm).toBeEnabled() : expect(confirm).toBeDisabled());
    }
    // Waiting begins before the click, or the request could be over before anyone listens.
    const sent = page.waitForRequest(/password_reset/);
    await confirm.click();
    expect((await sent).postDataJSON()).toMatchObject({ account: phone });
    await expect(app.alert(/code is wrong/)).toBeVisible();
    await app.answer('Close');
    await app.input(/code/i).fill('123456');
    await confirm.click();
    await app.button('OK').click();
    await signIn(app, 'tina', 'abcde1');
    await expect(page).toHaveURL(/tabs\/tab1/);
  });

  test('a forgotten password is replaced by a link, mailed or opened', async ({ app, page, server }) => {
    const ask = async () => {
      await app.open('/login');
      await app.button('Forgot your password?').click();
      await app.input(/Email \\/).fill('tina.brandt@factory.example');
      await app.button('Submit').click();
    };
    await ask();
    await expect(app.top.getByText(/sent you an email/)).toBeVisible();
    // Replaces the server's own answer, which sends a mail, by one that hands out a link for the
    // page to offer.
    server.set({ match: 'POST password_lost', answer: 200, body: { data: { otp_sent: false, link: '/reset?key=1' } } });
    await ask();
    const opened = page.waitForEvent('popup');
    await app.button(/new password/i).click();
    // The link comes without a host. It is completed with the server's address, and the language
    // is joined with "&" because a query is already there.
    expect((await opened).url()).toBe(`${server.url}/reset?key=1&lg=en`);
    expect(await (await opened).evaluate(() => window.opener === null)).toBe(true); // it can't steer the app
  });
});
