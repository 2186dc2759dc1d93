/*
 * Shows a spare part read-only inside the shared record frame. Below the record come its stocks,
 * each as a small form of its own, then the classification, the attachments and a link to the
 * transactions. The stocks and attachments come from sections, loaded beside the item. Where the
 * settings say there is one stock, the separate stock forms are left out.
 */
import { Component, inject } from '@angular/core';
import { words } from '../../core/labels';
import { SparePart, SparePartSections, SparePartStock } from '../../services/records/spare-part.service';
import { Field } from '../../shared/form/field';
import { freeFields } from '../../shared/form/free-fields';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';
import { UI } from '../../shared/ui';
import { StockSettings } from '../stock-settings';

/** What a spare part is, how much of it there is, and where. */
@Component({
  selector: 'app-spare-part',
  imports: [UI, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item; as part) {
        @if (!oneStock) {
          @for (stock of sections.stocks; track stock.location_code) {
            <ion-item-divider>{{ 'STOCK' | translate }} {{ $index + 1 }}</ion-item-divider>
            <div class="orb-card"><app-form [fields]="stocked" [item]="stock" [readonly]="true" /></div>
          }
        }
        <ion-item-divider>{{ 'CLASSIFICATION' | translate }}</ion-item-divider>
        <div class="orb-card"><app-form [fields]="classification" [item]="part" [readonly]="true" /></div>
        <app-attachments kind="spare_parts" [item_id]="part.sp_code" [attachments]="sections.attachments" [readonly]="true" />
        <div class="orb-card">
          <ion-item [routerLink]="['/stock/spare-parts-transaction', part.sp_code]">{{ 'SP_P.TRANSACTIONS' | translate }}</ion-item>
        </div>
      }
    </app-record-frame>
  `,
})
export default class SparePartPage extends RecordKindPage<SparePart, SparePartSections> {
  /**
   * When set, the template skips the loop over the stocks. Otherwise they are numbered from 1 and
   * tracked by location_code, which therefore has to be unique within a part.
   */
  oneStock = inject(StockSettings).oneStock;

  /**
   * A function instead of a fixed list, because the text of the first field joins the code and
   * name of the stock at hand. The other fields are read from the stock by their key.
   */
  stocked = ({ location_code, location_name }: SparePartStock): Field<SparePartStock>[] => [
    { key: 'location_code', label: 'STOCK', text: words(location_code, location_name) },
    { key: 'stock_bin', label: 'STORAGE_BIN' },
    { key: 'stock_quantity', label: 'QUANTITY' },
    { key: 'stock_minimum_quantity', label: 'SP_P.MINIMUM_QUANTITY' },
    { key: 'stock_maximum_quantity', label: 'SP_P.MAXIMUM_QUANTITY' },
  ];
  /**
   * Fetched once when the page is created; classification() reuses the same field objects each
   * time.
   */
  private own = freeFields('sp_list');
  /**
   * The category and class come first, followed by whatever free fields there are for 'sp_list'.
   * With none, the two stand alone.
   */
  classification = (): Field<SparePart>[] => [{ key: 'sp_category', label: 'CATEGORY' }, { key: 'sp_class', label: 'CLASS' }, ...this.own];
}
