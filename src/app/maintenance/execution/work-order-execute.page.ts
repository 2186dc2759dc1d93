/*
 * Shows one work order and ties together the sections in which it is carried out. A reading comes
 * from the server or, failing that, from the copy on the phone; renew puts it into the store,
 * where the sections and the steps find it. The store in turn knows this page, so that they can
 * reload it or act through it. The template offers what the rules, the settings and the steps
 * allow, and a closed work order is locked.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { HttpErrorInfo } from '../../core/failure';
import { CallOptions, url } from '../../services/api';
import { PrintService } from '../../services/device/print';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrderService } from '../../services/records/work-order.service';
import { SignaturePadComponent } from '../../shared/inputs/signature-pad.component';
import { SyncBarComponent } from '../../shared/offline/sync-bar.component';
import { PATIENCE, RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { prepared } from '../../shared/workflow/workflow';
import { levelOnWork, rights } from '../rights';
import { WorkOrderSettings } from '../work-order-settings';
import { BrowseAttachmentsComponent } from './browse-attachments.component';
import { FailureFields } from './failure-fields';
import { OutsourceWorkflowComponent } from './outsourcing/outsource-workflow.component';
import { SavedFieldsComponent } from './saved-fields.component';
import { WorkOrderTasksComponent } from './tasks/work-order-tasks.component';
import { WorkOrderData, isClosed, isFinished } from './work-order-data';
import { WorkOrderEmployeesComponent } from './work-order-employees.component';
import { WorkOrderFeedbackComponent } from './work-order-feedback.component';
import { WorkOrderFollowUpsComponent } from './work-order-follow-ups.component';
import { WorkOrderMoreComponent } from './work-order-more.component';
import { WorkOrderOutcomeComponent } from './work-order-outcome.component';
import { WorkOrderRules } from './work-order-rules';
import { WorkOrderSparePartsComponent } from './work-order-spare-parts.component';
import { WorkOrderSteps } from './work-order-steps';
import { WorkOrderStore } from './work-order-store';
import { WorkOrderSummaryComponent } from './work-order-summary.component';
import { WorkOrderValidationComponent } from './work-order-validation.component';

type Tab = 'tasks' | 'sp' | 'employees';
/**
 * The version stands beside the data here; load moves it inside, because the template and the
 * sections know just the data.
 */
interface WorkOrderReply {
  data: WorkOrderData;
  apiVersion: number;
}

