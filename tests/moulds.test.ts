/*
 * Browser tests that work the mould pages as a signed-in user and then compare the result with the
 * rows in `server.factory`, which the test reads and changes directly. A reply is arranged with
 * `server.set` before the click that sends the request. With 'lost' the server carries the request
 * out but its answer never arrives, so the user's second attempt must not leave a second entry.
 * Screen checks wait for the page to settle, so the plain comparisons of factory data come after
 * them.
 */
import { App, expect, test } from './support';

type Row = Record<string, any>;

/**
 * The pattern is anchored, so a button with a longer name that contains Scan does not match. The
 * code goes into the dialog that the button opens, and Ok confirms it.
 */
async function scan(app: App, code: string) {
  await app.button(/^Scan$/).click();
  await app.answer('Ok', code);
}

test('a mould is scanned, its use ends and another begins; the next mould shows its own', async ({ app, page, server }) => {
  const uses: Row[] = server.factory.mouldUses;
  await app.signIn('martin', '/assets/moulds-list');
  await scan(app, 'MLD-05');
  await expect(app.row('Asset')).toContainText('L1-FIL Filler L1');
  await expect(app.button('Add')).toBeHidden(); // it is in one machine at a time
  await app.button('Finish Current Use').click();
  await app.input('Quantity').fill('5200.5');
  // Both arranged replies share this match and cover one request each. The first Save is told that
  // 0 rows changed, the second is carried out without an answer, and the third meets no rule and
  // gets the server's own reply.
  const ending = { match: 'PUT assets/moulds/MLD-05/used_in', times: 1 };
  server.set({ ...ending, answer: 200, body: { data: { rowCount: 0 } } });
  await app.button('Save').click();
  await app.answer('Close'); // the server has ended nothing
  server.set({ ...ending, answer: 'lost' });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Save').click();
  await expect(app.row('Asset')).toBeHidden();
  // The object comparison is strict about types: the text '5200.5' typed into the field must be
  // stored as the number 5200.5. The end time depends on the real clock, so only its leading year
  // is checked.
  expect(uses.find(({ used_in_id }) => used_in_id === 500)).toMatchObject({
    is_finished: true,
    use_quantity: 5200.5,
    use_end_time: expect.stringMatching(/^\d{4}-/),
  });

  await app.button('Add').click();
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('Asset', 'L2-CAP');
  // This use is stored although the phone hears nothing. The user then closes the form instead of
  // saving again, and the mould's page must still show L2-CAP.
  server.set({ match: 'POST assets/moulds/MLD-05/used_in', answer: 'lost', times: 1 });
  await app.button('Save').click();
  // The toast from the earlier lost reply may still be on the page, so the last one is taken.
  await expect(app.toast('not connected').last()).toBeVisible();
  await app.button('Close').click();
  await app.answer('Ok');
  await expect(app.row('Asset')).toContainText('L2-CAP Capper L2');
  // Exactly one open use on L2-CAP may exist. Ended uses are left out, because the history keeps
  // them.
  expect(uses.filter(({ is_finished, to_asset_code }) => !is_finished && to_asset_code === 'L2-CAP')).toHaveLength(1);
  await app.row('History').click();
  await expect(app.row('L1-FIL')).toContainText('5200.5');

  await app.back();
  await app.back();
  await scan(app, 'PFM 20/2');
  // The code holds a space and a slash. They must appear as %20 and %2F, since a bare slash would
  // split the code into two parts of the path.
  await expect(page).toHaveURL(/PFM%2020%2F2$/);
  await expect(app.row('Name')).toContainText('Preform mould 2.0 l');
  // The mould scanned before was in a machine; nothing of that may remain on this page.
  await expect(app.row('Asset')).toBeHidden();
  await expect(app.button('Add')).toBeVisible();
});

test('a new mould gets its code from the server, then a picture, which saving leaves alone', async ({ app, page, server }) => {
  await app.signIn('martin', '/assets/moulds-list');
  await app.button('Add').click();
  await app.input('Name').fill('Handle mould');
  // A name alone is not enough; Save stays disabled until a location is chosen too.
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('Location', 'WS Workshop');
  await app.button('Save').click();
  await app.answer('Ok');
  await expect(page).toHaveURL(/moulds-create\/MLD-112$/);
  await expect(app.row('Location')).toBeHidden();
  // Typed before the picture is added and saved only after it, so the later check for H7 also
  // shows that choosing a picture does not reset unsaved entries.
  await app.input('Model').fill('H7');
  await app.button('picture').click();
  await app.choosePhoto({ by: page.getByRole('button', { name: 'album' }) });
  await expect(app.top.locator('app-picture-header img')).toBeVisible();
  await app.input('Cavities').fill('4');
  await app.button('Save').click();
  await expect(app.toast('updated')).toBeVisible();
  await app.back();
  await app.row('MLD-112 Handle mould').click();
  await expect(app.row('Model')).toContainText('H7');
  const mould: Row = server.factory.assets.find(({ asset_code }) => asset_code === 'MLD-112')!;
  // The picture must still be there after the Save that followed it. The cavities typed as '4' are
  // stored as the number 4.
  expect(mould).toMatchObject({ asset_nature: 7, asset_ff_2: 4, base64: expect.stringContaining('image/png') });
});

