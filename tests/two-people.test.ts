/*
 * Plays the colleague by writing straight into the server's records between two actions of the
 * signed-in user, so one browser is enough. The write falls after the page has read the record and
 * before the user's step is sent; moved to either side, it would test nothing. Where a step must
 * be refused, isTold waits for the message and closes it, and the test then checks that the record
 * holds no trace of the step. Other tests check the opposite, that changes which don't conflict
 * let the step through.
 */
import { WORK } from '../server/factory/work-orders';
import { App, expect, password, test } from './support';

// Two people on one record: what is closed by now keeps what it has, nobody signs other figures than those he has read, and in
// fields of their own both keep what they have written.

/** The page says that somebody else was faster, and the user looks again. */
async function isTold(app: App, reason: string | RegExp = /has changed since|can't be changed any more|is closed/i) {
  // The default covers three wordings of the same news; a test that expects another reason passes
  // its own.
  const told = app.alert(reason);
  await told.getByRole('button').first().click();
  // Waits until the message has closed, so that the next step doesn't meet it or mistake it for a
  // new one.
  await expect(told).toHaveCount(0);
}

test('a save keeps what a colleague has changed in other fields; in the same one the last writer wins', async ({ app, server }) => {
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0034')!;
  await app.signIn('martin', '/purchase/purchase-order/PO-0034');
  await app.input('Description').fill('Urgent');
  // The colleague writes the field that the user is typing in, and another one. The later save
  // wins the description, but the date must survive, which it wouldn't if the save sent back the
  // whole record as first read.
  Object.assign(order, { order_description: 'No hurry', order_request_date: '2031-05-06' });
  await app.button('Save').click();
  await expect.poll(() => order.order_description).toBe('Urgent');
  expect(String(order['order_request_date'])).toContain('2031-05-06');
});

test('a form is not saved in an order that was validated meanwhile; what was typed is still there', async ({ app, page, server }) => {
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0034')!;
  const { order_description } = order;
  await app.signIn('martin', '/purchase/purchase-order/PO-0034');
  await app.input('Description').fill('Urgent');
  order.order_status = 6;
  await app.button('Save').click();
  // The message itself repeats what he typed, so the text isn't lost when the page goes on to the
  // validated order.
  await expect(app.alert()).toContainText('Urgent');
  await isTold(app);
  await expect(page.locator('ion-app')).toContainText('6. Validated');
  expect(order.order_description).toBe(order_description);
});

test('a line is not saved in a document that was validated meanwhile', async ({ app, server }) => {
  const issue = server.factory.issues.find(({ issue_code }) => issue_code === 'ISS-0040')!;
  await app.signIn('martin', '/stock/issue/ISS-0040/details/4000');
  await app.input('Remarks').fill('Urgent');
  issue.issue_status = 6;
  await app.button('Save').click();
  await isTold(app);
  await expect(app.button('Save')).toBeHidden();
  // Searches the whole document with its lines, so it holds whichever field a remark would have
  // been stored in.
  expect(JSON.stringify(issue)).not.toContain('Urgent');
});

test('a field that is saved at once stays as it was in a permit that was cancelled meanwhile', async ({ app, page, server }) => {
  const permit = server.factory.permits[4];
  await app.signIn('tina', '/maintenance/permits/5');
  await app.input('Who watches').fill('Everybody');
  // Filling alone doesn't save; leaving the field with Tab does. The permit is cancelled between
  // the two.
  permit.permit_status = 9;
  await page.keyboard.press('Tab');
  await isTold(app);
  expect(JSON.stringify(permit)).not.toContain('Everybody');
});

test('what was approved meanwhile is not deleted', async ({ app, server }) => {
  const { indicatorGroups } = server.factory;
  const group = indicatorGroups.find(({ code }) => code === 'IG-0004')!;
  await app.signIn('martin', '/assets/indicator-group/IG-0004');
  await app.button('Delete').click();
  await expect(app.alert()).toBeVisible();
  // Approved while the question is open: his answer comes too late, and the group must still be in
  // the list.
  group['status'] = 6;
  await app.answer('Ok');
  await isTold(app);
  await expect(app.button('Delete')).toBeHidden();
  expect(indicatorGroups).toContain(group);
});

