/*
 * Lists the spare parts, with a chip that limits them to those in stock. The list's query function
 * reads qty_over_0 each time it runs, so switching the chip means changing that value, clearing
 * the cache and starting the list again. A row and a scanned label both lead to the same page, one
 * by the row's code and the other by the scanned text.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Api } from '../../services/api';
import { SpService, SparePartTile } from '../../services/records/spare-part.service';
import { PictureComponent } from '../../shared/files/picture.component';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { rights } from '../rights';

/** All spare parts. Whoever stands at the shelf scans the label, and the part opens. */
@Component({
  selector: 'app-spare-parts-list',
  imports: [UI, PictureComponent],
  styles: `
    .orb-chips {
      padding-bottom: var(--orb-2);
    }
  `,
  template: `
    <app-header heading="SPARE_PARTS" />
    <app-list
      [list]="list"
      form="/stock/spare-part-create"
      [right]="right"
      scan="DIALOG.SCAN_QR_CODE_SP"
      (scanned)="router.navigate(['/stock/spare-part', $event])"
    >
      <div class="orb-chips">
        <button class="orb-chip" [attr.aria-pressed]="qty_over_0 === 1" (click)="qtyMustBiggerThanZero()">
          {{ 'SP_P.QUANTITY_OVER_0' | translate }}
        </button>
      </div>
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/stock/spare-part', row.code]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.label }} {{ row.sp_specification }}</h2>
            <p>
              {{ 'SP_P.CURRENT_QUANTITY' | translate }}:
              <strong [class.orb-text-error]="+row.qty === 0">{{ row.qty | quantity }} {{ row.unit }}</strong>
            </p>
            <p>{{ 'STORAGE_BIN' | translate }}: {{ row.bin }}</p>
          </ion-label>
          @if (row.base64) {
            <app-picture slot="end" [path]="row.base64" />
          }
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class SparePartsListPage {
  private api = inject(Api);
  private spService = inject(SpService);
  /**
   * Not private, because the template navigates with it after a scan.
   */
  router = inject(Router);
  right = rights.spareParts;
  /** 1: only what is there. */
  qty_over_0 = 0;
  /**
   * The filter is read when a query runs, so the list needn't be created anew when the chip is
   * switched.
   */
  list = new PagedList<SparePartTile>((query) =>
    this.spService.browse({ ...query, qty_over_0: this.qty_over_0, data_type: 'mobile_list' }),
  );

  qtyMustBiggerThanZero() {
    // Switches between the two numbers: 1 - 0 gives 1, and 1 - 1 gives 0. It stays a number, which
    // the template compares strictly with 1.
    this.qty_over_0 = 1 - this.qty_over_0;
    // Has to come before the list starts again, or the new query could be answered from the cache.
    this.api.clearCache(); // stock changes by the minute
    this.list.initializeList();
  }
}
