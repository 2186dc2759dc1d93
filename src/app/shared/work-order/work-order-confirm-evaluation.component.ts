import { Component, Input, OnInit, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { WorkOrderService } from '../../services/records/work-order.service';
import { PagedList } from '../list/paged-list';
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
  private dialogCtrl = inject(DialogService);
  private woService = inject(WorkOrderService);
  @Input() wo_id: number | string = 0;
  @Input() wo_confirmation: number | null = 0;
  @Input() type_type = 'CORR';
  @Input() send: DialogService['run'] = (call, options) => this.dialogCtrl.run(call, options);
  list = new PagedList<ConfirmationEvaluation>(() => this.woService.loadMicEvaluations(this.wo_id), Infinity);

  get complete(): boolean {
    return this.list.items.every((row) => row.nb_star !== null);
  }
  ngOnInit() {
    return this.list.initializeList();
  }
  async submit() {
    const wo_confirmation = this.wo_confirmation!;
    let outcome: object | undefined;
    const confirm = async () => {
      const { data } = await this.woService.evaluateWorkOrder(this.wo_id, wo_confirmation, this.list.items);
      outcome = { wo_confirmor: data.user, wo_confirmation_time: data.time, wo_confirmation };
    };
    if (await this.send(confirm, { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) await this.dialogCtrl.close(outcome);
  }
}
