/*
 * Drives the stock pages in a browser as a signed-in user would and then checks the records the
 * server holds. `app` works the page through rows, inputs, alerts and questions, while `server`
 * hands out its records and can be told to answer badly. The records in `server.factory` are live
 * objects: saving on a page changes them in place, and a test changes them directly to play a
 * colleague. A state that must survive a save is therefore copied beforehand. Saves finish later
 * than the click, so a record is read after a visible sign of success or through `expect.poll`.
 */
import { WORK } from '../server/factory/work-orders';
import { expect, test } from './support';

test('a part is found by scan, created with its classification and a photo, and keeps all else when one field is edited', async ({
  app,
  page,
  server,
}) => {
  await app.signIn('martin', '/stock/spare-parts-list');
  await expect(app.row('SP-1001')).toBeVisible();
  // The button is a switch: this click takes SP-1001 out of the list, and the same click further
  // down lifts the filter again before scanning.
  await app.button(/Quantity.*0/).click();
  await expect(app.row('SP-1001')).toBeHidden();
  await expect(app.row('SP-1002')).toBeVisible();
  // Asked a second time on purpose: the first check can also pass while the list is being redrawn
  // and is empty. Once SP-1002 is there, the absence of SP-1001 comes from the filter.
  await expect(app.row('SP-1001')).toBeHidden(); // there is none
  await app.button(/Quantity.*0/).click();
  await app.button('Scan').click();
  await app.answer('OK', 'OR 20/3');
  // The scanned code holds a space and a slash. Both must be escaped in the address, as `%20` and
  // `%2F`, or the slash would split the code into two path segments.
  await expect(page).toHaveURL(/spare-part\/OR%2020%2F3$/);
  await expect(app.row('Name')).toContainText('O-ring 20x3');
  await app.back();
  await app.row('SP-1016').click();
  // The `\b` ends the number, so a quantity of 4 passes and 42 does not.
  await expect(app.top.locator('.orb-card', { hasText: 'LINE Line store' })).toContainText(/Quantity\s*4\b/);
  await app.row('Transactions').click();
  await expect(app.row('Adjustments: 9 => 8')).toBeVisible();
  await app.back();
  await app.back();

  await app.button('Add').click();
  // The angle brackets must come through as plain text. The list is searched for the full name at
  // the end, which would fail if `<M12>` were taken as markup.
  await app.input('Name').fill('Sensor <M12>');
  await expect(app.button('Save')).toBeDisabled(); // he keeps no store of his own
  await app.choose('Stock', 'LINE Line store');
  // Type can't be opened until a class is chosen. Choosing the class also fills in its category,
  // and choosing a different category empties the class and locks Type again.
  await expect(app.row('Type')).not.toHaveAttribute('button');
  await app.choose('Class', 'SEN Sensors');
  await expect(app.row('Category')).toContainText('ELE Electrical parts');
  await app.choose('Category', 'MEC Mechanical parts');
  await expect(app.row('Class')).not.toContainText('Sensors'); // they are electrical
  await expect(app.row('Type')).not.toHaveAttribute('button');
  await app.choose('Category', 'ELE Electrical parts');
  await app.choose('Class', 'SEN Sensors');
  await app.row('Type').click();
  await expect(app.row('Optical')).toBeVisible();
  await expect(app.row('Grease')).toBeHidden(); // of another class
  await app.row('Inductive').click();
  await app.button('Scan').click();
  await app.answer('OK', 'L7-2');
  // Zero is a real value here and must not be treated as an empty field: the record is expected to
  // hold 0 below.
  await app.input('Minimum Quantity').fill('0');
  await app.button('Save').click();
  await app.alert('Successfully Created').getByRole('button').click();
  // A new record stands first in the array. It is taken only after the success alert, because
  // before that the first entry would be another part.
  const [part] = server.factory.spareParts;
  await expect(page).toHaveURL(new RegExp(`spare-part-create/${part.sp_code}$`));

  await app.button('Upload picture').click();
  await app.choosePhoto({ by: page.locator('ion-action-sheet').getByRole('button', { name: 'Open Album' }) });
  await expect(app.toast('Successfully uploaded')).toBeVisible();
  // A copy is needed, since `part` itself changes with the next save and would otherwise be
  // compared with itself.
  const before = { ...part };
  expect(before).toMatchObject({ sp_location_id: 102, sp_class_id: 3, sp_type_id: 4, sp_storage_bin: 'L7-2', sp_minimum_quantity: 0 });

  await app.input('Unit').fill('pc');
  // The page was loaded with bin L7-2 and doesn't know of this change. If saving sent the whole
  // record instead of the edited unit, L7-2 would overwrite L8-1 and the comparison below would
  // fail.
  part.sp_storage_bin = 'L8-1'; // by a colleague
  await app.button('Save').click();
  await expect(app.toast('Successfully updated')).toBeVisible();
  expect(part).toEqual({ ...before, sp_storage_bin: 'L8-1', sp_unit: 'pc' });
  await app.back();
  await expect(app.row('Sensor <M12>')).toBeVisible();
});

