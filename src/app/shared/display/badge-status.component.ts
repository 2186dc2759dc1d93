/*
 * Looks up a status in the table for its type and shows number, name and colour as far as they are
 * known.
 */
import { Component, Input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { StatusCatalog } from '../../services/records/status';
import { isEmpty } from '../values';

/** A record's status: its number and name, outlined in its colour. */
@Component({
  selector: 'app-badge-status',
  imports: [TranslatePipe],
  template: `
    @if (entry || !isEmpty(status)) {
      <span class="orb-badge {{ entry && 'orb-badge-' + entry.color }}">
        {{ isEmpty(status) ? '' : status + '.' }} {{ entry && (entry.name | translate) }}
      </span>
    }
  `,
})
export class BadgeStatusComponent {
  @Input() status: number | string | null = 100;
  /** A table of the catalogue. */
  @Input() type = 'wo';
  isEmpty = isEmpty;

  /**
   * An unknown type reads the 'wo' table. An empty status reads the key "null", where a table may
   * name it: 'stock' gives CREATED.
   */
  get entry() {
    return (StatusCatalog[this.type] ?? StatusCatalog['wo'])[(isEmpty(this.status) ? null : this.status) as number];
  }
}
