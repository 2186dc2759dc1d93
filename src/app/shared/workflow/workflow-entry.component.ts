/*
 * Shows one signature or history entry with its number, signer, time, verdict and remarks. Details
 * that differ between the lists are projected into it by the parent.
 */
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
        <div class="orb-badges">
          <span class="orb-note">{{ entry.added_time | convertDatetime }}</span>
          @if (entry.result === Verdict.agreed) {
            <span class="orb-badge orb-badge-success">{{ '同意 · VALIDATED' | translate }}</span>
          } @else if (entry.result === Verdict.declined) {
            <span class="orb-badge orb-badge-danger">{{ '驳回 · DECLINED' | translate }}</span>
          }
        </div>
        <p><ng-content /></p>
        <div class="orb-wrap">{{ entry.remarks }}</div>
      </ion-label>
    </ion-item>
  `,
})
export class WorkflowEntryComponent {
  /**
   * The parent chooses its meaning: the level in the list of signatures, the position in the
   * history.
   */
  @Input({ required: true }) number!: number;
  @Input({ required: true }) entry!: WorkflowSignature | WorkflowHistoryEntry;

  /**
   * Makes the enum reachable from the template. A result that is neither agreed nor declined gets
   * no badge.
   */
  readonly Verdict = Verdict;

  /** The name behind the user's code. */
  get signer(): string {
    // Falls back to the whole text when the label has no name part, so the heading isn't left
    // without a signer.
    return splitLabel(this.entry.added_by).name || this.entry.added_by;
  }
}
