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

/** Puts records back as they stand now, whatever becomes of them: each stays the same object. */
export function remember(value: unknown, known = new Set<unknown>()): () => void {
  if (value === null || typeof value !== 'object' || known.has(value)) return () => {};
  known.add(value);
  const held = value as Row;
  const fields = { ...held };
  const below = Object.values(fields).map((v) => remember(v, known));
  return () => {
    for (const field of Object.keys(held)) if (!(field in fields)) delete held[field];
    Object.assign(held, fields);
    if (Array.isArray(held)) held.length = Object.keys(fields).length;
    for (const restore of below) restore();
  };
}
