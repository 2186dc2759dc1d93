/*
 * Checks which route targetOf gives for a type of notification.
 */
import { targetOf } from './notification-target';

// The rows share the id 'A 7', so a record page must end in it and a list page must not. The last
// row is a type without a page: targetOf gives undefined, and the optional call passes that on
// instead of failing at join.
it.each([
  ['wo', '/maintenance/work-order-execute/A 7'],
  ['list_wo_resp', '/maintenance/work-order-list/responsible'],
  ['list_wo_exec', '/maintenance/work-order-list/execute'],
  ['new_mr', '/request/request-view/A 7'],
  ['mr', '/request/request-view/A 7'],
  ['list_mr', '/request/request-list'],
  ['mr_cancelled', '/request/request-view-cancelled/A 7'],
  ['parameter', '/assets/parameter/A 7'],
  ['sp', '/stock/article/A 7'],
  ['permit', '/risks/work-permits/A 7'],
  ['issue', '/stock/issue/A 7'],
  ['requisition', '/purchase/requisition/A 7'],
  ['order', '/purchase/requisition/A 7'],
  ['calibrations', '/assets/calibrations/A 7'],
  ['receipt', '/stock/receipt/A 7'],
  ['return', '/stock/return/A 7'],
  ['customized_report', '/reports/report-customized-details/A 7'],
  ['asset_movement', undefined],
])('a notification of type "%s" opens %s', (type, page) => expect(targetOf({ type, id: 'A 7' })?.join('/')).toBe(page));
