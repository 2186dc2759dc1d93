import { Injectable, inject } from '@angular/core';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { Api, CallOptions, Path, url } from '../api';
import { WorkOrderEmployee } from '../records/work-order';
import { WorkOrderService } from '../records/work-order.service';
import { Entry, QueueName, QueuedWorkOrder } from './entries';
import { requestOf } from './new-work-orders';
import { OfflineQueue } from './offline-queue';

/** A server takes its time for a whole day's work; but what follows it has to wait so long, too. */
const RUN_LIMIT = 30_000;
const AGAIN: CallOptions = { again: true, timeout: RUN_LIMIT };

/** What each entry is to the server. */
@Injectable({ providedIn: 'root' })
export class Requests {
  private api = inject(Api);
  private queue = inject(OfflineQueue);
  private woService = inject(WorkOrderService);

  /** A new work order with what was done on it; its number. */
  async create(entry: QueuedWorkOrder, parts: Entry[]): Promise<Id> {
    return (await this.woService.post(requestOf(entry, parts, this.queue.maker), RUN_LIMIT)).data.id;
  }
  /** One entry, or several of those that travel together. */
  async send(batch: Entry[]): Promise<unknown> {
    const [entry] = batch;
    const all = (name: QueueName) => batch.filter(({ queue }) => queue === name).map(bodyOf);
    switch (entry.queue) {
      case 'sync_fa':
        return this.patch(entry);
      case 'sync_employee':
        return this.putRow(entry);
      case 'sync_acceptance': {
        const { wo_id, data_URI, type, asset_id } = entry;
        return this.woService.addSignature(wo_id, { data_URI, type, asset_id });
      }
      case 'sync_reading':
        return this.post(url`maintenance/sync_parameters/`, { p: all('sync_reading') });
      default:
        return this.post(url`maintenance/sync/`, { d: all('sync_status'), e: all('sync_task'), g: all('sync_feedback'), h: [] });
    }
  }
  private async post(path: Path, body: object) {
    const reply = await this.api.post(path, body, { timeout: RUN_LIMIT });
    if (!reply?.data) throw new HttpErrorInfo('NoData', 500);
  }
  private patch({ id, item, type }: Entry<'sync_fa'>) {
    return this.api.patch(type === 'fa' ? url`maintenance/work_orders/${id}` : url`maintenance/work_orders/${id}/freefields/`, item, AGAIN);
  }
  /** The row as it is by now, with what was changed in it. */
  private async putRow({ id, item }: Entry<'sync_employee'>) {
    const rows: WorkOrderEmployee[] = (await this.woService.read(id)).data['employees'];
    const row = rows.find(({ wo_employee_id }) => String(wo_employee_id) === String(item.wo_employee_id));
    if (!row) throw new Refusal('DIALOG.NOT_FOUND');
    await this.woService.updateEmployee(id, row.wo_employee_id!, { ...row, ...item }, undefined, AGAIN);
  }
}

/** Without what only the phone needs. */
const bodyOf = ({ queue, key, user, server, refusal, name, wo_id, ...sent }: any) => sent;
