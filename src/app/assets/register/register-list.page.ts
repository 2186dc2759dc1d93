/*
 * Start page of the register: an asset browser from which an asset is opened by choosing it or
 * scanning its code. A tag that was read starts a search in the browser instead. The button for a
 * new asset depends on the settings.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AssetBrowserComponent } from '../../shared/assets/asset-browser.component';
import { UI } from '../../shared/ui';
import { AssetSettings } from '../asset-settings';

/** The asset register. */
@Component({
  selector: 'app-register-list',
  imports: [UI, AssetBrowserComponent],
  template: `
    <app-header heading="MENU.REGISTER" />
    <app-asset-browser
      #browser
      [query]="{ data_type: 'select' }"
      [whole]="true"
      (chosen)="openItem($event.code)"
      (scanned)="openItem($event)"
      (tagged)="browser.search($event.asset_code)"
    >
      @if (canCreateAsset) {
        <ion-button [attr.aria-label]="'ADD' | translate" routerLink="/assets/register-create">
          <ion-icon slot="icon-only" name="add" />
        </ion-button>
      }
    </app-asset-browser>
  `,
})
export default class RegisterListPage {
  private router = inject(Router);
  canCreateAsset = inject(AssetSettings).mayCreate;

  /**
   * The code is passed as a path segment of its own, so the router encodes it: "A1/2" stays one
   * segment and does not become two.
   */
  openItem(code: string) {
    return this.router.navigate(['/assets/register', code]);
  }
}
