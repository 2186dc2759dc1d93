/*
 * Describes the installation document of the asset life cycle: its data, its requests to the
 * server and the form that edits it. The exported kind ties these together for generic pages,
 * which call its field functions with the current line and page and reach the service through
 * page.service. Each line records the trial run of one asset, picked from those the server lists
 * for this installation. Picking an asset fills several fields of the line at once, and the
 * category, class and type rows depend on each other. Option lists for the lines are loaded by the
 * service and looked up in the form by the same names.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../core/id';
import { codeAndName, splitLabel } from '../core/labels';
import { Path, customUrl } from '../services/api';
import { TagService } from '../services/records/tag.service';
import { ListReply } from '../services/resource';
import { PromotedDocument } from '../shared/approved-documents/document';
import { Choices, LifeCycleService } from '../shared/approved-documents/document.service';
import type { DocumentKind } from '../shared/approved-documents/document-kind';
import { personFields } from '../shared/approved-documents/person-fields';
import { select } from '../shared/form/named-field';
import type { PageQuery } from '../shared/list/paged-list';
import { classRows } from '../shared/pickers/class-rows';
import { holds } from '../shared/sending';

class LfInstallation extends PromotedDocument {
  name = '';
  status_name = '';
  /**
   * The id and the text beside it form a pair: the form shows arrival and keeps the chosen record
   * in arrival_id. Both names also stand in followHead of the lines, so a rename has to reach that
   * list too.
   */
  arrival_id: Id | null = null;
  arrival = '';
  promote_date = '';
  validated_by = '';
  validated_time = '';
}
/**
 * One asset with its trial run. Most attributes come as an id with its display text under the same
 * name, such as location_id and location; the text of function_id is the exception and stands in
 * asset_function. The property names are used as strings in the card and the form fields below.
 */
class LfInstallationLine {
  id: Id | null = null;
  installation_id: Id | null = null;
  asset_code = '';
  asset_id: Id | null = null;
  asset_name: string | null = null;
  location_id: Id | null = null;
  location = '';
  category_id: Id | null = null;
  category = '';
  class_id: Id | null = null;
  class = '';
  type_id: Id | null = null;
  type = '';
  criticality_id: Id | null = null;
  criticality = '';
  cost_center_id: Id | null = null;
  cost_center = '';
  function_id: Id | null = null;
  asset_function = '';
  manufacturer = '';
  asset_model = '';
  factory_code = '';
  supplier = '';
  result = '';
  opinion = '';
  installation_date = '';
}
/**
 * The shape shared by the register's code lists and by the assets offered in the picker.
 */
interface Coded {
  id: Id;
  code: string;
  name: string;
}

@Injectable({ providedIn: 'root' })
export class LfInstallationService extends LifeCycleService<LfInstallation, LfInstallationLine> {
  private tags = inject(TagService);
  protected path = customUrl`lf_installation`;
  readonly page_id = 109;
  readonly signature_id = 14;

  /**
   * The zero is assigned after begun() has run, so it replaces any added_by_id that begun() may
   * have set. Object.assign changes and returns that same new object.
   */
  blank() {
    return Object.assign(this.begun(new LfInstallation()), { added_by_id: 0 });
  }
  /**
   * Gives the selects of a line their options. The three keys returned here must stay equal to the
   * names that the line fields look up in choices; otherwise a select gets undefined instead of
   * its list.
   */
  override async lineChoices(): Promise<Choices> {
    const { criticalities, functions, cost_centers } = (await this.tags.readRegisterCollections()).data;
    // Reduces a register row to what a select needs: the id is the stored value, and code and name
    // merge into one label.
    const options = (codes: Coded[]) => codes.map((code) => ({ id: code.id, label: codeAndName(code) }));
    return { criticalities: options(criticalities), functions: options(functions), cost_centers: options(cost_centers) };
  }
  /**
   * The address carries the code of the document and no line id, so the line is identified by the
   * id inside the body. The closing slash is added by hand, and the cast turns the joined string
   * back into a Path.
   */
  override updateLine(code: Id, line: LfInstallationLine) {
    return this.api.put(`${this.linesAt(code)}/` as Path, line);
  }
  /** The assets that came with the arrival that the installation names. */
  browseAssets(installation_id: Id, query: PageQuery): Promise<ListReply<Coded>> {
    // Both names after the spread win over equal names in the query, so paging and search terms
    // cannot change which installation is asked about.
    const all = { ...query, installation_id, data_type: 'select' };
    return this.api.get(customUrl`lf_arrival_assets`, all, { omit: 'empty' });
  }
}

