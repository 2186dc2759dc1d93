/*
 * Builds rows for meters, calibrations, stock takings, OEE records and indicator groups out of the
 * assets, locations, suppliers and people handed in. The default export makes the meters first,
 * because the two extra ones are copies of the first, and then turns to the instruments and the
 * rest. Rows are shared by reference, so some steps also write to the assets of the caller:
 * calibration settings go onto instruments, RFID tags onto three assets. Fixed codes such as P 201
 * or L3-DEP, and fixed positions in suppliers and people, have to exist, or the build throws.
 */
import { label, nextId, now, Row } from '../rows';
import { NATURE } from './assets';
import type { Person } from './people';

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
      // The index counts only the physical assets left by the filter, so the three kinds take
      // turns among them: the first, fourth and seventh get running hours.
      const { name, unit, parameter_type, start, step } = kinds[i % 3];
      const readings = Array.from({ length: 12 }, (_, k) => {
        // A counter had less on it earlier, so going back subtracts the step: 12000, 11976, 11952.
        // A step of 0 marks a gauge, which wavers 0 to 4 above its start; for the second asset
        // that gives 56, 58, 55.
        const reading = step ? start - k * step : start + ((k * 7 + i) % 5);
        return { reading, diff: step, time: now(-k, '08:00:00') };
      });
      // Low alarm, low warning, high warning, high alarm, in the order in which they are read
      // below. A start of 55 gives 33, 44, 66 and 77; a start of 6 gives 3.6, 4.8, 7.2 and 8.4, so
      // that pressures, which reach 10, also pass their upper limits. A counter has none.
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
        parameter_is_template: 0,
        parameter_template: '',
        mp_id: null,
        readings,
      };
    });
}

/** A meter whose readings are added up, and one without limits. */
function addMeters(parameters: Row[], assets: Row[]) {
  const meter = (asset_code: string, more: Row, readings: number[]) => {
    const { asset_id, asset_name } = assets.find((a) => a.asset_code === asset_code)!;
    // The list must not be empty, since reduce has no start value here and would throw.
    let sum = readings.reduce((a, b) => a + b);
    // The first meter counts running hours and has null limits, so its copies have none either.
    // Later fields win over earlier ones: the name has to follow the spread of more, which holds
    // only its first half. The total is read for the last cumulated value before the readings
    // below count it down.
    parameters.push({
      ...parameters[0],
      parameter_id: nextId(parameters, 'parameter_id'),
      asset_id,
      ...more,
      parameter_name: `${more['parameter_name']} ${asset_name}`,
      parameter_last_value: readings[0],
      parameter_last_cumul: more['parameter_type'] === 2 ? sum : null,
      readings: readings.map((diff, k) => {
        // Type 2 shows the total as it stood after each amount, newest first: 12, 9, 15, 11, 8 add
        // up to 55, and the readings are 55, 43, 34, 19, 8. Other types show the value itself.
        const reading = more['parameter_type'] === 2 ? sum : diff;
        sum -= diff;
        return { reading, diff, time: now(-k, '08:00:00') };
      }),
    });
  };
  meter(
    'P 201',
    { parameter_code: 'P 201-V', parameter_name: 'Water drawn by', parameter_type: 2, parameter_unit: 'm³' },
    [12, 9, 15, 11, 8],
  );
  meter('BOI-1', { parameter_code: 'BOI-1-F', parameter_name: 'Flue gas', parameter_type: 0, parameter_unit: '°C' }, [182, 179, 188]);
}

/**
 * Stands in a date field for a step that has not happened; it is no calendar day and has to be
 * compared as text.
 */
const NO_DATE = '0000-00-00';

