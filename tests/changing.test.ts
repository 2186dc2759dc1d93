/*
 * Two table-driven tests and one single test hold the record pages against the mock server's own
 * data. The first table pairs an address with a function that reads the lines behind it, so that
 * one test body can edit and delete the second line and compare the rest with a copy taken
 * beforehand. The second table pairs addresses with a text that proves the page has loaded, before
 * the page is searched for inputs and buttons that change something. The last test moves the
 * browser's clock to see whether a start time survives a detour to another page.
 */
import type { Row } from '../server/rows';
import { Server, expect, test } from './support';

/**
 * A function and not the rows themselves, because the factory is read again after the change and
 * after the deletion.
 */
type Lines = (factory: Server['factory']) => Row[];
/**
 * Looks for the code in every field of a row, so the table need not name the key field. A code
 * that no row holds makes the lookup throw here.
 */
const detailsOf = (rows: Row[], code: string): Row[] => rows.find((row) => Object.values(row).includes(code))!['details'];

/** Where two lines or more stand, where the server keeps them, what tells the second one, and what can be typed into it. */
const records: Record<string, [Lines, second: string, label?: string, field?: string]> = {
  '/stock/issue/ISS-0040': [({ issues }) => detailsOf(issues, 'ISS-0040'), 'SP-1010', 'Remarks', 'issue_details_remarks'],
  '/stock/receipt/REC-0034': [({ receipts }) => detailsOf(receipts, 'REC-0034'), 'SP-1002', 'Quantity', 'receipt_qty'],
  '/stock/adjustment/ADJ-0006': [
    ({ adjustments }) => detailsOf(adjustments, 'ADJ-0006'),
    'SP-1002',
    'Remarks',
    'adjustment_details_remarks',
  ],
  '/purchase/requisition/REQ-0068': [({ requisitions }) => detailsOf(requisitions, 'REQ-0068'), 'SP-1002', 'Quantity', 'requisition_qty'],
  '/purchase/purchase-order/PO-0034': [({ orders }) => detailsOf(orders, 'PO-0034'), 'SP-1002', 'Unit Price', 'order_unit_price'],
  '/assets/calibrations/41': [({ calibrations }) => calibrations[0]['points'], 'Value Applied: 50', 'Value Read', 'record_value_read'],
  '/life_cycle/purchases/PR-26-0030': [
    ({ lifeCycle }) => detailsOf(lifeCycle.purchases.rows, 'PR-26-0030'),
    'NEW 30-2',
    '订单数量',
    'order_quantity',
  ],
  '/life_cycle/projects/PRJ-26-006': [
    ({ lifeCycle }) => lifeCycle.projects.rows.find(({ id }) => id === 6)!['requirements'],
    'Training',
    '合同价格',
    'contract_price',
  ],
  '/operation/changes/CH-26-003': [
    ({ operation }) => detailsOf(operation.changes.rows, 'CH-26-003'),
    'Infeed conveyor L2',
    '变更原因',
    'change_reason',
  ],
  '/operation/disposal/DI-26-003': [
    ({ operation }) => detailsOf(operation.disposals.rows, 'DI-26-003'),
    'L2-CV1',
    'Book value',
    'book_value',
  ],
  '/risks/skills/E003': [({ people }) => people[2]['trainings'], 'Rescue from heights', 'Result', 'employee_training_result'],
  '/risks/work-permits-detail?wp_code=HGT&wp_valid_sequence=2': [
    ({ permitTypes }) => permitTypes[1]['valid'].filter((role: Row) => role['wp_valid_sequence'] === 2),
    'Maintenance manager',
  ],
  '/engineering/tasks-group-create/1': [({ taskGroups }) => taskGroups[0]['details'], 'Clean guide rails'],
};
for (const [address, [lines, text, label, field]] of Object.entries(records)) {
  test(`the line that was tapped is changed and deleted, and no other: ${address}`, async ({ app, server }) => {
    // The copy must be deep and taken before anything is tapped: the factory's rows change under
    // the test, and a mere reference would be compared with itself.
    const [first, second, ...others] = structuredClone(lines(server.factory));
    const row = app.top.locator('app-lines .orb-row', { hasText: text });
    await app.signIn('martin', address);
    if (address.includes('skills')) await app.top.getByRole('button', { name: 'Trainings' }).click();
    // Entries without a label and field, such as the work permit, go straight to the deletion.
    if (label && field) {
      await row.locator('ion-item').click();
      // An untouched form offers nothing to save; the fill below is what enables the button.
      await expect(app.button(/Save|保存/)).toBeDisabled();
      await app.input(label).fill('777');
      await app.button(/Save|保存/).click();
      // Compared as a string, since a field may hold 777 as a number or as text.
      await expect.poll(() => String(lines(server.factory)[1][field])).toBe('777');
      // The changed field may hold anything here, as its value was checked just above. The arrays
      // must be equally long, so an added or lost line fails too.
      expect(lines(server.factory)).toMatchObject([first, { ...second, [field]: expect.anything() }, ...others]);
    }
    await row.getByRole('button', { name: 'Delete' }).click();
    await app.alert(text).getByRole('button', { name: 'Ok' }).click(); // it names what goes
    // With lines A, B and C this expects A and C, so deleting the first line by mistake is
    // noticed.
    await expect.poll(() => lines(server.factory)).toEqual([first, ...others]);
  });
}

