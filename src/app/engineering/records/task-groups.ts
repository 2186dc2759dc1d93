import { Injectable } from '@angular/core';
import type { Id } from '../../core/id';
import { url } from '../../services/api';
import { Pickers } from '../../shared/pickers/pickers';
import { GroupService } from './group.service';
import type { RecordKind } from './record-kind';
import { TasksService } from './tasks';
import { rights } from '../rights';

class TaskGroup {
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
export class TgService extends GroupService<TaskGroup, TaskGroupTile> {
  protected path = url`engineering/tasks_groups`;
}

export const taskGroups: RecordKind<TaskGroup> = {
  title: 'MENU.TASK_GROUP',
  path: 'tasks-group',
  form: 'tasks-group-create',
  right: rights.taskGroups,
  service: TgService,
  blank: TaskGroup,
  added: ['DIALOG.SUCCESSFUL', 'DIALOG.SUCCESSFULLY_UPDATED'],
  fields: ({ task_group_id }, { pickers }) => [
    { key: 'task_group_id', label: 'TASK_P.GROUP_ID', readonly: true, hidden: task_group_id === null },
    { key: 'task_group_name', label: 'NAME', required: true },
    { key: 'asset_class', id: 'asset_class_id', label: 'TASK_P.ASSET_CLASS', pick: () => pickers.assetClass() },
  ],
  related: [
    {
      title: 'TASKS',
      rows: 'details',
      text: ({ task_name }) => task_name,
      note: ({ parameter_code, parameter_name }) => [parameter_code, parameter_name].filter(Boolean).join(' '),
      link: ({ task_id }) => ['/engineering/tasks', task_id],
      members: {
        key: 'group_details_id',
        member: 'task_id',
        pick: (injector) =>
          injector.get(Pickers).pick({
            title: 'TASKS',
            browse: (query) => injector.get(TasksService).browse({ ...query, data_type: 'select' }),
          }),
      },
    },
  ],
};
