import { now, Row } from '../rows';
import { NATURE } from './assets';

/** Meters with their readings, newest first. */
function makeParameters(assets: Row[]): Row[] {
  const kinds = [
    { name: 'Running hours', unit: 'h', parameter_type: 1, start: 12000, step: 24 },
    { name: 'Bearing temperature', unit: '°C', parameter_type: 0, start: 55, step: 0 },
    { name: 'Pressure', unit: 'bar', parameter_type: 0, start: 6, step: 0 },
  ];
  return assets
    .filter((a) => a.asset_nature === NATURE.physical)
    .slice(0, 34)
    .map((asset, i) => {
      const { name, unit, parameter_type, start, step } = kinds[i % 3];
      const readings = Array.from({ length: 12 }, (_, k) => {
        const reading = step ? start - k * step : start + ((k * 7 + i) % 5);
        return { reading, diff: step, time: now(-k, '08:00:00') };
      });
      const limits = step ? [null, null, null, null] : [0.6, 0.8, 1.2, 1.4].map((share) => Math.round(start * share * 10) / 10);
      return {
        parameter_id: i + 1,
        parameter_code: `${asset.asset_code.replace(/[ /]/g, '-')}-${unit === 'h' ? 'H' : unit === 'bar' ? 'P' : 'T'}`,
        parameter_name: `${name} ${asset.asset_name}`,
        parameter_type,
        parameter_unit: unit,
        asset_id: asset.asset_id,
        parameter_alarm_low: limits[0],
        parameter_warning_low: limits[1],
        parameter_warning_high: limits[2],
        parameter_alarm_high: limits[3],
        parameter_last_value: readings[0].reading,
        parameter_last_cumul: step ? readings[0].reading : null,
        parameter_status_record_time: readings[0].time,
        parameter_description: '',
        readings,
      };
    });
}

export default ({ assets }: Record<'assets', Row[]>) => ({ parameters: makeParameters(assets) });
