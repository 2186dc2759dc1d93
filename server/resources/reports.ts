/*
 * Turns work orders, requests and failures into charts, tables and lists of details. `facts` makes
 * flat rows, `within` keeps those of the period and place, `chart` groups them, and `behind` finds
 * the rows of one point by the same axis. The preventive and failure reports build rows of their
 * own but also pass them through `within`, which needs `DATE` and `asset_id` on each. Upper-case
 * keys are columns for the reader, lower-case ones serve the steps in between. Rows are made anew
 * for each request.
 */
import type { Factory } from '../factory';
import { matches, pick, Row } from '../rows';
import { Area, Call, find, Refused } from '../store';
import { assetView, requestView, workOrderView } from './views';

/** What the columns of administrators' own reports are called; the app translates those of the others. */
const TITLES: Record<string, string> = {
  DATE: 'Date',
  WORK_ORDER: 'Work order',
  REQUEST: 'Request',
  ASSET: 'Asset',
  LOCATION: 'Place',
  TYPE: 'Type',
  SPECIALITY: 'Speciality',
  EMPLOYEE: 'Employee',
  HOUR: 'Hours',
  CATEGORY: 'Category',
  COSTS: 'Costs',
  'WO_P.PRODUCTION_LOSSES': 'Production losses',
};
/** A preventive work order that nobody has released yet; the app has no name for this. */
const DRAFT = 10;
const HOURLY_RATE = 38;
const MANPOWER = 'PROJECT_P.MANPOWER_COSTS';
const PARTS = 'PROJECT_P.SPARE_PART_COSTS';

/**
 * Turns hours and minutes into a decimal number: '1:30' gives 1 + 30 / 60 = 1.5. Null counts as no
 * time at all.
 */
const hoursOf = (time: string | null) => {
  const [hours, minutes] = (time ?? '0:0').split(':').map(Number);
  return hours + minutes / 60;
};
const round = (value: number) => Math.round(value * 100) / 100;
/**
 * Sorts as text, which suits names and ISO dates; numbers would come as 1, 10, 2.
 */
const distinct = (values: string[]) => [...new Set(values)].sort();
/** What a row shows; the rest only tells where it is. */
const columns = (row: Row) => Object.keys(row).filter((key) => key === key.toUpperCase());
/**
 * Keeps the keys that equal their own upper-case form. `wo`, `asset_id` and `code` thus stay out
 * of the answer, and a new helper key must have a lower-case letter to do so too.
 */
const shown = (row: Row): Row => Object.fromEntries(columns(row).map((key) => [key, row[key]]));

