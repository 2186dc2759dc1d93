/*
 * Shows two lists from the shared store: the plans in data.sop_plans, where a tap opens the
 * maintenance plan, and the work orders in data.sop_wos, where a tap opens that work order. A rate
 * of 100 gives a green badge with "100%", a rate of 40 a red one with "40%", and a missing rate a
 * red plain 0. Nothing is written from here: while store.canWrite holds, a button emits create and
 * leaves the rest to the parent.
 */
import { Component, EventEmitter, Output, inject } from '@angular/core';
import { Router } from '@angular/router';
import { UI } from '../../shared/ui';
import { WorkOrderStore } from './work-order-store';

/** The standard procedures of the asset, and those under way for this work. */
@Component({
  selector: 'app-work-order-sops',
  imports: [UI],
  template: `
    @let data = store.data;
    <app-lines title="MP_P.SOP" [rows]="data.sop_plans" (open)="router.navigate(['/engineering/maintenance-plans', $event.mp_code])">
      <ng-template [rowOf]="data.sop_plans" let-row>
        <ion-label class="ion-text-wrap">
          {{ row.mp_code }} {{ row.mp_name }}
          <p>{{ 'MP_P.LAST_OPERATION_TIME' | translate }} {{ row.mp_last_finish_time | convertDatetime }}</p>
        </ion-label>
      </ng-template>
    </app-lines>
    <app-lines title="MP_P.ON_GOING_WO" [rows]="data.sop_wos" (open)="router.navigate(['/maintenance/work-order-execute', $event.wo_id])">
      <ng-template [rowOf]="data.sop_wos" let-row>
        <ion-label class="ion-text-wrap">
          {{ row.wo_id }} {{ row.wo_name }}
          <p>{{ 'MP_P.COMPLETION_RATIO' | translate }}</p>
        </ion-label>
        <ion-badge slot="end" [color]="row.rate === 100 ? 'success' : 'danger'">{{ row.rate ? row.rate + '%' : 0 }}</ion-badge>
      </ng-template>
    </app-lines>
    @if (store.canWrite) {
      <div class="orb-actions">
        <ion-button color="warning" (click)="create.emit()">{{ 'MP_P.CREATE_SOP' | translate }}</ion-button>
      </div>
    }
  `,
})
export class WorkOrderSopsComponent {
  router = inject(Router);
  store = inject(WorkOrderStore);
  /**
   * Carries no value, so the listener has to know the asset and the work order itself.
   */
  @Output() create = new EventEmitter<void>();
}
