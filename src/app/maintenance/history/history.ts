/*
 * Describes the archive's data as the history pages receive it. ArchivedWorkOrderRow is what a
 * list row needs, ArchivedWorkOrder holds the record's own fields, and ArchivedSections the lists
 * that come with it. These are types only, so nothing checks an answer against them at run time.
 */
import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';
import { WorkOrderStatus } from '../../services/records/work-order';
import type { WorkPermit } from '../execution/work-order-data';
import type { WorkOrderTile } from '../orders/work-order-lists';

/** Work orders that have ended, as the archive keeps them. Nothing in it can be changed. */
export type ArchivedWorkOrderRow = Pick<WorkOrderTile, 'wo_id' | 'wo_name' | 'asset_code' | 'asset_name' | 'time' | 'status'>;

export interface ArchivedWorkOrder {
  wo_id: Id;
  wo_name: string;
  asset: string;
  asset_id: Id;
  wo_type: string;
  wo_priority: string;
  wo_speciality: string;
  /** Tells which free fields show. */
  type_code: string;
  wo_status: WorkOrderStatus;
  wo_creator: string;
  wo_responsible: string;
  wo_archiver: string;
  wo_creation_time: string;
  wo_failure_time: string;
  wo_schedule_time: string;
  wo_target_time: string;
  wo_finish_time: string;
  wo_archive_time: string;
  /**
   * The page treats the two empty cases differently: null is drawn as a dash, while an empty
   * string leaves out the whole section.
   */
  wo_description: string | null;
  wo_feedback: string;
  mp_code: string;
  failure_mode: string;
  /** Misspelt by the server. */
  failiure_mechanism: string;
  failure_cause: string;
  maintenance_activity: string;
  wo_downtime: string;
  wo_prod_losses: string;
}
export interface ArchivedTask {
  /**
   * When this is empty or 0, the page puts the task's name into the link instead.
   */
  task_id: Id;
  task_name: string;
  /** 1 a code, 2 an RFID tag, 3 an NFC tag was scanned for it. */
  wo_task_man_scan: number;
  parameter: string;
  reading: number | string | null;
  /**
   * Null and 0 both mean that the task does not count as done when the page judges its group.
   */
  task_result_code: number | null;
  wo_task_details: string;
  wo_task_remark: string;
}
/**
 * Tasks are grouped under an asset, and its name also goes into each task's link as a query
 * parameter.
 */
export interface ArchivedTaskGroup {
  asset: string;
  rows: ArchivedTask[];
}
export interface ArchivedEmployee {
  employee_code: string;
  employee_name: string;
  employee_speciality_code: string;
  employee_speciality_name: string;
  wo_allocated_time: string;
  wo_allocated_hour: string;
  wo_worked_time: string;
  /** "HH:MM:SS" */
  wo_worked_hour: string;
}
export interface ArchivedSparePart {
  sp_code: string;
  sp_name: string;
  wo_sp_planned_quantity: number;
  wo_sp_cond_safe: number;
  wo_sp_cond_ok: number;
  wo_sp_cond_unfit: number;
  wo_logistic_delay_start: string;
  wo_logistic_delay_end: string;
}

/**
 * The page shows these lists beside the work order itself, and replaces the last one by its first
 * record.
 */
export interface ArchivedSections {
  tasks: ArchivedTaskGroup[];
  permits: WorkPermit[];
  employees: ArchivedEmployee[];
  sp: ArchivedSparePart[];
  attachments: Attachment[];
  /** One record, or none. */
  wo_freefields: Record<string, any>[];
}
