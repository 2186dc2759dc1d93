/*
 * Describes acceptance documents for the shared document pages: the record, its lines, the service
 * that talks to the server, and the form. The head names an approved installation, and the lines
 * are picked from the assets of that installation, so the installation has to be chosen first.
 * `acceptance` ties these parts together for the form, while `acceptanceList` describes the older
 * list over the same service and path.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { codeAndName } from '../core/labels';
import { Query, customUrl } from '../services/api';
import { ListReply } from '../services/resource';
import { PromotedDocument } from '../shared/approved-documents/document';
import { LifeCycleService, LifeCycleTile } from '../shared/approved-documents/document.service';
import type { DocumentList, DocumentKind } from '../shared/approved-documents/document-kind';
import { personFields } from '../shared/approved-documents/person-fields';

/**
 * References come in pairs, an id and the text shown for it. The id starts as null, meaning
 * nothing chosen yet.
 */
class LfAcceptance extends PromotedDocument {
  name = '';
  status_name = '';
  installation_id: Id | null = null;
  installation_code = '';
  description = '';
  promote_date = '';
  asset_type_id: Id | null = null;
  asset_type = '';
  validated_by = '';
  validated_time = '';
}
class LfAcceptanceLine {
  id: Id | null = null;
  acceptance_id: Id | null = null;
  asset_code = '';
  asset_name = '';
  asset_model = '';
  location_id: Id | null = null;
  location = '';
  installation_date = '';
  manufacturer_id: Id | null = null;
  manufacturer = '';
  result = '';
  acceptance_opinion = '';
  acceptance_responsible_id: Id | null = null;
  acceptance_responsible = '';
  acceptance_department = '';
  checked = false;
}
interface InstalledAsset {
  asset_code: string;
  asset_name: string;
}

@Injectable({ providedIn: 'root' })
export class LfAcceptanceService extends LifeCycleService<LfAcceptance, LfAcceptanceLine> {
  protected path = customUrl`lf_acceptance`;
  readonly page_id = 111;
  readonly signature_id = 16;

  blank() {
    return Object.assign(this.begun(new LfAcceptance()), { added_by_id: 0 });
  }
  /**
   * The lines live under `detail` in the singular, the same segment that `patchDetail` uses.
   */
  protected override linesAt(code: Id) {
    return this.at(code, 'detail');
  }
  /** Without the reply's `rowCount`: for these lines it says nothing, and 0 would count as a failure. */
  override async addLine(code: Id, line: LfAcceptanceLine) {
    const { id } = (await super.addLine(code, line)).data;
    return { data: { id } };
  }
  /**
   * The line must have been stored already: its id becomes part of the address, and the `!` only
   * silences the compiler about null.
   */
  override updateLine(code: Id, line: LfAcceptanceLine) {
    return this.patchDetail(code, line.id!, line);
  }
  /**
   * Takes any part of a line, so a caller can send single fields; `updateLine` sends the whole
   * line through it.
   */
  patchDetail(code: Id, line: Id, body: object) {
    return this.api.patch(this.at(code, 'detail', line), body);
  }
  /** The approved installations, one of which an acceptance names. */
  browseInstallations(query: Query): Promise<ListReply<LifeCycleTile>> {
    // `data_type` stands after the spread, so it wins over one in the caller's query.
    return this.api.get(customUrl`lf_installation_validated`, { ...query, data_type: 'select' }, this.list);
  }
  /** The assets of an installation. */
  async getInsDetails(query: Query): Promise<ListReply<InstalledAsset>> {
    const path = customUrl`lf_acceptance_installation_detail`;
    // This reply carries its rows under `installations`. They are handed on as `items`, the name
    // under which a `ListReply` is read.
    const { data } = await this.api.get(path, { ...query, data_type: 'select' }, { ...this.list, lists: ['installations'] });
    return { data: { ...data, items: data.installations } };
  }
}

