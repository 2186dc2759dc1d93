/*
 * Edits one line of a stock receipt. The part is either picked from the list for the receiving
 * store or looked up from a scanned code, and both ways pass through the inherited `choose`.
 * Quantity and unit price are then typed by hand, while the storage bin is shown read-only. The
 * receipt itself is reached through `document`, whose `receipt_location_id` must be known before a
 * part is picked.
 */
import { Component, inject } from '@angular/core';
import { SpService } from '../../services/records/spare-part.service';
import type { Field } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { PartsLinePage } from '../../shared/parts-documents/parts-line-page';
import { PickedItem } from '../../shared/pickers/picker.component';
import { rights } from '../rights';
import { StockSettings } from '../stock-settings';
import { ReceiptService, StockReceipt, StockReceiptLine } from './receipt.service';

/** One spare part of a receipt. */
@Component({
  selector: 'app-receipt-details',
  imports: [LineFormComponent],
  template: `<app-line-form heading="SPARE_PARTS" [page]="this" />`,
})
export default class ReceiptDetailsPage extends PartsLinePage<StockReceipt, StockReceiptLine> {
  private settings = inject(StockSettings);
  private spService = inject(SpService);
  readonly service = inject(ReceiptService);
  protected override right = rights.receipt;

  /**
   * Takes the line because the unit beside the quantity belongs to the part on it.
   */
  fields = ({ sp_unit: unit }: StockReceiptLine): Field<StockReceiptLine>[] => [
    ...this.partFields({
      label: 'CODE',
      scan: 'DIALOG.SCAN_QR_CODE_SP',
      find: (code) => this.find(code),
      pick: async () => this.choose(await this.pickers.sparePart({ stock_id: this.document.receipt_location_id!, page_type: 'receipt' })),
    }),
    { key: 'sp_storage_bin', label: 'STORAGE_BIN', readonly: true },
    { key: 'receipt_qty', label: 'QUANTITY', kind: 'number', min: 0, unit, required: true },
    { key: 'receipt_sp_unit_price', label: 'UNIT_PRICE', kind: 'number', unit: this.settings.currency },
  ];
  protected blank() {
    return new StockReceiptLine();
  }
  /**
   * Stays undefined when the read fails or the part is refused, since `found` is set by the last
   * statement of the callback.
   */
  private async find(label: string): Promise<PickedItem | undefined> {
    let found: PickedItem | undefined;
    await this.dialogCtrl.run(async () => {
      const { item } = (await this.spService.read(label)).data;
      const { sp_id: id, sp_code: code, sp_name: name, sp_specification, sp_storage_bin: bin, sp_unit: unit, sp_location: stock } = item;
      // Ids can be numbers or strings, so both sides are compared as text: 3 and '3' are the same
      // store. Without `oneStock` a part from another store is accepted.
      if (this.settings.oneStock && String(item.sp_location_id) !== String(this.document.receipt_location_id)) {
        const message = { message: 'RECEIPT_P.BELONGS_TO_STOCK', option: { stock } };
        return void this.dialogCtrl.stdAlertParam('ALERT', message, 'DIALOG.CLOSE');
      }
      found = this.choose({ id: id!, code, name, sp_specification, bin, unit });
    });
    return found;
  }
}
