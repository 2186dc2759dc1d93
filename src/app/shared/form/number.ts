/** "12.345.678,9": the sign between groups of three digits can't be the decimal one. */
const GROUPED = /^([-+]?[1-9]\d{0,2}([.,])\d{3}(?:\2\d{3})*)(?:(?!\2)[.,](\d*))?$/;
const PLAIN = /^[-+]?(\d+[.,]?\d*|[.,]\d+)$/;
const writesThousandsWith = (sign: string, language: string) => (12345).toLocaleString(language || 'en').includes(sign);

/** A number with its thousands apart, as `numberIn` reads it again in the same language. */
export const writtenNumber = (value: number, language = document.documentElement.lang): string =>
  value.toLocaleString('en').replace(/,/g, writesThousandsWith(',', language) ? ',' : '\u202f');

/**
 * What somebody may mean who types a number; nothing when it is none. "." is the decimal sign in every language, as fields show
 * numbers that way. "," is it too, unless it can only stand between thousands, or may and does so in `language`. Where "." does so,
 * "1.500" can be either, and only its writer knows. `isWhole`: it has no decimals.
 */
export function meaningsOf(typed: string, language = document.documentElement.lang, isWhole = false): number[] {
  const text = typed
    .trim()
    .replace(/^[−–]/, '-') // copied from a text
    .replace(/[！-～]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0)) // from Japanese and Chinese keyboards
    .replace(/^[-+]?\d{1,3}([\s'’]\d{3})+(?!\d)/, (whole) => whole.replace(/[\s'’]/g, ''));
  const asDecimal = PLAIN.test(text) ? [Number(text.replace(',', '.'))] : [];
  const [, whole, sign, decimals = ''] = GROUPED.exec(text) ?? [];
  if (!whole) return asDecimal;
  const inGroups = Number(`${whole.replace(/[.,]/g, '')}.${decimals}`);
  if (isWhole || text.split(/[.,]/).length > 2) return [inGroups];
  if (!writesThousandsWith(sign, language)) return asDecimal;
  return sign === '.' ? [inGroups, ...asDecimal] : [inGroups];
}
/** The number that was typed: null for nothing, NaN when it is none, or could be two. */
export function numberIn(typed: string, language?: string, isWhole?: boolean): number | null {
  if (!typed.trim()) return null;
  const meanings = meaningsOf(typed, language, isWhole);
  return meanings.length === 1 ? meanings[0] : NaN;
}
/** What is asked of somebody whose text can't be taken for a number. */
export function numberRequest(typed: string, isWhole = false): string {
  if (meaningsOf(typed, undefined, isWhole).length > 1) return 'DIALOG.WHICH_NUMBER';
  return isWhole ? 'DIALOG.ENTER_WHOLE_NUMBER' : 'DIALOG.ENTER_NUMBER';
}

/** Texts that were typed for numbers and are none, by field. They stay with the record, whose values don't know of them. */
export const unreadableIn = (item: object) => (item as { unreadable?: Partial<Record<string, string>> }).unreadable ?? {};
export const isReadable = (item: object = {}): boolean => !Object.keys(unreadableIn(item)).length;
/** Keeps such a text, or forgets it. */
export function keepUnreadable(item: object, field: string, text?: string) {
  const { [field]: _, ...others } = unreadableIn(item);
  const unreadable = text === undefined ? others : { ...others, [field]: text };
  if (Object.keys(unreadable).length) Object.assign(item, { unreadable });
  else Reflect.deleteProperty(item, 'unreadable');
}
