import dayjs from 'dayjs';

type Time = string | null | undefined;

/** What a duration is proposed from while it is still empty. */
export interface TimeInputRequest<Field = unknown> {
  /** "wo_downtime", "wo_prod_losses", "wo_allocated_hour", "wo_worked_hour", or anything else: handed back as it is */
  field: Field;
  title?: string;
  current_value?: string | null;
  /** "CORR": a corrective work order */
  wo_type?: string;
  wo_creation_time?: Time;
  wo_failure_time?: Time;
  wo_schedule_time?: Time;
  wo_target_time?: Time;
  wo_start_time?: Time;
  wo_last_start_time?: Time;
  wo_allocated_time?: Time;
  wo_worked_time?: Time;
}
export interface Duration {
  hours: string;
  minutes: string;
}

const two = (value: number) => String(value).padStart(2, '0');
const NONE: Duration = { hours: '', minutes: '' };

function between(start: Time, end: Time | Date): Duration {
  if (!start || !end) return NONE;
  const minutes = Math.max(0, dayjs(end).diff(dayjs(start), 'minute'));
  return { hours: two(Math.floor(minutes / 60)), minutes: two(minutes % 60) };
}

/** The duration at hand, or the one that the work order's times suggest. */
export function proposed(request: TimeInputRequest, now = new Date()): Duration {
  if (request.current_value) {
    const [hours, minutes = ''] = request.current_value.split(':');
    return { hours, minutes };
  }
  switch (request.field) {
    case 'wo_downtime':
    case 'wo_prod_losses': {
      const { wo_type, wo_failure_time, wo_last_start_time, wo_start_time, wo_schedule_time, wo_creation_time } = request;
      const start = wo_type === 'CORR' ? wo_failure_time : wo_last_start_time || wo_start_time || wo_schedule_time;
      return between(start || wo_creation_time, now);
    }
    case 'wo_allocated_hour':
      return between(request.wo_allocated_time || request.wo_schedule_time, request.wo_target_time);
    case 'wo_worked_hour':
      return between(request.wo_worked_time, now);
    default:
      return NONE;
  }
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
