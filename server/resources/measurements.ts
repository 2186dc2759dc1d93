/*
 * Builds the routes for meters, stock-takings, calibrations, special assets, OEE records and
 * indicator groups. Each area function takes the factory and gives entries, which describe rows to
 * list and view, and mostly also special handlers keyed by method and path. The default export
 * runs these functions once and merges their results into one area. Handlers change the factory's
 * rows in place, so a later request reads what an earlier one wrote. Meter readings go through
 * addReading, which is exported so that a reading can also be stored without its route.
 */
import type { Factory } from '../factory';
import { NATURE } from '../factory/assets';
import { flat, label, matches, nextId, now, pick, Row } from '../rows';
import { Area, Call, done, Entry, find, page, Refused, Special } from '../store';
import { filesOf } from './files';
import { openTask } from './open-work';
import { assetView } from './views';

/** A value read from a meter; one outside its alarm limits is reported. */
export function addReading({ parameters }: Factory, code: string, value: number, task?: Row, time = now()): Row {
  const parameter = find({ rows: parameters, key: 'parameter_code', id: 'parameter_id' }, code);
  // The previous value and sum are taken here because the assignment further down overwrites both.
  const { parameter_type, parameter_last_value: last, parameter_last_cumul: sum } = parameter;
  // Type 2 sends an increment: a sum of 100 and a value of 5 give 105. For other types the value
  // itself is stored as the reading.
  const cumul = parameter_type === 2 ? (sum ?? 0) + value : value;
  // Type 1 sends a running total, so the difference is what counts: 130 after 100 gives 30. A
  // first reading has no last value and is counted from 0.
  const diff = parameter_type === 1 ? value - (last ?? 0) : value;
  // Newest first; the chart and the readings list show this order. The array must already exist,
  // which is why a new meter is created with an empty one.
  parameter.readings.unshift({ reading: cumul, diff, time });
  // The last value stays the raw one, even for type 2, while the sum has its own field. The next
  // difference or sum starts from these two.
  Object.assign(parameter, { parameter_last_value: value, parameter_last_cumul: cumul, parameter_status_record_time: time });
  if (task) Object.assign(task, { reading: value, parameter_last_value: value });
  const { parameter_alarm_high: high, parameter_alarm_low: low } = parameter;
  // Both limits belong to the alarm range: with a high limit of 80, a value of 80 is an alarm. The
  // null checks matter because JavaScript compares null as 0, so without them a missing high limit
  // would make every positive value an alarm.
  const alarm = (high !== null && value >= high) || (low !== null && value <= low);
  return {
    log_notice: { result_reading: alarm ? 'alarm' : 'normal', wo_issued: 0 },
    time,
    parameter_reading_value: diff,
    parameter_reading_cumul: cumul,
  };
}

