/** Nothing was entered: null, undefined or ''; 0, false and a blank are something. */
export const isEmpty = (value: unknown): value is null | undefined | '' => value === null || value === undefined || value === '';

/** A switch that is on for all (1), for none (0), or for the type codes it lists. */
export function covers(value: unknown, code: string): boolean {
  if (value === undefined || Number(value) === 0) return false;
  return Number(value) === 1 || String(value).split(',').includes(code);
}

/** "P-100 Feed pump" → its code and its name, divided at the first blank. */
export function splitLabel(label: string): { code: string; name: string } {
  const [code, ...name] = label.split(' ');
  return { code, name: name.join(' ') };
}

/** Whether a label is that of a code: codes may hold blanks, so that the label alone doesn't tell where its code ends. */
export const isLabelOf = (label: string, code: string): boolean => !!code && `${label} `.startsWith(`${code} `);

const TAG = /<\/?([a-z][a-z0-9]*)(?:\s+[\w:-]+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+))*\s*\/?>/gi;
const ENTITY = /&(?:#\d+|#x[\da-f]+|[a-z]+\d*);/i;
/**
 * Descriptions hold markup when they come from the server's own editor, and plain text when they were written here:
 * "<max" and "R&D;" are no markup, since HTML doesn't know them.
 */
export function isMarkup(text: unknown): boolean {
  const known = ([, name]: RegExpMatchArray) => !(document.createElement(name) instanceof HTMLUnknownElement);
  if ([...String(text).matchAll(TAG)].some(known)) return true;
  const [entity] = ENTITY.exec(String(text)) ?? [];
  return !!entity && Object.assign(document.createElement('textarea'), { innerHTML: entity }).value !== entity;
}

/** The server's ways to say that no date is set. */
export const noDate = (value: string | null | undefined): boolean => !value || value.startsWith('0000-00-00');
