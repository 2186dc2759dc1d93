/*
 * Takes the reason for a complaint about a chat thread and sends it from a modal. The editor
 * writes to newFeedback, which the guard watches and report reads; report then checks the reason,
 * asks for a confirmation, sends, empties the field and closes the modal, in that order.
 */
import { Component, Input, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../core/dialog.service';
import { RichTextEditorComponent } from '../shared/form/rich-text-editor.component';
import { ChatThread } from '../shared/messages/chat';
import { ChatClient } from '../shared/messages/chat-client';
import { Creation } from '../shared/sending';
import { UI } from '../shared/ui';
import { isBlank } from '../shared/values';

/** A complaint about a thread. */
@Component({
  selector: 'app-chat-report',
  imports: [UI, RichTextEditorComponent],
  template: `
    <app-header heading="CHAT_P.REPORT" [name]="thread?.name" />
    <ion-content>
      <app-rich-text-editor
        heading="CHAT_P.INPUT_REASON"
        [placeholder]="'REQUIRED' | translate"
        (contentChanged)="newFeedback = $event.text"
      />
      <div class="orb-actions">
        <ion-button expand="block" [disabled]="!thread" (click)="report()">{{ 'CHAT_P.REPORT' | translate }}</ion-button>
      </div>
    </ion-content>
  `,
})
export class ChatReportPage {
  private client = inject(ChatClient);
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  /**
   * One for the life of the dialog, so a second try after a failure goes through the same object.
   */
  private creation = new Creation();
  /** Who opens the dialog by its own address has none. */
  @Input() thread?: ChatThread;
  newFeedback = '';

  constructor() {
    // Tells the dialog service whether something has been written that closing would lose.
    this.dialogCtrl.guard(() => !isBlank(this.newFeedback));
  }

  async report() {
    // The tags go before the check, so '<p>Spam</p>' is sent as 'Spam' while '<p></p>' counts as
    // blank.
    const reason = this.newFeedback.replace(/<[^>]+>/g, '');
    if (isBlank(reason)) return void (await this.dialogCtrl.alert('CHAT_P.SORRY_NO_REPORT_REASON', 'OK'));
    // The button is disabled without a thread, so there is one here.
    const { id } = this.thread!;
    if (!(await this.dialogCtrl.ask('DIALOG.ARE_YOU_SURE'))) return;
    const send = () => this.creation.send(() => this.client.report(id, reason));
    // When sending does not succeed, the dialog stays open with its text.
    if (!(await this.dialogCtrl.run(send, { toast: 'DIALOG.SUCCESSFULLY_UPDATED' }))) return;
    // Must come before dismiss, or the guard would still find text.
    this.newFeedback = '';
    await this.dialog.dismiss();
  }
}
