import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, Query, customUrl, url } from '../api';
import { Resource } from '../resource';
import { TaskResultCode, WorkOrder, WorkOrderEmployee, WorkOrderStatus, workOrderLists } from './work-order';

/** The server takes these again without harm: one that failed is sent once more. */
const AGAIN: CallOptions = { again: true };

@Injectable({ providedIn: 'root' })
export class WorkOrderService extends Resource<WorkOrder> {
  protected path = url`maintenance/work_orders`;
  protected override recordLists = workOrderLists;

  override read(id: Id, query: Query = { with_base64: 1 }, options?: CallOptions) {
    return super.read(id, query, options);
  }
  override add(record: WorkOrder) {
    return this.post(record, 15_000);
  }
  /** Makes a work order; `data.id` is its number. */
  post(record: object, timeout: number): Promise<{ data: { id: Id } }> {
    return this.api.post(this.path, record, { timeout });
  }
  override update(id: Id, record: WorkOrder) {
    return this.api.put(this.at(id), record, AGAIN);
  }
  override patch(id: Id, field: string, value: unknown) {
    const option = field === 'wo_error_message_id' ? 'oldMessage' : '';
    return this.api.patch(this.at(id), { field, value, option }, AGAIN);
  }

  readWoHistory(id: Id) {
    return this.api.get(url`maintenance/work_orders/${id}/history/?with_permit`);
  }
  readPlannedSpareParts(id: Id, location_id: Id) {
    return this.api.get(url`maintenance/work_orders_sp/${id}`, { location_id });
  }
  getSop(assetCode: string, after_sop: unknown) {
    return this.api.get(url`assets/register/${assetCode}/details/sop`, { after_sop });
  }
  browseAttachments(id: Id, p: number) {
    return this.api.get(
      url`maintenance/work_orders/${id}/attachments/`,
      { p },
      { lists: ['items', 'items.tasks', 'items.tasks.attachments'] },
    );
  }
  browseWOLocStructure(parent: Id, from_level: number, q: string) {
    return this.api.get(customUrl`location_structure/${parent}`, { from_level, q });
  }

  updateWoAsset(id: Id, asset_code: string) {
    return this.api.put(url`maintenance/work_orders_asset/${id}`, { asset_code }, AGAIN);
  }
  scheduleWorkOrder(id: Id, schedule: object) {
    return this.api.put(this.at(id, 'schedule'), schedule, AGAIN);
  }
  saveFeedBack(id: Id, wo_feedback: string) {
    return this.api.post(this.at(id, 'feedback'), { wo_feedback });
  }

  setStatus(id: Id, wo_status: WorkOrderStatus) {
    return this.api.put(this.at(id, 'status'), { wo_status }, { ...AGAIN, lists: ['conflicts'] });
  }
  archive(wo_id: Id) {
    return this.api.post(url`maintenance/work_orders_delete/?check_conflict`, { wo_id, action: 'archive' });
  }
  cancel(wo_id: Id, cancel_reason: string) {
    return this.api.post(url`maintenance/work_orders_delete/?check_conflict&no_error=true`, { wo_id, action: 'cancel', cancel_reason });
  }
  validWorkOrder(id: Id, level: number, wo_valid_remarks: string) {
    return this.api.post(this.at(id, 'valid', level), { wo_valid_remarks });
  }
  returnWorkOrder(id: Id, wo_feedback: string) {
    return this.api.post(url`maintenance/work_orders/${id}/return/`, { wo_feedback });
  }
  confirm(id: Id, confirmation: object) {
    return this.api.put(url`maintenance/work_orders_confirmation/${id}`, { field: 'wo_confirmation', ...confirmation }, AGAIN);
  }
  confirmBatch(confirmation: { wo_ids: Id[]; wo_confirmation: unknown; wo_feedback: string }) {
    return this.api.post(url`maintenance/work_orders_confirmation_batch`, confirmation);
  }
  /** `type`: 1 authorisation, 2 acceptance */
  addSignature(id: Id, signature: { data_URI: string; type: 1 | 2; asset_id: unknown }) {
    return this.api.post(this.at(id, 'signature'), signature, { lists: ['conflicts', 'sops'] });
  }
  /** The ratings that belong to the confirmation. */
  loadMicEvaluations(id: Id) {
    return this.api.get(url`maintenance/work_orders/${id}/confirmation_evaluations`);
  }
  evaluateWorkOrder(id: Id, wo_confirmation: number, evaluations: object[]): Promise<{ data: { user: string; time: string } }> {
    return this.api.post(url`maintenance/work_orders/${id}/confirmation_evaluations/`, { wo_confirmation, evaluations });
  }
  getEvaluations(id: Id) {
    return this.api.get(url`maintenance/work_orders/${id}/evaluations/`);
  }
  evaluateEmployees(id: Id, evaluations: object[]) {
    return this.api.post(this.at(id, 'evaluations'), { evaluations });
  }

