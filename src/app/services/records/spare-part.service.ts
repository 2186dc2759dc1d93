import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Query, url } from '../api';
import type { Attachment } from '../attachment';
import { ListReply, Resource } from '../resource';

/** A kind of part that stores hold. Much of it only travels: pages show and change a share of these fields. */
export class SparePart {
  [freeField: `sp_ff_${number}`]: string;
  sp_id: Id | null = null;
  /** Names the part in addresses. */
  sp_code = '';
  sp_name = '';
  sp_unit_price: Id = '';
  sp_specification = '';
  sp_unit = '';
  sp_current_quantity: Id = '';
  sp_minimum_quantity: Id | null = '';
  sp_maximum_quantity: Id | null = '';
  sp_order_quantity: Id = '';
  sp_lead_time: Id = '';
  sp_validity: unknown = null;
  sp_storage_bin = '';
  sp_category_id: Id | null = null;
  sp_class_id: Id | null = null;
  sp_type_id: Id | null = null;
  sp_classification_id: Id | null = null;
  /** The store that holds it. */
  sp_location_id: Id | null = null;
  sp_status = 1;
  sp_description = '';
  sp_has_picture: unknown = '';
  sp_picture_version: unknown = '';
  sp_picture_uploaded_by: unknown = '';
  sp_picture_upload_time: unknown = '';
  sp_creation_time = '';
  sp_creator = '';
  sp_last_update_time = '';
  sp_updater = '';
  sp_location = '';
  sp_category = '';
  sp_class = '';
  sp_type = '';
  /** The picture, as an image's source. */
  base64 = '';

  constructor(values: Partial<SparePart> = {}) {
    for (let i = 1; i <= 10; i++) this[`sp_ff_${i}`] = '';
    Object.assign(this, values);
  }
}

export interface SparePartTile {
  code: string;
  label: string;
  sp_specification: string;
  qty: Id;
  unit: string;
  bin: string;
  base64: string;
}

/** What one of several stores holds of a part. */
export interface SparePartStock {
  location_code: string;
  location_name: string;
  stock_bin: string;
  stock_quantity: Id;
  stock_minimum_quantity: Id;
  stock_maximum_quantity: Id;
}

/** What came, went or was counted by a stock document. */
export interface SparePartTransaction {
  type: string;
  /** The document's. */
  code: string;
  wo_id: Id | null;
  receipt_qty: Id;
  issue_qty: Id;
  return_qty: Id;
  adjustment_qty_expected: Id;
  adjustment_qty_counted: Id;
  transaction_time: string;
}

export interface SparePartSections {
  stocks: SparePartStock[];
  attachments: Attachment[];
  transactions: SparePartTransaction[];
}

@Injectable({ providedIn: 'root' })
export class SpService extends Resource<SparePart, any, SparePartSections> {
  protected path = url`stock/spare_parts`;
  protected override recordLists = ['stocks', 'attachments', 'transactions'];

  override browse(query: Query): Promise<ListReply> {
    return this.api.get(url`stock/spare_parts?with_base64`, query, { omit: 'empty', cache: 60 });
  }
}
