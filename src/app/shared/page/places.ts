import { asText } from '../values';

/** One value of a record, a row, or a list: what it is called, in whose hands it lies, and what it says. */
export interface Place {
  /** "details.lines.qty", the same for all rows. */
  called: string;
  owner: object;
  text: string;
}
/** By where they stand: "details/3/lines/17/qty". */
export type Places = Map<string, Place>;

type Row = Record<string, unknown>;
export const isRow = (value: unknown): value is Row => typeof value === 'object' && value !== null && !Array.isArray(value);

/** What a value says, however the server writes it: 5 is "5.00", nothing is null, and rows come in any order. */
export function textOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(textOf).sort().join('\n');
  if (!isRow(value)) return asText(value);
  const fields = Object.keys(value).sort();
  return fields.flatMap((field) => (textOf(value[field]) ? `${field}: ${textOf(value[field])}` : [])).join(', ');
}

/** All values of a record. */
export function placesOf(record: object): Places {
  const places: Places = new Map();
  const add = (owner: object, at: string, called: string) => {
    for (const [field, value] of Object.entries(owner)) {
      const [here, name] = [at + field, called + field];
      if (isRow(value)) add(value, `${here}/`, `${name}.`);
      else if (!Array.isArray(value) || !value.some(isRow)) places.set(here, { called: name, owner, text: textOf(value) });
      if (!Array.isArray(value)) continue;
      places.set(`${here}/`, { called: name, owner: value, text: '' });
      const rows = value.filter(isRow);
      for (const [i, id] of idsOf(rows).entries()) {
        places.set(`${here}/${id}`, { called: name, owner: rows[i], text: 'row' });
        add(rows[i], `${here}/${id}/`, `${name}.`);
      }
    }
  };
  add(record, '', '');
  return places;
}

/** What tells rows apart: the first of their ids that each has for itself. Rows without one keep their order. */
function idsOf(rows: Row[]): string[] {
  const isOwn = (field: string) => {
    const ids = rows.map((row) => textOf(row[field])).filter(Boolean);
    return ids.length > 0 && new Set(ids).size === ids.length;
  };
  const names = Object.keys(rows[0] ?? {}).filter((field) => /(^|_)id$/.test(field));
  const own = names.find(isOwn) ?? '';
  return rows.map((row, i) => textOf(row[own]) || `#${i + 1}`);
}
