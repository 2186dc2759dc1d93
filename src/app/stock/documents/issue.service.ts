import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Query, url } from '../../services/api';
import {
  Approver,
  DocumentTile,
  PartsDocumentService,
  PartsLine,
  PartsSections,
  emptyFreeFields,
} from '../../services/parts-document.service';
import { ListReply } from '../../services/resource';

/** Where an issue goes. Each has its target among the fields below. */
export const IssueDestination = { workOrder: 0, stock: 1, supplier: 2, asset: 3, contract: 4, other: 5 } as const;

/** Spare parts that leave a store. */
export class StockIssue {
  [freeField: `issue_ff_${number}`]: string;
  issue_id: Id | null = null;
  issue_code = '';
  /** An `IssueDestination`. */
  issue_destination: Id = IssueDestination.workOrder;
  wo_id: Id | null = null;
  wo_name = '';
  issue_to_stock_id: Id | null = null;
  to_stock: string | null = null;
  issue_to_supplier_id: Id | null = null;
  supplier: string | null = null;
  issue_to_asset_id: Id | null = null;
  asset: string | null = null;
  issue_to_contract_id: Id | null = null;
  contract = '';
  issue_to_other = '';
  issue_cost_center_id: Id | null = null;
  cost_center = '';
  issue_time = '';
  /** Who asks for the parts. */
  employee_id: Id | null = null;
  employee = '';
  /** The store that they leave. */
  issue_location_id: Id | null = null;
  issue_location = '';
  issue_status: Id | null = null;
  issue_creation_time = '';
  issue_creator = '';
  issue_creator_id: Id = '';
  issue_last_update_time = '';
  issue_updater = '';
  issue_validation_time = '';
  issue_validator = '';
  issue_decliner = '';
  issue_decline_time = '';
  issue_decline_reason = '';
  issue_submitted_to = '';
  issue_submitted_by = '';
  issue_submit_time = '';
  submit_to: Id | null = null;
  submitted_to = '';
  issue_destination_text = '';

  constructor(values: Partial<StockIssue> = {}) {
    Object.assign(this, emptyFreeFields('issue'), values);
  }
}
export class StockIssueLine implements PartsLine {
  [freeField: `issue_details_ff_${number}`]: string;
  issue_details_id: Id | null = null;
  issue_code = '';
  sp_id: Id | null = null;
  sp_code: string | null = null;
  sp_name: string | null = null;
  sp_specification = '';
  sp_unit = '';
  /** What the store held when the line was read. */
  sp_current_quantity: Id | null = '';
  issue_qty: Id | null = '';
  sp_storage_bin = '';
  issue_details_remarks = '';

  constructor(values: Partial<StockIssueLine> = {}) {
    Object.assign(this, emptyFreeFields('issue_details'), values);
  }
}
/** A line as the issue lists it for returns: under other names than on the issue itself. */
export interface IssuedSparePart {
  /** The spare part's. */
  id: Id;
  label: string;
  sp_code: string;
  sp_name: string;
  sp_specification: string;
  qty: Id;
  unit: string;
  sp_unit: string;
  bin: string;
  can_be_return: Id;
}
export interface IssueTile extends DocumentTile {
  requester: string;
  destination: string;
}
/** With the signature of whoever validated it, as an image's source. */
export interface SignedSections<Line> extends PartsSections<Line> {
  data_URI?: string;
}

@Injectable({ providedIn: 'root' })
export class IssueService extends PartsDocumentService<StockIssue, StockIssueLine, IssueTile, SignedSections<StockIssueLine>> {
  protected path = url`stock/issues`;
  readonly kind = 'issue';

  override paper = ({ issue_code }: StockIssue) => url`print/issue/${issue_code}`;
  /** By the issue's id, not by its code. */
  override deleteSpareParts({ issue_id }: StockIssue, line_id: Id) {
    return this.api.delete(this.at(issue_id!, 'details', line_id));
  }
  getSpareParts(code: Id, query: Query): Promise<ListReply<IssuedSparePart>> {
    return this.api.get(this.at(code, 'details'), query);
  }

  override preSubmit(issue: StockIssue, { id }: Approver) {
    return this.step(issue, 'presubmit', { issue_presubmitted_to: id, workflow: 24 });
  }
  override preValid({ issue_code }: StockIssue) {
    return this.patch(issue_code, 'issue_status', 2);
  }
  override valid(issue: StockIssue, data_URI = '') {
    return this.step(issue, 'valid', { data_URI });
  }
  override decline(issue: StockIssue, issue_decline_reason: string) {
    return this.step(issue, 'decline', { issue_decline_reason });
  }
}
