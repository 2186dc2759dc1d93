/*
 * Edits one measured point of a calibration, or writes a new one. Loading fetches the calibration
 * and its points together, then either copies the point that record_id names or starts an empty
 * one bound to the calibration. The calibration comes along because its status decides whether the
 * point is locked. Finished points go to CService through add and update.
 */
import { Component, Input, inject } from '@angular/core';
import { Fields } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { LinePage } from '../../shared/lines/line-page';
import { rights } from '../rights';
import { CService, Calibration, CalibrationPoint, isClosed } from './calibration.service';

interface Sections {
  lines: CalibrationPoint[];
  calibration: Calibration;
}

/** One measured point of a calibration. */
@Component({
  selector: 'app-calibrations-detail',
  imports: [LineFormComponent],
  template: `<app-line-form heading="DETAILS" [page]="this" />`,
})
export default class CalibrationsDetailPage extends LinePage<CalibrationPoint, Sections> {
  private cService = inject(CService);
  protected override right = rights.calibrations;
  @Input() calibration_id = '';
  /** The point to change; without one a new point is written. */
  @Input() record_id?: string;
  /**
   * Without the const the type would be any string and no longer the name of a field of the point.
   */
  key = 'record_id' as const;
  fields: Fields<CalibrationPoint> = [
    { key: 'record_value_applied', label: 'CALIBRATION_P.VALUE_APPLIED', required: true },
    { key: 'record_value_read', label: 'CALIBRATION_P.VALUE_READ', required: true },
    { key: 'record_range_min', label: 'CALIBRATION_P.RANGE_MIN', required: true },
    { key: 'record_range_max', label: 'CALIBRATION_P.RANGE_MAX', required: true },
  ];

  /**
   * A point has no status of its own: once its calibration is archived or cancelled, all its
   * points are locked.
   */
  protected isLocked(_point: CalibrationPoint, { calibration }: Sections): boolean {
    return isClosed(calibration);
  }
  protected async load() {
    // Neither call needs the other's answer, so they run side by side; if one fails, loading fails
    // as a whole.
    const [{ data: read }, { data: points }] = await Promise.all([
      this.cService.read(this.calibration_id, {}, { cache: 600 }),
      this.cService.getDetail(this.calibration_id),
    ]);
    const lines = points.items;
    // An empty record_id counts as none and also starts a new point.
    const item = this.record_id ? this.copyOf(lines, this.record_id) : new CalibrationPoint(this.calibration_id);
    return { item, lines, calibration: read.item };
  }
  protected add(point: CalibrationPoint) {
    return this.cService.addLine(this.calibration_id, point);
  }
  protected update(point: CalibrationPoint) {
    return this.cService.updateLine(this.calibration_id, point);
  }
}
