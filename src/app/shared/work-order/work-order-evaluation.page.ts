import { Component, Input, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { WorkOrderService } from '../../services/records/work-order.service';
import { PictureComponent } from '../files/picture.component';
import { RecordPage } from '../page/record-page';
import { UI } from '../ui';
import { StarsComponent } from './stars.component';

interface EmployeeEvaluation {
  employee_code: string;
  employee_name: string;
  base64: string;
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
    <app-header title="WO_P.PERSONNEL_EVALUATION" [modal]="true" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @for (row of item; track row.employee_code) {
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
export class WorkOrderEvaluationPage extends RecordPage<EmployeeEvaluation[], { isRated: boolean }> {
  private woService = inject(WorkOrderService);
  @Input() wo_id: number | string = '';
  @Input() is_evaluated = false;
  @Input() send: DialogService['run'] = (call, options) => this.act(call, options);

  get complete(): boolean {
    return !!this.item?.every((row) => row.evaluation !== null);
  }
  protected async load() {
    const item: EmployeeEvaluation[] = (await this.woService.getEvaluations(this.wo_id)).data.items;
    return { item, isRated: this.is_evaluated || item.some(({ evaluation }) => evaluation) };
  }
  /** A colleague may have rated them meanwhile. */
  protected override isLocked(_: EmployeeEvaluation[], { isRated }: { isRated: boolean }): boolean {
    return isRated;
  }
  protected override tellLost(rows: Record<string, EmployeeEvaluation>) {
    const remarks = Object.values(rows).flatMap((row) => row.remarks || []);
    if (remarks.length) super.tellLost(remarks);
  }
  async submit() {
    const evaluate = () => this.woService.evaluateEmployees(this.wo_id, this.item!);
    const sent = await this.send(evaluate, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_SAVED' });
    if (!sent) return void (await this.ionViewWillEnter());
    await this.dialogCtrl.close({ is_evaluated: true });
  }
}
