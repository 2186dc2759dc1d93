import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';
import { WorkOrderFeedback, WorkOrderSignature } from '../../services/offline/entries';
import { taskResults } from '../../services/records/status';
import {
  WorkOrder,
  WorkOrderEmployee,
  WorkOrderFreeFieldValues,
  WorkOrderSparePart,
  WorkOrderStatus,
  WorkOrderTask,
  WorkOrderTaskGroup,
} from '../../services/records/work-order';
import type { Field } from '../../shared/form/field';
import type { Place } from '../../shared/page/places';

export interface LinkedWorkOrder {
  id: Id;
  name: string;
  status: WorkOrderStatus;
}
export interface WorkPermit {
  permit_id: Id;
  permit_wp_name: string;
  /** 0 created, 2 returned, 5 under way, 6 finished, 9 cancelled */
  permit_status: number;
}

/** All that the server tells of one work order. */
export interface WorkOrderData {
  /** `ur`: the page id of its kind. */
  item: WorkOrder & { ur?: number };
  wo_feedback: WorkOrderFeedback[];
  documents: { document_code: string; document_basename: string; document_extension: string }[];
  /** One group for each asset. */
  tasks: WorkOrderTaskGroup[];
  permits: WorkPermit[];
  attachments: Attachment[];
  sp: WorkOrderSparePart[];
  employees: WorkOrderEmployee[];
  /** The requester's signature under the work, and the one that allows its start. */
  acceptance: WorkOrderSignature;
  authorization: WorkOrderSignature;
  wo_freefields: WorkOrderFreeFieldValues;
  sop_plans: { mp_code: string; mp_name: string; mp_last_finish_time: string }[];
  /** `rate`: how much of it is done, in percent. */
  sop_wos: { wo_id: Id; wo_name: string; rate: number }[];
  previous_wos: LinkedWorkOrder[];
  son_wos: LinkedWorkOrder[];
  /** The approval of outsourced work. */
  workflow?: any;
  /** What the server can do: above 1 it lists files by task, and takes several people at once. */
  apiVersion: number;
  /** It was downloaded for work without a network: what only the server can do is not offered. */
  isCopy?: boolean;
}

/** Archived or cancelled: nobody changes it any more, and no step brings it back. */
export const isClosed = ({ wo_status }: Pick<WorkOrder, 'wo_status'>): boolean => wo_status! > 7;

/**
 * Nobody decides on these: files, phone numbers, approvals (the steps that need one ask for it), the labels of ids that stand beside
 * them, when the server has started a clock, and where it was read.
 */
export const besides =
  /^(isCopy|apiVersion|ur|type_type|attachments|documents|workflow|outsource_status|type_nb_valid|.*_phone|unsaveFeedback|.*_label|(wo_)?error_message|wo_(creation|worked|start|last_start|finish)_time)$/;

/** What colleagues say and record of their work: that holds up nobody who ends it. */
export const results = /^(wo_feedback|reading|task_result_code|wo_task_(remark|result|ff)\w*|(parameter_last|last_reading)_\w+)$/;
/** Nor that they come and go, and make other work orders of it. */
export const company = new RegExp(`${results.source}|^(employees|previous_wos|son_wos)$`);
/** What several people work on at the same time: it doesn't matter to who starts, pauses, plans or hands on the work. */
export const sideBySide =
  /^(employees|previous_wos|son_wos|tasks|sp|wo_feedback|wo_freefields|cooperations|wo_downtime|wo_prod_losses|(wo_)?(failure_m|failure_cause|maintenance_act|error_message)\w*)$/;
/** … nor that others start it (`start`), to who wants that, too. */
export const besidesStart = new RegExp(`${sideBySide.source}|^start$`);
export const isStart = ({ called, text }: Place): boolean => called.endsWith('.wo_status') && text === '5';
/** What the asset asks before work on it starts. */
const authorisations = ['', 'WO_P.DIALOG.REMINDER_NEED_AUTHORIZATION', 'WO_P.DIALOG.NOT_AUTHORIZED_YET', 'PERMIT_P.REMINDER_NEED_PERMIT'];
const options = (labels: string[]) => labels.map((label, id) => ({ id, label }));
/** What no form on its page names. */
export const names: Field<WorkOrder & WorkOrderTask>[] = [
  { key: 'wo_name', label: 'WO_P.NAME' },
  { key: 'wo_description', label: 'WO_P.DESCRIPTION' },
  { key: 'asset', id: 'wo_asset_id', label: 'ASSET' },
  { key: 'asset_safety_instruction', label: 'ASSET_P.SAFETY_INSTRUCTIONS' },
  { key: 'asset_forbidden_action', label: 'ASSET_P.FORBIDDEN_ACTIONS' },
  {
    key: 'asset_authorisation_required',
    label: 'ASSET_P.SAFETY_INSTRUCTIONS',
    kind: 'select',
    options: options(authorisations),
    hidden: true, // told only where something is asked
  },
  { key: 'cost_center', id: 'wo_cost_center_id', label: 'COST_CENTER' },
  { key: 'task_result_code', label: 'RESULT', kind: 'select', options: options(taskResults) },
];
/** To who changes one of these sections, the others don't matter. */
export const othersThan = (section: 'sp' | 'employees' | 'wo_freefields' | 'cooperations') =>
  new RegExp(`(?!^${section}$)${sideBySide.source}`);
