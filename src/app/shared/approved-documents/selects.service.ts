/*
 * Serves many lists of choices through one method, with a table that tells for each name where the
 * list is read and what becomes of a row. Calling browse sends nothing yet: it returns a function
 * that fetches one page per query and maps its rows, leaving the rest of the reply as it is.
 */
import { Injectable, inject } from '@angular/core';
import { Api, Path, Query, url } from '../../services/api';
import type { ListReply } from '../../services/resource';
import type { PageQuery } from '../list/paged-list';

interface Source {
  path: Path | ((params: Query) => Path);
  /** What is made of a row; { id, label } by default. */
  entry?(row: any, params: Query): object;
}
/**
 * Makes a function that copies only the named fields: take('id', 'label') turns { id: 3, label:
 * 'A', unit: 'm' } into { id: 3, label: 'A' }.
 */
const take =
  (...fields: string[]) =>
  (row: any) =>
    Object.fromEntries(fields.map((field) => [field, row[field]]));

/**
 * Checking with satisfies keeps the exact names, so browse accepts only those listed here.
 */
const sources = {
  contracts: { path: url`purchase/contracts` },
  employees: { path: url`admin/employees` },
  errorMessages: { path: url`engineering/error_messages` },
  fmc: { path: url`admin/failure_modes_categories` },
  lf_companies: { path: url`life_cycle/companies`, entry: ({ id, name }) => ({ id, label: name }) },
  lf_departments: { path: url`life_cycle/departments`, entry: (department) => department },
  parameters: { path: url`assets/parameters`, entry: take('id', 'label', 'code') },
  register: {
    path: url`assets/register`,
    entry: take('id', 'label', 'category', 'name', 'code', 'location_id', 'asset_ff_1', 'cc_id'),
  },
  spareParts: {
    path: url`stock/spare_parts`,
    entry: (part) => ({
      ...take('id', 'label', 'bin', 'unit', 'category')(part),
      ...{ qty: part.sp_current_quantity, price: part.sp_unit_price, sp_code: part.code },
    }),
  },
  spReferences: {
    // The caller must give sp_code, since it is part of the address.
    path: ({ sp_code }) => url`stock/spare_parts/${String(sp_code)}/references`,
    entry: ({ sp_reference_id, label, supplier_reference }) => ({ id: sp_reference_id, label: `${label} ${supplier_reference}` }),
  },
  suppliers: { path: url`purchase/suppliers` },
  tasksGroups: { path: url`engineering/tasks_groups`, entry: take('id', 'label', 'category') },
  tasks: { path: url`engineering/tasks`, entry: take('id', 'label', 'category', 'details') },
  work_orders: {
    path: url`maintenance/work_orders`,
    // Only the presence of with_cc counts, not its value.
    entry: (workOrder, params) => take('id', 'label', ...('with_cc' in params ? ['cost_center', 'cost_center_id'] : []))(workOrder),
  },
} satisfies Record<string, Source>;

/** Lists to choose from, for a `PagedList` or a picker of 15 rows a page. */
@Injectable({ providedIn: 'root' })
export class SelectsService {
  private api = inject(Api);

  browse(name: keyof typeof sources, params: Query = {}) {
    const { path, entry = take('id', 'label') }: Source = sources[name];
    const address = typeof path === 'function' ? path(params) : path;
    return async (query: PageQuery): Promise<ListReply> => {
      // The params come last and win over a query entry or data_type of the same name.
      const { data } = await this.api.get<ListReply>(address, { ...query, data_type: 'select', ...params }, { omit: 'empty' });
      return { data: { ...data, items: data.items.map((row) => entry(row, params)) } };
    };
  }
}
