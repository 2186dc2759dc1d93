import { isEmpty } from '../core/same';

export { isEmpty };
/** Whether an entry is missing. Blanks alone are none. */
export const isBlank = (value: unknown): boolean => isEmpty(typeof value === 'string' ? value.trim() : value);

/** Makes the values of a new record only once: they don't change under its user when the page reads again. */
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
