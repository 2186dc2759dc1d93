/*
 * Shows counters of requests and work orders as tiles, and the work orders being executed as cards
 * to swipe. Entering the page reads the counters and starts a timer that reads them again; leaving
 * stops it. A reply that is still current replaces indicators, from which the two tile getters
 * compute badges and links whenever the template is drawn. The kind of work order lives in
 * userService.jsPage, shared through the service: the segment writes it, and the next read and the
 * tile getters use it.
 */
import { Component, ElementRef, OnDestroy, ViewChild, inject } from '@angular/core';
import { UserService } from '../core/user.service';
import { AdminService } from '../services/records/admin.service';
import { letGo } from '../shared/list/paged-list';
import { SyncBarComponent } from '../shared/offline/sync-bar.component';
import { UI } from '../shared/ui';
import { HomeSettings } from './home-settings';
import { rights } from './rights';
import { SearchHeaderComponent } from './search-header.component';
import { Tile, TilesComponent, shown } from './tiles.component';

/**
 * In milliseconds: the counters are read three times a minute while the page is open and visible.
 */
const POLL = 20_000;

/** A work order that the user is executing. */
interface OngoingWorkOrder {
  wo_id: number | string;
  wo_name: string;
  asset_code: string;
  asset_name: string;
  wo_worked_time: string;
  priority: string;
  priority_color: string;
  wo_status: number;
}

type WorkOrderPageType = UserService['jsPage'];
/** The kinds of work orders; their names are Chinese in every language. */
const segments: { key: WorkOrderPageType; label: string }[] = [
  { key: 'work_orders', label: '工单 · WORK_ORDERS' },
  { key: 'wo_issue', label: '事项管理 · IMPROVEMENT_P.INCIDENTS' },
  { key: 'wo_improvement', label: '改善管理 · IMPROVEMENT_P.IMPROVEMENTS' },
  { key: 'wo_public', label: '公共管理 · WO_P.PUBLIC' },
  { key: 'wo_overhaul', label: '大修管理 · WO_P.OVERHAULS' },
];
/** The first kind that the user may see is the one he starts with. */
const startOrder: WorkOrderPageType[] = ['work_orders', 'wo_public', 'wo_improvement', 'wo_overhaul', 'wo_issue'];

/** Improvements and issues have pages and names of their own. */
const ownPages: Partial<Record<WorkOrderPageType, { path: string; labels: Record<string, string> }>> = {
  wo_improvement: {
    path: 'wo-improvement',
    labels: {
      create: '创建改善提案\nCREATE',
      i_created: '我创建的改善提案\nWO_P.I_CREATED',
      execute: '我执行的改善\nWO_P.TO_EXECUTE',
      all: '所有改善工单\nALL',
      responsible: '我负责的改善\nWO_P.MY_RESPONSIBLE',
      confirm: '需确认的改善\nWO_P.TO_CONFIRM',
    },
  },
  wo_issue: {
    path: 'wo-issue',
    labels: {
      create: '创建事项\nCREATE',
      i_created: '我创建的事项\nWO_P.I_CREATED',
      execute: '我执行的事项\nWO_P.TO_EXECUTE',
      all: '所有事项\nALL',
      responsible: '我负责的事项\nWO_P.MY_RESPONSIBLE',
      confirm: '需确认的事项\nWO_P.TO_CONFIRM',
    },
  },
};