/** What a technician may read there, but not change. */
const read = {
  stores: {
    '/stock/spare-part/SP-1002': 'SP-1002',
    '/stock/receipt/REC-0034': 'MAIN Main store',
    '/stock/return/RET-0008': 'Not needed after all',
    '/stock/adjustment/ADJ-0006': 'Shelf A1',
    '/stock/movements/534': '0. Created',
    '/stock/profiles/PF-01': 'PF-01',
  },
  'plans and moulds': {
    '/engineering/maintenance-plans/MP-001': 'MP-001',
    '/engineering/mp-groups/1': 'Monday, hall 1',
    '/engineering/tasks/1': 'Check oil level',
    '/engineering/tasks-group/1': 'Daily round',
    '/assets/moulds/MLD-05': 'L1-FIL',
    '/moulds/moulds-issue/MIS-0006': 'BOM-2201',
  },
};
/**
 * Anchored at both ends, so "Edit" is caught while a longer name that merely begins with it is
 * not.
 */
const changes =
  /^(Add|Archive|Close project|Create|Decline|Delete|Edit|Edit Current Use|Finish Current Use|Save|Schedule|Submit|Validation)$/;
for (const [area, addresses] of Object.entries(read)) {
  test(`whoever may only read the records of ${area} is offered no change`, async ({ app }) => {
    await app.signIn('tina');
    for (const [address, text] of Object.entries(addresses)) {
      await app.open(address);
      // This wait has to come first: on a page that is still loading, the two counts of zero below
      // would pass at once.
      await expect(app.row(text), address).toBeVisible();
      await expect(app.top.locator('input, textarea'), address).toHaveCount(0);
      await expect(app.top.getByRole('button', { name: changes }), address).toHaveCount(0);
    }
  });
}

test('a new record keeps the time with which it began while its user is away', async ({ app, page }) => {
  test.slow();
  await app.signIn('martin');
  await page.clock.install();
  for (const address of [
    '/request/request-create',
    '/maintenance/work-order-create',
    '/assets/register-movement?asset_code=L1-FIL',
    '/stock/receipt',
    '/stock/movements',
    '/moulds/moulds-issue',
  ]) {
    await app.open(address);
    const began = app.top.locator('.orb-row', { hasText: /\d\d:\d\d/ }).first();
    const time = await began.innerText();
    await app.button('Notifications').click();
    await app.top.locator('ion-segment-button').last().click();
    await app.top.getByRole('button', { name: 'Delete' }).first().click();
    await app.answer('OK'); // from now on all that was read before is old
    await expect(app.toast('updated')).toBeVisible();
    // Thirty-one minutes pass in the page while it shows the notifications.
    await page.clock.fastForward('31:00');
    await app.back();
    // The check below passes on its first match, so a late reload that overwrites the time needs
    // this half second to show itself.
    await page.waitForTimeout(500);
    await expect(began, address).toHaveText(time, { useInnerText: true });
  }
});