test('without a network the page that lends a tool says so, and reads again', async ({ app, server }) => {
  // Set before signing in, because signing in leads straight to the page that makes this call.
  server.set({ match: 'GET stock/tools', answer: 'none' });
  await app.signIn('sven', '/stock/tool-issue/TL%20007');
  await expect(app.top.getByText('not connected')).toBeVisible();
  await expect(app.button('Issue tool')).toBeHidden();
  server.set({ clear: true, config: { 40: 1, 84: 1 } });
  await app.open('/stock/tool-issue/TL%20007');
  await expect(app.row('Requester')).toContainText('Sven Olsen');
  // The requester is already filled in with the signed-in user, so the missing work order is what
  // holds the button back.
  await expect(app.button('Issue tool')).toBeDisabled();
  await app.choose('Work Order', String(WORK.finished));
  await app.button('Issue tool').click();
  await expect(app.row('Employee')).toContainText('Sven Olsen');
  const tool = server.factory.assets.find(({ asset_code }) => asset_code === 'TL 007')!;
  // `toMatchObject` also compares the length of an array, so this proves that exactly one movement
  // was booked.
  expect(tool.tool_movements).toMatchObject([{ tool_movement_employee_id: 4, tool_movement_wo_id: WORK.finished }]);
});

test('a tool has one holder: it is lent, refused to the next, brought back and booked', async ({ app, server }) => {
  const tool = server.factory.assets.find(({ asset_code }) => asset_code === 'TL 007')!;
  await app.signIn('sven', '/stock/tool-list');
  await app.narrow('I took', 'TL-004', 'TL-001');
  await expect(app.row('TL-004')).toContainText('Issued');
  await app.top.locator('ion-segment-button', { hasText: 'All' }).click();
  await app.row('TL 007').click();
  await app.button('Issue tool').click();
  await expect(app.button('Issue tool')).toBeDisabled();
  await app.choose('Requester', 'Tina Brandt');
  // The movement is stored but its reply never reaches the page, which is why the next try is told
  // the tool is already issued. `times: 1` limits this to one call, so that next try gets a real
  // answer.
  server.set({ match: 'POST stock/tools/TL%20007/movement', answer: 'lost', times: 1 });
  await app.button('Issue tool').click();
  await expect(app.toast('not connected')).toBeVisible();
  // Polling looks up the last logged call afresh each time. A single look could still find the
  // lost POST there.
  await expect.poll(() => server.log.at(-1)).toMatchObject({ call: 'GET stock/tools/TL%20007', status: 200 }); // it is read again
  await app.button('Issue tool').click();
  await app.alert('already issued').getByRole('button').click();
  expect(tool.tool_movements).toHaveLength(1);

  await app.choose('Requester', 'Tom Weber');
  await app.button('Issue tool').click();
  await app.alert('already issued').getByRole('button').click();
  await app.button('back').click();
  await app.answer('Ok');
  await expect(app.row('E003 Tina Brandt')).toBeVisible();
  await app.button('Return tool').click();
  await app.choose('Requester', 'Tina Brandt');
  const [lent] = tool.tool_movements;
  // Nature 0 lends and 1 brings back. The copies add Tina's return and then a new loan to Tom, who
  // now holds the tool while the open page still counts on Tina.
  tool.tool_movements.push({ ...lent, tool_movement_nature: 1 }, { ...lent, employee: 'E005 Tom Weber' }); // by a colleague
  await app.button('Return tool').click();
  await app.look();
  await expect(app.row('Employee')).toContainText('Tom Weber');
  // Returning it in Tina's name booked nothing: there are still the first loan and the two entries
  // pushed above. Only the return by Tom adds the fourth.
  expect(tool.tool_movements).toHaveLength(3);
  await app.choose('Requester', 'Tom Weber');
  await app.button('Return tool').click();
  await expect(app.row('Bookings')).toBeVisible();
  await expect(app.row('Employee')).toContainText('Tom Weber'); // he had it last
  await app.back();
  await expect(app.row('TL 007')).toContainText('In stock');
  expect(tool.tool_movements.map(({ tool_movement_nature }: any) => tool_movement_nature)).toEqual([0, 1, 0, 1]);
});

