import type { Row } from './rows';

/** Another number varies all replies in another way; the same one repeats them. */
const SEED = Number(process.env['SEED'] ?? 1);
/** No app knows this field, and it differs at each reading. */
const UNKNOWN = 'age_in_ticks';
/** Ids and amounts: numbers here, texts there. */
const isFigure = /(^|_)id$|(qty|quantity|price|cost)$/;
/** Kept with two decimals. */
const isAmount = /(qty|quantity|price|cost|losses|reading|value)$|^v$/;
/** Times that are told without their seconds. */
const isShort = /^labels$|failure_time$/;
/** Other names of ids. */
const isReference = /(^|_)(to|role|i|w)$/;
/** Lists that have an order of their own. */
const isOrdered = /^(tasks|rows|steps|history|wo_feedback|signatures|transactions|questions)$/;
/** … and addresses where all have one: what comes page by page, trees, discussions, reports, and what became of a tool. */
const keepsAll = /[?&](p|order|dir)=\w|structure|\/history|^GET (reports|stock\/tools|collaboration\/discussions)\//;
/** While nothing stands in these, some servers leave them out, and always do so. */
const isOptional = /^(acceptance|authorization|wo_freefields|text)$/;
/** Whoever is meant by them may be nobody: null, or 0 where the server writes it so. */
const isPerson = /(employee|responsible|requester|creator|promoter|manager|receiver|technician)_id$/;
/** What these answer nobody needs. */
const hasNoUse = new RegExp(
  [
    '(POST|PUT) (stock/movements|stock/profiles|admin/employees)(/[^/]+)?$',
    'PUT (purchase/suppliers|purchase/contracts|assets/it-assets|risks/work_permits|collaboration/discussions)/',
    'PUT maintenance/work_orders(_tasks_not_available|/\\d+/tasks)/',
    'POST (.*/(return|validators|validators_remove)|engineering/mp_groups/.*/details|risks/work_permits_valid/.*|collaboration/reports)$',
    'PATCH (collaboration/discussions|life_cycle/pre.*/details)',
    'DELETE (collaboration/discussions|risks/work_permits)/',
  ]
    .map((calls) => `^${calls}`)
    .join('|'),
);
/** The session and the settings are typed. */
const isTyped = /^\w+ (login|auth|admin\/basic_data)/;

const isRow = (value: unknown): value is Row => value?.constructor === Object;
const mapped = (value: Row, field: (value: unknown, name: string) => unknown): Row =>
  Object.fromEntries(Object.entries(value).map(([name, v]) => [name, field(v, name)]));

const withoutSeconds = (times: unknown): unknown =>
  Array.isArray(times) ? times.map(withoutSeconds) : typeof times === 'string' ? times.replace(/(\d\d:\d\d):\d\d$/, '$1') : times;

/** Numbers from 0 to 1, the same ones for the same text. */
function chances(text: string): () => number {
  let state = SEED;
  for (const letter of text) state = Math.imul(state ^ letter.charCodeAt(0), 0x01000193);
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    const mixed = Math.imul(state ^ (state >>> 15), state | 1);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Some lists to choose from come whole, whatever page is asked for, with their size or without. */
export function partOrWhole<Part extends { items: unknown[]; itemsPerPage: number }>(part: Part, items: Part['items']): Part {
  const { itemsPerPage } = part;
  const ways = [part, { items }, { items, itemsPerPage }, { items, totalItems: items.length }];
  return ways[Math.floor(chances(Object.keys(items[0] ?? {}).join())() * ways.length)] as Part;
}

/** How often each address was answered: a test that runs again gets the same replies. */
export class RealLife {
  private answered = new Map<string, number>();

  /** A reply as it may look this time: nobody may rely on more than its meaning. */
  tell(call: string, reply: unknown): unknown {
    if (isTyped.test(call)) return reply;
    const times = (this.answered.get(call) ?? 0) + 1;
    this.answered.set(call, times);
    const chance = chances(`${call} ${times}`);
    const keepsOrder = keepsAll.test(call);
    const one = (...ways: unknown[]) => ways[Math.floor(chance() * ways.length)];
    const shuffled = <T>(rows: T[]) =>
      rows
        .map((row) => ({ row, at: chance() }))
        .sort((a, b) => a.at - b.at)
        .map(({ row }) => row);

    const figure = (value: unknown, name: string) => {
      if (value === null || value === '') return isPerson.test(name) && chances(name)() < 0.3 ? 0 : one(null, '', undefined);
      return typeof value === 'number' ? one(value, value % 1 ? value.toFixed(2) : String(value)) : value;
    };
    if (hasNoUse.test(call)) return one(reply, undefined);
    const record = (value: unknown): unknown => (isRow(value) ? { ...fields(value), [UNKNOWN]: chance() } : value);
    const fields = (value: Row): Row =>
      mapped(value, (v, name) => {
        if (isFigure.test(name) && !Array.isArray(v)) return figure(v, name);
        if (isShort.test(name)) return withoutSeconds(v);
        if (isOptional.test(name) && !Object.values(v ?? {}).some(Boolean)) return [v, null, undefined][Math.floor(chances(name)() * 3)];
        return name === 'item' ? record(v) : told(v, isOrdered.test(name));
      });
    const told = (value: unknown, hasOrder = false): unknown => {
      if (isRow(value)) return fields(value);
      if (!Array.isArray(value)) return value;
      if (!value.length) return one(value, null, undefined);
      const rows = value.map(record);
      return hasOrder || keepsOrder || !rows.some(isRow) ? rows : shuffled(rows);
    };
    return told(reply);
  }
}

/** What is sent, as a server keeps it: its columns are typed, texts end with their last letter, and amounts are rounded. */
export function kept(sent: any, name = ''): any {
  if (Array.isArray(sent)) return sent.map((value) => kept(value, 'id'));
  if (isRow(sent)) {
    const { [UNKNOWN]: _, ...known } = sent;
    return mapped(known, (value, field) => kept(value, field === 'value' ? (known['field'] ?? field) : field));
  }
  const value = typeof sent === 'string' ? sent.trim() : sent;
  const isColumn = isFigure.test(name) || isReference.test(name);
  if (value === '') return isColumn ? null : value;
  if (!['string', 'number'].includes(typeof value) || isNaN(Number(value))) return value;
  if (isAmount.test(name)) return Math.round(Number(value) * 100) / 100;
  return isColumn ? Number(value) : value;
}
