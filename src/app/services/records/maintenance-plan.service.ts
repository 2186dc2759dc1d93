/*
 * Describes a maintenance plan, turns its coded values into text keys, and reads, changes or
 * releases plans on the server. A plan carries a number or letter for status, period unit and
 * behaviour; the three lookup methods of `MpService` find the key for it in the tables above the
 * class and give an empty string for an unknown value.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, url } from '../api';
import { Resource } from '../resource';

export class MaintenancePlan {
  mp_code = '';
  mp_name = '';
  mp_asset_id: Id | null = null;
  mp_type_id: Id | null = null;
  mp_priority_id: Id | null = null;
  mp_speciality_id: Id | null = null;
  /** "P" strictly periodic, "S" from the start date, "F" from the finish date */
  mp_behavior = '';
  behavior = '';
  /**
   * Counts in units of `mp_period_unit`: 3 with "M" means three months.
   */
  mp_period: number | null = null;
  /** "C" customised, "H" hours, "D" days, "W" weeks, "M" months, "Y" years */
  mp_period_unit = '';
  period = '';
  mp_duration = '';
  mp_description = '';
  mp_template = '';
  /** 0 inactive, 1 active, 2 on hold */
  mp_status: number | null = null;
  mp_next_date = '';
  mp_last_finish_time = '';
  mp_preparation: number | null = null;
  mp_cost_center_id: Id | null = null;
  cost_center = '';
  mp_responsible_id: Id | null = null;
  employee_name = '';
  mp_meter_next_threshold = '';
  mp_meter_last_execution = '';
  mp_creation_time = '';
  mp_creator = '';
  mp_last_update_time = '';
  mp_updater = '';
  mp_saturday: number | null = null;
  status = '';
  asset_code = '';
  asset_name = '';
  type_code = '';
  type_name = '';
  priority_code = '';
  priority_name = '';
  speciality_code = '';
  speciality_name = '';
}

/**
 * The position is the status number, so the order must match `mp_status`: 2 finds `ON_HOLD`.
 */
export const statuses = ['INACTIVE', 'ACTIVE', 'ON_HOLD'];
export const periods: Record<string, string> = {
  C: 'MP_P.CUSTOMIZED_PERIOD',
  H: 'MP_P.HOUR_S',
  D: 'MP_P.DAY_S',
  W: 'MP_P.WEEK_S',
  M: 'MP_P.MONTH_S',
  Y: 'MP_P.YEAR_S',
};
export const behaviours: Record<string, string> = { P: 'MP_P.STRICTLY_PERIODIC', S: 'MP_P.ON_START_DATE', F: 'MP_P.ON_FINISH_DATE' };

@Injectable({ providedIn: 'root' })
export class MpService extends Resource<MaintenancePlan> {
  protected path = url`engineering/maintenance_plans`;
  protected override recordLists = ['mp_tasks', 'mp_tasks.rows', 'wos', 'documents'];
  protected override list: CallOptions = { cache: 60 };

  /** At the date given, or at once as a step after another work order. */
  releaseWorkOrder(code: string, release: { mp_next_date: string } | { immediate_release: 1; wo_previous_wo_id: Id }) {
    // An immediate release must name the preceding work order as well, and its flag can only be
    // the number 1.
    return this.api.post(this.at(code, 'release_wo'), release);
  }
  getStatus(status: number | null): string {
    // `??` keeps status 0, which finds `INACTIVE`. Null becomes index -1, where an array holds
    // nothing, and so ends as an empty string.
    return statuses[status ?? -1] ?? '';
  }
  getPeriod(unit: string): string {
    return periods[unit] ?? '';
  }
  getBehaviour(behaviour: string): string {
    return behaviours[behaviour] ?? '';
  }
}
