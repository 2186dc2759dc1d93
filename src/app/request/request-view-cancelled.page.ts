import { Component, Input, inject } from '@angular/core';
import { Field } from '../shared/form/field';
import { RecordPage } from '../shared/page/record-page';
import { UI } from '../shared/ui';
import { MaintenanceRequest } from './request';
import { RequestSummaryComponent } from './request-summary.component';
import { RqService } from './request.service';

/** A declined request: who declined it, when and why. */
@Component({
  selector: 'app-request-view-cancelled',
  imports: [UI, RequestSummaryComponent],
  template: `
    <app-header heading="REQUEST" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <app-request-summary [item]="item" [declined]="true" />
        <ion-item-divider>{{ 'CANCELLATION' | translate }}</ion-item-divider>
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
      }
    </ion-content>
  `,
})
export default class RequestViewCancelledPage extends RecordPage<MaintenanceRequest> {
  private rqService = inject(RqService);
  @Input() id = '';
  fields: Field<MaintenanceRequest>[] = [
    { key: 'mr_canceller', label: 'CANCELLER' },
    { key: 'mr_cancel_time', label: 'CANCELLATION_TIME', kind: 'date-time' },
    { key: 'mr_cancel_description', label: 'REASON_OF_CANCELLATION', kind: 'html' },
  ];

  protected async load() {
    return { item: await this.rqService.readMrCancelled(this.id) };
  }
}
