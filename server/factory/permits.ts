/*
 * Makes an archive of former work orders, and permits for open orders as well as for one archived
 * one. A permit starts blank from newPermit, with one entry in details for each level of its type;
 * assign then names who decides on a level, and decide adds a signature and moves the permit on.
 * The examples go through these three functions in that order, and extra fields are laid over the
 * result. The archive has to exist before the last permit, which belongs to its newest order.
 */
import { label, now, pick, Row } from '../rows';
import { NATURE } from './assets';
import type { Person } from './people';
import { blankWorkOrder, FAILURES, makeTaskRows, workingEmployee } from './work-orders';

/** What a level asks: kind, "!" when it must be answered, question, and what can be chosen. */
const QUESTIONS: string[][] = [
  [
    'text!|Who watches the place until the work is done, and for two hours afterwards?',
    'date_time!|Valid until',
    'checkbox!|Measures taken before anybody enters or lights a flame|Main switch locked,Area fenced off,Extinguisher at hand,Neighbours told',
    'select|Anything that burns within ten metres|Nothing,Removed,Covered',
    'employee|Fire watch',
    'text|Remarks on the place',
  ],
  ['select!|Protective equipment|Complete,Incomplete', 'text|Gas measured where'],
  [],
];

/** A permit as it is when it has just been made: nobody signs it yet, and nothing is answered. */
export const newPermit = (permit_id: number, type: Row): Row => ({
  permit_id,
  wp_id: type.wp_id,
  permit_status: 0,
  permit_wp_next_sequence: 1,
  details: Array.from({ length: type.wp_level }, (_, i): Row => {
    const lines = (QUESTIONS[i] ?? []).map((question, k) => {
      // The text 'select!|Protective equipment|Complete,Incomplete' gives the type select,
      // required 1 and the options 1 Complete and 2 Incomplete. Without a third part the line gets
      // an empty list of options.
      const [kind, line_name, options = ''] = question.split('|');
      // The id is built from permit, level and place: the second question on level 2 of permit 3
      // is 300 + 10 + 1 = 311. It stays unique while a level has at most ten questions and a
      // permit at most ten levels.
      return {
        line_permit_id: permit_id * 100 + i * 10 + k,
        line_name,
        line_type: kind.replace('!', ''),
        line_sequence: i + 1,
        line_is_required: kind.endsWith('!') ? 1 : 0,
        line_result: null,
        line_options: options ? options.split(',').map((line_option_name, n) => ({ line_option_id: n + 1, line_option_name })) : [],
      };
    });
    const valids = (type.valid ?? []).filter((v: Row) => v.wp_valid_sequence === i + 1).map((v: Row) => v.wp_valid_role);
    // A level without questions has no lines key at all, so readers must allow for that, as
    // makePermits does with ?? [].
    return { level: i + 1, valids, validators: [], signatures: [], ...(lines.length ? { lines } : {}) };
  }),
});

/**
 * Levels count from 1 and must exist in details. The new id is one above the highest in the whole
 * permit, with permit_id * 100 as the floor, so permit 3 starts at 301 when no level has a
 * validator yet.
 */
export const assign = (permit: Row, level: number, person: Row) =>
  permit.details[level - 1].validators.push({
    validator_id: 1 + Math.max(permit.permit_id * 100, ...permit.details.flatMap((d: Row) => d.validators.map((v: Row) => v.validator_id))),
    validator_employee_id: person.employee_id,
    employee_name: label(person, 'employee_'),
  });

/** What a level's validator has decided: 6 accepted, 9 declined, 2 returned. The server alone moves status and level. */
export function decide(
  permit: Row,
  { employee_id, employee_name }: Row,
  signature_result: number,
  signature_remarks: string,
  time: string,
) {
  // The caller does not choose the level: it is the one that the permit waits at, counted from 1.
  const { signatures } = permit.details[permit.permit_wp_next_sequence - 1];
  // The id counts the signatures of all levels before this one is pushed: with one already there,
  // permit 7 gets 702.
  const signature = {
    signature_id: permit.permit_id * 100 + permit.details.flatMap((level: Row) => level.signatures).length + 1,
    signature_result,
    signature_done_by: employee_name,
    signature_employee_id: employee_id,
    signature_time: time,
    signature_remarks,
  };
  signatures.push(signature);
  const isLast = permit.permit_wp_next_sequence === permit.details.length;
  // Anything but 6 becomes the status and leaves the level where it is. A 6 ends the permit on its
  // last level; before that it sets status 5 and goes up one level. Decisions 6 and then 2 on a
  // permit of two levels give status 5 at level 2, then status 2, still at level 2.
  if (signature_result !== 6) permit.permit_status = signature_result;
  else if (isLast) permit.permit_status = 6;
  else Object.assign(permit, { permit_status: 5, permit_wp_next_sequence: permit.permit_wp_next_sequence + 1 });
  return signature;
}

