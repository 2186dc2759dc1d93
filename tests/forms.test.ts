/*
 * Types and taps in forms as a user would, and checks what a field accepts, what it says about the
 * rest and what is finally stored. Some tests use the pages /blocks and /texts, where elements
 * such as #changes and #plain print what the fields hand on; others work on real screens and read
 * the rows of server.factory afterwards. Several of them first put a row into an awkward state,
 * with a zero date, no person or strange markup, and then open the page that has to cope with it.
 */
import { WORK } from '../server/factory/work-orders';
import { expect, test } from './support';

test('a form is filled in by hand: whole rows take the tap, the keyboard leads on, nothing is chosen by accident', async ({
  app,
  page,
}) => {
  await app.signIn('martin', '/blocks?show=form');
  // The fields carry their names as aria-label, so this tells which one the next key would go to.
  const focused = () => page.evaluate(() => document.activeElement!.getAttribute('aria-label'));
  const changes = app.top.locator('#changes');

  // Taps the label, not the field. The typing that follows only arrives if the whole row passes
  // the focus on.
  await app.top.getByText('text', { exact: true }).click();
  await page.keyboard.type('One line');
  await page.keyboard.press('Enter');
  expect(await focused()).toBe('number');
  // Made of characters that numbers may contain, but not a number. The text must stay for
  // correction and must not hold the user back from the next field.
  await page.keyboard.type('1-2');
  await page.keyboard.press('Enter');
  expect(await focused()).toBe('area');
  await expect(app.input('number')).toHaveValue('1-2'); // to be put right
  await expect(app.row('number')).toContainText('Enter a number');
  await app.input('number').fill('');
  // Sent key by key, because a field could swallow the comma while it is being typed, which fill
  // would not show.
  await app.input('number').pressSequentially('8,5'); // in an English browser
  await page.keyboard.press('Enter');
  await expect(app.input('text')).toHaveValue('One line');

  // Visiting a field and leaving it unchanged must not be reported as a change.
  await app.row('Instandhaltung').click();
  await page.keyboard.press('Tab');
  await expect(changes).toHaveText('');
  await app.input('Instandhaltung').fill('North');
  // Not a number, so nothing is handed on: ff_2 is missing from the changes until 0 is entered.
  // That 0 then has to count as a value, not as empty.
  await app.input('Temperature').fill('20 °C');
  await app.input('Temperature').blur();
  await expect(changes).toHaveText('ff_1=North');
  await app.input('Temperature').fill('0');
  await app.row('Exposure').click();
  await app.button('Cancel').click();
  await expect(changes).toHaveText('ff_1=North ff_2=0');
  await app.row('Exposure').click();
  // 0 hours and 5 minutes become 00:05, and the dialog shows 05 when it is opened again. Clearing
  // it hands on an empty ff_3, which is added to the printed list behind the earlier one.
  await app.input('Hour').fill('0');
  await app.input('Minute').fill('5');
  await app.button('Ok').click();
  await app.row('Exposure').click();
  await expect(app.input('Minute')).toHaveValue('05');
  await app.button('Clear').click();
  await app.button('Ok').click();
  await expect(changes).toHaveText('ff_1=North ff_2=0 ff_3=00:05 ff_3=');

  // A double tap opens one picker and chooses nothing in it.
  await app.row('Picked').click({ clickCount: 2, delay: 60 });
  await expect(app.row('Baltic Seals')).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(1);
  // The second tap comes when the choice has already been made. It must neither undo that choice
  // nor take another.
  await app.row('Baltic Seals').click({ clickCount: 2, delay: 60 });
  await expect(app.row('Picked')).toContainText('Baltic Seals');
  await app.button(/^Clear$/).click();
  await expect(app.row('Picked')).not.toContainText('Baltic Seals');
});

