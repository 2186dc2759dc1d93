/*
 * Shows notifications and chat threads on two segments of one page, the second being there for
 * users who may chat. Both lists live in services, from which the template reads entries and
 * unread counts directly; the page itself holds little more than the chosen segment. The chat list
 * stays in the document and is hidden by a class while the other segment is shown, whereas the
 * notifications are built anew on each change. A tap on a notification goes through targetOf to
 * the router, a tap on a thread follows its link.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { DialogService } from '../core/dialog.service';
import { UserService } from '../core/user.service';
import { PictureComponent } from '../shared/files/picture.component';
import { ChatMessage, ChatThread } from '../shared/messages/chat';
import { ChatClient } from '../shared/messages/chat-client';
import { ChatsService } from '../shared/messages/chats.service';
import { messageTime } from '../shared/messages/message-time';
import { Notification, NotificationService } from '../shared/messages/notification.service';
import { UI } from '../shared/ui';
import { targetOf } from './notification-target';

/** In the list, these stand for what a message holds beside its text. A `Map`: senders name the type, and an object knows "constructor". */
const tags = new Map([
  ['voice', 'CHAT_P.VOICE'],
  ['image', 'CHAT_P.IMAGE'],
  ['custom', 'SHARE'],
]);

/** Where the bell leads: what the server has told the user, and what colleagues have. */
@Component({
  selector: 'app-notification',
  imports: [UI, PictureComponent],
  styles: `
    ion-segment {
      max-width: 720px;
      margin-inline: auto;
    }
    ion-segment ion-badge {
      vertical-align: middle;
    }
    app-list.away {
      display: none;
    }
    /* Its first words tell enough. */
    .last {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
    }
    .name {
      display: flex;
      gap: var(--orb-2);
      align-items: baseline;
      justify-content: space-between;
      flex-wrap: wrap;
    }
  `,
  template: `
    <app-header heading="NOTIFICATIONS" />
    @if (chats.isAllowed) {
      <ion-segment [(ngModel)]="segmentModel">
        <ion-segment-button value="notification">
          <ion-label>
            {{ 'NOTIFICATIONS' | translate }}
            @if (notificationService.getNbUnread(); as unread) {
              <ion-badge color="danger">{{ unread }}</ion-badge>
            }
          </ion-label>
        </ion-segment-button>
        <ion-segment-button value="chat">
          <ion-label>
            {{ 'CHATS' | translate }}
            @if (chats.totalUnreadCount > 0) {
              <ion-badge color="danger">{{ chats.totalUnreadCount }}</ion-badge>
            }
          </ion-label>
        </ion-segment-button>
      </ion-segment>
    }
    @if (segmentModel === 'notification') {
      <ion-content>
        @if (notificationService.notifications.length) {
          <div class="orb-card">
            @for (notification of notificationService.notifications; track notification) {
              <ion-item button [detail]="!!targetOf(notification)" (click)="readNotification(notification)">
                <ion-label class="ion-text-wrap">
                  {{ notification.alert }}
                  <div class="orb-badges orb-note">
                    {{ notification.time | convertDatetime: 'date_time_s' }}
                    @if (!notification.read) {
                      <ion-badge color="danger">{{ 'NEW' | translate }}</ion-badge>
                    }
                  </div>
                </ion-label>
              </ion-item>
            }
          </div>
        } @else {
          <p class="orb-end">{{ 'NO_NOTIFICATIONS_RECEIVED' | translate }}</p>
        }
      </ion-content>
    }
    @if (chats.isAllowed) {
      <app-list [list]="chats.list" [class.away]="segmentModel !== 'chat'">
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" routerLink="/collaboration/chat-create">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
        <ng-template [rowOf]="chats.list" let-thread>
          <div class="orb-row">
            <ion-item button [routerLink]="['/collaboration/chat-discussion', thread.id]">
              <app-picture slot="start" [path]="thread.base64" [icon]="thread.type === 'group' ? 'people-outline' : 'person-outline'" />
              <ion-label class="ion-text-wrap">
                <div class="name">
                  <h2>{{ thread.name }}</h2>
                  @if (thread.lastMessage; as last) {
                    <span class="orb-note">{{ dayOf(last) }}</span>
                  }
                </div>
                @if (thread.lastMessage; as last) {
                  <p class="last">
                    {{ last.text }}
                    @if (tagOf(last); as tag) {
                      [{{ tag | translate }}]
                    }
                  </p>
                }
              </ion-label>
              @if (thread.unReadMsgCount > 0) {
                <ion-badge slot="end" color="danger">{{ thread.unReadMsgCount }}</ion-badge>
              }
            </ion-item>
            <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="deleteDiscussion(thread)">
              <ion-icon slot="icon-only" name="trash-outline" />
            </ion-button>
          </div>
        </ng-template>
      </app-list>
    }
  `,
})
export default class NotificationPage {
  /**
   * Needed here for deleting a discussion; the threads and their counts come from chats.
   */
  private client = inject(ChatClient);
  private dialogCtrl = inject(DialogService);
  private router = inject(Router);
  private userService = inject(UserService);
  chats = inject(ChatsService);
  notificationService = inject(NotificationService);
  /** The page opens with the list in which something is new. */
  segmentModel =
    this.chats.isAllowed && this.chats.totalUnreadCount > 0 && !this.notificationService.getNbUnread() ? 'chat' : 'notification';
  /**
   * A template reaches members of its class, not imports of the module, so the function is held as
   * a field.
   */
  targetOf = targetOf;

