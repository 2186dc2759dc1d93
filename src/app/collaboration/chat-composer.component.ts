/*
 * Composes the messages of one thread and hands them on. Texts and shared records go to
 * ChatsService through send; pictures and recordings go through sendFile, which uploads the file
 * first and then passes the answer to sendText_update. Drafts live in ChatsService by thread id,
 * so they outlast this component and change with the thread. Files that couldn't be sent come back
 * from the sync queue as unsent, where the user retries or drops them.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { Id } from '../core/id';
import { UserService } from '../core/user.service';
import { Attachment, DISCUSSION } from '../services/attachment';
import { NativeAttachmentsService } from '../services/native-attachments';
import { Entry } from '../services/offline/changes';
import { SyncWorkorderService } from '../services/offline/sync-workorder.service';
import { Uploads } from '../services/offline/uploads';
import { ChatCustomObject, ChatMessage, ChatThread } from '../shared/messages/chat';
import { ChatsService } from '../shared/messages/chats.service';
import { Pickers } from '../shared/pickers/pickers';
import { UI } from '../shared/ui';
import { HoldToTalkComponent, RecordedVoice } from './hold-to-talk.component';

/** A phone's own keyboard hides these among hundreds of others. */
const emojis = ['😊', '🙁', '👌', '🚧', '🚨', '🛢️', '🙂', '😨', '👍', '🚦', '⛔', '🔩', '✅', '❌', '🤝', '🔒', '⚠️', '⚡'];

/** Writes into a thread: texts, pictures, recordings and shared records. What leaves belongs to the thread in which it was written. */
@Component({
  selector: 'app-chat-composer',
  imports: [UI, HoldToTalkComponent],
  styles: `
    :host {
      display: block;
      max-width: 720px;
      margin: 0 auto;
      padding: var(--orb-2) var(--orb-1);
    }
    .row {
      display: flex;
      flex-wrap: wrap;
      align-items: flex-end;
      justify-content: flex-end;
      row-gap: var(--orb-1);
    }
    .row > ion-button {
      flex: none;
      margin: 0;
    }
    .row ion-icon {
      font-size: 26px;
    }
    .row > ion-button:last-child:not([aria-label]) {
      margin-inline: var(--orb-1);
    }
    .row > ion-spinner {
      flex: none;
      width: 28px;
      height: 44px;
      margin: 0 var(--orb-2);
    }
    ion-textarea,
    app-hold-to-talk {
      flex: 1 1 6.5rem; /* with large letters what sends it goes below */
      min-width: 0;
    }
    ion-textarea {
      max-height: 40vh;
      overflow-y: auto;
    }
    .panel {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(5rem, 1fr));
      gap: var(--orb-2);
      padding: var(--orb-2) var(--orb-2) 0;
    }
    .panel .orb-press {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--orb-1);
      min-height: 72px;
      padding: var(--orb-2) var(--orb-1);
      font-size: var(--orb-small);
      text-align: center;
    }
    .panel ion-icon {
      font-size: 26px;
    }
    .emojis {
      grid-template-columns: repeat(6, 1fr);
    }
    .emojis .orb-press {
      min-height: 44px;
      padding: 0;
      font-size: 24px;
    }
  `,
  template: `
    @if (unsent.length) {
      <div class="orb-card">
        @for (one of unsent; track one) {
          <div class="orb-row">
            <ion-item>
              <ion-icon slot="start" [name]="one.message?.type === 'image' ? 'image-outline' : 'mic-outline'" />
              <ion-label class="ion-text-wrap">
                {{ one.name }}
                <p class="orb-text-error">{{ 'PATROL.NOT_SYNCED' | translate }}</p>
              </ion-label>
            </ion-item>
            <ion-button fill="clear" [attr.aria-label]="'DIALOG.RETRY' | translate" (click)="retry(one)">
              <ion-icon slot="icon-only" name="refresh" />
            </ion-button>
            <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="drop(one)">
              <ion-icon slot="icon-only" name="trash-outline" />
            </ion-button>
          </div>
        }
      </div>
    }
    <div class="row">
      <ion-button
        fill="clear"
        [attr.aria-label]="(displayVoiceRecording ? 'TEXT' : 'CHAT_P.VOICE') | translate"
        (click)="displayVoiceRecording = !displayVoiceRecording"
      >
        <ion-icon slot="icon-only" [name]="displayVoiceRecording ? 'keypad-outline' : 'mic-outline'" />
      </ion-button>
      @if (displayVoiceRecording) {
        <app-hold-to-talk (recorded)="sendVoice($event)" />
      } @else {
        <ion-textarea
          rows="1"
          [autoGrow]="true"
          [attr.aria-label]="'TEXT' | translate"
          [(ngModel)]="draftMessage"
          (ionFocus)="panel = ''; moved.emit()"
        />
      }
      <ion-button
        fill="clear"
        [attr.aria-label]="'CHAT_P.EMOJI' | translate"
        [attr.aria-expanded]="panel === 'emoji'"
        (click)="displayContainer('emoji')"
      >
        <ion-icon slot="icon-only" name="happy-outline" />
      </ion-button>
      @if (isSending) {
        <ion-spinner />
      } @else if (!draftMessage) {
        <ion-button
          fill="clear"
          [attr.aria-label]="'SHARE' | translate"
          [attr.aria-expanded]="panel === 'multi'"
          (click)="displayContainer('multi')"
        >
          <ion-icon slot="icon-only" [name]="panel === 'multi' ? 'close-circle-outline' : 'add-circle-outline'" />
        </ion-button>
      } @else if (!uploads) {
        <!-- The keyboard stays open. -->
        <ion-button (mousedown)="$event.preventDefault()" (click)="sendTextMessage()">{{ 'CHAT_P.SEND' | translate }}</ion-button>
      }
    </div>
    @switch (panel) {
      @case ('emoji') {
        <div class="panel emojis">
          @for (emoji of emojis; track emoji) {
            <button class="orb-press" (click)="draftMessage = draftMessage + emoji">{{ emoji }}</button>
          }
        </div>
      }
      @case ('multi') {
        <div class="panel">
          <button class="orb-press" (click)="takePicture()"><ion-icon name="camera-outline" />{{ 'PICTURE' | translate }}</button>
          @for (record of records; track record.type) {
            <button class="orb-press" (click)="share(record)"><ion-icon [name]="record.icon" />{{ record.label | translate }}</button>
          }
        </div>
      }
    }
  `,
})
export class ChatComposerComponent {
  private chats = inject(ChatsService);
  private dialogCtrl = inject(DialogService);
  private native = inject(NativeAttachmentsService);
  private pickers = inject(Pickers);
  private sync = inject(SyncWorkorderService);
  private files = inject(Uploads);
  private userService = inject(UserService);
  @Input({ required: true }) thread!: ChatThread;
  /** The page scrolls down: the last message may lie hidden now. */
  @Output() moved = new EventEmitter<void>();

