/*
 * Walks one user through finished work in a browser, against a test server whose records the test
 * can change in memory. It goes from the filtered list into an archived order, its tasks, people
 * and parts, then on to a follow-up and to a linked earlier order. Changes to server.factory are
 * made before the page that shows them is opened, so that the page reads the new state.
 */
import { WORK } from '../server/factory/work-orders';
import { expect, test } from './support';

test('the archive is narrowed down for all visits, and tells of a task as it was done', async ({ app, page, server }) => {
  await app.signIn('martin', '/maintenance/history-list?mp_code_exact=MP-008');
  const rows = app.top.getByRole('listitem');
  await expect(rows.first()).toContainText('Level inspector L1');
  await app.top.locator('app-work-order-sorting ion-select').nth(1).click();
  await app.alert().getByRole('radio', { name: 'Asc.' }).click();
  await app.answer('OK');
  await app.button('Filter').click();
  await app.button('Cancelled').click();
  await app.button('Ok').click();
  await expect(rows).toHaveCount(1);
  // Loading and sorting can ask for the list as well, so the last logged call is taken as the one
  // the filter sent. The pattern then pins the sort, status 9 and the code kept from the address,
  // with the project and repairables codes left empty.
  const asked = server.log.filter(({ call }) => call.startsWith('GET maintenance/history?')).at(-1)!.call;
  expect(asked).toMatch(/order=wo_id&dir=ASC.*filter_status=9&.*mp_code_exact=MP-008&project_code_exact=&repairables_code_exact=$/);
  await rows.click();
  await expect(app.row('Status')).toContainText('9. Cancelled');
  await app.back();
  await expect(rows).toHaveCount(1);

  await app.open('/maintenance/history/944');
  await expect(app.top).toContainText('Validation 4');
  await expect(app.row('P 101')).not.toContainText('Done');
  await expect(app.row(/^\s*Failure Mode/)).toContainText('Leaks');
  await expect(app.row('Downtime')).toContainText('01:30');
  await expect(app.row('Comments on the failure mode')).toContainText('Only on this valve');
  await app.row('L1-FIL Filler L1').click();
  await app.row('Measure temperature').click();
  await expect(app.row('Result')).toContainText('2. Issue Fixed');
  await page.reload();
  await expect(app.row('Remark')).toContainText('A little <warmer> than last time');
  await app.back();
  await app.row('P 101 Feed pump').click();
  await app.row('Lubricate bearings').click();
  await expect(app.row('Result')).toContainText('4. Equipment Not Available');
  server.factory.archive[0].tasks[1].asset = null; // done on none: its link names none
  await app.open('/maintenance/history/944/tasks/2');
  await expect(app.row('Result')).toContainText('4. Equipment Not Available');
  // With null as the id of every task in this group, a lookup by id alone would match them all.
  // The click must still open a single form.
  for (const task of server.factory.archive[0].tasks[0].rows) task.task_id = null;
  await app.open('/maintenance/history/944');
  await app.row('L1-FIL Filler L1').click();
  await app.row('Measure temperature').click();
  await expect(app.top.locator('app-form')).toHaveCount(1); // and no other without an id

  await app.open('/maintenance/history/944');
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  await app.row('Tina Brandt').click();
  await expect(app.row('Allocated hours')).toBeVisible(); // his page; the worked ones stand on the list, too
  await expect(app.row('Worked hours')).toContainText('07:45');
  await app.back();
  await app.top.locator('ion-segment-button', { hasText: 'Spare Parts' }).click();
  await app.top.locator('.orb-card ion-item', { hasText: 'SP-' }).click();
  for (const [fact, told] of Object.entries({ Scheduled: '2', Safe: '0', Acceptable: '1' }))
    await expect(app.row(fact)).toContainText(told);
  await app.back();
  await app.button('Create follow-up').click();
  await expect(app.row('Asset')).toContainText('PK1-CV3');
  // The id is looked up by code, so the expected address holds whatever number the asset was
  // given.
  const { asset_id } = server.factory.assets.find(({ asset_code }) => asset_code === 'PK1-CV3')!;
  await expect(page).toHaveURL(new RegExp(`wo_asset_id=${asset_id}&wo_previous_wo_id=944`));

  const next = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.finished)!;
  // The link is put on the record before its page opens. The row is then found by the number at
  // its start, followed by a space, so a longer number or a mention further on does not match.
  next.wo_previous_wo_id = 1073;
  await app.open(`/maintenance/work-order-execute/${WORK.finished}`);
  await app.row(/^\s*1073 /).click();
  await expect(page).toHaveURL(/history\/1073$/); // where archived work is read
  await expect(app.row('Status')).toContainText('8. Archived');
});
