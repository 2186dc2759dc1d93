/*
 * Serves requisitions, orders, suppliers and contracts, and two lists of lines from validated
 * documents. Requisitions and orders go through `document`, which joins a general parts document,
 * the settings of the kind and the steps of approval. Suppliers and contracts are plain entries.
 * Records refer to each other by id, and the views add readable labels on the way out. The two
 * special calls look for the status that belongs to the step `valid`, so both places must agree.
 */
import type { Factory } from '../factory';
import { partsDocument } from '../parts-documents';
import { flat, label, now, pick, Row } from '../rows';
import { Area, audit, Call, Entry, page } from '../store';
import { filesOf } from './files';

/** Requisitions, purchase orders, contracts and suppliers. */
export default (factory: Factory): Area => {
  const { contracts, locations, orders, requisitions, spareParts, suppliers, workOrders } = factory;
  const supplier = (id: unknown) => label(pick(suppliers, 'supplier_id', id), 'supplier_');
  const place = (id: unknown) => pick(locations, 'location_id', id).location ?? '';

  // `type` is also the prefix of the field names: for 'order' the step `valid` writes
  // `order_validator` and `order_validation_time`. A new kind must therefore name its fields in
  // the same way.
  const document = (type: string, rows: Row[], own: Partial<Entry> & Pick<Entry, 'path'>): Entry => {
    const { entry, to } = partsDocument(type, rows);
    // The clock is read inside the functions, so the time is that of the step and not of the
    // start. The 6 of `valid` is the number `validated` filters on; change them together.
    const steps = {
      presubmit: to(1),
      prevalid: to(2, (_, user) => ({ [`${type}_prevalidator`]: user, [`${type}_prevalidation_time`]: now() })),
      submit: to(5),
      valid: to(6, (_, user) => ({ [`${type}_validator`]: user, [`${type}_validation_time`]: now() })),
      decline: to(9),
    };
    // Later spreads win: a kind can replace parts of the general entry, but the steps are the same
    // for every kind, even if `own` brought some.
    return { ...entry, ...own, steps };
  };
  /** The part as its code, a blank and its name. */
  const lines = (record: Row) =>
    record.details.map((line: Row) => {
      const part = pick(spareParts, 'sp_id', line.sp_id);
      // The line comes first so that the label and the two empty texts replace any fields of the
      // same names in it.
      return { ...line, sp: label(part, 'sp_'), sp_unit: part.sp_unit, sp_code: '', sp_name: '' };
    });
  // Gives one row per line, not per document: an order with three lines makes three rows, one
  // without lines makes none, and the pages count lines. The line is spread after its document, so
  // its values win where names are equal.
  const validated = (type: string, rows: Row[], { query }: Call) => {
    const open = rows.filter((record) => record[`${type}_status`] === 6);
    return {
      data: page(
        open.flatMap((record) => lines(record).map((line: Row) => ({ ...flat(record), ...line }))),
        query,
      ),
    };
  };

  return {
    entries: [
      document('requisition', requisitions, {
        path: 'purchase/requisitions',
        view: (requisition) => ({
          ...flat(requisition),
          location: place(requisition.requisition_location_id),
          wo_name: pick(workOrders, 'wo_id', requisition.requisition_wo_id).wo_name ?? null,
        }),
        row: (requisition) => ({
          id: requisition.requisition_id,
          code: requisition.requisition_code,
          status: requisition.requisition_status,
          time: requisition.requisition_creation_time,
          description: requisition.requisition_description,
        }),
        filter: {
          requisition_status: 'requisition_status',
          // The value '0' lets every requisition through. Otherwise both sides are compared as
          // texts, so '12' finds the number 12.
          wo_id: (requisition, value) => value === '0' || String(requisition.requisition_wo_id) === value,
        },
        sections: (requisition) => ({
          details: lines(requisition),
          attachments: filesOf(factory, 'requisitions', requisition.requisition_id),
        }),
      }),
      document('order', orders, {
        path: 'purchase/purchase_orders',
        view: (order) => ({ ...flat(order), supplier: supplier(order.supplier_id), location: place(order.order_location_id) }),
        // `supplier` is the label that the view adds; the order itself refers to `supplier_id`.
        row: ({ order_code, order_description, order_creation_time, order_status, supplier }) => ({
          order_code,
          order_description,
          supplier,
          order_creation_time,
          status: order_status,
        }),
        sections: (order) => ({ details: lines(order) }),
      }),
      {
        path: 'purchase/suppliers',
        key: 'supplier_code',
        id: 'supplier_id',
        rows: suppliers,
        row: (s) => ({ id: s.supplier_id, code: s.supplier_code, name: s.supplier_name, label: label(s, 'supplier_') }),
        filter: { manufacturer: (s, value) => value !== '1' || !!s.supplier_is_manufacturer },
        // Contacts are stored as `contacts` but sent as `details`; a supplier without them gets an
        // empty list.
        sections: (s) => ({ details: s.contacts ?? [] }),
        lines: { contacts: 'contact_id' },
        ...audit('supplier_'),
      },
      {
        path: 'purchase/contracts',
        key: 'contract_code',
        id: 'contract_id',
        rows: contracts,
        // The supplier stands in only when `contractor_id` is null or undefined; an id of 0 would
        // still be looked up as a contractor.
        view: (c) => ({ ...c, contractor: supplier(c.contractor_id ?? c.supplier_id), location: place(c.contract_location_id) }),
        row: (c) => ({
          id: c.contract_id,
          code: c.contract_code,
          name: c.contract_name,
          label: label(c, 'contract_'),
          contractor: c.contractor,
          has_pic: c.base64 ? 1 : 0,
          path: c.base64 ?? '',
        }),
        ...audit('contract_'),
      },
    ],
    special: {
      'GET purchase/requisitions_to_order': (call) => validated('requisition', requisitions, call),
      'GET purchase/purchase_orders_to_receipt': (call) => validated('order', orders, call),
    },
  };
};
