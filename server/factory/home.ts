/*
 * Puts four records, two assets, a requisition and an order, on the approval list of employee 2,
 * each sent in a day earlier than the one before.
 */
import { now, Row } from '../rows';

/** Documents that wait for the manager. */
const makeApprovals = ({ assets, orders, requisitions }: Record<'assets' | 'orders' | 'requisitions', Row[]>): Row[] =>
  [
    { type: 'asset_movement', record_code: assets[12].asset_code, record_name: assets[12].asset_name },
    { type: 'asset_disposal', record_code: assets[40].asset_code, record_name: assets[40].asset_name },
    { type: 'pur_requisition', record_code: requisitions[1].requisition_code, record_name: requisitions[1].requisition_description },
    { type: 'pur_order', record_code: orders[1].order_code, record_name: orders[1].order_description },
  ].map((approval, i) => ({ ...approval, employee_id: 2, record_status: 5, time: now(-1 - i, '10:20:00') }));

/**
 * Fixed places are read, so there must be at least 41 assets.
 */
export default (factory: Parameters<typeof makeApprovals>[0]) => ({ approvals: makeApprovals(factory) });
