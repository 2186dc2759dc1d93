import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../../core/dialog.service';
import { Id } from '../../../core/id';
import { Taps } from '../../../core/taps';
import { UI } from '../../../shared/ui';
import { WorkOrderStore } from '../work-order-store';
import { TaskEntryComponent } from './task-entry.component';
import { TaskPlace, placeOf } from './task-rules';
import { TaskScans } from './task-scans';

/** The tasks of one asset, one after the other. Each has a form of its own: a late reply finds only the task it was meant for. */
@Component({
  selector: 'app-work-order-task',
  imports: [UI, TaskEntryComponent],
  template: `
    <app-header heading="TASK" />
    @for (shown of [{ id: wo_task_id }]; track shown.id) {
      <app-task-entry [page]="this" [wo_task_id]="shown.id" />
    }
  `,
})
export class WorkOrderTaskComponent {
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private router = inject(Router);
  private scans = inject(TaskScans);
  private taps = inject(Taps);
  @Input({ required: true }) store!: WorkOrderStore;
  @Input({ required: true }) wo_task_id!: Id;
  /** A reading or a result is being recorded, with all that is asked about it. */
  isBusy = false;

  /** A task as the work order has it now. */
  placeOf(wo_task_id: Id): TaskPlace | undefined {
    return placeOf(this.store.data.item, this.store.data.tasks, wo_task_id);
  }

  /** Goes on to the next task of the asset, or back to the list after the last one. */
  async next({ group, at }: TaskPlace): Promise<void> {
    const next = group.rows[at + 1]?.wo_task_id;
    const place = next && this.placeOf(next);
    if (!place || !(await this.scans.passLabel(place))) return this.close();
    this.wo_task_id = next;
    this.taps.pause(); // its buttons stand where those of the last one were
  }

  /** One at a time: a second tap does nothing, and what the meter sends meanwhile is dropped. */
  async once(record: () => Promise<unknown>) {
    if (this.isBusy) return;
    this.isBusy = true;
    try {
      await record();
    } finally {
      this.isBusy = false;
    }
  }
  /** The server has found a reading to be alarming, and made no work order. */
  async offerWorkOrder(place: TaskPlace) {
    if (!this.store.page.inView) return;
    if (await this.dialogCtrl.ask('WO_P.DIALOG.WANT_TO_CREATE_FOLLOW_UP_WO', { header: 'CONFIRM' })) await this.createWorkOrder(place);
  }
  createWorkOrder({ group: { asset, asset_id: wo_asset_id } }: TaskPlace) {
    return this.leaveFor('/maintenance/work-order-create', { asset, wo_asset_id, wo_previous_wo_id: this.store.wo_id });
  }
  createRequest({ group: { asset, asset_id } }: TaskPlace) {
    return this.leaveFor('/request/request-create', { asset, asset_id, mr_previous_wo_id: this.store.wo_id });
  }
  /** Where a result is recorded it closes unasked: its user has been asked by then about what else he has entered. */
  private async close(): Promise<void> {
    await this.dialog.dismiss(this.isBusy || undefined);
  }
  private async leaveFor(page: string, queryParams: object) {
    await this.close();
    await this.router.navigate([page], { queryParams });
  }
}
