import { Component, DoCheck, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { Notice } from '../../core/failure';
import { areKept, isKept } from '../../core/same';
import { UserService } from '../../core/user.service';
import type { Action, RecordPage, Send } from '../page/record-page';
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
  Feedback,
  Verdict,
  LEVEL_WITHOUT_PEOPLE,
  WorkflowStep,
  answerTo,
  canChooseValidators,
  canSign,
  canTransfer,
  everyStepHasValidators,
  hasAgreed,
  isValidator,
} from './workflow';

/**
 * The approval of any record, level by level, over the page that shows it: that page reads both, and takes the steps. So nobody
 * signs what he has not seen, what others have signed meanwhile, or anything twice.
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
          @if (workflow.history.length) {
            <span class="orb-count">({{ workflow.history.length }})</span>
          }
        </ion-label>
      </ion-segment-button>
    </ion-segment>
    <ion-content>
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
            @if (approval.page_id && canTransfer(step.level)) {
              <app-workflow-change [page]="this" [page_id]="approval.page_id" [record_id]="record().id" [step]="step" />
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
    </ion-content>
  `,
})
export class WorkflowComponent implements DoCheck {
  private basic = inject(BasicService);
  private dialogCtrl = inject(DialogService);
  private userService = inject(UserService);
  @Input({ required: true }) approval!: Approval;
  /** The page below, … */
  @Input({ required: true }) page!: RecordPage<any, any>;
  /** … the record as it has read it last, … */
  @Input({ required: true }) record!: () => ApprovedRecord;
  /** … and how a signature is sent from there. */
  @Input({ required: true }) send!: Send;
  /** To the level that is being signed. */
  @Input() feedback: Feedback = { remarks: '' };
  sectionType = 'signatures';
  /** Levels that the user has opened or closed. */
  folds = new Map<number, boolean>();
  private user = this.userService.getUserId();

  constructor() {
    this.dialogCtrl.guard(() => !!this.feedback.remarks);
  }
  get workflow(): ApprovalWorkflow {
    return this.record().workflow!;
  }
  get signatures() {
    return this.workflow.steps.flatMap((step) => step.signatures);
  }

  canChoose(step: WorkflowStep): boolean {
    return canChooseValidators(this.record(), step, this.user);
  }
  canSign(step: WorkflowStep): boolean {
    return canSign(this.record(), step, this.user);
  }
  canTransfer(level: number): boolean {
    const { status, workflow } = this.record();
    return canTransfer(this.stepOf(level)!, status, workflow!.state.next_level, this.user);
  }
  /** The first four are, and the one that the user is to sign. */
  isOpen(step: WorkflowStep, position: number): boolean {
    return this.folds.get(step.level) ?? (position < 4 || this.canSign(step));
  }
  private stepOf(level?: number): WorkflowStep | undefined {
    return this.workflow.steps.find((step) => step.level === level);
  }
  /** The level that the user is asked to sign. */
  private get asked(): number | undefined {
    return this.workflow.steps.find((step) => this.canSign(step))?.level;
  }

  /** What was typed for a level that is decided by now can't be sent any more. */
  ngDoCheck() {
    const { asked, feedback, user } = this;
    const { level, remarks } = feedback;
    if (asked === level) return;
    this.feedback = { level: asked, remarks: '' };
    const step = this.stepOf(level);
    if (!remarks || !step || isKept(this.answerTo(level!)?.remarks, remarks)) return;
    const why = hasAgreed(step, user) ? 'DIALOG.ANSWER_STANDS' : isValidator(step, user) ? undefined : 'DIALOG.NOT_SENT';
    this.dialogCtrl.tellLost([remarks], why);
  }
  private answerTo(level: number) {
    return answerTo(this.workflow, level, this.userService.getEmployee());
  }

  async sign({ level }: WorkflowStep, result: Verdict) {
    const esignature = await this.askSignature();
    if (!esignature) return;
    const { feedback } = this;
    const { remarks } = feedback;
    const sign = async () => {
      if (!everyStepHasValidators(this.workflow)) throw new Notice(LEVEL_WITHOUT_PEOPLE);
      if (this.asked !== level) throw new Notice('DIALOG.LOOK_AGAIN');
      await this.approval.sign({ ...this.stepOf(level)!, result, remarks, esignature });
    };
    /** Whoever is still asked hasn't answered, but for the first level: there the server goes on asking. */
    const isStored = async () => {
      await this.page.readAgain();
      const answer = this.answerTo(level);
      return !!answer && (level === 1 || this.asked !== level) && areKept(answer, { result, remarks }, ['result', 'remarks']);
    };
    const entered = remarks ? { feedback } : undefined;
    if (await this.send(sign, { entered, typed: remarks, isStored, toast: 'DIALOG.SUCCESSFULLY_SAVED' })) feedback.remarks = '';
  }
  /** Changes who signs, whatever has become of the record. */
  change<Answer>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>): Promise<boolean> {
    return this.page.act(call, { ...action, besides: /^/ });
  }
  private async askSignature(): Promise<ElectronicSignature | undefined> {
    if (!this.basic.getSignature(this.approval.signature_id)) return { login: '', password: '' };
    return this.dialogCtrl.open(ModalElectronicSignatureComponent, {}, 'orb-dialog');
  }
}
