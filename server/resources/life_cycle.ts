import { transfer } from '../approval';
import { Documents, checkOpen, documents, joined } from '../documents';
import type { Factory } from '../factory';
import { projectAttributes, projectTypes, purchaseTypes } from '../factory/life_cycle';
import { pick, Row } from '../rows';
import { Area, find } from '../store';
import { filesOf } from './files';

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
  const { projects, purchases, arrivals } = factory.lifeCycle;
  const key = { key: 'code', id: 'id', checkLines: checkOpen };
  const linked = ({ rows }: Documents, { id }: Row) =>
    rows
      .filter(({ project_id }) => project_id === id)
      .map(({ code, name, status, promoter, promoter_date, promote_date = promoter_date, arrival_date }) => ({
        ...{ code, name, promoter, promote_date, arrival_date },
        current_status: STATUS[status],
      }));

  return joined(
    documents('life_cycle/purchases', purchases, { sections: () => ({ details: [], plans: [] }) }, () => ({
      purchases_types: purchaseTypes,
      types: purchaseTypes,
    })),
    documents('life_cycle/projects', projects, { sections: () => ({ documents: [] }) }, () => ({
      types: projectTypes,
      attributes: projectAttributes,
      user: { department: locations[1].location, department_id: 2, company: '', company_id: null },
    })),
    documents('customized_24069/24069_lf_arrival', arrivals, {
      lines: { details: 'id' },
      sections: ({ id, details = [], standards = [] }) => ({ details, standards, attachments: filesOf(factory, 'lf_arrival', id) }),
    }),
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
        'GET customized_24069/24069_employee_department'({ query }) {
          const { employee_id } = pick(people, 'employee_id', query.employee_id);
          const { location_id, location } = locations[1 + (employee_id % (locations.length - 1))];
          return { data: { location_id, location } };
        },
        'GET life_cycle/configurations/:page/:kind': ({ args: [page, kind] }) => ({
          data: { items: factory.configurations[page]?.[kind] ?? [] },
        }),
        // the record is named by its id
        'POST collaboration/workflow_transfer'(call) {
          const { page_id, record_id } = call.body;
          const kinds = Object.values<Documents>(factory.lifeCycle).filter((kind) => kind.page_id === page_id);
          const record = find({ key: 'id', id: 'id', rows: kinds.flatMap(({ rows }) => rows) }, record_id);
          return { data: transfer(record.approval, call.body, call) };
        },
      },
    },
  );
};
