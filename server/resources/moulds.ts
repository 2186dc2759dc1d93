import type { Factory } from '../factory';
import { NATURE } from '../factory/assets';
import { flat } from '../rows';
import type { Area } from '../store';
import { assetView } from './views';

/** Moulds with their uses, issues, receipts and scraps. */
export default (factory: Factory): Area => ({
  entries: [
    {
      key: 'asset_code',
      id: 'asset_id',
      path: 'assets/moulds',
      rows: factory.assets.filter((a) => a.asset_nature === NATURE.mould),
      view: (asset) => flat(assetView(factory, asset)),
      row: (record) => ({ ...record, id: record.asset_id }),
    },
  ],
});
