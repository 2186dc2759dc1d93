import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { IONIC } from '../core/ionic';
import { UtilService } from '../services/util.service';
import { ConvertDatetimePipe } from './convert-datetime.pipe';
import { DateFieldType, DateTimeInputResult } from './date-time-modal.component';
import { TimeInputRequest } from './duration';
import { TimeInputResult } from './duration-modal.component';
import { FieldCodeCheckComponent } from './field-code-check.component';
import { PickedItem, Picker, PickerComponent } from './picker.component';
import { RichTextEditorComponent } from './rich-text-editor.component';
import { isEmpty, isMarkup } from './values';

/** One row of a form: a value of the record with its label. */
export interface Field<T = any> {
  /** The record's field that is shown. */
  key: string;
  label: string;
  /** 'html' is only shown, and 'label' has no value at all. */
  kind?: 'text' | 'number' | 'area' | 'rich-text' | 'date' | 'date-time' | 'time' | 'duration' | 'select' | 'check' | 'html' | 'label';
  unit?: string;
  /** Numbers that may lie below zero: the decimal keypad of some phones has no minus. */
  signed?: boolean;
  /** Texts for which phones have a keyboard of their own. */
  inputmode?: 'tel' | 'email' | 'url';
  /** 'marked' shows REQUIRED but lets the record be saved. */
  required?: boolean | 'marked';
  readonly?: boolean;
  hidden?: (item: T) => boolean;
  /** Stands in place of a required value until it is picked, and in an empty text area. */
  placeholder?: string;
  /** Of a select. */
  options?: { id: unknown; label: string }[] | (() => { id: unknown; label: string }[]);
  /** Opens a picker: what is picked goes to `id`, its label to `key`. */
  pick?: () => Promise<PickedItem | undefined>;
  id?: string;
  /** Shows a cross that empties a picked value. */
  clearable?: boolean;
  /** Dates: nothing that lies behind. */
  laterThanNow?: boolean;
  /** Durations: what the proposal is counted from. */
  times?: (item: T) => Partial<TimeInputRequest>;
  /** New records: asks the server under this name whether the code is free. */
  unique?: string;
  /** What else a new value changes. */
  after?: (item: T) => void;
}

export interface FieldChange {
  fieldName: string;
  fieldValue: any;
}

const isMissing = (f: Field, item: any) => isEmpty(item[f.id ?? f.key]);
const isFixed = (f: Field) => !!f.readonly || f.kind === 'html' || f.kind === 'label';
/** No field that is shown, writable and required is empty. */
export const isComplete = (fields: Field[], item: any): boolean =>
  !fields.some((f) => f.required === true && !isFixed(f) && !f.hidden?.(item) && isMissing(f, item));

const dateTypes: Partial<Record<string, DateFieldType>> = { date: 'date', 'date-time': 'datetime', time: 'time' };
const patterns = { date: 'date_s', 'date-time': 'date_time_s', time: 'date_time_s' } as const;
const icons: Partial<Record<string, string>> = {
  date: 'calendar-outline',
  'date-time': 'calendar-outline',
  time: 'time-outline',
  duration: 'time-outline',
};

