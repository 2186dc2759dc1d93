import { makeApproval, sign, transfer, withdraw } from '../approval';
import type { Documents } from '../documents';
import { label, now, pick, Row } from '../rows';
import type { Call } from '../store';
import { Person, roles } from './people';

const PROJECTS =
  'Line 4 for glass bottles,Oil-free compressed air,Fork-lifts with lithium batteries,Second syrup room,High-bay warehouse with driverless trucks and its own power supply,' +
  'Cleaning without chlorine,Heat recovery,Quieter packing hall';
const MACHINES =
  'Filler,Labeller,Palletiser,Air compressor,Reach truck,Cooling tower,Cleaning unit,Level inspector,Case packer,Water softener';
const STATUS = [0, 5, 6, 5, 1, 2, 5, 4, 9, 6];
const STANDARDS = 'Packaging:No damage and no moisture,Papers:Operating instructions and declaration of conformity,Nameplate:As ordered';

const named = (texts: string): Row[] => texts.split(',').map((label, i) => ({ id: i + 1, label }));
/** The choices that come with the lists. */
export const purchaseTypes = named('New equipment,Replacement,Extension');
export const projectTypes = named('Investment,Renewal,Safety');
export const projectAttributes = named('Planned,Unplanned');

/** How the customer has laid out the older documents: page id -> buttons, fields and tabs. */
const configurations: Record<string, Record<string, Row[]>> = {};

/** Projects, purchases, arrivals, installations and acceptances of new equipment. */
export default ({ people, suppliers, locations }: { people: Person[] } & Record<'suppliers' | 'locations', Row[]>) => {
  const [rosa, martin, tina, sven, tom] = people;
  const [operator, manager, technician, stockKeeper] = roles;
  const longName = people.find(({ employee_name }) => employee_name.split(' ').length > 2)!;

  const by = (employee_id: unknown) => ({ user: pick(people, 'employee_id', employee_id), factory: { people } }) as Call;
  /** What has happened to a document until it came to its status; `level`: whose turn it is in one that is being decided. */
  const bring = (approval: Row, status: number, level: number) => {
    const answer = (result: number, remarks: string) => {
      const step = approval.steps[approval.next_level - 1];
      sign(approval, { level: step.level, result, remarks }, by(step.employees[0].id));
    };
    const agreeUpTo = (last: number) => {
      while (approval.next_level < last) answer(1, approval.next_level % 2 ? '' : 'Fits the plan for this year.');
    };
    if (status === 1 || status === 2) {
      agreeUpTo(2);
      answer(2, 'Two offers for comparison are missing.');
    }
    if (status === 2) {
      agreeUpTo(2);
      transfer(approval, { level: 2, transfer_to: longName.employee_id }, by(tina.employee_id));
      withdraw(approval, by(martin.employee_id));
    }
    if (status === 5) agreeUpTo(level);
    if (status === 6) agreeUpTo(approval.steps.length + 1);
    approval.history.forEach((entry: Row, i: number) => (entry.added_time = now(i - approval.history.length, '10:15:00')));
    return approval;
  };

  /** Levels by name, role and validators. The creator of a new document chooses them from the second level on. */
  type Level = [name: string, role: Row | undefined, ...validators: Person[]];
  const approvals = (levels: Level[]) => {
    const make = (chosen: boolean) =>
      makeApproval(levels.map(([name, role, ...all], i) => ({ name, roles: role && [role], validators: chosen || !i ? all : [] })));
    return { blank: () => make(false), at: (status: number, level: number) => bring(make(true), status, level) };
  };
  const purchase = approvals([
    ['Using department', operator, rosa],
    ['Maintenance', technician, tina],
    ['Purchasing', stockKeeper, sven],
  ]);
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

  /** What all documents carry. */
  const head = (i: number, code: string, name: string, status: number, creator = martin): Row => {
    const department = locations[1 + (i % (locations.length - 1))];
    return {
      id: i,
      code,
      name,
      status,
      promoter_id: creator.employee_id,
      promoter: label(creator, 'employee_'),
      promoter_dep_id: department.location_id,
      promoter_department: department.location,
      added_by: label(creator, 'employee_'),
      added_by_id: creator.employee_id,
      added_time: now(i - 60, '08:20:00'),
      updated_by: '',
      updated_time: '',
    };
  };
  const day = (days: number) => now(days).slice(0, 10);
  const newestFirst = (count: number, make: (i: number) => Row) => Array.from({ length: count }, (_, i) => make(count - i));

  const projects = newestFirst(8, (i) => {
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
  const [started] = projects.filter(({ status }) => status === 6).reverse();
  const waiting = projects.find(({ approval, status }) => status === 5 && approval.next_level === 2)!;
  transfer(waiting.approval, { level: 2, transfer_to: people[7].employee_id }, by(tom.employee_id));

  const purchases = newestFirst(36, (i) => {
    const status = STATUS[i % STATUS.length];
    const machine = MACHINES.split(',')[i % 10];
    const [supplier, manufacturer] = [suppliers[i % 30], suppliers[(i * 3) % 30]].map((s) => ({
      id: s.supplier_id,
      label: label(s, 'supplier_'),
    }));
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
  purchases.find(({ status }) => status === 0)!.approval.steps[2].employees = [];

  const arrivals = newestFirst(12, (i) => {
    const status = STATUS[i % STATUS.length];
    const bought = purchases.filter(({ status, details }) => status === 6 && details.length)[i % 5];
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
  started.installations = [
    {
      installation_code: 'IN-26-001',
      arrival_code: arrivals[0].code,
      arrival_date: arrivals[0].arrival_date,
      promoter: label(tina, 'employee_'),
      promote_date: day(-3),
      current_status: 'In approval',
      promoter_department: locations[1].location,
    },
  ];

  const lifeCycle = {
    projects: { page_id: 101, rows: projects, approval: project.blank },
    purchases: { page_id: 105, rows: purchases, approval: purchase.blank, withPassword: true },
    arrivals: { page_id: 108, rows: arrivals, approval: arrival.blank },
  } satisfies Record<string, Documents>;
  return { lifeCycle, configurations };
};
