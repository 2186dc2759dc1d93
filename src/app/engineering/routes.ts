import type { Routes } from '@angular/router';
import { dialogAddress } from '../shared/page/dialog-address';
import { guarded } from '../shared/page/guarded';
import type { EngineeringListKind } from './engineering-list.page';
import { errorMessages } from './records/error-messages';
import { planGroups } from './records/plan-groups';
import { plans } from './records/plans';
import { recordRoutes } from './records/record-kind';
import { taskGroups } from './records/task-groups';
import { tasks } from './records/tasks';
import { rights } from './rights';

const list = (path: string, type: EngineeringListKind): Routes[number] => ({
  path,
  data: { type },
  loadComponent: () => import('./engineering-list.page'),
});

export default guarded([
  list('error-message-list', 'error-messages'),
  ...recordRoutes(errorMessages),
  list('tasks-list', 'tasks'),
  ...recordRoutes(tasks),
  list('tasks-group-list', 'task-groups'),
  ...recordRoutes(taskGroups),
  list('maintenance-plans-list', 'plans'),
  ...recordRoutes(plans, () => import('./plans/plan.page')),
  list('mp-groups-list', 'plan-groups'),
  ...recordRoutes(planGroups, () => import('./plans/plan-group.page')),
  list('projects-list', 'projects'),
  { path: 'projects', above: 'engineering/projects-list', writes: rights.projects, loadComponent: () => import('./projects/project.page') },
  { path: 'projects/:id', above: 'engineering/projects-list', loadComponent: () => import('./projects/project.page') },
  { path: 'projects/:id/costs/:asset', above: 'engineering/projects/:id', loadComponent: () => import('./projects/project-part.page') },
  {
    path: 'projects/:id/documents/:release',
    above: 'engineering/projects/:id',
    loadComponent: () => import('./projects/project-part.page'),
  },
  list('documents-list', 'documents'),
  dialogAddress('tasks-family', ({ pickers }) => pickers.taskFamily()),
]);
