/*
 * Builds 78 work orders from the assets, people, plans, parameters and spare parts it is handed.
 * Each order follows from its index: remainders of that index pick status, day, asset, technician
 * and failure, so a rebuild from the same rows gives the same orders, with times counted from the
 * current day. Small builders supply blank fields, task rows, an employee and a spare part, and
 * makeWorkOrders lays the derived values over them.
 */
import { now, Row } from '../rows';
import { NATURE } from './assets';
import type { Person } from './people';

export const FAILURES = [
  'stops during production',
  'leaks oil',
  'makes a loud noise',
  'runs hot',
  'drops bottles',
  'does not start',
  'shows a sensor fault',
  'vibrates strongly',
  'loses pressure',
  'damages labels',
];

/** The rows of a work order's task list, for one asset. */
export const makeTaskRows = (first: number, tasks: Row[], task_ids: number[], parameter?: Row): Row[] =>
  task_ids.map((task_id, k) => {
    // Only the last task is a measurement. With three ids and a parameter, rows 0 and 1 get empty
    // parameter fields and row 2 gets the limits; a single id makes its row both first and last.
    // Without a parameter, these fields stay empty in every row.
    const measured = k === task_ids.length - 1 ? parameter : undefined;
    return {
      wo_task_id: first + k,
      wo_task_from_mp: 1,
      wo_task_man_scan: 0,
      task_id,
      task_name: tasks.find((t) => t.task_id === task_id)?.task_name ?? '',
      mp_task_details: k === 0 ? 'Machine stopped and locked out.' : '',
      mp_task_attachment: k === 1 ? `task-${task_id}.png` : '',
      mp_task_ff_clickable: 0,
      parameter_id: measured?.parameter_id ?? null,
      parameter_code: measured?.parameter_code ?? '',
      parameter: measured ? `${measured.parameter_code} ${measured.parameter_name}` : '',
      parameter_unit: measured?.parameter_unit ?? '',
      parameter_last_value: measured?.parameter_last_value ?? null,
      parameter_alarm_high: measured?.parameter_alarm_high ?? null,
      parameter_alarm_low: measured?.parameter_alarm_low ?? null,
      parameter_warning_high: measured?.parameter_warning_high ?? null,
      parameter_warning_low: measured?.parameter_warning_low ?? null,
      reading: null,
      task_result_code: 0,
      rfid_code: '',
      req_remarks: 0,
      wo_task_remark: '',
      wo_task_result: '',
      wo_task_result_time: '',
      wo_task_result_updater: '',
      mp_task_req_pic: 0,
    };
  });

/** The rows of all assets. */
export const tasksOf = (workOrder: Row): Row[] => workOrder.tasks.flatMap((group: Row) => group.rows);

/** What a work order holds when nobody has touched it. */
export const blankWorkOrder = (): Row => ({
  wo_status: 0,
  ur: 2,
  wo_previous_wo_id: null,
  wo_description: '',
  wo_schedule_time: '',
  wo_target_time: '',
  wo_start_time: '',
  wo_last_start_time: '',
  wo_finish_time: null,
  wo_finisher_id: null,
  wo_downtime: null,
  wo_prod_losses: null,
  wo_error_message_id: null,
  wo_impact_function: '',
  wo_failure_mode_id: 0,
  wo_failure_mechanism_subdivision_id: 0,
  wo_failure_cause_subdivision_id: 0,
  wo_maintenance_activity_id: 0,
  wo_confirmation: null,
  wo_confirmation_time: '',
  wo_confirmor: '',
  is_evaluated: false,
  wo_feedback: [],
  tasks: [],
  sp: [],
  employees: [],
  acceptance: { base64: '', found: false, time: '', uploader: '' },
  authorization: { base64: '', found: false, time: '', uploader: '' },
  wo_freefields: { outsource_status: 0 },
  freetables: { wo_ft1: [], wo_ft2: [], wo_ft3: [] },
  history: [],
});