/** Where maintenance starts: requests and work orders, with the number of those that wait. */
@Component({
  selector: 'app-tab-2',
  imports: [UI, SearchHeaderComponent, SyncBarComponent, TilesComponent],
  styles: `
    .heading {
      display: flex;
      align-items: center;
      gap: var(--orb-2);
      min-height: 44px;
      margin-top: 0;
    }
    .heading ion-button {
      margin: 0;
    }
    .heading ion-badge {
      flex: none;
      margin-inline-end: auto;
    }
    .slider {
      display: flex;
      gap: var(--orb-3);
      overflow-x: auto;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
    }
    .slider button {
      flex: 0 0 100%;
      scroll-snap-align: center;
      padding: var(--orb-4);
    }
    .slider h3 {
      margin: 0 0 var(--orb-2);
      font-size: 1rem;
      font-weight: 600;
    }
    ion-segment {
      margin-bottom: var(--orb-3);
    }
  `,
  template: `
    <app-search-header heading="MENU.MAINTENANCE" [brand]="true" />
    <ion-content>
      <ion-refresher slot="fixed" (ionRefresh)="doRefresh($event)"><ion-refresher-content /></ion-refresher>
      <div class="orb-page">
        @if (ongoing_wos.length) {
          <h2 class="orb-heading heading">
            {{ 'WO_P.WO_I_AM_EXECUTING' | translate }}
            <ion-badge>{{ currentPage }}/{{ ongoing_wos.length }}</ion-badge>
            @if (currentPage > 1) {
              <ion-button fill="clear" [attr.aria-label]="'PREVIOUS' | translate" (click)="slide(-1)"
                ><ion-icon slot="icon-only" name="chevron-back"
              /></ion-button>
            }
            @if (currentPage < ongoing_wos.length) {
              <ion-button fill="clear" [attr.aria-label]="'NEXT' | translate" (click)="slide(1)"
                ><ion-icon slot="icon-only" name="chevron-forward-outline"
              /></ion-button>
            }
          </h2>
          <div #slider class="slider" (scroll)="slideByTouch()">
            @for (wo of ongoing_wos; track wo.wo_id) {
              <button type="button" class="orb-press" [routerLink]="['/maintenance/work-order-execute', wo.wo_id]">
                <h3>{{ wo.wo_id }} {{ wo.wo_name }}</h3>
                <div class="orb-note">{{ 'ASSET_P.CODE' | translate }}：{{ wo.asset_code }}</div>
                <div class="orb-note">{{ 'ASSET_P.NAME' | translate }}：{{ wo.asset_name }}</div>
                <div class="orb-note">{{ 'WO_P.WORKED_TIME' | translate }}：{{ wo.wo_worked_time }}</div>
                <div class="orb-badges">
                  @if (wo.priority) {
                    <span class="orb-badge orb-badge-own" [style.--colour]="wo.priority_color">{{ wo.priority }}</span>
                  }
                  <app-badge-status [status]="wo.wo_status" />
                </div>
              </button>
            }
          </div>
        }
        @if (requestTiles.length) {
          <h2 class="orb-heading">{{ 'MENU.REQUESTS' | translate }}</h2>
          <app-tiles [cards]="true" [columns]="2" [tiles]="requestTiles" />
        }
        <h2 class="orb-heading">{{ 'MENU.MAINTENANCE' | translate }}</h2>
        @if (segments.length) {
          <ion-segment [scrollable]="true" [(ngModel)]="userService.jsPage" (ionChange)="reloadIndicator()">
            @for (segment of segments; track segment.key) {
              <ion-segment-button [value]="segment.key">{{ segment.label | translate }}</ion-segment-button>
            }
          </ion-segment>
        }
        <app-tiles [cards]="true" [columns]="2" [tiles]="workOrderTiles" />
      </div>
    </ion-content>
    <app-sync-bar />
  `,
})
export default class Tab2Page implements OnDestroy {
  private admin = inject(AdminService);
  private settings = inject(HomeSettings);
  userService = inject(UserService);
  /**
   * Undefined while ongoing_wos is empty, because the slider is drawn inside that condition, as
   * are the buttons that call slide.
   */
  @ViewChild('slider') private slider?: ElementRef<HTMLElement>;