/** Counting assets: what is read is looked up by tag or code, and each asset has one result. */
function stockTaking(factory: Factory): Area {
  const { assets, locations, people, stockTakings } = factory;
  const entry: Entry = {
    path: 'assets/inventory',
    key: 'code',
    id: 'id',
    rows: stockTakings,
    filter: { status: 'status' },
    view: (record) => ({
      ...flat(record),
      location_name: pick(locations, 'location_id', record.location_id).location_name ?? '',
      responsible_name: pick(people, 'employee_id', record.responsible_id).employee_name ?? '',
    }),
    row: ({ code, name, status }) => ({ code, name, status }),
    sections: ({ results }) => ({ indicators: indicators(results) }),
  };
  // Results of kinds 0, 0 and 1 give nb0 = 2, nb1 = 1 and nb2 = 0; a kind without results still
  // gets its key. The entry above may refer to this constant because its sections run only after
  // the setup is complete.
  const indicators = (results: Row[]) =>
    Object.fromEntries([0, 1, 2].map((kind) => [`nb${kind}`, results.filter(({ result }) => result === kind).length]));
  const open = ({ args }: Call) => find(entry, args[0]);
  // Makes a handler for one move in the chain 0, 5, 6, 7. The status must be exactly the one the
  // move starts from, so repeating a move or skipping one is refused with 412 before anything is
  // written.
  const step = (from: number, status: number, field: string) => (call: Call) => {
    const record = open(call);
    if (record.status !== from) throw new Refused(412, { message: 'Somebody else has done this already.' });
    const { time } = done(call);
    // The same time is stored and sent back, so the answer agrees with the record.
    Object.assign(record, { status, [field]: time });
    return { data: { time } };
  };
  return {
    entries: [entry],
    special: {
      'POST assets/inventory_start/:code': step(0, 5, 'start_time'),
      'POST assets/inventory_finish/:code': step(5, 6, 'finish_time'),
      'POST assets/inventory_confirm/:code': step(6, 7, 'confirm_time'),
      'GET assets/inventory/:code/results'(call) {
        const { q, result } = call.query;
        // The query holds text, so '1' has to become 1 before the strict comparison. Without a
        // result parameter Number gives NaN, which equals nothing, and the list is empty.
        const rows = open(call)
          .results.filter((row: Row) => row.result === Number(result))
          .map((row: Row) => {
            const asset = pick(assets, 'asset_id', row.asset_id);
            const { location_id, location } = pick(locations, 'location_id', asset.location_id);
            return { location_id, location, id: row.id, asset: label(asset, 'asset_'), remarks: row.remarks };
          })
          .filter((row: Row) => matches(row, q));
        // Paging comes before grouping, so a page is measured in rows and not in locations. A
        // location whose rows cross a page border gets a group on both pages.
        const { items, ...paging } = page<Row>(rows, call.query);
        const groups: Row[] = [];
        for (const { location_id, location, ...row } of items) {
          // A row is compared with the last group only: locations A, A, B give two groups, with
          // two rows and one. The length is tested first because an empty list has no last group
          // to compare with.
          if (!groups.length || groups.at(-1)!.location_id !== location_id) groups.push({ location_id, location, rows: [] });
          groups.at(-1)!.rows.push(row);
        }
        return { data: { ...paging, items: groups } };
      },
      'POST assets/inventory/:code/results'(call) {
        const { results, status } = open(call);
        // Counts are taken only between start and finish, which is status 5.
        if (status !== 5) throw new Refused(412, { message: 'This stock-taking is finished.' });
        for (const { epc_rfid, asset_code } of call.body.results) {
          // A tag, when sent, decides alone; the code is used only without one.
          const asset = assets.find((a) => (epc_rfid ? a.asset_epc_rfid === epc_rfid : a.asset_code === asset_code));
          // A tag or code that matches no asset is skipped, and the rest of the batch still
          // counts.
          if (!asset) continue;
          const expected = results.find((row: Row) => row.asset_id === asset.asset_id);
          // An asset that was not on the list is added with result 2. Sent again, it is found with
          // that result and stays as it is, so an asset gets no second row here.
          if (!expected) results.push({ id: nextId(results, 'id'), asset_id: asset.asset_id, result: 2, remarks: null });
          else if (expected.result === 0) expected.result = 1;
        }
        return { data: { indicators: indicators(results) } };
      },
      'PATCH assets/inventory/:code/details/:id'(call) {
        find({ rows: open(call).results, key: 'id', id: 'id' }, call.args[1])[call.body.field] = call.body.value;
        return { data: done(call) };
      },
    },
  };
}

