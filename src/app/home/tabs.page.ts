import { Component, ElementRef, inject } from '@angular/core';
import { IonTabBar, IonTabButton, IonTabs } from '@ionic/angular';
import { UI } from '../shared/ui';

@Component({
  selector: 'app-tabs',
  imports: [UI, IonTabs, IonTabBar, IonTabButton],
  template: `
    <ion-tabs>
      <ion-tab-bar slot="bottom">
        <ion-tab-button tab="tab1">
          <ion-icon name="home" />
          <ion-label>{{ 'HOME' | translate }}</ion-label>
        </ion-tab-button>
      </ion-tab-bar>
    </ion-tabs>
  `,
})
export default class TabsPage {
  private host: HTMLElement = inject(ElementRef).nativeElement;

  /** The framework tells only this page that it is entered again; the open tab is told here. */
  ionViewWillEnter() {
    this.host.querySelector('ion-router-outlet > :not(.ion-page-hidden)')?.dispatchEvent(new CustomEvent('ionViewWillEnter'));
  }
}
