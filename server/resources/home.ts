/*
 * Answers the home tab from the factory's live rows, computing boards, lists, counters and search
 * hits anew at each request. Small tests on work orders, such as open or delayed, are combined by
 * the handlers to choose rows, and the chosen rows are turned into flat views before they are
 * sent. Times are compared as text throughout, which works only while they are written from year
 * down to second with leading zeros. Nothing here changes the data.
 */
import type { Factory } from '../factory';
import { flat, matches, now, pick, Row } from '../rows';
import { Area, Call, page, Special } from '../store';
import { certificateView, permitsOf, requestView, workOrderView } from './views';

/** The boards of the home tab, the lists behind them, the counters and the global search. */
export default (factory: Factory): Area => {
  const { workOrders, requests, spareParts, assets, parameters, people } = factory;
  // The test sees the stored work order, before the view is built, so it can use only stored
  // fields.
  const wos = (test: (wo: Row) => boolean) => workOrders.filter(test).map((wo) => flat(workOrderView(factory, wo)));
  const mrs = (test: (request: Row) => boolean) => requests.filter(test).map((request) => flat(requestView(factory, request)));
  // The first ten characters of a time are its date, so two times on the same day compare as
  // equal.
  const day = (days = 0) => now(days).slice(0, 10);
  // An order without a schedule time gives an empty string, which sorts before any date: while
  // open it counts as backlog, but never as work of today or of the coming days.
  const planned = (wo: Row) => (wo.wo_schedule_time ?? '').slice(0, 10);

  const open = (wo: Row) => wo.wo_status < 6;
  // This compares full times, not days, so an order whose target passed an hour ago is already
  // delayed. Without a target time it never is.
  const isDelayed = (wo: Row) => open(wo) && !!wo.wo_target_time && wo.wo_target_time < now();
  const ofToday = (wo: Row) => open(wo) && planned(wo) === day();
  // Today is excluded and the fifth day included, so an order is never both here and in the list
  // of today.
  const ofComingDays = (wo: Row) => open(wo) && planned(wo) > day() && planned(wo) <= day(5);
  // An order is the user's when they are among its employees or are responsible for it; one of the
  // two is enough.
  const by = ({ user }: Call, wo: Row) =>
    wo.employees.some((e: Row) => e.employee_id === user.employee_id) || wo.wo_responsible_id === user.employee_id;

  // Only a quantity of exactly 0 is a shortage. With a minimum of 3, a part at 0 is in both this
  // list and the one to purchase, while a part at 2 is only to be purchased.
  const shortages = () => spareParts.filter((part) => part.sp_current_quantity === 0);
  const toPurchase = () => spareParts.filter((part) => part.sp_current_quantity < part.sp_minimum_quantity);
  // Gives one row for each part line of the order. Later spreads win: the line overrides the part,
  // and the order overrides both where field names coincide.
  const plannedParts = (wo: Row) =>
    wo.sp.map((line: Row) => ({ ...flat(pick(spareParts, 'sp_id', line.sp_id)), ...line, ...flat(wo), qty_issue: line.total_issue_qty }));

  const permits = () => permitsOf(factory).filter((permit) => permit.permit_status < 6);
  // Only the last renewal counts, so renewals must be kept oldest first. Certificates that have
  // already expired are included, while one without renewals is left out, since comparing
  // undefined is false.
  const toRenew = () =>
    factory.certificates
      .filter(({ renewals }) => renewals.at(-1)?.certificate_renewal_expiration_date < day(90))
      .map((certificate) => certificateView(factory, certificate));
  const approvals = ({ user }: Call) => factory.approvals.filter((a) => a.employee_id === user.employee_id);
  // The boards share this envelope, which puts the password details of the employee beside the
  // data.
  const board = (data: Row) => ({
    data,
    employee: { password: { duration: 90, expired: false, last_change_time: now(-20), validity: 180 } },
  });
  const list = (rows: Row[], call: Call) => ({ data: page(rows, call.query) });

  // The manager's counters and the lists under home/ must apply the same tests, or a number will
  // not match the list behind it. The tests for backlog and for requests below status 6 are
  // written out in both places, so change them together.
  const special: Special = {
    'GET home/_requester'(call) {
      const mine = (request: Row) => request.mr_requester_id === call.user.employee_id;
      // An order has no requester of its own here: its mr_id leads to the request, whose requester
      // is compared with the user.
      const forMe = (wo: Row) => mine(pick(requests, 'mr_id', wo.mr_id));
      // Status 6 is no longer open, so an order to confirm does not appear among the requester's
      // open ones as well.
      return board({
        items: {
          requests: mrs((request) => mine(request) && request.mr_status === 0),
          wos: wos((wo) => forMe(wo) && open(wo)),
          wos_to_confirm: wos((wo) => forMe(wo) && wo.wo_status === 6),
          requests_list: mrs(mine),
        },
      });
    },
    'GET home/_technician': (call) =>
      board({
        on_time_ratio: '92 %',
        prod_losses: '3:40',
        delayed: wos((wo) => by(call, wo) && isDelayed(wo)),
        today: wos((wo) => by(call, wo) && ofToday(wo)),
        in_coming_5_days: wos((wo) => by(call, wo) && ofComingDays(wo)),
      }),
    'GET home/_stock': () =>
      board({
        planned_transactions: workOrders.filter(open).flatMap(plannedParts),
        shortages: shortages().map((part) => ({ ...flat(part), wo_sp_planned_quantity: 2, qty_issue: null })),
        sp_to_purchase: toPurchase().map(flat),
      }),
    'GET home/_manager': (call) =>
      board({
        open_mr_nb: requests.filter((request) => request.mr_status < 6).length,
        delayed_wo_nb: workOrders.filter(isDelayed).length,
        backlog_nb: workOrders.filter((wo) => open(wo) && planned(wo) < day()).length,
        to_execute_nb: workOrders.filter(open).length,
        sp_shortage: shortages().length,
        sp_to_purchase: toPurchase().length,
        certificates_to_renew: toRenew().length,
        permits_to_valid: permits().length,
        nb_approvals: approvals(call).length,
      }),

    'GET home/requests': (call) =>
      list(
        mrs((request) => request.mr_status < 6),
        call,
      ),
    'GET home/warning_wo_board/delayed': (call) => list(wos(isDelayed), call),
    'GET home/warning_wo_board/to_execute': (call) => list(wos(open), call),
    'GET home/warning_wo_board/backlog': (call) =>
      list(
        wos((wo) => open(wo) && planned(wo) < day()),
        call,
      ),
    'GET home/permits_to_valid/list': (call) => list(permits(), call),
    'GET home/certificates_to_renew/list': (call) => list(toRenew(), call),
    'GET home/work_orders'(call) {
      // A type that is missing or not named here falls back to all the user's open orders.
      const tests: Record<string, (wo: Row) => boolean> = { today: ofToday, delayed: isDelayed, in_coming_5_days: ofComingDays };
      return list(
        wos((wo) => by(call, wo) && (tests[call.query.type] ?? open)(wo)),
        call,
      );
    },
    'GET home/sp_shortage': (call) => list(shortages().map(flat), call),
    'GET home/sp_to_purchase': (call) => list(toPurchase().map(flat), call),
    'GET collaboration/oa_approvals': (call) => ({ data: { items: approvals(call) } }),

    'GET home/search_mobile'({ query }) {
      // The extra fields are spread last and so can replace the code, as work orders do with their
      // id. Matching runs after that, on code and name only, so an order is found by its id but
      // not by its status.
      const hits = (rows: Row[], prefix: string, more: (row: Row) => Row = () => ({})) =>
        rows
          .map((row) => ({ code: row[`${prefix}code`], name: row[`${prefix}name`], base64: row.base64 ?? '', ...more(row) }))
          .filter((hit) => matches({ code: hit.code, name: hit.name }, query.q));
      const found = {
        sp: hits(spareParts, 'sp_'),
        assets: hits(assets, 'asset_'),
        parameters: hits(parameters, 'parameter_'),
        wo: hits(workOrders, 'wo_', (wo) => ({ code: String(wo.wo_id), status: wo.wo_status, time: wo.wo_schedule_time })),
      };
      // Each kind is paged on its own with the same query, so one answer can hold a full page of
      // every kind.
      const pages = Object.entries(found).map(([kind, rows]) => [kind, page(rows, query).items] as const);
      // This is the length of the longest page, not a total: pages of 3, 0, 10 and 2 rows give 10.
      const rowCount = Math.max(...pages.map(([, rows]) => rows.length));
      return { data: { ...Object.fromEntries(pages), pageIndex: Number(query.p) || 1, rowCount } };
    },

    'GET admin/employees_indicators'(call) {
      const { employee_id } = call.user;
      // The page name selects which work orders are counted, through their ur field; an unknown
      // name selects 2.
      const page_id = { wo_public: 247, wo_improvement: 248, wo_overhaul: 249, wo_issue: 250 }[call.query.jsPage] ?? 2;
      // The counts of work orders below are limited to this page, whereas those of requests and
      // permits cover all of them.
      const ours = workOrders.filter((wo) => wo.ur === page_id);
      const count = (test: (wo: Row) => boolean) => ours.filter(test).length;
      // Gives the user's own line on the order, or undefined; it serves both as a test and to read
      // the hours worked.
      const own = (wo: Row) => wo.employees.find((e: Row) => e.employee_id === employee_id);
      // For wo_on_items the stored order is looked up again by wo_id, because the hours are read
      // from its employees and not from the flat view. The filter has already required a line of
      // the user, so own finds one there.
      return {
        data: {
          indicators: {
            mr_created: requests.filter((r) => r.mr_requester_id === employee_id && r.mr_status < 6).length,
            mr_valid: requests.filter((r) => r.mr_status < 6).length,
            mr_prevalid: requests.filter((r) => r.mr_status === 0).length,
            nb_mr: requests.length,
            nb_created: count((wo) => wo.wo_creator_id === employee_id && open(wo)),
            nb_execute: count((wo) => !!own(wo) && ofToday(wo)),
            nb_execute_total: count((wo) => !!own(wo) && open(wo)),
            nb_resp: count((wo) => wo.wo_responsible_id === employee_id && open(wo)),
            nb_resp_finished: count((wo) => wo.wo_responsible_id === employee_id && wo.wo_status === 6),
            nb_wo: count((wo) => wo.wo_status < 8),
            nb_confirm: count((wo) => wo.wo_status === 6),
            nb_wp_valid: permits().length,
            wo_on_items: wos((wo) => wo.ur === page_id && wo.wo_status === 5 && !!own(wo)).map((wo) => ({
              ...wo,
              priority: wo.priority_name,
              wo_worked_time: own(pick(workOrders, 'wo_id', wo.wo_id)).wo_worked_hour ?? '00:40',
            })),
          },
        },
      };
    },
    // the newest package of the app
    'GET customized_24069/24069_apk_version': () => ({ data: { version: '3.3.9', url: '' } }),
    'POST customized_24069/24069_h5_talent_token': ({ user }) => ({ data: { token: `talent-${people.indexOf(user) + 1}` } }),
  };
  return { special };
};
