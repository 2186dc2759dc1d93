/*
 * Loads one booking of a tool, or starts a new one, and sends it as a line of that tool. `load`
 * decides whether the booking is still open, and `isLocked` reads that answer from the loaded
 * data. Adding and updating both go through `explained`, which turns one known failure into a
 * message for the user.
 */
import { Component, Input, inject } from '@angular/core';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { TimeService } from '../../core/time.service';
import { Field } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { LinePage } from '../../shared/lines/line-page';
import { Pickers } from '../../shared/pickers/pickers';
import { rights } from '../rights';
import { ToolBooking, ToolService } from './tool.service';

/** Keeps a tool for somebody. What is over, or was booked for somebody else, is only shown. */
@Component({
  selector: 'app-tool-bookings-details',
  imports: [LineFormComponent],
  template: `<app-line-form heading="TOOL_P.BOOKINGS" [page]="this" />`,
})
export default class ToolBookingPage extends LinePage<ToolBooking, { lines: ToolBooking[]; isOpen: boolean }> {
  private pickers = inject(Pickers);
  private time = inject(TimeService);
  private toolService = inject(ToolService);
  protected override right = rights.tools;
  /** The tool's code, and the booking's id. */
  @Input() id = '';
  @Input() line?: string;
  key = 'tool_booking_id' as const;

  fields: Field<ToolBooking>[] = [
    { key: 'employee', id: 'tool_booking_employee_id', label: 'TOOL_P.BOOKED_FOR', pick: () => this.pickers.employee() },
    { key: 'tool_booking_start_time', label: 'START_DATE', kind: 'date-time', required: true },
    { key: 'tool_booking_end_time', label: 'END_DATE', kind: 'date-time', required: true },
    { key: 'tool_booking_remarks', label: 'TOOL_P.REMARKS' },
  ];

  protected isLocked(_booking: ToolBooking, { isOpen }: { isOpen: boolean }): boolean {
    return !isOpen;
  }
  /**
   * Without a `line` this is a new booking and open. An existing one is open only if it is the
   * user's own and ends after now: one that ended at 10:00 is locked at 10:01. Ids are compared as
   * strings, so 7 and "7" match.
   */
  protected async load() {
    const { bookings } = (await this.toolService.readOpened(this.id)).data;
    if (!this.line) return { item: this.newBooking(), lines: bookings, isOpen: true };
    const item = this.copyOf(bookings, this.line);
    const isMine = String(item.tool_booking_employee_id) === String(this.userService.getUserId());
    return { item, lines: bookings, isOpen: isMine && this.time.isAfter(item.tool_booking_end_time, this.time.now()) };
  }
  /**
   * Starts with the signed-in user as the holder; both times are empty and required.
   */
  private newBooking(): ToolBooking {
    return {
      tool_id: null,
      tool_booking_id: null,
      employee: this.userService.getEmployee(),
      tool_booking_employee_id: this.userService.getUserId(),
      tool_booking_remarks: '',
      tool_booking_start_time: '',
      tool_booking_end_time: '',
    };
  }

  protected add(booking: ToolBooking) {
    return this.explained(this.toolService.addLine(this.id, booking));
  }
  protected update(booking: ToolBooking) {
    return this.explained(this.toolService.updateLine(this.id, booking, booking.tool_booking_id!));
  }
  /**
   * The `await` inside the `try` is needed: returning the bare promise would let its rejection
   * bypass the `catch`. Only the message "overlap" becomes a refusal, and other errors are thrown
   * on unchanged.
   */
  private async explained(sending: Promise<unknown>) {
    try {
      return await sending;
    } catch (e) {
      throw (e as HttpErrorInfo).error?.message === 'overlap' ? new Refusal('TOOL_P.BOOKING_OVERLAP') : e;
    }
  }
}