test('work that was cancelled meanwhile is neither started nor worked on', async ({ app, server }) => {
  // Mapping over the two ids keeps their order, so the first record found is the one to start and
  // the second the one to work on.
  const [start, task] = [WORK.scheduled, WORK.preventive].map((id) => server.factory.workOrders.find(({ wo_id }) => wo_id === id)!);
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.scheduled}`);
  await app.button('Start').click();
  await expect(app.alert()).toBeVisible();
  start.wo_status = 9;
  await app.answer('Ok');
  await isTold(app);
  await expect(app.row('Status')).toContainText('9. Cancelled');
  expect(start.wo_status).toBe(9);

  // Set before the page is opened, so that its tasks can be worked on; the cancellation follows
  // once the remark has been typed.
  task.wo_status = 5;
  await app.open(`/maintenance/work-order-execute/${WORK.preventive}`);
  await app.top.locator('app-work-order-tasks ion-item').first().click();
  await app.row('Clean sensors').click();
  await app.input('Remark').fill('Dusty');
  task.wo_status = 9;
  await app.button('Issue Fixed').click();
  await isTold(app);
  expect(JSON.stringify(task.tasks)).not.toContain('Dusty');
});

test('who finishes work that a colleague has paused meanwhile looks again, and is asked to start it', async ({ app, server }) => {
  server.set({ config: { 21: '0', 89: 0 } });
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  const finish = app.button('Finish Work order');
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await finish.click();
  await expect(app.alert()).toBeVisible();
  // Paused while he is being asked. His Ok is refused, and the same button then leads to a
  // different question, whose Ok sets the status back to 5.
  work.wo_status = 4;
  await app.answer('Ok');
  await isTold(app);
  await finish.click();
  await app.alert('not started yet').getByRole('button', { name: 'Ok' }).click();
  await expect.poll(() => work.wo_status).toBe(5);
});

test('work does not start while a permit is open that a colleague has asked for since', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.scheduled)!;
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.scheduled}`);
  await app.button('Start').click();
  await expect(app.alert()).toBeVisible();
  // An existing permit is tied to this work order and opened while the question is on screen. The
  // work order itself hasn't changed, so the server's answer has to stop the start, and the status
  // stays 3.
  Object.assign(server.factory.permits[0], { wo_id: WORK.scheduled, permit_status: 0 });
  await app.answer('Ok');
  await isTold(app, 'permits are still open');
  expect(work.wo_status).toBe(3);
});

test('work pauses while colleagues say something and enter their hours', async ({ app, server }) => {
  server.set({ config: { 62: 0 } });
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.button('On hold').click();
  await expect(app.alert()).toBeVisible();
  // Neither feedback nor hours stand in the way of a pause: no message is expected here, and the
  // page shows the colleague's words afterwards.
  work.wo_feedback = [{ wo_feedback_id: 1, feedback: 'Hoses are here' }];
  work.employees[0].wo_worked_hour = '07:55';
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('4. ');
  await expect(app.top).toContainText('Hoses are here');
  expect(work.wo_status).toBe(4);
});

test('who signs looks at figures again that have changed since his tap; then he signs', async ({ app, server }) => {
  const purchase = server.factory.lifeCycle.purchases.rows.find(({ code }) => code === 'PR-26-0033')!;
  // The callback runs when name and password are filled in and just before they are confirmed, the
  // last moment at which figures can change unseen. Without an argument nothing happens in
  // between.
  const sign = async (meanwhile = () => {}) => {
    await app.button('同意').click();
    await app.input('账号').fill('rosa');
    await app.input('密码').fill(password);
    meanwhile();
    await app.button('确认').click();
  };
  await app.signIn('rosa', '/life_cycle/purchases/PR-26-0033');
  await app.row('审批流程').click();
  await sign(() => (purchase.details[0].tax_amount = 7777));
  await isTold(app);
  await expect(app.page.locator('ion-app')).toContainText('7777');
  // The first attempt must leave the list empty. The second, with 7777 on the page and no further
  // change, adds exactly one entry.
  expect(purchase.approval.list).toHaveLength(0);
  await sign();
  await expect.poll(() => purchase.approval.list).toHaveLength(1);
});

