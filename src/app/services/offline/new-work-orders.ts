import { WorkOrder } from '../records/work-order';
import { Entry, QueuedWorkOrder, is, isDraft, isStart } from './entries';
import { Maker, WorkOrderDetails, lay } from './overlay';

// A new work order lies on the phone as it was made. What is done on it before it has a number are entries like any other, its parts.

/** These travel in it; feedback, files and the signature follow when it has its number. */
export const isLaidIn = (part: Entry): boolean => part.queue === 'sync_status' || (part.queue === 'sync_fa' && !isDraft(part));

const recordOf = ({ queue, user, server, tried, refusal, waived, lost, others, ...record }: QueuedWorkOrder) => record;

/** As its user sees it: its timestamp stands in for the number. */
export const detailsOf = (entry: QueuedWorkOrder, parts: readonly Entry[], by: Maker): WorkOrderDetails =>
  lay({ data: { item: { ...recordOf(entry), wo_id: entry.timestamp }, wo_feedback: [] } }, parts, by);

/** As the server gets it. */
export function requestOf(entry: QueuedWorkOrder, parts: readonly Entry[], by: Maker) {
  const { item, wo_feedback, acceptance } = detailsOf(
    entry,
    parts.filter((part) => !isDraft(part)),
    by,
  ).data;
  const { wo_start_time, wo_last_start_time, wo_finish_time } = entry;
  const times = { wo_start_time, wo_last_start_time, wo_finish_time };
  for (const step of parts.filter(is('sync_status'))) {
    if (isStart(step)) times[times.wo_start_time ? 'wo_last_start_time' : 'wo_start_time'] = step.t;
    if (step.s === 6) times.wo_finish_time = step.t;
  }
  return {
    ...item,
    ...times,
    wo_id: null,
    wo_feedback: wo_feedback.length ? wo_feedback : '',
    attachments: parts
      .filter(is('sync_attachment'))
      .map(({ name, ext, path, origin }) => ({ id: null, name, ext, path, sourcefrom: origin })),
    ...(acceptance && { acceptance, authorisationImage: acceptance.base64 }),
  };
}

/** All that has ever left of it: any of these may stand on the server. */
export function versionsOf(entry: QueuedWorkOrder, parts: readonly Entry[], by: Maker): WorkOrder[] {
  const laid = parts.filter(isLaidIn);
  const times = new Set([entry, ...laid].flatMap(({ tried }) => tried ?? []));
  return [...times].map((time) => {
    const left = laid.filter(({ tried }) => tried! <= time);
    return detailsOf(entry, left, by).data.item;
  });
}
