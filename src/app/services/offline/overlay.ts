import dayjs from 'dayjs';
import { Id } from '../../core/id';
import { isKept } from '../../core/same';
import { WorkOrder, WorkOrderEmployee, WorkOrderStatus, WorkOrderTask, WorkOrderTaskGroup } from '../records/work-order';
import { EmployeeChange, Entry, WorkOrderFeedback, isOf } from './entries';

/** Server and phone show the same time, give or take so many minutes. */
export const APART = 5;

/** What the server answers to the reading of a work order. */
export interface WorkOrderDetails {
  data: { item: WorkOrder; [section: string]: any };
}
/** Whose entries they are, as the server will name him. */
export interface Maker {
  name: string;
  employee: string;
}

/** Lays entries over a work order: it shows as its user left it, but for what the server refuses. */
export function lay<T extends WorkOrderDetails>(details: T, entries: readonly Entry[], by: Maker): T {
  const { data } = details;
  for (const entry of entries.filter(isOf(data.item.wo_id!))) if (!entry.refusal) layEntry(data, entry, by);
  return details;
}
function layEntry(data: WorkOrderDetails['data'], entry: Entry, by: Maker) {
  const { item } = data;
  switch (entry.queue) {
    case 'sync_status': {
      const { s: wo_status, t } = entry;
      const started = item.wo_start_time ? { wo_last_start_time: t } : { wo_start_time: t };
      const { onGoing, finished } = WorkOrderStatus;
      Object.assign(item, { wo_status }, wo_status === onGoing && started, wo_status === finished && { wo_finish_time: t });
      break;
    }
    case 'sync_fa':
      if (entry.type === 'fa') Object.assign(item, { [entry.item.field]: entry.item.value }, entry.shown);
      else data['wo_freefields'] = { ...data['wo_freefields'], [entry.item.field]: entry.item.value };
      break;
    case 'sync_employee':
      data['employees'] = changed(data['employees'] ?? [], entry.item);
      break;
    case 'sync_feedback': {
      if (isSaid(entry, by, data['wo_feedback'])) break; // the answer to it is late
      const said = { wo_id: entry.w, feedback: entry.f, feedback_saved_by: by.employee, feedback_saved_time: entry.t };
      data['wo_feedback'] = [...(data['wo_feedback'] ?? []), said];
      break;
    }
    case 'sync_acceptance':
      data['acceptance'] = { base64: entry.data_URI, found: true, time: entry.t, uploader: by.employee };
      break;
    case 'sync_task': {
      const { i, c: task_result_code, r, t: wo_task_result_time } = entry;
      const remark = r !== undefined && { wo_task_remark: r };
      Object.assign(taskIn(data, i), { task_result_code, wo_task_result_time, wo_task_result_updater: by.name }, remark);
      break;
    }
    case 'sync_reading':
      Object.assign(taskIn(data, entry.i), { reading: entry.v, parameter_last_value: entry.v, last_reading_time: entry.t });
  }
}
const changed = (rows: WorkOrderEmployee[], change: EmployeeChange) =>
  rows.map((row) => (String(row.wo_employee_id) === String(change.wo_employee_id) ? { ...row, ...change } : row));

/** Whether the server has this feedback of the user. */
export const isSaid = ({ f, t }: Entry<'sync_feedback'>, by: Maker, said: WorkOrderFeedback[] = []): boolean =>
  said.some(({ feedback, feedback_saved_by, feedback_saved_time }) => {
    const isOwn = String(feedback_saved_by).includes(by.name);
    return isOwn && isKept(feedback, f) && Math.abs(dayjs(feedback_saved_time).diff(t, 'minute')) <= APART;
  });

/** Nothing but an empty object when it is gone. */
export function taskIn({ tasks }: Record<string, any>, wo_task_id: Id): Partial<WorkOrderTask> {
  const rows = ((tasks ?? []) as WorkOrderTaskGroup[]).flatMap((group) => group.rows);
  return rows.find((task) => String(task.wo_task_id) === String(wo_task_id)) ?? {};
}