/**
 * Worked and allocated times start as null, and makeWorkOrders fills in some of them. Only the
 * first speciality is shown, or null when the person has none.
 */
export const workingEmployee = (person: Person, id: number): Row => ({
  wo_employee_id: id,
  employee_id: person.employee_id,
  employee: `${person.employee_code} ${person.employee_name}`,
  employee_code: person.employee_code,
  employee_name: person.employee_name,
  wo_employee_speciality_id: person.employee_speciality_id,
  speciality: person.specialities[0]?.speciality ?? null,
  wo_allocated_time: null,
  wo_allocated_hour: null,
  wo_worked_time: null,
  wo_worked_hour: null,
  employee_ff_4: 'Maintenance',
  helpers: '',
  tasks: '',
});

const plannedPart = (part: Row, wo_spare_part_id: number): Row => ({
  wo_spare_part_id,
  sp_id: part.sp_id,
  sp: `${part.sp_code} ${part.sp_name}`,
  sp_unit: part.sp_unit,
  sp_storage_bin: part.sp_storage_bin,
  sp_current_quantity: part.sp_current_quantity,
  sp_issued_quantity: null,
  wo_sp_planned_quantity: 2,
  issued_qty: '',
  total_issue_qty: null,
  total_return_qty: '',
  wo_sp_cond_safe: null,
  wo_sp_cond_ok: null,
  wo_sp_cond_unfit: null,
  wo_logistic_delay_start: '',
  wo_logistic_delay_end: '',
  wo_sp_remarks: '',
});

type Before = Record<'assets' | 'tasks' | 'plans' | 'parameters' | 'spareParts', Row[]> & { people: Person[] };

/** Work orders that tests go to; the round leads over several machines. */
export const WORK = { scheduled: 1003, underWay: 1010, round: 1047, finished: 1074, preventive: 1077 };

/**
 * Statuses by index modulo 15, read side by side with DAYS, so both lists need the same length and
 * order. Statuses from 6 up stand beside negative days only, such as 7 beside -8, so no finished
 * order lies in the future.
 */
const LIFE = [0, 3, 3, 5, 3, 6, 3, 4, 7, 5, 1, 3, 8, 6, 2];
/** Days from today on which they are planned, so that each board has something to show. */
const DAYS = [0, -3, 1, 0, 2, -1, 5, -2, -8, 0, 3, 12, -20, -4, 4];

