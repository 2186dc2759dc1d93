/*
 * Drives the app through a browser to check which pages a user can write on and where "back"
 * leads, and then that a half-written form stays with the machine it was begun for. Two tables
 * feed two loops: the first makes a test per user and walks through the addresses within one
 * signed-in session, the second makes a test per kind of record. Both change the server's factory
 * data directly, and do so before signing in. What a test has saved is read back from the same
 * factory objects.
 */
import type { Factory } from '../server/factory';
import type { Row } from '../server/rows';
import { expect, test } from './support';

/** Typed by hand: [the address, where "back" leads from there, who beside the writer may save]. */
const pages: [address: string, above: string, approves?: 'approver'][] = [
  ['/request/request-create', '/request/request-list/all'],
  ['/request/request-create/544', '/request/request-view/544', 'approver'],
  ['/maintenance/work-order-create', '/maintenance/work-order-list'],
  ['/maintenance/wo-improvement/main/create', '/maintenance/wo-improvement/list'],
  ['/maintenance/wo-issue/main', '/maintenance/wo-issue/list'],
  ['/maintenance/permits-create', '/maintenance/permits-list'],
  ['/maintenance/permits-create/1', '/maintenance/permits/1'],
  ['/assets/register-create', '/assets/register-list'],
  ['/assets/register-create/P%20101', '/assets/register/P%20101'],
  ['/assets/register-lifecycle?asset_code=P%20101', '/assets/register/P%20101'],
  ['/assets/asset-group-create', '/assets/asset-group-list'],
  ['/assets/asset-group-create/GRP-01', '/assets/asset-group/GRP-01'],
  ['/assets/moulds-create/MLD-05', '/assets/moulds/MLD-05'],
  ['/assets/oee', '/assets/oee-list'],
  ['/assets/repairables-edit/REP-001', '/assets/repairables/REP-001'],
  ['/assets/parameter-create/L1-DEP-H', '/assets/parameter/L1-DEP-H'],
  ['/assets/indicator-group/IG-0004/details', '/assets/indicator-group/IG-0004'],
  ['/stock/spare-part-create/SP-1001', '/stock/spare-part/SP-1001'],
  ['/stock/article-create', '/stock/article-list'],
  ['/stock/receipt', '/stock/receipt-list'],
  ['/stock/receipt/REC-0034/details', '/stock/receipt/REC-0034'],
  ['/stock/issue/ISS-0040', '/stock/issue-list'],
  ['/stock/movements', '/stock/movements-list'],
  ['/purchase/requisition', '/purchase/requisition-list'],
  ['/purchase/requisition/REQ-0068/details', '/purchase/requisition/REQ-0068'],
  ['/purchase/purchase-order', '/purchase/purchase-order-list'],
  ['/purchase/contracts-create', '/purchase/contracts-list'],
  ['/purchase/supplier-create/SUP-01', '/purchase/supplier/SUP-01'],
  ['/engineering/projects', '/engineering/projects-list'],
  ['/engineering/error-message-create', '/engineering/error-message-list'],
  ['/risks/certificate', '/risks/certificate-list'],
  ['/risks/certificate-detail?certificate_id=1', '/risks/certificate/1'],
  ['/risks/skills-trainings?employee_code=E003&employee_training_id=1', '/risks/skills/E003'],
  ['/risks/work-permits', '/risks/work-permits-list'],
  ['/risks/work-permits-detail?wp_code=HGT&wp_valid_sequence=2', '/risks/work-permits/HGT'],
  ['/moulds/moulds-issue', '/moulds/moulds-issue-list'],
  ['/life_cycle/purchases/create', '/life_cycle/purchases'],
  ['/life_cycle/purchases/PR-26-0030/details', '/life_cycle/purchases/PR-26-0030'],
  ['/life_cycle/pre-acceptance', '/life_cycle/pre-acceptance-list'],
  ['/operation/changes/CH-26-008/details', '/operation/changes/CH-26-008'],
  ['/operation/disposal/DI-26-008', '/operation/disposal-list'],
];
/** Requests, orders, stock …: what somebody may approve without the right to write it. */
const approvals = [1, 4, 11, 12, 13, 14, 20, 25, 35, 37, 40];

