import { Component, Input, inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { RichTextEditorComponent } from '../shared/form/rich-text-editor.component';
import { ChatThread, ChatsService } from '../shared/messages/chats.service';
import { UI } from '../shared/ui';

/** A complaint about a thread. */
@Component({
  selector: 'app-chat-report',
  imports: [UI, RichTextEditorComponent],
  template: `
    <app-header [title]="thread?.name ?? 'CHAT_P.REPORT'" [modal]="true" />
    <ion-content>
      <app-rich-text-editor
        title="CHAT_P.INPUT_REASON"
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
  private chats = inject(ChatsService);
  private dialogCtrl = inject(DialogService);
  /** At its own address there is none. */
  @Input() thread?: ChatThread;
  newFeedback = '';

  constructor() {
    this.dialogCtrl.guard(() => this.isFormDirty());
  }
  isFormDirty(): boolean {
    return !!this.newFeedback.trim();
  }

  async report() {
    const reason = this.newFeedback.replace(/<[^>]+>/g, '');
    if (!reason.trim()) return void (await this.dialogCtrl.alert('CHAT_P.SORRY_NO_REPORT_REASON', 'OK'));
    if (!(await this.dialogCtrl.stdConfirm('ALERT', 'DIALOG.ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
    const send = () => this.chats.report(this.thread!.id, reason);
    if (!(await this.dialogCtrl.run(send, { toast: 'DIALOG.SUCCESSFULLY_UPDATED' }))) return;
    this.newFeedback = '';
    await this.dialogCtrl.close();
  }
}
