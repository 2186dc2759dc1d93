/*
 * Drives the home and maintenance tabs, the search, the scanner and the personal settings in a
 * browser, signed in as different demo users. Two tables feed the checks: one gives a test per
 * row, the other is run through inside a single test. Many expected numbers are computed from
 * server.factory, the records behind the server's answers, so they follow the data. Where a fixed,
 * refused or late answer is needed, server.set arranges it before the page asks, and server.log
 * shows which calls were made.
 */
import type { Row } from '../server/rows';
import type { DemoUser } from './support';
import { expect, password, signal, test } from './support';

/**
 * Each row becomes a test of its own. The counters go unescaped into a regular expression, and the
 * records must give each of them a number above zero.
 */
const boards: { user: DemoUser; path?: string; section: string; counters: string[] }[] = [
  { user: 'rosa', section: 'List', counters: ['Created', 'On going', 'To Confirm'] },
  {
    user: 'martin',
    section: 'Certificates / Permits',
    counters: ['Open Requests', 'Work Orders Delayed', '待办工单', 'To Valid', 'To Renew'],
  },
  {
    user: 'tina',
    section: 'Monthly Metrics',
    counters: ['Work Orders Delayed', 'Your Work Orders For Today', 'Work Orders For Coming 5 days'],
  },
  { user: 'sven', section: 'Work to be done', counters: ['Planned Transactions', 'Spare Parts Shortage', 'Spare Parts To Purchase'] },
  { user: 'martin', path: '/tabs/tab3', section: 'Stock', counters: ['Spare Parts To Purchase', 'Spare Parts Shortage'] },
];
for (const { user, path = '/tabs', section, counters } of boards) {
  test(`${user} sees the numbers of the role on ${path}, and the records behind them`, async ({ app, page }) => {
    await app.signIn(user, path);
    await expect(app.top.getByRole('heading', { name: section })).toBeVisible();
    for (const counter of counters) {
      // A tile's text starts with its number and the name follows, so "12 Open Requests" is
      // matched from the start and gives 12.
      const tile = app.button(new RegExp(`^\\d+ .*${counter}`));
      const number = Number((await tile.innerText()).match(/\d+/)![0]);
      expect(number).toBeGreaterThan(0);
      await tile.click();
      await expect(app.top.locator('ion-title')).toContainText(counter);
      // A counter of 45 expects 30 rows, one of 12 expects 12.
      await expect(app.top.locator('ion-item')).toHaveCount(Math.min(number, 30)); // the first page
      const first = app.top.locator('ion-item').first();
      await expect(first).toContainText(/\w/); // not one of the rows that stand there while it is read
      // The first word of the row is taken as the record's code. The path is decoded before the
      // comparison, because a code may hold characters that an address escapes.
      const [code] = (await first.innerText()).split(' ');
      await first.click();
      await expect(page).toHaveURL((address) => decodeURIComponent(address.pathname).endsWith(`/${code}`));
      // Two steps lead back, from the record to the list and from there to the board. The title is
      // awaited in between, so that the second step does not start before the first has arrived.
      await page.goBack();
      await expect(app.top.locator('ion-title')).toContainText(counter);
      await page.goBack();
    }
  });
}

test('a list of the board that tells no page size is whole', async ({ app, server }) => {
  // 42 is more than the 30 rows of a first page, so a list cut at that size would fail the count
  // below.
  const items = Array.from({ length: 42 }, (_, i) => ({ mr_id: i + 1, mr_name: 'Leaks' }));
  server.set({ match: 'GET home/requests', answer: 200, body: { data: { items } } });
  await app.signIn('martin', '/homepage-modal?p=requests%3Ftype%3Dopen_request');
  await app.top.locator('ion-item').last().scrollIntoViewIfNeeded();
  await expect(app.top.getByText('last result')).toBeVisible();
  await expect(app.top.locator('ion-item')).toHaveCount(42);
});

