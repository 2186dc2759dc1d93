/*
 * Shows a group of maintenance plans and lets a writer tick some of them to schedule or release
 * together. The ticks live in the lines component; the steps read them through chosen, so both act
 * on the same set of plan ids. Scheduling asks for a time first, while releasing asks for a
 * confirmation and clears the ticks afterwards.
 */
import { Component, ViewChild, inject } from '@angular/core';
import type { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { LinesComponent } from '../../shared/lines/lines.component';
import type { Step } from '../../shared/page/steps.component';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RelatedRowComponent } from '../../shared/records/related-row.component';
import { UI } from '../../shared/ui';
import { MpGroup, MpGroupEntry, MpGroupService, groupedPlans } from '../records/plan-groups';
import { ReleasePage } from './release-page';

/** Plans that are scheduled and released together. */
@Component({
  selector: 'app-mp-groups',
  imports: [UI, RecordFrameComponent, RelatedRowComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item && sections.mp.length) {
        <app-lines [heading]="plans.title" [rows]="sections.mp" [canEdit]="canWrite" [ticks]="true" key="mp_id">
          <ng-template [rowOf]="sections.mp" let-plan><app-related-row [related]="plans" [row]="plan" /></ng-template>
        </app-lines>
      }
    </app-record-frame>
  `,
})
export default class MpGroupsPage extends ReleasePage<MpGroup, { mp: MpGroupEntry[] }> {
  private mpGroupService = inject(MpGroupService);
  private time = inject(TimeService);
  @ViewChild(LinesComponent) private lines?: LinesComponent<MpGroupEntry>;
  plans = groupedPlans;

  /** The ticked plans. One that stands in the group twice is one plan. */
  private get chosen(): Id[] {
    // Rows with the plan ids 4, 4 and 9 give [4, 9]. Before the lines are rendered, or in a group
    // without plans, lines is undefined and the result is an empty array, which disables both
    // steps.
    return [...new Set(this.lines?.chosen.map(({ mp_id }) => mp_id))];
  }
  override get steps(): Step[] {
    const { canWrite: shown, chosen, mpGroupService } = this;
    const disabled = !chosen.length;
    return [
      {
        label: 'MENU.SCHEDULE',
        shown,
        disabled,
        ask: () => this.askTime(),
        // The pattern has fixed zero seconds, since the dialog's time goes only down to the
        // minute.
        call: (time: string) => mpGroupService.schedule(this.id!, chosen, this.time.formatTime(time, 'YYYY-M-D H:m:00')),
        toast: 'DIALOG.SUCCESSFULLY_UPDATED',
      },
      {
        label: 'WO_P.RELEASE',
        shown,
        disabled,
        confirm: 'DIALOG.ARE_YOU_SURE',
        call: () => this.release(chosen),
        toast: 'MP_GROUP_P.SUCCESSFULLY_RELEASED',
      },
    ];
  }
  private async release(plans: Id[]) {
    // A rejection here skips the next line, so the ticks stay as they were for another try.
    await this.creation.send(() => this.mpGroupService.release(this.id!, plans));
    this.lines!.ticked.clear(); // so that a second tap doesn't release the same plans again
  }
}
