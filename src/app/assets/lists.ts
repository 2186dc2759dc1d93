/*
 * Collects the lists of the asset pages as plain descriptions for the shared record list. Entries
 * based on a record kind start from `ofKind` and add what is special to the list; the others name
 * their title, page and service themselves. `query` turns the chosen filter into request
 * parameters, and `tile` picks what a row shows.
 */
import { words } from '../core/labels';
import { ofKind, recordList } from '../shared/list/record-list';
import { calibrations } from './calibrations/calibrations';
import { groups } from './groups/groups';
import { indicatorGroups } from './indicator-groups/indicator-groups';
import { moulds } from './moulds/moulds';
import { OeeService } from './oee/oee.service';
import { parameters } from './parameters/parameters';
import { repairables } from './repairables/repairable';
import { rights } from './rights';
import { instruments, itAssets } from './special/special-asset';
import { StockTakingService } from './stock-taking/stock-taking.service';

const SCAN = 'DIALOG.SCAN_QR_CODE_ASSET';

/**
 * `ofKind` is spread first in an entry, so that a property written after it wins over one of the
 * same name.
 */
export const lists = [
  recordList({
    ...ofKind(groups),
    query: () => ({ data_type: 'tablesorter' }),
    // The code stays separate from the text: G1 and Pumps give the code "G1" and a text made of
    // both.
    tile: ({ asset_code, asset_name }) => ({ code: asset_code, text: words(asset_code, asset_name) }),
  }),
  recordList({
    title: 'MENU.INVENTORY',
    page: '/assets/asset-inventory',
    service: StockTakingService,
    query: (status) => ({ status }),
    badge: 'wo',
    filters: [0, 5, 6, 7],
    scanToOpen: SCAN,
  }),
  recordList({
    ...ofKind(calibrations),
    // The parameter's name is also the key sent, so the filter arrives as `calibration_status`,
    // not as `status`.
    query: (calibration_status) => ({ data_type: 'select', calibration_status }),
    tile: ({ id, label }) => ({ code: id, text: id, notes: [label] }),
    badge: 'calibration',
    filters: [0, 1, 2, 8, 9],
  }),
  recordList({ ...ofKind(instruments), scanToOpen: SCAN }),
  recordList({ ...ofKind(itAssets), scanToOpen: SCAN }),
  recordList({
    ...ofKind(moulds),
    query: () => ({ data_type: 'select' }),
    tile: ({ base64 }) => ({ picture: base64 }),
    scanToOpen: SCAN,
  }),
  recordList({
    title: 'MENU.OEE',
    page: '/assets/oee',
    right: rights.oee,
    service: OeeService,
    tile: ({ code }) => ({ text: code }),
  }),
  recordList({ ...ofKind(repairables), query: () => ({ data_type: 'tiles' }) }),
  recordList({
    ...ofKind(parameters),
    query: () => ({ data_type: 'select' }),
    scanToOpen: 'PARAMETER_P.SELECT_A_PARAMETER',
  }),
  {
    ...recordList({
      ...ofKind(indicatorGroups),
      query: (status) => ({ dir: 'DESC', status }),
      badge: 'assets',
      filters: [0, 5, 6, 9],
    }),
    above: 'tabs',
  },
];
