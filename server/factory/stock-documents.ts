/*
 * Makes the four kinds of store documents and books the validated ones on the spare parts they
 * name. All kinds go through one builder, which derives the field names from the type and adds
 * what the status calls for. Issues have to exist before returns, since a return takes its work
 * order, employee and part from a validated issue. At the end the transactions of each part are
 * sorted. Stock quantities are not changed by any of this.
 */
import { now, Row } from '../rows';

/** What the page of a spare part tells of a validated document. */
export const transaction = (type: string, document: Row, line: Row, transaction_time = now()): Row => ({
  type,
  code: document[`${type}_code`],
  wo_id: (document.issue_destination ?? 0) === 0 ? (document.wo_id ?? '') : '',
  receipt_qty: line.receipt_qty ?? 0,
  issue_qty: line.issue_qty ?? 0,
  return_qty: type === 'return' ? line.return_qty : 0,
  adjustment_qty_expected: line.adjustment_qty_expected ?? 0,
  adjustment_qty_counted: line.adjustment_qty_counted ?? 0,
  transaction_time,
});

/**
 * Base64 spares escaping the quotes, blanks and the "#" of the drawing, which would otherwise end
 * the data part of the address.
 */
const signature =
  'data:image/svg+xml;base64,' +
  Buffer.from(
    '<svg xmlns="http://www.w3.org/2000/svg" width="320" height="120"><path d="M30 80 C60 10 80 110 110 60 S150 30 170 70 S220 90 290 40" fill="none" stroke="#113" stroke-width="4"/></svg>',
  ).toString('base64');

type Before = Record<'people' | 'stocks' | 'spareParts' | 'suppliers' | 'contracts' | 'assets' | 'workOrders', Row[]>;

/** Documents of one kind with their lines, the newest first. */
const make = (type: string, prefix: string, count: number, head: (i: number) => Row, lines: (i: number) => Row[]): Row[] =>
  Array.from({ length: count }, (_, i) => {
    // Counts down while the date goes back: of 40 issues, index 0 is number 40 and from today,
    // index 39 is number 1 and 39 days old.
    const id = count - i;
    const document: Row = {
      [`${type}_id`]: id,
      [`${type}_code`]: `${prefix}-${String(id).padStart(4, '0')}`,
      [`${type}_time`]: now(-i, '09:30:00'),
      [`${type}_creation_time`]: now(-i, '09:32:00'),
      [`${type}_creator`]: 'E004 Sven Olsen',
      ...head(i),
    };
    // Can be read only now, because the status comes from head, spread into the document above.
    // Status 5 adds who has to decide, 6 who validated, 9 who declined and why.
    const status = document[`${type}_status`];
    if (status === 5) document.submitted_to = 'E002 Martin Keller';
    if (status === 6)
      Object.assign(document, { [`${type}_validator`]: 'E002 Martin Keller', [`${type}_validation_time`]: now(-i, '14:05:00') });
    if (status === 9) {
      Object.assign(document, {
        [`${type}_decliner`]: 'E002 Martin Keller',
        [`${type}_decline_time`]: now(-i, '14:05:00'),
        [`${type}_decline_reason`]: '<p>There is a <b>used one</b> in the workshop.</p>',
      });
    }
    // Line ids are the document id times 100 plus the place, so document 40 starts at 4000. They
    // stay distinct as long as a document has at most 100 lines.
    return { ...document, details: lines(i).map((line, k) => ({ [`${type}_details_id`]: id * 100 + k, ...line })) };
  });

