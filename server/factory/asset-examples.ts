/*
 * Fills up the record of the asset L2-FIL by changing the lists it is given, so they must already
 * hold that asset, PC-01 and at least one row each for L2-FIL in parameters, documents, plans and
 * requests. New rows are mostly copies of such a row with a new id and a few fields of their own.
 */
import { nextId, now, Row } from '../rows';
import { picture } from './pictures';

type Rows = Record<'assets' | 'parameters' | 'documents' | 'plans' | 'requests' | 'declined' | 'files', Row[]>;

/** How far its last reading is from the limits 0.6, 0.8, 1.2 and 1.4 times the usual value. */
const STATES = {
  'Valve temperature': 1,
  'Cooling water': 0.5,
  'Air pressure': 0.7,
  'Product temperature': 1.3,
  'Bearing temperature': 1.5,
};

/** One machine has a long list in each section of its record; the others have as much as chance gave them. */
export default ({ assets, parameters, documents, plans, requests, declined, files }: Rows) => {
  const asset = assets.find((a) => a.asset_code === 'L2-FIL')!;
  const name = asset.asset_name;
  /** Adds rows like the one that the machine has. */
  const add = (rows: Row[], owner: string, id: string, more: Row[]) => {
    // The first row of the machine is the pattern. Without one the copies would lack the owner's
    // id and belong to no asset. The id is asked for anew in each round, because the row before
    // has just joined the list.
    const like = rows.find((row) => row[owner] === asset.asset_id)!;
    for (const values of more) rows.push({ ...like, [id]: nextId(rows, id), ...values });
  };

  asset.characteristics.push({ name: 'Valves', value: '48', unit: 'pc' }, { name: 'Output', value: '24000', unit: 'bottles/h' });
  add(
    parameters,
    'asset_id',
    'parameter_id',
    Object.entries(STATES).map(([kind, share], i) => {
      // Index 0 is the latest reading, the others run from 50 to 53. With the limits 30, 40, 60
      // and 70, cooling water at 50 * 0.5 = 25 is below the low alarm, air pressure at 35 is in
      // the low warning range and bearing temperature at 75 is above the high alarm.
      const readings = Array.from({ length: 12 }, (_, k) => ({
        reading: k ? 50 + (k % 4) : 50 * share,
        diff: 0,
        time: now(-k, '08:00:00'),
      }));
      return {
        parameter_code: `L2-FIL-${i + 1}`,
        parameter_name: `${kind} ${name}`,
        parameter_type: 0,
        parameter_unit: kind === 'Air pressure' ? 'mbar' : '°C',
        parameter_alarm_low: 30,
        parameter_warning_low: 40,
        parameter_warning_high: 60,
        parameter_alarm_high: 70,
        parameter_last_value: readings[0].reading,
        readings,
      };
    }),
  );
  add(
    documents,
    'asset_id',
    'document_id',
    ['Spare parts', 'Valve settings', 'Risk assessment'].map((kind, i) => ({
      document_code: `DOC-FIL-${i + 1}`,
      document_name: `${kind} ${name}`,
    })),
  );
  add(
    plans,
    'mp_asset_id',
    'mp_id',
    ['Daily rinsing', 'Valve seals', 'Safety check'].map((kind, i) => ({ mp_code: `MP-FIL-${i + 1}`, mp_name: `${kind} ${name}` })),
  );
  // The copied request may belong to a work order, so wo_id is cleared along with the status.
  add(
    requests,
    'mr_asset_id',
    'mr_id',
    ['foams over', 'drips', 'stands still'].map((failure, i) => ({
      mr_name: `${name} ${failure}`,
      mr_request_time: now(-40 - i, '07:05:00'),
      mr_status: 0,
      wo_id: null,
    })),
  );
  // Changes an existing row instead of adding one, so the first declined request moves to this
  // machine.
  Object.assign(declined[0], { mr_asset_id: asset.asset_id, mr_name: `${name} hums`, mr_status: 9 });

  // Copied by hand, as the helper above takes its pattern from the filler's rows alone.
  const terminal = assets.find((a) => a.asset_code === 'PC-01')!;
  documents.push({
    ...documents[0],
    document_id: nextId(documents, 'document_id'),
    document_code: 'DOC-PC-1',
    document_name: `Set-up ${terminal.asset_name}`,
    asset_id: terminal.asset_id,
  });
  const photo = picture('machine').address;
  for (const file of ['nameplate.jpg', 'valves.jpg', 'inspection.pdf', 'recipes.xlsx', 'control cabinet.jpg']) {
    const ext = file.split('.')[1];
    files.push({ id: nextId(files, 'id'), kind: 'asset', owner: asset.asset_id, name: file, ext, base64: ext === 'jpg' ? photo : '' });
  }
  return {};
};
