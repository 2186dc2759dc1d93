import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BasicService } from '../core/basic.service';
import { BarcodeScannerService } from '../services/device/scanner';
import { WorkOrderStatus } from '../services/records/work-order';
import { WorkOrderService } from '../services/records/work-order.service';
import { Field, FieldChange } from '../shared/form/field';
import { freeFields } from '../shared/form/free-fields';
import { select } from '../shared/form/named-field';
import { RecordPage } from '../shared/page/record-page';
import { Step } from '../shared/page/steps.component';
import { UI } from '../shared/ui';
import { isBlank } from '../shared/values';
import { confirmationResults } from '../shared/work-order/confirmation-result.component';
import { WorkOrderConfirmEvaluationComponent } from '../shared/work-order/work-order-confirm-evaluation.component';
import { WorkOrderConfirmComponent } from '../shared/work-order/work-order-confirm.component';
import { WorkOrderEvaluationPage } from '../shared/work-order/work-order-evaluation.page';
import { MaintenanceRequest, OpenRequest, RequestSections, RequestStatus } from './request';
import { offered } from './request-choices';
import { RequestLogicService } from './request-logic.service';
import { RequestScheduleComponent } from './request-schedule.component';
import { RequestSettings } from './request-settings';
import { RequestSummaryComponent } from './request-summary.component';
import { RqService } from './request.service';
import { TimelineComponent } from './timeline.component';

/** A request from its validation to the confirmation of the work that came of it. */
@Component({
  selector: 'app-request-view',
  imports: [UI, IonFooter, RequestScheduleComponent, RequestSummaryComponent],
  template: `
    <app-header heading="REQUEST">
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
        <app-request-summary [item]="item" />
        @if (logic.showPriority(open)) {
          <div class="orb-card"><app-form [fields]="priority" [item]="item" (changed)="setPriority($event)" /></div>
        }
        @if (freeFields.length) {
          <ion-item-divider>{{ 'MENU.FREEFIELD/FREE_TABLE' | translate }}</ion-item-divider>
          <div class="orb-card"><app-form [fields]="freeFields" [item]="item" [readonly]="true" /></div>
        }
        <app-attachments kind="request" [item_id]="item.mr_id" [attachments]="sections.attachments" [readonly]="true" />
        @if (isValidated) {
          <app-request-schedule [page]="this" [request]="item" [justValidated]="justValidated" />
          <ion-item-divider>{{ 'FEEDBACK' | translate }}</ion-item-divider>
          @if (item.wo_feedback) {
            <app-text class="orb-card orb-page" [text]="item.wo_feedback" />
          }
          <div class="orb-card">
            <app-form
              [fields]="[{ key: 'inputFeedback', label: 'FEEDBACK', kind: 'area', placeholder: 'WO_P.INPUT_FEEDBACK' }]"
              [item]="this"
            />
          </div>
          <div class="orb-actions">
            <ion-button fill="outline" [disabled]="isBlank(inputFeedback)" (click)="saveReFeedBack()">{{ 'SAVE' | translate }}</ion-button>
          </div>
        }
        @if (isConfirmed) {
          <ion-item-divider>{{ 'WO_P.CONFIRMATION' | translate }}</ion-item-divider>
          <ion-item lines="none" class="orb-card">
            @if (result; as result) {
              <ion-icon slot="start" [name]="result.icon" [color]="result.color" />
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
        <app-steps [page]="this" [steps]="steps" />
      </ion-footer>
    }
  `,
})
export default class RequestViewPage extends RecordPage<MaintenanceRequest, RequestSections> {
  private barcodeScanner = inject(BarcodeScannerService);
  private basic = inject(BasicService);
  private rqService = inject(RqService);
  private woService = inject(WorkOrderService);
  logic = inject(RequestLogicService);
  settings = inject(RequestSettings);
  @Input() id = '';

  get open(): OpenRequest {
    return { item: this.item!, ...this.sections };
  }
  /** The work order has just been made here: its plan starts with what is proposed. */
  justValidated = false;
  inputFeedback = '';
  isBlank = isBlank;
  freeFields = freeFields('mr_list', { others: 'text' });

  private priorities = offered(this.basic.basic_data.priorities).map(({ id, name }) => ({ id, label: name }));
  priority = ({ mr_priority_id, priority_name }: MaintenanceRequest): Field<MaintenanceRequest>[] => [
    { key: 'mr_priority_id', label: 'MR_P.PRIORITY', required: 'marked', ...select(this.priorities, mr_priority_id, priority_name) },
  ];