  addEmployee(id: Id, employee: Partial<WorkOrderEmployee>) {
    return this.api.post(url`maintenance/work_orders/${id}/employees/`, employee);
  }
  addEmployeeBatch(id: Id, employees: Partial<WorkOrderEmployee>[]) {
    return this.api.post(url`maintenance/work_orders/${id}/employees_batch/`, employees);
  }
  addWOEmpBatch(batch: { employees: Partial<WorkOrderEmployee>[]; wo_ids: Id[] }) {
    return this.api.post(url`maintenance/work_orders/0/employees_batch/`, batch);
  }
  updateEmployee(id: Id, line: Id, employee: Partial<WorkOrderEmployee>, action?: 'start' | 'stop', options?: CallOptions) {
    const path = url`maintenance/work_orders/${id}/employees/${line}`;
    const actions = {
      start: url`maintenance/work_orders/${id}/employees/${line}?start_worked_time`,
      stop: url`maintenance/work_orders/${id}/employees/${line}?stop_worked_time`,
    };
    return this.api.put(action ? actions[action] : path, employee, { ...AGAIN, ...options });
  }
  patchEmployee(id: Id, line: Id, field: string, value: unknown) {
    return this.api.patch(this.at(id, 'employees', line), { field, value }, AGAIN);
  }
  deleteEmployee(id: Id, line: Id) {
    return this.api.delete(this.at(id, 'employees', line));
  }

  addSp(id: Id, line: object) {
    return this.api.post(url`maintenance/work_orders/${id}/sp/`, line);
  }
  updateSp(id: Id, line: Id, record: object) {
    return this.api.put(this.at(id, 'sp', line), record, AGAIN);
  }
  patchSp(id: Id, line: Id, field: string, value: unknown) {
    return this.api.patch(this.at(id, 'sp', line), { field, value }, AGAIN);
  }
  deleteSp(id: Id, line: Id) {
    return this.api.delete(this.at(id, 'sp', line));
  }

  /** A result without a remark leaves the remark as it is. */
  feedbackTask(id: Id, task: Id, result: { wo_task_remark?: string; task_result_code: TaskResultCode }) {
    return this.api.put(this.at(id, 'tasks', task), result, AGAIN);
  }
  setEqpNotAvailable(id: Id, result: { wo_task_remark: string; task_result_code: TaskResultCode; asset_id: unknown }) {
    return this.api.put(url`maintenance/work_orders_tasks_not_available/${id}`, result, AGAIN);
  }
  /** `date`: the phone's local time "YYYY-MM-DD HH:mm:ss" */
  saveTaskReading(parameter: string, value: unknown, wo_task_id: Id, date: string) {
    return this.api.post(url`assets/parameters/${parameter}/readings/`, { value, wo_task_id, date });
  }
  updateTasksFreefield(id: Id, task: Id, wo_task_result: string) {
    return this.api.post(this.at(id, 'tasks_freefields', task), { wo_task_result });
  }
  patchTaskFreefield(id: Id, task: Id, field: string, value: unknown) {
    return this.api.patch(url`maintenance/work_orders_tasks/${id}/freefields/${task}`, { field, value }, AGAIN);
  }
  patchFreefield(id: Id, field: string, value: unknown) {
    return this.api.patch(this.at(id, 'freefields', 1), { field, value }, AGAIN);
  }
  addTask(id: Id, task: object) {
    return this.api.post(url`maintenance/work_orders/${id}/tasks/`, task);
  }
  addTaskGroup(id: Id, group: object) {
    return this.api.post(url`maintenance/work_orders/${id}/taskgroup/`, group);
  }
  deleteTask(id: Id, task: Id) {
    return this.api.delete(this.at(id, 'tasks', task));
  }

  /** `table`: "wo_ft1", "wo_ft2" or "wo_ft3" */
  readFreeTable(id: Id, table: string) {
    return this.api.get(this.at(id, 'freetables', table));
  }
  updateFreeTable(id: Id, table: string, line: object) {
    return this.api.post(this.at(id, 'freetables', table), line);
  }
  /** A line is addressed by its own id, where other paths have the work order's. */
  patchFreeTable(line: Id, table: string, record: object) {
    return this.api.put(this.at(line, 'freetables', table), record, AGAIN);
  }
  deleteLineFreeTable(line: Id, table: string) {
    return this.api.delete(this.at(line, 'freetables', table));
  }

  browseHistory(query: Query) {
    return this.api.get(url`maintenance/history`, query);
  }
  readHistory(id: Id) {
    return this.api.get(url`maintenance/history/${id}`);
  }
  readPrintContent(id: Id): Promise<{ content: string }> {
    return this.api.get(url`print/work_order/${id}`);
  }
  readTasksImage(name: string) {
    return this.api.file(url`files/tasks/${name}`);
  }
}
