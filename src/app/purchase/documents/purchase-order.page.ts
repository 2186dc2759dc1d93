import { Component, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import type { Field } from '../../shared/form/field';
import { PartsDocumentPage, StepName } from '../../shared/parts-documents/parts-document-page';
import { PartsDocumentComponent } from '../../shared/parts-documents/parts-document.component';
import { rights } from '../rights';
import { PurchaseOrder, PurchaseOrderLine, PurchaseOrderService } from './purchase-order.service';

const CLOSED = 6;

/** Spare parts are ordered from a supplier. */
@Component({
  selector: 'app-purchase-order',
  imports: [PartsDocumentComponent],
  template: `<app-parts-document title="PURCHASE_ORDER" linesTitle="SP_P.LIST" [page]="this" />`,
})
export default class PurchaseOrderPage extends PartsDocumentPage<PurchaseOrder, PurchaseOrderLine> {
  readonly service = inject(PurchaseOrderService);
  readonly path = '/purchase/purchase-order';
  readonly files = undefined;
  protected override right = rights.orders;
  protected readonly workflows = {};
  protected override readonly lockedFrom = Infinity; // its free fields stay open
  override freeFields = inject(BasicService).getFreefields('pur_order');

  fields = (): Field<PurchaseOrder>[] => [
    { key: 'supplier', id: 'supplier_id', label: 'SUPPLIER', required: true, pick: this.pickers.supplier },
    { key: 'location', id: 'order_location_id', label: 'LOCATION', required: true, pick: this.pickers.location },
    { key: 'order_description', label: 'DESCRIPTION' },
    { key: 'order_status', label: 'STATUS', badge: 'stock', readonly: true, hidden: this.isNew },
  ];
  protected blank() {
    return new PurchaseOrder();
  }
  protected get offered(): StepName[] {
    const { status } = this.head;
    if (!this.isOpen) return [];
    return status < 5 ? ['decline', 'submit', 'valid'] : ['decline', 'valid'];
  }

  /** Only a new one is held back. */
  override needsFreeFields() {
    return this.isNew;
  }
  override get complete() {
    return !this.isNew || super.complete;
  }
  override get isOpen() {
    return this.canWrite && this.head.status < CLOSED;
  }
  override get opensLines() {
    return this.head.status < CLOSED;
  }

  /** Of a closed order only the free fields can still be saved. */
  protected override isFieldLocked(field: string, order: PurchaseOrder): boolean {
    return this.service.head(order).status >= CLOSED && !field.startsWith('order_ff_');
  }
}
