import { now, Row } from '../rows';
import type { Codes } from './codes';
import type { Person } from './people';

/** Months and days are counted from today. */
const firstOfMonth = (months: number) => {
  const [year, month] = now().split('-').map(Number);
  return new Date(Date.UTC(year, month - 1 + months, 1)).toISOString().slice(0, 10);
};
const day = (days: number) => now(days).slice(0, 10);

/** The usual period of each standard report, by its number. */
const standardDates: Row = {
  1: { start_date: firstOfMonth(-5), end_date: day(0) },
  2: { start_date: firstOfMonth(-11), end_date: day(0) },
  3: { start_date: firstOfMonth(-11), end_date: day(0) },
  4: { start_date: day(-30), end_date: day(14) },
  5: { start_date: firstOfMonth(-11), end_date: day(0) },
};

const YEAR = { start_date: day(-400), end_date: day(0) };
/** Codes of a list, some more often than others; the last ones are equally rare. */
const SHARES = [0, 1, 0, 2, 0, 3, 1, 4, 2, 5];

type Before = Record<'archive' | 'workOrders', Row[]> & { codes: Codes; people: Person[] };

/** Work of the months between the old archive and today, but for one month in which the plant stood still. */
function fillYear(archive: Row[]) {
  const shutdown = firstOfMonth(-5).slice(0, 7);
  const models = archive.slice(3).filter(({ wo_status }) => wo_status === 8);
  for (let i = 0; i < 55; i++) {
    const at = -262 + Math.floor(i * 3.6);
    if (day(at).startsWith(shutdown)) continue;
    const model = models[(i * 7) % models.length];
    archive.push({
      ...model,
      wo_id: 945 + i,
      mp_id: null,
      wo_creation_time: now(at - 2, '07:40:00'),
      wo_schedule_time: now(at, '08:00:00'),
      wo_target_time: now(at, '12:00:00'),
      wo_finish_time: now(at, '09:45:00'),
      employees: model.employees.map((worker: Row) => ({
        ...worker,
        wo_allocated_time: now(at, '08:00:00'),
        wo_worked_time: now(at, '08:15:00'),
        wo_worked_hour: ['01:30', '03:15', '00:45'][i % 3],
      })),
      history: [{ ...model.history[0], time: now(at + 1, '16:05:00') }],
    });
  }
}

/** What was found out about each repair. Solutions still have the numbers of a former list; some causes nobody has found. */
function makeFailures({ archive, workOrders, codes }: Before): Row[] {
  const repairs = [...workOrders, ...archive].filter(({ wo_status, mp_id }) => [7, 8].includes(wo_status) && !mp_id);
  const code = (list: Row[], i: number) => list[SHARES[i % SHARES.length]]?.code ?? null;
  return repairs.map((repair, i) => {
    if (i % 3 === 1) repair.wo_prod_losses ??= 1800 * (1 + (i % 5));
    return {
      wo_id: repair.wo_id,
      fmode_code: code(codes.failureModes, i),
      fmec_code: code(codes.failureMechanisms, i + 3),
      fc_code: code(codes.failureCauses, i + 5),
      ma_code: ['20', '7', 'X', '007', '110', '20', '31'][i % 7],
    };
  });
}

/** What an administrator has defined, the charts for the dashboard: what is counted, along which column, and by which it is told apart. */
const reportQueries: Row[] = [
  {
    query_id: 11,
    name: 'Work orders and hours',
    type: 'bar',
    of: 'works',
    x: 'MONTH',
    right: 'hours',
    unit2: 'h',
    colors: ['#005485', '#f98c2f'],
  },
  { query_id: 12, name: 'Work orders by type', type: 'bar_s', of: 'works', x: 'MONTH', by: 'TYPE' },
  { query_id: 13, name: 'Hours of each speciality', type: 'line', of: 'hours', x: 'MONTH', by: 'SPECIALITY', unit: 'h' },
  { query_id: 14, name: 'Hours a day', type: 'ltime', of: 'hours', x: 'DATE', unit: 'h', objective: 8 },
  { query_id: 15, name: 'Costs', type: 'area', of: 'costs', x: 'MONTH', by: 'TYPE', unit: '€' },
  { query_id: 16, name: 'Where the work is', type: 'pie', of: 'works', x: 'LOCATION' },
  {
    query_id: 17,
    name: 'Specialities',
    type: 'donut',
    of: 'works',
    x: 'SPECIALITY',
    colors: ['#005485', '#3B91C3', '#208776', '#6BC6B6', '#F3BD3B'],
  },
  { query_id: 18, name: 'Requests by type', type: 'polar', of: 'requests', x: 'TYPE' },
  { query_id: 19, name: 'Jobs and hours', type: 'bubble', of: 'hours', x: 'EMPLOYEE', has_details: 0 },
  { query_id: 20, name: 'Who is asked for', type: 'radar', of: 'requests', x: 'SPECIALITY', by: 'TYPE' },
  { query_id: 31, name: 'Hours worked', type: 'table', of: 'hours', rows: 10 },
  { query_id: 32, name: 'Production losses', type: 'table_insp', of: 'losses', rows: 100 },
];

/** Reports of their own, and groups of them. */
const customizedReports: Row[] = [
  { id: 1, name: 'Work of the year', period: YEAR, queries: [12, 31, 19, 32] },
  {
    name: 'Meetings',
    children: [
      { id: 2, name: 'Monday meeting', period: { start_date: day(-7), end_date: day(0) }, queries: [16, 11] },
      { id: 3, name: 'Budget & costs', period: YEAR, queries: [15, 32] },
      { id: 4, name: 'Line 4', period: { start_date: day(60), end_date: day(90) }, queries: [12, 14, 16, 31] },
    ],
  },
  { name: 'Audits', children: [] },
];

export default (factory: Before) => {
  fillYear(factory.archive);
  return { failures: makeFailures(factory), standardDates, reportQueries, customizedReports };
};
