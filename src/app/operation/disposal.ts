/*
 * Keeps the sales of assets: it creates and dates the documents, sends their lines in batches, and
 * describes the form on which they are edited. The configuration at the end ties the service to
 * the header fields and to a check that yields a message while something required is still empty.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { Query, url } from '../services/api';
import type { ConfiguredKind } from '../shared/approved-documents/configured-kind';
import { LifeCycleDocument } from '../shared/approved-documents/document';
import { LifeCycleService } from '../shared/approved-documents/document.service';
import { missingIn } from '../shared/form/field';
import { missingFields } from './disposal-fields';

class LfDisposal extends LifeCycleDocument {
  name = '';
  status_name = '';
  department_id: Id = 0;
  department = '';
  validated_time: string | null = null;
  /** 1 sale: there is no other kind. */
  type = 1;
  type_name = '';
  description = '';
}
/** One asset, with what the register knew of it when it was added. */
export interface LfDisposalLine {
  id: Id;
  asset_id: Id | null;
  code: string | null;
  name: string | null;
  [field: string]: unknown;
}

@Injectable({ providedIn: 'root' })
export class LfDisposalService extends LifeCycleService<LfDisposal, LfDisposalLine> {
  protected path = url`operations/disposals`;
  readonly page_id = 113;
  readonly signature_id = 19;

  async blank() {
    // The promise resolves only once the department is known; if that lookup fails, the caller
    // gets no blank document at all.
    return Object.assign(this.begun(new LfDisposal()), { department: await this.department() });
  }
  override add(disposal: LfDisposal) {
    return super.add(this.dated(disposal, ['validated_time']));
  }
  browseAssets(query: Query) {
    return this.api.get(url`operations/assets`, query, this.list);
  }
  /** Adds assets by their ids. */
  addLines(code: Id, assets: Id[]) {
    // Shares its address with `updateLines`, so the HTTP verb alone tells the two apart: POST
    // takes bare asset ids, PUT takes whole lines.
    return this.api.post(this.at(code, 'details_batch'), assets);
  }
  /** Saves some lines; all others stay as they are. */
  updateLines(code: Id, lines: LfDisposalLine[]) {
    return this.api.put(this.at(code, 'details_batch'), lines);
  }
}

export const disposal: ConfiguredKind<LfDisposalService> = {
  title: 'MENU.DISPOSALS',
  path: '/operation/disposal',
  newPath: '/operation/disposal',
  service: LfDisposalService,
  text: ({ code }) => `${code} 出售 · LIFE_CYCLE_P.SALE`,
  older: true,
  prefilled: true,
  fields: () => [
    { key: 'added_by' },
    { key: 'department' },
    { key: 'added_time', kind: 'date-time' },
    { key: 'validated_time', kind: 'date', clearable: true },
    { key: 'type', kind: 'select', options: [{ id: 1, label: '出售 · LIFE_CYCLE_P.SALE' }] },
  ],
  lines: {
    text: ({ code, name }) => `${code ?? ''} ${name ?? ''}`,
    // The checks run in a fixed order and the first hit wins: no lines, then an empty header
    // field, then empty fields in the lines. An empty list counts only while the layout shows the
    // detail tab.
    missing: ({ sections: { layout, lines }, fields, item, texts }) => {
      if (!lines.length && layout.isTabOn('detail')) return '请至少添加一个设备\nLIFE_CYCLE_P.LINE_MISSING';
      const empty = missingIn(fields, item);
      if (empty) return texts.pointTo(empty, 'DIALOG.A_REQUIRED_FIELD_IS_EMPTY');
      const missing = missingFields(layout, lines);
      // Gives false when nothing is missing. Two missing fields A and B are joined to "A, B" in
      // front of the message.
      return missing.length > 0 && `${missing.join(', ')}为必填项\nDIALOG.MANDATORY_FIELD_EMPTY`;
    },
  },
};
