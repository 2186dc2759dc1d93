/*
 * Checks that a report, its details and its further pages are asked for with the filters that the
 * user chose. A chart is a canvas without elements to look up, so its numbers are read from the
 * aria-label and its bars are clicked by position. What was asked is then compared with the last
 * entry in server.log. The Refresh button is hidden while the page shows what was chosen, which is
 * why the tests wait for it to go.
 */
import { expect, test } from './support';

test('a bar of the monthly digest opens as many records of the chosen place as it counts', async ({ app, server }) => {
  await app.signIn('martin', '/reports/report-monthly-digest');
  await expect(app.button('Refresh')).toBeHidden();
  await app.choose('Location', 'H1 Filling hall');
  await app.button('Refresh').click();
  await expect(app.button('Refresh')).toBeHidden();

  const chart = app.top.locator('canvas').nth(1);
  const told = (await chart.getAttribute('aria-label'))!;
  const month = told.match(/\d{4}-\d\d/g)!.at(-1)!;
  // The label may name the last month once for each part of its bar: "2030-05 4" and "2030-05 2"
  // would make 6, the number of rows to expect.
  const counted = [...told.matchAll(new RegExp(`${month} (\\d+)`, 'g'))].reduce((sum, [, count]) => sum + Number(count), 0);
  expect(counted).toBeGreaterThan(0);
  const { width, height } = (await chart.boundingBox())!;
  await chart.click({ position: { x: width * 0.935, y: height * 0.74 } }); // the foot of the last bar
  const rows = app.top.locator('tbody tr');
  await expect(rows).toHaveCount(counted);
  const [year, number] = month.split('-');
  // The plus drops the leading zero, so 2030-05 is looked for as 2030/5/.
  await expect(rows.first()).toContainText(`${year}/${+number}/`);
  expect(server.log.at(-1)!.call).toMatch(new RegExp(`_details\\?xkey=${month}&chart=1&.*&location_id=2&year=${year}&month=${number}$`));

  await app.button('Close').click();
  await app.choose('Location', 'H2 Packing hall');
  await app.button('Refresh').click();
  // The month of the clicked bar belonged to the details only and must not narrow the next report.
  await expect.poll(() => server.log.at(-1)!.call).toMatch(/monthly_digest\?.*&location_id=6&year=null&month=null$/);
});

test('a page of a long table belongs to the period that was chosen', async ({ app, server }) => {
  await app.signIn('martin', '/reports/report-customized-list');
  await app.row('Work of the year').click();
  await app.row('Start Date').click();
  await app.day(28).click();
  await app.button('Ok').click();
  await app.button('Refresh').click();
  const table = app.top.getByRole('region', { name: 'Hours worked' });
  await expect(table).toBeVisible();
  await app.button('7').click();
  await expect(app.button('7')).toHaveAttribute('aria-pressed', 'true');

  const { call } = server.log.at(-1)!;
  expect(call).toMatch(/customized\/1\?p=7&start_date=\d{4}-\d\d-28&.*&std_dates=0&colors=$/);
  const { jwt } = server.signIn('martin').data;
  // The app's own call is repeated word for word, so the row on the page is compared with what the
  // server gives for page 7 of this period.
  const asked = await fetch(`${server.url}/orbek/api/v1/${call.split(' ')[1]}`, { headers: { authorization: `Bearer ${jwt}` } });
  const { items } = (await asked.json()).data;
  await expect(table.locator('tbody tr').first()).toContainText(items[1].data[0][1]);

  const chart = app.top.locator('canvas').first();
  const { width, height } = (await chart.boundingBox())!;
  await chart.click({ position: { x: width * 0.965, y: height * 0.74 } });
  const details = /customized\/1\/details\/12\?xkey=\d{4}-\d\d&start_date=\d{4}-\d\d-28&/;
  await expect.poll(() => server.log.at(-1)!.call).toMatch(details);
});

test('a report that found no network is there as soon as it is asked again', async ({ app, server }) => {
  // Two failures each, as the app tries a reading a second time by itself before it gives up.
  server.set({ match: 'GET reports/', answer: 'none', times: 2 });
  server.set({ match: 'GET admin/standard_date', answer: 'none', times: 2 });
  await app.signIn('martin', '/reports/report-costs');
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Refresh').click();
  await expect(app.row('Start Date')).toContainText(/\d/);
  await app.button('Refresh').click();
  await expect(app.top.locator('canvas')).toHaveCount(2);
  await expect(app.button('Refresh')).toBeHidden();

  await app.open('/reports/report-customized-list');
  await app.row('Meetings').click();
  server.set({ match: 'GET reports/', answer: 'none', times: 2 });
  await app.row('Line 4').click();
  await app.button('Refresh').click();
  await expect(app.top.getByRole('heading', { name: 'Hours a day' })).toBeVisible();
  // No date was chosen here, so the report goes by the standard dates; the test above, with a
  // chosen day, has 0.
  expect(server.log.at(-1)!.call).toContain('&std_dates=1&');

  await app.open('/reports/report-failure-analysis');
  const causes = app.top.locator('.orb-heading:text("Failure Cause") + .orb-card canvas');
  // The canvas is found through the heading right before its card, not by its place among the
  // charts.
  await expect(causes).toHaveAttribute('aria-label', new RegExp(server.factory.codes.failureCauses[0].code));
});
