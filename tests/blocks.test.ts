/*
 * Exercises the parts that pages are built from: covers, pickers, forms, the signature pad and
 * charts. Many of the tests use the /blocks page, where the row that opens a picker afterwards
 * shows what was chosen. What a picker asks for is read from the last call in `server.log`, and
 * what it offers from the rows on the page. Charts and signatures have no text to look for, so
 * `drawn` judges them by their pixels.
 */
import { Page } from '@playwright/test';
import { expect, test } from './support';

/** Those canvases on which something is drawn. */
const drawn = (page: Page) =>
  page.locator('canvas').evaluateAll((all) =>
    (all as HTMLCanvasElement[]).map((canvas) => {
      // Four bytes per pixel are read as one number, so the set holds the different colours. A
      // blank canvas yields 1, and only more than 10 counts as drawn, which a plain background
      // doesn't reach.
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
      return new Set(new Uint32Array(data.buffer)).size > 10;
    }),
  );

test('a cover goes with the page whose call it covers', async ({ app, page, server }) => {
  await app.signIn('martin', '/reports/report-customized-list');
  await expect(app.row('Work of the year')).toBeVisible();
  server.set({ match: 'GET reports', answer: 'none', wait: 30_000 });
  await app.row('Work of the year').click();
  await expect(page.locator('ion-loading')).toBeVisible();
  await page.goBack();
  // The limit of one second is far below the 30 seconds for which the reply is held, so the cover
  // must go because the page was left and not because the call ended.
  await expect(page.locator('ion-loading')).toHaveCount(0, { timeout: 1000 });
  server.set({ clear: true });
  await app.row('Meetings').click();
  await app.row('Monday meeting').click(); // its own call isn't taken for a second tap
  await expect(app.top.locator('canvas, table').first()).toBeVisible();
});

test('an asset is found in the structure', async ({ app }) => {
  await app.signIn('martin', '/blocks');
  // The blank after the word keeps the row assetCategory from matching.
  await app.row(/^\s*asset /).click();
  await app.top.getByText('Structure').click();
  await expect(app.row('H1 Filling hall')).toBeVisible();
  await expect(app.row('L1 Line 1')).toBeHidden();
  await app.row('H1 Filling hall').click();
  await expect(app.row('L1 Line 1')).toBeVisible();
  await app.row('H1 Filling hall').click();
  await expect(app.row('L1 Line 1')).toBeHidden();
  // The taps before have opened and closed the hall, so a third leaves it open for the steps that
  // follow.
  await app.row('H1 Filling hall').click();

  await app.row('L1 Line 1').getByRole('button', { name: 'Assets', exact: true }).click();
  await expect(app.row('L1-FIL Filler L1')).toBeVisible();
  await expect(app.row('L2-FIL')).toBeHidden();
  await app.row('L1 Line 1').getByRole('button', { name: 'Structure', exact: true }).click();
  await app.row('L2 Line 2').getByRole('button', { name: 'Assets', exact: true }).click();
  await app.row('L2-FIL Filler L2').click();
  // The row shows the chosen record as JSON, so its code proves which asset was picked.
  await expect(app.row(/^\s*asset /)).toContainText('"code":"L2-FIL"');

  await app.open('/assets/register-list');
  await app.narrow('Locations', 'H1 Filling hall', 'L1-DEP');
});

test('who has seen all of a list is not sent to search for more', async ({ app, server }) => {
  const answer = (match: string, items: object[]) => server.set({ match, answer: 200, body: { data: { items } } });
  // Rows carry the keys of several lists, and `row` is spread last so that its fields win.
  // `many(60, inside)` keeps the ids 0 to 59, which leaves 100 free for the hall above them.
  const many = (length: number, row: object) =>
    Array.from({ length }, (_, i) => ({ sp_category_id: i, category: `C-${i}`, id: i, ...row }));
  const end = app.top.locator('.orb-end');
  answer('GET admin/sp_categories', many(20, {}));
  answer('GET admin/asset_categories', many(20, {}));
  await app.signIn('martin', '/blocks');
  await app.row(/^\s*assetCategory/).click(); // of these the server gives the first ones
  await expect(end).toHaveText('Search to find more');
  await app.button('Close').click();
  // This list got the same 20 rows as the one before, yet it ends differently: the number of rows
  // alone doesn't decide the text.
  await app.row(/^\s*partCategory/).click();
  await expect(end).toHaveText('The last result has been reached');
  await app.button('Close').click();

  const node = { level: 2, lft: 1, rgt: 99, code: 'H', name: 'Hall' };
  const inside = { level: 3, lft: 2, rgt: 3, has_children: 0, code: 'L', name: 'Line' };
  answer('GET assets/structure_lazy/0', [{ ...node, id: 100, has_children: 1 }]);
  // A branch of 60 lines is longer than the lists above, and still the end is announced, as the
  // branch came whole.
  answer('GET assets/structure_lazy/100', many(60, inside));
  await app.row(/^\s*asset /).click();
  await app.top.getByText('Structure').click();
  await app.row('H Hall').click();
  await expect(app.row('L Line')).toBeVisible();
  await expect(end).toHaveText('The last result has been reached');
});

