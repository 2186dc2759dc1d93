import { Component, Input } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { ConvertDatetimePipe } from '../display/convert-datetime.pipe';
import { splitLabel } from '../../core/labels';
import { Verdict, WorkflowHistoryEntry, WorkflowSignature } from './workflow';

/** Who signed, when, how and why. */
@Component({
  selector: 'app-workflow-entry',
  imports: [IONIC, ConvertDatetimePipe],
  template: `
    <ion-item>
      <ion-label class="ion-text-wrap">
        <h2>#{{ number }} {{ signer }}</h2>
        <p>{{ entry.added_time | convertDatetime }}</p>
        <p><ng-content /></p>
        <div class="orb-wrap">{{ entry.remarks }}</div>
      </ion-label>
      @if (entry.result === Verdict.agreed) {
        <span slot="end" class="orb-badge orb-badge-success">{{ '同意 · WORKFLOW_P.AGREE' | translate }}</span>
      } @else if (entry.result === Verdict.declined) {
        <span slot="end" class="orb-badge orb-badge-danger">{{ '驳回 · DECLINE' | translate }}</span>
      }
    </ion-item>
  `,
})
export class WorkflowEntryComponent {
  @Input({ required: true }) number!: number;
  @Input({ required: true }) entry!: WorkflowSignature | WorkflowHistoryEntry;

  readonly Verdict = Verdict;

  /** The name behind the user's code. */
  get signer(): string {
    return splitLabel(this.entry.added_by).name || this.entry.added_by;
  }
}
