/*
 * Lists spare parts and closes the modal with the tapped one, reshaped into a `PickedSparePart`.
 * The segment and the quantity button change `list_type` and `moreThenZero`, which the request
 * function reads each time it runs. So whoever changes one of them must call
 * `list.initializeList()` afterwards, or the rows shown belong to the old filter.
 */
import { Component, Input, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import { Api } from '../../services/api';
import { SpService } from '../../services/records/spare-part.service';
import { ListComponent } from '../list/list.component';
import { PagedList } from '../list/paged-list';
import { RowDirective } from '../list/row.directive';
import { QuantityPipe } from '../display/quantity.pipe';
import { HeaderComponent } from '../page/header.component';
import { isEmpty } from '../values';

export interface PickedSparePart {
  id: Id;
  label: string;
  code: string;
  name: string;
  unit: string;
  bin: string;
  /**
   * Null is a possible value here and for the price, so a caller must not calculate with either
   * unchecked.
   */
  sp_current_quantity: number | null;
  sp_unit_price: number | null;
}

@Component({
  selector: 'app-spare-parts-modal',
  imports: [IONIC, HeaderComponent, ListComponent, QuantityPipe, RowDirective],
  template: `
    <app-header heading="SPARE_PARTS" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_SP">
      <ion-buttons slot="end">
        <button type="button" class="orb-chip" [attr.aria-pressed]="!!moreThenZero" (click)="toggleQuantity()">
          {{ 'QUANTITY' | translate }} &gt; 0
        </button>
      </ion-buttons>
      @if (asset_code) {
        <ion-segment [(ngModel)]="list_type" (ionChange)="list.initializeList()">
          <ion-segment-button value="all">{{ 'ALL' | translate }}</ion-segment-button>
          <ion-segment-button value="bom">{{ 'ASSET_P.BOM' | translate }}</ion-segment-button>
        </ion-segment>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item button [detail]="false" (click)="selectItem(row)">
          <ion-label class="ion-text-wrap">{{ row.label }}</ion-label>
          @if (!isEmpty(row.sp_current_quantity)) {
            <ion-badge slot="end" color="light">{{ row.sp_current_quantity | quantity }} {{ row.unit }}</ion-badge>
          }
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export class SparePartsModalComponent {
  isEmpty = isEmpty;
  private api = inject(Api);
  private dialog = inject(IonModalToken);
  private spService = inject(SpService);
  /** The asset whose bill of materials may be listed. */
  @Input() asset_code = '';
  /** The work order whose parts are left out. */
  @Input() not_in_wo_id: Id = '';
  @Input() stock_id: Id = 0;
  /** The document that asks: "issue", "receipt" or "adjustment". */
  @Input() page_type = '';

  /**
   * The segment that changes this is drawn only if `asset_code` is given; without one it stays
   * "all". The asset code itself is sent just for "bom", otherwise an empty one goes out.
   */
  list_type = 'all';
  /**
   * 0 or 1, since it is sent as it is in `qty_over_0`.
   */
  moreThenZero = 0;
  list = new PagedList((query) =>
    this.spService.browse({
      ...query,
      list: this.page_type,
      data_type: 'select',
      asset_code: this.list_type === 'bom' ? this.asset_code : '',
      stock_id: this.stock_id,
      not_in_wo_id: this.not_in_wo_id,
      qty_over_0: this.moreThenZero,
    }),
  );

  /**
   * The order matters: the flag is set and the cache cleared before the list starts over, so the
   * new request carries the new flag.
   */
  toggleQuantity() {
    this.moreThenZero = this.moreThenZero ? 0 : 1;
    this.api.clearCache(); // stock changes by the minute
    this.list.initializeList();
  }
  selectItem(row: any) {
    const code: string = row.code || row.sp_code;
    const { id, label, unit, bin, sp_current_quantity, sp_unit_price } = row;
    // The name is what remains of the label once the code and the space after it are cut out:
    // "P-10 Filter" with code "P-10" gives "Filter". A label without that text is kept whole.
    const picked: PickedSparePart = { id, label, code, name: label.replace(`${code} `, ''), unit, bin, sp_current_quantity, sp_unit_price };
    this.dialog.dismiss(picked);
  }
}
