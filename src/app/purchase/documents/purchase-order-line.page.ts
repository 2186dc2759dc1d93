/*
 * Edits one spare part of a purchase order: it lists the fields and supplies the empty line, while
 * the base class and the form component do the rest. Quantities are shown in the part's own unit,
 * prices in the currency from the settings.
 */
import { Component, inject } from '@angular/core';
import type { Field } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { PartsLinePage } from '../../shared/parts-documents/parts-line-page';
import { PurchaseSettings } from '../purchase-settings';
import { rights } from '../rights';
import { PurchaseOrder, PurchaseOrderLine, PurchaseOrderService } from './purchase-order.service';

/** One spare part of a purchase order. */
@Component({
  selector: 'app-purchase-order-line',
  imports: [LineFormComponent],
  template: `<app-line-form heading="SPARE_PARTS" [page]="this" />`,
})
export default class PurchaseOrderLinePage extends PartsLinePage<PurchaseOrder, PurchaseOrderLine> {
  private settings = inject(PurchaseSettings);
  readonly service = inject(PurchaseOrderService);
  protected override right = rights.orders;

  /**
   * The part is readonly once the line is stored. No price is brought along when a part is picked,
   * unlike on a requisition line, so the user enters it.
   */
  fields = (line: PurchaseOrderLine): Field<PurchaseOrderLine>[] => [
    ...this.partFields({ label: 'SP_P.CODE', readonly: !this.isNew, pick: async () => this.choose(await this.pickers.sparePart()) }),
    { key: 'order_qty', label: 'QUANTITY', kind: 'number', min: 0, unit: line.sp_unit, required: true },
    { key: 'order_unit_price', label: 'UNIT_PRICE', kind: 'number', unit: this.settings.currency },
    { key: 'order_request_date', label: 'REQUEST_DATE', kind: 'date' },
    ...this.ownFields('pur_order_details'),
  ];
  protected blank() {
    return new PurchaseOrderLine();
  }
}
