/*
 * Signs the user in and, on a phone, can remember a password for each server. At the start it sets
 * the language and then loads the saved name and passwords. `login` takes the typed password or
 * else the remembered one, and after success it stores that password and opens the tabs. The map
 * `passwords` links these steps: it is looked up by the current server address and emptied when
 * the name changes. Settings and password recovery open as dialogs whose code is loaded on demand.
 */
import { Component, OnInit, ViewChild, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { Capacitor } from '@capacitor/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { BasicService } from '../core/basic.service';
import { DialogService } from '../core/dialog.service';
import { StatusBarService } from '../core/status-bar.service';
import { StorageService } from '../core/storage.service';
import { TranslationService } from '../core/translation.service';
import { UrlService } from '../core/url.service';
import { SAVED_LOGIN, SavedLogin } from '../core/user';
import { SIGNED_OUT, UserService } from '../core/user.service';
import { ShowPasswordComponent } from '../shared/display/show-password.component';
import * as icons from './icons';

/**
 * Key in the secret store; its value is the `passwords` map as JSON.
 */
const SAVED_PASSWORDS = 'login_passwords';
const COVER_MS = 3000;

@Component({
  selector: 'app-login',
  imports: [FormsModule, IonButton, IonCheckbox, IonContent, IonIcon, IonInput, ShowPasswordComponent, TranslatePipe],
  styles: `
    :host {
      --head: clamp(180px, 26vh, 320px);
    }
    ion-content {
      --background: linear-gradient(var(--orb-brand) 0 calc(var(--head) + 112px), var(--ion-background-color) 0);
    }
    .settings {
      position: absolute;
      top: max(env(safe-area-inset-top), 8px);
      right: 8px;
      --color: var(--orb-brand-text);
    }
    .brand {
      display: flex;
      flex-direction: column;
      justify-content: flex-end;
      gap: var(--orb-3);
      height: var(--head);
      color: var(--orb-brand-text);
    }
    .brand img {
      width: 56px;
      height: 56px;
    }
    h1 {
      margin: 0;
      font-size: var(--orb-title);
      font-weight: 700;
    }
    .orb-page {
      max-width: 460px;
    }
    form {
      margin: var(--orb-5) 0 0;
      padding: var(--orb-5) var(--orb-4) var(--orb-3);
      box-shadow: 0 8px 24px rgb(0 0 0 / 8%);
    }
    ion-input {
      margin-bottom: var(--orb-4);
    }
    ion-checkbox {
      min-height: 48px;
    }
    ion-button[expand='block'] {
      margin: var(--orb-2) 0 0;
    }
    .orb-note {
      text-align: center;
    }
  `,
  template: `
    <ion-content>
      <ion-button class="settings" fill="clear" [attr.aria-label]="'LOGIN_P.CONFIGURATION' | translate" (click)="openConfiguration()">
        <ion-icon slot="icon-only" name="settings-outline" aria-hidden="true" />
      </ion-button>
      <div class="orb-page">
        <div class="brand">
          <img src="assets/images/logo.svg" alt="" />
          <h1>{{ 'LOGIN_P.WELCOME' | translate }}</h1>
        </div>
        <form class="orb-card" (ngSubmit)="login()">
          <ion-input
            #name
            name="username"
            fill="outline"
            labelPlacement="stacked"
            inputmode="email"
            autocomplete="username"
            enterkeyhint="next"
            [label]="('LOGIN_P.EMAIL' | translate) + ' / ' + ('LOGIN_P.PHONE' | translate)"
            [(ngModel)]="username"
            (ionChange)="clearBD()"
          >
            <ion-icon slot="start" name="person-outline" aria-hidden="true" />
          </ion-input>
          <ion-input
            #secret
            name="password"
            fill="outline"
            labelPlacement="stacked"
            autocomplete="current-password"
            enterkeyhint="go"
            [label]="'LOGIN_P.PASSWORD' | translate"
            [placeholder]="remembered && '••••••••'"
            [type]="pwdVisible ? 'text' : 'password'"
            [(ngModel)]="password"
          >
            <app-show-password slot="end" [(shown)]="pwdVisible" />
          </ion-input>
          @if (keepsSecrets) {
            <ion-checkbox name="remember_me" labelPlacement="end" [(ngModel)]="remember_me">
              <span class="orb-wrap">{{ '记住密码？\\nLOGIN_P.REMEMBER_PASSWORD' | translate }}</span>
            </ion-checkbox>
          }
          <ion-button expand="block" type="submit">{{ 'LOGIN_P.SIGN_IN' | translate }}</ion-button>
          <ion-button expand="block" fill="clear" (click)="openPwdLost()">{{ 'LOGIN_P.PASSWORD_LOST' | translate }}</ion-button>
        </form>
        <p class="orb-note">{{ userService.mobile_version }}</p>
      </div>
    </ion-content>
  `,
})
export default class LoginPage implements OnInit {
  userService = inject(UserService);
  private basic = inject(BasicService);
  private dialogCtrl = inject(DialogService);
  private nav = inject(NavController);
  private statusBar = inject(StatusBarService);
  private storage = inject(StorageService);
  private translate = inject(TranslationService);
  private urls = inject(UrlService);
  @ViewChild('name') private nameInput!: IonInput;
  @ViewChild('secret') private secretInput!: IonInput;

  username = '';
  password = '';
  pwdVisible = false;
  remember_me = false;
  /** What the phone keeps for this name, by server. It isn't filled in: nobody who picks the phone up may read it. */
  private passwords: Record<string, string> = {};
  /** A browser has no safe place for a password. */
  keepsSecrets = Capacitor.isNativePlatform();

  constructor() {
    // Registers the icons, so that names in the template such as `settings-outline` are found.
    addIcons({ ...icons });
  }
  async ngOnInit() {
    this.statusBar.textColor('white');
    // Set a second time after three seconds, which overrides whatever else has coloured the bar in
    // the meantime.
    setTimeout(() => this.statusBar.textColor('white'), COVER_MS);
    // Holds the promise and doesn't wait for it, so the rest of the start goes on while the
    // language loads.
    const language = this.userService.setLanguage(await this.userService.getStoredLanguage());
    this.translate.setDefaultLang(this.userService.getPhoneLanguage());
    if (sessionStorage.getItem(SIGNED_OUT)) {
      // Removed before the message shows, so reloading the page doesn't announce the same sign-out
      // again.
      sessionStorage.removeItem(SIGNED_OUT);
      // Waits for the language, or the message could appear untranslated.
      language.then(() => this.dialogCtrl.presentToast('DIALOG.LOG_OUT_SUCCESSFULLY'));
    }

    // `purl` is the key of the password map, so the address has to be settled before `keep` uses
    // it below.
    await this.urls.ready;
    const saved = await this.storage.get<SavedLogin>(SAVED_LOGIN);
    if (!saved) return;
    this.username = saved.username;
    // Accepts both `true` and the text 'true'; a missing value counts as false.
    this.remember_me = String(saved.remember_me) === 'true';
    // Without a stored secret the map starts empty.
    this.passwords = JSON.parse((await this.storage.getSecret(SAVED_PASSWORDS)) ?? '{}');
    // Has to follow the two assignments above: `keep` writes the whole map and looks at
    // `remember_me`, so an earlier call would drop the passwords of other servers. It saves the
    // login again without a password, so this branch isn't taken at the next start.
    if (saved.password) this.keep(saved.password); // earlier versions kept it where anybody could read it
  }
  /**
   * Reads the address anew each time, so after a change of server in the settings the password of
   * the new server applies, or '' if there is none. The template only turns it into dots in the
   * placeholder.
   */
  get remembered(): string {
    return this.passwords[this.urls.purl] ?? '';
  }
  private keep(password: string) {
    const { username, remember_me } = this;
    // Stays in memory even if the user doesn't want it remembered; that wish governs only what is
    // stored.
    this.passwords[this.urls.purl] = password;
    this.storage.set(SAVED_LOGIN, { username, remember_me });
    // The map is written as a whole, with the entries of all servers. Without the wish to
    // remember, null takes the place of the whole map, not just of this server's entry.
    this.storage.setSecret(SAVED_PASSWORDS, remember_me ? JSON.stringify(this.passwords) : null);
  }

  async login() {
    const { username } = this;
    // A typed password wins. With an empty field the remembered one is used, so a returning user
    // can just press the button.
    const password = this.password || this.remembered;
    // `void` drops the promise of the focus call; the method ends here and nothing is sent.
    if (!username) return void this.nameInput.setFocus();
    if (!password) return void this.secretInput.setFocus();
    const signedIn = await this.dialogCtrl.run(() => this.userService.login({ username, password }));
    // After a failed sign-in the page stays as it is and nothing is stored.
    if (!signedIn) return;
    this.keep(password); // not waited for: a store that fails keeps nobody out
    // Replaces the login page in the history, so that going back doesn't lead to it.
    await this.nav.navigateRoot('/tabs', { replaceUrl: true });
  }

  /** Whoever types another name gets nothing that is stored for the last one: neither settings nor passwords, nor the wish to keep them. */
  clearBD() {
    this.basic.dropCopy();
    // Must come before the map is emptied. The tick is removed only if passwords were loaded: a
    // new user who ticks the box first and then types his name keeps it. The store itself isn't
    // touched until the next `keep`.
    if (Object.keys(this.passwords).length) this.remember_me = false;
    this.passwords = {};
  }
  async openConfiguration() {
    this.userService.normalHeader();
    const { ConfigurationModalComponent } = await import('./configuration.component');
    await this.dialogCtrl.open(ConfigurationModalComponent);
    // Undoes the header look that was set for the dialog, since this page has a coloured top.
    this.statusBar.textColor('white');
  }
  async openPwdLost() {
    this.userService.normalHeader();
    const { default: page } = await import('./password-lost.page');
    await this.dialogCtrl.open(page);
    this.statusBar.textColor('white');
  }
}
