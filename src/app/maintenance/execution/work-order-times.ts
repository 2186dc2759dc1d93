import { WorkOrder, WorkOrderEmployee } from '../../services/records/work-order';
import { isEmpty } from '../../shared/values';

type Time = string | null | undefined;
type Between = [from: Time, to?: string | null];
const firstOf = (...times: Time[]) => times.find((time) => !isEmpty(time));

// From when to when a work order's durations are counted while they are still empty.

/** Downtime and losses: since the failure, or since planned work last began. */
export function sinceFailure(wo: Partial<WorkOrder>): Between {
  const { type_type, wo_failure_time = '', wo_last_start_time = '', wo_start_time = '', wo_schedule_time = '', wo_creation_time = '' } = wo;
  return [
    type_type === 'CORR'
      ? firstOf(wo_failure_time, wo_creation_time)
      : firstOf(wo_last_start_time, wo_start_time, wo_schedule_time, wo_creation_time),
  ];
}
export const allocated = ({ wo_allocated_time }: Partial<WorkOrderEmployee>, wo?: Partial<WorkOrder>): Between => [
  wo_allocated_time || wo?.wo_schedule_time,
  wo?.wo_target_time ?? null,
];
