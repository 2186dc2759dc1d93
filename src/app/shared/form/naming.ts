import { DestroyRef, ElementRef, Injectable, TemplateRef, inject } from '@angular/core';
import type { FreeFieldDefinition } from '../../core/basic.service';
import type { RowContext } from '../list/row.directive';
import type { Place } from '../page/places';
import { keyOf } from '../rows';
import { Field, Fields, isComplete } from './field';
import { FormTexts } from './form-texts';

/** Rows of a form, or the customer's own fields. */
export type Table = Fields<any> | FreeFieldDefinition[];
/** A form, or a list: its title, and what draws a row. */
interface Block {
  fields?: Fields<any>;
  item?: object;
  title?: string;
  rows?: readonly object[];
  rowTemplate?: { template: TemplateRef<RowContext<any>> };
}
/** What others have changed, as the user reads it. */
export interface Told {
  texts: string[];
  /** That is all of it; else some only say where to look. */
  isWhole: boolean;
}
/** What names that which no block on the screen draws. */
interface Others {
  rows: Field<any>[];
  titles: Partial<Record<string, string>>;
}

/** Nobody reads more than these in a message, or than so many letters. */
export const MANY = 12;
const LONG = 600;

/** Calls what stands in a record as its page does: the forms and lists on the screen join by their place. */
@Injectable({ providedIn: 'root' })
export class Naming {
  private texts = inject(FormTexts);
  private blocks = new Map<Block, Element>();
  private pages = new Set<Element>();
  /** Rows of forms that have closed: what the user has read of a line on its own page is called as there. */
  private closed = new Map<string, Field<any>>();

