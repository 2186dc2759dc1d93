/*
 * Shows a table of fields as rows and puts what the user enters into the record it shares with its
 * parent. Typed text is stored at once by `type` but told only when the input is left; what is
 * chosen, ticked, scanned or cleared goes through `put`. Both ways lead to `report`, which lets
 * the field adjust other values and then emits one change that names everything touched. Whether a
 * row is locked, opens a dialog or is typed in place is decided anew from its field at each
 * rendering.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IONIC } from '../../core/ionic';
import { TranslationService } from '../../core/translation.service';
import { BarcodeScannerService } from '../../services/device/scanner';
import { UtilService } from '../../services/util.service';
import { BadgeStatusComponent } from '../display/badge-status.component';
import { ConvertDatetimePipe } from '../display/convert-datetime.pipe';
import { TextComponent } from '../display/text.component';
import type { PickedItem } from '../pickers/picker.component';
import { isMarkup } from '../values';
import { Field, FieldChange, Fields, isBeyond, isComplete, isFixed, isUnfilled, isWrong, limitsOf, tableOf, valueOf } from './field';
import { FieldCodeCheckComponent } from './field-code-check.component';
import { FieldDialogs } from './field-dialogs';
import { FormTexts } from './form-texts';
import { NumberInputComponent } from './number-input.component';
import { RichTextEditorComponent } from './rich-text-editor.component';

/**
 * Kinds listed here are shown through the date pipe and also open a dialog, because `opens` asks
 * this table.
 */
