/*
 * Draws one related record as text, with an optional note and time, by calling the functions of
 * its group.
 */
import { Component, Input } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { ConvertDatetimePipe } from '../../shared/display/convert-datetime.pipe';
import type { Related } from './record-kind';

/** A record in the list of those that belong to another one. */
@Component({
  selector: 'app-related-row',
  imports: [IONIC, ConvertDatetimePipe],
  styles: `
    :host {
      flex: 1;
      min-width: 0;
    }
    ion-item > :host {
      padding-block: 10px;
    }
  `,
  template: `
    <ion-label class="ion-text-wrap">
      <h2>{{ related.text(row) }}</h2>
      @if (related.note?.(row); as note) {
        <p>{{ note }}</p>
      }
      @if (related.time) {
        <p>{{ related.time(row) | convertDatetime }}</p>
      }
    </ion-label>
  `,
})
export class RelatedRowComponent {
  /**
   * An empty note leaves its line out, but the time line stands whenever the group defines time,
   * whatever the row holds.
   */
  @Input({ required: true }) related!: Related;
  /**
   * Must come from this group's rows, as its functions read their fields.
   */
  @Input({ required: true }) row!: object;
}
