import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { Id } from '../core/id';
import { words } from '../core/labels';
import { isKept } from '../core/same';
import { TimeService } from '../core/time.service';
import { Query, url } from '../services/api';
import { ItemReply, ListReply, Resource } from '../services/resource';
import { DECLINED, MaintenanceRequest, RequestSections, RequestTile, requestStatus } from './request';

const classes = ['corr', 'prev', 'imp'] as const;

@Injectable({ providedIn: 'root' })
export class RqService extends Resource<MaintenanceRequest, RequestTile, RequestSections> {
  protected path = url`requests/request`;
  protected override recordLists = ['attachments'];
  private basic = inject(BasicService);
  private time = inject(TimeService);

  override async read(id: Id) {
    const { data } = await super.read(id);
    return { data: { ...data, item: this.completed(data.item) } };
  }
  /** The texts and codes that the server leaves to the app. */
  private completed(item: MaintenanceRequest): MaintenanceRequest {
    const { f_impacts, types } = this.basic.basic_data;
    const type_class = classes.filter((name) => types[name].some(({ code }) => code === item.type_code)).at(-1);
    const known = [0, 1, 6].includes(item.mr_status);
    const { color, buttonLabel: statusLabel } = requestStatus(item.mr_status);
    return {
      ...item,
      ...(known && { color, statusLabel }),
      impact_name: f_impacts.find(({ id }) => id === item.mr_impact_function)?.name ?? item.impact_name,
      type_type: type_class?.toUpperCase() ?? item.type_type,
      mr_priority_id: item.mr_priority_id || null,
      wo_confirmation: Number(item.wo_confirmation || 0),
    };
  }

  /** The number of a request that the user has sent since then: nobody reports two failures of one machine under one name. */
  async find({ mr_name, asset }: MaintenanceRequest, since: string): Promise<Id | undefined> {
    const query = { p: 1, itemsPerPage: 30, q: mr_name.trim(), page_type: 'my_mr', mr_status_tab: '' };
    const { items } = (await this.browse(query)).data;
    return items.find((row) => isKept(row.name, mr_name) && isKept(row.asset, asset) && this.time.isAfter(row.time, since))?.id;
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
      error_message: item.wo_error_message,
      color: DECLINED.color,
      statusLabel: DECLINED.buttonLabel,
      failure_mode: words(item.mr_failure_mode_code, item.mr_failure_mode_name),
    };
  }
}
