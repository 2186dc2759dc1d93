/** How a status is shown: the key of its label and a colour of the palette. */
export interface StatusObject {
  color: string;
  buttonLabel: string;
}
type StatusTable = Record<number, { name: string; color: string }>;

const table = (entries: Record<number | string, string>): StatusTable =>
  Object.fromEntries(
    Object.entries(entries).map(([status, entry]) => {
      const [, name, color] = /^(.*) (\S+)$/.exec(entry)!;
      return [status, { name, color }];
    }),
  );

/** The tables of the status badge, by its type. */
export const StatusCatalog: Record<string, StatusTable> = {
  wo: table({
    0: 'CREATED light',
    1: 'WAITING_SP danger',
    2: 'WAITING_OUTSOURCE danger',
    3: 'SCHEDULED dark',
    4: 'ON_HOLD warning',
    5: 'ON_GOING primary',
    6: 'FINISHED success',
    7: 'CONFIRMED success',
    8: 'ARCHIVED success',
    9: 'CANCELLED danger',
  }),
  wo_improvement: table({
    0: 'CREATED secondary',
    1: 'SUBMITTED danger',
    3: 'SCHEDULED dark',
    4: 'ON_HOLD warning',
    5: 'ON_GOING primary',
    6: 'FINISHED success',
    7: 'CONFIRMED success',
    8: 'ARCHIVED success',
    9: 'CANCELLED danger',
  }),
  request: table({
    0: 'CREATED light',
    1: 'PRE_VALIDATED warning',
    5: 'SUBMITTED primary',
    6: 'VALIDATED secondary',
    9: 'DECLINED danger',
  }),
  /** The requests on the home tab. */
  request_board: table({
    0: 'CREATED primary',
    1: 'PRE_VALIDATED warning',
    5: 'SUBMITTED secondary',
    6: 'VALIDATED success',
    9: 'DECLINED danger',
  }),
  project: table({ 0: 'CREATED light', 1: 'SUBMITTED warning', 5: 'ON_GOING primary', 6: 'CLOSED danger', 9: 'CANCELLED danger' }),
  wo_permit: table({
    0: 'CREATED light',
    2: 'PERMIT_P.STATUS.RETURNED warning',
    5: 'PERMIT_P.STATUS.ON_GOING primary',
    6: 'PERMIT_P.STATUS.FINISHED success',
    9: 'CANCELLED danger',
  }),
  stock: table({
    null: 'CREATED light',
    0: 'CREATED light',
    1: 'PRE_SUBMITTED primary',
    2: 'PRE_VALIDATED primary',
    5: 'SUBMITTED primary',
    6: 'VALIDATED success',
    9: 'CANCELLED danger',
  }),
  /** Whether a tool is lent out. */
  tool: table({ 0: 'TOOL_P.ISSUED danger', 1: 'TOOL_P.IN_STOCK success' }),
  repairable_movement: table({ 0: 'CREATED light', 6: 'FINISHED success' }),
  calibration: table({
    0: 'CALIBRATION_P.TO_BE_CALIBRATED light',
    1: 'CALIBRATION_P.SENT primary',
    2: 'CALIBRATION_P.BACK success',
    8: 'CALIBRATION_P.ARCHIVED warning',
    9: 'CANCELLED danger',
  }),
  exam: table({ 0: 'CREATED light', 5: 'ON_GOING primary', 6: 'FINISHED success' }),
  /** Whether somebody has completed a training; at first nothing says so. */
  training: table({ null: 'TRAINING_P.TO_COMPLETE primary', 0: 'TRAINING_P.TO_COMPLETE primary', 1: 'TRAINING_P.COMPLETED success' }),
  life_cycle: table({
    0: '已创建 · CREATED light',
    1: '已驳回 · DECLINED secondary',
    2: '已撤回 · WORKFLOW_P.WITHDRAWN light-blue',
    4: '已搁置 · ON_HOLD warning',
    5: '审核中 · WORKFLOW_P.IN_APPROVAL primary',
    6: '已批准 · VALIDATED success',
    9: '已取消 · CANCELLED danger',
  }),
  assets: table({
    0: '已创建 · CREATED light',
    5: '已提交 · SUBMITTED primary',
    6: '已核准 · VALIDATED success',
    9: '已取消 · CANCELLED danger',
  }),
};

/** What the results of a task are called, by their codes. */
export const taskResultLabels = [
  'TASK_P.NOT_DONE',
  'TASK_P.ACTION_DONE',
  'TASK_P.ISSUE_FIXED',
  'TASK_P.PROBLEM_FOUND',
  'TASK_P.EQUIPMENT_NOT_AVAILABLE',
];

/** The badge of a work order in a list: that of the catalogue, but archived ones are red. */
export function workOrderStatus(code: number | string | null): StatusObject {
  const { name = '', color = '' } = StatusCatalog['wo'][code as number] ?? {};
  return { buttonLabel: name, color: Number(code) === 8 ? 'danger' : color };
}