/** Three pages of them: some done, some late, some for today and later. */
function makeWorkOrders({ assets, people, tasks, plans, parameters, spareParts }: Before): Row[] {
  const machines = assets.filter((a) => a.asset_nature === NATURE.physical);
  // Five people are needed, in this order. The fourth is passed over; with fewer than five the
  // last one would be undefined and reading its fields would fail.
  const [rosa, martin, tina, , tom] = people;
  const workOrders = Array.from({ length: 78 }, (_, i): Row => {
    // Ids run from 1001 to 1078, so WORK.underWay, 1010, is index 9: status 5 on day 0. Changing
    // the offset or the cycles changes what the ids in WORK lead to.
    const wo_id = 1001 + i;
    const wo_status = LIFE[i % LIFE.length];
    // Statuses 7 and 8 move back nine days for each full round of 15, which spreads them over the
    // past. Index 38 has status 7 and two full rounds: -8 - 18 gives day -26.
    const day = DAYS[i % DAYS.length] - (wo_status > 6 ? Math.floor(i / 15) * 9 : 0);
    // Creation lies at least two days before the planned day and never later than yesterday: day 5
    // gives -1, day -8 gives -10.
    const created = Math.min(day - 2, -1);
    const planned = i % 3 === 1;
    const plan = planned ? plans[i % plans.length] : undefined;
    // A plan brings its own asset, which must be among the assets. Other orders step through the
    // machines by seven: with ten machines, indexes 0, 2 and 3 take machines 0, 4 and 1.
    const asset = plan ? assets.find((a) => a.asset_id === plan.mp_asset_id)! : machines[(i * 7) % machines.length];
    const technician = i % 2 ? tom : tina;
    const over = wo_status >= 6;
    const started = over || wo_status === 5 || wo_status === 4;
    const employee = { ...workingEmployee(technician, i + 1), wo_allocated_hour: '02:00' };
    // Work can't have begun in the future, hence the cap at day 0; the hours are filled in only
    // once the order is over.
    if (started) Object.assign(employee, { wo_worked_time: now(Math.min(day, 0), '08:15:00'), wo_worked_hour: over ? '01:30' : null });
    // Planned indexes lie three apart, so the first task ids lie 30 apart (11, 41, 71) and stay
    // unique while a plan has at most 30 tasks.
    const taskRows = plan
      ? makeTaskRows(
          i * 10 + 1,
          tasks,
          plan.task_ids,
          parameters.find((p) => p.asset_id === asset.asset_id),
        )
      : [];
    for (const row of over ? taskRows : [])
      Object.assign(row, {
        task_result_code: 1,
        wo_task_result_time: now(day, '09:30:00'),
        wo_task_result_updater: technician.employee_name,
      });
    // The blank comes first so that the fields below override it, and it is built anew for each
    // order so that no two share a list or object. For the type the plan's wins, then the
    // remainder by ten, then by four: index 36 meets both and gets 7.
    return {
      ...blankWorkOrder(),
      wo_id,
      wo_name: plan ? plan.mp_name : `${asset.asset_name} ${FAILURES[i % FAILURES.length]}`,
      wo_status,
      wo_asset_id: asset.asset_id,
      wo_type_id: plan?.mp_type_id ?? (i % 10 === 6 ? 7 : i % 4 === 0 ? 2 : 1),
      wo_priority_id: 1 + (i % 4),
      wo_speciality_id: 1 + (i % 5),
      wo_responsible_id: i % 4 === 3 ? tom.employee_id : martin.employee_id,
      wo_creator_id: planned ? martin.employee_id : rosa.employee_id,
      wo_creation_time: now(created, '07:40:00'),
      wo_failure_time: planned ? '' : now(created, '07:25:00'),
      wo_schedule_time: now(day, '08:00:00'),
      wo_target_time: now(day, '12:00:00'),
      wo_start_time: started ? now(Math.min(day, 0), '08:15:00') : '',
      wo_finish_time: over ? now(day, '09:45:00') : null,
      wo_finisher_id: over ? technician.employee_id : null,
      wo_description: planned ? '' : `<p>${asset.asset_name} ${FAILURES[i % FAILURES.length]}.</p>`,
      wo_cost_center_id: asset.asset_cost_center_id,
      mp_id: plan?.mp_id ?? null,
      wo_confirmation: wo_status > 6 ? 3 : null,
      wo_confirmor: wo_status > 6 ? `${rosa.employee_code} ${rosa.employee_name}` : '',
      wo_confirmation_time: wo_status > 6 ? now(day, '14:00:00') : '',
      wo_feedback: over
        ? [
            {
              wo_id,
              feedback: 'Done, machine runs again.',
              feedback_saved_by: technician.employee_name,
              feedback_saved_time: now(day, '09:40:00'),
            },
          ]
        : [],
      employees: wo_status ? [employee] : [],
      tasks: taskRows.length ? [{ asset_id: asset.asset_id, asset: `${asset.asset_code} ${asset.asset_name}`, rows: taskRows }] : [],
      sp: i % 5 === 2 ? [plannedPart(spareParts[i % spareParts.length], i + 1)] : [],
      history: [
        { field: 'wo_status', value: 0, user: planned ? martin.employee_name : rosa.employee_name, time: now(created, '07:40:00') },
        ...(wo_status
          ? [{ field: 'wo_status', value: wo_status, user: technician.employee_name, time: now(Math.min(day, 0), '08:15:00') }]
          : []),
      ],
    };
  });
  // Highest id first, so 1078 leads the list.
  return workOrders.reverse();
}

export default (factory: Before) => ({ workOrders: makeWorkOrders(factory) });
