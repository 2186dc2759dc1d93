import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { splitLabel } from '../../core/labels';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { AdjustmentService, StockAdjustmentLine } from './adjustment.service';
import { CountComponent } from './count.component';

/** The lines of a large stock count. Whoever stands at the shelf scans a part, or goes from bin to bin. */
@Component({
  selector: 'app-adjustment-spare-parts',
  imports: [UI, CountComponent],
  styles: `
    .sort {
      display: flex;
      flex-wrap: wrap;
    }
    ion-segment {
      flex: 1 0 max-content;
      width: auto;
    }
  `,
  template: `
    <app-header title="SPARE_PARTS" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_SP">
      <ion-buttons slot="end">
        <button type="button" class="orb-chip" [attr.aria-pressed]="counted === 1" (click)="isCounted()">
          {{ 'TASK_P.NOT_DONE' | translate }}
        </button>
      </ion-buttons>
      <div class="sort">
        <ion-segment [(ngModel)]="order" (ionChange)="list.initializeList()">
          <ion-segment-button value="sp_code">{{ 'CODE' | translate }}</ion-segment-button>
          <ion-segment-button value="sp_storage_bin">{{ 'STORAGE_BIN' | translate }}</ion-segment-button>
        </ion-segment>
        <ion-segment [(ngModel)]="dir" (ionChange)="list.initializeList()">
          <ion-segment-button value="DESC">{{ 'TABLESORTER_CONFIG_P.DESCENDING' | translate }}</ion-segment-button>
          <ion-segment-button value="ASC">{{ 'TABLESORTER_CONFIG_P.ASCENDING' | translate }}</ion-segment-button>
        </ion-segment>
      </div>
      <ng-template [rowOf]="list" let-line>
        <ion-item button [detail]="true" (click)="selectItem(line)"
          ><ion-label class="ion-text-wrap"><app-count [line]="line" /></ion-label
        ></ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class AdjustmentSparePartsPage {
  private adjustments = inject(AdjustmentService);
  private dialogCtrl = inject(DialogService);
  private router = inject(Router);
  /** The document's code. */
  @Input() id = '';
  private adjustment_id?: Id | null;
  /** 1: only what nobody has counted yet. */
  counted = 0;
  order = 'sp_code';
  dir = 'DESC';
  list = new PagedList<StockAdjustmentLine>(async (query) => {
    const { order, dir, counted } = this;
    this.adjustment_id ??= (await this.adjustments.open(this.id, { cache: 60 })).item.adjustment_id;
    return this.adjustments.browseDetails(this.adjustment_id!, { ...query, order, dir, counted });
  });

  isCounted() {
    this.counted = 1 - this.counted;
    this.list.initializeList();
  }
  async selectItem({ adjustment_details_id: line, sp, sp_code }: StockAdjustmentLine) {
    if (!line) return this.dialogCtrl.presentToast('DIALOG.METHOD_NOT_ALLOWED');
    const queryParams = { sp: sp_code || splitLabel(sp).code };
    await this.router.navigate(['/stock/adjustment', this.id, 'details', line], { queryParams });
  }
}
