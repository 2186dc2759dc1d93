import { Injectable, inject } from '@angular/core';
import type { FreeFieldDefinition } from '../../core/basic.service';
import type { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { Api, url } from '../../services/api';
import type { Field } from '../form/field';
import type { LifeCycleService } from './document.service';

export interface LfConfigButton {
  name: string;
  status: number | string;
}
export interface LfConfigField extends LfConfigButton {
  /** Null: it stands in the document's head. */
  tab_id: Id | null;
  translation_key: string;
  type: string;
  required: number | string;
  readonly: number | string;
  field_order?: number;
  tab_status?: number | string;
}
export interface LfConfigTab extends LfConfigButton {
  id: Id;
  description: string;
}
/** A field whose label is the customer's. */
export type Unnamed<T> = Omit<Field<T>, 'label'>;

interface Lists {
  buttons: LfConfigButton[];
  fields: LfConfigField[];
  tabs: LfConfigTab[];
}

/** How the customer has laid out one page. What he has not named is shown, optional and can be edited. */
export class PageConfiguration implements Lists {
  buttons!: LfConfigButton[];
  fields!: LfConfigField[];
  tabs!: LfConfigTab[];

  constructor(lists: Lists) {
    Object.assign(this, lists);
  }

  buttonDisplayed(name?: string): boolean {
    return isShown(find(this.buttons, name));
  }
  getButtonStatus(name?: string): number {
    return statusOf(name, find(this.buttons, name));
  }

  getFieldTranslation(name: string, tab: Id | null = null): string {
    return this.field(name, tab)?.translation_key ?? name;
  }
  getFieldType(name: string, tab: Id | null = null): string {
    return this.field(name, tab)?.type ?? 'text';
  }
  fieldDisplayed(name: string, tab: Id | null = null): boolean {
    return Number(this.field(name, tab)?.status ?? 1) === 1;
  }
  fieldRequired(name: string, tab: Id | null = null): boolean {
    return Number(this.field(name, tab)?.required) === 1;
  }
  fieldReadonly(name: string, tab: Id | null = null): boolean {
    return Number(this.field(name, tab)?.readonly) === 1;
  }
  getFieldStatus(name: string, tab: Id | null = null): number {
    return statusOf(name, this.field(name, tab));
  }

  tabDisplayed(name?: string): boolean {
    return isShown(find(this.tabs, name));
  }
  getTabTranslation(name: string): string {
    return find(this.tabs, name)?.description ?? name;
  }
  getTabStatus(name?: string): number {
    return statusOf(name, find(this.tabs, name));
  }
  getTabId(name?: string): number {
    return Number(find(this.tabs, name)?.id ?? -1);
  }

  /**
   * A page's fields as the customer wants them. What he requires holds back saving, unless a field is to be 'marked' only; where
   * something is picked, the button of that name tells whether it shows, and it is never locked.
   */
  layOut<T>(fields: Unnamed<T>[]): Field<T>[] {
    return fields.map((field) => {
      const name = field.id ?? field.key;
      return {
        ...field,
        label: this.getFieldTranslation(name),
        named: true,
        hidden: !(field.pick ? this.buttonDisplayed(name) : this.fieldDisplayed(name)),
        required: this.fieldRequired(name) && (field.required ?? true),
        readonly: !field.pick && this.fieldReadonly(name),
      };
    });
  }

  /** The fields that the customer has added, on whatever tab; `part` stands in their names. */
  freeFields(part: string): FreeFieldDefinition[] {
    return this.fields
      .filter(({ name, status }) => name.includes(part) && Number(status) !== 0)
      .map(({ translation_key: description, name, status, type, readonly, required }) => {
        return { name, description, status, type, readonly, required };
      });
  }

  private field(name: string, tab: Id | null) {
    return find(
      this.fields.filter(({ tab_id }) => (tab_id || null) === tab),
      name,
    );
  }
}
const find = <Entry extends LfConfigButton>(entries: Entry[], name?: string) =>
  name ? entries.find((entry) => entry.name === name) : undefined;
const isShown = (entry?: LfConfigButton) => Number(entry?.status ?? 1) > 0;
const statusOf = (name?: string, entry?: LfConfigButton) => (name ? Number(entry?.status ?? -1) : 0);

@Injectable({ providedIn: 'root' })
export class LfConfigService {
  private api = inject(Api);

  /** A list that the server refuses names nothing: the page goes on without it. */
  async read(page_id: number): Promise<PageConfiguration> {
    const query = { p: 1, itemsPerPage: 10, dir: 'ASC', page_id };
    const refused = (e: HttpErrorInfo) => {
      if (e.noAnswer) throw e;
      return { data: { items: [] } };
    };
    const list = async (kind: keyof Lists) =>
      (await this.api.get(url`life_cycle/configurations/${page_id}/${kind}`, query).catch(refused)).data.items;
    const [buttons, fields, tabs] = await Promise.all([list('buttons'), list('fields'), list('tabs')]);
    return new PageConfiguration({ buttons, fields, tabs });
  }
  /** A document with the layout of its page, if that isn't `known`. */
  async readWith<Opened extends object>(document: Promise<Opened>, { page_id }: LifeCycleService, known?: PageConfiguration) {
    const [opened, layout] = await Promise.all([document, known ?? this.read(page_id)]);
    return { ...opened, layout };
  }
  patch(page_id: number, kind: keyof Lists, body: object) {
    return this.api.patch(url`life_cycle/configurations/${page_id}/${kind}`, body);
  }
}
