/*
 * Makes the documents that follow new equipment from the project to its acceptance, with approvals
 * in different stages. Each step draws on the one before: arrivals copy lines from approved
 * purchases, installations from arrivals, and acceptances from installations. The number of a
 * document decides its status, people and lines, so the picks by remainder depend on how many
 * documents pass each filter. The oldest approved project is the one that the others refer to, and
 * it gets its installations once they exist. At the end the lists are bundled with page ids and
 * with a way to make a blank approval.
 */
import { transfer } from '../approval';
import type { Documents } from '../documents';
import { label, now, pick, Row } from '../rows';
import type { Codes } from './codes';
import { documentMakers, layout } from './document-makers';
import { Person, roles } from './people';

/**
 * One name for each of the eight projects, by number; a comma inside a name would split it.
 */
const PROJECTS =
  'Line 4 for glass bottles,Oil-free compressed air,Fork-lifts with lithium batteries,Second syrup room,High-bay warehouse with driverless trucks and its own power supply,' +
  'Cleaning without chlorine,Heat recovery,Quieter packing hall';
/**
 * Ten names, as purchases pick them with `i % 10`.
 */
const MACHINES =
  'Filler,Labeller,Palletiser,Air compressor,Reach truck,Cooling tower,Cleaning unit,Level inspector,Case packer,Water softener';
/**
 * Picked with the last digit of the document number. What has happened by then is worked out by
 * `bring`: 1 has been turned down once, 2 also passed on and withdrawn, 5 is agreed up to a given
 * level and 6 at all levels. The approvals of 0, 4 and 9 stay untouched.
 */
const STATUS = [0, 5, 6, 5, 1, 2, 5, 4, 9, 6];
/**
 * Commas part the entries and a colon parts the item from what is expected, so neither may occur
 * in the texts.
 */
const STANDARDS = 'Packaging:No damage and no moisture,Papers:Operating instructions and declaration of conformity,Nameplate:As ordered';

/**
 * The ids follow from the order and start at 1. Documents below work out theirs with `1 + (i % 3)`
 * and the like, so a shorter list would leave them with an id that has no label.
 */
const named = (texts: string): Row[] => texts.split(',').map((label, i) => ({ id: i + 1, label }));
/** The choices that come with the lists. */
export const purchaseTypes = named('New equipment,Replacement,Extension');
export const projectTypes = named('Investment,Renewal,Safety');
/**
 * Two entries, matching `1 + (i % 2)` in the projects.
 */
export const projectAttributes = named('Planned,Unplanned');

/** The older documents by page id. */
const configurations: Record<string, Record<string, Row[]>> = {
  107: layout(
    'added_by:Requested by:text:locked,added_time:Requested on:text:locked,department:Department,name:What is checked:text:required,location:Place of the check,' +
      'delegation:Somebody else goes there:text:required,purchase_id:Purchase:text:required,material_id:Material,material_model:Model,eta_arrival_date:Expected arrival:text:required,' +
      'manufacturing_code:Serial number,supplier:Supplier:text:locked,manufacturer_name:Manufacturer,project_code:Project:text:locked,requisition_code:Requisition:text:hidden',
  ),
  110: layout(
    'asset_id:Accepted asset:text:required,asset_model:Model:text:locked,product_code:Serial number:text:required,product_date:Built on,project:Project,purchase:Purchase:text:hidden,' +
      'supplier:Supplier,manufacturer:Manufacturer,use_department:Used by,location:Location:text:locked,affiliated_legal_entity:Belongs to,internal_code:Internal code,' +
      'preliminary_acc_ff_1:Insured with:string,preliminary_acc_ff_2:Noise in dB:number:required,preliminary_acc_ff_3:First inspection:date,preliminary_acc_ff_4:Energy class:select,' +
      'preliminary_acc_ff_5:Conditions:text,preliminary_acc_ff_6:Trial run began:datetime,preliminary_acc_ff_7:Trial run took:time:locked,preliminary_acc_ff_8:Old number:string:hidden',
  ),
};
/**
 * Six entries, as many as the answers listed in `checks`.
 */
const CHECKS =
  'Safety:Guards and emergency stops work,Noise:Below 80 dB at one metre,Oil:No leaks after eight hours,Speed:Reaches the agreed number of bottles an hour during a trial run of one whole shift,' +
  'Papers:Operating instructions in the language of the operators,Spare parts:As in the list of the order';

