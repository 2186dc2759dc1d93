/*
 * Draws the messages of a thread by their type and handles what can be done with them: play a
 * recording, view a picture, open a file, follow a shared record, send again or drop what failed.
 * It keeps no messages itself; the getter joins those that ChatsService has read with those still
 * unsent. A single audio player serves the whole thread, and playing names the message it sounds,
 * so one recording has to be stopped before the next gets its source.
 */
import { Component, Input, OnDestroy, inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { Id } from '../core/id';
import { UserService } from '../core/user.service';
import { url } from '../services/api';
import { FileTransferService } from '../services/device/file-transfer';
import { PictureComponent } from '../shared/files/picture.component';
import { ChatCustomObject, ChatMessage, ChatThread } from '../shared/messages/chat';
import { ChatsService } from '../shared/messages/chats.service';
import { messageTime } from '../shared/messages/message-time';
import { UI } from '../shared/ui';

/**
 * Keyed by the type of a shared record. The title is a translation key, and the page must be a
 * route that takes the id of the record as its next segment.
 */
const shared = {
  wo: { title: 'WORK_ORDER', page: '/maintenance/work-order-execute' },
  asset: { title: 'MENU.ASSETS', page: '/assets/register' },
  sp: { title: 'MENU.SPARE_PARTS', page: '/stock/spare-part' },
};

/** The messages of a thread, as far as they were read. */
@Component({
  selector: 'app-chat-messages',
  imports: [UI, PictureComponent],
  styles: `
    :host {
      display: block;
      padding: var(--orb-3);
    }
    .time,
    .status {
      margin: var(--orb-3) 0 0;
      text-align: center;
    }
    .status {
      margin: var(--orb-1) 52px 0 0;
      text-align: end;
    }
    .message {
      display: flex;
      gap: var(--orb-2);
      margin-top: var(--orb-3);
    }
    .own {
      flex-direction: row-reverse;
    }
    app-picture {
      width: 40px;
      height: 40px;
      border-radius: 50%;
    }
    .content {
      display: flex;
      flex-direction: column;
      align-items: flex-start;
      gap: var(--orb-1);
      min-width: 0;
      max-width: 78%;
    }
    .own .content {
      align-items: flex-end;
    }
    .bubble,
    .box {
      display: flex;
      align-items: center;
      gap: var(--orb-2);
      max-width: 100%;
      min-height: 44px;
      margin: 0;
      padding: var(--orb-2) var(--orb-3);
      border: 0;
      border-radius: var(--orb-radius);
      background: color-mix(in srgb, var(--ion-text-color) 12%, var(--ion-background-color));
      color: inherit;
      font: inherit;
      line-height: 1.45;
      text-align: start;
    }
    .own .bubble {
      background: var(--orb-brand);
      color: var(--orb-brand-text);
      --color: var(--orb-brand-text); /* of the spinner */
    }
    .box {
      border: 1px solid var(--orb-edge);
      background: var(--orb-surface);
      overflow-wrap: anywhere;
    }
    .box small {
      display: block;
      font-size: var(--orb-small);
      color: var(--orb-quiet);
    }
    ion-icon {
      flex: none;
      font-size: 22px;
    }
    .failed {
      display: flex;
      align-items: center;
    }
    .picture {
      padding: 0;
      border: 0;
      background: none;
    }
    img {
      display: block;
      max-width: 150px;
      max-height: 150px;
      border-radius: var(--orb-radius);
    }
  `,
  template: `
    <div role="log">
      @for (message of messages; track message) {
        @if (message.showTime) {
          <p class="time orb-note">{{ timeOf(message) }}</p>
        }
        <div class="message" [class.own]="!message.incoming">
          <app-picture icon="person-outline" [path]="message.incoming ? thread.base64 : chats.my_base64" />
          <div class="content">
            @if (message.incoming && thread.type === 'group') {
              <span class="orb-note">{{ message.author }}</span>
            }
            @switch (message.type) {
              @case ('text')
              @case ('custom') {
                @if (message.text) {
                  <p class="bubble">
                    <span class="orb-wrap">{{ message.text }}</span>
                  </p>
                }
                @if (message.customObject; as record) {
                  <button class="box" [routerLink]="addressOf(record)">
                    <span>
                      <small>{{ shared[record.type]?.title ?? '' | translate }}</small>
                      {{ record.content }}
                    </span>
                  </button>
                }
              }
              @case ('voice') {
                <button class="bubble" [attr.aria-pressed]="message === playing" (click)="onVoiceMessageContent(message)">
                  {{ message.duration }}"
                  <ion-icon [name]="message === playing ? 'stop' : 'mic-outline'" />
                  <span class="orb-hidden">{{ 'CHAT_P.VOICE' | translate }}</span>
                </button>
              }
              @case ('image') {
                <button class="picture" [attr.aria-label]="'PICTURE' | translate" (click)="viewFullScreen(message)">
                  <img alt="" [src]="message.base64" />
                </button>
              }
              @case ('file') {
                <button class="box" (click)="openFile(message)"><ion-icon name="document-outline" /> {{ message.text }}</button>
              }
            }
            @if (message.status === 'sending') {
              <ion-spinner />
            } @else if (message.status === 'failed') {
              <div class="failed">
                <span class="orb-text-error">{{ 'PATROL.NOT_SYNCED' | translate }}</span>
                <ion-button fill="clear" [attr.aria-label]="'DIALOG.RETRY' | translate" (click)="chats.send(message)">
                  <ion-icon slot="icon-only" name="refresh" />
                </ion-button>
                <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="drop(message)">
                  <ion-icon slot="icon-only" name="trash-outline" />
                </ion-button>
              </div>
            }
          </div>
        </div>
      }
    </div>
    @if (messages.at(-1); as last) {
      @if (!last.incoming && last.id && thread.type === 'single') {
        <p class="status orb-note">{{ last.status }}</p>
      }
    }
    @if (sending) {
      <div class="message own">
        <app-picture icon="person-outline" [path]="chats.my_base64" />
        <div class="content">
          <p class="bubble"><ion-spinner /></p>
        </div>
      </div>
    }
  `,
})
export class ChatMessagesComponent implements OnDestroy {
  private dialogCtrl = inject(DialogService);
  private transfer = inject(FileTransferService);
  private userService = inject(UserService);
  chats = inject(ChatsService);
  @Input({ required: true }) thread!: ChatThread;
  /** A picture or a recording is on its way. */
  @Input() sending = false;
  /**
   * Typed with open string keys and possibly missing values, because a message can name a type
   * that is not listed. Both the template and addressOf have to allow for undefined.
   */
  shared: Partial<Record<string, (typeof shared)['wo']>> = shared;

  /**
   * Never attached to the page, so it makes sound without any visible controls; the button of the
   * message is its only control.
   */
  private player = new Audio();
  playing?: ChatMessage;

  constructor() {
    // A recording that runs to its end must also free its content and turn the button back from
    // stop to microphone.
    this.player.addEventListener('ended', () => this.stop());
  }
  ngOnDestroy() {
    // The player is not part of the template, so without this the sound would go on after the
    // thread is left.
    this.stop();
  }

  timeOf({ sentAt }: ChatMessage): string {
    return messageTime(sentAt, this.userService.language);
  }
  /**
   * Builds a new array on every call, yet the rows are kept, since the loop tracks the message
   * objects themselves. Unsent messages come last and so stand at the bottom. A thread of which
   * nothing has been read yet counts as empty.
   */
  get messages(): ChatMessage[] {
    return [...(this.chats.discussions[this.thread.id] ?? []), ...this.chats.unsentIn(this.thread.id)];
  }
  async drop(message: ChatMessage) {
    const { customObject, text } = message;
    // An empty text falls through to the content of the shared record, so the question can name
    // what is about to go. Without a yes the message stays.
    if (await this.dialogCtrl.confirm(text || customObject?.content)) this.chats.drop(message);
  }
  /**
   * For type 'wo' and id 7 this gives ['/maintenance/work-order-execute', 7]. With null,
   * routerLink leads nowhere, so a record of an unlisted type is shown but can't be opened.
   */
  addressOf({ type, id }: ChatCustomObject): Id[] | null {
    const record = this.shared[type];
    return record ? [record.page, id] : null;
  }

  /**
   * Works as a switch. A tap on the message that is playing stops it; a tap on B while A is
   * playing stops A, fetches B and plays it.
   */
  async onVoiceMessageContent(message: ChatMessage) {
    // Has to be read before stop, which clears it; afterwards a second tap could not be told from
    // a first one.
    const { playing } = this;
    this.stop();
    if (message === playing) return;
    const content = await this.transfer.fetch(this.pathOf(message));
    // Without content nothing is played, and the button stays as it was after the stop.
    if (!content) return;
    // The object URL keeps the whole recording in memory until it is revoked, which stop does.
    this.player.src = URL.createObjectURL(content);
    await this.player.play();
    // Set after play has resolved. If the browser refuses to play, the promise rejects and the
    // message is not marked as playing.
    this.playing = message;
  }
  /**
   * May be called when nothing is playing: pausing an idle player and revoking a URL that is not
   * registered have no effect. The address must be revoked while src still holds it, so this comes
   * before a new source is set.
   */
  private stop() {
    this.player.pause();
    URL.revokeObjectURL(this.player.src);
    this.playing = undefined;
  }

  async viewFullScreen({ base64: src }: ChatMessage) {
    // The viewer is loaded when a picture is first opened, not together with the thread.
    const { MediaViewerModalComponent } = await import('../shared/files/media-viewer.component');
    // The viewer takes a list of attachments. This one carries its picture in src, so id, name and
    // path have nothing to tell.
    const attachments = [{ id: null, ext: 'jpeg', src, name: '', path: '' }];
    await this.dialogCtrl.open(MediaViewerModalComponent, { attachments }, 'orb-viewerModal');
  }
  openFile(message: ChatMessage) {
    // The text of a file message serves as its name, and what follows the last dot as its
    // extension: 'plan.v2.pdf' gives 'pdf'. A name without a dot gives the whole name, so the
    // value is never undefined.
    return this.transfer.open(this.pathOf(message), message.text.split('.').at(-1)!, message.text);
  }
  /**
   * The message must have an id already, as the path is made of the thread's id and its own.
   */
  private pathOf({ id }: ChatMessage) {
    return url`collaboration/discussions/${this.thread.id}/files/${id!}`;
  }
}