  /**
   * Calls mayOpen while the fields are being set, so userService has to be declared above it. The
   * rights are read once per page.
   */
  readonly segments = segments.filter(({ key }) => this.mayOpen(key));
  /** The counters of the kind in use. */
  indicators: Record<string, any> = {};
  ongoing_wos: OngoingWorkOrder[] = [];
  /** The card shown, from 1. */
  currentPage = 1;
  private poll?: ReturnType<typeof setInterval>;
  /**
   * Number of the latest read, by which a reply that has been overtaken is recognised.
   */
  private load = 0;

  constructor() {
    // Overwrites the shared kind each time the page is built. With rights to wo_improvement and
    // wo_issue alone, startOrder picks wo_improvement; with rights to none of them, jsPage stays
    // as it was.
    this.userService.jsPage = startOrder.find((key) => this.mayOpen(key)) ?? this.userService.jsPage;
  }
  private mayOpen(key: WorkOrderPageType) {
    return this.userService.getUserRight(this.userService.pages[key]) > 0;
  }

  ionViewWillEnter() {
    this.reloadIndicator();
    // Clears a timer that may still run; overwriting poll would leave the old one going with no
    // handle to stop it.
    this.ionViewWillLeave();
    // A hidden document skips its turn but keeps the timer, so reading resumes at the next tick
    // after it is visible again.
    this.poll = setInterval(() => document.hidden || this.reloadIndicator(), POLL);
  }
  ionViewWillLeave() {
    // Clearing an undefined or finished timer does nothing, so calling this repeatedly or before
    // the first entry is harmless.
    clearInterval(this.poll);
  }
  ngOnDestroy() {
    // Without this, an interval still running would outlive the page and go on sending requests.
    this.ionViewWillLeave();
  }

  doRefresh(pull: Event) {
    return letGo(pull, this.reloadIndicator());
  }
  /** Counters that can't be read stay as they were, and nobody is told. */
  async reloadIndicator() {
    // Timer, pull and segment can each start a read while another is under way. If read 4 answers
    // after read 5 has begun, 4 no longer equals load and its counters, perhaps of another kind,
    // are dropped.
    const load = ++this.load;
    const reply = await this.admin.getIndicators(this.userService.jsPage).catch(() => undefined);
    if (!reply || load !== this.load) return;
    // Replaced as a whole: a counter missing from the new reply becomes undefined rather than
    // keeping its old number.
    this.indicators = reply.data.indicators ?? {};
    const { wo_on_items } = this.indicators;
    // A missing list leaves the cards as they are, while null passes this line and empties them
    // through the fallback below.
    if (wo_on_items === undefined) return;
    this.ongoing_wos = wo_on_items ?? [];
    // Keeps the number within the new list: card 3 with 2 left becomes 2; with none left, min
    // gives 0 and max lifts it to 1.
    this.currentPage = Math.max(1, Math.min(this.currentPage, this.ongoing_wos.length));
  }

  /**
   * Creating and listing one's own requests take a right of exactly 2. The other tiles take any
   * right but 0, and those for all requests, pre-validation and validation need their workflow
   * grant besides.
   */
  get requestTiles(): Tile[] {
    const right = this.userService.getUserRight(rights.requests);
    const { workflows } = this.settings;
    const granted = (workflow: number) => this.userService.getWorkflow(workflow) > 0;
    const { mr_created, nb_mr, mr_prevalid, mr_valid } = this.indicators;
    const list = (type: string, label: string, icon: string, badge?: number) => ({
      label,
      icon,
      badge,
      link: `/request/request-list/${type}`,
    });
    return shown([
      [right === 2, { label: 'MR_P.CREATE', icon: 'add-circle-outline', link: '/request/request-create' }],
      [right === 2, list('my', 'MR_P.MY', 'bookmark-outline', mr_created)],
      [right && granted(workflows.allRequests), list('all', 'MR_P.ALL', 'list-outline', nb_mr)],
      [right && granted(workflows.preValidateRequests), list('pre-validate', 'MR_P.TO_PREVALID', 'checkmark-outline', mr_prevalid)],
      [right && granted(workflows.validateRequests), list('validate', 'MR_P.TO_VALID', 'checkmark-done-outline', mr_valid)],
      [right, list('cancelled', 'MR_P.DECLINED', 'close-circle-outline')],
    ]);
  }