test('a pull that brings nothing new says why', async ({ app, page, server }) => {
  /** A pull that is drawn too fast for the browser is drawn again. */
  const pull = () =>
    expect(async () => {
      // The mouse travels 400 pixels down in ten moves, since a single jump would give the page
      // just one move to follow. If the alert is not there within two seconds, toPass repeats the
      // whole gesture.
      await page.mouse.move(200, 350);
      await page.mouse.down();
      await page.mouse.move(200, 750, { steps: 10 });
      await page.mouse.up();
      await expect(app.alert('being counted')).toBeVisible({ timeout: 2000 });
    }).toPass();
  const refusal = { match: 'GET home/', answer: 412, body: { message: 'The board is being counted.' } };
  await app.signIn('sven');
  await app.button(/Spare Parts Shortage/).click();
  // The list has to be there before the refusal is set. Otherwise its first reading would be
  // refused, and the alert would prove nothing about the pull.
  await expect(app.row(/Planned Quantity: 2/)).toBeVisible();
  server.set(refusal);
  await pull();
  server.reset();

  await app.signIn('martin', '/tabs/tab1');
  await expect(app.button(/Open Requests/)).toBeVisible();
  server.set(refusal);
  await pull();
  // The alert is closed because the next step looks for the same words, and one left open would
  // pass for a new one.
  await app.alert('being counted').getByRole('button').click();

  await app.open('/homepage-search-modal');
  await app.top.getByRole('searchbox').fill('L1');
  // Typing already asks the server and is refused too. That alert is closed first, so the next one
  // must come from the pull.
  await app.alert('being counted').getByRole('button').click();
  await pull();
  await expect(app.alert('being counted')).toBeVisible();
});

/** Levels by user right, workflow grants, and what is allowed on the pages of work orders. */
interface Access {
  /**
   * The key is the number p of a right and the value its level. A right that is not named gets
   * level 0.
   */
  rights?: Record<number, number>;
  grants?: number[];
  steps?: Record<number, number[]>;
}
/**
 * Tiles, types and tabs are compared as whole lists, so one too many, one missing or a changed
 * order fails. Without types no segment button may show, while tabs are not checked where they are
 * left out.
 */
const offers: { access: Access; path?: string; tabs?: string[]; types?: string[]; tiles: string[] }[] = [
  { access: {}, tabs: ['Home', 'Me'], tiles: ['To Confirm'] },
  { access: { rights: { 1: 1 } }, tabs: ['Home', 'Maintenance', 'Me'], tiles: ['Declined Request', 'To Confirm'] },
  {
    access: { rights: { 1: 2 }, grants: [1, 15, 35] },
    tiles: ['Create Request', 'My Requests', 'All Requests', 'To prevalid', 'Requests To Valid', 'Declined Request', 'To Confirm'],
  },
  {
    access: { rights: { 2: 1, 9: 1 }, steps: { 2: [5, 16] } },
    types: ['工单'],
    tiles: ['Create Work Order', 'I Created', 'All Work Orders', 'To Confirm', 'History'],
  },
  {
    access: { rights: { 14: 1, 49: 1, 248: 1, 250: 1 }, grants: [5, 15], steps: { 2: [100, 101], 250: [5] } },
    tabs: ['Home', 'Maintenance', 'Stock', 'Me'],
    types: ['事项管理', '改善管理'],
    tiles: ['我执行的改善', '我负责的改善', '需确认的改善', 'Work Permits'],
  },
  {
    access: { rights: { 1: 2, 13: 1, 14: 1 }, grants: [5], steps: { 2: [5] } },
    path: '/tabs/tab1',
    tiles: ['Create Request', 'Create Work Order', 'Spare Parts', 'Parameters', 'More'],
  },
  { access: { rights: { 13: 1, 14: 1, 18: 1 } }, path: '/menu1', tiles: ['Parameters', 'Spare Parts', 'Returns'] },
  { access: { rights: { 13: 1, 14: 1, 18: 1 } }, path: '/tabs/tab3', tiles: ['Spare Parts', 'Returns'] },
];
test('rights and grants decide which tabs, types of work orders and tiles are offered', async ({ app, page, server }) => {
  const session = server.factory.people.find(({ login }) => login === 'tina')!.session!;
  // Keeps the full list of rights as the pattern for each row of the table, since the session's
  // own list is replaced on every turn.
  const pages = session['user_rights'];
  session['homepage'] = 9; // without a board
  const named = (names: string[]) => names.map((name) => new RegExp(name)); // the meaning of a Chinese one stands behind it
  for (const { access, path = '/tabs/tab2', tabs, types = [], tiles } of offers) {
    const { rights = {}, grants = [], steps = {} } = access;
    // Rights, grants and steps are all set anew on each turn, so nothing granted by one row
    // carries over into the next. They are in place before the sign-in that is to show them.
    session['user_rights'] = pages.map((right: { p: number }) => ({ ...right, u: rights[right.p] ?? 0 }));
    session['workflows'] = grants.map((i) => ({ i, v: 1 }));
    // One entry per page and step: { 2: [5, 16] } becomes page 2 with step 5 and page 2 with step
    // 16. The page number is turned back from text, as object keys are strings.
    session['jsWorflows'] = Object.entries(steps).flatMap(([page, allowed]) =>
      allowed.map((valid_id) => ({ page_id: Number(page), valid_id })),
    );
    await app.signIn('tina', path);
    await expect(app.top.locator('app-tiles .label')).toHaveText(named(tiles));
    await expect(app.top.locator('ion-segment-button')).toHaveText(named(types));
    if (tabs) await expect(page.locator('ion-tab-button')).toHaveText(tabs);
    await expect(app.row('All Work Orders')).toBeHidden(); // the home tab counts them for who may see them
  }
});

