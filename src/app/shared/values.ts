import { isEmpty } from '../core/same';

export { isEmpty };
/** Nobody has entered anything where something is asked for: blanks say nothing. */
export const isBlank = (value: unknown): boolean => isEmpty(typeof value === 'string' ? value.trim() : value);

/** What a new record begins with is made once: it stays as its user has found it, however often the page reads. */
export function once<T extends object>(make: () => T | Promise<T>): () => Promise<T> {
  let made: T | undefined;
  return async () => ({ ...(made ??= await make()) });
}

/** A switch that is on for all (1), for none (0), or for the type codes it lists. */
export function covers(value: unknown, code: string): boolean {
  if (value === undefined || Number(value) === 0) return false;
  return Number(value) === 1 || String(value).split(',').includes(code);
}

const TAG = /<\/?([a-z][a-z0-9]*)((?:\s+[\w:-]+(?:\s*=\s*(?:"[^"]*"|'[^']*'|[^\s"'>][^\s>]*))?)*)\s*\/?>/gi;
const VALUED = /[\w:-]+\s*=\s*(?:"[^"]*"|'[^']*'|\S+)/g;
const ENTITY = /&(?:#\d+|#x[\da-f]+|[a-z]+\d*);/i;
function isKnown([, name, attributes]: RegExpMatchArray): boolean {
  const element = document.createElement(name);
  if (element instanceof HTMLUnknownElement) return false;
  const switches = attributes.replace(VALUED, '').toLowerCase().match(/\S+/g) ?? []; // "open" in <details open>
  const known: string[] = [];
  if (switches.length) for (const property in element) known.push(property.toLowerCase());
  return switches.every((attribute) => known.includes(attribute));
}
const holdsTag = (text: string): boolean => [...text.matchAll(TAG)].some(isKnown);
/**
 * Descriptions hold markup when they come from the server's own editor, and plain text when they were written here:
 * "<max" and "R&D;" are no markup, since HTML doesn't know them.
 */
export function isMarkup(text: unknown): boolean {
  if (holdsTag(String(text))) return true;
  const [entity] = ENTITY.exec(String(text)) ?? [];
  return !!entity && Object.assign(document.createElement('textarea'), { innerHTML: entity }).value !== entity;
}
/** Markup with plain text in between: what HTML doesn't know is shown as it was typed. */
export const escaped = (markup: string): string =>
  markup.replace(/<[^<]*/g, (part) => (part.startsWith('<!--') || holdsTag(part) ? part : `&lt;${part.slice(1)}`));
