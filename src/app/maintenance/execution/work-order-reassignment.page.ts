/*
 * Collects a new responsible person, a speciality and two times in one object, which the form
 * fills and the server receives as it is. The button stays disabled until the form is valid. After
 * a successful call the dialog closes and returns the same object, so the opener can use the new
 * values without reading them again.
 */
import { Component, Input, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../core/dialog.service';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field } from '../../shared/form/field';
import type { Send } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';

/** Hands a work order to somebody else, at another time. */
@Component({
  selector: 'app-work-order-reassignment',
  imports: [UI],
  template: `
    <app-header heading="WO_P.RE_ASSIGN" />
    <ion-content>
      <p class="orb-heading">{{ 'WORK_ORDER' | translate }} {{ wo_id }}</p>
      <div class="orb-card"><app-form #form [fields]="fields" [item]="schedule" /></div>
      <div class="orb-actions">
        <ion-button expand="block" [disabled]="!form.valid" (click)="reassign()">{{ 'WO_P.RE_ASSIGN' | translate }}</ion-button>
      </div>
    </ion-content>
  `,
})
export class WorkOrderReassignmentPage {
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private pickers = inject(Pickers);
  private woService = inject(WorkOrderService);
  @Input() wo_id: number | string = '';
  /**
   * The opener may pass its own way of sending; otherwise the call runs through this page's dialog
   * service.
   */
  @Input() send: Send = (call, options) => this.dialogCtrl.run(call, options);
  /**
   * The picked people and specialities need two keys each, one for the text shown and one for the
   * id. All values start empty or null, which the guard relies on.
   */
  schedule = {
    wo_responsible: '',
    wo_responsible_id: null,
    wo_speciality: '',
    mr_speciality_id: null,
    wo_schedule_time: '',
    wo_target_time: '',
  };
  fields: Field<typeof this.schedule>[] = [
    {
      key: 'wo_responsible',
      id: 'wo_responsible_id',
      label: 'RESPONSIBLE',
      required: true,
      pick: () => this.pickers.employee({ resp: true }),
    },
    { key: 'wo_speciality', id: 'mr_speciality_id', label: 'SPECIALITY', required: true, pick: this.pickers.speciality },
    { key: 'wo_schedule_time', label: 'WO_P.SCHEDULE_TIME', kind: 'date-time', required: true },
    { key: 'wo_target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time', required: true },
  ];

  constructor() {
    // Counts as touched once one value is truthy: six empty values give false, a chosen time alone
    // gives true.
    this.dialogCtrl.guard(() => Object.values(this.schedule).some(Boolean));
  }
  async reassign() {
    const schedule = () => this.woService.scheduleWorkOrder(this.wo_id, this.schedule);
    // A falsy result leaves the dialog open with everything that was entered, so the user can try
    // again.
    if (await this.send(schedule, { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) await this.dialog.dismiss(this.schedule);
  }
}
