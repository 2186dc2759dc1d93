/*
 * Shows a work order that exists only on the phone and lets the user fill it in, start or hold it,
 * add feedback and finish it with a signature. Whatever is done becomes a `Change` under the
 * timestamp `id` and goes to `sync.keep()`; the page then reads the stored work order again. Once
 * the queue knows a number for that timestamp, `moveOn()` replaces the page with the ordinary one.
 * This is tried on entering, after a sync and after each `keep()`, and it is put off while the
 * page is in use.
 */
import { Component, ElementRef, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { BasicService } from '../../core/basic.service';
import { Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';
import { Change, SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrder, WorkOrderFeedback, WorkOrderSignature, WorkOrderStatus } from '../../services/records/work-order';
import { Field, FieldChange } from '../../shared/form/field';
import { SignaturePadComponent } from '../../shared/inputs/signature-pad.component';
import { SyncBarComponent } from '../../shared/offline/sync-bar.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { FailureFields } from '../execution/failure-fields';
import { FeedbackComponent } from '../execution/feedback.component';
import { storedValue } from '../execution/saved-fields.component';
import { WorkOrderActions } from '../execution/work-order-actions';
import { hasStarted, isFinished } from '../execution/work-order-data';
import { NOT_STARTED, WorkOrderRules } from '../execution/work-order-rules';
import { levelOnWork } from '../rights';
import { WorkOrderSettings } from '../work-order-settings';

type Class = 'corr' | 'prev' | 'imp';
const questions: Partial<Record<WorkOrderStatus, string>> = {
  [WorkOrderStatus.onHold]: 'WO_P.DIALOG.SURE_ON_HOLD_WO',
  [WorkOrderStatus.onGoing]: 'WO_P.DIALOG.SURE_START_WO',
  [WorkOrderStatus.finished]: 'WO_P.DIALOG.SURE_FINISH_WO',
};
/**
 * Stands in when nothing has been signed yet; `found: false` keeps the button of the signature pad
 * visible. The one object serves every such work order, so it must not be changed in place.
 */
const unsigned: WorkOrderSignature = { base64: '', found: false, time: '', uploader: '' };

interface Sections {
  attachments: Attachment[];
  wo_feedback: WorkOrderFeedback[];
  acceptance: WorkOrderSignature;
}

/** A work order that the server does not know yet. What is done on it waits under its timestamp, until it has a number. */
@Component({
  selector: 'app-work-order-not-synced',
  imports: [UI, FeedbackComponent, SignaturePadComponent, SyncBarComponent],
  template: `
    <app-header heading="PATROL.WORK_ORDER_NOT_SYNCED" />
    <ion-content>
      @if (item) {
        <h2 class="orb-heading">{{ item.wo_name }}</h2>
        <div class="orb-card"><app-form [fields]="header" [item]="item" [readonly]="!canWrite" (changed)="send($event)" /></div>
        <div class="orb-actions">
          <ion-button color="success" [disabled]="!canWrite || hasStarted(item)" (click)="changeWoStatus(Status.onGoing)">{{
            'START' | translate
          }}</ion-button>
          @if (settings.mayPause) {
            <ion-button
              [color]="settings.pauseHasReason ? undefined : 'danger'"
              [disabled]="!canWrite || item.wo_status === Status.onHold || isFinished(item)"
              (click)="hold()"
            >
              {{ 'HOLD' | translate }}
            </ion-button>
          }
        </div>
        <app-attachments
          kind="wo"
          [item_id]="sync.queue.idNow(id)"
          [about]="item.wo_name"
          [attachments]="sections.attachments"
          [readonly]="!canWrite"
          [showGetPictureBtn]="settings.album"
        />

        <app-feedback
          [entries]="sections.wo_feedback"
          [canWrite]="canWrite"
          [placeholder]="('ML_P.INPUTS' | translate) + ('FEEDBACK' | translate)"
          [(text)]="text"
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
            heading="CONFIRMOR"
            [signatureData]="sections.acceptance"
            [showActionBtn]="!(sections.acceptance.found && isFinished(item))"
            (saveSignature)="accept($event.data_URI)"
          />
        }
      }
    </ion-content>
    <app-sync-bar (synced)="onSynced()" />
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
  hasStarted = hasStarted;
  isFinished = isFinished;
  readonly Status = WorkOrderStatus;
  /** The timestamp that names the work order. */
  @Input() id: Id = '';

  /** A feedback while it is typed. */
  text = '';

  override get hasRight(): boolean {
    // Only level 2 gives the right; any other level leaves it false.
    return levelOnWork(this.userService) === 2;
  }
  /** Here only the signature finishes the work, also where nobody has to accept it. */
  get isSignedHere(): boolean {
    // Corrective work is signed here whatever the settings say. For the rest the joined list is
    // compared: `[0]` gives "0" and hides the pad, while `[0, 2]` gives "0,2" and shows it, as
    // does an empty list, which gives "".
    return this.item!.type_type === 'CORR' || this.settings.acceptedTypes.join() !== '0';
  }

  /**
   * Built once while the page is constructed. `this.pickers.priority` and `this.failure.impact()`
   * are read right then, so the injected fields have to stay above this one.
   */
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
  /**
   * A function and not a fixed list, because the steps depend on the item as it is at the time;
   * the same goes for `losses`.
   */
  analysis = (item: WorkOrder) => this.failure.steps(item, 'wo_failure_mode_label');
  losses = (item: WorkOrder) => this.rules.lossFields(item);
  /**
   * Derives class and code from the type id: if `wo_type_id` is found among `types.prev`, the item
   * gets `type_type` "PREV" and the code of that type. It runs on loading and again after another
   * type is picked. An id that is in no group leaves both values as they were.
   */
  private settleClass(item: WorkOrder) {
    const { types } = this.basic.basic_data;
    for (const group of Object.keys(types) as Class[]) {
      const type = types[group].find(({ id }) => id === item.wo_type_id);
      if (type) Object.assign(item, { type_type: group.toUpperCase(), type_code: type.code });
    }
  }

  override async ionViewWillEnter() {
    // Has to be set before `moveOn()`, which refuses to navigate while the page is not in view.
    // The usual loading follows only if the page stays.
    this.inView = true;
    if (!(await this.moveOn())) await super.ionViewWillEnter();
  }
  protected async load() {
    const details = await this.sync.newWorkOrder(this.id);
    if (!details) throw new Refusal('DIALOG.NOT_FOUND');
    const { item, wo_feedback, acceptance = unsigned } = details.data;
    // `isSignedHere` and `send()` rely on `type_type` and `type_code`, so both are settled before
    // the item is shown.
    this.settleClass(item);
    // The attachments are not taken from the stored details: a reload carries over the list that
    // the page already holds, and the first load starts with an empty one.
    return { item, wo_feedback, acceptance, attachments: this.sections.attachments ?? [] };
  }
  /** Once it has a number it is a work order like any other: its page takes the place of this one, unless something is typed here. */
  async moveOn(): Promise<boolean> {
    const { queue } = this.sync;
    await queue.ready.catch(() => {}); // then it can't be shown either
    const number = queue.numberOf(this.id);
    // Without a number the work order must still be among the new ones. If it is neither, the page
    // has nothing left to show and is left; before the first load, `load()` reports that case
    // instead.
    if (!number && this.item && !(await this.sync.newWorkOrder(this.id))) await this.leave(); // it was deleted
    // Counts only once an item is shown. On the first entry the navigation that leads here may
    // still be running, and it must not keep the page from moving on.
    const isInUse = this.item && (this.dialogCtrl.isPageDirty(this.host) || this.router.currentNavigation());
    if (!number || !this.inView || isInUse) return false;
    // `replaceUrl` takes this page out of the history, so that going back doesn't return to a
    // timestamp that has become a number.
    return this.router.navigate(['/maintenance/work-order-execute', number], { replaceUrl: true });
  }
  /** A dialog or a question that lies over the page would go with it: then it stays, until something else is done here. */
  async onSynced() {
    // `closest` begins with the page's own element and climbs from there, so the mark counts on
    // the page itself as well as on anything around it.
    const isCovered = !!this.host.closest('[aria-hidden=true]');
    if (!isCovered) await this.moveOn();
  }
  override isFormDirty(): boolean {
    // Feedback that is typed but not saved is no field of the form, so it has to be added here to
    // count as unsaved input.
    return super.isFormDirty() || !!this.text;
  }

  /** Stores what is done on it, and shows it then: on a full phone nothing looks as if it were done. */
  private async keep(...changes: Change[]): Promise<void> {
    // Everything below depends on this: if storing fails, the typed text stays and the page goes
    // on showing the old state.
    await this.sync.keep(changes);
    // Cleared before `moveOn()`, because text that is left here counts as unsaved input.
    if (changes.some(({ kind }) => kind === 'feedback')) this.text = '';
    if (!this.sync.queue.numberOf(this.id)) return this.reload();
    const isLeft = await this.moveOn();
    // The number may arrive while the page is open and can't be left. Then the changes are laid
    // over the item in memory instead of reading the new work order from the store again.
    if (!isLeft) this.receive(this.sync.withChanges({ data: { item: this.item! } }, changes).data.item);
  }
  send(change: FieldChange) {
    const { fieldName: field, fieldValue, fields } = change;
    const { type_code, type_type } = this.item!;
    // Takes from the item what the user sees for each field concerned, so with `fields` of `type`
    // and `wo_type_id` both values go along. Class and code are added below, as they follow from
    // the type and needn't be among the fields.
    const shown = Object.fromEntries(fields.map((name) => [name, this.item![name as keyof WorkOrder]]));
    const value = storedValue(field, fieldValue);
    // All three forms send their changes here, so the rows of all three are needed to find the
    // text of the field.
    const rows = [...this.header, ...this.analysis(this.item!), ...this.losses(this.item!)];
    const says = this.texts.of(rows, this.item!, [field]).join();
    const entry: Change = { kind: 'field', wo_id: this.id, field, value, shown: { ...shown, type_code, type_type }, says };
    return this.patch(change, () => this.sync.keep([entry]));
  }

  changeWoStatus(status: WorkOrderStatus) {
    // A status without a question of its own, as a pause reason may be, is asked about with its
    // bare code behind "NA#".
    const confirm = questions[status] ?? `NA# ${status}`;
    return this.dialogCtrl.run(() => this.keep({ kind: 'status', wo_id: this.id, status }), { confirm });
  }
  async hold() {
    const status = this.settings.pauseHasReason ? await this.actions.pauseReason() : WorkOrderStatus.onHold;
    // No status, as when no reason was chosen, means that nothing is changed. Otherwise the usual
    // question still follows.
    if (status) await this.changeWoStatus(status);
  }

  saveFeedback() {
    // There is no question beforehand. `keep()` empties the text only after it has been stored, so
    // a failure loses nothing that was typed.
    return this.dialogCtrl.run(() => this.keep({ kind: 'feedback', wo_id: this.id, text: this.text }));
  }

  /** The requester signs that the work is done: that finishes it. */
  async accept(data_URI: string) {
    const item = this.item!;
    // Work that hasn't started can't be finished. The user may start it from here, but the
    // signature just drawn is not kept, and `accept()` has to be called again with a new one.
    if (!hasStarted(item)) {
      if (await this.dialogCtrl.ask(NOT_STARTED)) await this.changeWoStatus(WorkOrderStatus.onGoing);
      return;
    }
    // Only the first obstacle is shown; with an empty list `obstacle` is undefined and the work
    // goes on to be finished.
    const [obstacle] = this.rules.finishObstacles({ item, wo_feedback: this.sections.wo_feedback });
    if (obstacle) return void this.dialogCtrl.stdAlert('ALERT', obstacle.message, 'OK');
    const { id: wo_id } = this;
    const signature: Change = { kind: 'signature', wo_id, data_URI, asset_id: item.wo_asset_id };
    // Status and signature go into one call of `keep()`, the status first, so they are handed to
    // the store together. If `run` gives nothing truthy, there is no message of success and the
    // page stays.
    if (!(await this.dialogCtrl.run(() => this.keep({ kind: 'status', wo_id, status: WorkOrderStatus.finished }, signature)))) return;
    // There is no number to show yet, so the name fills the place of `wo_id` in the message. It
    // comes from the item taken at the start, since `keep()` may have replaced `this.item`.
    const message = { message: 'WO_P.DIALOG.WO_IS_ALREADY_FINISHED', option: { wo_id: item.wo_name } };
    // Waits until the message is closed, because leaving the page earlier would pull it away from
    // under the alert.
    await (await this.dialogCtrl.stdAlertParam('DIALOG.SUCCESS', message, 'OK')).onDidDismiss();
    await this.dialogCtrl.pop('/maintenance/work-order-list');
  }
}
