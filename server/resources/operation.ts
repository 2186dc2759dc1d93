import type { Factory } from '../factory';
import { NATURE } from '../factory/assets';
import { flat } from '../rows';
import type { Area } from '../store';
import { assetView } from './views';

/** Changes, scraps and disposals of equipment in use. */
export default (factory: Factory): Area => ({
  entries: [
    {
      key: 'asset_code',
      id: 'asset_id',
      path: 'operations/assets',
      rows: factory.assets.filter((a) => a.asset_nature === NATURE.physical),
      view: (asset) => flat(assetView(factory, asset)),
      row: (record) => ({ id: record.asset_id, code: record.asset_code, name: record.asset_name, criticality: record.criticality }),
    },
  ],
});
