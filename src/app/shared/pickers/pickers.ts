/*
 * Opens the modals in which a user chooses a record, and hands the caller what the modal was
 * closed with. Lists that need no modal of their own are described as a `Picker` and go through
 * `pick` to the shared `PickerComponent`. Their rows come from a server search, from a list read
 * once and searched here, or from the basic data already loaded. The private methods at the end
 * build the descriptions that related lists share. The service keeps no choice between calls.
 */
import { Injectable, inject } from '@angular/core';
import { BasicService, Coded } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { codeAndName, words } from '../../core/labels';
import { TranslationService } from '../../core/translation.service';
import { Api, Path, Query, customUrl, url } from '../../services/api';
import { AdminService } from '../../services/records/admin.service';
import { LocationService } from '../../services/records/location.service';
import { MpService } from '../../services/records/maintenance-plan.service';
import { SupplierService } from '../../services/records/supplier.service';
import { TagService } from '../../services/records/tag.service';
import { WorkOrderService } from '../../services/records/work-order.service';
import { ListReply } from '../../services/resource';
import type { PickedClass } from './class-rows';
import { PickedItem, Picker, PickerComponent, searchedHere } from './picker.component';
import { PickedAsset, SearchAssetModalComponent } from './search-asset.component';
import { SearchErrorMessageModalComponent } from './search-error-message.component';
import { OpAssetSelectModalPage } from './search-operation-asset.component';
import { PickedSparePart, SparePartsModalComponent } from './search-spare-part.component';
import { EmployeeQuery, SelectUserModalComponent } from './select-employee.component';

export interface PickedCodeItem extends PickedItem {
  code: string;
  name: string;
}
/**
 * Has no `label`, unlike a `PickedItem`, so a caller that fills a form field from it must build
 * the text itself.
 */
export interface PickedMaintenancePlan {
  id: Id;
  code: string;
  name: string;
  asset: string;
  mp_next_date: string;
}
interface Stock {
  location_id: Id;
  location_code: string;
  location_name: string;
}

/** A category, a class of it, or a type of that. */
interface Classified {
  /**
   * The name of the id column differs from list to list, for instance `asset_type_id` or plain
   * `id`, so the builders below take that name and read `row[id]`.
   */
  [id: string]: any;
  code: string;
  name: string;
  category: string;
  class: string;
  type: string;
}

const categoryOf = (row: Classified) => row.category;
const classOf = (row: Classified) => row.class;
const typeOf = (row: Classified) => row.type;
const stockLabel = (stock: Stock) => words(stock.location_code, stock.location_name);
/**
 * Hands back these four fields only; helpers such as the `group` that `grouped` adds stay behind.
 */
const codeItem = ({ id, code, name }: { id: Id; code: string; name: string }) => ({ id, code, name, label: codeAndName({ code, name }) });
/**
 * Gives local rows the form of a server reply, so that the picker can browse them in the same way.
 */
const reply = <Row>(items: Row[]): ListReply<Row> => ({ data: { items } });
/** A short list that is read whole. */
const whole = { size: Infinity, searchable: false };
/** Lists of which the server gives the first rows only. */
const searched = { size: Infinity, cut: 15 };

/** The choices that several areas offer. Each answers with what was picked, or with nothing: then nothing changes. */
@Injectable({ providedIn: 'root' })
export class Pickers {
  private dialogCtrl = inject(DialogService);
  private translate = inject(TranslationService);
  private basic = inject(BasicService);
  private api = inject(Api);
  private admin = inject(AdminService);
  private locations = inject(LocationService);
  private plans = inject(MpService);
  private suppliers = inject(SupplierService);
  private tags = inject(TagService);
  private workOrders = inject(WorkOrderService);

  /**
   * `Picked` is only a promise to the compiler. Without a `result` function the picker closes with
   * `{ id, label }`, so a caller that names a richer type must also give a `result` that builds
   * it.
   */
  pick<Row, Picked = PickedItem>(picker: Picker<Row, Picked>): Promise<Picked | undefined> {
    return this.dialogCtrl.open<Picked>(PickerComponent, { picker });
  }

