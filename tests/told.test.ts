/*
 * Changes records on the test server while a signed-in user has them open, and checks that he is
 * told before his next step counts. The small helpers carry the recurring parts: they write to the
 * permit behind /maintenance/permits/2, count the requests to sign it, and wait for the message
 * that names the change. With server.set a test delays, refuses or loses chosen calls, which
 * places the change before, during or after a reading. The order of these settings, the clicks and
 * the writes is therefore what makes each case. Some tests turn to readings that fail, and to how
 * the page recovers from them.
 */
import type { Row } from '../server/rows';
import { App, Server, expect, picture, test } from './support';

// Who is told what others have changed goes on with one tap, and decides on nothing that he hasn't read.

type Rows = Server['factory'];
/**
 * permits[1] is the record that the page opens as permit 2. The value is written without any
 * request, so the page has to find it by reading.
 */
const gas = ({ permits }: Rows, ppm: number) => (permits[1]['permit_ff_1'] = ppm);
/**
 * The tests call this before they sign in, so the completed line is part of what the page reads
 * first and not a change to be told.
 */
const fillPermit = ({ permits }: Rows) => (permits[1].details[1].lines[0].line_result = 'Complete');
/**
 * Counts requests, not stored signatures: one that the server refuses is in the log too.
 */
const signatures = ({ log }: Server) => log.filter(({ call }) => call.startsWith('POST maintenance/permits_signatures/2')).length;
const told = (app: App, text: string | RegExp) => expect(app.alert('has changed since')).toContainText(text);
/**
 * Anchored at both ends, so a button that merely has the word in its name isn't taken.
 */
const sign = (app: App) => app.button(/^Sign$/).click();

test('a permit is signed under no gas value that its signer was not told of, however often it changes', async ({ app, server }) => {
  const { factory } = server;
  fillPermit(factory);
  await app.signIn('martin', '/maintenance/permits/2');
  await expect(app.row('Gas measured')).toContainText('12 ppm');
  for (const ppm of [400, 800, 1600]) {
    await sign(app);
    // The value changes while the question is open, that is after the tap on Sign and before the
    // answer.
    gas(factory, ppm);
    await app.answer('Ok');
    await told(app, `Gas measured: ${ppm} ppm`);
    // After 400 and 800 he looks again and has to sign anew. At 1600 the message stays open for
    // the steps after the loop.
    if (ppm < 1600) await app.look(`${ppm}`);
  }
  gas(factory, 2500); // while he reads
  // He agrees to 1600 while the record already says 2500, so this answer must bring another
  // message and no signature.
  await app.answer('Go on');
  await told(app, 'Gas measured: 2500 ppm');
  expect(signatures(server)).toBe(0);
  await app.answer('Go on');
  await expect.poll(() => signatures(server)).toBe(1);
});

test('a sensor holds nobody up for good', async ({ app, page, server }) => {
  fillPermit(server.factory);
  await app.signIn('martin', '/maintenance/permits/2');
  await expect(app.button(/^Sign$/)).toBeVisible();
  let ppm = 500;
  await page.route('**/maintenance/permits/2', (route) => {
    // Each reading by the page raises the value first and is then let through, so no two agree:
    // 501, 502, 503 and so on.
    if (route.request().method() === 'GET') gas(server.factory, ++ppm);
    return route.continue();
  });
  await sign(app);
  let messages = 0;
  // Ends with the first signature, or after nine rounds without one; in that case the check below
  // fails.
  for (; messages < 9 && !signatures(server); messages++) {
    // Waits for either outcome, since count() in the next lines doesn't wait and would find
    // nothing if asked too early.
    await expect.poll(async () => signatures(server) || app.alert().count()).toBeTruthy();
    if (await app.alert('Are You Sure').count()) await app.answer('Ok');
    if (await app.alert('has changed since').count()) await app.answer('Go on');
  }
  expect(signatures(server)).toBe(1);
});

test('what is entered in a dialog stays there for who goes on', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1006)!;
  await app.signIn('martin', '/maintenance/work-order-execute/1006');
  await app.button('Confirm Work Order').click();
  await app.row('Failure Completely Repaired').click();
  await app.input('Feedback').fill('Runs well');
  // A colleague's hours arrive after the dialog has been filled in and before it is saved.
  work.employees[0].wo_worked_hour = '07:55';
  await app.button('Save').click();
  await told(app, 'Employees: E005 Tom Weber, 07:55');
  await app.answer('Go on');
  // There may be no feedback at all until the save arrives; the question mark then yields
  // undefined and polling goes on.
  await expect.poll(() => work.wo_feedback.at(-1)?.feedback).toBe('Runs well');
});

