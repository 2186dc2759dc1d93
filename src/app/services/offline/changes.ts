import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { TaskResultCode, WorkOrderStatus } from '../records/work-order';
import { EmployeeChange, Entry } from './entries';
import { OfflineQueue } from './offline-queue';

/** A change that may wait on the phone. `name`: what the user calls the task; `says`: the changed fields, as their form says it. */
export type Change = { wo_id: Id } & (
  | { kind: 'status'; status: WorkOrderStatus }
  | { kind: 'task'; wo_task_id: Id; name: string; /** Unless it stays as it is. */ remark?: string; code: TaskResultCode }
  | { kind: 'reading'; wo_task_id: Id; name: string; value: unknown; /** Its code. */ parameter: string; time: string }
  | { kind: 'feedback'; text: string }
  | { kind: 'field' | 'freefield'; field: string; value: unknown; shown?: Record<string, unknown>; says: string }
  | { kind: 'signature'; data_URI: string; asset_id: Id | null }
  | { kind: 'employee'; employee: EmployeeChange; /** But for a clock. */ says?: string }
);

/** Makes entries of what pages change. Each tells the server when it was. */
@Injectable({ providedIn: 'root' })
export class Changes {
  private queue = inject(OfflineQueue);
  private time = inject(TimeService);

  entryOf(change: Change): Entry {
    const { queue } = this;
    const { wo_id } = change;
    const t = this.time.now();
    switch (change.kind) {
      case 'status':
        return queue.make('sync_status', { w: Number(wo_id), s: change.status, t });
      case 'feedback':
        return queue.make('sync_feedback', { w: Number(wo_id), f: change.text, t });
      case 'task': {
        const { wo_task_id: i, remark: r, code: c, name } = change;
        return queue.make('sync_task', { i, r, c, t, name, wo_id });
      }
      case 'reading': {
        const { wo_task_id: i, value: v, parameter: p, name, time } = change;
        return queue.make('sync_reading', { i, v, p, t: time, synced: false, name, wo_id });
      }
      case 'field': {
        const { field, value, shown, says } = change;
        const option = field === 'wo_error_message_id' ? 'oldMessage' : '';
        return queue.make('sync_fa', { type: 'fa', id: wo_id, item: { field, value, option }, shown, says });
      }
      case 'freefield': {
        const { field, value, says } = change;
        return queue.make('sync_fa', { type: 'freefield', id: wo_id, item: { field, value }, says });
      }
      case 'signature':
        return queue.make('sync_acceptance', { data_URI: change.data_URI, type: 2, asset_id: change.asset_id, wo_id, t });
      case 'employee':
        return queue.make('sync_employee', { id: wo_id, item: change.employee, says: change.says });
    }
  }
}
