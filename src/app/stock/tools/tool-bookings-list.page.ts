/*
 * Lists the bookings of one tool and leads to the page where one is entered or opened. The rows
 * come from the same `readOpened` call that the booking page uses, and `canWrite` governs whether
 * they can be edited. An empty list shows as "no result" only once the tool itself has been
 * loaded.
 */
import { Component, Input, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Id } from '../../core/id';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { Tool, ToolBooking, ToolSections, ToolService } from './tool.service';

/** For whom a tool is kept, and when. */
@Component({
  selector: 'app-tool-bookings-list',
  imports: [UI],
  template: `
    <app-header [heading]="('MENU.TOOLS' | translate) + ' ' + id" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" [noResult]="item ? !sections.bookings.length : null" (clickRetry)="reload()" />
      @if (item) {
        <app-lines
          heading="TOOL_P.BOOKINGS"
          [rows]="sections.bookings"
          [canEdit]="canWrite"
          (add)="openBooking()"
          (open)="openBooking($event.tool_booking_id)"
          (remove)="deleteBooking($event)"
        >
          <ng-template [rowOf]="sections.bookings" let-booking>
            <ion-label class="ion-text-wrap">
              <h2>{{ booking.employee }}</h2>
              <p>{{ booking.tool_booking_start_time | convertDatetime: 'date_time_s' }}</p>
            </ion-label>
          </ng-template>
        </app-lines>
      }
    </ion-content>
  `,
})
export default class ToolBookingsListPage extends RecordPage<Tool, Pick<ToolSections, 'bookings'>> {
  private nav = inject(NavController);
  private toolService = inject(ToolService);
  protected override right = rights.tools;
  /** The tool's code. */
  @Input() id = '';

  protected async load() {
    const { item, bookings } = (await this.toolService.readOpened(this.id)).data;
    return { item, bookings };
  }
  /**
   * Without an id the path ends at "details", for a new booking; with id 7 it gets 7 as a further
   * segment. The add button passes nothing, a row passes its own id.
   */
  openBooking(booking?: Id | null) {
    this.nav.navigateForward(['/stock/tool', this.id, 'details', ...(booking ? [booking] : [])]);
  }
  /**
   * The deletion is handed over as a function, so nothing is sent before `act` calls it. `blocked`
   * asks for the right again at that point.
   */
  deleteBooking({ employee, tool_booking_id }: ToolBooking) {
    const remove = () => this.toolService.deleteLine(this.id, tool_booking_id!);
    return this.act(remove, { blocked: () => !this.canWrite, deletes: employee, toast: 'DIALOG.SUCCESSFULLY_UPDATED' });
  }
}
