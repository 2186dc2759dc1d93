import { Component, EventEmitter, Input, Output } from '@angular/core';
import { leaveField } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { asText } from '../../core/same';
import type { Field } from './field';
import { keepUnreadable, meaningsOf, numberIn, unreadableIn } from './number';

/** Where a number is typed. A text that is none, or could be two, stays there, and the former number in the record. */
@Component({
  selector: 'app-number-input',
  imports: [IONIC],
  styles: `
    :host {
      display: block;
    }
    ion-button {
      margin-inline: 0 var(--orb-2);
    }
  `,
  template: `
    <ion-input
      [aria-label]="name"
      [required]="!!field.required"
      [inputmode]="field.signed ? undefined : field.whole ? 'numeric' : 'decimal'"
      [enterkeyhint]="leadsOn ? 'next' : 'done'"
      [placeholder]="field.placeholder ? (field.placeholder | translate) + '...' : ''"
      [ngModel]="text ?? unreadable ?? stored"
      (ngModelChange)="read($event)"
      (ionFocus)="enter()"
      (ionBlur)="leave()"
    />
    @for (number of meanings; track number) {
      <ion-button fill="outline" (click)="mean(number, $event)">{{ written(number) }}</ion-button>
    }
  `,
})
export class NumberInputComponent {
  @Input({ required: true }) field!: Field<any>;
  @Input({ required: true }) item!: Record<string, any>;
  @Input() name = '';
  /** Text is typed in the next row as well. */
  @Input() leadsOn = false;
  @Output() entered = new EventEmitter<void>();
  @Output() typed = new EventEmitter<void>();
  @Output() left = new EventEmitter<void>();
  /** Which of two numbers was meant. */
  @Output() meant = new EventEmitter<number>();
  /** As it stands there, until it is left: "8," is on its way to 8.5. */
  protected text?: string;
  private before: unknown;

  /** The server may write 12.5 as "12.500", which some read as thousands. */
  get stored(): string {
    return asText(this.item[this.field.key]);
  }
  get unreadable(): string | undefined {
    return unreadableIn(this.item)[this.field.key];
  }
  get meanings(): number[] {
    const meanings = meaningsOf(this.unreadable ?? '', undefined, this.field.whole);
    return meanings.length > 1 ? meanings : [];
  }
  /** With the decimal sign that its writer knows, and nothing between thousands. */
  written(number: number): string {
    return number.toLocaleString(document.documentElement.lang, { useGrouping: false });
  }

  enter() {
    this.before = this.item[this.field.key];
    this.entered.emit();
  }
  read(typed: unknown) {
    const { field, item } = this;
    this.text = String(typed ?? '');
    const number = numberIn(this.text, undefined, field.whole);
    const isNumber = number === null || (field.whole ? Number.isInteger(number) : !isNaN(number));
    keepUnreadable(item, field.key, isNumber ? undefined : this.text);
    item[field.key] = isNumber ? number : this.before;
    this.typed.emit();
  }
  leave() {
    this.text = undefined;
    this.left.emit();
  }
  mean(number: number, tap: Event) {
    tap.stopPropagation(); // the row would open the field again
    leaveField();
    this.meant.emit(number);
  }
}
