import { Component, Input, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Field } from '../../shared/form/field';
import { UI } from '../../shared/ui';
import { ConfirmationResultComponent } from '../../shared/work-order/confirmation-result.component';

export interface BatchConfirmation {
  wo_confirmation: number;
  feedback: string;
}

/** One result and one feedback for several finished work orders; the list sends them. */
@Component({
  selector: 'app-work-order-confirm-multi',
  imports: [UI, ConfirmationResultComponent],
  template: `
    <app-header title="WO_P.CONFIRM_WORK_ORDER" [modal]="true" />
    <ion-content>
      <app-confirmation-result [(value)]="wo_confirmation" />
      <div class="orb-card"><app-form [fields]="fields" [item]="this" /></div>
      <div class="orb-actions">
        <ion-button expand="block" [disabled]="!wo_confirmation" (click)="save()">{{ 'SAVE' | translate }}</ion-button>
      </div>
    </ion-content>
  `,
})
export class WorkOrderConfirmMultiPage {
  private dialogCtrl = inject(DialogService);
  @Input() wo_confirmation: number | null = null;
  @Input() feedback = '';
  fields: Field<WorkOrderConfirmMultiPage>[] = [{ key: 'feedback', label: 'FEEDBACK', kind: 'area', placeholder: 'WO_P.INPUT_FEEDBACK' }];

  constructor() {
    this.dialogCtrl.guard(() => !!this.feedback);
  }
  save() {
    const { wo_confirmation, feedback } = this;
    this.dialogCtrl.close({ wo_confirmation, feedback });
  }
}