const ANSWERS: Row = {
  text: 'Rosa Blum, at the lower hatch',
  date_time: now(1).slice(0, 10),
  checkbox: [3, 1],
  select: 'Removed',
  employee: 'E008 Anna Roth',
};

type Before = Record<'assets' | 'tasks' | 'plans' | 'spareParts' | 'workOrders' | 'permitTypes', Row[]> & { people: Person[] };

/** Permits for work that is not done yet, in every state between the first word and the last signature. */
function makePermits({ people, workOrders, permitTypes }: Before): Row[] {
  const [rosa, martin, tina, , tom] = people;
  // The second filter counts within the open orders and takes indexes 3, 15, 27, 39 and so on. The
  // examples use places 0 to 3, so at least forty orders below status 6 are needed.
  const places = workOrders.filter((wo) => wo.wo_status < 6).filter((_, i) => i % 12 === 3);
  // Crew and decisions both go by level, the first entry being level 1. Fewer decisions than crew
  // leave the permit waiting; more would fail, since each decision is signed by crew[level].
  const examples: [place: number, type: string, crew: Person[], decisions: number[], more?: Row][] = [
    [0, 'HGT', [tina], []], // nobody on its second level
    [1, 'ELE', [tina, martin, tom], [6], { permit_ff_1: 12 }],
    [2, 'HOT', [martin], [], { permit_creator_id: rosa.employee_id }], // she may not write
    [3, 'CON', [martin], [6], { permit_ff_1: 0, permit_ff_2: 'Argon' }],
    [0, 'LOT', [tina, martin], [], { permit_status: 5 }],
    [0, 'HGT', [tom, tina], [], { permit_status: 5 }],
    [1, 'LOT', [tom, tina], [6, 2]],
    [1, 'ELE', [tom], [9]],
  ];
  return examples.map(([place, code, crew, decisions, more], i) => {
    const { wo_id, wo_creation_time: permit_creation_time } = places[place];
    const permit = newPermit(i + 1, pick(permitTypes, 'wp_code', code));
    Object.assign(permit, { wo_id, permit_creation_time, permit_creator_id: martin.employee_id });
    crew.forEach((person, level) => assign(permit, level + 1, person));
    // Only levels with a decision get their lines answered; the later ones keep null. The first
    // level is signed at 07:10 and the second at 08:10.
    decisions.forEach((result, level) => {
      for (const line of permit.details[level].lines ?? []) line.line_result = ANSWERS[line.line_type];
      decide(permit, crew[level], result, result === 6 ? '' : 'The lock is missing on the second switch.', now(-1, `0${7 + level}:10:00`));
    });
    // Applied last, so a status or creator in more wins over what was set before.
    return Object.assign(permit, more);
  });
}

const COUNT = 45;

