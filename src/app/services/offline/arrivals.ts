import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api, Path, Query, url } from '../api';
import { Attachment, filesIn } from '../attachment';
import { FileService, toDataUrl } from '../device/files';
import { hhmmToSecond } from '../util.service';
import { WorkOrder, WorkOrderEmployee, WorkOrderTask, WorkOrderTaskGroup, isOpenPermit } from '../records/work-order';
import {
  Entry,
  FileMessage,
  QueuedAttachment,
  QueuedWorkOrder,
  WorkOrderFeedback,
  is,
  isEnd,
  isOf,
  isStart,
  madeBy,
  stateIn,
  workOf,
} from './entries';
import { EntryTexts } from './entry-texts';
import { OfflineQueue } from './offline-queue';

/** Seconds by which the clocks of phone and server may differ, … */
const AHEAD = 3600;
/** … and so far apart are two times of one start or stop. */
const APART = 120;
/** One reading of a work order serves all that goes to it together. */
const JUST_READ = 5000;
/** What is entered in a new work order, besides its name and the description. */
const IDS = ['wo_type_id', 'wo_priority_id', 'wo_speciality_id', 'wo_responsible_id', 'wo_project_id', 'wo_failure_mode_id'] as const;
const TIMES = ['wo_failure_time', 'wo_schedule_time', 'wo_target_time'] as const;
const STARTED = 5;
const FINISHED = 6;
const ARCHIVED = 8;
const CANCELLED = 9;

/**
 * Looks on the server before something is sent: what got no answer may have arrived, and must not stand there twice; and nothing
 * is written over what its maker hasn't seen.
 */
@Injectable({ providedIn: 'root' })
export class Arrivals {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private texts = inject(EntryTexts);
  private queue = inject(OfflineQueue);
  private userService = inject(UserService);
  private works = new Map<string, { at: number; work: Promise<Work> }>();

