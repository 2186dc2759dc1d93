/*
 * Joins the documents that take new equipment from project to acceptance into one area, adding the
 * lists and lookups their pages need. Records point to each other by id: purchases and arrivals to
 * a project, and an installation to its arrival, from which its machines are read. Details of
 * machines and labels of codes are worked out when a record is read, while lines and check results
 * are stored on the record itself. Handlers that add lines first check that the record is still
 * open.
 */
import { transfer } from '../approval';
import { Documents, checkOpen, documents, joined } from '../documents';
import type { Factory } from '../factory';
import { machineOf, projectAttributes, projectTypes, purchaseTypes, registered } from '../factory/life_cycle';
import { flat, label, matches, nextId, pick, Row } from '../rows';
import { Area, done, find, page } from '../store';
import { filesOf } from './files';

/**
 * Statuses without an entry, such as 3, come out as undefined in the linked lists.
 */
const STATUS: Record<number, string> = {
  0: 'Created',
  1: 'Declined',
  2: 'Withdrawn',
  4: 'On hold',
  5: 'In approval',
  6: 'Approved',
  9: 'Cancelled',
};

/** Projects, purchases, arrivals, installations and acceptances of new equipment. */
export default (factory: Factory): Area => {
  const { people, locations, codes } = factory;
  const { projects, purchases, arrivals, installations, acceptances, preAcceptances, preliminaryAcceptances, unpacks } = factory.lifeCycle;
  // Shared by the entries and by the find calls below, so both look records up by the same fields.
  const key = { key: 'code', id: 'id', checkOpen };
  // Finds the documents of one kind that belong to a project. The promote date falls back to
  // promoter_date, which must stay before it in the pattern because the default reads it.
  const linked = ({ rows }: Documents, { id }: Row) =>
    rows
      .filter(({ project_id }) => project_id === id)
      .map(({ code, name, status, promoter, promoter_date, promote_date = promoter_date, arrival_date }) => ({
        ...{ code, name, promoter, promote_date, arrival_date },
        current_status: STATUS[status],
      }));

  // Filtering comes before paging, so a hit on a later page of the full list still appears among
  // the first results.
  const searched = (rows: Row[], query: Record<string, string>) => {
    const found = rows.filter((row) => matches(row, query.q));
    return { data: page(found, query) };
  };
  // The first approved project stands for the project of every purchase in the lists below. The
  // factory must hold at least one with status 6, or reading its code fails.
  const project = projects.rows.find(({ status }) => status === 6)!;
  const user = { department: locations[1].location, department_id: 2 };
  /** A line of an installation with what is known of its machine. */
  const installed = (line: Row): Row => {
    // The machine's fields are spread after the line's and so replace any of the same name.
    // Because this runs at each read, changes to the arrival show up without touching the
    // installation.
    const { asset_code, asset_name, manufacturer, supplier, asset_model, factory_code } = machineOf(arrivals.rows, line);
    return {
      ...line,
      ...{ asset_code, asset_name, manufacturer, supplier, asset_model, factory_code },
      criticality: label(pick(codes.criticality, 'id', line.criticality_id)),
      cost_center: label(pick(codes.costCenters, 'id', line.cost_center_id)),
      asset_function: label(pick(codes.functions, 'id', line.function_id)),
    };
  };
  // The first pre-acceptance supplies the check points for records that have none, so at least one
  // must exist when the area is built.
  const points: Row[] = preAcceptances.rows[0].details;
  const checkList = {
    lines: { details: 'id' },
    // The first read stores a list of points on a record without one, so results entered later
    // have lines to go to. Each line is copied with result and remark cleared; sharing the lines
    // would make one record's results show up in another.
    sections: (record: Row) => ({
      details: (record.details ??= points.map((line) => ({ ...line, result: null, remark: null }))),
      documents: record.documents ?? [],
    }),
  };

  return joined(
    documents(
      'life_cycle/purchases',
      purchases,
      {
        view: (record) => ({ ...flat(record), purchase_type: pick(purchaseTypes, 'id', record.purchase_type_id).label }),
        sections: () => ({ details: [], plans: [] }),
        // Supplier, department and project are added only when the query names a list_type;
        // otherwise the spread adds nothing.
        row: ({ id, code, name, status, supplier, promoter_department }, { query }) => ({
          ...{ id, code, name, status },
          ...(query.list_type && { supplier, department: promoter_department, project_code: project.code, project_name: project.name }),
        }),
      },
      () => ({
        purchases_types: purchaseTypes,
        types: purchaseTypes,
      }),
    ),
    documents(
      'life_cycle/projects',
      projects,
      {
        view: (record) => ({
          ...flat(record),
          project_type_name: pick(projectTypes, 'id', record.project_type).label,
          project_attribute_name: pick(projectAttributes, 'id', record.project_attribute).label,
        }),
        sections: () => ({ documents: [] }),
      },
      () => ({
        types: projectTypes,
        attributes: projectAttributes,
        user: { ...user, company: '', company_id: null },
      }),
    ),
    documents('customized_24069/24069_lf_arrival', arrivals, {
      lines: { details: 'id' },
      // The kind given to filesOf must equal the name sent with the upload, or the attachments
      // will not be found.
      sections: ({ id, details = [], standards = [] }) => ({ details, standards, attachments: filesOf(factory, 'lf_arrival', id) }),
    }),
    documents('customized_24069/24069_lf_installation', installations, {
      lines: { details: 'id' },
      sections: ({ id, details = [] }) => ({ details: details.map(installed), attachments: filesOf(factory, 'lf_installation', id) }),
    }),
    documents('customized_24069/24069_lf_acceptance', acceptances, {
      lines: { detail: 'id' },
      // The stored field is "detail" but the page receives "details"; the handler that adds
      // acceptance lines must write to "detail" as well.
      sections: ({ id, detail = [] }) => ({ details: detail, attachments: filesOf(factory, 'lf_acceptance', id) }),
    }),
    documents('life_cycle/pre_acceptances', preAcceptances, checkList, () => ({ user })),
    documents('life_cycle/preliminary_acc', preliminaryAcceptances, checkList),
    documents(
      'life_cycle/unpacks',
      unpacks,
      { row: ({ id, code, status, asset_code, asset_name }) => ({ id, code, status, asset_code, asset_name }) },
      () => ({ types: codes.categories, criticality: codes.criticality }),
    ),
    {
      entries: [
        { ...key, path: 'customized_24069/24069_purchase', rows: purchases.rows, lines: { details: 'id' } },
        { ...key, path: 'customized_24069/24069_project', rows: projects.rows, lines: { requirements: 'id' } },
        { ...key, path: 'customized_24069/24069_lf_asset_types', rows: codes.categories },
        {
          ...key,
          path: 'life_cycle/departments',
          rows: codes.costCenters,
          row: (department) => ({ ...department, status: 1, director_id: people[1].employee_id, director: people[1].employee_name }),
        },
      ],
      special: {
        'GET customized_24069/24069_purchase/:code/details'({ args }) {
          const { id, details = [] } = find({ ...key, rows: purchases.rows }, args[0]);
          return { data: { purchase_details: details, attachments: filesOf(factory, 'lf_purchase', id) } };
        },
        'GET customized_24069/24069_project/:code/details'({ args }) {
          const project = find({ ...key, rows: projects.rows }, args[0]);
          // New projects may lack these lists, so each defaults to an empty one. Purchases and
          // arrivals are not kept on the project but collected through their project_id.
          const { id, requirements = [], installations = [], acceptances = [] } = project;
          return {
            data: {
              requirements,
              installations,
              acceptances,
              purchases: linked(purchases, project),
              arrivals: linked(arrivals, project),
              attachments: filesOf(factory, 'lf_project', id),
            },
          };
        },
        'POST customized_24069/24069_lf_installation/:code/details'(call) {
          const record = find({ ...key, rows: installations.rows }, call.args[0]);
          // The check comes before the list is created, so a refused call leaves the record
          // unchanged.
          checkOpen(record);
          const lines: Row[] = (record.details ??= []);
          // The id follows the body, so an id sent by the client is replaced by the next free one
          // of this record.
          const line = { ...call.body, id: nextId(lines, 'id') };
          lines.push(line);
          // The stored line keeps only what was sent and its id; the answer adds the details of
          // the machine.
          return { data: done(call, { id: line.id, detail: installed(line) }) };
        },
        'POST customized_24069/24069_lf_acceptance/:code/detail'({ args, body }) {
          const record = find({ ...key, rows: acceptances.rows }, args[0]);
          checkOpen(record);
          const lines: Row[] = (record.detail ??= []);
          const id = nextId(lines, 'id');
          lines.push({ ...body, id });
          return { data: { id } };
        },
        // the parameter is called an id, and holds the code
        'GET customized_24069/24069_lf_arrival_assets'({ query }) {
          // Goes from the installation to its arrival, whose lines are the machines that can be
          // chosen.
          const { arrival_id } = find({ ...key, rows: installations.rows }, query.installation_id);
          const found: Row[] = pick(arrivals.rows, 'id', arrival_id).details ?? [];
          const rows = found.map(({ id, asset_code, asset_name }) => ({ id, code: asset_code, name: asset_name }));
          return searched(rows, query);
        },
        'GET customized_24069/24069_lf_installation_validated'({ query }) {
          // Only approved installations, those with status 6, are offered.
          const rows = installations.rows.filter(({ status }) => status === 6).map(({ id, code, name }) => ({ id, code, name }));
          return searched(rows, query);
        },
        'GET customized_24069/24069_lf_acceptance_installation_detail'({ query }) {
          const { details = [] } = pick(installations.rows, 'code', query.installation_code);
          // The installation's code is added to each line before matching, so a search can also
          // hit on it.
          const rows: Row[] = details.map((line: Row) => ({ ...installed(line), installation_code: query.installation_code }));
          return { data: { installations: rows.filter((row) => matches(row, query.q)) } };
        },
        'GET life_cycle/materials'({ query }) {
          // Query values are text, so "null" arrives as a word and means every purchase. "4" keeps
          // only the purchase with id 4, and leaving the parameter out keeps none.
          const bought = purchases.rows.filter(({ id }) => query.from_purchase_id === 'null' || String(id) === query.from_purchase_id);
          // Flattens the purchases into one row per line, each carrying its purchase's code as
          // requisition_code. A line with id 12 gets the finance code "F12".
          const rows = bought.flatMap(({ code, details }) =>
            details.map((line: Row) => ({
              ...{ id: line.id, code: line.asset_code, name: line.asset_name, model: line.asset_model, project: line.project },
              ...{
                finance_code: `F${line.id}`,
                finance_name: 'Machines',
                manufacturer_name: line.manufacturer,
                project_code: project.code,
              },
              ...{ requisition_code: code, eta_arrival_date: `${line.exp_arrival_date} 08:00:00` },
            })),
          );
          return searched(rows, query);
        },
        'GET life_cycle/preliminary_acc_register/:asset': ({ args: [asset] }) => ({
          data: { item: registered(pick(factory.assets, 'asset_id', asset), factory) },
        }),
        'GET customized_24069/24069_employee_department'({ query }) {
          const { employee_id } = pick(people, 'employee_id', query.employee_id);
          // Spreads employees over the locations except the first, and the same employee gets the
          // same one each time. With 5 locations, employee 7 gives 1 + 7 % 4 = 4, the last. At
          // least two locations are needed.
          const { location_id, location } = locations[1 + (employee_id % (locations.length - 1))];
          return { data: { location_id, location } };
        },
        'GET life_cycle/configurations/:page/:kind': ({ args: [page, kind] }) => ({
          data: { items: factory.configurations[page]?.[kind] ?? [] },
        }),
        // the record is named by its id
        'POST collaboration/workflow_transfer'(call) {
          const { page_id, record_id } = call.body;
          // Several kinds of document can share a page_id, so the rows of all that match are
          // searched together. Where both groups use the same key, the kind from operation
          // replaces the other.
          const kinds = Object.values<Documents>({ ...factory.lifeCycle, ...factory.operation }).filter((kind) => kind.page_id === page_id);
          // Both lookup fields are the id here, unlike in the shared key, so a code is not looked
          // for.
          const record = find({ key: 'id', id: 'id', rows: kinds.flatMap(({ rows }) => rows) }, record_id);
          return { data: transfer(record.approval, call.body, call) };
        },
      },
    },
  );
};
