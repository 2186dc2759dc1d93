import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { TaskResultCode, WorkOrderStatus } from '../records/work-order';
import { EmployeeChange, Entry, RowEntry, is, stateIn } from './entries';
import { OfflineQueue } from './offline-queue';
import { WorkOrderDetails, lay } from './overlay';

/** Of a clock that stops: when, when it was started, and whether the server may have stopped it itself. */
type ClockStop = Pick<RowEntry, 'since' | 'until' | 'fills'>;
/**
 * A change that may wait on the phone. `name`: what the user calls the task; `says`: the changed fields, as their form says it;
 * `on`: the work order as he has seen it; `time`: when it was, unless it is now.
 */
export type Change = { on?: WorkOrderDetails['data'] } & (
  | { kind: 'status'; wo_id: Id; status: WorkOrderStatus; time?: string; /** These start with it. */ clocks?: EmployeeChange[] }
  | {
      kind: 'task';
      wo_id: Id;
      wo_task_id: Id;
      name: string;
      /** Unless it stays as it is. */
      remark?: string;
      code: TaskResultCode;
      /** Only while it has no result. */
      fills?: boolean;
    }
  | { kind: 'reading'; wo_id: Id; wo_task_id: Id; name: string; value: unknown; /** Its code. */ parameter: string; time: string }
  | { kind: 'feedback'; wo_id: Id; text: string }
  | { kind: 'field' | 'freefield'; wo_id: Id; field: string; value: unknown; shown?: Record<string, unknown>; says: string }
  | { kind: 'signature'; wo_id: Id; data_URI: string; asset_id: Id | null }
  | ({ kind: 'employee'; wo_id: Id; employee: EmployeeChange; /** But for a clock. */ says?: string } & ClockStop)
);

/** Makes entries of what pages change. */
@Injectable({ providedIn: 'root' })
export class Changes {
  private queue = inject(OfflineQueue);
  private time = inject(TimeService);

  /** Those of one tap: after a step its maker sees what that makes of the work order. */
  entriesOf(changes: Change[]): Entry[] {
    const made: Entry[] = [];
    for (const one of changes) {
      const change = { ...one, wo_id: this.queue.idNow(one.wo_id) }; // a page may not know it yet
      const steps = made.filter(is('sync_status'));
      const on = steps.length && change.on ? lay({ data: structuredClone(change.on) }, steps, this.queue.maker).data : change.on;
      made.push(this.entryOf(change, on));
    }
    return made;
  }
  private entryOf(change: Change, on: Change['on']): Entry {
    const entry = this.newEntry(change);
    const waiting = this.queue.alike(entry).flatMap(({ seen = [] }) => seen);
    return on ? { ...entry, seen: [stateIn(on, entry) ?? {}, ...waiting] } : entry;
  }
  private newEntry(change: Change): Entry {
    const { queue } = this;
    const t = this.time.now();
    switch (change.kind) {
      case 'status':
        return queue.make('sync_status', { w: Number(change.wo_id), s: change.status, t: change.time ?? t, clocks: change.clocks });
      case 'feedback':
        return queue.make('sync_feedback', { w: Number(change.wo_id), f: change.text, t });
      case 'task': {
        const { wo_task_id: i, remark: r, code: c, name, wo_id, fills } = change;
        return queue.make('sync_task', { i, r, c, t, name, wo_id, fills });
      }
      case 'reading': {
        const { wo_task_id: i, value: v, parameter, name, wo_id, time } = change;
        return queue.make('sync_reading', { i, v, p: parameter, t: time, synced: false, name, wo_id });
      }
      case 'field': {
        const { wo_id: id, field, value, shown, says } = change;
        const option = field === 'wo_error_message_id' ? 'oldMessage' : '';
        return queue.make('sync_fa', { type: 'fa', id, item: { field, value, option }, shown, says });
      }
      case 'freefield': {
        const { wo_id: id, field, value, says } = change;
        return queue.make('sync_fa', { type: 'freefield', id, item: { field, value }, says });
      }
      case 'signature': {
        const { wo_id, data_URI, asset_id } = change;
        return queue.make('sync_acceptance', { data_URI, type: 2, asset_id, wo_id, t });
      }
      case 'employee': {
        const { wo_id: id, employee: item, since, until, fills, says } = change;
        return queue.make('sync_fa', { type: 'emp', id, item, since, until, fills, says });
      }
    }
  }
  /** What starts with a step: the server may have seen to it itself, and then nothing is changed. */
  clocksOf({ w: id, clocks = [] }: Entry<'sync_status'>): Entry[] {
    return clocks.map((item) => this.queue.make('sync_fa', { type: 'emp', id, item, fills: true }));
  }
}