// The writer keeps martin's session as it is. The other two are the same login with fewer rights,
// so one table serves three tests.
for (const user of ['reader', 'approver', 'writer']) {
  test(`whatever address the ${user} types, he saves only what he is offered, and "back" leads to the page above`, async ({
    app,
    page,
    server,
  }) => {
    // Triples the time limit, since a single test opens the whole table of addresses one after
    // another.
    test.slow();
    const martin = server.factory.people.find(({ login }) => login === 'martin')!.session!;
    if (user !== 'writer') {
      for (const right of martin['user_rights']) right.u = 1;
      // The reader keeps no workflow, the approver only those whose i is in the list above: 11
      // stays, for example, and 2 would go.
      martin['workflows'] = user === 'reader' ? [] : martin['workflows'].filter(({ i }: Row) => approvals.includes(i));
      martin['jsWorflows'] = [];
    }
    const path = () => new URL(page.url()).pathname;
    // A locator is looked up anew at each use, so this one and the next can be set up once, before
    // there is any page to find them on.
    const back = app.top.locator('ion-back-button');
    // Rows that react to a tap count as entries too, because many values are chosen from a row and
    // not typed.
    const entries = app.top
      .locator('app-form')
      .locator('ion-input, ion-textarea, ion-select, app-rich-text-editor, ion-item.ion-activatable');

    await app.signIn('martin');
    await expect(page.locator('ion-tab-bar')).toBeVisible();
    for (const [address, above, approves] of pages) {
      await test.step(address, async () => {
        await app.follow(address);
        // Without a back button the read gives up after a second and yields '', which equals no
        // address in the table, so the poll below simply tries again.
        const href = () => back.evaluate((button: any) => button.defaultHref, null, { timeout: 1000 }).catch(() => ''); // a dialog has none
        const leads = async () => (await href()) === above;
        // Two outcomes are right: the user was sent to the page above, or he stays and the back
        // button points there. '/stock/receipt' may thus end on '/stock/receipt-list' or show a
        // button leading to it. Paths are compared in encoded form, which is why the table writes
        // 'P%20101'.
        await expect.poll(async () => path() === above || leads()).toBe(true);
        // For the approver this holds only at the address marked for him,
        // /request/request-create/544. Elsewhere the third column is undefined and equals no user.
        if (user === 'writer' || user === approves) return expect(entries.first()).toBeVisible();
        if (path() === above) return; // he was led there
        // The form has to be there before its entries are counted, or a page still loading would
        // pass with none.
        await expect(app.top.locator('app-form').first()).toBeVisible();
        await expect(entries).toHaveCount(0);
        await expect(app.button(/^save$/i)).toBeHidden();
      });
    }
    // The reload empties the app's own page history, so the button must fall back on its default
    // address. The page expected is that of the table's last row, so a row added at the end
    // changes this check as well.
    await page.reload();
    await back.click();
    await expect.poll(path).toBe(pages.at(-1)![1]);
  });
}

/** What is written about a machine: what the form asks for, and what comes of it. */
const written = {
  Requests: ['Request Name', ['Today'], ({ requests: [made] }: Factory) => [made['mr_name'], Number(made['mr_asset_id'])]],
  'Work Orders': [
    'Work order name',
    ['Type', 'Breakdown', 'Priority', 'Today', 'Speciality', 'Mechanics'],
    ({ workOrders: [made] }: Factory) => [made['wo_name'], Number(made['wo_asset_id'])],
  ],
} as const;
// The key is also the heading of the section on the asset's page. The last element of each entry
// reads the first record of the factory's list, where a new one is expected.
for (const [section, [name, choices, made]] of Object.entries(written)) {
  test(`${section}: who is called away to another machine finds nothing there of what he was writing, and all of it on his way back`, async ({
    app,
    server,
  }) => {
    const { assets, files, requests } = server.factory;
    const { asset_id } = assets.find(({ asset_code }) => asset_code === 'L3-CHK')!;
    // The notification carries the number of this request, so moving the request to L3-CHK makes
    // the notification lead to the other machine.
    requests[0].mr_asset_id = asset_id;
    server.set({ push: { to: 'martin', alert: 'Look at this', type: 'mr', id: requests[0].mr_id } });
    const begin = () => app.top.locator('app-asset-section', { hasText: section }).getByRole('link', { name: 'New' }).click();

    await app.signIn('martin', '/assets/register/L1-FIL');
    await begin();
    await app.input(name).fill('Drips');
    await app.choosePhoto();
    await expect(app.row('valve.png')).toBeVisible();
    // Counted once the photo is on the form; the array is the factory's own, so it can be compared
    // again at the end.
    const photos = files.length;

    await app.top.getByRole('link', { name: 'Notifications' }).click();
    await app.row('Look at this').click();
    await app.row('L3-CHK').click();
    await begin();
    await app.back();
    await expect(app.row('L3-CHK')).toBeVisible();
    await begin();
    await app.input(name).fill('Slips');
    for (const choice of choices) await app.row(choice).click();
    await app.button('Save').click();
    await app.answer(/^ok$/i);
    await expect(app.input(name)).toBeHidden();
    // The record must name L3-CHK, where it was saved, and not L1-FIL, where the earlier writing
    // began.
    expect(made(server.factory)).toEqual(['Slips', asset_id]);

    // How many pages lie between is left open: he goes back until the notification is in sight,
    // then once more to the form he was called away from.
    while (await app.row('Look at this').isHidden()) await app.back();
    await app.back();
    await expect(app.row('L1-FIL')).toBeVisible();
    await expect(app.input(name)).toHaveValue('Drips');
    await expect(app.row('valve.png')).toBeVisible();
    // The photo came back with the draft without being uploaded a second time.
    expect(files).toHaveLength(photos);
  });
}
