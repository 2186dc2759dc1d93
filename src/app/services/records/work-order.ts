import { Id } from '../../core/id';
import { workflowLists } from '../resource';

/**
 * Work orders as the server sends them and the phone keeps them. A blank record is built with its defaults; one that the
 * server gave is used as it is, never copied through these classes.
 */

/** In the order of its life: what is finished, confirmed or archived has at least the status `finished`. */
export const WorkOrderStatus = {
  created: 0,
  waitingForParts: 1,
  waitingForOutsourcing: 2,
  scheduled: 3,
  onHold: 4,
  onGoing: 5,
  finished: 6,
  confirmed: 7,
  archived: 8,
  cancelled: 9,
} as const;
export type WorkOrderStatus = (typeof WorkOrderStatus)[keyof typeof WorkOrderStatus];

/** The lists and records that the server tells with one. */
export const workOrderLists = [
  ...['wo_feedback', 'documents', 'tasks', 'tasks.rows', 'permits', 'attachments', 'sp', 'employees'],
  ...['sop_plans', 'sop_wos', 'previous_wos', 'son_wos', ...workflowLists],
  ...['acceptance.', 'authorization.', 'wo_freefields.'],
];

/** Takes from `source` the fields that `record` has and that hold something. */
function fill<T extends object>(record: T, source: Partial<T> | undefined, fixed: (keyof T)[] = []): void {
  for (const field of Object.keys(record) as (keyof T)[]) {
    if (source?.[field] && !fixed.includes(field)) record[field] = source[field]!;
  }
}

export class WorkOrder {
  wo_id: Id | null = null;
  wo_name = '';
  wo_status: WorkOrderStatus | null = null;
  wo_asset_id: Id | null = null;
  asset = '';
  asset_code = '';
  asset_name = '';
  nature = 0;
  responsible = '';
  wo_responsible_phone: string | null = null;
  wo_creation_time = '';
  wo_failure_time = '';
  wo_schedule_time = '';
  wo_target_time = '';
  wo_finish_time: string | null = null;
  is_finisher: boolean | number = false;
  wo_finisher = '';
  wo_downtime: string | null = null;
  wo_prod_losses: string | null = null;
  conf_pl = '';
  wo_responsible_id: Id | null = null;
  wo_description = '';
  /** A text; a work order made without a network holds its list of `WorkOrderFeedback` here. */
  wo_feedback: any = '';
  wo_impact_function = '';
  mr_requester = '';
  mr_requester_phone: string | null = null;
  wo_creator = '';
  wo_creator_id: Id | null = null;
  wo_responsible = '';
  mr_request_time = '';
  wo_start_time = '';
  wo_last_start_time = '';
  wo_previous_wo_id: Id | null = null;
  wo_error_message_id: Id | null = null;
  wo_error_message = '';
  wo_failure_mode_id: Id | null = 0;
  wo_failure_mode_label = '';
  failure_mode = '';
  wo_failure_mechanism_subdivision_id: Id | null = 0;
  failure_mechanism = '';
  wo_failure_cause_subdivision_id: Id | null = 0;
  failure_cause = '';
  wo_maintenance_activity_id: Id | null = 0;
  maintenance_activity = '';
  wo_cost_center_id: Id | null = null;
  wo_external_cost: number | null = null;
  wo_contract_id: Id | null = null;
  contract_code = '';
  contract_name = '';
  mp_id: Id | null = null;
  mp_code = '';
  wo_project_id: Id | null = null;
  project_code = '';
  project_name = '';
  error_message = '';
  wo_confirmation: number | null = null;
  wo_confirmation_time = '';
  wo_confirmor = '';
  location = '';
  contract = '';
  project = '';
  speciality = '';
  wo_speciality_id: Id | null = null;
  priority = '';
  wo_priority_id: Id | null = null;
  type = '';
  type_code = '';
  wo_type_id: Id | null = null;
  /** "CORR" corrective, "PREV" preventive, "IMP" improvement: always in upper case in a record. */
  type_type = 'CORR';
  parent_location = '';
  cost_center = '';
  /** 0 nothing, 1 a reminder, 2 a signature before the start, 3 a finished work permit and no open one */
  asset_authorisation_required = 0;
  asset_safety_instruction = '';
  asset_forbidden_action = '';
  asset_sop_id: Id | null = '';
  is_evaluated = false;
  type_nb_valid = 0;

  constructor(source?: Partial<WorkOrder>) {
    fill<WorkOrder>(this, source, ['is_evaluated']);
  }
}

export class WorkOrderEmployee {
  wo_employee_id: Id | null = null;
  employee_id: Id | null = null;
  speciality: string | null = null;
  wo_employee_speciality_id: Id | null = null;
  wo_allocated_time: string | null = null;
  wo_allocated_hour: string | null = null;
  /** When the work clock was started; it stays set after the clock stops. */
  wo_worked_time: string | null = null;
  /** "HH:MM" */
  wo_worked_hour: string | null = null;
  employee = '';
  employee_code = '';
  employee_name = '';
  employee_ff_4 = '';
  helpers = '';
  tasks = '';

