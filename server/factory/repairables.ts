/*
 * Adds repairable parts to the factory: profiles, the single parts made after them, and the
 * movements of such parts. The parts are also pushed into the assets passed in, and the first one
 * gets a parameter and a document in the caller's lists, so those lists must be filled beforehand.
 * Links to places, suppliers and work orders come from index arithmetic and depend on the order of
 * the input.
 */
import { nextId, now, Row } from '../rows';
import { NATURE } from './assets';
import { picture } from './pictures';

const KINDS =
  'Motor 4 kW,Motor 7.5 kW with brake,Gearbox,Pump head,Servo drive,Frequency converter,Filling valve with level probe,Hydraulic cylinder,Fan,Heat exchanger';

type Before = Record<'assets' | 'documents' | 'locations' | 'parameters' | 'stocks' | 'suppliers' | 'workOrders', Row[]>;

/** Parts that are repaired rather than replaced: assets, each made after a profile, on their way between stores, machines and suppliers. */
export default ({ assets, documents, locations, parameters, stocks, suppliers, workOrders }: Before) => {
  // At least five of these must exist, as whereabouts takes places[4].
  const places = assets.filter((a) => a.asset_nature === NATURE.location);
  const [store] = stocks;
  const profiles = KINDS.split(',').map((name, i): Row => ({
    profile_id: i + 1,
    asset_nature: NATURE.repairable,
    asset_code: `PF-${String(i + 1).padStart(2, '0')}`,
    asset_name: name,
    asset_model: `R${i + 1}`,
    manufacturer_id: suppliers[(i * 3) % suppliers.length].supplier_id,
    location_id: store.id,
    asset_category_id: 1,
    asset_class_id: 4,
    asset_type_id: 3,
    asset_description: i % 2 ? '' : `<p>Send a broken one away <b>with</b> its test sheet.</p>`,
    asset_creation_time: '2024-03-01 08:00:00',
    asset_creator: 'E004 Sven Olsen',
    asset_last_update_time: '2025-02-11 13:20:00',
    asset_updater: 'E004 Sven Olsen',
  }));

  /** In the store, in the workshop, on a machine, at a supplier, nowhere. */
  const whereabouts = [
    { in_organization: 1 },
    { in_organization: 2 },
    { in_organization: 0, at_fl_id: places[4].asset_id },
    { in_organization: 0, at_supplier_id: suppliers[2].supplier_id },
    { in_organization: 0, in_location: locations[2].location },
  ];
  // Read once, before the push below; the parts count up from it, so no asset may be added in
  // between.
  const first = nextId(assets, 'asset_id');
  const repairables = Array.from({ length: 32 }, (_, i): Row => {
    const profile = profiles[i % (profiles.length - 1)]; // none of the last
    // The whereabouts go round in fives: the first part, the sixth, the eleventh and so on are in
    // the store, and these are also the ones with a picture.
    return {
      asset_id: first + i,
      asset_code: i === 7 ? 'REP 8' : `REP-${String(i + 1).padStart(3, '0')}`,
      asset_name: profile.asset_name,
      asset_nature: NATURE.repairable,
      asset_status: 1,
      asset_model: profile.asset_model,
      asset_serial_number: `RSN-${900 + i * 7}`,
      asset_class_id: 4,
      profile_id: profile.profile_id,
      base64: i % 5 ? '' : picture('part').address,
      ...whereabouts[i % 5],
    };
  });
  assets.push(...repairables);
  const [{ asset_id, asset_name }] = repairables;
  // The same object already sits in assets, so these details show up there too.
  Object.assign(repairables[0], {
    asset_acquisition_price: 1250,
    asset_manufacture_date: '2021-02-03',
    asset_installation_date: '0000-00-00',
    asset_service_start_date: '2021-03-15',
    asset_warranty_date: '2023-03-14',
    asset_description: '<p>Drain the <b>oil</b> before it is sent away.</p>',
    asset_creation_time: '2021-03-01 08:00:00',
    asset_creator: 'E004 Sven Olsen',
  });
  // A copy of the first parameter under its own id. It needs a new readings list, or it would
  // share the one that the first parameter holds.
  parameters.push({
    ...parameters[0],
    parameter_id: nextId(parameters, 'parameter_id'),
    parameter_code: 'REP-001-H',
    parameter_name: `Running hours ${asset_name}`,
    asset_id,
    readings: [],
  });
  documents.push({
    ...documents[0],
    document_id: nextId(documents, 'document_id'),
    document_code: 'DOC-REP-1',
    document_name: `Test sheet ${asset_name}`,
    document_basename: 'test-sheet',
    document_upload_time: now(-90, '11:20:00'),
    asset_id,
  });

  // Every third movement, from the first on, has type 0 and brings in a new part by profile, code
  // and price; the others move an existing part. Those read workOrders[i] without wrapping, the
  // last at i = 32, so at least 33 work orders are needed.
  const repairableMovements = Array.from({ length: 34 }, (_, i): Row => {
    const movement_type = i % 3 ? 1 : 0;
    const profile = profiles[i % 10];
    const repairable = repairables[i % 32];
    const supplier = suppliers[i % suppliers.length];
    // Status 0 falls on i = 26, 27, 29, 30, 31 and 33; the rest have 6. The creation lies a day
    // before the movement, except at i = 31, where the movement time is all zeros.
    const head = {
      movement_id: 501 + i,
      movement_type,
      movement_status: i > 25 && i % 4 ? 0 : 6,
      movement_time: i === 31 ? '0000-00-00 00:00:00' : now(i - 34, '09:40:00'),
      movement_creation_time: now(i - 35, '15:10:00'),
      supplier_id: supplier.supplier_id,
      movement_delivery_note: `DN ${7000 + i}`,
    };
    if (!movement_type) {
      return {
        ...head,
        profile_id: profile.profile_id,
        new_repairable_code: `REP-${200 + i}`,
        repairable_sn: `RSN-${3000 + i}`,
        repairable_price: 480 + i,
        movement_location_id: store.id,
      };
    }
    return {
      ...head,
      repairable_id: repairable.asset_id,
      wo_id: workOrders[i].wo_id,
      movement_from: '_workshop',
      movement_to: ['to_warehouse', 'supplier', 'to_functional_location', 'to_workshop'][i % 4],
      movement_to_fl_id: places[i % places.length].asset_id,
      movement_to_stock_id: store.id,
    };
  }).reverse();
  return { profiles, repairables, repairableMovements };
};