test('who saves, and decides at once, has seen what he decides on', async ({ app, server }) => {
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0033')!;
  await app.signIn('martin', '/purchase/purchase-order/PO-0033');
  await app.input('Description').fill('Urgent');
  // Set before the save, so that a reading which follows it is still under way when he taps
  // Validation.
  server.set({ match: 'GET purchase/purchase_orders/PO-0033', late: 1500 });
  await app.button('Save').click();
  await expect.poll(() => order.order_description).toBe('Urgent');
  await app.button('Validation').click();
  // He has 10 on his screen when the quantity becomes 1000, with the question already open.
  await expect(app.row('SP-1004')).toContainText('10 pc');
  order.details[0].order_qty = 1000;
  await app.answer('Ok');
  await told(app, '1000');
  expect(order.order_status).toBe(5);
});

test('what a save of his own has passed over is told before he decides', async ({ app, server }) => {
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0033')!;
  await app.signIn('martin', '/purchase/purchase-order/PO-0033');
  await app.input('Description').fill('Urgent');
  // Changed before his own save. The page then shows 1000 after saving, but showing it without a
  // word doesn't count as telling him.
  order.details[0].order_qty = 1000;
  await app.button('Save').click();
  await expect(app.row('SP-1004')).toContainText('1000 pc');
  await app.button('Validation').click();
  await app.answer('Ok');
  await told(app, '1000');
  await app.look();
  // After the message the changed line must be within sight, not just somewhere on the page.
  await expect(app.row('SP-1004')).toBeInViewport();
  expect(order.order_status).toBe(5);
});

test('what is stored shows as soon as the server can be read again', async ({ app, server }) => {
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0033')!;
  await app.signIn('martin', '/purchase/purchase-order/PO-0033');
  server.set({ match: 'POST purchase/purchase_orders/PO-0033', late: 1500 });
  await app.button('Validation').click();
  await app.answer('Ok');
  // The step is stored while its answer is still on the way. In that gap the next reading is set
  // to be lost, so the new status can show only through a later one.
  await expect.poll(() => order.order_status).toBe(6);
  server.set({ match: 'GET purchase/purchase_orders', answer: 'none', times: 1 });
  await expect(app.row('6. Validated')).toBeVisible();
  await expect(app.button('Validation')).toBeHidden();
});

test('what a colleague has changed by the time that a lost reading is made up for is told', async ({ app, server }) => {
  fillPermit(server.factory);
  await app.signIn('martin', '/maintenance/permits/2');
  server.set({ match: 'POST maintenance', late: 1500 });
  await app.button('Add').click();
  await app.row('Anna Roth').click();
  await app.answer('Ok');
  // The last call in the log is the POST, so it has arrived and its late answer leaves 1.5 seconds
  // to prepare the lost reading and the new value.
  await expect.poll(() => server.log.at(-1)!.call).toContain('POST');
  server.set({ match: 'GET maintenance/permits/2', answer: 'none', times: 1 });
  gas(server.factory, 900);
  await expect(app.row('Gas measured')).toContainText('900');
  await sign(app);
  // The page has shown 900 by itself by now; he must be told all the same, as nobody has said that
  // it was 12 before.
  await told(app, 'Gas measured: 900 ppm');
  expect(signatures(server)).toBe(0);
});

test('what changes again while somebody does something else is told before he signs', async ({ app, server }) => {
  const { factory } = server;
  fillPermit(factory);
  await app.signIn('martin', '/maintenance/permits/2');
  await expect(app.row('Gas measured')).toContainText('12 ppm');
  gas(factory, 400);
  server.set({ match: 'POST maintenance', late: 1000 });
  await app.button('Add').click();
  await app.row('Anna Roth').click();
  await app.answer('Ok');
  await expect.poll(() => server.log.at(-1)!.call).toContain('POST');
  // A second change, from 400 to 900, while his other step waits for its answer. The message must
  // name the latest value.
  gas(factory, 900);
  await expect(app.row('Gas measured')).toContainText('900 ppm');
  await sign(app);
  await told(app, 'Gas measured: 900 ppm');
  expect(signatures(server)).toBe(0);
});

