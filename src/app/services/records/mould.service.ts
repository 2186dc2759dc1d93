import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Query, url } from '../api';
import { ItemReply, ListReply, Resource } from '../resource';
import { Asset, AssetTile } from './asset';

/** The time that a mould spends in a machine. */
export class MouldUse {
  /** "end" finishes it; until then it goes on, whatever its end time says. */
  action: '' | 'end' = '';
  used_in_id: Id | null = null;
  used_in_asset_id: Id | null = null;
  to_asset_code = '';
  to_asset_name = '';
  use_remarks = '';
  use_start_time = '';
  use_end_time: string | null = null;
  use_quantity: Id | null = null;
}
/** Beside a mould: where it runs now, if it does. */
interface MouldSections {
  used_in: MouldUse | false;
}

/** Moulds: assets of which each is in one machine, or in none. */
@Injectable({ providedIn: 'root' })
export class MouldService extends Resource<Asset, AssetTile, MouldSections> {
  protected path = url`assets/moulds`;

  override browse(query: Query): Promise<ListReply<AssetTile>> {
    return this.api.get(url`assets/moulds?with_base64`, query, { cache: 60 });
  }
  override read(code: Id): Promise<ItemReply<Asset, MouldSections>> {
    return super.read(code, { from: 'mobile' });
  }
  override add(mould: Asset) {
    return this.api.post(url`assets/mould`, mould);
  }
  override update(code: Id, mould: Asset) {
    return this.api.put(url`assets/mould/${code}`, mould);
  }
  browseHistory(code: string, query: Query): Promise<ListReply<MouldUse>> {
    return this.api.get(url`assets/moulds_history/${code}`, query);
  }
  addUse(code: string, use: MouldUse) {
    return this.api.post(url`assets/moulds/${code}/used_in/`, use);
  }
  updateUse(code: string, use: MouldUse) {
    return this.api.put(this.at(code, 'used_in', use.used_in_id!), use);
  }
}
