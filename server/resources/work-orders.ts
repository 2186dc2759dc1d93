/*
 * Handles the life of a work order, from its creation through work, finish and confirmation to
 * archiving or cancelling. The `list` entry describes the records, their filters and counts, while
 * the routes in `special` change one order or several. Status changes go mostly through
 * `setStatus`, which also runs the employees' clocks and writes the history. Orders hold their
 * tasks, parts, employees and free tables as nested rows, which the routes change in place. Routes
 * that take several items check them all before the first change where one refusal must stop the
 * whole batch.
 */
import dayjs from 'dayjs';
import { approvalView } from '../approval';
import type { Factory } from '../factory';
import { blankWorkOrder, makeTaskRows, tasksOf, workingEmployee } from '../factory/work-orders';
import { flat, nextId, now, pick, Row } from '../rows';
import { Area, Call, choose, done, Entry, find, page, Refused, Special } from '../store';
import { filesOf } from './files';
import { addReading } from './measurements';
import { openTask, openWork, workOrder as wo } from './open-work';
import { permitsOf, workOrderView } from './views';

/** The kinds of work orders: what the app calls their page, and its id. */
const PAGES: Record<string, number> = { work_orders: 2, wo_public: 247, wo_improvement: 248, wo_overhaul: 249, wo_issue: 250 };
/** Some are told by their type. */
const PAGE_OF_TYPE: Record<string, number> = { 7: PAGES['wo_improvement'], 10: PAGES['wo_issue'] };

/**
 * The fields of each free table, which the route that reads a table sends along with its lines.
 * The keys are also the names under `freetables` on an order, and with "_id" added they name the
 * id field of a line.
 */
const FREE_TABLES: Record<string, Row[]> = {
  wo_ft1: [
    { field_name: 'wo_ft1_field_1', field_description: 'Measuring point', field_type: 'text', unit: '', readonly: 0 },
    { field_name: 'wo_ft1_field_2', field_description: 'Value', field_type: 'number', unit: 'mm', readonly: 0 },
    { field_name: 'wo_ft1_field_3', field_description: 'Condition', field_type: 'select', unit: '', readonly: 0 },
    { field_name: 'wo_ft1_field_4', field_description: 'Measured on', field_type: 'date', unit: '', readonly: 0 },
  ],
  wo_ft2: [
    { field_name: 'wo_ft2_field_1', field_description: 'Lubricant', field_type: 'text', unit: '', readonly: 0 },
    { field_name: 'wo_ft2_field_2', field_description: 'Quantity', field_type: 'number', unit: 'ml', readonly: 0 },
  ],
  wo_ft3: [],
};

