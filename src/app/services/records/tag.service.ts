import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { Api, Path, Query, url } from '../api';
import { ListReply } from '../resource';

type RegisterCollection = 'criticalities' | 'functions' | 'cost_centers' | 'asset_status' | 'calibration_types';

/** Code lists of the administration, and the categories, classes and types of assets and spare parts. */
@Injectable({ providedIn: 'root' })
export class TagService {
  private api = inject(Api);

  browse(list: string, query: Query): Promise<ListReply> {
    return this.api.get(url`admin/tags/${list}`, query, { cache: 60 });
  }
  read(list: string): Promise<ListReply> {
    return this.api.get(url`admin/tags/${list}`);
  }
  /** The code lists of assets at once. */
  readRegisterCollections(): Promise<{ data: Record<RegisterCollection, any[]> }> {
    const lists: RegisterCollection[] = ['criticalities', 'functions', 'cost_centers', 'asset_status', 'calibration_types'];
    return this.api.get(url`admin/tags/register/collections`, {}, { lists });
  }
  broweAssetCategories(query: Query) {
    return this.all(url`admin/asset_categories`, query);
  }
  broweAssetClasses(query: Query) {
    return this.all(url`admin/asset_classes`, query);
  }
  broweAssetTypes(query: Query) {
    return this.all(url`admin/asset_types`, query);
  }
  broweSpCategories() {
    return this.all(url`admin/sp_categories`);
  }
  broweSpClasses(query: Query) {
    return this.all(url`admin/sp_classes`, query);
  }
  broweSpTypes(query: Query) {
    return this.all(url`admin/sp_types`, query);
  }
  addDetail(list: string, entry: object) {
    return this.api.post(url`admin/tags/${list}/details/`, entry);
  }
  patchDetail(list: string, field: string, value: unknown) {
    return this.api.patch(url`admin/tags/${list}/details`, { field, value });
  }
  deleteDetail(list: string, id: Id) {
    return this.api.delete(url`admin/tags/${list}/details/${id}`);
  }
  addClassType(entry: object) {
    return this.api.post(url`admin/asset_class_type`, entry);
  }
  deleteClassType(id: Id) {
    return this.api.delete(url`admin/asset_class_type/${id}`);
  }
  browseAssetCharacteristics(query: Query) {
    return this.all(url`admin/asset_characteristics`, query);
  }
  addAssetCharacteristics(entry: object) {
    return this.api.post(url`admin/asset_characteristics`, entry);
  }
  patchAssetCharacteristics(id: Id, field: string, value: unknown) {
    return this.api.patch(url`admin/asset_characteristics/${id}`, { field, value });
  }
  deleteAssetCharacteristics(id: Id) {
    return this.api.delete(url`admin/asset_characteristics/${id}`);
  }

  private all(path: Path, query?: Query): Promise<ListReply> {
    return this.api.get(path, query);
  }
}