test('what is read behind a question is told before the answer counts', async ({ app, page, server }) => {
  const requisitions: Row[] = server.factory.requisitions;
  const [before] = requisitions;
  await app.signIn('martin', '/purchase/requisition');
  await app.input('Description').fill('Seals');
  await app.choose('Location', 'Packing 1');
  // The wait starts before the click that causes the event, and is awaited only afterwards.
  // Awaited here, it would block the click.
  const chooser = page.waitForEvent('filechooser');
  await app.button('Open Album').click();
  await (await chooser).setFiles(picture);
  // The photo is held for four seconds and the answer to Create for half a second, so the
  // requisition is there and can be decided on while the photo is still leaving.
  server.set({ match: 'POST files/attachments', wait: 4000 });
  server.set({ match: 'POST purchase/requisitions', late: 500 });
  await app.button('Create').click();
  // Compares identity: as soon as another object heads the list, the new requisition has been
  // stored.
  await expect.poll(() => requisitions[0]).not.toBe(before);
  requisitions[0]['requisition_status'] = 5;
  await app.button('Validation').click();
  await expect(app.alert('Are You Sure')).toBeVisible();
  requisitions[0]['requisition_description'] = 'Seals for ten years';
  await expect(app.top).toContainText('ten years'); // the photo has arrived
  await app.answer('Ok');
  await told(app, 'Seals for ten years');
  expect(requisitions[0]['requisition_status']).toBe(5);
});

test('over a slow line a dialog opens on what its record says by now', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1021)!;
  await app.signIn('martin', '/maintenance/work-order-execute/1021');
  await expect(app.button('Shift leader')).toBeVisible();
  // Written after the page has been drawn, to the four fields wo_valid1_by to wo_valid4_by, so
  // only a fresh reading can bring them.
  for (const level of [1, 2, 3, 4]) work.wo_freefields[`wo_valid${level}_by`] = 'Rosa';
  server.set({ match: 'GET maintenance/work_orders/1021', late: 5000 });
  await app.button('Confirm Work Order').click();
  await told(app, 'Rosa');
  await app.answer('Go on');
  await expect(app.row('Failure Completely Repaired')).toBeVisible();
});

test('a lost reading is made up for ever more rarely, and never while nobody looks', async ({ app, page, server }) => {
  fillPermit(server.factory);
  await app.signIn('martin', '/maintenance/permits/2');
  const hide = (isHidden: boolean) =>
    page.evaluate((value) => Object.defineProperty(document, 'hidden', { configurable: true, value }), isHidden);
  const readings = () => server.log.filter(({ call }) => call === 'GET maintenance/permits/2').length;
  await app.button('Add').click();
  await app.row('Anna Roth').click();
  server.set({ match: 'POST maintenance', late: 500 });
  await app.answer('Ok');
  await expect.poll(() => server.log.at(-1)!.call).toContain('POST');
  // No number of times is given, so readings stay lost until the same match is set again near the
  // end.
  server.set({ match: 'GET maintenance/permits/2', answer: 'none' });
  await expect(app.toast('not connected')).toBeVisible();
  const before = readings();
  await page.waitForTimeout(8000);
  // One more attempt in eight seconds. The same count after eight further seconds with the page
  // hidden means that none was made then.
  expect(readings() - before).toBe(1);
  await hide(true);
  await page.waitForTimeout(8000);
  expect(readings() - before).toBe(1);
  server.set({ match: 'GET maintenance/permits/2' });
  await hide(false);
  await expect(app.row('Anna Roth')).toBeVisible();
});

test('a record that the page cannot draw says so, and can be read again', async ({ app, page }) => {
  await app.signIn('martin');
  // A successful answer without a record, put in place before the page is opened. It is taken away
  // before Retry, which then gets the real one.
  await page.route('**/requests/request/544', (route) => route.fulfill({ json: { data: { item: null } } }));
  await app.open('/request/request-view/544');
  await expect(app.top).toContainText('something went wrong');
  await page.unroute('**/requests/request/544');
  await app.button('Retry').click();
  await expect(app.button('Validation')).toBeVisible();
});

