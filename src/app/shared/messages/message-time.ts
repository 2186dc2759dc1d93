/*
 * Turns the time of a message into the shortest words that still tell the day: the clock for
 * today, then "yesterday", a weekday or a date. Outside lists the clock follows the day.
 */
import dayjs from 'dayjs';
import { standardCode } from '../../core/translation.service';

/** When a message was sent, in words. Lists show the day alone. */
export function messageTime(time: string | null | undefined, language: string, inList = false): string {
  if (!time) return '';
  const sent = dayjs(time);
  const now = dayjs();
  const clock = sent.format('HH:mm');
  if (sent.isSame(now, 'day')) return clock;
  let day = language === 'cn' ? sent.format(sent.isSame(now, 'year') ? 'M月D日' : 'YYYY年M月D日') : sent.format('M/DD/YY');
  const isYesterday = sent.isSame(now.subtract(1, 'day'), 'day');
  // The limit is a moment, not a midnight. Six days and not seven, so that a past day never bears
  // today's weekday name.
  if (isYesterday || sent.isAfter(now.subtract(6, 'day'))) day = dayWord(sent, language, isYesterday);
  return inList ? day : `${day} ${clock}`;
}

/** "Thursday", "Yesterday". */
function dayWord(day: dayjs.Dayjs, language: string, isYesterday: boolean): string {
  const locale = standardCode(language).split('-')[0]; // Chinese has the same words in both scripts
  const word = isYesterday
    ? new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(-1, 'day')
    : new Intl.DateTimeFormat(locale, { weekday: 'long' }).format(day.toDate());
  // Intl writes "hier" in small letters in French, and 星期日 for Sunday in Chinese.
  return (word.charAt(0).toUpperCase() + word.slice(1)).replace('星期日', '星期天');
}
