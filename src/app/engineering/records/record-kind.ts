import { Injector, Type, inject } from '@angular/core';
import { CanActivateFn, Router, Routes } from '@angular/router';
import type { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import type { Resource } from '../../services/resource';
import type { PageRoute } from '../../shared/page/page-route';
import type { Field } from '../../shared/form/form.component';
import type { Pickers } from '../../shared/pickers/pickers';
import type { GroupService } from './group.service';

/** What the fields of a record need beside it. */
export interface FieldTools {
  pickers: Pickers;
  translate: (key: string) => string;
  /** They stand in the form, not on the page that only shows. */
  edits: boolean;
}

/** Records that belong to another one. */
export interface Related<Row extends object = any> {
  title: string;
  /** Where they stand in the reply. */
  rows: string;
  text(row: Row): string;
  note?(row: Row): string;
  time?(row: Row): string;
  link(row: Row): Id[];
  /** In the form they are put in and taken out. */
  members?: {
    /** The field that tells one membership from another, and the one that names the member. */
    key: keyof Row & string;
    member: keyof Row & string;
    pick(injector: Injector): Promise<{ id: Id } | undefined>;
  };
}

/** One kind of record: how it is shown and edited. */
export interface RecordKind<Item extends object = any> {
  title: string;
  /** The address of its page, to which the list adds a word, and that of its form. */
  path: string;
  form: string;
  right: number;
  service: Type<Resource<Item> & Partial<GroupService>>;
  fields(item: Item, tools: FieldTools): Field<Item>[];
  /** Fields that are chosen together: none of them stays from an earlier choice. */
  linked?: readonly (keyof Item & string)[];
  /** The module of its free fields. */
  freeFields?: string;
  /** Several fold: one of them is open at a time. */
  related: Related[];
  /** A new one, and what is said when it is stored. Without it none are made here. */
  blank?: new () => Item;
  added?: [title: string, message: string];
}

/** Whoever may not write gets the list instead of the form. */
const writers: CanActivateFn = ({ data }) => {
  const { right, path }: RecordKind = data['kind'];
  const level = inject(UserService).getUserRight(right);
  return level === 2 || inject(Router).createUrlTree([`/engineering/${path}-list`]);
};

/** The pages of one kind; some have a page of their own to show a record. */
export function recordRoutes(kind: RecordKind, page: Routes[number]['loadComponent'] = () => import('./record.page')): PageRoute[] {
  const list = `engineering/${kind.path}-list`;
  const form = { data: { kind }, canActivate: [writers], loadComponent: () => import('./record-edit.page') };
  return [
    { path: `${kind.path}/:id`, above: list, data: { kind }, loadComponent: page },
    ...(kind.blank ? [{ path: kind.form, above: list, ...form }] : []),
    { path: `${kind.form}/:id`, above: `engineering/${kind.path}/:id`, ...form },
  ];
}
