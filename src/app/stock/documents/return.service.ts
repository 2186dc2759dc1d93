/*
 * Holds the data of stock returns and the service that handles them under `stock/returns`. Beyond
 * the common requests, a return can be submitted, validated or declined, and each of these goes
 * through the inherited `step` with the document, the name of the step and its own data. The lines
 * carry what was issued as well as what comes back.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { url } from '../../services/api';
import { Approver, DocumentTile, PartsDocumentService, PartsLine, emptyFreeFields } from '../../services/parts-document.service';
import type { SignedSections } from './issue.service';

/** Spare parts of a validated issue that come back. */
export class StockReturn {
  /**
   * Free fields of the document and those of its lines have different prefixes: `return_ff_1`
   * here, `return_details_ff_1` on a line.
   */
  [freeField: `return_ff_${number}`]: string;
  return_id: Id | null = null;
  return_code: string | null = null;
  issue_id: Id | null = null;
  issue_code: string | null = null;
  return_creator: string | null = null;
  return_creation_time = '';
  return_time = '';
  employee_id: Id | null = null;
  employee = '';
  return_description = '';
  return_status: Id | null = null;
  return_creator_id: Id | null = null;
  /** Of the issue, when it went to one. */
  wo_id: Id | null = null;
  wo_name: string | null = null;
  return_validation_time = '';
  return_validator = '';
  return_decliner = '';
  return_decline_time = '';
  return_decline_reason = '';
  submit_to: Id = '';
  submitted_to: string | null = null;

  constructor(values: Partial<StockReturn> = {}) {
    // The values given come last, so they replace both the empty free fields and the defaults
    // above.
    Object.assign(this, emptyFreeFields('return'), values);
  }
}
/**
 * An interface, so it supplies no starting values: whoever creates a line must fill in the
 * required members.
 */
export interface StockReturnLine extends PartsLine {
  [freeField: `return_details_ff_${number}`]: string;
  return_details_id: Id | null;
  return_id: Id | null;
  sp_specification?: string;
  return_qty: Id | null;
  sp_unit_price: Id | null;
  /** As it was issued. */
  issue_sp_unit: string;
  issue_qty: Id | null;
  can_be_return: Id;
  remarks: string;
}
export interface ReturnTile extends DocumentTile {
  issue_code: string;
  requester: string;
}

@Injectable({ providedIn: 'root' })
export class ReturnService extends PartsDocumentService<StockReturn, StockReturnLine, ReturnTile, SignedSections<StockReturnLine>> {
  protected path = url`stock/returns`;
  readonly kind = 'return';

  override paper = ({ return_code }: StockReturn) => url`print/return/${return_code!}`;

  /**
   * Sends the whole document. The approver's id and label stand after the spread, so they replace
   * an approver already held in it.
   */
  override submit(document: StockReturn, { id: submit_to, label: submitted_to }: Approver) {
    return this.step(document, 'submit', { ...document, submit_to, submitted_to });
  }
  /**
   * Sends the signature and not the document, so unsaved edits do not travel with this step.
   * Without a signature an empty string is sent.
   */
  override valid(document: StockReturn, data_URI = '') {
    return this.step(document, 'valid', { data_URI });
  }
  /**
   * The parameter's name is also the key that is sent, so renaming it changes the request.
   */
  override decline(document: StockReturn, return_decline_reason: string) {
    return this.step(document, 'decline', { return_decline_reason });
  }
}
