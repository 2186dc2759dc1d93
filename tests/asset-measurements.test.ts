/*
 * Covers stock-takings, calibrations, meter readings, instruments, computers, indicator groups and
 * OEE records, each from the page down to what the server keeps. The tests sign in, work through
 * the forms and compare the result with the live objects of the server's factory. Many of them
 * disturb the connection through the server's settings: 'none' leaves a call unanswered, while
 * 'lost' carries it out and drops only the reply. The difference decides whether a second attempt
 * may write a second record. A setting applies to the calls after it, so it has to stand before
 * the tap that it is meant for.
 */
import { expect, signal, test } from './support';

test('tags that could not be sent wait for their stock-taking, also after a restart', async ({ app, page, server }) => {
  const uploads = () => server.log.filter(({ call }) => call.startsWith('POST assets/inventory/INV-0006/results'));
  await app.signIn('martin', '/assets/asset-inventory-list');
  await app.row('INV-0006').click();
  // Only the upload of results goes unanswered, so what is scanned from here on has to wait on the
  // device.
  server.set({ match: 'POST assets/inventory', answer: 'none' });
  await app.button('Click to scan RFID tag').click();
  await expect(app.row('Devices detected in this scan')).toContainText('4');
  await app.button('Finish').click();
  await app.answer('Close'); // not while it reads
  await app.row('Not Done').click();
  await app.answer('OK');
  // Tapping the button while it bears this name stops the reader, and the upload is tried then.
  await app.button('Scanning RFID tag').click();
  await expect(app.toast('not connected')).toBeVisible();
  server.set({ match: '', answer: 'none' }); // by now nothing can be read either
  await app.button(/^Scan$/).click();
  await app.answer('OK', 'L3-CAP');
  // Four tags from the reader and the label L3-CAP typed by hand make five.
  await expect(app.row('Not synced')).toContainText('5');
  // Reading works again but uploads still fail, so the pages can be opened while the five keep
  // waiting.
  server.set({ clear: true });
  server.set({ match: 'POST assets/inventory', answer: 'none' });

  await app.back();
  await expect(app.row('INV-0005')).toBeVisible();
  // The reload wipes what the page holds in memory. INV-0005 is looked at first to show that the
  // waiting results are not counted for another stock-taking.
  await page.reload();
  await app.row('INV-0005').click();
  await expect(app.row('Not Done')).toContainText('65');
  await expect(app.row('Not synced')).toBeHidden();
  await app.back();
  await app.row('INV-0006').click();
  await expect(app.row('Not synced')).toContainText('5');

  await app.button('Finish').click();
  await app.answer('Ok');
  await expect(app.toast('not connected')).toBeVisible();
  await expect(app.button('Finish')).toBeVisible(); // nothing is finished without them
  server.set({ clear: true });
  await app.button('Send').click();
  await expect(app.row('Found but not expected')).toContainText('1');
  await expect(app.row('Not synced')).toBeHidden();
  // One upload carries all five in the order of scanning. Each result is named by its tag or by
  // its asset code, and the other field is sent empty.
  expect(uploads().at(-1)!.body['results']).toEqual([
    ...['E200001', 'E200002', 'E200003', 'E200004'].map((epc_rfid) => ({ epc_rfid, asset_code: '' })),
    { epc_rfid: '', asset_code: 'L3-CAP' },
  ]);
  await app.button('Finish').click();
  await app.answer('Ok');
  await expect(app.row('6. Finished')).toBeVisible();
});

