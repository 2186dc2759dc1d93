import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { DialogService } from '../../core/dialog.service';
import { Notice } from '../../core/failure';
import { Id } from '../../core/id';
import { Api, url } from '../api';
import { Attachment, filesIn } from '../attachment';
import { FileService, toDataUrl } from '../device/files';
import { WorkOrder, WorkOrderTask, WorkOrderTaskGroup } from '../records/work-order';
import { ServerClock } from '../server-clock';
import { Conflicts, isEqual } from './conflicts';
import { Entry, FileMessage, QueuedAttachment, QueuedWorkOrder, stateIn } from './entries';
import { EntryTexts } from './entry-texts';
import { versionsOf } from './new-work-orders';
import { OfflineQueue } from './offline-queue';
import { Works } from './works';

/** What is entered in a new work order, besides its name and the description. */
const IDS = ['wo_type_id', 'wo_priority_id', 'wo_speciality_id', 'wo_responsible_id', 'wo_project_id', 'wo_failure_mode_id'] as const;
const TIMES = ['wo_failure_time', 'wo_schedule_time', 'wo_target_time'] as const;
/** Milliseconds by which the server's clock may have been misread. */
const MISREAD = 120_000;

/** What got no answer may have arrived, and must not stand there twice: it is looked for before it is sent again. */
@Injectable({ providedIn: 'root' })
export class Arrivals {
  private api = inject(Api);
  private clock = inject(ServerClock);
  private conflicts = inject(Conflicts);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private texts = inject(EntryTexts);
  private queue = inject(OfflineQueue);
  private works = inject(Works);

  /** Which of these feedbacks and readings stand there. */
  async among(entries: Entry[]): Promise<Set<Entry>> {
    const found = new Set<Entry>();
    for (const entry of entries) {
      const isThere = entry.queue === 'sync_feedback' ? this.isSaid(entry) : entry.queue === 'sync_reading' && this.isMeasured(entry);
      if (entry.tried && (await isThere)) found.add(entry);
    }
    return found;
  }
  /** The user has said it more often than he had before. */
  private async isSaid(entry: Entry<'sync_feedback'>): Promise<boolean> {
    const data = await this.works.of(entry.w);
    if (!data || !entry.seen) return false;
    const own = (names: unknown[]) => names.filter((by) => this.conflicts.isHis(by)).length;
    return own(stateIn(data, entry)) > Math.max(own(entry.seen[0]), this.queue.arrived(entry).length);
  }
  /** Its time stands there as it was sent. */
  private async isMeasured({ p, v, t }: Entry<'sync_reading'>): Promise<boolean> {
    const { item, chart } = p ? await this.works.get(url`assets/parameters/${p}`) : {};
    // To the values of a non-cumulative parameter the server adds what is typed.
    const values: unknown[] = chart?.[item.parameter_type === 2 ? 'diffs' : 'values'] ?? [];
    return values.some((value, i) => Number(value) === Number(v) && dayjs(chart.labels[i]).isSame(t, 'second'));
  }

