/*
 * Moves improvement proposals through two decisions, searches defects and keeps the cooperation
 * lines of a work order. Changes are made directly on the stored work order, so later requests see
 * them.
 */
import type { Factory } from '../factory';
import { matches, nextId, now } from '../rows';
import { Area, Call, done, page, Refused } from '../store';
import { workOrder as wo } from './open-work';

const C = 'customized_24069';

/** What improvements and incidents have beyond other work orders. */
export default ({ defects }: Factory): Area => {
  // Builds the handler for one move between statuses. Submitting takes 0 to 1 and validating 1 to
  // 3, so repeating either is refused with 412.
  const step = (from: number, to: number) => (call: Call) => {
    const record = wo(call);
    if (record.wo_status !== from) throw new Refused(412, { message: 'This proposal has been decided already.' });
    // The new status comes last, so a wo_status in the body cannot override it.
    Object.assign(record, call.body, { wo_status: to });
    record.history.push({ field: 'wo_status', value: to, user: call.user.employee_name, time: now() });
    return { data: done(call) };
  };
  return {
    special: {
      [`POST ${C}/24069_wo_improvement_submit/:id`]: step(0, 1),
      [`POST ${C}/24069_wo_improvement_valid/:id`]: step(1, 3),
      [`GET ${C}/24069_wo_defect`]: ({ query }) => ({
        data: page(
          defects.filter((defect) => String(defect['status']) === query.status && matches(defect, query.q)),
          query,
        ),
      }),
      [`POST ${C}/24069_work_orders/:id/cooperations`](call) {
        const lines = (wo(call).cooperations ??= []);
        const id = nextId(lines, 'id');
        lines.push({ ...call.body, id });
        return { data: done(call, { id }) };
      },
      [`DELETE ${C}/24069_work_orders/:id/cooperations/:line`](call) {
        const record = wo(call);
        // Ids are compared as text because the path gives text; an unknown line removes nothing
        // and still answers normally.
        record.cooperations = (record.cooperations ?? []).filter(({ id }: { id: number }) => String(id) !== call.args[1]);
        return { data: done(call) };
      },
    },
  };
};
