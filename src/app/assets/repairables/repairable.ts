import { Id } from '../../core/id';
import { TranslationService } from '../../core/translation.service';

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

const statuses = { 0: 'REPAIRABLE_P.COMMISSIONING', 1: 'REPAIRABLE_P.IN_SERVICE', 9: 'REPAIRABLE_P.REMOVED' };

export const repairableStatuses = (translate: TranslationService) =>
  Object.entries(statuses).map(([status, label]) => ({ id: Number(status), label: `${status}. ${translate.instant(label)}` }));

export const lifeDates = [
  { key: 'asset_manufacture_date', label: 'ASSET_P.MANUFACTURE_DATE' },
  { key: 'asset_installation_date', label: 'ASSET_P.INSTALLATION_DATE' },
  { key: 'asset_service_start_date', label: 'ASSET_P.SERVICE_START_DATE' },
  { key: 'asset_warranty_date', label: 'ASSET_P.WARRANTY_DATE' },
] as const;

/** Where it is, in words. */
export function placeOf({ in_organization, in_location, fl_code, fl_name }: Repairable, translate: TranslationService): string {
  const place = Number(in_organization);
  if (place) return translate.instant(place === 1 ? 'REPAIRABLE_P.IN_WAREHOUSE' : 'REPAIRABLE_P.IN_WORK_SHOP');
  return [in_location, fl_code && `${fl_code} ${fl_name ?? ''}`].filter(Boolean).join('\n');
}
