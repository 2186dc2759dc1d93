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
    ion-badge {
      position: absolute;
      top: 0;
      inset-inline-end: 0;
      padding: 3px 5px;
      font-size: min(var(--orb-small), 14px); /* larger letters would lie over the next button */
      pointer-events: none;
    }
  `,
  template: `
    <ion-button [attr.aria-label]="'NOTIFICATIONS' | translate" routerLink="/collaboration/notification">
      <ion-icon slot="icon-only" name="notifications-outline" />
    </ion-button>
    @if (unread) {
      <ion-badge color="danger">{{ 'NEW' | translate }}</ion-badge>
    }
  `,
})
export class NotificationsComponent {
  private chats = inject(ChatsService);
  private notificationService = inject(NotificationService);

  get unread(): boolean {
    return this.notificationService.getNbUnread() > 0 || this.chats.totalUnreadCount > 0;
  }
}
