import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { HomeService } from '../core/home.service';
import { UI } from '../shared/ui';

/** Stands where a feature of the menu has no pages yet. */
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
    <app-header [title]="entry?.label ?? ''" />
    <ion-content>
      <div>
        <ion-icon [icon]="entry?.url ?? 'construct-outline'" aria-hidden="true" />
        {{ 'DIALOG.NOT_BUILT_YET' | translate }}
      </div>
    </ion-content>
  `,
})
export default class NotBuiltPage {
  private path = inject(Router).currentNavigation()?.finalUrl?.toString().split('?')[0];
  /** The feature whose list was asked for. */
  entry = [...inject(HomeService).pages.values()].find(({ router }) => router.join('/') === this.path);
}
