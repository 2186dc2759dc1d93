import { Injectable, inject } from '@angular/core';
import { Id } from '../../../core/id';
import { TimeService } from '../../../core/time.service';
import { Change } from '../../../services/offline/sync-workorder.service';
import { TaskResultCode, WorkOrderTask } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import { isEmpty } from '../../../shared/values';
import { WorkOrderStore } from '../work-order-store';

const SAVED = 'DIALOG.SUCCESSFULLY_SAVED';

/** Sends what was done on tasks, or keeps it on the phone: then there is no reply. */
@Injectable({ providedIn: 'root' })
export class TaskResults {
  private time = inject(TimeService);
  private woService = inject(WorkOrderService);

  record(store: WorkOrderStore, task: WorkOrderTask, code: TaskResultCode, remark = task.wo_task_remark) {
    const result = { wo_task_remark: remark, task_result_code: code };
    const call = () => this.woService.feedbackTask(store.wo_id, task.wo_task_id!, result);
    return store.send(call, [changeOf(task, code, remark)], SAVED);
  }

  /** The tasks of an asset without a result, in whatever group they stand. */
  openTasks(store: WorkOrderStore, asset_id: Id | null): WorkOrderTask[] {
    const groups = store.data.tasks.filter((group) => String(group.asset_id) === String(asset_id));
    return groups.flatMap(({ rows }) => rows).filter((row) => !row.task_result_code);
  }
  /**
   * The asset is not available: that is the result of all its open tasks. One call gives them one remark, that of `task`: others
   * that have a remark of their own go before it, one by one.
   */
  async recordAsset(store: WorkOrderStore, asset_id: Id | null, task: WorkOrderTask, remark: string) {
    const hasOwn = (row: WorkOrderTask) => row.wo_task_id !== task.wo_task_id && !isEmpty(row.wo_task_remark);
    const open = this.openTasks(store, asset_id);
    await Promise.all(open.filter(hasOwn).map((row) => this.record(store, row, 4)));
    const others = open.filter((row) => !hasOwn(row));
    if (!others.length) return;
    const result = { wo_task_remark: remark, task_result_code: 4 as const, asset_id };
    const call = () => this.woService.setEqpNotAvailable(store.wo_id, result);
    await store.send(
      call,
      others.map((row) => changeOf(row, 4, remark)),
      SAVED,
    );
  }

  read(store: WorkOrderStore, task: WorkOrderTask, value: number) {
    const { parameter_code: parameter, task_name: name } = task;
    const wo_task_id = task.wo_task_id!;
    const call = () => this.woService.saveTaskReading(parameter, value, wo_task_id, this.time.now());
    return store.send(call, [{ kind: 'reading', wo_task_id, name, value, parameter }], SAVED);
  }
}

const changeOf = ({ wo_task_id, task_name: name }: WorkOrderTask, code: TaskResultCode, remark: string): Change => ({
  kind: 'task',
  wo_task_id: wo_task_id!,
  name,
  remark,
  code,
});
