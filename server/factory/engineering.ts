/*
 * Makes the regular maintenance data: tasks, plans, groups of both, documents, error messages and
 * projects. Values are derived from the place in the list, so each run gives the same records
 * apart from the dates, which count from today. Tasks come first because plans take their ids from
 * them, while the groups name task and plan ids as plain numbers and rely on the numbering
 * starting at 1. Plans and documents are made for the assets handed in.
 */
import { now, Row } from '../rows';
import { NATURE } from './assets';

/**
 * Split at the commas, so a name can't contain one. The place gives the id: a task put in the
 * middle would shift the ids that the groups refer to.
 */
const TASKS =
  'Check oil level,Lubricate bearings,Clean guide rails,Check belt tension,Check emergency stop,Replace air filter,Check for leaks,Tighten screws,Measure temperature,Check guard switches,' +
  'Clean sensors,Check chain wear,Drain condensate,Check cable ducts,Test safety valve,Calibrate level probe';

/**
 * Only each third task has an asset class, and as `i` is then a multiple of 3, `1 + (i % 6)` gives
 * just 1 or 4. The six free fields are filled with empty strings first; the ones with a text have
 * to follow, or they would be wiped out.
 */
const makeTasks = (): Row[] =>
  TASKS.split(',').map((task_name, i) => ({
    task_id: i + 1,
    task_code: `T-${101 + i}`,
    task_name,
    task_family_id: 1 + (i % 5),
    task_asset_class_id: i % 3 ? null : 1 + (i % 6),
    task_details: i % 2 ? '' : 'Machine stopped and locked out.',
    task_description: '',
    ...Object.fromEntries([1, 2, 3, 4, 5, 6].map((n) => [`task_ff_${n}`, ''])),
    task_ff_1: 'Even and clean',
    task_ff_3: i % 4 ? 'Hand lamp' : '',
    task_ff_4: 'Seen',
  }));

/**
 * The third one, with id 3, has a formatted description and is also the one that the archived work
 * orders in the engineering examples point to.
 */
const makeErrorMessages = (): Row[] =>
  [
    'E01 No bottles at infeed',
    'E02 Guard open',
    'E03 Motor overload',
    'E04 Air pressure low',
    'E05 Label roll empty',
    'E06 Temperature too high',
    'E07 Level sensor fault',
    'E08 Emergency stop',
  ].map((error_message, i) => ({
    error_message_id: i + 1,
    error_message,
    error_message_description: i === 2 ? '<p>The drive draws <b>more than 12 A</b>.</p><ul><li>Let it cool down</li></ul>' : '',
    error_message_creation_time: '2023-03-01 09:00:00',
    error_message_creator: 'E002 Martin Keller',
  }));

/**
 * In the same order as the names in makeDocuments, which picks both with `i % 3`; a type put in
 * between would pair wiring diagrams with the wrong code.
 */
export const DOCUMENT_TYPES = [
  { code: 'MAN', name: 'Manuals' },
  { code: 'DIA', name: 'Diagrams' },
  { code: 'CHA', name: 'Charts' },
];
/**
 * One document for each of the first 34 assets. With `i` = 4 it is number 5, `DOC-005`, a wiring
 * diagram of type `DIA` with the basename `wiring-5`.
 */
const makeDocuments = (assets: Row[]): Row[] =>
  assets.slice(0, 34).map((asset, i) => ({
    document_id: i + 1,
    document_code: `DOC-${String(i + 1).padStart(3, '0')}`,
    document_name: `${['Manual', 'Wiring diagram', 'Lubrication chart'][i % 3]} ${asset.asset_name}`,
    document_basename: `${['manual', 'wiring', 'lubrication'][i % 3]}-${i + 1}`,
    document_extension: 'pdf',
    document_type: DOCUMENT_TYPES[i % 3].code,
    document_release: 0,
    asset_id: asset.asset_id,
  }));

/**
 * Name, behaviour, period, unit and duration are parallel lists read with `i % 3`, so they have to
 * keep the same order. The next date runs from two days ago to 17 days ahead and then starts
 * again, so some plans are overdue. Four tasks are taken three apart, wrapping at the end of the
 * list: with 16 tasks, `i` = 10 gives the ids 11, 14, 1 and 4.
 */
