/*
 * Builds purchase requisitions and purchase orders, newest first, from rows made elsewhere in the
 * factory. Before that it changes some of those rows in place: two people's sessions gain rights,
 * and one spare part loses its price. The document lines copy the prices of their parts, so the
 * part must be changed before the documents are made.
 */
import { now, pick, Row } from '../rows';

type Before = Record<'locations' | 'people' | 'spareParts' | 'suppliers' | 'workOrders', Row[]>;

const REASONS = ['Bearings for the spring overhaul', 'Seals run out', 'For the new capper', 'Stock below its minimum', 'Worn belts'];
/**
 * Goes round the list, so i may exceed its length; an empty list yields undefined.
 */
const at = <T>(rows: T[], i: number) => rows[i % rows.length];
const MARTIN = 'E002 Martin Keller';

/** The first ones stand in each of their statuses; the rest is done. */
const makeRequisitions = ({ locations, spareParts, workOrders }: Before): Row[] => {
  const statuses = [0, 5, 1, 2, 9, 6, 0];
  return Array.from({ length: 68 }, (_, i) => {
    const id = 68 - i;
    // This needs ?? and not ||, since 0 is a status of its own. Past the seven listed ones it is
    // 6, the one status that brings a validator and a validation time.
    const requisition_status = statuses[i] ?? 6;
    return {
      requisition_id: id,
      requisition_code: id === 62 ? 'REQ 62/A' : `REQ-${String(id).padStart(4, '0')}`,
      requisition_description: at(REASONS, i),
      requisition_location_id: at(locations, i + 2).location_id,
      requisition_wo_id: i % 2 ? at(workOrders, i).wo_id : null,
      requisition_status,
      requisition_creation_time: now(-i, '08:40:00'),
      requisition_creator: 'E005 Tom Weber',
      ...(requisition_status === 6 && { requisition_validator: MARTIN, requisition_validation_time: now(-i, '15:20:00') }),
      details: [0, 1].map((k) => ({
        requisition_details_id: id * 10 + k,
        sp_id: at(spareParts, i * 2 + k).sp_id,
        requisition_qty: 4 + k,
        requisition_estimated_unit_price: at(spareParts, i * 2 + k).sp_unit_price,
        requisition_date: now(20 - i).slice(0, 10),
        requisition_details_remarks: k ? '' : 'Same maker as before',
        requisition_details_ff_2: 'Filler L1',
      })),
    };
  });
};

const makeOrders = ({ locations, spareParts, suppliers }: Before): Row[] => {
  const statuses = [0, 5, 9, 5];
  return Array.from({ length: 34 }, (_, i) => {
    const id = 34 - i;
    const order_status = statuses[i] ?? 6;
    // The lines take parts i * 3 to i * 3 + 2, so neighbouring orders ask for different ones until
    // the list wraps. Order 34 has the line ids 340 to 342.
    return {
      order_id: id,
      order_code: `PO-${String(id).padStart(4, '0')}`,
      order_description: at(REASONS, i + 1),
      supplier_id: at(suppliers, i).supplier_id,
      order_location_id: at(locations, i).location_id,
      order_status,
      order_creation_time: now(-i, '10:05:00'),
      order_creator: 'E004 Sven Olsen',
      ...(order_status === 6 && { order_validator: MARTIN, order_validation_time: now(-i, '16:00:00') }),
      details: [0, 1, 2].map((k) => ({
        order_details_id: id * 10 + k,
        sp_id: at(spareParts, i * 3 + k).sp_id,
        order_qty: 10 + k,
        order_unit_price: at(spareParts, i * 3 + k).sp_unit_price,
        order_request_date: now(14 - i).slice(0, 10),
      })),
    };
  });
};

/** Tom asks for parts; Sven looks at requisitions first, Martin validates them. */
function addPurchasers(people: Row[]) {
  const session = (name: string) => pick(people, 'login', name).session;
  // A technician has 0 on page 32, as module 5 is not among his; here it becomes 2. The list is
  // replaced by a new one, and the other rows are kept as they are.
  session('tom').user_rights = session('tom').user_rights.map((right: Row) => (right.p === 32 ? { ...right, u: 2 } : right));
  session('sven').workflows.push({ i: 37, v: 1 });
}

/** Requisitions and purchase orders. */
export default (factory: Before) => {
  addPurchasers(factory.people);
  pick(factory.spareParts, 'sp_name', 'Cleaning cloth').sp_unit_price = null;
  return { requisitions: makeRequisitions(factory), orders: makeOrders(factory) };
};
