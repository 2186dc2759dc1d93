import { Component, Input, OnInit, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { HttpErrorInfo } from '../../core/failure';
import { RecordPage } from '../page/record-page';
import { UI } from '../ui';
import { ModalElectronicSignatureComponent } from './electronic-signature.component';
import { ValidatorsComponent } from './validators.component';
import { ValidatorsService } from './validators.service';
import { WorkflowChangeComponent } from './workflow-change.component';
import { WorkflowEntryComponent } from './workflow-entry.component';
import { WorkflowHistoryComponent } from './workflow-history.component';
import { WorkflowSignatureComponent } from './workflow-signature.component';
import {
  ApprovalWorkflow,
  Approval,
  ApprovedRecord,
  ElectronicSignature,
  Feedback,
  Verdict,
  LEVEL_WITHOUT_PEOPLE,
  WorkflowStep,
  canChooseValidators,
  canSign,
  canTransfer,
  everyStepHasValidators,
  prepared,
  signaturesOf,
} from './workflow';

/** A signature without an answer: it may have arrived. `before`: how often the user had signed that level. */
interface Tried extends Feedback {
  level: number;
  before: number;
  result: Verdict;
}
const ANSWER_STANDS = 'DIALOG.ANSWER_STANDS';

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
export class WorkflowComponent extends RecordPage<ApprovedRecord> implements OnInit {
  private basic = inject(BasicService);
  private service = inject(ValidatorsService);
  @Input({ required: true }) approval!: Approval;
  /** To the level that is being signed. */
  feedback: Feedback = { remarks: '' };
  /** The level that the user himself has given to a colleague. */
  handedOn?: number;
  sectionType = 'signatures';
  /** Levels that the user has opened or closed. */
  folds = new Map<number, boolean>();
  private user = this.userService.getUserId();
  private tried?: Tried;

  ngOnInit() {
    const { approval, service } = this;
    this.feedback.remarks = service.drafts.get(approval.validators) ?? '';
    service.drafts.delete(approval.validators);
  }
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
    return !!this.feedback.remarks;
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

  /** What was typed for a level that is decided by now can't be sent any more. */
  protected override renew(record: ApprovedRecord, sections = this.sections, typed = this.edits()) {
    const { feedback, tried } = this;
    const { next_level: level } = (this.item ?? record).workflow!.state;
    super.renew(record, sections, typed);
    if (this.isAsked(level)) return;
    const hasArrived = tried?.level === level && this.signed(level) > tried.before;
    const isKnown = !feedback.remarks || (hasArrived && feedback.remarks === tried.remarks);
    const isHandedOn = this.handedOn === level && 'DIALOG.NOT_SENT';
    if (!isKnown) this.tellLost(feedback, hasArrived ? ANSWER_STANDS : isHandedOn || undefined);
    feedback.remarks = '';
    this.tried = undefined;
  }

  async sign({ level }: WorkflowStep, result: Verdict) {
    if (this.tried?.level === level && !(await this.isStillToSign(this.tried, result))) return;
    const { feedback } = this;
    const { remarks } = feedback;
    const before = this.signed(level);
    const sign = async (esignature: ElectronicSignature) => {
      try {
        await this.approval.sign({ ...this.stepOf(level)!, result, remarks, esignature });
        feedback.remarks = '';
      } catch (e) {
        if ((e as HttpErrorInfo).noAnswer) this.tried = { level, before, result, remarks };
        throw e;
      }
    };
    const asked = { ask: () => this.askSignature(), blocked: () => this.blocked(level), toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    if (!(await this.act(sign, asked)) && this.isOtherPaper) this.leaveDraft();
  }
  /** The last answer may have arrived: it counts once, and whoever says something else now hears that it stands. */
  private async isStillToSign(tried: Tried, result: Verdict): Promise<boolean> {
    const { dialogCtrl, feedback } = this;
    const { remarks } = feedback;
    const { losses } = dialogCtrl;
    if (!(await dialogCtrl.run(() => this.reload()))) return false;
    this.tried = undefined;
    if (this.signed(tried.level) <= tried.before) return true;
    if (tried.result === result && tried.remarks === remarks) {
      feedback.remarks = '';
      dialogCtrl.saved();
    } else if (dialogCtrl.losses === losses) dialogCtrl.alert(ANSWER_STANDS);
    return false;
  }
  private blocked(level: number): string | false {
    if (this.isOtherPaper) return 'DIALOG.LOOK_AGAIN';
    if (!everyStepHasValidators(this.workflow)) return LEVEL_WITHOUT_PEOPLE;
    return !this.isAsked(level) && 'DIALOG.LOOK_AGAIN';
  }
  private get isOtherPaper(): boolean {
    return this.item!.paper !== this.approval.paper;
  }
  /** The record has to be looked at first: what is written here waits for the next visit. */
  private leaveDraft() {
    const { approval, feedback, service } = this;
    if (feedback.remarks) service.drafts.set(approval.validators, feedback.remarks);
    feedback.remarks = '';
    this.dialogCtrl.close();
  }
  private stepOf(level: number): WorkflowStep | undefined {
    return this.workflow.steps.find((step) => step.level === level);
  }
  private isAsked(level: number): boolean {
    const step = this.stepOf(level);
    return !!step && this.canSign(step);
  }
  private signed(level: number): number {
    return signaturesOf(this.workflow, level, this.user, this.userService.getEmployee());
  }
  private async askSignature(): Promise<ElectronicSignature | undefined> {
    if (!this.basic.getSignature(this.approval.signature_id)) return { login: '', password: '' };
    return this.dialogCtrl.open(ModalElectronicSignatureComponent, {}, 'orb-dialog');
  }
}