test('a tool is kept for one person at a time', async ({ app, server }) => {
  const tool = server.factory.assets.find(({ asset_code }) => asset_code === 'TL-002')!;
  // Expects the list of bookings to be open. Both dates are confirmed as the picker offers them,
  // so the same request is refused while Martin's booking stands and goes through once it is
  // deleted.
  const book = async () => {
    await app.button('Add').click();
    for (const field of ['Start Date', 'End Date']) {
      await app.row(field).click();
      await app.button(/^ok$/i).click();
    }
    await app.button('Save').click();
  };
  await app.signIn('martin', '/stock/tool-bookings-list/TL-002');
  await app.row('Martin Keller').click(); // it has begun, and isn't over
  await app.input('Remarks').fill('For line 3');
  await app.button('Save').click();
  await expect.poll(() => tool.bookings[1]).toMatchObject({ tool_booking_remarks: 'For line 3' });
  await app.signIn('sven', '/stock/tool/TL-002');
  await expect(app.top.getByText('booked for E002 Martin Keller')).toBeVisible();
  await app.row('Bookings').click();
  await book();
  await app.alert('overlapping with another').getByRole('button').click();
  await app.button('back').click();
  await app.answer('Ok');
  await app.row('Martin Keller').click();
  // Waiting for this row first shows that the booking is drawn, so the missing Save below means it
  // can't be edited, not that the page is still loading.
  await expect(app.row('Booked for')).toBeVisible();
  await expect(app.button('Save')).toBeHidden();
  await app.back();
  await app.row('Martin Keller').getByLabel('Delete').click();
  await app.answer('Ok');
  await expect(app.row('Martin Keller')).toBeHidden();
  await book();
  await expect(app.button('Save')).toBeHidden();
  await expect(app.row('Sven Olsen')).toBeVisible();
  expect(tool.bookings.map(({ employee }: any) => employee)).toEqual(['E004 Sven Olsen', 'E005 Tom Weber']);
  await app.back();
  await expect(app.row('Cordless drill')).toBeVisible();
  await expect(app.top.getByText('booked for E002 Martin Keller')).toBeHidden();
  await app.open('/stock/tool/TL-003');
  await expect(app.top.getByText(/booked for E004 Sven Olsen from .* 06:00.* to .* 14:00/)).toBeVisible(); // next week
  const other = server.factory.assets.find(({ asset_code }) => asset_code === 'TL-003')!;
  // Read before the edit, because `other` changes in place. Picking a manufacturer must leave the
  // supplier as it was.
  const { supplier_id } = other;
  await app.button('Edit').click();
  await expect(app.input('Name')).toBeVisible();
  await app.choose('Manufacturer', 'Delta Pumps');
  await app.button('Save').click();
  await expect.poll(() => other).toMatchObject({ manufacturer_id: 4, supplier_id });
});

test('a repairable goes to a supplier of several words, and its movement is finished', async ({ app, page, server }) => {
  const { repairables, repairableMovements, suppliers, workOrders } = server.factory;
  // Renamed before the page reads the suppliers. The search below types only the first two words,
  // yet the movement must carry the whole name.
  suppliers[2].supplier_name = 'Carbon Drives and Sons';
  await app.signIn('sven', '/stock/movements-list');
  await app.button('Add').click();
  // Closing the question must start no movement, and Add must work again afterwards.
  await app.answer('Close');
  await app.button('Add').click();
  await app.answer(/^1. Movement/);
  await expect(page).toHaveURL(/movement_type=1$/);
  await app.choose('Repairable · Required', 'REP-003');
  await expect(app.row('From')).toContainText('LOC-');
  // A field that is filled is found by its current value, so the first argument is the repairable
  // chosen just before. From has to follow each choice, and turns to a dash instead of keeping the
  // old place.
  await app.choose('REP-003', 'REP-005'); // nobody knows where it is
  await expect(app.row('From')).toContainText('–');
  await app.choose('REP-005', 'REP-002');
  await expect(app.row('From')).toContainText('Workshop');
  await app.choose('Work Order', String(workOrders[0].wo_id));
  await app.choose(/^\s*To\b/, 'Supplier');
  await app.choose('Supplier · Required', 'Carbon Drives');
  // `route.fetch()` still passes the request on, so the movement is saved and only the reply is
  // emptied. The pattern has to match the whole address, so calls with an id after it are left
  // alone.
  await page.route('**/stock/movements', async (route) => route.fulfill({ response: await route.fetch(), body: '' })); // no reply is needed
  await app.button('Save').click();
  await app.alert('Successfully saved').getByRole('button').click();
  const [movement] = repairableMovements;
  expect(movement).toMatchObject({
    movement_type: 1,
    repairable_id: repairables[1].asset_id,
    movement_from: '_workshop',
    supplier_code: 'SUP-03',
    supplier_name: 'Carbon Drives and Sons',
    wo_id: workOrders[0].wo_id,
    wo_name: workOrders[0].wo_name,
  });

  await app.row(String(movement.movement_id)).click();
  await app.input('Delivery Note').fill('DN 1');
  // Validation is withheld while the delivery note is unsaved and comes back after saving, so a
  // movement can't be finished with edits pending.
  await expect(app.button('Validation')).toBeHidden();
  await app.button('Save').click();
  await expect(app.button('Validation')).toBeVisible();
  await expect.poll(() => server.log.at(-1)!.call).toContain('GET'); // what was saved
  await app.button('Validation').click();
  await expect(app.row('Status')).toContainText('6. Finished');
  await expect(app.button('Validation')).toBeHidden();
  expect(movement).toMatchObject({ movement_status: 6, movement_delivery_note: 'DN 1' });
  // Finishing the movement also moves the repairable itself: it leaves the organization and is
  // placed at the chosen supplier.
  expect(repairables[1]).toMatchObject({ in_organization: 0, at_supplier_id: suppliers[2].supplier_id });
  await app.back();
  await expect(app.row(String(movement.movement_id))).toContainText('6. Finished');
  await app.narrow('Created', '0. Created', String(movement.movement_id));
});

