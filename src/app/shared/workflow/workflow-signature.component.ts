/*
 * Shows the remarks field of a level and, if the user may sign it, the buttons to agree or
 * decline. The text is stored in the dialog's `remarks` under the level, so it outlives this
 * component. Both answers end in the dialog's `sign`.
 */
import { Component, ElementRef, Input, inject } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { Field } from '../form/field';
import { FormComponent } from '../form/form.component';
import { Verdict, WorkflowStep } from './workflow';
import type { WorkflowComponent } from './workflow.component';

/** Where a validator agrees with his level or declines it, with feedback. */
@Component({
  selector: 'app-workflow-signature',
  imports: [IONIC, FormComponent],
  template: `
    <div class="orb-card"><app-form [fields]="fields" [item]="page.remarks" /></div>
    @if (page.canSign(step)) {
      <div class="orb-actions">
        @if (step.level > 1) {
          <ion-button color="danger" fill="outline" (click)="decline()">{{ '驳回 · DECLINE' | translate }}</ion-button>
        }
        <ion-button color="success" (click)="answer(Verdict.agreed)">{{ '同意 · WORKFLOW_P.AGREE' | translate }}</ion-button>
      </div>
    }
  `,
})
export class WorkflowSignatureComponent {
  private host: HTMLElement = inject(ElementRef).nativeElement;
  @Input({ required: true }) page!: Pick<WorkflowComponent, 'canSign' | 'remarks' | 'sign'>;
  @Input({ required: true }) step!: WorkflowStep;
  readonly Verdict = Verdict;
  remarksRequired = false;
  /**
   * A function, so that the form sees the current level and whether remarks are required.
   */
  fields = (): Field<Partial<Record<string, string>>>[] => [
    { key: String(this.step.level), label: '反馈 · REMARKS', kind: 'area', required: this.remarksRequired },
  ];

  /**
   * Without remarks the first click sends nothing: it marks the field as required and puts the
   * cursor there. Once there is text, the next click declines.
   */
  decline() {
    this.remarksRequired = !this.page.remarks[this.step.level];
    if (this.remarksRequired) this.host.querySelector('textarea')!.focus();
    else this.answer(Verdict.declined);
  }
  answer(result: Verdict) {
    // Agreeing needs no remarks, so a mark left by an earlier attempt to decline is removed.
    this.remarksRequired = false;
    return this.page.sign(this.step, result);
  }
}
