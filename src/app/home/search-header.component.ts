import { Component, Input, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { IONIC } from '../core/ionic';
import { NotificationsComponent } from '../shared/messages/notification-bell.component';

/** The head of the tabs and the menu: the way into the global search. Further buttons stand inside, at its end. */
@Component({
  selector: 'app-search-header',
  imports: [IONIC, NotificationsComponent],
  styles: `
    .search {
      display: flex;
      align-items: center;
      gap: var(--orb-2);
      width: calc(100% - var(--orb-3));
      min-height: 44px;
      margin-inline-start: var(--orb-3);
      padding: 0 var(--orb-3);
      border: 0;
      border-radius: 10px;
      background: color-mix(in srgb, currentcolor 10%, transparent);
      color: inherit;
      font: inherit;
      text-align: start;
    }
    .orb-brand-header .search {
      background: color-mix(in srgb, currentcolor 20%, transparent);
    }
    ion-icon {
      font-size: 20px;
    }
  `,
  template: `
    <ion-header [class.orb-brand-header]="brand">
      <h1 class="orb-hidden">{{ heading | translate }}</h1>
      <ion-toolbar>
        @if (back) {
          <ion-buttons slot="start"><ion-back-button defaultHref="/tabs" [attr.aria-label]="'BACK' | translate" /></ion-buttons>
        }
        <button type="button" class="search" routerLink="/homepage-search-modal">
          <ion-icon name="search-outline" />{{ 'SEARCH' | translate }}
        </button>
        <ion-buttons slot="end">
          @if (nfc && basic.readsTags) {
            <ion-button
              [attr.aria-label]="'DIALOG.SCANNING_NFC_TAG' | translate"
              routerLink="/homepage-search-modal"
              [queryParams]="{ nfc: true }"
            >
              <ion-icon slot="icon-only" name="radio-outline" />
            </ion-button>
          }
          @if (!back) {
            <ion-button [attr.aria-label]="'TASK_P.SCAN' | translate" routerLink="/homepage-search-modal" [queryParams]="{ scan: true }">
              <ion-icon slot="icon-only" name="scan" />
            </ion-button>
          }
          <ng-content select="ion-button" />
          <app-notifications />
        </ion-buttons>
      </ion-toolbar>
      <ng-content />
    </ion-header>
  `,
})
export class SearchHeaderComponent {
  basic = inject(BasicService);
  /** Read out by screen readers; nobody sees it. */
  @Input({ required: true }) heading!: string;
  @Input() brand = false;
  /** A page of its own, with a way back instead of the scanner. */
  @Input() back = false;
  /** Offers to read NFC tags, if the customer uses them. */
  @Input() nfc = false;
}
