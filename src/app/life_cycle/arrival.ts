/*
 * Describes arrival notices for the shared document pages: goods received for an approved project
 * and purchase, with a line for each asset and a card of acceptance standards. The service loads
 * the standards along with the document and turns their results into words on the way in. On the
 * way out it formats the head's two dates. `arrival` then tells the page which fields, lines and
 * cards to show.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../core/id';
import { TranslationService } from '../core/translation.service';
import { CallOptions, customUrl } from '../services/api';
import { workflowLists } from '../services/resource';
import { PromotedDocument } from '../shared/approved-documents/document';
import { LifeCycleService } from '../shared/approved-documents/document.service';
import type { DocumentKind } from '../shared/approved-documents/document-kind';
import { personFields } from '../shared/approved-documents/person-fields';
import { ApprovalStatus } from '../shared/workflow/workflow';

/**
 * Project, purchase, receiver and department are each held as an id with its text; the form fills
 * both through `key` and `id`.
 */
class LfArrival extends PromotedDocument {
  name = '';
  project_id: Id | null = null;
  project = '';
  purchase_id: Id | null = null;
  purchase = '';
  arrival_date = '';
  promote_date = '';
  receiver_id: Id | null = null;
  receiver = '';
  receiver_dep_id: Id | null = null;
  receiver_department = '';
}
/**
 * A new line has a null id. Supplier and manufacturer may stay unset, as the form does not require
 * them.
 */
class LfArrivalLine {
  id: Id | null = null;
  asset_name = '';
  supplier_id: Id | null = null;
  supplier = '';
  manufacturer_id: Id | null = null;
  manufacturer = '';
  asset_model = '';
  factory_code = '';
  production_date = '';
}

@Injectable({ providedIn: 'root' })
export class LfArrivalService extends LifeCycleService<LfArrival, LfArrivalLine> {
  protected path = customUrl`lf_arrival`;
  /**
   * Replaces the inherited list as a whole, so the usual ones have to be named again. `standards`
   * must be among them, because `gather` maps over it.
   */
  protected override recordLists = ['details', 'attachments', 'standards', ...workflowLists];
  readonly page_id = 108;
  readonly signature_id = 13;
  private translate = inject(TranslationService);

  blank() {
    return Object.assign(this.begun(new LfArrival()), { added_by_id: 0 });
  }
  /**
   * Loads the document as the base class does, then replaces each standard's result with a
   * translated word for the card. A result of 1 or '1' becomes YES; everything else becomes NO,
   * including null, so a standard not yet answered also reads NO.
   */
  protected override async gather(code: Id, options?: CallOptions) {
    const document = await super.gather(code, options);
    const standards = document['standards'].map((row: { result: unknown }) => ({
      ...row,
      result: this.translate.instant(Number(row.result) === 1 ? '是 · YES' : '否 · NO'),
    }));
    // A new object with new rows is returned; what the base class delivered stays unchanged.
    return { ...document, standards };
  }
  /**
   * Only these two dates of the head are formatted here. A line's `production_date` does not pass
   * through this method.
   */
  protected override sent(arrival: LfArrival) {
    return this.dated(arrival, ['arrival_date', 'promote_date'], (time) => this.time.formatDateTime(time));
  }
  /** Stores the answer to one of the standards that the goods have to meet. */
  patchStandard(code: Id, standard: Id, body: object) {
    // `body` goes out as given. Rows from `gather` hold the translated word in `result`, not the
    // server's value, so such a row is not fit to be sent back whole.
    return this.api.patch(this.at(code, 'standards', standard), body);
  }
}

/**
 * The order of `fields` is the order of the form, with the promoter's and receiver's fields spread
 * in at their places.
 */
export const arrival: DocumentKind<LfArrival, LfArrivalLine> = {
  title: '到货通知 · LIFE_CYCLE_P.ARRIVAL',
  path: '/life_cycle/arrivals',
  service: LfArrivalService,
  fields: (_, page) => [
    { key: 'name', label: '到货名称 · NAME', required: true },
    {
      key: 'project',
      id: 'project_id',
      label: '项目 · LIFE_CYCLE_P.INVESTMENT',
      required: true,
      // Only approved projects are asked for, as with the purchases below.
      pick: () => page.pickers.lfProject(ApprovalStatus.approved),
    },
    {
      key: 'purchase',
      id: 'purchase_id',
      label: '采购申请 · LIFE_CYCLE_P.ASSET_PURCHASE',
      required: true,
      pick: () => page.pickers.lfPurchase(ApprovalStatus.approved),
    },
    { key: 'arrival_date', label: '到货时间 · LIFE_CYCLE_P.ARRIVAL_DATE', kind: 'date' },
    ...personFields(page, 'promoter', true),
    { key: 'promote_date', label: '发起时间 · LIFE_CYCLE_P.INITIATED_ON', kind: 'date', required: true },
    ...personFields(page, 'receiver'),
  ],
  needed: ['name'],
  lines: {
    title: '到货明细 · ASSETS',
    missing: '请至少添加一个到货明细\nLIFE_CYCLE_P.LINE_MISSING',
    record: LfArrivalLine,
    card: [
      ['资产名称 · ASSET_P.NAME', 'asset_name'],
      ['供应商 · SUPPLIER', 'supplier'],
      ['生产厂家 · MANUFACTURER', 'manufacturer'],
      ['规格型号 · MODEL', 'asset_model'],
      ['出厂编号 · ASSET_P.SERIAL_NUMBER', 'factory_code'],
      ['出厂日期 · ASSET_P.MANUFACTURE_DATE', 'production_date'],
    ],
    // The pickers are taken out of the page here, and each is handed over as a function, to run
    // only when the user picks.
    fields: (_, { pickers }) => [
      { key: 'asset_name', label: '资产名称 · ASSET_P.NAME', required: true },
      { key: 'supplier', id: 'supplier_id', label: '供应商 · SUPPLIER', pick: pickers.supplier },
      { key: 'manufacturer', id: 'manufacturer_id', label: '生产厂家 · MANUFACTURER', pick: pickers.manufacturer },
      { key: 'asset_model', label: '规格型号 · MODEL', required: true },
      { key: 'factory_code', label: '出厂编号 · ASSET_P.SERIAL_NUMBER' },
      { key: 'production_date', label: '出厂日期 · ASSET_P.MANUFACTURE_DATE', kind: 'date', required: 'marked' },
    ],
  },
  cards: [
    {
      title: '验收标准 · LIFE_CYCLE_P.ACCEPTANCE_CRITERION',
      rows: 'standards',
      card: [
        ['项目 · NAME', 'item'],
        ['验收标准 · LIFE_CYCLE_P.ACCEPTANCE_CRITERION', 'standard'],
        ['验收结果 · RESULT', 'result'],
        ['详情 · REMARKS', 'feedback'],
      ],
    },
  ],
  files: 'lf_arrival',
};
