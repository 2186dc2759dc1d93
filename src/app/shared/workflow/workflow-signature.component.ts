import { Component, ElementRef, Input, inject } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { Field } from '../form/field';
import { FormComponent } from '../form/form.component';
import type { Feedback, Verdict, WorkflowStep } from './workflow';
import type { WorkflowComponent } from './workflow.component';

/** Where a validator agrees with his level or declines it, with feedback. */
@Component({
  selector: 'app-workflow-signature',
  imports: [IONIC, FormComponent],
  template: `
    <div class="orb-card"><app-form [fields]="fields" [item]="page.feedback" /></div>
    <div class="orb-actions">
      @if (step.level > 1) {
        <ion-button color="danger" fill="outline" (click)="decline()">{{ '驳回 · DECLINE' | translate }}</ion-button>
      }
      <ion-button color="success" (click)="answer(1)">{{ '同意 · WORKFLOW_P.AGREE' | translate }}</ion-button>
    </div>
  `,
})
export class WorkflowSignatureComponent {
  private host: HTMLElement = inject(ElementRef).nativeElement;
  @Input({ required: true }) page!: Pick<WorkflowComponent, 'feedback' | 'sign'>;
  @Input({ required: true }) step!: WorkflowStep;
  remarksRequired = false;
  fields = (): Field<Feedback>[] => [{ key: 'remarks', label: '反馈 · REMARKS', kind: 'area', required: this.remarksRequired }];

  decline() {
    this.remarksRequired = !this.page.feedback.remarks;
    if (this.remarksRequired) this.host.querySelector('textarea')!.focus();
    else this.answer(2);
  }
  answer(result: Verdict) {
    this.remarksRequired = false;
    return this.page.sign(this.step, result);
  }
}
