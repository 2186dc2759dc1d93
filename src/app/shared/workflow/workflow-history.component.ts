import { Component, Input } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { WorkflowEntryComponent } from './workflow-entry.component';
import type { WorkflowHistoryEntry } from './workflow';

/** What happened to an approval, from its first signature on. */
@Component({
  selector: 'app-workflow-history',
  imports: [IONIC, WorkflowEntryComponent],
  template: `
    @if (history.length) {
      <div class="orb-card">
        @for (entry of history; track $index) {
          <app-workflow-entry [number]="$index + 1" [entry]="entry">
            @if (entry.type !== 'return') {
              层级: {{ entry.level }}.{{ entry.name }}
            }
            审批类型: {{ types[entry.type] }}
            @if (entry.type === 'transfer' && entry.transfer_to) {
              转审人: {{ entry.transfer_to }}
            }
          </app-workflow-entry>
        }
      </div>
    }
  `,
})
export class WorkflowHistoryComponent {
  @Input({ required: true }) history!: WorkflowHistoryEntry[];
  types = { signature: '审批', transfer: '转审', return: '撤回' };
}
