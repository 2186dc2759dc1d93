import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api, CallOptions, Path, Query, url } from '../api';
import { Attachment, filesIn } from '../attachment';
import { FileService } from '../device/files';
import { WorkOrder, WorkOrderTask, WorkOrderTaskGroup, isOpenPermit } from '../records/work-order';
import { Entry, QueuedAttachment, QueuedWorkOrder, WorkOrderFeedback, isStart, likenessOf, workOf } from './entries';
import { OfflineQueue } from './offline-queue';

/** Seconds by which the phone's clock may be ahead of the server's. */
const AHEAD = 300;
/** The time of a reading is the phone's own. */
const SAME_CLOCK = 2;
/** In seconds: entries of one run ask for the same work order. */
const JUST_READ = 5;
const STARTED = 5;
const FINISHED = 6;
const CANCELLED = 9;

/** Looks on the server for what was sent without an answer: it may have arrived, and must not stand there twice. */
@Injectable({ providedIn: 'root' })
export class Arrivals {
  private api = inject(Api);
  private files = inject(FileService);
  private queue = inject(OfflineQueue);
  private userService = inject(UserService);

  /** Which of these feedbacks and readings stand there; each of what is alike stands for one. So does a status of work that is over. */
  async among(entries: Entry[]): Promise<Set<Entry>> {
    const found = new Set<Entry>();
    const there = new Map<string, string[]>();
    for (const entry of entries) {
      if (entry.queue === 'sync_status' && (await this.isOver(entry))) found.add(entry);
      if (entry.queue !== 'sync_feedback' && entry.queue !== 'sync_reading') continue;
      const like = likenessOf(entry);
      const times = there.get(like) ?? (await (entry.queue === 'sync_reading' ? this.readings(entry) : this.feedback(entry)));
      there.set(like, times);
      const at = times.findIndex((time) => (entry.queue === 'sync_reading' ? apart(time, entry.t) <= SAME_CLOCK : isSince(time, entry.t)));
      if (at < 0) continue;
      times.splice(at, 1);
      found.add(entry);
    }
    return found;
  }
  /** Finished since by somebody else, or by a call without an answer: it must not be brought back. */
  private async isOver({ w }: Entry<'sync_status'>): Promise<boolean> {
    return (await this.work(w)).wo_status >= FINISHED;
  }
  /** Fails for what was done on work that is cancelled by now, and for a start that a permit bars; feedback is only said. */
  async mustStillCount(entry: Entry): Promise<void> {
    const id = workOf(entry);
    if (!id || entry.queue === 'sync_feedback') return;
    const { wo_status, permits } = await this.work(id);
    if (wo_status === CANCELLED) throw new Refusal('DIALOG.GONE');
    if (isStart(entry) && wo_status < STARTED && permits.some(isOpenPermit)) throw new Refusal('WO_P.DIALOG.SOME_PERMITS_ARE_STILL_OPEN');
  }
  private async work(id: Id): Promise<{ wo_status: number; permits: { permit_status: number }[] }> {
    const { item, permits = [] } = await this.read(url`maintenance/work_orders/${id}`, {}, { cache: JUST_READ });
    return { wo_status: item?.wo_status ?? 0, permits };
  }
  private async feedback(entry: Entry<'sync_feedback'>): Promise<string[]> {
    const { wo_feedback = [] } = await this.read(url`maintenance/work_orders/${entry.w}`);
    const { name } = this.userService.user;
    const said = (wo_feedback as WorkOrderFeedback[]).filter(
      (one) => one.feedback === entry.f && ` ${one.feedback_saved_by} `.includes(` ${name} `),
    );
    const times = said.map(({ feedback_saved_time }) => feedback_saved_time);
    for (const { t } of this.queue.arrived(entry)) {
      const [its] = [...times].sort((a, b) => apart(a, t!) - apart(b, t!));
      if (its) times.splice(times.indexOf(its), 1);
    }
    return times;
  }
  private async readings({ p, v }: Entry<'sync_reading'>): Promise<string[]> {
    const { item, chart } = p ? await this.read(url`assets/parameters/${p}`) : {};
    // To the values of a non-cumulative parameter the server adds what is typed.
    const values: unknown[] = chart?.[item.parameter_type === 2 ? 'diffs' : 'values'] ?? [];
    return values.flatMap((value, i) => (Number(value) === Number(v) ? [chart.labels[i]] : []));
  }

  /** The number of a new work order. */
  async workOrder(entry: QueuedWorkOrder): Promise<Id | undefined> {
    const { timestamp, sent, ...record } = entry;
    const others = this.queue.arrived(entry).map(({ id }) => id);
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
    const known = this.queue.arrived(entry).filter(({ path }) => path !== entry.path); // itself, if another tab has sent it
    const others = known.map(({ id }) => id);
    const there = await (entry.wo_id ? this.filesOfTask(entry) : this.filesOf(entry));
    for (const file of there.filter(({ name, id }) => name === entry.name && !others.includes(id!))) {
      if (await this.isSame(file, entry)) return file;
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
  private async read(path: Path, query?: Query, options?: CallOptions): Promise<Record<string, any>> {
    try {
      return (await this.api.get(path, query, options)).data;
    } catch (e) {
      if (e instanceof HttpErrorInfo && [403, 404].includes(e.status!)) return {};
      throw e;
    }
  }
}

const minute = (time?: string | null) => (time ? dayjs(time).format('YYYY-MM-DD HH:mm') : '');
const apart = (a: string, b: string) => Math.abs(dayjs(a).diff(dayjs(b), 'second'));
const isSince = (time: string, entered: string | number) => !dayjs(time).isBefore(dayjs(entered).subtract(AHEAD, 'second'));
