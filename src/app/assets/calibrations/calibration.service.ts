/*
 * Reads and changes calibrations and their measured points over the server's API. Reading clears
 * unset dates before a page gets the record. Points are listed and written under an address of
 * their own, by calibration or by point, while deleting one builds its address with the inherited
 * helper. The status can be patched alone, and isClosed tells from it whether the record may still
 * be changed.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';
import { CallOptions, url } from '../../services/api';
import { ListReply, Resource } from '../../services/resource';
import { isEmpty } from '../../shared/values';

/**
 * isClosed compares by size, so every number from 8 up counts as closed; a new open status needs a
 * number below that.
 */
export const CalibrationStatus = { toBeCalibrated: 0, sent: 1, back: 2, archived: 8, cancelled: 9 } as const;
export const CalibrationResult = { notDefined: 0, qualified: 1, unqualified: 2 } as const;

/** An instrument on its way to the laboratory and back. */
export interface Calibration {
  [freeField: `calibration_ff_${number}`]: string;
  calibration_id: Id;
  calibration_name: string;
  calibration_instrument_number: string | null;
  calibration_asset_id: Id | null;
  calibration_supplier_id: Id | null;
  calibration_planned_date: string;
  calibration_sent_date: string;
  calibration_returned_date: string;
  /** A `CalibrationResult`; nothing before anybody has looked. */
  calibration_result: Id | null;
  /** A `CalibrationStatus`. */
  calibration_status: Id;
  calibration_certificate_date: string;
  calibration_certificate_number: string | null;
  calibration_remarks: string;
  asset_code: string;
  asset_name: string;
  supplier: string;
}
/** What the instrument showed for a known value. */
export class CalibrationPoint {
  /**
   * Null on a point that has not been stored yet.
   */
  record_id: Id | null = null;
  record_value_applied = '';
  record_value_read = '';
  record_range_min = '';
  record_range_max = '';

  constructor(readonly calibration_id: Id) {}
}
interface CalibrationSections {
  attachments: Attachment[];
  details: CalibrationPoint[];
}

/** Archived or cancelled: nothing of it can be changed any more. */
export const isClosed = ({ calibration_status }: Calibration): boolean => Number(calibration_status) >= CalibrationStatus.archived;

/**
 * The dates that read clears; one that is missing here would reach the form as zeros.
 */
const dates = ['calibration_planned_date', 'calibration_sent_date', 'calibration_returned_date', 'calibration_certificate_date'] as const;

@Injectable({ providedIn: 'root' })
export class CService extends Resource<Calibration, { id: Id; label: string; status: Id }, CalibrationSections> {
  protected path = url`assets/calibrations`;
  protected override recordLists = ['attachments', 'details'];
  protected override list: CallOptions = { cache: 60 };

  /** Dates that are not set come as zeros, and go back as empty texts. */
  override async read(id: Id, query?: object, options?: CallOptions) {
    // Spreading an undefined query gives an empty object, so the inherited read gets an object in
    // either case.
    const reply = await super.read(id, { ...query }, options);
    for (const date of dates) if (isEmpty(reply.data.item[date])) reply.data.item[date] = '';
    return reply;
  }
  /**
   * Names just the one field, so edits to the others do not go along with it.
   */
  patchStatus(id: Id, status: number) {
    return this.patch(id, 'calibration_status', status);
  }

  getDetail(calibration: Id): Promise<ListReply<CalibrationPoint>> {
    return this.api.get(url`assets/calibrations_records/${calibration}`);
  }
  override addLine(calibration: Id, point: CalibrationPoint) {
    return this.api.post(url`assets/calibrations_records/${calibration}`, point);
  }
  /**
   * The point's own id makes the address, so the calibration is not used. A point whose record_id
   * is null belongs in addLine.
   */
  override updateLine(_calibration: Id, point: CalibrationPoint) {
    return this.api.put(url`assets/calibrations_records/${point.record_id!}`, point);
  }
  override deleteLine(calibration: Id, point: Id) {
    return this.api.delete(this.at(calibration, 'records', point));
  }
}
