/*
 * Builds the locations, the assets, their exchanges and their groups from short text lists and
 * counters, so the same input gives the same records apart from the times. Locations come first,
 * because assets look up their place by its code. Then parents, movements and disposals are
 * written into the finished assets, and groups are formed last from where the assets are by then.
 * Several examples are picked by their position in the asset list, so the order of the text lists
 * matters.
 */
import { label, now, Row } from '../rows';
import type { Codes } from './codes';
import type { Person } from './people';
import { picture } from './pictures';

/** The places as a tree: code:name with what lies inside. */
const PLACES: [string, string[]][] = [
  ['H1:Filling hall', ['L1:Line 1', 'L2:Line 2', 'L3:Line 3']],
  ['H2:Packing hall', ['PK1:Packing 1', 'PK2:Packing 2']],
  ['UT:Utilities', ['UT/AIR:Compressed air', 'UT/WAT:Water', 'UT/EN:Energy']],
  ['WH:Warehouse', ['WH1:Raw material', 'WH2:Finished goods']],
  ['WS:Workshop', []],
];

/** With nested-set bounds, as the server gives them. */
function makeLocations(): Row[] {
  // Ids follow the order in which places are visited, parent before children: the plant gets 1, H1
  // gets 2, L1 gets 3.
  const locations: Row[] = [];
  let bound = 0;
  // Takes one number on the way in and one on the way out, with everything inside numbered in
  // between. The plant starts at 1, H1 at 2, L1 has 3 and 4, L2 has 5 and 6, L3 has 7 and 8, so H1
  // ends at 9. All that lies in a place therefore has bounds between its lft and rgt.
  const add = (text: string, parent: Row | null, level: number, below: (location: Row) => void) => {
    const [code, name] = text.split(':');
    const location: Row = {
      location_id: locations.length + 1,
      location_code: code,
      location_name: name,
      parent_id: parent?.location_id ?? 0,
      level,
      lft: ++bound,
    };
    location.location = `${code} ${name}`;
    locations.push(location);
    below(location);
    // Has to wait until the callback has added everything inside, or the bounds would not enclose
    // it.
    location.rgt = ++bound;
    // A place with nothing inside has bounds next to each other, as the workshop with 30 and 31.
    location.has_children = location.rgt - location.lft > 1 ? 1 : 0;
  };
  add('PLANT:Bottling plant', null, 1, (plant) =>
    PLACES.forEach(([hall, areas]) => add(hall, plant, 2, (place) => areas.forEach((area) => add(area, place, 3, () => {})))),
  );
  return locations;
}

/**
 * Holds code:name:class; the line is put in front of the code and after the name, so FIL becomes
 * L1-FIL, L2-FIL and L3-FIL. The class is an id from the code lists, given there by position.
 */
const LINE =
  'DEP:Depalletiser:1,RIN:Rinser:1,FIL:Filler:1,CAP:Capper:1,LAB:Labeller:1,CV1:Infeed conveyor:3,CV2:Outfeed conveyor:3,CHK:Level inspector:1';
const PACKING = 'CAS:Case packer:2,TAP:Tape sealer:2,PAL:Palletiser:2,WRP:Stretch wrapper:2,CV3:Case conveyor:3';
/** code:name:location:class; codes hold what people really write. */
const OTHERS =
  'CMP/01:Compressor 1:UT/AIR:5,CMP/02:Compressor 2:UT/AIR:5,DRY/01:Air dryer:UT/AIR:5,P 101:Feed pump:UT/WAT:4,P 102:Feed pump stand-by:UT/WAT:4,' +
  'P 201:Cooling pump:UT/WAT:4,P 202:Cooling pump stand-by:UT/WAT:4,SOF-1:Water softener:UT/WAT:4,CT-1:Cooling tower:UT/WAT:4,CHL-1:Chiller 1:UT/EN:5,' +
  'CHL-2:Chiller 2:UT/EN:5,BOI-1:Steam boiler:UT/EN:5,TRF-1:Transformer:UT/EN:5,GEN-1:Emergency generator:UT/EN:5,FL-01:Fork-lift 1:WH1:6,FL-02:Fork-lift 2:WH1:6,' +
  'FL-03:Fork-lift 3:WH2:6,FL-04:Reach truck:WH2:6,RCK-1:High-bay rack:WH2:6,DOR-1:Loading dock 1:WH2:3,DOR-2:Loading dock 2:WH2:3,LTH-1:Lathe:WS:1,DRL-1:Pillar drill:WS:1,' +
  'WLD-1:Welding set:WS:1,PRS-1:Hydraulic press:WS:4,CRN-1:Bridge crane:H2:6,AHU-1:Air handling unit:H1:5,AHU-2:Air handling unit:H2:5,SYR-1:Syrup room mixer:H1:1,CIP-1:Cleaning unit:H1:4';
/**
 * Code and name are enough here and in the next two lists, as place, class and nature are the same
 * for a whole list and are set in makeAssets.
 */
