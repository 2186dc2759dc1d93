/*
 * Describes the list pages of the stock area as data for `recordList`. Each entry says how a
 * chosen filter becomes a query and how a row becomes a tile. The catalogue lists and the tools
 * start from `ofKind` and then override parts of it, while the document lists name their page,
 * right and service themselves.
 */
import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { words } from '../core/labels';
import { ofKind, recordList } from '../shared/list/record-list';
import { articles } from './catalogue/articles';
import { profiles } from './catalogue/profiles';
import { AdjustmentService } from './documents/adjustment.service';
import { IssueService } from './documents/issue.service';
import { ReceiptService } from './documents/receipt.service';
import { ReturnService } from './documents/return.service';
import { rights } from './rights';
import { ToolMovementNature } from './tools/tool.service';
import { tools } from './tools/tools';

/**
 * Serves both as the filter's label and as the value that the tools query compares with, so both
 * uses must share this constant.
 */
const MINE = 'TOOL_P.I_TOOK';

export const lists = [
  recordList({ ...ofKind(articles), query: () => ({ data_type: 'select' }) }),
  recordList({
    ...ofKind(profiles),
    // Stands after the spread, so it replaces any `query` that came from `ofKind`; the same holds
    // for `tile`.
    query: () => ({ data_type: '' }),
    tile: ({ asset_code, asset_name }) => ({ code: asset_code, text: asset_code, notes: [asset_name] }),
  }),
  recordList({
    ...ofKind(tools),
    // The filters 0 and 1 are sent as they are, and `MINE` is turned into 'mine'. The pictures
    // used by the tile are asked for here.
    query: (filter) => ({ tool_movement_nature: filter === MINE ? 'mine' : filter, with_base64: 1 }),
    // Compared as text, so a number and its string form match. An issued tool gets status 0, any
    // other movement 1.
    tile: ({ mvt, base64 }) => ({ status: String(mvt) === String(ToolMovementNature.issue) ? 0 : 1, picture: base64 }),
    badge: 'tool',
    filters: [MINE, 0, 1],
  }),
  recordList({
    title: 'RECEIPT_P.LIST',
    page: '/stock/receipt',
    right: rights.receipt,
    service: ReceiptService,
    query: (receipt_status) => ({ receipt_status }),
    // A missing origin becomes an empty string, so that 'undefined' or 'null' does not appear in
    // the tile.
    tile: ({ code, origin, time }) => ({ text: `${code} - ${origin ?? ''}`, time }),
    badge: 'stock',
    filters: [0, 6],
  }),
  recordList({
    title: 'ISSUE',
    page: '/stock/issue',
    right: rights.issue,
    service: IssueService,
    query: (issue_status) => {
      // `inject` works only in an injection context, so this query must be called within one.
      // Without `work_order` in the address an empty string is sent.
      const { work_order = '' } = inject(ActivatedRoute).snapshot.queryParams; // only those for this one
      return { issue_status, work_order };
    },
    tile: ({ code, requester, destination, time }) => ({ text: words(code, requester), notes: [destination], time }),
    badge: 'stock',
    filters: [0, 1, 5, 6],
  }),
  recordList({
    title: 'RETURN',
    page: '/stock/return',
    right: rights.return,
    service: ReturnService,
    // The parameter's name becomes the key of the query: filter 5 gives `{ return_status: 5 }`.
    query: (return_status) => ({ return_status }),
    tile: ({ code, requester, issue_code, time }) => ({ text: words(code, requester), notes: [issue_code], time }),
    badge: 'stock',
    filters: [0, 5, 6],
  }),
  recordList({
    title: 'ADJUSTMENTS',
    page: '/stock/adjustment',
    right: rights.adjustment,
    service: AdjustmentService,
    query: (adjustment_status) => ({ adjustment_status }),
    // Adjustments show their description here, and this tile sets no time.
    tile: ({ code, description }) => ({ text: words(code, description) }),
    badge: 'stock',
    filters: [0, 5, 6],
  }),
];
