/*
 * Drives the app through adding, editing, deleting and answering the lines of a record, mostly the
 * spare parts of one work order, while a reply is lost, late or refused or the record changes
 * meanwhile. The tests act through the page and then compare what the user sees with the rows in
 * server.factory. Failing replies are arranged with server.set just before the step that is to
 * meet them; a colleague's change is written straight into server.factory. Such a change has to
 * come after the page has read the record, or the app would know of it from the start.
 */
import { WORK } from '../server/factory/work-orders';
import { App, expect, signal, test } from './support';

const wo_id = WORK.finished;
/**
 * Gives the row itself and no copy, so setting wo_status on it changes what the server holds.
 */
const workOrder = (server: { factory: { workOrders: Record<string, any>[] } }) =>
  server.factory.workOrders.find((wo) => wo.wo_id === wo_id)!;
/**
 * Looks only into the last app-lines, as an earlier one may still be in the DOM. hasText finds any
 * part of the text and ignores case, so the given code must not be the beginning of another one in
 * the list.
 */
const line = (app: App, text: string) => app.top.locator('app-lines').last().locator('ion-item').filter({ hasText: text });

test('a line that got no answer is sent again only when its user says so; he finds it in the list', async ({ app, server }) => {
  const add = `POST maintenance/work_orders/${wo_id}/sp`;
  // Counts what reached the server, including a request whose answer was lost on the way back.
  const sent = () => server.log.filter(({ call }) => call === add).length;
  await app.signIn('martin', `/lines/${wo_id}`);
  await app.button(/Spare Parts/).click();
  await app.button('Add').click();
  await app.choose('Spare Part', 'SP-1003');
  await app.input('Planned Quantity').fill('2');
  // The server stores the line, but the app gets no answer. With times: 1 a second request would
  // go through and store the line twice, which is what the question after the next Save has to
  // prevent.
  server.set({ match: add, answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Save').click();
  // Cancel must send nothing and leave the form as it was typed, hence the unchanged quantity and
  // the count of 1.
  await app.alert('may have been saved').getByRole('button', { name: 'Cancel' }).click();
  await expect(app.input('Planned Quantity')).toHaveValue('2');
  expect(sent()).toBe(1);
  await app.button('Back').click();
  await app.answer('Ok');
  // The row can only come from the first request, as no other was sent.
  await expect(app.row('SP-1003')).toContainText('2 pc');
});

test('a new line that is stored while the user goes back is no loss', async ({ app, page, server }) => {
  await app.signIn('martin', `/lines/${wo_id}`);
  await app.button(/Spare Parts/).click();
  await app.button('Add').click();
  await app.choose('Spare Part', 'SP-1003');
  await app.input('Planned Quantity').fill('2');
  // Holds the reply until give() is called, so that the step back surely falls between sending and
  // answer.
  const reply = signal();
  server.set({ match: `POST maintenance/work_orders/${wo_id}/sp`, late: reply.given });
  await app.button('Save').click();
  await page.goBack();
  await expect(page.locator('ion-loading')).toHaveCount(2); // "back" waits, too
  // Given only after both overlays were seen; earlier, the save could end before the step back and
  // the test would show nothing.
  reply.give();
  await expect(app.row('SP-1003')).toContainText('2 pc');
  await expect(app.alert()).toBeHidden();
});

test('where nothing can be added any more, the user hears so, and what he had typed', async ({ app, server }) => {
  await app.signIn('martin', `/lines/${wo_id}`);
  await app.button(/Spare Parts/).click();
  await app.button('Add').click();
  await app.choose('Spare Part', 'SP-1003');
  await app.input('Planned Quantity').fill('2');
  // The form was opened while the order still took lines, so the refusal comes up only on Save.
  workOrder(server).wo_status = 9;
  await app.button('Save').click();
  // [^]* runs across line breaks too: the alert has to name the part and after it the quantity,
  // wherever they stand in its text.
  await app
    .alert(/can't be changed any more[^]*SP-1003[^]*2/)
    .getByRole('button')
    .click();
  await expect(app.button('Save')).toBeHidden();
  await app.back();
  await app.button('Add').click();
  await app.look();
  await expect(app.button('Save')).toBeHidden();
});

test('in a browser "back" leads out of a record that was closed after a line was added', async ({ app, page, server }) => {
  await app.signIn('martin', '/tabs/tab4');
  await expect(page.locator('ion-tab-bar')).toBeVisible();
  // Goes on from the tab instead of starting at the record, so that the history has an entry
  // before it and the last step back can end at tab4.
  await app.follow(`/lines/${wo_id}`);
  await app.button(/Spare Parts/).click();
  await app.button('Add').click();
  await app.choose('Spare Part', 'SP-1003');
  await app.input('Planned Quantity').fill('2');
  await app.button('Save').click();
  // Waits until the form has been left, so the order is closed only after the line was stored.
  await expect(page).toHaveURL(/lines\/\d+$/);
  workOrder(server).wo_status = 9;
  await page.goBack();
  await expect(app.row('Planned Quantity')).toBeVisible();
  await page.waitForTimeout(1000); // its page isn't left by itself, which would lead forward again
  await expect(app.button('Save')).toBeHidden();
  await page.goBack();
  await expect(page).toHaveURL(/lines\/\d+$/);
  await page.goBack();
  await expect(page).toHaveURL(/tab4/);
});

test('another part, chosen after a line got no answer, is another line', async ({ app, page, server }) => {
  await app.signIn('martin', `/lines/${wo_id}`);
  await app.button(/Spare Parts/).click();
  await app.button('Add').click();
  server.set({ match: `POST maintenance/work_orders/${wo_id}/sp`, answer: 'lost', times: 1 });
  // Object.entries keeps the order in which these keys are written: SP-1003 with 2 meets the lost
  // answer, then SP-1020 with 4 is chosen in the same form.
  for (const [part, quantity] of Object.entries({ 'SP-1003': '2', 'SP-1020': '4' })) {
    await app.choose('Spare Part', part);
    await app.input('Planned Quantity').fill(quantity);
    await app.button('Save').click();
    // Only the first round fails. Without this wait the next part could be chosen while the first
    // save is still running.
    if (quantity === '2') await expect(app.toast('not connected')).toBeVisible();
  }
  await app.answer('Save');
  await expect(page).toHaveURL(/lines\/\d+$/);
  // Both parts must be there once: the second is not taken for a repeat of the first. Number()
  // makes the comparison hold for quantities kept as text, too.
  expect(workOrder(server).sp.map(({ sp_id, wo_sp_planned_quantity }: any) => [sp_id, Number(wo_sp_planned_quantity)])).toEqual([
    [3, 2],
    [20, 4],
  ]);
});

test('a line that a colleague has deleted is told, and listed no more', async ({ app, server }) => {
  const { indicatorGroups, receipts } = server.factory as any;
  const told = () => app.alert('not been found').getByRole('button').click();
  const { details } = indicatorGroups.find(({ code }: any) => code === 'IG-0004');
  await app.signIn('martin', '/assets/indicator-group/IG-0004');
  // Read before shift() below, after which the first entry is another one or undefined.
  const [{ indicator_name }] = details;
  await expect(app.row(indicator_name)).toBeVisible();
  // Changes the server's array in place once the list is shown, so the tapped row is one that only
  // the app still knows.
  details.shift();
  await app.row(indicator_name).click();
  await told();
  await expect(app.button('Add')).toBeVisible();
  await expect(app.row(indicator_name)).toBeHidden();

  const receipt = receipts.find(({ receipt_code }: any) => receipt_code === 'REC-0034');
  await app.open('/stock/receipt/REC-0034');
  await app.row(/SP-/).click();
  await app.input('Quantity').fill('7');
  // Sets the property on the receipt; assigning to a local variable would not reach the server.
  receipt.details = [];
  await app.button('Save').click();
  await told();
  await app.button('back').click();
  await app.answer('Ok'); // what was typed goes with it
  await expect(app.button('Add')).toBeVisible();
  await expect(app.row(/SP-/)).toBeHidden();
});

test('a price that is kept with fewer digits is saved again when the reply was lost', async ({ app, server }) => {
  await app.signIn('martin', '/stock/receipt/REC-0034');
  await app.row(/SP-/).click();
  // The price is stored with fewer than these three decimals, so after the lost reply the server's
  // value differs from the typed one. The second Save has to go through all the same.
  await app.input('Unit Price').fill('5.555');
  server.set({ match: 'PUT stock/receipts', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Save').click();
  await expect(app.toast('updated')).toBeVisible();
  await expect(app.row(/SP-/)).toContainText('12 pc');
});

test('a second tap on "Save", before the page has gone, stores no empty line', async ({ app, page, server }) => {
  const [{ renewals }] = server.factory.certificates as any[];
  // Taken as a number now, because renewals is the live array and grows with the save.
  const { length } = renewals;
  await app.signIn('martin', '/risks/certificate/1');
  await app.button(/Renewals/).click();
  await app.button('Add').click();
  await app.input('Issuer').fill('TÜV');
  // A handle stays bound to this very button after the page was left, while a locator would search
  // again and wait for one that has gone.
  const save = await app.button('Save').elementHandle();
  await app.button('Save').click();
  // Runs inside the browser, so it can use nothing from this module. It clicks once per frame for
  // 1500 ms, about 90 times at 60 frames a second, and skips frames in which a loading overlay is
  // shown. It returns after the first click; the others follow while the test goes on.
  const tap = (button: Element | null) => {
    const end = Date.now() + 1500;
    const again = () => {
      if (!document.querySelector('ion-loading')) (button as HTMLElement).click();
      if (Date.now() < end) requestAnimationFrame(again);
    };
    again();
  };
  await page.evaluate(tap, save);
  await expect(page).toHaveURL(/certificate\/1$/);
  // Outlasts the remaining taps, so that the address and the number of rows are checked when no
  // more can come.
  await page.waitForTimeout(1500);
  await expect(page).toHaveURL(/certificate\/1$/);
  expect(renewals).toHaveLength(length + 1);
});

test('a line of a table that was added without a reply stands there, one that was refused keeps its form', async ({ app, server }) => {
  // The checks below rely on the server adding to this same array.
  const rows = workOrder(server).freetables.wo_ft1;
  const add = `POST maintenance/work_orders/${wo_id}/freetables`;
  await app.signIn('martin', `/dialogs/${wo_id}`);
  await app.button('free table').click();
  await app.button('Add').click();
  await app.input('Measuring point').fill('Bearing A');
  await app.input('Value').fill('3');
  server.set({ match: add, answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Close').click();
  await app.answer('Ok');
  await expect(app.top.getByRole('cell', { name: 'Bearing A' })).toBeVisible();
  // For an array toMatchObject compares the length as well, so exactly one row is expected. The
  // typed "3" has to arrive as a number.
  expect(rows).toMatchObject([{ wo_ft1_field_1: 'Bearing A', wo_ft1_field_2: 3 }]);

  await app.button('Add').click();
  await app.input('Measuring point').fill('Bearing B');
  // A refusal stores nothing, unlike a lost answer. So the form must still hold Bearing B after
  // Cancel, and rows stays at one.
  server.set({ match: add, answer: 412, body: { message: 'The table is full.' }, times: 1 });
  await app.button('Save').click();
  await app.alert('The table is full').getByRole('button').click();
  await app.button('Close').click();
  await app.answer('Cancel');
  await expect(app.input('Measuring point')).toHaveValue('Bearing B');
  await app.button('Close').click();
  await app.answer('Ok');
  await expect(app.top.getByRole('cell', { name: 'Bearing A' })).toBeVisible();
  expect(rows).toHaveLength(1);
});

test('of several ticked rows the refused one stays; nothing above its maximum is sent', async ({ app, server }) => {
  const add = `POST maintenance/work_orders/${wo_id}/sp`;
  await app.signIn('martin', `/lines/${wo_id}`);
  for (const part of ['SP-1002', 'SP-1003', 'SP-1004']) await line(app, part).click();
  const first = app.top.getByLabel('Quantity').first();
  // One value is too high, the other is no plain number. A single wrong row blocks the button for
  // all three.
  for (const wrong of ['5000', '4 pc']) {
    await first.fill(wrong);
    await expect(app.button('Add (3)')).toBeDisabled();
  }
  const { sp_current_quantity: all } = server.factory.spareParts.find(({ sp_code }) => sp_code === 'SP-1002')!;
  // The whole stock is the highest quantity that may pass, so the limit itself is tried.
  await first.fill(String(all));
  // Of two rules for the same call the one set later is used first. SP-1002 therefore meets the
  // lost answer, and in the second round SP-1003 is refused while SP-1004 still goes through.
  server.set({ match: add, answer: 412, body: { message: 'The stock is being counted.' }, times: 1 });
  server.set({ match: add, answer: 'lost', times: 1 });
  await app.button('Add (3)').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Add (3)').click();
  await app.alert('being counted').getByRole('button').click();
  await expect(line(app, 'SP-1002')).toBeHidden();
  await expect(line(app, 'SP-1004')).toBeHidden();
  await expect(app.button('Add (1)')).toBeEnabled();
  await expect(line(app, 'SP-1003')).toBeVisible();
  // SP-1002 stands here once although its answer was lost. The 1 of SP-1004 is what its untouched
  // field held.
  expect(workOrder(server).sp.map((row: any) => [row.sp_id, row.wo_sp_planned_quantity])).toEqual([
    [2, all],
    [4, 1],
  ]);
});

test('answers given in the list are saved one by one: a refused choice goes back, what got no answer is sent again', async ({
  app,
  page,
  server,
}) => {
  // The assignment yields the new array, so part is the object the server holds and the polls
  // below see each saved answer on it.
  const [part] = (workOrder(server).sp = [{ wo_spare_part_id: 900, sp_id: 3, sp: 'SP-1003', wo_sp_cond_ok: null, wo_sp_remarks: '' }]);
  const save = `PATCH maintenance/work_orders/${wo_id}/sp`;
  await app.signIn('martin', `/lines/${wo_id}`);
  await app.button(/Check/).click();
  server.set({ match: save, answer: 412, body: { message: 'Somebody else answers it.' }, times: 1 });
  await app.top.getByRole('radio', { name: 'No' }).click();
  await app.alert('Somebody else').getByRole('button').click();
  await expect(app.top.getByRole('radio', { name: 'No' })).not.toBeChecked();
  await app.top.getByRole('radio', { name: 'Yes' }).click();
  // Yes is kept as 1 and No as 0, while null means no answer yet. It is polled because a choice is
  // saved without a button that could be waited for.
  await expect.poll(() => part.wo_sp_cond_ok).toBe(1);

  // Without times it lasts until clear, so both the choice and the remark stay unsent.
  server.set({ match: save, answer: 'none' });
  await app.top.getByRole('radio', { name: 'No' }).click(); // without an answer it may have arrived
  await expect(app.toast('not connected')).toBeVisible();
  await app.input('Remarks').fill('Too short');
  await app.input('Remarks').blur();
  await app.button(/Employees/).click();
  await app.button(/Check/).click();
  // Going back has to ask first, as unsent answers would be lost. They must also have outlived the
  // change of segment.
  await app.button('back').click();
  await app.answer('Cancel');
  server.set({ clear: true });
  // Entering and leaving the field without typing is enough to send again, and the unsent No goes
  // along with the remark.
  await app.input('Remarks').click();
  await app.input('Remarks').blur();
  await expect.poll(() => part).toMatchObject({ wo_sp_remarks: 'Too short', wo_sp_cond_ok: 0 });
  await app.back();
  await expect(page).toHaveURL(/tabs/);
});

test('a choice that got no answer is sent again when the record is read', async ({ app, server }) => {
  // Row 900 gets the answer that fails. Row 901 is there to be deleted, which makes the app read
  // the record again without touching 900.
  workOrder(server).sp = [900, 901].map((wo_spare_part_id) => ({ wo_spare_part_id, sp_id: 3, sp: `SP-${wo_spare_part_id}` }));
  const save = `PATCH maintenance/work_orders/${wo_id}/sp`;
  await app.signIn('martin', `/lines/${wo_id}`);
  await app.button(/Check/).click();
  const reply = signal();
  server.set({ match: save, answer: 'lost', late: reply.given });
  await app.top.getByRole('radio', { name: 'Yes' }).first().click();
  await app.button(/Spare Parts/).click(); // its field is left before it fails
  reply.give();
  await expect(app.toast('not connected')).toBeVisible();
  server.set({ clear: true });
  await app.row('SP-901').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  // Takes the latest save in the log; 200 shows that it was sent once more after the failure.
  await expect.poll(() => server.log.filter(({ call }) => call.startsWith(save)).at(-1)!.status).toBe(200);
});

test('a choice saved while the record is read again stays', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.finished)!;
  const [part] = (work.sp = [{ wo_spare_part_id: 900, sp_id: 3, sp: 'SP-1003', wo_sp_cond_ok: null, wo_sp_remarks: '' }]);
  await app.signIn('martin', `/lines/${WORK.finished}`);
  await app.page.route('**/work_orders/**', (route) => route.continue()); // without it this browser holds back equal requests
  await app.button(/Spare Parts/).click();
  await app.row('SP-1003').click();
  await app.input('Planned Quantity').fill('2');
  const reading = signal();
  // The rule below is used up first, so the read held back here is the second one, which follows
  // the save.
  server.set({ match: `GET maintenance/work_orders/${WORK.finished}`, late: reading.given, times: 1 });
  server.set({ match: `GET maintenance/work_orders/${WORK.finished}`, times: 1 }); // the one before it is sent
  await app.button('Save').click();
  await app.button(/Check/).click();
  await app.top.getByRole('radio', { name: 'Yes' }).click();
  await expect.poll(() => part.wo_sp_cond_ok).toBe(1);
  reading.give();
  // The box is ticked already, so a check at once would pass before the late reading could
  // overwrite it.
  await app.page.waitForTimeout(500);
  await expect(app.top.getByRole('radio', { name: 'Yes' })).toBeChecked();
});