const INSTRUMENTS = 'TH-01:Thermometer,PG-01:Pressure gauge,MM-01:Multimeter,CA-01:Caliper,SC-01:Bench scale,VB-01:Vibration meter';
const COMPUTERS = 'PC-01:Line 1 terminal,PC-02:Line 2 terminal,TAB-01:Workshop tablet,SRV-01:Plant server,PRN-01:Label printer';
const MOULDS = 'MLD-05:Blow mould 0.5 l,MLD-10:Blow mould 1.0 l,MLD-15:Blow mould 1.5 l,MLD-20:Blow mould 2.0 l,MLD-33:Blow mould 0.33 l';

/** By class. */
const PHOTOS = ['machine', 'machine', 'machine', 'machine', 'pump', 'pump', 'vehicle', 'gauge', 'gauge', 'part'];

/** What `asset_nature` means. */
export const NATURE = { physical: 0, location: 1, repairable: 2, tool: 3, mould: 7, instrument: 8, computer: 9 };

/**
 * Collects all assets as short tuples first and then turns them into records, with position + 1 as
 * id. Three lines of 8 machines take the positions 0 to 23, two packing lines of 5 take 24 to 33,
 * and the others begin at 34. The decisions and exchanges below use such positions, so a new entry
 * belongs after those in use, or the examples land on different assets.
 */
function makeAssets(locations: Row[], codes: Codes, people: Person[], suppliers: Row[]): Row[] {
  const plan: [code: string, name: string, location: string, classId: number, nature: number][] = [];
  // Commas and colons separate the parts, so neither can occur in a code or a name.
  const split = (text: string) => text.split(',').map((part) => part.split(':'));
  for (const line of ['L1', 'L2', 'L3'])
    split(LINE).forEach(([code, name, type]) => plan.push([`${line}-${code}`, `${name} ${line}`, line, Number(type), 0]));
  for (const line of ['PK1', 'PK2'])
    split(PACKING).forEach(([code, name, type]) => plan.push([`${line}-${code}`, `${name} ${line}`, line, Number(type), 0]));
  split(OTHERS).forEach(([code, name, location, type]) => plan.push([code, name, location, Number(type), 0]));
  // Each location is an asset too and lies in itself. Class 0 matches no code, so its category,
  // class and type become null and it joins no group.
  for (const l of locations) plan.push([`LOC-${l.location_code}`, l.location_name, l.location_code, 0, NATURE.location]);
  split(INSTRUMENTS).forEach(([code, name]) => plan.push([code, name, 'WS', 7, NATURE.instrument]));
  split(COMPUTERS).forEach(([code, name]) => plan.push([code, name, 'WS', 8, NATURE.computer]));
  split(MOULDS).forEach(([code, name]) => plan.push([code, name, 'WS', 9, NATURE.mould]));

  return plan.map(([asset_code, asset_name, place, classId, asset_nature], i) => {
    // Undefined for class 0. Code ids start at 1.
    const asset_class = codes.classes.find((c) => c.id === classId);
    // Runs from 2012 to 2023 and starts again; the other remainders below spread status, people
    // and texts in the same way. Position 10, which is L2-FIL, gets status 3. People are taken
    // from the indexes 1 to 6, so at least seven must exist.
    const year = 2012 + (i % 12);
    const supplier = suppliers[i % suppliers.length];
    return {
      asset_id: i + 1,
      asset_code,
      asset_name,
      asset_nature,
      location_id: locations.find((l) => l.location_code === place)?.location_id,
      asset_status: i % 11 === 10 ? 3 : 1,
      criticality_id: 1 + (i % 3),
      function_id: 1 + (i % 5),
      asset_cost_center_id: 1 + (i % 5),
      asset_responsible_id: people[1 + (i % 6)].employee_id,
      supplier_id: supplier.supplier_id,
      manufacturer_id: suppliers[(i + 3) % suppliers.length].supplier_id,
      asset_category_id: asset_class?.category_id ?? null,
      asset_class_id: asset_class?.id ?? null,
      asset_type_id: codes.assetTypes.find((t) => t.class_id === classId)?.id ?? null,
      asset_model: `M${100 + (i % 20)}`,
      asset_serial_number: `SN-${20000 + i * 37}`,
      asset_alternative_code: '',
      asset_acquisition_date: `${year}-03-15`,
      asset_manufacture_date: `${year}-01-20`,
      asset_installation_date: `${year}-04-10`,
      asset_service_start_date: `${year}-05-02`,
      asset_warranty_date: `${year + 2}-05-02`,
      asset_description: `<p>${asset_name}, in service since ${year}.</p>`,
      asset_safety_instruction: i % 4 === 2 ? '<p>Lock out the main switch before opening the guard.</p>' : '',
      asset_forbidden_action: i % 4 === 2 ? '<p>Do not reach into the running machine.</p>' : '',
      asset_authorisation_required: asset_code === 'BOI-1' ? 3 : 0,
      asset_disposal_status: 0,
      asset_epc_rfid: `E200${String(1000 + i)}`,
      base64: i % 3 === 2 ? picture(PHOTOS[classId]).address : '',
      characteristics: [
        { name: 'Power', value: String(5 + (i % 30)), unit: 'kW' },
        { name: 'Weight', value: String(200 + i * 15), unit: 'kg' },
      ],
    };
  });
}

