import { Injectable, inject } from '@angular/core';
import { Notice } from '../../../core/failure';
import { Id } from '../../../core/id';
import { asText } from '../../../core/same';
import { TimeService } from '../../../core/time.service';
import { Change } from '../../../services/offline/sync-workorder.service';
import { TaskResultCode, WorkOrderTask } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import { isEmpty } from '../../../shared/values';
import { WorkOrderStore } from '../work-order-store';
import { placeOf } from './task-rules';

const SAVED = 'DIALOG.SUCCESSFULLY_SAVED';

/** Keeps what was done on tasks, and sends it: nobody waits for the server. What others have changed since is found on its way. */
@Injectable({ providedIn: 'root' })
export class TaskResults {
  private time = inject(TimeService);
  private woService = inject(WorkOrderService);
  /** Ends when the phone has the last reading. */
  stored: Promise<unknown> = Promise.resolve();

  /** Unless a remark is typed, that of the task stays. */
  async record(store: WorkOrderStore, task: WorkOrderTask, code: TaskResultCode, typed?: string) {
    if (typed !== undefined) this.mustStand(store, task);
    if (![task.task_result_code, code].includes(this.now(store, task).task_result_code)) throw new Notice('DIALOG.LOOK_AGAIN');
    return this.keep(store, task, code, typed);
  }
  /** Changes the remark; the result stays as it is by now. */
  async note(store: WorkOrderStore, task: WorkOrderTask, remark: string) {
    this.mustStand(store, task);
    return this.keep(store, task, this.now(store, task).task_result_code, remark);
  }
  /** Nobody writes over a remark that he has not seen, as it was read while he was typing. */
  private mustStand(store: WorkOrderStore, task: WorkOrderTask) {
    if (asText(this.now(store, task).wo_task_remark) !== asText(task.wo_task_remark)) throw new Notice('DIALOG.LOOK_AGAIN');
  }
  private now({ data }: WorkOrderStore, task: WorkOrderTask): WorkOrderTask {
    return placeOf(data.item, data.tasks, task.wo_task_id!)?.task ?? task;
  }
  private keep(store: WorkOrderStore, task: WorkOrderTask, code: TaskResultCode, typed?: string) {
    const wo_task_remark = typed ?? (this.now(store, task).wo_task_remark || undefined); // that of the task goes along
    const call = () => this.woService.feedbackTask(store.wo_id, task.wo_task_id!, { wo_task_remark, task_result_code: code });
    return store.keep([changeOf(store, task, code, typed)], SAVED, call);
  }

  /** The tasks of an asset without a result, in whatever group they stand. */
  openTasks(store: WorkOrderStore, asset_id: Id | null): WorkOrderTask[] {
    const groups = store.data.tasks.filter((group) => String(group.asset_id) === String(asset_id));
    return groups.flatMap(({ rows }) => rows).filter((row) => !row.task_result_code);
  }
  /**
   * The asset is not available: that is the result of all its open tasks, with one remark, that of `task` as the user sees it, or
   * has typed it. Those that have another one keep it.
   */
  async recordAsset(store: WorkOrderStore, asset_id: Id | null, task: WorkOrderTask, remark: string) {
    const isTyped = asText(remark) !== asText(task.wo_task_remark);
    if (isTyped) this.mustStand(store, task);
    const isIt = (row: WorkOrderTask) => row.wo_task_id === task.wo_task_id;
    const isSeen = (row: WorkOrderTask) => isIt(row) && asText(row.wo_task_remark) === asText(task.wo_task_remark);
    const hasOwn = (row: WorkOrderTask) => !isEmpty(row.wo_task_remark) && !isSeen(row);
    const open = this.openTasks(store, asset_id);
    const changes = open.map((row) => {
      if (isTyped && isIt(row)) return changeOf(store, row, 4, remark);
      return { ...changeOf(store, row, 4, hasOwn(row) ? undefined : remark || undefined), fills: true };
    });
    const call = () => this.woService.setEqpNotAvailable(store.wo_id, { wo_task_remark: remark, task_result_code: 4, asset_id });
    await store.keep(changes, SAVED, open.some(hasOwn) ? undefined : call); // that gives them all one remark
  }

  read(store: WorkOrderStore, task: WorkOrderTask, value: number) {
    const { parameter_code: parameter, task_name: name } = task;
    const wo_task_id = task.wo_task_id!;
    const time = this.time.now();
    const call = () => this.woService.saveTaskReading(parameter, value, wo_task_id, time);
    const keeping = store.keep([{ kind: 'reading', wo_id: store.wo_id, wo_task_id, name, value, parameter, time }], SAVED, call);
    this.stored = keeping.catch(() => {});
    return keeping;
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
