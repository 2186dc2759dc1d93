import { Component, Input, inject } from '@angular/core';
import { splitLabel, words } from '../core/labels';
import { Field } from '../shared/form/field';
import { UI } from '../shared/ui';
import { isEmpty } from '../shared/values';
import { MaintenanceRequest } from './request';
import { RequestSettings } from './request-settings';

/** What was reported, by whom and about which asset. */
@Component({
  selector: 'app-request-summary',
  imports: [UI],
  template: `
    <div class="orb-card">
      <app-form [fields]="head" [item]="item" [readonly]="true" />
      <ion-item>
        <ion-label>
          <p>{{ 'STATUS' | translate }}</p>
          <span class="orb-badge orb-badge-{{ item.color }}">{{ item.mr_status }}. {{ item.statusLabel | translate }}</span>
        </ion-label>
      </ion-item>
      <app-form [fields]="description" [item]="item" [readonly]="true" />
    </div>
  `,
})
export class RequestSummaryComponent {
  private settings = inject(RequestSettings);
  @Input({ required: true }) item!: MaintenanceRequest;
  /** Shows also what the customer hides on open requests. */
  @Input() declined = false;
  description: Field<MaintenanceRequest>[] = [{ key: 'mr_description', label: 'DESCRIPTION', kind: 'html' }];

  head = (mr: MaintenanceRequest): Field<MaintenanceRequest>[] => {
    const both = (kind: 'type' | 'priority' | 'speciality') => words(mr[`${kind}_code`], mr[`${kind}_name`]);
    const code = mr.asset_code || splitLabel(mr.asset ?? '').code;
    const error = mr.mr_error_message_id;
    return [
      { key: 'mr_name', label: 'REQUEST', text: words(mr.mr_id, mr.mr_name) },
      { key: 'asset', label: 'ASSET', link: code ? ['/assets/register', code] : undefined },
      { key: 'mr_requester', label: 'MR_P.REQUESTER', phone: mr.employee_phone },
      { key: 'mr_failure_time', label: 'MR_P.FAILURE_TIME', kind: 'date-time' },
      { key: 'location', label: 'LOCATION' },
      { key: 'type_name', label: 'TYPE', text: both('type') },
      { key: 'priority_name', id: 'mr_priority_id', label: 'PRIORITY', text: both('priority') },
      { key: 'speciality_name', label: 'SPECIALITY', text: both('speciality') },
      {
        key: 'impact_name',
        id: 'mr_impact_function',
        label: 'MR_P.FAILURE_IMPACT_ON_EQUIPMENT_FUNCTION',
        text: [mr.mr_impact_function, mr.impact_name].filter(Boolean).join('. '),
        hidden: this.hides('impact'),
      },
      { key: 'failure_mode', label: 'WO_P.FAILURE_MODE', hidden: this.hides('failureMode') },
      {
        key: 'error_message',
        label: 'ERROR_MESSAGE',
        link: error ? ['/engineering/error-message', error] : undefined,
        hidden: isEmpty(error) || this.hides('errorMessage'),
      },
    ];
  };
  private hides(detail: 'impact' | 'failureMode' | 'errorMessage'): boolean {
    return !this.declined && this.settings[detail].hidden;
  }
}