test('what is no number, or beyond the limits, is not sent, and the user hears why', async ({ app, server }) => {
  const movement = server.factory.repairableMovements.find(({ movement_id }) => movement_id === 528)!;
  movement.repairable_price = 800;
  await app.signIn('sven', '/stock/movements/528');
  // With a point, a comma and a currency sign this is refused rather than guessed at, and the
  // stored 800 stays. The same amount as 1250,50 is accepted and arrives as the number 1250.5.
  await app.input('Unit Price').fill('1.250,50 €');
  await expect(app.row('Unit Price')).toContainText('Enter a number');
  await expect(app.button('Save')).toBeDisabled();
  expect(movement.repairable_price).toBe(800);
  await app.input('Unit Price').fill('1250,50');
  await app.button('Save').click();
  await expect(app.toast('updated')).toBeVisible();
  expect(movement.repairable_price).toBe(1250.5);

  const [plan] = server.factory.plans;
  await app.signIn('martin', `/engineering/maintenance-plans-edit/${plan.mp_code}`);
  // A number, but not a whole one: the period has a stricter rule than the price above.
  await app.input('Period').fill('1.5');
  await expect(app.row('Period')).toContainText('Enter a whole number');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Period').fill('3');
  await app.button('Save').click();
  await expect(app.toast('updated')).toBeVisible();
  expect(plan.mp_period).toBe(3);

  await app.open('/purchase/purchase-order/PO-0033');
  await app.row(/SP-/).click();
  // A proper number again, this time below the lower limit. The row names the limit, and Save
  // stays disabled.
  await app.input('Quantity').fill('-3');
  await expect(app.row('Quantity')).toContainText('≥ 0');
  await expect(app.button('Save')).toBeDisabled();
});

test('a text that the server refuses holds up the end of the work, and no pause', async ({ app, server }) => {
  server.set({ config: { 62: 0 } });
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  // Holds for the rest of the test, so each attempt to save the text is refused, not just the
  // first.
  server.set({ match: `PATCH maintenance/work_orders/${WORK.underWay}`, answer: 412, body: { message: 'Locked by the office.' } });
  const refused = () => app.alert('Locked').getByRole('button').click();
  await app.input('Tested by').fill('Tina');
  await app.input('Tested by').blur();
  await refused();
  // Finishing tries the unsaved text once more. Its refusal stops the finish, and the check below
  // makes sure that one message is all the user gets.
  await app.button('Finish Work order').click();
  await refused();
  await expect(app.alert()).toHaveCount(0);
  await app.button('On hold').click();
  await app.alert('to hold').getByRole('button', { name: 'Ok' }).click();
  await expect.poll(() => work.wo_status).toBe(4);
  // The refused text is still in its field after the pause, so it is not lost to the user.
  await expect(app.input('Tested by')).toHaveValue('Tina');
});

test('what a message names stands on the screen once that is closed', async ({ app, page, server }) => {
  // Skips the first line and makes the rest optional, so that the message about an empty field can
  // only mean the first.
  const [, ...others] = server.factory.permits.find(({ permit_id }) => permit_id === 5)!.details[0].lines;
  for (const line of others) line.line_is_required = 0;
  // So small that the row named in the message is not in view just by chance.
  await page.setViewportSize({ width: 360, height: 480 });
  await app.signIn('tina', '/maintenance/permits/5');
  await app.button(/^Sign$/).click();
  await app.alert('A mandatory field is empty: Who watches').getByRole('button').click();
  await page.waitForTimeout(1000); // the button that was tapped gets the focus back
  await expect(app.row(/Who watches/)).toBeInViewport();
});

test('a heading among the own fields of a customer takes no text, unless all of them do', async ({ app, server }) => {
  const heading = (module: string, name: string) => ({ module, name, description: 'Fire protection', type: 'title', readonly: 0 });
  // Both modules get the same definition of type title. On the asset form it is a bare heading,
  // while the project screen makes a field of it that can be filled in.
  server.set({ basicData: { freefields: [heading('asset_register', 'asset_ff_1'), heading('eng_project', 'project_ff_1')] } });
  await app.signIn('martin', '/assets/register-create/L1-FIL');
  await expect(app.row(/^ *Fire protection *$/)).toBeVisible();
  await expect(app.input('Fire protection')).toBeHidden();
  await app.open('/engineering/projects');
  await expect(app.input('Fire protection')).toBeVisible();
});