  /**
   * These choices are arrow functions in fields, so they keep `this` even when a form row stores
   * the function and calls it later.
   */
  asset = (inputs: { action?: 'create_mr' | 'create_wo' } = {}) => this.dialogCtrl.open<PickedAsset>(SearchAssetModalComponent, inputs);
  /**
   * `select_type` stands after the spread, so the inputs can't override it. The answer here is one
   * `item`, while `operationAssets` answers with a list of ids.
   */
  operationAsset = (inputs: { list_type: string; filter_status?: unknown }) =>
    this.dialogCtrl.open<{ item: any }>(OpAssetSelectModalPage, { ...inputs, select_type: 'single' });
  operationAssets = (inputs: { list_type: string; filter_status?: unknown }) =>
    this.dialogCtrl.open<{ selections: Id[] }>(OpAssetSelectModalPage, inputs);
  sparePart = (inputs: { asset_code?: string; not_in_wo_id?: Id; stock_id?: Id; page_type?: string } = {}) =>
    this.dialogCtrl.open<PickedSparePart>(SparePartsModalComponent, inputs);
  workOrder = () => {
    this.api.clearCache(); // read anew: what is looked for may just have been made
    return this.pick({
      title: 'WORK_ORDER',
      segments: [
        { value: 'i_created', label: 'WO_P.I_CREATED' },
        { value: 'execute', label: 'WO_P.TO_EXECUTE' },
        { value: 'responsible', label: 'WO_P.MY_RESPONSIBLE' },
        { value: 'all', label: 'ALL' },
      ],
      // `page_type` is the value of the chosen segment. The picker starts with the last one, so
      // "all" has to stay at the end to be what the user sees first.
      browse: (query, page_type) => this.workOrders.browse({ ...query, data_type: 'select', page_type }),
    });
  };
  errorMessage = () => this.dialogCtrl.open<PickedItem>(SearchErrorMessageModalComponent);
  employee = (query: EmployeeQuery = {}, except: Id[] = []) =>
    this.dialogCtrl.open<PickedItem>(SelectUserModalComponent, { query, except });
  /** Several employees; an empty list when the user adds nobody. */
  employees = (query: EmployeeQuery = {}) => this.dialogCtrl.open<any[]>(SelectUserModalComponent, { query, several: true });

  location = () => this.pick({ title: 'SELECT_A_LOCATION', browse: (q) => this.locations.browse({ ...q, data_type: 'select' }) });
  entityLocation = () => this.pick({ title: 'ENTITY', browse: (q) => this.locations.browse({ ...q, data_type: 'select', entity: 1 }) });
  supplier = () => this.pick({ title: this.supplierTitle(), browse: (q) => this.suppliers.browse({ ...q, data_type: 'select' }) });
  manufacturer = () =>
    this.pick({ title: this.supplierTitle(), browse: (q) => this.suppliers.browse({ ...q, data_type: 'select', manufacturer: 1 }) });
  maintenancePlan = () =>
    this.pick<PickedMaintenancePlan, PickedMaintenancePlan>({
      title: 'MAINTENANCE_PLAN',
      browse: (q) => this.plans.browse({ ...q, data_type: 'mp_select' }),
      text: codeAndName,
      note: (plan) => plan.asset,
      // Without this the default result would keep only the id and a label, and the asset and next
      // date would be lost.
      result: ({ id, code, name, asset, mp_next_date }) => ({ id, code, name, asset, mp_next_date }),
    });
  /**
   * Each call makes a new `searchedHere`, so the list is read again whenever the picker opens, and
   * then kept for the searches within that one modal. The search and the row use the same
   * `stockLabel`, so the user finds what is displayed.
   */
  stock = () =>
    this.pick<Stock>({
      title: 'STOCK',
      size: Infinity,
      browse: searchedHere(() => this.api.get(url`stock/list`), stockLabel),
      text: stockLabel,
      // A stock is identified by its location: these rows have neither `id` nor `label`, which the
      // default result would look for.
      result: (stock) => ({ id: stock.location_id, label: stockLabel(stock) }),
    });
  /** `lines`: what the document already holds is not offered again. */
  mould = (lines: { asset_code: string }[] = [], page_list = 'issues') =>
    this.pick<any, any>({
      title: 'MENU.MOULDS',
      browse: (q) => this.api.get(url`assets/moulds`, { ...q, data_type: 'tablesorter', page_list, with_base64: 1 }, { omit: 'empty' }),
      text: (mould) => words(mould.asset_code, mould.asset_name),
      // Runs on rows that are already loaded, so a page can show fewer moulds than it fetched.
      hide: (mould) => lines.some((line) => line.asset_code === mould.asset_code),
      // The whole row goes back, so the caller can fill a document line from its other columns.
      result: (mould) => mould,
    });
  costCentre = () =>
    this.pick<PickedCodeItem>({
      title: 'COST_CENTER',
      browse: (q) => this.tags.browse('cost_center', { ...q, issue_status: 6 }),
      text: codeAndName,
    });

