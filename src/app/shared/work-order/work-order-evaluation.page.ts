/*
 * Loads the people of a work order with any earlier ratings and lets the user give stars and
 * remarks, or just read them. Input goes directly into the loaded rows, and `submit` sends the
 * whole list after a confirmation. Whether the rating is finished comes from the opener, who is
 * told through the result of the dialog when that changes.
 */
import { Component, Input } from '@angular/core';
import { PictureComponent } from '../files/picture.component';
import { UI } from '../ui';
import { RatingPage } from './rating-page';
import { StarsComponent } from './stars.component';

interface EmployeeEvaluation {
  employee_code: string;
  employee_name: string;
  /**
   * Handed to the picture component as its `path`.
   */
  base64: string;
  /**
   * Null while the person has no stars; the remarks field appears only once there are some.
   */
  evaluation: number | null;
  remarks: string;
}

/** Rates the people of a finished work order, or shows how they were rated. */
@Component({
  selector: 'app-work-order-evaluation',
  imports: [UI, PictureComponent, StarsComponent],
  styles: `
    .person {
      display: flex;
      align-items: center;
      gap: var(--orb-3);
      margin-bottom: var(--orb-3);
    }
  `,
  template: `
    <app-header heading="WO_P.PERSONNEL_EVALUATION" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @for (row of rows; track $index) {
          <div class="orb-card orb-page">
            <div class="person">
              <app-picture icon="person-outline" [path]="row.base64" />
              <strong>{{ row.employee_code }} {{ row.employee_name }}</strong>
            </div>
            <span class="orb-note">{{ 'WO_P.TOTAL' | translate }}</span>
            <app-stars [readonly]="!canWrite" [(value)]="row.evaluation" />
            @if (row.evaluation) {
              <ion-textarea
                [autoGrow]="true"
                [rows]="1"
                [readonly]="!canWrite"
                [placeholder]="'REMARKS' | translate"
                [(ngModel)]="row.remarks"
              />
            }
          </div>
        }
        @if (canWrite) {
          <div class="orb-actions">
            <ion-button expand="block" [disabled]="!complete" (click)="submit()">{{ 'SUBMIT' | translate }}</ion-button>
          </div>
        }
      }
    </ion-content>
  `,
})
export class WorkOrderEvaluationPage extends RatingPage<EmployeeEvaluation> {
  /**
   * Set by the opener; the rows can't tell, since they may hold stars before the rating is
   * finished.
   */
  @Input() is_evaluated = false;

  /**
   * Each person needs at least one star. An empty list counts as complete.
   */
  get complete(): boolean {
    return this.rows.every(({ evaluation }) => evaluation);
  }
  /**
   * Without a work order id nothing is requested and the list is empty.
   */
  protected async load() {
    const rows: EmployeeEvaluation[] = this.wo_id ? (await this.woService.getEvaluations(this.wo_id)).data.items : [];
    return { item: { rows } };
  }
  /** Rows with stars don't say yet that the rating is finished: `is_evaluated` does. */
  protected override isLocked(): boolean {
    // A missing id locks as well, as there would be no work order to send ratings for.
    return this.is_evaluated || !this.wo_id;
  }
  async submit() {
    // `rows` is read when the call runs, not when it is built.
    const evaluate = () => this.woService.evaluateEmployees(this.wo_id, this.rows);
    const asked = { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    // Closes only after success and tells the opener that the rating is now finished. If the user
    // declines or sending fails, the entries remain.
    if (await this.send(evaluate, asked)) await this.dialog!.dismiss({ is_evaluated: true });
  }
}
