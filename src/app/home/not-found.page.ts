import { Component } from '@angular/core';
import { UI } from '../shared/ui';

/** Stands where an address leads to no page. */
@Component({
  selector: 'app-not-found',
  imports: [UI],
  styles: `
    p ion-icon {
      font-size: 48px;
    }
  `,
  template: `
    <app-header heading="DIALOG.NO_SUCH_PAGE" />
    <ion-content>
      <div class="orb-end">
        <p><ion-icon name="search-outline" /></p>
        <ion-button routerLink="/tabs" routerDirection="root">
          <ion-icon slot="start" name="home-outline" />
          {{ 'HOMEPAGE' | translate }}
        </ion-button>
      </div>
    </ion-content>
  `,
})
export default class NotFoundPage {}
