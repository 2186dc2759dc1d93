/*
 * Describes task groups as data: their service, their form and the tasks they hold. The kind
 * refers to the service by class, and the form's keys match the fields of the blank group.
 */
import { Injectable, inject } from '@angular/core';
import type { Id } from '../../core/id';
import { words } from '../../core/labels';
import { url } from '../../services/api';
import { Resource } from '../../services/resource';
import { Pickers } from '../../shared/pickers/pickers';
import type { RecordKind } from '../../shared/records/record-kind';
import { TasksService } from './tasks';
import { rights } from '../rights';

class TaskGroup {
  /**
   * Null until the group is stored; the form hides the id field while it is.
   */
  task_group_id: Id | null = null;
  task_group_name = '';
  asset_class_id: Id | null = null;
  asset_class = '';
}
interface TaskGroupTile {
  id: Id;
  label: string;
}

@Injectable({ providedIn: 'root' })
export class TgService extends Resource<TaskGroup, TaskGroupTile> {
  protected path = url`engineering/tasks_groups`;
  /**
   * The same name as rows in the related list, so the two change together.
   */
  protected override recordLists = ['details'];
}

export const taskGroups: RecordKind<TaskGroup> = {
  title: 'MENU.TASK_GROUP',
  page: '/engineering/tasks-group',
  right: rights.taskGroups,
  service: TgService,
  // Makes a new object on each call, so one entry's input can't reach the next.
  blank: () => new TaskGroup(),
  // Calls inject, so it has to run in an injection context; the inner function needs none and can
  // be called again for each item.
  cards: () => {
    const pickers = inject(Pickers);
    return [
      ({ task_group_id }) => [
        { key: 'task_group_id', label: 'TASK_P.GROUP_ID', readonly: true, hidden: task_group_id === null },
        { key: 'task_group_name', label: 'NAME', required: true },
        { key: 'asset_class', id: 'asset_class_id', label: 'TASK_P.ASSET_CLASS', pick: () => pickers.assetClass() },
      ],
    ];
  },
  related: [
    {
      title: 'TASKS',
      rows: 'details',
      text: ({ task_name }) => task_name,
      notes: ({ parameter_code, parameter_name }) => [words(parameter_code, parameter_name)],
      link: ({ task_id }) => ['/engineering/tasks', task_id],
      members: {
        key: 'group_details_id',
        member: 'task_id',
        // Both injects run before anything is awaited, while the injection context still holds.
        // data_type comes after the spread, so it wins over one in the query.
        pick: () => {
          const tasks = inject(TasksService);
          return inject(Pickers).pick({ title: 'TASKS', browse: (query) => tasks.browse({ ...query, data_type: 'select' }) });
        },
      },
    },
  ],
  canCancel: true,
  added: ['DIALOG.SUCCESSFUL', 'DIALOG.SUCCESSFULLY_UPDATED'],
};
