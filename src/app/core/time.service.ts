import { Injectable } from '@angular/core';
import dayjs, { ManipulateType } from 'dayjs';
import { isEmpty } from './same';

type Time = string | null | undefined;

const WIRE = 'YYYY-MM-DD HH:mm:ss';

@Injectable({ providedIn: 'root' })
export class TimeService {
  formatDateTime(time: Time): string {
    return this.formatTime(time, 'YYYY-MM-DD HH:mm');
  }
  formatDate(time: Time): string {
    return this.formatTime(time, 'YYYY-MM-DD');
  }
  /** What the server has formatted itself stays as it is. */
  formatTime(time: Time, pattern: string): string {
    if (isEmpty(time)) return '';
    return /^\d{4}-/.test(time) ? dayjs(time).format(pattern) : time;
  }
  /** "08:30:00" → "08:30" */
  formatHourMinute(text: Time): string {
    return isEmpty(text) ? '' : text.split(':').slice(0, 2).join(':');
  }
  /** "2024-11-26T08:05", of now when no time is given. */
  convertToISO8601(time: Time = this.now()): string {
    return this.formatTime(time, 'YYYY-MM-DDTHH:mm');
  }

  today(): string {
    return dayjs().format('YYYY-MM-DD');
  }
  now(): string {
    return dayjs().format(WIRE);
  }

  getCalculatedTime(operation: 'add' | 'sub' = 'add', amount: number, unit: ManipulateType, base?: string): string {
    const sign = { add: 1, sub: -1 }[operation];
    return sign
      ? dayjs(base)
          .add(sign * amount, unit)
          .format(WIRE)
      : '';
  }
  /** Whole minutes from `b` to `a`. */
  differenceBetweenDates(a: string, b: string): number {
    return dayjs(a).diff(dayjs(b), 'minute');
  }
  /** "HH:MM" from start to end, with a minus when the end lies before; nothing when one is missing. */
  timeDifference(start: Time, end: Time): string | null {
    if (isEmpty(start) || isEmpty(end)) return null;
    const minutes = this.differenceBetweenDates(end, start);
    const parts = [Math.floor(Math.abs(minutes) / 60), Math.abs(minutes) % 60].map((part) => String(part).padStart(2, '0'));
    return (minutes < 0 ? '-' : '') + parts.join(':');
  }
  isAfter(a: string, b: string): boolean {
    return dayjs(a).isAfter(dayjs(b));
  }
}