  get workOrderTiles(): Tile[] {
    const { jsPage, pages } = this.userService;
    const { steps } = this.settings;
    const has = (right: number) => this.userService.getUserRight(right) > 0;
    // Asked for the kind in use, so unlike the grants below it can change with the segment.
    const canCreate = this.userService.getJsWorkflow(steps.create, pages[jsPage]);
    // All else is granted for ordinary work orders, and holds for every kind.
    const granted = (step: number) => this.userService.getJsWorkflow(step, pages.work_orders);
    const { nb_created, nb_execute, nb_execute_total, nb_wo, nb_resp, nb_resp_finished, nb_confirm, nb_wp_valid } = this.indicators;
    // True when at least one of the two counters has come. With nb_execute missing and a total of
    // 5 the badge is 0/5; with neither it is false, not a misleading 0/0.
    const isCounted = (nb_execute ?? nb_execute_total ?? null) !== null;
    const toExecute = isCounted && `${nb_execute ?? 0}/${nb_execute_total ?? 0}`;
    // With 2 finished of 7 this gives "2 / 7"; with none finished it is the plain 7.
    const responsible = nb_resp_finished ? `${nb_resp_finished} / ${nb_resp}` : nb_resp;

    // Undefined for work_orders, wo_public and wo_overhaul, which share the general pages; the
    // links and labels below fall back accordingly.
    const own = ownPages[jsPage];
    const create = own
      ? { link: `/maintenance/${own.path}/main/create` }
      : { link: '/maintenance/work-order-create', query: { wo_type: jsPage } };
    // For wo_issue, the type execute leads to /maintenance/wo-issue/list/execute; for work_orders
    // it leads to /maintenance/work-order-list/execute.
    const list = (type: string, label: string, icon: string, badge: unknown) => ({
      label: own?.labels[type] ?? label,
      icon,
      badge,
      link: `/maintenance/${own ? `${own.path}/list` : 'work-order-list'}/${type}`,
    });
    return shown([
      [canCreate, { label: own?.labels['create'] ?? 'WO_P.CREATE', icon: 'add-circle-outline', ...create }],
      [canCreate, list('i_created', 'WO_P.I_CREATED', 'bookmark-outline', nb_created)],
      [granted(steps.execute), list('execute', 'WO_P.TO_EXECUTE', 'construct-outline', toExecute)],
      [granted(steps.all), list('all', 'WO_P.ALL', 'list-outline', nb_wo)],
      [granted(steps.responsible), list('responsible', 'WO_P.MY_RESPONSIBLE', 'flag-outline', responsible)],
      [true, list('confirm', 'WO_P.TO_CONFIRM', 'checkmark-done-outline', nb_confirm)],
      [has(rights.history), { label: 'MENU.HISTORY', icon: 'time-outline', link: '/maintenance/history-list' }],
      [
        has(rights.permits),
        { label: 'WO_P.WORK_PERMITS', icon: 'shield-checkmark-outline', link: '/maintenance/permits-list', badge: nb_wp_valid },
      ],
    ]);
  }

  slide(by: -1 | 1) {
    const cards = this.slider!.nativeElement;
    // Doesn't set currentPage: the movement fires the slider's scroll event, and slideByTouch
    // counts from there. A card is as wide as the slider, so one width reaches its neighbour.
    cards.scrollBy({ left: by * cards.clientWidth, behavior: 'smooth' });
  }
  slideByTouch() {
    const { scrollLeft, clientWidth } = this.slider!.nativeElement;
    // Rounding absorbs the gap between cards and switches halfway: at a width of 360, a scrollLeft
    // of 372 gives 1.03 and so card 2, while 170 still gives card 1.
    this.currentPage = Math.round(scrollLeft / clientWidth) + 1;
  }
}