  constructor(source?: Partial<WorkOrderEmployee>) {
    fill<WorkOrderEmployee>(this, source);
  }
}

export class WorkOrderFreeFieldValues {
  [field: string]: unknown;
  wo_valid_remarks = '';
  wo_valid1_remarks: string | null = null;
  wo_valid1_by: string | null = null;
  wo_valid1_time: string | null = null;
  wo_valid2_remarks: string | null = null;
  wo_valid2_by: string | null = null;
  wo_valid2_time: string | null = null;
  wo_valid3_by: string | null = null;
  wo_valid3_time: string | null = null;
  wo_valid3_remarks: string | null = null;
  wo_valid4_by: string | null = null;
  wo_valid4_time: string | null = null;
  wo_valid4_remarks: string | null = null;
  wo_failure_mode_comment = '';
  wo_failure_mechanism_comment = '';
  wo_failure_cause_comment = '';
  wo_maintenance_activity_comment = '';
  /** 0, 1 or 2 not submitted, 5 in approval, 6 approved */
  outsource_status = 0;

  constructor(source?: Record<string, unknown>) {
    for (let i = 1; i <= 20; i++) this[`wo_ff_${i}`] = '';
    fill<Record<string, unknown>>(this, source, ['outsource_status']);
  }
}

export const TaskResult = { notDone: 0, done: 1, issueFixed: 2, problemFound: 3, notAvailable: 4 } as const;
export type TaskResultCode = (typeof TaskResult)[keyof typeof TaskResult];

export class WorkOrderTask {
  [freeField: `wo_task_ff_${number}`]: string;
  wo_task_id: Id | null;
  wo_task_from_mp = 0;
  /** What is scanned before a result is recorded: 0 nothing, 1 the asset's code, 2 the RFID tag, 3 the NFC tag `rfid_code` */
  wo_task_man_scan = 0;
  task_id: Id | null;
  task_name = '';
  mp_task_details = '';
  mp_task_attachment = '';
  /** 1: the result is chosen among the plan task's free fields */
  mp_task_ff_clickable = 0;
  parameter_unit = '';
  parameter_code = '';
  parameter_id: Id | null = null;
  parameter = '';
  reading: number | null = null;
  task_result_code: TaskResultCode = 0;
  rfid_code = '';
  /** 1: every result but 4 needs a remark */
  req_remarks = 0;
  wo_task_remark = '';
  wo_task_result = '';
  wo_task_result_time = '';
  wo_task_result_updater = '';
  /** 1: results 1, 2 and 3 need a picture */
  mp_task_req_pic = 0;
  parameter_alarm_high: number | null = null;
  parameter_alarm_low: number | null = null;
  parameter_warning_low: number | null = null;
  parameter_warning_high: number | null = null;
  parameter_last_value: number | null = null;
  last_reading_time?: string;

  constructor(source?: Partial<Pick<WorkOrderTask, 'wo_task_id' | 'task_id'>>) {
    this.wo_task_id = source?.wo_task_id || null;
    this.task_id = source?.task_id || null;
    for (let i = 1; i <= 10; i++) this[`wo_task_ff_${i}`] = '';
  }
}

export interface WorkOrderTaskGroup {
  asset_id: Id | null;
  asset: string;
  rows: WorkOrderTask[];
}

/** Work doesn't start before it is finished or cancelled. */
export const isOpenPermit = ({ permit_status }: { permit_status: number }): boolean => permit_status <= 5;

/** One spare part planned for a work order. */
export class WorkOrderSparePart {
  wo_spare_part_id: Id | null = null;
  sp_id: Id | null = null;
  sp = '';
  sp_unit = '';
  sp_storage_bin = '';
  sp_current_quantity: number | null = null;
  sp_issued_quantity: number | null = null;
  wo_sp_planned_quantity: number | null = null;
  issued_qty = '';
  total_issue_qty: number | string | null = '';
  total_return_qty = '';
  /** How many parts were replaced too early. */
  wo_sp_cond_safe: number | null = null;
  /** How many parts were replaced at the right time. */
  wo_sp_cond_ok: number | null = null;
  /** How many parts were replaced too late. */
  wo_sp_cond_unfit: number | null = null;
  wo_logistic_delay_start = '';
  wo_logistic_delay_end = '';
  wo_sp_remarks = '';
}

export interface WorkOrderFeedback {
  wo_id: number;
  feedback: string;
  feedback_saved_by: string;
  feedback_saved_time: string;
}
export interface WorkOrderSignature {
  base64: string;
  found: boolean;
  time: string;
  uploader: string;
}
