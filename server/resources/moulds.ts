/*
 * Serves the mould register, the record of where moulds are used, and the issue, receipt and scrap
 * documents. Moulds are asset rows of one nature; their uses lie in a separate array joined by
 * asset_id. The three kinds of document share one set of handlers, in which a status rising from 0
 * through 5 to 6 decides what may still change. The list of issued moulds is worked out at each
 * request by comparing validated issues with validated receipts.
 */
import type { Factory } from '../factory';
import { NATURE } from '../factory/assets';
import { flat, label, matches, nextId, now, pick, Row } from '../rows';
import { Area, Call, done, Entry, find, page, Refused, Special } from '../store';
import { assetView } from './views';

/** Moulds with their uses, issues, receipts and scraps. */
export default (factory: Factory): Area => {
  const { assets, mouldIssues, mouldReceipts, mouldScraps, mouldUses: uses } = factory;

  const mould = { key: 'asset_code', id: 'asset_id' };
  const isMould = ({ asset_nature }: Row) => asset_nature === NATURE.mould;
  // Leaves out the finished flag, which serves only to find the current use, and adds the code and
  // name of the asset the mould is used in.
  const useView = ({ is_finished: _, ...use }: Row): Row => {
    const { asset_code: to_asset_code, asset_name: to_asset_name } = pick(assets, 'asset_id', use.used_in_asset_id);
    return { ...use, to_asset_code, to_asset_name };
  };
  const usesOf = ({ asset_id }: Row) => uses.filter((use) => use.asset_id === asset_id);
  const register: Entry = {
    ...mould,
    path: 'assets/moulds',
    // A getter, so assets are filtered anew at each access and a mould added later is included. A
    // plain property would keep the selection made at startup.
    get rows() {
      return assets.filter(isMould);
    },
    view: (asset) => flat(assetView(factory, asset)),
    row: (record, { query }) => {
      const { asset_id: id, asset_code: code, asset_name: name, base64 } = record;
      return query.data_type === 'select' ? { code, name, base64, has_pic: base64 ? 1 : 0 } : { ...record, id };
    },
    sections(record) {
      // New uses are put in front, so this finds the latest one that is not finished. Without one
      // the answer is false, not an empty object.
      const current = usesOf(record).find(({ is_finished }) => !is_finished);
      return { used_in: current ? useView(current) : false };
    },
  };
  /** Written at another address than it is read. */
  const written: Entry = {
    ...mould,
    path: 'assets/mould',
    rows: assets,
    view: register.view,
    // An empty code counts as missing because of ||. With four moulds in the register the new one
    // is called MLD-104.
    create: ({ asset_code }) => ({ asset_code: asset_code || `MLD-${100 + assets.filter(isMould).length}`, asset_nature: NATURE.mould }),
  };
  // The flag follows from the action in both adding and changing a use: 'end' gives true, anything
  // else false.
  const finishes = ({ action }: Row) => ({ is_finished: action === 'end' });

  const special: Special = {
    'GET assets/moulds_history/:code'({ args, query }) {
      const rows = usesOf(find(register, args[0])).map(useView);
      return {
        data: page(
          rows.filter((row) => matches(row, query.q)),
          query,
        ),
      };
    },
    'POST assets/moulds/:code/used_in'(call) {
      const { asset_id } = find(register, call.args[0]);
      const used_in_id = nextId(uses, 'used_in_id');
      // The asset, the number and the flag follow the body, so they win over fields of the same
      // name that were sent.
      uses.unshift({ ...call.body, asset_id, used_in_id, ...finishes(call.body) });
      return { data: done(call, { id: used_in_id }) };
    },
    'PUT assets/moulds/:code/used_in/:id'(call) {
      Object.assign(find({ rows: uses, key: 'used_in_id', id: 'used_in_id' }, call.args[1]), call.body, finishes(call.body));
      return { data: done(call) };
    },
    /** Moulds that left by a validated issue and have not come back. */
    'GET moulds/issues_list'({ query }) {
      // Status 6 is what validation sets. A type of '0' takes every issue; for an issue of type 2,
      // '0' and '2' both match. Without a type nothing does.
      const issued = mouldIssues.filter(({ status, type_id }) => status === 6 && ['0', String(type_id)].includes(query.type_id));
      // Only a validated receipt brings a mould back; a draft or submitted one leaves it on the
      // list.
      const back = (line: Row) =>
        mouldReceipts.some(({ status, details }) => status === 6 && details.some((l: Row) => l.asset_id === line.asset_id));
      return {
        data: {
          items: issued.flatMap(({ id, requester, issue_time, details }) =>
            details
              .filter((line: Row) => !back(line))
              .map(({ asset_id, asset_code, asset_name }: Row) => ({
                issue_id: id,
                asset_id,
                asset_code,
                asset_name,
                issuer: requester,
                issue_time,
              })),
          ),
        },
      };
    },
    ...documents('moulds/issues', mouldIssues, 'MIS'),
    ...documents('moulds/receipts', mouldReceipts, 'MRC'),
    ...documents('moulds/scraps', mouldScraps, 'MSC', 5),
  };
  return { entries: [register, written], special };
};