test('people from two pages of the list are chosen together, and stay chosen during a search', async ({ app, server }) => {
  const { people } = server.factory;
  const last = people.at(-1)!.employee_name;
  await app.signIn('martin', '/blocks');
  await app.row(/^\s*employees/).click();
  await app.row('Tina Brandt').click();
  // Each scroll to the last row may bring in a further page, so this repeats until the last person
  // shows. The short wait inside keeps the rounds quick.
  await expect(async () => {
    await app.top.locator('[role=list] ion-item').last().scrollIntoViewIfNeeded();
    await expect(app.row(last)).toBeVisible({ timeout: 300 });
  }).toPass();
  await app.row(last).click();
  await app.top.getByRole('searchbox').fill('Tom');
  // Once Tina is gone the search has taken effect, and the tap on Tom falls on the narrowed list.
  await expect(app.row('Tina Brandt')).toBeHidden();
  await app.row('Tom Weber').click();
  // Counts all three, though only Tom is in the list now. The row then names them in the order in
  // which they were chosen.
  await app.button('Add (3)').click();
  await expect(app.row(/^\s*employees/)).toContainText(new RegExp(`Tina Brandt.*${last}.*Tom Weber`));
});

test('an error message that no search finds is made of its text', async ({ app, server }) => {
  await app.signIn('martin', '/blocks');
  await app.row(/^\s*errorMessage/).click();
  await app.top.getByRole('searchbox').fill('Gland drips');
  await app.row('New').click();
  await app.answer('Ok');
  await expect(app.row(/^\s*errorMessage/)).toContainText('Gland drips');
  // The new text must be stored exactly once.
  expect(server.factory.errorMessages.filter(({ error_message }) => error_message === 'Gland drips')).toHaveLength(1);
});

test('a picker offers what was asked for', async ({ app, server }) => {
  const { people, spareParts } = server.factory;
  const rows = app.top.getByRole('listitem');
  const segment = (name: string) => app.top.locator('ion-segment-button', { hasText: name });
  // Looks at the newest call only. A tap returns before its call is logged, hence the polling
  // wherever this is used.
  const asked = () => server.log.at(-1)!.call;
  await app.signIn('martin', '/blocks');
  await app.row(/^\s*employees/).click();
  await segment("In the asset's scope").click();
  await expect.poll(asked).toContain('&scope=asset&');
  await app.row('Tina Brandt').click();
  await segment('Hydraulics').click();
  const { length } = people.filter(({ employee_speciality_id }) => employee_speciality_id === 4);
  await expect(rows).toHaveCount(length);
  await app.top.locator('ion-header ion-button', { hasText: 'All' }).click();
  await app.button(`Add (${length + 1})`).click(); // with Tina, who stands no more in the list

  await app.row(/^\s*sparePart/).click();
  await segment('BOM').click();
  // The expected parts are those whose id plus 3 divides by 9, such as 6, 15 and 24.
  await expect(rows).toHaveCount(spareParts.filter(({ sp_id }) => (sp_id + 3) % 9 === 0).length);
  await app.button('Close').click();

  await app.row(/^\s*stock/).click();
  await expect(app.row('MAIN Main store')).toBeVisible();
  await app.top.getByRole('searchbox').fill('line');
  await expect(app.row('MAIN Main store')).toBeHidden();
  await expect(app.row('LINE')).toBeVisible();
  await app.button('Close').click();

  await app.row(/^\s*workOrder/).click();
  for (const [name, type] of Object.entries({ 'I Created': 'i_created', 'To Execute': 'execute', 'I am responsible': 'responsible' })) {
    await segment(name).click();
    await expect.poll(asked).toContain(`&page_type=${type}`);
  }
  await app.button('Close').click();

  // Where the customer wants it, a step of a failure's analysis narrows the next.
  for (const [setting, picker, by] of [
    [16, 'failureMode', 'asset_id'],
    [24, 'failureMechanism', 'failure_mode_id'],
    [37, 'failureCause', 'failure_mechanism_subdivision_id'],
    [38, 'maintenanceActivity', 'failure_cause_subdivision_id'],
  ] as const) {
    // The computed key comes last and overrides its 0, so one setting is on at a time: for 24 the
    // result is 16: 0, 24: 1, 37: 0, 38: 0.
    server.set({ config: { 16: 0, 24: 0, 37: 0, 38: 0, [setting]: 1 } });
    await app.signIn('martin', '/blocks');
    await app.row(picker).click();
    await expect.poll(asked).toContain(`?${by}=1`);
    await app.button('Close').click();
  }

  await app.open('/maintenance/work-order-create');
  await app.row('Type').click();
  await expect(app.row('BR Breakdown')).toBeVisible();
  await expect(app.row('INC Incident')).toBeHidden(); // no work is made in it
});

