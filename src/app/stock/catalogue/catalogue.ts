import type { Type } from '@angular/core';
import type { Id } from '../../core/id';
import type { Resource } from '../../services/resource';
import type { Field } from '../../shared/form/form.component';
import type { PageRoute } from '../../shared/page/page-route';
import type { Pickers } from '../../shared/pickers/pickers';

/** A record in the list. */
interface CatalogueRow {
  code: string;
  text: string;
  note?: string;
  /** Where its picture lies. */
  path?: string;
}

/** Records that describe what stores hold. Each kind has a list, a page and a form; all kinds have the same. */
export interface Catalogue<Item extends object = any, Row = any, Part = any> {
  title: string;
  formTitle: string;
  /** The address of its pages; list and form add a word. */
  path: string;
  right: number;
  service: Type<Resource<Item, Row>>;
  blank: new () => Item;
  /** The field that names a record in addresses. */
  code: keyof Item & string;
  /** How the server is asked for the list's rows. */
  data_type: string;
  row(row: Row): CatalogueRow;
  /** What can be edited, … */
  fields(item: Item, pickers: Pickers): Field<Item>[];
  /** … and what is only shown. */
  more: Field<Item>[];
  /** The module of its free fields. */
  freeFields?: string;
  /** The things that it describes: where they stand in the reply, and what is shown of each. */
  parts: {
    title: string;
    rows: string;
    text(part: Part): string;
    values(part: Part): { label: string; text: unknown }[];
    link(part: Part): Id[];
  };
  /** A new one opens when it is stored; otherwise the list comes back. */
  opensNew?: boolean;
}

export const catalogueRoutes = (type: Catalogue): PageRoute[] => [
  { path: `${type.path}-list`, data: { type }, loadComponent: () => import('./catalogue-list.page') },
  { path: `${type.path}/:id`, above: `stock/${type.path}-list`, data: { type }, loadComponent: () => import('./catalogue.page') },
  {
    path: `${type.path}-create`,
    above: `stock/${type.path}-list`,
    writes: type.right,
    data: { type },
    loadComponent: () => import('./catalogue-create.page'),
  },
  {
    path: `${type.path}-create/:id`,
    above: `stock/${type.path}/:id`,
    writes: type.right,
    data: { type },
    loadComponent: () => import('./catalogue-create.page'),
  },
];
