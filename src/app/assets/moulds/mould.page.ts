import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { BasicService } from '../../core/basic.service';
import { words } from '../../core/labels';
import { FileTransferService } from '../../services/device/file-transfer';
import { Asset } from '../../services/records/asset';
import { MouldService, MouldUse } from '../../services/records/mould.service';
import { assetFields } from '../../shared/assets/asset-fields';
import { Field } from '../../shared/form/form.component';
import { PictureHeaderComponent } from '../../shared/page/picture-header.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { AssetSettings } from '../asset-settings';
import { MouldUseComponent } from './mould-use.component';

/** A mould: what it is, in which machine it runs, and since when. */
@Component({
  selector: 'app-moulds',
  imports: [UI, IonFooter, PictureHeaderComponent],
  template: `
    <app-header [title]="('MENU.MOULDS' | translate) + ' ' + id">
      @if (item && canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/assets/moulds-create', item.asset_code]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-picture-header [picture]="item?.base64" (open)="files.downloadPicture(item!.asset_id!, 'asset')" />
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item; as mould) {
        <div class="orb-card"><app-form [fields]="identity" [item]="mould" [readonly]="true" /></div>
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
    </ion-content>
    @if (item && canWrite && sections.used_in) {
      <ion-footer class="orb-actions">
        <ion-button color="success" (click)="openUse(sections.used_in)">{{ 'MOULD_P.EDIT_CURRENT_USE' | translate }}</ion-button>
        <ion-button color="danger" fill="outline" (click)="openUse(sections.used_in, 'end')">
          {{ 'MOULD_P.FINISH_CURRENT_USE' | translate }}
        </ion-button>
      </ion-footer>
    }
  `,
})
export default class MouldPage extends RecordPage<Asset, { used_in: MouldUse | false }> {
  private moulds = inject(MouldService);
  private rows = assetFields();
  private settings = inject(AssetSettings);
  files = inject(FileTransferService);
  protected override right = rights.moulds;
  /** The mould's code. */
  @Input() id = '';

  identity = (mould: Asset): Field<Asset>[] => {
    const { code, name } = this.rows(mould);
    return [code, { ...name, label: 'NAME' }];
  };
  attributes = (mould: Asset): Field<Asset>[] => {
    const { status, location, costCentre, supplier, manufacturer, model, serialNumber } = this.rows(mould);
    return [status, location, costCentre, { key: 'asset_ff_1', label: 'STORAGE_BIN' }, supplier, manufacturer, model, serialNumber];
  };
  /** Apart from the others: the storage bin may be one of the customer's own fields as well. */
  more: Field<Asset>[] = [
    ...this.settings.freeFieldRows(inject(BasicService).getFreefields('moulds')),
    { key: 'asset_description', label: 'DESCRIPTION', kind: 'html' },
  ];
  useFields = ({ to_asset_code, to_asset_name }: MouldUse): Field<MouldUse>[] => [
    { key: 'to_asset_code', label: 'ASSET', text: words(to_asset_code, to_asset_name) },
    { key: 'use_remarks', label: 'REMARK' },
    { key: 'use_start_time', label: 'WO_P.START_TIME', kind: 'date-time' },
  ];

  protected async load() {
    return (await this.moulds.read(this.id)).data;
  }
  async openUse(use?: MouldUse, action: MouldUse['action'] = '') {
    await this.dialogCtrl.open(MouldUseComponent, { asset_code: this.item!.asset_code, use_id: use?.used_in_id, action });
    await this.reload();
  }
}