test('a new repairable comes into the store that is chosen, another one goes there', async ({ app, server }) => {
  await app.signIn('sven', '/stock/movements?movement_type=0');
  // A repairable that is only now being created has no place to come from.
  await expect(app.row('From')).toBeHidden();
  await app.choose('Profiles', 'PF-02');
  await app.choose('Stock', 'LINE Line store');
  await app.input('Repairable').fill('REP-900');
  await app.input('Unit Price').fill('480.5');
  await app.button('Save').click();
  await app.alert('Successfully saved').getByRole('button').click();
  const [movement] = server.factory.repairableMovements;
  expect(movement).toMatchObject({ movement_type: 0, profile_id: 2, movement_location_id: 102 });
  expect(movement).toMatchObject({ new_repairable_code: 'REP-900', repairable_price: 480.5 });

  const goes = server.factory.repairableMovements.find((other) => other.movement_status === 0 && other.movement_to === 'to_workshop')!;
  await app.open(`/stock/movements/${goes.movement_id}`);
  await app.choose(/^\s*To\b/, 'Stock Location');
  // The store field already shows the main store, so it is found by that text. Its choice ends up
  // as id 102, and the destination changes from `to_workshop` to `to_warehouse`.
  await app.choose('MAIN Main store', 'LINE Line store');
  await app.button('Save').click();
  await expect.poll(() => goes).toMatchObject({ movement_to: 'to_warehouse', movement_to_stock_id: 102 });
});

test('numbers are typed and shown as the language writes them, and what may mean thousands is refused', async ({ app, page, server }) => {
  const movement = server.factory.repairableMovements.find(({ movement_id }) => movement_id === 528)!;
  await app.signIn('martin');
  // The setting is stored as JSON, hence the quotes within the quotes. The German labels below
  // depend on it being written before the page is opened.
  await page.evaluate(() => localStorage.setItem('CapacitorStorage.lang', '"de"'));
  await app.open('/stock/movements/528');
  const price = app.input('Einzelpreis');
  // In German this reads as 1500, while someone used to a decimal point means 1.5. It is refused
  // rather than guessed, and 1500,5 is accepted as 1500.5.
  await price.fill('1.500');
  await expect(app.row('Einzelpreis')).toContainText('eine Zahl eingeben, etwa 1250,5');
  await expect(app.button('Speichern')).toBeDisabled();
  await price.fill('1500,5');
  await app.button('Speichern').click();
  await expect.poll(() => movement.repairable_price).toBe(1500.5);
  // Text from the server follows the other rule: its point is a decimal one, so 12.500 must appear
  // as 12,5 and not as twelve thousand five hundred.
  Object.assign(movement, { repairable_price: '12.500' }); // as servers write 12.5
  await page.reload();
  await expect(price).toHaveValue('12,5');

  const part = server.factory.spareParts.find(({ sp_code }) => sp_code === 'SP-1016')!;
  part['stocks'][0].stock_quantity = 7.25;
  part['transactions'][0].adjustment_qty_counted = 8.5;
  await app.open('/stock/spare-part/SP-1016');
  await expect(app.row('Menge')).toContainText('7,25');
  await app.row('Lagerbuchungen').click();
  await expect(app.row('9 => 8,5')).toBeVisible();
  await app.open('/stock/issue/ISS-0040');
  await app.row('SP-1010').click();
  await app.input('Menge').fill('99,5');
  await app.button('Speichern').click();
  // The message has to repeat the amount with the comma, as it was typed.
  await expect(app.alert('99,5')).toBeVisible();
});