test('the tabs are reached by keyboard', async ({ app, page }) => {
  await app.signIn('martin', '/tabs/tab1');
  const stock = page.locator('ion-tab-button', { hasText: 'Stock' });
  await expect(stock).toBeVisible();
  await expect(async () => {
    await page.keyboard.press('Shift+Tab'); // from the end
    // The wait is short on purpose: if the focus is elsewhere, the loop goes on to the next key
    // press, which moves it one element further back.
    await expect(stock).toBeFocused({ timeout: 100 });
  }).toPass({ timeout: 5000 });
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/tab3$/);
  await page.goBack();
  await expect(page).toHaveURL(/tab1$/);
});

test('no long word breaks without a hyphen', async ({ app, page }) => {
  await app.signIn('martin');
  for (const lang of ['es', 'fr']) {
    // The value is stored as JSON, with its quotes, under the prefix that Capacitor gives its keys
    // in a browser. The page opened next picks it up.
    await page.evaluate((lang) => localStorage.setItem('CapacitorStorage.lang', JSON.stringify(lang)), lang);
    for (const path of ['/tabs/tab1', '/menu1']) {
      await app.open(path);
      const labels = app.top.locator('app-tiles .label');
      // evaluateAll does not wait and would accept an empty page. A tenth label in sight shows
      // that the tiles are drawn.
      await expect(labels.nth(9)).toBeVisible();
      const tooLong = await labels.evaluateAll((all) =>
        all.flatMap((label) => {
          // Without the emergency break, a word that finds no hyphen runs over the edge, and
          // scrollWidth exceeds clientWidth. Labels that fit yield an empty array, which flatMap
          // drops, so a failure lists the texts that are too long.
          (label as HTMLElement).style.overflowWrap = 'normal';
          return label.scrollWidth > label.clientWidth ? label.textContent : [];
        }),
      );
      expect(tooLong).toEqual([]);
    }
  }
});

