import { Component, Input, ViewChild, inject } from '@angular/core';
import { IonFooter, IonTextarea } from '@ionic/angular';
import { BasicService } from '../core/basic.service';
import { Attachment } from '../services/attachment';
import { BarcodeScannerService } from '../services/device/scanner';
import { WorkOrderService } from '../services/work-order.service';
import { Field } from '../shared/form.component';
import { RecordPage } from '../shared/record-page';
import { UI } from '../shared/ui';
import { confirmationResults } from '../shared/work-order/confirmation-result.component';
import { WorkOrderConfirmEvaluationComponent } from '../shared/work-order/work-order-confirm-evaluation.component';
import { WorkOrderConfirmComponent } from '../shared/work-order/work-order-confirm.component';
import { WorkOrderEvaluationPage } from '../shared/work-order/work-order-evaluation.page';
import { MaintenanceRequest, Overrides, requestStatus } from './request';
import { offered } from './request-form-rules';
import { OpenRequest, RequestLogicService } from './request-logic.service';
import { RequestScheduleComponent } from './request-schedule.component';
import { RequestSummaryComponent } from './request-summary.component';
import { RqService } from './request.service';
import { TimelineComponent } from './timeline.component';

/** A request from its validation to the confirmation of the work that came of it. */
@Component({
  selector: 'app-request-view',
  imports: [UI, IonFooter, IonTextarea, RequestScheduleComponent, RequestSummaryComponent],
  styles: `
    .feedback {
      padding: var(--orb-3) 0;
    }
  `,
  template: `
    <app-header title="REQUEST">
      @if (item) {
        @if (item.wo_id) {
          <ion-button [attr.aria-label]="'WO_P.TIMELINE' | translate" (click)="openTimeline()">
            <ion-icon slot="icon-only" name="time-outline" />
          </ion-button>
        }
        @if (logic.showEditButton(open)) {
          <ion-button [attr.aria-label]="'MR_P.UPDATE' | translate" [routerLink]="['/request/request-create', item.mr_id]">
            <ion-icon slot="icon-only" name="create-outline" />
          </ion-button>
        }
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <app-request-summary [item]="item" [hidden]="hidden" />
        @if (logic.showPriority(open)) {
          <div class="orb-card"><app-form [fields]="priority" [item]="choice" (changed)="setPriority()" /></div>
        }
        @if (freeFields.length) {
          <ion-item-divider>{{ 'MENU.FREEFIELD/FREE_TABLE' | translate }}</ion-item-divider>
          <div class="orb-card"><app-form [fields]="freeFields" [item]="item" [readonly]="true" /></div>
        }
        @if (attachments.length) {
          <app-attachments page="request" [attachments]="attachments" [readonly]="true" />
        }
        @if (item.mr_status === 6) {
          <app-request-schedule [item]="item" [justValidated]="justValidated" />
          <ion-item-divider>{{ 'FEEDBACK' | translate }}</ion-item-divider>
          <div class="orb-card">
            @if (item.wo_feedback) {
              <ion-item><div class="orb-wrap feedback" [innerHTML]="item.wo_feedback"></div></ion-item>
            }
            <ion-item>
              <ion-textarea
                [autoGrow]="true"
                [attr.aria-label]="'FEEDBACK' | translate"
                [placeholder]="('WO_P.INPUT_FEEDBACK' | translate) + '...'"
                [(ngModel)]="inputFeedback"
              />
            </ion-item>
          </div>
          <div class="orb-actions">
            <ion-button fill="outline" [disabled]="!inputFeedback" (click)="saveReFeedBack()">{{ 'SAVE' | translate }}</ion-button>
          </div>
        }
        @if (item.wo_status > 6 && item.wo_confirmation && item.wo_confirmation_time) {
          <ion-item-divider>{{ 'WO_P.CONFIRMATION' | translate }}</ion-item-divider>
          <ion-item lines="none" class="orb-card">
            @if (result; as result) {
              <ion-icon slot="start" [name]="result.icon" [color]="result.color" aria-hidden="true" />
              <ion-label class="ion-text-wrap">
                <h2>{{ result.corrective | translate }}</h2>
                <p>{{ item.wo_confirmor }} {{ item.wo_confirmation_time | convertDatetime: 'date_time_s' }}</p>
              </ion-label>
            }
          </ion-item>
        }
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions">
        @if (logic.showDeclineButton(open)) {
          <ion-button color="danger" fill="outline" (click)="declineMr()">{{ 'DECLINE' | translate }}</ion-button>
        }
        @if (logic.showValidButton(open)) {
          <ion-button color="success" (click)="validateMr()">{{ 'VALIDATION' | translate }}</ion-button>
        }
        @if (logic.showPreValidButton(open)) {
          <ion-button color="success" (click)="preValidateMr()">{{ 'MR_P.PRE_VALID' | translate }}</ion-button>
        }
        @if (logic.canConfirm(open)) {
          @if (evaluation !== 0) {
            <ion-button color="warning" [disabled]="userService.getWorkflow(57) === 0" (click)="openEvaluationModal()">
              {{ 'WO_P.PERSONNEL_EVALUATION' | translate }}
            </ion-button>
          }
          <ion-button color="success" [disabled]="evaluation === 2 && !item.is_evaluated" (click)="openConfirmModal()">
            {{ 'WO_P.CONFIRM_WORK_ORDER' | translate }}
          </ion-button>
        }
      </ion-footer>
    }
  `,
})
export default class RequestViewPage extends RecordPage<MaintenanceRequest> {
  private barcodeScanner = inject(BarcodeScannerService);
  private basic = inject(BasicService);
  private rqService = inject(RqService);
  private woService = inject(WorkOrderService);
  logic = inject(RequestLogicService);
  @Input() id = '';
  @ViewChild(RequestScheduleComponent) schedule?: RequestScheduleComponent;

