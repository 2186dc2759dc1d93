import { Component, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { words } from '../../core/labels';
import { FileTransferService } from '../../services/device/file-transfer';
import { SpService, SparePart, SparePartSections, SparePartStock } from '../../services/records/spare-part.service';
import { Field } from '../../shared/form/form.component';
import { PictureHeaderComponent } from '../../shared/page/picture-header.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { StockSettings } from '../stock-settings';

/** What a spare part is, how much of it there is, and where. */
@Component({
  selector: 'app-spare-part',
  imports: [UI, PictureHeaderComponent],
  template: `
    <app-header title="SPARE_PART">
      @if (item && canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/stock/spare-part-create', item.sp_code]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-picture-header [picture]="item?.base64" (open)="files.downloadPicture(item!.sp_id!, 'spare_part')" />
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item; as part) {
        <ion-item-divider>{{ 'INFORMATION' | translate }}</ion-item-divider>
        <div class="orb-card"><app-form [fields]="identity" [item]="part" [readonly]="true" /></div>
        @if (settings.oneStock) {
          <ion-item-divider>{{ 'STOCK' | translate }}</ion-item-divider>
          <div class="orb-card"><app-form [fields]="store" [item]="part" [readonly]="true" /></div>
          <ion-item-divider>{{ 'QUANTITY' | translate }}</ion-item-divider>
          <div class="orb-card"><app-form [fields]="quantities" [item]="part" [readonly]="true" /></div>
        } @else {
          @for (stock of sections.stocks; track stock.location_code) {
            <ion-item-divider>{{ 'STOCK' | translate }} {{ $index + 1 }}</ion-item-divider>
            <div class="orb-card"><app-form [fields]="stocked" [item]="stock" [readonly]="true" /></div>
          }
        }
        <ion-item-divider>{{ 'CLASSIFICATION' | translate }}</ion-item-divider>
        <div class="orb-card">
          <app-form [fields]="classification" [item]="part" [readonly]="true" />
          @if (freeFields.length) {
            <app-freefields [freeFields]="freeFields" [item]="part" [readonly]="true" />
          }
        </div>
        <app-attachments page="spare_parts" [item_id]="part.sp_code" [attachments]="sections.attachments" [readonly]="true" />
        <div class="orb-card">
          <ion-item [routerLink]="['/stock/spare-parts-transaction', part.sp_code]">{{ 'SP_P.TRANSACTIONS' | translate }}</ion-item>
        </div>
      }
    </ion-content>
  `,
})
export default class SparePartPage extends RecordPage<SparePart, SparePartSections> {
  private spService = inject(SpService);
  files = inject(FileTransferService);
  settings = inject(StockSettings);
  protected override right = rights.spareParts;
  @Input() id = '';

  identity: Field<SparePart>[] = [
    { key: 'sp_code', label: 'SP_P.CODE' },
    { key: 'sp_name', label: 'SP_P.NAME' },
    { key: 'sp_specification', label: 'SP_P.SPECIFICATIONS' },
  ];
  store: Field<SparePart>[] = [
    { key: 'sp_location', label: 'STOCK' },
    { key: 'sp_storage_bin', label: 'STORAGE_BIN' },
  ];
  quantities = ({ sp_unit: unit }: SparePart): Field<SparePart>[] => [
    { key: 'sp_current_quantity', label: 'SP_P.CURRENT_QUANTITY', unit },
    { key: 'sp_minimum_quantity', label: 'SP_P.MINIMUM_QUANTITY', unit },
    { key: 'sp_maximum_quantity', label: 'SP_P.MAXIMUM_QUANTITY', unit },
  ];
  stocked = ({ location_code, location_name }: SparePartStock): Field<SparePartStock>[] => [
    { key: 'location_code', label: 'STOCK', text: words(location_code, location_name) },
    { key: 'stock_bin', label: 'STORAGE_BIN' },
    { key: 'stock_quantity', label: 'QUANTITY' },
    { key: 'stock_minimum_quantity', label: 'SP_P.MINIMUM_QUANTITY' },
    { key: 'stock_maximum_quantity', label: 'SP_P.MAXIMUM_QUANTITY' },
  ];
  classification: Field<SparePart>[] = [
    { key: 'sp_category', label: 'CATEGORY' },
    { key: 'sp_class', label: 'CLASS' },
  ];
  freeFields = inject(BasicService).getFreefields('sp_list');

  protected async load() {
    return (await this.spService.read(this.id)).data;
  }
}