test('nobody chooses who is to sign what has been submitted meanwhile', async ({ app, server }) => {
  // Takes any purchase with status 0 that has at least one line; a length of 0 counts as false and
  // is passed over.
  const purchase = server.factory.lifeCycle.purchases.rows.find(({ status, details }) => status === 0 && details.length)!;
  purchase.added_by_id = 2;
  await app.signIn('martin', `/life_cycle/purchases/${purchase.code}`);
  await app.row('审批流程').click();
  await app.top.locator('app-validators').getByRole('button', { name: 'Add' }).last().click();
  await expect(app.row('Sven Olsen')).toBeVisible();
  purchase.status = 5;
  // Empties the log in place, so that only calls made by the choice itself are counted. Readings
  // are allowed among them, anything that writes is not.
  server.log.length = 0;
  await app.row('Sven Olsen').click();
  await isTold(app);
  expect(server.log.filter(({ call }) => !call.startsWith('GET'))).toEqual([]);
});

test('what was entered in a dialog stays there when its step is refused', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1006)!;
  await app.signIn('martin', '/maintenance/work-order-execute/1006');
  await app.button('Confirm Work Order').click();
  await app.row('Failure Completely Repaired').click();
  await app.input('Feedback').fill('Runs well');
  // The status changes when the dialog has already been filled in. After the refusal the dialog
  // must still be open with the text in it, so he needn't type it again.
  work.wo_status = 8;
  await app.button('Save').click();
  await isTold(app);
  await expect(app.input('Feedback')).toHaveValue('Runs well');
});

test('who corrects himself at once has his last word stored, however late the answers are', async ({ app, page, server }) => {
  const { assets, workOrders } = server.factory;
  const { wo_freefields } = workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  const asset = assets.find(({ asset_code }) => asset_code === 'L3-FIL')!;
  wo_freefields.wo_ff_2 = 5;
  asset['disposal_ff_3'] = 'Scrap dealer';
  // Answers to PATCH come 1.5 seconds late, so the second entry is made before the first has been
  // answered.
  server.set({ match: 'PATCH', late: 1500 });
  await app.signIn('martin', `/maintenance/work-order-execute/${WORK.underWay}`);
  for (const text of ['7', '77']) {
    await app.input('Oil used').fill(text);
    await page.keyboard.press('Tab');
  }
  // Had the first value been stored last, this would end at 7. Number() accepts the value whether
  // it is kept as text or as a number.
  await expect.poll(() => Number(wo_freefields.wo_ff_2)).toBe(77);
  await expect(app.input('Oil used')).toHaveValue('77');

  await app.open('/assets/register/L3-FIL');
  await app.choose('Goes to', 'Museum');
  await app.choose('Goes to', 'Buyer');
  await expect.poll(() => asset['disposal_ff_3']).toBe('Buyer');
  await expect(app.row('Goes to')).toContainText('Buyer');
  // His own earlier entry must not be reported to him as somebody else's change.
  await expect(app.alert()).toHaveCount(0);
});

test('a record that the page cannot draw says so, and can be read again', async ({ app, page }) => {
  await app.signIn('martin');
  // In place before the record is opened, so the first reading brings nothing to draw. Retry can
  // succeed only after the route has been removed.
  await page.route('**/requests/request/544', (route) => route.fulfill({ json: { data: { item: null } } }));
  await app.open('/request/request-view/544');
  await expect(app.top).toContainText('something went wrong');
  await page.unroute('**/requests/request/544');
  await app.button('Retry').click();
  await expect(app.button('Validation')).toBeVisible();
});
