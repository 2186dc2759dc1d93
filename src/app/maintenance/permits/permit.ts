import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';

/** How far a permit has come. Once its validators decide, the server moves it on. */
export const PermitStatus = { created: 0, returned: 2, onGoing: 5, finished: 6, cancelled: 9 } as const;
export type PermitStatus = (typeof PermitStatus)[keyof typeof PermitStatus];

/** The customer's own fields. */
export type PermitFreeFields = Record<`permit_ff_${number}`, unknown>;

export interface Permit extends PermitFreeFields {
  /** What a level is called, and what its validators look at. */
  [text: `permit_wp_${'label' | 'description'}_${number}`]: string;
  permit_id: Id;
  wo_id: Id;
  wo_name: string;
  /** The kind of permit. */
  wp_code: string;
  wp_name: string;
  wp_level: number;
  permit_status: PermitStatus;
  /** The level whose turn it is. */
  permit_wp_next_sequence: number | null;
  permit_creation_time: string;
  permit_creator: string;
  permit_creator_id: Id;
  asset: string;
  location: string;
}
export interface PermitTile {
  permit_id: Id;
  wp_name: string;
  wo: string;
  time: string;
  permit_status: PermitStatus;
}

export interface PermitValidator {
  validator_id: Id;
  validator_employee_id: Id;
  employee_name: string;
}
export const Decision = { accepted: 6, declined: 9, returned: 2 } as const;
export type Decision = (typeof Decision)[keyof typeof Decision];
export interface PermitSignature {
  signature_id: Id;
  signature_result: Decision;
  signature_done_by: string;
  signature_time: string;
  signature_remarks: string;
}
/** Something that a level asks before it is signed. */
export interface PermitLine {
  line_permit_id: Id;
  line_name: string;
  line_type: 'text' | 'date_time' | 'checkbox' | 'select' | 'employee';
  /** The level that it belongs to. */
  line_sequence: number;
  line_is_required: number;
  /** Of a checkbox the ids of what is ticked, otherwise what is shown. */
  line_result: Id[] | string | null;
  line_options: { line_option_id: number; line_option_name: string }[];
}
export interface PermitLevel {
  level: number;
  /** Ids of the roles that may sign it. */
  valids: number[];
  validators: PermitValidator[];
  signatures: PermitSignature[];
  lines: PermitLine[];
}
export interface PermitSections {
  attachments: Attachment[];
  details: PermitLevel[];
}

/** A permit as it is written. */
export class PermitForm {
  [freeField: `permit_ff_${number}`]: unknown;
  /** "wo": a work order asked for it. */
  from = '';
  permit_id: Id | null = null;
  wo_id: Id | null = null;
  /** The work order's number and name. */
  wo_name = '';
  permit_wp_id: Id | null = null;
  wp_code = '';
  wp_name = '';
  permit_wp_next_sequence: number | null = null;

  constructor() {
    for (let i = 1; i <= 10; i++) this[`permit_ff_${i}`] = '';
  }
}
