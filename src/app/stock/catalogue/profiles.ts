/*
 * Describes the profiles of repairables to the shared record pages. The class gives a blank record
 * its starting values, the service says where profiles are stored, and the record kind turns both
 * into fields and a list of related repairables. The same field list serves for reading and for
 * the form; isForm hides what can't be entered.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, url } from '../../services/api';
import { Resource } from '../../services/resource';
import { named, namedField } from '../../shared/form/named-field';
import { Pickers } from '../../shared/pickers/pickers';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

/** What all repairables of one kind have in common. */
class RepairableProfile {
  /**
   * Null until the profile is stored. The cards test this to keep asset_code open for typing in a
   * new profile and readonly in a stored one.
   */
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
  /**
   * The text shown for the store; the field in the cards pairs it with location_id, which
   * identifies it.
   */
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
  /**
   * Optional and without a starting value, so a blank profile doesn't set these at all.
   */
  class?: string;
  type?: string;
  asset_description?: string;
  asset_creation_time?: string;
  asset_creator?: string;
  asset_last_update_time?: string;
  asset_updater?: string;
}

@Injectable({ providedIn: 'root' })
export class ProfilesService extends Resource<RepairableProfile> {
  protected path = url`stock/profiles`;
  /**
   * The key under which the repairables stand; the related entry below names the same one in rows,
   * so the two must be changed together.
   */
  protected override recordLists = ['repairables'];
  protected override list: CallOptions = { cache: 60 };
}

export const profiles: RecordKind<RepairableProfile> = {
  title: 'MENU.PROFILES',
  page: '/stock/profiles',
  right: rights.profiles,
  service: ProfilesService,
  // Builds a new object on every call, so two new profiles never share their values.
  blank: () => new RepairableProfile(),
  cards: (isForm) => {
    // inject works only in an injection context, so cards has to be called in one, for example
    // while a component's fields are initialised. The inner function uses the pickers already
    // fetched and can run later, whenever a record is at hand.
    const { stock, supplier } = inject(Pickers);
    return [
      (profile) => [
        { key: 'asset_code', label: 'CODE', required: true, unique: 'asset_code', readonly: profile.profile_id !== null },
        { key: 'asset_name', label: 'NAME', required: true },
        namedField(profile, 'manufacturer', { id: 'manufacturer_id', label: 'MANUFACTURER', pick: () => named(supplier()) }),
        { key: 'asset_model', label: 'ASSET_P.MODEL' },
        { key: 'stock_location', id: 'location_id', label: 'STOCK_LOCATION', required: true, pick: stock },
        { key: 'category', label: 'CATEGORY', hidden: isForm },
        { key: 'class', label: 'CLASS', hidden: isForm },
        { key: 'type', label: 'TYPE', hidden: isForm },
        { key: 'asset_creation_time', label: 'CREATION_TIME', kind: 'date-time', hidden: isForm },
        { key: 'asset_creator', label: 'CREATOR', hidden: isForm },
        { key: 'asset_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time', hidden: isForm },
        { key: 'asset_updater', label: 'UPDATER', hidden: isForm },
        { key: 'asset_description', label: 'DESCRIPTION', kind: 'html', hidden: isForm },
      ],
    ];
  },
  related: [
    {
      title: 'MENU.REPAIRABLE',
      rows: 'repairables',
      text: ({ asset_code }) => asset_code,
      notes: ({ asset_serial_number }) => [['ASSET_P.SERIAL_NUMBER', asset_serial_number]],
      // The row's own asset_code goes into the address, so this opens the single repairable and
      // not the profile.
      link: ({ asset_code }) => ['/assets/repairables', asset_code],
      folds: true,
    },
  ],
  canCancel: true,
  added: ['DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED'],
};
