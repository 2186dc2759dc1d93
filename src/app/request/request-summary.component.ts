import { Component, Input, OnChanges } from '@angular/core';
import { Field } from '../shared/form.component';
import { UI } from '../shared/ui';
import { MaintenanceRequest } from './request';

/** What was reported, by whom and about which asset. */
@Component({
  selector: 'app-request-summary',
  imports: [UI],
  template: `
    <div class="orb-card">
      <ion-item button [routerLink]="['/assets/register', item.asset_code]" [disabled]="!item.asset_code">
        <ion-label class="ion-text-wrap">
          <h2>{{ item.mr_id }} {{ item.mr_name }}</h2>
          <p>{{ item.asset }}</p>
        </ion-label>
      </ion-item>
      <ion-item [button]="callable" [detail]="false" [href]="callable ? 'tel:' + item.employee_phone : undefined">
        <ion-label class="ion-text-wrap">
          <p>{{ 'MR_P.REQUESTER' | translate }}</p>
          {{ item.mr_requester }}
        </ion-label>
        @if (callable) {
          <ion-icon slot="end" name="call-outline" color="primary" aria-hidden="true" />
        }
      </ion-item>
      <app-form [fields]="fields" [item]="shown" [readonly]="true" />
      @if (item.mr_error_message_id !== null && !isHidden(2)) {
        <ion-item
          [button]="!!item.mr_error_message_id"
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
  @Input({ required: true }) item!: MaintenanceRequest;
  /** 1 hides: the impact, the failure mode, the error message. */
  @Input() hidden: number[] = [];
  shown: object = {};
  fields: Field[] = [
    { key: 'mr_failure_time', label: 'MR_P.FAILURE_TIME', kind: 'date-time' },
    { key: 'location', label: 'LOCATION' },
    { key: 'type', label: 'TYPE' },
    { key: 'priority', label: 'PRIORITY' },
    { key: 'speciality', label: 'SPECIALITY' },
    { key: 'impact', label: 'MR_P.FAILURE_IMPACT_ON_EQUIPMENT_FUNCTION', hidden: () => this.isHidden(0) },
    { key: 'failure_mode', label: 'WO_P.FAILURE_MODE', hidden: () => this.isHidden(1) },
  ];
  description: Field[] = [{ key: 'mr_description', label: 'DESCRIPTION', kind: 'html' }];

  ngOnChanges() {
    const { item } = this;
    const label = (kind: string) => [item[`${kind}_code`], item[`${kind}_name`]].filter(Boolean).join(' ');
    const impact = [item.mr_impact_function, item.impact_name].filter(Boolean).join('. ');
    this.shown = { ...item, type: label('type'), priority: label('priority'), speciality: label('speciality'), impact };
  }
  isHidden(place: number): boolean {
    return this.hidden[place] === 1;
  }
  get callable(): boolean {
    return !!this.item.employee_phone;
  }
}
