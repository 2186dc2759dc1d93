/*
 * Follows assets through the app: their fields, history, exchange, movements and disposal, and the
 * tree, the groups and the fault search that lead to them. A test changes something on the page
 * and then looks into the server's factory, whose objects are live, so values needed for
 * comparison are copied beforehand. Where several people take part, the test signs in as each in
 * turn and checks what that person is offered. Replies that are lost and colleagues who act in
 * between are staged through the server's settings or by changing the factory while a page is
 * open.
 */
import { expect, test } from './support';

test('a life date, a new picture and an edited field change nothing else of an asset', async ({ app, page, server }) => {
  const asset = server.factory.assets.find(({ asset_code }) => asset_code === 'L1-FIL')!;
  // A copy is needed because the object itself changes with each save.
  const before = { ...asset };
  await app.signIn('martin', '/assets/register/L1-FIL');
  await app.row('Life cycle').click();
  for (const date of ['Warranty Date', 'Installation Date']) {
    await app.row(date).click();
    await app.day(15).click();
    await app.button('Ok').click();
    await expect(app.row(date)).toContainText('/15');
  }
  await expect(app.toast('updated').last()).toBeVisible();
  await app.back();

  await app.button('Edit').click();
  await app.button('Upload picture').click();
  await app.choosePhoto({ by: page.locator('ion-action-sheet').getByRole('button', { name: 'Open Album' }) });
  await expect(app.toast('uploaded')).toBeVisible();
  await expect(app.row('Location').getByRole('button')).toHaveCount(0); // movements change it
  // The quotation marks must come through saving and display unchanged.
  await app.input('Model').fill('F-48 "new"');
  await app.button('Save').click();
  await expect.poll(() => asset['asset_model']).toBe('F-48 "new"');
  // Only fields that were there at the start are compared, and by identity: a field added later
  // would not show up, and neither would a change inside a nested list, which the copy shares.
  const changed = Object.keys(before).filter((field) => before[field] !== asset[field]);
  expect(changed.sort()).toEqual(['asset_installation_date', 'asset_model', 'asset_warranty_date', 'base64']);
  await app.back();
  await expect(app.row('F-48 "new"')).toBeVisible();
});

test('a new asset gets a code, a nature and a place, which only movements change', async ({ app, server }) => {
  await app.signIn('martin', '/assets/register-list');
  await app.button('Add').click();
  await app.input('Code').fill('L3-NEW');
  await app.input('Asset Name').fill('Inspector');
  await app.choose('Location', 'L3 Line 3');
  // Code, name and place are given, but without a nature the asset cannot be saved.
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('Nature', '1. Functional');
  await app.choose('Responsible', 'Tina Brandt');
  await app.button('Save').click();
  await app.answer('OK');
  await expect(app.row('Location').getByRole('button')).toHaveCount(0);
  expect(server.factory.assets[0]).toMatchObject({ asset_code: 'L3-NEW', location_id: 5, asset_responsible_id: 3 });
  // Compared as a number, so it does not matter whether the form sent 1 or '1'; the check above is
  // strict about types.
  expect(Number(server.factory.assets[0]['asset_nature'])).toBe(1);
});

