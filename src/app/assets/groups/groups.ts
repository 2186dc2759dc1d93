/*
 * Describes an asset group to the shared record pages and sends its changes to the server. A group
 * is treated as an asset itself: it is identified by `asset_id` and carries a code, a name and a
 * location. The service reads and writes, while `groups` tells the pages which fields and related
 * lists to show. The names in `recordLists` are those that the related sections ask for in `rows`,
 * so a renamed list has to change in both places.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { url } from '../../services/api';
import { Resource } from '../../services/resource';
import { Pickers } from '../../shared/pickers/pickers';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

/** A named set of assets. The server gives it the fields of an asset. */
export class AssetGroup {
  asset_id: Id | null = null;
  asset_code = '';
  asset_name = '';
  location_id: Id | null = null;
  location = '';
  asset_cost_center_id: Id | null = null;
  cost_center = '';
  asset_cost_center = '';
  asset_description = '';
}
/** An asset's place in a group. */
export interface AssetGroupEntry {
  /** The number of this membership, not of the group */
  group_id: Id;
  asset_id: Id;
  /** Code and name */
  asset: string;
}
@Injectable({ providedIn: 'root' })
export class AgService extends Resource<AssetGroup, Pick<AssetGroup, 'asset_code' | 'asset_name'>> {
  protected path = url`assets/group`;
  protected override recordLists = ['details', 'plans', 'history'];

  protected override linesAt(group: Id) {
    return this.at(group, 'assets');
  }
  /**
   * The entry's `asset_id` is the member, not the group: adding asset 12 to group 5 posts
   * `element_asset_id` 12 to `assets/group_assets/5`.
   */
  override addLine(group: Id, { asset_id }: Pick<AssetGroupEntry, 'asset_id'>) {
    return this.api.post(url`assets/group_assets/${group}`, { element_asset_id: asset_id });
  }
}

export const groups: RecordKind<AssetGroup> = {
  title: 'MENU.GROUPS',
  page: '/assets/asset-group',
  right: rights.groups,
  service: AgService,
  blank: () => new AssetGroup(),
  // Calls `inject`, so it must run in an injection context. The inner function gets the record:
  // the code can be typed while `asset_id` is null and is read-only once the group exists.
  cards: () => {
    const { costCentre, location } = inject(Pickers);
    return [
      ({ asset_id }) => [
        { key: 'asset_code', label: 'CODE', placeholder: 'OPTIONAL', unique: 'asset_code', readonly: asset_id !== null },
        { key: 'asset_name', label: 'NAME', required: true },
        { key: 'location', id: 'location_id', label: 'LOCATION', required: true, pick: location },
        { key: 'cost_center', id: 'asset_cost_center_id', label: 'COST_CENTER', pick: costCentre },
      ],
    ];
  },
  needsFreeCode: true,
  related: [
    {
      title: 'MR_P.ASSET',
      rows: 'details',
      text: ({ asset }) => asset,
      // The route wants the code alone, so "P100 Pump" is cut at the first space to "P100". This
      // relies on codes that contain no space.
      link: ({ asset }) => ['/assets/register', asset?.split(' ')[0]],
      folds: true,
      savedFirst: true,
      members: { key: 'group_id', member: 'asset_id', pick: () => inject(Pickers).asset() },
    },
    {
      title: 'MAINTENANCE_PLANS',
      rows: 'plans',
      text: ({ mp_code, mp_name }) => words(mp_code, mp_name),
      link: ({ mp_code }) => ['/engineering/maintenance-plans', mp_code],
      folds: true,
    },
    {
      title: 'HISTORY',
      rows: 'history',
      text: ({ wo_id, wo_name }) => words(wo_id, wo_name),
      link: ({ wo_id }) => ['/maintenance/history', wo_id],
      folds: true,
    },
  ],
  canCancel: true,
  toast: 'DIALOG.SUCCESSFULLY_UPDATED',
  opens: 'form',
};
