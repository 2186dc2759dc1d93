import dayjs from 'dayjs';
import { Id } from '../../core/id';
import { isKept } from '../../core/same';
import { WorkOrder, WorkOrderEmployee, WorkOrderFeedback, WorkOrderStatus, WorkOrderTask, WorkOrderTaskGroup } from '../records/work-order';
import { EmployeeChange, Entry, NewWorkOrder, isOf } from './changes';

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
/** A work order that was made here, as its user sees it: a timestamp stands in for its number. */
export function newWorkOrder({ wo_id, record }: NewWorkOrder, entries: Entry[], by: Maker): WorkOrderDetails {
  return lay({ data: { item: { ...record, wo_id }, wo_feedback: [] } }, entries, by);
}
function layEntry(data: WorkOrderDetails['data'], entry: Entry, by: Maker) {
  const { item } = data;
  const { time } = entry;
  switch (entry.kind) {
    case 'status': {
      const { status: wo_status } = entry;
      const started = item.wo_start_time ? { wo_last_start_time: time } : { wo_start_time: time };
      const { onGoing, finished } = WorkOrderStatus;
      Object.assign(item, { wo_status }, wo_status === onGoing && started, wo_status === finished && { wo_finish_time: time });
      break;
    }
    case 'field':
      Object.assign(item, { [entry.field]: entry.value }, entry.shown);
      break;
    case 'freefield':
      data['wo_freefields'] = { ...data['wo_freefields'], [entry.field]: entry.value };
      break;
    case 'employee':
      data['employees'] = changed(data['employees'] ?? [], entry.employee);
      break;
    case 'feedback': {
      if (isSaid(entry, by, data['wo_feedback'])) break; // the answer to it is late
      const said = { wo_id: entry.wo_id, feedback: entry.text, feedback_saved_by: by.employee, feedback_saved_time: time };
      data['wo_feedback'] = [...(data['wo_feedback'] ?? []), said];
      break;
    }
    case 'signature':
      data['acceptance'] = { base64: entry.data_URI, found: true, time, uploader: by.employee };
      break;
    case 'task': {
      const { code: task_result_code, remark } = entry;
      const result = { task_result_code, wo_task_result_time: time, wo_task_result_updater: by.name };
      Object.assign(taskIn(data, entry.wo_task_id), result, remark !== undefined && { wo_task_remark: remark });
      break;
    }
    case 'reading':
      Object.assign(taskIn(data, entry.wo_task_id), { reading: entry.value, parameter_last_value: entry.value, last_reading_time: time });
  }
}
const changed = (rows: WorkOrderEmployee[], change: EmployeeChange) =>
  rows.map((row) => (String(row.wo_employee_id) === String(change.wo_employee_id) ? { ...row, ...change } : row));

/** Whether the server has this feedback of the user. */
export const isSaid = ({ text, time }: Entry<'feedback'>, by: Maker, said: WorkOrderFeedback[] = []): boolean =>
  said.some(({ feedback, feedback_saved_by, feedback_saved_time }) => {
    const isOwn = String(feedback_saved_by).includes(by.name);
    return isOwn && isKept(feedback, text) && Math.abs(dayjs(feedback_saved_time).diff(time, 'minute')) <= APART;
  });

/** Nothing but an empty object when it is gone. */
export function taskIn({ tasks }: Record<string, any>, wo_task_id: Id): Partial<WorkOrderTask> {
  const rows = ((tasks ?? []) as WorkOrderTaskGroup[]).flatMap((group) => group.rows);
  return rows.find((task) => String(task.wo_task_id) === String(wo_task_id)) ?? {};
}
