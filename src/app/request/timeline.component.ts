import { Component, Input, OnInit, inject } from '@angular/core';
import { workOrderStatus } from '../services/records/status';
import { WorkOrderService } from '../services/records/work-order.service';
import { PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';

/** A change of the work order, one of its permits, or the request that it came from. */
interface WorkOrderHistoryEntry {
  field: 'request' | 'wo_status' | 'wo_permit' | string;
  value: number | string;
  user: string;
  time: string;
  wp_name: string;
  status: number;
  next_level: number;
  total_levels: number;
  all_validators: string;
}

/** What happened to a work order, from its request on. */
@Component({
  selector: 'app-timeline',
  imports: [UI],
  styles: `
    .entries {
      padding-top: var(--orb-4);
    }
    section {
      position: relative;
      margin: 0 var(--orb-4) 0 var(--orb-5);
      padding: 0 0 var(--orb-4) var(--orb-4);
      border-left: 2px solid var(--orb-line);
    }
    section::before {
      content: '';
      position: absolute;
      top: 18px;
      left: -8px;
      width: 14px;
      height: 14px;
      border-radius: 50%;
      background: var(--ion-color-medium);
    }
    section.latest::before {
      background: var(--ion-color-primary);
    }
    .orb-card {
      margin: 0;
    }
    .level {
      font-size: var(--orb-title);
      font-weight: 650;
    }
  `,
  template: `
    <app-header heading="WO_P.TIMELINE" />
    <ion-content>
      <app-loading-status [loading_status]="list.loading_status" (clickRetry)="list.initializeList()" />
      <div class="entries">
        @if (request || list.items.length) {
          <section>
            <ion-item lines="none" class="orb-card">
              <ion-label class="ion-text-wrap">
                <h2>{{ 'REQUEST' | translate }}</h2>
                <p>{{ request?.user }}</p>
                <p>{{ request?.time | convertDatetime }}</p>
              </ion-label>
            </ion-item>
          </section>
        }
        @for (entry of entries; track entry) {
          <section [class.latest]="entry === latest">
            <ion-item lines="none" class="orb-card">
              @if (entry.field === 'wo_permit') {
                <ion-label class="ion-text-wrap">
                  <h2>{{ entry.wp_name }}</h2>
                  <p>{{ 'PERMIT_P.EMPLOYEES_ASSIGNED' | translate }}: {{ entry.all_validators }}</p>
                  <app-badge-status type="wo_permit" [status]="entry.status" />
                </ion-label>
                <span slot="end"
                  ><span class="level">{{ entry.next_level }}</span
                  >/{{ entry.total_levels }}</span
                >
              } @else {
                <ion-label class="ion-text-wrap">
                  <h2>{{ label(entry) | translate }}</h2>
                  <p>{{ 'CHANGE_TIME' | translate }}: {{ entry.time | convertDatetime: 'date_time_s' }}</p>
                  <p>{{ 'DONE_BY' | translate }}: {{ entry.user }}</p>
                </ion-label>
              }
            </ion-item>
          </section>
        }
      </div>
    </ion-content>
  `,
})
export class TimelineComponent implements OnInit {
  private woService = inject(WorkOrderService);
  @Input() wo_id: number | string = '';
  list = new PagedList<WorkOrderHistoryEntry>(() => this.woService.readWoHistory(this.wo_id), Infinity);

  ngOnInit() {
    this.list.initializeList();
  }
  get request() {
    return this.list.items.find(({ field }) => field === 'request');
  }
  get entries() {
    return this.list.items.filter(({ field }) => field !== 'request');
  }
  /** The last change of status; without one the first entry, if it is no permit. */
  get latest() {
    const { entries } = this;
    return entries.filter(({ field }) => field === 'wo_status').at(-1) ?? entries.slice(0, 1).find(({ field }) => field !== 'wo_permit');
  }
  label({ field, value }: WorkOrderHistoryEntry): string {
    return field === 'wo_status' ? workOrderStatus(value).buttonLabel : '';
  }
}
