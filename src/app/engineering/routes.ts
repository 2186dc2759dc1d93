/*
 * Gathers the routes of the engineering area into one guarded list: the lists, the pages of each
 * record kind, the parts of a project and a dialog with its own address. A kind that passes no
 * page gets the default one of recordRoutes.
 */
import { dialogAddress } from '../shared/page/dialog-address';
import { guarded } from '../shared/page/guarded';
import { recordRoutes } from '../shared/records/record-kind';
import { lists } from './lists';
import { projects } from './projects/projects';
import { errorMessages } from './records/error-messages';
import { planGroups } from './records/plan-groups';
import { plans } from './records/plans';
import { taskGroups } from './records/task-groups';
import { tasks } from './records/tasks';

/**
 * Pages are given as import functions, so their code loads when the route is first opened.
 */
export default guarded([
  ...lists,
  ...recordRoutes(errorMessages),
  ...recordRoutes(tasks),
  ...recordRoutes(taskGroups),
  ...recordRoutes(plans, () => import('./plans/plan.page')),
  ...recordRoutes(planGroups, () => import('./plans/plan-group.page')),
  ...recordRoutes(projects, () => import('./projects/project.page')),
  { path: 'projects/:id/costs/:asset', above: 'engineering/projects/:id', loadComponent: () => import('./projects/project-part.page') },
  {
    path: 'projects/:id/documents/:release',
    above: 'engineering/projects/:id',
    // The same page as for costs; the addresses differ in their last parameter, release here and
    // asset there.
    loadComponent: () => import('./projects/project-part.page'),
  },
  { path: 'documents-list', loadComponent: () => import('./documents-list.page') },
  dialogAddress('tasks-family', ({ pickers }) => pickers.taskFamily()),
]);
