/*
 * Holds the shapes of a purchase order, its lines and its list rows, and the service that
 * exchanges them with the server. Submitting and declining both send the whole order as the caller
 * has it, with one property replaced. Lists are renamed on arrival so that they fit the tile.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Query, url } from '../../services/api';
import { Approver, PartsDocumentService, PartsLine, emptyFreeFields } from '../../services/parts-document.service';
import { ListReply } from '../../services/resource';
import { DocumentStatus } from '../../shared/parts-documents/document-status';

/** Orders spare parts from one supplier, for one place. */
export class PurchaseOrder {
  /**
   * Lets code use keys such as `order_ff_1` without declaring each of them; the constructor fills
   * them in.
   */
  [freeField: `order_ff_${number}`]: string;
  order_id: Id | null = null;
  order_code = '';
  supplier_id: Id | null = null;
  supplier = '';
  order_description = '';
  order_location_id: Id | null = null;
  location = '';
  order_status: Id | null = null;
  order_creation_time = '';
  order_creator = '';
  order_creator_id: Id | null = null;
  order_last_update_time = '';
  order_updater = '';
  order_submitter_id: Id | null = null;
  order_submitted_to_id: Id | null = null;
  order_submission_time = '';
  order_validation_time = '';
  order_validator = '';
  sp_unit = '';
  /** Who decides next. */
  submit_to: Id | null = null;

  constructor() {
    // Runs after the field initializers above, so the empty free fields are added to an object
    // that already has its defaults.
    Object.assign(this, emptyFreeFields('order'));
  }
}
export class PurchaseOrderLine implements PartsLine {
  order_id: Id | null = null;
  order_details_id: Id | null = null;
  sp = '';
  sp_id: Id | null = '';
  sp_code = '';
  sp_name = '';
  order_qty: Id | null = null;
  order_unit_price: Id | null = null;
  sp_unit = '';
  order_request_date: string | null = null;
}
/**
 * The form in which `browse` hands out a row, after its names have been changed.
 */
export interface PurchaseOrderTile {
  code: string;
  description: string;
  supplier: string;
  time: string;
  status: number;
}

@Injectable({ providedIn: 'root' })
export class PurchaseOrderService extends PartsDocumentService<PurchaseOrder, PurchaseOrderLine, PurchaseOrderTile> {
  protected path = url`purchase/purchase_orders`;
  readonly kind = 'order';

  /** The server gives these rows the field names of a whole order; other lists have `code`, `description` and `time`. */
  override async browse(query: Query): Promise<ListReply<PurchaseOrderTile>> {
    const { data }: ListReply = await super.browse(query);
    // A row with `order_code: 'A1'` becomes one with `code: 'A1'`. Just these five properties
    // survive, so a tile that needs another one has to get it here.
    const items = data.items.map(({ order_code, order_description, order_creation_time, supplier, status }) => ({
      code: order_code,
      description: order_description,
      time: order_creation_time,
      supplier,
      status,
    }));
    // Whatever else the reply holds beside `items` is passed on unchanged.
    return { data: { ...data, items } };
  }
  override submit(order: PurchaseOrder, { id: submit_to }: Approver) {
    // `submit_to` comes after the spread, so the chosen approver replaces the value that the order
    // carries.
    return this.step(order, 'submit', { ...order, submit_to });
  }
  /** The server knows no such step: the order is stored as cancelled. */
  override decline(order: PurchaseOrder) {
    // Goes through `update` and not `step`, and the status comes last so that it overrides the
    // current one.
    return this.update(order.order_code, { ...order, order_status: DocumentStatus.cancelled });
  }
  /** The orders of which something is still to arrive. */
  browseOrders(query: Query): Promise<ListReply> {
    // The rows keep the server's names here; the renaming in `browse` doesn't apply to them.
    return this.api.get(url`purchase/purchase_orders_to_receipt`, query);
  }
}
