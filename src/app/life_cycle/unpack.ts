/*
 * Connects unpack records to the shared document pages: the service makes the requests, and
 * `unpacks` gives the list its title, its row text and the service class. The descriptor holds the
 * class and not an instance, so it can stand as a plain constant outside dependency injection.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { Query, url } from '../services/api';
import { DocumentSteps } from '../shared/approved-documents/document.service';
import type { DocumentList } from '../shared/approved-documents/document-kind';

interface UnpackTile {
  code: string;
  status: number;
  asset_code: string;
  asset_name: string;
}

@Injectable({ providedIn: 'root' })
export class LfUnpackService extends DocumentSteps<any, UnpackTile> {
  protected path = url`life_cycle/unpacks`;
  readonly page_id = 109;

  /**
   * The inherited `add` receives what `dated` returns for `product_date`, not the caller's record
   * directly.
   */
  override add(record: { product_date: string }) {
    return super.add(this.dated(record, ['product_date']));
  }
  checkProductCodeValid(unpack_code: string, product_code: string) {
    return this.api.post(url`life_cycle/unpacks_code_check`, { unpack_code, product_code });
  }
  browseClassification(query: Query) {
    return this.api.get(url`customized_22385/22385_classification`, query, this.list);
  }
  readRegister(asset: Id) {
    return this.api.get(url`life_cycle/unpack_assets/${asset}`);
  }
  browseArrival(query: Query) {
    return this.api.get(url`life_cycle/arrivals_details`, query, this.list);
  }
  browseProduction(query: Query) {
    return this.api.get(url`life_cycle/unpack_productions`, query, this.list);
  }
  patchDetail(code: Id, body: object) {
    return this.api.put(this.at(code, 'details'), body);
  }
  getDepartmentDetails(id: Id) {
    return this.api.get(url`life_cycle/departments/${id}`);
  }
}

/** Unpack records have a list only. */
export const unpacks: DocumentList<UnpackTile> = {
  title: 'MENU.UNPACKS',
  service: LfUnpackService,
  // Empty parts are dropped before joining: code U1 without an asset code but with the name Pump
  // gives "U1 Pump", with one space.
  text: ({ code, asset_code, asset_name }) => [code, asset_code, asset_name].filter(Boolean).join(' '),
  older: true,
};
