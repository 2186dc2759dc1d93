/*
 * Shows a stock receipt with its header fields and its list of parts. The origin chosen in the
 * form decides whether a supplier or another store has to be named. Shared behaviour such as
 * rights, locking and status rows comes from `StockDocumentPage`, which reads `service`, `source`
 * and `blank` from here.
 */
import { Component, inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import type { Field } from '../../shared/form/field';
import { PartsDocumentComponent } from '../../shared/parts-documents/parts-document.component';
import { ReceiptService, StockReceipt, StockReceiptLine } from './receipt.service';
import { StockDocumentPage } from './stock-document-page';

/** Spare parts arrive from a supplier or another store. */
@Component({
  selector: 'app-receipt',
  imports: [PartsDocumentComponent],
  template: `<app-parts-document heading="RECEIPT" linesTitle="RECEIPT_P.LIST" [page]="this" />`,
})
export default class ReceiptPage extends StockDocumentPage<StockReceipt, StockReceiptLine> {
  private translate = inject(TranslationService);
  readonly service = inject(ReceiptService);
  readonly files = 'receipt';
  /**
   * The order matters: `stockField` takes the first entry as the name and the second as the id.
   * Both are locked once the receipt has lines.
   */
  protected readonly source = ['receipt_location', 'receipt_location_id'] as const;
  /**
   * The position in the array becomes the stored id, so reordering the labels would change what
   * saved receipts mean: 'SUPPLIER' is 0 and 'OTHER_STOCK' is 1.
   */
  private origins = ['SUPPLIER', 'OTHER_STOCK'].map((label, id) => ({ id, label: `${id}. ${this.translate.instant(label)}` }));

  fields = (receipt: StockReceipt): Field<StockReceipt>[] => {
    // An origin held as text works too: '1' becomes 1, which hides the supplier and shows the
    // other store.
    const origin = Number(receipt.receipt_origin);
    const { supplier, stock } = this.pickers;
    return [
      this.stockField(),
      { key: 'receipt_origin', label: 'SP_P.ORIGIN', kind: 'select', options: this.origins },
      { key: 'supplier', id: 'supplier_id', label: 'SUPPLIER', required: true, hidden: origin !== 0, pick: supplier },
      { key: 'other_stock', id: 'receipt_from_stock_id', label: 'ISSUE_P.FROM_STOCK', required: true, hidden: origin !== 1, pick: stock },
      { key: 'receipt_time', label: 'RECEIPT_P.TIME', kind: 'date-time' },
      { key: 'receipt_delivery_note', label: 'RECEIPT_P.DELIVERY_NOTE' },
      ...this.progress(),
    ];
  };
  protected blank(): StockReceipt {
    const { id: receipt_location_id, label: receipt_location } = this.settings.ownStock;
    return new StockReceipt({ receipt_time: this.time.convertToISO8601(), receipt_location_id, receipt_location });
  }
}
