import { Component, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { SplashScreen } from '@capacitor/splash-screen';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { Platform } from '@ionic/angular/platform';
import { filter } from 'rxjs';
import { SessionEnd } from './core/session-end.service';
import { StatusBarService } from './core/status-bar.service';
import { StorageService } from './core/storage.service';
import { TranslationService } from './core/translation.service';
import { UserService } from './core/user.service';
import { NotificationService } from './shared/messages/notification.service';

/** Pages whose head is in the brand's red: the status bar's text is white there. */
const redPages = ['/', '/login', '/tabs', '/tabs/tab1', '/tabs/tab2', '/tabs/tab4'];
const STARTED = 'orb_started';

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet],
  styles: `
    .orb-app-loading {
      position: fixed;
      inset: 0;
      z-index: 10000; /* over every page, under alerts and toasts */
      background: var(--orb-brand);
    }
    @media (prefers-color-scheme: dark) {
      .orb-app-loading {
        background: #121316; /* like the phone's start picture before it */
      }
    }
  `,
  template: `
    <ion-app>
      <ion-router-outlet />
      @if (!loaded) {
        <div class="orb-app-loading"></div>
      }
    </ion-app>
  `,
})
export class RootComponent {
  private router = inject(Router);
  private userService = inject(UserService);
  private statusBar = inject(StatusBarService);
  /** The cover lies over the first pages of a run, not over those after a sign-out, which loads the app anew. */
  loaded = sessionStorage.getItem(STARTED) !== null;

  constructor() {
    inject(NotificationService); // follows the session
    inject(SessionEnd);
    const platform = inject(Platform);
    platform.ready().then(() => {
      this.statusBar.overlaysWebView();
      if (Capacitor.isNativePlatform()) SplashScreen.hide();
    });
    platform.backButton.subscribeWithPriority(10, (goBack) => this.back(goBack));
    this.router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(({ urlAfterRedirects }) => {
      const white = redPages.includes(urlAfterRedirects) || !this.userService.light_mode;
      this.statusBar.textColor(white ? 'white' : 'black');
      if (!this.loaded) setTimeout(() => this.uncover(), 3000 - performance.now()); // on a weak line the first page comes later
    });
    document.addEventListener('ionViewDidEnter', ({ target }) => this.nameWindow(target as Element), { capture: true });
    const translate = inject(TranslationService);
    this.userService.getStoredLanguage().then((code) => translate.use(code));
    inject(StorageService)
      .get('velto_is_dark')
      .then((dark) => dark === true && this.userService.setDark(true));
  }

  /** Gives the window the page's name: screen readers say it, and it tells several windows apart. */
  private nameWindow(page: Element) {
    const heading = page.querySelector('h1')?.textContent.trim();
    document.title = heading ? `${heading} – darevev` : 'darevev';
  }
  private uncover() {
    sessionStorage.setItem(STARTED, '1');
    this.loaded = true;
  }

  /** The phone's back button on the pages that have nothing below them; elsewhere the framework goes back. */
  private back(goBack: () => void) {
    const { url } = this.router;
    if (url === '/tabs/tab1' || url === '/login') App.minimizeApp();
    else if (url.includes('/tabs/')) this.router.navigate(['/tabs/tab1']);
    else goBack();
  }
}
