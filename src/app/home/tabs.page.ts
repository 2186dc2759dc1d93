/*
 * Frames the signed-in app with an outlet and a tab bar whose entries depend on the user's rights.
 * The flags and the tab list are worked out once, at construction, from the user and home
 * services. Taps on the bar go through `open`, the extra button through `openH5`. Since the
 * outlet's pages do not hear when this frame is entered or left, `tell` passes those two events on
 * to the visible one.
 */
import { Component, ElementRef, Injector, inject } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { NavController } from '@ionic/angular/nav-controller';
import { DialogService } from '../core/dialog.service';
import { IabService } from '../core/iab.service';
import { UrlService } from '../core/url.service';
import { UserService } from '../core/user.service';
import { UI } from '../shared/ui';
import { HomeService } from './home.service';
import { rights } from './rights';

/** Any of these grants shows the maintenance tab. */
const WORK_ORDER_WORKFLOWS = [5, 9, 10, 16, 21];
/**
 * These are checked with `has`, the workflows above with `granted`; one hit in either list is
 * enough.
 */
const WORK_ORDER_RIGHTS = [rights.history, rights.execution];

/** The frame of the signed-in app. `ion-tabs` would bring along every other component, for which the first page had to wait. */
@Component({
  selector: 'app-tabs',
  imports: [UI, IonRouterOutlet, IonTabBar, IonTabButton],
  styles: `
    ion-router-outlet {
      position: relative;
      flex: 1;
    }
    ion-tab-bar {
      height: 64px;
      padding-bottom: env(safe-area-inset-bottom);
    }
    .action {
      flex: 1 1 0;
      min-width: min-content;
      max-width: 168px;
      padding: 0;
      border: 0;
      background: none;
      color: var(--ion-tab-bar-color);
      font: inherit;
      font-size: min(var(--orb-small), 14px); /* its meaning needs a second line */
      line-height: 1.2;
      white-space: pre-line;
      word-break: keep-all;
    }
    .action ion-icon {
      display: block;
      margin: 0 auto 2px;
      font-size: 24px;
    }
  `,
  template: `
    <ion-router-outlet #pages tabs="true" />
    <ion-tab-bar [selectedTab]="pages.getActiveStackId()">
      @for (tab of tabs; track tab.name) {
        @if (tab.name === 'tab4' && flag_h5) {
          <button type="button" class="action" (click)="openH5()">
            <ion-icon name="people-outline" />{{ '人才管理\\nEMPLOYEES' | translate }}
          </button>
        }
        <ion-tab-button [tab]="tab.name" [href]="'/tabs/' + tab.name" (ionTabButtonClick)="open($any($event).detail)">
          <ion-icon [name]="tab.icon" />
          <ion-label>{{ tab.label | translate }}</ion-label>
        </ion-tab-button>
      }
    </ion-tab-bar>
  `,
})
export default class TabsPage {
  private dialogCtrl = inject(DialogService);
  private homeService = inject(HomeService);
  private iab = inject(IabService);
  private nav = inject(NavController);
  private url = inject(UrlService);
  private userService = inject(UserService);
  private host: HTMLElement = inject(ElementRef).nativeElement;

  /**
   * Field initialisers run from top to bottom, so `has` and `granted` must stand above the flags
   * that call them. As arrow functions they keep `this` when handed to `some`.
   */
  private has = (right: number) => this.userService.getUserRight(right) > 0;
  /** A grant may also list the work-order types for which it holds. */
  private granted = (workflow: number) => this.userService.user.workflows.some(({ i, v }) => i === workflow && Number(v) !== 0);

  flag_mr = this.has(rights.requests);
  /**
   * `granted` refuses only what converts to 0. A `v` of '0' is no grant, while a list such as
   * '3,4' becomes NaN, which differs from 0 and so counts as one.
   */
  flag_wo = WORK_ORDER_WORKFLOWS.some(this.granted) || WORK_ORDER_RIGHTS.some(this.has);
  flag_stock = this.homeService.group('stock').length > 0;
  flag_h5 = this.has(rights.talents);
  /**
   * Tabs without `hidden` always pass the filter. With requests refused but one work-order grant,
   * tab2 stays, because both flags must be false to hide it. Rights that change later do not alter
   * this list.
   */
  tabs = [
    { name: 'tab1', label: 'HOMEPAGE', icon: 'home-outline' },
    { name: 'tab2', label: 'MENU.MAINTENANCE', icon: 'construct-outline', hidden: !this.flag_mr && !this.flag_wo },
    { name: 'tab3', label: 'STOCK', icon: 'cube-outline', hidden: !this.flag_stock },
    { name: 'tab4', label: 'MENU.ME', icon: 'person-outline' },
  ].filter(({ hidden }) => !hidden);

  constructor() {
    // `inject` works only while the constructor runs. The imports below finish later, so the
    // injector is fetched now and kept for them.
    const injector = inject(Injector);
    // A photo, or whatever else had no network, may have waited for this start.
    import('../services/native-attachments').then(({ NativeAttachmentsService }) => injector.get(NativeAttachmentsService));
    // Asking the injector for the service is what creates it; the result is not needed here.
    import('../services/offline/sync-workorder.service').then(({ SyncWorkorderService }) => injector.get(SyncWorkorderService));
  }

  /**
   * A tap on the tab that is already open does nothing. Any other tab becomes the new root of the
   * navigation.
   */
  open({ selected, href }: { selected: boolean; href: string }) {
    if (!selected) this.nav.navigateRoot(href);
  }
  /** The server's own web pages about people and their talents. */
  openH5() {
    // The token is fetched anew at each tap, and the browser opens only once it has arrived.
    // Encoding keeps characters such as & or + in it from breaking up the query.
    return this.dialogCtrl.run(async () => {
      const { token } = (await this.homeService.getH5TalentToken()).data;
      await this.iab.create(`${this.url.purl}/talent-h5/?token=${encodeURIComponent(token)}&source=app`);
    });
  }

  /** The framework tells only this page that it is shown or covered; the open tab is told here. */
  ionViewWillEnter() {
    this.tell('ionViewWillEnter');
  }
  ionViewWillLeave() {
    this.tell('ionViewWillLeave');
  }
  /**
   * Ionic's outlet listens for these events on the page element itself, so the event goes straight
   * to the outlet's direct child that is not hidden. Before a first page exists there is no match,
   * and nothing is sent.
   */
  private tell(event: string) {
    this.host.querySelector('ion-router-outlet > :not(.ion-page-hidden)')?.dispatchEvent(new CustomEvent(event));
  }
}
