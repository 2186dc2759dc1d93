import { Row } from './rows';
import { lives, owners, references } from './rules';
import type { Call } from './store';

const isEmpty = (value: unknown) => value === null || value === undefined || value === '' || String(value) === '0';
const has = (key: string, rows: Row[][], value: unknown) => rows.some((table) => table.some((row) => String(row[key]) === String(value)));

/** All fields with their values, also those of the lines that are sent along. */
function fieldsOf(sent: unknown): [field: string, value: unknown][] {
  if (!sent || typeof sent !== 'object') return [];
  return Object.entries(sent).flatMap(([field, value]) => (value && typeof value === 'object' ? fieldsOf(value) : [[field, value]]));
}
/** What a request sends, be it one field or the record; without what comes along besides. */
export function changes({ method, body }: Call, besides: string[] = []): Row {
  if (method === 'PATCH' && body['field']) return { [body['field']]: body['value'] };
  return Object.fromEntries(Object.entries(body).filter(([field]) => !besides.includes(field)));
}

/** Why no server could take these ids. */
export function wrongId(sent: Row, { body, factory, path }: Call): string | undefined {
  const tables = references(factory);
  for (const [field, value] of fieldsOf(sent)) {
    if (isEmpty(value)) continue;
    const [, key, ...rows] = tables.find(([names]) => names.test(field)) ?? [];
    const isWrong = key ? !has(key, rows as Row[][], value) : /(?<!push)_id$/.test(field) && isNaN(Number(value));
    if (isWrong) return `there is no ${field} "${value}"`;
  }
  const { file, name, id } = body;
  if (!file || !path.endsWith('attachments')) return undefined;
  const [key, ...rows] = owners(factory)[name] ?? [''];
  return has(key, rows, id) ? undefined : `there is no ${name} "${id}" for a file`;
}

/** Words for a beginning, and for its end, in the names of times. */
const spans = { start: 'end|finish', schedule: 'target', issue: 'expiration', sent: 'returned' };
/** Why a record can't last that long. */
export function wrongTime(sent: Row, record: Row = {}): string | undefined {
  const all = { ...record, ...sent };
  const at = (field: string) =>
    String(all[field] ?? '')
      .replace('T', ' ')
      .replace(/^0000.*/, '');
  for (const [begins, ends] of Object.entries(spans))
    for (const begin of Object.keys(all)) {
      const [, before] = new RegExp(`^(.*?)${begins}_(time|date)$`).exec(begin) ?? [];
      if (before === undefined) continue;
      const isEnd = new RegExp(`^${before}(\\w+_)?(${ends})_(time|date)$`);
      const isWrong = (end: string) => (begin in sent || end in sent) && !!at(end) && at(end) < at(begin).slice(0, at(end).length);
      const end = Object.keys(all).find((field) => isEnd.test(field) && isWrong(field));
      if (end) return `${end} is before ${begin}`;
    }
  return undefined;
}

/** Why a record can't take a field: its like is read with others, or with numbers there. `others`: as they are read. */
export function wrongField(sent: Row, others: Row[]): string | undefined {
  const kinds = new Map<string, Set<string>>();
  for (const [field, value] of others.flatMap(Object.entries))
    kinds.set(field, (kinds.get(field) ?? new Set()).add(isEmpty(value) ? '' : typeof value));
  const given = Object.entries(sent).filter(([field, value]) => !isEmpty(value) && typeof value !== 'object' && !/_\d+$/.test(field)); // free fields
  const strange = given.filter(([field]) => !kinds.has(field));
  if (strange.length) return `it has no ${strange.map(([field]) => field).join(', ')}`;
  for (const [field, value] of given) {
    const known = [...kinds.get(field)!].filter(Boolean);
    if (isNaN(Number(value)) && known.length && known.every((kind) => kind === 'number')) return `${field} is a number, not "${value}"`;
  }
  return undefined;
}

/** Watches the statuses while a request is answered: why a record can't get there from where it was. */
export function watchStatuses({ factory, path }: Call): () => string | undefined {
  const all = lives(factory).map((life) => ({ ...life, before: new Map(life.rows.map((record) => [record, record[life.field]])) }));
  return () => {
    for (const { field, next, before, except } of all) {
      const follows = (is: string, was: string): boolean => !!next[Number(was)]?.includes(is);
      for (const [record, was] of before) {
        const is = String(record[field]);
        if (is === String(was) || follows(is, was) || except?.test(path)) continue;
        if (path.endsWith('/sync') && [...(next[Number(was)] ?? '')].some((between) => follows(is, between))) continue; // several at once
        return `${field} ${is} can't follow ${was}`;
      }
    }
    return undefined;
  };
}