/** The rows of a record, to read or to edit. Values are written into the record itself. */
@Component({
  selector: 'app-form',
  imports: [IONIC, ConvertDatetimePipe, FieldCodeCheckComponent, RichTextEditorComponent],
  styles: `
    .field {
      flex: 1;
      min-width: 0;
      padding: 10px 0;
    }
    .label {
      display: block;
      font-size: 14px;
      line-height: 1.35;
      overflow-wrap: anywhere;
      color: var(--orb-quiet);
    }
    .label.orb-text-error {
      color: var(--orb-error);
    }
    .value {
      min-height: 24px;
      line-height: 1.5;
    }
    .markup {
      overflow: auto hidden;
    }
    ion-input,
    ion-textarea {
      --padding-start: 0;
      --padding-top: 0;
      --padding-bottom: 0;
      --highlight-height: 0;
      min-height: 24px;
    }
    ion-item:has(app-rich-text-editor) {
      z-index: 2;
      overflow: visible; /* its tools float over the rows beside it */
    }
    .typed:focus-within {
      --inner-box-shadow: inset 0 -2px 0 var(--ion-text-color);
    }
    ion-checkbox {
      --size: 22px;
      min-height: 63px;
    }
    ion-checkbox.checkbox-disabled::part(label) {
      opacity: 1;
    }
    ion-icon {
      color: var(--orb-quiet);
      font-size: 22px;
    }
  `,
  template: `
    @for (f of fields; track f.key; let i = $index) {
      @if (!f.hidden?.(item)) {
        @let locked = isLocked(f);
        @let missing = !locked && f.required && empty(f);
        <ion-item [button]="!locked && opens(f)" [detail]="false" [class.typed]="isTyped(f)" (click)="tap(f, $event)">
          @if (f.kind === 'check') {
            <ion-checkbox
              justify="space-between"
              [disabled]="locked"
              [checked]="!!item[f.key]"
              (ionChange)="put(f, $event.detail.checked ? 1 : 0)"
            >
              <span class="orb-wrap">{{ f.label | translate }}</span>
            </ion-checkbox>
          } @else {
            <div class="field">
              <span class="label" [class.orb-text-error]="missing || (f.unique && !locked && util.codeValid !== 1)">
                {{ f.label | translate }}
                @if (missing) {
                  · {{ 'REQUIRED' | translate }}
                }
              </span>
              @if (f.kind === 'html' && isMarkup(item[f.key])) {
                <div class="value markup" [innerHTML]="item[f.key]"></div>
              } @else if (locked || opens(f)) {
                <div class="value orb-wrap">
                  {{ pattern(f) ? (item[f.key] | convertDatetime: pattern(f)) : shown(f) }}
                  @if (missing && f.placeholder) {
                    <span class="orb-note">{{ f.placeholder | translate }}</span>
                  }
                </div>
              } @else if (f.kind === 'rich-text') {
                <app-rich-text-editor
                  role="group"
                  height="24px"
                  position="outset"
                  [attr.aria-label]="f.label | translate"
                  [defaultValue]="item[f.key] ?? ''"
                  [placeholder]="f.placeholder ? (f.placeholder | translate) + '...' : ''"
                  (contentChanged)="item[f.key] = $event.text"
                  (focusin)="before = item[f.key]"
                  (focusout)="leave(f)"
                />
              } @else if (f.kind === 'number') {
                <ion-input
                  type="number"
                  [aria-label]="f.label | translate"
                  [inputmode]="f.signed ? undefined : 'decimal'"
                  [enterkeyhint]="leadsOn(i) ? 'next' : 'done'"
                  [ngModel]="item[f.key]"
                  (ngModelChange)="type(f, $event)"
                  (keydown.enter)="goOn($event, i)"
                  (ionFocus)="before = item[f.key]"
                  (ionBlur)="leave(f, $event)"
                />
              } @else {
                <ion-textarea
                  [autoGrow]="true"
                  [rows]="1"
                  [attr.aria-label]="f.label | translate"
                  [inputmode]="f.inputmode"
                  [autocapitalize]="f.kind === 'area' ? 'sentences' : 'none'"
                  [enterkeyhint]="f.kind === 'area' ? 'enter' : leadsOn(i) ? 'next' : 'done'"
                  [placeholder]="f.placeholder ? (f.placeholder | translate) + '...' : ''"
                  [ngModel]="item[f.key]"
                  (ngModelChange)="type(f, $event)"
                  (keydown.enter)="f.kind !== 'area' && goOn($event, i)"
                  (ionFocus)="before = item[f.key]"
                  (ionBlur)="leave(f)"
                />
              }
              @if (f.unique && !locked) {
                <app-field-code-check />
              }
            </div>
          }
          @if (f.unit && isTyped(f)) {
            <span slot="end" class="orb-note">{{ f.unit }}</span>
          }
          @if (!locked && opens(f)) {
            @if (f.clearable && !empty(f)) {
              <ion-button slot="end" fill="clear" [attr.aria-label]="'CLEAR' | translate" (click)="clear(f, $event)">
                <ion-icon slot="icon-only" name="close" />
              </ion-button>
            }
            <ion-icon slot="end" [name]="icons[f.kind ?? ''] ?? 'chevron-forward-outline'" aria-hidden="true" />
          }
        </ion-item>
      }
    }
  `,
})
export class FormComponent {
  private dialogCtrl = inject(DialogService);
  util = inject(UtilService);
  @Input({ required: true }) fields!: Field[];
  @Input({ required: true }) item!: any;
  @Input() readonly = false;
  /** Once for each value that differs after an edit. */
  @Output() changed = new EventEmitter<FieldChange>();
  /** What the field held when the user began to type. */
  before: unknown;
  private asking = false;
  icons = icons;
  isMarkup = isMarkup;

