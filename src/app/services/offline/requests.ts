import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { isEmpty } from '../../core/same';
import { Api, CallOptions, Path, url } from '../api';
import { WorkOrderEmployee } from '../records/work-order';
import { WorkOrderService } from '../records/work-order.service';
import { hhmmToSecond } from '../util.service';
import { Change, EmployeeChange, Entry, is } from './changes';
import { OfflineQueue } from './offline-queue';
import { newWorkOrder } from './overlay';

/** A server takes its time for a whole day's work; but what follows it has to wait so long, too. */
const RUN_LIMIT = 30_000;
const AGAIN: CallOptions = { again: true, timeout: RUN_LIMIT };

/** What waited on the phone, in the words of the server. */
@Injectable({ providedIn: 'root' })
export class Requests {
  private api = inject(Api);
  private queue = inject(OfflineQueue);
  private woService = inject(WorkOrderService);

  /** A new work order with what was done on it; its number. */
  async create(entry: Entry<'new'>, work: Entry[]): Promise<Id> {
    const { item, wo_feedback, acceptance } = newWorkOrder(entry, work, this.queue.maker).data;
    const files = work.filter(is('file'));
    const record = {
      ...item,
      wo_id: null,
      timestamp: entry.wo_id,
      wo_feedback: wo_feedback.length ? wo_feedback : '',
      attachments: files.map(({ name, ext, path, origin }) => ({ id: null, name, ext, path, sourcefrom: origin })),
      ...(acceptance && { acceptance, authorisationImage: acceptance.base64 }),
    };
    return (await this.woService.post(record, RUN_LIMIT)).data.id;
  }
  /** One entry, or several of those that travel together. */
  async send(batch: Entry[]): Promise<unknown> {
    const [entry] = batch as Entry<Change['kind']>[];
    switch (entry.kind) {
      case 'field': {
        const { field, value, wo_id } = entry;
        const option = field === 'wo_error_message_id' ? 'oldMessage' : '';
        return this.api.patch(url`maintenance/work_orders/${wo_id}`, { field, value, option }, AGAIN);
      }
      case 'freefield': {
        const { field, value, wo_id } = entry;
        return this.api.patch(url`maintenance/work_orders/${wo_id}/freefields/`, { field, value }, AGAIN);
      }
      case 'employee':
        return this.putRow(entry);
      case 'signature': {
        const { wo_id, data_URI, asset_id } = entry;
        return this.woService.addSignature(wo_id, { data_URI, type: 2, asset_id });
      }
      case 'reading':
        return this.postReadings(batch.filter(is('reading')));
      case 'status':
      case 'task':
      case 'feedback':
        return this.postResults(batch);
    }
  }
  // The addresses that take many changes at once name their fields by one letter.

  private postReadings(readings: Entry<'reading'>[]) {
    const p = readings.map(({ wo_task_id: i, value: v, parameter: p, time: t }) => ({ i, v, p, t, synced: false }));
    return this.post(url`maintenance/sync_parameters/`, { p });
  }
  private postResults(batch: Entry[]) {
    const d = batch.filter(is('status')).map(({ wo_id, status: s, time: t }) => ({ w: Number(wo_id), s, t }));
    const e = batch.filter(is('task')).map(({ wo_task_id: i, remark: r, code: c, time: t }) => ({ i, r, c, t }));
    const g = batch.filter(is('feedback')).map(({ wo_id, text: f, time: t }) => ({ w: Number(wo_id), f, t }));
    return this.post(url`maintenance/sync/`, { d, e, g, h: [] });
  }
  private async post(path: Path, body: object) {
    const reply = await this.api.post(path, body, { timeout: RUN_LIMIT });
    if (!reply?.data) throw new HttpErrorInfo('NoData', 500);
  }
  /** Somebody's row as it is by now, with what was changed in it. What was entered in its dialog, which says so, always counts. */
  private async putRow({ wo_id, employee, says }: Entry<'employee'>) {
    const rows: WorkOrderEmployee[] = (await this.woService.read(wo_id)).data['employees'];
    const row = rows.find(({ wo_employee_id }) => String(wo_employee_id) === String(employee.wo_employee_id));
    if (!row) throw new Refusal('DIALOG.NOT_FOUND');
    if (!says && this.wasUsed(row, employee)) return this.api.markStale(); // pages show what stands there
    await this.woService.updateEmployee(wo_id, row.wo_employee_id!, { ...row, ...employee }, undefined, AGAIN);
  }
  /**
   * Whether a colleague has started or stopped this clock before the tap that waited here: then his time stays. The user's own stop is
   * always sent, since the steps that went ahead have moved his clock.
   */
  private wasUsed(row: WorkOrderEmployee, { wo_worked_time: start, wo_worked_hour: hours }: EmployeeChange): boolean {
    if (start && hours === undefined) return !isEmpty(row.wo_worked_time) && dayjs(row.wo_worked_time).isBefore(start);
    const isOwn = String(row.employee_id) === String(this.queue.owner.user);
    return !isOwn && (hhmmToSecond(row.wo_worked_hour) ?? Infinity) < (hhmmToSecond(hours) ?? 0);
  }
}
