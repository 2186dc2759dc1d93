/*
 * Draws five star buttons with a caption and emits the number of the star that was clicked. It
 * keeps no rating of its own: the parent passes `value` in and has to take the change back.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IONIC } from '../../core/ionic';

/**
 * Indexed by the number of stars; the empty entry at 0 is the caption while there is no rating.
 */
const labels = [
  '',
  '非常不满意 · RATING_P.VERY_DISSATISFIED',
  '不太满意 · RATING_P.DISSATISFIED',
  '一般 · RATING_P.NEUTRAL',
  '比较满意 · RATING_P.SATISFIED',
  '非常满意 · RATING_P.VERY_SATISFIED',
];

/** A rating of one to five. */
@Component({
  selector: 'app-stars',
  imports: [IONIC],
  styles: `
    :host {
      display: flex;
      align-items: center;
      flex-wrap: wrap;
      margin-inline-start: -8px; /* the first star stands below the text, not its tap area */
    }
    button {
      padding: 8px;
      border: 0;
      background: none;
      font-size: 28px;
      line-height: 0;
      color: var(--orb-edge);
    }
    .given {
      color: color-mix(in srgb, var(--ion-color-warning) 75%, #000);
    }
    span {
      margin-left: var(--orb-2);
      color: var(--orb-quiet);
    }
  `,
  template: `
    @for (star of [1, 2, 3, 4, 5]; track star) {
      <button
        type="button"
        [class.given]="(value ?? 0) >= star"
        [disabled]="readonly"
        [attr.aria-label]="star + ' ' + (labels[star] | translate)"
        [attr.aria-pressed]="value === star"
        (click)="valueChange.emit(star)"
      >
        <ion-icon [name]="(value ?? 0) >= star ? 'star' : 'star-outline'" aria-hidden="true" />
      </button>
    }
    <span>{{ labels[value ?? 0] | translate }}</span>
  `,
})
export class StarsComponent {
  /**
   * With 3, stars 1 to 3 are filled, but `aria-pressed` is true for the third alone. Null fills
   * none.
   */
  @Input() value: number | null = null;
  /**
   * Disables the buttons, while stars and caption still show the rating.
   */
  @Input() readonly = false;
  @Output() valueChange = new EventEmitter<number>();
  labels = labels;
}
