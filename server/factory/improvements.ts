/*
 * Makes improvements and incidents as work orders in different stages, and the defects that an
 * incident can name as its cause. Short drafts give status, day, asset and name; `make` derives
 * the times, people and clock entries from them, so that these fit the status. A few records then
 * get extra details by their place in the list. The work orders are pushed into the existing list,
 * and only the defects are returned as something new.
 */
import { label, now, pick, Row } from '../rows';
import type { Person } from './people';
import { blankWorkOrder, workingEmployee } from './work-orders';

/** Status, day on which it is planned, asset, name. */
type Draft = [status: number, day: number, asset: string, name: string];

/**
 * The place decides the id, the people and the description, and place 5 gets a spare part below,
 * so new drafts are best added at the end. Days count from today, negative ones lie in the past.
 */
const IMPROVEMENTS: Draft[] = [
  [0, 0, 'L2-FIL', 'Clean the filler with a second hose'],
  [0, 0, 'L3-FIL', 'Move the label store next to the line'],
  [1, 0, 'L2-FIL', 'Turn the control panel towards the operator, so that nobody has to climb over the conveyor to see the fill level'],
  [1, 0, 'P 101', 'Drip tray below the pump'],
  [3, -2, 'CMP/01', 'Colour marks on the pressure gauges'],
  [3, 0, 'L1-CV1', 'Softer start of the conveyor'],
  [3, 4, 'TRF-1', 'Light above the switch cabinet'],
  [4, -6, 'L3-FIL', 'Second emergency stop'],
  [5, -1, 'L2-FIL', 'Shorter way for empty pallets'],
  [5, 0, 'CT-1', 'Quieter fan'],
  [6, -3, 'P 101', 'Quick coupling for the suction hose'],
  [6, -1, 'L3-FIL', 'Tool board at the filler'],
  [7, -9, 'CMP/01', 'Warm air for the hall'],
];
/**
 * Places 3 and 4 are picked out below for their answers about the cause.
 */
const INCIDENTS: Draft[] = [
  [0, 0, 'L2-FIL', 'Bottles with too little in them'],
  [0, 3, 'L3-FIL', 'Labels stick out at the edge'],
  [4, -5, 'P 101', 'Smell of solvent near the pump'],
  [
    5,
    -1,
    'L2-FIL',
    'Glass splinters found behind the filler although the guard was closed and every sensor had been tested on the same morning',
  ],
  [5, 0, 'L1-CV2', 'Pallet fell from the conveyor'],
  [6, -2, 'CMP/01', 'Oil in the compressed air'],
  [7, -8, 'CT-1', 'Cooling water too warm'],
];
const FAULTS = ['Underfilled', 'Crooked label', 'Leaking cap', 'Scratched glass', 'Wrong date', 'Foreign body', 'Dented can'];
/**
 * Takes turns with the plain text below: one has markup, the other a line break, `<` aside, and an
 * ampersand that has to show as it is.
 */
const FORMATTED = '<p>Each shift loses <strong>ten minutes</strong>:</p><ul><li>fetch the hose</li><li>bring it back</li></ul>';
const PLAIN = 'Seen by the early shift.\nWeight below 490 g & falling.';

type Before = Record<'assets' | 'spareParts' | 'workOrders', Row[]> & { people: Person[] };

