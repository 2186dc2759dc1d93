import { Component, Input, inject } from '@angular/core';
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
      display: grid;
      grid-template-columns: fit-content(45%) 1fr;
      column-gap: var(--orb-3);
      row-gap: 2px;
      padding: var(--orb-3) 0;
      line-height: 1.4;
    }
    /* Large letters: labels stand above their values. */
    @container (max-width: 12em) {
      div,
      span {
        display: block;
      }
    }
  `,
  template: `
    <div>
      @for (entry of card; track entry[1]) {
        <span class="orb-note">{{ entry[0] }}:</span>
        <span class="orb-wrap">{{ userService.display(row[entry[1]]) || '–' }}</span>
      }
    </div>
  `,
})
export class RowValuesComponent {
  userService = inject(UserService);
  @Input({ required: true }) card!: Card;
  @Input({ required: true }) row!: any;
}