  /** Documents about equipment; `status` 6: approved ones only. */
  lfPurchase = (status = 0) => this.document('采购申请 · LIFE_CYCLE_P.ASSET_PURCHASE', url`life_cycle/purchases`, { status });
  lfProject = (status = 0) => this.document('项目 · LIFE_CYCLE_P.INVESTMENT', url`life_cycle/projects`, { status });
  lfArrival = () => this.document('到货验收 · LIFE_CYCLE_P.ARRIVAL', customUrl`lf_arrival`);
  lfAssetType = (status = 0) => this.document('资产类别 · LIFE_CYCLE_P.ASSET_CATEGORY', customUrl`lf_asset_types`, { status });

  priority = () => this.grouped('PRIORITY', this.basic.basic_data.priorities);
  /** `from` "wo_create": only the types in which a work order may be made. */
  type = (from = '') => this.grouped('TYPE', this.basic.basic_data.types, (type) => !!from && type.in_wo === 0);
  speciality = () =>
    this.pick<Coded, PickedCodeItem>({
      title: 'SPECIALITY',
      ...whole,
      // Ignores the query, as the list is one page without a search.
      browse: async () => reply(this.basic.basic_data.specialities),
      text: codeAndName,
      result: codeItem,
    });
  /** The options of a select-type free field. */
  option = (title: string, field: string) =>
    this.pick<{ field: string; value: string }, { field: string; value: string }>({
      title,
      ...whole,
      browse: async () => reply(this.basic.getSelects(field)),
      text: (option) => option.value,
      // An option has no id, only `field` and `value`, so it is handed back as it is.
      result: (option) => option,
    });

  assetCategory = () => this.category('asset_category_id', ({ q }) => this.tags.broweAssetCategories({ q }));
  assetClass = (category_code = '') =>
    this.class('TAGS_P.LIST_OF_ASSET_CLASS', 'asset_category_id', ({ q }) => this.tags.broweAssetClasses({ q, category_code }));
  assetType = (class_id: Id | null = null) => this.classType('asset_type_id', ({ q }) => this.tags.broweAssetTypes({ q, class_id }));
  // The server gives these lists whole and doesn't search them: the phone does.
  partCategory = () =>
    this.category(
      'sp_category_id',
      searchedHere(() => this.tags.broweSpCategories(), categoryOf),
    );
  /**
   * The category is fixed in the function that reads, and the rows are kept per call. Opening the
   * picker for another category therefore never shows the classes of the one before.
   */
  partClass = (category_code: string) => {
    const browse = searchedHere(() => this.tags.broweSpClasses({ category_code }), classOf);
    return this.class('TAGS_P.LIST_OF_SPARE_PART_CLASSES', 'sp_category_id', browse);
  };
  /**
   * The id column is plain `id` here, but `asset_type_id` for the types of assets.
   */
  partType = (class_id: Id | null) =>
    this.classType(
      'id',
      searchedHere(() => this.tags.broweSpTypes({ class_id }), typeOf),
    );
  function = () => this.tag('FUNCTION', 'function');
  taskFamily = () => this.tag('TASK_P.FAMILY', 'task_family');
  certificateType = () => this.tag('TYPE', 'certificate_type');
  testType = () => this.tag('MENU.TESTS', 'test_type');
  assetStatus = () => this.tag('STATUS', 'asset_status');
  criticality = () => this.tag('CRITICALITY', 'criticality');
  role = () =>
    this.pick<{ id: Id; role_name: string }>({
      title: 'ROLE',
      ...whole,
      browse: () => this.admin.getRoles(),
      // The list shows the id with the name, but the label below is the name alone: role 3,
      // "Planner", fills the field with "Planner".
      text: (role) => words(role.id, role.role_name),
      result: (role) => ({ id: role.id, label: role.role_name }),
    });

