import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, Path, url } from '../../services/api';
import { AssetRecord } from '../../services/records/asset';
import { Resource } from '../../services/resource';

/** An asset that a store lends out: its location is that store. */
export class Tool extends AssetRecord {
  supplier_code = '';
  supplier_name = '';
  manufacturer_code = '';
  manufacturer_name = '';
}

/** What happened to a tool last: it left the store, or it came back. */
export enum ToolMovementNature {
  issue = 0,
  return = 1,
}

export interface ToolListTile {
  code: string;
  name: string;
  mvt: ToolMovementNature;
  base64: string;
}

export interface ToolMovement {
  tool_movement_employee_id: Id | null;
  tool_movement_time: string;
  tool_movement_wo_id: Id | null;
  tool_movement_remarks: string;
  tool_movement_nature: ToolMovementNature;
  employee: string;
  wo: string;
}

/** The tool is kept for somebody. */
export interface ToolBooking {
  tool_id: null;
  tool_booking_id: Id | null;
  employee: string;
  tool_booking_employee_id: Id;
  tool_booking_remarks: string;
  tool_booking_start_time: string;
  tool_booking_end_time: string;
}

export interface ToolSections {
  bookings: ToolBooking[];
  /** All that happened to it, the oldest first. */
  details: { tool_movement_nature: ToolMovementNature; wo_name: string; employee: string }[];
  /** The present booking, or the next one. */
  booked: {
    booked_now: number;
    booked_later: number;
    employee: string;
    tool_booking_start_time: string;
    tool_booking_end_time: string;
  };
}

@Injectable({ providedIn: 'root' })
export class ToolService extends Resource<Tool, ToolListTile, ToolSections> {
  protected path = url`stock/tools`;
  protected override recordLists = ['bookings', 'details'];
  protected override list: CallOptions = { cache: 60 };

  /** For pages below the tool's own: they open at once with what that one has read. */
  readOpened(code: string) {
    return this.read(code, {}, { cache: 600 });
  }
  addMovement(code: string, movement: ToolMovement) {
    return this.api.post(url`stock/tools/${code}/movement/`, movement);
  }
  protected override linesAt(tool: Id) {
    return this.at(tool, 'bookings');
  }
  override addLine(tool: Id, booking: ToolBooking) {
    return this.api.post(`${this.linesAt(tool)}/` as Path, booking);
  }
}
