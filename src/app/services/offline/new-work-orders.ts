import { WorkOrder } from '../records/work-order';
import { DRAFT, Entry, QueuedWorkOrder, WorkOrderFeedback, is, isDraft, isStart } from './entries';
import { Maker, WorkOrderDetails, lay } from './overlay';

// A new work order lies on the phone as it was made. What is done on it before it has a number are entries like any other, its parts.

/** These travel in it; feedback, files and the signature follow when it has its number. */
export const isLaidIn = (part: Entry): boolean => part.queue === 'sync_status' || (part.queue === 'sync_fa' && !isDraft(part));

const recordOf = ({ queue, user, server, tried, passed, waived, lost, seen, ...record }: QueuedWorkOrder) => record;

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

/** Earlier versions of the app kept all that was done on a new work order in its record, and beside it what it was like when it first left. */
export function splitUp(stored: any): Entry[] {
  if (!Array.isArray(stored.attachments) && !Array.isArray(stored.wo_feedback)) return [stored];
  const { attachments = [], wo_feedback, acceptance, authorisationImage, sent = {}, steps = [], unsaveFeedback, ...latest } = stored;
  const { timestamp, user, server, wo_asset_id: asset_id } = latest;
  const part = (queue: string, body: object) => ({ ...body, user, server, queue }) as unknown as Entry;
  const field = (name: string, value: unknown) => ({ type: 'fa', id: timestamp, item: { field: name, value, option: '' } });
  const record = { ...latest, ...sent, steps: undefined, wo_feedback: '', [DRAFT]: '' };
  const said = (Array.isArray(wo_feedback) ? wo_feedback : []) as WorkOrderFeedback[];
  const isEdited = (field: string) => field in sent && latest[field] !== sent[field];
  const shown = Object.fromEntries(Object.entries(latest).filter(([field]) => isEdited(field) && !ENTERED.test(field)));
  return [
    record,
    ...steps
      .slice(sent.steps?.length ?? (stored.sent ? 0 : Infinity))
      .map((step: object) => part('sync_status', { w: timestamp, ...step })),
    ...Object.keys(latest)
      .filter((name) => isEdited(name) && ENTERED.test(name))
      .map((name) => part('sync_fa', { ...field(name, latest[name]), shown, seen: [[sent[name]]] })),
    ...(unsaveFeedback ? [part('sync_fa', field(DRAFT, unsaveFeedback))] : []),
    ...said.map(({ feedback: f, feedback_saved_time: t }) => part('sync_feedback', { w: timestamp, f, t })),
    ...attachments.map(({ path, name, ext, sourcefrom: origin, thumbnail_base64 }: any) =>
      part('sync_attachment', { page: 'wo', target_id: timestamp, path, name, ext, origin, thumbnail_base64 }),
    ),
    ...(acceptance?.base64
      ? [
          part('sync_acceptance', {
            data_URI: acceptance.base64,
            type: 2,
            asset_id,
            wo_id: timestamp,
            t: acceptance.time,
            seen: [[6, false]],
          }),
        ]
      : []),
  ];
}
/** Fields that are entered; times come with the status, labels with their ids. */
const ENTERED = /^wo_(?!id$|status$|feedback$|start_time|last_start_time|finish_time|.*_label$)/;
