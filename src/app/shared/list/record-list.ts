import type { Type } from '@angular/core';
import type { Id } from '../../core/id';
import type { Query } from '../../services/api';
import type { Resource } from '../../services/resource';
import type { PageRoute } from '../page/page-route';
import { type RecordKind, formOf } from '../records/record-kind';

/** A whole list page: search, filters, a button for new records, and rows that open theirs. `recordList` gives it its address. */
export interface RecordList<Row = any> {
  title: string;
  /** The page of a record, without its code: "/purchase/supplier". */
  page: string;
  /** The list, unless it is called "/purchase/supplier-list". */
  list?: string;
  /** The user right that a new one takes. Without it none are made here. */
  right?: number;
  /** Where a new one is written, if not on the page itself. */
  form?: string;

  /** The client of these records. */
  service: Type<Pick<Resource<any, Row>, 'browse'>>;
  /** What the client is asked besides search and page, like the order (`order`, `dir`). `filter`: the chosen one, '' for all. `inject` works inside. */
  query?: (filter: string) => Query;

  /** What a row shows, where it isn't its label, or code and name. */
  tile?: (row: Row) => Partial<Tile>;
  /** The table of its statuses in `StatusCatalog`: each row shows its own. */
  badge?: string;
  /** Filters above the list: a status by its number, any other by its text. `inject` works inside. */
  filters?: (number | string)[] | (() => (number | string)[]);

  /** Shows a scanner, which asks the user for this. The record that has the scanned code opens. */
  scanToOpen?: string;
  /** Shows a scanner, which asks the user for this. The scanned code is searched: it is that of something else. */
  scanToSearch?: string;
}

export interface Tile {
  /** Names the record in the address of its page. */
  code: Id;
  /** The first line. */
  text: Id;
  /** Smaller lines below, some with a label. Empty ones don't show. */
  notes: (string | null | undefined | [label: string, value: unknown])[];
  time: string | null;
  status: Id | null;
  /** The picture or its address, unless the server tells in `has_pic` that there is one. */
  picture: string;
}

/** The address of a list, for the area's routes. */
export const recordList = <Row>(kind: RecordList<Row>): PageRoute => ({
  path: (kind.list ?? `${kind.page}-list`).split('/').slice(2).join('/'), // below its area
  data: { kind },
  loadComponent: () => import('./record-list.page'),
});

/** What the table of a kind already says: `recordList({ ...ofKind(suppliers), … })`. */
export const ofKind = (kind: RecordKind) => {
  const { title, page, list, service, right, blank } = kind;
  return { title, page, list, service, ...(blank && { right, form: formOf(kind) }) };
};
