import dayjs from 'dayjs';
import { noDate } from '../values';

type Time = string | null | undefined;

export interface TimeInputRequest<Field = unknown> {
  /** Handed back as it is. */
  field: Field;
  title?: string;
  current_value?: string | null;
  /** An empty duration is proposed from the one to the other, or until now; without either of them there is no proposal. */
  between?: [from: Time, to?: Time];
}
export interface Duration {
  hours: string;
  minutes: string;
}

const two = (value: number) => String(value).padStart(2, '0');

/** The duration at hand, or the one that its request suggests. */
export function proposed({ current_value, between }: TimeInputRequest, now = new Date()): Duration {
  if (current_value) {
    const [hours, minutes = ''] = current_value.split(':');
    return { hours, minutes };
  }
  const [from, to = now.toISOString()] = between ?? [];
  if (noDate(from) || noDate(to)) return { hours: '', minutes: '' };
  const minutes = Math.max(0, dayjs(to).diff(dayjs(from), 'minute'));
  return { hours: two(Math.floor(minutes / 60)), minutes: two(minutes % 60) };
}

/** One tap on an arrow. */
export function stepped({ hours, minutes }: Duration, part: 'hours' | 'minutes', by: 1 | -1): Duration {
  const h = Number(hours);
  const m = Number(minutes);
  if (part === 'hours') return { hours: two(Math.max(0, h + by)), minutes: minutes || '00' };
  if (by === 1 && m >= 59) return { hours: String(h + 1), minutes: '00' };
  return { hours: hours || '00', minutes: two(Math.max(0, m + by)) };
}

/** What was typed, put right. */
export const checkedHours = (text: string) => (text === '' ? '' : /^\d+$/.test(text) ? two(Number(text)) : '00');
export function checkedMinutes(text: string): string {
  if (text === '') return '';
  if (!/^\d+$/.test(text)) return '00';
  const digits = text.slice(-2).padStart(2, '0');
  return digits[0] > '5' ? `0${digits.slice(1)}` : digits;
}
/** "HH:MM", where a part left empty is 00; '' when both are. */
export function written(duration: Duration): string {
  const parts = [checkedHours(duration.hours), checkedMinutes(duration.minutes)];
  return parts.join('') && parts.map((part) => part || '00').join(':');
}
