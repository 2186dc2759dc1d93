/*
 * Adds special cases to lists that are already in the factory: plans with unusual schedules, a
 * project with documents, files, work orders and costs, and archived work that points to an error
 * message. New records are copies of the first one in their list with some fields replaced. It
 * works by changing the lists in place, so it has to run after the areas that make them.
 */
import { nextId, now, pick, Row } from '../rows';
import { picture } from './pictures';

type Rows = Record<
  'archive' | 'assets' | 'documents' | 'engineeringProjects' | 'files' | 'planGroups' | 'plans' | 'tasks' | 'workOrders',
  Row[]
>;

/** Plans of every kind, a project with all that can belong to one, and what refers to work that was done. */
export default ({ archive, assets, documents, engineeringProjects, files, planGroups, plans, tasks, workOrders }: Rows) => {
  tasks.push({ ...tasks[0], task_id: nextId(tasks, 'task_id'), task_name: 'Read the nameplate', task_details: '' });

  const [pump, standBy] = ['P 101', 'P 102'].map((code) => pick(assets, 'asset_code', code).asset_id);
  // The copy is shallow: a plan that gets no `task_ids` of its own shares the array of `plans[0]`.
  // The id is worked out before the push, so the next call already counts this plan.
  const addPlan = (mp_name: string, more: Row) => {
    const mp_id = nextId(plans, 'mp_id');
    plans.push({ ...plans[0], mp_id, mp_code: `MP P/${mp_id}`, mp_name, mp_asset_id: pump, asset_sop_after_wo: null, ...more });
    return mp_id;
  };
  // One plan for two assets with different tasks for each, one with another behaviour and unit
  // than the regular plans, and one with neither a next date nor tasks.
  const ids = [
    addPlan('Both feed pumps', { task_ids: [2, 7, 8, 9], more_tasks: [{ asset_id: standBy, task_ids: [2, 7] }] }),
    addPlan('Feed pump on demand', { mp_behavior: 'C', mp_period: 3, mp_period_unit: 'C' }),
    addPlan('Feed pump after a flood', { mp_next_date: '', task_ids: [] }),
  ];
  // The regular groups have the ids 1 to 3, so 4 is the next one free; another regular group would
  // need this number changed.
  planGroups.push({
    mp_group_id: 4,
    mp_group_name: 'Pumps',
    mp_group_location_id: null,
    schedule_time: '',
    details: ids.map((mp_id, i) => ({ mp_group_details_id: 101 + i, mp_id })),
  });
  // Place 2 is the project called `full` below.
  archive.slice(0, 3).forEach((wo) => Object.assign(wo, { wo_error_message_id: 3, wo_project_id: engineeringProjects[2].project_id }));

  // The code is repeated in `documents` of the project below, which refers to documents by code;
  // change both together.
  documents.push({
    ...documents[0],
    document_id: nextId(documents, 'document_id'),
    document_code: 'DOC P/101',
    document_name: 'Manual Feed pump',
    document_basename: 'pump.manual',
    asset_id: pump,
  });
  const [bare, , full] = engineeringProjects;
  const none = '0000-00-00';
  Object.assign(bare, { project_start_date: none, project_planned_end_date: none, project_adjusted_end_date: none });
  Object.assign(full, {
    project_name: 'Second feed pump',
    project_description: 'The stand-by pump gets a drive of its own.',
    project_feedback: '<p>Foundation <b>dry</b>.</p>',
    documents: ['DOC P/101', 'DOC-001'],
  });
  // Four work orders for four costs: with a fraction, zero, unknown and whole.
  workOrders
    .filter(({ wo_status }) => wo_status < 8)
    .slice(0, 4)
    .forEach((wo, i) => Object.assign(wo, { wo_project_id: full.project_id, wo_external_cost: [120.1, 0, null, 80][i] }));
  // Files of a project belong to its code, whereas those of a work order go by its id.
  const owner = full.project_code;
  for (const [name, ext] of [
    ['foundation.jpg', 'jpg'],
    ['offer.xlsx', 'xlsx'],
  ])
    files.push({
      id: nextId(files, 'id'),
      kind: 'projects',
      owner,
      name,
      ext,
      base64: ext === 'jpg' ? picture('pump').address : '',
      time: now(-3),
    });
  // Nothing new for the factory to take in; the changes are already in its lists.
  return {};
};
