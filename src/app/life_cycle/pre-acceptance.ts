/*
 * Describes the pre-acceptance document, a check list about one material of a purchase order. The
 * form has two linked pickers: the purchase narrows the materials on offer, and the material in
 * turn fills in project, requisition, maker and expected arrival. Both pickers return an id, a
 * label and the further fields to overwrite, so a choice updates the document in one step. The
 * service supplies the rows for both and starts a new document with a department.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { codeAndName } from '../core/labels';
import { Query, url } from '../services/api';
import { ListReply } from '../services/resource';
import { CheckListService } from '../shared/approved-documents/check-list.service';
import type { ConfiguredKind } from '../shared/approved-documents/configured-kind';
import { LifeCycleDocument } from '../shared/approved-documents/document';

class LfPreAcceptance extends LifeCycleDocument {
  name = '';
  department = '';
  location = '';
  eta_arrival_date = '';
  /** "0" no, "1" yes */
  delegation = '';
  /**
   * The purchase and the material are two groups of fields that must agree. Changing the purchase
   * empties the material group, and choosing a material writes the purchase pair again.
   */
  purchase_id: Id | null = null;
  purchase = '';
  material_id: Id | null = null;
  material_code = '';
  material_name = '';
  material_model = '';
  manufacturing_code = '';
  supplier = '';
  manufacturer_name = '';
  requisition_code = '';
  project_code = '';
}

/**
 * What the purchase picker receives for each order. The project and department serve the note
 * under a row; project_code and supplier are also copied into the document.
 */
interface PurchaseRow {
  id: Id;
  code: string;
  name: string;
  project_code: string;
  project_name: string;
  department: string;
  supplier: string;
}
/**
 * What the material picker receives. The finance and project texts are only shown in the note,
 * while the maker, codes and arrival date are copied into the document.
 */
interface MaterialRow {
  id: Id;
  code: string;
  name: string;
  model: string;
  finance_code: string;
  finance_name: string;
  project: string;
  manufacturer_name: string;
  project_code: string;
  requisition_code: string;
  eta_arrival_date: string;
}

@Injectable({ providedIn: 'root' })
export class LfPreAcceptanceService extends CheckListService<LfPreAcceptance> {
  protected path = url`life_cycle/pre_acceptances`;
  readonly page_id = 107;
  readonly signature_id = 12;

  /**
   * Asynchronous because the department is awaited before the new document is handed out; if that
   * lookup fails, the whole call rejects.
   */
  async blank() {
    return Object.assign(this.begun(new LfPreAcceptance()), { department: await this.department() });
  }
  /**
   * The fixed parameters follow the spread, so a query cannot replace them.
   */
  browsePurchase(query: Query): Promise<ListReply<PurchaseRow>> {
    return this.api.get(url`life_cycle/purchases`, { ...query, data_type: 'select', list_type: 'pre_acceptances' }, this.list);
  }
  /**
   * The purchase to narrow by is no parameter of its own; the material picker passes it inside the
   * query as from_purchase_id.
   */
  browseMaterial(query: Query): Promise<ListReply<MaterialRow>> {
    return this.api.get(url`life_cycle/materials/`, { ...query, list_type: 'pre_acceptances' }, this.list);
  }
}

/**
 * Builds the small print of a picker row. Empty parts are dropped before joining, so a row without
 * a department gets one line and no trailing line break.
 */
const note = (code: string, name: string, more: string) => [codeAndName({ code, name }), more].filter(Boolean).join('\n');

export const preAcceptance: ConfiguredKind<LfPreAcceptanceService> = {
  title: 'MENU.PRE_ACCEPTANCES',
  path: '/life_cycle/pre-acceptance',
  newPath: '/life_cycle/pre-acceptance',
  service: LfPreAcceptanceService,
  older: true,
  fields: (page) => [
    { key: 'added_by' },
    { key: 'added_time' },
    { key: 'department' },
    { key: 'name' },
    { key: 'location' },
    {
      key: 'delegation',
      kind: 'select',
      options: [
        { id: '0', label: '否 · NO' },
        { id: '1', label: '是 · YES' },
      ],
    },
    {
      key: 'purchase',
      id: 'purchase_id',
      pick: async () => {
        const purchase = await page.pickers.pick<PurchaseRow, PurchaseRow>({
          title: '选择采购订单 · PURCHASE_ORDER',
          browse: (query) => page.service.browsePurchase(query),
          text: codeAndName,
          note: ({ project_code, project_name, department }) => note(project_code, project_name, department),
          result: (row) => row,
        });
        if (!purchase) return undefined;
        const { id, project_code, supplier } = purchase;
        const noMaterial = { material_id: null, material_code: '', material_name: '', material_model: '' };
        // Ids are compared as text, so 12 and "12" count as the same purchase. With purchase 12 in
        // the document, picking 12 again keeps the material, while picking 15 empties it, since it
        // belonged to the former order.
        const isOther = String(id) !== String(page.item.purchase_id);
        // When isOther is false, the inner spread adds nothing and the material fields are absent
        // from brings, which leaves them as they are.
        return { id, label: codeAndName(purchase), brings: { project_code, supplier, ...(isOther && noMaterial) } };
      },
    },
    {
      key: 'material_name',
      id: 'material_id',
      pick: async () => {
        // Read before the picker opens, so the purchase that narrows the list is the same one that
        // is written back with the material.
        const { purchase_id: from_purchase_id, purchase } = page.item;
        const material = await page.pickers.pick<MaterialRow, MaterialRow>({
          title: '选择物料 · LIFE_CYCLE_P.MATERIAL',
          browse: (query) => page.service.browseMaterial({ ...query, from_purchase_id }),
          text: codeAndName,
          note: ({ finance_code, finance_name, project }) => note(finance_code, finance_name, project),
          result: (row) => row,
        });
        if (!material) return undefined;
        const { id, code, name, model, manufacturer_name, project_code, requisition_code, eta_arrival_date } = material;
        // These replace what the document held, including the project_code that came with the
        // purchase. The supplier isn't among them and stays as the purchase set it.
        const known = { manufacturer_name, project_code, requisition_code, eta_arrival_date };
        return {
          id,
          label: name,
          brings: { purchase_id: from_purchase_id, purchase, material_code: code, material_model: model, ...known },
        };
      },
    },
    { key: 'material_model' },
    { key: 'eta_arrival_date', kind: 'date-time', required: 'marked' },
    { key: 'manufacturing_code' },
    { key: 'supplier' },
    { key: 'manufacturer_name' },
    { key: 'project_code' },
    { key: 'requisition_code' },
  ],
};
