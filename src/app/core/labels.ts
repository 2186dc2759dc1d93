import { Id } from './id';

/** What there is of these, with blanks between. */
export const words = (...parts: (Id | null | undefined)[]): string => parts.filter((part) => part || part === 0).join(' ');
/** A record's label; not every one has a name. */
export const codeAndName = ({ code, name }: { code: string; name: string | null }): string => words(code, name);

/** "P-100 Feed pump" → its code and its name, divided at the first blank. */
export function splitLabel(label: string): { code: string; name: string } {
  const [code, ...name] = label.split(' ');
  return { code, name: name.join(' ') };
}

/** Whether a label is that of a code: codes may hold blanks, so that the label alone doesn't tell where its code ends. */
export const isLabelOf = (label: string, code: string): boolean => !!code && `${label} `.startsWith(`${code} `);

/** What a label says beside the code with which it may begin. */
export const withoutCode = (label: string, code: Id): string =>
  isLabelOf(label, String(code)) ? label.slice(String(code).length).trim() : label;
