import type { Factory, Person } from './factory';
import { label, matches, nextId, now, Row } from './rows';

/** One request, as the resources see it. */
export interface Call {
  method: string;
  /** Below api/v1/, without a closing slash. */
  path: string;
  /** What stands for the ":…" segments of a special address. */
  args: string[];
  query: Record<string, string>;
  body: Row;
  user: Person;
  factory: Factory;
  /** A configuration item. */
  config(item: number): string;
  /** Tells a person's app something, if it runs. */
  push(to: Person, event: 'orb_push' | 'orb_message_read', content: Row): void;
}

/** One kind of record: list, read, add, change, delete, lines and steps. */
export interface Entry {
  /** Below api/v1/ */
  path: string;
  /** Fields by which an address names a record; either is accepted. */
  key: string;
  id: string;
  rows: Row[];
  /** The record as it is read, with the texts behind its ids; the record itself unless told. */
  view?(record: Row, call: Call): Row;
  /** What a list shows of the record as it is read; all unless told. */
  row?(record: Row, call: Call): Row;
  /** Narrows the list: field of the query -> field of the record, or a test. Empty values narrow nothing. */
  filter?: Record<string, string | ((record: Row, value: string, call: Call) => boolean)>;
  /** Beside the list's rows. */
  extra?(call: Call): Row;
  /** What a read gives beside `item`; the lines unless told. */
  sections?(record: Row, call: Call): Row;
  /** Lists below a record: name in the address (and of the record's field) -> id field of a line. */
  lines?: Record<string, string>;
  /** Refuses a change of the record and of its lines once it is closed; free fields can always be filled in. */
  checkOpen?(record: Row): void;
  /** Refuses a line, as it is sent. */
  checkLine?(record: Row, line: Row): void;
  /** What the server itself puts into a new line. */
  createLine?(body: Row): Row;
  /** POST <record>/<step>: changes the record, answers `data`. */
  steps?: Record<string, (record: Row, body: Row, call: Call) => Row>;
  /** Fields that come along, though no record has them. */
  besides?: string[];
  /** What the server itself puts into a new record. */
  create?(body: Row, call: Call): Row;
  /** Rows of one page, 30 unless told or asked for. */
  size?: number;
}

/** Addresses that answer in their own way: "POST requests/request/:id/valid" -> the whole reply. */
export type Special = Record<string, (call: Call) => unknown>;

export interface Area {
  entries?: Entry[];
  special?: Special;
}

/** Anything but 200. */
export class Refused extends Error {
  constructor(
    readonly status: number,
    readonly body: unknown = {},
  ) {
    super(`refused with ${status}`);
  }
}

/** A reply that is no JSON. */
export class Bytes {
  constructor(
    readonly content: Buffer,
    readonly type: string,
  ) {}
}

/** A file that came with a form. */
export class Upload extends Bytes {
  constructor(
    readonly name: string,
    content: Buffer,
    type: string,
  ) {
    super(content, type);
  }
  toJSON() {
    return `${this.name}, ${this.content.length} bytes`;
  }
}

export const done = (call: Call, more: Row = {}): Row => ({
  rowCount: 1,
  user: `${call.user.employee_code} ${call.user.employee_name}`,
  time: now(),
  ...more,
});

/** Who made a new record, and when. */
export const audit = (prefix: string): Pick<Entry, 'create'> => ({
  create: (_body, { user }) => ({ [`${prefix}creation_time`]: now(), [`${prefix}creator`]: label(user, 'employee_') }),
});

/** A step that moves a document to another status and remembers who did it. */
export const step =
  (field: string, status: number, more: Row = {}) =>
  (record: Row, body: Row, call: Call): Row => {
    Object.assign(record, { [field]: status, ...more });
    return done(call, { status, submitted_to: body?.submit_to });
  };

export const find = (entry: Pick<Entry, 'rows' | 'key' | 'id'>, name: unknown): Row => {
  const { rows, key, id } = entry;
  const record = rows.find((r) => String(r[key]) === String(name)) ?? rows.find((r) => String(r[id]) === String(name));
  if (!record) throw new Refused(404);
  return record;
};