/** One kind of document. Only its list comes with `data` around it. `fixed`: the status from which on its lines stay. */
function documents(path: string, rows: Row[], prefix: string, fixed = 6): Special {
  // The second argument is the first status that is refused. By default that is 6, so drafts and
  // submitted documents pass.
  const open = ({ args }: Call, closed = 6) => {
    const document = find({ rows, key: 'code', id: 'id' }, args[0]);
    if (document.status >= closed) throw new Refused(412, { message: 'This document can not be changed any more.' });
    return document;
  };
  return {
    [`GET ${path}`]: ({ query }) => ({
      data: page(
        rows.map(flat).filter((row) => matches(row, query.q)),
        query,
      ),
    }),
    [`GET ${path}/:code`](call) {
      // Infinity lets a document be read at any status.
      const { details, ...item } = open(call, Infinity);
      return { item, details };
    },
    [`POST ${path}`]({ body, user }) {
      const id = nextId(rows, 'id');
      // Number 7 with prefix MIS gives MIS-0007; longer numbers are not cut.
      const code = `${prefix}-${String(id).padStart(4, '0')}`;
      // Number, code, status and an empty list of lines come after the body, so each document
      // starts as a draft whatever was sent.
      rows.unshift({ ...body, id, code, status: 0, created_at: now(), created_by: label(user, 'employee_'), details: [] });
      return { id, new_code: code };
    },
    // The comma runs the change first and then answers with what done gives; a refusal in open
    // stops both.
    [`PUT ${path}/:code`]: (call) => (Object.assign(open(call), call.body), done(call)),
    [`POST ${path}/:code/submit`](call) {
      // The limit of 5 refuses a second submission, which would replace the first receiver and
      // time.
      Object.assign(open(call, 5), { status: 5, submitted_to_id: call.body.submit_to, submitted_at: now() });
      return done(call);
    },
    [`POST ${path}/:code/valid`](call) {
      Object.assign(open(call), { status: 6, validated_by: label(call.user, 'employee_'), validated_time: now() });
      return done(call);
    },
    [`POST ${path}/:code/details`](call) {
      // Scraps pass 5 here, so their lines are closed once submitted, while issues and receipts
      // take lines until they are validated.
      const { details } = open(call, fixed);
      // Line numbers run through all documents of the kind, not only this one.
      const id = nextId(
        rows.flatMap((document) => document.details),
        'id',
      );
      details.unshift({ ...call.body, id });
      return { id };
    },
    [`DELETE ${path}/:code/details/:id`](call) {
      const { details } = open(call, fixed);
      details.splice(details.indexOf(find({ rows: details, key: 'id', id: 'id' }, call.args[1])), 1);
      return done(call);
    },
  };
}
