import { Component, Input, OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular';
import { BasicService } from '../../core/basic.service';
import { Asset } from '../../services/records/asset';
import { MouldService } from '../../services/records/mould.service';
import { UtilService } from '../../services/util.service';
import { assetFields } from '../../shared/assets/asset-fields';
import { Field, isComplete } from '../../shared/form/form.component';
import { PictureHeaderComponent } from '../../shared/page/picture-header.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';

/** Enters a mould into the register, or changes one. */
@Component({
  selector: 'app-moulds-create',
  imports: [UI, IonFooter, PictureHeaderComponent],
  template: `
    <app-header title="MENU.MOULDS">
      @if (item?.asset_id && canWrite) {
        <ion-button [attr.aria-label]="'ASSET_P.UPLOAD_PICTURE' | translate" (click)="changePicture()">
          <ion-icon slot="icon-only" name="camera-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-picture-header [picture]="item?.base64" />
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
        @if (freeFields.length) {
          <div class="orb-card"><app-freefields [freeFields]="freeFields" [item]="item" [readonly]="!canWrite" /></div>
        }
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class MouldCreatePage extends RecordPage<Asset, { isPlaced: boolean }> implements OnInit {
  private moulds = inject(MouldService);
  private router = inject(Router);
  private rows = assetFields();
  private util = inject(UtilService);
  protected override right = rights.moulds;
  /** The code of the mould to change; without one a new one is written. */
  @Input() id?: string;
  freeFields = inject(BasicService).getFreefields('moulds');

  fields = (mould: Asset): Field<Asset>[] => {
    const { code, name, status, location, costCentre, supplier, manufacturer, model, serialNumber, alternativeCode } = this.rows(mould);
    return [
      { ...code, placeholder: 'OPTIONAL' },
      { ...name, label: 'NAME' },
      status,
      { ...location, hidden: this.sections.isPlaced },
      costCentre,
      supplier,
      manufacturer,
      model,
      serialNumber,
      alternativeCode,
    ];
  };

  /** Once it has a place, documents move it. */
  protected override isFieldLocked(field: keyof Asset & string, _mould: Asset, { isPlaced }: { isPlaced: boolean }): boolean {
    return isPlaced && ['location', 'location_id'].includes(field);
  }
  ngOnInit() {
    this.util.codeValid = 0; // what was said of another code
  }
  get complete(): boolean {
    return isComplete(this.fields, this.item!);
  }
  protected async load() {
    const item = this.id ? (await this.moulds.read(this.id)).data.item : new Asset({ asset_nature: 7 });
    return { item, isPlaced: !!item.location_id };
  }

  async saveItem() {
    const { id, moulds } = this;
    if (id) return void (await this.save((mould) => moulds.update(id, mould), 'DIALOG.SUCCESSFULLY_UPDATED'));
    let code = '';
    const add = async (mould: Asset) => {
      code = (await moulds.add(mould)).data.new_code;
    };
    if (!(await this.create(add, ''))) return;
    this.dialogCtrl.stdAlert('DIALOG.SUCCESSFUL', 'ASSET_P.SUCCESSFULLY_CREATED', 'OK');
    await this.router.navigate(['/assets/moulds-create', code], { replaceUrl: true });
  }
  /** It is stored by itself. */
  async changePicture() {
    const changed = await this.native.changePicture('asset', this.item!.asset_id!);
    if (changed) this.item!.base64 = changed.base64_bn;
  }
}
