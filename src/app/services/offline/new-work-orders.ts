import { Entry, QueuedWorkOrder, is } from './entries';
import { Maker, WorkOrderDetails, lay } from './overlay';

// A new work order lies on the phone as it was made. What is done on it before it has a number are entries like any other, its parts.

/** These travel in it; feedback, files and the signature follow when it has its number. */
export const isLaidIn = ({ queue }: Entry): boolean => queue === 'sync_status' || queue === 'sync_fa';

/** As its user sees it: its timestamp stands in for the number. */
export function detailsOf({ queue, key, user, server, refusal, ...record }: QueuedWorkOrder, parts: Entry[], by: Maker): WorkOrderDetails {
  return lay({ data: { item: { ...record, wo_id: record.timestamp }, wo_feedback: [] } }, parts, by);
}
/** As the server gets it. */
export function requestOf(entry: QueuedWorkOrder, parts: Entry[], by: Maker) {
  const { item, wo_feedback, acceptance } = detailsOf(entry, parts, by).data;
  const files = parts.filter(is('sync_attachment'));
  return {
    ...item,
    wo_id: null,
    wo_feedback: wo_feedback.length ? wo_feedback : '',
    attachments: files.map(({ name, ext, path, origin }) => ({ id: null, name, ext, path, sourcefrom: origin })),
    ...(acceptance && { acceptance, authorisationImage: acceptance.base64 }),
  };
}