  /** Which of these feedbacks and readings stand there. */
  async among(entries: Entry[]): Promise<Set<Entry>> {
    const found = new Set<Entry>();
    for (const entry of entries) {
      const isThere = entry.queue === 'sync_feedback' ? this.isSaid(entry) : entry.queue === 'sync_reading' && this.isMeasured(entry);
      if (entry.tried && (await isThere)) found.add(entry);
    }
    return found;
  }
  /** The user has said it more often than he had before: whatever clocks and colleagues say. */
  private async isSaid(entry: Entry<'sync_feedback'>): Promise<boolean> {
    const { data } = await this.work(entry.w);
    if (!data || !entry.seen) return false;
    const own = (names: unknown[]) => names.filter((by) => this.isHis(by)).length;
    return own(stateIn(data, entry)) > Math.max(own(entry.seen[0]), this.queue.arrived(entry).length);
  }
  private isHis(by: unknown): boolean {
    const { code, name } = this.userService.user;
    return [code, name].some((one) => one && ` ${by} `.includes(` ${one} `));
  }
  /** Fails for a start that a permit bars by now, and for the end of work that it has kept from starting. */
  async mustBeFree(entry: Entry): Promise<void> {
    if (!isStart(entry) && !isEnd(entry)) return;
    const { wo_status, permits } = await this.work(workOf(entry)!);
    if (wo_status < STARTED && permits.some(isOpenPermit)) throw new Refusal('WO_P.DIALOG.SOME_PERMITS_ARE_STILL_OPEN');
  }
  /**
   * Which of these must not be sent any more, and why: the work is cancelled or archived, or somebody else has changed what they
   * would replace. Feedback is only said. What stands there already needs no reason.
   */
  async late(entries: Entry[]): Promise<Map<Entry, string>> {
    const late = new Map<Entry, string>();
    for (const entry of entries) {
      const id = workOf(entry);
      const data = id && entry.queue !== 'sync_feedback' ? (await this.work(id)).data : undefined;
      const why = data && this.whyLate(entry, data);
      if (why !== undefined) late.set(entry, why);
    }
    return late;
  }
  private whyLate(entry: Entry, data: Record<string, any>): string | undefined {
    const { wo_status } = data['item'];
    const now = stateIn(data, entry);
    const made = madeBy(entry);
    const isThere = now.length > 0 && now.every((value, i) => made[i] === undefined || isSame(entry, made[i], value));
    if (wo_status === CANCELLED || (wo_status === ARCHIVED && now.length)) return isThere ? '' : 'DIALOG.GONE';
    if (entry.queue === 'sync_status') return this.whyStepLate(entry, now, data);
    if (is('sync_fa')(entry) && this.isOutrun(entry, data)) return '';
    return entry.seen && !this.isKnown(now, entry, isThere) ? 'DIALOG.LOOK_AGAIN' : undefined;
  }
  /** A step goes on from what its maker has seen, or has made of it: if neither stands there, a colleague has come between. */
  private whyStepLate(entry: Entry<'sync_status'>, now: unknown[], { item, wo_feedback = [] }: Record<string, any>): string | undefined {
    const [status, since] = now;
    const isOver = item.wo_status >= FINISHED;
    const steps = this.queue.open.filter(is('sync_status')).filter(isOf(entry.w));
    const place = steps.indexOf(entry);
    // Whoever returns finished work says why: then it looks as it did before its end.
    const isAnswer = (one: WorkOrderFeedback) =>
      seconds(one.feedback_saved_time) * 1000 > entry.tried! && !this.isHis(one.feedback_saved_by);
    const isReturned = !!entry.tried && isEnd(entry) && (wo_feedback as WorkOrderFeedback[]).some(isAnswer);
    const isNow = ([was, from]: unknown[]) => was === status && (isEqual(from, since) || isNear(from, since));
    if (!isOver && (!entry.seen || (!isReturned && entry.seen.some(isNow)))) return undefined;
    // Where a colleague has done the same, hours would be lost in silence for which no clock was started.
    const begin = steps.filter((step, i) => isStart(step) && i <= place).at(-1);
    const isBooked = !begin || !!begin.clocks?.length;
    const isThere = (step: Entry<'sync_status'>) => (isBooked ? step.s === status : isNow(stateAfter(step)));
    return (isOver && item.is_finisher) || steps.slice(place).some(isThere) ? '' : 'DIALOG.LOOK_AGAIN';
  }
  /** A clock that would start with the work, which doesn't run; or one that had stopped before the server has started it anew. */
  private isOutrun(entry: Entry<'sync_fa'>, { item, employees = [] }: Record<string, any>): boolean {
    if (entry.type !== 'emp' || !entry.fills) return false;
    if (isStart(entry)) return item.wo_status !== STARTED;
    const { wo_employee_id, wo_worked_hour } = entry.item;
    const row = (employees as WorkOrderEmployee[]).find((one) => one.wo_employee_id === wo_employee_id);
    return !!entry.since && !!row?.wo_worked_time && seconds(row.wo_worked_time) > seconds(entry.since) + hhmmToSecond(wo_worked_hour)!;
  }
  /** The maker of an entry has seen it, or has made it so himself; who has set a result doesn't matter when it is the same. */
  private isKnown(now: unknown[], entry: Entry, isThere: boolean): boolean {
    const states = this.queue.alike(entry).flatMap((one) => [...(one.seen ?? []), madeBy(one)]);
    const isMeant = (value: unknown, i: number) => entry.queue === 'sync_task' && i === 2 && (isThere || this.isHis(value));
    return now.every((value, i) => isMeant(value, i) || states.some((state) => state[i] !== undefined && isSame(entry, state[i], value)));
  }
  /** What a work order has by now where an entry goes. */
  async state(entry: Entry): Promise<unknown[] | undefined> {
    const { data } = await this.work(workOf(entry)!);
    return data && stateIn(data, entry);
  }
  private work(id: Id): Promise<Work> {
    const held = this.works.get(String(id));
    if (held && held.at > Date.now() - JUST_READ) return held.work;
    const work = this.readWork(id);
    this.works.set(String(id), { at: Date.now(), work });
    work.catch(() => this.works.clear());
    return work;
  }
  private async readWork(id: Id): Promise<Work> {
    const data = await this.read(url`maintenance/work_orders/${id}`);
    return { wo_status: data['item']?.wo_status ?? 0, permits: data['permits'] ?? [], data: data['item'] && data };
  }
  /** Others may have changed something since: work orders are read again. */
  forget() {
    this.works.clear();
  }
  private async isMeasured({ p, v, t }: Entry<'sync_reading'>): Promise<boolean> {
    const { item, chart } = p ? await this.read(url`assets/parameters/${p}`) : {};
    // To the values of a non-cumulative parameter the server adds what is typed.
    const values: unknown[] = chart?.[item.parameter_type === 2 ? 'diffs' : 'values'] ?? [];
    return values.some((value, i) => Number(value) === Number(v) && dayjs(chart.labels[i]).isSame(t, 'second'));
  }

