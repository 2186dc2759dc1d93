import { Injectable, inject } from '@angular/core';
import { Notice } from '../../../core/failure';
import { Id } from '../../../core/id';
import { TimeService } from '../../../core/time.service';
import { Change } from '../../../services/offline/sync-workorder.service';
import { TaskResult, TaskResultCode, WorkOrderTask } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import { isEmpty } from '../../../shared/values';
import { WorkOrderStore } from '../work-order-store';
import { placeOf } from './task-rules';

const SAVED = 'DIALOG.SUCCESSFULLY_SAVED';

/** Keeps what was done on tasks, and sends it: nobody waits for the server. */
@Injectable({ providedIn: 'root' })
export class TaskRecorder {
  private time = inject(TimeService);
  private woService = inject(WorkOrderService);

  /** Result and remark go together: unless one is typed, that of the task goes along, as a colleague may have left it by now. */
  record(store: WorkOrderStore, task: WorkOrderTask, code: TaskResultCode, typed?: string) {
    const call = async () => {
      if (typed === undefined && task.wo_task_remark) await store.page.reload({ ifAnswered: true });
      const { wo_task_remark } = this.newest(store, task);
      const result = { wo_task_remark: typed ?? (wo_task_remark || undefined), task_result_code: code };
      return this.woService.feedbackTask(store.wo_id, task.wo_task_id!, result);
    };
    return store.keep([changeOf(store, task, code, typed)], SAVED, call);
  }

  /** Changes the remark. The result goes along, as colleagues may have given one by now. */
  async recordRemark(store: WorkOrderStore, task: WorkOrderTask, remark: string) {
    await store.page.reload({ ifAnswered: true });
    return this.record(store, task, this.newest(store, task).task_result_code, remark);
  }
  /** The task as it was read last. */
  private newest({ data }: WorkOrderStore, task: WorkOrderTask): WorkOrderTask {
    return placeOf(data.item, data.tasks, task.wo_task_id!)?.task ?? task;
  }

  /** The tasks of an asset without a result, in whatever group they stand. */
  openTasks(store: WorkOrderStore, asset_id: Id | null): WorkOrderTask[] {
    const groups = store.data.tasks.filter((group) => String(group.asset_id) === String(asset_id));
    return groups.flatMap(({ rows }) => rows).filter((row) => !row.task_result_code);
  }
  /** The asset isn't available: so all its open tasks get that result, and the remark, unless they have one of their own. */
  async recordNotAvailable(store: WorkOrderStore, asset_id: Id | null, task: WorkOrderTask, remark: string) {
    await store.page.reload({ ifAnswered: true }); // colleagues may have done some of them by now
    const hasOwn = (row: WorkOrderTask) => !isEmpty(row.wo_task_remark) && row.wo_task_id !== task.wo_task_id;
    const open = this.openTasks(store, asset_id);
    if (!open.length) throw new Notice('DIALOG.LOOK_AGAIN');
    const changes = open.map((row) => changeOf(store, row, TaskResult.notAvailable, hasOwn(row) ? undefined : remark));
    const result = { wo_task_remark: remark, task_result_code: TaskResult.notAvailable, asset_id };
    const call = () => this.woService.setEqpNotAvailable(store.wo_id, result);
    await store.keep(changes, SAVED, open.some(hasOwn) ? undefined : call); // the call gives all tasks one remark
  }

  recordReading(store: WorkOrderStore, task: WorkOrderTask, value: number) {
    const { parameter_code: parameter, task_name: name } = task;
    const wo_task_id = task.wo_task_id!;
    const time = this.time.now();
    const call = () => this.woService.saveTaskReading(parameter, value, wo_task_id, time);
    return store.keep([{ kind: 'reading', wo_id: store.wo_id, wo_task_id, name, value, parameter, time }], SAVED, call);
  }
}

const changeOf = (store: WorkOrderStore, task: WorkOrderTask, code: TaskResultCode, remark?: string): Change => ({
  kind: 'task',
  wo_id: store.wo_id,
  wo_task_id: task.wo_task_id!,
  name: task.task_name,
  remark,
  code,
});
