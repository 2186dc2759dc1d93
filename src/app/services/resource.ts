import { inject } from '@angular/core';
import { Id } from '../core/id';
import { Api, CallOptions, Path, Query, segment } from './api';

export interface ListReply<Row = any> {
  data: { items: Row[]; pageIndex?: number; itemsPerPage?: number; [extra: string]: any };
}
export interface ItemReply<T = any, Sections extends object = Record<string, any>> {
  /** The record, and beside it whatever its page shows. */
  data: { item: T } & Sections;
}

/** The lists of an approval, as `recordLists` names them. */
export const workflowLists = [
  ...['list', 'history', 'steps', 'steps.roles', 'steps.employees', 'steps.employees_id', 'steps.signatures'].map(
    (list) => `workflow.${list}`,
  ),
];

/** One kind of record on the server: one instance for the whole app, without state. */
export abstract class Resource<T = any, Row = any, Sections extends object = Record<string, any>> {
  protected api = inject(Api);
  protected abstract path: Path;
  /** How lists are asked for: `omit` and `cache` as the resource wants it. */
  protected list: CallOptions = {};
  /** The lists that stand in and beside a record, as `CallOptions.lists` names them: all that reads it may rely on them. */
  protected recordLists: readonly string[] = [];

  browse(query: Query): Promise<ListReply<Row>> {
    return this.api.get(this.path, query, this.list);
  }
  read(code: Id, query?: Query, options?: CallOptions): Promise<ItemReply<T, Sections>> {
    return this.api.get(this.at(code), query, { lists: this.recordLists, ...options });
  }
  add(record: T) {
    return this.api.post(this.path, record);
  }
  update(code: Id, record: T) {
    return this.api.put(this.at(code), record);
  }
  patch(code: Id, field: string, value: unknown) {
    return this.api.patch(this.at(code), { field, value });
  }
  delete(code: Id) {
    return this.api.delete(this.at(code));
  }

  /** Where the lines of a record stand, or the members of a group. */
  protected linesAt(code: Id): Path {
    return this.at(code, 'details');
  }
  addLine(code: Id, line: any) {
    return this.api.post(this.linesAt(code), line);
  }
  /** Without an id in the address the line itself tells which it is. */
  updateLine(code: Id, line: any, id?: Id) {
    return this.api.put(id === undefined ? this.linesAt(code) : below(this.linesAt(code), id), line);
  }
  deleteLine(code: Id, id: Id) {
    return this.api.delete(below(this.linesAt(code), id));
  }

  /** The address of a record, or of something below it. */
  at(...segments: Id[]): Path {
    return below(this.path, ...segments);
  }
}
const below = (path: Path, ...segments: Id[]) => (path + segments.map((s) => '/' + segment(s)).join('')) as Path;
