/*
 * Describes tools to the common record pages: where they are shown, which service reads them, and
 * which rows and cards they have. The same rows serve for reading and for the form; `isForm`
 * changes the store's label, hides the description and leaves out the card of free fields.
 */
import { inject } from '@angular/core';
import { named, namedField } from '../../shared/form/named-field';
import { Pickers } from '../../shared/pickers/pickers';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';
import { Tool, ToolService } from './tool.service';

export const tools: RecordKind<Tool> = {
  title: 'MENU.TOOLS',
  titleWithCode: true,
  page: '/stock/tool',
  right: rights.tools,
  service: ToolService,
  blank: () => new Tool(),
  // Calls `inject`, so it needs an injection context. The row function below is called with a tool
  // later and uses the pickers fetched here.
  cards: (isForm) => {
    const { assetStatus, manufacturer, stock, supplier } = inject(Pickers);
    // Replaces the first "tool" in a name only: "tool_x" becomes "asset_x".
    const own = { nameOf: (name: string) => name.replace('tool', 'asset') }; // those of assets, under names of its own
    return [
      (tool) => [
        { key: 'asset_name', label: 'NAME', required: true },
        { key: 'status', id: 'asset_status', label: 'STATUS', required: true, pick: assetStatus },
        { key: 'location', id: 'location_id', label: isForm ? 'STOCK' : 'STOCK_LOCATION', required: true, pick: stock },
        namedField(tool, 'supplier', { id: 'supplier_id', label: 'SUPPLIER', pick: () => named(supplier()) }),
        namedField(tool, 'manufacturer', { id: 'manufacturer_id', label: 'MANUFACTURER', pick: () => named(manufacturer()) }),
        { key: 'asset_model', label: 'ASSET_P.MODEL' },
        { key: 'asset_serial_number', label: 'TOOL_P.SERIAL_NUMBER' },
        { key: 'asset_description', label: 'DESCRIPTION', kind: 'html', hidden: isForm },
      ],
      ...(isForm ? [] : [{ title: 'MENU.FREEFIELD/FREE_TABLE', fields: freeFields('sp_tool', own) }]),
    ];
  },
  picture: { of: 'asset', id: 'asset_id' },
  canCancel: true,
  added: ['DIALOG.SUCCESSFUL', 'ASSET_P.SUCCESSFULLY_CREATED'],
};
