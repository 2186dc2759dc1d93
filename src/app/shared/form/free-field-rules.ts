import { FreeFieldDefinition } from '../../core/basic.service';
import { covers } from '../values';

/** The host of a free-field form: its kind, the work order's type code, and whether nothing may be changed. */
export interface FreeFieldHost {
  type: string;
  wo_type_code: string;
  readonly: boolean;
}

const off = (value: unknown) => Number(value) === 0;

export function isFFdisplayed(
  { status, name, field = name }: FreeFieldDefinition,
  host: FreeFieldHost,
  item: Record<string, unknown>,
): boolean {
  if (host.type === 'eng_mp_task' && host.readonly && item[field] === '') return false;
  if (status === undefined) return true;
  return covers(status, host.wo_type_code) || (host.type !== 'wo' && !off(status));
}
/** "1,start": before the work starts. Who only requests it can do without. */
export const isFFreq = ({ required }: FreeFieldDefinition, { type, wo_type_code }: FreeFieldHost): boolean | 'marked' =>
  required === '1,start' ? type !== 'mr' || 'marked' : covers(required, wo_type_code);
/** A missing `readonly` locks the field. */
export const canEdit = ({ readonly }: FreeFieldDefinition): boolean => off(readonly);
