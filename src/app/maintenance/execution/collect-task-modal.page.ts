/*
 * Asks for the name of a task and stores it for an asset, together with the work order and task it
 * came from. The form edits the component itself, so typing fills `task_name`, which brings up the
 * button for `create`. The other rows show inputs and are read-only.
 */
import { Component, Input, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../core/dialog.service';
import { RegisterService } from '../../services/records/register.service';
import { Field } from '../../shared/form/field';
import { Creation } from '../../shared/sending';
import { UI } from '../../shared/ui';

/** Notes a task for the next maintenance of an asset. */
@Component({
  selector: 'app-collect-task-modal',
  imports: [UI],
  template: `
    <app-header heading="TASK" />
    <ion-content>
      <div class="orb-card"><app-form [fields]="fields" [item]="this" /></div>
      @if (task_name) {
        <div class="orb-actions">
          <ion-button expand="block" (click)="create()">{{ 'CREATE' | translate }}</ion-button>
        </div>
      }
    </ion-content>
  `,
})
export class CollectTaskModelPage {
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private registerService = inject(RegisterService);
  /**
   * One object for the whole dialog, so that a repeated `create` goes through the same one.
   */
  private creation = new Creation();
  @Input() wo_id: number | string = '';
  @Input() wo_name = '';
  @Input() asset_code = '';
  @Input() wo_task_id: number | string = '';
  task_name = '';
  /**
   * The keys are properties of this component, because the template passes `this` as the form's
   * item. Renaming a property means renaming its key here.
   */
  fields: Field<CollectTaskModelPage>[] = [
    { key: 'task_name', label: 'TASK_P.NAME', required: true },
    { key: 'asset_code', label: 'ASSET_P.CODE', readonly: true },
    { key: 'wo_id', label: 'WO_P.ID', readonly: true },
    { key: 'wo_name', label: 'WO_P.NAME', readonly: true },
  ];

  constructor() {
    this.dialogCtrl.guard(() => !!this.task_name);
  }
  async create() {
    const { asset_code, task_name: name, wo_task_id, wo_id } = this;
    // The values are taken at the click, before anything is sent, so later typing does not alter
    // this request. A falsy result of `run` leaves the dialog open with its text.
    const add = () => this.registerService.addTaskCollections(asset_code, { name, wo_task_id, wo_id });
    if (await this.dialogCtrl.run(() => this.creation.send(add), { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) await this.dialog.dismiss(true);
  }
}
