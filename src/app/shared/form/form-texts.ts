import { Injectable, inject } from '@angular/core';
import { asText } from '../../core/same';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { StatusCatalog } from '../../services/records/status';
import { isEmpty, isMarkup } from '../values';
import type { Field } from './field';

type Values = Record<string, any>;
/** Of a record whose code and name are stored apart. */
const codeOf = (name: string) => (name.endsWith('_name') ? name.replace(/name$/, 'code') : '');

/** What stands in the rows of a form, as the user reads it. */
@Injectable({ providedIn: 'root' })
export class FormTexts {
  private translate = inject(TranslationService);
  private userService = inject(UserService);

  name(f: Field<any>): string {
    return f.named ? f.label : this.translate.instant(f.label);
  }
  shown(f: Field<any>, values: Values): string {
    const value = f.text ?? (f.kind === 'number' ? asText(values[f.key]) : values[f.key]);
    if (isEmpty(value) || f.kind === 'label') return '';
    if (f.badge) return `${value}. ${this.translate.instant(StatusCatalog[f.badge]?.[value]?.name ?? '')}`;
    if (f.kind === 'select' || f.kind === 'choice')
      return this.translate.name(f.options?.find((option) => String(option.id) === String(value))?.label ?? String(value));
    return f.unit ? `${value} ${f.unit}` : this.userService.display(value);
  }

  /**
   * The fields of a record that are `told` outside its form, each with its label. Those without a row show what was typed. Empty
   * ones are left out, unless it is news that they are.
   */
  of(rows: Field<any>[], values: Values, told = Object.keys(values), tellsEmpty = false): string[] {
    const known = rows.filter(({ key, id }) => told.includes(key) || (!!id && told.includes(id)));
    const lines = known.map((row) => ({ name: this.name(row), text: this.plain(row, values), isNews: tellsEmpty && !row.hidden }));
    const hasRow = (field: string) => rows.some(({ key, id }) => [key, id, codeOf(key)].includes(field));
    const others = told.filter((field) => !hasRow(field) && !field.endsWith('_id') && ['string', 'number'].includes(typeof values[field]));
    return [
      ...lines.filter(({ text, isNews }) => text || isNews).map(({ name, text }) => `${name}: ${text || '–'}`),
      ...others.map((field) => String(values[field])).filter(Boolean),
    ];
  }
  private plain(row: Field<any>, values: Values): string {
    const { key, id = '' } = row;
    const kind = id.replace(/_id$/, '');
    const label = values[key] ?? values[`${kind}_label`] ?? values[`${kind}_name`];
    const name = id && values[codeOf(key)] ? `${values[codeOf(key)]} ${label ?? ''}`.trim() : label;
    const text = row.kind === 'check' ? this.translate.instant(name ? 'YES' : 'NO') : this.shown(row, { [row.key]: name });
    if (!isMarkup(text)) return text;
    const apart = text.replace(/<(br|\/(p|li|div|h\d))\b/g, ' $&');
    return new DOMParser().parseFromString(apart, 'text/html').body.textContent.trim();
  }
}
