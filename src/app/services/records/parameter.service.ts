import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, url } from '../api';
import { Resource } from '../resource';

/** A meter or measured value of an asset. */
export class Parameter {
  [freeField: `parameter_ff_${number}`]: string;
  parameter_id: Id | null = null;
  parameter_code = '';
  parameter_name = '';
  /** 0 measure, 1 cumulative, 2 non-cumulative */
  parameter_type = 0;
  asset_id: Id | null = null;
  parameter_alarm_low: number | null = null;
  parameter_alarm_high: number | null = null;
  parameter_warning_low: number | null = null;
  parameter_warning_high: number | null = null;
  parameter_unit = '';
  parameter_template = '';
  parameter_is_template = 0;
  parameter_time_range = '';
  parameter_description = '';
  parameter_last_value: number | null = null;
  parameter_last_cumul: number | null = null;
  parameter_last_warning_sent = '';
  parameter_last_alarm_sent = '';
  parameter_status_last_uptime = '';
  parameter_status_record_time = '';
  mp_id: Id | null = null;
  parameter_creation_time = '';
  parameter_creator = '';
  parameter_last_update_time = '';
  parameter_updater = '';
  asset = '';
  asset_code = '';
  mp = '';
  location = '';

  constructor() {
    for (let i = 1; i <= 10; i++) this[`parameter_ff_${i}`] = '';
  }
}

/** Readings with their limits, newest first. */
export interface ReadingSeries {
  alarm_high: number | null;
  alarm_low: number | null;
  warning_high: number | null;
  warning_low: number | null;
  labels: string[];
  values: number[];
  diffs: number[];
}

@Injectable({ providedIn: 'root' })
export class ParameterService extends Resource<Parameter> {
  protected path = url`assets/parameters`;
  protected override recordLists = ['chart.labels', 'chart.values', 'chart.diffs'];
  protected override list: CallOptions = { cache: 60 };

  postReadingValue(code: string, reading: number) {
    return this.api.post(this.at(code, 'readings'), { reading });
  }
  getAssetParameters(assetCode: string) {
    return this.api.get(url`assets/register/${assetCode}/parameters`);
  }
  browseDetails(code: string) {
    return this.api.get(this.at(code, 'readings'));
  }
}
