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

/** Whether a text was formatted: then it holds closing tags, or line breaks. "Below <max" is a plain one. */
export const isMarkup = (text: unknown): boolean => /<\/[a-z]\w*>|<br\b/i.test(String(text));
