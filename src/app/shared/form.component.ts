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
import { isEmpty } from './values';

/** One row of a form: a value of the record with its label. */
export interface Field<T = any> {
  /** The record's field that is shown. */
  key: string;
  label: string;
  kind?: 'text' | 'number' | 'area' | 'date' | 'date-time' | 'time' | 'duration' | 'select' | 'check' | 'html';
  unit?: string;
  /** 'marked' shows REQUIRED but lets the record be saved. */
  required?: boolean | 'marked';
  readonly?: boolean;
  hidden?: (item: T) => boolean;
  /** Stands in place of a required value until it is picked. */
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
/** No field that is shown, writable and required is empty. */
export const isComplete = (fields: Field[], item: any): boolean =>
  !fields.some((f) => f.required === true && !f.readonly && !f.hidden?.(item) && isMissing(f, item));

const dateTypes: Partial<Record<string, DateFieldType>> = { date: 'date', 'date-time': 'datetime', time: 'time' };
const patterns = { date: 'date_s', 'date-time': 'date_time_s', time: 'time_H_m' } as const;
const icons: Partial<Record<string, string>> = {
  date: 'calendar-outline',
  'date-time': 'calendar-outline',
  time: 'time-outline',
  duration: 'time-outline',
};

/** The rows of a record, to read or to edit. Values are written into the record itself. */
@Component({
  selector: 'app-form',
  imports: [IONIC, ConvertDatetimePipe, FieldCodeCheckComponent],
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
      color: var(--orb-quiet);
    }
    .label.orb-text-error {
      color: var(--orb-error);
    }
    .value {
      min-height: 24px;
      line-height: 1.5;
    }
    ion-input,
    ion-textarea {
      --padding-start: 0;
      --padding-top: 0;
      --padding-bottom: 0;
      --highlight-height: 0;
      min-height: 32px;
    }
    ion-textarea {
      margin-top: 2px;
    }
    ion-icon {
      color: var(--orb-quiet);
      font-size: 22px;
    }
  `,
  template: `
    @for (f of fields; track f.key) {
      @if (!f.hidden?.(item)) {
        @let locked = readonly || f.readonly;
        @let missing = !locked && f.required && empty(f);
        <ion-item [button]="!locked && opens(f)" [detail]="false" (click)="!locked && open(f)">
          @if (f.kind === 'check') {
            <ion-checkbox
              justify="space-between"
              [disabled]="locked"
              [checked]="!!item[f.key]"
              (ionChange)="tick(f, $event.detail.checked)"
            >
              <span class="orb-wrap">{{ f.label | translate }}</span>
            </ion-checkbox>
          } @else {
            <div class="field">
              <span class="label" [class.orb-text-error]="missing">
                {{ f.label | translate }}
                @if (missing) {
                  · {{ 'REQUIRED' | translate }}
                }
              </span>
              @if (locked || opens(f)) {
                @switch (f.kind) {
                  @case ('html') {
                    <div class="value orb-wrap" [innerHTML]="item[f.key]"></div>
                  }
                  @case ('select') {
                    <div class="value orb-wrap">{{ optionLabel(f) | translate }}</div>
                  }
                  @default {
                    <div class="value orb-wrap">
                      {{ pattern(f) ? (item[f.key] | convertDatetime: pattern(f)) : item[f.key] }} {{ shownUnit(f) }}
                      @if (missing && f.placeholder) {
                        <span class="orb-note">{{ f.placeholder | translate }}</span>
                      }
                    </div>
                  }
                }
              } @else if (f.kind === 'area') {
                <ion-textarea
                  [autoGrow]="true"
                  [attr.aria-label]="f.label | translate"
                  [(ngModel)]="item[f.key]"
                  (ionFocus)="before = item[f.key]"
                  (ionBlur)="report(f)"
                />
              } @else {
                <ion-input
                  [aria-label]="f.label | translate"
                  [type]="f.kind === 'number' ? 'number' : 'text'"
                  [inputmode]="f.kind === 'number' ? 'decimal' : 'text'"
                  enterkeyhint="next"
                  [ngModel]="item[f.key]"
                  (ngModelChange)="type(f, $event)"
                  (ionFocus)="before = item[f.key]"
                  (ionBlur)="report(f)"
                >
                  @if (f.unit) {
                    <span slot="end" class="orb-note">{{ f.unit }}</span>
                  }
                </ion-input>
              }
            </div>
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
        @if (f.unique && !locked) {
          <app-field-code-check />
        }
      }
    }
  `,
})
export class FormComponent {
  private dialogCtrl = inject(DialogService);
  private util = inject(UtilService);
  @Input({ required: true }) fields!: Field[];
  @Input({ required: true }) item!: any;
  @Input() readonly = false;
  /** Once for each value that differs after an edit. */
  @Output() changed = new EventEmitter<FieldChange>();
  before: unknown;
  icons = icons;

  get valid(): boolean {
    return isComplete(this.fields, this.item);
  }
  empty(f: Field): boolean {
    return isMissing(f, this.item);
  }
  /** The value is chosen in a dialog, not typed in place. */
  opens(f: Field): boolean {
    return !!f.pick || f.kind === 'select' || f.kind === 'duration' || !!dateTypes[f.kind ?? ''];
  }
  pattern(f: Field) {
    return patterns[f.kind as keyof typeof patterns];
  }
  shownUnit(f: Field): string {
    return f.unit && !this.empty(f) ? f.unit : '';
  }
  optionLabel(f: Field): string {
    const value = this.item[f.key];
    return this.options(f).find((option) => String(option.id) === String(value))?.label ?? String(value ?? '');
  }
  private options(f: Field) {
    return (typeof f.options === 'function' ? f.options() : f.options) ?? [];
  }

  type(f: Field, value: unknown) {
    this.item[f.key] = f.kind !== 'number' ? value : isEmpty(value) ? null : Number(value);
  }
  tick(f: Field, ticked: boolean) {
    this.before = this.item[f.key];
    this.item[f.key] = ticked ? 1 : 0;
    this.report(f);
  }
  clear(f: Field, event: Event) {
    event.stopPropagation();
    this.take(f, { id: null, label: '' });
  }

  async open(f: Field) {
    if (!this.opens(f)) return;
    const picked = await this.ask(f);
    if (picked) this.take(f, picked);
  }
  private take(f: Field, { id, label }: PickedItem) {
    this.before = this.item[f.id ?? f.key];
    this.item[f.key] = label;
    if (f.id) this.item[f.id] = id;
    this.report(f);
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

  report(f: Field) {
    const name = f.id ?? f.key;
    if (this.item[name] === this.before) return;
    this.before = this.item[name];
    if (f.unique) this.util.checkCodeValid(this.item[f.key], f.unique);
    f.after?.(this.item);
    this.changed.emit({ fieldName: name, fieldValue: this.item[name] });
  }
}
