import { Injectable, inject } from '@angular/core';
import { StorageService } from '../core/storage.service';
import { UserService } from '../core/user.service';
import { Api, Path, customUrl, url, withLists } from '../services/api';
import { ListReply } from '../services/resource';
import { PageQuery } from '../shared/list/paged-list';

type FeatureGroup = 'life_cycle' | 'assets' | 'stock' | 'engineering' | 'purchase' | 'report' | 'risks' | 'moulds';

/** One feature of the app; who has no right on it sees no way to it. */
export interface FeatureEntry {
  /** The user right that guards it; favourites are stored by it. */
  id: number;
  type: FeatureGroup;
  label: string;
  /** The address of its page, and that of its icon. */
  router: string;
  url: string;
}

/**
 * The groups in the order of the menu, which shows them to who has a right in their `module`; favourites are chosen from those
 * in which one has any of the rights `offeredBy`.
 */
export const groups: { type: FeatureGroup; title: string; module: number; offeredBy?: number[] }[] = [
  { type: 'life_cycle', title: 'MENU.LIFE_CYCLE', module: 11 },
  { type: 'assets', title: 'MENU.ASSETS', module: 1, offeredBy: [10, 11, 12, 13, 33, 26] },
  { type: 'stock', title: 'MENU.STOCK', module: 4, offeredBy: [6, 14, 16, 17, 18, 19, 34, 35, 45] },
  { type: 'engineering', title: 'MENU.ENGINEERING', module: 6, offeredBy: [21, 23, 36, 24, 5] },
  { type: 'purchase', title: 'MENU.PURCHASE', module: 5, offeredBy: [32, 15, 20, 31] },
  { type: 'report', title: 'MENU.REPORTS', module: 7, offeredBy: [27, 28, 29, 37, 30, 41] },
  { type: 'risks', title: 'MENU.RISKS', module: 8, offeredBy: [7, 51, 47, 48] },
  { type: 'moulds', title: 'MENU.MOULDS', module: 10 },
];

