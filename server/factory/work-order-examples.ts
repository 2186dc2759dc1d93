/*
 * Turns single work orders, picked by number, into examples of special cases: a round over several
 * machines, outsourced work, guarded work and a crew. It changes records that exist already and
 * adds permits, so it has to run after the lists it reads are filled. The four functions work on
 * different work orders, so none undoes what another has set. Some results come from the program's
 * own approval and permit functions instead of being written out here.
 */
import { makeApproval, sign } from '../approval';
import { label, nextId, now, pick, Row } from '../rows';
import type { Call } from '../store';
import type { Person } from './people';
import { newPermit } from './permits';
import { makeTaskRows, workingEmployee } from './work-orders';

type Before = Record<'assets' | 'tasks' | 'parameters' | 'plans' | 'workOrders' | 'permits' | 'permitTypes', Row[]> & { people: Person[] };

/** A round over several machines: between them its tasks ask for everything that can be asked for. */
function makeRound({ assets, tasks, parameters, workOrders }: Before) {
  const round = pick(workOrders, 'wo_id', 1047);
  // Start number for the rows of a group. Each group moves it on by 10 (2001, 2011, 2021, 2031),
  // so a group should have no more than ten rows.
  let first = 2001;
  const group = (code: string, rows: Row[], measured?: string): Row => {
    const asset = pick(assets, 'asset_code', code);
    // Tasks are looked up by their exact name, and a name that is not in the list stops the run
    // with an error.
    const ids = rows.map(({ task }) => tasks.find(({ task_name }) => task_name === task)!.task_id);
    const plain = makeTaskRows(first, tasks, ids, measured ? pick(parameters, 'parameter_code', measured) : undefined);
    first += 10;
    return {
      asset_id: asset.asset_id,
      asset: label(asset, 'asset_'),
      rows: plain.map((row, i) => {
        // The task name served only for the lookup and is left out. The remaining fields come last
        // and win over the row and the empty defaults, which is how the sensor task gets its long
        // name. Rows are matched by place, so both lists must have the same order.
        const { task, ...more } = rows[i];
        return { ...row, mp_task_details: '', mp_task_attachment: '', mp_task_ff_1: '', mp_task_ff_2: '', ...more };
      }),
    };
  };
  round.tasks = [
    group(
      'L2-FIL',
      [
        { task: 'Check emergency stop', wo_task_man_scan: 1, mp_task_details: 'Press it while the machine runs empty.' },
        { task: 'Check guard switches', wo_task_man_scan: 2, rfid_code: 'E200001' },
        { task: 'Check belt tension', mp_task_ff_clickable: 1, mp_task_ff_1: 'gives way up to 5 mm', mp_task_ff_2: 'gives way further' },
        {
          task: 'Clean sensors',
          task_name: 'Clean the sensors at infeed, valves and outfeed with a dry cloth, then check that every lamp lights up',
          req_remarks: 1,
        },
        { task: 'Measure temperature' },
      ],
      'L2-FIL-1',
    ),
    group('P 101', [
      { task: 'Check for leaks', wo_task_man_scan: 1 },
      { task: 'Lubricate bearings', mp_task_req_pic: 1, mp_task_ff_1: 'runs quietly', mp_task_attachment: 'bearing.jpg' },
      { task: 'Test safety valve', wo_task_man_scan: 3, rfid_code: 'P101-SV' },
    ]),
    group('CMP/01', [{ task: 'Drain condensate' }, { task: 'Replace air filter' }]),
    group('L2-FIL', [{ task: 'Tighten screws' }, { task: 'Check oil level' }]),
  ];
  const { rows } = round.tasks[0];
  // The measuring task was listed last and moves to the front; a task added after it would be
  // moved instead.
  rows.unshift(rows.pop()); // it is measured first
}

/** Work for other firms: not asked for yet, being decided, and approved. */
function makeOutsourced({ people, workOrders }: Before) {
  const [rosa, martin, tina, sven] = people;
  // A function and not a constant, because signing changes the approval and each work order needs
  // its own.
  const approval = () =>
    makeApproval([
      { name: '使用部门', validators: [rosa] },
      { name: '设备部门', validators: [tina] },
      { name: '采购部门', validators: [sven] },
    ]);
  const request = {
    wo_ff_15: 'Overhaul of the gearbox',
    wo_ff_16: label(martin, 'employee_'),
    wo_ff_17: '机械设备',
    wo_ff_18: 'Dismount, overhaul and test run on site',
    wo_ff_19: '合同保修外',
    wo_ff_20: 4800,
  };
  for (const [wo_id, outsource_status] of [
    [1034, 0],
    [1040, 5],
    [1064, 6],
  ]) {
    const record = pick(workOrders, 'wo_id', wo_id);
    Object.assign(record, { wo_type_id: 9, wo_creator_id: martin.employee_id });
    // The first one gets only its type and creator; it has neither request fields nor an approval.
    if (!outsource_status) continue;
    Object.assign(record.wo_freefields, request, { outsource_status });
    record.approval = approval();
    const agreed = outsource_status === 6 ? [rosa, tina, sven] : [rosa];
    // Signs level by level, from 1 upwards. With status 6 all three have agreed; with status 5
    // only the first has, so the second level is the next to decide.
    agreed.forEach((user, i) => sign(record.approval, { level: i + 1, result: 1, remarks: '' }, { user } as Call));
    if (outsource_status === 6) record.wo_freefields.wo_ff_14 = '已批准';
  }
}

