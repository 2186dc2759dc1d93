/** What holds values by name: no list, date or file. */
export type Row = Record<string, unknown>;
export const isRow = (value: unknown): value is Row => Object.prototype.toString.call(value) === '[object Object]';

/** Nothing stands there: null, undefined, '', or the server's "0000-00-00 …"; 0, false and a blank are something. */
export const isEmpty = (value: unknown): value is null | undefined | '' =>
  value === null || value === undefined || value === '' || /^0000-00-00([ T]|$)/.test(String(value));

/** A value as the server may write it: "3.00" is 3, "10:00:00" and "T10:00" are 10:00, and nothing is the empty text. */
export function asText(value: unknown): string {
  const typed = isEmpty(value) ? '' : String(value).trim();
  if (/^-?\d+\.\d+$/.test(typed)) return typed.replace(/\.?0+$/, '');
  return typed
    .replace(/\r\n/g, '\n')
    .replace(/^(\d{4}-\d\d-\d\d)T(?=\d\d:)/, '$1 ')
    .replace(/^\d:\d\d/, '0$&')
    .replace(/(\d\d:\d\d):00$/, '$1');
}
/** What a value says, however the server writes it: 5 is "5.00", nothing is null, and rows come in any order. */
export function textOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(textOf).sort().join('\n');
  if (!isRow(value)) return asText(value);
  const sayings = Object.keys(value).map((field) => ({ field, text: textOf(value[field]) }));
  return sayings
    .flatMap(({ field, text }) => (text ? `${field}: ${text}` : []))
    .sort()
    .join(', ');
}

const WITH_SECONDS = /^((\d{4}-\d\d-\d\d )?\d\d:\d\d):\d\d$/;
const decimals = (figure: string) => figure.split('.')[1]?.length ?? 0;
/**
 * Whether the server may have made this of what was sent: it may drop blanks, seconds, and digits after the second one behind the
 * point, and keep codes in capitals. That two are alike doesn't say yet that they are one: another value may be kept in the same way.
 */
export function isKept(stored: unknown, sent: unknown): boolean {
  const [there, here] = [stored, sent].map((value) => asText(value).toLowerCase().replace(/\s+/g, ' '));
  if (there === here || there === here.replace(WITH_SECONDS, '$1')) return true;
  return !isNaN(Number(here)) && decimals(here) > 2 && decimals(there) < decimals(here) && Math.abs(Number(there) - Number(here)) < 0.01;
}