/** Each instrument was calibrated before, and is on its way again; some were never sent, so that nothing is known of them. */
function makeCalibrations(instruments: Row[], suppliers: Row[]): Row[] {
  const day = (days: number) => now(days).slice(0, 10);
  // The value read lies 0.2 above the one applied and so within the range of 0.5 either way: 50
  // gives 50.2 between 49.5 and 50.5.
  const point = (record_id: number, calibration_id: number, applied: number) => ({
    record_id,
    calibration_id,
    record_value_applied: `${applied}`,
    record_value_read: `${applied + 0.2}`,
    record_range_min: `${applied - 0.5}`,
    record_range_max: `${applied + 0.5}`,
  });
  const former = instruments.map(() => 8);
  // Current rows come first, former ones (status 8) after them, and the index wraps round the
  // instruments. Six instruments get twelve rows, one of each sort; four get eight rows, of which
  // only the last two are former ones, because the slice cuts the rest.
  return [...[2, 0, 1, 2, 9, 0], ...former].slice(0, instruments.length * 2).map((status, i) => {
    const instrument = instruments[i % instruments.length];
    const calibration_id = 41 + i;
    // Status 0 and 9 count as not sent, 1 as sent but not back, 2 and 8 as both. Dates, and the
    // measured points further down, hang on these two flags.
    const sent = status > 0 && status < 9;
    const back = sent && status > 1;
    return {
      calibration_id,
      calibration_name: `Yearly calibration ${instrument.asset_name}`,
      calibration_instrument_number: `INS-${700 + (i % instruments.length)}`,
      calibration_asset_id: instrument.asset_id,
      calibration_supplier_id: i % 3 ? suppliers[2].supplier_id : null,
      calibration_planned_date: day(status === 8 ? -380 : 10 - i),
      calibration_sent_date: sent ? day(status === 8 ? -375 : -9) : NO_DATE,
      calibration_returned_date: back ? day(status === 8 ? -360 : -1) : NO_DATE,
      calibration_certificate_date: status === 8 ? day(-361) : NO_DATE,
      calibration_certificate_number: status === 8 ? `C-${3000 + i}` : null,
      calibration_result: status === 8 ? 1 + Number(i % 5 === 0) : status === 1 ? 0 : null,
      calibration_status: status,
      calibration_remarks: i % 4 ? '' : 'Handle with care <5 °C',
      calibration_ff_1: i % 2 ? 'Hall 3' : '',
      calibration_ff_2: '',
      points: back ? [0, 50, 100].map((applied, k) => point(i * 10 + k + 1, calibration_id, applied)) : [],
    };
  });
}

/** What is planned for an instrument; not every one is calibrated. */
function addCalibrationSettings(instruments: Row[], suppliers: Row[]) {
  instruments.slice(0, 4).forEach((instrument, i) => {
    // An even index gets both settings, an odd one only the inactive one. The type follows from
    // that: 1 goes with the active setting and 2 with the inactive one, since an odd index begins
    // with 0 at k = 0.
    instrument['calibration_settings'] = [1, 0].slice(i % 2).map((active, k) => ({
      calibration_name: active ? 'Yearly calibration' : 'Check before the audit',
      calibration_type_id: 1 + ((i + k) % 2),
      calibration_period: active ? 12 : 36,
      calibration_preparation: 14,
      calibration_next_date: now(40 + i).slice(0, 10),
      calibration_certificate_date: now(-320 + i).slice(0, 10),
      calibration_certificate_number: `C-${3000 + i}`,
      calibration_release_status: String(active),
      supplier: label(suppliers[2], 'supplier_'),
    }));
  });
}

/** Who counts what where: 0 not done, 1 found, 2 found though nobody expected it. */
function makeStockTakings(assets: Row[], locations: Row[], people: Person[]): Row[] {
  // What the browser's reader finds: two assets of line 3, one of another place, and a tag that nobody knows.
  ['L3-DEP', 'L3-RIN', 'PK1-PAL'].forEach((code, i) => {
    assets.find((a) => a.asset_code === code)!['asset_epc_rfid'] = `E20000${i + 1}`;
  });
  let id = 0;
  const kept = assets.filter((a) => a.asset_nature !== NATURE.location);
  const stockTaking = (code: string, place: string, status: number, resultOf: (i: number) => number = () => 0) => {
    const location = locations.find((l) => l.location_code === place)!;
    // Locations form a nested set: whatever lies inside a place has its lft between the lft and
    // rgt of that place. The place itself is included, as its own lft passes the test.
    const inside = locations.filter(({ lft }) => lft >= location.lft && lft <= location.rgt);
    return {
      id: ++id,
      code,
      name: `${location.location_name}, yearly count`,
      description: '',
      status,
      schedule_time: now(-3, '08:00:00'),
      target_time: now(4, '18:00:00'),
      start_time: status > 0 ? now(-2, '08:12:00') : null,
      finish_time: status > 5 ? now(-1, '16:40:00') : null,
      location_id: location.location_id,
      responsible_id: people[1 + (id % 4)].employee_id,
      updated_time: now(-1, '16:40:00'),
      updated_by: '',
      results: inside.flatMap(({ location_id }) =>
        kept
          .filter((a) => a.location_id === location_id)
          .map(({ asset_id }, i) => ({
            id: ++id * 10,
            asset_id,
            result: resultOf(i),
            remarks: i % 6 ? null : 'Label is hard to read',
          })),
      ),
    };
  };
  // The index given to a result function starts anew in each location. With i > 6, the first seven
  // assets of every place stay 0 and only further ones become 1; i % 3 goes 0, 1, 2 in each place.
  return [
    stockTaking('INV-0006', 'L3', 5),
    stockTaking('INV-0005', 'PLANT', 5, (i) => Number(i > 6)),
    stockTaking('INV 4', 'WS', 0),
    stockTaking('INV-0003', 'PK1', 6, (i) => Number(i > 0)),
    stockTaking('INV-0002', 'UT', 7, () => 1),
    stockTaking('INV-0001', 'WH', 7, (i) => i % 3),
  ];
}

