import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, url } from '../../services/api';
import { ListReply, Resource } from '../../services/resource';

/** Figures of a machine's effectiveness. What the forty values mean the server tells. */
export class OeeRecord {
  [value: `oee_${string}`]: string;
  id: Id | null = null;
  code = '';
  added_by = '';
  added_time = '';
  updated_by = '';
  updated_time = '';

  constructor() {
    for (let i = 1; i <= 40; i++) this[`oee_${String(i).padStart(2, '0')}`] = '';
  }
}
/** All its values are texts, also those typed as numbers. */
const inTexts = (record: OeeRecord): OeeRecord => {
  const values = Object.entries(record).filter(([field]) => field.startsWith('oee_'));
  return { ...record, ...Object.fromEntries(values.map(([field, value]) => [field, String(value ?? '')])) };
};
export interface OeeFieldDefinition {
  /** The value it describes. */
  name: string;
  description: string;
  /** "select", "date", "time", or the kind of an input. */
  type: string;
  required: number;
  readonly: number;
  unit: string;
}
export interface OeeFieldGroup {
  group: string;
  children: OeeFieldDefinition[];
}

@Injectable({ providedIn: 'root' })
export class OeeService extends Resource<OeeRecord, Pick<OeeRecord, 'code'>> {
  protected path = url`assets/oee`;
  protected override list: CallOptions = { omit: 'empty' };

  override add(record: OeeRecord) {
    return super.add(inTexts(record));
  }
  override update(code: Id, record: OeeRecord) {
    return super.update(code, inTexts(record));
  }
  loadOeeFields(): Promise<ListReply<OeeFieldGroup>> {
    return this.api.get(url`admin/oee_fields`, {}, { lists: ['items', 'items.children'] });
  }
  patchOeeFields(id: Id, changes: object) {
    return this.api.patch(url`admin/oee_fields/${id}`, changes);
  }
}
