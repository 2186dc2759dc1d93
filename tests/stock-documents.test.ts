/*
 * Plays the life of stock and purchase documents in the browser, from creating and filling them to
 * submitting, validating, declining and returning. Most tests reach into `server.factory`, the
 * data the server answers from: they change it behind the page's back as a colleague would, and
 * read it again to see what was stored. `server.set` switches settings by number or makes calls
 * fail, get lost or wait for a signal. Since the page saves in the background, stored values are
 * mostly polled, or checked after the page has shown the new state.
 */
import { WORK } from '../server/factory/work-orders';
import { App, expect, signal, test } from './support';

/**
 * Loosely typed, so that tests can set and read fields that the inferred types of the server's
 * data don't offer.
 */
type Row = Record<string, any>;

/** Reads one label after the other. */
async function scan(app: App, ...codes: string[]) {
  // One press of Scan serves all codes. The function returns after the last Ok, without waiting
  // for what the page makes of the code, so the caller checks that.
  await app.button('Scan').click();
  for (const code of codes) {
    const typed = app.alert('Type the code').locator('input');
    await expect(typed).toHaveValue(''); // it asks for the next one
    await typed.fill(code);
    await app.alert('Type the code').getByRole('button', { name: 'Ok' }).click();
  }
}
/**
 * Looks for Save inside the pad, because the page around it can have a Save button of its own.
 */
async function sign(app: App) {
  await app.draw();
  await app.top.locator('app-signature-pad').getByRole('button', { name: 'Save' }).click();
}

/** The parts that a page offers, in its order: no server promises one. */
async function offered(app: App): Promise<string[]> {
  const rows = app.top.locator('.orb-row', { hasText: /SP-\d+/ });
  // `allInnerTexts` takes what is there at that moment and doesn't wait, so the rows must have
  // arrived first.
  await expect(rows).not.toHaveCount(0);
  // The rows were filtered by the same pattern, so a match is certain.
  return (await rows.allInnerTexts()).map((text) => /SP-\d+/.exec(text)![0]);
}
/**
 * SP-1003 gives 3 and SP-1042 gives 42. This holds as long as ids stay below 100.
 */
const idOf = (code: string) => Number(code.slice(-2));