export const installation: DocumentKind<LfInstallation, LfInstallationLine, LfInstallationService> = {
  title: '安装运行建账 · LIFE_CYCLE_P.INSTALLATION',
  path: '/life_cycle/installations',
  service: LfInstallationService,
  fields: (_, page) => [
    { key: 'arrival', id: 'arrival_id', label: '到货单号 · LIFE_CYCLE_P.ARRIVAL', required: true, pick: page.pickers.lfArrival },
    ...personFields(page, 'promoter', true),
    { key: 'promote_date', label: '发起时间 · LIFE_CYCLE_P.INITIATED_ON', kind: 'date' },
  ],
  lines: {
    title: '运行结果 · LIFE_CYCLE_P.TRIAL_RUN',
    missing: '请至少添加一个运行结果\nLIFE_CYCLE_P.LINE_MISSING',
    followHead: ['arrival_id', 'arrival'],
    record: LfInstallationLine,
    card: [
      ['资产编码 · CODE', 'asset_code'],
      ['资产名称 · ASSET_P.NAME', 'asset_name'],
      ['安装位置 · LOCATION', 'location'],
      ['安装日期 · ASSET_P.INSTALLATION_DATE', 'installation_date'],
      ['设备种类 · CATEGORY', 'category'],
      ['设备中类 · CLASS', 'class'],
      ['设备小类 · TYPE', 'type'],
      ['关键性 · CRITICALITY', 'criticality'],
      ['成本中心 · COST_CENTER', 'cost_center'],
      ['功能 · FUNCTION', 'asset_function'],
      ['运行结果 · LIFE_CYCLE_P.TRIAL_RUN', 'result'],
      ['整改意见 · LIFE_CYCLE_P.CORRECTIONS', 'opinion'],
      ['生产厂家 · MANUFACTURER', 'manufacturer'],
      ['供应商 · SUPPLIER', 'supplier'],
      ['规格型号 · MODEL', 'asset_model'],
      ['出厂编号 · ASSET_P.SERIAL_NUMBER', 'factory_code'],
    ],
    // Takes the line because some rows depend on its present values: class stays readonly while
    // category_id is empty, and the type picker is given the current class_id.
    fields: (line, page) => {
      const { pickers, choices } = page;
      return [
        { key: 'asset_code', label: '资产编码 · CODE', readonly: true },
        {
          key: 'asset_name',
          id: 'asset_id',
          label: '设备名称 · ASSET_P.NAME',
          required: 'marked',
          // Resolves to undefined when the picker closes without a choice. Otherwise one pick sets
          // asset_id, asset_name and everything under brings: an asset with id 7, code A7 and name
          // Pump gives id 7, label Pump and asset_code A7, and empties the four readonly maker
          // fields.
          pick: async () => {
            const asset = await pickers.pick<Coded, Coded>({
              title: '设备 · ASSET',
              browse: (query) => page.service.browseAssets(page.code, query),
              text: codeAndName,
              // Leaves out assets that a line of this document already has as its asset_id, so
              // that one asset isn't picked for two lines.
              hide: ({ id }) => holds(page.sections.lines, 'asset_id', id),
              result: (row) => row,
            });
            if (!asset) return undefined;
            const unknown = { manufacturer: '', supplier: '', asset_model: '', factory_code: '' }; // emptied until the server has filled them for the new asset
            return { id: asset.id, label: asset.name, brings: { asset_code: asset.code, ...unknown } };
          },
        },
        { key: 'location', id: 'location_id', label: '安装位置 · LOCATION', required: 'marked', pick: pickers.location },
        { key: 'installation_date', label: '安装日期 · ASSET_P.INSTALLATION_DATE', kind: 'date', clearable: true },
        ...classRows(
          line,
          { key: 'category', id: 'category_id', label: '设备种类 · CATEGORY', required: 'marked', pick: pickers.assetCategory },
          {
            key: 'class',
            id: 'class_id',
            label: '设备中类 · CLASS',
            readonly: !line.category_id,
            // The line keeps the category as one label, while this picker is given the code alone,
            // so the label is split first. The arrow function delays that until the picker opens.
            // The type picker below differs in taking an id.
            pick: () => pickers.assetClass(splitLabel(line.category).code),
          },
          { key: 'type', id: 'type_id', label: '设备小类 · TYPE', pick: () => pickers.assetType(line.class_id) },
        ),
        {
          key: 'criticality_id',
          label: '关键性 · CRITICALITY',
          ...select(choices['criticalities'], line.criticality_id, line.criticality),
        },
        {
          key: 'cost_center_id',
          label: '成本中心 · COST_CENTER',
          ...select(choices['cost_centers'], line.cost_center_id, line.cost_center),
        },
        { key: 'function_id', label: '功能 · FUNCTION', ...select(choices['functions'], line.function_id, line.asset_function) },
        { key: 'result', label: '运行结果 · LIFE_CYCLE_P.TRIAL_RUN', required: true },
        { key: 'opinion', label: '整改意见 · LIFE_CYCLE_P.CORRECTIONS' },
        { key: 'manufacturer', label: '生产厂家 · MANUFACTURER', readonly: true },
        { key: 'supplier', label: '供应商 · SUPPLIER', readonly: true },
        { key: 'asset_model', label: '规格型号 · MODEL', readonly: true },
        { key: 'factory_code', label: '出厂编号 · ASSET_P.SERIAL_NUMBER', readonly: true },
      ];
    },
  },
  files: 'lf_installation',
};
