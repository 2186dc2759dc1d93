/*
 * Shows one chat thread with its header, messages and composer, and keeps the newest message in
 * sight. ngOnInit starts loadMessage, which finds the thread by id, opens it through ChatsService
 * and then sets isLoaded, the sign for the template to draw the messages. The view hooks keep
 * inView and hasMissed, so that a message which arrives while another page covers this one leads
 * to a scroll on return. The page also shares chats.currentThread with the service: it sets it
 * when its thread is loaded or entered again, and clears it on destroy.
 */
import { ChangeDetectorRef, Component, ElementRef, Input, OnDestroy, OnInit, ViewChild, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { DialogService } from '../core/dialog.service';
import { HttpErrorInfo } from '../core/failure';
import { TranslationService } from '../core/translation.service';
import { UserService } from '../core/user.service';
import { UtilService } from '../services/util.service';
import { LoadingStatus, letGo, statusOf } from '../shared/list/paged-list';
import { ChatThread } from '../shared/messages/chat';
import { ChatsService } from '../shared/messages/chats.service';
import { UI } from '../shared/ui';
import { ChatComposerComponent } from './chat-composer.component';
import { ChatMessagesComponent } from './chat-messages.component';

/** So many milliseconds a keyboard or a panel takes to come or go. */
const MOVES = 350;
/** After so many milliseconds a new message is drawn. */
const DRAWN = 100;

/** One thread of the chat. */
@Component({
  selector: 'app-chat-discussion',
  imports: [UI, IonFooter, ChatComposerComponent, ChatMessagesComponent],
  template: `
    <app-header heading="CHATS" [name]="thread?.name">
      @if (thread) {
        @if (thread.type === 'group') {
          <ion-button [attr.aria-label]="'CHAT_P.GROUP_MEMBERS' | translate" [routerLink]="['/collaboration/chat-group', thread.id]">
            <ion-icon slot="icon-only" name="people-outline" />
          </ion-button>
        } @else if (callPhoneNumber) {
          <ion-button [attr.aria-label]="'PHONE' | translate" (click)="util.callPhone(callPhoneNumber)">
            <ion-icon slot="icon-only" name="call-outline" />
          </ion-button>
        }
        <ion-button [attr.aria-label]="'MORE' | translate" (click)="presentPopoverReport()">
          <ion-icon slot="icon-only" name="ellipsis-vertical" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <ion-refresher slot="fixed" [disabled]="!isLoaded" (ionRefresh)="load_one_more_page($event)"><ion-refresher-content /></ion-refresher>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="loadMessage()" />
      @if (thread && isLoaded) {
        <app-chat-messages [thread]="thread" [sending]="!!composer && composer.uploads > 0" />
      }
    </ion-content>
    @if (thread) {
      <ion-footer><app-chat-composer [thread]="thread" (moved)="scrollDown()" /></ion-footer>
    }
  `,
})
export default class ChatDiscussionPage implements OnInit, OnDestroy {
  private dialogCtrl = inject(DialogService);
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private sheets = inject(ActionSheetController);
  private translate = inject(TranslationService);
  private userService = inject(UserService);
  private view = inject(ChangeDetectorRef);
  private chats = inject(ChatsService);
  util = inject(UtilService);
  @Input() id = '';
  @ViewChild(IonContent) private content!: IonContent;
  @ViewChild(ChatComposerComponent) composer?: ChatComposerComponent;

  /**
   * Where the page goes back to when its thread turns out not to exist.
   */
  private above = '/collaboration/notification';
  thread?: ChatThread;
  isLoaded = false;
  loading_status: LoadingStatus = 0;
  /** The phone number of the other person, in a thread of two. */
  callPhoneNumber: string | null = null;

  /**
   * True from the start, because ngOnInit starts the load before ionViewWillEnter has run, and
   * that load reads it.
   */
  private inView = true;
  /** Messages have come while another page lay above this one. */
  private hasMissed = false;
  /**
   * The route gives id as a string while thread_id may be a number, so both are compared as
   * strings; a bare comparison of 7 with '7' would miss the message.
   */
  private arrivals = this.chats.arrived.subscribe(({ thread_id }) => {
    if (String(thread_id) !== this.id) return;
    if (this.inView) this.scrollDown(DRAWN);
    else this.hasMissed = true;
  });

  ngOnInit() {
    return this.loadMessage();
  }
  ionViewWillEnter() {
    this.inView = true;
    if (this.thread) this.chats.currentThread = this.thread; // another one may have been open above it
    if (this.hasMissed) this.scrollDown();
    this.hasMissed = false;
  }
  ionViewWillLeave() {
    this.inView = false;
  }
  ngOnDestroy() {
    this.arrivals.unsubscribe();
    // Another discussion may have put its own thread here by now, and that one has to stay.
    if (this.chats.currentThread === this.thread) this.chats.currentThread = undefined;
  }

  /**
   * Serves the first load and the retry alike. The thread is set before open is awaited, so the
   * header and the composer can appear while the messages still wait for isLoaded.
   */
  async loadMessage() {
    this.loading_status = 1;
    try {
      this.thread = await this.findThread();
      if (!this.thread) return;
      // Whoever has gone on to another page during the load may have a different thread open
      // there, which must remain the current one.
      if (this.inView) this.chats.currentThread = this.thread;
      const { persons } = await this.chats.open(this.thread);
      const { code } = this.userService.user;
      // With persons A and B and the user A, B is left and gives the number. Nobody left, or no
      // number, gives null and hides the call button.
      const other = persons.filter(({ employee_code }) => employee_code !== code).at(-1);
      this.callPhoneNumber = other?.employee_phone ?? null;
      this.loading_status = 0;
      this.isLoaded = true;
      // Even a timeout of 0 lets Angular draw the messages first, which isLoaded has just allowed.
      await this.scrollDown(0);
    } catch (e) {
      this.loading_status = statusOf(e);
      if ((e as HttpErrorInfo).status === 404) this.chats.drop(...this.chats.unsentIn(this.id)); // a colleague has deleted the discussion
      // A status other than 0 keeps the page open with its retry. With 0 the page goes back,
      // refreshes the list and passes the error on, but not while it is out of view.
      if (this.loading_status || !this.inView) return;
      await this.dialogCtrl.pop(this.above);
      this.chats.list.doRefresh().catch(() => {}); // what failed is told
      throw e;
    }
  }
  /** After a reload of the app no thread is known yet. */
  private async findThread(): Promise<ChatThread | undefined> {
    const { list } = this.chats;
    if (!this.chats.find(this.id)) await list.initializeList();
    const thread = this.chats.find(this.id);
    // A list that failed to load says nothing about the thread, so its status is taken over for a
    // retry. A list that did load without the thread means there is nothing to show, and the page
    // goes back.
    if (!thread && list.loading_status) this.loading_status = list.loading_status;
    else if (!thread && this.inView) await this.dialogCtrl.pop(this.above);
    return thread;
  }

  /**
   * Older messages are added above the present ones and push them down. If the top message stood
   * at 80 before and at 680 after, the content is scrolled by 600 and the reader sees no jump.
   */
  async load_one_more_page(pull: Event) {
    const top = this.host.querySelector('.message');
    const before = top?.getBoundingClientRect().top ?? 0;
    // The refresher is disabled until isLoaded, which is set after the thread, so a thread is
    // present here.
    await letGo(pull, this.chats.loadOlder(this.thread!));
    if (!top || !this.inView) return;
    // Draws the older messages at once; otherwise the second measurement would still see the old
    // layout. The element in top survives because the message loop tracks by message.
    this.view.detectChanges();
    // The message that was being read stays where it is.
    await this.content.scrollByPoint(0, top.getBoundingClientRect().top - before, 0);
  }
  /**
   * The delay also chooses the manner: 0 gives a duration of 0 and jumps at once, any other value
   * scrolls over 200 ms.
   */
  async scrollDown(after = MOVES) {
    await new Promise((resolve) => setTimeout(resolve, after));
    await this.content.scrollToBottom(after && 200);
  }

  async presentPopoverReport() {
    const sheet = await this.sheets.create({
      buttons: [
        { text: this.translate.instant('CHAT_P.REPORT'), role: 'report' },
        { text: this.translate.instant('DIALOG.CANCEL'), role: 'cancel' },
      ],
    });
    await sheet.present();
    // A tap beside the sheet closes it with another role and so counts as a cancel.
    if ((await sheet.onDidDismiss()).role !== 'report') return;
    const { ChatReportPage } = await import('./chat-report.page');
    await this.dialogCtrl.open(ChatReportPage, { thread: this.thread });
  }
}
