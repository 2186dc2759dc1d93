/*
 * Describes the investment project, the document under which purchases, arrivals, installations
 * and acceptances are gathered. Opening one takes two parallel requests, for the head and for
 * everything listed below it, which are merged into one result. The names of the lists to ask for
 * come partly from the cards of the exported kind, so the service and the kind depend on each
 * other. Requirements are the lines of the document; forecasts and materials have calls of their
 * own.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { CallOptions, Path, Query, customUrl, url } from '../services/api';
import { PromotedDocument } from '../shared/approved-documents/document';
import { LifeCycleService } from '../shared/approved-documents/document.service';
import type { DocumentKind } from '../shared/approved-documents/document-kind';
import { personFields } from '../shared/approved-documents/person-fields';
import { select } from '../shared/form/named-field';

/**
 * A field whose name ends in _date is treated as a date when the project is sent, because sent()
 * selects by that ending. A new date field needs it, and a field of another sort must avoid it.
 */
class LfProject extends PromotedDocument {
  name = '';
  promote_date = '';
  project_manager_id: Id | null = null;
  project_manager = '';
  /**
   * Here the plain name holds the id and the _name field its text, unlike project_manager_id and
   * project_manager above. The same goes for project_attribute.
   */
  project_type: Id | null = null;
  project_type_name = '';
  project_attribute: Id | null = null;
  project_attribute_name = '';
  investment_decision_date: string | null = null;
  exp_tech_agree_date: string | null = null;
  exp_negotiatioin_date: string | null = null;
  exp_contract_date: string | null = null;
  exp_prepay_date: string | null = null;
  exp_pre_acceptance_date: string | null = null;
  exp_delivery_pay_date: string | null = null;
  start_date: string | null = null;
  estimated_end_date: string | null = null;
  actual_start_date: string | null = null;
  actual_end_date: string | null = null;
}
/**
 * A requirement of the project. Quantity and price start as null rather than zero, which keeps an
 * unfilled number apart from an entered 0.
 */
class LfProjectLine {
  id: Id | null = null;
  requirement_name = '';
  requirement_type = '';
  manufacturer = '';
  quantity: number | null = null;
  contract_price: number | null = null;
}

@Injectable({ providedIn: 'root' })
export class LfProjectService extends LifeCycleService<LfProject, LfProjectLine> {
  protected path = url`life_cycle/projects`;
  readonly page_id = 101;
  readonly signature_id = 8;

  blank() {
    return new LfProject();
  }
  /**
   * Loads the whole document. Both requests start together, and if either fails the call rejects
   * without a partial result.
   */
  protected override async gather(code: Id, options?: CallOptions) {
    const details = customUrl`project/${code}/details`;
    // Each card names its list in rows, so a card added to the kind is asked for here without
    // further change. Now this gives requirements, attachments, purchases, arrivals, installations
    // and acceptances. The constant project is declared further down, which works because it is
    // read when the method runs and not when the class is defined.
    const lists = ['requirements', 'attachments', ...project.cards!.map(({ rows }) => rows)];
    // The caller's options are spread after lists, so a lists entry among them would take the
    // place of this one.
    const [{ data }, { data: below }] = await Promise.all([this.read(code, {}, options), this.api.get(details, {}, { lists, ...options })]);
    // Requirements are renamed to lines, the name this result uses for them; attachments and the
    // card lists keep the names under which they arrived.
    const { requirements: lines, ...more } = below;
    return { ...more, item: data.item, workflow: data['workflow'], lines };
  }
  /**
   * The keys are the names that the head fields look up in page.choices for the project type and
   * attribute.
   */
  override async choices() {
    const { types, attributes } = await this.beside();
    return { types, attributes };
  }
  /**
   * Takes the date names from a new LfProject, so the list follows the class, inherited fields
   * included. For example, start_date and promote_date are selected, and project_type is not.
   */
  protected override sent(project: LfProject) {
    return this.dated(
      project,
      Object.keys(new LfProject()).filter((field) => field.endsWith('_date')),
    );
  }
  /**
   * Replaces the inherited address of the lines. For project 5 it ends in project/5/requirements,
   * and updateLine adds a slash to it.
   */
  protected override linesAt(code: Id) {
    return customUrl`project/${code}/requirements`;
  }
  /**
   * The address names the project alone; which requirement is meant follows from the id inside the
   * line.
   */
  override updateLine(code: Id, line: LfProjectLine) {
    return this.api.put(`${this.linesAt(code)}/` as Path, line);
  }

