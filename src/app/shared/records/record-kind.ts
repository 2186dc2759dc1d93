import type { Type } from '@angular/core';
import type { Route, UrlTree } from '@angular/router';
import type { Id } from '../../core/id';
import type { AttachmentOwnerKind } from '../../services/attachment';
import type { Resource } from '../../services/resource';
import type { Fields } from '../form/field';
import type { PageRoute } from '../page/page-route';
import type { Step } from '../page/steps.component';
import type { RecordKindPage } from './record-kind-page';

/** One kind of record that one page shows and another edits, or the same. `recordRoutes` gives it its addresses. */
export interface RecordKind<Item extends object = any> {
  /** What its pages are called. */
  title: string;
  /** The record's code stands behind the title. */
  titleWithCode?: boolean;
  /** The title of the form, if it isn't the same, or stands there without the code. */
  formTitle?: string;

  /**
   * The page that shows one of them, without its code: "/purchase/supplier". What names a record in addresses stays once it is
   * stored: its field is `readonly` from then on.
   */
  page: string;
  /** Its list and its form, unless they are called "/purchase/supplier-list" and "/purchase/supplier-create". */
  list?: string;
  form?: string;
  /** Records are read and changed on one page. Without a code that writes a new one, unless `form` is told. */
  inPlace?: boolean;

  /** The user right that guards it, from the area's `rights.ts`. */
  right: number;
  /** Whether the user may write a new one, where that takes more than the right. `inject` works inside. */
  mayAdd?: () => boolean;
  /** Whether a record is closed by its status: then neither its fields nor its lines and files can be changed. */
  isLocked?: (item: Item) => boolean;
  /** The client of these records. Its `read` and `update` get the code that stands in the address. */
  service: Type<Resource<Item>>;
  /** A new one; `inject` works inside. Without it none are made in the app. */
  blank?: () => Item;

  /** Its fields, card by card, for the form (`isForm`) or for the page that shows them. `inject` works inside. */
  cards: (isForm: boolean) => Card<Item>[];
  /** A new record can't be saved under a code that the server refuses. Otherwise its user is only told. */
  needsFreeCode?: boolean;
  /** The record has a picture, stored under this id. */
  picture?: { of: 'asset' | 'sp'; id: keyof Item & string };
  /** What belongs to it, below the fields. */
  related?: (Related | Files<Item>)[];
  /** What moves it on, for whoever has the right. `inject` works inside. */
  steps?: (item: Item) => Step[];

  /** While something is changed the form offers "CANCEL"; before that it can't be saved. */
  canCancel?: boolean;
  /** What is said of a new one: title and message. Otherwise it is a toast, as after a change. */
  added?: [title: string, message: string];
  /** What the toast says, if not that a new one is saved and a changed one updated. */
  toast?: string;
  /** What opens once it is saved. Otherwise a new one leads to the list, a changed one to its page. */
  opens?: 'page' | 'form';
}

/** Some fields, with a title of their own if they need one. Without any the card doesn't show. */
export type Card<Item extends object = any> = Fields<Item> | { title: string; fields: Fields<Item> };

/** The files of a record: `attachments` in the reply. */
export interface Files<Item extends object = any> {
  /** What the server calls the kind of record. */
  files: AttachmentOwnerKind;
  /** The field by which the server knows the record that has the files. */
  id: keyof Item & string;
  /** The field that stands in the names of new files. */
  about?: keyof Item & string;
}

/** Records that belong to another one. */
export interface Related<Row extends object = any> {
  title: string;
  /** Where they stand in the reply, beside `item`; if they have an order, the client sorts them. */
  rows: string;
  /** `inject` works inside. */
  text(row: Row): string;
  /** Smaller lines below, some with a label. */
  notes?(row: Row): (string | [label: string, value: unknown])[];
  /** Where a tap leads; nowhere, if it answers nothing. `inject` works inside. */
  link?(row: Row, page: RecordKindPage): Id[] | UrlTree | undefined;
  /** Closed at first; one of those that fold is open at a time. */
  folds?: boolean;
  /** Doesn't show while there are none. */
  hidesEmpty?: boolean;
  /** Lines are added only while the form holds no changes. */
  savedFirst?: boolean;
  /** The form puts them in and takes them out, each at once (`addLine` and `deleteLine` of the client). */
  members?: {
    /** The field that tells one membership from another, and the one that names the member. */
    key: keyof Row & string;
    member: keyof Row & string;
    /** Asks which one; `inject` works inside. */
    pick(): Promise<{ id: Id } | undefined>;
    /** What the toast says of a new one, if not that the record is updated. */
    toast?: string;
  };
  /**
   * They are lines of the record, each written on a page of its own (`addLine`, `updateLine` and `deleteLine` of the client): the one
   * that this table describes, or the one to which `link` leads, with an empty row for a new line.
   */
  line?: LineTable<Row> | Pick<LineTable<Row>, 'key'>;
}
export interface LineTable<Row extends object = any> {
  /** Above a single one, if it is called otherwise. */
  title?: string;
  key: keyof Row & string;
  /** `inject` works inside both. */
  blank: () => Row;
  fields: (record: any) => Fields<Row>;
}

export const listOf = ({ list, page }: RecordKind): string => list ?? `${page}-list`;
export const formOf = ({ form, inPlace, page }: RecordKind): string => form ?? (inPlace ? page : `${page}-create`);

/** The addresses of one kind. A page or form that shows more than the table says stands in place of the usual one. */
export function recordRoutes(
  kind: RecordKind,
  loadComponent: Route['loadComponent'] = () => (kind.inPlace ? import('./record-edit.page') : import('./record.page')),
  loadForm: Route['loadComponent'] = kind.inPlace ? loadComponent : () => import('./record-edit.page'),
): PageRoute[] {
  const path = (address: string) => address.split('/').slice(2).join('/'); // below its area
  const page = `${path(kind.page)}/:id`;
  const form = { right: kind.right, data: { kind }, loadComponent: loadForm };
  const lines = (kind.related ?? []).flatMap((related) => {
    if (!('line' in related) || related.link) return [];
    const line = { above: `${kind.page}/:id`, data: { kind, related }, loadComponent: () => import('./record-line.page') };
    const address = `${page}/${related.rows}`;
    return [
      { path: address, ...line, right: kind.right },
      { path: `${address}/:line`, ...line },
    ];
  });
  return [
    ...(kind.blank ? [{ path: path(formOf(kind)), above: listOf(kind), ...form, right: kind.mayAdd ?? kind.right }] : []),
    { path: page, above: listOf(kind), data: { kind }, loadComponent },
    ...(kind.inPlace ? [] : [{ path: `${path(formOf(kind))}/:id`, above: `${kind.page}/:id`, ...form }]),
    ...lines,
  ];
}