/** One page of rows, as `p` and `itemsPerPage` ask. */
export const page = <T>(rows: T[], query: Call['query'], size = 30) => {
  const pageIndex = Number(query.p) || 1;
  const itemsPerPage = Number(query.itemsPerPage) || size;
  const items = rows.slice((pageIndex - 1) * itemsPerPage, pageIndex * itemsPerPage);
  return { items, pageIndex, itemsPerPage, rowCount: rows.length };
};

/** The records that the query's filters leave. */
export const choose = ({ rows, filter = {} }: Pick<Entry, 'rows' | 'filter'>, call: Call, except = ''): Row[] =>
  rows.filter((record) =>
    Object.entries(filter).every(([field, test]) => {
      const value = call.query[field];
      if (!value || value === 'null' || field === except) return true;
      return typeof test === 'string' ? value.split(',').includes(String(record[test])) : test(record, value, call);
    }),
  );

export class Store {
  private entries: Entry[] = [];
  private special: { method: string; segments: string[]; answer: Special[string] }[] = [];

  constructor(areas: Area[]) {
    for (const { entries = [], special = {} } of areas) {
      this.entries.push(...entries);
      for (const [address, answer] of Object.entries(special)) {
        const [method, path] = address.split(' ');
        this.special.push({ method, segments: path.split('/'), answer });
      }
    }
    const fixed = (s: { segments: string[] }) => s.segments.filter((part) => !part.startsWith(':')).length;
    this.special.sort((a, b) => fixed(b) - fixed(a));
    this.entries.sort((a, b) => b.path.length - a.path.length);
  }

  /** The reply's whole body; a refusal is thrown. */
  answer(call: Call): unknown {
    const segments = call.path.split('/').map(decodeURIComponent);
    for (const { method, segments: pattern, answer } of this.special) {
      if (method !== call.method || pattern.length !== segments.length) continue;
      if (!pattern.every((part, i) => part.startsWith(':') || part === segments[i])) continue;
      return answer({ ...call, args: segments.filter((_, i) => pattern[i].startsWith(':')) });
    }
    const entry = this.entries.find((e) => `${call.path}/`.startsWith(`${e.path}/`));
    if (!entry) {
      console.warn(`Stand-in server: no resource answers ${call.method} ${call.path}`);
      throw new Refused(404);
    }
    return { data: this.resource(entry, segments.slice(entry.path.split('/').length), call) };
  }

  private resource(entry: Entry, [name, below, line]: string[], call: Call): Row {
    if (!name) return call.method === 'POST' ? this.add(entry, call) : this.list(entry, call);
    const record = find(entry, name);
    const { lines = {}, steps = {}, createLine } = entry;
    if (below && call.method === 'POST' && steps[below]) return steps[below](record, call.body, call);
    if (call.method === 'DELETE' || (lines[below] && call.method !== 'GET')) entry.checkOpen?.(record);
    if (lines[below] && call.method !== 'GET') entry.checkLine?.(record, call.body);
    if (below && lines[below]) {
      const body = call.method === 'POST' ? { ...call.body, ...createLine?.(call.body) } : call.body;
      return this.line((record[below] ??= []), lines[below], line, { ...call, body });
    }
    if (below) {
      console.warn(`Stand-in server: ${entry.path} has nothing for ${call.method} ${call.path}`);
      throw new Refused(404);
    }
    if (call.method === 'GET') return { item: read(entry, record, call), ...(entry.sections?.(record, call) ?? pick(record, lines)) };
    if (call.method === 'DELETE') entry.rows.splice(entry.rows.indexOf(record), 1);
    else {
      this.check(entry, call, record);
      if (call.method === 'PATCH' && call.body.field) record[call.body.field] = call.body.value;
      else update(record, omit(call.body, lines));
    }
    return done(call, { id: record[entry.id], code: record[entry.key] });
  }