test('a work order gets its parts, each once, and they are submitted', async ({ app, page, server }) => {
  const { issues, workOrders } = server.factory;
  const work: Row = workOrders.find(({ wo_id }) => wo_id === WORK.finished)!;
  // Three parts planned at 2 each, with line ids 900 to 902 and nothing issued yet. The work order
  // is the server's own object, so the page finds them when it loads.
  work.sp = [3, 7, 8].map((sp_id, i) => ({ wo_spare_part_id: 900 + i, sp_id, wo_sp_planned_quantity: 2, total_issue_qty: null }));
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.finished}`);
  await app.top.locator('ion-segment-button', { hasText: 'Spare Parts' }).click();
  await app.button('Create Issue').click();
  await expect(app.row('Requester')).toContainText('Tina Brandt');
  await app.button('Create').click();
  await expect(page).toHaveURL(/issue\/ISS-0041$/);
  await app.button('Spare parts of the work order').click();

  const add = 'POST stock/issues/ISS-0041/details';
  const [first, second, third] = await offered(app);
  // Ticking one part before "Select all" shows that it is neither unticked nor counted twice: the
  // button must say 3.
  await app.top.getByRole('checkbox', { name: third }).click();
  await app.top.getByRole('checkbox', { name: 'Select all' }).click();
  // Refuses the first part only. That a single call is logged afterwards shows that the parts go
  // one by one and that the rest isn't sent after a refusal.
  server.set({ match: add, answer: 412, body: { message: 'The store is being counted.' }, times: 1 });
  await app.button('Add Spare Part (3)').click();
  await app.alert('being counted').getByRole('button').click();
  expect(server.log.filter(({ call }) => call === add)).toHaveLength(1);
  // A quantity of 0 takes the part out of what will be added, so the count drops from 3 to 2. With
  // 1.5 it is back at 3.
  await app.input('Issue Quantity').first().fill('0');
  await expect(app.button('Add Spare Part (2)')).toBeVisible();
  await app.input('Issue Quantity').first().fill('1.5');
  // The server stores the part but its answer never arrives. The page has to read the list again,
  // or the next attempt would add the first part a second time.
  server.set({ match: add, answer: 'lost', times: 1 });
  await app.button('Add Spare Part (3)').click();
  await expect(app.toast('not connected')).toBeVisible();
  await expect(app.row(first)).toBeHidden(); // it was stored
  // The first part has left the list, so this field now belongs to the second one.
  await app.input('Issue Quantity').first().fill('0.5');
  await app.button('Add Spare Part (2)').click();
  await expect(page).toHaveURL(/issue\/ISS-0041$/);
  await expect(app.row(first)).toContainText('1.5 ');
  await app.button('Spare parts of the work order').click();
  // All three planned parts are on the issue, so none is offered again.
  await expect(app.top.getByText('No result')).toBeVisible();
  await app.back();
  await app.button('Submit').click();
  await expect(app.row('Martin Keller')).toBeVisible();
  await expect(app.row('Rosa')).toBeHidden(); // she approves nothing
  await app.row('Martin Keller').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('5. Submitted');
  const { asset_cost_center_id } = server.factory.assets.find(({ asset_id }) => asset_id === work['wo_asset_id'])!;
  expect(issues[0]).toMatchObject({ wo_id: WORK.finished, issue_status: 5, issue_location_id: 101 });
  expect(issues[0].issue_cost_center_id).toBe(asset_cost_center_id);
  // Shows both the quantities and that no part is there twice: 1.5 from the attempt with the lost
  // answer, 0.5 typed afterwards, and the planned 2 for the part nobody changed.
  const issued = issues[0].details.map(({ sp_id, issue_qty }: Row) => [sp_id, issue_qty]);
  expect(issued).toEqual([
    [idOf(first), 1.5],
    [idOf(second), 0.5],
    [idOf(third), 2],
  ]);

  await app.open(`/maintenance/work-order-execute/${WORK.finished}`);
  await app.top.locator('ion-segment-button', { hasText: 'Spare Parts' }).click();
  await app.button('Issues').click();
  await expect(app.row('ISS-0041')).toContainText('Submitted');
  await expect(app.row('ISS-0039')).toBeHidden(); // it is for something else
});

test('what was ticked for a work order is never another part, planned in its place', async ({ app, server }) => {
  const { issues, workOrders } = server.factory;
  const issue: Row = issues.find(({ issue_code }) => issue_code === 'ISS-0040')!;
  // Turns an existing issue into an empty one for the work order, so the test can start at the
  // page where parts are picked.
  Object.assign(issue, { issue_destination: 0, wo_id: WORK.finished, details: [] });
  const work: Row = workOrders.find(({ wo_id }) => wo_id === WORK.finished)!;
  // The line id follows from the part: part 3 gets 903, part 7 gets 907. A part put in place of
  // another thus has a different id, too.
  const planned = (sp_id: number) => ({ wo_spare_part_id: 900 + sp_id, sp_id, wo_sp_planned_quantity: 2, total_issue_qty: null });
  work.sp = [3, 7].map(planned);
  await app.signIn('sven', '/stock/issue/ISS-0040');
  await app.button('Spare parts of the work order').click();
  await app.top.getByRole('checkbox', { name: 'SP-1003' }).click();
  // Part 3 is no longer planned and part 9 is, while the page still shows the old list with
  // SP-1003 ticked. A tick kept by position could now point at another part.
  work.sp = [7, 9].map(planned);
  await app.button('Add Spare Part (1)').click();
  await app.look();
  // SP-1009 shows that the list was read again. Only then does the count of 0 say that the tick
  // was dropped and not passed on.
  await expect(app.row('SP-1009')).toBeVisible();
  await expect(app.button('Add Spare Part (0)')).toBeDisabled();
});

test('where issues are looked at twice, each level is asked in its turn, and who declines says why', async ({ app, server }) => {
  // With this setting an issue goes through "Pre-submit" and "Pre-validate" before it can be
  // submitted.
  server.set({ config: { 66: 1 } });
  const issue: Row = server.factory.issues.find(({ issue_code }) => issue_code === 'ISS-0040')!;
  const ask = async (button: string, approver: string, nobody: string) => {
    await app.button(button).click();
    // The approver must be visible before the other's absence means anything: in a list that is
    // still loading, everyone is hidden.
    await expect(app.row(approver)).toBeVisible();
    await expect(app.row(nobody)).toBeHidden();
    await app.row(approver).click();
    await app.answer('Ok');
  };
  await app.signIn('tina', '/stock/issue/ISS-0040');
  await ask('Pre-submit', 'Sven Olsen', 'Tom Weber');
  await expect(app.row('Status')).toContainText('1. Pre-submitted');
  await app.signIn('sven', '/stock/issue/ISS-0040');
  await app.button('Pre-validate').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('2. Pre-validated');
  await ask('Submit', 'Martin Keller', 'Tina Brandt');
  await expect(app.row('Status')).toContainText('5. Submitted');
  await app.signIn('martin', '/stock/issue/ISS-0040');
  await app.button('Decline').click();
  await app.answer('Ok', 'There is a used one');
  // `issue` is the server's live object, so each poll sees its current state, and the reason must
  // be stored together with the status.
  await expect.poll(() => issue).toMatchObject({ issue_status: 9, issue_decline_reason: 'There is a used one' });
  await app.open('/stock/return/RET-0007');
  await app.button('Decline').click();
  await app.answer('Ok', 'It is broken');
  await expect.poll(() => server.factory.returns[1]['return_status']).toBe(9);
  // Opened anew, so the reason shown is the one the server kept.
  await app.open('/stock/return/RET-0007');
  await expect(app.row('It is broken')).toBeVisible();
});

/**
 * For each list: the status to choose, a document that has it and must stay, and one that must
 * disappear.
 */
const narrowed = {
  '/stock/receipt-list': ['Validated', 'REC-0030', 'REC-0034'],
  '/stock/issue-list': ['Submitted', 'ISS-0039', 'ISS-0040'],
  '/stock/return-list': ['Submitted', 'RET-0007', 'RET-0008'],
  '/stock/adjustment-list': ['Submitted', 'ADJ-0004', 'ADJ-0006'],
  '/purchase/requisition-list': ['Submitted', 'REQ-0067', 'REQ-0068'],
  '/purchase/purchase-order-list': ['Submitted', 'PO-0033', 'PO-0034'],
};
test('a list of documents shows only those of the chosen status', async ({ app }) => {
  await app.signIn('martin');
  for (const [list, [status, stays, goes]] of Object.entries(narrowed)) {
    await app.open(list);
    // The option has to begin with the status, apart from blanks, so one that merely contains the
    // word isn't chosen.
    await app.narrow(new RegExp(`^\\s*${status}`), stays, goes);
  }
});

test('an issue is signed and scanned as it stands, and leaves the store only when that has enough', async ({ app, server }) => {
  // With these settings the validation asks for a signature and for a scan of the parts.
  server.set({ config: { 95: 1, 142: 1 } });
  const issue: Row = server.factory.issues.find(({ issue_code }) => issue_code === 'ISS-0039')!;
  // A second line, so that one scanned label isn't enough. It is the part whose label reads "OR
  // 20/3".
  issue.details.push({ issue_details_id: 1, sp_id: 5, issue_qty: 2 });
  // The first press only starts the scanning and locks the button. Once every line has been
  // scanned it opens again, and the second press leads to the question that is confirmed here. It
  // needs a signature already given, or the first press would end in the alert that `signAgain`
  // handles.
  const validate = async (...codes: string[]) => {
    await app.button('Validation').click();
    await expect(app.button('Scan')).toBeVisible();
    await expect(app.button('Validation')).toBeDisabled();
    await scan(app, ...codes);
    await app.button('Validation').click();
    await app
      .alert(/are you sure/i)
      .getByRole('button', { name: 'Ok' })
      .click();
  };
  // Pressing without a signature must lead to the alert, and only then is one drawn and saved.
  const signAgain = async () => {
    await app.button('Validation').click();
    await app.alert('Please sign').getByRole('button').click();
    await sign(app);
  };
  await app.signIn('martin', '/stock/issue/ISS-0039');
  await signAgain();
  await validate('SP-1003', 'OR 20/3');
  await app.alert('not enough').getByRole('button').click();
  // The refusal by the store must leave the issue submitted.
  await expect(app.row('Status')).toContainText('5. Submitted');
  await app.row('SP-1003').click();
  // Just above and just at the limit: 15 is refused and 14 is taken, so issuing the whole stock is
  // allowed.
  await app.input('Quantity').fill('15');
  await app.button('Save').click();
  await app.alert('over the current quantity').getByRole('button').click();
  await app.input('Quantity').fill('14');
  await app.button('Save').click();
  await expect(app.row('SP-1003')).toContainText('14 pc');

  await app.button('Validation').click();
  await expect(app.button('Scan')).toBeVisible();
  await expect(app.button('Validation')).toBeEnabled(); // what was scanned before still counts
  await scan(app, 'SP-9999');
  await expect(app.toast('not on this issue')).toBeVisible();

  // The new line isn't known to the open page. Loading the document again also drops the signature
  // and the scans, so it is signed once more and all three labels are read.
  issue.details.push({ issue_details_id: 2, sp_id: 7, issue_qty: 1 });
  await app.open('/stock/issue/ISS-0039');
  await signAgain();
  await validate('SP-1003', 'OR 20/3', 'SP-1007');
  await expect(app.row('Status')).toContainText('6. Validated');
  await expect(app.top.getByText('Saved By E002 Martin Keller')).toBeVisible();
  // The signature is stored with the issue as a PNG data address.
  expect(issue).toMatchObject({ issue_status: 6, data_URI: expect.stringMatching(/^data:image\/png/) });
});

test('a part of which others take some meanwhile holds up nobody who has looked at it', async ({ app, server }) => {
  server.set({ config: { 95: 1 } });
  const { issues, spareParts } = server.factory;
  const issue = issues.find(({ issue_code }) => issue_code === 'ISS-0039')!;
  const { stocks } = spareParts.find(({ sp_id }) => sp_id === issue.details[0].sp_id)!;
  issue.details[0].issue_qty = 1;
  await app.signIn('martin', '/stock/issue/ISS-0039');
  // Visiting the part makes the page load its current quantity, which is out of date a few steps
  // later.
  await app.row('SP-1003').click();
  await expect(app.row('Current Quantity')).toContainText(/\d/);
  await app.back();
  await sign(app);
  // Takes one from each place after the page has read the stock. Validating must go by what the
  // server has now, and not stop at the difference.
  for (const place of stocks) place.stock_quantity--;
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect.poll(() => issue.issue_status).toBe(6);
});

test('what was issued comes back, no more than that, and to the right store', async ({ app, page, server }) => {
  const { issues, returns, spareParts } = server.factory;
  const issue = issues.find(({ issue_code }) => issue_code === 'ISS-0034')!;
  const part = spareParts.find(({ sp_id }) => sp_id === issue.details[0].sp_id)!;
  const before = part.sp_current_quantity;
  await app.signIn('sven', '/stock/return');
  // Begins with an issue that has no work order to show. Changing to ISS-0034 below must then
  // bring that issue's work order along.
  await app.choose('Issue · Required', 'ISS-0033'); // to another store
  await expect(app.row('Work Order')).toBeHidden();
  await app.button('Create').click();
  await expect(page).toHaveURL(/return\/RET-0009$/);
  await app.choose('ISS-0033', 'ISS-0034');
  await expect(app.row('Work Order')).toContainText('Filler L2 makes a loud noise');
  await app.button('Save').click();
  // New documents stand at the front of the server's list, so index 0 is the return just created.
  await expect.poll(() => returns[0]).toMatchObject({ issue_id: issue.issue_id, wo_id: issue.wo_id });
  await app.button('Add').click();
  await app.top.getByRole('checkbox', { name: part.sp_code }).click();
  // Finds the field through the card of this part, since other parts of the issue can have the
  // same field.
  const quantity = app.top.locator('app-lines .orb-card > div', { hasText: part.sp_code }).getByLabel('Returned Quantity');
  // More than was issued, so the button stays locked although the part is ticked and counted.
  await quantity.fill('3');
  await expect(app.button('Save (1)')).toBeDisabled();
  await quantity.fill('1');
  await app.button('Save (1)').click();
  await expect(app.row(part.sp_code)).toContainText('1 pc');
  // With a line on the return, its issue is fixed: the row can't be pressed any more, or the line
  // could end up belonging to a different issue.
  await expect(app.row('ISS-0034')).not.toHaveAttribute('button');
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Validated');
  expect(returns[0]).toMatchObject({ wo_id: issue.wo_id, issue_id: issue.issue_id });
  // Compared with the quantity noted at the start, so the stock grows by the returned piece
  // exactly once, and only with the validation.
  expect(part.sp_current_quantity).toBe(before + 1);
  expect(part.transactions[0]).toMatchObject({ type: 'return', code: 'RET-0009', return_qty: 1 });
  await app.open(`/stock/spare-parts-transaction/${part.sp_code}`);
  await app.row('Returned Quantity: 1').click();
  await expect(page).toHaveURL(/return\/RET-0009$/);
});

test('parts picked for the return of one issue never land on another', async ({ app, server }) => {
  const back: Row = server.factory.returns.find(({ return_code }) => return_code === 'RET-0008')!;
  // Starts without lines, so the check at the end can't be met by lines that were there before.
  back.details = [];
  await app.signIn('sven', '/stock/return/RET-0008/details');
  await app.top.getByRole('checkbox', { name: 'SP-1009' }).click();
  back.issue_id = 33; // by a colleague
  await app.button('Save (1)').click();
  await app.look();
  // A part of the other issue is now offered, so the page has noticed the change. The tick for
  // SP-1009 must be gone with the old list, and nothing may have been stored.
  await expect(app.row('SP-1010')).toBeVisible();
  await expect(app.button('Save (0)')).toBeDisabled();
  expect(back.details).toEqual([]);
});

test('a part that was issued in two lines comes back from the one that was ticked', async ({ app, server }) => {
  const back: Row = server.factory.returns.find(({ return_code }) => return_code === 'RET-0008')!;
  const { details }: Row = server.factory.issues.find(({ issue_id }) => issue_id === back.issue_id)!;
  back.details = [];
  // A copy with its own line id: same part, same quantity. Only the id tells the two apart, so a
  // page that went by part would tick or return both.
  details.push({ ...details[0], issue_details_id: 900 });
  await app.signIn('sven', '/stock/return/RET-0008/details');
  await app.top.getByRole('checkbox', { name: 'SP-1009' }).first().click();
  await app.button('Save (1)').click();
  // An array must match in length, too, so exactly one line has come back, with the quantity of
  // one issue line and not the sum.
  await expect.poll(() => back.details).toMatchObject([{ sp_id: 9, return_qty: details[0].issue_qty }]);
  await expect(app.row('SP-1009')).toBeVisible();
});

test('a count begins with what its own store should have', async ({ app, server }) => {
  const { details }: Row = server.factory.adjustments.find(({ adjustment_code }) => adjustment_code === 'ADJ-0006')!;
  await app.signIn('sven', '/stock/adjustment/ADJ-0006');
  await app.button('Add').click();
  await app.choose('Code', 'SP-1020');
  await expect(app.row('Current Quantity')).toContainText('12 '); // of 18, the other store has 6
  await app.input('Counted Quantity').fill('9');
  await app.button('Save').click();
  // New lines are added at the end here. Until the save has arrived the last line is another one,
  // and the poll tries again.
  await expect.poll(() => details.at(-1)).toMatchObject({ sp_id: 20, adjustment_qty_expected: 12, adjustment_qty_counted: 9 });
});

test('where an issue goes is one choice', async ({ app, server }) => {
  server.set({ config: { 70: 1 } });
  await app.signIn('martin');
  // Each row gives the issue, its present target, the new one and what must be stored. An issue to
  // another stock keeps the store it leaves: `issue_location_id` is still 101 when the target
  // becomes 103.
  for (const [code, target, other, goes] of [
    ['ISS-0039', 'LINE', 'TOOL', { issue_to_stock_id: 103, issue_location_id: 101 }],
    ['ISS-0038', 'Carbon Drives', 'BAL/02', { issue_to_supplier_id: 2 }],
  ] as const) {
    await app.open(`/stock/issue/${code}`);
    await app.choose(target, other);
    await app.button('Save').click();
    // The search runs inside the poll, so it finds the issue even if the server puts a new object
    // in its place.
    await expect.poll(() => server.factory.issues.find(({ issue_code }) => issue_code === code)).toMatchObject(goes);
  }
  await app.open('/stock/issue/ISS-0037');
  await app.choose('To an asset', 'L2-FIL');
  await expect(app.row('Cost Center')).toContainText('4100 Filling'); // that of the asset
  await app.button('Save').click();
  const { asset_id: issue_to_asset_id } = server.factory.assets.find(({ asset_code }) => asset_code === 'L2-FIL')!;
  const toAsset = server.factory.issues.find(({ issue_code }) => issue_code === 'ISS-0037')!;
  await expect.poll(() => toAsset).toMatchObject({ issue_to_asset_id, issue_cost_center_id: 1 });

  // That was stored, too, but nobody has heard of it when another one is chosen.
  await app.choose('To an asset', 'L1-RIN');
  // The change takes effect on the server but the page sees only an error, so it goes on with an
  // older state than the one stored. The next save must still get through.
  server.set({ match: 'PUT', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.choose('Cost Center', '4300');
  await app.button('Save').click();
  await expect.poll(() => toAsset.issue_cost_center_id).toBe(3);
});

test('a large store is counted: parts are found by scan, and 0 is a count', async ({ app, page, server }) => {
  const count = server.factory.adjustments.find(({ adjustment_code }) => adjustment_code === 'ADJ-0005')!;
  // Reads the line afresh at each call. Null means nobody has counted, which must stay different
  // from a count of 0.
  const counted = (sp_id: number) => count.details.find((line: Row) => line.sp_id === sp_id).adjustment_qty_counted;
  await app.signIn('sven', '/stock/adjustment/ADJ-0005');
  await expect(app.row('Type')).toContainText('Full Adjustment');
  await app.button('Browse Spare Parts (42)').click();
  const first = app.top.getByRole('listitem').first();
  await expect(first).toContainText('SP-1042');
  for (const order of ['Storage Bin', 'Asc.']) await app.top.locator('ion-segment-button', { hasText: order }).click();
  await expect(first).toContainText('A1-1'); // from bin to bin
  // The difference is the count minus the expected quantity: 0 − 14 gives −14, and 4 − 0 gives 4.
  for (const [code, quantity, difference] of [
    ['SP-1040', '0', 'Difference: -14 pc'], // not among the lines that come with the document
    ['SP-1001', '4', 'Difference: 4 pc'], // by the books there is none
  ]) {
    await scan(app, code);
    await expect(app.row(code)).toBeVisible(); // not only the one before it
    await expect(app.top.getByRole('listitem')).toHaveCount(1);
    // Cleared here so that only the calls of opening and saving this one part are looked at.
    server.log.length = 0;
    await app.row(code).click();
    await app.input('Counted Quantity').fill(quantity);
    await app.button('Save').click();
    await expect(app.row(code)).toContainText(`Counted Quantity: ${quantity} pc`);
    await expect(app.row(code)).toContainText(difference);
    const calls = server.log.filter(({ call }) => call.includes('stock/'));
    // Saving a count must cost a single PUT. Reading the lines again after each part would be slow
    // in a store of this size.
    expect(calls, 'a store has hundreds of parts').toMatchObject([{ call: expect.stringMatching(/^PUT /) }]);
  }
  await app.button('Not Done').click();
  // The list is still narrowed to the part scanned last. That one is counted now, so nothing is
  // left.
  await expect(app.top.getByText('No result')).toBeVisible();
  // Part 40 was counted as 0, part 1 as 4, and part 2 was never touched.
  expect([counted(40), counted(1), counted(2)]).toEqual([0, 4, null]);

  await app.back();
  await app.row('Stock').click();
  await expect(app.toast('cannot change the stock')).toBeVisible();
  const submit = async () => {
    await app.button('Submit').click();
    await app.row('Martin Keller').click();
  };
  await submit();
  // Changes an expected quantity between the choice of the approver and the confirmation. The
  // submission must not be refused because of it.
  count.details[41].adjustment_qty_expected = 3; // parts leave the store all the time
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('5. Submitted');
  await expect(page).toHaveURL(/adjustment\/ADJ-0005$/);
  expect(count.adjustment_status).toBe(5);
});

test('among the parts that nobody has counted one stays with its count, and none behind it is missed', async ({ app, server }) => {
  const { details }: Row = server.factory.adjustments.find(({ adjustment_code }) => adjustment_code === 'ADJ-0005')!;
  const rows = app.top.getByRole('listitem');
  await app.signIn('sven', '/stock/adjustment-spare-parts/ADJ-0005');
  await app.button('Not Done').click();
  // The list comes in portions: 30 of the 42 lines at first, the rest when the user scrolls.
  await expect(rows).toHaveCount(30);
  // Both stay visible with their counts although they no longer fit the filter. On the server they
  // have dropped out of it, so the uncounted lines have moved up by two. Asking for the next
  // portion from position 30 would skip two parts.
  for (const code of ['SP-1042', 'SP-1041']) {
    await app.row(code).click();
    await app.input('Counted Quantity').fill('3');
    await app.button('Save').click();
    await expect(app.row(code)).toContainText('Counted Quantity: 3');
  }
  const next = signal();
  // Holds the answers for the next portion until `next.give()`, so a count can be typed while they
  // are under way.
  server.set({ match: 'GET stock/adjustment/', late: next.given });
  server.log.length = 0;
  await rows.last().scrollIntoViewIfNeeded();
  await expect.poll(() => server.log.length).toBe(2);
  await app.row('SP-1014').click();
  await app.input('Counted Quantity').fill('5');
  // The answers arrive while the form is open. They must neither replace the 5 being typed nor
  // bring back the old line after saving.
  next.give();
  await expect.poll(() => server.log[0].status).toBe(200);
  await app.button('Save').click();
  await expect(app.row('SP-1014')).toContainText('Counted Quantity: 5');
  // Taken after three parts were counted, so the list must end with these lines and the three that
  // stayed: 39 + 3 = 42.
  const left = details.filter((line: Row) => line.adjustment_qty_counted === null);
  // One scroll may bring only one portion, and the rows appear a little later. Both steps are
  // therefore repeated until the number is right.
  await expect(async () => {
    await app.top.locator('ion-content').evaluate((list: any) => list.scrollToBottom());
    expect(await rows.count()).toBe(left.length + 3);
  }).toPass();
  await expect(app.row('SP-1042')).toContainText('Counted Quantity: 3');

  await app.row('SP-1040').click();
  await app.choose('Code', 'SP-1020');
  await app.button('Save').click();
  // The line of SP-1040 now names SP-1020, which had a line already. Both are kept and not merged
  // into one.
  await expect.poll(() => details.filter(({ sp_id }: Row) => sp_id === 20)).toHaveLength(2);
});

test('who looks for parts that nobody has counted finds them all, while a colleague counts, too', async ({ app, server }) => {
  const { details }: Row = server.factory.adjustments.find(({ adjustment_code }) => adjustment_code === 'ADJ-0005')!;
  const rows = app.top.getByRole('listitem');
  await app.signIn('sven', '/stock/adjustment-spare-parts/ADJ-0005');
  await app.button('Not Done').click();
  await expect(rows).toHaveCount(30);
  // Counts the two parts at the top of the list, which the page has already shown. The server's
  // list of uncounted parts shrinks to 40 and moves up, and the next portion must still leave no
  // gap.
  for (const line of details) if ([41, 42].includes(line.sp_id)) line.adjustment_qty_counted = 3;
  await expect(async () => {
    await app.top.locator('ion-content').evaluate((list: any) => list.scrollToBottom());
    expect(await rows.count()).toBe(details.length);
  }).toPass();
});

test('who has saved a line sees that the list is being read, as long as it shows the old one', async ({ app, server }) => {
  // Two gates: one holds the answer to the save, the other the reading after it. Each phase can
  // thus be looked at for as long as the test needs.
  const [saved, read] = [signal(), signal()];
  const save = 'PUT stock/issue';
  await app.signIn('sven', '/stock/issue/ISS-0040');
  await app.row('SP-').click();
  await app.input('Quantity').fill('3');
  server.set({ match: save, late: saved.given });
  await app.button('Save').click();
  await expect.poll(() => server.log.some(({ call }) => call.startsWith(save))).toBe(true);
  // Set once the PUT has arrived and before it is answered, because the page may start reading
  // right after that answer.
  server.set({ match: 'GET stock/issue', late: read.given });
  saved.give();
  const reading = app.top.locator('app-lines ion-spinner');
  await expect(reading).toBeVisible();
  read.give();
  // The spinner may go only when the new line can be shown, which the next check confirms with the
  // quantity of 3.
  await expect(reading).toBeHidden();
  await expect(app.row('SP-')).toContainText('3 ');
});

test('a new receipt is still the same receipt after its first line', async ({ app, page, server }) => {
  const { receipts, spareParts } = server.factory;
  const before = receipts.length;
  server.set({ config: { 71: 0 } });
  // Moves the part to the other store, so that scanning it for a receipt of the main store has to
  // be refused.
  spareParts.find(({ sp_code }) => sp_code === 'SP-1007')!.sp_location_id = 102;
  await app.signIn('sven', '/stock/receipt-list');
  await app.button('Add').click();
  await expect(app.row('Stock')).toContainText('MAIN Main store');
  await app.choose('Supplier · Required', 'BAL/02');
  await app.button('Create').click();
  await app.button('Add').click();
  await scan(app, 'nothing');
  await app.alert('not been found').getByRole('button').click();
  await scan(app, 'SP-1007');
  await app.alert('belongs to another stock: LINE').getByRole('button').click();
  await scan(app, 'OR 20/3');
  await expect(app.row('Name')).toContainText('O-ring 20x3');
  await app.input('Quantity').fill('3');
  await app.button('Save').click();
  await expect(app.row('OR 20/3 O-ring 20x3')).toContainText('3 pc');
  await app.input('Delivery Note').fill('DN 1');
  // While a change isn't saved, the page offers neither Submit nor Add. Both could otherwise act
  // on a document that differs from the one on the screen.
  await expect(app.button('Submit')).toBeHidden();
  await expect(app.button('Add')).toBeHidden();
  await app.button('Save').click();
  await expect(app.button('Submit')).toBeVisible();
  await app.back();
  await expect(page).toHaveURL(/receipt-list$/);
  await expect(app.row('REC-0035')).toContainText('BAL/02 Baltic Seals');
  await app.row('REC-0035').click();
  await app.choose('Origin', 'Other Stock');
  // The origin decides which partner is asked for. The supplier disappears, and Save stays locked
  // until a stock is chosen in its place.
  await expect(app.row('Supplier')).toBeHidden();
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('From Stock', 'LINE');
  await app.button('Save').click();
  await expect.poll(() => receipts[0]).toMatchObject({ receipt_origin: 1, receipt_from_stock_id: 102 });
  // Adding a line, saving and changing the origin must all have gone to the one receipt created
  // above.
  expect(receipts).toHaveLength(before + 1);
  expect(receipts[0]).toMatchObject({ receipt_delivery_note: 'DN 1', details: [{ sp_id: 5, receipt_qty: 3 }] });
});

test('a signature that nobody must give still goes along once it is drawn', async ({ app, server }) => {
  server.set({ config: { 95: 2 } });
  const issue: Row = server.factory.issues.find(({ issue_code }) => issue_code === 'ISS-0039')!;
  // Leaves a single line with a quantity of 1, so neither a second part nor a lack of stock gets
  // in the way.
  issue.details.splice(1);
  issue.details[0].issue_qty = 1;
  await app.signIn('martin', '/stock/issue/ISS-0039');
  await app.draw();
  await app.button('Validation').click();
  await app.alert('Please sign').getByRole('button').click(); // it isn't saved
  const sign = app.top.locator('app-signature-pad').getByRole('button', { name: 'Save' });
  await sign.click();
  // The document changes after it was signed. The first attempt to validate therefore fails, and
  // the signature must outlive the reading that follows.
  issue.details[0].issue_qty = 2; // by a colleague
  await app.button('Validation').click();
  await app.answer('Ok');
  await app.look();
  await app.button('back').click();
  // The question appears because the signature hasn't been sent yet. Cancel stays on the page, and
  // the second attempt goes through without signing again.
  await app.alert('leave this page').getByRole('button', { name: 'Cancel' }).click();
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Validated');
  expect(issue).toMatchObject({ issue_status: 6, data_URI: expect.stringMatching(/^data:image\/png/) });
  await app.back();
  // Once the signature is stored, leaving asks nothing.
  await expect(app.page).not.toHaveURL(/ISS-0039/);
});

test('who may only read adds files, and deletes none', async ({ app, server }) => {
  const { files } = server.factory;
  const documents = [
    { kind: 'receipt', owner: 33, address: '/stock/receipt/REC-0033' },
    { kind: 'requisitions', owner: 67, address: '/purchase/requisition/REQ-0067' },
  ];
  for (const { kind, owner, address } of documents) {
    // Put straight into the server's files, with an id of its own for each document: 9033 and
    // 9067.
    const offer = { id: 9000 + owner, kind, owner, name: 'offer.png', ext: 'png', base64: '' };
    files.push(offer);
    const remove = app.row('offer.png').getByRole('button', { name: 'Delete', exact: true });
    await app.signIn('tina', address);
    await expect(app.row('offer.png')).toBeVisible();
    await expect(app.button('Take')).toBeVisible();
    // Checked after the file and "Take" are visible. On a page still loading there would be no
    // Delete button either.
    await expect(remove).toHaveCount(0);
    await app.signIn('sven', address);
    await remove.click();
    await app.answer('Ok');
    await expect(app.row('offer.png')).toBeHidden();
    expect(files).not.toContain(offer);
  }
});

test('a remark on a part that a colleague has counted since leaves his count', async ({ app, server }) => {
  const { details } = server.factory.adjustments.find(({ adjustment_code }) => adjustment_code === 'ADJ-0005')! as Record<string, any>;
  const line = details.find(({ sp_id }: any) => sp_id === 40);
  await app.signIn('sven', '/stock/adjustment-spare-parts/ADJ-0005');
  await app.row('SP-1040').click();
  await app.input('Remarks').fill('Two are bent');
  // The open form was loaded before this count. Saving the remark must leave out the count that
  // the user didn't touch, or the 9 would be overwritten by the older value.
  line.adjustment_qty_counted = 9;
  await app.button('Save').click();
  await expect(app.row('SP-1040')).toContainText('Counted Quantity: 9');
  expect(line).toMatchObject({ adjustment_qty_counted: 9, adjustment_details_remarks: 'Two are bent' });
});
