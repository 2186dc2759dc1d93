import { Injectable } from '@angular/core';
import { Query, url } from '../api';
import { ListReply, Resource } from '../resource';

@Injectable({ providedIn: 'root' })
export class SpService extends Resource {
  protected path = url`stock/spare_parts`;

  override browse(query: Query): Promise<ListReply> {
    return this.api.get(url`stock/spare_parts?with_base64`, query, { omit: 'empty', cache: 60 });
  }
}
