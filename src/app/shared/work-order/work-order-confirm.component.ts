/*
 * Collects the result, feedback and, depending on the configuration, downtime and production
 * losses, then confirms the work order. Downtime and losses are edited on the loaded `item`, while
 * result and feedback live on the component. `submit` checks the feedback, reads the record again,
 * sends the confirmation and then the feedback text. After success it closes the dialog first and
 * then the page below.
 */
import { Component, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { Attachment } from '../../services/attachment';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrder } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { hhmmToSecond } from '../../services/util.service';
import { Field, isComplete } from '../form/field';
import { RecordPage, Send } from '../page/record-page';
import { UI } from '../ui';
import { isBlank } from '../values';
import { ConfirmationResultComponent } from './confirmation-result.component';

/** Confirms a finished work order, and leaves the work order's own page as well. */
@Component({
  selector: 'app-work-order-confirm',
  imports: [UI, ConfirmationResultComponent],
  template: `
    <app-header heading="WO_P.CONFIRM_WORK_ORDER" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <p class="orb-heading">{{ assetValue }}</p>
        @if (asks) {
          <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
        }
        <app-confirmation-result [type_type]="item.type_type" [(value)]="wo_confirmation" />
        <div class="orb-card"><app-form [fields]="feedbackField" [item]="this" /></div>
        <app-attachments kind="wo" [item_id]="woID" [attachments]="attachments" />
        <div class="orb-actions">
          <ion-button expand="block" [disabled]="!wo_confirmation || !isComplete(fields, item)" (click)="submit()">{{
            'SAVE' | translate
          }}</ion-button>
        </div>
      }
    </ion-content>
  `,
})
export class WorkOrderConfirmComponent extends RecordPage<WorkOrder, { wo_feedback: unknown }> {
  private woService = inject(WorkOrderService);
  private basic = inject(BasicService);
  private sync = inject(SyncWorkorderService);
  @Input() woID: number | string = '';
  @Input() assetValue = '';
  @Input({ required: true }) send!: Send;
  /**
   * Null until the user picks a result, which keeps the save button disabled.
   */
  wo_confirmation: number | null = null;
  feedback = '';

  attachments: Attachment[] = [];
  /**
   * Held as a field because the template can reach only members of the class.
   */
  isComplete = isComplete;
  /** The unit of losses that are a quantity; '' for a duration. */
  private unit = this.basic.getConfigString(8);
  /** 0 none, 2 downtime only, 3 losses only, anything else both. */
  private losses = this.basic.getConfigInt(26, 1);
  /**
   * Uses `unit` and `losses`, so it must stand below them: fields are initialised in order. With
   * `losses` 2 just the downtime shows, with 3 just the production losses, with 0 neither and with
   * 1 both.
   */
  fields: Field<WorkOrder>[] = [
    { key: 'wo_downtime', label: 'WO_P.DOWNTIME', kind: 'duration', hidden: [0, 3].includes(this.losses) },
    {
      key: 'wo_prod_losses',
      label: 'WO_P.PRODUCTION_LOSSES',
      kind: this.unit ? 'number' : 'duration',
      unit: this.unit,
      hidden: [0, 2].includes(this.losses),
      // Fills in only null or undefined; a 0 that was entered stays 0.
      after: (wo) => (wo.wo_prod_losses ??= ''), // null says that there were none at all
    },
  ];
  /**
   * False when both fields are hidden; then the template leaves out the whole card instead of
   * showing an empty one.
   */
  asks = this.fields.some(({ hidden }) => !hidden);
  /**
   * This form edits the component itself, so the key must match the name of the `feedback` field.
   */
  feedbackField: Field<WorkOrderConfirmComponent>[] = [
    { key: 'feedback', label: 'FEEDBACK', kind: 'area', placeholder: 'WO_P.INPUT_FEEDBACK' },
  ];

  protected async load() {
    const { item, wo_feedback } = (await this.woService.read(this.woID)).data;
    return { item, wo_feedback };
  }
  /**
   * Feedback lies outside `item`, so it is added to the inherited check here.
   */
  override isFormDirty(): boolean {
    return super.isFormDirty() || !!this.feedback;
  }

  async submit() {
    const { wo_confirmation, feedback: wo_feedback } = this;
    // Feedback may be left blank only for result 3. With 1 or 2, a text of mere blanks is refused
    // too, and nothing is sent.
    if (isBlank(wo_feedback) && wo_confirmation !== 3) return void this.dialogCtrl.alert('INPUT_ASSET_FEEDBACK');
    const confirm = async () => {
      // Must come before `item` is read below, so that the values are taken from the record as it
      // stands after this reading.
      await this.reload();
      const { wo_downtime, wo_prod_losses: losses } = this.item!;
      // Losses with a unit are a plain quantity and go as they are. Without one they are a
      // duration to convert, except null or '', which pass unchanged so that the two stay
      // distinct.
      const wo_prod_losses = this.unit || !losses ? losses : hhmmToSecond(losses);
      const sent = { wo_confirmation: String(wo_confirmation), wo_feedback, wo_downtime, wo_prod_losses };
      await this.copy.send(() => this.woService.confirm(this.woID, sent));
      // Comes after the confirmation: if that throws, no feedback is sent.
      await this.say(wo_feedback);
    };
    // On failure the dialog and the page stay open, with the feedback still in its field.
    if (!(await this.send(confirm, { toast: 'DIALOG.SUCCESSFULLY_UPDATED' }))) return;
    await this.dialog!.dismiss(true);
    await this.dialogCtrl.pop();
  }
  /** The text goes as feedback of its own: the server keeps none with a confirmation. */
  private async say(text: string) {
    // Blank text is skipped, which can happen with result 3. Otherwise the entry goes to `sync`
    // together with the call that saves it.
    if (!isBlank(text))
      await this.sync.keep([{ kind: 'feedback', wo_id: this.woID, text }], () => this.woService.saveFeedBack(this.woID, text));
  }
}