/** Instruments on their way to the laboratory and back, with what was measured there. */
function calibrations(factory: Factory): Area {
  const { assets, suppliers } = factory;
  const entry: Entry = {
    path: 'assets/calibrations',
    key: 'calibration_id',
    id: 'calibration_id',
    rows: factory.calibrations,
    filter: { calibration_status: 'calibration_status' },
    view(record) {
      const { asset_code, asset_name } = pick(assets, 'asset_id', record.calibration_asset_id);
      const supplier = label(pick(suppliers, 'supplier_id', record.calibration_supplier_id), 'supplier_');
      return { ...flat(record), asset_code, asset_name, supplier };
    },
    row: (c) => ({ id: c.calibration_id, label: `${label(c, 'asset_')} ${c.calibration_planned_date}`, status: c.calibration_status }),
    sections: (record) => ({ attachments: filesOf(factory, 'calibration', record.calibration_id), details: record.points }),
  };
  // Gives the record's own array, not a copy, so that adding and removing points changes the
  // calibration itself.
  const points = ({ args }: Call): Row[] => find(entry, args[0]).points;
  // Points of all calibrations together. The array is new, but it holds the stored rows, so
  // changing a row found in it changes the calibration.
  const all = () => factory.calibrations.flatMap((record) => record.points);
  const key = { key: 'record_id', id: 'record_id' };
  return {
    entries: [entry],
    special: {
      'PATCH assets/calibrations/:id'(call) {
        const { field, value } = call.body;
        find(entry, call.args[0])[field] = value;
        return { data: { value } };
      },
      'GET assets/calibrations_records/:calibration': (call) => ({ data: { items: points(call) } }),
      'POST assets/calibrations_records/:calibration'(call) {
        // The number is drawn from all points because a change names only the point and not its
        // calibration; numbering within one calibration would make that address ambiguous.
        const record_id = nextId(all(), 'record_id');
        // The number comes after the body, so a record_id that was sent cannot replace it.
        points(call).push({ ...call.body, record_id });
        return { data: done(call, { id: record_id }) };
      },
      'PUT assets/calibrations_records/:point'(call) {
        Object.assign(find({ rows: all(), ...key }, call.args[0]), call.body);
        return { data: done(call) };
      },
      'DELETE assets/calibrations/:calibration/records/:point'(call) {
        const rows = points(call);
        // indexOf compares by identity, so it needs the stored row and the same array it is
        // removed from.
        rows.splice(rows.indexOf(find({ rows, ...key }, call.args[1])), 1);
        return { data: done(call) };
      },
    },
  };
}

/** Measuring instruments and computers are assets with addresses of their own. */
function specialAssets(factory: Factory): Area {
  const { assets, documents, workOrders } = factory;
  // Both kinds share the assets array, so the nature is what tells them apart in a list and what a
  // new row receives.
  const ofNature = (path: string, nature: number, sections: Entry['sections']): Entry => ({
    path,
    key: 'asset_code',
    id: 'asset_id',
    rows: assets,
    filter: { p: (asset) => asset.asset_nature === nature }, // every list is asked for by page
    view: (asset) => flat(assetView(factory, asset)),
    row: ({ asset_code: code, asset_name: name }) => ({ code, name }),
    sections,
    create: () => ({ asset_nature: nature, asset_disposal_status: 0 }),
  });
  return {
    entries: [
      ofNature('assets/instruments', NATURE.instrument, ({ asset_id, characteristics = [], calibration_settings = [] }) => {
        const history = factory.calibrations.filter((c) => c.calibration_asset_id === asset_id).map(flat);
        // With no history the length is 0, and spreading 0 adds nothing, so the key is left out
        // instead of being sent as an empty list.
        return { calibrations: calibration_settings, characteristics, ...(history.length && { calibrations_history: history }) };
      }),
      ofNature('assets/it-assets', NATURE.computer, ({ asset_id }) => ({
        details: {
          document: documents.filter((d) => d.asset_id === asset_id),
          attachment: filesOf(factory, 'asset', asset_id),
          wo: workOrders
            .filter((wo) => wo.wo_asset_id === asset_id)
            .map(({ wo_id, wo_name, wo_creation_time }) => ({ wo_id, wo_name, wo_creation_time })),
        },
      })),
    ],
  };
}