  /** The number of a new work order, if it has arrived. Where its time of failure doesn't tell, its user does. */
  async workOrder(entry: QueuedWorkOrder): Promise<Id | undefined> {
    if (!entry.tried) return undefined;
    const versions = versionsOf(entry, this.queue.partsOf(entry), this.queue.maker);
    const others = this.numbersLike(entry);
    const alike: WorkOrder[] = [];
    for (const { wo_id, wo_name } of await this.ownWorkOrders(entry.wo_name)) {
      const item = wo_name === entry.wo_name && !others.has(String(wo_id)) && (await this.works.of(wo_id!))?.['item'];
      if (!item) continue;
      const isAfter = this.clock.isSince(item.wo_creation_time, entry.tried - MISREAD);
      if (versions.some((one) => isFrom(item, one) || (isAfter && holds(item, one)))) return wo_id!;
      if (isAfter ?? versions.some((one) => !one.wo_failure_time)) alike.push(item);
    }
    return alike.length ? this.choose(alike) : this.renamed(entry, versions);
  }
  /** A planner may have given it a better name: one of the user's has failed on its asset in that minute. */
  private async renamed({ asset, wo_asset_id, tried }: QueuedWorkOrder, versions: WorkOrder[]): Promise<Id | undefined> {
    const { queue } = this;
    const isOther = ({ wo_id, wo_name }: WorkOrder) => queue.isNumber(wo_id) || queue.unnumbered.some((one) => one.wo_name === wo_name);
    const isThere = ({ asset_code }: WorkOrder) => `${asset} `.startsWith(`${asset_code} `);
    for (const { wo_id } of (await this.ownWorkOrders()).filter((row) => isThere(row) && !isOther(row))) {
      const item = (await this.works.of(wo_id!))?.['item'];
      if (!item || this.clock.isSince(item.wo_creation_time, tried! - MISREAD) === false) return undefined; // the others are older
      if (isEqual(item.wo_asset_id, wo_asset_id) && versions.some((one) => isFrom(item, one))) return this.choose([item]);
    }
    return undefined;
  }
  /** Those that the user has created, newest first. */
  private async ownWorkOrders(q = ''): Promise<WorkOrder[]> {
    const query = { p: 1, itemsPerPage: 30, q, page_type: 'i_created', order: 'wo_id', dir: 'DESC' };
    return (await this.works.get(url`maintenance/work_orders`, query))['items'] ?? [];
  }
  /** Of what this phone knows to stand there. */
  private numbersLike(entry: Entry): Set<string> {
    return new Set(this.queue.arrived(entry).map(({ id }) => String(id)));
  }
  private async choose(alike: WorkOrder[]): Promise<Id | undefined> {
    const choices = Object.fromEntries(alike.map((item) => [item.wo_id, this.texts.ofStored(item)]));
    const answer = await this.dialogCtrl.choose(alike[0].wo_name, 'DIALOG.IS_IT_YOURS', { ...choices, no: 'NO', cancel: 'CANCEL' });
    const chosen = alike.find(({ wo_id }) => String(wo_id) === answer);
    if (!chosen && answer !== 'no') throw Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: true }); // he looks first
    return chosen?.wo_id ?? undefined;
  }

  async file(entry: QueuedAttachment): Promise<(Pick<Attachment, 'id' | 'base64'> & { not_sent?: 0 }) | undefined> {
    if (!entry.tried) return undefined;
    const known = this.queue.arrived(entry).filter(({ path }) => path !== entry.path); // itself, if another tab has sent it
    const others = new Set(known.map(({ id }) => String(id)));
    if (entry.message) return this.fileMessage(entry, entry.message, others);
    const there = await (entry.wo_id ? this.filesOfTask(entry) : this.filesOf(entry));
    for (const file of there.filter(({ name, id }) => id && name === entry.name && !others.has(String(id)))) {
      if (await this.isSame(file, entry)) return file;
    }
    return undefined;
  }
  /** Among the user's messages that were added to the discussion since, by its content. */
  private async fileMessage({ target_id, path }: QueuedAttachment, { type, after = 0, duration }: FileMessage, others: Set<string>) {
    const here = await toDataUrl(await this.files.read(path));
    const discussion = url`collaboration/discussions/${target_id}`;
    const isLike = (one: any) => !one.incoming && one.type === type && Number(one.duration) === duration && !others.has(String(one.id));
    for (let p = 1, isNewer = true; isNewer; p++) {
      const { items = [] } = await this.works.get(discussion, p > 1 ? { p } : undefined);
      isNewer = !!after && items.length > 0 && Number(items[0].id) > after;
      for (const { id, base64 } of items.filter((one: any) => Number(one.id) > after && isLike(one))) {
        const there = base64 || (await toDataUrl(await this.api.file(url`collaboration/discussions/${target_id}/files/${id}`)));
        if (contentOf(there) === contentOf(here)) return { id, not_sent: 0 as const };
      }
    }
    return undefined;
  }
  private async filesOf({ page, target_id, listed }: QueuedAttachment): Promise<Attachment[]> {
    const path = page === 'wo' ? url`maintenance/work_orders/${target_id}` : listed;
    return path ? filesIn(await this.works.get(path)).flat() : [];
  }
  /** The list names the task by what is to be done, and on which asset. */
  private async filesOfTask({ wo_id, target_id }: QueuedAttachment): Promise<Attachment[]> {
    const { tasks = [] } = await this.works.get(url`maintenance/work_orders/${wo_id!}`);
    const isIt = ({ wo_task_id }: WorkOrderTask) => String(wo_task_id) === String(target_id);
    const group = (tasks as WorkOrderTaskGroup[]).find(({ rows }) => rows.some(isIt));
    const task = group?.rows.find(isIt);
    const found: any[] = [];
    for (let p = 1, read; task && (p === 1 || read?.length); p++) {
      read = (await this.works.get(url`maintenance/work_orders/${wo_id!}/attachments/`, { p }))['items'];
      found.push(...(read ?? []));
    }
    const here = found.filter(({ asset_code }) => `${group!.asset} `.startsWith(`${asset_code} `)).flatMap((one) => one.tasks);
    return filesIn(here.filter(({ task_id }) => String(task_id) === String(task!.task_id))).flat();
  }
  /** The name of a captured file tells the second. Its size may differ: the server marks photos. */
  private async isSame({ id }: Attachment, { origin, path }: QueuedAttachment): Promise<boolean> {
    if (origin !== 'Library') return true;
    const here = await this.files.read(path).catch(() => undefined); // gone: the phone only forgets what has arrived
    return !here || here.size === (await this.api.file(url`files/attachments/${id!}`)).size;
  }
}

/** Nobody reports two failures of one name in a minute. */
const isFrom = ({ wo_failure_time }: WorkOrder, entered: WorkOrder): boolean =>
  !!entered.wo_failure_time && minute(wo_failure_time) === minute(entered.wo_failure_time);
/** All that was entered stands there. The server may have filled in what was left empty. */
const holds = (item: WorkOrder, entered: WorkOrder): boolean =>
  isEqual(item.wo_asset_id, entered.wo_asset_id) &&
  isEqual(item.wo_description, entered.wo_description) &&
  IDS.every((field) => !entered[field] || isEqual(item[field], entered[field])) &&
  TIMES.every((field) => !entered[field] || minute(item[field]) === minute(entered[field]));
/** Of a data address. */
const contentOf = (address: string) => address.split(',')[1];
/** Of a time that was entered: it stands on the server as it was sent. */
export const minute = (time?: string | null) => (time ? dayjs(time).format('YYYY-MM-DD HH:mm') : '');
