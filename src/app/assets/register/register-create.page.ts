import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular';
import { BasicService } from '../../core/basic.service';
import { TranslationService } from '../../core/translation.service';
import { Attachment } from '../../services/attachment';
import { Asset } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { assetFields } from '../../shared/assets/asset-fields';
import { Field, isComplete } from '../../shared/form/form.component';
import { PictureHeaderComponent } from '../../shared/page/picture-header.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { assetClass } from '../asset-class';
import { AssetSettings } from '../asset-settings';

/** Enters an asset into the register, or changes one that stands there. */
@Component({
  selector: 'app-register-create',
  imports: [UI, IonFooter, PictureHeaderComponent],
  template: `
    <app-header [title]="id ? 'ASSET_P.UPDATE_REGISTER' : 'ASSET_P.CREATE_REGISTER'">
      @if (item?.asset_id) {
        <ion-button [attr.aria-label]="'ASSET_P.UPLOAD_PICTURE' | translate" (click)="changePicture()">
          <ion-icon slot="icon-only" name="camera-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-picture-header [picture]="item?.base64" />
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
        @if (item_freefields.length) {
          <div class="orb-card"><app-freefields [freeFields]="item_freefields" [item]="item" /></div>
        }
        @if (item.asset_id) {
          <app-attachments page="asset" [item_id]="item.asset_id" [about]="item.asset_code" [attachments]="sections.attachments" />
        }
      }
    </ion-content>
    <ion-footer class="orb-actions">
      <ion-button expand="block" [disabled]="!canSave" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
    </ion-footer>
  `,
})
export default class RegisterCreatePage extends RecordPage<Asset, { attachments: Attachment[] }> {
  private registerService = inject(RegisterService);
  private router = inject(Router);
  private settings = inject(AssetSettings);
  private translate = inject(TranslationService);
  protected override readonly linked = assetClass;
  /** The code of the asset to change; without one a new asset is written. */
  @Input() id?: string;

  item_freefields = inject(BasicService).getFreefields('asset_register');
  private rows = assetFields();
  fields = (asset: Asset): Field<Asset>[] => {
    const rows = this.rows(asset);
    const isNew = asset.asset_id === null;
    const { codeIsTyped } = this.settings;
    return [
      { ...rows.code, required: codeIsTyped, unique: codeIsTyped ? rows.code.unique : undefined },
      rows.name,
      { key: 'asset_nature', label: 'ASSET_P.NATURE', kind: 'select', required: true, hidden: !isNew, options: this.natures },
      { ...rows.location, readonly: !isNew },
      rows.category,
      rows.class,
      rows.type,
      rows.status,
      rows.function,
      rows.criticality,
      rows.responsible,
      rows.costCentre,
      rows.supplier,
      rows.manufacturer,
      rows.model,
      rows.serialNumber,
      rows.alternativeCode,
    ];
  };
  private natures = ['ASSET_P.PHYSICAL_ASSET', 'ASSET_P.FUNCTIONAL_LOCATION'].map((label, i) => ({
    id: String(i),
    label: `${i}. ${this.translate.instant(label)}`,
  }));

  get canSave(): boolean {
    return !!this.item && isComplete(this.fields, this.item);
  }
  protected async load() {
    if (!this.id) return { item: new Asset(), attachments: [] };
    const { item, details } = (await this.registerService.readDetails(this.id)).data;
    return { item, attachments: details.attachment };
  }

  async saveItem() {
    await (this.id ? this.save((asset) => this.registerService.update(this.id!, asset), 'DIALOG.SUCCESSFULLY_UPDATED') : this.add());
  }
  private async add() {
    let code = '';
    const add = async (asset: Asset) => {
      code = (await this.registerService.add(asset)).data.new_code;
    };
    if (!(await this.create(add, ''))) return;
    this.dialogCtrl.stdAlert('DIALOG.SUCCESSFUL', 'ASSET_P.SUCCESSFULLY_CREATED', 'OK');
    await this.router.navigate(['/assets/register-create', code], { replaceUrl: true });
  }
  async changePicture() {
    const changed = await this.native.changePicture('asset', this.item!.asset_id!);
    if (changed) this.item!.base64 = changed.base64_bn;
  }
}