/** Dashboards, standard and customised reports: all are counted from the same rows, which are also what lies behind their points. */
export default (factory: Factory): Area => {
  const { archive, assets, customizedReports, failures, locations, plans, reportQueries, requests, spareParts, workOrders } = factory;

  const work = (record: Row): Row => {
    const wo = workOrderView(factory, record);
    // The first date that is there counts: finish, then schedule, then creation. `||` also passes
    // over empty texts. With none of them `DATE` is empty, sorts before any start date and so
    // falls out of every period.
    return {
      DATE: (wo.wo_finish_time || wo.wo_schedule_time || wo.wo_creation_time || '').slice(0, 10),
      WORK_ORDER: `${wo.wo_id} ${wo.wo_name}`,
      ASSET: wo.asset,
      LOCATION: wo.location,
      TYPE: wo.type_name,
      SPECIALITY: wo.speciality_name,
      wo,
      asset_id: wo.wo_asset_id,
    };
  };
  const all = () => [...workOrders, ...archive].map(work);

  /** What can be counted, or added up by the column that `amounts` names. */
  const facts: Record<string, () => Row[]> = {
    works: all,
    // One row for each worker with hours, so a work order with two of them gives two rows. `wo` is
    // taken out here, as later steps need only the columns and `asset_id`.
    hours: () =>
      all().flatMap(({ wo, ...row }) =>
        wo.employees
          .filter((worker: Row) => worker.wo_worked_hour)
          .map((worker: Row) => ({ ...row, EMPLOYEE: worker.employee_name, HOUR: round(hoursOf(worker.wo_worked_hour)) })),
      ),
    costs: () =>
      all().flatMap(({ wo, ...row }) => {
        // Two workers with '2:00' and '1:30' cost 38 × 2 + 38 × 1.5 = 133. Rounding waits until
        // the sum is complete.
        const manpower = wo.employees.reduce((sum: number, worker: Row) => sum + HOURLY_RATE * hoursOf(worker.wo_worked_hour), 0);
        // Uses the planned quantity, and a line without one counts as 0.
        const parts = wo.sp.reduce((sum: number, part: Row) => {
          return sum + (part.wo_sp_planned_quantity ?? 0) * pick(spareParts, 'sp_id', part.sp_id).sp_unit_price;
        }, 0);
        const lines = [
          { ...row, CATEGORY: MANPOWER, COSTS: round(manpower) },
          { ...row, CATEGORY: PARTS, COSTS: round(parts || 0) },
        ];
        // Amounts of 0 are dropped, so a work order gives two rows, one or none.
        return lines.filter(({ COSTS }) => COSTS);
      }),
    // Keeps `wo`, unlike hours and costs, because the table of the monthly digest reads the id,
    // name and losses from it.
    losses: () =>
      all()
        .filter(({ wo }) => wo.wo_prod_losses)
        .map(({ wo, ...row }) => ({ ...row, 'WO_P.PRODUCTION_LOSSES': round(hoursOf(wo.wo_prod_losses)), wo })),
    // An archived work order with no `mp_id` counts as a repair that began with a request.
    // `asRequest` is declared further down, which works because this function runs only when a
    // report is asked for.
    requests: () =>
      // those behind archived repairs are kept with these
      [...requests.map((request) => requestView(factory, request)), ...archive.filter(({ mp_id }) => !mp_id).map(asRequest)].map(
        (request) => ({
          DATE: request.mr_request_time.slice(0, 10),
          REQUEST: `${request.mr_id} ${request.mr_name}`,
          ASSET: request.asset,
          LOCATION: request.location,
          TYPE: request.type_name,
          SPECIALITY: request.speciality_name,
          asset_id: request.mr_asset_id,
        }),
      ),
  };
  // Facts that are missing here, `works` and `requests`, are counted row by row and not added up.
  const amounts: Row = { hours: 'HOUR', costs: 'COSTS', losses: 'WO_P.PRODUCTION_LOSSES' };
  const asRequest = (record: Row): Row => {
    const wo = workOrderView(factory, record);
    // The request's id is derived from the work order's, so it stays the same at each call: work
    // order 900 gives request 200. The creation time stands in for the time of the request.
    return { ...wo, mr_id: wo.wo_id - 700, mr_name: wo.wo_name, mr_asset_id: wo.wo_asset_id, mr_request_time: wo.wo_creation_time };
  };

  /** The rows of the period and place that were asked for. */
  const within = (rows: Row[], { start_date, end_date, location_id }: Row): Row[] => {
    // Without a known location `place` has no id, and then every row is in place.
    const place = pick(locations, 'location_id', location_id);
    const inPlace = ({ asset_id }: Row) => {
      const { lft } = pick(locations, 'location_id', pick(assets, 'asset_id', asset_id).location_id);
      // Places form a tree in which each holds the range from `lft` to `rgt`, and those below it
      // lie inside that range. For a place from 10 to 20, a location with `lft` 12 belongs to it
      // and one with 21 does not; the place itself does.
      return !place.location_id || (lft >= place.lft && lft <= place.rgt);
    };
    // Both the first and the last day are included. Since `filter` makes a new array, sorting
    // leaves the given one as it was.
    return rows
      .filter((row) => row.DATE >= start_date.slice(0, 10) && row.DATE <= end_date.slice(0, 10) && inPlace(row))
      .sort((a, b) => a.DATE.localeCompare(b.DATE));
  };
  // Reads a row's value on the axis: for MONTH, 2024-03-15 becomes 2024-03. The result is text, so
  // that it can be compared with the labels and with `xkey` from the query.
  const along = (x: string) => (row: Row) => String(x === 'MONTH' ? row.DATE.slice(0, 7) : row[x]);

  /** Every month has its label, also one in which nothing happened. */
  const months = ({ start_date, end_date }: Row) => {
    const found: string[] = [];
    // Starts on the first of the month, since adding a month to the 31st would skip a shorter one.
    // UTC keeps the local time zone from moving the date into the month before.
    const at = new Date(`${start_date.slice(0, 7)}-01T00:00:00Z`);
    // The last month is included: 2024-11-20 to 2025-01-05 gives 2024-11, 2024-12 and 2025-01.
    // `setUTCMonth` goes over into the next year by itself.
    for (; at.toISOString().slice(0, 7) <= end_date.slice(0, 7); at.setUTCMonth(at.getUTCMonth() + 1))
      found.push(at.toISOString().slice(0, 7));
    return found;
  };
  /** Counts, or adds up, one series for each value of the column `by`. */
  const chart = ({ of, x, by, unit = '' }: Row, query: Row) => {
    const rows = within(facts[of](), query);
    const labels = x === 'MONTH' ? months(query) : distinct(rows.map(along(x)));
    // Rows of 1.5 and 2.25 hours add up to 3.75, while two works simply count as 2. An empty list
    // gives 0.
    const sum = (some: Row[]) => round(some.reduce((total, row) => total + (amounts[of] ? row[amounts[of]] : 1), 0));
    // Without `by` there is one series, named after the column that is added up, such as 'Hours',
    // or else 'Number'. If no rows are left, there is no series at all.
    const names = by ? distinct(rows.map((row) => row[by])) : rows.length ? [TITLES[amounts[of]] ?? 'Number'] : [];
    const chartData = names.map((name) => {
      const series = rows.filter((row) => !by || row[by] === name);
      // The values stand in the order of the labels, one for each, with 0 where the series has no
      // rows.
      return { label: name, data: labels.map((value) => sum(series.filter((row) => along(x)(row) === value))) };
    });
    return { labels, unit, chartData };
  };
  const behind = ({ of, x }: Row, query: Row) => within(facts[of](), query).filter((row) => along(x)(row) === query.xkey);

  const digest = [
    { of: 'requests', x: 'MONTH', by: 'TYPE' },
    { of: 'works', x: 'MONTH', by: 'TYPE' },
    { of: 'hours', x: 'MONTH', by: 'SPECIALITY' },
    { of: 'hours', x: 'MONTH', by: 'TYPE' },
    { of: 'losses', x: 'MONTH', by: 'SPECIALITY' },
  ];
  // `behind` uses only `of` and `x`, which are equal in both, so the details of the costs can be
  // taken from the first for either chart.
  const costs = [
    { of: 'costs', x: 'MONTH', by: 'CATEGORY', unit: '€' },
    { of: 'costs', x: 'MONTH', by: 'TYPE', unit: '€' },
  ];

  /** Preventive work by status, and its tasks by result. */
  const preventive = (query: Row) => {
    const planned = within(all(), query).filter(({ wo }) => wo.type_type === 'PREV');
    // Makes up to three drafts from the first plans, on copies of the first work order, with ids
    // 1200 to 1202. Their date is the end of the period, so they always lie within it, but the
    // place can still rule them out. They have no tasks and so add nothing to the second list.
    const drafts = plans.slice(0, 3).map(({ mp_name, mp_asset_id }, i) => ({
      ...work({ ...workOrders[0], wo_id: 1200 + i, wo_name: mp_name, wo_asset_id: mp_asset_id, wo_status: DRAFT, tasks: [] }),
      DATE: query.end_date.slice(0, 10),
    }));
    const works = [...planned, ...within(drafts, query)];
    // One row for each task in each group. Period and place were settled with the work order, so
    // `asset_id` is no longer needed.
    const tasks = works.flatMap(({ wo, ...row }) =>
      wo.tasks.flatMap((group: Row) =>
        group.rows.map((task: Row) => ({ DATE: row.DATE, TASK: task.task_name, WORK_ORDER: row.WORK_ORDER, code: task.task_result_code })),
      ),
    );
    // Both lists carry a `code`, the status for works and the result for tasks, so callers can
    // treat them alike. They rely on the works coming first.
    return [works.map(({ wo, ...row }) => ({ ...row, code: wo.wo_status })), tasks];
  };

  /** A chart as the administrator has defined it. */
  const define = (query_id: number, query: Row) => {
    const { colors = [], right, ...definition } = pick(reportQueries, 'query_id', query_id);
    const { labels, chartData } = chart(definition, query);
    // `right` names other facts, which are drawn over the same axis with the same settings. Their
    // series go last, and `nbYkeys2` tells how many of them there are.
    const second = right ? chart({ ...definition, of: right }, query).chartData : [];
    const sums = [...chartData, ...second];
    // One bubble for each label: `x` is the number of rows behind it, `y` its value in the first
    // series, and the radius grows with the position: 8, 11, 14.
    const bubble = (xkey: string, i: number) => [{ x: behind(definition, { ...query, xkey }).length, y: sums[0].data[i], r: 8 + 3 * i }];
    const isBubble = definition.type === 'bubble';
    return {
      query_id,
      name: definition.name,
      type: definition.type,
      unit: definition.unit ?? '',
      unit2: definition.unit2 ?? '',
      nbYkeys2: second.length,
      objective: definition.objective ?? null,
      query_color: colors.map((query_color: string) => ({ query_color })),
      has_details: definition.has_details ?? 1,
      legend: isBubble ? labels : sums.map((series) => series.label),
      labels,
      series: isBubble ? labels.map(bubble) : sums.map(({ data }) => data),
    };
  };
  const asTable = (rows: Row[]) => {
    // The first row decides the columns, so all rows must have the same ones. An empty list gives
    // a table without a head.
    const keys = rows.length ? columns(rows[0]) : [];
    return { thead: keys.map((key) => TITLES[key]), data: rows.map((row) => keys.map((key) => row[key])) };
  };
  const definedDetails = (query_id: string, query: Row) => ({
    data: asTable(behind(find({ rows: reportQueries, key: 'query_id', id: 'query_id' }, query_id), query)),
  });
  const reportOf = ({ args }: Call) => {
    // A group is replaced by its children, so only single reports can be found by id, not the
    // group itself.
    const single = customizedReports.flatMap((entry) => entry.children ?? [entry]);
    return find({ rows: single, key: 'id', id: 'id' }, args[0]);
  };

  return {
    special: {
      'GET admin/standard_date/:period'({ args }) {
        const period = factory.standardDates[args[0]];
        if (!period) throw new Refused(404);
        return period;
      },

      'GET reports/costs': ({ query }) => ({ data: { chart0: chart(costs[0], query), chart1: chart(costs[1], query) } }),
      'GET reports/costs_details': ({ query }) => ({ data: { items: behind(costs[0], query).map(shown) } }),

      'GET reports/monthly_digest': ({ query }) => ({
        data: {
          ...Object.fromEntries(digest.map((definition, i) => [`chart${i + 1}`, chart(definition, query)])),
          table1: within(facts['losses'](), query).map(({ DATE, wo }) => ({
            date: DATE,
            wo_id: wo.wo_id,
            wo_name: wo.wo_name,
            prod_losses: wo.wo_prod_losses,
          })),
        },
      }),
      'GET reports/monthly_digest_details': ({ query }) => ({ data: { items: behind(digest[Number(query.chart)], query).map(shown) } }),

      'GET reports/preventive_maintenance'({ query }) {
        const [chart0, chart1] = preventive(query).map((rows) => {
          // Sorted as numbers, so that the drafts with 10 come after 9 and not after 1.
          const labels = [...new Set(rows.map(({ code }) => Number(code)))].sort((a, b) => a - b);
          return { labels, chartData: labels.map((code) => rows.filter((row) => row.code === code).length) };
        });
        return { data: { chart0, chart1 } };
      },
      /** The slice is named as the user reads it: "3. Scheduled [4]". Its number tells of which chart it is. */
      'GET reports/preventive_maintenance_details'({ query }) {
        // '3. Scheduled [4]' gives code '3' and number '4', and a plain '3' gives only the code. A
        // label of another form gives neither, and the answer is then an empty list.
        const [, code, nb] = /^(\d+)(?:.*\[(\d+)\])?$/.exec(query.label) ?? [];
        const [works, tasks] = preventive(query).map((rows) => rows.filter((row) => String(row.code) === code));
        // The number in brackets is the size of the slice. If as many works have this code, the
        // works are shown, otherwise the tasks; when both charts have a slice of that code and
        // size, the works win.
        if (!nb || works.length === Number(nb)) return { data: { items: works.map(shown) } };
        // The values follow the order in which the task rows were built, so the head here must be
        // kept in step with `preventive`.
        return { data: { thead: ['Date', 'Task', 'Work order'], data: tasks.map((row) => Object.values(shown(row))) } };
      },

      'GET reports/failure_analysis'({ query }) {
        const records = failures.map(({ wo_id, ...codes }) => {
          // The work order of a failure may be live or archived, so both lists are searched.
          const { wo, asset_id, DATE } = work(pick([...workOrders, ...archive], 'wo_id', wo_id));
          const asset = assetView(factory, pick(assets, 'asset_id', asset_id));
          // Takes the code from a label of code and name: 'A12 Pump' gives 'A12', and an empty
          // label gives null.
          const code = (text: string) => text.split(' ')[0] || null;
          return {
            DATE,
            asset_id,
            wo_id: wo.wo_id,
            location_code: code(asset.location),
            asset_category_code: code(asset.category),
            asset_class_code: code(asset.class),
            asset_code: asset.asset_code,
            ...codes,
          };
        });
        return { data: { items: within(records, query) } };
      },

      'GET reports/dashboard': ({ query }) => ({
        data: {
          items: reportQueries
            .filter(({ rows }) => !rows)
            .map(({ query_id }) => {
              // Queries with `rows` are tables and are left out above; the others become charts,
              // with each series wrapped in an object of its own.
              const { legend, labels, series, ...item } = define(query_id, query);
              return { ...item, data: { legend, labels, chartData: series.map((data) => ({ data })) } };
            }),
        },
      }),
      'GET reports/dashboard/:query/details': ({ args, query }) => definedDetails(args[0], query),

      'GET reports/customized': ({ query }) => ({
        data: {
          items: customizedReports.filter((entry) =>
            [entry, ...(entry.children ?? [])].some((named) => matches({ name: named.name }, query.q)),
          ),
        },
      }),
      'GET reports/customized/:id'(call) {
        const report = reportOf(call);
        const period = call.query.std_dates === '1' ? report.period : { start_date: call.query.start_date, end_date: call.query.end_date };
        // The period comes last, so a report's standard dates replace any that were sent along.
        const query = { ...call.query, ...period };
        const items = report.queries.map((query_id: number) => {
          const { type, of, name, rows: size } = pick(reportQueries, 'query_id', query_id);
          // A query without a size for its pages is a chart; one with a size is a table and is
          // handled below.
          if (!size) {
            const { legend, series, ...item } = define(query_id, query);
            return { ...item, thead: legend, data: series };
          }
          const rows = within(facts[of](), query);
          // A missing page, 0 or text that is no number gives page 1. The same page applies to
          // every table of the report.
          const pageIndex = Number(call.query.p) || 1;
          const { thead, data } = asTable(rows);
          // With 20 rows to a page, page 2 takes rows 20 to 39, counted from 0. 45 rows make 3
          // pages, and a page past the end is empty.
          const page = data.slice((pageIndex - 1) * size, pageIndex * size);
          return { type, query_id, title: name, thead, data: page, totalPages: Math.ceil(rows.length / size), pageIndex };
        });
        return { data: { ...period, items } };
      },
      'GET reports/customized/:id/details/:query'(call) {
        const { period } = reportOf(call);
        // Chooses the dates by the same rule as the report, so that a point opened there is looked
        // up in the same period.
        return definedDetails(call.args[1], call.query.std_dates === '1' ? { ...call.query, ...period } : call.query);
      },
    },
  };
};
