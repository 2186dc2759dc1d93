import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular';
import { TimeService } from '../../core/time.service';
import { AssetMovement } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { Field } from '../../shared/form/form.component';
import { NewLines } from '../../shared/lines/sending';
import { RecordPage } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { AssetSettings } from '../asset-settings';

/** Asks to bring an asset to another place, or decides what somebody else has asked for. */
@Component({
  selector: 'app-register-movement',
  imports: [UI, IonFooter],
  template: `
    <app-header title="ASSET_P.MOVEMENTS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!mayAsk" /></div>
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions">
        <app-steps [page]="this" [steps]="steps" />
        @if (mayAsk) {
          <ion-button [disabled]="!item.to_location" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
        }
      </ion-footer>
    }
  `,
})
export default class RegisterMovementPage extends RecordPage<AssetMovement> {
  private pickers = inject(Pickers);
  private registerService = inject(RegisterService);
  private router = inject(Router);
  private time = inject(TimeService);
  private workflows = inject(AssetSettings).workflows;
  @Input() asset_code = '';
  /** Where the asset is now. */
  @Input() location = '';

  fields = (): Field<AssetMovement>[] => [
    { key: 'movement_id', label: 'ASSET', text: this.asset_code, readonly: true, hidden: !this.asset_code },
    { key: 'movement_time', label: 'ASSET_P.DATE', kind: 'date-time' },
    { key: 'from_location', label: 'ASSET_P.FROM', readonly: true },
    { key: 'to_location', id: 'movement_to_location_id', label: 'ASSET_P.TO', required: true, pick: this.pickers.location },
    {
      key: 'submitted_to',
      id: 'movement_submitted_to_employee_id',
      label: 'ASSET_P.SUBMITTED_TO',
      pick: () => this.pickers.employee(),
    },
    { key: 'movement_remarks', label: 'ASSET_P.REMARKS' },
    { key: 'movement_status', label: 'STATUS', badge: 'wo', readonly: true, hidden: this.isOpen },
  ];
  /** Finds a new one whose reply was lost. */
  private added = new NewLines<AssetMovement>({
    key: 'movement_id',
    same: [],
    shown: () => [],
    read: async () => [(await this.load()).item],
  });

  get isOpen(): boolean {
    return Number(this.item!.movement_status) === 0;
  }
  get mayAsk(): boolean {
    return this.isOpen && this.userService.getWorkflow(this.workflows.requestMovement) !== 0;
  }
  get steps(): Step[] {
    const { item, userService, workflows } = this;
    const change = (movement_status: number) => () =>
      this.registerService.updateMovement(this.asset_code, item!.movement_id!, { movement_status });
    const shown = !!item!.movement_id && !!item!.to_location && this.isOpen && userService.getWorkflow(workflows.decideMovement) !== 0;
    const asked = { shown, confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_UPDATED' };
    return [
      { label: 'DECLINE', color: 'danger', call: change(9), ...asked },
      { label: 'VALIDATION', color: 'success', call: change(6), ...asked },
    ];
  }

  protected async load() {
    const { item } = (await this.registerService.readMovement(this.asset_code)).data;
    return { item: item ?? this.newMovement() };
  }
  private newMovement(): AssetMovement {
    return Object.assign(new AssetMovement(), { movement_time: this.time.formatDateTime(this.time.now()), from_location: this.location });
  }

  async saveItem() {
    const store = (movement: AssetMovement) => this.store(movement);
    const toast = 'DIALOG.SUCCESSFULLY_UPDATED';
    if (await (this.item!.movement_id ? this.save(store, toast) : this.sendItem(store, toast))) {
      await this.router.navigate(['/assets/register', this.asset_code], { replaceUrl: true });
    }
  }
  private async store(movement: AssetMovement) {
    const { asset_code, registerService } = this;
    const movement_id = movement.movement_id ?? (await this.added.find(movement))?.movement_id;
    if (movement_id) await registerService.updateMovement(asset_code, movement_id, { ...movement, movement_id });
    else await this.added.add(movement, () => registerService.addMovement(asset_code, movement));
  }
}
