import { DestroyRef, ElementRef, Injectable, inject } from '@angular/core';
import type { FreeFieldDefinition } from '../../core/basic.service';
import { Places, placesOf } from '../page/places';
import type { Field, Fields } from './form.component';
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
  changes(page: Element, screen: object, places: string[], others: { rows: Field<any>[]; values: object; titles: object }): string[] {
    const live = placesOf(screen);
    const blocks = this.within(page);
    const names = places.flatMap((place) => {
      const field = place.slice(place.lastIndexOf('/') + 1);
      const isIt = ({ key, id, hidden }: Field<any>) => !hidden && (key === field || id === field);
      const owner = live.get(place)?.owner;
      const row = blocks.flatMap(({ fields, item }) => (fields && item && item === owner ? rowsOf([fields], item) : [])).find(isIt);
      if (row) return this.texts.of([row], owner!, [field], true);
      const list = listAround(place, live);
      if (!list) return this.texts.of(others.rows.filter(isIt).slice(0, 1), others.values, [field], true);
      const title = blocks.find(({ rows }) => rows && rows === live.get(list)!.owner)?.title;
      const label = title ?? Object.entries(others.titles).find(([name]) => list.split('/').includes(name))?.[1];
      return label ? this.texts.name({ key: '', label }) : [];
    });
    return [...new Set(names)];
  }
}

/** Evaluates tables for a record. */
export function rowsOf(tables: Table[], values: object): Field<any>[] {
  const rows = tables.flatMap((table): (Field<any> | FreeFieldDefinition)[] => (typeof table === 'function' ? table(values) : table));
  return rows.map((row) => ('key' in row ? row : { key: row.field ?? row.name, label: row.description, named: true }));
}
/** Where the list lies in which something stands. */
function listAround(place: string, live: Places): string | undefined {
  const end = place.lastIndexOf('/', place.length - 2);
  const above = place.slice(0, end + 1);
  return end < 0 || Array.isArray(live.get(above)?.owner) ? above : listAround(above, live);
}
