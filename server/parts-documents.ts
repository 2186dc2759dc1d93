import { ask } from './approval';
import type { Row } from './rows';
import { audit, Call, done, Entry, Refused } from './store';

const CLOSED = 6;
/** By status: these documents wait for somebody, whom the step names. */
const waitsFor: Record<number, RegExp> = { 1: /presubmitted_to$/, 5: /submit_to$/ };
/** How lists of approvals call purchases; documents of the stock are "sp_issue" there. */
const purchases: Record<string, string> = { requisition: 'pur_requisition', order: 'pur_order' };

/** What documents with spare parts do alike: they take lines and steps until they are validated or cancelled. */
export function partsDocument(type: string, rows: Row[]) {
  const status = `${type}_status`;
  const checkOpen = (record: Row) => {
    if (record[status] >= CLOSED) throw new Refused(412, { message: 'This document can not be changed any more.' });
  };
  const entry = {
    key: `${type}_code`,
    id: `${type}_id`,
    rows,
    lines: { details: `${type}_details_id` },
    checkOpen,
    filter: { [status]: status },
    create: (body, call) => ({ ...audit(`${type}_`).create!(body, call), [status]: 0, details: [] }),
  } satisfies Partial<Entry>;
  /** A step to the next status, and what else it leaves on the record. */
  const to =
    (next: number, more: (body: Row, user: string) => Row = () => ({})) =>
    (record: Row, body: Row, call: Call) => {
      checkOpen(record);
      if (waitsFor[next] && !Object.entries(body ?? {}).some(([field, id]) => waitsFor[next].test(field) && id)) {
        throw new Refused(400, { message: 'Nobody is asked to decide.' });
      }
      const reply = done(call);
      Object.assign(record, { [status]: next, ...more(body, reply.user) });
      const { [`${type}_code`]: record_code, [`${type}_description`]: record_name = '' } = record;
      ask(call, { type: purchases[type] ?? `sp_${type}`, record_code, record_name }, next === 5 && body.submit_to);
      return reply;
    };
  return { entry, to };
}
