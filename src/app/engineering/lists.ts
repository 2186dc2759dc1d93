/*
 * Builds the configurations of the engineering lists, each made from a record kind by ofKind plus
 * the query, tile or filters that the list needs.
 */
import { words } from '../core/labels';
import { ofKind, recordList } from '../shared/list/record-list';
import { projects } from './projects/projects';
import { errorMessages } from './records/error-messages';
import { planGroups } from './records/plan-groups';
import { plans } from './records/plans';
import { taskGroups } from './records/task-groups';
import { tasks } from './records/tasks';

const query = () => ({ data_type: 'select' });

/**
 * In each entry the spread stands first, so a key written after it, such as title or query,
 * replaces one of the same name from ofKind.
 */
export const lists = [
  recordList({ ...ofKind(errorMessages), title: 'ERROR_MESSAGE_P.LIST', query }),
  recordList({
    ...ofKind(tasks),
    query,
    tile: ({ category, details }) => ({
      notes: [
        ['TASK_P.FAMILY', category],
        ['DETAILS', details],
      ],
    }),
  }),
  recordList({ ...ofKind(taskGroups), query }),
  recordList({
    ...ofKind(plans),
    query: () => ({ data_type: '' }),
    tile: ({ asset }) => ({ notes: [asset] }),
    scanToSearch: 'DIALOG.SCAN_QR_CODE_ASSET',
  }),
  recordList({
    ...ofKind(planGroups),
    query,
    tile: ({ mp_group_id, mp_group_name }) => ({ code: mp_group_id, text: words(mp_group_id, mp_group_name) }),
  }),
  recordList({
    ...ofKind(projects),
    // The list hands in the chosen status, which goes into the query beside the descending order.
    query: (project_status) => ({ dir: 'DESC', project_status }),
    badge: 'project',
    filters: [0, 1, 5, 6, 9],
  }),
];
