/*
 * Describes asset changes to the shared document pages: the head with its type, asset category and
 * promoter, and lines that record where an asset was and will be, and in which status. The service
 * supplies a blank document and the choices for the type. The description at the end ties record,
 * service, fields and line layout together.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { codeAndName } from '../core/labels';
import { Query, customUrl } from '../services/api';
import { ListReply } from '../services/resource';
import { PromotedDocument } from '../shared/approved-documents/document';
import type { DocumentKind } from '../shared/approved-documents/document-kind';
import { personFields } from '../shared/approved-documents/person-fields';
import { OperationService, operatedAsset } from './operated-asset';

class LfChange extends PromotedDocument {
  name = '';
  type_id: Id | null = null;
  type = '';
  promote_date: string | null = null;
  asset_type_id: Id | null = null;
  asset_type = '';
  validated_by = '';
  validated_time = '';
}
/**
 * Places and statuses are held as pairs of an id and the text to show, once for before (`pre_`)
 * and once for after (`after_`).
 */
class LfChangeLine {
  id: Id | null = null;
  change_id: Id | null = null;
  asset_id: Id | null = null;
  asset: string | null = null;
  change_reason = '';
  pre_location_id: Id | null = null;
  pre_location = '';
  after_location_id: Id | null = null;
  after_location = '';
  pre_status_id: Id | null = null;
  pre_status = '';
  after_status_id: Id | null = null;
  after_status = '';
}

@Injectable({ providedIn: 'root' })
export class LfChangeService extends OperationService<LfChange, LfChangeLine> {
  protected path = customUrl`lf_change`;
  readonly page_id = 112;
  readonly signature_id = 17;

  blank() {
    // The 0 is laid over whatever `begun` has filled in, so a new change starts with `added_by_id`
    // 0 in any case.
    return Object.assign(this.begun(new LfChange()), { added_by_id: 0 });
  }
  browseTypes(query: Query): Promise<ListReply> {
    // `data_type` comes after the spread, so it wins over a value of that name in the query.
    return this.api.get(customUrl`lf_change_type`, { ...query, data_type: 'select' }, this.list);
  }
}

export const change: DocumentKind<LfChange, LfChangeLine, LfChangeService> = {
  title: '设备变更 · LIFE_CYCLE_P.ASSET_CHANGE',
  path: '/operation/changes',
  service: LfChangeService,
  text: ({ code }) => code,
  // The promoter's id is read from the document, because the promoter fields are read-only as long
  // as there is none.
  fields: ({ promoter_id }, page) => [
    {
      key: 'type',
      id: 'type_id',
      label: '变更类型 · TYPE',
      required: true,
      // The query comes from the picker and goes on to the service, which reads the types from the
      // server.
      pick: () => page.pickers.pick({ title: '变更类型 · TYPE', browse: (query) => page.service.browseTypes(query), text: codeAndName }),
    },
    {
      key: 'asset_type',
      id: 'asset_type_id',
      label: '资产类别 · LIFE_CYCLE_P.ASSET_CATEGORY',
      required: true,
      pick: () => page.pickers.lfAssetType(),
    },
    ...personFields(page, 'promoter', true, { required: true, readonly: !promoter_id }),
    { key: 'promote_date', label: '发起时间 · LIFE_CYCLE_P.INITIATED_ON', kind: 'date' },
  ],
  lines: {
    title: '变更明细 · ASSETS',
    missing: '请至少添加一个变更明细\nLIFE_CYCLE_P.LINE_MISSING',
    record: LfChangeLine,
    card: [
      ['资产 · ASSET', 'asset'],
      ['变更原因 · REASON', 'change_reason'],
      ['变更前的位置 · LIFE_CYCLE_P.OLD_LOCATION', 'pre_location'],
      ['变更后的位置 · LIFE_CYCLE_P.NEW_LOCATION', 'after_location'],
      ['变更前的状态 · LIFE_CYCLE_P.OLD_STATUS', 'pre_status'],
      ['变更后的状态 · LIFE_CYCLE_P.NEW_STATUS', 'after_status'],
    ],
    // The asset field is given the names of the four `pre_` keys. Old location and old status are
    // read-only here, so the user enters the reason and chooses the new location and status.
    fields: (_, page) => [
      operatedAsset(page, ['pre_location_id', 'pre_location', 'pre_status_id', 'pre_status']),
      { key: 'change_reason', label: '变更原因 · REASON', required: true },
      { key: 'pre_location', label: '变更前位置 · LIFE_CYCLE_P.OLD_LOCATION', readonly: true },
      {
        key: 'after_location',
        id: 'after_location_id',
        label: '变更后位置 · LIFE_CYCLE_P.NEW_LOCATION',
        required: 'marked',
        pick: page.pickers.location,
      },
      { key: 'pre_status', label: '变更前状态 · LIFE_CYCLE_P.OLD_STATUS', readonly: true },
      {
        key: 'after_status',
        id: 'after_status_id',
        label: '变更后状态 · LIFE_CYCLE_P.NEW_STATUS',
        required: 'marked',
        pick: page.pickers.assetStatus,
      },
    ],
  },
  files: 'op_changes',
};