const patterns = { date: 'date_s', 'date-time': 'date_time_s', time: 'date_time_s' } as const;
/**
 * A kind without an entry gets the chevron in the template.
 */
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
      white-space: pre-line;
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
        @let missing = !locked && f.required && isUnfilled(f, item);
        @let beyond = !locked && isBeyond(f, item);
        @let wrong = !locked && isWrong(f, item);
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
                <span class="label" [class.orb-text-error]="missing || beyond || wrong || (f.unique && !locked && util.codeValid > 1)">
                  {{ name(f) }}
                  @if (wrong) {
                    · {{ (f.whole ? 'DIALOG.ENTER_WHOLE_NUMBER' : 'DIALOG.ENTER_NUMBER') | translate }}
                  } @else if (missing) {
                    · {{ 'REQUIRED' | translate }}
                  } @else if (beyond) {
                    · {{ limitsOf(f) }}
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
                  />
                } @else if (f.kind === 'number') {
                  <app-number-input
                    [field]="f"
                    [item]="values"
                    [name]="name(f)"
                    [leadsOn]="leadsOn(i)"
                    (keydown.enter)="goOn($event, i)"
                    (ionChange)="report(f, [f.key], true)"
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
                    (ionChange)="report(f, [f.key], true)"
                  />
                }
                @if (f.unique && !locked) {
                  <app-field-code-check />
                }
              </div>
            }
            @if (f.unit && isTyped(f)) {
              <span slot="end" class="orb-note unit">{{ translate.name(f.unit) }}</span>
            }
            @if (locked && f.phone) {
              <ion-icon slot="end" name="call-outline" />
            }
            @if (!locked && opens(f)) {
              <ion-icon slot="end" [name]="icons[f.kind ?? ''] ?? 'chevron-forward-outline'" />
            }
          </ion-item>
          @if (!locked && f.clearable && !isUnfilled(f, item)) {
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
  private dialogs = inject(FieldDialogs);
  private router = inject(Router);
  private scanner = inject(BarcodeScannerService);
  private texts = inject(FormTexts);
  translate = inject(TranslationService);
  util = inject(UtilService);
  @Input({ required: true }) fields!: Fields<T>;
  /**
   * Edits change this very object, so a parent that may have to undo them needs its own copy
   * beforehand.
   */
  @Input({ required: true }) item!: T;
  @Input() readonly = false;
  /** A value was chosen, or typed and left. Formatted texts don't tell: they are saved with their record. */
  @Output() changed = new EventEmitter<FieldChange>();
  /**
   * A template reaches only members of its class, so the imported functions it calls are held
   * here.
   */
  icons = icons;
  isBeyond = isBeyond;
  isUnfilled = isUnfilled;
  limitsOf = limitsOf;
  isWrong = isWrong;

  /**
   * Worked out on every read, so rows given by a function follow the record while it is edited.
   * That function runs many times per rendering and must have no side effects. Rows are tracked by
   * `key`, which lets an input keep its focus although its field object is new; keys must
   * therefore be unique within a table.
   */
  get rows(): Field<T>[] {
    return tableOf(this.fields, this.item);
  }
  /**
   * The same object as `item`, only typed for access by name; writing here writes the record.
   */
  get values(): Record<string, any> {
    return this.item;
  }
  /**
   * A form that is only read never holds up saving, even with required values empty. Otherwise one
   * bad row is enough: a number of 12 with a `max` of 9 makes this false.
   */
  get valid(): boolean {
    return this.readonly || isComplete(this.fields, this.item);
  }
  name(f: Field<T>): string {
    return this.texts.name(f);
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
    // `pick` wins over the kind, so a number with a picker is chosen and not typed. This isn't the
    // opposite of `isTyped`: 'check', 'choice' and 'rich-text' without a picker are neither.
    return !!f.pick || f.kind === 'select' || f.kind === 'duration' || !!this.pattern(f);
  }
  /**
   * A field without a kind counts as text.
   */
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
    // `currentTarget` is the whole item that listens; `target` could be just the label that was
    // hit, with no input inside it.
    if (this.isTyped(f)) textIn(event.currentTarget as Element)?.focus();
    else if (!this.isLocked(f)) {
      // Ticks, choices and formatted texts do nothing here, as their own controls take the tap.
      // The branches below are reached by locked rows alone, and a link goes before a phone
      // number.
      if (this.opens(f)) this.open(f);
    } else if (f.link) this.router.navigate(f.link);
    else if (f.phone) this.util.callPhone(f.phone);
  }
  /** Text is typed in the next row as well. */
  leadsOn(i: number): boolean {
    // Hidden rows count in `i` but are passed over. With a text at 0, a hidden row at 1 and a
    // number at 2, `leadsOn(0)` looks at row 2 and is true; with a date at 2 it is false.
    const next = this.rows.slice(i + 1).find((f) => !f.hidden);
    return !!next && this.isTyped(next);
  }
  /** "Next" or "done" on the phone's keyboard. */
  goOn(event: Event, i: number) {
    // While an input method is composing, Enter accepts its suggestion and must not leave the row.
    if ((event as KeyboardEvent).isComposing) return;
    // Without this, Enter would also put a line break into the textarea.
    event.preventDefault();
    const input = event.target as HTMLElement;
    // Hidden rows render no element, so the next sibling is the very row that `leadsOn` has found,
    // and the assertions hold. An extra element between the rows in the template would break that.
    if (this.leadsOn(i)) textIn(input.closest('.orb-row')!.nextElementSibling!)?.focus();
    else input.blur();
  }
  /**
   * Runs with each keystroke and therefore only stores; `report` follows when the textarea is
   * left.
   */
  type(f: Field<T>, value: unknown) {
    const text = String(value ?? '');
    // "Pump \n 2" becomes "Pump 2", and null becomes ''. An 'area' keeps its breaks and stores the
    // value as it came.
    if (f.kind !== 'area') value = text.replace(/\s*\n\s*/g, ' '); // pasted: shown on several lines, but one text
    this.values[f.key] = value;
  }
  /** A formatted text stays formatted, a plain one plain. */
  write(f: Field<T>, { text, html }: { text: string; html: string }) {
    // Goes by what is stored at this moment: if that is the plain "Leaks", bold type added in the
    // editor is not kept.
    this.values[f.key] = isMarkup(this.values[f.key]) ? html : text;
  }

  async scan(f: Field<T>) {
    const code = await this.scanner.scan(f.scan);
    // No code means no lookup and nothing to put. Without `find` the code is its own id and label;
    // with it, an unknown code may give undefined, and the record stays as it is.
    const found: PickedItem | '' | undefined = code && f.find ? await f.find(code) : code && { id: code, label: code };
    if (found) this.put(f, found.id, found.label, found);
  }
  clear(f: Field<T>) {
    // A field with an `id` gets null there and '' as its label; one without gets '' under its
    // `key`.
    this.put(f, f.id ? null : '', '');
  }
  async open(f: Field<T>) {
    // What comes back for a dialog that was left is undefined, so the record isn't touched.
    const picked = await this.dialogs.ask(f, this.values[f.key]);
    if (picked) this.put(f, picked.id, picked.label, picked);
  }
  /**
   * Stores a choice and reports it if the row's value is a new one. For a row with key 'asset' and
   * id 'asset_id', `put(f, 7, 'P1 Pump')` writes asset_id 7 and asset 'P1 Pump'; without an `id`
   * the label is not stored at all.
   */
  put(f: Field<T>, value: unknown, label = value, { brings }: Partial<PickedItem> = {}) {
    // Has to be read before the record is overwritten below.
    const former = valueOf(f, this.item);
    // Compared as text, so 7 equals '7', and null equals ''. With `brings` it goes on regardless,
    // since the accompanying values may differ even for the same id.
    if (!brings && String(value ?? '') === String(former ?? '')) return; // the same again, though the record may call it otherwise
    // `brings` is spread last and so wins where it names the same field as the value or label.
    const filled = { ...(f.id && { [f.key]: label }), [f.id ?? f.key]: value, ...brings };
    Object.assign(this.item, filled);
    // Values that came along are stored in any case, but they alone cause no event.
    if (valueOf(f, this.item) !== former) this.report(f, Object.keys(filled));
  }
  /**
   * The order counts: `after` must have run before the event goes out, so that listeners find the
   * dependent values already in the record.
   */
  protected report(f: Field<T>, fields: string[], typed = false) {
    // NaN stays in the record, which lets the row show its error, but it reaches neither `after`
    // nor the listeners.
    if (isWrong(f, this.item)) return;
    // Read ahead of `after`, so the event carries what was entered even if `after` then alters it.
    const fieldValue = valueOf(f, this.item);
    // Not waited for: the verdict is read from `util.codeValid` by the row and by the check below
    // it.
    if (f.unique) this.util.checkCodeValid(fieldValue, f.unique);
    // A shallow copy: `after` has to replace a value for it to be noticed, as a change inside a
    // nested object leaves the reference equal.
    const before = { ...this.values };
    f.after?.(this.item);
    // `Object.is` takes NaN as equal to itself; with `!==`, another field that holds NaN would be
    // told as changed every time.
    const others = Object.keys(this.item).filter((field) => !Object.is(this.values[field], before[field]));
    // The set removes doubles: asset and asset_id from the edit, with asset and stock_id from
    // `after`, give three names.
    this.changed.emit({ fieldName: f.id ?? f.key, fieldValue, fields: [...new Set([...fields, ...others])], typed });
  }
}

/**
 * Null where a row has no input, hence the `?.` at the calls. Ionic keeps the native textarea of
 * `ion-textarea` outside a shadow root, so this query can reach it.
 */
const textIn = (row: Element) => row.querySelector<HTMLInputElement | HTMLTextAreaElement>('input, textarea');
