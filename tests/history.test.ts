import { expect, test } from './support';

test('the archive is narrowed down for all visits, and tells of a task as it was done', async ({ app, page, server }) => {
  await app.signIn('martin', '/maintenance/history-list?mp_code_exact=MP-008');
  const rows = app.top.getByRole('listitem');
  await expect(rows.first()).toContainText('Level inspector L1');
  await app.button('Filter').click();
  await app.button('Cancelled').click();
  await app.button('Ok').click();
  await expect(rows).toHaveCount(1);
  const asked = server.log.filter(({ call }) => call.startsWith('GET maintenance/history?')).at(-1)!.call;
  expect(asked).toMatch(/order=wo_id&dir=DESC.*filter_status=9&.*mp_code_exact=MP-008&project_code_exact=&repairables_code_exact=$/);
  await rows.click();
  await expect(app.row('Status')).toContainText('9. Cancelled');
  await app.button('Back').click();
  await expect(rows).toHaveCount(1);

  await app.open('/maintenance/history/944');
  await expect(app.top).toContainText('Validation 4');
  await expect(app.row('P 101')).not.toContainText('Done');
  await app.row('L1-FIL Filler L1').click();
  await app.row('Measure temperature').click();
  await expect(app.row('Result')).toContainText('2. Issue Fixed');
  await page.reload();
  await expect(app.row('Remark')).toContainText('A little <warmer> than last time');
});
