/*
 * Lists the stock documents of one kind as tiles. `type` picks one of four descriptions, and
 * `app-record-tiles` gets from it the headings, the statuses to choose from, the right and the
 * function that browses. The four differ only in these descriptions, so a change to how tiles look
 * or load belongs in the shared component.
 */
import { Component, Input, inject } from '@angular/core';
import { RecordTilesComponent, TileKind } from '../../shared/list/record-tiles.component';
import { rights } from '../rights';
import { AdjustmentService, AdjustmentTile } from './adjustment.service';
import type { StockDocumentKind } from './approvals';
import { IssueService, IssueTile } from './issue.service';
import { ReceiptService, ReceiptTile } from './receipt.service';
import { ReturnService, ReturnTile } from './return.service';

/**
 * Maps a status number to its label, for the kinds that share these three. Receipts have their own
 * two.
 */
const submitted = { 0: 'CREATED', 5: 'SUBMITTED', 6: 'VALIDATED' };

/** Receipts, issues, returns or adjustments, the newest first. */
@Component({
  selector: 'app-stock-document-list',
  imports: [RecordTilesComponent],
  template: `<app-record-tiles [kind]="kinds[type]" />`,
})
export default class StockDocumentListPage {
  private adjustments = inject(AdjustmentService);
  private issues = inject(IssueService);
  private receipts = inject(ReceiptService);
  private returns = inject(ReturnService);
  @Input() type: StockDocumentKind = 'issue';
  /** Only the issues for this one. */
  @Input() work_order?: string;

  /**
   * The chosen status arrives as the second argument of `browse` and is sent under the name that
   * this kind's service expects, here `receipt_status`.
   */
  private receiptList: TileKind<ReceiptTile> = {
    title: 'RECEIPT_P.LIST',
    page: '/stock/receipt',
    form: '/stock/receipt',
    right: rights.receipt,
    // The dash stays when there is no origin.
    heading: ({ code, origin }) => `${code} - ${origin ?? ''}`,
    time: ({ time }) => time,
    statuses: { 0: 'CREATED', 6: 'VALIDATED' },
    browse: (query, receipt_status) => this.receipts.browse({ ...query, receipt_status }),
  };
  /**
   * Number-like keys run in ascending order, so status 1 comes between 0 and 5 although it is
   * written last.
   */
  private issueList: TileKind<IssueTile> = {
    title: 'ISSUE',
    page: '/stock/issue',
    form: '/stock/issue',
    right: rights.issue,
    heading: ({ code, requester }) => `${code} ${requester ?? ''}`,
    note: ({ destination }) => destination,
    time: ({ time }) => time,
    statuses: { ...submitted, 1: 'PRE_SUBMITTED' },
    // `work_order` is read at each call and not when the field is set up, because inputs aren't
    // there yet at that time. Without one an empty text is sent.
    browse: (query, issue_status) => this.issues.browse({ ...query, issue_status, work_order: this.work_order ?? '' }),
  };
  private returnList: TileKind<ReturnTile> = {
    title: 'RETURN',
    page: '/stock/return',
    form: '/stock/return',
    right: rights.return,
    heading: ({ code, requester }) => `${code} ${requester ?? ''}`,
    note: ({ issue_code }) => issue_code,
    time: ({ time }) => time,
    statuses: submitted,
    browse: (query, return_status) => this.returns.browse({ ...query, return_status }),
  };
  /**
   * Adjustments give neither `note` nor `time`, unlike the issues and returns above.
   */
  private adjustmentList: TileKind<AdjustmentTile> = {
    title: 'ADJUSTMENTS',
    page: '/stock/adjustment',
    form: '/stock/adjustment',
    right: rights.adjustment,
    heading: ({ code, description }) => `${code} ${description ?? ''}`,
    statuses: submitted,
    browse: (query, adjustment_status) => this.adjustments.browse({ ...query, adjustment_status }),
  };
  /**
   * Must stay below the four lists: fields are set in the order they are written, and above them
   * these would be undefined.
   */
  kinds: Record<StockDocumentKind, TileKind> = {
    receipt: this.receiptList,
    issue: this.issueList,
    return: this.returnList,
    adjustment: this.adjustmentList,
  };
}
