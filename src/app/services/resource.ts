import { inject } from '@angular/core';
import { Api, CallOptions, Path, Query, segment } from './api';

export interface ListReply<Row = any> {
  data: { items: Row[]; pageIndex?: number; itemsPerPage?: number; [extra: string]: any };
}
export interface ItemReply<T = any> {
  data: { item: T; [section: string]: any };
}

/** One kind of record on the server: one instance for the whole app, without state. */
export abstract class Resource<T = any, Row = any> {
  protected api = inject(Api);
  protected abstract path: Path;
  /** How lists are asked for: `omit` and `cache` as the resource wants it. */
  protected list: CallOptions = {};

  browse(query: Query): Promise<ListReply<Row>> {
    return this.api.get(this.path, query, this.list);
  }
  read(code: string | number, query?: Query): Promise<ItemReply<T>> {
    return this.api.get(this.at(code), query);
  }
  add(record: T) {
    return this.api.post(this.path, record);
  }
  update(code: string | number, record: T) {
    return this.api.put(this.at(code), record);
  }
  patch(code: string | number, field: string, value: unknown) {
    return this.api.patch(this.at(code), { field, value });
  }
  delete(code: string | number) {
    return this.api.delete(this.at(code));
  }

  /** The address of a record, or of something below it. */
  protected at(...segments: (string | number)[]): Path {
    return (this.path + segments.map((s) => '/' + segment(s)).join('')) as Path;
  }
}