  private supplierTitle() {
    return `${this.translate.instant('SUPPLIER')} / ${this.translate.instant('MANUFACTURER')}`;
  }
  /**
   * The filter is spread after the picker's query and `data_type` comes last, so neither a search
   * nor a filter can replace the fixed values.
   */
  private document(title: string, path: Path, filter: Query = {}) {
    const browse = (q: Query): Promise<ListReply<PickedCodeItem>> =>
      this.api.get(path, { ...q, ...filter, data_type: 'select' }, { omit: 'empty' });
    return this.pick({ title, browse, text: codeAndName });
  }
  private category(id: string, browse: Picker['browse']) {
    const result = (row: Classified) => ({ id: row[id], label: row.category });
    return this.pick({ title: 'TAGS_P.LIST_OF_CATEGORIES', ...searched, browse, text: categoryOf, result });
  }
  /**
   * `category_id` names the column that holds the id of the class's category; the class's own id
   * is always in `id`.
   */
  private class(title: string, category_id: string, browse: Picker['browse']) {
    // Brings the category along, so that `classRows` can fill it when the class is chosen first. A
    // row with id 12, `asset_category_id` 4 and category "Rotating" gives id 12 and the category {
    // id: 4, label: "Rotating" }.
    const result = (row: Classified): PickedClass => {
      return { id: row['id'], label: codeAndName(row), category: { id: row[category_id], label: row.category } };
    };
    return this.pick({ title, ...searched, browse, text: codeAndName, result });
  }
  private classType(id: string, browse: Picker['browse']) {
    return this.pick({ title: 'TYPE', ...searched, browse, text: typeOf, result: (row) => ({ id: row[id], label: row.type }) });
  }
  /**
   * There is no `result`, so the caller gets the id and the joined code and name as label, not the
   * two apart.
   */
  private tag(title: string, list: string) {
    return this.pick<PickedCodeItem>({ title, ...whole, browse: () => this.tags.read(list), text: codeAndName });
  }
  /**
   * Joins three lists into one with headings. The picker draws a heading where a row's group
   * differs from that of the row before, so the rows of a group must stay together.
   */
  private grouped(title: string, groups: Record<'corr' | 'prev' | 'imp', any[]>, hide: (row: any) => boolean = () => false) {
    // Hidden rows are taken out here rather than by the picker's own `hide`, which would still
    // draw the heading of a group whose rows are all hidden. The spread copies each row, so the
    // shared basic data doesn't receive a `group`. An undefined list counts as empty.
    const of = (group: string, rows: any[] = []) => rows.filter((row) => !hide(row)).map((row) => ({ ...row, group }));
    // With two corrective rows, no preventive list and one improvement, this gives three rows
    // under two headings.
    const items = [...of('CORRECTIVE', groups.corr), ...of('PREVENTIVE', groups.prev), ...of('IMPROVEMENT', groups.imp)];
    return this.pick<PickedCodeItem & { group: string }, PickedCodeItem>({
      title,
      ...whole,
      browse: async () => reply(items),
      text: codeAndName,
      group: (row) => row.group,
      result: codeItem,
    });
  }
}