  /**
   * The template sees only members, hence a field for the constant.
   */
  emojis = emojis;
  panel: '' | 'emoji' | 'multi' = '';
  displayVoiceRecording = false;
  get isSending(): boolean {
    // Looks at texts alone: a shared record or a file under way doesn't hold up the next text.
    // While it is true, a spinner stands in place of the buttons.
    return this.chats.unsentIn(this.thread.id).some(({ status, type }) => status === 'sending' && type === 'text');
  }
  /** How many pictures and recordings are on their way. */
  uploads = 0;
  /** Pictures and recordings that wait on the phone: they couldn't be sent. */
  get unsent(): Entry<'file'>[] {
    // Compared as strings, because one id may be 12 and the other '12'. The page is checked as
    // well, since the queue also takes files that belong elsewhere and may have the same target
    // number.
    const isHere = ({ page, target_id }: Entry<'file'>) => page === DISCUSSION && String(target_id) === String(this.thread.id);
    return this.sync.queue.own('file').filter(isHere);
  }

  /**
   * The pick functions are handed over without their object, and share calls them bare, so they
   * must not rely on `this`. The list reads the pickers while the component is built and has to
   * stay below that field.
   */
  records: {
    type: ChatCustomObject['type'];
    label: string;
    icon: string;
    pick: () => Promise<{ id: Id; code?: string; label: string } | undefined>;
  }[] = [
    { type: 'wo', label: 'WORK_ORDER', icon: 'construct-outline', pick: this.pickers.workOrder },
    { type: 'asset', label: 'MENU.ASSETS', icon: 'cube-outline', pick: this.pickers.asset },
    { type: 'sp', label: 'MENU.SPARE_PARTS', icon: 'settings-outline', pick: this.pickers.sparePart },
  ];