test('each tile of the maintenance tab leads to the list that it names', async ({ app, page, server }) => {
  const { requests, workOrders } = server.factory;
  // Gives the signed-in user, number 2 here, a request to find under his own. This must come
  // before the table below, whose filters read the status: with 1, the request no longer counts
  // among those with status 0.
  Object.assign(requests[0], { mr_status: 1, mr_requester_id: 2 });
  const open = (ur: number) => workOrders.filter((wo) => wo.ur === ur && wo.wo_status < 6);
  // Puts the user on each open order of kind 2 that does not name him yet. The check beforehand
  // avoids a double entry.
  for (const { employees } of open(2)) if (!employees.some(({ employee_id }: Row) => employee_id === 2)) employees.push({ employee_id: 2 });
  // The last column holds the records that a tile should count, of which just the length is used.
  // An empty type stands for the list without a restriction.
  const tiles: [tile: string, type: string, waiting: Row[]][] = [
    ['My Requests', 'my_mr', [requests[0]]],
    ['All Requests', '', requests],
    ['To prevalid', 'to_preval', requests.filter(({ mr_status }) => mr_status === 0)],
    ['Requests To Valid', 'to_val', requests.filter(({ mr_status }) => mr_status < 6)],
    ['I Created', 'i_created', open(2).filter(({ wo_creator_id }) => wo_creator_id === 2)],
    ['To Execute', 'execute', open(2).filter(({ employees }) => employees.some(({ employee_id }: Row) => employee_id === 2))],
    ['I am responsible', 'responsible', open(2).filter(({ wo_responsible_id }) => wo_responsible_id === 2)],
    ['To Confirm', 'confirm', workOrders.filter(({ ur, wo_status }) => ur === 2 && wo_status === 6)],
  ];
  await app.signIn('martin', '/tabs/tab2');
  for (const [tile, type, { length }] of tiles) {
    // The number ends the tile's text and needs a non-digit before it, so 15 does not pass for 5.
    // Where nothing waits, no number is checked.
    if (length) await expect(app.button(new RegExp(`^${tile}`))).toContainText(new RegExp(`\\D${length}$`));
    await app.button(new RegExp(`^${tile}`)).click();
    await expect(app.top.locator('ion-title')).toHaveText(tile);
    const lists = () => server.log.filter(({ call }) => call.includes('page_type=')); // its pictures are read as well
    // The closing & matters for the empty type: "page_type=&" is not found in a call that names
    // one.
    await expect.poll(() => lists().at(-1)?.call).toContain(`page_type=${type}&`);
    await page.goBack();
  }
  await app.top.locator('ion-segment-button', { hasText: '公共管理' }).click();
  await app.button(/^Create Work Order/).click();
  await expect(page).toHaveURL(/work-order-create\?wo_type=wo_public$/);
  await page.goBack();
  await app.top.locator('ion-segment-button', { hasText: '改善管理' }).click();
  // Counts kind 248 up to status 7, a wider range than the limit of 6 used for the tiles above.
  await expect(app.button(/^所有改善工单/)).toContainText(
    new RegExp(`\\D${workOrders.filter((wo) => wo.ur === 248 && wo.wo_status < 8).length}$`),
  );
});

test('work that goes on stands above the tiles, opens, and goes when it is finished', async ({ app, page, server }) => {
  await app.signIn('tina', '/tabs/tab2');
  const cards = app.top.locator('.slider button');
  // The card's text begins with the id of the order, which must also end the address.
  const [wo_id] = (await cards.first().innerText()).split(' ');
  await cards.first().click();
  await expect(page).toHaveURL(new RegExp(`work-order-execute/${wo_id}$`));
  // Set before going back, so that the tab finds no current work when it reads its indicators
  // again.
  server.set({ match: 'GET admin/employees_indicators', answer: 200, body: { data: { indicators: { wo_on_items: null } } } });
  await page.goBack();
  // A page not yet drawn has no cards either. This tile shows that the tab is there before their
  // absence is checked.
  await expect(app.button(/^To Confirm/)).toBeVisible();
  await expect(cards).toHaveCount(0);
});

test('what waits for an approval is counted, and opens', async ({ app, page, server }) => {
  const { approvals } = server.factory;
  await app.signIn('martin');
  await expect(app.row('OA审批')).toContainText(String(approvals.length));
  await app.row('OA审批').click();
  for (const { record_code } of approvals) {
    await app.row(record_code).click();
    // The whole address is decoded and compared, not just the path, so the code may also stand in
    // the query.
    await expect(page).toHaveURL((address) => decodeURIComponent(address.href).endsWith(record_code));
    await page.goBack();
  }
  const { record_code } = approvals.find(({ type }) => type === 'pur_requisition')!;
  await app.row(record_code).click();
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6');
  await app.back();
  // Another entry has to be visible first, as the approved one would be missing from a list still
  // loading, too.
  await expect(app.row('Purchase Order')).toBeVisible();
  await expect(app.row(record_code)).toBeHidden();
});

