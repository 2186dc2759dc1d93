import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Notice } from '../../core/failure';
import { Id } from '../../core/id';
import { areKept, asText, isKept } from '../../core/same';
import { Api, url } from '../api';
import { Attachment, filesIn } from '../attachment';
import { FileService, toDataUrl } from '../device/files';
import { WorkOrder, WorkOrderTask, WorkOrderTaskGroup } from '../records/work-order';
import { ServerClock } from '../server-clock';
import { Conflicts } from './conflicts';
import { Entry, FileMessage, QueuedAttachment, QueuedWorkOrder, State, lettersOf, stateIn } from './entries';
import { EntryTexts } from './entry-texts';
import { versionsOf } from './new-work-orders';
import { OfflineQueue } from './offline-queue';
import { Works } from './works';

/** What is entered in a new work order, besides its name, machine and description. */
const ENTERED = [
  ...(['wo_type_id', 'wo_priority_id', 'wo_speciality_id', 'wo_responsible_id', 'wo_project_id', 'wo_failure_mode_id'] as const),
  ...(['wo_failure_time', 'wo_schedule_time', 'wo_target_time'] as const),
];
/** Milliseconds by which the server's clock may have been misread. */
const MISREAD = 120_000;

/**
 * What got no answer may have arrived, and must not stand there twice: it is looked for before it is sent again. The server may have
 * written it in its own way; what is only like it, and may be another one, its user is asked about.
 */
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
    for (const entry of entries.filter(({ tried }) => tried)) {
      const isThere = entry.queue === 'sync_feedback' ? this.isSaid(entry) : entry.queue === 'sync_reading' && this.isRead(entry);
      if (await isThere) found.add(entry);
    }
    return found;
  }
  /** The user has said it more often than he had before. */
  private async isSaid(entry: Entry<'sync_feedback'>): Promise<boolean> {
    const data = await this.works.of(entry.w);
    if (!data || !entry.seen) return false;
    const own = ({ speakers = [] }: State = {}) => speakers.filter((by) => this.conflicts.isHis(by)).length;
    return own(stateIn(data, entry)) > Math.max(own(entry.seen[0]), this.queue.arrived(entry).length);
  }
  /**
   * Its time tells. Without seconds that may be another one's, at another task or from before a correction: then its task has to say the
   * same, or something newer. What only its task says may be a colleague's: its user is asked.
   */
  private async isRead(entry: Entry<'sync_reading'>): Promise<boolean> {
    const { p, seen, t, v, wo_id } = entry;
    const { item, chart } = p ? await this.works.get(url`assets/parameters/${p}`) : {};
    // To the values of a non-cumulative parameter the server adds what is typed.
    const values: unknown[] = chart?.[Number(item.parameter_type) === 2 ? 'diffs' : 'values'] ?? [];
    const rows = ((chart?.labels ?? []) as string[]).map((time, i) => ({ time: asText(time), value: values[i] }));
    const alike = rows.filter(({ time, value }) => isKept(value, v) && isKept(time, t));
    if (alike.some(({ time }) => time === t)) return true;
    const state = wo_id && (await this.conflicts.state(entry));
    if (!state || !seen) return alike.length > 0;
    const now = state.reading;
    const isNewer = !seen.some(({ reading }) => isKept(now, reading)) || rows.some(({ time, value }) => time > t && isKept(value, now));
    if (alike.length) return isNewer || isKept(now, v);
    return isNewer && isKept(now, v) && (await this.ask(entry, { yes: 'YES' })) === 'yes';
  }

  /** The number of a new work order, if it has arrived. */
  async workOrder(entry: QueuedWorkOrder): Promise<Id | undefined> {
    if (!entry.tried) return undefined;
    const { queue } = this;
    const versions = versionsOf(entry, queue.partsOf(entry), queue.maker);
    const others = (entry.others ?? []).map(String);
    const isOther = ({ wo_id }: WorkOrder) => queue.isNumber(wo_id) || others.includes(String(wo_id));
    const isThere = ({ asset_code }: WorkOrder) => `${entry.asset} `.startsWith(`${asset_code} `);
    for (const q of [entry.wo_name.trim(), '']) {
      const alike: WorkOrder[] = []; // a planner may have changed it, and given it a better name
      for (const row of await this.ownWorkOrders(q)) {
        const item = !isOther(row) && (isNamed(row, entry) || isThere(row)) && (await this.works.of(row.wo_id!))?.['item'];
        const isIt = !!item && this.isIt(item, entry, versions);
        if (isIt) return row.wo_id!;
        if (isIt === undefined) alike.push(item);
      }
      if (alike.length) return this.choose(entry, alike);
    }
    return undefined;
  }
  /** Nothing when only its user can tell. */
  private isIt(item: WorkOrder, entry: QueuedWorkOrder, versions: WorkOrder[]): boolean | undefined {
    const isAfter = this.clock.isSince(item.wo_creation_time!, entry.tried! - MISREAD);
    const isOfMinute = versions.some((one) => one.wo_failure_time && isKept(item.wo_failure_time, one.wo_failure_time));
    if (isAbout(item, entry) && (isOfMinute || (isAfter && versions.some((one) => holds(item, one))))) return true;
    const isAnothers = !isAbout(item, entry) && this.queue.unnumbered.some((one) => isAbout(item, one));
    const isLike = isOfMinute || (isNamed(item, entry) && (isAfter ?? !entry.wo_failure_time));
    return isAfter === false || isAnothers || !isLike ? false : undefined;
  }
  /** Those that the user has created, newest first. */
  private async ownWorkOrders(q: string): Promise<WorkOrder[]> {
    const query = { p: 1, itemsPerPage: 30, q, page_type: 'i_created', order: 'wo_id', dir: 'DESC' };
    return (await this.works.get(url`maintenance/work_orders`, query))['items'] ?? [];
  }
  /** He isn't asked again about those that are none of his. */
  private async choose(entry: QueuedWorkOrder, alike: WorkOrder[]): Promise<Id | undefined> {
    const ids = alike.map(({ wo_id }) => wo_id!);
    const answer = await this.ask(entry, Object.fromEntries(alike.map((item) => [item.wo_id, this.texts.ofStored(item)])));
    if (answer === 'no') await this.queue.note([entry], { others: [...(entry.others ?? []), ...ids] });
    return ids.find((id) => String(id) === answer);
  }
  private async ask(entry: Entry, choices: Record<string, string>): Promise<string> {
    const answer = await this.dialogCtrl.choose(this.texts.of(entry), 'DIALOG.IS_IT_YOURS', { ...choices, no: 'NO', cancel: 'CANCEL' });
    if (answer && (answer === 'no' || answer in choices)) return answer;
    throw Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: true }); // he looks first
  }

  async file(entry: QueuedAttachment): Promise<(Pick<Attachment, 'id' | 'base64'> & { not_sent?: 0 }) | undefined> {
    if (!entry.tried) return undefined;
    const known = this.queue.arrived(entry).filter(({ path }) => path !== entry.path); // itself, if another tab has sent it
    const others = new Set(known.map(({ id }) => String(id)));
    if (entry.message) return this.fileMessage(entry, entry.message, others);
    const there = await (entry.wo_id ? this.filesOfTask(entry) : this.filesOf(entry));
    const isNamed = ({ name }: Attachment) => lettersOf(name) === lettersOf(entry.name);
    for (const file of there.filter((one) => one.id && isNamed(one) && !others.has(String(one.id)))) {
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

const isNamed = (item: WorkOrder, entered: WorkOrder) => isKept(item.wo_name, entered.wo_name);
/** Nobody reports two failures of a machine under one name in a minute. */
const isAbout = (item: WorkOrder, entered: WorkOrder) =>
  isNamed(item, entered) && isKept(item.wo_asset_id || '', entered.wo_asset_id || '');
/** All that was entered stands there. The server may have filled in what was left empty. */
const holds = (item: WorkOrder, entered: WorkOrder): boolean =>
  areKept(item, entered, ['wo_description', ...ENTERED.filter((field) => entered[field])]);
/** Of a data address. */
const contentOf = (address: string) => address.split(',')[1];
