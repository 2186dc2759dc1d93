import { Component, Input, OnChanges, inject } from '@angular/core';
import { UtilService } from '../services/util.service';
import { Field } from '../shared/form/form.component';
import { UI } from '../shared/ui';
import { MaintenanceRequest } from './request';
import { RequestSettings } from './request-settings';

/** What was reported, by whom and about which asset. */
@Component({
  selector: 'app-request-summary',
  imports: [UI],
  template: `
    <div class="orb-card">
      <ion-item button [detail]="true" [routerLink]="['/assets/register', item.asset_code]" [disabled]="!item.asset_code">
        <ion-label class="ion-text-wrap">
          <h2>{{ item.mr_id }} {{ item.mr_name }}</h2>
          <p>{{ item.asset }}</p>
        </ion-label>
      </ion-item>
      <ion-item [button]="!!item.employee_phone" [detail]="false" (click)="util.callPhone(item.employee_phone)">
        <ion-label class="ion-text-wrap">
          <p>{{ 'MR_P.REQUESTER' | translate }}</p>
          {{ item.mr_requester }}
        </ion-label>
        @if (item.employee_phone) {
          <ion-icon slot="end" name="call-outline" color="primary" aria-hidden="true" />
        }
      </ion-item>
      <app-form [fields]="fields" [item]="shown" [readonly]="true" />
      @if (item.mr_error_message_id !== null && !hides('errorMessage')) {
        <ion-item
          [button]="!!item.mr_error_message_id"
          [detail]="!!item.mr_error_message_id"
          [routerLink]="item.mr_error_message_id ? ['/engineering/error-message', item.mr_error_message_id] : undefined"
        >
          <ion-label class="ion-text-wrap">
            <p>{{ 'ERROR_MESSAGE' | translate }}</p>
            {{ item.error_message }}
          </ion-label>
        </ion-item>
      }
      <ion-item>
        <ion-label>{{ 'STATUS' | translate }}</ion-label>
        <span slot="end" class="orb-badge orb-badge-{{ item.color }}">{{ item.mr_status }}. {{ item.statusLabel | translate }}</span>
      </ion-item>
      <app-form [fields]="description" [item]="item" [readonly]="true" />
    </div>
  `,
})
export class RequestSummaryComponent implements OnChanges {
  util = inject(UtilService);
  private settings = inject(RequestSettings);
  @Input({ required: true }) item!: MaintenanceRequest;
  /** Shows also what the customer hides on open requests. */
  @Input() declined = false;
  shown: Record<string, unknown> = {};
  fields = (): Field<Record<string, unknown>>[] => [
    { key: 'mr_failure_time', label: 'MR_P.FAILURE_TIME', kind: 'date-time' },
    { key: 'location', label: 'LOCATION' },
    { key: 'type', label: 'TYPE' },
    { key: 'priority', label: 'PRIORITY' },
    { key: 'speciality', label: 'SPECIALITY' },
    { key: 'impact', label: 'MR_P.FAILURE_IMPACT_ON_EQUIPMENT_FUNCTION', hidden: this.hides('impact') },
    { key: 'failure_mode', label: 'WO_P.FAILURE_MODE', hidden: this.hides('failureMode') },
  ];
  description: Field<MaintenanceRequest>[] = [{ key: 'mr_description', label: 'DESCRIPTION', kind: 'html' }];

  ngOnChanges() {
    const { item } = this;
    const label = (kind: 'type' | 'priority' | 'speciality') => [item[`${kind}_code`], item[`${kind}_name`]].filter(Boolean).join(' ');
    const impact = [item.mr_impact_function, item.impact_name].filter(Boolean).join('. ');
    this.shown = { ...item, type: label('type'), priority: label('priority'), speciality: label('speciality'), impact };
  }
  hides(detail: 'impact' | 'failureMode' | 'errorMessage'): boolean {
    return !this.declined && this.settings[detail].hidden;
  }
}
