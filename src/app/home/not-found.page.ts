import { Component } from '@angular/core';
import { UI } from '../shared/ui';

/** Stands where an address leads to no page. */
@Component({
  selector: 'app-not-found',
  imports: [UI],
  styles: `
    div {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--orb-4);
      padding: 96px var(--orb-5);
      color: var(--orb-quiet);
    }
    ion-icon[name='search-outline'] {
      font-size: 48px;
    }
  `,
  template: `
    <app-header title="DIALOG.NO_SUCH_PAGE" />
    <ion-content>
      <div>
        <ion-icon name="search-outline" />
        <ion-button routerLink="/tabs" routerDirection="root">
          <ion-icon slot="start" name="home-outline" />
          {{ 'HOMEPAGE' | translate }}
        </ion-button>
      </div>
    </ion-content>
  `,
})
export default class NotFoundPage {}
