/*
 * Takes a reading from the field or from the meter and keeps it through the recorder. A typed
 * value goes through save, which checks it against the limits and is also called by
 * TaskEntryComponent before a task is done. A value from the meter goes through offer, which asks
 * for confirmation. Both end in send, which empties `typed` and leaves follow waiting for the
 * server's reply.
 */
import { Component, Input, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DialogService } from '../../../core/dialog.service';
import { NativeBleService } from '../../../services/device/ble';
import { Id } from '../../../core/id';
import { asText } from '../../../core/same';
import { WorkOrderTask } from '../../../services/records/work-order';
import { Field } from '../../../shared/form/field';
import { UI } from '../../../shared/ui';
import { WorkOrderSettings } from '../../work-order-settings';
import { TaskRecorder } from './task-recorder';
import { TaskPlace, limitReached } from './task-rules';
import type { WorkOrderTaskComponent } from './work-order-task.component';

/** What was measured: typed, or sent by the meter. */
@Component({
  selector: 'app-task-reading',
  imports: [UI],
  template: `
    <ion-item-divider>
      <ion-label class="ion-text-wrap">{{ task.parameter }}</ion-label>
    </ion-item-divider>
    <div class="orb-card">
      <app-form [fields]="fields" [item]="this" />
      <ion-item>
        <ion-label class="ion-text-wrap">
          <p>
            {{ 'PARAMETER_P.LAST_READING' | translate }}: {{ (task.parameter_last_value | quantity) || '–' }} {{ task.parameter_unit }}
            @if (task.last_reading_time) {
              ({{ task.last_reading_time | convertDatetime }})
            }
          </p>
        </ion-label>
        <ion-button slot="end" [disabled]="!isNew || isNaN(reading!) || page.isBusy" (click)="page.once(save)">{{
          'SAVE' | translate
        }}</ion-button>
      </ion-item>
      @if (settings.meters) {
        <div class="orb-row">
          <ion-item>
            <ion-icon slot="start" name="bluetooth-outline" />
            <ion-label>{{ meter.device_name || 'Bluetooth' }}</ion-label>
            @if (meter.status === 'connecting') {
              <ion-spinner slot="end" aria-hidden="true" />
            }
          </ion-item>
          @if (meter.status === 'connected') {
            <ion-button fill="outline" (click)="meter.disconnect()">{{ 'PARAMETER_P.DISCONNECT' | translate }}</ion-button>
          } @else {
            <ion-button fill="outline" [disabled]="meter.status === 'connecting'" (click)="meter.connect()">
              {{ 'PARAMETER_P.CONNECT' | translate }}
            </ion-button>
          }
        </div>
      }
    </div>
  `,
})
export class TaskReadingComponent {
  private dialogCtrl = inject(DialogService);
  private recorder = inject(TaskRecorder);
  meter = inject(NativeBleService);
  settings = inject(WorkOrderSettings);
  isNaN = isNaN;
  @Input({ required: true }) page!: WorkOrderTaskComponent;
  @Input({ required: true }) wo_task_id!: Id;
  /** What stands in the field, and isn't stored yet. */
  private typed?: number | null;
  /**
   * A function, because the unit comes from the task, which can't be looked up until the inputs
   * are set.
   */
  fields = (): Field<TaskReadingComponent>[] => [
    {
      key: 'reading',
      label: 'DIALOG.READING',
      kind: 'number',
      signed: true,
      unit: this.task.parameter_unit,
      placeholder: 'DIALOG.ENTER_READING',
    },
  ];

  constructor() {
    this.dialogCtrl.guard(() => this.isNew);
    // Without an argument takeUntilDestroyed needs an injection context, so the subscription
    // belongs in the constructor. The page is read only when a value arrives.
    this.meter.readings.pipe(takeUntilDestroyed()).subscribe((value) => this.page.once(() => this.offer(value)));
  }
  private get place(): TaskPlace {
    // Relies on being drawn only where TaskEntryComponent has found a place for the same id.
    return this.page.placeOf(this.wo_task_id)!;
  }
  get task(): WorkOrderTask {
    return this.place.task;
  }
  get reading(): number | null {
    // Undefined means that nothing was typed, null that the field was emptied. With 5 stored and
    // the field emptied this gives null, not 5 again.
    return this.typed === undefined ? (this.task.reading ?? null) : this.typed;
  }
  set reading(typed) {
    this.typed = typed;
  }
  get isNew(): boolean {
    // An emptied field isn't new, so it never replaces a stored reading. NaN does count as new,
    // which is how save comes to reject it.
    return this.reading !== null && asText(this.reading) !== asText(this.task.reading);
  }

  /** Whether the phone has what stands there. */
  save = async (): Promise<boolean> => {
    // Nothing to store is a success: otherwise a task without a new reading could never be done.
    // Whether a reading is required is decided in isReady.
    if (!this.isNew) return true;
    const reading = this.reading!;
    if (isNaN(reading)) {
      await this.dialogCtrl.alert('DIALOG.ENTER_NUMBER');
      return false;
    }
    const { parameter_unit: unit } = this.task;
    const limit = limitReached(reading, this.task, this.settings.limits);
    // Only a reading that reaches a limit needs a yes. After a no the result is false and the
    // value stays in the field.
    const isMeant = !limit || (await this.dialogCtrl.ask(limit.message, { params: { level: limit.level, unit } }));
    return isMeant && this.send(reading);
  };
  /** The meter goes on sending what is stored already. */
  private async offer(value: number) {
    if (asText(value) === asText(this.task.reading)) return;
    const params = { reading: `${value} ${this.task.parameter_unit}` };
    if (await this.dialogCtrl.ask('PARAMETER_P.CONFIRM_READING', { params })) await this.send(value);
  }
  private send(value: number): Promise<boolean> {
    // The place is taken before the wait, so that a later alarm is tied to the task the reading
    // was recorded for.
    const { page, place } = this;
    const keep = async () => {
      const { reply } = await this.recorder.recordReading(page.store, place.task, value);
      // Reached only when the reading was kept; after a failure the typed value is still there.
      // From now on the field shows the reading of the task.
      this.typed = undefined;
      // The reply is not awaited, so send ends as soon as the reading is kept.
      void this.follow(reply, place);
    };
    return this.dialogCtrl.run(keep, { overlay: false });
  }
  private async follow(reply: Promise<any>, place: TaskPlace) {
    // Without a reply or a notice in it, the defaults give an empty text and no wo_issued, so
    // nothing is offered.
    const { result_reading = '', wo_issued } = (await reply)?.data?.log_notice ?? {};
    // Both are needed: an alarm in the result, and exactly 0 for wo_issued. A missing value
    // doesn't count as 0.
    if (result_reading.includes('alarm') && wo_issued === 0) await this.page.offerWorkOrder(place);
  }
}