/**
 * Fits the shape of an entry's create function, hence the body that it receives but does not use.
 */
const added = (_: Row, call: Call): Row => {
  const { user, time } = done(call);
  return { added_by: user, added_time: time };
};
/** A change remembers who made it. */
const change = (entry: Entry) => (call: Call) => {
  const { user, time } = done(call);
  // The stamp is laid on after the body, so the fields that were sent cannot set who made the
  // change or when.
  Object.assign(find(entry, call.args[0]), call.body, { updated_by: user, updated_time: time });
  return { data: { user, time } };
};

function oee({ oeeFields, oeeRecords }: Factory): Area {
  const key = { key: 'code', id: 'id' };
  const entry: Entry = { path: 'assets/oee', ...key, rows: oeeRecords, row: ({ id, code }) => ({ id, code }), create: added };
  return {
    entries: [entry, { path: 'admin/oee_fields', ...key, rows: oeeFields }],
    special: { 'PUT assets/oee/:code': change(entry) },
  };
}

/** Indicators of one customer. */
function indicatorGroups(factory: Factory): Area {
  const entry: Entry = {
    path: 'customized_21247/21247_indicator_group',
    key: 'code',
    id: 'id',
    rows: factory.indicatorGroups,
    filter: { status: 'status' },
    view: (group) => ({ ...flat(group), responsible: label(pick(factory.people, 'employee_id', group.responsible_id), 'employee_') }),
    row: ({ code, name, status }) => ({ code, name, status }),
    lines: { details: 'id' },
    sections: ({ id, details = [] }) => ({ details, attachments: filesOf(factory, 'indicator-group', id) }),
    // A new group starts at 0; validation later sets 6 and stamps its own pair of fields, leaving
    // those for adding and updating alone.
    create: (body, call) => ({ status: 0, ...added(body, call) }),
  };
  const special: Special = {
    'PUT customized_21247/21247_indicator_group/:code': change(entry),
    'POST customized_21247/21247_indicator_group_valid/:code'(call) {
      const { user, time } = done(call);
      Object.assign(find(entry, call.args[0]), { status: 6, validated_by: user, validated_time: time });
      return { data: { user, time } };
    },
  };
  return { entries: [entry], special };
}

/** Meters with their readings. */
function meters(factory: Factory): Area {
  const { assets, locations, parameters, plans } = factory;
  return {
    entries: [
      {
        path: 'assets/parameters',
        key: 'parameter_code',
        id: 'parameter_id',
        rows: parameters,
        view(parameter) {
          // A meter has no location of its own here; it is reached through the asset the meter
          // belongs to.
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
        // Labels, values and differences come from the same readings in the same order, so one
        // index means one reading in all three. Readings are left out of the remaining fields, and
        // a meter without any gives three empty arrays.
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
        // The type becomes a number because addReading compares it strictly; the text '1' would
        // match neither special case. A missing type becomes 0, for which reading and difference
        // are both the plain value.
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
        // The task is looked up before the reading is stored. An unknown task gives 404 and a
        // closed work order 412, and the meter is then left untouched.
        const task = wo_task_id && openTask(factory, wo_task_id);
        // Because of ??, a value of 0 is kept and not replaced by the other field. Without a date
        // the default of addReading applies, the current time.
        return { data: done(call, addReading(factory, call.args[0], Number(value ?? reading), task, date)) };
      },
    },
  };
}

/** What is measured, counted and calibrated. */
export default (factory: Factory): Area => {
  // Merging copes with areas that have no special handlers, since Object.assign skips undefined.
  // If two areas used the same key, the later one in this list would win.
  const areas = [meters, stockTaking, calibrations, specialAssets, oee, indicatorGroups].map((area) => area(factory));
  return {
    entries: areas.flatMap(({ entries = [] }) => entries),
    special: Object.assign({}, ...areas.map(({ special }) => special)),
  };
};
