/*
 * Collects one result and one feedback text and sends them for all the given work orders in a
 * single request. The dialog closes with true once that has succeeded, which tells the opener that
 * something was confirmed.
 */
import { Component, Input, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field } from '../../shared/form/field';
import { Creation } from '../../shared/sending';
import { UI } from '../../shared/ui';
import { ConfirmationResultComponent } from '../../shared/work-order/confirmation-result.component';

/** Confirms several finished work orders with one result and one feedback. */
@Component({
  selector: 'app-work-order-confirm-multi',
  imports: [UI, ConfirmationResultComponent],
  template: `
    <app-header heading="WO_P.CONFIRM_WORK_ORDER" />
    <ion-content>
      <app-confirmation-result [(value)]="wo_confirmation" />
      <div class="orb-card"><app-form [fields]="fields" [item]="this" /></div>
      <div class="orb-actions">
        <ion-button expand="block" [disabled]="!wo_confirmation || !wo_ids.length" (click)="save()">{{ 'SAVE' | translate }}</ion-button>
      </div>
    </ion-content>
  `,
})
export class WorkOrderConfirmMultiPage {
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private woService = inject(WorkOrderService);
  private creation = new Creation();
  @Input() wo_ids: Id[] = [];
  wo_confirmation: number | null = null;
  feedback = '';
  /**
   * The form's item is the page itself, so the key feedback writes straight into the property of
   * that name.
   */
  fields: Field<WorkOrderConfirmMultiPage>[] = [{ key: 'feedback', label: 'FEEDBACK', kind: 'area', placeholder: 'WO_P.INPUT_FEEDBACK' }];

  constructor() {
    // Only typed feedback counts for the guard; a chosen result alone does not.
    this.dialogCtrl.guard(() => !!this.feedback);
  }
  async save() {
    const { feedback: wo_feedback, wo_ids } = this;
    // String would turn null into the text 'null'. The button prevents this: it stays disabled
    // while the result is null or 0, or while wo_ids is empty.
    const confirmation = { wo_ids, wo_confirmation: String(this.wo_confirmation), wo_feedback };
    const confirm = () => this.creation.send(() => this.woService.confirmBatch(confirmation));
    // When run gives a falsy result the dialog stays open, with result and feedback still filled
    // in.
    if (await this.dialogCtrl.run(confirm, { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) await this.dialog.dismiss(true);
  }
}
