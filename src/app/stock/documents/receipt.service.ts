/*
 * Holds the data of stock receipts and the service that reads and writes them under
 * `stock/receipts`. The classes give a new receipt or line its starting values, and
 * `ReceiptService` takes the common requests from `PartsDocumentService`. It departs from that
 * base where a receipt is addressed by `receipt_id` instead of its code.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { url } from '../../services/api';
import { DocumentTile, PartsDocumentService, PartsLine, emptyFreeFields } from '../../services/parts-document.service';

/** Spare parts that come into a store. */
export class StockReceipt {
  /**
   * Lets the numbered free fields, such as `receipt_ff_1`, be read and written with type checking
   * although none is declared by name.
   */
  [freeField: `receipt_ff_${number}`]: string;
  receipt_id: Id | null = null;
  receipt_code = '';
  /** 0 from a supplier, 1 from another store */
  receipt_origin: Id = 0;
  receipt_time = '';
  receipt_status: Id = 0;
  supplier_id: Id | null = null;
  supplier = '';
  receipt_delivery_note = '';
  receipt_from_stock_id: Id | null = null;
  other_stock = '';
  /** The store that takes them. */
  receipt_location_id: Id | null = null;
  receipt_location = '';
  receipt_validator = '';
  receipt_validation_time = '';
  receipt_creator = '';
  receipt_creation_time = '';
  submitted_to = '';
  presubmitted_to: string | null = null;
  presubmitted_by = '';
  presubmitted_time = '';
  prevalidated_by = '';
  prevalidated_time = '';

  constructor(values: Partial<StockReceipt> = {}) {
    // Runs after the field defaults above, and later sources win: a free field given in `values`
    // replaces the empty one.
    Object.assign(this, emptyFreeFields('receipt'), values);
  }
}
export class StockReceiptLine implements PartsLine {
  receipt_details_id: Id | null = null;
  receipt_id: Id = '';
  receipt_code = '';
  sp = '';
  sp_id: Id | null = null;
  sp_code = '';
  sp_name = '';
  sp_specification?: string;
  sp_storage_bin = '';
  sp_unit = '';
  /**
   * Starts as an empty string and not as 0, so a new line does not claim a quantity.
   */
  receipt_qty: Id | null = '';
  receipt_sp_unit_price: Id | null = '';
}
export interface ReceiptTile extends DocumentTile {
  origin: string;
}

@Injectable({ providedIn: 'root' })
export class ReceiptService extends PartsDocumentService<StockReceipt, StockReceiptLine, ReceiptTile> {
  protected path = url`stock/receipts`;
  readonly kind = 'receipt';

  /** Printed and changed by its id; all else goes by its code. */
  override paper = ({ receipt_id }: StockReceipt) => url`print/receipt/${receipt_id!}`;
  /**
   * Ignores the code it is called with and passes on the id of the receipt. The receipt must
   * therefore have been saved before: the `!` checks nothing at run time.
   */
  override update(_code: Id, receipt: StockReceipt) {
    return super.update(receipt.receipt_id!, receipt);
  }
}
