/*
 * Checks which duration is proposed while the field is empty: `sinceFailure` and `allocated`
 * choose the span, and `proposed` turns it into hours and minutes at a fixed moment.
 */
import { proposed } from '../../shared/inputs/duration';
import { allocated, sinceFailure } from './work-order-times';

const now = new Date('2026-03-10T12:00:00');
/**
 * With its target this plan gives 09:30. `sinceFailure` passes no end, so the same start counts up
 * to `now` and gives 04:00.
 */
const planned = { wo_schedule_time: '2026-03-10 08:00:00', wo_target_time: '2026-03-10 17:30:00' };
const started = { wo_start_time: '2026-03-01 08:00:00', wo_creation_time: '2026-02-28 08:00:00' };
it.each([
  ['a failure', sinceFailure({ ...started, type_type: 'CORR', wo_failure_time: '2026-03-08 08:45:00' }), '51:15'],
  ['a failure without a time', sinceFailure({ ...planned, type_type: 'CORR', wo_creation_time: '2026-03-10 11:00:00' }), '01:00'],
  ['planned work', sinceFailure({ ...started, type_type: 'PREV', wo_last_start_time: '2026-03-10 11:20:00' }), '00:40'],
  ['planned work that never began', sinceFailure({ wo_start_time: '0000-00-00 00:00:00', ...planned }), '04:00'],
  ['a start that lies ahead', sinceFailure({ wo_creation_time: '2026-03-11 08:00:00' }), '00:00'],
  ['planned times', allocated({}, planned), '09:30'],
  ['times of his own', allocated({ wo_allocated_time: '2026-03-10 16:00:00' }, planned), '01:30'],
  ['no target', allocated({}, { wo_schedule_time: '2026-03-10 08:00:00' }), ':'],
])('proposes a duration from %s', (_, between, expected) => {
  const { hours, minutes } = proposed({ between }, now);
  // Without a target both parts are empty, which leaves ':', whereas a start that lies ahead gives
  // 00:00.
  expect(`${hours}:${minutes}`).toBe(expected);
});
