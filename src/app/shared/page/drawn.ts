import { isRow } from '../../core/same';

/** Rows of one list are drawn alike: so many of them tell which of their fields show. */
const SAMPLE = 50;
const marked = Symbol('marked');
type Values = Record<string, unknown>;
type Marked = Record<symbol, { values: Values; read: Pick<Set<string>, 'add'> } | undefined>;
/** Fields that were read below a record's page, on those of its lines and in dialogs, by its address: there they count as seen, too. */
const readBelow = new Map<string, Set<string>>();
/** Pages that draw themselves at this moment, one within another. */
let drawing = new Set<object>();

const accessors: Record<string, PropertyDescriptor> = {};
const accessor = (field: string): PropertyDescriptor =>
  (accessors[field] ??= {
    configurable: true,
    enumerable: true,
    get(this: Marked) {
      const { values, read } = this[marked]!;
      if (drawing.size) read.add(field);
      return values[field];
    },
    set(this: Marked, value: unknown) {
      this[marked]!.values[field] = value;
    },
  });

/**
 * What a page reads of its record while it draws itself, and what the rules of its steps read: that is all its user can know of,
 * and decide on. What the server sends besides matters to nobody.
 */
export class Drawn {
  private lists = new Map<string, Set<string>>();

  constructor(private address = '') {}

  /** From here on the fields of a reading tell when they are read. Otherwise they are what they were. */
  mark(record: unknown, called = ''): void {
    if (Array.isArray(record)) for (const row of record.slice(0, SAMPLE)) this.mark(row, called);
    if (!isRow(record) || marked in record || String(record) !== '[object Object]') return; // a date, a file …
    const read = this.lists.get(called) ?? new Set<string>();
    this.lists.set(called, read);
    const values = { ...record };
    Object.defineProperty(record, marked, { value: { values, read } });
    for (const [field, value] of Object.entries(values)) {
      Object.defineProperty(record, field, accessor(field));
      this.mark(value, called ? `${called}.${field}` : field);
    }
  }
  /** The page decides on it, though it doesn't show it all. */
  add(called: string): void {
    const end = called.lastIndexOf('.');
    const list = called.slice(0, Math.max(end, 0));
    this.lists.set(list, (this.lists.get(list) ?? new Set()).add(called.slice(end + 1)));
  }
  /** Whether the page shows what is called so: "details.lines.qty". */
  has(called: string): boolean {
    const end = called.lastIndexOf('.');
    const field = called.slice(end + 1);
    return [this.lists.get(called.slice(0, Math.max(end, 0))), readBelow.get(this.address)].some((read) => read?.has(field));
  }
  /** Its user goes back to that page, and knows there what he has read here. */
  leave(address: string): void {
    this.end(); // its last drawing may have failed
    readBelow.set(address, new Set([...(readBelow.get(address) ?? []), ...(this.lists.get('item') ?? [])]));
  }

  begin() {
    drawing.add(this);
  }
  end() {
    drawing.delete(this);
  }
  /** A rule that is asked outside of the drawing. */
  asks<Answer>(rule: () => Answer): Answer {
    drawing.add(rule);
    try {
      return rule();
    } finally {
      drawing.delete(rule);
    }
  }
}

/** Reads a record without showing it. */
export function unseen<Answer>(read: () => Answer): Answer {
  const before = drawing;
  drawing = new Set();
  try {
    return read();
  } finally {
    drawing = before;
  }
}

/**
 * For a part of a page that is typed into: it copies records while the page draws itself. Copying isn't looking; what is read in
 * the copy is read in them.
 */
export function copyForPart<T extends object>(record: T, ...others: object[]): T {
  const records = [record, ...others];
  const values: Values = unseen(() => Object.assign({}, ...records));
  const add = (field: string) => records.forEach((record) => field in record && (record as Marked)[marked]?.read.add(field));
  const copy = Object.defineProperty({ ...values }, marked, { value: { values, read: { add } } });
  return Object.defineProperties(copy, Object.fromEntries(Object.keys(values).map((field) => [field, accessor(field)]))) as T;
}
