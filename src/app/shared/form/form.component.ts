import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import { TranslationService } from '../../core/translation.service';
import { BarcodeScannerService } from '../../services/device/scanner';
import { UtilService } from '../../services/util.service';
import { BadgeStatusComponent } from '../display/badge-status.component';
import { ConvertDatetimePipe } from '../display/convert-datetime.pipe';
import { TextComponent } from '../display/text.component';
import { DateFieldType, DateTimeInputResult } from '../inputs/date-time-modal.component';
import { TimeInputRequest } from '../inputs/duration';
import { TimeInputResult } from '../inputs/duration-modal.component';
import { chooseTogether } from '../page/record-copy';
import { PickedItem, Picker, PickerComponent } from '../pickers/picker.component';
import { isBlank, isEmpty, isMarkup } from '../values';
import { FieldCodeCheckComponent } from './field-code-check.component';
import { FormTexts } from './form-texts';
import { Naming } from './naming';
import { isReadable, keepUnreadable, numberRequest, unreadableIn } from './number';
import { NumberInputComponent } from './number-input.component';
import { RichTextEditorComponent } from './rich-text-editor.component';

/** One row of a form: a value of the record with its label. */
export interface Field<T> {
  /** The record's field that is shown. */
  key: keyof T & string;
  label: string;
  /** The label is the customer's own wording, not a key. */
  named?: boolean;
  /** The few options of a 'choice' stand in the row itself; 'html' is only shown, and 'label' has no value at all. */
  kind?:
    | 'text'
    | 'number'
    | 'area'
    | 'rich-text'
    | 'date'
    | 'date-time'
    | 'time'
    | 'duration'
    | 'select'
    | 'choice'
    | 'check'
    | 'html'
    | 'label';
  unit?: string;
  /** Numbers that may lie below zero: the decimal keypad of some phones has no minus. */
  signed?: boolean;
  /** Numbers that count something: levels, periods. */
  whole?: boolean;
  /** Numbers beyond these are shown as wrong and can't be saved. */
  min?: number;
  max?: number;
  /** Texts for which phones have a keyboard of their own. */
  inputmode?: 'tel' | 'email' | 'url';
  /** 'marked' shows REQUIRED but lets the record be saved. */
  required?: boolean | 'marked';
  readonly?: boolean;
  hidden?: boolean;
  /** Stands in place of a required value until it is picked, and where something is typed. */
  placeholder?: string;
  /** Of a select or choice; labels are finished texts, or keys that begin with an area: "WO_P.PRIORITY". */
  options?: { id: unknown; label: string }[];
  /** Opens a picker: what is picked goes to `id`, its label to `key`. */
  pick?: () => Promise<PickedItem | undefined>;
  id?: keyof T & string;
  /** Shows a cross that empties a picked value. */
  clearable?: boolean;
  /** Shows the scanner beside the row: what the user is asked to scan. */
  scan?: string;
  /** What a scanned code stands for, where it isn't the value itself. */
  find?: (code: string) => Promise<PickedItem | undefined>;
  /** Dates: nothing that lies behind. */
  laterThanNow?: boolean;
  /** Durations: the proposal is counted from the one to the other, or until now. */
  between?: [from: string | null | undefined, to?: string | null];
  /** New records: asks the server whether this code is free, under the name that it has there: most often the field's. */
  unique?: string;
  /** What else a new value changes. */
  after?(item: T): void;
  // Rows that are only read:
  /** Shown in place of the value. */
  text?: string;
  /** A tap leads there; */
  link?: Id[];
  /** or calls this number. */
  phone?: string | null;
  /** The value is a status of this table. */
  badge?: string;
}
/** A table of fields, or one for each state of the record: then conditions are plain ones. */
export type Fields<T> = Field<T>[] | ((item: T) => Field<T>[]);

export interface FieldChange {
  fieldName: string;
  fieldValue: any;
  /** All that the edit has changed, label and dependents too. */
  fields: string[];
  typed: boolean;
}

/** For so long a tap waits for the file of its dialog. */
const PATIENCE = 5000;

