import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, url } from '../../services/api';
import { Resource } from '../../services/resource';
import { named, namedField } from '../../shared/form/named-field';
import { Catalogue } from './catalogue';
import { rights } from '../rights';

/** What all repairables of one kind have in common. */
class RepairableProfile {
  profile_id: Id | null = null;
  asset_nature: Id | null = null;
  asset_code = '';
  asset_name = '';
  asset_model = '';
  manufacturer_id: Id | null = null;
  manufacturer_code = '';
  manufacturer_name = '';
  /** The store that holds them. */
  location_id: Id | null = null;
  stock_location = '';
  asset_category_id: Id | null = null;
  asset_class_id: Id | null = null;
  asset_type_id: Id | null = null;
  asset_category_code = '';
  asset_category_name = '';
  asset_class_code = '';
  asset_class_name = '';
  asset_type_code = '';
  asset_type_name = '';
  // Only the server writes these:
  category?: string;
  class?: string;
  type?: string;
  asset_description?: string;
  asset_creation_time?: string;
  asset_creator?: string;
  asset_last_update_time?: string;
  asset_updater?: string;
}
interface ProfileTile {
  asset_code: string;
  asset_name: string;
}

@Injectable({ providedIn: 'root' })
export class ProfilesService extends Resource<RepairableProfile> {
  protected path = url`stock/profiles`;
  protected override list: CallOptions = { cache: 60 };
}

export const profiles: Catalogue<RepairableProfile, ProfileTile, { asset_code: string; asset_serial_number: string }> = {
  title: 'MENU.PROFILES',
  formTitle: 'MENU.PROFILES',
  path: 'profiles',
  right: rights.profiles,
  service: ProfilesService,
  blank: RepairableProfile,
  code: 'asset_code',
  data_type: '',
  row: ({ asset_code, asset_name }) => ({ code: asset_code, text: asset_code, note: asset_name }),
  fields: (profile, pickers) => [
    { key: 'asset_code', label: 'CODE', required: true, unique: 'asset_code', readonly: profile.profile_id !== null },
    { key: 'asset_name', label: 'NAME', required: true },
    namedField(profile, 'manufacturer', { id: 'manufacturer_id', label: 'MANUFACTURER', pick: () => named(pickers.supplier()) }),
    { key: 'asset_model', label: 'ASSET_P.MODEL' },
    { key: 'stock_location', id: 'location_id', label: 'STOCK_LOCATION', required: true, pick: pickers.stock },
  ],
  more: [
    { key: 'category', label: 'CATEGORY' },
    { key: 'class', label: 'CLASS' },
    { key: 'type', label: 'TYPE' },
    { key: 'asset_creation_time', label: 'CREATION_TIME', kind: 'date-time' },
    { key: 'asset_creator', label: 'CREATOR' },
    { key: 'asset_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time' },
    { key: 'asset_updater', label: 'UPDATER' },
    { key: 'asset_description', label: 'DESCRIPTION', kind: 'html' },
  ],
  parts: {
    title: 'MENU.REPAIRABLE',
    rows: 'repairables',
    text: ({ asset_code }) => asset_code,
    values: ({ asset_serial_number }) => [{ label: 'ASSET_P.SERIAL_NUMBER', text: asset_serial_number }],
    link: ({ asset_code }) => ['/assets/repairables', asset_code],
  },
};
