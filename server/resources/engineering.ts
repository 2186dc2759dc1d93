/*
 * Serves maintenance plans and what surrounds them: tasks and their groups, plan groups, projects,
 * documents and error messages. Releasing a plan is the central action: it creates a work order
 * from the plan's tasks and moves the plan's next date on, whether it is called for one plan or
 * for the members of a group. Views and sections join the lists at the time of the request, so new
 * work orders show up in plans and projects without being stored there. Changes to projects pass
 * through one helper that also records who made them and when.
 */
import dayjs, { ManipulateType } from 'dayjs';
import type { Factory } from '../factory';
import { DOCUMENT_TYPES } from '../factory/engineering';
import { blankWorkOrder, makeTaskRows, tasksOf } from '../factory/work-orders';
import { flat, label, nextId, now, pick, Row } from '../rows';
import { Area, audit, Call, done, find } from '../store';
import { filesOf } from './files';
import { planView } from './views';

/**
 * A letter that is not listed gives no unit, and release then leaves the plan's date alone.
 */
const units: Record<string, ManipulateType> = { H: 'hour', D: 'day', W: 'week', M: 'month', Y: 'year' };
const written = (date: dayjs.Dayjs) => date.format('YYYY-MM-DD HH:mm:ss');

/** Maintenance plans, the tasks that they are made of, projects, documents and error messages. */
export default (factory: Factory): Area => {
  const { archive, assets, codes, documents, engineeringProjects, errorMessages, parameters, plans, planGroups } = factory;
  const { tasks, taskGroups, workOrders } = factory;

  const parameterOf = (asset_id: unknown) => pick(parameters, 'asset_id', asset_id);
  /** The tasks of a plan, asset by asset. */
  const tasksOfPlan = (plan: Row): Row[] => [{ asset_id: plan.mp_asset_id, task_ids: plan.task_ids ?? [] }, ...(plan.more_tasks ?? [])];
  // Looks through the plan's main asset and its further ones, so a task used on just one of them
  // still counts.
  const uses = (plan: Row, task: Row) => tasksOfPlan(plan).some(({ task_ids }) => task_ids.includes(task.task_id));
  const planRow = (plan: Row) => flat(planView(factory, plan));

  /** Makes a plan's next work order; the one after it is due a period later. */
  const release = (call: Call, plan: Row, date: string, wo_previous_wo_id?: unknown): number => {
    // Both numbers are taken before the new order joins the list, because they are derived from
    // what is already there.
    const wo_id = nextId(workOrders, 'wo_id');
    let first = nextId(workOrders.flatMap(tasksOf), 'wo_task_id');
    workOrders.unshift({
      ...blankWorkOrder(),
      wo_id,
      wo_name: plan.mp_name,
      wo_asset_id: plan.mp_asset_id,
      wo_type_id: plan.mp_type_id,
      wo_priority_id: plan.mp_priority_id,
      wo_speciality_id: plan.mp_speciality_id,
      wo_responsible_id: plan.mp_responsible_id,
      wo_creator_id: call.user.employee_id,
      wo_creation_time: now(),
      wo_schedule_time: date || now(),
      mp_id: plan.mp_id,
      sop_of: wo_previous_wo_id ? Number(wo_previous_wo_id) : null,
      tasks: tasksOfPlan(plan).map(({ asset_id, task_ids }) => {
        // The counter moves on by the rows made, which keeps line numbers apart between assets:
        // starting at 101 with three rows, the next asset starts at 104.
        const rows = makeTaskRows(first, tasks, task_ids);
        first += rows.length;
        return { asset_id, asset: label(pick(assets, 'asset_id', asset_id), 'asset_'), rows };
      }),
    });
    const unit = units[plan.mp_period_unit];
    // The next date counts from the date released, not from today: 2026-03-10 08:00:00 with a
    // period of 2 and unit W gives 2026-03-24 08:00:00. Without a date the order is scheduled for
    // now and the plan keeps its date.
    if (date && unit) plan.mp_next_date = written(dayjs(date).add(plan.mp_period, unit));
    return wo_id;
  };

  const planGroup = ({ args }: Call) => find({ rows: planGroups, key: 'mp_group_id', id: 'mp_group_id' }, args[0]);
  const project = ({ args }: Call) => find({ rows: engineeringProjects, key: 'project_code', id: 'project_id' }, args[0]);
  // Writes the values into the stored record and then the time and the updater, in that order, so
  // values cannot override the stamp. The answer repeats both for display.
  const changed = (record: Row, call: Call, values: Row) => {
    const updater = label(call.user, 'employee_');
    Object.assign(record, values, { project_last_update_time: now(), project_updater: updater });
    return done(call, { updated: now(), updater });
  };
  // Work orders point to a project by its id, not by the code that the paths use.
  const workOf = ({ project_id }: Row) => workOrders.filter((wo) => wo.wo_project_id === project_id);

  return {
    entries: [
      {
        path: 'engineering/maintenance_plans',
        key: 'mp_code',
        id: 'mp_id',
        rows: plans,
        view: planRow,
        row: (plan) => ({
          id: plan.mp_id,
          code: plan.mp_code,
          name: plan.mp_name,
          label: label(plan, 'mp_'),
          asset: plan.asset,
          mp_next_date: plan.mp_next_date,
        }),
        // Assets without tasks are left out. The scan value cycles through 0 to 3 by position, so
        // a fifth task gets 0 again, and just the first task of an asset carries a parameter. Work
        // orders of status 8 and above are dropped; the rest are reversed, because release puts
        // new orders at the front, and so the latest released comes last.
        sections: (plan) => ({
          mp_tasks: tasksOfPlan(plan)
            .filter(({ task_ids }) => task_ids.length)
            .map(({ asset_id, task_ids }) => ({
              asset: label(pick(assets, 'asset_id', asset_id), 'asset_'),
              rows: task_ids.map((task_id: number, i: number) => ({
                task_id,
                task_name: pick(tasks, 'task_id', task_id).task_name,
                mp_task_man_scan: i % 4,
                parameter_id: i ? 0 : (parameterOf(asset_id).parameter_id ?? 0),
              })),
            })),
          documents: documents.filter((d) => d.asset_id === plan.mp_asset_id),
          wos: workOrders
            .filter((wo) => wo.mp_id === plan.mp_id && wo.wo_status < 8)
            .map(flat)
            .reverse(),
        }),
        ...audit('mp_'),
      },
      {
        path: 'engineering/documents',
        key: 'document_code',
        id: 'document_id',
        rows: documents,
        // The document's own fields come last and win over the short names set before them.
        row: (d) => ({
          id: d.document_id,
          code: d.document_code,
          name: d.document_name,
          label: label(d, 'document_'),
          ext: d.document_extension,
          ...d,
        }),
        filter: { document_type: 'document_type' },
        // Sends the fixed list of types, including those that no document has at the moment.
        extra: ({ query }) => (query.get_type ? { document_types: DOCUMENT_TYPES } : {}),
      },
      {
        path: 'engineering/error_messages',
        key: 'error_message_id',
        id: 'error_message_id',
        rows: errorMessages,
        row: (m) => ({ id: m.error_message_id, label: m.error_message }),
        // Searches the archive instead of the current work orders, and adds the fields of the
        // asset to each order found.
        sections: ({ error_message_id }) => ({
          wo_error_messages: archive
            .filter((wo) => wo.wo_error_message_id === error_message_id)
            .map(({ wo_id, wo_name, wo_asset_id }) => ({ wo_id, wo_name, ...flat(pick(assets, 'asset_id', wo_asset_id)) })),
        }),
        ...audit('error_message_'),
      },
      {
        path: 'engineering/tasks',
        key: 'task_id',
        id: 'task_id',
        rows: tasks,
        view: (task) => ({
          ...task,
          task_family: label(pick(codes.taskFamilies, 'id', task.task_family_id)),
          asset_class: label(pick(codes.classes, 'id', task.task_asset_class_id)),
        }),
        // The category comes from the task_family label that view adds, so it depends on that
        // field's name.
        row: ({ task_id: id, task_name, task_family: category, task_details: details }) => ({
          id,
          label: `${id} ${task_name}`,
          category,
          details,
        }),
        // Follows the links backwards: neither plans nor groups are stored on a task, so both
        // lists are searched for its id.
        sections: (task) => ({
          maintenance_plans: plans.filter((plan) => uses(plan, task)).map(planRow),
          task_groups: taskGroups.filter(({ details }) => details.some((line: Row) => line.task_id === task.task_id)).map(flat),
        }),
      },
      {
        path: 'engineering/tasks_groups',
        key: 'task_group_id',
        id: 'task_group_id',
        rows: taskGroups,
        view: (group) => ({ ...flat(group), asset_class: label(pick(codes.classes, 'id', group.asset_class_id)) }),
        row: ({ task_group_id: id, task_group_name }) => ({ id, label: `${id} ${task_group_name}` }),
        lines: { details: 'group_details_id' },
        sections: ({ details = [] }) => ({
          details: details.map((line: Row) => {
            // Just the lines of task 9 get a parameter, the first in the list; the others get
            // empty texts, so the two fields are present on every line.
            const { parameter_code = '', parameter_name = '' } = line.task_id === 9 ? parameters[0] : {};
            return { ...line, task_name: pick(tasks, 'task_id', line.task_id).task_name, parameter_code, parameter_name };
          }),
        }),
      },
      {
        path: 'engineering/mp_groups',
        key: 'mp_group_id',
        id: 'mp_group_id',
        rows: planGroups,
        view: (group) => ({
          ...flat(group),
          location: pick(factory.locations, 'location_id', group.mp_group_location_id).location ?? '',
        }),
        row: ({ mp_group_id, mp_group_name }) => ({ mp_group_id, mp_group_name }),
        lines: { details: 'mp_group_details_id' },
        // The group's line is spread after the plan, so its own fields win where both have the
        // same name.
        sections: ({ details = [] }) => ({ mp: details.map((line: Row) => ({ ...planRow(pick(plans, 'mp_id', line.mp_id)), ...line })) }),
      },
      {
        path: 'engineering/projects',
        key: 'project_code',
        id: 'project_id',
        rows: engineeringProjects,
        view: (record) => ({
          ...flat(record),
          location: pick(factory.locations, 'location_id', record.project_location_id).location ?? '',
          project_manager: label(pick(factory.people, 'employee_id', record.project_manager_id), 'employee_'),
        }),
        row: ({ project_code: code, project_name: name, project_status: status }) => ({ code, name, status }),
        filter: { project_status: 'project_status' },
        // Costs have one row per asset, however many work orders it has in the project. The
        // external cost is that of the first order found for the asset, not a sum, and the other
        // two costs are fixed figures. Documents are linked by their codes, and the extension is
        // joined to the name, as in manual and pdf to manual.pdf.
        sections: (record) => ({
          work_orders: workOf(record).map((wo) => ({ ...flat(wo), asset: label(pick(assets, 'asset_id', wo.wo_asset_id), 'asset_') })),
          costs: [...new Set(workOf(record).map((wo) => wo.wo_asset_id))].map((asset_id) => ({
            ...flat(pick(assets, 'asset_id', asset_id)),
            wo_external_cost: workOf(record).find((wo) => wo.wo_asset_id === asset_id)!.wo_external_cost ?? null,
            wo_manpower_cost: 76.2,
            wo_spare_part_cost: 0.1,
          })),
          documents: documents
            .filter(({ document_code }) => record.documents?.includes(document_code))
            .map((document) => ({
              ...document,
              document_release_id: document.document_id,
              document_release: 2,
              document_basename: `${document.document_basename}.${document.document_extension}`,
              document_upload_time: '2026-02-03 10:20:00',
              document_uploader: 'E002 Martin Keller',
            })),
          attachments: filesOf(factory, 'projects', record.project_code),
        }),
        steps: {
          // Cancelling keeps the project and sets its status to 9, with the updater recorded like
          // any other change.
          cancel: (record, _body, call) => changed(record, call, { project_status: 9 }),
        },
      },
    ],
    special: {
      // the connection test of the server settings
      'GET engineering/mp': () => ({ data: { items: [] } }),
      'POST engineering/maintenance_plans/:code/release_wo'(call) {
        const plan = find({ rows: plans, key: 'mp_code', id: 'mp_id' }, call.args[0]);
        const { wo_previous_wo_id, mp_next_date } = call.body;
        // The date in the request is the one this work order is scheduled for. Release has to run
        // before the answer is built, because the mp_next_date sent back is the plan's date after
        // it has moved on.
        const wo_id = release(call, plan, mp_next_date, wo_previous_wo_id);
        return { data: done(call, { wo_id, mp_next_date: plan.mp_next_date }) };
      },
      'PUT engineering/mp_groups_details/:id'(call) {
        const { details, schedule_time } = call.body;
        // The group and its chosen plans receive the same text. The ids in details are compared
        // strictly, so they must be of the same type as mp_id.
        const mp_next_date = written(dayjs(schedule_time));
        planGroup(call).schedule_time = mp_next_date;
        for (const plan of plans) if (details.includes(plan.mp_id)) plan.mp_next_date = mp_next_date;
        return { data: done(call) };
      },
      'POST engineering/mp_groups_release/:id'(call) {
        planGroup(call);
        for (const mp_id of call.body.mps) {
          const plan = pick(plans, 'mp_id', mp_id);
          // Uses the plan's own next date, so plans released together may be scheduled for
          // different days and advance by their own periods.
          release(call, plan, plan.mp_next_date);
        }
        return { data: done(call) };
      },
      'POST engineering/projects'(call) {
        const project_id = nextId(engineeringProjects, 'project_id');
        // A project without a code gets one from its id, padded to three digits: 7 gives PRJ-007,
        // and 1234 gives PRJ-1234.
        const project_code = call.body.project_code || `PRJ-${String(project_id).padStart(3, '0')}`;
        // The body is spread first, so the id, the code, the status 0 and the creation time set
        // here replace whatever it holds under those names.
        engineeringProjects.unshift({ ...call.body, project_id, project_code, project_status: 0, project_creation_time: now() });
        return { data: done(call, { project_id, project_code }) };
      },
      'PUT engineering/projects/:code': (call) => ({ data: changed(project(call), call, flat(call.body)) }),
      'PATCH engineering/projects/:code'(call) {
        const { field, value } = call.body;
        const record = project(call);
        // For a closure the value is the new status, and the closing date is set along with it.
        // Any other field name is treated as feedback.
        if (field === 'closure') return { data: changed(record, call, { project_status: value, project_closure_date: now() }) };
        // Ampersands are replaced before less-than signs; the other way round, the ampersand of
        // the new entity would be escaped a second time.
        const feedback = `<p>${String(value).replace(/&/g, '&amp;').replace(/</g, '&lt;')}</p>`;
        return { data: { ...changed(record, call, { project_feedback: record.project_feedback + feedback }), feedback } };
      },
    },
  };
};
