import dayjs from 'dayjs';
import { isEmpty } from '../values';

type Time = string | null | undefined;

export interface TimeInputRequest {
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
  if (isEmpty(from) || isEmpty(to)) return { hours: '', minutes: '' };
  const minutes = Math.max(0, dayjs(to).diff(dayjs(from), 'minute'));
  return { hours: two(Math.floor(minutes / 60)), minutes: two(minutes % 60) };
}

/** The duration after a tap on one of the arrows. */
export function stepped({ hours, minutes }: Duration, part: 'hours' | 'minutes', by: 1 | -1): Duration {
  const [h, m] = [hours, minutes].map((text) => parseInt(text, 10) || 0);
  if (part === 'hours') return { hours: two(Math.max(0, h + by)), minutes: minutes || '00' };
  if (by === 1 && m >= 59) return { hours: String(h + 1), minutes: '00' };
  return { hours: hours || '00', minutes: two(Math.max(0, m + by)) };
}

/** Two digits; what is no number stays as it was typed. */
export const tidied = (text: string): string => (/^\d+$/.test(text) ? two(Number(text)) : text);
/** What was typed are hours, and minutes that make no further hour. */
export const isDuration = ({ hours, minutes }: Duration): boolean => /^\d*$/.test(hours) && /^\d*$/.test(minutes) && Number(minutes) < 60;
/** "HH:MM", where a part left empty is 00; '' when both are. */
export const written = ({ hours, minutes }: Duration): string =>
  hours || minutes ? [hours, minutes].map((part) => tidied(part || '0')).join(':') : '';
