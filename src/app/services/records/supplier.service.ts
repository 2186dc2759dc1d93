import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, Query, url } from '../api';
import { ListReply, Resource } from '../resource';

export class Supplier {
  supplier_id: Id | null = null;
  supplier_code = '';
  supplier_name = '';
  supplier_addr_line_1 = '';
  supplier_addr_line_2 = '';
  supplier_post_code = '';
  supplier_city = '';
  supplier_country = '';
  supplier_phone = '';
  supplier_email = '';
  supplier_website = '';
  supplier_is_supplier: boolean | 1 = false;
  supplier_is_manufacturer: boolean | 1 = false;
  supplier_is_sub_contractor: boolean | 1 = false;
  supplier_description = '';
  supplier_creation_time = '';
  supplier_creator = '';
  supplier_last_update_time = '';
  supplier_updater = '';
  supplier_ff_1 = '';
  supplier_ff_2 = '';
  supplier_ff_3 = '';
  supplier_ff_4 = '';
}

/** Suppliers and manufacturers. */
@Injectable({ providedIn: 'root' })
export class SupplierService extends Resource<Supplier> {
  protected path = url`purchase/suppliers`;
  protected override recordLists = ['details'];
  protected override list: CallOptions = { cache: 60 };

  browseReferences(code: string, query: Query): Promise<ListReply> {
    return this.api.get(this.at(code, 'references'), query);
  }
  browseAllReferences(query: Query): Promise<ListReply> {
    return this.api.get(url`purchase/references`, query);
  }
  addDetail(code: string, contact: object) {
    return this.api.post(url`purchase/suppliers/${code}/contacts/`, contact);
  }
  patchDetail(code: string, contact: Id, field: string, value: unknown) {
    return this.api.patch(this.at(code, 'contacts', contact), { field, value });
  }
  deleteDetail(code: string, contact: Id) {
    return this.api.delete(this.at(code, 'contacts', contact));
  }
}