test('a stock-taking is started, and a finished one confirmed; a remark stays with its result', async ({ app, page, server }) => {
  await app.signIn('martin', '/assets/asset-inventory/INV%204');
  await expect(app.button(/^Scan$/)).toBeHidden();
  await app.button('Start').click();
  await app.answer('Ok');
  await expect(app.button(/^Scan$/)).toBeVisible();
  await expect(app.button('Start')).toBeHidden();
  await app.open('/assets/asset-inventory/INV-0003');
  await app.button('Confirm').click();
  await app.answer('Ok');
  await expect(app.row('7. Confirmed')).toBeVisible();
  await expect(app.button('Confirm')).toBeHidden();
  await app.row('Found').click();
  await app.row('PK1-PAL').getByRole('button', { name: 'Remark' }).click();
  // Just the first attempt fails. The dialog must then come back with the text still in it, since
  // the second Save types nothing.
  server.set({ match: 'PATCH assets/inventory', answer: 'none', times: 1 });
  await app.answer('Save', 'Tag is loose');
  await expect(app.toast('not connected')).toBeVisible();
  await expect(app.alert('Remark').locator('input')).toHaveValue('Tag is loose');
  await app.answer('Save');
  await expect(app.row('PK1-PAL')).toContainText('Tag is loose');
  await page.reload();
  await expect(app.row('PK1-PAL')).toContainText('Tag is loose');

  // Two stock-takings are moved to other states, 0 and 6, so that the missing buttons are checked
  // in more than one state; 6 is the one shown as "6. Finished".
  const [, second, , , third] = server.factory.stockTakings;
  Object.assign(second, { status: 0 });
  Object.assign(third, { status: 6 });
  await app.signIn('tina'); // she may only read
  for (const address of ['INV-0002', 'INV-0005', 'INV-0006']) {
    await app.open(`/assets/asset-inventory/${address}`);
    await expect(app.row('Not Done')).toBeVisible();
    // A button that has not been drawn yet counts as hidden too, so the wait for "Not Done" just
    // before is what gives this check its meaning.
    for (const name of [/^Scan$/, 'Start', 'Finish', 'Confirm']) await expect(app.button(name)).toBeHidden();
  }
  await app.row('Not Done').click();
  await expect(app.row('L3-CAP')).toBeVisible();
  await expect(app.button('Remark')).toBeHidden();
});

test('a page that is left stops the reader and sends what it has read; a label counts one asset', async ({ app, server }) => {
  const scanLabel = async () => {
    await app.button(/^Scan$/).click();
    await app.answer('OK', 'L3-FIL');
  };
  await app.signIn('sven', '/assets/asset-inventory-list');
  await app.row('INV-0006').click();
  await expect(app.row('Not Done')).toContainText('8');
  await scanLabel();
  await expect(app.row('Found')).toContainText('1');
  await app.button('Click to scan RFID tag').click();
  await expect(app.row('Devices detected in this scan')).toContainText('4');
  await app.back();
  await expect(app.toast('saved').last()).toBeVisible();
  await app.row('INV-0006').click();
  // The label had brought the count to 1, and four tags raise it to 3, not to 5: a reading does
  // not by itself add a find.
  await expect(app.row('Found')).toContainText('3');
  // While it reads, the button is called "Scanning RFID tag"; its first name shows that leaving
  // the page has stopped the reader.
  await expect(app.button('Click to scan RFID tag')).toBeVisible();
  expect(server.factory.stockTakings[0]['results']).toHaveLength(9);

  server.factory.stockTakings[0]['status'] = 6; // a colleague has finished it
  // The page still offers the scan because it does not know of the change. The server's refusal
  // must bring the page up to date and keep the scan as not synced, instead of dropping it.
  await scanLabel();
  await app.alert('is finished').getByRole('button').click();
  await expect(app.row('6. Finished')).toBeVisible();
  await expect(app.row('Not synced')).toContainText('1');
  await expect(app.button(/^Scan$/)).toHaveCount(0);
});

test('the results go on over the end of a page, place by place', async ({ app }) => {
  await app.signIn('martin', '/assets/asset-inventory-results-list/INV-0005?type=notDone');
  await expect(app.row('Line 1')).toBeVisible();
  // Tapping a place folds its results away. The list gets so short that the next page has to be
  // fetched to fill the screen.
  for (const place of ['H1 Filling hall', 'L1 Line 1', 'L2 Line 2', 'L3 Line 3', 'PK1 Packing 1']) await app.row(place).click();
  await expect(app.row('L1-DEP')).toBeHidden();
  await expect(app.row('UT/AIR')).toBeVisible(); // page 1 has ended in the midst of packing 1
  // Results of this place come with both pages, yet they must stand under a single heading.
  await expect(app.top.locator('ion-item', { hasText: 'PK1 Packing 1' })).toHaveCount(1);
});

