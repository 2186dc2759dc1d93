import type { Factory } from '../factory';
import { tasksOf } from '../factory/work-orders';
import { flat, label, now, pick, Row } from '../rows';
import { Area, done, find } from '../store';

/** A value read from a meter; one outside its alarm limits is reported. */
export function addReading({ parameters }: Factory, code: string, value: number, task?: Row, time = now()): Row {
  const parameter = find({ rows: parameters, key: 'parameter_code', id: 'parameter_id' }, code);
  parameter.readings.unshift({ reading: value, diff: value - (parameter.parameter_last_value ?? 0), time });
  Object.assign(parameter, { parameter_last_value: value, parameter_status_record_time: time });
  if (task) Object.assign(task, { reading: value, parameter_last_value: value });
  const { parameter_alarm_high: high, parameter_alarm_low: low } = parameter;
  const alarm = (high !== null && value >= high) || (low !== null && value <= low);
  return {
    log_notice: { result_reading: alarm ? 'alarm' : 'normal', wo_issued: 0 },
    time,
    parameter_reading_value: value,
    parameter_reading_cumul: value,
  };
}

/** Meters with their readings. */
export default (factory: Factory): Area => {
  const { assets, locations, parameters, plans, workOrders } = factory;
  return {
    entries: [
      {
        path: 'assets/parameters',
        key: 'parameter_code',
        id: 'parameter_id',
        rows: parameters,
        view(parameter) {
          const asset = pick(assets, 'asset_id', parameter.asset_id);
          const place = pick(locations, 'location_id', asset.location_id).location ?? '';
          return {
            ...flat(parameter),
            asset: label(asset, 'asset_'),
            asset_code: asset.asset_code ?? '',
            location: place,
            mp: label(pick(plans, 'mp_id', parameter.mp_id), 'mp_'),
          };
        },
        row: (p) => ({ id: p.parameter_id, code: p.parameter_code, label: label(p, 'parameter_') }),
        sections: ({ readings = [], ...parameter }) => ({
          chart: {
            alarm_high: parameter.parameter_alarm_high,
            alarm_low: parameter.parameter_alarm_low,
            warning_high: parameter.parameter_warning_high,
            warning_low: parameter.parameter_warning_low,
            labels: readings.map((r: Row) => r.time),
            values: readings.map((r: Row) => r.reading),
            diffs: readings.map((r: Row) => r.diff),
          },
        }),
        create: ({ parameter_type }) => ({
          parameter_type: Number(parameter_type ?? 0),
          parameter_last_value: null,
          parameter_creation_time: now(),
          readings: [],
        }),
      },
    ],
    special: {
      'GET assets/parameters/:code/readings': ({ args }) => ({
        data: { items: find({ rows: parameters, key: 'parameter_code', id: 'parameter_id' }, args[0]).readings },
      }),
      'POST assets/parameters/:code/readings'(call) {
        const { value, reading, wo_task_id, date } = call.body;
        const task = wo_task_id && find({ rows: workOrders.flatMap(tasksOf), key: 'wo_task_id', id: 'wo_task_id' }, wo_task_id);
        return { data: done(call, addReading(factory, call.args[0], Number(value ?? reading), task, date)) };
      },
    },
  };
};