test('a time is proposed as it stands, and can be set to now', async ({ app, server }) => {
  const time = app.row('Failure time');
  // The Swedish format gives "2030-01-31 14:05:09", which is cut to "2030-01-31 14" and becomes
  // "2030/01/31 14". Leaving out the minutes keeps the test from failing when one passes; only a
  // change of the hour in between could still do that.
  const clock = () => new Date().toLocaleString('sv', { timeZone: 'Europe/Berlin' }).slice(0, 13).replaceAll('-', '/');
  await app.signIn('martin', `/request/request-create/${server.factory.requests[0].mr_id}`);
  await expect(time).toContainText('06:50');
  await time.click();
  // Confirming without touching anything must keep the time of the record and not replace it by
  // the present one.
  await app.button('Ok').click();
  await expect(time).toContainText('06:50');
  await time.click();
  await app.button('Now').click();
  await app.button('Ok').click();
  await expect(time).not.toContainText('06:50');
  await expect(time).toContainText(clock());
});

test('work for which the server has nobody (0) and no time (0000-00-00) is planned once both are entered', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1078)!;
  // Neither this date nor the person 0 is empty in the sense of JavaScript's null, yet both have
  // to be shown as Required.
  const never = '0000-00-00 00:00:00';
  Object.assign(work, { wo_responsible_id: 0, responsible: '', wo_schedule_time: never, wo_target_time: never });
  await app.signIn('martin', '/request/request-view/543');
  await expect(app.row('Responsible')).toContainText('Required');
  await app.choose('Responsible', 'Tom Weber');
  // The button is checked before each time is entered, so it must stay disabled even when only the
  // target time is missing.
  for (const time of ['Schedule Time', 'Target Time']) {
    await expect(app.button('Schedule Work Order')).toBeDisabled();
    await expect(app.row(time)).toContainText('Required');
    await app.row(time).click();
    // The proposed time is confirmed as it is; that alone has to turn the zero date into a real
    // one.
    await app.button(/^ok$/i).click();
  }
  await app.button('Schedule Work Order').click();
  await expect.poll(() => work).toMatchObject({ wo_status: 3, wo_responsible_id: 5 });
});

