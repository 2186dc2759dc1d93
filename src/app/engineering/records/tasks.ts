/*
 * Describes tasks as data: the blank record, the service that reads them and the form that edits
 * them. The form joins fixed fields with the customer's free fields, whose names must match those
 * the blank task creates. Below it stand the plans and the task groups that use the task, each
 * linking to its own page.
 */
import { Injectable, inject } from '@angular/core';
import type { Id } from '../../core/id';
import { words } from '../../core/labels';
import { CallOptions, url } from '../../services/api';
import { Resource } from '../../services/resource';
import { Pickers } from '../../shared/pickers/pickers';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

/** A piece of work as plans and task groups use it. */
class EngineeringTask {
  /**
   * Lets the numbered free fields be reached by computed names while the other fields keep their
   * own types.
   */
  [freeField: `task_ff_${number}`]: string;
  task_id: Id | null = null;
  task_name = '';
  task_details = '';
  task_family_id: Id | null = null;
  task_asset_class_id: Id | null = null;
  task_family = '';
  asset_class = '';

  constructor() {
    // Creates task_ff_1 to task_ff_6 as empty texts, so a new task has these keys from the start.
    for (let i = 1; i <= 6; i++) this[`task_ff_${i}`] = '';
  }
}
export interface TaskTile {
  id: Id;
  label: string;
  category: string;
  details: string;
}

@Injectable({ providedIn: 'root' })
export class TasksService extends Resource<EngineeringTask, TaskTile> {
  protected path = url`engineering/tasks`;
  /**
   * These names return as rows in the related lists below; a renamed one has to change in both
   * places.
   */
  protected override recordLists = ['maintenance_plans', 'task_groups'];
  protected override list: CallOptions = { cache: 60 };
}

export const tasks: RecordKind<EngineeringTask> = {
  title: 'TASKS',
  page: '/engineering/tasks',
  right: rights.tasks,
  service: TasksService,
  blank: () => new EngineeringTask(),
  cards: () => {
    const pickers = inject(Pickers);
    // Only a leading mp_ is cut: mp_task_ff_1 becomes task_ff_1, and a name without it stays as it
    // is.
    const own = freeFields('eng_mp_task', { others: 'text', nameOf: (name) => name.replace(/^mp_/, '') }); // a plan's task is called so
    return [
      (task) => [
        { key: 'task_id', label: 'TASK_P.ID', readonly: true, hidden: task.task_id === null },
        { key: 'task_name', label: 'TASK_P.NAME', required: true },
        { key: 'task_family', id: 'task_family_id', label: 'TASK_P.FAMILY', required: true, pick: pickers.taskFamily },
        { key: 'asset_class', id: 'task_asset_class_id', label: 'TASK_P.ASSET_CLASS', pick: () => pickers.assetClass() },
        { key: 'task_details', label: 'DETAILS', kind: 'area' },
        ...own,
      ],
    ];
  },
  related: [
    {
      title: 'MAINTENANCE_PLANS',
      rows: 'maintenance_plans',
      text: ({ mp_code, mp_name }) => words(mp_code, mp_name),
      notes: ({ asset_code, asset_name }) => [words(asset_code, asset_name)],
      // A plan is addressed by its code, while a task group below goes by its id.
      link: ({ mp_code }) => ['/engineering/maintenance-plans', mp_code],
      folds: true,
      hidesEmpty: true,
    },
    {
      title: 'MENU.TASK_GROUP',
      rows: 'task_groups',
      text: ({ task_group_id, task_group_name }) => words(task_group_id, task_group_name),
      link: ({ task_group_id }) => ['/engineering/tasks-group', task_group_id],
      folds: true,
      hidesEmpty: true,
    },
  ],
  canCancel: true,
  added: ['DIALOG.SUCCESSFUL', 'DIALOG.SUCCESSFULLY_UPDATED'],
};
