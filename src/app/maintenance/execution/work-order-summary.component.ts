/*
 * Shows the open work order for reading: its facts, description, documents, warnings, authorising
 * signature, SOPs and linked work orders. The template takes nearly everything straight from
 * `store.data`; the getters below only turn parts of it into rows that can be looped over. Signing
 * and creating an SOP go to `WorkOrderSteps`, while a tap on a line downloads a document or
 * navigates to another record. The value of `asset_authorisation_required` decides between a
 * reminder in `warnings` and the signature pad in the template.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { FileTransferService } from '../../services/device/file-transfer';
import { workOrderStatus } from '../../services/records/status';
import { WorkOrder } from '../../services/records/work-order';
import { Field } from '../../shared/form/field';
import { SignaturePadComponent } from '../../shared/inputs/signature-pad.component';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { WorkOrderSettings } from '../work-order-settings';
import { LinkedWorkOrder, isClosed, isFinished } from './work-order-data';
import { WorkOrderSteps } from './work-order-steps';
import { WorkOrderStore } from './work-order-store';

/** What is to be done, where, by whom, and what protects those who do it. */
@Component({
  selector: 'app-work-order-summary',
  imports: [UI, SignaturePadComponent],
  template: `
    @let data = store.data;
    @let wo = data.item;
    <div class="orb-card">
      <ion-item [routerLink]="wo.asset_code ? ['/assets/register', wo.asset_code] : null">
        <ion-label class="ion-text-wrap">
          <h2>{{ wo.wo_name }}</h2>
          <p>{{ wo.asset }}</p>
        </ion-label>
      </ion-item>
      <app-form class="orb-facts" [fields]="facts" [item]="wo" [readonly]="true" />
    </div>
    @if (wo.wo_description) {
      <ion-item-divider>{{ 'WO_P.DESCRIPTION' | translate }}</ion-item-divider>
      <app-text class="orb-card orb-page" [text]="wo.wo_description" />
    }
    @if (data.documents.length) {
      <app-lines
        heading="DOCUMENTS"
        [rows]="data.documents"
        (open)="files.downloadDocument($event.document_code, $event.document_extension)"
      >
        <ng-template [rowOf]="data.documents" let-row>
          <ion-label class="ion-text-wrap">{{ row.document_code }} {{ row.document_basename }}</ion-label>
        </ng-template>
      </app-lines>
    }
    @for (warning of warnings; track warning.title) {
      <div class="orb-card orb-warning ion-color-{{ warning.caution ? 'warning' : 'danger' }}">
        <h2>{{ warning.title | translate }}</h2>
        @if (warning.text) {
          <app-text [text]="warning.text" />
        }
      </div>
    }
    @if (+wo.asset_authorisation_required === 2) {
      <app-signature-pad
        heading="WO_P.AUTHORIZED_BY"
        [signatureData]="data.authorization"
        [showActionBtn]="steps.mayAuthorise"
        (saveSignature)="steps.authorise($event.data_URI)"
      />
    }
    @if (data.sop_plans.length) {
      <app-lines heading="MP_P.SOP" [rows]="data.sop_plans" (open)="router.navigate(['/engineering/maintenance-plans', $event.mp_code])">
        <ng-template [rowOf]="data.sop_plans" let-row>
          <ion-label class="ion-text-wrap">
            {{ row.mp_code }} {{ row.mp_name }}
            <p>{{ 'MP_P.LAST_OPERATION_TIME' | translate }} {{ row.mp_last_finish_time | convertDatetime }}</p>
          </ion-label>
        </ng-template>
      </app-lines>
      <app-lines
        heading="MP_P.ON_GOING_WO"
        [rows]="data.sop_wos"
        (open)="router.navigate(['/maintenance/work-order-execute', $event.wo_id])"
      >
        <ng-template [rowOf]="data.sop_wos" let-row>
          <ion-label class="ion-text-wrap">
            {{ row.wo_id }} {{ row.wo_name }}
            <p>{{ 'MP_P.COMPLETION_RATIO' | translate }}</p>
          </ion-label>
          <ion-badge slot="end" [color]="row.rate === 100 ? 'success' : 'danger'">{{ row.rate ? row.rate + '%' : 0 }}</ion-badge>
        </ng-template>
      </app-lines>
      @if (store.canWrite) {
        <div class="orb-actions">
          <ion-button color="warning" (click)="steps.newSop(0)">{{ 'MP_P.CREATE_SOP' | translate }}</ion-button>
        </div>
      }
    }
    @for (group of linked; track group.title) {
      <app-lines [heading]="group.title" [rows]="group.rows" (open)="openFollowWo($event)">
        <ng-template [rowOf]="group.rows" let-row>
          <ion-label class="ion-text-wrap">{{ row.id }} {{ row.name }}</ion-label>
          @let status = workOrderStatus(row.status);
          <span slot="end" class="orb-badge orb-badge-{{ status.color }}">{{ row.status }}. {{ status.buttonLabel | translate }}</span>
        </ng-template>
      </app-lines>
    }
  `,
})
export class WorkOrderSummaryComponent {
  private settings = inject(WorkOrderSettings);
  /**
   * Not private, like the four members below: an Angular template can't reach private members.
   */
  files = inject(FileTransferService);
  router = inject(Router);
  /**
   * It decides through `mayAuthorise` whether the signature pad offers its button, and it receives
   * the signature as a data URI. The button for a new SOP depends on `store.canWrite` instead.
   */
  steps = inject(WorkOrderSteps);
  /**
   * Read `data` through the store each time. The store replaces that object with every change it
   * shows, so a reference kept in a field here would go stale.
   */
  store = inject(WorkOrderStore);
  /**
   * The template can call only what the class has as a member, so the imported function is
   * repeated here for the badges of linked work orders.
   */
  workOrderStatus = workOrderStatus;