  // Forecasts, materials and documents
  addForecast(code: Id, forecast: object) {
    return this.api.post(this.at(code, 'forecasts'), forecast);
  }
  /**
   * Uses the same address as adding does, so only the body can tell which forecast is meant.
   * Deleting puts the forecast's id in the address instead.
   */
  updateForecast(code: Id, forecast: object) {
    return this.api.put(this.at(code, 'forecasts'), forecast);
  }
  deleteForecast(code: Id, forecast: Id) {
    return this.api.delete(this.at(code, 'forecasts', forecast));
  }
  browseMaterial(query: Query) {
    return this.api.get(url`life_cycle/materials`, query, this.list);
  }
  /**
   * The material is a plain object, so its one date field is named here for dated(). Updating must
   * name the same field to send it in the same way.
   */
  addMaterial(code: Id, material: object) {
    return this.api.post(this.at(code, 'materials'), this.dated(material, ['expected_date']));
  }
  /**
   * Posts the selections as they are, without the date handling that a single material gets.
   */
  addMaterialBatch(code: Id, selections: object[]) {
    return this.api.post(this.at(code, 'materials_batch'), selections);
  }
  updateMaterial(code: Id, material: object) {
    return this.api.put(this.at(code, 'materials'), this.dated(material, ['expected_date']));
  }
  deleteMaterial(code: Id, material: Id) {
    return this.api.delete(this.at(code, 'materials', material));
  }
}

/**
 * Besides describing the form, this is read by gather() of the service: rows in each card must be
 * the name of a list that the details request returns.
 */