  /** Called while a form or a list is built. */
  join(block: Block) {
    this.blocks.set(block, inject(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => {
      this.blocks.delete(block);
      const { fields, item } = block;
      for (const { key, label, named, kind, unit, badge, options } of fields && item ? rowsOf([fields], item) : [])
        this.closed.set(key, { key, label, named, kind, unit, badge, options });
    });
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
  /** No form there lacks anything. */
  areComplete(page: Element): boolean {
    return this.within(page).every(({ fields, item }) => !fields || !item || isComplete(fields, item));
  }
  /** Brings the first of these places into view that a form or a list on the page draws. */
  show(page: Element, places: Place[]) {
    const blocks = this.within(page);
    const rowOf = (place: Place) => {
      const form = blocks.find(({ fields, item }) => fields && item && keyOf(item) === keyOf(place.owner));
      const shown = form ? rowsOf([form.fields!], form.item!).filter(({ hidden }) => !hidden) : [];
      const block = form ?? blockOf(place, blocks);
      const isIt = (row: object) => keyOf(row) === keyOf(place.rows.at(-1));
      const at = form ? shown.indexOf(rowFor(place.called.split('.').at(-1)!, shown)!) : block?.rows?.findIndex(isIt);
      const near: Node | undefined = this.blocks.get(block!); // a template's rows stand beside it
      return (near instanceof Element ? near : near?.parentElement)?.querySelectorAll('.orb-row')[at!];
    };
    void bring(places.map(rowOf).find(Boolean));
  }
  /** Says which field is empty, if it is one that holds the user up, and brings it into view. */
  pointTo(field?: Field<any>, message = 'DIALOG.MANDATORY_FIELD_EMPTY'): string {
    if (!field) return message;
    const name = this.texts.name(field);
    const labels = document.querySelectorAll('.ion-page:not(.ion-page-hidden) app-form .orb-text-error');
    void bring([...labels].find(({ textContent }) => textContent.trim().startsWith(name))?.closest('.orb-row'));
    return `${this.texts.name({ key: '', label: message })}: ${name}`;
  }
  /** What has changed at some places of the screen: fields with their values by now, and rows with what they say. */
  changes(page: Element, places: Place[], others: Others): Told {
    const blocks = this.within(page);
    const ownersOf = (some: Place[]) => new Set(some.map(({ owner }) => owner));
    const whole = ownersOf(places.filter((place) => isRowItself(place) && drawerOf(place, blocks)));
    const moved = ownersOf(places.filter(({ called }) => /(^|\.)asset$/.test(called)));
    /** With the row that is new or gone, or with the asset that stands there now. */
    const isTold = (place: Place) =>
      place.rows.some((row) => whole.has(row) && !(isRowItself(place) && row === place.owner)) ||
      (moved.has(place.owner) && /\b(parent_)?location$/.test(place.called));
    const news = places.filter((place) => !isTold(place)).map((place) => this.change(place, blocks, others));
    const named = [...new Set(news.flatMap(({ texts }) => texts))];
    const texts = named.length ? named : [...new Set(places.flatMap((place) => (isRowItself(place) ? [] : place.text)))]; // better than nothing
    const isShort = texts.length <= MANY && texts.join().length <= LONG;
    const isWhole = named.length > 0 && isShort && news.every(({ isWhole }) => isWhole);
    return { texts: texts.length > MANY ? [...texts.slice(0, MANY), '…'] : texts, isWhole };
  }
  private change(place: Place, blocks: Block[], { rows, titles }: Others): Told {
    const { called, owner, list, text } = place;
    const path = called.split('.');
    const field = isRowItself(place) ? '' : path.at(-1)!;
    const drawn = blocks.flatMap(({ fields, item }) => (fields && item && keyOf(item) === keyOf(owner) ? rowsOf([fields], item) : []));
    const row = rowFor(field, drawn) ?? (list ? undefined : rowFor(field, rows));
    const told = (row?: Field<any>) =>
      row ? this.texts.of([{ ...row, text: text ? row.text : undefined }], text ? owner : {}, [row.key], true) : [];
    const isId = !row && /(^|_)id$/.test(field); // what it stands for is told
    if (!list || isId) return { texts: told(row), isWhole: isId || !!row };

    const block = blockOf(place, blocks);
    const title = block?.title ?? path.map((name) => titles[name]).find(Boolean);
    const name = (label: string) => this.texts.name({ key: '', label });
    const drawer = drawerOf(place, blocks);
    const says = (row: object) => (drawer ? this.says(drawer, row) : []);
    const all = says(owner);
    const others = isRowItself(place) ? [] : says({ ...owner, [field]: undefined });
    const isGone = isRowItself(place) && !text && all.length > 0;
    let news = isGone ? [name('DIALOG.DELETED')] : [...all.filter((said) => !others.includes(said)), ...told(row)];
    if (!news.length) news = told(this.closed.get(field) ?? rows.find(({ key }) => key === field));
    const line = [...new Set([...all.slice(0, 1), ...news])].join(', ');
    return { texts: [[title && name(title), line].filter(Boolean).join(': ')].filter(Boolean), isWhole: news.length > 0 };
  }
  /** What a row says on the screen, text by text. */
  private says({ fields, rowTemplate }: Block, row: object): string[] {
    if (rowTemplate) return textsOf(rowTemplate.template, row);
    const shown = rowsOf([fields!], row);
    const keys = shown.map(({ key }) => key);
    return this.texts.of(shown, row, keys, true);
  }
}

/** As soon as no dialog lies above it. It takes the focus: else that returns to the button when a message closes, and the page follows. */
async function bring(row?: Element | null) {
  if (!(row instanceof HTMLElement)) return;
  const dialog = [...document.querySelectorAll('ion-modal')].at(-1);
  if (!dialog?.contains(row)) await dialog?.onDidDismiss();
  row.tabIndex = -1;
  row.focus({ preventScroll: true });
  row.scrollIntoView({ block: 'center' });
}
/** The place of a row itself: it is new, or gone. */
const isRowItself = ({ at, owner }: Place) => at.endsWith(`/${keyOf(owner)}`);
/** The list in which it stands. */
const blockOf = ({ list }: Place, blocks: Block[]) => blocks.find(({ rows }) => list && rows && keyOf(rows) === keyOf(list));
/** What draws its rows: a template, or a form for each. */
function drawerOf(place: Place, blocks: Block[]): Block | undefined {
  const block = blockOf(place, blocks);
  if (block?.rowTemplate || !place.list) return block;
  const keys = new Set((place.list as object[]).map(keyOf));
  return blocks.find(({ fields, item }) => fields && item && keys.has(keyOf(item)));
}
/** Labels stand with their values. */
function textsOf(template: TemplateRef<RowContext<any>>, row: object): string[] {
  const view = template.createEmbeddedView({ $implicit: row });
  view.detectChanges();
  const place = document.createElement('div');
  place.append(...view.rootNodes);
  const nodes = document.createTreeWalker(place, NodeFilter.SHOW_TEXT);
  const texts: string[] = [];
  while (nodes.nextNode()) {
    const text = nodes.currentNode.textContent!.trim();
    if (text) texts.push(texts.at(-1)?.endsWith(':') ? `${texts.pop()} ${text}` : text);
  }
  view.destroy();
  return texts;
}
/** The row of a form that shows a field, or what it describes: that may have an id, a code and a name. */
function rowFor(field: string, rows: Field<any>[]): Field<any> | undefined {
  const subject = (name: string) => name.replace(/_(id|code|name)$/, '');
  const shown = rows.filter(({ hidden }) => !hidden);
  const isIt = ({ key, id }: Field<any>) => key === field || id === field;
  const isAbout = ({ key, id }: Field<any>) => [key, id].some((name) => !!name && subject(name) === subject(field));
  return shown.find(isIt) ?? shown.find(isAbout) ?? rows.find(isIt);
}
/** Evaluates tables for a record. */
export function rowsOf(tables: Table[], values: object): Field<any>[] {
  const rows = tables.flatMap((table): (Field<any> | FreeFieldDefinition)[] => (typeof table === 'function' ? table(values) : table));
  return rows.map((row) => ('key' in row ? row : { key: row.field ?? row.name, label: row.description, named: true }));
}
