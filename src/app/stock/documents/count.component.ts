/*
 * Draws one adjustment line and works out its difference as it renders. A line that nobody has
 * counted shows neither quantity nor difference. One that matches the books shows the count alone,
 * because a difference of 0 is falsy: 7 counted of 7 expected gives no second paragraph, 5 of 7
 * gives -2 in the danger colour.
 */
import { Component, Input } from '@angular/core';
import { UI } from '../../shared/ui';
import { StockAdjustmentLine, difference } from './adjustment.service';

/** What a row says of a line: the part, what was counted, and how that differs from the books. */
@Component({
  selector: 'app-count',
  imports: [UI],
  template: `
    <h2>{{ line.sp }} {{ line.sp_specification }}</h2>
    @if (line.sp_storage_bin) {
      <p>{{ 'STORAGE_BIN' | translate }}: {{ line.sp_storage_bin }}</p>
    }
    @let diff = difference(line);
    @if (diff !== null) {
      <p>
        {{ 'ADJUSTMENT_P.COUNTED_QUANTITY' | translate }}: <strong>{{ line.adjustment_qty_counted | quantity }} {{ line.sp_unit }}</strong>
      </p>
      @if (diff) {
        <p>
          <ion-text [color]="diff < 0 ? 'danger' : 'success'">
            {{ 'ML_P.DIFFERENCE' | translate }}: <strong>{{ diff | quantity }} {{ line.sp_unit }}</strong>
          </ion-text>
        </p>
      }
    }
  `,
})
export class CountComponent {
  @Input({ required: true }) line!: StockAdjustmentLine;
  /**
   * The template can only call members of the class, so the imported function is made one.
   */
  difference = difference;
}
