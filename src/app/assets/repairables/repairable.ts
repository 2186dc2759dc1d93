/*
 * Describes repaired parts to the generic record pages: the shape of the record, the labels of its
 * status, and the kind object that ties paths, right, service and cards together. The cards
 * function builds the status and serial number fields once and uses them in both form and view.
 * The form gets plain fields, while the view gets a function of the record, because its status and
 * place texts depend on the values in it. Price and dates are a separate list, so that another
 * page can show them too.
 */
import { inject } from '@angular/core';
import { Id } from '../../core/id';
import { TranslationService } from '../../core/translation.service';
import { RepairablesService } from '../../services/records/repairables.service';
import type { Field } from '../../shared/form/field';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

/** A part that is repaired and used again. */
export interface Repairable {
  asset_id: Id;
  asset_code: string;
  asset_name: string;
  asset_model: string;
  asset_category: string;
  asset_class: string;
  asset_type: string;
  asset_serial_number: string | null;
  /** 0 commissioning, 1 in service, 9 removed */
  asset_status: Id | null;
  asset_description: string;
  asset_acquisition_price: Id | null;
  asset_manufacture_date: string | null;
  asset_installation_date: string | null;
  asset_service_start_date: string | null;
  asset_warranty_date: string | null;
  asset_creation_time: string;
  asset_creator: string;
  asset_last_update_time: string;
  asset_updater: string;
  /** 0 installed, 1 in the warehouse, more: in the workshop */
  in_organization: Id;
  in_location: string | null;
  fl_code: string | null;
  fl_name: string | null;
  supplier: string;
  manufacturer: string;
}

/**
 * Object.entries lists whole-number keys in rising order, so the select offers 0, 1, 9 however the
 * entries are arranged here.
 */
const statuses = { 0: 'REPAIRABLE_P.COMMISSIONING', 1: 'REPAIRABLE_P.IN_SERVICE', 9: 'REPAIRABLE_P.REMOVED' };

/** What it cost, and when its life went on. */
export const lifeFields: Field<Repairable>[] = [
  { key: 'asset_acquisition_price', label: 'ASSET_P.ACQUISITION_PRICE', kind: 'number' },
  { key: 'asset_manufacture_date', label: 'ASSET_P.MANUFACTURE_DATE', kind: 'date', clearable: true },
  { key: 'asset_installation_date', label: 'ASSET_P.INSTALLATION_DATE', kind: 'date', clearable: true },
  { key: 'asset_service_start_date', label: 'ASSET_P.SERVICE_START_DATE', kind: 'date', clearable: true },
  { key: 'asset_warranty_date', label: 'ASSET_P.WARRANTY_DATE', kind: 'date', clearable: true },
];

/** Nobody makes a repairable here: they come with the movements of stores. */
export const repairables: RecordKind<Repairable> = {
  title: 'MENU.REPAIRABLE',
  page: '/assets/repairables',
  form: '/assets/repairables-edit',
  right: rights.repairables,
  service: RepairablesService,
  // Must be called in an injection context, because of inject. The helpers below keep the service
  // in their closures and can therefore run later, when a record is drawn.
  cards: (isForm) => {
    const translation = inject(TranslationService);
    const translate = (key: string): string => translation.instant(key);
    // Object.entries gives the keys as strings, so the id is turned back into a number: '9'
    // becomes id 9 with a label that starts with "9. ".
    const options = Object.entries(statuses).map(([status, label]) => ({ id: Number(status), label: `${status}. ${translate(label)}` }));
    const status: Field<Repairable> = { key: 'asset_status', label: 'STATUS', kind: 'select', options };
    const serialNumber: Field<Repairable> = { key: 'asset_serial_number', label: 'ASSET_P.SERIAL_NUMBER' };
    if (isForm) return [[{ key: 'asset_name', label: 'NAME', required: true }, status, serialNumber, ...lifeFields]];

    /** Where it is, in words. */
    const placeOf = ({ in_organization, in_location, fl_code, fl_name }: Repairable): string => {
      // 1 is the warehouse and 2 or more the workshop. 0 goes on to the location, and so does
      // null, as Number(null) is 0.
      const place = Number(in_organization);
      if (place) return translate(place === 1 ? 'REPAIRABLE_P.IN_WAREHOUSE' : 'REPAIRABLE_P.IN_WORK_SHOP');
      // Empty parts are dropped, so no blank line is left: 'Hall 2' with code 'P7' and name 'Pump'
      // gives the lines 'Hall 2' and 'P7 Pump', and without a code just 'Hall 2'.
      return [in_location, fl_code && `${fl_code} ${fl_name ?? ''}`].filter(Boolean).join('\n');
    };
    // The status is matched as a string, so 1 and '1' find the same option; null or an unlisted
    // status gives an empty text.
    return [
      (repairable) => [
        { key: 'asset_code', label: 'CODE' },
        { key: 'asset_name', label: 'NAME' },
        { key: 'asset_id', label: 'ASSET_P.NATURE', text: `2. ${translate('MENU.REPAIRABLE')}` },
        { ...status, text: options.find(({ id }) => String(id) === String(repairable.asset_status))?.label ?? '' },
        { key: 'in_location', label: 'LOCATION', text: placeOf(repairable) },
        { key: 'supplier', label: 'SUPPLIER' },
        { key: 'manufacturer', label: 'MANUFACTURER' },
        { key: 'asset_model', label: 'ASSET_P.MODEL' },
        serialNumber,
        { key: 'asset_category', label: 'CATEGORY' },
        { key: 'asset_class', label: 'CLASS' },
        { key: 'asset_type', label: 'TYPE' },
        { key: 'asset_creation_time', label: 'CREATION_TIME', kind: 'date-time' },
        { key: 'asset_creator', label: 'CREATOR' },
        { key: 'asset_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time' },
        { key: 'asset_updater', label: 'UPDATER' },
        { key: 'asset_description', label: 'DESCRIPTION', kind: 'html' },
      ],
    ];
  },
  canCancel: true,
};
