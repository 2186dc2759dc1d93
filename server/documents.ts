/*
 * Gives each kind of document the same list, record, steps and approval, as an Area with one entry
 * and two special routes. The status carries the flow: a new record has 0, submit leads to 5,
 * where validators sign, and from there it goes to 1 on result 2, to 2 when returned or to 6 when
 * the approval is completed. Holding leaves the approval as it is, so resuming goes on with the
 * same one. Where joined areas share a special route, the later area wins.
 */
import { addValidator, approvalView, hasSigned, isAsked, removeValidator, sign, withdraw } from './approval';
import { flat, label, matches, now, Row } from './rows';
import { Area, Call, choose, done, Entry, find, page, Refused } from './store';

/** One kind of document about equipment. */
export interface Documents {
  rows: Row[];
  /** The page that names it when a level is handed on. */
  page_id: number;
  /** Of a new one. */
  approval(): Row;
  /** Validators say who they are. */
  withPassword?: boolean;
}

/** Who decides must not have it changed under his hands. */
export const checkOpen = ({ status }: Row) => {
  if (status > 2) throw new Refused(412, { message: 'This document can not be changed any more.' });
};

/** List, record, steps and approval of one kind of document: all kinds have the same. `beside`: what a list tells outside its data. */
export function documents(
  path: string,
  { rows, approval, withPassword }: Documents,
  entry: Partial<Entry> = {},
  beside: (call: Call) => Row = () => ({}),
): Area {
  // Builds a step that works from the listed statuses. From another status the record stays as it
  // is and rowCount 0 is passed on instead of an error: submitting a record that already has
  // status 5 changes nothing.
  const move = (status: number, from: number[]) => (record: Row, _body: Row, call: Call) => {
    if (!from.includes(record.status)) return done(call, { rowCount: 0 });
    record.status = status;
    return done(call);
  };
  const all: Entry = {
    path,
    key: 'code',
    id: 'id',
    rows,
    checkOpen,
    view: flat,
    row: ({ id, code, name, status }) => ({ id, code, name, status }),
    ...entry,
    filter: {
      status(record, value, call) {
        if (value === 'to_valid') return record.status === 5 && isAsked(record.approval, call);
        return value === 'signed' ? hasSigned(record.approval, call) : String(record.status) === value;
      },
    },
    // Set after the spread, so a kind of document can add sections of its own but can't replace
    // the workflow.
    sections: (record, call) => ({ ...entry.sections?.(record, call), workflow: approvalView(record.approval) }),
    create: (_body, { user }) => ({
      status: 0,
      added_by: label(user, 'employee_'),
      added_by_id: user.employee_id,
      added_time: now(),
      approval: approval(),
    }),
    steps: {
      submit: move(5, [0, 1, 2]),
      cancel: move(9, [0, 1, 2]),
      hold: move(4, [0, 1, 2, 5]),
      resume: move(5, [4]),
      return(record, body, call) {
        // Has to come before the move: that sets status 2, and this check for 5 would no longer
        // hold.
        if (record.status === 5) withdraw(record.approval, call);
        return move(2, [5])(record, body, call);
      },
      workflows(record, body, call) {
        if (record.status !== 5) throw new Refused(412, { message: 'This document is not in approval.' });
        const signed = sign(record.approval, body, call, withPassword);
        // With neither result 2 nor a completed approval the record stays at 5 for the next
        // validator. Status 1 can be submitted again.
        if (body.result === 2) record.status = 1;
        else if (signed.workflow.completed) record.status = 6;
        return signed;
      },
      validators: (record, body, call) => (checkOpen(record), addValidator(record.approval, body, call)),
      validators_remove: (record, body, call) => (checkOpen(record), removeValidator(record.approval, body, call)),
    },
  };
  return {
    entries: [all],
    special: {
      [`GET ${path}`](call) {
        // The search below sees these list rows, not the full records, and runs before paging.
        const found = choose(all, call).map((record) => all.row!(record, call));
        return {
          ...beside(call),
          data: page(
            found.filter((row) => matches(row, call.query.q)),
            call.query,
          ),
        };
      },
      [`PUT ${path}/:code`](call) {
        const record = find(all, call.args[0]);
        checkOpen(record);
        const { user, time } = done(call);
        // Who and when come last, so fields of the same name in the body can't replace them.
        Object.assign(record, flat(call.body), { updated_by: user, updated_time: time });
        return { data: done(call) };
      },
    },
  };
}

/** Several kinds of records as one area. */
export const joined = (...areas: Area[]): Area => ({
  entries: areas.flatMap(({ entries = [] }) => entries),
  special: Object.assign({}, ...areas.map(({ special }) => special)),
});
