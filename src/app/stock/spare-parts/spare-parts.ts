/*
 * Describes spare parts to the pages that list, show and edit records: their addresses, right,
 * service, cards and starting values. `cards` takes one of two builders: `form` gives a single
 * card with everything that can be entered, `shown` gives one to three cards for reading. The
 * stock settings decide both how many cards are read and which store a new part starts in. Both
 * builders and `blank` call `inject`, so they have to run in an injection context.
 */
import { inject } from '@angular/core';
import { splitLabel } from '../../core/labels';
import { SpService, SparePart } from '../../services/records/spare-part.service';
import type { Field } from '../../shared/form/field';
import { classRows } from '../../shared/pickers/class-rows';
import { Pickers } from '../../shared/pickers/pickers';
import { freeFields } from '../../shared/form/free-fields';
import type { Card, RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';
import { StockSettings } from '../stock-settings';

function form(): Card<SparePart> {
  const pickers = inject(Pickers);
  const own = freeFields('sp_list', { required: 'marked' });
  // The rows are built from the part passed in, so the code can be typed only while `sp_id` is
  // null, and the units follow `sp_unit`. The pickers of class and type are arrow functions: they
  // read the part when called, so a category chosen meanwhile narrows the classes. The class goes
  // by the code within the category's label, the type by the class's id.
  const fields = (part: SparePart): Field<SparePart>[] => [
    { key: 'sp_code', label: 'SP_P.CODE', placeholder: 'OPTIONAL', unique: 'sp_code', readonly: part.sp_id !== null },
    { key: 'sp_name', label: 'SP_P.NAME', required: true },
    { key: 'sp_specification', label: 'SP_P.SPECIFICATIONS' },
    { key: 'sp_location', id: 'sp_location_id', label: 'STOCK', required: true, pick: pickers.stock },
    ...classRows(
      part,
      { key: 'sp_category', id: 'sp_category_id', label: 'CATEGORY', pick: pickers.partCategory },
      { key: 'sp_class', id: 'sp_class_id', label: 'CLASS', pick: () => pickers.partClass(splitLabel(part.sp_category ?? '').code) },
      { key: 'sp_type', id: 'sp_type_id', label: 'TYPE', pick: () => pickers.partType(part.sp_class_id) },
    ),
    { key: 'sp_storage_bin', label: 'STORAGE_BIN', scan: 'STORAGE_BIN' },
    { key: 'sp_unit', label: 'UNIT' },
    { key: 'sp_minimum_quantity', label: 'SP_P.MINIMUM_QUANTITY', kind: 'number', unit: part.sp_unit },
    { key: 'sp_maximum_quantity', label: 'SP_P.MAXIMUM_QUANTITY', kind: 'number', unit: part.sp_unit },
    ...own,
  ];
  return { title: '产品基本信息 · INFORMATION', fields };
}

/** Where several stores hold it, each has its own quantity: the page shows them below. */
function shown(): Card<SparePart>[] {
  const held: Card<SparePart>[] = [
    {
      title: 'STOCK',
      fields: [
        { key: 'sp_location', label: 'STOCK' },
        { key: 'sp_storage_bin', label: 'STORAGE_BIN' },
      ],
    },
    {
      title: 'QUANTITY',
      fields: ({ sp_unit: unit }) => [
        { key: 'sp_current_quantity', label: 'SP_P.CURRENT_QUANTITY', unit },
        { key: 'sp_minimum_quantity', label: 'SP_P.MINIMUM_QUANTITY', unit },
        { key: 'sp_maximum_quantity', label: 'SP_P.MAXIMUM_QUANTITY', unit },
      ],
    },
  ];
  // With `oneStock` the result has three cards, otherwise only the first.
  return [
    {
      title: 'INFORMATION',
      fields: [
        { key: 'sp_code', label: 'SP_P.CODE' },
        { key: 'sp_name', label: 'SP_P.NAME' },
        { key: 'sp_specification', label: 'SP_P.SPECIFICATIONS' },
      ],
    },
    ...(inject(StockSettings).oneStock ? held : []),
  ];
}

export const spareParts: RecordKind<SparePart> = {
  title: 'SPARE_PART',
  page: '/stock/spare-part',
  list: '/stock/spare-parts-list',
  right: rights.spareParts,
  service: SpService,
  // A user without a store gets a null id and an empty label here, and has to pick a store because
  // the form requires one.
  blank: () => {
    const { id: sp_location_id, label: sp_location } = inject(StockSettings).ownStock;
    return new SparePart({ sp_location_id, sp_location });
  },
  cards: (isForm) => (isForm ? [form()] : shown()),
  picture: { of: 'sp', id: 'sp_id' },
  added: ['DIALOG.SUCCESSFUL', 'DIALOG.SPARE_PART_SUCCESSFULLY_CREATED'],
  opens: 'form',
};
