import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';
import {
  WorkOrder,
  WorkOrderEmployee,
  WorkOrderFeedback,
  WorkOrderFreeFieldValues,
  WorkOrderSignature,
  WorkOrderSparePart,
  WorkOrderStatus,
  WorkOrderTaskGroup,
} from '../../services/records/work-order';
import type { PermitStatus } from '../permits/permit';

export interface LinkedWorkOrder {
  id: Id;
  name: string;
  status: WorkOrderStatus;
}
export interface WorkPermit {
  permit_id: Id;
  permit_wp_name: string;
  permit_status: PermitStatus;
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
export const isClosed = ({ wo_status }: Pick<WorkOrder, 'wo_status'>): boolean => wo_status! >= WorkOrderStatus.archived;
/** The work itself has ended, whatever has become of it since. */
export const isFinished = ({ wo_status }: Pick<WorkOrder, 'wo_status'>): boolean => wo_status! >= WorkOrderStatus.finished;
export const hasStarted = ({ wo_status }: Pick<WorkOrder, 'wo_status'>): boolean => wo_status! >= WorkOrderStatus.onGoing;