test('the counters change while the maintenance tab is open, and rest while it is not', async ({ app, page, server }) => {
  // The clock is replaced before the app starts, so that the timers it sets obey fastForward.
  await page.clock.install();
  await app.signIn('martin', '/tabs/tab2');
  const confirm = app.button(/^To Confirm/);
  await expect(confirm).toContainText(/\d/);
  const before = Number((await confirm.innerText()).match(/\d+/)![0]);
  const reads = () => server.log.filter(({ call }) => call.startsWith('GET admin/employees_indicators')).length;

  // Changes an order behind the page's back: moving one of kind 2 from status 5 to 6 adds one to
  // what waits for confirmation.
  server.factory.workOrders.find((wo) => wo['wo_status'] === 5 && wo['ur'] === 2)!['wo_status'] = 6;
  await page.clock.fastForward(21_000);
  await expect(confirm).toContainText(String(before + 1));

  await app.button(/^All Requests/).click();
  await expect(app.top.getByRole('listitem').first()).toBeVisible(); // the tab has been left
  // The count is taken once the list stands in place of the tab. A minute on the clock must then
  // add no reading of the indicators.
  const read = reads();
  await page.clock.fastForward(60_000);
  expect(reads()).toBe(read);
});

test('a number on the home tab follows what was done behind it', async ({ app, page, server }) => {
  await app.signIn('martin');
  await expect(app.row('All Work Orders')).toContainText(
    String(server.factory.workOrders.filter((wo) => wo.ur === 2 && wo.wo_status < 8).length),
  );
  const open = app.button(/^\d+ .*Open Requests/);
  // parseInt stops at the first character that is no digit, so "7 Open Requests" gives 7, and 6 is
  // expected after the validation.
  const before = parseInt(await open.innerText());
  await open.click();
  await expect(app.top.locator('ion-title')).toHaveText('Open Requests');
  await app.top.locator('ion-item').first().click();
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Validated');
  await app.back();
  await expect(app.top.locator('ion-title')).toHaveText('Open Requests');
  await app.back();
  await expect(page).toHaveURL(/tab1/);
  await expect(open).toContainText(String(before - 1));
});

test('a board that could not be read at the start shows once the network is back', async ({ app, page, server }) => {
  // This call gets no answer at all, which the app reports as not being connected. The rule must
  // be cleared before the board can be read.
  server.set({ match: 'GET home/_technician', answer: 'none' });
  await app.signIn('tina');
  await expect(app.toast('not connected').first()).toBeVisible();
  server.set({ clear: true });
  // Leaving the tab and returning is what brings the board here; the page is not reloaded.
  await page.locator('ion-tab-button', { hasText: 'Maintenance' }).click();
  await expect(page).toHaveURL(/tab2/);
  await page.locator('ion-tab-button', { hasText: 'Home' }).click();
  await expect(app.top.getByRole('heading', { name: 'Monthly Metrics' })).toBeVisible();
});

