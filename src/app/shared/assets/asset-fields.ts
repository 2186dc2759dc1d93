/*
 * Builds the form rows of an asset, keyed by name, so that a page can take the ones it needs. The
 * outer function looks up the pickers once; the function it returns is then called with an asset
 * and makes a fresh set of rows bound to it. Category, class and type go through a shared helper
 * because the choice in one narrows the next.
 */
import { inject } from '@angular/core';
import { Asset } from '../../services/records/asset';
import { Field } from '../form/field';
import { classRows } from '../pickers/class-rows';
import { Pickers } from '../pickers/pickers';

/**
 * The rows of an asset by name, each with its picker. A page lists those it shows, and adds what it requires or locks. To be
 * called where the page's fields are declared.
 */
export function assetFields() {
  // `inject` works only in an injection context, so this outer call has to happen while the page
  // is being constructed; the returned function can run later.
  const pickers = inject(Pickers);
  return (item: Asset) => {
    // The destructuring relies on the rows coming back in the order given. The class and type
    // pickers are arrow functions so that they read the asset when opened, not when the rows are
    // built: a category of "PU Pumps" then passes "PU", and no category passes undefined.
    const [category, classRow, type] = classRows(
      item,
      { key: 'category', id: 'asset_category_id', label: 'ASSET_P.CATEGORY', pick: pickers.assetCategory },
      { key: 'class', id: 'asset_class_id', label: 'ASSET_P.CLASS', pick: () => pickers.assetClass(item.category?.split(' ')[0]) },
      { key: 'type', id: 'asset_type_id', label: 'TYPE', pick: () => pickers.assetType(item.asset_class_id) },
    );
    // The code can be typed only while `asset_id` is null; this is worked out when the rows are
    // built, so it doesn't follow a later change of the id.
    return {
      code: { key: 'asset_code', label: 'ASSET_P.CODE', unique: 'asset_code', readonly: item.asset_id !== null },
      name: { key: 'asset_name', label: 'ASSET_P.NAME', required: true },
      location: { key: 'location', id: 'location_id', label: 'ASSET_P.LOCATION', required: true, pick: pickers.location },
      category,
      class: classRow,
      type,
      status: { key: 'status', id: 'asset_status', label: 'ASSET_P.STATUS', pick: pickers.assetStatus },
      function: { key: 'function', id: 'function_id', label: 'ASSET_P.FUNCTION', pick: pickers.function },
      criticality: { key: 'criticality', id: 'criticality_id', label: 'ASSET_P.CRITICALITY', pick: pickers.criticality },
      responsible: {
        key: 'responsible',
        id: 'asset_responsible_id',
        label: 'RESPONSIBLE',
        pick: () => pickers.employee({ resp: true }),
      },
      costCentre: { key: 'cost_center', id: 'asset_cost_center_id', label: 'COST_CENTER', pick: pickers.costCentre },
      supplier: { key: 'supplier', id: 'supplier_id', label: 'ASSET_P.SUPPLIER', pick: pickers.supplier },
      manufacturer: { key: 'manufacturer', id: 'manufacturer_id', label: 'ASSET_P.MANUFACTURER', pick: pickers.supplier },
      model: { key: 'asset_model', label: 'ASSET_P.MODEL' },
      serialNumber: { key: 'asset_serial_number', label: 'ASSET_P.SERIAL_NUMBER' },
      alternativeCode: { key: 'asset_alternative_code', label: 'ASSET_P.ALTERNATIVE_CODE' },
    } satisfies Record<string, Field<Asset>>;
  };
}
