/*
 * Describes the purchase request, from its head and material lines to its payment plans. Opening
 * one reads the head and the lists below it in parallel and renames the material details to lines.
 * Materials and payment plans can also be added, changed and deleted one by one under the
 * document's address, with their date fields named in two shared lists. The form takes its
 * category options from the service and its people, suppliers, makers and projects from pickers.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { CallOptions, Query, customUrl, url } from '../services/api';
import { PromotedDocument } from '../shared/approved-documents/document';
import { LifeCycleService } from '../shared/approved-documents/document.service';
import type { DocumentKind } from '../shared/approved-documents/document-kind';
import { personFields } from '../shared/approved-documents/person-fields';
import { select } from '../shared/form/named-field';
import { ApprovalStatus } from '../shared/workflow/workflow';

/**
 * The date of the request is called promoter_date here, while LfProject has promote_date; the form
 * field below uses the same spelling as this class.
 */
class LfPurchase extends PromotedDocument {
  name = '';
  promoter_date = '';
  purchase_type_id: Id | null = null;
  purchase_type = '';
  asset_type_id: Id | null = null;
  asset_type = '';
  supplier_id: Id | null = null;
  supplier = '';
}
/**
 * One material to buy. The property names are used as strings in the card and the fields of the
 * kind below, so the compiler may not catch every place that a rename must reach.
 */
class LfPurchaseLine {
  id: Id | null = null;
  asset_code = '';
  asset_name = '';
  asset_applicant_id: Id | null = null;
  asset_applicant = '';
  /**
   * A whole number, kept apart from delivery_date, which is a calendar date; the form asks for
   * each on its own.
   */
  delivery_period: number | null = null;
  delivery_date = '';
  exp_arrival_date = '';
  manufacturer_id: Id | null = null;
  manufacturer = '';
  asset_model = '';
  project_id: Id | null = null;
  project = '';
  order_quantity: number | null = null;
  tax_unit_price: number | null = null;
  /**
   * Entered in a required field of its own. The fields below don't derive it from quantity and
   * unit price, so typing 3 and 100 there doesn't by itself put 300 here.
   */
  tax_amount: number | null = null;
  unit = '';
}

@Injectable({ providedIn: 'root' })
export class LfPurchaseService extends LifeCycleService<LfPurchase, LfPurchaseLine> {
  protected path = url`life_cycle/purchases`;
  readonly page_id = 105;
  readonly signature_id = 10;

  blank() {
    return new LfPurchase();
  }
  /**
   * The head comes from read() and the lists from the address of the lines. Both must succeed,
   * since Promise.all rejects as soon as one fails.
   */
  protected override async gather(code: Id, options?: CallOptions) {
    const [{ data }, { data: below }] = await Promise.all([
      this.read(code, {}, options),
      this.api.get(this.linesAt(code), {}, { lists: ['purchase_details', 'attachments'], ...options }),
    ]);
    // Picks the two lists by name, so anything else in the second reply is left out of the result.
    return { item: data.item, workflow: data['workflow'], lines: below.purchase_details, attachments: below.attachments };
  }
  override async choices() {
    // The default covers a reply without purchases_types: the select then gets an empty list,
    // where map would otherwise throw on undefined.
    const { purchases_types: types = [] } = await this.beside();
    // Puts the id in front of the text, so a type with id 3 and label Tools is shown as 3--Tools.
    // The stored value remains the bare id.
    return { types: types.map(({ id, label }: { id: Id; label: string }) => ({ id, label: `${id}--${label}` })) };
  }
  /**
   * Used by gather() to read the lines. The detail methods below don't go through it; they build
   * their address with at() instead.
   */
  protected override linesAt(code: Id) {
    return customUrl`purchase/${code}/details`;
  }

  // Materials and payment plans
  addDetail(code: Id, line: object) {
    // The line may be any object, so its date fields are given by name. The list is declared after
    // the class, which is fine because it is read only when a method runs.
    return this.api.post(this.at(code, 'details'), this.dated(line, materialDates));
  }
  /**
   * Sends the selections unchanged; the date handling of a single detail isn't applied to them.
   */
  addDetailBatch(code: Id, selections: object[]) {
    return this.api.post(this.at(code, 'details_batch'), selections);
  }
  /**
   * Like adding, this names no detail in the address, so the body has to tell which one is
   * changed. Deleting takes the id in the address.
   */
  updateDetail(code: Id, line: object) {
    return this.api.put(this.at(code, 'details'), this.dated(line, materialDates));
  }
  deleteDetail(code: Id, line: Id) {
    return this.api.delete(this.at(code, 'details', line));
  }
  addPlan(code: Id, plan: object) {
    return this.api.post(this.at(code, 'payment_plans'), this.dated(plan, paymentDates));
  }
  /**
   * The plan to change is known from the body alone, as with details. Adding and updating share
   * one list of dates so that both send them alike.
   */
  updatePlan(code: Id, plan: object) {
    return this.api.put(this.at(code, 'payment_plans'), this.dated(plan, paymentDates));
  }
  deletePlan(code: Id, plan: Id) {
    return this.api.delete(this.at(code, 'payment_plans', plan));
  }
  readDepartments(id: Id) {
    return this.api.get(url`life_cycle/purchases_departments/${id}`);
  }
  browseRequisitionMaterial(query: Query) {
    return this.api.get(url`life_cycle/requisitions_details`, query, this.list);
  }
}
/**
 * Serves the detail methods, which take plain objects. Of these names LfPurchaseLine has just
 * delivery_date; its expected arrival is called exp_arrival_date and isn't covered by this list.
 */
