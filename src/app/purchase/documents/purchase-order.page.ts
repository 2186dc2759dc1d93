/*
 * Shows a purchase order with its lines and decides which steps and fields are open to the user.
 * Everything hangs on the status in `head`: before validation the order can be changed and
 * approved, afterwards only its free fields can. The template hands the whole page to the document
 * component, which reads these members.
 */
import { Component, inject } from '@angular/core';
import type { Field } from '../../shared/form/field';
import { DocumentStatus } from '../../shared/parts-documents/document-status';
import { freeFields } from '../../shared/form/free-fields';
import { PartsDocumentPage, StepName } from '../../shared/parts-documents/parts-document-page';
import { PartsDocumentComponent } from '../../shared/parts-documents/parts-document.component';
import { rights } from '../rights';
import { PurchaseOrder, PurchaseOrderLine, PurchaseOrderService } from './purchase-order.service';

/** Spare parts are ordered from a supplier. */
@Component({
  selector: 'app-purchase-order',
  imports: [PartsDocumentComponent],
  template: `<app-parts-document heading="PURCHASE_ORDER" linesTitle="SP_P.LIST" [page]="this" />`,
})
export default class PurchaseOrderPage extends PartsDocumentPage<PurchaseOrder, PurchaseOrderLine> {
  readonly service = inject(PurchaseOrderService);
  readonly path = '/purchase/purchase-order';
  readonly files = undefined;
  protected override right = rights.orders;
  protected readonly workflows = {};
  /**
   * No status reaches Infinity, so the status alone locks nothing through this limit.
   */
  protected override readonly lockedFrom = Infinity; // free fields can be changed whatever the status: see `isFieldLocked`
  override freeFields = freeFields('pur_order');

  fields = (): Field<PurchaseOrder>[] => [
    { key: 'supplier', id: 'supplier_id', label: 'SUPPLIER', required: true, pick: this.pickers.supplier },
    { key: 'location', id: 'order_location_id', label: 'LOCATION', required: true, pick: this.pickers.location },
    { key: 'order_description', label: 'DESCRIPTION' },
    { key: 'order_status', label: 'STATUS', badge: 'stock', readonly: true, hidden: this.isNew },
  ];
  protected blank() {
    return new PurchaseOrder();
  }
  /**
   * A closed order, or a user who can't write, gets no steps. Once the order is submitted,
   * `submit` drops out, while `decline` and `valid` remain until validation.
   */
  protected get offered(): StepName[] {
    const { status } = this.head;
    if (!this.isOpen) return [];
    return status < DocumentStatus.submitted ? ['decline', 'submit', 'valid'] : ['decline', 'valid'];
  }

  /** Required free fields are needed for a new order only. */
  override needsFreeFields() {
    return this.isNew;
  }
  override get complete() {
    // A stored order always counts as complete, so that its free fields can be saved without the
    // other checks; a new one has to pass the inherited check.
    return !this.isNew || super.complete;
  }
  override get isOpen() {
    return this.canWrite && this.head.status < DocumentStatus.validated;
  }
  override get opensLines() {
    // Asks for the status alone, whereas `isOpen` also asks for the right to write.
    return this.head.status < DocumentStatus.validated;
  }

  /** Of a closed order only the free fields can still be saved. */
  protected override isFieldLocked(field: string): boolean {
    // After validation `order_description` is locked but `order_ff_1` isn't, because the prefix
    // decides. Before validation this method locks nothing.
    return this.head.status >= DocumentStatus.validated && !field.startsWith('order_ff_');
  }
}