/** Work of former years; the newest ones show all that an archive can hold. */
function makeArchive({ assets, people, tasks, plans, spareParts }: Before): Row[] {
  const [rosa, martin, tina, , tom] = people;
  const machines = assets.filter((asset) => asset.asset_nature === NATURE.physical);
  // Orders 900 to 944, three days apart, from day -400 to day -268. Every third one, from the
  // second on, takes its name and asset from a plan; the others walk through the physical machines
  // in steps of five. One in seven has status 9, and with it neither a finish time nor employees.
  const archive = Array.from({ length: COUNT }, (_, i): Row => {
    const wo_id = 900 + i;
    const day = -400 + i * 3;
    const plan = i % 3 === 1 ? plans[i % plans.length] : undefined;
    const asset = plan ? pick(assets, 'asset_id', plan.mp_asset_id) : machines[(i * 5) % machines.length];
    const wo_status = i % 7 === 2 ? 9 : 8;
    const worker = { ...workingEmployee(i % 2 ? tom : tina, 1), wo_allocated_time: now(day, '08:00:00'), wo_allocated_hour: '02:00' };
    return {
      ...blankWorkOrder(),
      wo_id,
      wo_name: plan ? plan.mp_name : `${asset.asset_name} ${FAILURES[i % FAILURES.length]}`,
      wo_status,
      wo_asset_id: asset.asset_id,
      wo_type_id: plan?.mp_type_id ?? (i % 10 === 6 ? 7 : 1),
      wo_priority_id: 1 + (i % 4),
      wo_speciality_id: 1 + (i % 5),
      wo_responsible_id: martin.employee_id,
      wo_creator_id: rosa.employee_id,
      wo_creation_time: now(day - 2, '07:40:00'),
      wo_schedule_time: now(day, '08:00:00'),
      wo_target_time: now(day, '12:00:00'),
      wo_finish_time: wo_status === 8 ? now(day, '09:45:00') : null,
      mp_id: plan?.mp_id ?? null,
      employees: wo_status === 8 ? [{ ...worker, wo_worked_time: now(day, '08:15:00'), wo_worked_hour: '01:30' }] : [],
      history: [{ field: 'wo_status', value: wo_status, user: martin.employee_name, time: now(day + 1, '16:05:00') }],
    };
  }).reverse();

  // After the reverse the newest come first: full is 944, bare 943 and plain 942. They are changed
  // in place, so archive holds the results.
  const [full, bare, plain] = archive;
  const group = (first: number, code: string, ids: number[], results: number[]) => {
    const asset = pick(assets, 'asset_code', code);
    const rows = makeTaskRows(first, tasks, ids).map((row, i) => ({ ...row, task_result_code: results[i], wo_task_man_scan: i }));
    // The second row gets the reading and a remark with angle brackets in it, so a group needs at
    // least two tasks.
    Object.assign(rows[1], { parameter: 'L1-FIL-1 Temperature', reading: 61.5, wo_task_remark: 'A little <warmer> than last time' });
    return { asset_id: asset.asset_id, asset: label(asset, 'asset_'), rows };
  };
  // The level becomes part of each key: level 2 gives wo_valid2_by, wo_valid2_time and
  // wo_valid2_remarks.
  const valid = (level: number, person: Person, remarks: string) => ({
    [`wo_valid${level}_by`]: label(person, 'employee_'),
    [`wo_valid${level}_time`]: now(-260, '14:20:00'),
    [`wo_valid${level}_remarks`]: remarks,
  });
  // Status, finish time and employees must be set again here: 44 % 7 is 2, so the loop made this
  // order one of status 9.
  Object.assign(full, {
    wo_status: 8,
    wo_type_id: 1,
    wo_finish_time: now(-265, '16:30:00'),
    wo_failure_time: now(-267, '05:50:00'),
    wo_description: '<p>Drips at <b>valve 12</b>, more when the line runs fast.</p>',
    wo_feedback: [{ feedback: 'Seal replaced.' }, { feedback: 'Ran <b>two hours</b> without a drop.' }],
    wo_failure_mode_id: 2,
    wo_failure_mechanism_subdivision_id: 1,
    wo_failure_cause_subdivision_id: 2,
    wo_maintenance_activity_id: 1,
    wo_downtime: 5400,
    wo_prod_losses: 2700,
    tasks: [group(9001, 'L1-FIL', [1, 9, 7], [1, 2, 3]), group(9011, 'P 101', [2, 13], [4, 0])],
    employees: [tina, tom].map((person, i) => ({
      ...workingEmployee(person, i + 1),
      wo_allocated_time: now(-265, '13:00:00'),
      wo_allocated_hour: '03:00',
      wo_worked_time: i ? null : now(-265, '13:10:00'),
      wo_worked_hour: i ? null : '07:45',
    })),
    sp: [
      {
        sp: label(spareParts[2], 'sp_'),
        sp_code: spareParts[2].sp_code,
        sp_name: spareParts[2].sp_name,
        wo_sp_planned_quantity: 2,
        wo_sp_cond_safe: 0,
        wo_sp_cond_ok: 1,
        wo_sp_cond_unfit: 1,
        wo_logistic_delay_start: now(-266, '08:00:00'),
        wo_logistic_delay_end: now(-265, '12:30:00'),
      },
    ],
    wo_freefields: {
      ...valid(2, martin, 'Looks good'),
      ...valid(4, rosa, ''),
      wo_failure_mode_comment: 'Only on this valve',
      wo_ff_1: 'Early',
      wo_ff_2: 3,
      wo_ff_3: 'Tina',
    },
  });
  Object.assign(bare, { wo_status: 9, employees: [], wo_freefields: null, wo_schedule_time: '', wo_target_time: '', wo_finish_time: null });
  Object.assign(plain, { wo_freefields: null });
  return archive;
}

export default (factory: Before) => {
  const archive = makeArchive(factory);
  const permits = makePermits(factory);
  const type = pick(factory.permitTypes, 'wp_code', 'CON');
  // The examples took the ids 1 to 8, so this one is 9. It is signed below at the schedule time of
  // the newest order, which makeArchive leaves filled there but empties on the next.
  const signed = { ...newPermit(permits.length + 1, type), wo_id: archive[0].wo_id, permit_creation_time: archive[0].wo_creation_time };
  assign(signed, 1, factory.people[1]);
  decide(signed, factory.people[1], 6, '', archive[0].wo_schedule_time);
  return { archive, permits: [...permits, { ...signed, permit_creator_id: 2 }] };
};
