/*
 * Lets the user pick the app's language from a modal that lists each one under its own name. A tap
 * hands the code to UserService, closes the modal and then has the same service run normalHeader.
 * The footer shows the language that was set when the modal opened. However the modal goes away,
 * its destruction decides whether the status bar text turns white.
 */
import { Component, inject, OnDestroy } from '@angular/core';
import { Router } from '@angular/router';
import { IonModalToken } from '@ionic/angular/common';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IONIC } from '../../core/ionic';
import { StatusBarService } from '../../core/status-bar.service';
import { UserService } from '../../core/user.service';
import { HeaderComponent } from '../page/header.component';

export const languages = {
  cn: '简体中文',
  hk: '繁體中文',
  ja: '日本語',
  kr: '한국어',
  th: 'ภาษาไทย',
  vi: 'Tiếng Việt',
  id: 'Bahasa Indonesia',
  en: 'English',
  es: 'Español',
  fr: 'Français',
  de: 'Deutsch',
};

@Component({
  selector: 'app-language-modal',
  imports: [IONIC, IonFooter, HeaderComponent],
  template: `
    <app-header heading="EMPLOYEE_P.CHOOSE_LANGUAGE" />
    <ion-content>
      <div class="orb-card">
        @for (language of languages; track language[0]) {
          <ion-item button [detail]="true" (click)="setLanguage(language[0])">{{ language[1] }}</ion-item>
        }
      </div>
    </ion-content>
    <ion-footer class="orb-end">"{{ currentLang }}"</ion-footer>
  `,
})
export class LanguageModalComponent implements OnDestroy {
  private dialog = inject(IonModalToken);
  private router = inject(Router);
  private statusBar = inject(StatusBarService);
  private userService = inject(UserService);
  /**
   * Pairs of code and name, in the order written above: the first is ['cn', '简体中文'].
   */
  readonly languages = Object.entries(languages);
  currentLang = this.userService.getLanguage();

  setLanguage(code: string) {
    this.userService.setLanguage(code);
    this.dialog.dismiss();
    this.userService.normalHeader();
  }
  ngOnDestroy() {
    // The whole URL is compared, so '/tabs/tab4?x=1' wouldn't match.
    if (this.router.url === '/tabs/tab4') this.statusBar.textColor('white');
  }
}
