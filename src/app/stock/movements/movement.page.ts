/*
 * Shows one movement, either a stored one read by its id or a new one whose type comes from
 * movement_type. load() supplies the record, movementFields() describes its form, and the footer
 * offers validation, cancelling or saving depending on id and changed. Saving a stored movement
 * goes through saveHere, while a new one is created and the page then leaves for the list.
 * Validation stores the status FINISHED, which isLocked recognises.
 */
import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { TimeService } from '../../core/time.service';
import { RecordPage } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { movementFields } from './movement-fields';
import { FINISHED, MovementsService, RepairableMovement } from './movements.service';

/** One movement of a repairable. Once it is finished it is only shown. */
@Component({
  selector: 'app-movements',
  imports: [UI, IonFooter],
  template: `
    <app-header title="MENU.MOVEMENTS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        @if (id) {
          <app-steps [page]="this" [steps]="steps" />
        }
        @if (id && changed) {
          <ion-button fill="outline" (click)="cancelChange()">{{ 'CANCEL' | translate }}</ion-button>
        }
        @if (!id || changed) {
          <ion-button [disabled]="!changed" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
        }
      </ion-footer>
    }
  `,
})
export default class MovementsPage extends RecordPage<RepairableMovement> {
  private movementsService = inject(MovementsService);
  private time = inject(TimeService);
  protected override right = rights.movements;
  /**
   * Each inner list groups properties that depend on one another: the repairable with its origin,
   * and the destination with the place, store or supplier that details it.
   */
  protected override readonly linked = [
    ['repairable_id', 'repairable_code', 'repairable_name', 'movement_from'],
    [
      ...['movement_to', 'movement_to_fl_id', 'fl_code', 'fl_name', 'movement_to_stock_id', 'stock_code', 'stock_name'],
      ...['supplier_id', 'supplier_code', 'supplier_name'],
    ],
  ];
  /**
   * Absent for a new movement, which is how load(), saveItem() and the footer tell the two cases
   * apart.
   */
  @Input() id?: string;
  /** Of a new movement. */
  @Input() movement_type?: string;
  /**
   * Has to be set in an initializer, because movementFields() calls inject.
   */
  fields = movementFields();

  steps: Step[] = [
    {
      label: 'VALIDATION',
      color: 'success',
      toast: 'DIALOG.SUCCESSFULLY_UPDATED',
      // The two overrides follow the spread and so win over the item's values, while the item on
      // the page stays unchanged. The non-null assertions hold because the template shows the
      // steps only with an item and an id.
      call: () => this.movementsService.update(this.id!, { ...this.item!, movement_status: FINISHED, in_organization: null }),
    },
  ];

  protected override isLocked({ movement_status }: RepairableMovement): boolean {
    // The status may be a number or text, so 6 and '6' both lock the movement.
    return Number(movement_status) === FINISHED;
  }
  protected async load() {
    // The type comes in as text: '1' becomes 1, and a missing one becomes 0, a receipt. The time
    // starts at the present moment.
    if (!this.id) {
      return {
        item: new RepairableMovement({ movement_type: Number(this.movement_type ?? 0), movement_time: this.time.convertToISO8601() }),
      };
    }
    const { item } = (await this.movementsService.read(this.id)).data;
    return { item: { ...item, movement_time: this.time.formatDateTime(item.movement_time) } };
  }

  async saveItem() {
    // Copied into a constant so that TypeScript still knows inside the callback below that it is
    // set.
    const { id } = this;
    if (id) return this.saveHere((movement) => this.movementsService.update(id, movement), 'DIALOG.SUCCESSFULLY_UPDATED');
    // If create gives nothing back, the method ends here: no success message, and the page stays
    // open with what was entered.
    if (!(await this.create((movement) => this.movementsService.add(movement), ''))) return;
    this.dialogCtrl.stdAlert('DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED', 'OK');
    await this.leave('/stock/movements-list');
  }
  async cancelChange() {
    // The toast appears only when cancel() reports that the change was really given up.
    if (await this.cancel()) this.dialogCtrl.presentToast('DIALOG.CANCEL_EDIT');
  }
}
