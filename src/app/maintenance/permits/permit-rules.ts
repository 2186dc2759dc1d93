import { FreeFieldDefinition } from '../../core/basic.service';
import { Id } from '../../core/id';
import { isBlank } from '../../shared/values';
import { Decision, Permit, PermitLevel, PermitLine, PermitStatus } from './permit';

/** 1: for every permit; 0: for none; otherwise wherever the code of the kind occurs in the text, also as a part of another code. */
const isMeant = (setting: unknown, wp_code: string): boolean =>
  Number(setting) === 1 || (String(setting) !== '0' && String(setting ?? '').includes(wp_code));

/** The free fields of a kind of permit; `required` tells for this kind. */
export const freeFieldsOf = (definitions: FreeFieldDefinition[], wp_code: string): FreeFieldDefinition[] =>
  definitions
    .filter(({ status }) => isMeant(status, wp_code))
    .map((definition) => ({ ...definition, required: isMeant(definition.required, wp_code) ? 1 : 0 }));

type Turn = Pick<Permit, 'permit_status' | 'permit_wp_next_sequence'>;

export const isValidator = ({ validators }: Pick<PermitLevel, 'validators'>, user: Id): boolean =>
  validators.some(({ validator_employee_id }) => String(validator_employee_id) === String(user));

/** Lines of levels that have signed are closed. Those of later levels can be answered early, but for texts and dates. */
export function mayFill({ line_type, line_sequence }: Pick<PermitLine, 'line_type' | 'line_sequence'>, permit: Turn): boolean {
  const turn = Number(permit.permit_wp_next_sequence);
  const waits = line_type === 'text' || line_type === 'date_time';
  return permit.permit_status < PermitStatus.finished && (waits ? line_sequence === turn : line_sequence >= turn);
}
export type Answer = PermitLine['line_result'];
/** The answer to a line; a checklist without a tick is none. */
export const answered = (result: Answer) => (Array.isArray(result) && !result.length ? null : result);
/** A required line without an answer: its level can't be signed yet. */
export const isMissing = ({ line_is_required, line_result }: Pick<PermitLine, 'line_is_required' | 'line_result'>): boolean =>
  Number(line_is_required) === 1 && isBlank(answered(line_result));

export const hasAccepted = ({ signatures }: Pick<PermitLevel, 'signatures'>): boolean =>
  signatures.some(({ signature_result }) => signature_result === Decision.accepted);
/** The last level to which the turn can be given by hand: not past the present one, nor past one that has not accepted. */
export function lastTurn(
  { permit_wp_next_sequence, wp_level }: Pick<Permit, 'permit_wp_next_sequence' | 'wp_level'>,
  details: Pick<PermitLevel, 'level' | 'signatures'>[],
) {
  const missing = details.filter((level) => !hasAccepted(level)).map(({ level }) => level);
  return Math.min(Number(permit_wp_next_sequence) || wp_level, ...missing);
}

/** It is this level's turn; who signs must also be one of its validators. */
export const isDue = ({ level }: Pick<PermitLevel, 'level'>, permit: Turn & Pick<Permit, 'wp_level'>): boolean =>
  permit.permit_status === PermitStatus.onGoing && level <= permit.wp_level && level === Number(permit.permit_wp_next_sequence);