  /**
   * Fields are set before this body runs, so the segment has been chosen by now. With 3 unread
   * chats and no unread notification it is 'chat'; with 2 unread notifications besides, it is
   * 'notification'. It is chosen once, and counts that change later don't move the user to the
   * other segment.
   */
  constructor() {
    // The list belongs to ChatsService and not to this page, so what was entered on an earlier
    // visit could still be in it and is emptied here.
    this.chats.list.myInput = '';
  }

  /**
   * The service is told first, and for every notification, even one whose type has no page. In
   * that case the user simply stays here. The template asks the same targetOf whether to draw the
   * arrow of the row, so arrow and navigation agree.
   */
  async readNotification(notification: Notification) {
    this.notificationService.search(notification);
    const target = targetOf(notification);
    // The array is passed as it is: for type 'issue' and id 7 the router receives ['/stock/issue',
    // 7].
    if (target) await this.router.navigate(target);
  }

  /**
   * The language is read on each call, so the text follows the one in force when the row is drawn.
   */
  dayOf({ sentAt }: ChatMessage): string {
    return messageTime(sentAt, this.userService.language, true);
  }
  /**
   * A voice message gives 'CHAT_P.VOICE', which the template translates and puts in brackets after
   * the text. Types not in the map, such as 'text' and 'file', give undefined and no brackets. A
   * message without a type does the same, since a Map simply finds nothing under undefined.
   */
  tagOf({ type }: ChatMessage): string | undefined {
    return tags.get(type!);
  }
  /**
   * Asks, deletes on the server, tidies up the unsent messages and reloads the list, in this
   * order. A no to the question ends it before anything has changed.
   */
  async deleteDiscussion({ id, name }: ChatThread) {
    const question = `${name}\n\nAre you sure to delete this discussion `;
    if (!(await this.dialogCtrl.ask(question))) return;
    // Wrapped in a function so that the request starts when run calls it.
    const remove = () => this.client.deleteDiscussion(id);
    const isGone = await this.dialogCtrl.run(remove, { toast: 'DIALOG.SUCCESSFULLY_UPDATED' });
    // Unsent messages are kept apart from the list and would otherwise wait for a discussion that
    // no longer exists. They go only after a confirmed deletion; if it failed, the discussion may
    // still be there and they can be sent again.
    if (isGone) this.chats.drop(...this.chats.unsentIn(id));
    await this.chats.list.doRefresh().catch(() => {}); // without an answer the discussion may be gone all the same
  }
}