  /** The number of a new work order, if it has arrived. Others may have changed it by now: then its user tells which it is. */
  async workOrder(entry: QueuedWorkOrder): Promise<Id | undefined> {
    const { tried, sent, ...record } = entry;
    if (!tried) return undefined;
    const others = this.queue.arrived(entry).map(({ id }) => id);
    const query = { p: 1, itemsPerPage: 30, q: record.wo_name, page_type: 'i_created', order: 'wo_id', dir: 'DESC' };
    const { items = [] } = await this.read(url`maintenance/work_orders`, query);
    const alike: WorkOrder[] = [];
    for (const { wo_id } of items.filter((row: WorkOrder) => row.wo_name === record.wo_name && !others.includes(row.wo_id!))) {
      const { item } = await this.read(url`maintenance/work_orders/${wo_id}`);
      if (!item || !isSince(item.wo_creation_time, tried)) continue;
      if ([record, sent].some((version) => version && holds(item, version))) return wo_id;
      alike.push(item);
    }
    return alike.length ? this.choose(alike) : undefined;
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
    const others = known.map(({ id }) => id);
    if (entry.message) return this.fileMessage(entry, entry.message, others);
    const there = await (entry.wo_id ? this.filesOfTask(entry) : this.filesOf(entry));
    for (const file of there.filter(({ name, id }) => name === entry.name && !others.includes(id!))) {
      if (await this.isSame(file, entry)) return file;
    }
    return undefined;
  }
  /** Among the user's messages in the discussion, by its content. */
  private async fileMessage({ target_id, path }: QueuedAttachment, { type, sentAt, duration }: FileMessage, others: unknown[]) {
    const here = await toDataUrl(await this.files.read(path));
    const discussion = url`collaboration/discussions/${target_id}`;
    for (let p = 1, isNewer = true; isNewer; p++) {
      const { items = [] } = await this.read(discussion, p > 1 ? { p } : undefined);
      isNewer = items.length > 0 && isSince(items[0].sentAt, sentAt);
      const isLike = (one: any) => !one.incoming && one.type === type && Number(one.duration) === duration && isSince(one.sentAt, sentAt);
      for (const { id, base64 } of items.filter((one: any) => isLike(one) && !others.includes(one.id))) {
        const there = base64 || (await toDataUrl(await this.api.file(url`collaboration/discussions/${target_id}/files/${id}`)));
        if (contentOf(there) === contentOf(here)) return { id, not_sent: 0 as const };
      }
    }
    return undefined;
  }
  private async filesOf({ page, target_id, listed }: QueuedAttachment): Promise<Attachment[]> {
    const path = page === 'wo' ? url`maintenance/work_orders/${target_id}` : listed;
    return path ? filesIn(await this.read(path)).flat() : [];
  }
  /** The list names the task by what is to be done, and on which asset. */
  private async filesOfTask({ wo_id, target_id }: QueuedAttachment): Promise<Attachment[]> {
    const { tasks = [] } = await this.read(url`maintenance/work_orders/${wo_id!}`);
    const isIt = ({ wo_task_id }: WorkOrderTask) => String(wo_task_id) === String(target_id);
    const group = (tasks as WorkOrderTaskGroup[]).find(({ rows }) => rows.some(isIt));
    const task = group?.rows.find(isIt);
    const found: any[] = [];
    for (let p = 1, read; task && (p === 1 || read?.length); p++) {
      read = (await this.read(url`maintenance/work_orders/${wo_id!}/attachments/`, { p }))['items'];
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

interface Work {
  wo_status: number;
  permits: { permit_status: number }[];
  /** Nothing when the user may not read it. */
  data?: Record<string, any>;
}
/** The server may write a number as a text, and a duration as "01:30". */
function plain(value: unknown): string {
  const text = String(value ?? '').trim();
  if (/^\d+:\d\d(:00)?$/.test(text)) return String(hhmmToSecond(text));
  return text === '' || isNaN(Number(text)) ? text : String(Number(text));
}
export const isEqual = (a: unknown, b: unknown) => plain(a) === plain(b);
/** The server counts the minutes of a clock itself. */
const isSame = (entry: Entry, a: unknown, b: unknown) =>
  isEqual(a, b) || (entry.queue === 'sync_fa' && entry.type === 'emp' && isNear(a, b, entry.tried ? AHEAD : APART));
const isNear = (a: unknown, b: unknown, apart = APART) => Math.abs(seconds(a) - seconds(b)) <= apart;
const seconds = (value: unknown) => (/^\d+:/.test(String(value)) ? hhmmToSecond(value)! : dayjs(String(value)).unix());
/** The status that a step makes, and since when the work runs. */
const stateAfter = ({ s, t, seen }: Entry<'sync_status'>) => [s, s === STARTED ? t : seen?.[0][1]];
/** All that was entered stands there. The server may have filled in what was left empty. */
const holds = (item: WorkOrder, entered: Partial<WorkOrder>): boolean =>
  isEqual(item.wo_asset_id, entered.wo_asset_id) &&
  isEqual(item.wo_description, entered.wo_description) &&
  IDS.every((field) => !entered[field] || isEqual(item[field], entered[field])) &&
  TIMES.every((field) => !entered[field] || minute(item[field]) === minute(entered[field]));
/** Of a data address. */
const contentOf = (address: string) => address.split(',')[1];
export const minute = (time?: string | null) => (time ? dayjs(time).format('YYYY-MM-DD HH:mm') : '');
export const isSince = (time: string, entered: string | number) => !dayjs(time).isBefore(dayjs(entered).subtract(AHEAD, 'second'));