  get draftMessage(): string {
    // A thread without a draft gives an empty text, so the emoji buttons can append to it without
    // writing "undefined".
    return this.chats.drafts[this.thread.id] ?? '';
  }
  set draftMessage(text: string) {
    // Kept under the thread's id: when another thread is shown, its own draft appears and this one
    // stays.
    this.chats.drafts[this.thread.id] = text;
  }
  private newMessage(content: Partial<ChatMessage>): ChatMessage {
    // Thread, author and predecessor are fixed at the moment of the call. Whoever awaits something
    // slow should therefore build the message before it.
    const { id: thread_id, name: thread_name, type: thread_type } = this.thread;
    const author = this.userService.getEmployee();
    // The newest message at the time of writing. An upload may take a while, and others can write
    // in the meantime.
    const after = this.chats.newestIn(thread_id);
    // The content comes last, so that it wins over the fields before it.
    return new ChatMessage({ thread_id, thread_name, thread_type, author, author_push_id: this.chats.my_push_id, after, ...content });
  }

  displayContainer(panel: 'emoji' | 'multi') {
    // The same button closes what it has opened: with 'emoji' open, another 'emoji' gives '',
    // while 'multi' switches over.
    this.panel = this.panel === panel ? '' : panel;
    this.moved.emit();
  }

  async sendTextMessage() {
    const text = this.draftMessage;
    // While a text is on its way the draft stays as it is, so nothing typed is lost.
    if (!text || this.isSending) return;
    // Cleared before the sending is awaited: a second tap finds no text, and what the user types
    // meanwhile isn't wiped afterwards.
    this.draftMessage = '';
    await this.send({ type: 'text', text });
  }
  async share({ type, pick }: (typeof this.records)[number]) {
    const picked = await pick();
    // The user chose nothing, so nothing is sent.
    if (!picked) return;
    // An asset with id 7, code 'P-1' and label 'Pump' is sent with the id 'P-1' and the content
    // 'Pump'; a work order with id 31 is sent with 31. The default steps in only for undefined,
    // not for null.
    const { id, code = id, label: content } = picked; // a work order has no code
    await this.send({ type: 'custom', customObject: { type, id: code, content } });
  }
  private send(content: Partial<ChatMessage>) {
    this.moved.emit();
    return this.chats.send(this.newMessage(content));
  }

  async takePicture() {
    // Built before the camera opens, so the picture keeps the thread and the place in the talk
    // that it had when the user began.
    const message = this.newMessage({ type: 'image' });
    const picture = await this.native.getPicture(DISCUSSION, '', this.thread.id, { message });
    // Without a picture the message is simply forgotten; nothing of it has been shown or sent.
    if (picture) await this.sendFile(message, picture);
  }
  async sendVoice({ content, duration }: RecordedVoice) {
    const message = this.newMessage({ type: 'voice', duration });
    // The message exists before the recording is saved, for the same reason as with pictures.
    await this.sendFile(message, await this.native.saveVoice(content));
  }
  /** What fails waits on the phone. */
  private async sendFile(message: ChatMessage, file: Attachment) {
    // A number and not a flag, since uploads may overlap: with two under way the first to end
    // leaves 1, and the button for texts stays hidden.
    this.uploads++;
    this.moved.emit();
    try {
      // The thread comes from the message, as the component may show another one by now. The
      // message goes along with the file because retry needs it from the waiting entry.
      const data = await this.files.upload(file, DISCUSSION, message.thread_id!, { message });
      // Set before the message is handed over, so that it arrives with a picture to show.
      if (message.type === 'image') message.base64 = file.src!; // until the server's copy comes
      this.chats.sendText_update(message, { data });
    } finally {
      // Done after a failure, too, or the button for texts would never come back. The error itself
      // goes on to the caller.
      this.uploads--;
      this.moved.emit();
    }
  }
  async retry({ message, name, ext, path }: Entry<'file'>) {
    // Makes a ChatMessage again from what the entry carries. A call of newMessage would instead
    // take the newest message of now as its predecessor. The file has no id yet, hence null.
    await this.sendFile(new ChatMessage(message as ChatMessage), await this.native.seen({ id: null, name, ext, path }));
  }
  async drop(one: Entry<'file'>) {
    // Asks with the file's name first; only a yes removes the entry, and no other entry is
    // touched.
    if (await this.dialogCtrl.confirm(one.name)) await this.sync.clear([one]);
  }
}