test('a search leads to the record, by typing, by scan and by what was found before', async ({ app, page, server }) => {
  await app.signIn('tina');
  await app.button('Search').click();
  // Builds a call exactly as it is logged. In the query a space becomes + and & becomes %26, so
  // "Wash & dry" stays one search text.
  const question = (q: string) => `GET home/search_mobile?p=1&itemsPerPage=30&q=${q}`;
  const calls = () => server.log.map(({ call }) => call);
  await app.top.getByRole('searchbox').fill('Wash & dry');
  await expect.poll(calls).toContain(question('Wash+%26+dry'));
  // Holds back the answer to the first search until the second has been shown. Once the late
  // answer is through, the row must still lead to L2-LAB; had it replaced the newer result, the
  // address would be that of L1-LAB.
  const former = signal();
  server.set({ match: question('L1-LAB'), wait: former.given });
  await app.top.getByRole('searchbox').fill('L1-LAB');
  await expect.poll(calls).toContain(question('L1-LAB'));
  await app.top.getByRole('searchbox').fill('L2-LAB');
  await expect(app.row('Labeller L2')).toBeVisible();
  former.give();
  await expect.poll(() => server.log.find(({ call }) => call === question('L1-LAB'))!.status).toBe(200);
  await app.row('Labeller').click();
  await expect(page).toHaveURL(/\/assets\/register\/L2-LAB$/);

  await page.goBack();
  await app.top.getByRole('searchbox').fill('');
  await expect(app.top.getByRole('heading', { name: 'History' })).toBeVisible();
  await app.row('Labeller L2').click();
  await expect(page).toHaveURL(/\/assets\/register\/L2-LAB$/);
  // JavaScript lists keys that look like whole numbers first, so 1074 is searched before SP-1003.
  // Each turn starts on a record page and goes back to the search.
  for (const [code, address] of Object.entries({ 'SP-1003': '/stock/spare-part', '1074': '/maintenance/work-order-execute' })) {
    await page.goBack();
    await app.top.getByRole('searchbox').fill(code);
    await app.row(code).click();
    await expect(page).toHaveURL(new RegExp(`${address}/${code}$`));
  }
  await app.signIn('martin', '/homepage-search-modal'); // on the same phone
  await expect(app.top.getByRole('searchbox')).toBeFocused();
  await expect(app.row('Labeller L2')).toBeHidden();

  await app.open('/tabs/tab1');
  await app.button(/^Scan$/).click();
  // The code is typed into a prompt, which takes the place of the camera here.
  await app.answer('OK', 'AHU-1');
  await app.row('Air handling unit').click();
  await expect(page).toHaveURL(/AHU-1$/);

  const history = app.top.getByRole('heading', { name: 'History' });
  await app.open('/homepage-search-modal');
  await expect(history).toBeVisible();
  await app.button('Delete').click();
  await app.answer('OK');
  await page.reload();
  // The focused search box shows that the page is ready. Without this wait, the missing heading
  // could simply be one not drawn yet.
  await expect(app.top.getByRole('searchbox')).toBeFocused();
  await expect(history).toBeHidden();
});

test('a search ends with the page that the server has not filled, however many kinds are found', async ({ app, server }) => {
  // Three kinds with 12 hits each make 36 rows. That is more than a page of 30 in total, yet no
  // kind fills one, so a second call would be a mistake.
  const hits = Array.from({ length: 12 }, (_, i) => ({ code: `P-${i}`, name: 'Pump' }));
  const body = { data: { sp: hits, assets: hits, parameters: hits, wo: [], pageIndex: 1, rowCount: 12 } };
  server.set({ match: 'GET home/search_mobile', answer: 200, body });
  await app.signIn('tina', '/homepage-search-modal');
  await app.top.getByRole('searchbox').fill('Pump');
  await app.top.getByText('last result').scrollIntoViewIfNeeded();
  await expect(app.top.locator('ion-item')).toHaveCount(36);
  expect(server.log.filter(({ call }) => call.startsWith('GET home/search_mobile'))).toHaveLength(1);
});