test('losses are typed as hours and minutes, and arrive as seconds', async ({ app, server }) => {
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.finished}`);
  await app.button('Confirm Work Order').click();
  await app.row('Production Losses').click();
  await app.input('Hour').fill('0');
  await app.input('Minute').fill('0');
  await app.button('Ok').click();
  // Zero hours and zero minutes lead to a question. Cancel returns to the dialog, which is still
  // open for the next steps.
  await app.answer('Cancel'); // is it meant?
  await app.button('Clear').click();
  await app.input('Hour').fill('1.5');
  await expect(app.button('Ok')).toBeDisabled();
  // Minutes left blank count as none: 2 hours are shown as 02:00 and stored as 2 × 3600 = 7200
  // seconds.
  await app.input('Hour').fill('2'); // and no minutes
  await app.button('Ok').click();
  await expect(app.row('Production Losses')).toContainText('02:00');
  await app.row('Fully Executed').click();
  await app.button('Save').click();
  await expect(app.toast('Successfully updated')).toBeVisible();
  expect(server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.finished)).toMatchObject({ wo_status: 7, wo_prod_losses: 7200 });
});

test('a text is edited as it is stored, plain or formatted, and follows its record', async ({ app, page }) => {
  await app.signIn('martin', '/texts');
  const [plain, formatted] = [0, 1].map((i) => app.top.locator('.ql-editor').nth(i));
  // Taken for markup, "<max bar" would disappear. In the plain editor it has to be ordinary text.
  await expect(plain).toHaveText('Pressure <max bar');
  await expect(formatted.locator('strong')).toHaveText('oil');
  await expect(formatted).not.toContainText('alert');

  await plain.press('End');
  await page.keyboard.type('!');
  // The tap puts the cursor into the list entry, and End moves it behind the word, so the addition
  // lands inside the li.
  await formatted.getByText('first').click();
  await page.keyboard.press('End');
  await page.keyboard.type(' of all');
  await expect(app.top.locator('#plain')).toHaveText('Pressure <max bar!');
  await expect(app.top.locator('#formatted')).toHaveText(
    '<p style="text-align: center;">Check the <strong>oil</strong></p><ul><li>first of all</li></ul>',
  );

  // Cancel has to reset the editors themselves, not only the values behind them. The typing that
  // follows shows this: the result has "High. " in front and no exclamation mark left over.
  await app.button('Cancel').click();
  await expect(plain).toHaveText('Pressure <max bar');
  await expect(formatted.locator('li')).toHaveText('first');
  await plain.press('Home');
  await page.keyboard.type('High. ');
  await expect(app.top.locator('#plain')).toHaveText('High. Pressure <max bar');
});

test('a formatted text stays as it is, but loads and runs nothing that its writer has chosen', async ({ app, page, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1042)!;
  // Formatting that must come back character for character after an edit elsewhere in the text:
  // colours, alignment, a list, a table, an embedded picture and an ordinary link.
  const kept = [
    '<h2>Oil</h2><p style="text-align: center;"><strong>Check</strong> the <span style="color: rgb(230, 0, 0);">red</span> mark</p>',
    '<ol><li>open</li><li>fill</li></ol>',
    '<table style="border: 1px solid #000;"><tbody><tr><td data-row="1">1</td><td data-row="1">2</td></tr></tbody></table>',
    '<p><img src="data:image/gif;base64,R0lGODlhAQABAAAAACw=" width="40"></p>',
    '<p><a href="https://plant.example/oil" rel="noopener noreferrer" target="_blank">Manual</a></p>',
  ].join('');
  const strange = [
    '<p class="ql-video" src="https://strange.example/">Sign in</p><iframe src="https://strange.example/"></iframe>',
    '<script>document.body.remove()</script><p><img src="data:," onerror="document.body.remove()">',
    '<a href="javascript:document.body.remove()">here</a></p>',
  ].join('');
  work.wo_description = kept + strange;
  await app.signIn('martin', '/maintenance/work-order-execute/1042');
  await app.button('Update Work Order').click();
  const editor = app.top.locator('.ql-editor');
  // These words belong to the appended part, so once they appear the whole text is in the editor
  // and counting the frames means something.
  await expect(editor).toContainText('Sign in');
  await expect(page.locator('iframe')).toHaveCount(0);
  await editor.press('ControlOrMeta+End');
  // Without a change there would be nothing to save, and the stored text would not pass through
  // the editor at all.
  await page.keyboard.type('!');
  await app.button('Save').click();
  // The words and the picture remain. The frame, the script, the onerror and the attributes of the
  // first paragraph are gone, and the link now leads to about:blank.
  const harmless = '<p>Sign in</p><p><img src="data:,"><a href="about:blank" rel="noopener noreferrer" target="_blank">here</a>!</p>';
  await expect.poll(() => work.wo_description).toBe(kept + harmless);
});

test('the spare parts in stock are those in stock now', async ({ app, server }) => {
  const [part] = server.factory.spareParts;
  part.sp_current_quantity = 0;
  await app.signIn('martin', '/blocks');
  await app.row(/^ *sparePart/).click();
  const inStock = app.button('Quantity > 0');
  await inStock.click();
  // Waits for the filtered list to have rows, since the part would also be hidden in an empty one.
  await expect(app.row(/./)).toBeVisible();
  await expect(app.row(part.sp_code)).toBeHidden();
  await inStock.click();
  await expect(app.row(part.sp_code)).toBeVisible();
  // Changed on the server while the picker is open. Applying the filter again has to fetch the
  // list anew; the earlier filtered result did not contain this part.
  part.sp_current_quantity = 7;
  await inStock.click();
  await expect(app.row(part.sp_code)).toContainText('7');
});

test('a department comes with its own person', async ({ app }) => {
  await app.signIn('martin', '/life_cycle/arrivals/create');
  await app.choose('收货人', 'Tina Brandt');
  await expect(app.row('收货人部门')).toContainText('L3 Line 3');
  // The form has two departments, each tied to its own person. Choosing the receiver must not fill
  // the one that belongs to the initiator.
  await expect(app.row('发起人部门')).not.toContainText('L3 Line 3');
});
