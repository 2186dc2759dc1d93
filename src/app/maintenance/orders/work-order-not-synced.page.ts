import { Component, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { Refusal } from '../../core/failure';
import { TimeService } from '../../core/time.service';
import { QueuedWorkOrder, WorkOrderFeedback, WorkOrderSignature } from '../../services/offline/entries';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrderStatus } from '../../services/records/work-order';
import { Field } from '../../shared/form/form.component';
import { isReadable } from '../../shared/form/number';
import { SignaturePadComponent } from '../../shared/inputs/signature-pad.component';
import { SyncBarComponent } from '../../shared/offline/sync-bar.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { FailureFields } from '../execution/failure-fields';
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

type Lists = Required<Pick<QueuedWorkOrder, 'attachments' | 'wo_feedback'>>;
/** Files are known by their paths, feedback by all that it says. */
const nameOf = (row: object) => ('path' in row ? row.path : JSON.stringify(row));
/** A list as it is `now`, with what was added and removed here since it was as `before`. */
function joined<Row extends object>(now: Row[], before: Row[], mine: Row[]): Row[] {
  const [isThere, wasThere, isMine] = [now, before, mine].map((rows) => {
    const names = new Set(rows.map(nameOf));
    return (row: Row) => names.has(nameOf(row));
  });
  return [...now.filter((row) => isMine(row) || !wasThere(row)), ...mine.filter((row) => !wasThere(row) && !isThere(row))];
}

/** A work order that the server does not know yet. Whatever is done on it is stored at once, and sent with it. */
@Component({
  selector: 'app-work-order-not-synced',
  imports: [UI, SignaturePadComponent, SyncBarComponent, WorkOrderFeedbackComponent],
  styles: `
    ion-icon[slot='start'] {
      margin-inline-end: var(--orb-3);
    }
  `,
  template: `
    <app-header title="PATROL.WORK_ORDER_NOT_SYNCED" />
    <ion-content>
      @if (item) {
        @if (sync.numbered.get(item.timestamp); as sent) {
          <ion-item button class="orb-card" lines="none" [routerLink]="['/maintenance/work-order-execute', sent.id]">
            <ion-icon slot="start" name="cloud-done-outline" color="success" />
            {{ 'WORK_ORDER' | translate }} {{ sent.id }}
          </ion-item>
        }
        <h2 class="orb-heading">{{ item.wo_name }}</h2>
        <div class="orb-card"><app-form [fields]="header" [item]="item" [readonly]="!canWrite" (changed)="store()" /></div>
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
          page="wo"
          [about]="item.wo_name"
          [attachments]="item.attachments!"
          [readonly]="!canWrite"
          [showGetPictureBtn]="settings.album"
          (changed)="store()"
        />

        <app-work-order-feedback
          [entries]="feedback"
          [canWrite]="canWrite"
          [placeholder]="('ML_P.INPUTS' | translate) + ('FEEDBACK' | translate)"
          [(text)]="item.unsaveFeedback"
          (left)="store()"
          (save)="saveFeedback()"
        />

        <ion-accordion-group class="orb-card">
          @if (settings.analysis.includes(true)) {
            <ion-accordion value="failure">
              <ion-item slot="header"
                ><ion-label>{{ 'FAILURE_ANALYSIS' | translate }}</ion-label></ion-item
              >
              <app-form slot="content" [fields]="analysis" [item]="item" [readonly]="!canWrite" (changed)="store()" />
            </ion-accordion>
          }
          @if (losses(item).length) {
            <ion-accordion value="more">
              <ion-item slot="header"
                ><ion-label>{{ 'MORE' | translate }}</ion-label></ion-item
              >
              <app-form slot="content" [fields]="losses" [item]="item" [readonly]="!canWrite" (changed)="store()" />
            </ion-accordion>
          }
        </ion-accordion-group>

        @if (rules.mustBeAccepted(item)) {
          <app-signature-pad
            title="CONFIRMOR"
            [signatureData]="acceptance"
            [showActionBtn]="!(acceptance.found && status > 5)"
            (saveSignature)="accept($event.data_URI)"
          />
        }
      }
    </ion-content>
    <app-sync-bar (synced)="leaveIfGone()" />
  `,
})
export default class WorkOrderNotSyncedPage extends RecordPage<QueuedWorkOrder> {
  private basic = inject(BasicService);
  private actions = inject(WorkOrderActions);
  private failure = inject(FailureFields);
  private pickers = inject(Pickers);
  sync = inject(SyncWorkorderService);
  private time = inject(TimeService);
  rules = inject(WorkOrderRules);
  /** The timestamp that names the work order. */
  @Input() id?: string;

  settings = inject(WorkOrderSettings);
  private isUnsaved = false;
  /** Its lists as they are stored. */
  private known: Lists = { attachments: [], wo_feedback: [] };
  acceptance: WorkOrderSignature = { base64: '', found: false, time: '', uploader: '' };
  override get hasRight(): boolean {
    return levelOnWork(this.userService) === 2;
  }
  get status(): number {
    return this.item?.wo_status ?? 0;
  }
  get feedback(): WorkOrderFeedback[] {
    return this.item!.wo_feedback;
  }

