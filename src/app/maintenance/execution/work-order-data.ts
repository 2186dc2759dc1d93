import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';
import { WorkOrderFeedback, WorkOrderSignature } from '../../services/offline/entries';
import {
  WorkOrder,
  WorkOrderEmployee,
  WorkOrderFreeFieldValues,
  WorkOrderSparePart,
  WorkOrderStatus,
  WorkOrderTaskGroup,
} from '../../services/records/work-order';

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
  previous_wos?: LinkedWorkOrder[];
  son_wos?: LinkedWorkOrder[];
  /** The approval of outsourced work. */
  workflow?: any;
  /** What the server can do: above 1 it lists files by task, and takes several people at once. */
  apiVersion: number;
  /** It was downloaded for work without a network: what only the server can do is not offered. */
  isCopy?: boolean;
}

/** Archived or cancelled: nobody changes it any more, and no step brings it back. */
export const isClosed = ({ wo_status }: Pick<WorkOrder, 'wo_status'>): boolean => wo_status! > 7;

/** Nobody decides on these: files, the labels of ids that stand beside them, and where it was read. */
export const besides = /^(isCopy|attachments|unsaveFeedback|.*_label|(wo_)?error_message)$/;

/** What several people work on at the same time: it doesn't matter to who starts, pauses, plans or hands on the work. */
export const sideBySide =
  /^(tasks|sp|wo_feedback|wo_freefields|wo_worked_(time|hour)|wo_downtime|wo_prod_losses|(wo_)?(failure_m|failure_cause|maintenance_act)\w+)$/;
/** What the sections are called that have no titled list on its page. */
export const sectionNames = { tasks: 'TASKS', sp: 'SPARE_PARTS', employees: 'EMPLOYEES', wo_feedback: 'FEEDBACK' };
/** To who changes one of these sections, the others don't matter. */
export const othersThan = (section: 'sp' | 'employees' | 'wo_freefields' | 'cooperations') =>
  new RegExp(`^(?!${section}$)(tasks|sp|employees|wo_feedback|wo_freefields|cooperations)$`);
