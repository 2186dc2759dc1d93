import { Injectable } from '@angular/core';
import { Attachment } from '../services/attachment';
import { Query, url } from '../services/api';
import { ItemReply, ListReply, Resource } from '../services/resource';
import { splitLabel } from '../shared/values';
import { DECLINED, MaintenanceRequest, Overrides, RequestTile } from './request';

type Id = number | string;
interface RequestReply extends ItemReply<MaintenanceRequest> {
  data: { item: MaintenanceRequest; attachments: Attachment[] } & Overrides;
}

@Injectable({ providedIn: 'root' })
export class RqService extends Resource<MaintenanceRequest, RequestTile> {
  protected path = url`requests/request`;

  override async read(id: Id): Promise<RequestReply> {
    const { data } = await super.read(id);
    const { item, attachments = [] } = data;
    item.asset_code = splitLabel(item.asset ?? '').code;
    item.mr_priority_id ||= null;
    item.wo_confirmation = Number(item.wo_confirmation);
    return { data: { ...data, item, attachments } };
  }
  prevalid(id: Id) {
    return this.api.post(this.at(id, 'prevalid'));
  }
  /** The server makes a work order of it. */
  valid(id: Id): Promise<{ data: { wo_id: Id } }> {
    return this.api.post(this.at(id, 'valid'));
  }
  /** Declines a request; the reason stands in the record. */
  cancel(id: Id, record: MaintenanceRequest) {
    return this.api.post(this.at(id, 'delete'), record);
  }

  browseMrCancelled(query: Query): Promise<ListReply<RequestTile>> {
    return this.api.get(url`requests/cancelled`, query);
  }
  /** The record of a declined request has other names for some fields: those of an open one come back. */
  async readMrCancelled(id: Id): Promise<MaintenanceRequest> {
    const { item } = (await this.api.get<ItemReply>(url`requests/cancelled/${id}`)).data;
    const both = (kind: string) => ({ [`${kind}_code`]: item[`mr_${kind}_code`], [`${kind}_name`]: item[`mr_${kind}_name`] });
    return {
      ...item,
      ...both('type'),
      ...both('priority'),
      ...both('speciality'),
      asset_code: splitLabel(item.asset ?? '').code,
      error_message: item.wo_error_message,
      color: DECLINED.color,
      statusLabel: DECLINED.buttonLabel,
      failure_mode: [item.mr_failure_mode_code, item.mr_failure_mode_name].filter(Boolean).join(' '),
    };
  }
}