const valueOf = (f: Field<any>, item: any) => item[f.id ?? f.key];
const isFixed = (f: Field<any>) => !!f.readonly || f.kind === 'html' || f.kind === 'label';
const isBeyond = (f: Field<any>, item: any) => {
  const value = valueOf(f, item);
  return f.kind === 'number' && !isEmpty(value) && (Number(value) < (f.min ?? -Infinity) || Number(value) > (f.max ?? Infinity));
};
const tableOf = <T>(fields: Fields<T>, item: T): Field<T>[] => (typeof fields === 'function' ? fields(item) : fields);
/** No field that is shown and writable is required and empty, or beyond its limits, and whatever was typed for a number is one. */
export const isComplete = <T extends object>(fields: Fields<T>, item: T): boolean =>
  isReadable(item) &&
  !tableOf(fields, item).some((f) => !f.hidden && !isFixed(f) && ((f.required === true && isBlank(valueOf(f, item))) || isBeyond(f, item)));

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
  imports: [
    IONIC,
    IonRadio,
    IonRadioGroup,
    BadgeStatusComponent,
    ConvertDatetimePipe,
    FieldCodeCheckComponent,
    NumberInputComponent,
    RichTextEditorComponent,
    TextComponent,
  ],
  styles: `
    .field {
      flex: 1;
      min-width: 0;
      padding: 10px 0;
    }
    .label {
      display: block;
      font-size: var(--orb-note);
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
    app-number-input,
    ion-textarea,
    app-rich-text-editor {
      margin-top: var(--orb-1);
    }
    .orb-row:has(app-rich-text-editor) {
      position: relative;
      z-index: 2;
    }
    ion-item:has(app-rich-text-editor) {
      overflow: visible; /* its tools float over the rows beside it */
    }
    .unit {
      align-self: end;
      padding-bottom: 22px;
    }
    ion-checkbox {
      --size: 22px;
      min-height: 63px;
    }
    ion-radio-group {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--orb-5);
    }
    ion-radio {
      width: auto;
      min-height: 44px;
    }
    ion-checkbox.checkbox-disabled::part(label) {
      opacity: 1;
    }
    ion-icon {
      color: var(--orb-quiet);
    }
  `,
  template: `
    @for (f of rows; track f.key; let i = $index) {
      @if (!f.hidden) {
        @let locked = isLocked(f);
        @let missing = !locked && f.required && empty(f);
        @let beyond = !locked && isBeyond(f, item);
        @let unreadable = unreadableIn(item)[f.key];
        <div class="orb-row">
          <ion-item [button]="locked ? !!(f.link || f.phone) : opens(f)" [detail]="locked && !!f.link" (click)="tap(f, $event)">
            @if (f.kind === 'check') {
              <ion-checkbox
                justify="space-between"
                [disabled]="locked"
                [checked]="values[f.key] === 1"
                (ionChange)="put(f, $event.detail.checked ? 1 : 0)"
              >
                <span class="orb-wrap">{{ name(f) }}</span>
              </ion-checkbox>
            } @else {
              <div class="field">
                <span class="label" [class.orb-text-error]="missing || beyond || unreadable || (f.unique && !locked && util.codeValid > 1)">
                  {{ name(f) }}
                  @if (unreadable) {
                    · {{ numberRequest(unreadable, f.whole) | translate }}
                  } @else if (missing) {
                    · {{ 'REQUIRED' | translate }}
                  } @else if (beyond) {
                    · {{ f.min }} … {{ f.max }}
                  }
                </span>
                @if (locked && f.badge) {
                  <app-badge-status class="value" [type]="f.badge" [status]="values[f.key]" />
                } @else if (locked && isLong(f)) {
                  <app-text class="value" [text]="shown(f) || '–'" />
                } @else if (locked || opens(f)) {
                  @let value = pattern(f) ? (values[f.key] | convertDatetime: pattern(f)) : shown(f);
                  <div class="value orb-wrap">
                    {{ value || (locked && f.kind !== 'label' ? '–' : '') }}
                    @if (missing && f.placeholder) {
                      <span class="orb-note">{{ f.placeholder | translate }}</span>
                    }
                  </div>
                } @else if (f.kind === 'choice') {
                  <ion-radio-group [attr.aria-label]="name(f)" [value]="values[f.key]" (ionChange)="put(f, $event.detail.value)">
                    @for (option of f.options; track option.id) {
                      <ion-radio justify="start" labelPlacement="end" [value]="option.id">{{ translate.name(option.label) }}</ion-radio>
                    }
                  </ion-radio-group>
                } @else if (f.kind === 'rich-text') {
                  <app-rich-text-editor
                    role="group"
                    height="24px"
                    position="outset"
                    [attr.aria-label]="name(f)"
                    [defaultValue]="values[f.key] ?? ''"
                    [placeholder]="f.placeholder ? (f.placeholder | translate) + '...' : ''"
                    (contentChanged)="write(f, $event)"
                    (focusin)="enter()"
                    (focusout)="leave(f)"
                  />
                } @else if (f.kind === 'number') {
                  <app-number-input
                    [field]="f"
                    [item]="values"
                    [name]="name(f)"
                    [leadsOn]="leadsOn(i)"
                    (keydown.enter)="goOn($event, i)"
                    (entered)="enter()"
                    (typed)="isEdited = true"
                    (left)="leave(f)"
                    (meant)="put(f, $event)"
                  />
                } @else {
                  <ion-textarea
                    [autoGrow]="true"
                    [rows]="1"
                    [attr.aria-label]="name(f)"
                    [required]="!!f.required"
                    [inputmode]="f.inputmode"
                    [autocapitalize]="f.kind === 'area' ? 'sentences' : 'none'"
                    [enterkeyhint]="f.kind === 'area' ? 'enter' : leadsOn(i) ? 'next' : 'done'"
                    [placeholder]="f.placeholder ? (f.placeholder | translate) + '...' : ''"
                    [ngModel]="values[f.key]"
                    (ngModelChange)="type(f, $event)"
                    (keydown.enter)="f.kind !== 'area' && goOn($event, i)"
                    (ionFocus)="enter()"
                    (ionBlur)="leave(f)"
                  />
                }
                @if (f.unique && !locked) {
                  <app-field-code-check />
                }
              </div>
            }
            @if (f.unit && isTyped(f)) {
              <span slot="end" class="orb-note unit">{{ f.unit }}</span>
            }
            @if (locked && f.phone) {
              <ion-icon slot="end" name="call-outline" />
            }
            @if (!locked && opens(f)) {
              <ion-icon slot="end" [name]="icons[f.kind ?? ''] ?? 'chevron-forward-outline'" />
            }
          </ion-item>
          @if (!locked && f.clearable && !empty(f)) {
            <ion-button fill="clear" [attr.aria-label]="'CLEAR' | translate" (click)="clear(f)">
              <ion-icon slot="icon-only" name="close" />
            </ion-button>
          }
          @if (!locked && f.scan) {
            <ion-button fill="clear" [attr.aria-label]="'TASK_P.SCAN' | translate" (click)="scan(f)">
              <ion-icon slot="icon-only" name="scan" />
            </ion-button>
          }
        </div>
      }
    }
  `,
})
export class FormComponent<T extends object> {
  private dialogCtrl = inject(DialogService);
  private router = inject(Router);
  private scanner = inject(BarcodeScannerService);
  private texts = inject(FormTexts);
  translate = inject(TranslationService);
  util = inject(UtilService);
  @Input({ required: true }) fields!: Fields<T>;
  @Input({ required: true }) item!: T;
  @Input() readonly = false;
  /** Once for each value that differs after an edit. */
  @Output() changed = new EventEmitter<FieldChange>();
  /** The record when the user began to type. */
  private before: Record<string, unknown> = {};
  private asking = false;
  icons = icons;
  isBeyond = isBeyond;
  unreadableIn = unreadableIn;
  numberRequest = numberRequest;

