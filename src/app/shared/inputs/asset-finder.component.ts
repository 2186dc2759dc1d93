import { Component, EventEmitter, Output, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { words } from '../../core/labels';
import { BarcodeScannerService } from '../../services/device/scanner';
import { RegisterService } from '../../services/records/register.service';
import { PickedItem } from '../pickers/picker.component';
import type { NfcReadResult } from './nfc-modal.component';

export interface FoundAsset extends PickedItem {
  code: string;
}

/** Header buttons that find the asset the user stands before: by its label, and by its tag where tags are in use. */
@Component({
  selector: 'app-asset-finder',
  imports: [IONIC],
  template: `
    @if (basic.readsTags) {
      <ion-button aria-label="NFC" (click)="scnNfc()"><ion-icon slot="icon-only" name="radio-outline" /></ion-button>
    }
    <ion-button [attr.aria-label]="'TASK_P.SCAN' | translate" (click)="scanQRcode()">
      <ion-icon slot="icon-only" name="scan" />
    </ion-button>
  `,
})
export class AssetFinderComponent {
  private barcodeScanner = inject(BarcodeScannerService);
  private dialogCtrl = inject(DialogService);
  private registerService = inject(RegisterService);
  basic = inject(BasicService);
  /** A label was read; which asset it names is not known yet, and never will be when the server doesn't know it. */
  @Output() scanned = new EventEmitter<void>();
  /** An asset that the server knows. */
  @Output() found = new EventEmitter<FoundAsset>();

  async scanQRcode() {
    const code = await this.barcodeScanner.scan();
    if (!code) return;
    this.scanned.emit();
    await this.dialogCtrl.run(async () => {
      const { asset_id, asset_name } = (await this.registerService.read(code, { barcode: 1 })).data.item;
      this.found.emit({ id: asset_id, code, label: words(code, asset_name) });
    });
  }
  async scnNfc() {
    const { NfcModalComponent } = await import('./nfc-modal.component');
    const read = await this.dialogCtrl.open<NfcReadResult>(NfcModalComponent, { isAsset: true }, 'orb-audioModal');
    if (!read?.asset) return;
    const { asset_id: id, asset_code: code, asset: label } = read.asset;
    this.found.emit({ id, code, label });
  }
}
