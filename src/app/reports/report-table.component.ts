/*
 * Lays out rows that arrive ready made: titles from one list, body cells from a list of lists,
 * matched by position alone. Each body cell gets its alignment and wrapping from its own raw
 * value, while a title takes its alignment from the first row. The text shown comes from the user
 * service.
 */
import { Component, Input, inject } from '@angular/core';
import { UserService } from '../core/user.service';

/** Rows under their head. It scrolls sideways by itself, however many columns there are. */
@Component({
  selector: 'app-report-table',
  styles: `
    div {
      overflow-x: auto;
    }
    table {
      min-width: 100%;
      border-collapse: collapse;
    }
    th,
    td {
      padding: var(--orb-3) var(--orb-2);
      border-bottom: 1px solid var(--orb-line);
      text-align: start;
      vertical-align: top;
    }
    :is(th, td):first-child {
      padding-inline-start: var(--orb-4);
    }
    :is(th, td):last-child {
      padding-inline-end: var(--orb-4);
    }
    td {
      white-space: nowrap;
    }
    .long {
      min-width: 8rem;
      white-space: normal;
    }
    tr:last-child td {
      border-bottom: 0;
    }
    th {
      font-size: var(--orb-note);
      font-weight: 600;
      color: var(--orb-quiet);
    }
    .number {
      text-align: end;
      font-variant-numeric: tabular-nums;
    }
  `,
  template: `
    <div class="orb-scroll" role="region" tabindex="0" [attr.aria-label]="name">
      <table>
        <thead>
          <tr>
            @for (title of thead; track $index) {
              <th scope="col" [class.number]="isNumber(data[0]?.[$index])">{{ title }}</th>
            }
          </tr>
        </thead>
        <tbody>
          @for (row of data; track $index) {
            <tr>
              @for (cell of row; track $index) {
                <td [class.number]="isNumber(cell)" [class.long]="isLong(cell)">{{ userService.display(cell) }}</td>
              }
            </tr>
          }
        </tbody>
      </table>
    </div>
  `,
})
export class ReportTableComponent {
  userService = inject(UserService);
  /** The table's name for screen readers. */
  @Input({ required: true }) name!: string;
  @Input() thead: string[] = [];
  @Input() data: unknown[][] = [];

  /**
   * Goes by the JavaScript type: 12 is aligned to the end, the text '12' is not. Without rows the
   * template passes undefined, and the titles stay at the start.
   */
  isNumber(cell: unknown): boolean {
    return typeof cell === 'number';
  }
  /** Dates and codes stay on one line. */
  isLong(cell: unknown): boolean {
    // Measures the raw value, not the text displayed: '2025-03-31' has 10 characters and may not
    // wrap, a text of 13 may.
    return String(cell).length > 12;
  }
}