/** The customer decides which figures an OEE record has. */
const oeeFields: Row[] = [
  {
    id: 1,
    group: 'Shift',
    children: [
      { name: 'oee_01', description: 'Line', type: 'select', required: 1, readonly: 0, unit: '' },
      { name: 'oee_02', description: 'Date', type: 'date', required: 0, readonly: 0, unit: '' },
      { name: 'oee_03', description: 'Start', type: 'time', required: 0, readonly: 0, unit: '' },
      { name: 'oee_04', description: 'Closed on', type: 'date', required: 0, readonly: 1, unit: '' },
    ],
  },
  {
    id: 2,
    group: 'Output',
    children: [
      { name: 'oee_05', description: 'Good bottles', type: 'number', required: 1, readonly: 0, unit: 'pc' },
      { name: 'oee_06', description: 'Rejected bottles', type: 'number', required: 0, readonly: 0, unit: 'pc' },
      { name: 'oee_07', description: 'Planned output', type: 'number', required: 0, readonly: 1, unit: 'pc' },
      { name: 'oee_08', description: 'Remarks', type: 'text', required: 0, readonly: 0, unit: '' },
    ],
  },
];
/**
 * Newest first, from OEE-0034 down to OEE-0001. The keys must match the names in oeeFields, and
 * figures are kept as text. Only the newest record has no closing date; the others closed one day
 * after their own.
 */
const makeOee = (): Row[] =>
  Array.from({ length: 34 }, (_, i) => ({
    id: 34 - i,
    code: `OEE-${String(34 - i).padStart(4, '0')}`,
    oee_01: `Line ${1 + (i % 3)}`,
    oee_02: now(-i).slice(0, 10),
    oee_03: now(-i, '06:00').slice(0, 16),
    oee_04: i ? now(-i + 1).slice(0, 10) : '',
    oee_05: String(182000 - i * 310),
    oee_06: String(400 + i * 7),
    oee_07: '190000',
    oee_08: '',
    added_by: 'E003 Tina Brandt',
    added_time: now(-i, '14:05:00'),
    updated_by: '',
    updated_time: '',
  }));

/**
 * Only the group with status 6 carries a validation. Groups at an odd index have one detail
 * instead of two, and ids in steps of ten keep details apart: 1, 2, 11, 21, 22, 31.
 */
const makeIndicatorGroups = (people: Person[]): Row[] =>
  [0, 5, 6, 9].map((status, i) => ({
    id: 4 - i,
    code: `IG-000${4 - i}`,
    name: ['Energy', 'Safety', 'Quality', 'Noise'][i],
    status,
    responsible_id: people[1 + i].employee_id,
    assign_date: now(-8 - i).slice(0, 10),
    schedule_time: now(12 + i, '09:00').slice(0, 16),
    is_important: i % 2 ? 'N' : 'Y',
    added_by: 'E002 Martin Keller',
    added_time: now(-9 - i, '10:00:00'),
    updated_by: '',
    updated_time: '',
    validated_by: status === 6 ? 'E002 Martin Keller' : '',
    validated_time: status === 6 ? now(-2, '11:00:00') : '',
    details: ['per bottle', 'per shift']
      .slice(i % 2)
      .map((what, k) => ({ id: 10 * i + k + 1, indicator_id: null, indicator_name: `Use ${what}` })),
  }));

type Before = Record<'assets' | 'locations' | 'suppliers', Row[]> & { people: Person[] };

export default ({ assets, locations, suppliers, people }: Before) => {
  const parameters = makeParameters(assets);
  addMeters(parameters, assets);
  const instruments = assets.filter((a) => a.asset_nature === NATURE.instrument);
  addCalibrationSettings(instruments, suppliers);
  return {
    parameters,
    calibrations: makeCalibrations(instruments, suppliers),
    stockTakings: makeStockTakings(assets, locations, people),
    oeeFields,
    oeeRecords: makeOee(),
    indicatorGroups: makeIndicatorGroups(people),
  };
};