/** A work order as it is carried out, with or without a network. */
@Component({
  selector: 'app-work-order-execute',
  imports: [
    UI,
    IonFooter,
    OutsourceWorkflowComponent,
    SavedFieldsComponent,
    SignaturePadComponent,
    SyncBarComponent,
    WorkOrderEmployeesComponent,
    WorkOrderFeedbackComponent,
    WorkOrderFollowUpsComponent,
    WorkOrderMoreComponent,
    WorkOrderOutcomeComponent,
    WorkOrderSparePartsComponent,
    WorkOrderSummaryComponent,
    WorkOrderTasksComponent,
    WorkOrderValidationComponent,
  ],
  providers: [WorkOrderStore, WorkOrderSteps],
  styles: `
    ion-footer ion-button {
      flex: auto;
    }
    ion-segment {
      margin: 0 var(--orb-4) var(--orb-2);
    }
  `,
  template: `
    <app-header [heading]="('WORK_ORDERS_SHORT' | translate) + ' ' + id">
      @if (item) {
        @if (userService.getUserRight(rights.workOrders) === 2 && canWrite) {
          <ion-button [attr.aria-label]="'WO_P.UPDATE' | translate" (click)="steps.edit()">
            <ion-icon slot="icon-only" name="create-outline" />
          </ion-button>
        }
        @if (settings.prints) {
          <ion-button [attr.aria-label]="'PRINT' | translate" (click)="print()">
            <ion-icon slot="icon-only" name="print-outline" />
          </ion-button>
        }
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @let data = store.data;
        @let wo = data.item;
        <app-work-order-summary />
        @if (wo.type_code === 'OUT') {
          <app-outsource-workflow />
        }
        @if (settings.permitsShown || data.permits.length) {
          <app-lines heading="WORK_PERMITS" [rows]="data.permits" [(section)]="section" (open)="openPermit($event.permit_id)">
            <ng-template [rowOf]="data.permits" let-row>
              <ion-label class="ion-text-wrap">{{ row.permit_id }} {{ row.permit_wp_name }}</ion-label>
              <app-badge-status slot="end" type="wo_permit" [status]="row.permit_status" />
            </ng-template>
          </app-lines>
        }
        <app-work-order-follow-ups />

        <app-attachments
          kind="wo"
          [item_id]="wo.wo_id"
          [attachments]="data.attachments"
          [readonly]="!canWrite"
          [showGetPictureBtn]="settings.album"
          [page]="this"
        >
          @if (data.apiVersion > 1 && data.attachments.length) {
            <ion-button slot="end" fill="clear" (click)="openBrowseAttachmentModal()">{{ 'ALL' | translate }}</ion-button>
          }
        </app-attachments>
        <app-wo-feedback [canWrite]="canWrite" />

        <ion-segment [scrollable]="true" [value]="tab" (ionChange)="tab_displayed = $any($event.detail.value)">
          @for (segment of segments; track segment.value) {
            <ion-segment-button [value]="segment.value">
              <ion-label
                >{{ segment.label | translate }} <span class="orb-count">{{ segment.count }}</span></ion-label
              >
            </ion-segment-button>
          }
        </ion-segment>
        <app-work-order-tasks [hidden]="tab !== 'tasks'" />
        <app-wo-spare-parts [hidden]="tab !== 'sp'" [itemEditable]="canWrite" />
        <app-wo-employees
          [hidden]="tab !== 'employees'"
          [itemEditable]="canWrite"
          [canMultiSelect]="data.apiVersion > 1"
          [canAllocateEmploy]="steps.isGranted(settings.steps.plan)"
          [canDelete]="steps.isGranted(settings.steps.plan)"
          [page_id]="wo.ur ?? rights.workOrders"
          (startWorkOrder)="steps.offerStart()"
        />

        @if (wo.type_type === 'CORR') {
          <ion-accordion-group class="orb-card" [value]="section" (ionChange)="fold($event)">
            <ion-accordion value="FAILURE_ANALYSIS">
              <ion-item slot="header"
                ><ion-label>{{ 'FAILURE_ANALYSIS' | translate }}</ion-label></ion-item
              >
              <app-saved-fields slot="content" [fields]="failureFields.analysis" />
            </ion-accordion>
          </ion-accordion-group>
        }
        <app-work-order-more />

        @if (steps.mustBeSigned) {
          <app-signature-pad
            heading="ACCEPTED_BY"
            saveText="WO_P.FINISH"
            [signatureData]="data.acceptance"
            [showActionBtn]="steps.mayAccept"
            (saveSignature)="steps.accept($event.data_URI)"
          />
        }
        <app-wo-outcome />
        <app-work-order-validation />
        <div class="orb-actions"><app-steps [page]="this" [steps]="steps.dismissals" /></div>
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions">
        @if (!isFinished(store.data.item) && canWrite) {
          <ion-button color="success" [disabled]="!rules.mayStart(store.data)" (click)="steps.start()">
            {{ 'START' | translate }}
          </ion-button>
          @if (settings.mayPause) {
            <ion-button color="danger" fill="outline" [disabled]="!rules.mayPause(store.data)" (click)="steps.hold()">
              {{ 'HOLD' | translate }}
            </ion-button>
          }
          @if (!steps.mustBeSigned) {
            <ion-button (click)="steps.finish()">{{ 'WO_P.FINISH' | translate }}</ion-button>
          }
        }
        @if (rules.mayConfirm(store.data)) {
          @if (settings.evaluation !== 0) {
            <ion-button color="warning" [disabled]="!steps.mayRate" (click)="steps.evaluate()">
              {{ 'WO_P.PERSONNEL_EVALUATION' | translate }}
            </ion-button>
          }
          <ion-button color="success" [disabled]="settings.evaluation === 2 && !store.data.item.is_evaluated" (click)="steps.confirm()">
            {{ 'WO_P.CONFIRM_WORK_ORDER' | translate }}
          </ion-button>
        }
      </ion-footer>
    }
    <app-sync-bar (synced)="reloadIfStale()" />
  `,
})
export default class WorkOrderExecutePage extends RecordPage<WorkOrderData> {
  private printService = inject(PrintService);
  private router = inject(Router);
  private sync = inject(SyncWorkorderService);
  private woService = inject(WorkOrderService);
  /**
   * Repeated as a member, like isFinished below, since a template reaches nothing but members of
   * its class.
   */
  readonly rights = rights;
  isFinished = isFinished;
  failureFields = inject(FailureFields);
  /**
   * In the footer mayStart and mayPause merely disable their buttons, while mayConfirm decides
   * whether evaluation and confirmation appear at all.
   */
  rules = inject(WorkOrderRules);
  /**
   * For the footer, an evaluation of 0 hides the rating button, and 2 keeps confirming disabled
   * until the item is evaluated. With other values rating is offered, but confirming doesn't wait
   * for it.
   */
  settings = inject(WorkOrderSettings);
  /**
   * Where mustBeSigned holds, the footer has no finish button: the signature pad takes its place
   * and ends in accept instead of finish.
   */
  steps = inject(WorkOrderSteps);
  /**
   * Provided by this component, as the steps are: each page has its own, and two open work orders
   * don't share data.
   */
  store = inject(WorkOrderStore);
  @Input() id = '';

