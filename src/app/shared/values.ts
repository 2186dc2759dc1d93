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

/** Descriptions hold markup when they come from the server's own editor, and plain text ("p<5 bar") when they were written here. */
export const isMarkup = (text: unknown): boolean => /<[a-z/][^<]*>|&#?\w+;/i.test(String(text));

/** The server's ways to say that no date is set. */
export const noDate = (value: string | null | undefined): boolean => !value || value.startsWith('0000-00-00');
