// Records come from the app's forms and go back to them: only the fields that a rule needs are known here.

export type Row = Record<string, any>;

export const now = (days = 0, time?: string) => {
  const at = new Date(Date.now() + days * 86_400_000);
  const two = (n: number) => String(n).padStart(2, '0');
  const date = `${at.getFullYear()}-${two(at.getMonth() + 1)}-${two(at.getDate())}`;
  return `${date} ${time ?? `${two(at.getHours())}:${two(at.getMinutes())}:${two(at.getSeconds())}`}`;
};

/** The record with an id; an empty one when there is none. */
export const pick = (rows: Row[], field: string, id: unknown): Row =>
  (id ? rows.find((row) => String(row[field]) === String(id)) : undefined) ?? {};

/** Code and name, as labels show a record. */
export const label = (row: Row, prefix = ''): string => [row[`${prefix}code`], row[`${prefix}name`]].filter(Boolean).join(' ');

export const nextId = (rows: Row[], id: string) => 1 + Math.max(0, ...rows.map((r) => Number(r[id]) || 0));

/** A record without what lies below it. */
export const flat = (record: Row): Row =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value === null || typeof value !== 'object'));

/** Whether a row's texts hold what was searched for. */
export const matches = (row: Row, q = '') => {
  const words = Object.values(row).filter((v) => ['string', 'number'].includes(typeof v) && String(v).length < 300);
  return words.join('\n').toLowerCase().includes(q.trim().toLowerCase());
};

/** Columns that hold numbers: ids, some of them with short names, and amounts. */
const isNumber = /(^|_)(id|to|role|i|w|v)$|(qty|quantity|price|cost|losses|reading|value)$/;

/** What is sent, as a server keeps it: numbers where its columns hold them, and nothing where they were left empty. */
export function typed(sent: any, name = ''): any {
  if (Array.isArray(sent)) return sent.map((value) => typed(value, 'id'));
  if (sent?.constructor === Object) {
    const column = (field: string) => (field === 'value' ? (sent.field ?? field) : field); // one field of a record, with its name beside it
    return Object.fromEntries(Object.entries(sent).map(([field, value]) => [field, typed(value, column(field))]));
  }
  if (typeof sent !== 'string' || !isNumber.test(name)) return sent;
  if (!sent) return null;
  return isNaN(Number(sent)) ? sent : Number(sent);
}
