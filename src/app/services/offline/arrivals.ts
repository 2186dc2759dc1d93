import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { isKept } from '../../core/same';
import { Api, Path, Query, url } from '../api';
import { Attachment, filesIn } from '../attachment';
import { FileService, toDataUrl } from '../device/files';
import { WorkOrder, workOrderLists } from '../records/work-order';
import { Entry, FileMessage } from './changes';
import { OfflineQueue } from './offline-queue';
import { APART, Maker, isSaid, taskIn } from './overlay';

type NamedWork = Pick<WorkOrder, 'wo_name'> & Partial<Pick<WorkOrder, 'asset'>>;

/**
 * What got no answer may have arrived. Most of it sets a value, and may simply go again; but feedback, readings, files and new work
 * orders would stand there twice: they are looked for first.
 */
@Injectable({ providedIn: 'root' })
export class Arrivals {
  private api = inject(Api);
  private files = inject(FileService);
  private queue = inject(OfflineQueue);

  /** Which of these feedbacks and readings stand there. */
  async among(batch: Entry[]): Promise<Entry[]> {
    const entries = batch.filter(({ kind }) => kind === 'feedback' || kind === 'reading');
    const works = new Map<string, Record<string, any>>();
    for (const id of new Set(entries.map((entry) => String(entry.wo_id))))
      works.set(id, await this.read(url`maintenance/work_orders/${id}`));
    return entries.filter((entry) => isThere(entry, works.get(String(entry.wo_id))!, this.queue.maker));
  }
  /**
   * The number of a work order that was made after this moment: nobody reports two failures of one machine under one name within minutes.
   * Some kinds are listed apart, by their `jsPage`.
   */
  async workOrder({ asset = '', wo_name }: NamedWork, since: number, jsPage?: string): Promise<Id | undefined> {
    const from_creation_time = dayjs(since).subtract(APART, 'minute').format('YYYY-MM-DD HH:mm');
    const query = { jsPage, p: 1, itemsPerPage: 30, q: wo_name.trim(), page_type: 'i_created', from_creation_time };
    const { items = [] } = await this.read(url`maintenance/work_orders`, query);
    const isIt = (item: WorkOrder) =>
      isKept(item.wo_name, wo_name) && `${asset} `.startsWith(`${item.asset_code ?? ''} `) && !this.queue.isNumber(item.wo_id);
    return (items as WorkOrder[]).find(isIt)?.wo_id ?? undefined;
  }

  async file(entry: Entry<'file'>): Promise<(Pick<Attachment, 'id' | 'base64'> & { not_sent?: 0 }) | undefined> {
    if (entry.message) return this.fileMessage(entry, entry.message);
    const there = (await this.filesBeside(entry)).filter(({ id, name }) => id && lettersOf(name) === lettersOf(entry.name));
    for (const file of there) if (await this.isSame(file, entry)) return file;
    return undefined;
  }
  private async filesBeside({ listed, page, target_id, wo_id }: Entry<'file'>): Promise<Attachment[]> {
    if (page === 'wo_task') return this.filesOfTasks(wo_id!);
    const path = page === 'wo' ? url`maintenance/work_orders/${target_id}` : listed;
    return path ? filesIn(await this.read(path)).flat() : [];
  }
  private async filesOfTasks(wo_id: Id, p = 1): Promise<Attachment[]> {
    const { items } = await this.read(url`maintenance/work_orders/${wo_id}/attachments/`, { p });
    return items?.length ? [...filesIn(items).flat(), ...(await this.filesOfTasks(wo_id, p + 1))] : [];
  }
  /** The name of a captured file tells the second; out of the album many have the same one. */
  private async isSame({ id }: Attachment, { origin, path }: Entry<'file'>): Promise<boolean> {
    if (origin !== 'Library') return true;
    const [here, there] = await Promise.all([this.files.read(path), this.api.file(url`files/attachments/${id!}`)]);
    return here.size === there.size;
  }
  /** Among the newest messages of a discussion, by its content. */
  private async fileMessage({ target_id, path }: Entry<'file'>, { type, after = 0 }: FileMessage) {
    const discussion = url`collaboration/discussions/${target_id}`;
    const here = await toDataUrl(await this.files.read(path));
    const { items = [] } = await this.read(discussion);
    for (const { id, base64 } of items.filter((one: any) => !one.incoming && one.type === type && Number(one.id) > after)) {
      const there = base64 || (await toDataUrl(await this.api.file(url`collaboration/discussions/${target_id}/files/${id}`)));
      if (contentOf(there) === contentOf(here)) return { id, not_sent: 0 as const };
    }
    return undefined;
  }

  /** What the user may not read, or is gone, tells nothing: then the server has to answer to the change itself. */
  private async read(path: Path, query?: Query): Promise<Record<string, any>> {
    try {
      return (await this.api.get(path, query, { lists: ['items', ...workOrderLists] })).data;
    } catch (e) {
      if (e instanceof HttpErrorInfo && [403, 404].includes(e.status!)) return {};
      throw e;
    }
  }
}

function isThere(entry: Entry, work: Record<string, any>, by: Maker): boolean {
  if (entry.kind === 'reading') return isKept(taskIn(work, entry.wo_task_id).reading, entry.value);
  return entry.kind === 'feedback' && isSaid(entry, by, work['wo_feedback']);
}
/** Of a data address. */
const contentOf = (address: string) => address.split(',')[1];
/** What servers keep of a file's name: some know neither blanks nor "ä" or "照", and write ".jpg" for ".jpeg". */
const lettersOf = (name: string): string =>
  name
    .toLowerCase()
    .normalize('NFKD')
    .replace(/[^a-z0-9]|e(?=g$)/g, '');
