import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular';
import { BasicService } from '../../core/basic.service';
import { splitLabel } from '../../core/labels';
import { Attachment } from '../../services/attachment';
import { SpService, SparePart } from '../../services/records/spare-part.service';
import { Field, isComplete } from '../../shared/form/form.component';
import { PictureHeaderComponent } from '../../shared/page/picture-header.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { rights } from '../rights';
import { StockSettings } from '../stock-settings';
import { SparePartPickers } from './spare-part-pickers';

const noType: Partial<SparePart> = { sp_type_id: null, sp_type: '' };

/** Enters a spare part, or changes one. */
@Component({
  selector: 'app-spare-part-create',
  imports: [UI, IonFooter, PictureHeaderComponent],
  template: `
    <app-header title="SPARE_PART">
      @if (item?.sp_id && canWrite) {
        <ion-button [attr.aria-label]="'ASSET_P.UPLOAD_PICTURE' | translate" (click)="changePicture()">
          <ion-icon slot="icon-only" name="camera-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-picture-header [picture]="item?.base64" />
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <ion-item-divider>产品基本信息</ion-item-divider>
        <div class="orb-card">
          <app-form [fields]="fields" [item]="item" [readonly]="!canWrite" />
          @if (freeFields.length) {
            <app-freefields [freeFields]="freeFields" [item]="item" [readonly]="!canWrite" />
          }
        </div>
        @if (item.sp_id) {
          <app-attachments
            page="spare_parts"
            [item_id]="item.sp_code"
            [about]="item.sp_code"
            [attachments]="sections.attachments"
            [showGetPictureBtn]="settings.album"
            [readonly]="!canWrite"
          />
        }
      }
    </ion-content>
    <ion-footer class="orb-actions">
      <ion-button expand="block" [disabled]="!canSave" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
    </ion-footer>
  `,
})
export default class SparePartCreatePage extends RecordPage<SparePart, { attachments: Attachment[] }> {
  private classes = inject(SparePartPickers);
  private pickers = inject(Pickers);
  private router = inject(Router);
  private spService = inject(SpService);
  settings = inject(StockSettings);
  protected override right = rights.spareParts;
  protected override readonly linked = ['sp_category_id', 'sp_category', 'sp_class_id', 'sp_class', 'sp_type_id', 'sp_type'];
  /** The code of the part to change; without one a new part is written. */
  @Input() id?: string;

  fields = (part: SparePart): Field<SparePart>[] => [
    { key: 'sp_code', label: 'SP_P.CODE', placeholder: 'OPTIONAL', unique: 'sp_code', readonly: part.sp_id !== null },
    { key: 'sp_name', label: 'SP_P.NAME', required: true },
    { key: 'sp_specification', label: 'SP_P.SPECIFICATIONS' },
    { key: 'sp_location', id: 'sp_location_id', label: 'STOCK', required: true, pick: this.pickers.stock },
    {
      key: 'sp_category',
      id: 'sp_category_id',
      label: 'CATEGORY',
      pick: this.classes.category,
      after: () => Object.assign(part, { sp_class_id: null, sp_class: '', ...noType }),
    },
    { key: 'sp_class', id: 'sp_class_id', label: 'CLASS', pick: () => this.pickClass(part) },
    {
      key: 'sp_type',
      id: 'sp_type_id',
      label: 'TYPE',
      readonly: isEmpty(part.sp_class_id),
      pick: () => this.classes.type(part.sp_class_id),
    },
    { key: 'sp_storage_bin', label: 'STORAGE_BIN', scan: 'STORAGE_BIN' },
    { key: 'sp_unit', label: 'UNIT' },
    { key: 'sp_minimum_quantity', label: 'SP_P.MINIMUM_QUANTITY', kind: 'number', unit: part.sp_unit },
    { key: 'sp_maximum_quantity', label: 'SP_P.MAXIMUM_QUANTITY', kind: 'number', unit: part.sp_unit },
  ];
  freeFields = inject(BasicService).getFreefields('sp_list');

  get canSave(): boolean {
    return this.canWrite && !!this.item && isComplete(this.fields, this.item);
  }
  protected async load() {
    if (this.id) return (await this.spService.read(this.id)).data;
    const { id: sp_location_id, label: sp_location } = this.settings.ownStock;
    return { item: new SparePart({ sp_location_id, sp_location }), attachments: [] };
  }
  /** A class belongs to a category. */
  private async pickClass(part: SparePart) {
    const picked = await this.classes.class(splitLabel(part.sp_category ?? '').code);
    if (picked) Object.assign(part, { sp_category_id: picked.sp_category_id, sp_category: picked.category, ...noType });
    return picked;
  }

  async saveItem() {
    if (this.item!.sp_id === null) return this.add();
    await this.save((part) => this.spService.update(part.sp_code, part), 'DIALOG.SUCCESSFULLY_UPDATED');
  }
  private async add() {
    let code = '';
    const add = async (part: SparePart) => {
      code = (await this.spService.add(part)).data.new_code;
    };
    if (!(await this.create(add, ''))) return;
    this.dialogCtrl.stdAlert('DIALOG.SUCCESSFUL', 'DIALOG.SPARE_PART_SUCCESSFULLY_CREATED', 'OK');
    await this.router.navigate(['/stock/spare-part-create', code], { replaceUrl: true });
  }
  async changePicture() {
    const changed = await this.native.changePicture('sp', this.item!.sp_id!);
    if (changed) this.item!.base64 = changed.base64_bn;
  }
}
