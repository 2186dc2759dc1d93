import { Component, inject } from '@angular/core';
import { WorkOrderStatus } from '../../services/records/work-order';
import { UI } from '../../shared/ui';
import { confirmationResults } from '../../shared/work-order/confirmation-result.component';
import { WorkOrderStore } from './work-order-store';

/** How well the work was done, and who has confirmed it. */
@Component({
  selector: 'app-wo-outcome',
  imports: [UI],
  template: `
    @let wo = store.data.item;
    @if (wo.wo_status === CONFIRMED) {
      <ion-item-divider>{{ 'WO_P.CONFIRMATION' | translate }}</ion-item-divider>
      <ion-item lines="none" class="orb-card">
        @if (result; as result) {
          <ion-icon slot="start" [name]="result.icon" [color]="result.color" />
        }
        <ion-label class="ion-text-wrap">
          <h2>{{ result?.corrective ?? '' | translate }}</h2>
          <p>{{ wo.wo_confirmor }} {{ wo.wo_confirmation_time | convertDatetime }}</p>
        </ion-label>
      </ion-item>
    }
  `,
})
export class WorkOrderOutcomeComponent {
  store = inject(WorkOrderStore);
  readonly CONFIRMED = WorkOrderStatus.confirmed;

  /** All work has the words for repairs here, planned work too: whoever reads it wants to know whether the machine is all right. */
  get result() {
    return confirmationResults.find(({ value }) => value === Number(this.store.data.item.wo_confirmation));
  }
}