  /**
   * The template hands this over as a function without calling it. It is an arrow property, so
   * `this.settings` still means this component wherever the form calls it. The failure time and
   * the requester are hidden while empty; the schedule and target times stay listed even without a
   * value.
   */
  facts = (wo: WorkOrder): Field<WorkOrder>[] => {
    // The finish time and the finisher both follow the status, not their own values, so they
    // appear and disappear together.
    const isOver = isFinished(wo);
    return [
      { key: 'wo_status', label: 'STATUS', badge: 'wo' },
      { key: 'priority', label: 'PRIORITY' },
      { key: 'parent_location', label: '区域 · AREA' },
      { key: 'location', label: 'LOCATION' },
      { key: 'type', label: 'TYPE' },
      { key: 'wo_failure_time', label: 'WO_P.FAILURE_TIME', kind: 'date-time', hidden: isEmpty(wo.wo_failure_time) },
      { key: 'mr_requester', label: 'REQUESTER', phone: wo.mr_requester_phone, hidden: isEmpty(wo.mr_requester) },
      { key: 'wo_creator', label: 'CREATOR', hidden: !this.settings.creatorShown },
      { key: 'wo_schedule_time', label: 'WO_P.SCHEDULE_TIME', kind: 'date-time' },
      { key: 'wo_target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time' },
      { key: 'wo_finish_time', label: 'WO_P.FINISH_TIME', kind: 'date-time', hidden: !isOver },
      { key: 'wo_responsible', label: 'RESPONSIBLE', phone: wo.wo_responsible_phone },
      { key: 'wo_finisher', label: '结单人员\nWO_P.FINISHED_BY', hidden: !isOver },
    ];
  };
  /**
   * Builds a new array at each reading, so the template tracks the entries by title; two entries
   * with the same title would break that. Those with `caution` get the warning colour, the others
   * the danger colour. An asset with safety instructions and a required value of 3 gives two
   * entries: the instructions with their text, then the permit reminder with a title only.
   */
  get warnings(): { title: string; text?: string; caution?: boolean }[] {
    const { asset_safety_instruction, asset_forbidden_action, asset_authorisation_required } = this.store.data.item;
    // Converted because the value may come as text, and '1' === 1 is false. A missing value
    // becomes NaN or 0 and gives no reminder. Neither does 2, for which the template shows the
    // signature pad.
    const needed = Number(asset_authorisation_required);
    return [
      ...(asset_safety_instruction ? [{ title: 'ASSET_P.SAFETY_INSTRUCTIONS', text: asset_safety_instruction }] : []),
      ...(asset_forbidden_action ? [{ title: 'ASSET_P.FORBIDDEN_ACTIONS', text: asset_forbidden_action, caution: true }] : []),
      ...(needed === 1 ? [{ title: 'WO_P.DIALOG.REMINDER_NEED_AUTHORIZATION' }] : []),
      ...(needed === 3 ? [{ title: 'PERMIT_P.REMINDER_NEED_PERMIT' }] : []),
    ];
  }
  /**
   * Work orders before and after this one, as groups with a heading each. A group is judged by its
   * first row alone, which is undefined for an empty list. Both lists have to be arrays, as
   * `rows[0]` throws on a missing one.
   */
  get linked(): { title: string; rows: LinkedWorkOrder[] }[] {
    const { previous_wos, son_wos } = this.store.data;
    return [
      { title: 'WO_P.PREV_WO', rows: previous_wos },
      { title: 'WO_P.FOLLOW-UP', rows: son_wos },
    ].filter(({ rows }) => !isEmpty(rows[0]));
  }
  /**
   * A closed work order opens in the history, any other on the page where it is executed. The
   * linked row calls its status `status`, so it is wrapped as `wo_status` for `isClosed`, which
   * keeps one rule for what counts as closed.
   */
  openFollowWo({ id, status }: LinkedWorkOrder) {
    return this.router.navigate([isClosed({ wo_status: status }) ? '/maintenance/history' : '/maintenance/work-order-execute', id]);
  }
}
