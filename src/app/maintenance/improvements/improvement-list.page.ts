import { Component, Input, OnInit, inject } from '@angular/core';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { UNFINISHED, WorkOrderChoices } from '../orders/work-order-choices';
import { WorkOrderFilterButtonComponent } from '../orders/work-order-filter-button.component';
import { WorkOrderSegment, WorkOrderSegmentsComponent } from '../orders/work-order-segments.component';
import { ImprovementKind, ImprovementTile } from './improvement';
import { ImprovementService } from './improvement.service';

/** Improvements or incidents in five lists: all, created by the user, for him to execute, to answer for, and to confirm. */
@Component({
  selector: 'app-improvement-list',
  imports: [UI, WorkOrderFilterButtonComponent, WorkOrderSegmentsComponent],
  template: `
    <app-header [title]="kind.lists[page_type] ?? ''" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET">
      <ion-buttons slot="end">
        <app-work-order-filter-button [choices]="choices" (saved)="filter()" />
      </ion-buttons>
      <app-work-order-segments [list]="list" [(value)]="filterType" />
      @if (page_type !== 'confirm') {
        <div class="orb-chips">
          <button type="button" class="orb-chip" [attr.aria-pressed]="unfinished_only" (click)="toggleUnfinished()">仅看未完成</button>
        </div>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item button [routerLink]="['/maintenance', kind.path, 'main', row.wo_id]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.wo_id }} {{ row.wo_name }}</h2>
            <p>{{ row.asset_code }} {{ row.asset_name }}</p>
            <p>位置: {{ row.location }}</p>
            <div class="orb-badges">
              @if (row.time) {
                <span class="orb-note">{{ row.time | convertDatetime: 'date_time_s' }}</span>
              }
              <div class="orb-badges">
                @if (row.took_over_two_hours) {
                  <span class="orb-badge orb-badge-danger">超过两小时未完成</span>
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
  private shared = inject(WorkOrderChoices);
  sync = inject(SyncWorkorderService);
  @Input({ required: true }) kind!: ImprovementKind;
  /** Which of the five lists; a missing one is "all". */
  @Input() type?: string;

  filterType: WorkOrderSegment = 'all';
  unfinished_only = false;
  /** What applies here: the filter of all work orders, as it was when this list took it over. */
  choices = new WorkOrderChoices();
  /** Codes of the statuses shown; none: all. */
  private statuses: number[] = [];

  list = new PagedList<ImprovementTile>(({ p, q, itemsPerPage }) =>
    this.service.browse({
      jsPage: this.kind.jsPage,
      p,
      q,
      dir: 'DESC',
      itemsPerPage,
      page_type: this.page_type,
      list_type: this.filterType === 'all' ? '' : this.filterType,
      ...this.choices.query,
      filter_status: this.statuses,
      with_location: 1,
    }),
  );

  get page_type(): string {
    return this.type || 'all';
  }

  /** Improvements start without a filter. */
  ngOnInit() {
    if (!this.kind.isProposed) this.takeFilter();
  }
  private takeFilter() {
    Object.assign(this.choices, this.shared);
    this.statuses = this.choices.query.filter_status;
  }
  filter() {
    this.unfinished_only = false;
    this.takeFilter();
    this.list.initializeList();
  }
  /** Takes the place of the filter's statuses until the filter is used again. */
  toggleUnfinished() {
    this.unfinished_only = !this.unfinished_only;
    this.statuses = this.unfinished_only ? UNFINISHED : [];
    this.list.initializeList();
  }
}
