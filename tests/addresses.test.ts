import type { Row } from '../server/rows';
import { expect, test } from './support';

/** Typed by hand: [the address, where "back" leads from there, who beside the writer may save]. */
const pages: [address: string, above: string, approves?: 'approver'][] = [
  ['/request/request-create', '/request/request-list'],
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
  ['/life_cycle/pre-acceptance', '/life_cycle/pre-acceptance-list'],
  ['/operation/changes/CH-26-008/details', '/operation/changes/CH-26-008'],
  ['/operation/disposal/DI-26-008', '/operation/disposal-list'],
];
/** Requests, orders, stock …: what somebody may approve without the right to write it. */
const approvals = [1, 4, 11, 12, 13, 14, 20, 25, 35, 37, 40];

for (const user of ['reader', 'approver', 'writer']) {
  test(`whatever address the ${user} types, he saves only what he is offered, and "back" leads to the page above`, async ({
    app,
    page,
    server,
  }) => {
    test.slow();
    const martin = server.factory.people.find(({ login }) => login === 'martin')!.session!;
    if (user !== 'writer') {
      for (const right of martin['user_rights']) right.u = 1;
      martin['workflows'] = user === 'reader' ? [] : martin['workflows'].filter(({ i }: Row) => approvals.includes(i));
      martin['jsWorflows'] = [];
    }
    /** As the browser's buttons do it: the app need not start anew each time. */
    const go = (address: string) =>
      page.evaluate((url) => {
        history.pushState(null, '', url);
        dispatchEvent(new PopStateEvent('popstate'));
      }, address);
    const path = () => new URL(page.url()).pathname;
    const back = app.top.locator('ion-back-button');
    const entries = app.top
      .locator('app-form')
      .locator('ion-input, ion-textarea, ion-select, app-rich-text-editor, ion-item.ion-activatable');

    await app.signIn('martin');
    await expect(page.locator('ion-tab-bar')).toBeVisible();
    for (const [address, above, approves] of pages) {
      await test.step(address, async () => {
        await go(address);
        const leads = async () => (await back.evaluate((button: any) => button.defaultHref)) === above;
        await expect.poll(async () => path() === above || leads()).toBe(true);
        if (user === 'writer' || user === approves) return expect(entries.first()).toBeVisible();
        if (path() === above) return; // he was led there
        await expect(app.top.locator('app-form').first()).toBeVisible();
        await expect(entries).toHaveCount(0);
        await expect(app.button(/^save$/i)).toBeHidden();
      });
    }
    await page.reload();
    await back.click();
    await expect.poll(path).toBe(pages.at(-1)![1]);
  });
}
