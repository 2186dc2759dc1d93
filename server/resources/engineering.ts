import type { Factory } from '../factory';
import { blankWorkOrder, makeTaskRows, tasksOf } from '../factory/work-orders';
import { flat, label, nextId, now, pick } from '../rows';
import { Area, audit, done, find } from '../store';
import { planView } from './views';

/** Maintenance plans, documents and error messages. */
export default (factory: Factory): Area => {
  const { assets, documents, errorMessages, plans, tasks, workOrders } = factory;
  return {
    entries: [
      {
        path: 'engineering/maintenance_plans',
        key: 'mp_code',
        id: 'mp_id',
        rows: plans,
        view: (plan) => flat(planView(factory, plan)),
        row: (plan) => ({
          id: plan.mp_id,
          code: plan.mp_code,
          name: plan.mp_name,
          label: label(plan, 'mp_'),
          asset: plan.asset,
          mp_next_date: plan.mp_next_date,
        }),
        sections: (plan) => ({
          mp_tasks: tasks.filter((task) => plan.task_ids?.includes(task.task_id)),
          documents: documents.filter((d) => d.asset_id === plan.mp_asset_id),
          wos: workOrders.filter((wo) => wo.mp_id === plan.mp_id).map(flat),
        }),
        ...audit('mp_'),
      },
      {
        path: 'engineering/documents',
        key: 'document_code',
        id: 'document_id',
        rows: documents,
        row: (d) => ({ id: d.document_id, code: d.document_code, name: d.document_name, label: label(d, 'document_'), ...d }),
        filter: { document_type: 'document_type' },
        extra: ({ query }) => (query.get_type ? { document_types: [...new Set(documents.map((d) => d.document_type))] } : {}),
      },
      {
        path: 'engineering/error_messages',
        key: 'error_message_id',
        id: 'error_message_id',
        rows: errorMessages,
        row: (m) => ({ id: m.error_message_id, label: m.error_message }),
      },
    ],
    special: {
      // the connection test of the server settings
      'GET engineering/mp': () => ({ data: { items: [] } }),
      'POST engineering/maintenance_plans/:code/release_wo'(call) {
        const plan = find({ rows: plans, key: 'mp_code', id: 'mp_id' }, call.args[0]);
        const { wo_previous_wo_id, mp_next_date } = call.body;
        const wo_id = nextId(workOrders, 'wo_id');
        const asset = pick(assets, 'asset_id', plan.mp_asset_id);
        workOrders.unshift({
          ...blankWorkOrder(),
          wo_id,
          wo_name: plan.mp_name,
          wo_asset_id: plan.mp_asset_id,
          wo_type_id: plan.mp_type_id,
          wo_priority_id: plan.mp_priority_id,
          wo_speciality_id: plan.mp_speciality_id,
          wo_responsible_id: plan.mp_responsible_id,
          wo_creator_id: call.user.employee_id,
          wo_creation_time: now(),
          wo_schedule_time: mp_next_date ?? now(),
          mp_id: plan.mp_id,
          sop_of: wo_previous_wo_id ? Number(wo_previous_wo_id) : null,
          tasks: [
            {
              asset_id: asset.asset_id,
              asset: `${asset.asset_code} ${asset.asset_name}`,
              rows: makeTaskRows(nextId(workOrders.flatMap(tasksOf), 'wo_task_id'), tasks, plan.task_ids),
            },
          ],
        });
        if (mp_next_date) plan.mp_next_date = mp_next_date;
        return { data: done(call, { wo_id, mp_next_date: plan.mp_next_date }) };
      },
    },
  };
};
