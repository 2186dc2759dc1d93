import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, Path, url } from '../../services/api';
import { Resource } from '../../services/resource';

/** An asset that a store lends out. */
export class Tool {
  [freeField: `asset_ff_${number}`]: string;
  /** The picture, as an image's source. */
  base64 = '';
  asset_id: Id | null = null;
  /** Names the tool in addresses. */
  asset_code = '';
  asset_name = '';
  asset_acquisition_date = '';
  asset_manufacture_date = '';
  asset_installation_date = '';
  asset_service_start_date = '';
  asset_warranty_date = '';
  asset_nature: Id | null = null;
  /** The store that holds it. */
  location_id: Id | null = null;
  location = '';
  asset_status: Id | null = null;
  criticality_id: Id | null = null;
  function_id: Id | null = null;
  asset_cost_center_id: Id | null = null;
  cost_center = '';
  supplier_id: Id | null = null;
  supplier_code = '';
  supplier_name = '';
  manufacturer_id: Id | null = null;
  manufacturer_code = '';
  manufacturer_name = '';
  class = '';
  type = '';
  function = '';
  criticality = '';
  status = '';
  asset_description = '';
  asset_model = '';
  asset_serial_number = '';
  asset_alternative_code = '';
  asset_forbidden_action = '';
  asset_safety_instruction = '';

  constructor() {
    for (let i = 1; i <= 10; i++) this[`asset_ff_${i}`] = '';
  }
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