test('a place that a document has given a mould meanwhile stays', async ({ app, server }) => {
  const mould: Row = server.factory.assets.find(({ asset_code }) => asset_code === 'MLD-05')!;
  const { location_id } = mould;
  // The factory row is changed in place. Without a location the page lets the user choose one; the
  // old value is kept aside and put back just before Save, as if a document had set it meanwhile.
  mould['location_id'] = null;
  await app.signIn('martin', '/assets/moulds-create/MLD-05');
  await app.choose('Location', 'H2 Packing hall');
  await app.input('Model').fill('H7');
  mould['location_id'] = location_id;
  await app.button('Save').click();
  // `[^]*` matches line breaks too, so the message may run over several lines before it names the
  // place.
  await app
    .alert(/can't be changed any more[^]*H2 Packing hall/)
    .getByRole('button')
    .click();
  await app.button('Save').click();
  // The second Save keeps the place set meanwhile and still stores the model, so the refused
  // location does not cost the user the other entry.
  await expect.poll(() => mould).toMatchObject({ location_id, asset_model: 'H7' });
});

test('a mould is issued, once though the reply is lost, and comes back', async ({ app, page, server }) => {
  const { mouldIssues, mouldReceipts } = server.factory;
  await app.signIn('sven', '/moulds/moulds-issue-list');
  await app.button('Add').click();
  await app.choose('Type', '1.To production');
  await app.input('BOM number').fill('BOM-7');
  await app.button('Create').click();
  await expect(page).toHaveURL(/moulds-issue\/MIS-0008$/);
  // An issue without a mould cannot be validated yet.
  await expect(app.button('Validation')).toBeHidden();
  // The first scan of CAP-38B is stored without the phone knowing. The second is therefore
  // answered with 'already exists' instead of adding the mould twice.
  server.set({ match: 'POST moulds/issues/MIS-0008/details', answer: 'lost', times: 1 });
  await scan(app, 'CAP-38B');
  await expect(app.toast('not connected')).toBeVisible();
  await scan(app, 'CAP-38B');
  await app.alert('already exists').getByRole('button').click();
  await app.button('Add').click();
  await expect(app.row('MLD-33')).toBeVisible();
  // A mould that is already on this issue is not offered again.
  await expect(app.row('CAP-38B')).toBeHidden();
  await app.row('MLD-33').click();
  await expect(app.row('MLD-33')).toBeVisible();
  await app.row('MLD-33').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.row('MLD-33')).toBeHidden();
  await app.button('Validation').click();
  await expect(app.button('Add')).toBeHidden();
  expect(mouldIssues[0]).toMatchObject({ status: 6, type_id: 1, bom_code: 'BOM-7', requester_id: 4 });
  // `toEqual` on the array also fixes its length: one line, although CAP-38B was scanned twice and
  // MLD-33 was added and deleted.
  expect(mouldIssues[0].details).toEqual([expect.objectContaining({ asset_code: 'CAP-38B', asset_ff_1: 'M-4-21', issue_id: null })]);

  await app.open('/moulds/moulds-receipt/MRC-0005');
  await app.choose('Type', '1.From production');
  await app.input('Number').fill('900');
  await app.button('Save').click();
  await app.button('Add').click();
  // The 8 in front belongs to the issue the mould went out with; choosing this row is what puts
  // `issue_id: 8` into the receipt's details below.
  await expect(app.row('8 CAP-38B')).toBeVisible();
  await expect(app.row('CAP-28')).toBeHidden(); // it went elsewhere
  await app.row('8 CAP-38B').click();
  await expect(app.row('CAP-38B')).toBeVisible();
  await app.button('Validation').click();
  await expect(app.button('Validation')).toBeHidden();
  expect(mouldReceipts[0]).toMatchObject({ status: 6, type_id: 1, quantity_produced: '900', details: [{ issue_id: 8 }] });
});

test('a scrap is submitted to a colleague, and validated by somebody else', async ({ app, page, server }) => {
  // This is the live row, not a copy, so later comparisons see what the pages have changed.
  const scrap: Row = server.factory.mouldScraps.find(({ code }) => code === 'MSC-0004')!;
  await app.signIn('sven', '/moulds/moulds-scrap-list');
  await app.row('MSC-0005').click();
  await expect(app.row('Requester')).toBeVisible();
  await expect(app.button('Submit')).toBeHidden(); // it holds no mould
  await app.button('Add').click();
  // The request follows the click after a moment, so the log is polled until its newest entry is
  // the list asked for with `page_list=scraps`.
  await expect.poll(() => server.log.at(-1)!.call).toContain('page_list=scraps');
  await app.button('Close').click();
  await app.back();
  await app.row('MSC-0004').click();
  await app.button('Submit').click();
  await app.row('Martin Keller').click();
  await app.answer('Ok');
  await expect(app.button('Validation')).toBeVisible();
  await expect(app.button('Add')).toBeHidden();
  // Submitting records the colleague but leaves the requester as he was: Tom Weber, not the user
  // who submitted it.
  expect(scrap).toMatchObject({ status: 5, submitted_to_id: 2, requester: 'E005 Tom Weber' });

  await app.signIn('martin', '/moulds/moulds-scrap/MSC-0004');
  // Waiting for a line of the scrap first proves that the page has loaded; otherwise the missing
  // button below would prove nothing.
  await expect(app.row('MLD-33')).toBeVisible();
  await expect(app.button('Validation')).toBeHidden(); // he was asked himself
  await app.signIn('sven', '/moulds/moulds-scrap/MSC-0004');
  await app.button('Validation').click();
  await expect(app.button('Validation')).toBeHidden();
  // On a finished scrap the row no longer opens a dialog to choose somebody else.
  await app.row('Requester').click();
  await expect(page.locator('ion-modal')).toBeHidden();
  await app.open('/moulds/moulds-scrap-list');
  await expect(app.row('MSC-0004')).toContainText('6. Finished');
  expect(scrap['status']).toBe(6);
});
