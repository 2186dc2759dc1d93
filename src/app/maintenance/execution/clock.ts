import dayjs, { Dayjs } from 'dayjs';
import { EmployeeChange } from '../../services/offline/changes';
import { WorkOrderEmployee, WorkOrderStatus } from '../../services/records/work-order';
import { hhmmToSecond, secondsToHHMM } from '../../services/util.service';
import { isEmpty } from '../../shared/values';

// Everybody who works on a work order has a clock: `wo_worked_time` is its start, `wo_worked_hour` what it shows since it has stopped.

export const isUnused = ({ wo_worked_time }: WorkOrderEmployee): boolean => isEmpty(wo_worked_time);
export const isRunning = (row: WorkOrderEmployee): boolean => !isUnused(row) && isEmpty(row.wo_worked_hour);

/** After a pause it goes on from the hours that it has counted. */
export function startOf({ wo_employee_id, wo_worked_hour }: WorkOrderEmployee, now: Dayjs): EmployeeChange {
  const begin = now.subtract(hhmmToSecond(wo_worked_hour) ?? 0, 'second');
  const started = { wo_employee_id, wo_worked_time: begin.format('YYYY-MM-DD HH:mm:ss') };
  return isEmpty(wo_worked_hour) ? started : { ...started, wo_worked_hour: null }; // others may enter some before this arrives
}
export function stopOf({ wo_employee_id, wo_worked_time }: WorkOrderEmployee, now: Dayjs): EmployeeChange {
  const seconds = Math.max(now.diff(wo_worked_time, 'second'), 0);
  return { wo_employee_id, wo_worked_hour: secondsToHHMM(seconds) || '00:00' };
}

/** What becomes of the user's own clocks with a new status of the work. One that has stopped goes on where no other one can start. */
export function clocksAfter(status: WorkOrderStatus, own: WorkOrderEmployee[]): EmployeeChange[] {
  const now = dayjs();
  if (status === WorkOrderStatus.onHold) return own.filter(isRunning).map((row) => stopOf(row, now));
  if (status !== WorkOrderStatus.onGoing) return [];
  const unused = own.filter(isUnused);
  return (unused.length || own.some(isRunning) ? unused : own.slice(-1)).map((row) => startOf(row, now));
}
