import { Id } from '../../core/id';
import type { PickedItem } from '../pickers/picker.component';
import { isBlank, isEmpty } from '../values';

/** One row of a form: a value of the record with its label. */
export interface Field<T> {
  /** The record's field that is shown. */
  key: keyof T & string;
  label: string;
  /** The label is the customer's own wording, not a key. */
  named?: boolean;
  /** The few options of a 'choice' stand in the row itself; 'html' is only shown, and 'label' has no value at all. */
  kind?:
    | 'text'
    | 'number'
    | 'area'
    | 'rich-text'
    | 'date'
    | 'date-time'
    | 'time'
    | 'duration'
    | 'select'
    | 'choice'
    | 'check'
    | 'html'
    | 'label';
  unit?: string;
  /** Numbers that may lie below zero: the decimal keypad of some phones has no minus. */
  signed?: boolean;
  /** Numbers that count something: levels, periods. */
  whole?: boolean;
  /** Numbers beyond these are shown as wrong and can't be saved. */
  min?: number;
  max?: number;
  /** Texts for which phones have a keyboard of their own. */
  inputmode?: 'tel' | 'email' | 'url';
  /** 'marked' shows REQUIRED but lets the record be saved. */
  required?: boolean | 'marked';
  readonly?: boolean;
  hidden?: boolean;
  /** Stands in place of a required value until it is picked, and where something is typed. */
  placeholder?: string;
  /** Of a select or choice; labels are finished texts, or keys that begin with an area: "WO_P.PRIORITY". */
  options?: { id: unknown; label: string }[];
  /** Opens a picker: what is picked goes to `id`, its label to `key`. */
  pick?: () => Promise<PickedItem | undefined>;
  id?: keyof T & string;
  /** Shows a cross that empties a picked value. */
  clearable?: boolean;
  /** Shows the scanner beside the row: what the user is asked to scan. */
  scan?: string;
  /** What a scanned code stands for, where it isn't the value itself. */
  find?: (code: string) => Promise<PickedItem | undefined>;
  /** Dates: nothing that lies behind. */
  laterThanNow?: boolean;
  /** Durations: the proposal is counted from the one to the other, or until now. */
  between?: [from: string | null | undefined, to?: string | null];
  /** New records: asks the server whether this code is free, under the name that it has there: most often the field's. */
  unique?: string;
  /** What else a new value changes. */
  after?(item: T): void;
  // Rows that are only read:
  /** Shown in place of the value. */
  text?: string;
  /** A tap leads there. */
  link?: Id[];
  /** A tap calls this number. */
  phone?: string | null;
  /** The value is a status of this table. */
  badge?: string;
}
/** A table of fields, or one for each state of the record: then conditions are plain ones. */
export type Fields<T> = Field<T>[] | ((item: T) => Field<T>[]);

export interface FieldChange {
  fieldName: string;
  fieldValue: any;
  /** All that the edit has changed, label and dependents too. */
  fields: string[];
  typed: boolean;
}

/** What the row stands for: its label may lie beside it. */
export const valueOf = (f: Field<any>, item: any) => item[f.id ?? f.key];
/** Nobody has entered anything there. The id 0 says so, too, unless it has a name. */
export const isUnfilled = (f: Field<any>, item: any) =>
  isBlank(valueOf(f, item)) || (!!f.id && Number(item[f.id]) === 0 && isBlank(item[f.key]));
/** Only shown. */
export const isFixed = (f: Field<any>) => !!f.readonly || f.kind === 'html' || f.kind === 'label';
export const isBeyond = (f: Field<any>, item: any) => {
  const value = valueOf(f, item);
  return f.kind === 'number' && !isEmpty(value) && (Number(value) < (f.min ?? -Infinity) || Number(value) > (f.max ?? Infinity));
};
/** What was typed there is no number. */
export const isWrong = (f: Field<any>, item: any) => f.kind === 'number' && Number.isNaN(item[f.key]);
/** As they are told: "≥ 0", "≤ 9", "1 … 9". */
export const limitsOf = ({ min, max }: Field<any>): string => (isEmpty(min) ? `≤ ${max}` : isEmpty(max) ? `≥ ${min}` : `${min} … ${max}`);
/** Its rows, as they are for this record. */
export const tableOf = <T>(fields: Fields<T>, item: T): Field<T>[] => (typeof fields === 'function' ? fields(item) : fields);
/** The first field that is shown and writable, and required and empty, beyond its limits, or no number. */
export const missingIn = <T extends object>(fields: Fields<T>, item: T): Field<T> | undefined =>
  tableOf(fields, item)
    .filter((f) => !f.hidden && !isFixed(f))
    .find((f) => (f.required === true && isUnfilled(f, item)) || isBeyond(f, item) || isWrong(f, item));
export const isComplete = <T extends object>(fields: Fields<T>, item: T): boolean => !missingIn(fields, item);