  constructor() {
    inject(Naming).join(this);
  }
  get rows(): Field<T>[] {
    return tableOf(this.fields, this.item);
  }
  get values(): Record<string, any> {
    return this.item;
  }
  get valid(): boolean {
    return this.readonly || isComplete(this.fields, this.item);
  }
  name(f: Field<T>): string {
    return this.texts.name(f);
  }
  empty(f: Field<T>): boolean {
    return isBlank(valueOf(f, this.item));
  }
  isLocked(f: Field<T>): boolean {
    return this.readonly || isFixed(f);
  }
  /** Texts that may hold markup. */
  isLong(f: Field<T>): boolean {
    return ['html', 'area', 'rich-text'].includes(f.kind ?? '');
  }
  /** The value is chosen in a dialog, not typed in place. */
  opens(f: Field<T>): boolean {
    return !!f.pick || f.kind === 'select' || f.kind === 'duration' || !!dateTypes[f.kind ?? ''];
  }
  isTyped(f: Field<T>): boolean {
    return !this.isLocked(f) && !f.pick && ['text', 'number', 'area'].includes(f.kind ?? 'text');
  }
  pattern(f: Field<T>) {
    return patterns[f.kind as keyof typeof patterns];
  }
  shown(f: Field<T>): string {
    return this.texts.shown(f, this.values);
  }

  /** The whole row takes the tap. */
  tap(f: Field<T>, event: Event) {
    if (this.isTyped(f)) textIn(event.currentTarget as Element)?.focus();
    else if (!this.isLocked(f)) {
      if (this.opens(f)) this.open(f);
    } else if (f.link) this.router.navigate(f.link);
    else if (f.phone) this.util.callPhone(f.phone);
  }
  /** Text is typed in the next row as well. */
  leadsOn(i: number): boolean {
    const next = this.rows.slice(i + 1).find((f) => !f.hidden);
    return !!next && this.isTyped(next);
  }
  /** "Next" or "done" on the phone's keyboard. */
  goOn(event: Event, i: number) {
    if ((event as KeyboardEvent).isComposing) return;
    event.preventDefault();
    const input = event.target as HTMLElement;
    if (this.leadsOn(i)) textIn(input.closest('.orb-row')!.nextElementSibling!)?.focus();
    else input.blur();
  }
  /** Something was typed since the field was entered; else what changed in it was read anew. */
  protected isEdited = false;

