/*
 * Models a requisition, its lines and its list tile, and sends a requisition through its approval.
 * The service gives the inherited parts-document code its path, kind and print address, and each
 * step overridden here passes the whole requisition with the step's name to the inherited step
 * method. The chosen approver travels inside that payload, in one field for the first look and in
 * another for the final submission.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Query, url } from '../../services/api';
import { Approver, DocumentTile, PartsDocumentService, PartsLine, emptyFreeFields } from '../../services/parts-document.service';
import { ListReply } from '../../services/resource';

/** Asks for spare parts to be bought. */
export class Requisition {
  /**
   * The print address is built from this id with a null check that exists only in the types, so
   * paper needs a requisition that already has one.
   */
  requisition_id: Id | null = null;
  requisition_code = '';
  requisition_description = '';
  /** The place that needs the parts. */
  requisition_location_id: Id | null = null;
  location = '';
  requisition_status: Id | null = null;
  requisition_creation_time = '';
  requisition_creator = '';
  requisition_creator_id: Id | null = null;
  requisition_submitter_id: Id | null = null;
  requisition_submitted_to_id: Id | null = null;
  requisition_submission_time = '';
  requisition_validation_time = '';
  requisition_prevalidation_time = '';
  requisition_validator = '';
  requisition_prevalidator = '';
  requisition_cancel_description = '';
  requisition_ff_1 = '';
  requisition_ff_2 = '';
  requisition_ff_3 = '';
  requisition_ff_4 = '';
  requisition_wo_id: Id | null = null;
  wo_name = '';
  /** Who decides next. */
  submit_to: Id | null = null;
  presubmitted_to: Id | null = null;

  constructor(values: Partial<Requisition> = {}) {
    // Field defaults are set before the constructor body runs, so given values win. A key that is
    // present but undefined also overwrites its default.
    Object.assign(this, values);
  }
}
export class RequisitionLine implements PartsLine {
  [freeField: `requisition_details_ff_${number}`]: string;
  requisition_details_id: Id | null = null;
  requisition_id: Id | null = null;
  requisition_code = '';
  sp_id: Id | null = null;
  /**
   * Starts as an empty string, while the other ids of a line start as null; a test for null alone
   * does not find a line without a contract.
   */
  contract_id: Id = '';
  requisition_details_supplier_id: Id | null = null;
  requisition_details_reference = '';
  requisition_qty: Id | null = null;
  requisition_estimated_unit_price: Id | null = null;
  requisition_date: string | null = null;
  requisition_details_remarks = '';
  added_by = '';
  added_time = '';
  updated_by: string | null = null;
  updated_time: string | null = null;
  sp = '';
  sp_code = '';
  sp_name = '';
  sp_unit = '';
  supplier_id: Id | null = null;
  supplier: string | null = null;

  constructor(values: Partial<RequisitionLine> = {}) {
    // The order matters: the empty free fields come first, so that a free field in the given
    // values replaces its empty one.
    Object.assign(this, emptyFreeFields('requisition_details'), values);
  }
}
export interface RequisitionTile extends DocumentTile {
  description: string;
}

@Injectable({ providedIn: 'root' })
export class RequisitionService extends PartsDocumentService<Requisition, RequisitionLine, RequisitionTile> {
  protected path = url`purchase/requisitions`;
  readonly kind = 'requisition';

  /** Printed by its id; all else goes by its code. */
  override paper = ({ requisition_id }: Requisition) => url`print/purchase_requisition/${requisition_id!}`;

  /**
   * Sends a copy, so the caller's requisition stays as it was. With an approver whose id is 12,
   * the payload is the requisition with presubmitted_to set to 12, and submit_to is left as it
   * stands.
   */
  override preSubmit(requisition: Requisition, { id: presubmitted_to }: Approver) {
    return this.step(requisition, 'presubmit', { ...requisition, presubmitted_to });
  }
  override submit(requisition: Requisition, { id: submit_to }: Approver) {
    return this.step(requisition, 'submit', { ...requisition, submit_to });
  }
  override decline(requisition: Requisition) {
    return this.step(requisition, 'decline', requisition);
  }
  /** The requisitions of which something is still to be ordered. */
  browseOrders(query: Query): Promise<ListReply> {
    // This address stands beside the service's own path, not below it, so a change of path does
    // not move it.
    return this.api.get(url`purchase/requisitions_to_order`, query);
  }
}