test('an asset leads to what was reported of it and done to it, and a new report names it', async ({ app, page, server }) => {
  const [declined] = server.factory.declined;
  const { asset_id, asset_code }: any = server.factory.assets.find((asset) => asset.asset_id === declined.mr_asset_id);
  await app.signIn('martin', `/assets/register-details/${asset_code}?type=mrs`);
  await app.row(String(declined.mr_id)).click();
  await expect(app.top.getByText('Already reported.')).toBeVisible();

  // Both are at status 6 or above. The one with an mp_id is the planned service, the one without
  // is the repair.
  const [service, repair] = [true, false].map((isPlanned) =>
    server.factory.workOrders.find(({ wo_status, mp_id }) => wo_status >= 6 && !!mp_id === isPlanned),
  ) as any[];
  // With both on the same asset, each history has one entry to show and one to leave out.
  for (const work of [service, repair]) work.wo_asset_id = asset_id;
  for (const [history, shown, hidden] of [
    ['Corrective', repair, service],
    ['Preventive', service, repair],
  ]) {
    await app.open(`/assets/register/${asset_code}`);
    await app.row(history).click();
    await expect(app.top.getByRole('heading', { level: 1 })).toHaveText(`History ${asset_code}`);
    // The space after the number keeps a longer number that begins with the same digits from being
    // taken for it.
    await expect(app.row(`${shown.wo_id} `)).toBeVisible();
    await expect(app.row(`${hidden.wo_id} `)).toBeHidden();
  }
  await app.open(`/assets/register/${asset_code}`);
  await app.top.locator('ion-item-divider', { hasText: 'Requests' }).getByText('New').click();
  await expect(page).toHaveURL(/request-create/);
  await expect(app.row('Asset')).toContainText(asset_code);

  await app.signIn('rosa', `/assets/register/${asset_code}`); // she only reports
  await expect(app.row('Life cycle')).toBeVisible();
  for (const offered of ['Movements', 'Goes to']) await expect(app.row(offered)).toBeHidden();
  await expect(app.button('Edit')).toBeHidden();
  // Exactly one section still lets her begin something new.
  await expect(app.top.getByText('New', { exact: true })).toHaveCount(1);
});

test('what belongs to an asset opens by its own code', async ({ app, page }) => {
  await app.signIn('martin');
  for (const [section, address] of Object.entries({
    parameters: 'parameter',
    boms: 'spare-part',
    mps: 'maintenance-plans',
    wos: 'work-order-execute',
  })) {
    await app.open(`/assets/register-details/L2-FIL?type=${section}`);
    const row = app.top.locator('.orb-card ion-item').first();
    // The code is the first word of the row, so this works only as long as the first entry of a
    // section has a code without a space.
    const [code] = (await row.innerText()).trim().split(' ');
    await row.click();
    await expect(page).toHaveURL(new RegExp(`/${address}/${code}$`));
  }
});

test('an exchange is that of the asset on the screen, and what was entered for it waits there; it is asked for once', async ({
  app,
  server,
}) => {
  await app.signIn('martin', '/assets/register-list');
  const open = async (code: string) => {
    await app.row(code).click();
    await app.row('设备更换').click();
  };
  await open('L1-DEP');
  await app.choose('更换为', 'L1-RIN');
  await app.input('Remarks').fill('Louder every day');
  await app.button('Close').click();
  await app.row('设备更换').click();
  // Closing the dialog is not the same as giving up: the remark is still there when the same asset
  // is opened again.
  await expect(app.input('Remarks')).toHaveValue('Louder every day');
  await app.button('Close').click();
  await app.back();

  await open('L1-CAP');
  await expect(app.row('当前设备')).toContainText('L1-CAP Capper L1');
  // The choice and the remark made for L1-DEP must not appear here, or the exchange would be asked
  // for with the wrong machine.
  await expect(app.row('更换为')).toContainText('Required');
  await expect(app.input('Remarks')).toHaveValue('');
  await app.choose('更换为', 'L1-LAB');
  const { length } = server.factory.exchanges;
  server.set({ match: 'POST assets/register_exchanges', answer: 'lost', times: 1 });
  await app.button('Replacements').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Close').click();
  await app.row('设备更换').click();
  // The first request had arrived although its reply was lost, so the second is turned down as a
  // duplicate and the list grows by one only.
  await app.button('Replacements').click();
  await app.alert('on the list already').getByRole('button').click();
  await expect(app.row('0. Created')).toBeVisible();
  const [asked] = server.factory.exchanges;
  expect(server.factory.exchanges).toHaveLength(length + 1);
  expect(asked).toMatchObject({ source: 'L1-CAP Capper L1', target: 'L1-LAB Labeller L1', remarks: '' });
  await app.button('确认更换').click();
  await app.answer('Ok');
  await expect(app.row('6. Finished')).toBeVisible();
  await expect(app.button('确认更换')).toBeHidden();

  // This exchange was there from the start and belongs to L2-FIL; declining it sets the status to
  // 9.
  const other = server.factory.exchanges.find(({ id }) => id === 1)!;
  await app.open('/assets/register/L2-FIL');
  await app.row('设备更换').click();
  await app.button('Decline').click();
  await app.answer('Ok');
  await expect.poll(() => other['status']).toBe(9);
});

