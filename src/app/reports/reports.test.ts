/*
 * Checks the reports without a server. The first group sends requests through the real HttpClient,
 * whose backend is replaced by a function that notes the address, and compares that address as a
 * whole. The others call plain functions directly: the count of frequent codes, the steps through
 * page numbers, and the making of cards from small replies.
 */
import { HttpBackend, HttpRequest, HttpResponse, provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { earlierPages, firstPages, laterPages } from './pages';
import { ReportFilter, ReportService } from './report.service';
import { reports } from './reports';
import { topFive } from './top-five';

const filter: ReportFilter = { start_date: '2025-01-01', end_date: '2025-03-31', location_id: null, location: 'All' };
/**
 * Ends without a value so that each case can add its own place, '=null' or '=7'. The name of the
 * place is absent, because the service drops it from the query.
 */
const period = 'start_date=2025-01-01&end_date=2025-03-31&location_id';
/**
 * The empty list of colours still appears in the address, as 'colors='.
 */
const own = { ...filter, std_dates: 1 as const, colors: [] };

// Each pair holds the address after 'api/v1/' and the call that must ask for it. The addresses are
// compared as text, so the order of the parameters counts too.
it.each<[string, (service: ReportService) => Promise<unknown>]>([
  [`reports/dashboard?${period}=null`, (s) => s.browseBasicReport('dashboard', filter)],
  [`reports/costs?${period}=7`, (s) => s.browseBasicReport('costs', { ...filter, location_id: 7, location: 'L1 Line 1' })],
  ['reports/customized?q=&grouped=1', (s) => s.browseBasicReport('customized', { q: '', grouped: 1 })],
  [`reports/customized/4?p=7&${period}=null&std_dates=1&colors=`, (s) => s.browseCustomizedReport(4, { p: 7, ...own })],
  ['admin/standard_date/2', (s) => s.readStandardDate(2)],
  [
    `reports/monthly_digest_details?xkey=2025-03&chart=1&${period}=null&year=2025&month=03`,
    (s) => {
      // Index 1 is the second chart, and the address says chart=1. The key '2025-03' also yields
      // year 2025 and month 03, which replace the nulls of the filter below.
      const { label, options } = reports.monthly_digest.cards(digest, String)[1].tap!({ xkey: '2025-03', index: 2 });
      return s.browseDetails({ type: 'monthly_digest', label, options: { ...filter, year: null, month: null, ...options } });
    },
  ],
  [
    `reports/preventive_maintenance_details?label=3.+Scheduled+%5B4%5D&${period}=null`,
    (s) => s.browseDetails({ type: 'preventive_maintenance', label: { label: '3. Scheduled [4]' }, options: filter }),
  ],
  [
    `reports/dashboard/12/details?xkey=M%26E&${period}=null`,
    (s) => s.browseDetails({ type: 'dashboard', query_id: 12, label: { xkey: 'M&E' }, options: filter }),
  ],
  [
    `reports/customized/4/details/12?xkey=a&${period}=null&std_dates=1&colors=`,
    (s) => s.browseDetails({ type: 'customized', report_id: 4, query_id: 12, label: { xkey: 'a' }, options: own }),
  ],
])('asks for %s', async (expected, ask) => {
  let asked = '';
  // Stands in for the network and answers at once with an empty body, so that the awaited call can
  // end.
  const handle = ({ urlWithParams }: HttpRequest<unknown>) => {
    asked = urlWithParams;
    return of(new HttpResponse({ body: {} }));
  };
  // The backend is given after provideHttpClient(), since the later of two providers for one token
  // wins.
  TestBed.configureTestingModule({ providers: [provideHttpClient(), { provide: HttpBackend, useValue: { handle } }] });
  await ask(TestBed.inject(ReportService));
  expect(asked).toBe(`api/v1/${expected}`);
});
const empty = { labels: [], chartData: [] };
/**
 * All five charts and the table are needed, though one chart is tapped: the cards are made
 * together and each reads its part.
 */
const digest = { chart1: empty, chart2: empty, chart3: empty, chart4: empty, chart5: empty, table1: [] };

// In the first case F also occurs once but is the sixth code, so it is cut off. In the second, 7
// and 20 are keys in the form of whole numbers and come in rising order, while '007' counts as a
// word and keeps its place after X.
it.each([
  ['ties go by the order in which codes were met', 'B A B C A D E F C', 'B:2 A:2 C:2 D:1 E:1'],
  ['whole numbers come first', '20 7 X 007', '7:1 20:1 X:1 007:1'],
  ['no code is one of them', '- A - B A -', ':3 A:2 B:1'],
])('the top five: %s', (_, codes, expected) => {
  // A dash becomes a row with null, which topFive counts under the empty text, hence ':3'.
  const rows = codes.split(' ').map((code) => ({ code: code === '-' ? null : code }));
  expect(
    topFive(rows, 'code')
      .map(({ code, nb }) => `${code}:${nb}`)
      .join(' '),
  ).toBe(expected);
});

// Both values lead to the same object key; the code kept is the one met first, here the number.
it('a number and its text are one code', () => {
  expect(topFive([{ code: 12 }, { code: '12' }], 'code')).toEqual([{ code: 12, nb: 2 }]);
});

it('twelve pages are reached five at a time', () => {
  // The first view has ten pages. Each step starts from the view before it, so the order of the
  // calls decides the result.
  const seen = [firstPages(12)];
  for (const go of [laterPages, laterPages, earlierPages, earlierPages]) seen.push(go(seen.at(-1)!, 12));
  expect(seen.map((pages) => `${pages[0]}-${pages.at(-1)}`)).toEqual(['1-10', '6-10', '11-12', '6-10', '1-5']);
});

it('a chart of the dashboard has the units of its two axes', () => {
  const data = { legend: ['A', 'B'], labels: ['x'], chartData: [{ data: [1] }, { data: [2] }] };
  const [{ chart }] = reports.dashboard.cards({ items: [{ type: 'line', unit: '€', unit2: 'h', query_color: [], data }] }, String);
  expect(chart).toMatchObject({ unit: '€', unit2: 'h', series: [[1], [2]] });
});

// 0 is a valid code and must get its name, and '3' as text finds the same entry as the number. 11
// has no name and stays bare, without its count.
it('statuses are named with their number, but for unknown ones', () => {
  const [statuses, results] = reports.preventive_maintenance.cards(
    { chart0: { labels: [0, '3', 11], chartData: [2, 4, 1] }, chart1: { labels: [4], chartData: [9] } },
    (key) => key.toLowerCase(),
  );
  expect(statuses.chart!.labels).toEqual(['0. created [2]', '3. scheduled [4]', '11']);
  expect(results.tap!({ xkey: '', index: 0 })).toEqual({ label: { label: '4. task_p.equipment_not_available [9]' } });
});
