/*
 * Stores documents that scrap assets and describes their form, header and lines. Each line names
 * an asset through `operatedAsset`, which asks the service for that asset's data and refuses one
 * that is already on another line. The service here adds only what differs from its base class:
 * the blank document and the address for saving a line.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { Path, customUrl } from '../services/api';
import { PromotedDocument } from '../shared/approved-documents/document';
import type { DocumentKind } from '../shared/approved-documents/document-kind';
import { personFields } from '../shared/approved-documents/person-fields';
import { OperationService, operatedAsset } from './operated-asset';

class LfScrap extends PromotedDocument {
  name = '';
  promote_date = '';
  asset_type_id: Id | null = null;
  asset_type = '';
  validated_by = '';
  validated_time = '';
}
class LfScrapLine {
  id: Id | null = null;
  scrap_id: Id | null = null;
  asset_id: Id | null = null;
  asset = '';
  scrap_reason = '';
  more_scrap_reason = '';
  used_years: number | null = null;
  asset_model = '';
}

@Injectable({ providedIn: 'root' })
export class LfScrapService extends OperationService<LfScrap, LfScrapLine> {
  protected path = customUrl`lf_scrap`;
  readonly page_id = 113;
  readonly signature_id = 18;

  blank() {
    // Assigned after `begun`, so the 0 replaces whatever `added_by_id` the document had by then.
    return Object.assign(this.begun(new LfScrap()), { added_by_id: 0 });
  }
  override updateLine(code: Id, line: LfScrapLine) {
    // The address ends in a slash and holds no line id, so the line is identified by the body
    // alone. The cast is needed because a template string is a plain string to TypeScript.
    return this.api.put(`${this.linesAt(code)}/` as Path, line);
  }
}

export const scrap: DocumentKind<LfScrap, LfScrapLine, LfScrapService> = {
  title: '设备报废 · LIFE_CYCLE_P.ASSET_SCRAP',
  path: '/operation/scraps',
  service: LfScrapService,
  fields: ({ promoter_id }, page) => {
    // Both fields come from one call and are taken apart so that the asset type can stand between
    // them. They are readonly as long as the document has no `promoter_id`.
    const [promoter, department] = personFields(page, 'promoter', true, { required: true, readonly: !promoter_id });
    return [
      promoter,
      {
        key: 'asset_type',
        id: 'asset_type_id',
        label: '资产类别 · LIFE_CYCLE_P.ASSET_CATEGORY',
        required: true,
        pick: () => page.pickers.lfAssetType(),
      },
      department,
      { key: 'promote_date', label: '发起时间 · LIFE_CYCLE_P.INITIATED_ON', kind: 'date' },
    ];
  },
  lines: {
    title: '报废明细 · ASSETS',
    missing: '请至少添加一个报废明细\nLIFE_CYCLE_P.LINE_MISSING',
    record: LfScrapLine,
    card: [
      ['设备 · ASSET', 'asset'],
      ['报废原因 · REASON', 'scrap_reason'],
      ['报废原因补充 · REMARKS', 'more_scrap_reason'],
      ['已使用年限 · LIFE_CYCLE_P.YEARS_IN_USE', 'used_years'],
      ['规格型号 · MODEL', 'asset_model'],
    ],
    // Picking an asset also brings its `asset_model`, which is why the model field below is
    // readonly: its value follows the asset.
    fields: (_, page) => [
      operatedAsset(page, ['asset_model']),
      { key: 'scrap_reason', label: '报废原因 · REASON', required: true },
      { key: 'more_scrap_reason', label: '报废原因补充 · REMARKS' },
      { key: 'used_years', label: '已用年限 · LIFE_CYCLE_P.YEARS_IN_USE', kind: 'number', min: 0, required: true },
      { key: 'asset_model', label: '规格型号 · MODEL', readonly: true },
    ],
  },
  files: 'op_scrap',
};
