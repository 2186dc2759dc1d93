import { Type } from '@angular/core';
import { Id } from '../../core/id';
import { Query } from '../../services/api';
import { MouldService } from '../../services/records/mould.service';
import { ParameterService } from '../../services/records/parameter.service';
import { RepairablesService } from '../../services/records/repairables.service';
import { StatusCatalog } from '../../services/records/status';
import { Resource } from '../../services/resource';
import { CService } from '../calibrations/calibration.service';
import { IndicatorGroupService } from '../indicator-groups/indicator-group.service';
import { OeeService } from '../oee/oee.service';
import { InstrumentService, ItAssetService } from '../special/special-asset';
import { StockTakingService } from '../stock-taking/stock-taking.service';
import { rights } from '../rights';

/** What a list shows of a record. */
export interface Tile {
  id?: Id;
  code: string;
  name: string;
  label: string;
  status: Id;
  has_pic?: number;
  /** The picture's address, or the picture itself. */
  path?: string;
  base64?: string;
}
export interface RecordList {
  title: string;
  /** Where a record opens. */
  page: string;
  /** What names it there; its code unless told. */
  key?: 'id' | 'code';
  /** Code and name unless told. */
  heading?: (tile: Tile) => string;
  note?: (tile: Tile) => string;
  /** Where a new one is written, and the user right for it. */
  add?: { page: string; right: number };
  /** What the user is asked to scan to open a record. */
  scan?: string;
  /** The table of its statuses, and those by which the list can be narrowed. */
  badge?: string;
  segments?: { value: string; label: string }[];
  service: Type<Resource>;
  /** How its rows are asked for, besides search and page; `status`: of the chosen segment. */
  query?: (status: string) => Query;
}

const ALL = { value: '', label: 'ALL' };
const SCAN = 'DIALOG.SCAN_QR_CODE_ASSET';
const statuses = (table: string, values: string[]) => values.map((value) => ({ value, label: StatusCatalog[table][Number(value)].name }));

/** The lists that differ in little more than what they show, by the word in their route. */
export const recordLists = {
  stockTakings: {
    title: 'MENU.INVENTORY',
    page: '/assets/asset-inventory',
    scan: SCAN,
    badge: 'wo',
    segments: [...statuses('wo', ['0', '5', '6', '7']), ALL],
    service: StockTakingService,
    query: (status) => ({ status }),
  },
  calibrations: {
    title: 'CALIBRATIONS',
    page: '/assets/calibrations',
    key: 'id',
    heading: ({ id }) => String(id),
    note: ({ label }) => label,
    badge: 'calibration',
    segments: [...statuses('calibration', ['0', '1', '2', '8', '9']), ALL],
    service: CService,
    query: (calibration_status) => ({ data_type: 'select', calibration_status }),
  },
  instruments: {
    title: 'MENU.INSTRUMENTS',
    page: '/assets/instruments',
    add: { page: '/assets/instrument-create', right: rights.instruments },
    scan: SCAN,
    service: InstrumentService,
  },
  itAssets: {
    title: 'MENU.IT-ASSETS',
    page: '/assets/it-assets',
    add: { page: '/assets/it-assets-create', right: rights.itAssets },
    scan: SCAN,
    service: ItAssetService,
  },
  moulds: {
    title: 'MENU.MOULDS',
    page: '/assets/moulds',
    add: { page: '/assets/moulds-create', right: rights.moulds },
    scan: SCAN,
    service: MouldService,
    query: () => ({ data_type: 'select' }),
  },
  oee: {
    title: 'MENU.OEE',
    page: '/assets/oee',
    heading: ({ code }) => code,
    add: { page: '/assets/oee', right: rights.oee },
    service: OeeService,
  },
  repairables: {
    title: 'MENU.REPAIRABLE',
    page: '/assets/repairables',
    service: RepairablesService,
    query: () => ({ data_type: 'tiles' }),
  },
  parameters: {
    title: 'PARAMETER',
    page: '/assets/parameter',
    heading: ({ label }) => label,
    add: { page: '/assets/parameter-create', right: rights.parameters },
    scan: 'PARAMETER_P.SELECT_A_PARAMETER',
    service: ParameterService,
    query: () => ({ data_type: 'select' }),
  },
  indicatorGroups: {
    title: 'MENU.INDICATOR_GROUP',
    page: '/assets/indicator-group',
    add: { page: '/assets/indicator-group/create', right: rights.indicatorGroups },
    badge: 'assets',
    segments: [...statuses('assets', ['0', '5', '6', '9']), { ...ALL, label: '所有' }],
    service: IndicatorGroupService,
    query: (status) => ({ dir: 'DESC', status }),
  },
} satisfies Record<string, RecordList>;