/** A photo that was on its way says nothing about the step that was refused meanwhile. */
test('what a colleague changes after a refused step is told, whatever else has left the phone', async ({ app, page, server }) => {
  fillPermit(server.factory);
  await app.signIn('martin', '/maintenance/permits/2');
  await expect(app.button(/^Sign$/)).toBeVisible();
  server.set({ match: 'POST files/attachments', wait: 2000 });
  const refused = { answer: 412, body: { message: 'The line is running.' }, times: 1 };
  // The refusal comes after three seconds, when the photo, held for two, has already gone through.
  // It applies once, so a second request to sign would be accepted.
  server.set({ match: 'POST maintenance/permits_signatures/2', wait: 3000, ...refused });
  const chooser = page.waitForEvent('filechooser');
  await app.button('Open Album').click();
  await (await chooser).setFiles(picture);
  await sign(app);
  await app.answer('Ok');
  await app.alert('The line is running').getByRole('button').click();
  gas(server.factory, 900);
  await sign(app);
  await told(app, 'Gas measured: 900 ppm');
  // This one is the refused request; while the message is open no second one may have left.
  expect(signatures(server)).toBe(1);
});

const below: [at: string, line: string | RegExp, price: string, list: string, field: string, last: string][] = [
  ['/purchase/requisition/REQ-0067', 'SP-', 'Unit Price', 'requisitions', 'requisition_estimated_unit_price', 'Validation'],
  ['/purchase/purchase-order/PO-0033', 'SP-', 'Unit Price', 'orders', 'order_unit_price', 'Validation'],
  ['/stock/receipt/REC-0033', 'SP-', 'Unit Price', 'receipts', 'receipt_sp_unit_price', 'Validation'],
  ['/operation/disposal/DI-26-004', 'L3-DEP', 'Book value', 'disposals', 'book_value', '取消'],
];
for (const [at, line, price, list, field, last] of below) {
  test(`${at}: what was read on the page of a line is known on the record's page, and told when it changes`, async ({ app, server }) => {
    const { operation, orders, receipts, requisitions } = server.factory;
    // Disposals lie one level deeper in the factory; the map lets all four lists be found by name.
    const lists: Record<string, Row[]> = { orders, receipts, requisitions, disposals: operation.disposals.rows };
    // The code, such as REQ-0067, is sought among all values of a row, because its field has a
    // different name from list to list.
    const record = lists[list].find((row) => Object.values(row).includes(at.split('/').at(-1)))!;
    await app.signIn('martin', at);
    await app.row(line).click();
    // The price may stand in a row or in an input. Where both match, first() keeps Playwright from
    // rejecting the locator as ambiguous.
    await expect(app.row(price).or(app.input(price)).first()).toBeVisible();
    await app.back();
    // Every line gets the new value, so it doesn't matter which of them was opened.
    for (const one of record['details']) one[field] = 98_765;
    await app.button(last).click();
    await app.answer('Ok');
    // The optional character admits 98765 as well as 98,765 or 98 765.
    await told(app, /98.?765/);
  });
}

test('a value put back while the line is slow does not go over that of a colleague', async ({ app, page, server }) => {
  const line = server.factory.permits[4].details[0].lines.find(({ line_name }: Row) => /Who watches/.test(String(line_name)))!;
  line['line_result'] = 'Rosa';
  await app.signIn('tina', '/maintenance/permits/5');
  const watches = app.input('Who watches');
  await expect(watches).toHaveValue('Rosa');
  server.set({ match: 'GET maintenance/permits/5', late: 1500 });
  await watches.fill('Ros');
  await page.keyboard.press('Tab');
  await watches.fill('Rosa');
  await page.keyboard.press('Tab');
  // By now he has left the field twice, with "Ros" and again with "Rosa", and readings take 1.5
  // seconds. The colleague's text must win in the field and stay on the server, although the page
  // last held the old value.
  line['line_result'] = 'Anna, with a mask';
  await expect(watches).toHaveValue('Anna, with a mask');
  expect(line['line_result']).toBe('Anna, with a mask');
});

test('a step is taken although the server refuses the reading before it', async ({ app, server }) => {
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0033')!;
  await app.signIn('martin', '/purchase/purchase-order/PO-0033');
  // The page must be complete before readings begin to fail, or there would be no button to tap.
  await expect(app.button('Validation')).toBeVisible();
  server.set({ match: 'GET purchase/purchase_orders', answer: 500 });
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect.poll(() => order.order_status).toBe(6);
});
