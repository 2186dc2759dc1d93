import type { Factory } from '../factory';
import { tasksOf } from '../factory/work-orders';
import type { Row } from '../rows';
import { Call, find, Refused } from '../store';

/** Work that is archived or cancelled takes nothing more, and what is finished isn't started or paused again. */
export function openWork(work: Row, next = 6): Row {
  if (work.wo_status > 7 || (work.wo_status > 5 && next < 6)) {
    throw new Refused(412, { message: `This work order is closed: ${work.wo_id}.` });
  }
  return work;
}

/** The work order that an address names: to be read, or to be changed while it is open. */
export function workOrder({ args, factory, method }: Call): Row {
  const work = find({ rows: factory.workOrders, key: 'wo_id', id: 'wo_id' }, args[0]);
  return method === 'GET' ? work : openWork(work);
}

/** A task that takes its result. */
export function openTask({ workOrders }: Factory, wo_task_id: unknown): Row {
  for (const work of workOrders) {
    const task = tasksOf(work).find((row) => String(row.wo_task_id) === String(wo_task_id));
    if (task) return openWork(work) && task;
  }
  throw new Refused(404);
}