  header: Field<QueuedWorkOrder>[] = [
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
  analysis = (item: QueuedWorkOrder) => this.failure.steps(item, 'wo_failure_mode_label');
  losses = (item: QueuedWorkOrder) => this.rules.lossFields(item);

  /** Once it is sent, what is done here follows it. */
  private get entry(): QueuedWorkOrder | undefined {
    const waiting = this.sync.queue.own('sync_new_wo').find(({ timestamp }) => timestamp === Number(this.id));
    return waiting ?? (this.sync.numbered.get(Number(this.id))?.known as QueuedWorkOrder | undefined);
  }
  /** Its user may have deleted it under "Details". */
  async leaveIfGone() {
    if (!this.entry) await this.leave();
  }
  /** A copy of the queued entry: entries themselves are never edited. */
  protected async load() {
    await this.sync.queue.ready;
    const { entry } = this;
    if (!entry) throw new Refusal('DIALOG.NOT_FOUND');
    const { acceptance, attachments = [], wo_feedback } = entry;
    if (acceptance) this.acceptance = acceptance;
    const item = {
      ...entry,
      attachments: await Promise.all(
        attachments.map((file) => this.item?.attachments?.find(({ path }) => path === file.path) ?? this.native.seen(file)),
      ),
      wo_feedback: Array.isArray(wo_feedback) ? [...wo_feedback] : [],
    };
    this.settleClass(item);
    return { item };
  }
  protected override take(item: QueuedWorkOrder) {
    super.take(item);
    this.known = { attachments: [...item.attachments!], wo_feedback: [...item.wo_feedback] };
  }
  /** Another tab may have added files and feedback, too. */
  protected override renew(item: QueuedWorkOrder, sections = {}, typed = this.edits()) {
    const { attachments, wo_feedback } = this.known;
    if (typed.attachments) typed.attachments = joined(item.attachments!, attachments, typed.attachments);
    if (typed.wo_feedback) typed.wo_feedback = joined(item.wo_feedback, wo_feedback, typed.wo_feedback);
    super.renew(item, sections, typed);
  }
  /** Everything is stored at once, unless the phone couldn't. */
  override isFormDirty(): boolean {
    return this.isUnsaved || !isReadable(this.item);
  }

  private settleClass(item: QueuedWorkOrder) {
    const { types } = this.basic.basic_data;
    for (const group of Object.keys(types) as Class[]) {
      const type = types[group].find(({ id }) => id === item.wo_type_id);
      if (type) Object.assign(item, { type_type: group.toUpperCase(), type_code: type.code });
    }
  }
  /** What was changed here is laid over the entry as it is now: another tab may have changed it. */
  async store(): Promise<void> {
    this.isUnsaved = true;
    await this.sync.queue.alone(async () => {
      await this.reload();
      await this.sync.updateItemSyncNewWo(Object.assign({}, this.item!, { unreadable: undefined }));
      await this.reload(); // from here on that counts as stored
    });
    this.isUnsaved = false;
  }

  async changeWoStatus(status: WorkOrderStatus) {
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', questions[status] ?? `NA# ${status}`, 'OK', 'CANCEL'))) return;
    this.setStatus(status);
    await this.store();
  }
  private setStatus(status: WorkOrderStatus) {
    const item = this.item!;
    const now = this.time.now();
    item.wo_status = status;
    if (status === 5) item[item.wo_start_time ? 'wo_last_start_time' : 'wo_start_time'] = now;
    if (status === 6) item.wo_finish_time = now;
  }
  async hold() {
    if (!this.settings.pauseHasReason) return this.changeWoStatus(4);
    const status = await this.actions.pauseReason();
    if (status) await this.changeWoStatus(status);
  }

  async saveFeedback() {
    const item = this.item!;
    const said: WorkOrderFeedback = {
      wo_id: item.timestamp,
      feedback: item.unsaveFeedback,
      feedback_saved_by: this.userService.getEmployee(),
      feedback_saved_time: this.time.now(),
    };
    Object.assign(item, { wo_feedback: [...this.feedback, said], unsaveFeedback: '' });
    await this.store().catch((e) => {
      const wo_feedback = this.feedback.filter((entry) => nameOf(entry) !== nameOf(said));
      Object.assign(this.item!, { wo_feedback, unsaveFeedback: said.feedback }); // it can be saved again
      throw e;
    });
  }

  /** The requester signs that the work is done: that finishes it. */
  async accept(base64: string) {
    const item = this.item!;
    const refusal = this.rules.finishObstacles({ item, wo_feedback: this.feedback })[0]?.message;
    if (refusal) {
      if (refusal !== 'WO_P.DIALOG.WO_NOT_STARTED_WANT_START') return void this.dialogCtrl.stdAlert('ALERT', refusal, 'OK');
      if (await this.dialogCtrl.stdConfirm('ALERT', refusal, 'OK', 'CANCEL')) await this.changeWoStatus(5);
      return;
    }
    this.setStatus(6);
    this.acceptance = { base64, found: true, uploader: this.userService.getEmployee(), time: this.time.now() };
    Object.assign(item, { acceptance: this.acceptance, authorisationImage: base64 });
    await this.store();
    const message = { message: 'WO_P.DIALOG.WO_IS_ALREADY_FINISHED', option: { wo_id: item.wo_name } };
    await (await this.dialogCtrl.stdAlertParam('DIALOG.SUCCESS', message, 'OK')).onDidDismiss();
    await this.dialogCtrl.pop('/maintenance/work-order-list');
  }
}
