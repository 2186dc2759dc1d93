import { words } from '../core/labels';
import { ofKind, recordList } from '../shared/list/record-list';
import { ProjectsService } from './projects/projects.service';
import { errorMessages } from './records/error-messages';
import { planGroups } from './records/plan-groups';
import { plans } from './records/plans';
import { taskGroups } from './records/task-groups';
import { tasks } from './records/tasks';
import { rights } from './rights';

const query = () => ({ data_type: 'select' });

export const lists = [
  recordList({ ...ofKind(errorMessages), title: 'ERROR_MESSAGE_P.LIST', query, tile: ({ id, label }) => ({ code: id, text: label }) }),
  recordList({
    ...ofKind(tasks),
    query,
    tile: ({ id, label, category, details }) => ({
      code: id,
      text: label,
      notes: [
        ['TASK_P.FAMILY', category],
        ['DETAILS', details],
      ],
    }),
  }),
  recordList({ ...ofKind(taskGroups), query, tile: ({ id, label }) => ({ code: id, text: label }) }),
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
    title: 'PROJECTS',
    page: '/engineering/projects',
    right: rights.projects,
    service: ProjectsService,
    query: (project_status) => ({ dir: 'DESC', project_status }),
    badge: 'project',
    filters: [0, 1, 5, 6, 9],
  }),
];
