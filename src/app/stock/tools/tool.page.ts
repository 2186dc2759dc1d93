/*
 * Shows one tool inside the common record frame and adds a notice of its booking, a link to all
 * bookings, the last issue, and buttons to issue or return it. What it adds is derived from the
 * loaded `sections` by two getters. The buttons open the same page and differ only in the `type`
 * they pass as a query parameter.
 */
import { Component } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';
import { UI } from '../../shared/ui';
import { isIssue, loanFields, neverLent } from './loan';
import { Tool, ToolSections } from './tool.service';

/** A tool: for whom it is kept, what it is, and who took it last. */
@Component({
  selector: 'app-tool',
  imports: [UI, IonFooter, RecordFrameComponent],
  styles: `
    h2 {
      margin: 0 0 var(--orb-2);
      font-size: var(--orb-heading);
    }
  `,
  template: `
    <app-record-frame [page]="this">
      @if (booking; as booking) {
        <div first class="orb-card">
          <div class="orb-page">
            <h2 class="orb-text-error">{{ 'TOOL_P.TOOL_BOOKED' | translate }}</h2>
            {{ 'TOOL_P.TOOL_HAS_BEEN_BOOKED' | translate: booking }}
          </div>
        </div>
      }
      @if (item) {
        <div class="orb-card">
          <ion-item [routerLink]="['/stock/tool-bookings-list', id]">{{ 'TOOL_P.BOOKINGS' | translate }}</ion-item>
        </div>
        <ion-item-divider>{{ 'TOOL_P.LAST_MOVEMENT' | translate }}</ion-item-divider>
        <div class="orb-card"><app-form [fields]="movement" [item]="lastIssue" [readonly]="true" /></div>
      }
      @if (item && canWrite) {
        <ion-footer class="orb-actions">
          <ion-button color="danger" [routerLink]="['/stock/tool-issue', id]" [queryParams]="{ type: 'issue' }">
            {{ 'TOOL_P.ISSUE' | translate }}
          </ion-button>
          <ion-button color="success" [routerLink]="['/stock/tool-issue', id]" [queryParams]="{ type: 'return' }">
            {{ 'TOOL_P.RETURN' | translate }}
          </ion-button>
        </ion-footer>
      }
    </app-record-frame>
  `,
})
export default class ToolPage extends RecordKindPage<Tool, ToolSections> {
  movement = loanFields;

  /** For whom the tool is kept now or next, and when. */
  get booking() {
    // Both flags are made numbers first, so "1" counts like 1. With flags 0 and 1 the later
    // booking is shown. A missing `booked` yields NaN twice and ends here, which is why the next
    // lines can read its times. The returned names fill the placeholders of the translated notice.
    const { booked } = this.sections;
    if (![booked?.booked_now, booked?.booked_later].map(Number).includes(1)) return undefined;
    const [start, end] = [booked.tool_booking_start_time, booked.tool_booking_end_time].map((time) =>
      this.userService.convertDateTime(time),
    );
    return { employee: booked.employee, start, end };
  }
  /**
   * Finds the latest issue even if the tool has come back since: for issue A, return, issue B,
   * return it gives B. This relies on the movements being sorted oldest first.
   */
  get lastIssue() {
    return this.sections.details.filter(isIssue).at(-1) ?? neverLent;
  }
}