  /** The segment that the user has chosen. */
  tab_displayed?: Tab;
  /** The foldable group that is open. */
  section = '';

  /**
   * The field initialisers have run by now, so the store exists; the sections in the template are
   * not created yet, so they find the page set. While the store and the steps are being
   * constructed, though, it is still missing.
   */
  constructor() {
    super();
    this.store.page = this;
  }
  /**
   * Levels above 0 may look, and level 2 also gives hasRight. Somebody with level 1 therefore gets
   * the page loaded but without that right.
   */
  private get mayRead(): boolean {
    return levelOnWork(this.userService) > 0;
  }
  override get hasRight(): boolean {
    return levelOnWork(this.userService) === 2;
  }
  /** Whoever comes back to a copy sees what the server says by now, if it answers. */
  override get isStale(): boolean {
    return super.isStale || !!this.item?.isCopy;
  }
  /**
   * The page's item is the whole reading and the work order is the item inside it, hence the
   * unpacking here and this.item.item in load.
   */
  protected override isLocked({ item }: WorkOrderData): boolean {
    return isClosed(item);
  }
  override async ionViewWillEnter() {
    // Without an id or the right to read nothing is requested; in the second case ionViewDidEnter
    // leaves the page.
    if (!this.id || !this.mayRead) return;
    await super.ionViewWillEnter();
    // A copy counts as stale, so this asks the server once more. By now an item is shown, so load
    // no longer sets its short timeout, and a failure can't fall back to the copy again.
    if (this.item?.isCopy) await this.reloadIfStale(); // a slow line may answer yet
  }
  ionViewDidEnter() {
    if (!this.mayRead) this.leave();
  }