test('a scanned address opens; only the own server learns the token', async ({ app, page, server }) => {
  // Runs before the app's own scripts on each page load and replaces window.open with a list. The
  // list starts empty with every load, so its first entry is the address of the current turn.
  await page.addInitScript(() => {
    const opened: string[] = [];
    Object.assign(window, { opened, open: (address: string) => void opened.push(address) });
  });
  await app.signIn('tina');
  // The foreign address carries the own server's address in its query, so looking for that text
  // anywhere would take it for the own one.
  const elsewhere = `https://elsewhere.example/?from=${server.url}`;
  for (const [scanned, opened] of [
    [`${server.url}/label?id=7#top`, /\/label\?id=7&token=[\w-]{36}#top$/],
    [elsewhere, new RegExp(`^${elsewhere.replace('?', '\\?')}$`)],
  ] as const) {
    await app.open('/tabs/tab1');
    await app.button(/^Scan$/).click();
    await app.answer('OK', scanned);
    await expect.poll(() => page.evaluate(() => (window as unknown as { opened: string[] }).opened[0])).toMatch(opened);
  }
});

test('language, scanner and dark mode hold after a restart', async ({ app, page }) => {
  await app.signIn('tina', '/tabs/tab4');
  await app.top.getByRole('switch').click();
  await app.row('Use flash scanner').locator('ion-select').click();
  await page.getByRole('radio', { name: 'Urovo' }).click();
  await app.answer('OK');
  await app.row('Language').click();
  await app.row('简体中文').click();
  await expect(app.row('语言')).toBeVisible();
  await page.reload();
  await expect(app.row('语言')).toBeVisible();
  // The value of the select is compared, as it does not depend on the language chosen just before.
  await expect(app.top.locator('ion-select')).toHaveJSProperty('value', 'urovo');
  await expect(page.locator('body')).toHaveClass(/dark/);
});

test('the home tab tells the news, and who has to change his password soon', async ({ app, server }) => {
  const warning = app.row('Your password will be expired');
  // The two values stand on either side of the limit: with 7 days left there is no warning, with 6
  // there is. The smaller one comes last, since the checks after the loop use its page.
  for (const validity of [7, 6]) {
    const body = { data: {}, employee: { password: { validity } } };
    server.set({ match: 'GET home/_technician', answer: 200, body });
    await app.signIn('tina');
    // The board comes with the same answer as the validity, so once it shows, a hidden warning
    // means that none was given.
    await expect(app.top.getByRole('heading', { name: 'Monthly Metrics' })).toBeVisible();
    if (validity > 6) await expect(warning).toBeHidden();
  }
  await expect(warning).toContainText('in 6 days');
  await expect(app.top.getByText('Line 3 stands still on Friday')).toBeVisible();
  await app.button('Change').click();
  await expect(app.input('Old Password')).toBeVisible();
});

test('the password is changed by two texts that only the server can open', async ({ app, server }) => {
  await app.signIn('tina', '/tabs/tab4');
  await app.row('Password').click();
  const change = async (old: string, next: string) => {
    await app.input('Old Password').fill(old);
    await app.input('New Password').fill(next);
    await app.input('Enter again').fill(next);
    await app.button('Save').click();
  };
  await change('Wrong1234', 'Bottling2');
  await expect(app.top.getByRole('alert')).toHaveText('Sorry, the old password is incorrect');
  // The old password is filled in last, so the comparison has to run when that field changes, and
  // not just when the new one does.
  await app.input('New Password').fill(password);
  await app.input('Enter again').fill(password);
  await app.input('Old Password').fill(password);
  await expect(app.button('Save')).toBeDisabled(); // it is the old one
  await change(password, 'Bottling2');
  await expect(app.top).toContainText('Submitted successfully');
  const sent = server.log.find(({ call }) => call.startsWith('PUT admin/employees/'))!;
  expect(JSON.stringify(sent.body)).not.toContain('Wrong');
  // The server now holds the new password in readable form, which shows that it could open the
  // text it was sent.
  expect(server.factory.people.find(({ login }) => login === 'tina')!.password).toBe('Bottling2');
});

test('favourites change when they are saved, not before', async ({ app, page }) => {
  await app.signIn('martin', '/edit-menu');
  // All 14 places are taken, so the addition is refused. Taking out Tools leaves 13 and makes
  // room, but the page is then left without saving.
  await app.button('Suppliers').click();
  await app.alert('14').getByRole('button').click(); // there are as many already
  await app.button('Tools').click();
  await app.button('Suppliers').click();
  await app.open('/tabs/tab1');
  await expect(app.button('Tools')).toBeVisible();

  await app.open('/edit-menu');
  await app.button('Tools').click();
  await app.button('Suppliers').click();
  await app.button('Save').click();
  await expect(page).toHaveURL(/tab1/);
  await expect(app.button('Suppliers')).toBeVisible();
  await expect(app.button('Tools')).toBeHidden();
});

test('a dialog answers at its own address too, and leads to the tabs when it closes', async ({ app, page }) => {
  // Opened by address, these dialogs have no page beneath them to return to, so a choice must end
  // on the tabs.
  for (const [path, choice] of [
    ['/modal-moulds-search', 'Blow mould'],
    ['/wo-status-modal', 'On hold'],
  ]) {
    await app.signIn('martin', path);
    await app.row(choice).click();
    await expect(page).toHaveURL(/tabs/);
  }
  await app.open('/home');
  await expect(page).toHaveURL(/tabs/);
  await app.open('/homepage-modal'); // a list of which kind?
  await expect(app.top).toContainText('no results');
});
