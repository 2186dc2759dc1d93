import { Component, ElementRef, Input, inject } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { Field, FormComponent } from '../form/form.component';
import type { Verdict, WorkflowStep } from './workflow';
import type { WorkflowComponent } from './workflow.component';

/** Where a validator agrees with his level or declines it, with feedback. */
@Component({
  selector: 'app-workflow-signature',
  imports: [IONIC, FormComponent],
  template: `
    <div class="orb-card"><app-form [fields]="fields" [item]="feedback" /></div>
    <div class="orb-actions">
      @if (step.level > 1) {
        <ion-button color="danger" fill="outline" (click)="decline()">驳回</ion-button>
      }
      <ion-button color="success" (click)="answer(1)">同意</ion-button>
    </div>
  `,
})
export class WorkflowSignatureComponent {
  private host: HTMLElement = inject(ElementRef).nativeElement;
  @Input({ required: true }) page!: Pick<WorkflowComponent, 'sign'>;
  @Input({ required: true }) step!: WorkflowStep;
  feedback = { remarks: '' };
  remarksRequired = false;
  fields = (): Field<typeof this.feedback>[] => [{ key: 'remarks', label: '反馈', kind: 'area', required: this.remarksRequired }];

  async decline() {
    this.remarksRequired = !this.feedback.remarks;
    if (this.remarksRequired) this.host.querySelector('textarea')!.focus();
    else await this.answer(2);
  }
  async answer(result: Verdict) {
    this.remarksRequired = false;
    if (await this.page.sign(this.step, result, this.feedback.remarks)) this.feedback.remarks = '';
  }
}
