import { Component, Input } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { Field, isWrong } from './field';
import { numberIn, writtenNumber } from '../../core/number';

/** Where a number is typed. While the text is none, the record holds NaN there: so it counts as changed, and can't be saved. */
@Component({
  selector: 'app-number-input',
  host: { '[class.wrong]': 'isWrong(field, item)' },
  imports: [IONIC],
  styles: `
    :host {
      display: block;
    }
  `,
  template: `
    <ion-input
      [aria-label]="name"
      [required]="!!field.required"
      [inputmode]="field.signed ? undefined : field.whole ? 'numeric' : 'decimal'"
      [enterkeyhint]="leadsOn ? 'next' : 'done'"
      [placeholder]="field.placeholder ? (field.placeholder | translate) + '...' : ''"
      [ngModel]="text"
      (ngModelChange)="read($event)"
    />
  `,
})
export class NumberInputComponent {
  @Input({ required: true }) field!: Field<any>;
  @Input({ required: true }) item!: Record<string, any>;
  @Input() name = '';
  /** Text is typed in the next row as well. */
  @Input() leadsOn = false;
  private typed = '';
  isWrong = isWrong;

  /** What was typed stands there as long as the record holds its number: "8," is on its way to 8.5. */
  get text(): string {
    const value = this.item[this.field.key];
    return Object.is(value, this.numberOf(this.typed)) ? this.typed : writtenNumber(value);
  }
  read(typed: string) {
    this.typed = typed;
    this.item[this.field.key] = this.numberOf(typed);
  }
  private numberOf(typed: string): number | null {
    const number = numberIn(typed);
    return this.field.whole && number !== null && !Number.isInteger(number) ? NaN : number;
  }
}