test('one asks for a movement, another validates it, and the asset shows where it is now', async ({ app, server }) => {
  const sven = server.factory.people.find(({ login }) => login === 'sven')!;
  // Added to his session before he signs in, so that the Validation button is offered to him
  // later.
  sven.session!.workflows.push({ i: 20, v: 1 }); // he decides, but asks for nothing
  await app.signIn('tina', '/assets/register/P%20101');
  await app.row('Movements').click();
  await expect(app.row('From')).toContainText('UT/WAT Water');
  await expect(app.button('Validation')).toBeHidden();
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('To', 'WS Workshop');
  await app.button('Save').click();
  await expect(app.row('Feed pump')).toBeVisible();
  // As long as nobody has decided, the page shows the movement already asked for and lets it be
  // changed.
  await app.row('Movements').click();
  await expect(app.row('To')).toContainText('WS Workshop');
  await expect(app.button('Validation')).toBeHidden();
  await expect(app.button('Save')).toBeHidden(); // nothing has changed
  await app.input('Remarks').fill('It leaks');
  await app.button('Save').click();
  await expect(app.row('Feed pump')).toBeVisible();

  await app.signIn('martin', '/assets/register-list');
  await app.top.getByText('Structure').click();
  await app.row('WS Workshop').locator('..').getByRole('button', { name: 'Assets', exact: true }).click();
  // Waiting for an asset that does stand in the workshop makes sure the list has loaded; only then
  // does the absence of P 101 show that asking alone moves nothing.
  await expect(app.row('LTH-1')).toBeVisible();
  await expect(app.row('P 101')).toBeHidden();
  await app.signIn('sven', '/assets/register/P%20101');
  await app.row('Movements').click();
  await expect(app.row('To')).toContainText('WS Workshop');
  await expect(app.button('Save')).toBeHidden();
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.button('Validation')).toBeHidden();
  await app.back();
  await expect(app.row('Location')).toContainText('WS Workshop');
});

