/*
 * Shows the levels of an approval with their validators, signatures and history, and is the hub
 * its child components call back into. `record` is a function, so rights and steps are worked out
 * from what the page below has read last, and no copy is kept here. Signing goes through `send`,
 * changes of validators through the page's `act`. Only folds, unsent remarks and the chosen tab
 * are state of this dialog.
 */
import { Component, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { Notice } from '../../core/failure';
import { UserService } from '../../core/user.service';
import type { Action, RecordPage, Send } from '../page/record-page';
import { Creation } from '../sending';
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
  LEVEL_WITHOUT_PEOPLE,
  WorkflowStep,
  canChooseValidators,
  canSign,
  canTransfer,
  everyStepHasValidators,
  rolesOf,
} from './workflow';

/** The approval of any record, level by level, in a dialog over the page that shows the record. */
@Component({
  selector: 'app-workflow',
  imports: [UI, ValidatorsComponent, WorkflowChangeComponent, WorkflowEntryComponent, WorkflowHistoryComponent, WorkflowSignatureComponent],
  template: `
    <app-header heading="审批流程 · WO_P.VALIDATION" />
    <ion-segment [(ngModel)]="sectionType">
      <ion-segment-button value="signatures">{{ '审批 · WO_P.VALIDATION' | translate }}</ion-segment-button>
      <ion-segment-button value="history">
        <ion-label>
          {{ '审批历史 · HISTORY' | translate }}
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
            [open]="isOpen(step, $index)"
            (openChange)="folds.set(step.level, $event)"
          >
            @if (approval.page_id && canTransfer(step.level)) {
              <app-workflow-change [page]="this" [page_id]="approval.page_id" [record_id]="record().id" [step]="step" />
            }
            @if (canSign(step) || remarks[step.level]) {
              <app-workflow-signature [page]="this" [step]="step" />
            }
          </app-validators>
        }
        <ion-item-divider>{{ '反馈 · PERMIT_P.DECISION' | translate }}</ion-item-divider>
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
export class WorkflowComponent {
  private basic = inject(BasicService);
  /**
   * One instance for the life of the dialog, shared by the signatures sent from it.
   */
  private creation = new Creation();
  private dialogCtrl = inject(DialogService);
  private userService = inject(UserService);
  @Input({ required: true }) approval!: Approval;
  /** The page below the dialog. */
  @Input({ required: true }) page!: RecordPage<any, any>;
  /** The record as that page has read it last. */
  @Input({ required: true }) record!: () => ApprovedRecord;
  /** Sends a signature as a step of that page. */
  @Input({ required: true }) send!: Send;
  /** Unsent remarks, by level. */
  remarks: Partial<Record<string, string>> = {};
  sectionType = 'signatures';
  /** Levels that the user has opened or closed. */
  folds = new Map<number, boolean>();
  private user = this.userService.getUserId();

  constructor() {
    // Gets a function, as remarks change after construction. It is true while some level holds
    // text; a level reset to '' no longer counts.
    this.dialogCtrl.guard(() => Object.values(this.remarks).some(Boolean));
  }
  get workflow(): ApprovalWorkflow {
    return this.record().workflow!;
  }
  /**
   * All signatures in one list, in the order of the steps.
   */
  get signatures() {
    return this.workflow.steps.flatMap((step) => step.signatures);
  }

  /**
   * The signing or choosing rules live outside the class; this adds the current record and user.
   * The child component asks it both for display and just before a change.
   */
  canChoose(step: WorkflowStep): boolean {
    return canChooseValidators(this.record(), step, this.user);
  }
  canSign(step: WorkflowStep): boolean {
    return canSign(this.record(), step, this.user);
  }
  /**
   * Takes a level rather than a step, so that status, next level and step come from the same,
   * latest record.
   */
  canTransfer(level: number): boolean {
    const { status, workflow } = this.record();
    return canTransfer(this.stepOf(level)!, status, workflow!.state.next_level, this.user);
  }
  /** The first four levels are open, and the one that the user is to sign. */
  isOpen(step: WorkflowStep, position: number): boolean {
    // `??` keeps a stored false, so a level that the user closed stays closed. Positions count
    // from 0: 0 to 3 start open, while 4 opens by itself only if the user can sign it.
    return this.folds.get(step.level) ?? (position < 4 || this.canSign(step));
  }
  /** As it was read last. */
  stepOf(level?: number): WorkflowStep | undefined {
    return this.workflow.steps.find((step) => step.level === level);
  }

  /**
   * Takes just the level from the given step, because the step itself may be outdated by the time
   * the signature is sent.
   */
  async sign({ level }: WorkflowStep, result: Verdict) {
    const esignature = await this.askSignature();
    // Cancelled: nothing is sent and the remarks stay.
    if (!esignature) return;
    const sign = async () => {
      // Looked up inside the callback, so that the checks below and the data sent rest on the
      // record as last read.
      const step = this.stepOf(level);
      if (!everyStepHasValidators(this.workflow)) throw new Notice(LEVEL_WITHOUT_PEOPLE);
      // The level may have vanished, or no longer be the user's to sign, since the button was
      // shown.
      if (!step || !this.canSign(step)) throw new Notice('DIALOG.LOOK_AGAIN');
      const remarks = this.remarks[level] ?? '';
      // Later entries win over those of the same name in `step`, so the roles, verdict and remarks
      // given here are the ones sent.
      await this.creation.send(() => this.approval.sign({ ...step, ...rolesOf(step), result, remarks, esignature }));
    };
    // Cleared only after success. Otherwise the text stays, and the template keeps showing its
    // field even if the user can't sign any more.
    if (await this.send(sign, { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) this.remarks[level] = '';
  }
  /** Changes who signs, whatever has become of the record. */
  change<Answer>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>): Promise<boolean> {
    // Runs on the page below, not through `send`, so the page's own handling of actions applies.
    return this.page.act(call, action);
  }
  private async askSignature(): Promise<ElectronicSignature | undefined> {
    // Where no signature is configured, an object with empty entries is returned; undefined would
    // make `sign` stop as if cancelled.
    if (!this.basic.getSignature(this.approval.signature_id)) return { login: '', password: '' };
    return this.dialogCtrl.open(ModalElectronicSignatureComponent, {}, 'orb-dialog');
  }
}
