/*
 * Builds the repair requests by formula from a running index and ties some of them to existing
 * work orders. Up to 22 of the 44 requests are marked as validated, and the work orders, objects
 * of the caller's own list, are rewritten in place to agree with them. The declined requests come
 * from the same formula but form a separate list.
 */
import { now, Row } from '../rows';
import { NATURE } from './assets';
import type { Person } from './people';
import { FAILURES } from './work-orders';

/** New requests, validated ones with their work order, and declined ones. */
export default ({ assets, people, workOrders }: Record<'assets' | 'workOrders', Row[]> & { people: Person[] }) => {
  const [rosa] = people;
  const machines = assets.filter((a) => a.asset_nature === NATURE.physical);
  const request = (i: number): Row => {
    const asset = machines[(i * 5) % machines.length];
    const requester = i % 3 === 2 ? people[8 + (i % 9)] : rosa;
    // Going back from today, four requests share a day: index 43 is today, 39 to 42 are yesterday,
    // 0 is eleven days ago. The cap at 0 keeps the declined ones, whose indexes start at 50, out
    // of the future.
    const day = Math.min(0, Math.floor((i - 43) / 4));
    return {
      mr_id: 501 + i,
      mr_name: `${asset.asset_name} ${FAILURES[i % FAILURES.length]}`,
      mr_asset_id: asset.asset_id,
      mr_failure_time: now(day, '06:50:00'),
      mr_description: `${asset.asset_name} ${FAILURES[i % FAILURES.length]} since the start of the shift.`,
      mr_type_id: i % 4 === 0 ? 2 : 1,
      mr_priority_id: 1 + (i % 4),
      mr_speciality_id: 1 + (i % 5),
      mr_impact_function: 1 + (i % 3),
      mr_failure_mode_id: i % 2 ? 1 + (i % 6) : null,
      mr_error_message_id: 0,
      mr_requester_id: requester.employee_id,
      mr_request_time: now(day, '07:05:00'),
      mr_updater: '',
      mr_last_update_time: '',
      mr_status: 0,
      wo_id: null,
      ur: 2,
    };
  };
  const reported = workOrders.filter((w) => !w.mp_id).slice(0, 22);
  const requests = Array.from({ length: 44 }, (_, i) => request(43 - i));
  reported.forEach((workOrder, i) => {
    // Only odd places are taken, so new and validated requests alternate and the 22nd work order
    // lands on index 43, the last one.
    const record = requests[i * 2 + 1];
    const { mr_name, mr_asset_id, mr_description, mr_type_id, mr_requester_id } = record;
    Object.assign(record, { mr_status: 6, wo_id: workOrder.wo_id });
    Object.assign(workOrder, {
      mr_id: record.mr_id,
      wo_name: mr_name,
      wo_asset_id: mr_asset_id,
      wo_description: mr_description,
      wo_type_id: mr_type_id,
      wo_creator_id: mr_requester_id,
    });
  });
  // The number stands after the spread, so 401 to 406 replace the 551 to 556 that the formula
  // gives.
  const declined = Array.from({ length: 6 }, (_, i): Row => ({
    ...request(50 + i),
    mr_id: 401 + i,
    mr_canceller_id: 2,
    mr_cancel_time: now(-i - 1, '10:00:00'),
    mr_cancel_description: 'Already reported.',
  }));
  return { requests, declined };
};
