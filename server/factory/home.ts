import { now, Row } from '../rows';

/** Documents that wait for the manager. */
const makeApprovals = ({ assets }: Record<'assets', Row[]>): Row[] =>
  [assets[12], assets[40]].map((asset, i) => ({
    employee_id: 2,
    type: i ? 'asset_disposal' : 'asset_movement',
    record_code: asset.asset_code,
    record_name: asset.asset_name,
    record_status: 5,
    time: now(-1 - i, '10:20:00'),
  }));

export default (factory: Parameters<typeof makeApprovals>[0]) => ({ approvals: makeApprovals(factory) });
