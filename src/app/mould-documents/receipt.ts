/*
 * Describes receipts to the shared mould document page: their record, service, fields and the
 * choice of moulds. The type of a receipt steers most of it, as it decides which extra fields are
 * visible and which issued moulds the server is asked for. "No type" is null inside the app and 0
 * on the server; the service translates in both directions, so forms and pickers see null.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../core/id';
import { UserService } from '../core/user.service';
import { url } from '../services/api';
import type { ListReply } from '../services/resource';
import type { Picker } from '../shared/pickers/picker.component';
import { MouldDocument, MouldDocumentService, MouldLine } from './mould-document.service';
import { MouldDocumentKind, emptyLine } from './mould-document-kind';
import { rights } from './rights';

class MouldReceipt implements MouldDocument {
  id: Id | null = null;
  asset_id: Id | null = null;
  code = '';
  created_at = '';
  created_by = '';
  requester = '';
  requester_id: Id | null = null;
  submitted_at: string | null = null;
  submitted_to_id: Id | null = null;
  submitter_id: Id | null = null;
  /** 1 from production, 2 from another store, 3 from a supplier; the server writes 0 for none. */
  type_id: number | null = null;
  updated_at = '';
  updated_by = '';
  status = 0;
  validated_by = '';
  validated_time = '';
  from_stock = '';
  from_stock_id: Id = '';
  quantity_produced = '';
  receipt_date = '';
  receipt_repair_money = '';
  request_time = '';
  supplier = '';
  supplier_id: Id = '';
  to_stock = '';
  to_stock_id: Id = '';
  use_remark = '';
}
/** A mould that is out, with the issue by which it left. */
interface IssuedMould extends MouldLine {
  issue_id: Id;
  issuer: string;
  issue_time: string;
}

@Injectable({ providedIn: 'root' })
export class MouldReceiptService extends MouldDocumentService<MouldReceipt> {
  protected path = url`moulds/receipts`;
  userService = inject(UserService);

  override async read(code: Id) {
    const { data } = await super.read(code);
    // The select offers its choices with numbers as ids, so a type that comes as text is made a
    // number: '2' becomes 2. Both 0 and '0' end as null, which is how the app marks a missing
    // type.
    return { data: { ...data, item: { ...data.item, type_id: Number(data.item.type_id) || null } } };
  }
  override add(receipt: MouldReceipt) {
    return super.add(this.sent(receipt));
  }
  override update(code: Id, receipt: MouldReceipt) {
    return super.update(code, this.sent(receipt));
  }
  private sent(receipt: MouldReceipt): MouldReceipt {
    // The reverse of what `read` does, used for adding and updating alike. It works on a copy, so
    // the receipt in the form keeps its null.
    return { ...receipt, type_id: receipt.type_id ?? 0 };
  }
  browseIssued(type_id: number): Promise<ListReply<IssuedMould>> {
    return this.api.get(url`moulds/issues_list`, { page_list: 'receipts', type_id });
  }
}

/** The moulds that can come back by a type of receipt; `lines`: those that stand on it. */
export const issuedMoulds = (
  service: MouldReceiptService,
  type_id: number | null = null,
  lines: MouldLine[] = [],
): Picker<IssuedMould, IssuedMould> => ({
  title: 'Issue Details List',
  size: Infinity,
  searchable: false,
  // Reads with the type that was given when the picker was made; a receipt without one asks with
  // 0.
  browse: () => service.browseIssued(type_id ?? 0),
  text: ({ issue_id, asset_code, asset_name }) => `${issue_id} ${asset_code} ${asset_name}`,
  note: ({ issuer, issue_time }) => `${issuer} ${service.userService.convertDateTime(issue_time)}`,
  // Moulds already on the receipt are left out, compared by `asset_code`; the page's own check for
  // duplicates compares `asset_id`.
  hide: (mould) => lines.some(({ asset_code }) => asset_code === mould.asset_code),
  result: (mould) => mould,
});

/**
 * The position gives the number that is stored: the first is 1, the second 2, the third 3. Another
 * order would change the meaning of stored receipts and of the comparisons with `type_id` below.
 */
const types = ['MOULD_P.RECEIPT.FROM_PRODUCTION', 'MOULD_P.RECEIPT.FROM_ANOTHER_STOCK', 'MOULD_P.RECEIPT.FROM_SUPPLIER'];

/** Moulds come back to their store. */
export const receipt: MouldDocumentKind<MouldReceipt, MouldReceiptService> = {
  listTitle: 'MOULD_P.RECEIPTS',
  title: 'RECEIPT',
  path: '/moulds/moulds-receipt',
  right: rights.receipts,
  service: MouldReceiptService,
  record: MouldReceipt,
  time: 'request_time',
  // Type 1 shows the remark and the quantity, type 2 the new store, type 3 the amount. With null
  // all four stay hidden.
  fields: ({ type_id }, { pickers, numbered }) => [
    { key: 'type_id', label: 'MOULD_P.RECEIPT.TYPE', kind: 'select', options: numbered(types, Number) },
    { key: 'requester', id: 'requester_id', label: 'MOULD_P.ISSUE.REQUESTER', required: true, pick: () => pickers.employee() },
    { key: 'request_time', label: 'Receipt Time', kind: 'date-time' },
    { key: 'use_remark', label: 'MOULD_P.REMARKS', hidden: type_id !== 1 },
    { key: 'quantity_produced', label: 'MOULD_P.QUANTITY', hidden: type_id !== 1 },
    {
      key: 'to_stock',
      id: 'to_stock_id',
      label: 'MOULD_P.RECEIPT.NEW_STORE',
      required: 'marked',
      hidden: type_id !== 2,
      pick: pickers.location,
    },
    { key: 'receipt_repair_money', label: 'MOULD_P.RECEIPT.MAINTENANCE_AMOUNT', hidden: type_id !== 3 },
  ],
  line: { ...emptyLine, receipt_id: '', storage_bin: '' },
  // Type and lines are taken from the page at the moment of choosing, so a type just changed in
  // the form counts even before it is saved.
  pick: ({ pickers, service, item, sections }) => pickers.pick(issuedMoulds(service, item!['type_id'], sections.lines)),
};