const makePlans = (assets: Row[], tasks: Row[]): Row[] =>
  assets
    .filter((a) => a.asset_nature === NATURE.physical)
    .slice(0, 36)
    .map((asset, i) => ({
      mp_id: i + 1,
      mp_code: `MP-${String(i + 1).padStart(3, '0')}`,
      mp_name: `${['Weekly check', 'Monthly service', 'Yearly overhaul'][i % 3]} ${asset.asset_name}`,
      mp_asset_id: asset.asset_id,
      mp_type_id: i % 3 === 0 ? 4 : 3,
      mp_priority_id: 3,
      mp_speciality_id: 1 + (i % 5),
      mp_behavior: ['P', 'S', 'F'][i % 3],
      mp_period: [1, 1, 1][i % 3],
      mp_period_unit: ['W', 'M', 'Y'][i % 3],
      mp_duration: ['00:30', '02:00', '08:00'][i % 3],
      mp_preparation: null,
      mp_description: '',
      mp_template: '',
      mp_status: i % 9 === 8 ? 2 : 1,
      mp_next_date: now((i % 20) - 2).slice(0, 10),
      mp_last_finish_time: now(-7 - i),
      mp_cost_center_id: asset.asset_cost_center_id,
      mp_responsible_id: asset.asset_responsible_id,
      mp_creation_time: '2024-02-01 09:00:00',
      mp_creator: 'E002 Martin Keller',
      /** Runs before (0) or after (1) another work order on the asset; null: on its own. */
      asset_sop_after_wo: i % 12 === 3 ? 0 : i % 12 === 7 ? 1 : null,
      task_ids: [0, 1, 2, 3].map((k) => tasks[(i + k * 3) % tasks.length].task_id),
    }));

/**
 * Numbering starts at 101 in each group, so a detail id is unique only within its group. For the
 * ids 7 and 9 it gives 101 with 7 and 102 with 9.
 */
const members = (key: string, member: string, ids: number[]): Row[] => ids.map((id, i) => ({ [key]: 101 + i, [member]: id }));

/**
 * The order of the keys gives the group ids. That holds for names like these; a name that is a
 * whole number would move to the front.
 */
const makeTaskGroups = (): Row[] =>
  Object.entries({ 'Daily round': [1, 3, 5], 'Before the season': [2, 4, 6, 8], 'Pump check': [7, 9], 'New group': [] }).map(
    ([task_group_name, ids], i) => ({
      task_group_id: i + 1,
      task_group_name,
      asset_class_id: i === 2 ? 4 : null,
      details: members('group_details_id', 'task_id', ids),
    }),
  );

/**
 * The plan ids go up to 9, so there must be at least nine physical assets for makePlans to work
 * with.
 */
const makePlanGroups = (): Row[] =>
  Object.entries({ 'Monday, hall 1': [1, 2, 3, 4, 5], 'Yearly stop': [3, 6, 9], 'New group': [] }).map(([mp_group_name, ids], i) => ({
    mp_group_id: i + 1,
    mp_group_name,
    mp_group_location_id: i + 1,
    schedule_time: '',
    details: members('mp_group_details_id', 'mp_id', ids),
  }));

/** More than a page of them, in every status. */
const makeProjects = (): Row[] =>
  Array.from({ length: 34 }, (_, i): Row => {
    const date = (days: number) => now(days).slice(0, 10);
    // Goes by the place in the list, not by the id. The engineering examples pick places 0 and 2,
    // which have the statuses 0 and 5.
    const project_status = [0, 1, 5, 6, 9][i % 5];
    // Highest number first: place 0 is project 34 with `PRJ-034`. The year in the name drops by
    // one after each eight projects, from 2027 to 2023. Names can repeat, as at places 0 and 6, so
    // only id and code tell projects apart. A closure date is set just for status 6.
    return {
      project_id: 34 - i,
      project_code: `PRJ-${String(34 - i).padStart(3, '0')}`,
      project_name: `${['New drive', 'Guard rails', 'Heat recovery', 'Quieter hall', 'Second pump', 'LED lighting'][i % 6]} ${2027 - (i >> 3)}`,
      project_status,
      project_manager_id: 2,
      project_budget: String(5000 + i * 250),
      project_start_date: date(-60 - i),
      project_planned_end_date: date(30 - i),
      project_adjusted_end_date: date(45 - i),
      project_closure_date: project_status === 6 ? now(-i) : '',
      project_description: '',
      project_location_id: 1,
      project_feedback: '',
      project_creation_time: now(-70 - i),
      project_creator: 'E002 Martin Keller',
      project_ff_1: '',
    };
  });

export default ({ assets }: Record<'assets', Row[]>) => {
  // Kept in a variable because the plans need the same tasks that are returned.
  const tasks = makeTasks();
  return {
    taskGroups: makeTaskGroups(),
    planGroups: makePlanGroups(),
    engineeringProjects: makeProjects(),
    tasks,
    plans: makePlans(assets, tasks),
    documents: makeDocuments(assets),
    errorMessages: makeErrorMessages(),
  };
};
