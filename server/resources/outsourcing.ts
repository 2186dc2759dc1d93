/*
 * Takes outsourced work through its approval. First an approval with its steps is attached to the
 * work order, then submission sets the outsourcing status to 5, and signing moves it to 6 once the
 * workflow is complete. Each handler loads the work order through the shared lookup, which refuses
 * changes to closed work.
 */
import { addValidator, approvalView, makeApproval, removeValidator, sign } from '../approval';
import type { Factory } from '../factory';
import { Area, Call, done, Refused } from '../store';
import { workOrder as wo } from './open-work';

const W = 'customized_24069/24069_work_orders';

/** The approval of work that is given to other firms. */
export default ({ people }: Factory): Area => {
  // People are taken by position, the first and the third, so the order of that list matters here.
  const [rosa, , tina] = people;
  /** As long as nobody decides, its creator may choose who will. */
  const open = (call: Call) => {
    const record = wo(call);
    // Both conditions are needed: without an approval there is nothing to change, and from
    // submission on the status is above 2.
    if (!record.approval || record.wo_freefields.outsource_status > 2) throw new Refused(412, { message: 'It is being decided.' });
    return record;
  };
  return {
    special: {
      [`POST ${W}/:id/add_validators`](call) {
        const record = wo(call);
        // Asking again keeps the approval that exists, along with what was signed in it.
        record.approval ??= makeApproval([
          { name: '使用部门', validators: [rosa] },
          { name: '设备部门', validators: [tina] },
          { name: '采购部门' },
        ]);
        return { data: done(call, { workflow: approvalView(record.approval) }) };
      },
      [`POST ${W}/:id/workflow_submit`](call) {
        open(call).wo_freefields.outsource_status = 5;
        return { data: done(call) };
      },
      [`POST ${W}/:id/workflows`](call) {
        const { approval, wo_freefields } = wo(call);
        if (wo_freefields.outsource_status !== 5) throw new Refused(412, { message: 'It is not in approval.' });
        const signed = sign(approval, call.body, call);
        // Until the last signature the status stays 5, so the next validator can still sign; after
        // that the check above refuses more.
        if (signed.workflow.completed) Object.assign(wo_freefields, { outsource_status: 6, wo_ff_14: '已批准' });
        return { data: signed };
      },
      // named after another kind of document, but the id is the work order's
      'POST life_cycle/unpacks/:id/validators': (call) => ({ data: addValidator(open(call).approval, call.body, call) }),
      'POST life_cycle/unpacks/:id/validators_remove': (call) => ({ data: removeValidator(open(call).approval, call.body, call) }),
    },
  };
};
