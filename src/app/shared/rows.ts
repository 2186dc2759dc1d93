import { Row, isRow, textOf } from '../core/same';

/** So many rows without ids are compared each with each. */
const MANY = 100;

/** Tells a row, a record or a list from all others, also in its copies. It is never sent: JSON knows no symbols. */
const KEY = Symbol('key');
let last = 0;
export const keyOf = (one: any): number => (one[KEY] ??= ++last);

/** The rows of a list. One that was made as a copy of another gets a key of its own. */
export function apart(rows: Row[]): Row[] {
  const keys = new Set<number>();
  for (const row of rows) {
    if (keys.has(keyOf(row))) Object.assign(row, { [KEY]: ++last });
    keys.add(keyOf(row));
  }
  return rows;
}

/** All rows of a record, however deep they lie. */
export const rowsWithin = (value: unknown): Row[] =>
  Array.isArray(value) ? value.flatMap(rowsWithin) : isRow(value) ? [value, ...Object.values(value).flatMap(rowsWithin)] : [];

/** A record as it stands at this moment: its copy is recognized, and doesn't change with it. */
export function snapshot<T>(value: T): T {
  if (!Array.isArray(value) && !isRow(value)) return value;
  const copy: any = Array.isArray(value) ? value.map(snapshot) : { ...value };
  if (!Array.isArray(value)) for (const field in copy) copy[field] = snapshot(copy[field]);
  return Object.assign(copy, { [KEY]: keyOf(value) });
}

/**
 * A new reading brings other objects, in whatever order. Each one is recognized, and rows stand where they stood before: a tap
 * mustn't hit another one, and what is ticked or typed stays with its row. A new one stands where the server lists it.
 */
export function recognize(now: unknown, before: unknown): void {
  const areLists = Array.isArray(now) && Array.isArray(before);
  if (now === before || !(areLists || (isRow(now) && isRow(before)))) return;
  Object.assign(now, { [KEY]: keyOf(before) });
  if (!areLists) return Object.entries(now).forEach(([field, value]) => recognize(value, (before as Row)[field]));
  const former = before.filter(isRow);
  const { same, alike } = find(former, now.filter(isRow));
  for (const [old, row] of [...same, ...alike]) recognize(row, old);
  const inOrder = former.flatMap((old) => same.get(old) ?? []);
  const known = new Set<unknown>(inOrder);
  now.forEach((row, i) => known.has(row) && (now[i] = inOrder.shift()));
}

type Pairs = Map<Row, Row>;
const isId = (field: string) => /(^|_)id$/.test(field);
/** Which row each former one is: the one with its id, or else that says the same. What is left is only alike. */
function find(former: Row[], rows: Row[]): { same: Pairs; alike: Pairs } {
  const key = keyField(former, rows);
  const same = pairs(former, rows, (row) => textOf(row[key]));
  const left = (list: Row[], found: Iterable<Row>) => {
    const known = new Set(found);
    return list.filter((row) => !known.has(row) && !(isId(key) && textOf(row[key]))); // another id is another row
  };
  for (const [old, row] of pairs(left(former, same.keys()), left(rows, same.values()), textOf)) same.set(old, row);
  return { same, alike: mostAlike(left(former, same.keys()), left(rows, same.values())) };
}
/** The field with which each row is another one, and most are found again: a line is still that line with another part on it. */
function keyField(former: Row[], rows: Row[]): string {
  const valuesOf = (list: Row[], field: string) =>
    list.map((row) => (typeof row[field] === 'object' ? '' : textOf(row[field]))).filter(Boolean);
  const candidates = Object.keys(Object.assign({}, ...rows)).flatMap((field) => {
    const [before, now] = [former, rows].map((list) => valuesOf(list, field));
    const values = new Set(now);
    const isOwn = before.length > 0 && values.size > 0 && values.size === now.length && new Set(before).size === before.length;
    return isOwn ? [{ field, stay: before.filter((one) => values.has(one)).length }] : [];
  });
  const ids = candidates.filter(({ field }) => isId(field));
  const own = ids.find(({ field }) => field === 'id'); // others may be those of their record, or of whoever wrote them
  return (own ?? (ids.length ? ids : candidates).sort((a, b) => b.stay - a.stay)[0])?.field ?? '';
}
/** Those of which both say the same, if anything. */
function pairs(former: Row[], rows: Row[], said: (row: Row) => string): Pairs {
  const saying = new Map<string, Row[]>();
  for (const row of rows) {
    const text = said(row);
    if (text && !saying.get(text)?.push(row)) saying.set(text, [row]);
  }
  return new Map(
    former.flatMap((old): [Row, Row][] => {
      const row = saying.get(said(old))?.shift();
      return row ? [[old, row]] : [];
    }),
  );
}
/** Those first that have most in common. Very many are taken in their order. */
function mostAlike(former: Row[], rows: Row[]): Pairs {
  if (former.length * rows.length > MANY ** 2) return new Map(former.slice(0, rows.length).map((old, i) => [old, rows[i]]));
  const left = new Set([...former, ...rows]);
  const says = new Map([...left].map((row) => [row, new Set(Object.entries(row).map(([field, value]) => `${field}: ${textOf(value)}`))]));
  const common = (old: Row, row: Row) => [...says.get(old)!].filter((saying) => says.get(row)!.has(saying)).length;
  const found: Pairs = new Map();
  for (const { old, row } of former
    .flatMap((old) => rows.map((row) => ({ old, row, common: common(old, row) })))
    .sort((a, b) => b.common - a.common)) {
    if (!left.has(old) || !left.has(row)) continue;
    left.delete(old);
    left.delete(row);
    found.set(old, row);
  }
  return found;
}
