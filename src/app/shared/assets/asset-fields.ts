import { inject } from '@angular/core';
import { Asset } from '../../services/records/asset';
import { Field } from '../form/form.component';
import { PickedAssetClass, Pickers } from '../pickers/pickers';
import { isEmpty } from '../values';

const noType: Partial<Asset> = { asset_type_id: null, type: '' };
const noClass: Partial<Asset> = { asset_class_id: null, class: '', ...noType };

/**
 * The rows of an asset by name, each with its picker and what it empties. A page lists those it shows, and adds what it
 * requires or locks. To be called where the page's fields are declared.
 */
export function assetFields() {
  const pickers = inject(Pickers);
  const classOf = (item: Asset): Field<Asset> => {
    let picked: PickedAssetClass | undefined;
    return {
      key: 'class',
      id: 'asset_class_id',
      label: 'CLASS',
      pick: async () => (picked = await pickers.assetClass(item.category?.split(' ')[0])),
      after: (asset) => Object.assign(asset, { asset_category_id: picked!.asset_category_id, category: picked!.category, ...noType }),
    };
  };
  return (item: Asset) =>
    ({
      code: { key: 'asset_code', label: 'ASSET_P.CODE', unique: 'asset_code', readonly: item.asset_id !== null },
      name: { key: 'asset_name', label: 'ASSET_P.NAME', required: true },
      location: { key: 'location', id: 'location_id', label: 'LOCATION', required: true, pick: pickers.location },
      category: {
        key: 'category',
        id: 'asset_category_id',
        label: 'CATEGORY',
        pick: pickers.assetCategory,
        after: (asset) => Object.assign(asset, noClass),
      },
      class: classOf(item),
      type: {
        key: 'type',
        id: 'asset_type_id',
        label: 'TYPE',
        readonly: isEmpty(item.asset_class_id),
        pick: () => pickers.assetType(item.asset_class_id),
      },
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
      supplier: { key: 'supplier', id: 'supplier_id', label: 'SUPPLIER', pick: pickers.supplier },
      manufacturer: { key: 'manufacturer', id: 'manufacturer_id', label: 'MANUFACTURER', pick: pickers.supplier },
      model: { key: 'asset_model', label: 'ASSET_P.MODEL' },
      serialNumber: { key: 'asset_serial_number', label: 'ASSET_P.SERIAL_NUMBER' },
      alternativeCode: { key: 'asset_alternative_code', label: 'ASSET_P.ALTERNATIVE_CODE' },
    }) satisfies Record<string, Field<Asset>>;
}
