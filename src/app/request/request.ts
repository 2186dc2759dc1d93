import { Id } from '../core/id';
import { Attachment } from '../services/attachment';
import { StatusObject } from '../services/records/status';

/** One that is validated has a work order. */
export const RequestStatus = { created: 0, preValidated: 1, validated: 6 } as const;
export type RequestStatus = (typeof RequestStatus)[keyof typeof RequestStatus];

const statuses = new Map<unknown, StatusObject>([
  [RequestStatus.created, { buttonLabel: 'CREATED', color: 'light' }],
  [RequestStatus.preValidated, { buttonLabel: 'PRE_VALIDATED', color: 'warning' }],
  [RequestStatus.validated, { buttonLabel: 'VALIDATED', color: 'success' }],
]);
export const DECLINED: StatusObject = { buttonLabel: 'CANCELLED', color: 'danger' };
export const requestStatus = (code: unknown): StatusObject => statuses.get(code) ?? { buttonLabel: 'UNDEFINED', color: 'light' };

/** A user's report of a failure, as the server sends it and takes it back; customers add fields of their own. */
export class MaintenanceRequest {
  mr_id: Id | null = null;
  mr_name = '';
  mr_asset_id: Id | null = null;
  asset_code: string | null = null;
  asset = '';
  location = '';
  mr_failure_time = '';
  mr_description = '';
  mr_type_id: Id | null = null;
  type_code = '';
  type_name = '';
  /** "CORR", "PREV" or "IMP" */
  type_type = '';
  mr_priority_id: Id | null = null;
  priority_code = '';
  priority_name = '';
  priority_color = '';
  mr_speciality_id: Id | null = null;
  speciality_code = '';
  speciality_name = '';
  mr_impact_function: Id | null = null;
  impact_name = '';
  mr_failure_mode_id: Id | null = null;
  mr_failure_mode_label = '';
  failure_mode = '';
  mr_error_message_id: Id | null = null;
  mr_error_message_label = '';
  error_message = '';
  mr_requester = '';
  mr_requester_id: Id | null = null;
  employee_phone: string | null = '';
  mr_request_time = '';
  mr_updater = '';
  mr_last_update_time = '';
  mr_canceller = '';
  mr_cancel_time = '';
  mr_cancel_description = '';
  mr_status: RequestStatus = RequestStatus.created;
  /** The work order made of it; in a new request the one that it follows up. */
  wo_id: Id | null = null;
  wo_status = 0;
  wo_confirmation = 0;
  wo_confirmation_time = '';
  wo_confirmor = '';
  is_evaluated = false;
  wo_error_message = '';
  wo_feedback = '';
  color = '';
  statusLabel = '';
  /** The page whose workflow rights decide who schedules. */
  ur = 2;
  // What only requests with a work order carry.
  wo_responsible_id?: Id | null;
  wo_responsible?: string;
  wo_schedule_time?: string;
  wo_target_time?: string;
  wo_finish_time?: string;
  wo_technician_id?: Id | null;
  wo_technician_code?: string;
  wo_technician_name?: string;
  is_validated?: boolean;
  [freeField: `mr_ff_${number}`]: unknown;

  constructor(known: Partial<MaintenanceRequest> = {}) {
    Object.assign(this, known);
  }
}

/** A row of the request lists. */
export interface RequestTile {
  id: number;
  name: string;
  asset: string;
  time: string;
  status: number;
  priority_name: string;
  priority_color: string;
  has_pic: number;
  path: string;
  can_confirm: boolean;
  wo_status: number;
}

/** What is read beside a request. Whatever the user's workflow rights, the server may refuse (0) or grant (1) a step on this one. */
export interface RequestSections {
  attachments: Attachment[];
  override_prevalid?: unknown;
  override_valid?: unknown;
}
export type OpenRequest = { item: MaintenanceRequest } & RequestSections;

/** How the work order of a request is planned. */
export class RequestSchedule {
  wo_responsible_id: Id | null = null;
  wo_responsible: string | null = '';
  mr_speciality_id: Id | null = null;
  wo_speciality = '';
  wo_technician_id: Id | null = null;
  wo_technician = '';
  wo_schedule_time: string | null = '';
  wo_target_time: string | null = '';
  wo_finish_time: string | null = '';
  wo_feedback = '';

  constructor(known: Partial<RequestSchedule> = {}) {
    Object.assign(this, known);
  }
}
