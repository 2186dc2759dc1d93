import { Injectable, inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { StatusCatalog } from '../../services/records/status';
import { isEmpty, isMarkup } from '../values';
import type { Field } from './field';
import { writtenNumber } from '../../core/number';

type Values = Record<string, any>;

/** What stands in the rows of a form, as the user reads it. */
@Injectable({ providedIn: 'root' })
export class FormTexts {
  private translate = inject(TranslationService);
  private userService = inject(UserService);

  name(f: Pick<Field<any>, 'label' | 'named'>): string {
    return f.named ? f.label : this.translate.instant(f.label);
  }
  /** Says which field is empty or wrong, if it is one that holds the user up, and brings it into view. */
  pointTo(field?: Field<any>, message = 'DIALOG.MANDATORY_FIELD_EMPTY'): string {
    if (!field) return message;
    const name = this.name(field);
    const labels = document.querySelectorAll('.ion-page:not(.ion-page-hidden) app-form .orb-text-error');
    const label = [...labels].find(({ textContent }) => textContent.trim().startsWith(name));
    const row = label?.closest<HTMLElement>('.orb-row');
    if (row) {
      row.tabIndex = -1;
      row.focus({ preventScroll: true }); // it gets the focus back when the message closes
      row.scrollIntoView({ block: 'center' });
    }
    return `${this.translate.instant(message)}: ${name}`;
  }
  shown(f: Field<any>, values: Values): string {
    const stored = values[f.key];
    const isNumber = f.kind === 'number' || typeof stored === 'number';
    const value = f.text ?? (isNumber ? writtenNumber(stored) : stored);
    if (isEmpty(value) || f.kind === 'label') return '';
    if (f.badge) return `${value}. ${this.translate.instant(StatusCatalog[f.badge]?.[value]?.name ?? '')}`;
    if (f.kind === 'select' || f.kind === 'choice')
      return this.translate.name(f.options?.find((option) => String(option.id) === String(value))?.label ?? String(value));
    return f.unit ? `${value} ${this.translate.name(f.unit)}` : this.userService.display(value);
  }

  /** Some fields of a record, each with its label. Those without a row show what was typed. */
  of(rows: Field<any>[], values: Values, told = Object.keys(values)): string[] {
    const isRowOf = (field: string) => (row: Field<any>) => row.key === field || row.id === field;
    const known = rows.filter((row) => !row.hidden && told.some((field) => isRowOf(field)(row)));
    const isTyped = (field: string) => !field.endsWith('_id') && ['string', 'number'].includes(typeof values[field]);
    const others = told.filter((field) => isTyped(field) && !rows.some(isRowOf(field)));
    return [
      ...known.map((row) => `${this.name(row)}: ${this.plain(row, values) || '–'}`),
      ...others.map((field) => String(values[field])).filter(Boolean),
    ];
  }
  private plain(row: Field<any>, values: Values): string {
    const text = row.kind === 'check' ? this.translate.instant(values[row.key] ? 'YES' : 'NO') : this.shown(row, values);
    if (!isMarkup(text)) return text;
    const apart = text.replace(/<(br|\/(p|li|div|h\d))\b/g, ' $&');
    return new DOMParser().parseFromString(apart, 'text/html').body.textContent.trim();
  }
}