const materialDates = ['delivery_date', 'eta_arrival_date', 'requisition_date'];
const paymentDates = ['exp_payment_date', 'actual_payment_date'];

export const purchase: DocumentKind<LfPurchase, LfPurchaseLine> = {
  title: '采购申请 · LIFE_CYCLE_P.ASSET_PURCHASE',
  path: '/life_cycle/purchases',
  service: LfPurchaseService,
  // In the category field, required stands after the spread of select(), so it holds whatever
  // select() returns under that name. Moving it above the spread could lose it.
  fields: ({ purchase_type_id, purchase_type }, page) => [
    ...personFields(page, 'promoter', true, { required: 'marked' }),
    { key: 'promoter_date', label: '发起时间 · LIFE_CYCLE_P.INITIATED_ON', kind: 'date', required: true },
    {
      key: 'purchase_type_id',
      label: '类别 · CATEGORY',
      ...select(page.choices['types'], purchase_type_id, purchase_type),
      required: true,
    },
    { key: 'name', label: '采购订单名称 · NAME', required: true },
    {
      key: 'asset_type',
      id: 'asset_type_id',
      label: '资产类别 · LIFE_CYCLE_P.ASSET_CATEGORY',
      required: true,
      pick: page.pickers.lfAssetType,
    },
    { key: 'supplier', id: 'supplier_id', label: '供应商 · SUPPLIER', pick: page.pickers.supplier },
  ],
  needed: ['name'],
  lines: {
    title: '采购申请明细 · ASSETS',
    missing: '请至少添加一个采购申请明细\nLIFE_CYCLE_P.LINE_MISSING',
    record: LfPurchaseLine,
    card: [
      ['资产编码 · CODE', 'asset_code'],
      ['资产名称 · ASSET_P.NAME', 'asset_name'],
      ['设备申请人 · REQUESTER', 'asset_applicant'],
      ['交货期 · LIFE_CYCLE_P.DELIVERY_TIME', 'delivery_period'],
      ['交货日期 · LIFE_CYCLE_P.DELIVERY_DATE', 'delivery_date'],
      ['期望到货日期 · LIFE_CYCLE_P.EXPECTED_ARRIVAL', 'exp_arrival_date'],
      ['生产厂家 · MANUFACTURER', 'manufacturer'],
      ['规格型号 · MODEL', 'asset_model'],
      ['项目 · LIFE_CYCLE_P.INVESTMENT', 'project'],
      ['订单数量 · QUANTITY', 'order_quantity'],
      ['含税单价（本币） · LIFE_CYCLE_P.UNIT_PRICE', 'tax_unit_price'],
      ['含税金额 · LIFE_CYCLE_P.AMOUNT', 'tax_amount'],
    ],
    fields: (_, { pickers }) => [
      { key: 'asset_code', label: '资产编号 · CODE', required: true },
      { key: 'asset_name', label: '资产名称 · ASSET_P.NAME', required: true },
      { key: 'asset_applicant', id: 'asset_applicant_id', label: '设备申请人 · REQUESTER', required: 'marked', pick: pickers.employee },
      { key: 'delivery_period', label: '交货期 · LIFE_CYCLE_P.DELIVERY_TIME', kind: 'number', whole: true, min: 0 },
      { key: 'delivery_date', label: '交货日期 · LIFE_CYCLE_P.DELIVERY_DATE', kind: 'date' },
      { key: 'exp_arrival_date', label: '期望到货日期 · LIFE_CYCLE_P.EXPECTED_ARRIVAL', kind: 'date' },
      { key: 'manufacturer', id: 'manufacturer_id', label: '生产厂家 · MANUFACTURER', pick: pickers.manufacturer },
      { key: 'asset_model', label: '规格型号 · MODEL', required: true },
      {
        key: 'project',
        id: 'project_id',
        label: '项目 · LIFE_CYCLE_P.INVESTMENT',
        required: 'marked',
        // Wrapped in a function because the picker takes an argument: the approved status is
        // passed when the user opens it. The pickers without arguments are handed over directly.
        pick: () => pickers.lfProject(ApprovalStatus.approved),
      },
      { key: 'order_quantity', label: '订单数量 · QUANTITY', kind: 'number', min: 0, required: true },
      { key: 'unit', label: '单位 · UNIT' },
      { key: 'tax_unit_price', label: '含税单价（本币） · LIFE_CYCLE_P.UNIT_PRICE', kind: 'number', min: 0, required: true },
      { key: 'tax_amount', label: '含税金额 · LIFE_CYCLE_P.AMOUNT', kind: 'number', min: 0, required: true },
    ],
  },
  files: 'lf_purchase',
};
