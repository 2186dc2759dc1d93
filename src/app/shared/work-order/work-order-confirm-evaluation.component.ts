import { Component, Input, OnInit, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Api, url } from '../../services/api';
import { PagedList } from '../paged-list';
import { UI } from '../ui';
import { ConfirmationResultComponent } from './confirmation-result.component';
import { StarsComponent } from './stars.component';

interface ConfirmationEvaluation {
  id: number;
  name: string;
  nb_star: number | null;
  remarks: string;
}

/** Confirms a finished work order and rates everybody who worked on it. */
@Component({
  selector: 'app-work-order-confirm-evaluation',
  imports: [UI, ConfirmationResultComponent, StarsComponent],
  template: `
    <app-header title="WO_P.CONFIRM_WORK_ORDER" [modal]="true" />
    <ion-content>
      <app-confirmation-result [type_type]="type_type" [(value)]="wo_confirmation" />
      <app-loading-status [loading_status]="list.loading_status" (clickRetry)="list.initializeList()" />
      @if (wo_confirmation && list.complete) {
        @for (row of list.items; track row.id) {
          <div class="orb-card orb-page">
            <strong>{{ row.name }}</strong>
            <app-stars [(value)]="row.nb_star" />
            @if (row.nb_star) {
              <ion-textarea [autoGrow]="true" [rows]="1" [placeholder]="'REMARKS' | translate" [(ngModel)]="row.remarks" />
            }
          </div>
        }
        <app-attachments page="wo" [item_id]="wo_id" [showList]="false" />
        <div class="orb-actions">
          <ion-button expand="block" [disabled]="!complete" (click)="submit()">{{ 'SAVE' | translate }}</ion-button>
        </div>
      }
    </ion-content>
  `,
})
export class WorkOrderConfirmEvaluationComponent implements OnInit {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  @Input() wo_id: number | string = 0;
  @Input() wo_confirmation: number | null = 0;
  @Input() type_type = 'CORR';
  list = new PagedList<ConfirmationEvaluation>(
    () => this.api.get(url`maintenance/work_orders/${this.wo_id}/confirmation_evaluations`),
    Infinity,
  );

  get complete(): boolean {
    return this.list.items.every((row) => row.nb_star !== null);
  }
  ngOnInit() {
    return this.list.initializeList();
  }
  async submit() {
    const { wo_confirmation } = this;
    const evaluations = this.list.items;
    let outcome: object | undefined;
    const confirm = async () => {
      const { data } = await this.api.post(url`maintenance/work_orders/${this.wo_id}/confirmation_evaluations/`, {
        wo_confirmation,
        evaluations,
      });
      outcome = { wo_confirmor: data.user, wo_confirmation_time: data.time, wo_confirmation };
    };
    if (await this.dialogCtrl.run(confirm, { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) await this.dialogCtrl.close(outcome);
  }
}