  get valid(): boolean {
    return this.readonly || isComplete(this.fields, this.item);
  }
  empty(f: Field): boolean {
    return isMissing(f, this.item);
  }
  isLocked(f: Field): boolean {
    return this.readonly || isFixed(f);
  }
  /** The value is chosen in a dialog, not typed in place. */
  opens(f: Field): boolean {
    return !!f.pick || f.kind === 'select' || f.kind === 'duration' || !!dateTypes[f.kind ?? ''];
  }
  isTyped(f: Field): boolean {
    return !this.isLocked(f) && !f.pick && ['text', 'number', 'area'].includes(f.kind ?? 'text');
  }
  pattern(f: Field) {
    return patterns[f.kind as keyof typeof patterns];
  }
  shown(f: Field): string {
    const value = this.item[f.key];
    if (isEmpty(value) || f.kind === 'label') return '';
    if (f.kind === 'select') return this.options(f).find((option) => String(option.id) === String(value))?.label ?? String(value);
    return f.unit ? `${value} ${f.unit}` : String(value);
  }
  private options(f: Field) {
    return (typeof f.options === 'function' ? f.options() : f.options) ?? [];
  }

  /** The whole row takes the tap. */
  tap(f: Field, event: Event) {
    if (this.isTyped(f)) textIn(event.currentTarget as Element)?.focus();
    else if (this.opens(f) && !this.isLocked(f)) this.open(f);
  }
  /** Text is typed in the next row as well. */
  leadsOn(i: number): boolean {
    const next = this.fields.slice(i + 1).find((f) => !f.hidden?.(this.item));
    return !!next && this.isTyped(next);
  }
  /** "Next" or "done" on the phone's keyboard. */
  goOn(event: Event, i: number) {
    if ((event as KeyboardEvent).isComposing) return;
    event.preventDefault();
    const input = event.target as HTMLElement;
    if (this.leadsOn(i)) textIn(input.closest('ion-item')!.nextElementSibling!)?.focus();
    else input.blur();
  }
  type(f: Field, value: unknown) {
    if (f.kind === 'number') value = isEmpty(value) ? null : Number(value);
    else if (f.kind !== 'area') value = String(value ?? '').replace(/\s*\n\s*/g, ' '); // pasted: shown on several lines, but one text
    this.item[f.key] = value;
  }
  leave(f: Field, event?: Event) {
    const input = event && textIn(event.target as Element);
    if (input?.validity.badInput) input.value = ''; // "1-2" is no number and was not taken: it must not look as if it were
    this.report(f, this.before);
    this.before = this.item[f.key];
  }

  clear(f: Field, event: Event) {
    event.stopPropagation();
    this.put(f, f.id ? null : '', '');
  }
  async open(f: Field) {
    if (this.asking) return; // a second tap
    this.asking = true;
    const picked = await this.ask(f).finally(() => (this.asking = false));
    if (picked) this.put(f, picked.id, picked.label);
  }
  put(f: Field, value: unknown, label = value) {
    const before = this.item[f.id ?? f.key];
    this.item[f.key] = label;
    if (f.id) this.item[f.id] = value;
    this.report(f, before);
  }
  /** What the user chose, as it is stored; nothing when he backs out. */
  private async ask(f: Field): Promise<PickedItem | undefined> {
    if (f.pick) return f.pick();
    const current_value = this.item[f.key];
    const title = f.label;
    if (f.kind === 'select') {
      const picker: Picker = { title, size: Infinity, searchable: false, browse: async () => ({ data: { items: this.options(f) } }) };
      const option = await this.dialogCtrl.open<PickedItem>(PickerComponent, { picker });
      return option && !isEmpty(option.id) ? { id: option.id, label: option.id } : undefined;
    }
    if (f.kind === 'duration') {
      const { ModalTimeInputPage } = await import('./duration-modal.component');
      const data: TimeInputRequest = { field: f, title, current_value, ...f.times?.(this.item) };
      const result = await this.dialogCtrl.open<TimeInputResult>(ModalTimeInputPage, { data }, 'orb-timeInputModal');
      return result && { id: result.value, label: result.value };
    }
    const { ModalInputDateTimePage } = await import('./date-time-modal.component');
    const inputs = { field_type: dateTypes[f.kind!], field_description: title, current_value, laterThanNow: f.laterThanNow };
    const result = await this.dialogCtrl.open<DateTimeInputResult>(ModalInputDateTimePage, inputs, 'orb-datetimeInputModal');
    return result?.value ? { id: result.value, label: result.value } : undefined;
  }

  private report(f: Field, before: unknown) {
    const fieldName = f.id ?? f.key;
    const fieldValue = this.item[fieldName];
    if (fieldValue === before) return;
    if (f.unique) this.util.checkCodeValid(fieldValue, f.unique);
    f.after?.(this.item);
    this.changed.emit({ fieldName, fieldValue });
  }
}

const textIn = (row: Element) => row.querySelector<HTMLInputElement | HTMLTextAreaElement>('input, textarea');
