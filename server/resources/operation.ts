/*
 * Puts together the areas for equipment changes, scraps and disposals, plus a list of physical
 * assets and the change types. The three document kinds come from the shared documents function
 * and differ in their options; joined makes one area of them and the extra entries. Disposals also
 * have batch handlers, which both go through openDisposal so that a closed document is checked
 * before its lines are touched.
 */
import { checkOpen, documents, joined } from '../documents';
import type { Factory } from '../factory';
import { NATURE } from '../factory/assets';
import { disposed, inUse } from '../factory/operation';
import { flat, nextId, pick, Row } from '../rows';
import { Area, done, find } from '../store';
import { filesOf } from './files';
import { assetView } from './views';

/** Changes, scraps and disposals of equipment in use. */
export default (factory: Factory): Area => {
  const { assets, changeTypes, locations, operation } = factory;
  const { changes, scraps, disposals } = operation;
  // Options for a document kind with lines and attachments; the kind must be the name its files
  // are stored under. Missing lines are shown as an empty list.
  const withFiles = (kind: string) => ({
    lines: { details: 'id' },
    sections: ({ id, details = [] }: Row) => ({ details, attachments: filesOf(factory, kind, id) }),
  });
  const openDisposal = (code: string) => {
    const disposal = find({ key: 'code', id: 'id', rows: disposals.rows }, code);
    checkOpen(disposal);
    // The new array is stored on the disposal by ??=, so lines pushed later stay there. A plain
    // default would be lost after the call.
    return (disposal.details ??= []) as Row[];
  };
  return joined(
    documents('customized_24069/24069_lf_change', changes, withFiles('op_changes')),
    documents('customized_24069/24069_lf_scrap', scraps, withFiles('op_scrap')),
    documents(
      'operations/disposals',
      disposals,
      { lines: { details: 'id' }, sections: ({ details = [] }) => ({ details, documents: [] }) },
      () => ({ user: { department: locations[1].location, department_id: 2 } }),
    ),
    {
      entries: [
        {
          key: 'asset_code',
          id: 'asset_id',
          path: 'operations/assets',
          rows: assets.filter((a) => a.asset_nature === NATURE.physical),
          view: (asset) => flat(assetView(factory, asset)),
          row: (record) => ({ id: record.asset_id, code: record.asset_code, name: record.asset_name, criticality: record.criticality }),
        },
        { key: 'code', id: 'id', path: 'customized_24069/24069_lf_change_type', rows: changeTypes },
      ],
      special: {
        'GET customized_24069/24069_lf_change_asset': ({ query }) => ({
          data: inUse(pick(assets, 'asset_id', query.asset_id), factory),
        }),
        'POST operations/disposals/:code/details_batch'(call) {
          const lines = openDisposal(call.args[0]);
          const ids = call.body as unknown as number[];
          // The number is asked for again in each round, so it takes the lines just pushed into
          // account. It comes last to replace any id among the copied fields.
          for (const id of ids) lines.push({ ...disposed(pick(assets, 'asset_id', id), factory), id: nextId(lines, 'id') });
          return { data: done(call, { rowCount: ids.length, items: lines }) };
        },
        'PUT operations/disposals/:code/details_batch'(call) {
          const lines = openDisposal(call.args[0]);
          const sent = call.body as unknown as Row[];
          // Lines are matched by id, and only the fields that were sent are overwritten.
          for (const line of sent) Object.assign(find({ key: 'id', id: 'id', rows: lines }, line.id), line);
          return { data: done(call, { rowCount: sent.length }) };
        },
      },
    },
  );
};
