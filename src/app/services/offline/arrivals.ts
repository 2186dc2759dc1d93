import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api, Path, Query, url } from '../api';
import { Attachment } from '../attachment';
import { FileService } from '../device/files';
import { WorkOrder } from '../records/work-order';
import { Entry, QueuedAttachment, QueuedWorkOrder, WorkOrderFeedback } from './entries';
import { OfflineQueue } from './offline-queue';

/** Seconds by which the phone's clock may be ahead of the server's. The time of a reading is the phone's own. */
const AHEAD = 300;
const SAME_CLOCK = 2;
/** Which record lists the files of a kind; an area whose records have files adds its own. */
const lists: Record<string, (id: Id) => Path> = {
  wo: (id) => url`maintenance/work_orders/${id}`,
  request: (id) => url`requests/request/${id}`,
  spare_parts: (code) => url`stock/spare_parts/${code}`,
};

/** Looks on the server for what was sent without an answer: it may have arrived, and must not stand there twice. */
@Injectable({ providedIn: 'root' })
export class Arrivals {
  private api = inject(Api);
  private files = inject(FileService);
  private queue = inject(OfflineQueue);
  private userService = inject(UserService);

  /** A feedback or a reading. */
  async has(entry: Entry<'sync_feedback' | 'sync_reading'>): Promise<boolean> {
    const times = await (entry.queue === 'sync_reading' ? this.readings(entry) : this.feedback(entry));
    const since = (time: string) => isSince(time, entry.t, entry.queue === 'sync_reading' ? SAME_CLOCK : AHEAD);
    return times.filter(since).length > this.alike(entry).filter(({ t }) => since(t)).length;
  }
  /** What this phone knows to have sent: if the same stands there no oftener, the entry has not arrived. */
  private alike<E extends Entry>(entry: E): E[] {
    return ([...this.queue.arrived] as E[]).filter((one) => contentOf(one) === contentOf(entry));
  }
  private async feedback({ w, f }: Entry<'sync_feedback'>): Promise<string[]> {
    const { wo_feedback = [] } = await this.read(url`maintenance/work_orders/${w}`);
    const { name } = this.userService.user;
    const said = (wo_feedback as WorkOrderFeedback[]).filter((one) => one.feedback === f && one.feedback_saved_by.includes(name));
    return said.map(({ feedback_saved_time }) => feedback_saved_time);
  }
  private async readings({ p, v }: Entry<'sync_reading'>): Promise<string[]> {
    const { item, chart } = p ? await this.read(url`assets/parameters/${p}`) : {};
    // To the values of a non-cumulative parameter the server adds what is typed.
    const values: unknown[] = chart?.[item.parameter_type === 2 ? 'diffs' : 'values'] ?? [];
    return values.flatMap((value, i) => (Number(value) === Number(v) ? [chart.labels[i]] : []));
  }

  /** The number of a new work order; `others`: numbers that belong to others. */
  async workOrder({ timestamp, sent, ...record }: QueuedWorkOrder, others: Id[]): Promise<Id | undefined> {
    const query = { p: 1, itemsPerPage: 30, q: record.wo_name, page_type: 'i_created', order: 'wo_id', dir: 'DESC' };
    const { items = [] } = await this.read(url`maintenance/work_orders`, query);
    for (const { wo_id } of items.filter((row: WorkOrder) => row.wo_name === record.wo_name && !others.includes(row.wo_id!))) {
      const { item } = await this.read(url`maintenance/work_orders/${wo_id}`);
      const isIt = (version?: Partial<WorkOrder>) =>
        String(version?.wo_asset_id) === String(item?.wo_asset_id) && minute(version?.wo_failure_time) === minute(item.wo_failure_time);
      if ((isIt(record) || isIt(sent)) && isSince(item.wo_creation_time, timestamp)) return wo_id;
    }
    return undefined;
  }

  async file(entry: QueuedAttachment): Promise<Attachment | undefined> {
    const there = (await this.filesBeside(entry)).filter(({ name }) => name === entry.name);
    for (const file of there.slice(this.alike(entry).length)) if (await this.isSame(file, entry)) return file;
    return undefined;
  }
  private async filesBeside({ page, target_id, wo_id }: QueuedAttachment): Promise<Attachment[]> {
    if (!wo_id) return (lists[page] && (await this.read(lists[page](target_id)))['attachments']) ?? [];
    const found: any[] = [];
    for (let p = 1, read; p === 1 || read?.length; p++) {
      read = (await this.read(url`maintenance/work_orders/${wo_id}/attachments/`, { p }))['items'];
      found.push(...(read ?? []));
    }
    return found.flatMap(({ tasks }) => tasks).flatMap(({ attachments }) => attachments);
  }
  /** The name of a captured file tells the second. Its size may differ: the server marks photos. */
  private async isSame({ id }: Attachment, { origin, path }: QueuedAttachment): Promise<boolean> {
    if (origin !== 'Library') return true;
    const here = await this.files.read(path).catch(() => undefined); // gone: the phone only forgets what has arrived
    return !here || here.size === (await this.api.file(url`files/attachments/${id!}`)).size;
  }

  /** What the user may not read, or is gone, tells nothing: then the server has to answer to the change itself. */
  private async read(path: Path, query?: Query): Promise<Record<string, any>> {
    try {
      return (await this.api.get(path, query)).data;
    } catch (e) {
      if (e instanceof HttpErrorInfo && [403, 404].includes(e.status!)) return {};
      throw e;
    }
  }
}

const contentOf = ({ queue, w, f, i, v, target_id, name }: any) => JSON.stringify([queue, w, f, i, v, target_id, name]);
const minute = (time?: string | null) => (time ? dayjs(time).format('YYYY-MM-DD HH:mm') : '');
const isSince = (time: string, entered: string | number, ahead = AHEAD) => !dayjs(time).isBefore(dayjs(entered).subtract(ahead, 'second'));
