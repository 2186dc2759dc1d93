import { Component, inject } from '@angular/core';
import { UserService } from '../core/user.service';
import { StatusCatalog } from '../services/records/status';
import { UI } from '../shared/ui';
import { HomeService } from './home.service';
import { Tile, TilesComponent } from './tiles.component';

interface Counter {
  /** The board's field: a number, a text, or the list that is counted. */
  field: string;
  label: string;
  late?: boolean;
  /** The list behind the number, a key of the board lists. */
  p?: string;
  right?: number;
}
interface Section {
  title: string[];
  counters: Counter[];
}

/** By role: 0 requester, 1 manager, 2 technician, 3 stock keeper. */
const boards: Record<number, Section[]> = {
  0: [
    {
      title: ['MENU.WORK_TO_BE_DONE'],
      counters: [
        { field: 'requests', label: 'CREATED', p: 'mrs_created' },
        { field: 'wos', label: 'ON_GOING', p: 'wos_on_going' },
        { field: 'wos_to_confirm', label: 'WO_P.TO_CONFIRM', p: 'wos_to_confirm' },
      ],
    },
  ],
  1: [
    {
      title: ['MENU.WORK_TO_BE_DONE'],
      counters: [
        { field: 'open_mr_nb', label: 'MR_P.OPEN_REQUESTS', p: 'requests?type=open_request' },
        { field: 'delayed_wo_nb', label: 'WO_P.WORK_ORDERS_DELAYED', late: true, p: 'warning_wo_board/delayed?' },
        { field: 'to_execute_nb', label: '待办工单', p: 'warning_wo_board/to_execute?' },
      ],
    },
    {
      title: ['CERTIFICATES', 'MENU.PERMITS'],
      counters: [
        { field: 'permits_to_valid', label: 'PERMIT_P.TO_BE_VALIDATED', p: 'permits_to_valid/list?', right: 49 },
        { field: 'certificates_to_renew', label: 'CERTIFICATE_P.TO_RENEW', p: 'certificates_to_renew/list?', right: 47 },
      ],
    },
  ],
  2: [
    {
      title: ['WO_P.MONTHLY_METRICS'],
      counters: [
        { field: 'on_time_ratio', label: 'WO_P.PM_ON_TIME_RATIO' },
        { field: 'prod_losses', label: 'WO_P.PRODUCTION_LOSSES' },
      ],
    },
    {
      title: ['MENU.WORK_TO_BE_DONE'],
      counters: [
        { field: 'delayed', label: 'WO_P.WORK_ORDERS_DELAYED', late: true, p: 'work_orders?type=delayed' },
        { field: 'today', label: 'WO_P.YOUR_WORK_ORDERS_FOR_TODAY', p: 'work_orders?type=today' },
        { field: 'in_coming_5_days', label: 'WO_P.WORK_ORDERS_FOR_COMING_5_DAYS', p: 'work_orders?type=in_coming_5_days' },
      ],
    },
  ],
  3: [
    {
      title: ['MENU.WORK_TO_BE_DONE'],
      counters: [
        { field: 'planned_transactions', label: 'SP_P.PLANNED_TRANSACTIONS', p: 'planned_transactions' },
        { field: 'shortages', label: 'SP_P.SPARE_PART_SHORTAGE', p: 'sp_shortage' },
        { field: 'sp_to_purchase', label: 'SPARE_PARTS_TO_PURCHASE', p: 'sp_to_purchase' },
      ],
    },
  ],
};

/** A number of the board, and the way to the list behind it. */
export function counterTile(board: HomeService['dashboard'], { field, label, late, p }: Counter): Tile {
  const value = board[field];
  return { label, late, value: Array.isArray(value) ? value.length : value, link: p && '/homepage-modal', query: p ? { p } : undefined };
}

/** The work that waits for the user, by his role; requesters see their latest requests as well. */
@Component({
  selector: 'app-board',
  imports: [UI, TilesComponent],
  styles: `
    .heading {
      display: flex;
      align-items: center;
      gap: var(--orb-2);
    }
    .heading ion-button {
      margin-inline-start: auto;
    }
    .requests {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(160px, 1fr));
      gap: var(--orb-3);
    }
    .requests button {
      display: grid;
      align-content: start;
      padding: var(--orb-3);
    }
    .top {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--orb-1);
      font-size: var(--orb-heading);
      font-weight: 700;
    }
    .name {
      margin: var(--orb-2) 0 var(--orb-1);
      font-weight: 600;
      color: var(--ink);
    }
  `,
  template: `
    @for (section of sections; track section) {
      <h2 class="orb-heading">
        @for (title of section.title; track title) {
          {{ $first ? '' : ' / ' }}{{ title | translate }}
        }
      </h2>
      <app-tiles [cards]="true" [columns]="section.counters.length" [tiles]="tiles(section)" />
    }
    @if (role === 0) {
      <h2 class="orb-heading heading">
        {{ 'LIST' | translate }}
        <ion-badge color="primary">{{ requests.length }}</ion-badge>
        @if (requests.length > 4) {
          <ion-button fill="clear" routerLink="/request/request-list/all">{{ 'MORE' | translate }}</ion-button>
        }
      </h2>
      <div class="requests">
        @for (request of requests.slice(0, 4); track request.mr_id) {
          <button type="button" class="orb-press" [routerLink]="['/request/request-view', request.mr_id]">
            @let status = statusOf(request);
            <span class="top">
              {{ request.mr_id }}
              @if (status) {
                <span class="orb-badge orb-badge-{{ status.color }}">{{ status.name | translate }}</span>
              }
            </span>
            <div class="name orb-badge-{{ status?.color }}">{{ request.mr_name }}</div>
            <div class="orb-note">{{ request.asset }}</div>
            <div class="orb-note">{{ request.mr_requester }}</div>
            <div class="orb-note">{{ request.mr_request_time | convertDatetime }}</div>
          </button>
        }
      </div>
    }
  `,
})
export class BoardComponent {
  private home = inject(HomeService);
  private userService = inject(UserService);
  role = this.userService.user.homepage;
  sections = (boards[this.role] ?? [])
    .map(({ title, counters }) => ({ title, counters: counters.filter(({ right }) => !right || this.userService.getUserRight(right) > 0) }))
    .filter(({ counters }) => counters.length);

  get requests(): any[] {
    return this.home.dashboard['requests_list'] ?? [];
  }
  tiles({ counters }: Section): Tile[] {
    return counters.map((counter) => counterTile(this.home.dashboard, counter));
  }
  statusOf(request: { mr_status: number | string }) {
    return StatusCatalog['request_board'][Number(request.mr_status)];
  }
}
