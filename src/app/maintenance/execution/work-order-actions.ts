import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { TranslationService } from '../../core/translation.service';
import { NativeAttachmentsService } from '../../services/native-attachments';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrderStatus } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import type { Action } from '../../shared/page/record-page';
import type { Step } from '../../shared/page/steps.component';
import { Pickers } from '../../shared/pickers/pickers';
import { WorkOrderConfirmComponent } from '../../shared/work-order/work-order-confirm.component';
import { WorkOrderSettings } from '../work-order-settings';
import { pauseStatus } from './pause-status';
import { WorkOrderStore } from './work-order-store';

/** What the server says when a work order can't leave. */
const conflicts: Record<string, string> = {
  'wo task_not_finished': 'DIALOG.TASKS_NOT_FILLED',
  'wo finish_time': 'WO_P.DIALOG.NO_FINISH_TIME',
  'wo gone': 'DIALOG.GONE',
};

/** What every kind of work order does alike on its way. */
@Injectable({ providedIn: 'root' })
export class WorkOrderActions {
  private dialogCtrl = inject(DialogService);
  private native = inject(NativeAttachmentsService);
  private pickers = inject(Pickers);
  private settings = inject(WorkOrderSettings);
  private sync = inject(SyncWorkorderService);
  private translate = inject(TranslationService);
  private woService = inject(WorkOrderService);

  /** Why work pauses; nothing when the user backs out. */
  async pauseReason(): Promise<WorkOrderStatus | undefined> {
    const pause = await this.pickers.pick(pauseStatus(this.translate));
    return pause && (await this.dialogCtrl.ask('DIALOG.ARE_YOU_SURE')) ? pause.id : undefined;
  }

  /** Work of this type takes the step with a photo. */
  needsPhoto({ data }: WorkOrderStore, step: WorkOrderStatus): boolean {
    return !!this.settings.photoTypes[step]?.includes(data.item.type_code);
  }
  /** Takes the photo that the step needs, if any, and doesn't wait until it is uploaded. False when the user backs out. */
  async takePhoto(store: WorkOrderStore, step: WorkOrderStatus): Promise<boolean> {
    if (!this.needsPhoto(store, step)) return true;
    const photo = await this.native.getPicture('wo', '', store.wo_id);
    if (!photo) return false;
    const show = () => {
      const { attachments } = store.data;
      if (!attachments.some(({ path }) => path === photo.path)) attachments.push(photo);
    };
    this.native
      .uploadAttachment(photo, 'wo', store.wo_id)
      .catch((e) => this.native.tellWaiting(e))
      .then(show);
    return true;
  }

  /** Says how well the work was done. It leaves the page by itself; but who has typed something there may stay. */
  confirm(store: WorkOrderStore, blocked: Action['blocked'], ask?: () => Promise<unknown>) {
    const inputs = { woID: store.wo_id, assetValue: store.data.item.asset };
    return store.actIn(WorkOrderConfirmComponent, inputs, { ask, blocked });
  }

  /** What takes a work order away from here. */
  dismissals(
    wo_id: Id,
    archive: Partial<Step>,
    cancel: Partial<Step>,
    service: Pick<WorkOrderService, 'archive'> = this.woService,
  ): Step[] {
    const leaves = { toast: 'DIALOG.SUCCESSFULLY_UPDATED', leaves: true };
    return [
      {
        label: 'WO_P.ARCHIVE',
        color: 'warning',
        confirm: 'DIALOG.ARE_YOU_SURE',
        call: () => this.dismiss(wo_id, () => service.archive(wo_id)),
        ...leaves,
        ...archive,
      },
      {
        label: 'WO_P.CANCEL',
        color: 'danger',
        reason: { title: 'CANCELLATION', message: 'DIALOG.INPUT_REASON_CANCEL' },
        call: (reason) => this.dismiss(wo_id, () => this.woService.cancel(wo_id, reason)),
        ...leaves,
        ...cancel,
      },
    ];
  }
  private async dismiss(wo_id: Id, call: () => Promise<{ data: { ids: { result: string }[] } }>) {
    await this.sync.flushWorkOrder(wo_id);
    const result = String((await call()).data.ids[0]?.result ?? '');
    if (result === 'ok') return;
    const [first, sp] = result.split(' ');
    const missing = first === 'not_issued' && this.translate.instant('WO_P.DIALOG.HAVE_SP_NOT_ISSUED', { sp });
    throw new Refusal(missing || conflicts[result] || sp || 'DIALOG.UNKNOWN_ERROR');
  }
}