/** What is mounted on what. */
const PARTS: Record<string, string[]> = { 'L2-FIL': ['L2-CAP', 'L2-CHK'], 'CMP/01': ['DRY/01'] };

/** Some assets move, one after the other into each status; two are disposed of, one of them for good. */
function addDecisions(assets: Row[], locations: Row[], people: Person[]) {
  const [, martin, tina] = people;
  const asked = label(tina, 'employee_');
  const approver = label(martin, 'employee_');
  const place = (code: string) => locations.find((l) => l.location_code === code)!;
  // Takes the positions 12 to 14, which are L2-LAB, L2-CV1 and L2-CV2. The one with status 6
  // really changes its place, the other two stay where they are.
  [0, 6, 9].forEach((movement_status, i) => {
    const asset = assets[12 + i];
    const target = place('PK1');
    // Read before the asset is moved, or the movement would name the target as its origin too.
    const from = locations.find((l) => l.location_id === asset.location_id)!;
    if (movement_status === 6) asset.location_id = target.location_id;
    asset.movements = [
      {
        movement_id: i + 1,
        movement_time: now(3 - i * 4, '10:00').slice(0, 16),
        movement_status,
        from_location: from.location,
        movement_to_location_id: target.location_id,
        to_location: target.location,
        movement_submitted_to_employee_id: martin.employee_id,
        submitted_to: approver,
        movement_remarks: 'Needed there for the new bottle.',
      },
    ];
  });
  // Shared by both disposals. The asset at position 40 stays at disposal status 5; the one at 58
  // gets the later values on top, which end at 6 and also set its own status to 5.
  const submitted = {
    asset_disposal_status: 5,
    asset_submit_disposal_by: asked,
    asset_submit_disposal_time: now(-2, '10:20:00'),
    disposal_submitted_to: approver,
    disposal_ff_1: 'Worn out, no spare parts any more.',
  };
  Object.assign(assets[40], submitted);
  const disposed = { asset_disposal_status: 6, asset_status: 5, asset_disposal_by: approver, asset_disposal_time: now(-1, '15:05:00') };
  Object.assign(assets[58], submitted, disposed);
}

/**
 * The source is L2-FIL in each exchange; the targets at 2, 18 and 34 are L1-FIL, L3-FIL and
 * CMP/01.
 */
const makeExchanges = (assets: Row[]): Row[] =>
  [0, 6, 9].map((status, i) => {
    const [source, target] = [assets[10], assets[2 + i * 16]];
    return {
      id: i + 1,
      source_id: source.asset_id,
      source: label(source, 'asset_'),
      target_id: target.asset_id,
      target: label(target, 'asset_'),
      remarks: ['Runs quieter.', '', 'Not before the overhaul.'][i],
      status,
    };
  });

/** Machines of one kind in one place, and a group that is still empty. */
function makeGroups(assets: Row[], locations: Row[], codes: Codes): Row[] {
  const group = (name: string, location: Row, members: Row[]) => ({
    asset_name: name,
    location_id: location.location_id,
    asset_cost_center_id: members[0]?.asset_cost_center_id ?? null,
    asset_description: '',
    members,
  });
  // Tries each location with each class. Conveyors in Packing 1 are L2-CV1, which was moved there,
  // and PK1-CV3; the cost center comes from the first of them.
  const kinds = locations.flatMap((location) =>
    codes.classes.map(({ id, name }) => {
      const members = assets.filter((a) => a.location_id === location.location_id && a.asset_class_id === id);
      return group(`${name} ${location.location_name}`, location, members);
    }),
  );
  // Pairs without assets are dropped, while the group made by hand stays although it is empty. It
  // is the first, so it becomes GRP-01.
  const groups = [group('Winter check', locations[0], []), ...kinds.filter(({ members }) => members.length)];
  // Counts on across the groups, so no two memberships share an id. The groups themselves are
  // numbered from 1, apart from the assets.
  let group_id = 0;
  return groups.map(({ members, ...record }, i) => ({
    asset_id: i + 1,
    asset_code: `GRP-${String(i + 1).padStart(2, '0')}`,
    ...record,
    members: members.map(({ asset_id }) => ({ group_id: ++group_id, asset_id })),
  }));
}

export default ({ codes, people, suppliers }: { codes: Codes; people: Person[]; suppliers: Row[] }) => {
  const locations = makeLocations();
  const assets = makeAssets(locations, codes, people, suppliers);
  for (const [whole, parts] of Object.entries(PARTS)) {
    const { asset_id } = assets.find((a) => a.asset_code === whole)!;
    // Assets that are not mounted on another one get no asset_parent_id at all.
    for (const part of assets.filter((a) => parts.includes(a.asset_code))) part.asset_parent_id = asset_id;
  }
  // Has to run before the groups are made, as it changes the location of an asset they are sorted
  // by.
  addDecisions(assets, locations, people);
  return { locations, assets, exchanges: makeExchanges(assets), assetGroups: makeGroups(assets, locations, codes) };
};