  /** Without an answer the page keeps what it shows; if that is nothing yet, the copy on the phone will do. */
  protected async load(options?: CallOptions) {
    // The count of writes before the reading sets out, to be compared with the count after it. If
    // it was 4 and is 5 when the answer arrives, the answer may be older than that write.
    const { writes } = this.api;
    // On a copy nobody can sign. Where the requester has to, a slow line gets its time before a step.
    if (this.item?.isCopy && this.rules.mustBeAccepted(this.item.item)) options = {};
    else if (!this.item && this.api.isSilent && this.sync.copies.has(this.id)) options = { timeout: PATIENCE };
    try {
      // The caller's options apply unless one of the cases above replaced them: empty ones for a
      // copy that the requester must accept, or a timeout of PATIENCE when nothing is shown yet,
      // the line is silent and a copy is at hand.
      const read = (await this.woService.read(this.id, undefined, options)) as unknown as WorkOrderReply;
      const isNewest = writes === this.api.writes;
      // An answer overtaken by a write is still shown, but doesn't replace the copy. The copy is
      // renewed before withWaiting is called, so it gets the reply as it came. A failure to store
      // it must not spoil a reading that succeeded, so it is swallowed.
      if (isNewest) await this.sync.copies.renew(read).catch(() => {}); // on a full phone the older one stays
      const { data, apiVersion } = await this.sync.withWaiting(read);
      // No isCopy is set here: the first answer from the server ends the state of a copy, and with
      // it the extra reloads.
      return { item: { ...data, workflow: prepared(data.workflow), apiVersion } };
    } catch (e) {
      // Three things must come together: no answer, nothing on the page, and a copy on the phone.
      // An answer that refuses is thrown on even if there is a copy, and so is a failed reload of
      // a page that already shows something.
      const copy = (e as HttpErrorInfo).noAnswer && !this.item && (await this.sync.copies.read(this.id));
      if (!copy) throw e;
      this.dialogCtrl.presentToast('PATROL.WORK_ORDER_LOADED_OFFLINE');
      const { data, apiVersion } = copy as unknown as WorkOrderReply;
      // The mark makes isStale true, so that returning to the page tries the server again.
      return { item: { ...data, apiVersion, isCopy: true } };
    }
  }
  protected override renew(data: WorkOrderData) {
    // Comes before the base class takes over, so that whatever reacts to the new reading finds it
    // in the store. The other way round the sections could be drawn from the previous data, or
    // from none.
    this.store.data = data;
    super.renew(data);
  }
  /** Nothing is edited in the reading itself: what is typed stands in the sections, which keep it. */
  protected override edits() {
    return {};
  }
  /**
   * The forms register with the store and not with the page, so the base class has to look for
   * them there.
   */
  override get savingForms() {
    return this.store.forms;
  }

  /**
   * Tasks are counted over all groups: two assets with 3 and 2 rows give 5. With no rows the
   * segment remains for planned work, showing 0, and is dropped for type CORR and the two codes
   * named here.
   */
  get segments() {
    const { tasks, sp, employees, item } = this.store.data;
    const count = tasks.flatMap(({ rows }) => rows).length;
    const isPlanned = item.type_type !== 'CORR' && !['MI', 'INC'].includes(item.type_code);
    return [
      ...(count || isPlanned ? [{ value: 'tasks', label: 'TASKS', count }] : []),
      { value: 'sp', label: 'SPARE_PARTS', count: sp.length },
      { value: 'employees', label: 'EMPLOYEES', count: employees.length },
    ];
  }
  /**
   * Until the user chooses, each reading decides: tasks if there are any groups, otherwise spare
   * parts. A choice outlasts reloads. The template merely hides the sections that aren't chosen,
   * so they keep their state when the user switches.
   */
  get tab(): Tab {
    return this.tab_displayed ?? (this.store.data.tasks.length ? 'tasks' : 'sp');
  }
  /** Changes of the fields inside come here as well. */
  fold({ target, currentTarget, detail }: Event & { detail: { value?: string } }) {
    // Folding the group up gives no value, which becomes an empty section. The permits list is
    // bound to the same field, so the two share what counts as open.
    if (target === currentTarget) this.section = detail.value ?? '';
  }

  openPermit(permit_id: unknown) {
    // The id is passed as a path segment of its own, so the router takes care of encoding it.
    return this.router.navigate(['/maintenance/permits', permit_id]);
  }
  openBrowseAttachmentModal() {
    return this.dialogCtrl.open(BrowseAttachmentsComponent, { wo_id: this.store.wo_id });
  }
  print() {
    return this.printService.print(url`print/work_order/${this.store.wo_id}?from=velto`);
  }
}
