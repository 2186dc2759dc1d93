import { Component, Input, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { FeedbackComponent } from './feedback.component';
import { WorkOrderStore } from './work-order-store';

/** The feedback of the open work order. What is typed stays until it is sent, however often the work order is read. */
@Component({
  selector: 'app-wo-feedback',
  imports: [FeedbackComponent],
  template: `
    <app-feedback
      [heading]="heading"
      [saveText]="saveText"
      [entries]="store.data.wo_feedback"
      [canWrite]="canWrite || !!text"
      [(text)]="text"
      (save)="saveFeedback()"
    />
  `,
})
export class WorkOrderFeedbackComponent {
  private dialogCtrl = inject(DialogService);
  store = inject(WorkOrderStore);
  @Input() heading = 'FEEDBACK';
  @Input() saveText = 'SAVE';
  @Input({ required: true }) canWrite!: boolean;
  text = '';
  private isSaving = false;

  constructor() {
    this.dialogCtrl.guard(() => !!this.text);
  }
  async saveFeedback() {
    const { text } = this;
    if (!text || this.isSaving) return;
    this.isSaving = true;
    const isKept = await this.dialogCtrl.run(() => this.store.sendFeedback(text), { overlay: false });
    if (isKept) this.text = this.text.replace(text, ''); // he may be typing the next one
    this.isSaving = false;
  }
}