/** Work that may not start before something else is done: a reminder, a signature, a permit, a standard procedure. */
function makeGuarded({ assets, tasks, plans, workOrders, permits, permitTypes }: Before) {
  const guard = (code: string, asset_authorisation_required: number) =>
    Object.assign(pick(assets, 'asset_code', code), {
      asset_authorisation_required,
      asset_safety_instruction: '<ul><li>Lock out the main switch.</li><li>Wait until all parts stand still.</li></ul>',
      asset_forbidden_action: 'Nobody works here alone.',
    });
  guard('TRF-1', 1);
  guard('CT-1', 2);
  guard('L1-CV2', 3);
  guard('PK2-WRP', 3);
  const allow = (wo_id: number, ...statuses: number[]) =>
    statuses.forEach((permit_status) => {
      // Asked anew for each permit, after the one before was added, so that the ids differ.
      const permit_id = nextId(permits, 'permit_id');
      const { permit_creation_time, permit_creator_id } = permits[0];
      // The remainder chooses among the first five types only: id 12 takes the one at index 2. The
      // new and the former type are left out.
      const permit = newPermit(permit_id, permitTypes[permit_id % 5]);
      // The fields after the spread replace those of the fresh permit. Time and creator are
      // borrowed from the first permit, so the list must not be empty.
      permits.push({ ...permit, wo_id, permit_status, permit_creation_time, permit_creator_id });
    });
  allow(1057, 0, 2, 6, 9);
  allow(1033, 6);

  // The label is made only if the work order has none. It uses wo_asset_id, which therefore has to
  // stand before it in the pattern.
  const { wo_id, wo_asset_id, asset = label(pick(assets, 'asset_id', wo_asset_id), 'asset_') } = pick(workOrders, 'wo_id', 1042);
  pick(plans, 'mp_asset_id', wo_asset_id).asset_sop_after_wo = 0;
  [1032, 1068, 1044].forEach((id, i) => {
    const procedure = pick(workOrders, 'wo_id', id);
    const ids = tasks.slice(0, 5).map(({ task_id }) => task_id);
    // The three procedures are at different stages: none, two and all five of their tasks have a
    // result.
    const rows = makeTaskRows(2101 + i * 10, tasks, ids).map((row, k) => ({ ...row, task_result_code: k < [0, 2, 5][i] ? 1 : 0 }));
    const wo_name = ['Lock out', 'Clean', 'Run empty'][i];
    // Ties the procedure to work order 1042 and moves it to the same asset, so that its tasks and
    // that work order speak of one machine.
    Object.assign(procedure, { wo_name, sop_of: wo_id, wo_asset_id, tasks: [{ asset_id: wo_asset_id, asset, rows }] });
  });
}

/** Who has not begun, who is at work, who is done; and work that has passed the first of four levels. */
function makeCrew({ people, workOrders }: Before) {
  const [rosa, , tina, , , , , anna] = people;
  const { employees } = pick(workOrders, 'wo_id', 1010);
  // Works on the work order's own list. The id is found before the push, so each added person gets
  // the next one.
  const add = (person: Person, clock: Row) => employees.push({ ...workingEmployee(person, nextId(employees, 'wo_employee_id')), ...clock });
  // Without clock fields this person has not begun, while the next one has a start time and hours.
  add(tina, {});
  add(anna, { wo_worked_time: now(0, '06:10:00'), wo_worked_hour: '01:45' });
  const modified = Object.assign(pick(workOrders, 'wo_id', 1036), { wo_type_id: 6 });
  const [wo_valid1_by, wo_valid1_time] = [label(rosa, 'employee_'), now(-1, '15:20:00')];
  // Only the fields of level 1 are filled, which leaves the other levels open.
  Object.assign(modified.wo_freefields, { wo_valid1_by, wo_valid1_time, wo_valid1_remarks: 'Gate closes again.' });
}

export default (factory: Before) => {
  makeGuarded(factory);
  makeCrew(factory);
  makeRound(factory);
  makeOutsourced(factory);
  return {};
};
