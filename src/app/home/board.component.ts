/*
 * Builds the home board for the user's role. The sections are chosen once, when the component is
 * made, from the role's table and the user's rights; their numbers are read from the dashboard of
 * HomeService whenever the template asks. So the tiles follow a dashboard that arrives later, but
 * a changed role or right needs a new component. Requesters also get cards of their first four
 * requests.
 */
import { Component, inject } from '@angular/core';
import { Id } from '../core/id';
import { UserService } from '../core/user.service';
import { StatusCatalog } from '../services/records/status';
import { UI } from '../shared/ui';
import { counterTile, counters } from './counters';
import { HomeService } from './home.service';
import { Tile, TilesComponent } from './tiles.component';

/**
 * Several titles are joined by ' / ' in one heading. Each counter must be a key of counters, or
 * the lookup of its right fails.
 */
interface Section {
  title: string[];
  /** Keys of `counters`. */
  counters: string[];
}

/**
 * The fields a card reads from the entries of the dashboard's requests_list.
 */
interface BoardRequest {
  mr_id: Id;
  mr_name: string;
  mr_status: number;
  mr_requester: string;
  mr_request_time: string;
  asset: string;
}

/** By role: 0 requester, 1 manager, 2 technician, 3 stock keeper. */
const boards: Record<number, Section[]> = {
  0: [{ title: ['MENU.WORK_TO_BE_DONE'], counters: ['mrs_created', 'wos_on_going', 'wos_to_confirm'] }],
  1: [
    {
      title: ['MENU.WORK_TO_BE_DONE'],
      counters: ['requests?type=open_request', 'warning_wo_board/delayed?', 'warning_wo_board/to_execute?'],
    },
    { title: ['CERTIFICATES', 'MENU.PERMITS'], counters: ['permits_to_valid/list?', 'certificates_to_renew/list?'] },
  ],
  2: [
    { title: ['WO_P.MONTHLY_METRICS'], counters: ['on_time_ratio', 'prod_losses'] },
    {
      title: ['MENU.WORK_TO_BE_DONE'],
      counters: ['work_orders?type=delayed', 'work_orders?type=today', 'work_orders?type=in_coming_5_days'],
    },
  ],
  3: [{ title: ['MENU.WORK_TO_BE_DONE'], counters: ['planned_transactions', 'sp_shortage', 'sp_to_purchase'] }],
};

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
  /**
   * Has to stand after userService and before sections, because field initialisers run in order
   * and each uses the one before.
   */
  role = this.userService.user.homepage;
  /**
   * An unknown role gets no sections. Counters the user may not read are dropped, then sections
   * left with none: a manager with neither the permits nor the certificates right loses the second
   * section, and with one of them sees it in a single column. The spread makes a new section, so
   * the shared table stays whole.
   */
  sections = (boards[this.role] ?? [])
    .map((section) => ({ ...section, counters: section.counters.filter((p) => this.mayRead(counters[p].right)) }))
    .filter((section) => section.counters.length);

  /**
   * A counter without a right is open to everyone; otherwise any level above 0 will do.
   */
  private mayRead(right?: number): boolean {
    return !right || this.userService.getUserRight(right) > 0;
  }
  /**
   * Falls back to an empty list, so the badge shows 0 while there is none. With 5 requests the
   * badge says 5, four cards stand below and the button for more appears.
   */
  get requests(): BoardRequest[] {
    return this.home.dashboard['requests_list'] ?? [];
  }
  tiles({ counters }: Section): Tile[] {
    // A list on the dashboard becomes its length, so three open entries show as 3.
    return counters.map((p) => counterTile(p, this.home.dashboard));
  }
  statusOf({ mr_status }: BoardRequest) {
    // A status the catalogue lacks gives undefined; the template then leaves out the badge but
    // still draws the card.
    return StatusCatalog['request_board'][Number(mr_status)];
  }
}
