import { Field } from '../../shared/form/field';
import { isEmpty } from '../../shared/values';
import { OeeFieldDefinition, OeeRecord } from './oee.service';

const kinds: Record<string, Field<OeeRecord>['kind']> = { date: 'date', time: 'time', select: 'select', number: 'number' };
const keyboards = ['tel', 'email', 'url'] as const;

/** The row that a definition asks for. Only what is typed holds up saving while it is empty. */
export function oeeField(
  { name, description, type, required, readonly, unit }: OeeFieldDefinition,
  item: OeeRecord,
  choices: { value: string }[],
): Field<OeeRecord> {
  const key = name as `oee_${string}`;
  const kind = kinds[type];
  const isTyped = !kind || kind === 'number';
  const row: Field<OeeRecord> = { key, label: description, named: true, kind, readonly: Number(readonly) === 1 };
  if (kind === 'date' || kind === 'time') return row;
  row.required = Number(required) === 1 && (isTyped || 'marked');
  row.unit = unit;
  if (isTyped) return { ...row, signed: true, inputmode: keyboards.find((keyboard) => keyboard === type) };
  const text = unit && !isEmpty(item[key]) ? `${item[key]} ${unit}` : undefined;
  return { ...row, text, options: choices.map(({ value }) => ({ id: value, label: value })) };
}