/** Some names are Chinese in every language. */
const catalogue: Record<FeatureGroup, [id: number, label: string, page: string, icon: string][]> = {
  assets: [
    [10, 'MENU.REGISTER', '/assets/register-list', 'asset_register'],
    [12, 'MENU.GROUPS', '/assets/asset-group-list', 'asset_group'],
    [13, 'MENU.PARAMETERS', '/assets/parameter-list', 'parameter'],
    [26, 'MENU.CALIBRATIONS', '/assets/calibrations-list', 'calibration'],
    [33, 'MENU.REPAIRABLE', '/assets/repairables-list', 'repairable'],
    [62, 'MENU.INSTRUMENTS', '/assets/instruments-list', 'instruments'],
    [69, 'MENU.IT-ASSETS', '/assets/it-assets-list', 'it-assets'],
    [72, 'MENU.INVENTORY', '/assets/asset-inventory-list', 'asset_inventory'],
    [73, 'MENU.OEE', '/assets/oee-list', 'asset_oee'],
  ],
  stock: [
    [6, 'SP_P.MULTI_STOCKS', '/stock/article-list', 'articles'],
    [14, 'MENU.SPARE_PARTS', '/stock/spare-parts-list', 'spare_parts'],
    [16, 'MENU.RECEIPTS', '/stock/receipt-list', 'receipts'],
    [17, 'MENU.ISSUES', '/stock/issue-list', 'issues'],
    [18, 'MENU.RETURNS', '/stock/return-list', 'returns'],
    [19, 'MENU.ADJUSTMENTS', '/stock/adjustment-list', 'adjustments'],
    [34, 'MENU.PROFILES', '/stock/profiles-list', 'profiles'],
    [35, 'MENU.MOVEMENTS', '/stock/movements-list', 'movements'],
    [45, 'MENU.TOOLS', '/stock/tool-list', 'tools'],
  ],
  engineering: [
    [5, 'MENU.ERROR_MESSAGES', '/engineering/error-message-list', 'error_messages'],
    [8, 'MENU.MP_GROUPS', '/engineering/mp-groups-list', 'mp_groups'],
    [21, 'MENU.MAINTENANCE_PLANS', '/engineering/maintenance-plans-list', 'maintenance_plans'],
    [23, 'MENU.TASKS', '/engineering/tasks-list', 'tasks'],
    [24, 'MENU.DOCUMENTS', '/engineering/documents-list', 'documents'],
    [36, 'MENU.PROJECTS', '/engineering/projects-list', 'projects'],
    [44, 'MENU.TASK_GROUPS', '/engineering/tasks-group-list', 'task_groups'],
  ],
  purchase: [
    [15, 'MENU.PURCHASE_ORDERS', '/purchase/purchase-order-list', 'purchase_orders'],
    [20, 'MENU.SUPPLIERS', '/purchase/supplier-list', 'suppliers'],
    [31, 'MENU.CONTRACTS', '/purchase/contracts-list', 'contracts'],
    [32, 'MENU.REQUISITIONS', '/purchase/requisition-list', 'requisitions'],
  ],
  report: [
    [27, 'MENU.DASHBOARD', '/reports/report-dashboard', 'dashboard'],
    [28, 'MENU.MONTHLY_DIGEST', '/reports/report-monthly-digest', 'monthly_digest'],
    [29, 'MENU.PREVENTIVE_MAINTENANCE', '/reports/report-preventive-maintenance', 'prevent_maintenance'],
    [30, 'MENU.FAILURE_ANALYSIS', '/reports/report-failure-analysis', 'failure_analysis'],
    [37, 'MENU.COSTS', '/reports/report-costs', 'costs'],
    [41, 'MENU.CUSTOMIZED_REPORTS', '/reports/report-customized-list', 'customized_reports'],
  ],
  risks: [
    [7, 'MENU.WORK_PERMITS', '/risks/work-permits-list', 'work_permits'],
    [47, 'MENU.CERTIFICATES', '/risks/certificate-list', 'certifications'],
    [48, 'MENU.SKILLS', '/risks/skills-list', 'skills'],
    [51, 'MENU.TESTS', '/risks/tests-list', 'tests'],
    [55, 'MENU.TRAININGS', '/risks/trainings-list', 'trainings'],
    [57, 'MENU.EXAMS', '/risks/exams-list', 'exams'],
  ],
  moulds: [
    [63, 'MENU.MOULDS', '/assets/moulds-list', 'moulds'],
    [65, 'RECEIPTS', '/moulds/moulds-receipt-list', 'moulds_receipt'],
    [66, 'ISSUES', '/moulds/moulds-issue-list', 'moulds_issue'],
    [67, 'MENU.SCRAPS', '/moulds/moulds-scrap-list', 'moulds_scrap'],
  ],
  life_cycle: [
    [101, '项目\nLIFE_CYCLE_P.INVESTMENT', '/life_cycle/projects', 'projects'],
    [105, '采购申请\nLIFE_CYCLE_P.ASSET_PURCHASE', '/life_cycle/purchases', 'requisitions'],
    [107, 'MENU.PRE_ACCEPTANCES', '/life_cycle/pre-acceptance-list', 'pre_acceptance'],
    [108, '到货通知\nLIFE_CYCLE_P.ARRIVAL', '/life_cycle/arrivals', 'arrivals'],
    [109, '安装运行建账\nLIFE_CYCLE_P.INSTALLATION', '/life_cycle/installations', 'unpack'],
    [110, 'MENU.PRELIMINARY_ACC', '/life_cycle/preliminary-acc-list', 'preliminary_acc'],
    [111, '验收确认\nLIFE_CYCLE_P.ACCEPTANCE', '/life_cycle/acceptances', 'acceptance'],
    [112, '设备变更\nLIFE_CYCLE_P.ASSET_CHANGE', '/operation/changes', 'change'],
    [113, '设备报废\nLIFE_CYCLE_P.ASSET_SCRAP', '/operation/scraps', 'scrap'],
    [114, 'MENU.SCRAP', '/operation/disposal-list', 'scrap'],
  ],
};

export const features = Object.entries(catalogue).flatMap(([type, rows]) =>
  rows.map(([id, label, router, icon]): FeatureEntry => ({
    id,
    type: type as FeatureGroup,
    label,
    router,
    url: `./assets/images/${icon}.svg`,
  })),
);