export default (factory: Factory): Area => {
  const { workOrders, people, assets, locations, plans, tasks, spareParts } = factory;
  // The least that `find` needs to look up an order, for routes that take their ids from the body.
  const key = { rows: workOrders, key: 'wo_id', id: 'wo_id' };
  const day = (days = 0) => now(days).slice(0, 10);

  const view = (record: Row, call: Call) => flat(workOrderView(factory, record, call));
  const responsible = (record: Row, { user }: Call) => record.wo_responsible_id === user.employee_id;
  const executes = (record: Row, { user }: Call) => record.employees.some((e: Row) => e.employee_id === user.employee_id);

  /** Archived and cancelled ones have left the lists. */
  const isListed = ({ ur, wo_status }: Row, page = 2) => ur === page && wo_status < 8;
  // Segments are not exclusive: an order planned for today whose target time has passed is in both
  // "today" and "delayed". From status 6 on an order is only in "all". Without a schedule
  // `planned` is empty text, which sorts before any date, so the order is in the backlog.
  const inSegment = ({ wo_status, wo_schedule_time, wo_target_time }: Row, segment: string) => {
    if (segment === 'all') return true;
    const planned = wo_schedule_time?.slice(0, 10) ?? '';
    if (wo_status >= 6) return false;
    if (segment === 'backlog') return planned < day();
    if (segment === 'delayed') return !!wo_target_time && wo_target_time < now();
    return segment === 'today' ? planned === day() : planned > day();
  };
  // Places are nested by number ranges: a place spanning 4 to 9 holds an asset whose location has
  // `lft` 6. A place without `lft` sets no limit and lets every order through, while an asset
  // without a location is in no limited place.
  const inPlace = (record: Row, location_id: string) => {
    const place = pick(locations, 'location_id', location_id);
    const { lft } = pick(locations, 'location_id', pick(assets, 'asset_id', record.wo_asset_id).location_id);
    return !place.lft || (lft >= place.lft && lft <= place.rgt);
  };

  const list: Entry = {
    ...key,
    path: 'maintenance/work_orders',
    besides: ['wo_speciality', 'timestamp', 'wo_feedback', 'authorisationImage'], // of proposals, and of what was made without a network
    view,
    checkOpen: openWork,
    // Asset, type and priority texts are not stored on an order but added by `view`, so the full
    // row relies on a viewed record. `now(-2 / 24)` is the time two hours ago, since `now` counts
    // in days.
    row: (record, call) =>
      call.query.data_type === 'select'
        ? { id: record.wo_id, label: `${record.wo_id} ${record.wo_name}` }
        : {
            wo_id: record.wo_id,
            wo_name: record.wo_name,
            status: record.wo_status,
            time: record.wo_schedule_time,
            wo_schedule_time: record.wo_schedule_time,
            asset_code: record.asset_code,
            asset_name: record.asset_name,
            location: record.location,
            type_code: record.type_code,
            type_type: record.type_type,
            priority_name: record.priority_name,
            priority_color: record.priority_color,
            took_over_two_hours: record.wo_status === 5 && record.wo_start_time < now(-2 / 24),
            has_pic: 0,
            path: '',
          },
    filter: {
      // An unknown value gives undefined, and `isListed` then takes its default page 2.
      jsPage: (record, value) => isListed(record, PAGES[value]),
      // The cases are tried in turn, and a type that none of them names lets every record through.
      // "execute" asks for a row among the employees and a status below 6, whereas "responsible"
      // looks at no status.
      page_type(record, type, call) {
        const { jsPage, data_type } = call.query;
        if (type === 'all' && !jsPage && !data_type) return isListed(record); // the home tab's number
        if (type === 'i_created') return record.wo_creator_id === call.user.employee_id;
        if (type === 'execute') return record.wo_status < 6 && executes(record, call);
        if (type === 'responsible') return responsible(record, call);
        return type !== 'confirm' || record.wo_status === 6;
      },
      types: 'wo_type_id',
      priorities: 'wo_priority_id',
      specialities: 'wo_speciality_id',
      filter_status: 'wo_status',
      location_id: (record, value) => value === '0' || inPlace(record, value),
      from_creation_time: (record, value) => record.wo_creation_time >= value,
      // The creation time is cut to the length of the bound, so a bare date includes its whole
      // day: "2024-03-05 14:00:00" is cut to "2024-03-05" and passes. Uncut, it would sort after
      // the bound and be left out.
      to_creation_time: (record, value) => record.wo_creation_time.slice(0, value.length) <= value,
      // `type_type` exists only in the view, so the record is viewed before it is compared.
      type_type: (record, value, call) => view(record, call).type_type === value,
      list_type: inSegment,
    },
    // The segments are counted over one chosen set. As they can overlap, and finished orders count
    // only in `all`, the numbers need not add up to the total.
    extra(call) {
      const all = choose(list, call, 'list_type');
      const count = (segment: string) => all.filter((record) => inSegment(record, segment)).length;
      return {
        indicators: { backlog: count('backlog'), delayed: count('delayed'), today: count('today'), later: count('later'), all: all.length },
      };
    },
    // Empty values from the form are dropped so that they do not overwrite the defaults of a blank
    // order. `wo_feedback` is left out because `addFeedback` pushes onto it and needs the list.
    // The fields after the spread win over the body. The page comes from `wo_type` first, then
    // from the type, so type 7 gives 248, and otherwise it is 2.
    create: (body, { user }) => ({
      ...blankWorkOrder(),
      ...Object.fromEntries(Object.entries(flat(body)).filter(([field, value]) => value !== '' && field !== 'wo_feedback')),
      ur: PAGES[body.wo_type] ?? PAGE_OF_TYPE[body.wo_type_id] ?? 2,
      wo_creator_id: user.employee_id,
      wo_creation_time: now(),
      history: [{ field: 'wo_status', value: body.wo_status ?? 0, user: user.employee_name, time: now() }],
    }),
  };

  // Applies a status without asking whether the step is allowed, so callers that need that call
  // `openWork` first. `time` can lie in the past, as it does for steps synchronised from a phone,
  // and clocks, finish time and history all use it.
  function setStatus(record: Row, wo_status: number, call: Call, time = now()) {
    const { user } = call;
    const own = record.employees.filter((e: Row) => e.employee_id === user.employee_id);
    // Whoever starts work is put on the order if not there yet. `own` is a filtered copy, so the
    // new row has to go into both arrays. It also means that `own` is never empty for status 5
    // from here on.
    if (wo_status === 5 && !own.length) {
      own.push(workingEmployee(user, nextId(record.employees, 'wo_employee_id')));
      record.employees.push(own[0]);
    }
    // A clock has three states: without a start time it is unused, with a start but no hours it is
    // running, and with both it is stopped.
    const unused = own.filter((e: Row) => !e.wo_worked_time);
    const running = own.filter((e: Row) => e.wo_worked_time && !e.wo_worked_hour);
    // Only the clocks of the user who pauses are stopped; those of colleagues run on.
    if (wo_status === 4) for (const clock of running) stop(clock, time);
    if (wo_status === 5) {
      // The first start is kept for good, while the line below moves with every restart.
      record.wo_start_time ||= time;
      record.wo_last_start_time = time;
      for (const clock of unused) start(clock, time);
      // A stopped clock is resumed only if nothing was just started and nothing is running, so one
      // user does not get two clocks going for the same restart.
      if (!unused.length && !running.length) resume(own.at(-1)!, time);
    }
    if (wo_status === 6) Object.assign(record, { wo_finish_time: time, wo_finisher_id: user.employee_id });
    record.wo_status = wo_status;
    record.history.push({ field: 'wo_status', value: wo_status, user: user.employee_name, time });
  }
  // Clearing the hours is what marks a clock as running for `setStatus`.
  const start = (employee: Row, time = now()) => Object.assign(employee, { wo_worked_time: time, wo_worked_hour: null });
  /** It goes on from the hours that it has counted. */
  const resume = (employee: Row, time: string) => {
    // The start is moved back by the hours already counted. With "01:30" on the clock and a
    // restart at 10:00 the start becomes 08:30, so stopping at 11:00 gives "02:30" and the pause
    // is not counted. The row must have been stopped before, or there is no text to split.
    const [hours, minutes] = employee.wo_worked_hour.split(':');
    const begin = dayjs(time).subtract(hours, 'hour').subtract(minutes, 'minute');
    return start(employee, begin.format('YYYY-MM-DD HH:mm:ss'));
  };
  const stop = (employee: Row, time = now()) => {
    // From 08:30 to 10:05 there are 95 minutes, written "01:35". A stop time before the start
    // counts as zero and not as negative hours.
    const minutes = Math.max(0, Math.round((Date.parse(time) - Date.parse(employee.wo_worked_time)) / 60_000));
    return Object.assign(employee, {
      wo_worked_hour: [minutes / 60, minutes % 60].map((n) => String(Math.floor(n)).padStart(2, '0')).join(':'),
    });
  };
  const shareDone = (record: Row) => {
    // Two of three tasks with a result give 67. The divisor of 1 makes an order without tasks 0
    // and avoids a division by zero.
    const rows = tasksOf(record);
    return Math.round((100 * rows.filter((task) => task.task_result_code).length) / (rows.length || 1));
  };
  // `time` is passed in when the remark was written earlier than it arrives, as in the sync route.
  const addFeedback = (record: Row, feedback: string, { user }: Call, time = now()) =>
    record.wo_feedback.push({
      wo_id: record.wo_id,
      feedback,
      feedback_saved_by: `${user.employee_code} ${user.employee_name}`,
      feedback_saved_time: time,
    });

  const task = (id: unknown) => openTask(factory, id);
  // The old result is read before the body is laid over the row, so a body without a code, such as
  // a mere remark, keeps it. A row that had null gets 0, which still counts as not done.
  const setTask = (row: Row, body: Row, { user }: Call, time = now()) =>
    Object.assign(row, body, {
      task_result_code: Number(body.task_result_code ?? row.task_result_code),
      wo_task_result_time: time,
      wo_task_result_updater: user.employee_name,
    });

  /** What a failed step answers, with status 200: "ok" or two words. */
  function leave(record: Row | undefined, { action, cancel_reason = '' }: Row, call: Call): string {
    // Problems are returned as text and not thrown, so in a list of ids one failing order does not
    // keep the others from leaving.
    if (!record || record.wo_status > 7) return 'wo gone';
    if (action === 'archive') {
      // Archiving asks for a finish time, then a result on every task, then issued parts, and
      // reports the first that is missing. Cancelling asks for none of these and only records its
      // reason.
      if (!record.wo_finish_time) return 'wo finish_time';
      if (tasksOf(record).some((task) => !task.task_result_code)) return 'wo task_not_finished';
      // A part holds up the archive if something was planned and nothing was ever issued, which
      // null stands for. The answer takes the first word of `sp`, where the code stands: "B12
      // Belt" gives "not_issued B12".
      const missing = record.sp.filter((part: Row) => part.total_issue_qty === null && part.wo_sp_planned_quantity > 0);
      if (missing.length) return `not_issued ${missing.map((part: Row) => part.sp.split(' ')[0]).join(',')}`;
    } else record.cancel_reason = cancel_reason;
    // Both 8 and 9 lie above the limit in `isListed`, so either one takes the order off the lists.
    setStatus(record, action === 'archive' ? 8 : 9, call);
    return 'ok';
  }

  const confirm = (record: Row, { wo_confirmation, wo_feedback, wo_downtime, wo_prod_losses }: Row, call: Call) => {
    // Downtime and losses are replaced only when the body brings a value, so an empty field does
    // not wipe what was entered during the work.
    Object.assign(record, {
      wo_confirmation: Number(wo_confirmation),
      wo_confirmor: `${call.user.employee_code} ${call.user.employee_name}`,
      wo_confirmation_time: now(),
      ...(wo_downtime ? { wo_downtime } : {}),
      ...(wo_prod_losses ? { wo_prod_losses } : {}),
    });
    if (wo_feedback) addFeedback(record, wo_feedback, call);
    setStatus(record, 7, call);
  };

  /** Records that keep finished work from being archived. */
  const stillOpen = (record: Row): Row[] =>
    permitsOf(factory, record.wo_id)
      .filter((permit) => permit.permit_status < 6)
      .map((permit) => ({ module: 'maintenance', page: 'permits', item_id: permit.permit_id }));

  // The list is made on first use and then kept on the order, so both pairs of evaluation routes
  // share the same rows. Employees added after that do not appear in it.
  const rated = (record: Row): Row[] =>
    (record.evaluations ??= record.employees.map((e: Row) => ({
      id: e.wo_employee_id,
      name: e.employee,
      nb_star: null,
      employee_code: e.employee_code,
      employee_name: e.employee_name,
      base64: '',
      evaluation: null,
      remarks: '',
    })));

  // Returns the full employee lists of the orders, not just the rows added. Unknown people and
  // those already on an order are passed over without an error, so repeating a request adds
  // nothing.
  const addEmployees = (records: Row[], employees: Row[]): Row[] =>
    records.flatMap((record) => {
      for (const sent of employees) {
        const person = people.find((p) => p.employee_id === Number(sent.employee_id));
        if (!person || record.employees.some((e: Row) => e.employee_id === person.employee_id)) continue;
        // Null and empty values are dropped so that they do not cover the defaults from
        // `workingEmployee`. The ids and the label are set again after the spread, because the
        // sent values must not replace them.
        const known = Object.fromEntries(Object.entries(sent).filter(([, value]) => value !== null && value !== ''));
        const row = workingEmployee(person, nextId(record.employees, 'wo_employee_id'));
        record.employees.push({
          ...row,
          ...known,
          wo_employee_id: row.wo_employee_id,
          employee_id: person.employee_id,
          employee: row.employee,
        });
      }
      return record.employees;
    });

  /** The line of a free table; its own id stands where others have the work order's. */
  const freeLine = ({ args: [id, table] }: Call) => {
    // In these routes the first argument is the id of the line, so the order has to be found
    // through its lines.
    const isMeant = (line: Row) => String(line[`${table}_id`]) === id;
    const record = workOrders.find(({ freetables }) => freetables[table].some(isMeant));
    if (!record) throw new Refused(404);
    // `openWork` stands before the line is handed out, so a refused order is left unchanged.
    const lines: Row[] = openWork(record).freetables[table];
    return { lines, at: lines.findIndex(isMeant) };
  };

  const W = 'maintenance/work_orders';
  const special: Special = {
    // Gathers everything the page of one order needs. Earlier and following orders are both told
    // by `wo_previous_wo_id`, read in one direction or the other and turned into a number, as it
    // may be text. An order in `sop_wos` shows 100 from status 6 on, whatever its tasks say, and
    // before that the share of tasks done.
    [`GET ${W}/:id`](call) {
      const record = wo(call);
      const { tasks, sp, employees, acceptance, authorization, wo_freefields, wo_feedback, approval } = record;
      const asset = pick(assets, 'asset_id', record.wo_asset_id);
      const linked = (other: Row) => ({ id: other.wo_id, name: other.wo_name, status: other.wo_status });
      const sops = plans.filter((p) => p.mp_asset_id === asset.asset_id && p.asset_sop_after_wo !== null);
      return {
        apiVersion: 2,
        data: {
          item: view(record, call),
          wo_feedback,
          documents: factory.documents.filter((d) => d.asset_id === asset.asset_id),
          tasks,
          permits: permitsOf(factory, record.wo_id),
          attachments: [
            ...filesOf(factory, 'wo', record.wo_id),
            ...tasksOf(record).flatMap((task) => filesOf(factory, 'wo_task', task.wo_task_id)),
          ],
          sp,
          employees,
          acceptance,
          authorization,
          wo_freefields,
          sop_plans: sops,
          sop_wos: workOrders
            .filter((w) => w.sop_of === record.wo_id)
            .map((w) => ({ wo_id: w.wo_id, wo_name: w.wo_name, rate: w.wo_status >= 6 ? 100 : shareDone(w) })),
          previous_wos: workOrders.filter((w) => w.wo_id === Number(record.wo_previous_wo_id)).map(linked),
          son_wos: workOrders.filter((w) => Number(w.wo_previous_wo_id) === record.wo_id).map(linked),
          ...(approval ? { workflow: approvalView(approval) } : {}),
          ...(record.ur === PAGES['wo_issue'] ? { cooperations: record.cooperations ?? [] } : {}),
        },
      };
    },
    [`GET ${W}/:id/history`](call) {
      const record = wo(call);
      const request = pick(factory.requests, 'mr_id', record.mr_id);
      const requester = pick(people, 'employee_id', request.mr_requester_id).employee_name;
      // The request opens the history as its first entry, with its own fields beside it. An order
      // that came from no request starts with its own history.
      const first = request.mr_id
        ? [{ ...flat(request), field: 'request', value: request.mr_id, user: requester, time: request.mr_request_time }]
        : [];
      // Permits are brought to the same `field`, `user` and `time` as the other entries and follow
      // at the end; the list is not sorted by time.
      const permits = permitsOf(factory, record.wo_id).map((p) => ({
        field: 'wo_permit',
        wp_name: p.wp_name,
        status: p.permit_status,
        next_level: p.permit_wp_next_sequence,
        total_levels: p.wp_level,
        all_validators: 'Martin Keller',
        user: p.permit_creator,
        time: p.permit_creation_time,
      }));
      return { data: { items: [...first, ...record.history, ...permits] } };
    },
    [`GET ${W}/:id/attachments`](call) {
      const record = wo(call);
      const groups = [{ asset_id: record.wo_asset_id, rows: [] }, ...record.tasks].map((group: Row, i) => {
        const { asset_code, asset_name } = pick(assets, 'asset_id', group.asset_id);
        const own = i ? [] : [{ task_id: 0, task_name: '', task_result_code: 0, attachments: filesOf(factory, 'wo', record.wo_id) }];
        const ofTasks = group.rows.map((task: Row) => ({ ...task, attachments: filesOf(factory, 'wo_task', task.wo_task_id) }));
        return { asset_code, asset_name, tasks: [...own, ...ofTasks].filter((task) => task.attachments.length) };
      });
      // Tasks without files, and then groups without tasks, are removed before paging, so that no
      // page comes out empty because of them.
      const { items, pageIndex } = page(
        groups.filter(({ tasks }) => tasks.length),
        call.query,
        2,
      );
      return { data: { items, pageIndex } };
    },
    [`PUT ${W}/:id/status`](call) {
      const record = wo(call);
      const wo_status = Number(call.body.wo_status);
      // Called for its check against the wanted status, before `setStatus` changes anything.
      openWork(record, wo_status);
      setStatus(record, wo_status, call);
      // Open permits are reported and not refused: by now the order has status 6.
      return { data: done(call, { employees: record.employees, conflicts: wo_status === 6 ? stillOpen(record) : [] }) };
    },
    [`POST ${W}/:id/signature`](call) {
      const record = wo(call);
      const { data_URI, type } = call.body;
      const signature = { base64: data_URI, found: true, time: now(), uploader: `${call.user.employee_code} ${call.user.employee_name}` };
      // Type 1 is stored as the authorization and anything else as the acceptance.
      record[Number(type) === 1 ? 'authorization' : 'acceptance'] = signature;
      // An acceptance also finishes the work. An order at 6 or above is left alone, so its finish
      // time and finisher are not overwritten by a late signature.
      if (Number(type) === 2 && record.wo_status < 6) setStatus(record, 6, call);
      const sops = plans.filter((p) => p.mp_asset_id === record.wo_asset_id && p.asset_sop_after_wo === 1);
      const conflicts = Number(type) === 2 ? stillOpen(record) : [];
      return { data: done(call, { employee: signature.uploader, updated: signature.time, conflicts, sops }) };
    },
    [`POST ${W}/:id/feedback`](call) {
      addFeedback(wo(call), call.body.wo_feedback, call);
      return { data: done(call, { feedback: call.body.wo_feedback }) };
    },
    [`POST ${W}/:id/return`](call) {
      const record = wo(call);
      addFeedback(record, call.body.wo_feedback, call);
      // Status 5 is set directly here, because `setStatus` would put the user who returns the work
      // on the order and start a clock. Clearing the finish time also keeps the order from being
      // archived until it is finished again.
      Object.assign(record, { wo_status: 5, wo_finish_time: null, wo_finisher_id: null });
      record.history.push({ field: 'wo_status', value: 5, user: call.user.employee_name, time: now() });
      return { data: done(call) };
    },
    [`POST ${W}/:id/valid/:level`](call) {
      const level = call.args[1];
      const { wo_valid_remarks = '' } = call.body;
      // Made once, so that the name and time stored on the order are those in the reply. For level
      // 2 they go into `wo_valid2_by` and `wo_valid2_time`.
      const signed = done(call);
      Object.assign(wo(call).wo_freefields, {
        [`wo_valid${level}_by`]: signed.user,
        [`wo_valid${level}_time`]: signed.time,
        [`wo_valid${level}_remarks`]: wo_valid_remarks,
      });
      return { data: signed };
    },
    [`PUT ${W}/:id/schedule`](call) {
      const record = wo(call);
      // The speciality arrives under its request name and is stored as `wo_speciality_id`, but
      // only if one was sent. The other three fields are always written, so leaving one out clears
      // it.
      const { wo_responsible_id, mr_speciality_id, wo_schedule_time, wo_target_time } = call.body;
      Object.assign(
        record,
        { wo_responsible_id, wo_schedule_time, wo_target_time },
        mr_speciality_id ? { wo_speciality_id: mr_speciality_id } : {},
      );
      if (call.body.wo_technician_id) addEmployees([record], [{ employee_id: call.body.wo_technician_id }]);
      setStatus(record, 3, call);
      return { data: done(call) };
    },
    // The comma expression writes the field first and then gives the result of `done` as `data`.
    [`PATCH ${W}/:id/freefields`]: (call) => ({
      data: (Object.assign(wo(call).wo_freefields, { [call.body.field]: call.body.value }), done(call)),
    }),
    // The field is taken from the body, as in the route above; the last part of the path is not
    // read.
    [`PATCH ${W}/:id/freefields/:one`]: (call) => ({
      data: (Object.assign(wo(call).wo_freefields, { [call.body.field]: call.body.value }), done(call)),
    }),
    'PUT maintenance/work_orders_asset/:id'(call) {
      // Only the id is stored on the order. The item in the reply is viewed after the change, so
      // it shows the new asset's texts.
      const asset = find({ rows: assets, key: 'asset_code', id: 'asset_id' }, call.body.asset_code);
      const record = Object.assign(wo(call), { wo_asset_id: asset.asset_id });
      return { data: { asset_id: asset.asset_id, asset_code: asset.asset_code, asset_name: asset.asset_name, item: view(record, call) } };
    },

    'POST maintenance/work_orders_delete': (call) => ({
      data: {
        ids: [call.body.wo_id].flat().map((id) => ({
          wo_id: id,
          result: leave(
            workOrders.find((w) => String(w.wo_id) === String(id)),
            call.body,
            call,
          ),
        })),
      },
    }),
    'PUT maintenance/work_orders_confirmation/:id'(call) {
      const record = wo(call);
      confirm(record, { ...call.body, wo_feedback: '' }, call); // the app sends it as feedback of its own
      return { result: record.wo_confirmation, user: record.wo_confirmor, updated: record.wo_confirmation_time };
    },
    'POST maintenance/work_orders_confirmation_batch'(call) {
      // All orders are checked in a first pass, so that a refusal for the last one does not leave
      // the earlier ones confirmed.
      for (const id of call.body.wo_ids) openWork(find(key, id));
      for (const id of call.body.wo_ids) confirm(find(key, id), call.body, call);
      return { data: done(call) };
    },
    [`GET ${W}/:id/confirmation_evaluations`]: (call) => ({
      data: { items: rated(wo(call)).map(({ id, name, nb_star, remarks }) => ({ id, name, nb_star, remarks })) },
    }),
    // Rows are matched by `id` and the stars are copied to `evaluation`, whereas the evaluations
    // route below matches by employee code and copies the other way. Both keep the two fields
    // equal. A rating for an unknown row lands in a throwaway object and is dropped.
    [`POST ${W}/:id/confirmation_evaluations`](call) {
      const record = wo(call);
      for (const sent of call.body.evaluations)
        Object.assign(rated(record).find((e) => e.id === sent.id) ?? {}, sent, { evaluation: sent.nb_star });
      confirm(record, call.body, call);
      record.is_evaluated = true;
      return { data: done(call, { user: record.wo_confirmor }) };
    },
    [`GET ${W}/:id/evaluations`]: (call) => ({ data: { items: rated(wo(call)) } }),
    [`POST ${W}/:id/evaluations`](call) {
      const record = wo(call);
      for (const sent of call.body.evaluations)
        Object.assign(rated(record).find((e) => e.employee_code === sent.employee_code) ?? {}, sent, { nb_star: sent.evaluation });
      record.is_evaluated = true;
      return { data: done(call) };
    },

    [`POST ${W}/:id/employees`](call) {
      const record = wo(call);
      // `addEmployees` skips without an error, so an unchanged length is how this route learns
      // that nobody was added.
      const before = record.employees.length;
      addEmployees([record], [call.body]);
      if (record.employees.length === before) throw new Refused(412, { message: 'This employee works on it already.' });
      const { wo_employee_id, wo_employee_speciality_id } = record.employees.at(-1);
      return { data: done(call, { id: wo_employee_id, wo_employee_speciality_id, employees: record.employees }) };
    },
    [`POST ${W}/:id/employees_batch`](call) {
      // The id "0" stands for several orders, named in `wo_ids` with the people in `employees`.
      // For a single order the body is itself the list of people.
      const batch = call.args[0] === '0';
      const records = batch ? call.body.wo_ids.map((id: unknown) => find(key, id)) : [wo(call)];
      return { data: done(call, { employees: addEmployees(records, batch ? call.body.employees : (call.body as Row[])) }) };
    },
    [`PUT ${W}/:id/employees/:row`](call) {
      const record = wo(call);
      const row = find({ rows: record.employees, key: 'wo_employee_id', id: 'wo_employee_id' }, call.args[1]);
      // The body is written before the clock is touched, so the values from `start` or `stop` win.
      // Those two are asked for by the mere presence of the query key, whatever its value.
      Object.assign(row, call.body);
      if ('start_worked_time' in call.query) start(row);
      if ('stop_worked_time' in call.query) stop(row);
      return { data: done(call, { employees: record.employees }) };
    },
    [`POST ${W}/:id/sp`](call) {
      const { sp } = wo(call);
      // A part is listed once per order. Adding it again changes no quantity and answers with
      // `rowCount` 0.
      if (sp.some((line: Row) => String(line.sp_id) === String(call.body.sp_id))) return { data: done(call, { rowCount: 0 }) };
      const part = pick(spareParts, 'sp_id', call.body.sp_id);
      // Numbered over the parts of all orders in `workOrders`, not just this one, so an id is not
      // repeated between them.
      const wo_spare_part_id = nextId(
        workOrders.flatMap((w) => w.sp),
        'wo_spare_part_id',
      );
      // The null quantity means that nothing was issued yet, which `leave` looks for before
      // archiving.
      sp.push({ ...call.body, sp: `${part.sp_code} ${part.sp_name}`, sp_unit: part.sp_unit, total_issue_qty: null, wo_spare_part_id });
      return { data: done(call, { id: wo_spare_part_id }) };
    },
    'GET maintenance/work_orders_sp/:id'(call) {
      const items = wo(call).sp.map(({ sp_id, wo_sp_planned_quantity, total_issue_qty }: Row) => {
        const { sp_code, sp_name, sp_specification, sp_unit } = pick(spareParts, 'sp_id', sp_id);
        // With 5 planned and 2 issued, 3 remain; with 7 issued the result is 0 and not -2. Null on
        // either side counts as zero.
        const to_be_issued2 = Math.max(0, (wo_sp_planned_quantity ?? 0) - (total_issue_qty ?? 0));
        return { sp: `${sp_code} ${sp_name}`, sp_code, sp_name, sp_specification, sp_unit, wo_sp_planned_quantity, to_be_issued2 };
      });
      return { data: { items } };
    },

    [`GET ${W}/:id/freetables/:table`]: (call) => ({
      data: { fields: FREE_TABLES[call.args[1]], items: wo(call).freetables[call.args[1]] },
    }),
    [`POST ${W}/:id/freetables/:table`](call) {
      const table = call.args[1];
      // The id must be unique over all these orders, because `freeLine` later finds the order by
      // the line id alone.
      const id = nextId(
        workOrders.flatMap((record) => record.freetables[table]),
        `${table}_id`,
      );
      wo(call).freetables[table].unshift({ ...call.body, [`${table}_id`]: id });
      return { data: done(call, { id }) };
    },
    [`PUT ${W}/:line/freetables/:table`](call) {
      const { lines, at } = freeLine(call);
      Object.assign(lines[at], call.body);
      return { data: done(call) };
    },
    [`DELETE ${W}/:line/freetables/:table`](call) {
      const { lines, at } = freeLine(call);
      lines.splice(at, 1);
      return { data: done(call) };
    },

    [`POST ${W}/:id/tasks`](call) {
      const record = wo(call);
      // Task routes look a task up by its id without naming the order, so ids are counted over all
      // orders. The first new id is the one returned.
      const first = nextId(workOrders.flatMap(tasksOf), 'wo_task_id');
      const rows = makeTaskRows(first, tasks, [Number(call.body.task_id)]);
      // A new task joins the first asset group. An order without tasks gets a group for its own
      // asset first.
      if (record.tasks.length) record.tasks[0].rows.push(...rows);
      else record.tasks.push({ asset_id: record.wo_asset_id, asset: view(record, call).asset, rows });
      return { data: done(call, { id: first }) };
    },
    [`PUT ${W}/:id/tasks/:task`]: (call) => ({ data: (setTask(task(call.args[1]), call.body, call), done(call)) }),
    'PUT maintenance/work_orders_tasks_not_available/:id'(call) {
      // `asset_id` chooses the group and is taken out of the body, so that it is not written onto
      // the tasks.
      const { asset_id, ...result } = call.body;
      const groups = wo(call).tasks.filter((group: Row) => String(group.asset_id) === String(asset_id));
      // Tasks that have a result keep it; the rest of the asset's tasks get result 4 along with
      // the remaining fields of the body.
      for (const row of groups.flatMap((group: Row) => group.rows))
        if (!row.task_result_code) setTask(row, { ...result, task_result_code: 4 }, call);
      return { data: done(call) };
    },
    [`POST ${W}/:id/tasks_freefields/:task`]: (call) => ({
      data: (Object.assign(task(call.args[1]), call.body), done(call)),
    }),
    'PATCH maintenance/work_orders_tasks/:id/freefields/:task': (call) => ({
      data: (Object.assign(task(call.args[1]), { [call.body.field]: call.body.value }), done(call)),
    }),

    // what a phone kept while it had no network
    'POST maintenance/sync'(call) {
      const { d = [], e = [], g = [] } = call.body;
      // The first two loops change nothing. They check every task and order, so that one refusal
      // rejects the whole bundle and the phone's changes are not half applied.
      for (const { i } of e) task(i);
      for (const { w, s } of [...d, ...g]) openWork(find(key, w), s);
      // Tasks come before statuses, because `task` runs its check again and a new status could
      // close the order to it. A remark is written only if one was sent, so a missing one does not
      // erase the old.
      for (const { i, r, c, t } of e) setTask(task(i), { ...(r !== undefined && { wo_task_remark: r }), task_result_code: c }, call, t);
      // The time from the phone is passed on, so the clocks count when the work was done and not
      // when the network came back.
      for (const { w, s, t } of d) setStatus(find(key, w), Number(s), call, t);
      for (const { w, f, t } of g) addFeedback(find(key, w), f, call, t);
      return { data: done(call) };
    },
    'POST maintenance/sync_parameters'(call) {
      const { p = [] } = call.body;
      // Every task is checked before the first reading is added. In the next loop `p` is renamed
      // to `code`, since `p` is already the list.
      for (const { i } of p) task(i);
      for (const { i, v, p: code, t } of p) addReading(factory, code, Number(v), task(i), t);
      return { data: done(call) };
    },
    'GET customized_24069/24069_location_structure/:id'({ args, query }) {
      // With a parent found, only its direct children are sent: for a parent at level 2 spanning
      // 10 to 19, the places of level 3 strictly inside that range.
      const level = Number(query.from_level);
      const parent = pick(locations, 'location_id', args[0]);
      // the first reply holds two levels
      const inside = locations.filter((l) =>
        parent.lft ? l.lft > parent.lft && l.rgt < parent.rgt && l.level === level + 1 : l.level <= 2,
      );
      // Each place counts the listed orders anywhere below it as well as its own, so the number on
      // a parent includes those of its children.
      const items = inside.map((l) => ({
        id: l.location_id,
        code: l.location_code,
        name: l.location_name,
        level: l.level,
        has_children: l.has_children,
        lft: l.lft,
        rgt: l.rgt,
        class: `depth_${l.level}`,
        count: workOrders.filter((record) => isListed(record) && inPlace(record, l.location_id)).length,
      }));
      return { data: { items } };
    },
  };
  // `lines` names the nested rows of an order with the field that holds their id, in the same form
  // as the bookings of a tool.
  return { entries: [{ ...list, lines: { employees: 'wo_employee_id', sp: 'wo_spare_part_id' } }], special };
};
