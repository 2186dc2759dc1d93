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

  tabDisplayed(name: string): boolean {
    return isShown(find(this.tabs, name));
  }
  getTabTranslation(name: string): string {
    return find(this.tabs, name)?.description ?? name;
  }
  /** Whether the customer himself has switched it on. */
  isTabOn(name: string): boolean {
    return isOn(find(this.tabs, name)?.status);
  }

  /**
   * A page's fields as the customer wants them. What he requires holds back saving, unless a field is to be 'marked' only; where
   * something is picked, the button of that name tells whether it shows, and it is never locked.
   */
  layOut<T>(fields: Unnamed<T>[]): Field<T>[] {
    const head = this.fields.filter(({ tab_id }) => !tab_id);
    return fields.map((field) => {
      const name = field.id ?? field.key;
      const configured = find(head, name);
      return {
        ...field,
        label: configured?.translation_key ?? name,
        named: true,
        hidden: !(field.pick ? isShown(find(this.buttons, name)) : isOn(configured?.status ?? 1)),
        required: isOn(configured?.required) && (field.required ?? true),
        readonly: !field.pick && isOn(configured?.readonly),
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
}
const find = <Entry extends LfConfigButton>(entries: Entry[], name: string) => entries.find((entry) => entry.name === name);
const isShown = (entry?: LfConfigButton) => Number(entry?.status ?? 1) > 0;
/** The server writes 1 as a number or as a text. */
export const isOn = (value: unknown) => Number(value) === 1;

@Injectable({ providedIn: 'root' })
export class LfConfigService {
  private api = inject(Api);

  /** Where the server refuses a list, nothing is laid out: the page goes on without it. */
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