export const acceptance: DocumentKind<LfAcceptance, LfAcceptanceLine, LfAcceptanceService> = {
  title: '验收确认 · LIFE_CYCLE_P.ACCEPTANCE',
  path: '/life_cycle/acceptances',
  service: LfAcceptanceService,
  text: ({ code }) => code,
  fields: (_, page) => [
    {
      key: 'installation_code',
      id: 'installation_id',
      label: '安装运行单号 · LIFE_CYCLE_P.INSTALLATION',
      required: true,
      pick: () =>
        page.pickers.pick<LifeCycleTile>({
          title: '安装运行单号 · LIFE_CYCLE_P.INSTALLATION',
          // Called inside an arrow function, so the service is looked up when the picker asks and
          // the method keeps its `this`.
          browse: (query) => page.service.browseInstallations(query),
          text: codeAndName,
          // The picker shows code and name, but only the code is passed on as the label. It ends
          // up in `installation_code`, by which the lines' picker below searches.
          result: ({ id, code }) => ({ id, label: code }),
        }),
    },
    { key: 'description', label: '验收申请描述 · DESCRIPTION', required: true },
    {
      key: 'asset_type',
      id: 'asset_type_id',
      label: '资产类别 · LIFE_CYCLE_P.ASSET_CATEGORY',
      required: true,
      pick: () => page.pickers.lfAssetType(),
    },
    ...personFields(page, 'promoter', true, { required: true }),
    { key: 'promote_date', label: '发起时间 · LIFE_CYCLE_P.INITIATED_ON', kind: 'date' },
  ],
  needed: ['description'],
  lines: {
    title: '细节 · ASSETS',
    missing: '请至少添加一个验收明细\nLIFE_CYCLE_P.LINE_MISSING',
    followHead: ['installation_id', 'installation_code'],
    fixed: true,
    record: LfAcceptanceLine,
    // Lets the user pick a line from the installation's assets instead of typing one. The document
    // and its lines are read from the page at each call, so the choice follows the current head.
    source: (page) => {
      const { document, lines } = page.sections;
      return page.pickers.pick<InstalledAsset, InstalledAsset>({
        title: '选择安装运行单 · LIFE_CYCLE_P.INSTALLATION',
        // The installation's code comes last, so that nothing in the picker's query can replace
        // it.
        browse: (query) => page.service.getInsDetails({ ...query, installation_code: document.installation_code }),
        text: ({ asset_code: code, asset_name: name }) => `${page.texts.name({ label: '设备 · ASSET' })}: ${codeAndName({ code, name })}`,
        // Leaves out assets that already have a line, compared by code: with P-1 among the lines,
        // P-1 is no longer offered.
        hide: ({ asset_code }) => lines.some((line) => line.asset_code === asset_code),
        result: (asset) => asset,
      });
    },
    card: [
      ['设备编码 · CODE', 'asset_code'],
      ['设备名称 · ASSET_P.NAME', 'asset_name'],
      ['设备型号 · MODEL', 'asset_model'],
      ['设备厂商 · MANUFACTURER', 'manufacturer'],
      ['安装位置 · LOCATION', 'location'],
      ['安装日期 · ASSET_P.INSTALLATION_DATE', 'installation_date'],
      ['运行调试情况 · LIFE_CYCLE_P.TRIAL_RUN', 'result'],
      ['验收意见 · REMARKS', 'acceptance_opinion'],
      ['验收负责人 · RESPONSIBLE', 'acceptance_responsible'],
      ['验收部门 · DEPARTMENT', 'acceptance_department'],
    ],
    // Location and manufacturer have no `id` or `pick` here, so these fields name only the text
    // and not `location_id` or `manufacturer_id`.
    fields: () => [
      { key: 'asset_code', label: '设备编码 · CODE', required: true },
      { key: 'asset_name', label: '设备名称 · ASSET_P.NAME', required: true },
      { key: 'asset_model', label: '设备型号 · MODEL', required: true },
      { key: 'manufacturer', label: '设备厂商 · MANUFACTURER', required: true },
      { key: 'location', label: '安装位置 · LOCATION', required: true },
      { key: 'result', label: '安装运行调试情况 · LIFE_CYCLE_P.TRIAL_RUN', required: true },
    ],
  },
  files: 'lf_acceptance',
};

/** Acceptances have a second list: the older one, with more filters. */
export const acceptanceList: DocumentList = {
  title: 'MENU.ACCEPTANCES',
  path: acceptance.path,
  service: LfAcceptanceService,
  // Code and name are joined without a space: A1 and Pump give A1Pump. A missing name adds
  // nothing, where a plain template would print the word undefined or null.
  text: ({ code, name }) => `${code}${name ?? ''}`,
  older: true,
};
