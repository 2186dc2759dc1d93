import { Component, Input, OnChanges, OnDestroy, OnInit, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { DRAFT } from '../../services/offline/entries';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrderFeedbackComponent } from './work-order-feedback.component';
import { WorkOrderStore } from './work-order-store';

/** The feedback of the open work order. What is typed stays until it is sent, however often the work order is read. */
@Component({
  selector: 'app-wo-feedback',
  imports: [WorkOrderFeedbackComponent],
  template: `
    <app-work-order-feedback
      [title]="title"
      [saveText]="saveText"
      [entries]="store.data.wo_feedback"
      [canWrite]="canWrite"
      [(text)]="text"
      (save)="saveFeedback()"
    />
  `,
})
export class WorkOrderSaidComponent implements OnChanges, OnDestroy, OnInit {
  private dialogCtrl = inject(DialogService);
  private sync = inject(SyncWorkorderService);
  store = inject(WorkOrderStore);
  @Input() title = 'FEEDBACK';
  @Input() saveText = 'SAVE';
  @Input({ required: true }) canWrite!: boolean;
  text = '';
  private isSaving = false;

  constructor() {
    this.dialogCtrl.guard(() => !!this.text);
  }
  /** What was typed while the work order had no number yet goes on here. */
  ngOnInit() {
    this.text = this.store.data.item[DRAFT] || '';
  }
  ngOnDestroy() {
    this.dropDraft();
  }
  private async dropDraft() {
    if (this.store.data?.item[DRAFT]) await this.sync.keepDraft(this.store.wo_id, '');
  }
  ngOnChanges() {
    if (this.canWrite || !this.text) return;
    this.dialogCtrl.tellLost([this.text]);
    this.text = '';
  }
  async saveFeedback() {
    const { text } = this;
    if (!text || this.isSaving) return;
    this.isSaving = true;
    const isKept = await this.dialogCtrl.run(() => this.store.sendFeedback(text), { overlay: false });
    if (isKept) this.text = this.text.replace(text, ''); // he may be typing the next one
    if (isKept) await this.dropDraft();
    this.isSaving = false;
  }
}
