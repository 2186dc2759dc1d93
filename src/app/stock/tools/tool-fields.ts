/*
 * Builds the rows of a tool for reading or editing, and holds what is needed to show a loan: a
 * test for issues, two rows and an empty item.
 */
import { inject } from '@angular/core';
import { Field } from '../../shared/form/form.component';
import { Pickers } from '../../shared/pickers/pickers';
import { named, namedField } from '../../shared/form/named-field';
import { Tool, ToolMovementNature, ToolSections } from './tool.service';

export const neverLent = { wo_name: '', employee: '' };
export const isIssue = ({ tool_movement_nature }: ToolSections['details'][number]) =>
  Number(tool_movement_nature) === ToolMovementNature.issue;
/** Who took a tool, and what for. */
export const loanFields: Field<typeof neverLent>[] = [
  { key: 'wo_name', label: 'WORK_ORDER' },
  { key: 'employee', label: 'EMPLOYEE' },
];

/** The rows of a tool, to read or to edit; `store` is what its store is called there. */
export function toolFields(store: string) {
  // Injected here and not in the returned function: `toolFields` has to be called in an injection
  // context, while its result can be called later, once per tool. Supplier and manufacturer go
  // through `namedField`, since a tool keeps a code and a name for each of them.
  const pickers = inject(Pickers);
  return (tool: Tool): Field<Tool>[] => [
    { key: 'asset_name', label: 'NAME', required: true },
    { key: 'status', id: 'asset_status', label: 'STATUS', required: true, pick: pickers.assetStatus },
    { key: 'location', id: 'location_id', label: store, required: true, pick: pickers.stock },
    namedField(tool, 'supplier', { id: 'supplier_id', label: 'SUPPLIER', pick: () => named(pickers.supplier()) }),
    namedField(tool, 'manufacturer', { id: 'manufacturer_id', label: 'MANUFACTURER', pick: () => named(pickers.manufacturer()) }),
    { key: 'asset_model', label: 'ASSET_P.MODEL' },
    { key: 'asset_serial_number', label: 'TOOL_P.SERIAL_NUMBER' },
  ];
}
