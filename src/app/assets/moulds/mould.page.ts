/*
 * Shows a mould with the machine it is used in, and opens the dialog that begins, changes or ends
 * that use. `sections.used_in` steers the page: while it is false, users who can write get a
 * button to add a use, and otherwise the use is shown with buttons to edit or finish it. All of
 * these buttons lead through `openUse`, which then lets the page reload.
 */
import { Component } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { words } from '../../core/labels';
import { Asset } from '../../services/records/asset';
import type { MouldUse } from '../../services/records/mould.service';
import { assetFields } from '../../shared/assets/asset-fields';
import { Field } from '../../shared/form/field';
import { freeFields } from '../../shared/form/free-fields';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';
import { UI } from '../../shared/ui';
import { MouldUseComponent } from './mould-use.component';

/** A mould: what it is, in which machine it runs, and since when. */
@Component({
  selector: 'app-moulds',
  imports: [UI, IonFooter, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item; as mould) {
        <ion-item-divider>
          {{ 'MOULD_P.USED_IN' | translate }}
          @if (canWrite && !sections.used_in) {
            <ion-button slot="end" fill="clear" (click)="openUse()">
              <ion-icon slot="start" name="add" />
              {{ 'ADD' | translate }}
            </ion-button>
          }
        </ion-item-divider>
        <div class="orb-card">
          @if (sections.used_in; as use) {
            <app-form [fields]="useFields" [item]="use" [readonly]="true" />
          }
          <ion-item [routerLink]="['/assets/moulds-history', mould.asset_code]">{{ 'HISTORY' | translate }}</ion-item>
        </div>
        <ion-item-divider>{{ 'DETAILS' | translate }}</ion-item-divider>
        <div class="orb-card"><app-form [fields]="attributes" [item]="mould" [readonly]="true" /></div>
        <div class="orb-card"><app-form [fields]="more" [item]="mould" [readonly]="true" /></div>
      }
      @if (item && canWrite && sections.used_in) {
        <ion-footer class="orb-actions">
          <ion-button color="success" (click)="openUse(sections.used_in)">{{ 'MOULD_P.EDIT_CURRENT_USE' | translate }}</ion-button>
          <ion-button color="danger" fill="outline" (click)="openUse(sections.used_in, 'end')">
            {{ 'MOULD_P.FINISH_CURRENT_USE' | translate }}
          </ion-button>
        </ion-footer>
      }
    </app-record-frame>
  `,
})
export default class MouldPage extends RecordKindPage<Asset, { used_in: MouldUse | false }> {
  private rows = assetFields();

  /**
   * Picks some of the shared asset rows by name and sets their order, with the storage bin placed
   * between cost centre and supplier.
   */
  attributes = (mould: Asset): Field<Asset>[] => {
    const { status, location, costCentre, supplier, manufacturer, model, serialNumber } = this.rows(mould);
    return [status, location, costCentre, { key: 'asset_ff_1', label: 'STORAGE_BIN' }, supplier, manufacturer, model, serialNumber];
  };
  /** In a card of their own, since `asset_ff_1`, the storage bin above, may be among them. */
  private own = freeFields('moulds');
  /**
   * Spreads `own` at once while the page is being built, so `own` has to be declared above it.
   */
  more: Field<Asset>[] = [...this.own, { key: 'asset_description', label: 'DESCRIPTION', kind: 'html' }];
  /**
   * Code and name of the machine share one row, through `text`. The end time is left out, since
   * the use shown here is still running.
   */
  useFields = ({ to_asset_code, to_asset_name }: MouldUse): Field<MouldUse>[] => [
    { key: 'to_asset_code', label: 'ASSET', text: words(to_asset_code, to_asset_name) },
    { key: 'use_remarks', label: 'REMARK' },
    { key: 'use_start_time', label: 'WO_P.START_TIME', kind: 'date-time' },
  ];

  /**
   * Without `use` the id is undefined and the dialog begins a new use. With a use and no action it
   * edits that one; with "end" it also fills in the end time and sends the action along when
   * saving.
   */
  async openUse(use?: MouldUse, action: MouldUse['action'] = '') {
    // Only the mould's code and the id of the use are handed over; the dialog reads the use from
    // the server again. `item` is set, because the buttons are drawn only when there is one.
    await this.dialogCtrl.open(MouldUseComponent, { asset_code: this.item!.asset_code, use_id: use?.used_in_id, action });
    await this.reloadIfStale();
  }
}
