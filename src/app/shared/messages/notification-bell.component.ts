/*
 * Draws the bell button, which opens the notification page, and lays a red dot over it while a
 * notification or a chat message is unread. Both counts come from the services that the push node
 * and the server feed; nothing is kept here. The dot lets taps through to the button beneath it.
 */
import { Component, inject } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { ChatsService } from './chats.service';
import { NotificationService } from './notification.service';

/** Stands at the end of a page's head: the way to notifications and chats, with a mark while any is unread. */
@Component({
  selector: 'app-notifications',
  imports: [IONIC],
  styles: `
    :host {
      position: relative;
      display: flex; /* as high as its button, however large the letters are */
    }
    .mark {
      position: absolute;
      top: 10px;
      inset-inline-end: 10px;
      width: 10px;
      height: 10px;
      border-radius: 50%;
      background: var(--ion-color-danger);
      pointer-events: none;
    }
    :host-context(.orb-brand-header) .mark {
      background: currentcolor; /* red on red isn't seen */
    }
  `,
  template: `
    <ion-button [attr.aria-label]="'NOTIFICATIONS' | translate" routerLink="/collaboration/notification">
      <ion-icon slot="icon-only" name="notifications-outline" />
    </ion-button>
    @if (unread) {
      <span class="mark"
        ><span class="orb-hidden">{{ 'NEW' | translate }}</span></span
      >
    }
  `,
})
export class NotificationsComponent {
  private chats = inject(ChatsService);
  private notificationService = inject(NotificationService);

  /**
   * A getter, so that the template asks again at each change detection and the dot goes without
   * any event once both counts are 0.
   */
  get unread(): boolean {
    return this.notificationService.getNbUnread() > 0 || this.chats.totalUnreadCount > 0;
  }
}
