/*
 * Lists archived work orders page by page and links each row to its record. PagedList hands its
 * query to a callback, which adds the sorting, the filter choices and three optional codes before
 * it asks HistoryService. When the filter button or the sorting reports a change, the template
 * calls initializeList() on the same list.
 */
import { Component, Input, inject } from '@angular/core';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { HistoryChoices, WorkOrderSorting } from '../orders/work-order-lists';
import { WorkOrderFilterButtonComponent } from '../orders/work-order-filter-button.component';
import { WorkOrderSortingComponent } from '../orders/work-order-sorting.component';
import { ArchivedWorkOrderRow } from './history';
import { HistoryService } from './history.service';

/** The archive of finished work orders: all, or those of one plan, project or repairable. */
@Component({
  selector: 'app-history-list',
  imports: [UI, WorkOrderFilterButtonComponent, WorkOrderSortingComponent],
  template: `
    <app-header heading="HISTORY" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET">
      <ion-buttons slot="end">
        <app-work-order-filter-button page="history" [active]="choices.active" (saved)="list.initializeList()" />
      </ion-buttons>
      <app-work-order-sorting [sorting]="sorting" (changed)="list.initializeList()" />
      <ng-template [rowOf]="list" let-row>
        <ion-item button [routerLink]="['/maintenance/history', row.wo_id]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.wo_id }} {{ row.wo_name }}</h2>
            <p>{{ row.asset_code }} {{ row.asset_name }}</p>
            <div class="orb-badges">
              <span class="orb-note">{{ row.time | convertDatetime }}</span>
              <app-badge-status [status]="row.status" />
            </div>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class HistoryListPage {
  private historyService = inject(HistoryService);
  choices = inject(HistoryChoices);
  sorting = new WorkOrderSorting();
  @Input() mp_code_exact?: string;
  @Input() project_code_exact?: string;
  @Input() repairables_code_exact?: string;

  list = new PagedList<ArchivedWorkOrderRow>((query) => {
    // The codes are read when the callback runs, because Angular has not set the inputs yet while
    // this field is being created. A code that was not given goes out as an empty string.
    const { mp_code_exact = '', project_code_exact = '', repairables_code_exact = '' } = this;
    const limits = { mp_code_exact, project_code_exact, repairables_code_exact };
    // Later spreads win over earlier ones. The limits come last, so a choice of the same name
    // cannot widen a list that was opened for one plan, project or repairable.
    return this.historyService.browse({ ...query, ...this.sorting, ...this.choices.query, ...limits });
  });
}
