/*
 * Shows five dates from an asset's life in one form and stores them singly, without a save button.
 * The asset is loaded by its code, and a change in the form goes through patchItem to the register
 * service. The form is read-only for a user who may not write.
 */
import { Component, Input, inject } from '@angular/core';
import { Asset } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { Field, FieldChange } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';

/** The dates in an asset's life; each is saved as it is chosen. */
@Component({
  selector: 'app-register-lifecycle',
  imports: [UI],
  template: `
    <app-header heading="ASSET_P.LIFE_CYCLE" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" (changed)="patchItem($event)" /></div>
      }
    </ion-content>
  `,
})
export default class RegisterLifecyclePage extends RecordPage<Asset> {
  private registerService = inject(RegisterService);
  protected override right = rights.register;
  @Input() asset_code = '';
  /**
   * The key serves twice: it picks the asset's property to show and, after a change, reaches the
   * server as the name of the field to patch.
   */
  fields: Field<Asset>[] = [
    { key: 'asset_acquisition_date', label: 'ASSET_P.ACQUISITION_DATE', kind: 'date' },
    { key: 'asset_manufacture_date', label: 'ASSET_P.MANUFACTURE_DATE', kind: 'date' },
    { key: 'asset_installation_date', label: 'ASSET_P.INSTALLATION_DATE', kind: 'date' },
    { key: 'asset_service_start_date', label: 'ASSET_P.SERVICE_START_DATE', kind: 'date' },
    { key: 'asset_warranty_date', label: 'ASSET_P.WARRANTY_DATE', kind: 'date' },
  ];

  protected async load() {
    return { item: (await this.registerService.readOpened(this.asset_code)).data.item };
  }
  /**
   * The request is passed as a function, so that the base class's patch starts it and has the
   * change at hand while dealing with the result. It sends one field and leaves the other dates
   * alone.
   */
  async patchItem(change: FieldChange) {
    const patch = () => this.registerService.patch(this.asset_code, change.fieldName, change.fieldValue);
    await this.patch(change, patch, 'DIALOG.SUCCESSFULLY_UPDATED');
  }
}