  get isValidated(): boolean {
    return this.item!.mr_status === RequestStatus.validated;
  }
  get isConfirmed(): boolean {
    const { wo_status, wo_confirmation, wo_confirmation_time } = this.item!;
    return wo_status >= WorkOrderStatus.confirmed && !!wo_confirmation && !!wo_confirmation_time;
  }
  get result() {
    return confirmationResults.find(({ value }) => value === this.item!.wo_confirmation);
  }

  protected async load() {
    return (await this.rqService.read(this.id)).data;
  }
  /** Only its priority is given here. */
  protected override isLocked(item: MaintenanceRequest, sections: RequestSections): boolean {
    return !this.logic.showPriority({ item, ...sections });
  }
  override isFormDirty(): boolean {
    return super.isFormDirty() || !!this.inputFeedback;
  }
  /** The priority. */
  override get savingForms() {
    return [this];
  }

  async setPriority(change: FieldChange) {
    const patch = async () => {
      await this.rqService.patch(this.id, change.fieldName, change.fieldValue);
      void this.reloadIfStale(); // the server names it
    };
    await this.patch(change, patch, 'DIALOG.SUCCESSFULLY_SAVED');
  }
  get steps(): Step[] {
    const { open, logic, rqService, settings, id } = this;
    const lacksPriority = () => settings.validatorGivesPriority && !this.item!.mr_priority_id;
    const blocked = () => lacksPriority() && this.texts.pointTo(this.priority(this.item!)[0]);
    const asked = { confirm: 'DIALOG.ARE_YOU_SURE', needsFields: true, toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    return [
      {
        label: 'DECLINE',
        color: 'danger',
        shown: logic.showDeclineButton(open),
        reason: { title: 'CANCELLATION', message: 'DIALOG.INPUT_REASON_CANCEL', placeholder: '请输入否决原因 · REASON' },
        call: (mr_cancel_description) => rqService.cancel(id, { ...this.item!, mr_cancel_description }),
        toast: 'DIALOG.SUCCESSFULLY_SAVED',
        leaves: true,
      },
      {
        label: 'VALIDATION',
        color: 'success',
        shown: logic.showValidButton(open),
        ...asked,
        blocked,
        call: () => {
          this.justValidated = true; // also if the reply is lost
          return rqService.valid(id);
        },
      },
      {
        label: 'MR_P.PRE_VALID',
        color: 'success',
        shown: logic.showPreValidButton(open),
        ...asked,
        blocked,
        call: () => rqService.prevalid(id),
      },
      {
        label: 'WO_P.PERSONNEL_EVALUATION',
        color: 'warning',
        shown: logic.canConfirm(open) && settings.evaluation !== 0,
        disabled: this.userService.getWorkflow(settings.workflows.rate) === 0,
        opens: true,
        call: () => this.rate(),
      },
      {
        label: 'WO_P.CONFIRM_WORK_ORDER',
        color: 'success',
        shown: logic.canConfirm(open),
        disabled: settings.evaluation === 2 && !open.item.is_evaluated,
        opens: true,
        call: () => this.confirm(),
      },
    ];
  }
  openTimeline() {
    return this.dialogCtrl.open(TimelineComponent, { wo_id: this.item!.wo_id });
  }
  saveReFeedBack() {
    const save = async () => {
      await this.creation.send(() => this.woService.saveFeedBack(this.item!.wo_id!, this.inputFeedback));
      this.inputFeedback = '';
    };
    return this.act(save, { blocked: () => !this.isValidated, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }

  private rate() {
    const { wo_id, is_evaluated } = this.item!;
    const blocked = () => !this.logic.canConfirm(this.open) && 'DIALOG.LOOK_AGAIN';
    return this.actIn(WorkOrderEvaluationPage, { wo_id, is_evaluated }, { blocked });
  }
  private confirm() {
    const { type_type, asset_code, asset, wo_id, wo_confirmation } = this.item!;
    const scans = this.settings.scansToConfirm && type_type === 'CORR';
    const ask = scans ? () => this.barcodeScanner.scanExpectedAssetCode(asset_code ?? '', asset) : undefined;
    const blocked = () => {
      if (!this.logic.canConfirm(this.open)) return 'DIALOG.LOOK_AGAIN';
      return this.item!.is_validated === false && 'WO_P.VALID.NOT_FULLY_VALIDATED';
    };
    return this.settings.confirmsWithRating
      ? this.actIn(WorkOrderConfirmEvaluationComponent, { wo_id, wo_confirmation, type_type }, { ask, blocked })
      : this.actIn(WorkOrderConfirmComponent, { woID: wo_id, assetValue: asset }, { ask, blocked });
  }
}