/** Projects, purchases, arrivals, installations and acceptances of new equipment. */
export default ({
  people,
  suppliers,
  locations,
  codes,
  assets,
}: { people: Person[]; codes: Codes } & Record<'suppliers' | 'locations' | 'assets', Row[]>) => {
  // By position in the list of people, as in `documentMakers`.
  const [rosa, martin, tina, sven, tom] = people;
  // Also by position: another order of the roles would put the wrong role next to a validator.
  const [operator, manager, technician, stockKeeper] = roles;
  // Somebody whose name has more than two words, as a validator with a long label. There has to be
  // one, or reading the id fails.
  const longName = people.find(({ employee_name }) => employee_name.split(' ').length > 2)!;

  const { by, approvals, head, day, newestFirst } = documentMakers(people, locations);

  // Returns `blank` for a new document and `at` for one that has already come to a status.
  const purchase = approvals([
    ['Using department', operator, rosa],
    ['Maintenance', technician, tina],
    ['Purchasing', stockKeeper, sven],
  ]);
  // Five levels, the longest way. The second has two validators and the third has no role, only a
  // person.
  const project = approvals([
    ['Using department', operator, rosa],
    ['Maintenance', technician, tina, tom],
    ['Safety', undefined, longName],
    ['Purchasing', stockKeeper, sven],
    ['Plant management', manager, martin],
  ]);
  const arrival = approvals([
    ['Warehouse', stockKeeper, sven],
    ['Maintenance', technician, tina],
  ]);

  // Numbers run from 8 down to 1, so the newest stands first and `i` is the number in the code,
  // not the place in the list.
  const projects = newestFirst(8, (i) => {
    // Place 0 is there only because numbers start at 1, so no project has status 0. In the same
    // way the levels at the end count from place 0: project 2 waits at level 2, project 4 at level
    // 5 and project 5 at level 3.
    const status = [0, 6, 5, 6, 5, 5, 2, 1, 9][i];
    return {
      ...head(i, `PRJ-26-${String(i).padStart(3, '0')}`, PROJECTS.split(',')[i - 1], status),
      project_manager_id: tina.employee_id,
      project_manager: label(tina, 'employee_'),
      project_type: 1 + (i % 3),
      project_attribute: 1 + (i % 2),
      promote_date: day(i - 60),
      start_date: day(30 + i),
      estimated_end_date: day(300 + i),
      investment_decision_date: null,
      requirements: [
        {
          id: i * 10,
          requirement_name: MACHINES.split(',')[i],
          requirement_type: 'Series 5',
          manufacturer: 'Meridian Motors',
          quantity: 2,
          contract_price: 48000,
        },
        {
          id: i * 10 + 1,
          requirement_name: 'Training of the operators',
          requirement_type: '',
          manufacturer: '',
          quantity: 1,
          contract_price: 0,
        },
      ],
      installations: [],
      acceptances: [],
      approval: project.at(status, [0, 0, 2, 0, 5, 3][i] ?? 1),
    };
  });
  // The oldest approved project, number 1. Filtering makes a new list, so turning it round leaves
  // `projects` as it is.
  const [started] = projects.filter(({ status }) => status === 6).reverse();
  // Finds project 2, the one that is being decided and has come to the second level.
  const waiting = projects.find(({ approval, status }) => status === 5 && approval.next_level === 2)!;
  // One of the two validators of that level hands over to somebody else. It happens after `at`, so
  // nothing that it adds to the history gets the times set there.
  transfer(waiting.approval, { level: 2, transfer_to: people[7].employee_id }, by(tom.employee_id));

  // Of these 36, numbers 29, 22, 19, 9 and 2 have status 6 and at least one line. The arrivals
  // need exactly this set of five, so a change to the count, to STATUS or to `i % 4` can leave
  // them without a purchase.
  const purchases = newestFirst(36, (i) => {
    const status = STATUS[i % STATUS.length];
    const machine = MACHINES.split(',')[i % 10];
    // Needs at least 30 suppliers. The two differ except for numbers 15 and 30, where both
    // formulas give the same place.
    const [supplier, manufacturer] = [suppliers[i % 30], suppliers[(i * 3) % 30]].map((s) => ({
      id: s.supplier_id,
      label: label(s, 'supplier_'),
    }));
    // The name is built with ` for ` in the middle, which the arrivals look for to cut off the
    // place. The lines vary from none to three, and line `n` orders `1 + n` pieces, so its amount
    // is 11900 times that. Line ids are ten times the number plus the place, which keeps them
    // unique as long as there are fewer than ten lines.
    return {
      ...head(
        i,
        `PR-26-${String(i).padStart(4, '0')}`,
        `${machine} for ${locations[1 + ((i * 5) % (locations.length - 1))].location_name}`,
        status,
        i % 6 === 4 ? sven : martin,
      ),
      promoter_date: day(i - 60),
      purchase_type_id: 1 + (i % 3),
      asset_type_id: 1 + (i % 6),
      asset_type: ['MEC Machines', 'UTI Utilities', 'VEH Vehicles', 'MEA Measuring instruments', 'ITE IT equipment', 'MLD Moulds'][i % 6],
      supplier_id: supplier.id,
      supplier: supplier.label,
      project_id: i % 9 === 2 ? started.id : null,
      details: Array.from({ length: i % 4 }, (_, n) => ({
        id: i * 10 + n,
        asset_code: `NEW ${i}-${n + 1}`,
        asset_name: machine,
        asset_applicant_id: tina.employee_id,
        asset_applicant: label(tina, 'employee_'),
        delivery_period: 12,
        delivery_date: day(80),
        exp_arrival_date: day(90),
        manufacturer_id: manufacturer.id,
        manufacturer: manufacturer.label,
        asset_model: `Series ${n + 3}`,
        project_id: started.id,
        project: `${started.code} ${started.name}`,
        order_quantity: 1 + n,
        tax_unit_price: 11900,
        tax_amount: 11900 * (1 + n),
        unit: 'pc',
        remark: '',
      })),
      approval: purchase.at(status, 1 + (i % 3)),
    };
  });
  // The newest purchase with status 0 loses the validators of its third level, so one new document
  // still has somebody to be chosen.
  purchases.find(({ status }) => status === 0)!.approval.steps[2].employees = [];

  const arrivals = newestFirst(12, (i) => {
    const status = STATUS[i % STATUS.length];
    // Five purchases pass, newest first, so the remainder finds one of them: arrival 12 takes
    // place 2, which is purchase 19 with three lines.
    const bought = purchases.filter(({ status, details }) => status === 6 && details.length)[i % 5];
    // Keeps the machine from the name of the purchase and puts its own number after it: `Water
    // softener for` and a place becomes `Water softener 12`. Each third arrival has no standards
    // at all; in the others the three results, 1, 0 and null, occur once each, and only the 0 has
    // a remark.
    return {
      // people put blanks and slashes into codes
      ...head(i, i === 11 ? 'AR 26/011' : `AR-26-${String(i).padStart(3, '0')}`, bought.name.replace(/ for .*/, ` ${i}`), status, sven),
      project_id: started.id,
      project: `${started.code} ${started.name}`,
      purchase_id: bought.id,
      purchase: `${bought.code} ${bought.name}`,
      arrival_date: now(i - 20, '07:30'),
      promote_date: now(i - 20, '09:00'),
      receiver_id: tom.employee_id,
      receiver: label(tom, 'employee_'),
      receiver_dep_id: 2,
      receiver_department: locations[1].location,
      details: bought.details.map(({ asset_name, asset_model, manufacturer_id, manufacturer }: Row, n: number) => ({
        id: i * 10 + n,
        asset_code: `EQ ${i}/${n + 1}`,
        asset_name,
        supplier_id: bought.supplier_id,
        supplier: bought.supplier,
        manufacturer_id,
        manufacturer,
        asset_model,
        factory_code: `SN ${7000 + i * 10 + n}`,
        production_date: day(-120),
      })),
      standards:
        i % 3
          ? STANDARDS.split(',').map((text, n) => {
              const [item, standard] = text.split(':');
              return {
                id: i * 10 + n,
                item,
                standard,
                result: [1, 0, null][(n + i) % 3],
                feedback: (n + i) % 3 === 1 ? 'Only in German.' : '',
              };
            })
          : [],
      approval: arrival.at(status, 1 + (i % 2)),
    };
  });

  // Arrival 12, the newest one with status 6 and three lines. Installations take two at most, so
  // one of its machines is left over.
  const machines = arrivals.find(({ status, details }) => status === 6 && details.length > 2)!;
  const installation = approvals([
    ['Using department', operator, rosa],
    ['Maintenance', technician, tina],
  ]);
  // Numbers 1 and 2 belong to the same arrival, one of them finished and the other new, so the new
  // one can be filled with the machine that is left.
  const installations = newestFirst(9, (i) => {
    const status = [6, 0, 6, 5, 1, 2, 5, 9, 6][i - 1];
    // From number 3 on, `i % 5` picks among the five newest arrivals.
    const from = i < 3 ? machines : arrivals.filter(({ details }) => details.length)[i % 5];
    // Numbers go up to 9, so there must be at least twelve locations.
    const place = locations[2 + i];
    const kind = codes.classes[i % 3];
    // The category is looked up through the class, so that the two belong together in each line.
    const category = codes.categories.find(({ id }) => id === kind.category_id)!;
    // `status && 2` is 0 for a new document, which therefore has no lines. `asset_id` holds the id
    // of the line in the arrival, not one from the register; `machineOf` finds the machine again
    // with it. The first line has long texts, the second short ones or none.
    return {
      ...head(i, `IN-26-${String(i).padStart(3, '0')}`, `${from.name} in ${place.location_name}`, status),
      arrival_id: from.id,
      arrival: label(from),
      promote_date: day(i - 30),
      details: from.details.slice(0, status && 2).map((machine: Row, n: number) => ({
        id: i * 10 + n,
        installation_id: i,
        asset_id: machine.id,
        asset_name: machine.asset_name,
        location_id: place.location_id,
        location: place.location,
        category_id: category.id,
        category: label(category),
        class_id: kind.id,
        class: label(kind),
        type_id: null,
        type: '',
        criticality_id: 1 + (n % 3),
        cost_center_id: 1,
        function_id: 2,
        installation_date: day(i - 32),
        result: n
          ? 'Runs'
          : 'Ran for eight hours with full and with empty bottles; the speed was raised step by step up to the agreed value, and nothing had to be adjusted.',
        opinion: n ? '' : 'Cover the cable between cabinet and machine before the line is cleaned with water.',
      })),
      approval: installation.at(status, 1 + (i % 2)),
    };
  });
  // Written into the project afterwards, because installations are made from arrivals, which in
  // turn need the project. The two newest are kept.
  started.installations = installations
    .filter(({ arrival_id }) => arrivals.find(({ id }) => id === arrival_id)!.project_id === started.id)
    .slice(0, 2)
    .map(({ code, arrival_id, promoter, promote_date, promoter_department }) => {
      const from = arrivals.find(({ id }) => id === arrival_id)!;
      return {
        ...{ installation_code: code, arrival_code: from.code, arrival_date: from.arrival_date },
        ...{ promoter, promote_date, promoter_department, current_status: 'In approval' },
      };
    });

  const acceptance = approvals([
    ['Maintenance', technician, tina],
    ['Plant management', manager, martin],
  ]);
  // One machine each, or none while the document is new. The name stays empty, and the description
  // says what it is about.
  const acceptances = newestFirst(7, (i) => {
    const status = [6, 0, 5, 1, 2, 5, 9][i - 1];
    // The inner `status` is that of the installation. Numbers 9, 3 and 1 pass, so `i % 3` fits;
    // fewer would leave some acceptances without one.
    const from = installations.filter(({ status }) => status === 6)[i % 3];
    return {
      ...head(i, `AC-26-${String(i).padStart(3, '0')}`, '', status),
      installation_id: from.id,
      installation_code: from.code,
      description: `The trial run of ${from.name} is over.`,
      asset_type_id: 1,
      asset_type: label(codes.categories[0]),
      promote_date: day(i - 20),
      detail: from.details.slice(0, status && 1).map((line: Row) => ({
        id: i * 10,
        asset_code: machineOf(arrivals, line).asset_code,
        asset_name: line.asset_name,
        asset_model: machineOf(arrivals, line).asset_model,
        location: line.location,
        installation_date: line.installation_date,
        manufacturer: machineOf(arrivals, line).manufacturer,
        result: line.result,
        acceptance_opinion: 'Fit for production',
        acceptance_responsible: label(tina, 'employee_'),
        acceptance_department: locations[1].location,
      })),
      approval: acceptance.at(status, 1 + (i % 2)),
    };
  });

  /** All answered but for new documents, which have each kind of answer. */
  const checks = (i: number, status: number) =>
    CHECKS.split(',').map((text, n) => {
      const [item, standard] = text.split(':');
      // In a new document two points are open, two are fulfilled and two are not.
      const result = status ? 1 : [null, 1, 0, 0, null, 1][n];
      const remark = n === 2 ? 'A little oil below the gearbox; the fitter comes again on Monday.' : '';
      // Item and standard are given twice, as noted in the document and as they are now; here they
      // agree.
      return { id: i * 10 + n, item_id: n + 1, item, standard, latest_item: item, latest_standard: standard, result, remark };
    });
  // The levels are those of the approval. The first asks for no document, the second needs one,
  // which is left out on request.
  const files = (missing: boolean) => [
    { level: 1, required: 0, documents: [] },
    { level: 2, required: 1, documents: missing ? [] : [{ id: 1, level: 2, name: 'Test report' }] },
  ];
  // Shared by both kinds of early acceptance. The report is missing for numbers 2, 6 and 10.
  const checked = (i: number, status: number, at: Row) => ({ details: checks(i, status), documents: files(i % 4 === 2), approval: at });
  const preAcceptances = newestFirst(10, (i) => {
    const status = STATUS[i % STATUS.length];
    // Unlike for arrivals, the purchase may have any status, as long as it has a line to take the
    // machine from.
    const bought = purchases.filter(({ details }) => details.length)[i % 7];
    const [material] = bought.details;
    return {
      ...head(i, `PA-26-${String(i).padStart(3, '0')}`, `${material.asset_name} at the manufacturer`, status),
      department: locations[1].location,
      location: 'Hall 4 of the manufacturer',
      eta_arrival_date: now(i + 10, '07:00'),
      delegation: i % 3 ? '0' : '1',
      purchase_id: bought.id,
      purchase: label(bought),
      material_id: material.id,
      material_code: material.asset_code,
      material_name: material.asset_name,
      material_model: material.asset_model,
      manufacturing_code: `SN ${8000 + i}`,
      supplier: bought.supplier,
      manufacturer_name: material.manufacturer,
      requisition_code: '',
      project_code: started.code,
      ...checked(i, status, acceptance.at(status, 1 + (i % 2))),
    };
  });
  const preliminaryAcceptances = newestFirst(10, (i) => {
    // Shifted by two, so that number 8 is the new one here and not number 10 as among the others.
    const status = STATUS[(i + 2) % STATUS.length];
    // Places 3 to 30 of the register, three apart, so it needs at least 31 assets.
    const asset = assets[i * 3];
    return {
      ...head(i, `PRA-26-${String(i).padStart(3, '0')}`, `Preliminary acceptance ${i}`, status),
      ...registered(asset, { locations, suppliers }),
      ...checked(i, status, acceptance.at(status, 1 + (i % 2))),
    };
  });
  // Assets 1 to 34, one for each number; the approval goes the same way as that of an arrival.
  const unpacks = newestFirst(34, (i) => {
    const { asset_code, asset_name } = assets[i];
    const status = STATUS[i % STATUS.length];
    return { ...head(i, `UNP-${String(i).padStart(4, '0')}`, '', status), asset_code, asset_name, approval: arrival.at(status, 1) };
  });

  // `approval` holds the function itself, not its result, so that each new document can get an
  // approval of its own. Pages 107 and 110 are the two that have a layout in `configurations`.
  // `satisfies` checks the entries but keeps the exact names of the lists in the type.
  const lifeCycle = {
    projects: { page_id: 101, rows: projects, approval: project.blank },
    purchases: { page_id: 105, rows: purchases, approval: purchase.blank, withPassword: true },
    arrivals: { page_id: 108, rows: arrivals, approval: arrival.blank },
    installations: { page_id: 109, rows: installations, approval: installation.blank },
    acceptances: { page_id: 111, rows: acceptances, approval: acceptance.blank },
    preAcceptances: { page_id: 107, rows: preAcceptances, approval: acceptance.blank },
    preliminaryAcceptances: { page_id: 110, rows: preliminaryAcceptances, approval: acceptance.blank },
    unpacks: { page_id: 0, rows: unpacks, approval: arrival.blank },
  } satisfies Record<string, Documents>;
  return { lifeCycle, configurations };
};

/** The machine of an arrival that a line of an installation is about. */
export const machineOf = (arrivals: Row[], { asset_id }: Row): Row =>
  arrivals.flatMap(({ details }) => details as Row[]).find(({ id }) => String(id) === String(asset_id)) ?? {};

/** What the register knows of an asset, as its preliminary acceptance shows it. */
export const registered = (asset: Row, { locations, suppliers }: Record<'locations' | 'suppliers', Row[]>): Row => ({
  asset_id: asset.asset_id,
  asset_code: asset.asset_code,
  asset_name: asset.asset_name,
  asset_model: asset.asset_model,
  product_code: asset.asset_serial_number,
  product_date: asset.asset_manufacture_date,
  supplier: label(pick(suppliers, 'supplier_id', asset.supplier_id), 'supplier_'),
  manufacturer: label(pick(suppliers, 'supplier_id', asset.manufacturer_id), 'supplier_'),
  use_department: locations[1].location,
  location: pick(locations, 'location_id', asset.location_id).location,
});