  attachments: Attachment[] = [];
  private overrides: Overrides = {};
  /** The work order has just been made here: its plan starts with the user's defaults. */
  justValidated = false;
  inputFeedback = '';
  hidden = this.basic.getConfigIntArray(52);
  /** 0 none, 1 offered, 2 required before the confirmation */
  evaluation = this.basic.getConfigInt(135);
  freeFields: Field[] = this.basic.getFreefields('mr_list').map(({ name, description }) => ({ key: name, label: description }));

  private priorities = offered(this.basic.basic_data.priorities);
  choice = { mr_priority_id: null as unknown };
  priority: Field[] = [
    { key: 'mr_priority_id', label: 'PRIORITY', kind: 'select', options: this.priorities.map(({ id, name }) => ({ id, label: name })) },
  ];

  get result() {
    return confirmationResults.find(({ value }) => value === this.item!.wo_confirmation);
  }
  get open(): OpenRequest {
    return { ...this.overrides, item: this.item! };
  }

  protected async load() {
    const { item, attachments, override_valid, override_prevalid } = (await this.rqService.read(this.id)).data;
    const { f_impacts, types } = this.basic.basic_data;
    item.impact_name = f_impacts.find(({ id }) => id === item.mr_impact_function)?.name ?? item.impact_name;
    for (const group of ['corr', 'prev', 'imp'] as const) {
      if (types[group].some(({ code }) => code === item.type_code)) item.type_type = group.toUpperCase();
    }
    if ([0, 1, 6].includes(item.mr_status)) ({ color: item.color, buttonLabel: item.statusLabel } = requestStatus(item.mr_status));
    Object.assign(this, { attachments, overrides: { override_valid, override_prevalid }, choice: { mr_priority_id: item.mr_priority_id } });
    return item;
  }

  async setPriority() {
    const { mr_priority_id } = this.choice;
    const patch = () => this.rqService.patch(this.id, 'mr_priority_id', mr_priority_id);
    const saved = await this.act(patch, { toast: 'DIALOG.SUCCESSFULLY_SAVED' });
    if (!saved) this.choice.mr_priority_id = this.item!.mr_priority_id;
  }
  preValidateMr() {
    return this.step(() => this.rqService.prevalid(this.id));
  }
  async validateMr() {
    this.justValidated = true;
    if (!(await this.step(() => this.rqService.valid(this.id)))) this.justValidated = false;
  }
  private async step(call: () => Promise<unknown>): Promise<boolean> {
    if (this.basic.getConfigInt(138) === 1 && this.item!.mr_priority_id === null) {
      await this.dialogCtrl.alert('DIALOG.MANDATORY_FIELD_EMPTY');
      return false;
    }
    return this.act(call, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  async declineMr() {
    const texts = ['CANCELLATION', 'DIALOG.INPUT_REASON_CANCEL', 'OK', 'DIALOG.CLOSE', '请输入否决原因'] as const;
    const answer = await this.dialogCtrl.stdPrompt(...texts);
    const mr_cancel_description = answer && answer.inputted_text.trim();
    if (!mr_cancel_description) return;
    const cancel = () => this.rqService.cancel(this.id, { ...this.item!, mr_cancel_description });
    if (await this.dialogCtrl.run(cancel, { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) await this.dialogCtrl.pop();
  }

  openTimeline() {
    return this.dialogCtrl.open(TimelineComponent, { wo_id: this.item!.wo_id });
  }
  async saveReFeedBack() {
    const save = () => this.woService.saveFeedBack(this.item!.wo_id!, this.inputFeedback);
    if (await this.act(save, { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) this.inputFeedback = '';
  }

  async openConfirmModal() {
    const { is_validated, type_type, asset_code, asset, wo_id, wo_confirmation } = this.item!;
    if (is_validated === false) return void this.dialogCtrl.presentToast('WO_P.VALID.NOT_FULLY_VALIDATED');
    const scans = this.basic.getConfigInt(148) === 1 && type_type === 'CORR';
    if (scans && !(await this.barcodeScanner.scanExpectedAssetCode(asset_code ?? ''))) return;
    if (this.basic.getConfigInt(146) === 0) {
      // It leaves this page by itself.
      return void this.dialogCtrl.open(WorkOrderConfirmComponent, { woID: wo_id, assetValue: asset });
    }
    if (await this.dialogCtrl.open(WorkOrderConfirmEvaluationComponent, { wo_id, wo_confirmation, type_type })) await this.reload();
  }
  async openEvaluationModal() {
    const { wo_id, is_evaluated } = this.item!;
    const result = await this.dialogCtrl.open<{ is_evaluated?: boolean }>(WorkOrderEvaluationPage, { wo_id, is_evaluated });
    if (result?.is_evaluated) this.take({ ...this.item!, is_evaluated: true });
  }
}