  enter() {
    this.before = { ...this.values };
    this.isEdited = false;
  }
  type(f: Field<T>, value: unknown) {
    this.isEdited = true;
    const text = String(value ?? '');
    if (f.kind !== 'area') value = text.replace(/\s*\n\s*/g, ' '); // pasted: shown on several lines, but one text
    this.values[f.key] = value;
  }
  /** A formatted text stays formatted, a plain one plain. */
  write(f: Field<T>, { text, html }: { text: string; html: string }) {
    this.isEdited = true;
    this.values[f.key] = isMarkup(this.values[f.key]) ? html : text;
  }
  leave(f: Field<T>) {
    if (this.isEdited) this.report(f, this.before, true);
    this.enter();
  }

  async scan(f: Field<T>) {
    const code = await this.scanner.scan(f.scan);
    const found = code && f.find ? await f.find(code) : code && { id: code, label: code };
    if (found) this.put(f, found.id, found.label);
  }
  clear(f: Field<T>) {
    this.put(f, f.id ? null : '', '');
  }
  async open(f: Field<T>) {
    if (this.asking) return; // a second tap
    this.asking = true;
    try {
      const picked = await this.ask(f);
      if (picked) this.put(f, picked.id, picked.label, picked.brings);
    } finally {
      this.asking = false;
    }
  }
  put(f: Field<T>, value: unknown, label = value, brings?: object) {
    const before = { ...this.values };
    keepUnreadable(this.item, f.key);
    this.values[f.key] = label;
    if (f.id) this.values[f.id] = value;
    if (brings) {
      Object.assign(this.item, brings);
      chooseTogether(this.item, [f.key, f.id ?? f.key, ...Object.keys(brings)]);
    }
    this.report(f, before);
  }
  /** What the user chose, as it is stored; nothing when he backs out. */
  private async ask(f: Field<T>): Promise<PickedItem | undefined> {
    if (f.pick) return f.pick();
    const current_value = this.values[f.key];
    const title = this.name(f);
    if (f.kind === 'select') {
      const items = (f.options ?? []).map(({ id, label }) => ({ id, label: this.translate.name(label) }));
      const picker: Picker = { title, size: Infinity, searchable: false, browse: async () => ({ data: { items } }) };
      const option = await this.dialogCtrl.open<PickedItem>(PickerComponent, { picker });
      return option && !isEmpty(option.id) ? { id: option.id, label: option.id } : undefined;
    }
    if (f.kind === 'duration') {
      const { ModalTimeInputPage } = await this.loaded(import('../inputs/duration-modal.component'));
      const data: TimeInputRequest = { field: f.key, title, current_value, between: f.between };
      const result = await this.dialogCtrl.open<TimeInputResult>(ModalTimeInputPage, { data }, 'orb-timeInputModal');
      return result && { id: result.value, label: result.value };
    }
    const { ModalInputDateTimePage } = await this.loaded(import('../inputs/date-time-modal.component'));
    const yearsAhead = f.named ? undefined : 100; // the customer's own fields end earlier
    const inputs = { field_type: dateTypes[f.kind!], field_description: title, current_value, laterThanNow: f.laterThanNow, yearsAhead };
    const result = await this.dialogCtrl.open<DateTimeInputResult>(ModalInputDateTimePage, inputs, 'orb-datetimeInputModal');
    return result?.value ? { id: result.value, label: result.value } : undefined;
  }

  /** Nothing else can be tapped meanwhile; where nothing answers, not for long. */
  private loaded<Dialog>(dialog: Promise<Dialog>): Promise<Dialog> {
    const limit = new Promise<never>((_, fail) => setTimeout(() => fail(new HttpErrorInfo('TimeoutError')), PATIENCE));
    return this.dialogCtrl.taps.hold(Promise.race([dialog, limit]));
  }

  private report(f: Field<T>, before: Record<string, unknown>, typed = false) {
    const fieldName = f.id ?? f.key;
    const fieldValue = this.values[fieldName];
    if (fieldValue === before[fieldName]) return;
    if (f.unique) this.util.checkCodeValid(fieldValue, f.unique);
    f.after?.(this.item);
    const fields = Object.keys(this.item).filter((field) => field !== 'unreadable' && this.values[field] !== before[field]);
    this.changed.emit({ fieldName, fieldValue, fields, typed });
  }
}

const textIn = (row: Element) => row.querySelector<HTMLInputElement | HTMLTextAreaElement>('input, textarea');
