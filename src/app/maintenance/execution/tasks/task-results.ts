import { Injectable, inject } from '@angular/core';
import { Notice } from '../../../core/failure';
import { Id } from '../../../core/id';
import { TimeService } from '../../../core/time.service';
import { Change } from '../../../services/offline/sync-workorder.service';
import { TaskResultCode, WorkOrderTask } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import { asText, isEmpty } from '../../../shared/values';
import { WorkOrderStore } from '../work-order-store';
import { placeOf } from './task-rules';

const SAVED = 'DIALOG.SUCCESSFULLY_SAVED';

/** Sends what was done on tasks, or keeps it on the phone: then there is no reply. */
@Injectable({ providedIn: 'root' })
export class TaskResults {
  private time = inject(TimeService);
  private woService = inject(WorkOrderService);

  /**
   * Unless a remark is typed, that of the task stays, whoever has written it: one that is known goes along as it is now, but never
   * waits on the phone, and where there was none, none is sent. So a mere tap on a task doesn't wait for a reading.
   */
  async record(store: WorkOrderStore, task: WorkOrderTask, code: TaskResultCode, typed?: string) {
    if (typed !== undefined) await this.mustStand(store, task);
    else if (task.wo_task_remark) await store.mustBeOpen();
    if (![task.task_result_code, code].includes(this.now(store, task).task_result_code)) throw new Notice('DIALOG.LOOK_AGAIN');
    return this.send(store, task, code, typed, this.now(store, task).wo_task_remark || undefined);
  }
  /** Changes the remark; the result stays as it is by now. */
  async note(store: WorkOrderStore, task: WorkOrderTask, remark: string) {
    await this.mustStand(store, task);
    return this.send(store, task, this.now(store, task).task_result_code, remark);
  }
  /** Nobody writes over a remark that he has not seen. */
  private async mustStand(store: WorkOrderStore, task: WorkOrderTask) {
    await store.mustBeOpen();
    if (asText(this.now(store, task).wo_task_remark) !== asText(task.wo_task_remark)) throw new Notice('DIALOG.LOOK_AGAIN');
  }
  private now({ data }: WorkOrderStore, task: WorkOrderTask): WorkOrderTask {
    return placeOf(data.item, data.tasks, task.wo_task_id!)?.task ?? task;
  }
  private send(store: WorkOrderStore, task: WorkOrderTask, code: TaskResultCode, typed?: string, known?: string) {
    const result = { wo_task_remark: typed ?? known, task_result_code: code };
    const call = () => this.woService.feedbackTask(store.wo_id, task.wo_task_id!, result);
    return store.send(call, [changeOf(store, task, code, typed)], SAVED);
  }

  /** The tasks of an asset without a result, in whatever group they stand. */
  openTasks(store: WorkOrderStore, asset_id: Id | null): WorkOrderTask[] {
    const groups = store.data.tasks.filter((group) => String(group.asset_id) === String(asset_id));
    return groups.flatMap(({ rows }) => rows).filter((row) => !row.task_result_code);
  }
  /**
   * The asset is not available: that is the result of all its open tasks. One call gives them one remark, that of `task` as the
   * user sees it, or has typed it: those that have another one go before it, one by one.
   */
  async recordAsset(store: WorkOrderStore, asset_id: Id | null, task: WorkOrderTask, remark: string) {
    const isTyped = asText(remark) !== asText(task.wo_task_remark);
    await (isTyped ? this.mustStand(store, task) : store.mustBeOpen());
    const isSeen = (row: WorkOrderTask) => row.wo_task_id === task.wo_task_id && asText(row.wo_task_remark) === asText(task.wo_task_remark);
    const hasOwn = (row: WorkOrderTask) => !isEmpty(row.wo_task_remark) && !isSeen(row);
    const given = (row: WorkOrderTask) => (row.wo_task_id === task.wo_task_id && isTyped ? remark : remark || undefined);
    const open = this.openTasks(store, asset_id);
    await Promise.all(open.filter(hasOwn).map((row) => this.send(store, row, 4, undefined, row.wo_task_remark)));
    const others = open.filter((row) => !hasOwn(row));
    if (!others.length) return;
    const result = { wo_task_remark: remark, task_result_code: 4 as const, asset_id };
    const call = () => this.woService.setEqpNotAvailable(store.wo_id, result);
    await store.send(
      call,
      others.map((row) => changeOf(store, row, 4, given(row))),
      SAVED,
    );
  }

  read(store: WorkOrderStore, task: WorkOrderTask, value: number) {
    const { parameter_code: parameter, task_name: name } = task;
    const wo_task_id = task.wo_task_id!;
    const call = () => this.woService.saveTaskReading(parameter, value, wo_task_id, this.time.now());
    return store.send(call, [{ kind: 'reading', wo_id: store.wo_id, wo_task_id, name, value, parameter }], SAVED);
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