const DEFAULT_FAVOURITES = [10, 13, 26, 12, 63, 16, 17, 18, 19, 45, 5, 23, 36, 24];

/** Board by `User.homepage`; any other role reads the manager's. */
const boards: Record<number, Path> = {
  0: url`home/_requester?data_type=tablesorter&dir=DESC`,
  2: url`home/_technician`,
  3: url`home/_stock`,
};
const MANAGER_BOARD = url`home/_manager?type=board`;
const boardLists = [
  ...['requests', 'wos', 'wos_to_confirm', 'requests_list', 'delayed', 'today', 'in_coming_5_days'],
  ...['planned_transactions', 'shortages', 'sp_to_purchase'],
];
/** Seconds for which a second screen is served by the board that the first one read. */
const BOARD_LASTS = 20;

export interface PasswordValidity {
  duration: number | null;
  expired: boolean;
  last_change_time: string;
  /** Days left */
  validity: number;
}

/** What the signed-in user starts from: the features of the app, his favourites among them, the board of his role. */
@Injectable({ providedIn: 'root' })
export class HomeService {
  private api = inject(Api);
  private storage = inject(StorageService);
  private userService = inject(UserService);

  private pages = new Map(features.map((entry) => [entry.id, entry]));
  /** The ids of the favourites, in the user's order. */
  selected_id: number[] = [];
  readonly ready = this.getFavorite();

  /** The board's numbers, texts and lists under the server's names. */
  dashboard: Record<string, any> = {};
  password?: PasswordValidity;
  indicators_loaded = false;

  /** A group's features that the user may use, in the order of the table. */
  group(type: FeatureGroup): FeatureEntry[] {
    return this.usable(features.filter((entry) => entry.type === type));
  }
  chosen(ids: number[]): FeatureEntry[] {
    return this.usable(ids.flatMap((id) => this.pages.get(id) ?? []));
  }
  private usable(entries: FeatureEntry[]): FeatureEntry[] {
    return entries.filter(({ id }) => this.userService.getUserRight(id) > 0);
  }

  private get favouritesKey() {
    return `favorite_${this.userService.user.id}`;
  }
  private async getFavorite() {
    this.selected_id = (await this.storage.get<number[]>(this.favouritesKey)) ?? DEFAULT_FAVOURITES;
  }
  async saveFavorite(ids: number[]) {
    await this.storage.set(this.favouritesKey, ids);
    this.selected_id = ids;
  }

  /** Reads the board of the user's role, unless it has just been read; `anew`: in any case. */
  async loadHomepage(anew = false): Promise<void> {
    const path = boards[this.userService.user.homepage] ?? MANAGER_BOARD;
    const { data, employee } = await this.api.get(path, {}, { cache: anew ? 0 : BOARD_LASTS, lists: [] });
    this.dashboard = withLists(data.items ?? data, boardLists);
    this.password = employee?.password;
    this.indicators_loaded = true;
  }

  /** A list behind a number of the board; `list` is a key of the fixed table, never a text from outside. */
  browseData(list: string, p: number): Promise<ListReply> {
    return this.api.get(`api/v1/home/${list}` as Path, { p });
  }
  browseSearch({ p, itemsPerPage, q }: PageQuery): Promise<{ data: SearchReply }> {
    return this.api.get(url`home/search_mobile`, { p, itemsPerPage, q }, { lists: ['sp', 'assets', 'parameters', 'wo'] });
  }
  getApprovalData(): Promise<ListReply> {
    return this.api.get(url`collaboration/oa_approvals`);
  }
  /** The key to the server's own pages about people and their talents. */
  getH5TalentToken(): Promise<{ data: { token: string } }> {
    return this.api.post(customUrl`h5_talent_token`);
  }
}

export interface SearchHit {
  code: string;
  name: string;
  base64?: string;
  status?: number | string;
  time?: string;
}
export interface SearchReply extends Record<'sp' | 'assets' | 'parameters' | 'wo', SearchHit[]> {
  pageIndex: number;
  rowCount: number;
}
