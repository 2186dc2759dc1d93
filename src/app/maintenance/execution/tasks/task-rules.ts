import { Id } from '../../../core/id';
import { isLabelOf, splitLabel } from '../../../core/labels';
import { TaskResult, TaskResultCode, WorkOrder, WorkOrderTask, WorkOrderTaskGroup } from '../../../services/records/work-order';
import { isEmpty } from '../../../shared/values';

/** A task of a work order, and where it stands. */
export interface TaskPlace {
  wo: Pick<WorkOrder, 'wo_id' | 'wo_asset_id' | 'asset_code'>;
  groups: WorkOrderTaskGroup[];
  group: WorkOrderTaskGroup;
  /** Its place in the group, from 0. */
  at: number;
  task: WorkOrderTask;
}
const same = (a: unknown, b: unknown) => String(a) === String(b);

/** Nothing when the work order has no such task any more. */
export function placeOf(wo: TaskPlace['wo'], groups: WorkOrderTaskGroup[], wo_task_id: Id): TaskPlace | undefined {
  for (const group of groups) {
    const at = group.rows.findIndex((row) => same(row.wo_task_id, wo_task_id));
    if (at >= 0) return { wo, groups, group, at, task: group.rows[at] };
  }
  return undefined;
}

/** The text of an asset begins with its code, and only of the work order's own asset is it known where that ends. */
export const assetCodeOf = ({ group, wo }: Pick<TaskPlace, 'group' | 'wo'>): string =>
  (isOwn(group, wo) && wo.asset_code) || splitLabel(group.asset).code;
export const isAssetCode = (code: string, { group, wo }: Pick<TaskPlace, 'group' | 'wo'>): boolean =>
  isOwn(group, wo) && wo.asset_code ? code === wo.asset_code : isLabelOf(group.asset, code);
const isOwn = (group: WorkOrderTaskGroup, wo: TaskPlace['wo']) => same(group.asset_id, wo.wo_asset_id);

export const takesReading = ({ parameter_id }: WorkOrderTask): boolean => !!Number(parameter_id);

// ---------- is the user where the task is done? ----------

/** What was read last: a code counts in the work order for which it was scanned, a tag everywhere. */
export interface LastScans {
  code: string;
  wo_id: Id;
  rfid: string | null;
  nfc: string;
}

/** The label to scan: that of the parameter where it is asked for, otherwise that of the asset. */
export function labelOf(place: TaskPlace, scansParameter: boolean) {
  const { task, group, wo } = place;
  const parameter = scansParameter && takesReading(task) && task.parameter_code?.trim();
  return parameter
    ? { prompt: 'DIALOG.SCAN_QR_CODE_PARAMETER', text: parameter, accepts: (code: string) => code === parameter }
    : {
        prompt: 'DIALOG.SCAN_QR_CODE_ASSET',
        text: isOwn(group, wo) && wo.asset_code ? wo.asset_code : group.asset,
        accepts: (code: string) => isAssetCode(code, place),
      };
}
/** Readers differ in how they spell a tag. */
export const isSameTag = (a: string, b: string | null): boolean => a.trim().toLowerCase() === b?.trim().toLowerCase();

/** Something must be scanned before the task may be recorded. A tag that nobody has named can't be. */
export function isScanDue(place: TaskPlace, last: LastScans, scansParameter: boolean): boolean {
  const { wo_task_man_scan, rfid_code } = place.task;
  if (wo_task_man_scan === 1) return !same(last.wo_id, place.wo.wo_id) || !labelOf(place, scansParameter).accepts(last.code);
  if (wo_task_man_scan === 2) return !!rfid_code && !isSameTag(rfid_code, last.rfid);
  return wo_task_man_scan === 3 && !!rfid_code && rfid_code !== last.nfc;
}

// ---------- may it be recorded? ----------

/** The task before it still waits; `order`: 1 over all assets, 2 within each. */
export function isTooEarly({ groups, group, at }: TaskPlace, order: number): boolean {
  if (![1, 2].includes(order)) return false;
  const before = at || order === 2 ? group.rows[at - 1] : groups[groups.indexOf(group) - 1]?.rows.at(-1);
  return before?.task_result_code === TaskResult.notDone;
}

/** Nothing has to be entered or chosen with its result. */
export const isTapEnough = (task: WorkOrderTask): boolean =>
  !takesReading(task) && ![task.mp_task_req_pic, task.req_remarks, task.mp_task_ff_clickable].includes(1);

/** What a result still lacks. */
export function missingFor(
  code: TaskResultCode,
  task: WorkOrderTask,
  { remark, hasPhoto }: { remark: string; hasPhoto: boolean },
): 'reading' | 'remark' | 'photo' | undefined {
  const { notDone, done, issueFixed, problemFound, notAvailable } = TaskResult;
  if (code === done && takesReading(task) && isEmpty(task.reading)) return 'reading';
  if (code === notAvailable) return undefined;
  if (isEmpty(remark) && (code === issueFixed || code === problemFound || task.req_remarks === 1)) return 'remark';
  return task.mp_task_req_pic === 1 && !hasPhoto && code !== notDone ? 'photo' : undefined;
}

// ---------- readings ----------

const limits = [
  ['parameter_alarm_high', 1, 'PARAMETER_P.ALARM_HIGH_REACHED'],
  ['parameter_alarm_low', -1, 'PARAMETER_P.ALARM_LOW_REACHED'],
  ['parameter_warning_low', -1, 'PARAMETER_P.WARNING_LOW_REACHED'],
  ['parameter_warning_high', 1, 'PARAMETER_P.WARNING_HIGH_REACHED'],
] as const;

/** The first limit that a reading reaches; `mode`: 0 the limit itself counts, 1 only what lies beyond it, otherwise none does. */
export function limitReached(reading: number, task: WorkOrderTask, mode: number): { message: string; level: number } | undefined {
  for (const [limit, side, message] of limits) {
    const level = task[limit];
    if (isEmpty(level)) continue;
    const beyond = side * (reading - Number(level));
    if ((mode === 0 && beyond >= 0) || (mode === 1 && beyond > 0)) return { message, level };
  }
  return undefined;
}
