/*
 * Lists improvements or incidents; `kind` sets the headings, the route and the page name sent to
 * the server, and `type` picks the list. PagedList asks through a callback that reads the filter,
 * the segment and the type at that moment. The template therefore changes the filter first and
 * calls initializeList() after it. The chip for unfinished ones is left out of the list to
 * confirm.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { ListFilter, WorkOrderChoices, WorkOrderTile, plannedFor } from '../orders/work-order-lists';
import { WorkOrderFilterButtonComponent } from '../orders/work-order-filter-button.component';
import { ImprovementKind } from './improvement';
import { ImprovementService } from './improvement.service';

/** Improvements or incidents in five lists: all, created by the user, for him to execute, to answer for, and to confirm. */
@Component({
  selector: 'app-improvement-list',
  imports: [UI, WorkOrderFilterButtonComponent],
  template: `
    <app-header [heading]="kind.lists[page_type] ?? ''" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET">
      <ion-buttons slot="end">
        <app-work-order-filter-button [active]="filter.isActive" (saved)="filter.take(); list.initializeList()" />
      </ion-buttons>
      <app-segments [list]="list" [segments]="plannedFor" [(value)]="filterType" />
      @if (page_type !== 'confirm') {
        <div class="orb-chips">
          <button
            type="button"
            class="orb-chip"
            [attr.aria-pressed]="filter.unfinishedOnly"
            (click)="filter.toggleUnfinished(); list.initializeList()"
          >
            {{ '仅看未完成 · WO_P.UNFINISHED_ONLY' | translate }}
          </button>
        </div>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item button [routerLink]="['/maintenance', kind.path, 'main', row.wo_id]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.wo_id }} {{ row.wo_name }}</h2>
            <p>{{ row.asset_code }} {{ row.asset_name }}</p>
            <p>{{ '位置 · LOCATION' | translate }}: {{ row.location }}</p>
            <div class="orb-badges">
              @if (row.time) {
                <span class="orb-note">{{ row.time | convertDatetime: 'date_time_s' }}</span>
              }
              <div class="orb-badges">
                @if (row.took_over_two_hours) {
                  <span class="orb-badge orb-badge-danger">{{ '超过两小时未完成\\nWO_P.OVER_TWO_HOURS' | translate }}</span>
                }
                <app-badge-status type="wo_improvement" [status]="sync.statusOf(row.wo_id, row.status)" />
              </div>
            </div>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class ImprovementListPage implements OnInit {
  private service = inject(ImprovementService);
  /**
   * Each row's status passes through it before it is drawn, so the badge can differ from what the
   * server sent in the row.
   */
  sync = inject(SyncWorkorderService);
  @Input({ required: true }) kind!: ImprovementKind;
  /** Which of the five lists; a missing one is "all". */
  @Input() type?: string;

  plannedFor = plannedFor;
  /**
   * The value of the chosen segment, bound in both directions. "all" exists only on the screen and
   * goes to the server as an empty string.
   */
  filterType = 'all';
  /**
   * inject() works here because field initializers run while Angular creates the component; it
   * would throw in a later callback.
   */
  filter = new ListFilter(inject(WorkOrderChoices));

  /**
   * Only the page, the search text and the page size are taken from the list's query; the
   * direction is fixed. The filter's values are spread after `list_type` and would win over an
   * earlier entry of the same name, whereas `with_location` comes after them and always stands.
   */
  list = new PagedList<WorkOrderTile>(({ p, q, itemsPerPage }) =>
    this.service.browse({
      jsPage: this.kind.jsPage,
      p,
      q,
      dir: 'DESC',
      itemsPerPage,
      page_type: this.page_type,
      list_type: this.filterType === 'all' ? '' : this.filterType,
      ...this.filter.query,
      with_location: 1,
    }),
  );

  get page_type(): string {
    // An empty string counts as missing too, which `??` would not cover.
    return this.type || 'all';
  }

  /** Improvements start without a filter. */
  ngOnInit() {
    // `kind` is an input and has no value while the fields are set up, so this can't move to the
    // constructor.
    if (!this.kind.isProposed) this.filter.take();
  }
}