test('after a decided movement another one can be asked for, once though the reply is lost', async ({ app, server }) => {
  const { movements } = server.factory.assets.find(({ asset_code }) => asset_code === 'L2-LAB')!;
  // At status 6 the movement is decided, and that is what brings up the New button.
  movements[0].movement_status = 6;
  await app.signIn('tina', '/assets/register-movement?asset_code=L2-LAB');
  await expect(app.row('Status')).toContainText('6. ');
  await app.button('New').click();
  await expect(app.row('From')).toContainText('L2 Line 2');
  await app.choose('To', 'WS Workshop');
  server.set({ match: 'POST assets/register/L2-LAB/movements', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Save').click();
  // The page cannot know whether the first attempt arrived, so it asks before sending again. After
  // Cancel there is one new movement, the one whose reply was lost.
  await expect(app.alert('may have been saved')).toBeVisible();
  await app.answer('Cancel');
  expect(movements.slice(1)).toMatchObject([{ to_location: 'WS Workshop', movement_status: 0 }]);

  await app.signIn('martin', '/assets/register-movement?asset_code=L2-LAB');
  await expect(app.row('To')).toContainText('WS Workshop');
  movements[1].movement_status = 6; // by a colleague, and somebody asks for the next one
  // The page still shows the movement to the workshop while the server already has another one
  // waiting.
  movements.push({ ...movements[1], movement_id: 90, to_location: 'WH Warehouse', movement_status: 0 });
  // This tap was meant for the movement on the screen. It must not decline the new one, which the
  // user has not seen yet; that takes a second tap once the page shows it.
  await app.button('Decline').click();
  await app.answer('Ok');
  await app.look();
  await expect(app.row('To')).toContainText('WH Warehouse');
  await app.button('Decline').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('9. Declined');
  // The list must match in length too: the colleague's decision stays at 6, and only the last
  // movement becomes 9.
  expect(movements.slice(1)).toMatchObject([{ movement_status: 6 }, { movement_status: 9 }]);
});

test('a disposal is submitted and validated; a choice that the server refuses goes back', async ({ app, server }) => {
  await app.signIn('tina', '/assets/register/L3-FIL');
  await app.choose('Goes to', 'Buyer');
  await expect(app.toast('updated')).toBeVisible();
  // The refusal applies once, so the same choice goes through when it is made again below.
  server.set({ match: 'PATCH assets/register/L3-FIL/disposal', answer: 412, body: { message: 'Not for sale' }, times: 1 });
  await app.choose('Goes to', 'Museum');
  await app.answer('Close');
  await expect(app.row('Goes to')).toContainText('Buyer');
  await app.input('Reason').fill('Worn out'); // what he has changed himself is no news
  await app.input('Scrap value').fill('800 €');
  // A choice is sent at once, without Save, and has to work while the reason and the value are
  // still unsaved on the page.
  for (const taker of ['Museum', 'Buyer']) {
    await app.choose('Goes to', taker);
    await expect.poll(() => server.log.at(-1)).toMatchObject({ body: { value: taker } });
  }
  await app.button('Submit').click();
  // '800 €' is not a number, so Submit stops with a message before anybody can be picked to
  // validate.
  await app.alert('Scrap value').getByRole('button').click();
  await app.input('Scrap value').fill('800');
  await app.button('Submit').click();
  const people = app.page.locator('ion-modal');
  // Martin is awaited first, so that the list is filled when Tom is found to be missing from it.
  await expect(people.getByText('Martin Keller')).toBeVisible();
  await expect(people.getByText('Tom Weber')).toBeHidden(); // he may only submit
  await people.getByText('Martin Keller').click();
  await app.answer('Ok');
  await expect(app.row('Submitted To')).toContainText('Martin');
  await expect(app.button('Submit')).toBeHidden();

  await app.signIn('martin', '/assets/register/L3-FIL');
  await expect(app.button('Valid')).toBeVisible();
  const { asset_id } = server.factory.assets.find(({ asset_code }) => asset_code === 'L3-FIL')!;
  // The asset now has a work order as well, and "Disposed" must still be what its status shows.
  server.factory.workOrders[0].wo_asset_id = asset_id; // until then it is at work
  await app.button('Valid').click();
  await expect(app.row('报废核准人')).toContainText('Martin');
  await expect(app.row('Status')).toContainText('Disposed');
  await expect(app.button('Valid')).toBeHidden();
});

test('the tree stands as it was left, and a scan leaves the list its next page', async ({ app, server }) => {
  await app.signIn('martin', '/assets/register-list');
  await app.button('Scan').click();
  // The label holds a whole web address. The code is taken from its eq_code and has a slash of its
  // own, which must not be read as part of a path.
  await app.answer('OK', 'https://plant.example/?eq_code=CMP/01');
  await expect(app.row('Asset Name')).toContainText('Compressor 1'); // the list shows it, too
  await app.back();
  await app.top.locator('[role=list] ion-item').last().scrollIntoViewIfNeeded();
  await expect(app.row('PK1-WRP')).toBeVisible();
  // The second page is asked for exactly once, so opening an asset by scan has neither used it up
  // nor fetched it twice.
  await expect.poll(() => server.log.filter(({ call }) => /assets\/register\?.*p=2&itemsPerPage=30&q=&/.test(call))).toHaveLength(1);

  await app.top.getByText('Structure').click();
  await app.row('UT Utilities').click();
  // The button stands beside the row and not inside it, hence the step up to the parent. The exact
  // name keeps longer names that contain "Assets" out.
  const assetsOf = (place: string) => app.row(place).locator('..').getByRole('button', { name: 'Assets', exact: true });
  await assetsOf('UT/AIR').click();
  await app.row('CMP/01').locator('..').getByRole('button', { name: 'Structure' }).click();
  await app.row('DRY/01').click();
  await expect(app.row('DRY/01')).toBeVisible();
  await app.back();
  // The branch opened before is still open, although the structure of another asset was visited in
  // between.
  await app.button('Structure').click();
  await expect(app.row('UT/WAT')).toBeVisible();

  await app.top.getByRole('searchbox').fill('UT');
  await expect(app.row('WS Workshop')).toBeHidden();
  await app.row('UT Utilities').click(); // its places were found, too
  await expect(app.row('UT Utilities').locator('[name=chevron-down-outline]')).toBeVisible();
  // The search has found these places and opening their parent brings them as well; each may
  // appear only once.
  for (const place of ['UT/AIR', 'UT/WAT']) await expect(app.top.locator('.orb-row', { hasText: place })).toHaveCount(1);
});

test('a group waits for a code of its own, and has its assets at once', async ({ app, server }) => {
  await app.signIn('martin', '/assets/asset-group-list');
  await app.button('Add').click();
  // This is the code of an asset. Groups and assets share their codes, so a group cannot take it.
  await app.input('Code').fill('L3-FIL');
  await app.input('Name').fill('Frost check');
  await app.choose('Location', 'WS Workshop');
  await expect(app.row('Code')).toContainText('already exists');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Code').fill('FROST');
  // Moves the focus out of the code field before the group is saved.
  await app.input('Name').click();
  const { length } = server.factory.assetGroups;
  server.set({ match: 'POST assets/group', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Save').click();
  // This time the user insists on sending again, and the server answers that the code is taken: by
  // the group from the first attempt.
  await app.answer('Save');
  await app.alert('already exists').getByRole('button').click(); // it had arrived
  await app.open('/assets/asset-group-create/FROST');
  expect(server.factory.assetGroups).toHaveLength(length + 1);
  server.set({ match: 'POST assets/group_assets', answer: 'lost', times: 1 });
  // The same asset is added twice. The first reply is lost though the asset was added, and the
  // second attempt must succeed without listing it again, so the count below is 1.
  for (const message of ['not connected', 'updated']) {
    await app.button('Add').click();
    await app.row('L3-FIL').click();
    await expect(app.toast(message).last()).toBeVisible();
  }
  await expect(app.top.getByText('Asset (1)')).toBeVisible();
  await app.input('Name').fill('Frost');
  // While the name has unsaved changes, no assets can be added. Cancel drops "Frost", and the
  // server keeps "Frost check" to the end.
  await expect(app.button('Add')).toBeHidden();
  await app.button('Cancel').click();
  await app.row('L3-FIL').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.top.getByText('Asset (0)')).toBeVisible();
  expect(server.factory.assetGroups[0]).toMatchObject({ asset_name: 'Frost check', members: [] });
});

test('a fault is followed to the work that helped; another choice takes back what was chosen below it', async ({ app, server }) => {
  const { archive, assets } = server.factory;
  // Any finished work without a plan will do. The test relies on its fault having the codes chosen
  // below.
  const work = archive.find(({ mp_id }) => !mp_id)!;
  const { asset_code } = assets.find(({ asset_id }) => asset_id === work.wo_asset_id)!;
  // Codes may contain spaces or slashes, as "P 101" and "CMP/01" do, which would break the address
  // if left as they are.
  await app.signIn('martin', `/assets/register-fault-tree/${encodeURIComponent(asset_code)}`);
  // The first tap on the toggle adds the class to the search as its last value; the second takes
  // it out again, leaving no condition at all.
  for (const call of [/advanced\?class=\w+[^=]*$/, /advanced\??$/]) {
    await app.row('Class').locator('ion-toggle').click();
    await expect.poll(() => server.log.at(-1)!.call).toMatch(call);
  }
  for (const choice of ['LEA Leaks', 'WEA Wear']) await app.row(choice).click();
  await app.button(/^Failure Mode/).click();
  await app.row('NOI Noise').click();
  // Choosing another failure mode clears the steps below it, so mechanism, cause and solution are
  // chosen afresh.
  await expect(app.row('Lubrication')).toBeHidden();
  for (const choice of ['COR Corrosion', 'AGE Age', 'REP Replaced']) await app.row(choice).click();
  // Each parameter is the short code that begins the chosen row: NOI, COR, AGE and REP. Nothing of
  // WEA may be left in the call.
  await expect.poll(() => server.log.at(-1)!.call).toMatch(/f_mode=NOI&f_mec=COR&f_cause=AGE&sol=REP/);
  await app.row(String(work.wo_id)).click();
  await expect(app.row('Status')).toBeVisible();
  await expect(app.page).toHaveURL(new RegExp(`maintenance/history/${work.wo_id}$`));
});
