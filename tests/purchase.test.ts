/*
 * Plays buying through the app's pages: requisitions, orders, contracts and suppliers, from the
 * empty form to the last status. Requisitions and orders share the later steps, submitted (5),
 * validated (6) and cancelled (9); a requisition may be pre-submitted (1) and pre-validated (2)
 * before. What the page shows is compared with the live objects of the server's factory, where new
 * entries stand first. Tests change these objects after a page has loaded to play a faster
 * colleague, and script refused, lost or late replies just before the tap that meets them.
 */
import { WORK } from '../server/factory/work-orders';
import { expect, signal, test } from './support';

test('a work order gets a requisition, with its part once', async ({ app, page, server }) => {
  server.set({ config: { 80: 1, 120: 1 } });
  const { requisitions } = server.factory;
  await app.signIn('tom', `/maintenance/work-order-execute/${WORK.finished}`);
  await app.top.locator('ion-segment-button', { hasText: 'Spare Parts' }).click();
  await app.button('Create Requisition').click();
  await expect(app.row('Work Order')).toContainText(String(WORK.finished));
  await app.input('Description').fill('For the filler');
  await app.choose('Location', 'L2');
  await app.button('Create').click();
  // The number follows from what the factory holds at the start, where REQ-0068 exists already.
  // More requisitions there would shift it.
  await expect(page).toHaveURL(/requisition\/REQ-0069$/);

  await app.button('Add').click();
  await app.choose('Code', 'Solenoid valve');
  // The price comes with the chosen part and is not typed.
  await expect(app.input('Unit Price')).toHaveValue('85');
  await app.input('Quantity').fill('2');
  await app.button('Save').click();
  // The missing field is reported before the lost reply below is set up, so this first try can't
  // use it up.
  await expect(app.toast('A mandatory field is empty: Used in')).toBeVisible();
  await app.input('Used in').fill('Filler L2');
  // The server stores the part, but the page is told of no connection. The user then leaves the
  // form, and the list has to show the part from the server.
  server.set({ match: 'POST purchase/requisitions/REQ-0069/details', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Back').click();
  await app.answer('Ok');
  await expect(app.row('SP-1028 Solenoid valve')).toContainText('2 pc');
  // The count proves that the part is there once, which the row's text alone would not.
  await expect(app.top.getByText('Requisition List (1)')).toBeVisible();

  await app.button('Pre-submit').click();
  await app.row('Sven Olsen').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('1. Pre-submitted');
  // Arrays have to agree in length here, so a second copy of the part in details would fail as
  // well.
  expect(requisitions[0]).toMatchObject({
    requisition_wo_id: WORK.finished,
    wo_name: 'Monthly service Rinser L1',
    requisition_status: 1,
    details: [{ sp_id: 28, requisition_qty: 2, requisition_estimated_unit_price: 85, requisition_details_ff_2: 'Filler L2' }],
  });

  await app.open(`/maintenance/work-order-execute/${WORK.finished}`);
  await app.top.locator('ion-segment-button', { hasText: 'Spare Parts' }).click();
  await app.button('Requisitions').click();
  await expect(app.row('REQ-0069')).toContainText('For the filler');
  await expect(app.row('REQ-0068')).toBeHidden(); // it is for something else
});

test('an order is written with its parts, and submitted to whoever validates it', async ({ app, page, server }) => {
  const { orders } = server.factory;
  await app.signIn('sven', '/purchase/purchase-order-list');
  await app.button('Add').click();
  await app.choose('Supplier', 'BAL/02');
  // A supplier alone isn't enough: the location is needed before the order can be created.
  await expect(app.button('Create')).toBeDisabled();
  await app.choose('Location', 'WH Warehouse');
  await app.button('Create').click();
  await expect(page).toHaveURL(/purchase-order\/PO-0035$/);
  // Two parts are entered so that one can be deleted. Waiting for the row at the end of each round
  // makes sure that the form is done before "Add" is pressed again.
  for (const [part, quantity] of [
    ['SP-1002', '3'],
    ['SP-1003', '4'],
  ]) {
    await app.button('Add').click();
    await app.choose('Code', part);
    await app.input('Quantity').fill(quantity);
    await app.input('Unit Price').fill('12.5');
    await app.button('Save').click();
    await expect(app.row(part)).toContainText(quantity);
  }
  await app.row('SP-1002').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.row('SP-1002')).toBeHidden();
  await app.button('Submit').click();
  await app.row('Martin Keller').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('5. Submitted');
  await expect(app.button('Submit')).toBeHidden();
  // Exactly one call to submit may be in the log, and it names employee 2, who is Martin Keller.
  expect(server.log.filter(({ call }) => call.endsWith('/submit'))).toMatchObject([{ body: { submit_to: 2 } }]);
  expect(orders[0]).toMatchObject({ supplier_id: 2, order_location_id: 13 });
  // SP-1002 was deleted, so SP-1003 is left alone, with 4 pieces at 12.5. The typed texts arrive
  // as numbers.
  expect(orders[0].details).toMatchObject([{ sp_id: 3, order_qty: 4, order_unit_price: 12.5 }]);
});

test('a photo taken before the requisition is created belongs to it', async ({ app, page }) => {
  await app.signIn('tom', '/purchase/requisition');
  await app.input('Description').fill('Like this one');
  await app.choose('Location', 'L2');
  // There is no requisition yet that the photo could belong to. It is kept on the form and has to
  // reach the new one when that is created.
  await app.choosePhoto();
  await expect(app.row('valve.png')).toBeVisible();
  await app.button('Create').click();
  // Waiting for the new address first makes sure that the photo is then looked for on the created
  // requisition, not on the form.
  await expect(page).toHaveURL(/requisition\/REQ-0069$/);
  await expect(app.row('valve.png')).toBeVisible();
});

test('a requisition goes from one to the next, and a refused step leaves it as it was', async ({ app, server }) => {
  server.set({ config: { 120: 1 } });
  const page = '/purchase/requisition/REQ-0066';
  await app.signIn('sven', page);
  await app.button('Pre-validate').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('2. Pre-validated');
  // Sven has done his step, and the final validation isn't offered to him.
  await expect(app.button('Validation')).toBeHidden();

  await app.signIn('tom', page);
  // Used twice, for the refused try and for the one that succeeds, so both take the same path and
  // check the same choice of people.
  const submit = async () => {
    await app.button('Submit').click();
    await expect(app.row('Martin Keller')).toBeVisible();
    await expect(app.row('Sven Olsen')).toBeHidden(); // he looks at them first
    await app.row('Martin Keller').click();
    await app.answer('Ok');
  };
  // It holds for one call: the first submit is refused and leaves status 2, the second goes
  // through.
  server.set({ match: 'POST purchase/requisitions/REQ-0066/submit', answer: 412, body: { message: 'The budget is spent.' }, times: 1 });
  await submit();
  await app.alert('budget').getByRole('button').click();
  await expect(app.row('Status')).toContainText('2. Pre-validated');
  await submit();
  await expect(app.row('Status')).toContainText('5. Submitted');
  await expect(app.button('Add')).toBeHidden();
  // A submitted requisition can still be read down to its parts, but the part opens without a way
  // to save it.
  await app.row('O-ring 20x3').click();
  await expect(app.row('Unit Price')).toBeVisible();
  await expect(app.button('Save')).toBeHidden();
  // The last call is taken, because the log may hold the refused one too.
  expect(server.log.filter(({ call }) => call.endsWith('/submit')).at(-1)).toMatchObject({ body: { submit_to: 2 } });

  await app.signIn('martin', page);
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Validated');
  await expect(app.button('Decline')).toBeHidden();
  // The first requisition is validated and can't be declined any more, so declining is tried on
  // another one.
  await app.open('/purchase/requisition/REQ-0067');
  await app.button('Decline').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('9. Cancelled');
});

test('an order stands as the server has it: when declining is refused, when a colleague was faster, and when it is declined', async ({
  app,
  page,
  server,
}) => {
  // The reference is kept through the whole test, both to change the status behind the page's back
  // and to read what became of it.
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0033')!;
  await app.signIn('sven', '/purchase/purchase-order-list');
  await app.row('PO-0033').click();
  server.set({ match: 'PUT purchase/purchase_orders/PO-0033', answer: 412, body: { message: 'It has left.' }, times: 1 });
  await app.button('Decline').click();
  await app.answer('Ok');
  await app.alert('It has left').getByRole('button').click();
  // The page may not run ahead of the server: after the refusal the order still counts as
  // submitted.
  await expect(app.row('Status')).toContainText('5. Submitted');

  // A colleague validates the order while the page still shows it as submitted. Declining now must
  // not turn 6 into 9; the page has to take over the new status instead.
  order.order_status = 6;
  await app.button('Decline').click();
  await app.answer('Ok');
  await app.look();
  await expect(app.row('Status')).toContainText('6. Validated');
  await expect(app.button('Decline')).toBeHidden();
  expect(order.order_status).toBe(6);

  order.order_status = 5;
  // Setting the status back happens in the factory alone, so the page has to load again before it
  // offers "Decline".
  await page.reload();
  await app.button('Decline').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('9. Cancelled');
  expect(order.order_status).toBe(9);
});

test('nobody pre-validates what a colleague has submitted meanwhile', async ({ app, server }) => {
  const { requisitions } = server.factory;
  server.set({ config: { 120: 1 } });
  const requisition = requisitions.find(({ requisition_code }) => requisition_code === 'REQ-0066')!;
  await app.signIn('sven', '/purchase/requisition/REQ-0066');
  // Waits until the page has loaded the old status. If the change below came earlier, the page
  // would open with status 5 and the race would not take place.
  await expect(app.row('Status')).toContainText('1. Pre-submitted');
  requisition.requisition_status = 5;
  await app.button('Pre-validate').click();
  await app.answer('Ok');
  await app.look();
  await expect(app.row('Status')).toContainText('5. Submitted');
  expect(requisition.requisition_status).toBe(5);
});

test('whoever has no right to orders may read the one he is asked about, but writes none', async ({ app, page }) => {
  await app.signIn('rosa', '/purchase/purchase-order/PO-0033');
  await expect(app.row('Status')).toContainText('5. Submitted');
  // Rosa reaches the order by its address and can read it, but gets no button to validate it. The
  // empty form for a new order sends her to the first tab instead.
  await expect(app.button('Validation')).toBeHidden();
  await app.open('/purchase/purchase-order');
  await expect(page).toHaveURL(/tabs\/tab1$/);
});

test('what was typed into an order that a colleague closes is dropped, but for its free fields', async ({ app, server }) => {
  const order = server.factory.orders.find(({ order_code }) => order_code === 'PO-0031')!;
  // Copied before anything is typed, as the order itself is live and would show a changed text
  // later.
  const { order_description } = order;
  await app.signIn('sven', '/purchase/purchase-order/PO-0031');
  await app.input('Description').fill('Twice as many');
  await app.input('Delivery terms').fill('Free house');
  // The order is validated after the typing and before the save, so both texts were entered in
  // good faith.
  order.order_status = 6;
  await app.button('Save').click();
  // [^]* also matches line breaks, which a dot would not. The alert quotes the dropped text, so
  // the user doesn't lose sight of it.
  await app
    .alert(/can't be changed any more[^]*Twice as many/)
    .getByRole('button')
    .click();
  await expect(app.row('Description')).toContainText(order_description);
  // The first save ended in the alert. This one stores the free field, which can still be changed
  // at status 6, while the description stays as the server had it.
  await app.button('Save').click();
  await expect(app.button('Save')).toBeHidden();
  expect(order).toMatchObject({ order_description, order_ff_1: 'Free house', order_status: 6 });
});

test('a new contract is shown on its page, and the way home leads past the form', async ({ app, page, server }) => {
  const { contracts, locations } = server.factory;
  await app.signIn('martin', '/purchase/contracts-list');
  await app.button('Add').click();
  await app.input('Name').fill('Cleaning');
  // The reply takes a second, which leaves time for the second click to arrive while the first is
  // being handled.
  server.set({ match: 'POST purchase/contracts', wait: 1000, times: 1 });
  await expect(app.button('Save')).toBeEnabled();
  // Both clicks happen within one script in the browser, with no pause in which the page could
  // redraw. Two clicks by Playwright would each wait for the button to be ready and miss the case.
  await app.button('Save').evaluate((save: HTMLElement) => [1, 2].forEach(() => save.click())); // a trembling finger
  await expect(page).toHaveURL(/contracts\/CON-2024-14$/);
  // Two clicks, one contract.
  expect(contracts.filter(({ contract_name }) => contract_name === 'Cleaning')).toHaveLength(1);
  await app.button('Edit').click();
  await app.choose('Contractor', 'BAL/02');
  await app.choose('Entity', 'L2');
  await app.button('Save').click();
  await expect(app.row('Contractor')).toContainText('BAL/02 Baltic Seals');
  // Going back from the saved contract leads to the list, past the form on which it was written.
  await app.back();
  await expect(app.row('CON-2024-14 Cleaning')).toContainText('Baltic Seals');
  // The id is looked up by its code, so the check doesn't depend on how the factory numbers its
  // locations.
  const { location_id } = locations.find(({ location_code }) => location_code === 'L2')!;
  expect(contracts[0]).toMatchObject({ contract_name: 'Cleaning', contractor_id: 2, contract_location_id: location_id });
  await app.row('CON-2025-2').click();
  await expect(app.row('Start')).toContainText('2026/1/1');
  await expect(app.row('End')).toContainText('2027/12/31');
});

test('whoever goes back while a contract is being saved is not asked, and finds it in the list', async ({ app, page, server }) => {
  await app.signIn('martin', '/purchase/contracts-list');
  await app.button('Add').click();
  await app.input('Name').fill('Cleaning');
  // Holds the reply back until give() is called, so that going back surely happens while the save
  // is under way.
  const reply = signal();
  server.set({ match: 'POST purchase/contracts', late: reply.given, times: 1 });
  await app.button('Save').click();
  // The save has to be running before the user goes back. Otherwise he would leave a form with
  // unsaved text, and be asked.
  await expect(page.locator('ion-loading')).toBeVisible();
  await page.goBack();
  await expect(page.locator('ion-loading')).toHaveCount(2); // "back" waits, too
  reply.give();
  await expect(app.row('Cleaning')).toBeVisible();
  // Looked at once the list shows the contract. Earlier, the absence of a question would prove
  // nothing.
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await expect(page).toHaveURL(/contracts-list$/);
});

test('a new supplier heads the list', async ({ app, server }) => {
  const { suppliers } = server.factory;
  await app.signIn('martin', '/purchase/supplier-list');
  await app.button('Add').click();
  await app.input('Name').fill('Nordic Nozzles');
  await app.top.getByRole('checkbox', { name: 'Is Manufacturer' }).click();
  await app.button('Save').click();
  await app.answer('Ok');
  await app.row('Nordic Nozzles').click();
  await expect(app.top.getByRole('checkbox', { name: 'Is Manufacturer' })).toBeChecked();
  await expect(app.top.getByRole('checkbox', { name: 'Is Supplier' })).not.toBeChecked();
  // The box that was ticked is stored as 1, the one left alone as false. The comparison is strict,
  // so true or 0 would not pass.
  expect(suppliers[0]).toMatchObject({ supplier_name: 'Nordic Nozzles', supplier_is_manufacturer: 1, supplier_is_supplier: false });
  await app.back();
  await app.row('Alpine Bearings').click();
  await app.row('Nora Falk').click();
  // Both numbers of a supplier's contact are shown, each in a row of its own.
  await expect(app.row('Phone1')).toContainText('+49 40');
  await expect(app.row('Phone2')).toContainText('+49 171');
});
