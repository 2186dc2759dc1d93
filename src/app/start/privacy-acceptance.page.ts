/*
 * Puts the privacy notice in front of the user and acts on the answer. The phone's language is
 * read once, while the fields are set up, and then decides three things: the policy that the link
 * opens, the language of the app, and the page that follows consent. Agreeing stores a flag before
 * it navigates; disagreeing stores nothing and, once confirmed, asks the system to close the app.
 */
import { Component, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { DialogService } from '../core/dialog.service';
import { IabService } from '../core/iab.service';
import { privacyPolicy } from '../core/settings';
import { StorageService } from '../core/storage.service';
import { TranslationService } from '../core/translation.service';
import { UserService } from '../core/user.service';

@Component({
  selector: 'app-privacy-acceptance',
  imports: [IonButton, IonContent, TranslatePipe],
  styles: `
    .orb-page {
      display: flex;
      flex-direction: column;
      min-height: 100%;
      max-width: 560px;
      padding-top: max(env(safe-area-inset-top), 40px);
    }
    img {
      width: 64px;
      height: 64px;
      padding: var(--orb-2);
      border-radius: 16px;
      background: var(--orb-brand);
    }
    h1 {
      font-size: var(--orb-title);
      font-weight: 700;
    }
    .text {
      flex: 1;
      line-height: 1.6;
    }
  `,
  template: `
    <ion-content>
      <div class="orb-page">
        <img src="assets/images/logo.svg" alt="" />
        <h1>{{ 'PRIVACY_P.IMPORTANT_NOTICE' | translate }}</h1>
        <div class="text" [innerHTML]="'PRIVACY_P.POLICY_CONTENT' | translate"></div>
        @if (policy) {
          <ion-button fill="clear" (click)="iab.create(policy)">{{ 'EMPLOYEE_P.PRIVACY_POLICY' | translate }}</ion-button>
        }
        <ion-button expand="block" (click)="agree()">{{ 'CHAT_P.AGREE' | translate }}</ion-button>
        <ion-button expand="block" fill="outline" (click)="disagree()">{{ 'PRIVACY_P.DISAGREE' | translate }}</ion-button>
      </div>
    </ion-content>
  `,
})
export default class PrivacyAcceptancePage {
  private dialogCtrl = inject(DialogService);
  private nav = inject(NavController);
  private storage = inject(StorageService);
  private userService = inject(UserService);
  iab = inject(IabService);
  /**
   * The order of these fields matters: userService has to be injected before this line, and policy
   * below needs the language.
   */
  language = this.userService.getPhoneLanguage();
  /**
   * When this is falsy, the template leaves out the button that opens the policy.
   */
  policy = privacyPolicy(this.language);

  constructor() {
    this.userService.setLanguage(this.language);
    inject(TranslationService).setDefaultLang(this.language);
  }

  async agree() {
    // Awaited, so that the flag is stored before the guards of the login route run. If the write
    // fails, the user stays here.
    await this.storage.set('privacy_agreed', true);
    // With 'cn' the slider comes first and leads on to the login; any other language, such as
    // 'en', goes straight to the login.
    this.nav.navigateRoot(this.language === 'cn' ? '/home/welcome-slider' : '/login', { replaceUrl: true });
  }
  async disagree() {
    if (await this.dialogCtrl.ask('DIALOG.ARE_YOU_SURE')) App.exitApp().catch(() => {}); // iPhones leave that to the user
  }
}
