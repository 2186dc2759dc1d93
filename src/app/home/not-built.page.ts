/*
 * Tells the user that a page isn't built yet, under the title of the area that its address belongs
 * to.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { UI } from '../shared/ui';

/** Stands where an address leads to no page. */
@Component({
  selector: 'app-not-built',
  imports: [UI],
  styles: `
    div {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--orb-4);
      padding: 96px var(--orb-5);
      text-align: center;
      color: var(--orb-quiet);
    }
    ion-icon {
      font-size: 48px;
    }
  `,
  template: `
    <app-header [title]="title" />
    <ion-content>
      <div>
        <ion-icon name="construct-outline" />
        {{ 'DIALOG.NOT_BUILT_YET' | translate }}
      </div>
    </ion-content>
  `,
})
export default class NotBuiltPage {
  /**
   * Read while the page is being created, because the router holds a current navigation only until
   * it ends. /stock/count?id=1 splits into "", "stock", "count" and "id=1"; the second part gives
   * MENU.STOCK.
   */
  private area = String(inject(Router).currentNavigation()?.finalUrl).split(/[/?]/)[1];
  title = `MENU.${this.area.toUpperCase()}`;
}
