/*
 * Takes the result of the work first and then stars for each person, and sends both in one call.
 * The rows appear once a result is chosen and the people are loaded. Stars and remarks are written
 * straight into the loaded rows, which are what `submit` sends.
 */
import { Component, Input } from '@angular/core';
import { UI } from '../ui';
import { ConfirmationResultComponent } from './confirmation-result.component';
import { RatingPage } from './rating-page';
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
    <app-header heading="WO_P.CONFIRM_WORK_ORDER" />
    <ion-content>
      <app-confirmation-result [type_type]="type_type" [(value)]="wo_confirmation" />
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (wo_confirmation && item) {
        @for (row of rows; track $index) {
          <div class="orb-card orb-page">
            <strong>{{ row.name }}</strong>
            <app-stars [(value)]="row.nb_star" />
            @if (row.nb_star) {
              <ion-textarea [autoGrow]="true" [rows]="1" [placeholder]="'REMARKS' | translate" [(ngModel)]="row.remarks" />
            }
          </div>
        }
        <app-attachments kind="wo" [item_id]="wo_id" [showList]="false" />
        <div class="orb-actions">
          <ion-button expand="block" [disabled]="!complete" (click)="submit()">{{ 'SAVE' | translate }}</ion-button>
        </div>
      }
    </ion-content>
  `,
})
export class WorkOrderConfirmEvaluationComponent extends RatingPage<ConfirmationEvaluation> {
  /**
   * Null and 0 both count as not chosen and keep the rating hidden. An opener may preset a result.
   */
  @Input() wo_confirmation: number | null = 0;
  @Input() type_type = 'CORR';

  /**
   * Null or 0 stars on one row keep the button disabled. Without any rows this is true, so the
   * result can be saved alone.
   */
  get complete(): boolean {
    return this.rows.every(({ nb_star }) => nb_star);
  }
  protected async load() {
    const rows: ConfirmationEvaluation[] = (await this.woService.loadMicEvaluations(this.wo_id)).data.items;
    return { item: { rows } };
  }
  async submit() {
    // Not null here, as the button is shown only with a result. Held in a constant so that the
    // value sent is also the one handed back.
    const wo_confirmation = this.wo_confirmation!;
    const confirm = () => this.woService.evaluateWorkOrder(this.wo_id, wo_confirmation, this.rows);
    // When sending doesn't succeed, the dialog stays open with its ratings.
    if (!(await this.send(confirm, { toast: 'DIALOG.SUCCESSFULLY_SAVED' }))) return;
    await this.dialog!.dismiss({ wo_confirmation });
  }
}
