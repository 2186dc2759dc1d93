/*
 * Lists the history of an approval in the order given, numbered from 1, and adds level, type and
 * receiver to the shared entry. With an empty history it draws nothing, not even the card.
 */
import { Component, Input } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { WorkflowEntryComponent } from './workflow-entry.component';
import type { WorkflowHistoryEntry } from './workflow';

/** What happened to an approval, from its first signature on. */
@Component({
  selector: 'app-workflow-history',
  imports: [IONIC, WorkflowEntryComponent],
  styles: `
    span {
      display: inline-block;
      margin-inline-end: var(--orb-2);
    }
  `,
  template: `
    @if (history.length) {
      <div class="orb-card">
        @for (entry of history; track $index) {
          <app-workflow-entry [number]="$index + 1" [entry]="entry">
            @if (entry.type !== 'return') {
              <span>{{ '层级 · PERMIT_P.LEVEL' | translate }}: {{ entry.level }}.{{ entry.name }}</span>
            }
            <span>{{ '审批类型 · TYPE' | translate }}: {{ types[entry.type] | translate }}</span>
            @if (entry.type === 'transfer' && entry.transfer_to) {
              <span>{{ '转审人 · WORKFLOW_P.HANDED_TO' | translate }}: {{ entry.transfer_to }}</span>
            }
          </app-workflow-entry>
        }
      </div>
    }
  `,
})
export class WorkflowHistoryComponent {
  @Input({ required: true }) history!: WorkflowHistoryEntry[];
  /**
   * The keys are the values of `entry.type`; a new type needs its text here. Level and name are
   * left out for `return`, and the receiver is shown for `transfer` alone.
   */
  types = { signature: '审批 · WO_P.VALIDATION', transfer: '转审 · WORKFLOW_P.HAND_OVER', return: '撤回 · WORKFLOW_P.WITHDRAWN' };
}
