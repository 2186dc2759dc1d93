/*
 * Lists the values of one row behind their labels, in the order of the card. Each card entry holds
 * a label to translate and the name of the field to read from the row; the user service prepares
 * the value, and a dash appears where that leaves nothing. Entries are tracked by field name, so a
 * card should name a field only once.
 */
import { Component, Input, inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import type { Card } from './document-kind';

/** The values of one row, as the server has them. */
@Component({
  selector: 'app-row-values',
  styles: `
    :host {
      flex: 1;
      min-width: 0;
      container-type: inline-size;
      font-size: var(--orb-note);
    }
    div {
      padding: var(--orb-3) 0;
      line-height: 1.4;
    }
    /* A value that has no room behind its label stands below it. */
    p {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--orb-2);
      margin: 0 0 var(--orb-1);
    }
    /* Chinese labels are short: there the values stand in a column. */
    @container (min-width: 12em) {
      div:lang(zh) {
        display: grid;
        grid-template-columns: fit-content(45%) 1fr;
        gap: 2px var(--orb-3);
      }
      p:lang(zh) {
        display: contents;
      }
    }
  `,
  template: `
    <div>
      @for (entry of card; track entry[1]) {
        <p>
          <span class="orb-note">{{ translate.instant(entry[0]) }}:</span>
          <span class="orb-wrap">{{ userService.display(row[entry[1]]) || '–' }}</span>
        </p>
      }
    </div>
  `,
})
export class RowValuesComponent {
  translate = inject(TranslationService);
  userService = inject(UserService);
  @Input({ required: true }) card!: Card;
  /**
   * Read by field name alone, so rows of different shapes can share this component.
   */
  @Input({ required: true }) row!: any;
}
