import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Query, url } from '../../services/api';
import { DocumentTile, PartsDocumentService, PartsLine, PartsSections, emptyFreeFields } from '../../services/parts-document.service';
import { ListReply } from '../../services/resource';
import { isEmpty } from '../../shared/values';

/** What a store holds, counted at the shelves. */
export class StockAdjustment {
  [freeField: `adjustment_ff_${number}`]: string;
  adjustment_id: Id | null = null;
  adjustment_code = '';
  adjustment_type: Id | null = null;
  adjustment_time = '';
  adjustment_description = '';
  adjustment_location_id: Id | null = null;
  location = '';
  adjustment_status: Id | null = null;
  adjustment_creation_time = '';
  adjustment_creator = '';
  adjustment_creator_id: Id = '';
  adjustment_last_update_time = '';
  adjustment_updater = '';
  adjustment_validation_time = '';
  adjustment_validator = '';

  constructor(values: Partial<StockAdjustment> = {}) {
    Object.assign(this, emptyFreeFields('adjustment'), values);
  }
}
export const adjustmentTypes = ['ADJUSTMENT_P.PUNCTUAL_ADJUSTMENT', 'ADJUSTMENT_P.PARTIAL_ADJUSTMENT', 'ADJUSTMENT_P.FULL_ADJUSTMENT'];
export class StockAdjustmentLine implements PartsLine {
  adjustment_details_id: Id | null = null;
  adjustment_id: Id | null = null;
  /** By the books. */
  adjustment_qty_expected: Id | null = null;
  /** Nothing as long as nobody has counted; 0 is a count. */
  adjustment_qty_counted: Id | null = null;
  adjustment_details_remarks = '';
  sp = '';
  sp_id: Id | null = null;
  sp_code = '';
  sp_name = '';
  sp_specification = '';
  sp_storage_bin = '';
  sp_unit = '';
}
export interface AdjustmentTile extends DocumentTile {
  description: string;
}
/** The document's read may hold fewer lines than there are. */
export interface AdjustmentSections extends PartsSections<StockAdjustmentLine> {
  totalItems?: number;
}
export type OpenAdjustment = { item: StockAdjustment } & AdjustmentSections;

/** Counted minus expected; nothing as long as nobody has counted. */
export function difference({ adjustment_qty_counted: counted, adjustment_qty_expected: expected }: StockAdjustmentLine): number | null {
  return isEmpty(counted) ? null : Number((Number(counted) - Number(expected || 0)).toFixed(6)); // 0.3 - 0.1 is not quite 0.2
}

@Injectable({ providedIn: 'root' })
export class AdjustmentService extends PartsDocumentService<StockAdjustment, StockAdjustmentLine, AdjustmentTile, AdjustmentSections> {
  protected path = url`stock/adjustment`;
  readonly kind = 'adjustment';

  /** The lines page by page: by the document's id, not by its code. */
  browseDetails(adjustment_id: Id, query: Query): Promise<ListReply<StockAdjustmentLine>> {
    return this.api.get(this.at(adjustment_id, 'details'), query);
  }
}
