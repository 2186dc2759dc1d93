/*
 * Lists the procedures that getSop returns for asset_code and after_sop, and lets the user tap
 * one. The tap dismisses the modal with the whole row, so whoever opened it receives an AssetSop;
 * nothing is saved here.
 */
import { Component, Input, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { WorkOrderService } from '../../services/records/work-order.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';

interface AssetSop {
  mp_code: string;
  mp_name: string;
  /** 0 before the work order, 1 after it */
  asset_sop_after_wo: number;
}
/**
 * The position counts: asset_sop_after_wo is the index, so a row with 1 gets the second badge. An
 * index without an entry shows no badge.
 */
const badges = [
  { label: 'MP_P.SOP_BEFORE_WO', color: 'primary' },
  { label: 'MP_P.SOP_AFTER_WO', color: 'warning' },
];

/** Chooses one of the standard procedures of an asset. */
@Component({
  selector: 'app-work-order-asset-sop',
  imports: [UI],
  template: `
    <app-header heading="SOP" />
    <app-list [list]="list" [searchable]="false">
      <ng-template [rowOf]="list" let-row>
        <ion-item button [detail]="false" (click)="dialog.dismiss(row)">
          <ion-label class="ion-text-wrap">{{ row.mp_code }} {{ row.mp_name }}</ion-label>
          @if (badges[row.asset_sop_after_wo]; as badge) {
            <span slot="end" class="orb-badge orb-badge-{{ badge.color }}">{{ badge.label | translate }}</span>
          }
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export class WorkOrderAssetSopPage {
  dialog = inject(IonModalToken);
  private woService = inject(WorkOrderService);
  @Input() asset_code = '';
  @Input() after_sop = 0;
  badges = badges;
  /**
   * The callback reads the inputs when the list asks for rows; while this field is set up they
   * still have their defaults.
   */
  list = new PagedList<AssetSop>(() => this.woService.getSop(this.asset_code, this.after_sop), Infinity);
}