/** Improvements and incidents stand among the work orders, and look for causes among the defects. */
export default ({ assets, people, spareParts, workOrders }: Before) => {
  const [rosa, martin, tina, , tom] = people;
  /** Two pages of them. */
  const defects: Row[] = Array.from({ length: 38 }, (_, i) => ({
    id: i + 1,
    label: `DEF-${String(i + 1).padStart(3, '0')} ${FAULTS[i % FAULTS.length]}`,
    status: i % 12 === 5 ? 5 : 6,
  }));

  // Takes the first id and the fields of the kind, and returns the function that `map` calls with
  // draft and index.
  const make =
    (first: number, kind: Row) =>
    ([wo_status, day, code, wo_name]: Draft, i: number): Row => {
      const wo_id = first + i;
      // The two swap places, so nobody works on what they have reported themselves.
      const [creator, worker] = i % 2 ? [tina, tom] : [tom, tina];
      const asset = pick(assets, 'asset_code', code);
      // An incident has a responsible person, a schedule and a worker from the start, an
      // improvement only from status 3 on.
      const isPlanned = wo_status > 2 || kind.ur === 250;
      const isStarted = wo_status > 3;
      const isOver = wo_status > 5;
      // Work that began today and still goes on started half an hour ago (1/48 of a day), so that
      // its start isn't in the future when the program runs early in the morning. Otherwise it
      // began at 08:10 on the planned day.
      const start = isOver || day ? now(day, '08:10:00') : now(-1 / 48);
      // 08:10 to the finish at 09:30 makes the 01:20. While work goes on the hours are null, and
      // before it starts the values of `workingEmployee` stay.
      const clock = isStarted ? { wo_worked_time: start, wo_worked_hour: isOver ? '01:20' : null } : {};
      // The blank comes first, then the kind, then the values of the draft; later ones win.
      return {
        ...blankWorkOrder(),
        ...kind,
        wo_id,
        wo_name,
        wo_status,
        wo_asset_id: asset.asset_id,
        wo_priority_id: 2,
        wo_speciality_id: 3,
        wo_description: i % 2 ? PLAIN : FORMATTED,
        wo_creator_id: creator.employee_id,
        wo_creation_time: now(day - 3, '07:30:00'),
        wo_failure_time: kind.ur === 250 ? '' : now(day - 3, '07:20:00'),
        wo_responsible_id: isPlanned ? (i % 3 ? martin : tom).employee_id : null,
        wo_schedule_time: isPlanned ? now(day, '08:00:00') : '',
        wo_target_time: isPlanned ? now(day + 1, '16:00:00') : '',
        wo_start_time: isStarted ? start : '',
        wo_finish_time: isOver ? now(day, '09:30:00') : null,
        wo_finisher_id: isOver ? worker.employee_id : null,
        ...(wo_status === 7
          ? { wo_confirmation: 3, wo_confirmor: label(rosa, 'employee_'), wo_confirmation_time: now(day + 1, '10:00:00') }
          : {}),
        employees: isPlanned ? [{ ...workingEmployee(worker, 1), ...clock }] : [],
        history: [],
      };
    };
  // Thirteen drafts take the ids 701 to 713. The incidents start at 751, so there is room for
  // fifty improvements before the ids meet.
  const improvements = IMPROVEMENTS.map(make(701, { ur: 248, wo_type_id: 7 }));
  const incidents = INCIDENTS.map(make(751, { ur: 250, wo_type_id: 10, defect_id: null, wo_ff_10: '' }));

  // Planned but not issued yet, hence the null; it goes to improvement 706, which has status 3.
  const { sp_id, sp_code, sp_name, sp_unit } = spareParts[0];
  const planned = { sp_id, sp: `${sp_code} ${sp_name}`, sp_unit, wo_sp_planned_quantity: 2, total_issue_qty: null };
  improvements[5].sp = [{ ...planned, wo_spare_part_id: 701 }];

  // The cause is defect 7, `DEF-007 Dented can`. The incident after it has the other answer and
  // keeps its `defect_id` of null.
  Object.assign(incidents[3], { wo_ff_10: '是', defect_id: 6 + 1 });
  incidents[4].wo_ff_10 = '不';
  incidents[3].cooperations = [martin, tina].map((person, i) => ({
    id: i + 1,
    responsible: label(person, 'employee_'),
    responsible_id: person.employee_id,
    description: ['Keep the bottles of the whole shift.', ''][i],
  }));

  // Has to change the list itself: the factory and the areas added later read this same array.
  workOrders.push(...improvements, ...incidents);
  return { defects };
};
