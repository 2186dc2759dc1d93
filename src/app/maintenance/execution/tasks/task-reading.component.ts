import { Component, DoCheck, Input, OnDestroy, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DialogService } from '../../../core/dialog.service';
import { NativeBleService } from '../../../services/device/ble';
import { Id } from '../../../core/id';
import { asText } from '../../../core/same';
import { WorkOrderTask } from '../../../services/records/work-order';
import { Field } from '../../../shared/form/field';
import { isReadable, keepUnreadable, numberRequest, unreadableIn } from '../../../shared/form/number';
import { UI } from '../../../shared/ui';
import { WorkOrderSettings } from '../../work-order-settings';
import { TaskResults } from './task-results';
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
            {{ 'PARAMETER_P.LAST_READING' | translate }}: {{ task.parameter_last_value ?? '–' }} {{ task.parameter_unit }}
            @if (task.last_reading_time) {
              ({{ task.last_reading_time | convertDatetime }})
            }
          </p>
        </ion-label>
        <ion-button slot="end" [disabled]="!isNew || !isReadable(this) || sent !== undefined" (click)="save()">{{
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
export class TaskReadingComponent implements DoCheck, OnDestroy {
  private dialogCtrl = inject(DialogService);
  private results = inject(TaskResults);
  meter = inject(NativeBleService);
  settings = inject(WorkOrderSettings);
  isReadable = isReadable;
  @Input({ required: true }) page!: WorkOrderTaskComponent;
  @Input({ required: true }) wo_task_id!: Id;
  reading: number | null = null;
  /** What the task says, as it was when this was drawn last. */
  private stored: number | null = null;
  /** The phone is storing it. */
  sent?: number;
  private gone = false;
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
    this.dialogCtrl.guard(() => this.isNew || !isReadable(this));
    this.meter.readings.pipe(takeUntilDestroyed()).subscribe((value) => this.offer(value));
  }
  /** Whatever the server makes of a reading, or a colleague writes there, shows unless something else is typed. */
  ngDoCheck() {
    const { reading = null } = this.task;
    if (reading === this.stored) return;
    if (!this.isNew) this.reading = reading;
    this.stored = reading;
  }
  ngOnDestroy() {
    this.gone = true;
  }
  private get place(): TaskPlace {
    return this.page.placeOf(this.wo_task_id)!;
  }
  get task(): WorkOrderTask {
    return this.place.task;
  }
  /** It is not stored yet. */
  get isNew(): boolean {
    return this.reading !== null && asText(this.reading) !== asText(this.sent ?? this.stored);
  }

  /** Whether the phone has what stands there. */
  async save(): Promise<boolean> {
    const { reading: text } = unreadableIn(this);
    if (text !== undefined) {
      await this.dialogCtrl.stdAlert(text, numberRequest(text), 'DIALOG.CLOSE');
      return false;
    }
    if (!this.isNew) return true;
    const reading = this.reading!;
    const { parameter_unit: unit } = this.task;
    const limit = limitReached(reading, this.task, this.settings.limits);
    return (!limit || (await this.page.ask('ALERT', limit.message, { level: limit.level, unit }))) && this.send(reading);
  }
  /** One value at a time: what the meter sends while a question is open is dropped, as is what is stored already. */
  private async offer(value: number) {
    if (this.page.isBusy || this.sent !== undefined || asText(value) === asText(this.task.reading)) return;
    if (!(await this.page.ask('ALERT', 'PARAMETER_P.CONFIRM_READING', { reading: `${value} ${this.task.parameter_unit}` })) || this.gone)
      return;
    this.reading = value;
    keepUnreadable(this, 'reading');
    await this.send(value);
  }
  private async send(value: number): Promise<boolean> {
    const { page, place } = this;
    let reply: Promise<any> = Promise.resolve();
    this.sent = value;
    const isKept = await this.dialogCtrl.run(async () => ({ reply } = await this.results.read(page.store, place.task, value)), {
      overlay: false,
    });
    this.sent = undefined;
    if (isKept) this.stored = value;
    void this.follow(reply, place);
    return isKept;
  }
  private async follow(reply: Promise<any>, place: TaskPlace) {
    const { result_reading = '', wo_issued } = (await reply)?.data?.log_notice ?? {};
    if (result_reading.includes('alarm') && wo_issued === 0) await this.page.offerWorkOrder(place);
  }
}
