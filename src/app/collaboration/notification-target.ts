/*
 * Turns a notification into the commands for the Angular router. The table holds one function per
 * type, built by record or list, and targetOf looks it up and calls it with the id.
 */
import { Id } from '../core/id';
import { Notification } from '../shared/messages/notification.service';

/**
 * The id stays an element of its own, so the router treats it as one segment and encodes it: 'A 7'
 * on '/stock/issue' gives ['/stock/issue', 'A 7'].
 */
const record = (page: string) => (id: Id) => [page, id];
/**
 * Takes no id, so one that comes with the notification is ignored.
 */
const list = (page: string) => () => [page];

/** The page that each type of notification opens. Purchase orders are shown among the requisitions. */
const pages: Record<string, (id: Id) => Id[]> = {
  wo: record('/maintenance/work-order-execute'),
  list_wo_resp: list('/maintenance/work-order-list/responsible'),
  list_wo_exec: list('/maintenance/work-order-list/execute'),
  new_mr: record('/request/request-view'),
  mr: record('/request/request-view'),
  list_mr: list('/request/request-list'),
  mr_cancelled: record('/request/request-view-cancelled'),
  parameter: record('/assets/parameter'),
  sp: record('/stock/article'),
  permit: record('/risks/work-permits'),
  issue: record('/stock/issue'),
  requisition: record('/purchase/requisition'),
  order: record('/purchase/requisition'),
  calibrations: record('/assets/calibrations'),
  receipt: record('/stock/receipt'),
  return: record('/stock/return'),
  customized_report: record('/reports/report-customized-details'),
};

/** Nothing for a type that has no page. */
export const targetOf = ({ type, id }: Pick<Notification, 'type' | 'id'>): Id[] | undefined => pages[type]?.(id);
