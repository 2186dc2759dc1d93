import { Component, ElementRef, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { BasicService } from '../../core/basic.service';
import { Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';
import { DRAFT, WorkOrderFeedback, WorkOrderSignature } from '../../services/offline/entries';
import { Change, SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrder, WorkOrderStatus } from '../../services/records/work-order';
import { Field, FieldChange } from '../../shared/form/field';
import { SignaturePadComponent } from '../../shared/inputs/signature-pad.component';
import { SyncBarComponent } from '../../shared/offline/sync-bar.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { FailureFields } from '../execution/failure-fields';
import { storedValue } from '../execution/saved-fields.component';
import { WorkOrderActions } from '../execution/work-order-actions';
import { WorkOrderFeedbackComponent } from '../execution/work-order-feedback.component';
import { WorkOrderRules } from '../execution/work-order-rules';
import { levelOnWork } from '../rights';
import { WorkOrderSettings } from '../work-order-settings';

type Class = 'corr' | 'prev' | 'imp';
const questions: Partial<Record<WorkOrderStatus, string>> = {
  4: 'WO_P.DIALOG.SURE_ON_HOLD_WO',
  5: 'WO_P.DIALOG.SURE_START_WO',
  6: 'WO_P.DIALOG.SURE_FINISH_WO',
};
/** So long the page waits for its user before it gives way to another. */
const SOON = 500;
const unsigned: WorkOrderSignature = { base64: '', found: false, time: '', uploader: '' };

interface Sections {
  attachments: Attachment[];
  wo_feedback: WorkOrderFeedback[];
  acceptance: WorkOrderSignature;
}

/** A work order that the server does not know yet. What is done on it waits under its timestamp, until it has a number. */
@Component({
  selector: 'app-work-order-not-synced',
  imports: [UI, SignaturePadComponent, SyncBarComponent, WorkOrderFeedbackComponent],
  template: `
    <app-header title="PATROL.WORK_ORDER_NOT_SYNCED" />
    <ion-content>
      @if (item) {
        <h2 class="orb-heading">{{ item.wo_name }}</h2>
        <div class="orb-card"><app-form [fields]="header" [item]="item" [readonly]="!canWrite" (changed)="send($event)" /></div>
        <div class="orb-actions">
          <ion-button color="success" [disabled]="!canWrite || status > 4" (click)="changeWoStatus(5)">{{
            'START' | translate
          }}</ion-button>
          <ion-button
            [color]="settings.pauseHasReason ? undefined : 'danger'"
            [disabled]="!canWrite || (status > 3 && status !== 5)"
            (click)="hold()"
          >
            {{ 'HOLD' | translate }}
          </ion-button>
        </div>
        <app-attachments
          kind="wo"
          [item_id]="sync.queue.idNow(id)"
          [about]="item.wo_name"
          [attachments]="sections.attachments"
          [readonly]="!canWrite"
          [showGetPictureBtn]="settings.album"
        />

        <app-work-order-feedback
          [entries]="sections.wo_feedback"
          [canWrite]="canWrite"
          [placeholder]="('ML_P.INPUTS' | translate) + ('FEEDBACK' | translate)"
          [(text)]="text"
          (left)="keepDraft()"
          (save)="saveFeedback()"
        />

        <ion-accordion-group class="orb-card">
          @if (settings.analysis.includes(true)) {
            <ion-accordion value="failure">
              <ion-item slot="header"
                ><ion-label>{{ 'FAILURE_ANALYSIS' | translate }}</ion-label></ion-item
              >
              <app-form slot="content" [fields]="analysis" [item]="item" [readonly]="!canWrite" (changed)="send($event)" />
            </ion-accordion>
          }
          @if (losses(item).length) {
            <ion-accordion value="more">
              <ion-item slot="header"
                ><ion-label>{{ 'MORE' | translate }}</ion-label></ion-item
              >
              <app-form slot="content" [fields]="losses" [item]="item" [readonly]="!canWrite" (changed)="send($event)" />
            </ion-accordion>
          }
        </ion-accordion-group>

        @if (isSignedHere) {
          <app-signature-pad
            title="CONFIRMOR"
            [signatureData]="sections.acceptance"
            [showActionBtn]="!(sections.acceptance.found && status > 5)"
            (saveSignature)="accept($event.data_URI)"
          />
        }
      }
    </ion-content>
    <app-sync-bar (synced)="moveOn()" />
  `,
})
export default class WorkOrderNotSyncedPage extends RecordPage<WorkOrder, Sections> {
  private actions = inject(WorkOrderActions);
  private basic = inject(BasicService);
  private failure = inject(FailureFields);
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private pickers = inject(Pickers);
  private router = inject(Router);
  sync = inject(SyncWorkorderService);
  rules = inject(WorkOrderRules);
  settings = inject(WorkOrderSettings);
  /** The timestamp that names the work order. */
  @Input() id: Id = '';

  /** A feedback while it is typed, … */
  text = '';
  /** … and as the phone keeps it. */
  private draft = '';
  private isKeeping = false;
  private nextTry?: ReturnType<typeof setTimeout>;

  override get hasRight(): boolean {
    return levelOnWork(this.userService) === 2;
  }
  get status(): number {
    return this.item?.wo_status ?? 0;
  }
  /** Nothing else finishes it here, also where nobody has to accept it. */
  get isSignedHere(): boolean {
    return this.item!.type_type === 'CORR' || this.settings.acceptedTypes.join() !== '0';
  }

  header: Field<WorkOrder>[] = [
    { key: 'asset', label: 'ASSET', readonly: true },
    { key: 'type', id: 'wo_type_id', label: 'MR_P.TYPE', pick: () => this.pickers.type(), after: (item) => this.settleClass(item) },
    { key: 'priority', id: 'wo_priority_id', label: 'MR_P.PRIORITY', pick: this.pickers.priority },
    { key: 'responsible', label: 'RESPONSIBLE', readonly: true },
    { key: 'wo_failure_time', label: 'MR_P.FAILURE_TIME', kind: 'date-time' },
    { key: 'wo_schedule_time', label: 'WO_P.SCHEDULE_TIME', kind: 'date-time' },
    { key: 'wo_target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time' },
    this.failure.impact('MR_P.FAILURE_IMPACT_ON_EQUIPMENT_FUNCTION'),
    { key: 'wo_description', label: 'DESCRIPTION', kind: 'area' },
  ];
  analysis = (item: WorkOrder) => this.failure.steps(item, 'wo_failure_mode_label');
  losses = (item: WorkOrder) => this.rules.lossFields(item);
  protected override get forms() {
    return [this.header, this.analysis, this.losses];
  }
  private settleClass(item: WorkOrder) {
    const { types } = this.basic.basic_data;
    for (const group of Object.keys(types) as Class[]) {
      const type = types[group].find(({ id }) => id === item.wo_type_id);
      if (type) Object.assign(item, { type_type: group.toUpperCase(), type_code: type.code });
    }
  }

  override async ionViewWillEnter() {
    this.inView = true;
    if (!(await this.moveOn())) await super.ionViewWillEnter();
  }
  protected async load() {
    const details = await this.sync.newWorkOrder(this.id);
    if (!details) throw new Refusal('DIALOG.NOT_FOUND');
    if (this.sync.queue.numberOf(this.id)) this.moveOnSoon(); // another tab may have sent it
    const { item, wo_feedback, acceptance = unsigned } = details.data;
    this.settleClass(item);
    if (!this.item) this.text = this.draft = item[DRAFT];
    return { item: { ...item, [DRAFT]: '' }, wo_feedback, acceptance, attachments: this.sections.attachments ?? [] };
  }
  /**
   * Once it has a number it is a work order like any other: its page takes the place of this one, as soon as its user isn't in the
   * middle of something. One that was deleted is left.
   */
  async moveOn(): Promise<boolean> {
    await this.sync.queue.ready.catch(() => {}); // then it can't be shown either
    const number = this.sync.queue.numberOf(this.id);
    if (!number) {
      if (this.item && !(await this.sync.newWorkOrder(this.id))) await this.leave();
      return false;
    }
    if (!this.inView) return false; // he has left meanwhile
    if (this.item && (this.isInUse || this.isLeft)) {
      this.moveOnSoon();
      return false;
    }
    return this.router.navigate(['/maintenance/work-order-execute', number], { replaceUrl: true });
  }
  private moveOnSoon() {
    clearTimeout(this.nextTry);
    this.nextTry = setTimeout(() => this.inView && this.moveOn(), SOON);
  }
  /** Something is entered here, asked above the page, or on its way: a reading that crosses it wouldn't know it. */
  private get isInUse(): boolean {
    const isAsked = !!document.querySelector('ion-alert, ion-action-sheet, ion-modal');
    return isAsked || this.isKeeping || this.sync.isSending || this.dialogCtrl.isPageDirty(this.host);
  }
  /** Its user is on his way to another page. */
  private get isLeft(): boolean {
    const way = this.router.currentNavigation();
    return !!way && !String(way.extractedUrl).includes(String(this.id));
  }
  override isFormDirty(): boolean {
    return super.isFormDirty() || this.text !== this.draft;
  }

  /** Stores what is done on it, and shows it then: on a full phone nothing looks as if it were done. */
  private async keep(...changes: Change[]): Promise<void> {
    this.isKeeping = true;
    try {
      await this.store(...changes);
      await this.reload();
    } finally {
      this.isKeeping = false;
    }
  }
  private async store(...changes: Change[]): Promise<void> {
    const on = (await this.sync.newWorkOrder(this.id))?.data;
    await this.sync.keep(changes.map((change) => ({ ...change, on })));
  }
  private run(call: () => Promise<unknown>): Promise<boolean> {
    return this.dialogCtrl.run(call, { overlay: false });
  }
  send(change: FieldChange) {
    const { fieldName: field, fieldValue, fields } = change;
    const { type_code, type_type } = this.item!;
    const shown = Object.fromEntries(fields.map((name) => [name, this.item![name as keyof WorkOrder]]));
    const value = storedValue(field, fieldValue);
    const says = this.texts.of(this.formRows, this.item!, [field], true).join();
    const store = () => this.store({ kind: 'field', wo_id: this.id, field, value, shown: { ...shown, type_code, type_type }, says });
    return this.patch(change, store);
  }

  changeWoStatus(status: WorkOrderStatus) {
    const confirm = questions[status] ?? `NA# ${status}`;
    return this.dialogCtrl.run(() => this.keep({ kind: 'status', wo_id: this.id, status }), { confirm });
  }
  async hold() {
    const status = this.settings.pauseHasReason ? await this.actions.pauseReason() : 4;
    if (status) await this.changeWoStatus(status);
  }

  /** What is typed, and not saved, survives the app's end. */
  async keepDraft() {
    const { text } = this;
    if (text !== this.draft && (await this.run(() => this.sync.keepDraft(this.id, text)))) this.draft = text;
  }
  async saveFeedback() {
    const { text } = this;
    if (!(await this.run(() => this.keep({ kind: 'feedback', wo_id: this.id, text })))) return;
    this.text = this.text.replace(text, ''); // he may be typing the next one
    await this.keepDraft();
  }

  /** The requester signs that the work is done: that finishes it. */
  async accept(data_URI: string) {
    const item = this.item!;
    const refusal = this.rules.finishObstacles({ item, wo_feedback: this.sections.wo_feedback })[0]?.message;
    if (refusal) {
      if (refusal !== 'WO_P.DIALOG.WO_NOT_STARTED_WANT_START') return void this.dialogCtrl.stdAlert('ALERT', refusal, 'OK');
      if (await this.dialogCtrl.stdConfirm('ALERT', refusal, 'OK', 'CANCEL')) await this.changeWoStatus(5);
      return;
    }
    const { id: wo_id } = this;
    const signature: Change = { kind: 'signature', wo_id, data_URI, asset_id: item.wo_asset_id };
    if (!(await this.dialogCtrl.run(() => this.keep({ kind: 'status', wo_id, status: 6 }, signature)))) return;
    const message = { message: 'WO_P.DIALOG.WO_IS_ALREADY_FINISHED', option: { wo_id: item.wo_name } };
    await (await this.dialogCtrl.stdAlertParam('DIALOG.SUCCESS', message, 'OK')).onDidDismiss();
    await this.dialogCtrl.pop('/maintenance/work-order-list');
  }
}
