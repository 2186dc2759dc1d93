import type { HomeService } from './home.service';
import type { RowKind } from './homepage-modal.page';
import { rights } from './rights';
import type { Tile } from './tiles.component';

/** A number of a board. */
interface Counter {
  label: string;
  /** The board's field: a number, a text, or the list that is counted. */
  field: string;
  /** The number should be 0: another one shows in red. */
  late?: boolean;
  right?: number;
  /** How the records behind the number are shown. Without it a tap opens nothing. */
  rows?: RowKind;
  /** Whose board it belongs to, if that brings the records along: requesters (0), stock keepers (3). Others are read page by page. */
  role?: 0 | 3;
  /** The title of the page with the records, if it isn't the label. */
  title?: string;
}

/** By the parameter `p` of the page that lists the records, which is the server's path where they are read. */
export const counters: Record<string, Counter> = {
  mrs_created: { label: 'CREATED', field: 'requests', rows: 'requestWithPriority', role: 0 },
  wos_on_going: { label: 'ON_GOING', field: 'wos', rows: 'plannedWorkOrder', role: 0 },
  wos_to_confirm: { label: 'WO_P.TO_CONFIRM', field: 'wos_to_confirm', rows: 'finishedWorkOrder', role: 0 },
  planned_transactions: { label: 'SP_P.PLANNED_TRANSACTIONS', field: 'planned_transactions', rows: 'plannedTransaction', role: 3 },
  sp_shortage: { label: 'SP_P.SPARE_PART_SHORTAGE', field: 'shortages', rows: 'shortage', role: 3 },
  sp_to_purchase: { label: 'SPARE_PARTS_TO_PURCHASE', field: 'sp_to_purchase', rows: 'toPurchase', role: 3 },
  'requests?type=open_request': { label: 'MR_P.OPEN_REQUESTS', field: 'open_mr_nb', rows: 'request' },
  'warning_wo_board/delayed?': { label: 'WO_P.WORK_ORDERS_DELAYED', field: 'delayed_wo_nb', late: true, rows: 'workOrder' },
  'warning_wo_board/to_execute?': {
    label: '待办工单\nWO_P.OPEN',
    title: '待办工单 · WO_P.OPEN',
    field: 'to_execute_nb',
    rows: 'workOrder',
  },
  'permits_to_valid/list?': {
    label: 'PERMIT_P.TO_BE_VALIDATED',
    title: 'PERMIT_P.TO_VALID',
    field: 'permits_to_valid',
    right: rights.permits,
    rows: 'permit',
  },
  'certificates_to_renew/list?': {
    label: 'CERTIFICATE_P.TO_RENEW',
    field: 'certificates_to_renew',
    right: rights.certificates,
    rows: 'certificate',
  },
  'work_orders?type=delayed': { label: 'WO_P.WORK_ORDERS_DELAYED', field: 'delayed', late: true, rows: 'workOrder' },
  'work_orders?type=today': { label: 'WO_P.YOUR_WORK_ORDERS_FOR_TODAY', field: 'today', rows: 'workOrder' },
  'work_orders?type=in_coming_5_days': { label: 'WO_P.WORK_ORDERS_FOR_COMING_5_DAYS', field: 'in_coming_5_days', rows: 'workOrder' },
  'sp_shortage?type=list': { label: 'SP_P.SPARE_PART_SHORTAGE', field: 'sp_shortage', rows: 'sparePart' },
  'sp_to_purchase?type=list': { label: 'SPARE_PARTS_TO_PURCHASE', field: 'sp_to_purchase', rows: 'sparePart' },
  on_time_ratio: { label: 'WO_P.PM_ON_TIME_RATIO', field: 'on_time_ratio' },
  prod_losses: { label: 'WO_P.PRODUCTION_LOSSES', field: 'prod_losses' },
};

export function counterTile(p: string, board: HomeService['dashboard']): Tile {
  const { label, field, late, rows } = counters[p];
  const value = board[field];
  return { label, late, value: Array.isArray(value) ? value.length : value, ...(rows && { link: '/homepage-modal', query: { p } }) };
}
