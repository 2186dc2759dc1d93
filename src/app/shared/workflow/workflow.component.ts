import { Component, Input, QueryList, ViewChildren, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { RecordPage } from '../page/record-page';
import { UI } from '../ui';
import { ModalElectronicSignatureComponent } from './electronic-signature.component';
import { ValidatorsComponent } from './validators.component';
import { WorkflowChangeComponent } from './workflow-change.component';
import { WorkflowEntryComponent } from './workflow-entry.component';
import { WorkflowHistoryComponent } from './workflow-history.component';
import { WorkflowSignatureComponent } from './workflow-signature.component';
import {
  ApprovalWorkflow,
  Approval,
  ApprovedRecord,
  ElectronicSignature,
  Verdict,
  WorkflowStep,
  canChooseValidators,
  canSign,
  canTransfer,
  everyStepHasValidators,
  prepared,
  signaturesOf,
} from './workflow';

/**
 * The approval of any record, level by level. Before each signature it is read again: nobody signs what he has not seen, what
 * others have signed meanwhile, or anything twice. Whoever opens it reads his record again when it has closed.
 */
@Component({
  selector: 'app-workflow',
  imports: [UI, ValidatorsComponent, WorkflowChangeComponent, WorkflowEntryComponent, WorkflowHistoryComponent, WorkflowSignatureComponent],
  template: `
    <app-header title="审批流程" [modal]="true" />
    <ion-segment [(ngModel)]="sectionType">
      <ion-segment-button value="signatures">审批</ion-segment-button>
      <ion-segment-button value="history">
        <ion-label>
          审批历史
          @if (item && workflow.history.length) {
            <span class="orb-count">({{ workflow.history.length }})</span>
          }
        </ion-label>
      </ion-segment-button>
    </ion-segment>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item; as record) {
        <div [hidden]="sectionType !== 'signatures'">
          @for (step of workflow.steps; track step.level) {
            <app-validators
              [page]="this"
              [record]="approval.validators"
              [step]="step"
              [readonly]="!canChoose(step)"
              [open]="isOpen(step, $index)"
              (openChange)="folds.set(step.level, $event)"
            >
              @if (approval.page_id && canTransfer(step)) {
                <app-workflow-change [page]="this" [page_id]="approval.page_id" [record_id]="record.id" [step]="step" />
              }
              @if (canSign(step)) {
                <app-workflow-signature [page]="this" [step]="step" />
              }
            </app-validators>
          }
          <ion-item-divider>反馈</ion-item-divider>
          @if (signatures.length) {
            <div class="orb-card">
              @for (signature of signatures; track $index) {
                <app-workflow-entry [number]="signature.level" [entry]="signature" />
              }
            </div>
          }
        </div>
        @if (sectionType === 'history') {
          <app-workflow-history [history]="workflow.history" />
        }
      }
    </ion-content>
  `,
})
export class WorkflowComponent extends RecordPage<ApprovedRecord> {
  private basic = inject(BasicService);
  @Input({ required: true }) approval!: Approval;
  @ViewChildren(WorkflowSignatureComponent) private boxes?: QueryList<WorkflowSignatureComponent>;
  sectionType = 'signatures';
  /** Levels that the user has opened or closed. */
  folds = new Map<number, boolean>();
  private user = this.userService.getUserId();
  /** The signature that failed last: it may have arrived. `before`: how often the user had signed that level. */
  private tried?: { level: number; before: number };

  get workflow(): ApprovalWorkflow {
    return this.item!.workflow!;
  }
  get signatures() {
    return this.workflow.steps.flatMap((step) => step.signatures);
  }

  protected async load() {
    const record = await this.approval.read();
    return { item: { ...record, workflow: prepared(record.workflow) } };
  }
  override isFormDirty(): boolean {
    return !!this.boxes?.some(({ feedback }) => !!feedback.remarks);
  }

  canChoose(step: WorkflowStep): boolean {
    return canChooseValidators(this.item!, step, this.user);
  }
  canSign(step: WorkflowStep): boolean {
    return canSign(this.item!, step, this.user);
  }
  canTransfer(step: WorkflowStep): boolean {
    return canTransfer(step, this.item!.status, this.workflow.state.next_level, this.user);
  }
  /** The first four are, and the one that the user is to sign. */
  isOpen(step: WorkflowStep, position: number): boolean {
    return this.folds.get(step.level) ?? (position < 4 || this.canSign(step));
  }

  /** True when the server has it. */
  async sign(step: WorkflowStep, result: Verdict, remarks: string): Promise<boolean> {
    const { level } = step;
    const esignature = await this.askSignature();
    if (!esignature) return false;
    const { tried } = this;
    if (!(await this.dialogCtrl.run(() => this.reload()))) return false;
    this.tried = undefined;
    if (tried?.level === level && this.signed(level) > tried.before) {
      this.dialogCtrl.saved();
      return true;
    }
    if (this.item!.paper !== this.approval.paper) {
      await (await this.dialogCtrl.alert('DIALOG.CHANGED_MEANWHILE')).onDidDismiss();
      await this.dialogCtrl.close();
      return false;
    }
    if (!everyStepHasValidators(this.workflow)) {
      this.dialogCtrl.error('部分审批层级未添加人员，请确认');
      return false;
    }
    const now = this.workflow.steps.find((other) => other.level === level);
    if (!now || !this.canSign(now)) return false;
    const before = this.signed(level);
    const done = await this.act(() => this.approval.sign({ ...now, result, remarks, esignature }), { toast: 'DIALOG.SUCCESSFULLY_SAVED' });
    if (!done) this.tried = { level, before };
    return done;
  }
  private signed(level: number): number {
    return signaturesOf(this.workflow, level, this.user, this.userService.getEmployee());
  }
  private async askSignature(): Promise<ElectronicSignature | undefined> {
    if (!this.basic.getSignature(this.approval.signature_id)) return { login: '', password: '' };
    return this.dialogCtrl.open(ModalElectronicSignatureComponent, {}, 'orb-dialog');
  }
}
