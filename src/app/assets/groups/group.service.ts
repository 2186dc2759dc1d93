import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { url } from '../../services/api';
import { Resource } from '../../services/resource';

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
  /** Of the membership */
  group_id: Id;
  asset_id: Id;
  /** Code and name */
  asset: string;
}
export interface GroupSections {
  details: AssetGroupEntry[];
  plans: { mp_code: string; mp_name: string }[];
  history: { wo_id: Id; wo_name: string }[];
}

@Injectable({ providedIn: 'root' })
export class AgService extends Resource<AssetGroup, Pick<AssetGroup, 'asset_code' | 'asset_name'>, GroupSections> {
  protected path = url`assets/group`;

  /** The server leaves out lists that are empty. */
  override async read(code: Id) {
    const { item, details = [], plans = [], history = [] } = (await super.read(code)).data;
    return { data: { item, details, plans, history } };
  }
  addAsset(group: string, element_asset_id: Id) {
    return this.api.post(url`assets/group_assets/${group}`, { element_asset_id });
  }
  deleteElementAsset(group: string, membership: Id) {
    return this.api.delete(this.at(group, 'assets', membership));
  }
}