function makeDocuments({ people, stocks, spareParts, suppliers, contracts, assets, workOrders }: Before) {
  const [main, line] = stocks.map((stock) => stock.id);
  // Starts again at the beginning when the index passes the end. The list must not be empty, or
  // there is no row to read an id from.
  const at = <T>(rows: T[], i: number) => rows[i % rows.length];
  const stocked = spareParts.filter((part) => part.sp_current_quantity > 3);
  const withParts = workOrders.filter((wo) => wo.sp.length);

  // Statuses of the seven newest issues; older ones fall back to 6.
  const issueStatus = [0, 5, 1, 2, 9, 5, 6];
  // The destination goes round from 0 to 5, and only the field that belongs to it is filled: 0 a
  // work order, 1 a stock, 2 a supplier, 3 an asset, 4 a contract, 5 free text. Every third issue
  // has a second line.
  const issues = make(
    'issue',
    'ISS',
    40,
    (i) => ({
      issue_status: issueStatus[i] ?? 6,
      issue_destination: i % 6,
      issue_location_id: main,
      employee_id: people[2 + (i % 3)].employee_id,
      wo_id: i % 6 ? null : at(withParts, i).wo_id,
      issue_to_stock_id: i % 6 === 1 ? line : null,
      issue_to_supplier_id: i % 6 === 2 ? at(suppliers, i).supplier_id : null,
      issue_to_asset_id: i % 6 === 3 ? at(assets, i).asset_id : null,
      issue_to_contract_id: i % 6 === 4 ? at(contracts, i).contract_id : null,
      issue_cost_center_id: null,
      issue_to_other: i % 6 === 5 ? 'Open day in the training workshop' : '',
      data_URI: i === 6 ? signature : '',
    }),
    (i) => [
      { sp_id: at(stocked, i).sp_id, issue_qty: i === 1 ? 500 : 2, issue_details_remarks: i ? '' : 'For both shafts' }, // more than there is
      ...(i % 3 ? [] : [{ sp_id: at(stocked, i + 7).sp_id, issue_qty: 1, issue_details_remarks: '' }]),
    ],
  );

  // Begins with the issue at index 6, as the six newer ones have other statuses. A return thus
  // lies six days after its issue, and brings back one of the two pieces on the first line.
  const returned = issues.filter((issue) => issue.issue_status === 6);
  const returns = make(
    'return',
    'RET',
    8,
    (i) => ({
      return_status: [0, 5, 9][i] ?? 6,
      issue_id: returned[i].issue_id,
      wo_id: returned[i].wo_id,
      employee_id: returned[i].employee_id,
      return_description: i ? '' : 'Not needed after all',
    }),
    (i) => [{ sp_id: returned[i].details[0].sp_id, return_qty: 1 }],
  );

  // Every fourth receipt comes from the line store instead of a supplier, so exactly one of the
  // two origin fields is filled. Each receipt takes the next two parts and starts over when the
  // list is used up.
  const receipts = make(
    'receipt',
    'REC',
    34,
    (i) => ({
      receipt_status: [0, 1, 2, 5][i] ?? 6,
      receipt_origin: i % 4 === 1 ? 1 : 0,
      supplier_id: i % 4 === 1 ? null : at(suppliers, i).supplier_id,
      receipt_from_stock_id: i % 4 === 1 ? line : null,
      receipt_location_id: main,
      receipt_delivery_note: `DN ${7100 + i}`,
    }),
    (i) =>
      [0, 1].map((k) => ({
        sp_id: at(spareParts, i * 2 + k).sp_id,
        receipt_qty: 12,
        receipt_sp_unit_price: at(spareParts, i * 2 + k).sp_unit_price,
      })),
  );

  // The second one covers all parts and has no counts yet. The first has counts for three of its
  // ten lines, the later ones for all. Counts go in turn one below, equal to and one above the
  // expected quantity, and never under 0.
  const adjustments = make(
    'adjustment',
    'ADJ',
    6,
    (i) => ({
      adjustment_status: [0, 0, 5][i] ?? 6,
      adjustment_type: i === 1 ? 3 : 1 + (i % 2),
      adjustment_location_id: main,
      adjustment_description: i === 1 ? 'Yearly stock count' : `Shelf A${i + 1}`,
    }),
    (i) =>
      (i === 1 ? spareParts : spareParts.slice(i * 4, i * 4 + 10)).map((part, k) => ({
        sp_id: part.sp_id,
        adjustment_qty_expected: part.stocks[0].stock_quantity,
        adjustment_qty_counted: i > 1 || (i === 0 && k < 3) ? Math.max(0, part.stocks[0].stock_quantity + (k % 3) - 1) : null,
        adjustment_details_remarks: '',
      })),
  );

  // The keys are more than names: they are the prefix of the document fields and the type that a
  // transaction shows.
  const documents = { receipt: receipts, issue: issues, return: returns, adjustment: adjustments };
  for (const [type, rows] of Object.entries(documents)) {
    for (const document of rows.filter((row) => row[`${type}_status`] === 6)) {
      for (const booked of document.details) {
        const part = spareParts.find(({ sp_id }) => sp_id === booked.sp_id)!;
        // Passes the time of validation, because the default would date the booking to this
        // moment.
        part.transactions.push(transaction(type, document, booked, document[`${type}_validation_time`]));
      }
    }
  }
  // Bookings arrive grouped by kind and need sorting to put the newest first. Comparing them as
  // text works because the times are written from year down to second.
  for (const part of spareParts) part.transactions.sort((a: Row, b: Row) => b.transaction_time.localeCompare(a.transaction_time));
  return { receipts, issues, returns, adjustments };
}

/** Tom helps in the store: he writes receipts that others look at first, and approves returns and counts that he may only read. */
function addStoreHand(people: Row[]) {
  const { session } = people.find(({ login }) => login === 'tom')!;
  // Copies the one right it changes and builds a new list, so the former list and its entries stay
  // as they were.
  session.user_rights = session.user_rights.map((right: Row) => (right.p === 16 ? { ...right, u: 2 } : right));
  session.workflows.push({ i: 13, v: 1 }, { i: 14, v: 1 });
}

/** Issues, receipts, returns and adjustments. */
export default (factory: Before) => {
  addStoreHand(factory.people);
  return makeDocuments(factory);
};
