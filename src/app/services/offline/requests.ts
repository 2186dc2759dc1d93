import { Injectable, inject } from '@angular/core';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { Api, CallOptions, url } from '../api';
import { WorkOrderService } from '../records/work-order.service';
import { ServerClock } from '../server-clock';
import { Clocks } from './clocks';
import { Entry, QueueName, QueuedWorkOrder, RowEntry, changedIn, isRowEntry, rowIn } from './entries';
import { requestOf } from './new-work-orders';
import { OfflineQueue } from './offline-queue';

/** Nobody waits for what goes by itself. */
const RUN_LIMIT = 120_000;

/** What each entry is to the server. */
@Injectable({ providedIn: 'root' })
export class Requests {
  private api = inject(Api);
  private clock = inject(ServerClock);
  private clocks = inject(Clocks);
  private queue = inject(OfflineQueue);
  private woService = inject(WorkOrderService);

  /** A new work order with what was done on it; its number. */
  async create(entry: QueuedWorkOrder, parts: Entry[]): Promise<Id> {
    return (await this.woService.post(requestOf(entry, parts, this.queue.maker), RUN_LIMIT)).data.id;
  }
  /** Those that travel together. `isAwaited`: their user is about to do more, and they are of now. */
  async send(batch: Entry[], isAwaited: boolean): Promise<unknown> {
    const [entry] = batch;
    if (entry.queue === 'sync_fa') return isRowEntry(entry) ? this.putRow(entry, isAwaited) : this.patch(entry);
    if (entry.queue === 'sync_acceptance') {
      const { wo_id, data_URI, type, asset_id } = entry;
      return this.woService.addSignature(wo_id, { data_URI, type, asset_id });
    }
    const of = (wanted: QueueName) => batch.filter(({ queue }) => queue === wanted).map(bodyOf);
    const [path, body] =
      entry.queue === 'sync_reading'
        ? [url`maintenance/sync_parameters/`, { p: of('sync_reading') }]
        : [url`maintenance/sync/`, { d: of('sync_status'), e: of('sync_task'), g: of('sync_feedback'), h: [] }];
    const reply = await this.api.post(path, body, isAwaited ? {} : { timeout: RUN_LIMIT });
    if (!reply?.data) throw new HttpErrorInfo('NoData', 500);
    return reply;
  }
  private patch({ id, item, type }: Exclude<Entry<'sync_fa'>, RowEntry>) {
    const path = type === 'fa' ? url`maintenance/work_orders/${id}` : url`maintenance/work_orders/${id}/freefields/`;
    return this.api.patch(path, item, { again: true, timeout: RUN_LIMIT });
  }
  /**
   * The row as it is by now, with what was changed in it. The server counts a clock itself that starts or stops now. What it has filled
   * in with a step stays, but for hours between two zones.
   */
  private async putRow(entry: RowEntry, isNow: boolean): Promise<unknown> {
    const { id, fills, since, until } = entry;
    const row = rowIn((await this.woService.read(id)).data, entry);
    const item = this.clocks.changed(entry, row);
    if (!row || !item) return undefined;
    if (fills && (!until || this.clock.isAlike) && changedIn(item).every((field) => row[field])) return undefined;
    const changed = { ...row, wo_worked_time: row.wo_worked_time || (since ?? null), ...item };
    const then = until ?? item.wo_worked_time;
    const isClock = isNow && !!then && this.clock.canTime(then, until && changed.wo_worked_time);
    const options: CallOptions = isNow ? {} : { timeout: RUN_LIMIT };
    return this.woService.updateEmployee(id, row.wo_employee_id!, changed, isClock ? (until ? 'stop' : 'start') : undefined, options);
  }
}

/** Without what only the phone needs. */
const bodyOf = ({ queue, refusal, waived, seen, tried, user, server, name, wo_id, clocks, fills, ...sent }: any) => sent;
