import { DestroyRef, ElementRef, Injectable, inject } from '@angular/core';
import type { FreeFieldDefinition } from '../../core/basic.service';
import type { Place } from '../page/places';
import { keyOf } from '../rows';
import type { Field, Fields } from './field';
import { FormTexts } from './form-texts';

/** Rows of a form, or the customer's own fields. */
export type Table = Fields<any> | FreeFieldDefinition[];
/** A form, or a list with a title. */
interface Block {
  fields?: Fields<any>;
  item?: object;
  title?: string;
  rows?: readonly object[];
}

/** Calls what stands in a record as its page does: the forms and lists on the screen join by their place. */
@Injectable({ providedIn: 'root' })
export class Naming {
  private texts = inject(FormTexts);
  private blocks = new Map<Block, Element>();
  private pages = new Set<Element>();

  /** Called while a form or a list is built. */
  join(block: Block) {
    this.blocks.set(block, inject(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => this.blocks.delete(block));
  }
  /** Called while a page is built, or a part of one that has a record of its own. */
  joinPage(): Element {
    const page: Element = inject(ElementRef).nativeElement;
    this.pages.add(page);
    inject(DestroyRef).onDestroy(() => this.pages.delete(page));
    return page;
  }

  private within(page: Element): Block[] {
    return [...this.blocks].flatMap(([block, place]) => (page.contains(place) ? block : []));
  }
  /** The rows of all forms on a page, its own before those of its parts. */
  rows(page: Element): Field<any>[] {
    const parts = [...this.pages].filter((other) => other !== page && page.contains(other)).flatMap((part) => this.within(part));
    const own = this.within(page).filter((block) => !parts.includes(block));
    return [...own, ...parts].flatMap(({ fields, item }) => (fields && item ? rowsOf([fields], item) : []));
  }
  /** What stands at some places of the screen: fields with their values by now, and the titles of lists. */
  changes(page: Element, places: Place[], others: { rows: Field<any>[]; titles: Partial<Record<string, string>> }): string[] {
    const blocks = this.within(page);
    const names = places.flatMap(({ called, owner, list, text }) => {
      const path = called.split('.');
      const field = path.at(-1)!;
      const isIt = ({ key, id, hidden }: Field<any>) => !hidden && (key === field || id === field);
      const drawn = blocks.flatMap(({ fields, item }) => (fields && item && keyOf(item) === keyOf(owner) ? rowsOf([fields], item) : []));
      const find = (test: typeof isIt) => drawn.find(test) ?? (list ? undefined : others.rows.find(test));
      const row = find(isIt) ?? find(({ key, hidden }) => !!text && !hidden && subject(key) === subject(field));
      if (row || !list) return this.texts.of(row ? [row] : [], text ? owner : {}, [row?.key ?? field], true);
      const title =
        blocks.find(({ rows }) => rows && keyOf(rows) === keyOf(list))?.title ?? path.map((name) => others.titles[name]).find(Boolean);
      return title ? this.texts.name({ key: '', label: title }) : [];
    });
    return [...new Set(names)];
  }
}

/** What several fields describe: a row shows them as one. */
const subject = (field: string) => field.replace(/_(code|name)$/, '');
/** Evaluates tables for a record. */
export function rowsOf(tables: Table[], values: object): Field<any>[] {
  const rows = tables.flatMap((table): (Field<any> | FreeFieldDefinition)[] => (typeof table === 'function' ? table(values) : table));
  return rows.map((row) => ('key' in row ? row : { key: row.field ?? row.name, label: row.description, named: true }));
}