  /** Refuses misspelt fields, words for numbers, and changes of what is closed. */
  private check(entry: Entry, call: Call, record?: Row) {
    const { body, method } = call;
    const sent = method === 'PATCH' && body.field ? { [body.field]: body.value } : body;
    const others = entry.rows.flatMap((other) => [other, read(entry, other, call)]);
    for (const [field, value] of Object.entries(sent)) {
      if (isEmpty(value) || typeof value === 'object' || isFreeField(field) || entry.besides?.includes(field)) continue;
      const known = others.filter((other) => field in other).map((other) => other[field]);
      if (!known.length) throw new Refused(400, { message: `it has no ${field}` });
      const numbers = known.filter((one) => !isEmpty(one));
      const isNumber = numbers.length > 0 && numbers.every((one) => typeof one === 'number');
      if (isNumber && isNaN(Number(value))) throw new Refused(400, { message: `${field} is a number, not "${value}"` });
    }
    if (!record) return;
    const stored = read(entry, record, call);
    const isChange = (field: string) => !isFreeField(field) && field in stored && String(sent[field] ?? '') !== String(stored[field] ?? '');
    if (Object.keys(sent).some(isChange)) entry.checkOpen?.(record);
  }

  private list(entry: Entry, call: Call): Row {
    const { query } = call;
    const found = sort(choose(entry, call), query)
      .map((record) => read(entry, record, call))
      .map((record) => entry.row?.(record, call) ?? record)
      .filter((row) => matches(row, query.q));
    return { ...page(found, query, entry.size), ...entry.extra?.(call) };
  }

  private add(entry: Entry, call: Call): Row {
    const { rows, key, id } = entry;
    const sent = Object.fromEntries(Object.entries(call.body).filter(([, value]) => value !== null && value !== undefined));
    this.check(entry, call);
    const number = nextId(rows, id);
    const record: Row = { ...sent, ...entry.create?.(sent, call), [id]: number };
    if (key !== id && !record[key]) record[key] = nextCode(rows, key, number);
    rows.unshift(record);
    return done(call, { id: number, new_id: number, code: record[key], new_code: record[key] });
  }

  private line(list: Row[], id: string, name: string | undefined, call: Call): Row {
    if (call.method === 'GET') return { items: list };
    if (call.method === 'POST' && !name) {
      const line = { ...call.body, [id]: nextId(list, id) };
      list.push(line);
      return done(call, { id: line[id], new_id: line[id] });
    }
    const at = list.findIndex((l) => String(l[id]) === String(name ?? call.body[id]));
    if (at < 0) throw new Refused(404);
    if (call.method === 'DELETE') list.splice(at, 1);
    else if (call.method === 'PATCH' && call.body.field) list[at][call.body.field] = call.body.value;
    else Object.assign(list[at], call.body, { [id]: list[at][id] });
    return done(call, { id: name });
  }
}

const isEmpty = (value: unknown) => value === null || value === undefined || value === '' || String(value) === '0';
/** The customer's own, like "sp_ff_1". */
const isFreeField = (field: string) => /_\d+$/.test(field);
const read = (entry: Entry, record: Row, call: Call): Row => entry.view?.(record, call) ?? omit(record, entry.lines);

const sort = (rows: Row[], { order, dir }: Call['query']) => {
  if (!order) return rows;
  const sign = dir === 'ASC' ? 1 : -1;
  return [...rows].sort((a, b) => sign * String(a[order] ?? '').localeCompare(String(b[order] ?? ''), 'en', { numeric: true }));
};

/** A form's empty text doesn't replace what lies below the record. */
const update = (record: Row, sent: Row) => {
  for (const [field, value] of Object.entries(sent)) {
    const below = record[field] !== null && typeof record[field] === 'object';
    if (!below || (value && typeof value === 'object')) record[field] = value;
  }
};

const omit = (record: Row, fields: Row = {}) => Object.fromEntries(Object.entries(record).filter(([field]) => !(field in fields)));
const pick = (record: Row, fields: Row) => Object.fromEntries(Object.keys(fields).map((field) => [field, record[field] ?? []]));

/** The newest code with its number raised, as in "WO-0065" after "WO-0064". */
function nextCode(rows: Row[], key: string, number: number): string {
  const [, start = 'N', digits = '0000'] = /^(.*?)(\d+)\D*$/.exec(String(rows[0]?.[key] ?? '')) ?? [];
  let code = '';
  do code = start + String(number++).padStart(digits.length, '0');
  while (rows.some((row) => row[key] === code));
  return code;
}
