/*
 * Lists permits in pages, narrowed by a status segment and by a toggle for those that wait for the
 * user. Both filters are plain fields of the page, which the callback of the list reads at each
 * request. A filter must therefore be set before the list loads anew.
 */
import { Component, inject } from '@angular/core';
import { StatusCatalog } from '../../services/records/status';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { PermitTile } from './permit';
import { PermitsService } from './permits.service';

@Component({
  selector: 'app-permits-list',
  imports: [UI],
  template: `
    <app-header heading="MENU.PERMITS">
      <ion-button [color]="page_type ? 'primary' : undefined" [attr.aria-pressed]="!!page_type" (click)="toggle()">
        {{ 'PERMIT_P.TO_VALID' | translate }}
      </ion-button>
    </app-header>
    <app-list [list]="list" form="/maintenance/permits-create" [right]="right">
      <app-segments [list]="list" [segments]="statuses" [(value)]="permit_status" />
      <ng-template [rowOf]="list" let-row>
        <ion-item button [routerLink]="['/maintenance/permits', row.permit_id]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.permit_id }} {{ row.wp_name }}</h2>
            <p>{{ 'WO_P.ID' | translate }}: {{ row.wo }}</p>
            <p>{{ 'PERMIT_P.CREATED_TIME' | translate }}: {{ row.time | convertDatetime }}</p>
            <div class="orb-badges"><app-badge-status type="wo_permit" [status]="row.permit_status" /></div>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class PermitsListPage {
  private permitsService = inject(PermitsService);
  right = rights.permits;
  /** Cancelled ones are found among all. */
  statuses = [
    ...[0, 2, 5, 6].map((status) => ({ value: `${status}`, label: StatusCatalog['wo_permit'][status].name })),
    { value: '', label: 'ALL' },
  ];
  /**
   * Text, to match the segment values, which are made from numbers: 5 becomes '5'. The page starts
   * on `ALL`.
   */
  permit_status = '';
  /** 1: those that the user is asked to validate */
  page_type: 0 | 1 = 0;

  /**
   * The filters are read inside the callback; read outside, they would stay at their first values.
   * They follow the spread, so they win over keys of the same name in `query`.
   */
  list = new PagedList<PermitTile>((query) => {
    const { page_type, permit_status } = this;
    return this.permitsService.browse({ ...query, data_type: 'tablesorter', page_type, permit_status });
  });

  toggle() {
    this.page_type = this.page_type ? 0 : 1;
    // The rows loaded so far belong to the other setting, so the list starts over.
    this.list.initializeList();
  }
}
