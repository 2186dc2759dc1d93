/*
 * Lets people sign finished work level by level, or return it with a reason. The section lists the
 * levels with their signatures and opens the dialog through `store.actIn`, which first sends what
 * waits on the phone for this work order. The dialog never touches the store: it gets its values
 * as inputs and makes its calls through `send`. `refusal` keeps the levels in order.
 */
import { Component, Input, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { WorkOrderFreeFieldValues } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field } from '../../shared/form/field';
import type { Send } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { isBlank, isEmpty } from '../../shared/values';
import { WorkOrderSettings } from '../work-order-settings';
import { isClosed, isFinished } from './work-order-data';
import { WorkOrderStore } from './work-order-store';

/** Signs one level, or sends the work order back to those who did the work. */
@Component({
  selector: 'app-work-order-valid',
  imports: [UI],
  template: `
    <app-header [heading]="title" />
    <ion-content>
      <div class="orb-card"><app-form [fields]="[{ key: 'remarks', label: 'DESCRIPTION', kind: 'area' }]" [item]="this" /></div>
      <div class="orb-actions">
        <ion-button color="danger" fill="outline" (click)="returnWorkOrder()">{{ 'WO_P.RETURN_WO' | translate }}</ion-button>
        <ion-button (click)="validWorkOrder()">{{ title | translate }}</ion-button>
      </div>
    </ion-content>
  `,
})
export class WorkOrderValidComponent {
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private woService = inject(WorkOrderService);
  @Input({ required: true }) wo_id!: Id;
  @Input({ required: true }) send!: Send;
  @Input() level = 1;
  @Input() title = '';
  /** The remarks as the server has them. */
  @Input() stored = '';
  @Input() remarks = '';

  constructor() {
    // Inputs aren't set yet in the constructor, so this passes a function that compares them when
    // it is called.
    this.dialogCtrl.guard(() => this.remarks !== this.stored);
  }
  validWorkOrder() {
    return this.step(() => this.woService.validWorkOrder(this.wo_id, this.level, this.remarks));
  }
  async returnWorkOrder() {
    // Signing works without remarks, but returning needs a reason. The alert isn't waited for, and
    // nothing is sent.
    if (isBlank(this.remarks)) return void this.dialogCtrl.alert('DIALOG.SORRY_NO_REASON');
    await this.step(() => this.woService.returnWorkOrder(this.wo_id, this.remarks));
  }
  /**
   * Both buttons end here. The dialog closes only if `send` answers something truthy; otherwise it
   * stays open with the remarks still in it.
   */
  private async step(call: () => Promise<unknown>) {
    const asked = { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    if (await this.send(call, asked)) await this.dialog.dismiss(true);
  }
}

/** What each level has signed. */
const signatures = [1, 2, 3, 4].map((level): Field<WorkOrderFreeFieldValues>[] => [
  { key: `wo_valid${level}_by`, label: 'SAVED_BY' },
  { key: `wo_valid${level}_time`, label: 'TIME', kind: 'date-time' },
  { key: `wo_valid${level}_remarks`, label: 'REMARKS', kind: 'area' },
]);

/** The levels that finished work has to pass, and who signed them. */
@Component({
  selector: 'app-work-order-validation',
  imports: [UI],
  template: `
    @for (level of levels; track level.number) {
      <ion-item-divider>{{ level.name | translate }}</ion-item-divider>
      <div class="orb-card">
        <app-form class="orb-facts" [fields]="level.fields" [item]="store.data.wo_freefields" [readonly]="true" />
        @if (level.mine) {
          <div class="orb-actions">
            <ion-button fill="outline" (click)="openValidationModal(level.number, level.name)">{{ level.name | translate }}</ion-button>
          </div>
        }
      </div>
    }
  `,
})
export class WorkOrderValidationComponent {
  private basic = inject(BasicService);
  private settings = inject(WorkOrderSettings);
  private userService = inject(UserService);
  store = inject(WorkOrderStore);

  /**
   * Empty until the work is finished. After that, a type with `type_nb_valid` 2 shows levels 1 and
   * 2, or fewer if fewer workflows are set up.
   */
  get levels() {
    const { item, isCopy } = this.store.data;
    const { wo_type_id, type_code, type_nb_valid = 0 } = item;
    // The position ties three things together: workflow 0 belongs to level 1, whose fields are
    // `signatures[0]` with keys such as `wo_valid1_by`. There are signature fields for four
    // levels, so a fifth workflow would have none.
    return this.settings.workflows.valid.slice(0, isFinished(item) ? type_nb_valid : 0).map((workflow, i) => ({
      number: i + 1,
      name: this.basic.getValidName(i + 1, wo_type_id!),
      mine: !isCopy && !isClosed(item) && this.userService.getWorkFlowByCode(workflow, type_code) === 1,
      fields: signatures[i],
    }));
  }

  openValidationModal(level: number, title: string) {
    const { store } = this;
    // The same value goes in as `stored` and as `remarks`, so the dialog opens with nothing
    // counted as changed.
    const stored = store.data.wo_freefields[`wo_valid${level}_remarks`] ?? '';
    const inputs = { wo_id: store.wo_id, level, title, stored, remarks: stored };
    // `blocked` is a function, so it judges `store.data` as it is when asked, not as it was at the
    // tap.
    return store.actIn(WorkOrderValidComponent, inputs, { blocked: () => this.refusal(level), needsFields: true });
  }
  /**
   * False means the level may be signed, a text names the reason why not, and plain true blocks
   * without one. Level 3 needs `wo_valid2_by`; level 1 has no predecessor to wait for.
   */
  private refusal(level: number): string | boolean {
    const { item, wo_freefields } = this.store.data;
    if (!isFinished(item) || isClosed(item)) return true;
    return level > 1 && isEmpty(wo_freefields[`wo_valid${level - 1}_by`]) ? 'WO_P.VALID.PREVIOUS_NOT_FILLED' : false;
  }
}
