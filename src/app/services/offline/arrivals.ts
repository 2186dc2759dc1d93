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

/** Minutes by which the phone's clock may be ahead of the server's. */
const CLOCKS = 5;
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
  private userService = inject(UserService);

  /** A feedback or a reading; all other changes may be made twice. */
  async has(entry: Entry): Promise<boolean> {
    if (entry.queue === 'sync_feedback') {
      const { wo_feedback = [] } = await this.read(url`maintenance/work_orders/${entry.w}`);
      const { name } = this.userService.user;
      return wo_feedback.some(
        ({ feedback, feedback_saved_by: by, feedback_saved_time: time }: WorkOrderFeedback) =>
          feedback === entry.f && by.includes(name) && isSince(time, entry.t),
      );
    }
    if (entry.queue !== 'sync_reading' || !entry.p) return false;
    const { item, chart } = await this.read(url`assets/parameters/${entry.p}`);
    // To the values of a non-cumulative parameter the server adds what is typed.
    const values: unknown[] = chart?.[item.parameter_type === 2 ? 'diffs' : 'values'] ?? [];
    return values.some((value, i) => Number(value) === Number(entry.v) && isSince(chart.labels[i], entry.t));
  }

  /** The number of a new work order. */
  async workOrder(entry: QueuedWorkOrder): Promise<Id | undefined> {
    const { wo_name, sent, timestamp } = entry;
    const newest = { p: 1, itemsPerPage: 30, order: 'wo_id', dir: 'DESC' };
    const { items = [] } = await this.read(url`maintenance/work_orders`, { ...newest, q: wo_name, page_type: 'i_created' });
    for (const { wo_id } of items.filter((row: WorkOrder) => row.wo_name === wo_name)) {
      const { item } = await this.read(url`maintenance/work_orders/${wo_id}`);
      const isIt = (version?: Partial<WorkOrder>) =>
        String(version?.wo_asset_id) === String(item?.wo_asset_id) && minute(version?.wo_failure_time) === minute(item.wo_failure_time);
      if ((isIt(entry) || isIt(sent)) && isSince(item.wo_creation_time, timestamp)) return wo_id;
    }
    return undefined;
  }

  async file(entry: QueuedAttachment): Promise<Attachment | undefined> {
    for (const file of await this.filesBeside(entry)) {
      if (file.name === entry.name && (await this.isSame(file, entry))) return file;
    }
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
    return (await this.api.file(url`files/attachments/${id!}`)).size === (await this.files.read(path)).size;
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

const minute = (time?: string | null) => (time ? dayjs(time).format('YYYY-MM-DD HH:mm') : '');
const isSince = (time: string, entered: string | number) => !dayjs(time).isBefore(dayjs(entered).subtract(CLOCKS, 'minute'));