test('the class of an asset is one of its category, and the type one of that class', async ({ app, server }) => {
  const { asset_class_id } = server.factory.assets.find(({ asset_code }) => asset_code === 'L2-FIL')!;
  const asked = () => server.log.at(-1)!.call;
  await app.signIn('martin', '/assets/register-create/L2-FIL');
  await app.row(/^\s*Class/).click();
  await expect.poll(asked).toMatch(/asset_classes\?.*category_code=MEC/);
  await app.button('Close').click();
  await app.row(/^\s*Type/).click();
  // The word boundary keeps a class 1 from being found in 12. Backslashes are doubled because the
  // pattern is built from a string.
  await expect.poll(asked).toMatch(new RegExp(`asset_types\\?.*class_id=${asset_class_id}\\b`));
});

test('a form with every kind of field reaches the server, with a signature', async ({ app, page, server }) => {
  const kinds = ['text', 'number', 'area', 'rich-text', 'date', 'date-time', 'time', 'duration', 'select', 'check', 'html'];
  // Clearing the fields first makes sure that the values compared at the end come from this form
  // and not from an earlier state of the supplier.
  for (const field of [...kinds, 'unit', 'picked', 'picked_id', 'signature']) server.factory.suppliers[0][field] = null; // its page stores a supplier
  await app.signIn('martin', '/blocks?show=form');
  // The unit gets 0 on purpose: it must reach the server as the number 0 and not be taken for an
  // empty field.
  const typed = { Code: 'ALL', text: 'Text', number: '2.5', area: 'Two\nlines', 'With a unit': '0' };
  for (const [label, value] of Object.entries(typed)) await app.input(label).fill(value);
  for (const kind of ['date', 'date-time', 'time']) {
    // Matches the whole label, as a plain "date" would also be found in "date-time".
    await app.row(new RegExp(`^\\s*${kind}\\s*$`)).click();
    await app.button('Ok').click();
    // The form's row shows again once the picker has closed; only then may the next one be opened.
    await expect(app.row('text')).toBeVisible();
  }
  await app.row('duration').click();
  await app.input('Hour').fill('1');
  await app.input('Minute').fill('5');
  await app.button('Ok').click();
  await app.row('select').click();
  // Red is stored as 0, another value that must not get lost as if nothing had been selected.
  await app.row('Red').click();
  await app.row('check').click();
  await app.row('Picked').click();
  await app.row('Baltic Seals').click();
  await expect(app.row('Picked')).toContainText('Baltic Seals');

  // The picker hands the focus back to its row, which may move the page under the pen.
  await expect(async () => {
    // Draws again if the pen missed. The single entry expected below also says that the pad is the
    // only canvas so far.
    await app.draw();
    expect(await drawn(page)).toEqual([true]);
  }).toPass();
  // Both the pad and the form have a Save button, so this one is sought inside the pad. It comes
  // first, since the form can only send a signature that it has been given.
  await app.top.locator('app-signature-pad').getByRole('button', { name: 'Save' }).click();
  await app.button('Save').click();

  await expect(app.toast('saved')).toBeVisible();
  // Only the fields named here are compared. The typed 2.5 has become a number, and 1 hour and 5
  // minutes have become 01:05.
  expect(server.factory.suppliers[0]).toMatchObject({
    supplier_code: 'ALL',
    text: 'Text',
    number: 2.5,
    area: 'Two\nlines',
    date: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
    'date-time': expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d$/),
    time: expect.stringMatching(/\d\d:\d\d$/),
    duration: '01:05',
    select: 0,
    check: 1,
    unit: 0,
    picked: 'BAL/02 Baltic Seals',
    picked_id: 2,
    signature: expect.stringMatching(/^data:image\/png;base64,/),
  });
  // Read back: the stored record below the form, with its signature.
  await expect.poll(() => drawn(page)).toEqual([true, true]);
});

for (const theme of ['light', 'dark']) {
  test(`charts are drawn in the ${theme} theme, and a tap tells the point`, async ({ app, page }) => {
    const failures: string[] = [];
    page.on('pageerror', ({ message }) => failures.push(message));
    // The theme is in storage before the app starts, on every load, as the text "true" or "false".
    // It is passed as an argument because the function runs in the browser and can't see `theme`.
    await page.addInitScript((dark) => localStorage.setItem('CapacitorStorage.velto_is_dark', String(dark)), theme === 'dark');
    await app.signIn('martin', '/blocks?show=charts');
    // Demands exactly 14 canvases, so a chart that is absent fails the test just as an empty one
    // does.
    await expect.poll(() => drawn(page)).toEqual(Array(14).fill(true));
    for (const [chart, x, y, told] of [
      [0, 0.44, 0.78, 'bar 2 Mar'],
      [10, 0.456, 0.545, 'bubble 1 Feb'],
    ] as const) {
      const canvas = page.locator('canvas').nth(chart);
      const { width, height } = (await canvas.boundingBox())!;
      // Positions are shares of the canvas, so they hold at any size: on one of 400 by 200 the bar
      // is tapped at 176, 156.
      await canvas.click({ position: { x: width * x, y: height * y } });
      await expect(app.top.getByText(told)).toBeVisible();
    }
    // Errors are gathered from before sign-in and compared only here, so one thrown while drawing
    // or tapping fails the test even if the page looks right.
    expect(failures).toEqual([]);
  });
}
