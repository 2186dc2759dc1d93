import { Id } from '../../core/id';
import { WorkOrder, WorkOrderEmployee, WorkOrderStatus, WorkOrderTaskGroup } from '../records/work-order';
import { EmployeeChange, Entry, is, isOf, isStart, labelOf } from './entries';

/** What the server answers to the reading of a work order. */
export interface WorkOrderDetails {
  data: { item: WorkOrder; [section: string]: any };
}
/** Whose entries they are, as the server will name him. */
export interface Maker {
  name: string;
  employee: string;
}

/** Lays entries over a work order: it shows as its user left it. */
export function lay<T extends WorkOrderDetails>(details: T, entries: readonly Entry[], by: Maker): T {
  const { data } = details;
  const { item } = data;
  const here = entries.filter(isOf(item.wo_id!));
  const steps = here.filter(is('sync_status'));
  item.wo_status = statusAfter(item.wo_status!, steps.at(-1)?.s);
  item.wo_last_start_time = steps.filter(isStart).at(-1)?.t ?? item.wo_last_start_time;
  for (const entry of here) {
    if (entry.queue === 'sync_status') for (const clock of entry.clocks ?? []) layRow(data, clock);
    if (entry.queue === 'sync_fa') layValue(data, entry);
    if (entry.queue === 'sync_feedback') {
      const { w, f, t } = entry;
      const said = { wo_id: w, feedback: f, feedback_saved_by: by.employee, feedback_saved_time: t };
      data['wo_feedback'] = [...(data['wo_feedback'] ?? []), said];
    }
    if (entry.queue === 'sync_acceptance')
      data['acceptance'] = { base64: entry.data_URI, found: true, time: entry.t ?? '', uploader: by.employee };
  }
  for (const task of ((data['tasks'] ?? []) as WorkOrderTaskGroup[]).flatMap(({ rows }) => rows)) {
    const ofTask = ({ i }: { i: Id }) => String(i) === String(task.wo_task_id);
    for (const { c, r = task.wo_task_remark, t } of entries.filter(is('sync_task')).filter(ofTask))
      Object.assign(task, { task_result_code: c, wo_task_remark: r, wo_task_result_time: t, wo_task_result_updater: by.name });
    const reading = entries.filter(is('sync_reading')).filter(ofTask).at(-1);
    if (reading) Object.assign(task, { reading: reading.v, parameter_last_value: reading.v, last_reading_time: reading.t });
  }
  return details;
}
function layValue(data: WorkOrderDetails['data'], entry: Entry<'sync_fa'>) {
  if (entry.type === 'emp') return layRow(data, entry.item);
  const { field, value } = entry.item;
  if (entry.type === 'fa') Object.assign(data.item, { [field]: value }, entry.shown);
  else data['wo_freefields'] = { ...data['wo_freefields'], [field]: value };
}
function layRow(data: WorkOrderDetails['data'], changed: EmployeeChange) {
  const isIt = ({ wo_employee_id }: WorkOrderEmployee) => String(wo_employee_id) === String(changed.wo_employee_id);
  data['employees'] = ((data['employees'] ?? []) as WorkOrderEmployee[]).map((row) => (isIt(row) ? { ...row, ...changed } : row));
}

/** A status that waits doesn't bring back work that is over. */
export const statusAfter = <Status extends number>(now: Status, waiting?: WorkOrderStatus): Status | WorkOrderStatus =>
  waiting === undefined || now > 7 || (now > 5 && waiting < 6) ? now : waiting;
/** A choice that the server has refused goes back; what was typed stays. */
export const isShown = (entry: Entry): boolean => !entry.refusal || !['STATUS', 'TASKS', 'EMPLOYEES'].includes(labelOf(entry));