test('a calibration comes back, gets its points and its result, and is archived for good', async ({ app, server }) => {
  const calibration = server.factory.calibrations.find(({ calibration_id }) => calibration_id === 43)!;
  await app.signIn('martin', '/assets/calibrations-list');
  await app.narrow('Archived', '8. Archived', '43');
  await app.top.locator('ion-segment-button', { hasText: 'All' }).click();
  await app.row('43').click();
  await expect(app.button('Archive')).toBeDisabled();
  await app.row('Status').click();
  await expect(app.row('2. Back')).toBeVisible();
  await expect(app.row('8. Archived')).toBeHidden();
  await app.row('2. Back').click();
  await app.button('Save').click();
  await expect(app.toast('updated')).toBeVisible();
  // Being back is not enough for the archive; it opens only after a result has been chosen and
  // saved further down.
  await expect(app.button('Archive')).toBeDisabled();

  await app.button('Add').click();
  for (const [field, value] of Object.entries({ 'Value Applied': '10', 'Value Read': '10.4', 'Range Min': '9' })) {
    await app.input(field).fill(value);
  }
  // Three of the four values are filled in; the upper end of the range is still missing.
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Range Max').fill('11');
  // The server stores the point and only the reply is missing, so the user sees an error about
  // something that has been done.
  server.set({ match: 'POST assets/calibrations_records', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Back').click();
  await app.answer('Ok');
  // Leaving the form without a second Save shows the point as stored, and the factory holds it
  // once.
  await expect(app.row('Value Read: 10.4')).toContainText('[ 9 - 11 ]');
  expect(calibration['points']).toHaveLength(1);

  await app.choose('Result', '2. Unqualified');
  await app.button('Save').click();
  await app.button('Archive').click();
  await app.answer('Ok');
  await expect(app.row('8. Archived')).toBeVisible();
  await expect(app.button('Archive')).toBeHidden();
  await expect(app.button('Add')).toBeHidden();
  await expect(app.row('Value Read: 10.4').getByRole('button')).toHaveCount(0);
  // The empty certificate date shows that saving the status and the result has filled in nothing
  // else.
  expect(calibration).toMatchObject({ calibration_status: 8, calibration_result: 2, calibration_certificate_date: '' });

  await app.open('/assets/calibrations/46');
  await app.button('Cancel for good').click();
  await app.answer('Ok');
  await expect(app.row('9. Cancelled')).toBeVisible();
});

test('a reading is posted; one that got no answer goes again only when its user says so', async ({ app, server }) => {
  const meter = server.factory.parameters.find(({ parameter_code }) => parameter_code === 'P 201-V')!;
  const before = meter['readings'].length;
  await app.signIn('tina', '/assets/parameter-list');
  await app.top.getByRole('searchbox').fill('P 201');
  await app.row('P 201-V').click();
  // The chart is drawn on a canvas, whose content a test cannot read, so its values are taken from
  // the label.
  await expect(app.top.locator('canvas')).toHaveAttribute('aria-label', /55/);
  await app.input('Reading data').fill('7 m³');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Reading data').fill('7.126');
  server.set({ match: 'POST assets/parameters', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await expect(app.top.locator('canvas')).toHaveAttribute('aria-label', /62/); // it is there
  await app.button('Save').click();
  // The same value is not sent again without a question, and Cancel leaves the one that had
  // arrived as the only new reading.
  await app.answer('Cancel');
  expect(meter['readings']).toHaveLength(before + 1);
  // What is typed is the amount since the last reading, not the state of the meter: 55 + 7.126 =
  // 62.126. The newest reading stands first.
  expect(meter['readings'][0]).toMatchObject({ reading: 62.126, diff: 7.126 });

  // Another value is posted straight away, without the question, which makes two new readings in
  // all.
  await app.input('Reading data').fill('8');
  await app.button('Save').click();
  await expect(app.toast('saved')).toBeVisible();
  await expect(app.input('Reading data')).toHaveValue('');
  expect(meter['readings']).toHaveLength(before + 2);
});

test('a new instrument keeps its own free fields', async ({ app, server }) => {
  await app.signIn('martin', '/assets/instruments-list');
  await app.button('Add').click();
  await app.input('Code').fill('HY-01');
  await app.input('Asset Name').fill('Hygrometer');
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('Location', 'WS Workshop');
  await app.choose('Checked by', 'Laboratory');
  await app.button('Save').click();
  await expect(app.row('TH-01')).toBeVisible();
  // "Checked by" is kept in a free field of the asset, and the nature 8 marks it as an instrument;
  // a computer further down gets 9.
  expect(server.factory.assets[0]).toMatchObject({ asset_nature: 8, asset_ff_2: 'Laboratory' });
  await app.button('Scan').click();
  await app.answer('OK', 'HY-01');
  await expect(app.row('Checked by')).toContainText('Laboratory');
});

test('a new computer stays open under its address', async ({ app, page, server }) => {
  await app.signIn('martin', '/assets/it-assets-create');
  await app.input('Code').fill('PC 9');
  await app.input('Asset Name').fill('Gate terminal');
  await app.choose('Location', 'WS Workshop');
  await app.button('Save').click();
  // The page takes on the address of the new record, with the space of the code encoded, and the
  // next Save goes to that same record.
  await expect(page).toHaveURL(/it-assets-create\/PC%209$/);
  await app.input('Model').fill('T-9');
  await app.button('Save').click();
  await expect.poll(() => server.factory.assets[0]).toMatchObject({ asset_nature: 9, asset_model: 'T-9' });
});

test('an indicator group is written and gets its lines', async ({ app, page, server }) => {
  await app.signIn('martin', '/assets/indicator-group');
  await app.button('Add').click();
  await app.input('指标组名').fill('Water');
  await app.choose('负责人', 'Tina');
  // Both dates are taken over as the calendar proposes them, by OK alone.
  for (const date of ['指派日期', '安排时间']) {
    await app.row(date).click();
    await page.locator('ion-modal').getByRole('button', { name: 'OK' }).click();
  }
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('是否重要', 'Y.是');
  await app.button('Save').click();
  await expect(page).toHaveURL(/indicator-group\/IG-\d+$/);
  // On the page of a stored group, Add opens the form for a line. That form uses the same label
  // for the name, so the heading is checked first to be sure which form is being filled in.
  await app.button('Add').click();
  await expect(app.top.locator('h1')).toContainText('详情');
  await app.input('指标组名').fill('Litres per bottle');
  await app.button('Save').click();
  await expect(app.top.locator('h1')).toContainText('IG-');
  await expect(app.row('Litres per bottle')).toBeVisible();
  expect(server.factory.indicatorGroups[0]).toMatchObject({
    name: 'Water',
    is_important: 'Y',
    details: [{ indicator_name: 'Litres per bottle' }],
  });
});

test('an approved indicator group can only be read', async ({ app }) => {
  await app.signIn('martin', '/assets/indicator-group/IG-0002');
  await expect(app.row('已核准')).toBeVisible();
  await expect(app.button('Add')).toBeHidden();
  // The line is opened as well, because it has a form of its own that must not offer Save either.
  await app.row('Use per bottle').click();
  await expect(app.row('指标组名')).toContainText('Use per bottle');
  await expect(app.button('Save')).toBeHidden();
});

test('an OEE record has the fields that the server defines, and is changed under the code that it got', async ({ app, page, server }) => {
  await app.signIn('tina', '/assets/oee-list');
  await app.button('Add').click();
  await app.choose('Line', 'Line 2');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Good bottles').fill('181000');
  await app.button('Save').click();
  await expect(page).toHaveURL(/oee\/OEE-0035$/);
  await expect(app.row('Creator')).toContainText('Tina');
  // A zero is a value: it must reach the server as '0', while the field left alone stays ''.
  await app.input('Rejected bottles').fill('0');
  await app.button('Save').click();
  await expect(app.row('Updater')).toContainText('Tina');
  expect(server.factory.oeeRecords[0]).toMatchObject({ oee_01: 'Line 2', oee_05: '181000', oee_06: '0', oee_07: '' });
  await app.back();
  await expect(app.row('OEE-0035')).toBeVisible();

  // The refusal concerns the definitions of the fields, not the record, so after the message the
  // record still shows who changed it.
  server.set({ match: 'GET admin/oee_fields', answer: 403 });
  await app.open('/assets/oee/OEE-0035');
  await app.alert('not allowed').getByRole('button').click();
  await expect(app.row('Updater')).toContainText('Tina');
});

test('a stock-taking is finished only once the scan on its way has arrived', async ({ app, server }) => {
  await app.signIn('martin', '/assets/asset-inventory/INV-0006');
  // The server holds back its answer to the scan until the signal is given, which makes the order
  // of the two calls certain.
  const scan = signal();
  server.set({ match: 'POST assets/inventory/INV-0006/results', wait: scan.given });
  await app.button(/^Scan$/).click();
  await app.answer('OK', 'L3-CAP');
  await app.button('Finish').click();
  await app.answer('Ok');
  await expect(app.page.locator('ion-loading')).toHaveCount(2); // it waits, too
  // Finish was confirmed while the scan was held up. Were it sent first, the scan would meet a
  // finished stock-taking and be refused.
  scan.give();
  await expect(app.row('6. Finished')).toBeVisible();
  await expect(app.row(/^Found/)).toContainText('1');
});