export const project: DocumentKind<LfProject, LfProjectLine> = {
  title: '项目 · LIFE_CYCLE_P.INVESTMENT',
  path: '/life_cycle/projects',
  service: LfProjectService,
  // Takes the present type and attribute, id and text, out of the project to hand them to the
  // selects along with the loaded options.
  fields: ({ project_type, project_type_name, project_attribute, project_attribute_name }, page) => [
    { key: 'name', label: '项目名称 · NAME', required: true },
    ...personFields(page, 'promoter', true, { required: true }),
    { key: 'promote_date', label: '发起时间 · LIFE_CYCLE_P.INITIATED_ON', kind: 'date', required: true },
    { key: 'project_manager', id: 'project_manager_id', label: '项目经理 · PROJECT_P.PROJECT_MANAGER', pick: page.pickers.employee },
    { key: 'project_type', label: '项目类别 · CATEGORY', ...select(page.choices['types'], project_type, project_type_name) },
    { key: 'investment_decision_date', label: '投资决策时间 · LIFE_CYCLE_P.INVESTMENT_DECISION', kind: 'date' },
    {
      key: 'project_attribute',
      label: '项目属性 · LIFE_CYCLE_P.ATTRIBUTE',
      ...select(page.choices['attributes'], project_attribute, project_attribute_name),
    },
    { key: 'exp_tech_agree_date', label: '技术协议期望完成时间 · LIFE_CYCLE_P.TECHNICAL_AGREEMENT_DUE', kind: 'date' },
    { key: 'exp_negotiatioin_date', label: '商务洽谈期望完成日期 · LIFE_CYCLE_P.NEGOTIATION_DUE', kind: 'date' },
    { key: 'exp_contract_date', label: '合同期望完成日期 · LIFE_CYCLE_P.CONTRACT_DUE', kind: 'date' },
    { key: 'exp_prepay_date', label: '预付款期望支付日期 · LIFE_CYCLE_P.PREPAYMENT_DUE', kind: 'date' },
    { key: 'exp_pre_acceptance_date', label: '预验收期望完成日期 · LIFE_CYCLE_P.PRE_ACCEPTANCE_DUE', kind: 'date' },
    { key: 'exp_delivery_pay_date', label: '提货款期望支付日期 · LIFE_CYCLE_P.DELIVERY_PAYMENT_DUE', kind: 'date' },
    { key: 'start_date', label: '计划开始日期 · SKILL_P.ESTIMATED_START_DATE', kind: 'date' },
    { key: 'estimated_end_date', label: '计划结束日期 · SKILL_P.ESTIMATED_END_DATE', kind: 'date' },
    { key: 'actual_start_date', label: '实际开始日期 · SKILL_P.ACTUAL_START_DATE', kind: 'date' },
    { key: 'actual_end_date', label: '实际结束日期 · SKILL_P.ACTUAL_END_DATE', kind: 'date' },
  ],
  needed: ['name'],
  lines: {
    title: '需求清单 · LIFE_CYCLE_P.REQUIREMENTS',
    lineTitle: '需求清单 · LIFE_CYCLE_P.REQUIREMENTS',
    missing: '请至少添加一个需求清单\nLIFE_CYCLE_P.LINE_MISSING',
    record: LfProjectLine,
    card: [
      ['名称 · NAME', 'requirement_name'],
      ['型号 · MODEL', 'requirement_type'],
      ['厂商 · MANUFACTURER', 'manufacturer'],
      ['数量 · QUANTITY', 'quantity'],
      ['合同价 · LIFE_CYCLE_P.CONTRACT_PRICE', 'contract_price'],
    ],
    // Needs neither the line nor the page, since no requirement field depends on another or opens
    // a picker.
    fields: () => [
      { key: 'requirement_name', label: '名称 · NAME', required: true },
      { key: 'requirement_type', label: '型号 · MODEL' },
      { key: 'manufacturer', label: '厂商 · MANUFACTURER' },
      { key: 'quantity', label: '数量 · QUANTITY', kind: 'number', min: 0, required: true },
      { key: 'contract_price', label: '合同价格 · LIFE_CYCLE_P.CONTRACT_PRICE', kind: 'number', min: 0, required: true },
    ],
  },
  cards: [
    {
      title: '采购过程 · LIFE_CYCLE_P.ASSET_PURCHASE',
      rows: 'purchases',
      card: [
        ['采购审批单号 · CODE', 'code'],
        ['采购审批名称 · NAME', 'name'],
        ['采购申请人 · REQUESTER', 'promoter'],
        ['申请时间 · REQUEST_DATE', 'promote_date'],
        ['当前状态 · STATUS', 'current_status'],
      ],
    },
    {
      title: '到货验收过程 · LIFE_CYCLE_P.ARRIVAL',
      rows: 'arrivals',
      card: [
        ['到货单号 · LIFE_CYCLE_P.ARRIVAL', 'code'],
        ['到货单名称 · NAME', 'name'],
        ['到货日期 · LIFE_CYCLE_P.ARRIVAL_DATE', 'arrival_date'],
        ['发起人 · LIFE_CYCLE_P.INITIATOR', 'promoter'],
        ['发起时间 · LIFE_CYCLE_P.INITIATED_ON', 'promote_date'],
        ['当前状态 · STATUS', 'current_status'],
      ],
    },
    {
      title: '安装运行过程 · LIFE_CYCLE_P.INSTALLATION',
      rows: 'installations',
      card: [
        ['安装运行单号 · LIFE_CYCLE_P.INSTALLATION', 'installation_code'],
        ['到货单号 · LIFE_CYCLE_P.ARRIVAL', 'arrival_code'],
        ['到货日期 · LIFE_CYCLE_P.ARRIVAL_DATE', 'arrival_date'],
        ['发起人 · LIFE_CYCLE_P.INITIATOR', 'promoter'],
        ['发起时间 · LIFE_CYCLE_P.INITIATED_ON', 'promote_date'],
        ['当前状态 · STATUS', 'current_status'],
        ['发起人部门 · DEPARTMENT', 'promoter_department'],
      ],
    },
    {
      title: '验收过程 · LIFE_CYCLE_P.ACCEPTANCE',
      rows: 'acceptances',
      card: [
        ['验收单号 · LIFE_CYCLE_P.ACCEPTANCE', 'code'],
        ['验收状态 · STATUS', 'acceptance_status'],
        ['安装运行建帐单号 · LIFE_CYCLE_P.INSTALLATION', 'installation'],
        ['发起人 · LIFE_CYCLE_P.INITIATOR', 'promoter'],
        ['发起部门 · DEPARTMENT', 'promote_department'],
      ],
    },
  ],
  files: 'lf_project',
};
