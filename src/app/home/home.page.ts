/*
 * Draws the start screen from state that HomeService keeps: the template reads favourites, board
 * numbers and password validity straight from the service, so a reload only refills that state.
 * Entering the view compares the count of writes remembered at the last reading with the present
 * one and reloads when they differ, while a pull reloads in any case. Users with the right to it
 * also get the number of all work orders, fetched beside the board. Quick actions and that right
 * are settled once, when the page is constructed.
 */
import { Component, Injector, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { DialogService } from '../core/dialog.service';
import { HttpErrorInfo } from '../core/failure';
import { standardCode } from '../core/translation.service';
import { UserService } from '../core/user.service';
import { Api } from '../services/api';
import { letGo } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import { BoardComponent } from './board.component';
import { HomeSettings } from './home-settings';
import { HomeService } from './home.service';
import { rights } from './rights';
import { SearchHeaderComponent } from './search-header.component';
import { Survey } from './survey';
import { Tile, TilesComponent, featureTile, shown } from './tiles.component';

/** The features of the menu that stand at the top, too. */
const [PLANS, SPARE_PARTS] = [21, 14];

/** What the user starts the day with. */
@Component({
  selector: 'app-tab-1',
  imports: [UI, BoardComponent, SearchHeaderComponent, TilesComponent],
  styles: `
    .quick {
      max-width: 720px;
      margin: 0 auto;
      padding: 0 var(--orb-2) var(--orb-2);
    }
    .message {
      margin: 0;
      padding: 0 var(--orb-4) var(--orb-4);
    }
  `,
  template: `
    <app-search-header heading="HOMEPAGE" [brand]="true" [nfc]="true">
      @if (quickActions.length) {
        <ion-toolbar><app-tiles class="quick" [columns]="4" [tiles]="quickActions" /></ion-toolbar>
      }
    </app-search-header>
    <ion-content>
      <ion-refresher slot="fixed" (ionRefresh)="doRefresh($event)"><ion-refresher-content /></ion-refresher>
      <div class="orb-page">
        @if (daysBeforeExpiration; as days) {
          <div class="orb-card">
            <div class="orb-row">
              <ion-item>
                <ion-icon slot="start" name="alert-circle" color="warning" />
                <ion-label class="ion-text-wrap">
                  {{ 'EMPLOYEE_P.PASSWORD.WILL_BE_EXPIRED_IN_DAYS' | translate: { days, when: fromNow(days) } }}
                </ion-label>
              </ion-item>
              <ion-button fill="outline" (click)="openPasswordModal()">{{ 'CHANGE' | translate }}</ion-button>
            </div>
          </div>
        }
        <app-tiles class="orb-card" [tiles]="favourites" />
        @let board = basic.getMessageBoard();
        @if (board.message_board_status === 1) {
          <section class="orb-card">
            <ion-item-divider>{{ 'WORKFLOW_P.MESSAGE_BOARD' | translate }}</ion-item-divider>
            <p class="message orb-wrap">{{ board.message_board_content }}</p>
          </section>
        }
        @let approvals = home.dashboard['nb_approvals'];
        @if (approvals || canSeeAllWo) {
          <div class="orb-card">
            @if (approvals) {
              <ion-item button routerLink="/homepage-approvals">
                <ion-label>{{ 'OA审批 · WORKFLOW_P.TO_VALIDATE' | translate }}</ion-label>
                <ion-badge slot="end" color="danger">{{ approvals }}</ion-badge>
              </ion-item>
            }
            @if (canSeeAllWo) {
              <ion-item button routerLink="/maintenance/work-order-list/all">
                <ion-label>{{ 'WO_P.ALL' | translate }}</ion-label>
                <strong slot="end">{{ allWorkOrders }}</strong>
              </ion-item>
            }
          </div>
        }
        @if (home.indicators_loaded) {
          <app-board />
        }
        @if (survey.offered && !survey.hidden) {
          <div class="orb-card">
            <div class="orb-row">
              <ion-item button [detail]="true" (click)="survey.open()">
                <ion-label class="ion-text-wrap">{{
                  '2023年岚拓满意度调查已经开始，我们珍视您的反馈！\\nSURVEY_P.INVITATION' | translate
                }}</ion-label>
              </ion-item>
              <ion-button fill="outline" (click)="hideSurvey()">{{ '隐藏 · HIDE' | translate }}</ion-button>
            </div>
          </div>
        }
      </div>
    </ion-content>
  `,
})
export default class Tab1Page {
  private api = inject(Api);
  basic = inject(BasicService);
  private dialogCtrl = inject(DialogService);
  private userService = inject(UserService);
  private injector = inject(Injector);
  private settings = inject(HomeSettings);
  home = inject(HomeService);
  survey = inject(Survey);
  /** How many writes had been sent when the board was read; -1 before it was. */
  private readAfter = -1;

  /**
   * The initialiser calls the services at once, so `userService`, `settings` and `home` must stay
   * declared above it. Rights that change later don't alter these tiles until the page is
   * constructed anew.
   */
  readonly quickActions: Tile[] = [
    ...shown([
      [
        this.userService.getUserRight(rights.requests) === 2,
        { label: 'MR_P.CREATE', icon: 'megaphone-outline', link: '/request/request-create' },
      ],
      [
        this.userService.getWorkflow(this.settings.workflows.createWorkOrder) > 0,
        { label: 'WO_P.CREATE', icon: 'construct-outline', link: '/maintenance/work-order-create' },
      ],
    ]),
    ...this.home.chosen([PLANS, SPARE_PARTS]).map(featureTile),
  ];
  /**
   * Decides both whether the number is requested and whether its row is shown.
   */
  readonly canSeeAllWo = this.userService.getJsWorkflow(this.settings.steps.all, this.userService.pages.work_orders) > 0;
  /**
   * Stays null, which the template prints as nothing, until a first reply brings a number.
   */
  allWorkOrders: number | null = null;

  /**
   * A getter, so favourites saved elsewhere show up without a reload. The tile to the menu is
   * appended after the filter by rights and therefore remains even for a user with no favourites.
   */
  get favourites(): Tile[] {
    return [...this.home.chosen(this.home.selected_id).map(featureTile), { label: 'MORE', icon: 'apps-outline', link: '/menu1' }];
  }
  /** Days that the password still holds, once there are few left. */
  get daysBeforeExpiration(): number {
    // Before the board is read this is NaN, which fails both comparisons and gives 0. A validity
    // of 6 gives 6, while 7, 0 or a negative number gives 0, and 0 hides the card.
    const days = Number(this.home.password?.validity);
    return days > 0 && days < 7 ? days : 0;
  }
  /** Like "in 3 days". */
  fromNow(days: number): string {
    // The default style always writes the number: 1 gives "in 1 day", not "tomorrow".
    return new Intl.RelativeTimeFormat(standardCode(this.userService.language)).format(days, 'day');
  }

  /** On opening, and again when something was written meanwhile. */
  ionViewWillEnter() {
    // If 4 writes had been sent at the last reading and there are still 4, the old numbers stay; a
    // fifth one causes a reading.
    return this.readAfter === this.api.writes ? undefined : this.loadHomePageBoard();
  }
  /**
   * Skips the comparison of writes, since the numbers may have changed on the server without a
   * write from here.
   */
  doRefresh(pull: Event) {
    return letGo(pull, this.loadHomePageBoard());
  }
  async loadHomePageBoard() {
    // Taken before the requests go out: a write sent while they run makes the counts differ, so
    // the next entry reads again. Taken afterwards, it would be missed.
    this.readAfter = this.api.writes;
    try {
      // Both requests run side by side, and the first to fail rejects the whole. Without the
      // right, a plain `false` stands in for the second and counts as done.
      await Promise.all([this.home.loadHomepage(true), this.canSeeAllWo && this.countWorkOrders()]);
    } catch (e) {
      // Without this reset the next entry would find equal counts and not try again.
      this.readAfter = -1;
      throw e;
    }
  }
  private async countWorkOrders() {
    try {
      const { WorkOrderService } = await import('../services/records/work-order.service'); // loaded only for the few who see this number
      // The class comes with the import above, so it can't be a field like the other services and
      // is fetched from the injector. The rows of this page are not used, just the `all` indicator
      // beside them.
      const { data } = await this.injector.get(WorkOrderService).browse({ p: 1, itemsPerPage: 15, q: '', page_type: 'all', types: [] });
      this.allWorkOrders = data['indicators']?.all ?? this.allWorkOrders;
    } catch (e) {
      // Here the former number stays and the promise still resolves; any other error reaches
      // `loadHomePageBoard`, which resets its count.
      if (!(e as HttpErrorInfo).noAnswer) throw e; // the board tells of a lost network
    }
  }

  async openPasswordModal() {
    const { PasswordModalComponent } = await import('./password-modal.component');
    await this.dialogCtrl.open(PasswordModalComponent, { pwd_change_type: 'resetted' });
  }
  /**
   * The card goes once `survey.hidden` is set; if the question is declined, nothing changes.
   */
  async hideSurvey() {
    if (await this.dialogCtrl.confirm()) await this.survey.hide();
  }
}
