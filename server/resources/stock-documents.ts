import type { Factory } from '../factory';
import { transaction } from '../factory/stock-documents';
import { partsDocument } from '../parts-documents';
import { flat, label, matches, now, pick, Row } from '../rows';
import { Area, Entry, find, page, Refused } from '../store';
import { filesOf } from './files';

/** Issues, receipts, returns and adjustments. */
export default (factory: Factory): Area => {
  const { adjustments, assets, codes, contracts, issues, people, receipts, returns, spareParts, stocks, suppliers, workOrders } = factory;
  const store = (id: unknown) => label(pick(stocks, 'id', id));
  const person = (id: unknown) => label(pick(people, 'employee_id', id), 'employee_');
  const part = (line: Row) => pick(spareParts, 'sp_id', line.sp_id);
  /** What one store holds of a part; it may hold none yet. */
  const held = (line: Row, location: unknown): Row => {
    const { stocks: places = [] } = part(line);
    const found = places.find((place: Row) => String(place.location_id) === String(location));
    if (found) return found;
    const { id: location_id, code: location_code, name: location_name } = pick(stocks, 'id', location);
    const place = { location_id, location_code, location_name, stock_bin: '', stock_quantity: 0 };
    places.push(place);
    return place;
  };
  const move = (line: Row, location: unknown, quantity: number) => {
    held(line, location).stock_quantity += quantity;
    const booked = part(line);
    booked.sp_current_quantity = booked.stocks.reduce((sum: number, place: Row) => sum + Number(place.stock_quantity), 0);
  };
  /** What a work order has got of a part. */
  const give = (wo_id: unknown, line: Row, quantity: number) => {
    const planned = pick(workOrders, 'wo_id', wo_id).sp?.find((planned: Row) => planned.sp_id === line.sp_id);
    if (planned) planned.total_issue_qty = (planned.total_issue_qty ?? 0) + quantity;
  };

  /** What all four kinds do alike. `book` moves the quantity of a line once the document is validated. */
  const document = (
    type: string,
    rows: Row[],
    entry: Partial<Entry> & Pick<Entry, 'path'>,
    book: (document: Row, line: Row) => void,
  ): Entry => {
    const { entry: alike, to } = partsDocument(type, rows);
    return {
      ...alike,
      ...entry,
      steps: {
        presubmit: to(1),
        prevalid: to(2, (_, user) => ({ prevalidated_by: user, prevalidated_time: now() })),
        submit: to(5, ({ submit_to }) => ({ submitted_to: person(submit_to) })),
        decline: to(9, (body, user) => ({
          [`${type}_decliner`]: user,
          [`${type}_decline_time`]: now(),
          [`${type}_decline_reason`]: body[`${type}_decline_reason`],
        })),
        valid(record, body, call) {
          entry.steps?.valid(record, body, call);
          const reply = to(6, ({ data_URI = '' }, user) => ({
            data_URI,
            [`${type}_validator`]: user,
            [`${type}_validation_time`]: now(),
          }))(record, body, call);
          for (const line of record.details) {
            book(record, line);
            part(line).transactions.unshift(transaction(type, record, line));
          }
          return reply;
        },
      },
    };
  };
  const lines = (record: Row, view: (line: Row) => Row) => record.details.map((line: Row) => ({ ...line, ...view(line) }));
  const named = (line: Row) => {
    const { sp_specification, sp_unit, sp_storage_bin } = part(line);
    return { sp: label(part(line), 'sp_'), sp_code: '', sp_name: '', sp_specification, sp_unit, sp_storage_bin };
  };

  const issued = document(
    'issue',
    issues,
    {
      path: 'stock/issues',
      createLine: ({ sp_id, sp_code }) => ({ sp_id: sp_id ?? pick(spareParts, 'sp_code', sp_code).sp_id }), // a planned part has no id
      view(issue) {
        const { wo_id, wo_name = '' } = pick(workOrders, 'wo_id', issue.wo_id);
        const targets = {
          to_stock: store(issue.issue_to_stock_id) || null,
          supplier: label(pick(suppliers, 'supplier_id', issue.issue_to_supplier_id), 'supplier_') || null,
          asset: label(pick(assets, 'asset_id', issue.issue_to_asset_id), 'asset_') || null,
          contract: label(pick(contracts, 'contract_id', issue.issue_to_contract_id), 'contract_'),
        };
        const texts = [`${wo_id} ${wo_name}`, ...Object.values(targets), issue.issue_to_other];
        return {
          ...flat(issue),
          ...targets,
          wo_name,
          employee: person(issue.employee_id),
          issue_location: store(issue.issue_location_id),
          cost_center: label(pick(codes.costCenters, 'id', issue.issue_cost_center_id)),
          issue_destination_text: texts[Number(issue.issue_destination)] ?? '',
        };
      },
      row: (issue) => ({
        id: issue.issue_id,
        code: issue.issue_code,
        status: issue.issue_status,
        time: issue.issue_time,
        requester: issue.employee,
        destination: issue.issue_destination_text,
      }),
      filter: {
        issue_status: 'issue_status',
        work_order: (issue, value) => Number(issue.issue_destination) === 0 && String(issue.wo_id) === value,
      },
      sections: (issue) => ({
        details: lines(issue, (line) => {
          const { sp_code, sp_name, sp_specification, sp_unit, sp_storage_bin } = part(line);
          const sp_current_quantity = held(line, issue.issue_location_id).stock_quantity;
          return { sp_code, sp_name, sp_specification, sp_unit, sp_storage_bin, sp_current_quantity };
        }),
        attachments: filesOf(factory, 'issue', issue.issue_id),
        data_URI: issue.data_URI ?? '',
      }),
      steps: {
        valid(issue) {
          const wanted = (line: Row) =>
            issue.details
              .filter((other: Row) => other.sp_id === line.sp_id)
              .reduce((sum: number, other: Row) => sum + Number(other.issue_qty), 0);
          const short = issue.details.filter((line: Row) => wanted(line) > held(line, issue.issue_location_id).stock_quantity);
          const items = short.map((line: Row) => ({ module: 'stock', page: 'spare_parts', item_id: part(line).sp_code }));
          if (items.length) throw new Refused(409, { data: { type: 'valid_issue', items } });
          return {};
        },
      },
    },
    (issue, line) => {
      const quantity = Number(line.issue_qty);
      move(line, issue.issue_location_id, -quantity);
      if (Number(issue.issue_destination) === 1) move(line, issue.issue_to_stock_id, quantity);
      if (Number(issue.issue_destination) === 0) give(issue.wo_id, line, quantity);
    },
  );
  const received = document(
    'receipt',
    receipts,
    {
      path: 'stock/receipts',
      view: (receipt) => ({
        ...flat(receipt),
        supplier: label(pick(suppliers, 'supplier_id', receipt.supplier_id), 'supplier_'),
        other_stock: store(receipt.receipt_from_stock_id),
        receipt_location: store(receipt.receipt_location_id),
      }),
      row: (receipt) => ({
        id: receipt.receipt_id,
        code: receipt.receipt_code,
        status: receipt.receipt_status,
        time: receipt.receipt_time,
        origin: Number(receipt.receipt_origin) ? receipt.other_stock : receipt.supplier,
      }),
      sections: (receipt) => ({ details: lines(receipt, named), attachments: filesOf(factory, 'receipt', receipt.receipt_id) }),
    },
    (receipt, line) => {
      move(line, receipt.receipt_location_id, Number(line.receipt_qty));
      if (Number(receipt.receipt_origin) === 1) move(line, receipt.receipt_from_stock_id, -Number(line.receipt_qty));
    },
  );

  /** What may still come back of an issued part. */
  const returnable = (issue: Row, line: Row): number => {
    const back = returns.filter((document) => document.issue_id === issue.issue_id && document.return_status === 6);
    const came = back.flatMap((document) => document.details).filter((other) => other.sp_id === line.sp_id);
    return Number(line.issue_qty) - came.reduce((sum, other) => sum + Number(other.return_qty), 0);
  };
  const issueOf = (document: Row) => pick(issues, 'issue_id', document.issue_id);
  const issuedLine = (document: Row, line: Row): Row => pick(issueOf(document).details ?? [], 'sp_id', line.sp_id);
  const checkReturned = (document: Row, line: Row) => {
    const most = returnable(issueOf(document), issuedLine(document, line));
    if (Number(line.return_qty) > most) throw new Refused(412, { message: `Only ${most} of this part can come back.` });
  };
  const returned = document(
    'return',
    returns,
    {
      path: 'stock/returns',
      checkLine: checkReturned,
      steps: {
        valid(document) {
          for (const line of document.details) checkReturned(document, line);
          return {};
        },
      },
      view: (document) => ({
        ...flat(document),
        issue_code: issueOf(document).issue_code ?? null,
        wo_name: pick(workOrders, 'wo_id', document.wo_id).wo_name ?? null,
        employee: person(document.employee_id),
      }),
      row: (document) => ({
        id: document.return_id,
        code: document.return_code,
        issue_code: document.issue_code,
        status: document.return_status,
        time: document.return_time,
        requester: document.employee,
      }),
      sections: (document) => ({
        details: lines(document, (line) => ({
          ...named(line),
          issue_qty: issuedLine(document, line).issue_qty ?? null,
          issue_sp_unit: part(line).sp_unit,
        })),
        attachments: filesOf(factory, 'return', document.return_id),
        data_URI: document.data_URI ?? '',
      }),
    },
    (document, line) => {
      move(line, issueOf(document).issue_location_id, Number(line.return_qty));
      give(document.wo_id, line, -Number(line.return_qty));
    },
  );

  const counts = (adjustment: Row) => lines(adjustment, (line) => ({ ...named(line), adjustment_id: adjustment.adjustment_id }));
  const adjusted = document(
    'adjustment',
    adjustments,
    {
      path: 'stock/adjustment',
      view: (adjustment) => ({ ...flat(adjustment), location: store(adjustment.adjustment_location_id) }),
      row: (adjustment) => ({
        id: adjustment.adjustment_id,
        code: adjustment.adjustment_code,
        status: adjustment.adjustment_status,
        time: adjustment.adjustment_time,
        description: adjustment.adjustment_description,
      }),
      // a large one comes with its first lines only
      sections: (adjustment) => ({ details: counts(adjustment).slice(0, 20), totalItems: adjustment.details.length }),
    },
    ({ adjustment_location_id }, line) => {
      if (line.adjustment_qty_counted === null) return;
      move(line, adjustment_location_id, Number(line.adjustment_qty_counted) - held(line, adjustment_location_id).stock_quantity);
    },
  );

  return {
    entries: [received, issued, returned, adjusted],
    special: {
      'GET stock/issues/:code/details'({ args, query }) {
        const issue = find(issued, args[0]);
        const rows = issue.details.map((line: Row) => {
          const { sp_id: id, sp_code, sp_name, sp_specification, sp_unit: unit, sp_storage_bin: bin } = part(line);
          const more = { qty: line.issue_qty, unit, sp_unit: unit, bin, can_be_return: returnable(issue, line) };
          return { id, label: `${sp_code} ${sp_name}`, sp_code, sp_name, sp_specification, ...more };
        });
        return {
          data: page(
            rows.filter((row: Row) => matches(row, query.q)),
            query,
          ),
        };
      },
      'GET stock/adjustment/:id/details'({ args, query }) {
        const sign = query.dir === 'ASC' ? 1 : -1;
        const text = (line: Row) => (query.order === 'sp_storage_bin' ? line.sp_storage_bin : line.sp);
        const rows = counts(find({ ...adjusted, key: 'adjustment_id' }, args[0]))
          .filter((line: Row) => (query.counted !== '1' || line.adjustment_qty_counted === null) && matches(line, query.q))
          .sort((a: Row, b: Row) => sign * text(a).localeCompare(text(b), 'en', { numeric: true }));
        return { data: page(rows, query) };
      },
    },
  };
};