test('an article without a code gets one, and a profile follows the manufacturer that is picked', async ({ app, page, server }) => {
  const { articles, profiles } = server.factory;
  // The extra field is marked as required, so Save stays disabled after the name is filled in and
  // until Drawing has a value too.
  server.set({
    basicData: {
      freefields: [{ name: 'article_ff_1', module: 'sp_article', description: 'Drawing', type: 'string', required: 1, readonly: 0 }],
    },
  });
  await app.signIn('sven', '/stock/article-list');
  await app.button('Add').click();
  await app.input('Name').fill('Shaft seal');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Drawing').fill('D-1');
  await app.button('Save').click();
  // The function is run again on each try and reads the first article at that moment, so it also
  // works if the new article arrives after the check has begun.
  await expect(page).toHaveURL(({ pathname }) => pathname.endsWith(`article/${articles[0].article_code}`));
  await expect(app.row('Shaft seal')).toBeVisible();
  await app.button(/List of articles \(0\)/).click();
  await expect(app.row('D-1')).toBeVisible();

  await app.open('/assets/repairables/REP-002');
  await expect(app.row('Location')).toContainText('In Work Shop');

  const before = { ...profiles[0] };
  await app.open('/stock/profiles/PF-01');
  await app.button(/Repairable \(4\)/).click();
  await expect(app.row('REP-001')).toContainText('Serial Number: RSN-900');
  await app.button('Edit').click();
  await expect(app.input('Name')).toBeVisible();
  await app.choose('Manufacturer', 'Baltic Seals');
  await expect(app.row('Manufacturer')).toContainText('BAL/02 Baltic Seals');
  await app.button('Cancel').click();
  // Cancel drops the unsaved choice and brings back the manufacturer on record.
  await expect(app.row('Manufacturer')).toContainText('SUP-01 Alpine Bearings');
  await app.choose('Manufacturer', 'Baltic Seals');
  await app.choose('Stock Location', 'LINE Line store');
  await app.button('Save').click();
  await expect(page).toHaveURL(/profiles\/PF-01$/);
  await expect(app.row('Manufacturer')).toContainText('BAL/02 Baltic Seals');
  const changed = { manufacturer_id: 2, manufacturer_code: 'BAL/02', manufacturer_name: 'Baltic Seals', location_id: 102 };
  // Id, code and name of the manufacturer change together with the location, and every other field
  // the profile had must keep its value.
  expect(profiles[0]).toMatchObject({ ...before, ...changed });
});

/** The lists of stock and purchasing, by the number of the right to write there. */
const lists: [right: number, path: string][] = [
  [6, 'stock/article-list'],
  [14, 'stock/spare-parts-list'],
  [16, 'stock/receipt-list'],
  [17, 'stock/issue-list'],
  [18, 'stock/return-list'],
  [19, 'stock/adjustment-list'],
  [34, 'stock/profiles-list'],
  [35, 'stock/movements-list'],
  [45, 'stock/tool-list'],
  [15, 'purchase/purchase-order-list'],
  [20, 'purchase/supplier-list'],
  [31, 'purchase/contracts-list'],
  [32, 'purchase/requisition-list'],
];
test('who may write some kinds of records adds no others', async ({ app, server }) => {
  const { session } = server.factory.people.find(({ login }) => login === 'sven')!;
  // Rights alternate down the table: 6 may write, 14 may not, 16 may, and so on, so a page that
  // asks for its neighbour's right is caught. A right that isn't in the table gives index -1, and
  // -1 % 2 is -1, so it is read-only too.
  const mayWrite = (right: number) => lists.findIndex(([other]) => other === right) % 2 === 0;
  // Done before signing in, so that the pages start out with these rights.
  for (const right of session!['user_rights']) right.u = mayWrite(right.p) ? 2 : 1;
  await app.signIn('sven');
  for (const [right, path] of lists) {
    await app.open(`/${path}`);
    // Wait for the list to be drawn, or a missing Add button would pass simply because nothing is
    // there yet.
    await expect(app.top.getByRole('listitem').first()).toBeVisible();
    // With `visible: false` this checks that the button is hidden. The path is the message on
    // failure and tells which list went wrong.
    await expect(app.button('Add'), path).toBeVisible({ visible: mayWrite(right) });
  }
});
