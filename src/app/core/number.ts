import { asText } from './same';

const decimalSign = () => (0.5).toLocaleString(document.documentElement.lang || 'en')[1];

/** As fields show it: "12,5" where that is written so, also when the server has "12.500". */
export const writtenNumber = (value: unknown): string =>
  Number.isNaN(value) ? '' : asText(value).replace(/^(-?\d+)\.(?=\d+$)/, `$1${decimalSign()}`);

/**
 * The number that was typed: null for nothing, NaN for what is none. The keypads of phones have one decimal sign, and not always that
 * of the app's language, so both count. But "1,250" is refused where it may mean thousands.
 */
export function numberIn(typed: string): number | null {
  const text = typed.trim();
  const thousands = decimalSign() === ',' ? /^[-+]?[1-9]\d{0,2}\.\d{3}$/ : /^[-+]?[1-9]\d{0,2},\d{3}$/;
  if (!text) return null;
  return thousands.test(text) ? NaN : Number(text.replace(',', '.'));
}
