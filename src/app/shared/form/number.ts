/** "12.345.678,9": the sign between groups of three digits can't be the decimal one. */
const GROUPED = /^([-+]?[1-9]\d{0,2}([.,])\d{3}(?:\2\d{3})*)(?:(?!\2)[.,](\d*))?$/;
const PLAIN = /^[-+]?(\d+[.,]?\d*|[.,]\d+)$/;
const writesThousandsWithComma = (language: string) => (12345).toLocaleString(language || 'en').includes(',');

/** A number with its thousands apart, as `numberIn` reads it again in the same language. */
export const writtenNumber = (value: number, language = document.documentElement.lang): string =>
  value.toLocaleString('en').replace(/,/g, writesThousandsWithComma(language) ? ',' : '\u202f');

/**
 * What somebody means who types a number: null for nothing, NaN when it is none. "." is the decimal sign in every language, as
 * fields show numbers that way. "," is it too, unless it can only stand between thousands, or may and does so in `language`. `isWhole`: it has no decimals.
 */
export function numberIn(typed: string, language = document.documentElement.lang, isWhole = false): number | null {
  const text = typed
    .trim()
    .replace(/^[−–]/, '-') // copied from a text
    .replace(/[！-～]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0)) // from Japanese and Chinese keyboards
    .replace(/^[-+]?\d{1,3}([\s'’]\d{3})+(?!\d)/, (whole) => whole.replace(/[\s'’]/g, ''));
  if (!text) return null;
  const [, whole, sign, decimals = ''] = GROUPED.exec(text) ?? [];
  const isClear = text.split(/[.,]/).length > 2;
  if (whole && (isClear || isWhole || (sign === ',' && writesThousandsWithComma(language)))) {
    return Number(`${whole.replace(/[.,]/g, '')}.${decimals}`);
  }
  return PLAIN.test(text) ? Number(text.replace(',', '.')) : NaN;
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
