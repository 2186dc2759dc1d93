/*
 * Scans for an NFC tag as soon as the modal opens, and closes the modal with the outcome. The
 * tag's text comes from NfcService; with isAsset set, RegisterService then looks up the asset that
 * carries it. Whoever opened the modal gets an NfcReadResult, or undefined when nothing was read
 * or a step failed. Destroying the component stops the scan, also when the user closes the modal
 * early.
 */
import { Component, Input, OnDestroy, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { words } from '../../core/labels';
import { NfcService } from '../../services/device/nfc';
import { RegisterService } from '../../services/records/register.service';

export interface NfcReadResult {
  /** The tag's text. */
  epc_rfid: string;
  /** The asset that carries the tag, when it was asked for. */
  asset?: { asset_id: number | string; asset_code: string; asset_name: string; asset: string };
}

/** Asks the user to hold the phone to a tag. */
@Component({
  selector: 'app-nfc-modal',
  imports: [IONIC],
  styles: `
    .panel {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--orb-4);
      padding: var(--orb-5);
    }
    ion-button {
      width: 100%;
    }
  `,
  template: `
    <div class="panel">
      <h1 class="orb-heading">{{ 'DIALOG.SCANNING_NFC_TAG' | translate }}</h1>
      <ion-spinner name="lines" aria-hidden="true" />
      <ion-button expand="block" fill="outline" (click)="dialog.dismiss()">{{ 'DIALOG.CLOSE' | translate }}</ion-button>
    </div>
  `,
})
export class NfcModalComponent implements OnInit, OnDestroy {
  dialog = inject(IonModalToken);
  dialogCtrl = inject(DialogService);
  private nfcService = inject(NfcService);
  private registerService = inject(RegisterService);
  @Input() isAsset = false;

  async ngOnInit() {
    // The void turns a reported failure into undefined, so the dismissal below still follows and
    // the spinner doesn't stay.
    const result = await this.read().catch((e) => void this.dialogCtrl.handle_error(e));
    this.dialog.dismiss(result);
  }
  private async read(): Promise<NfcReadResult | undefined> {
    const epc_rfid = await this.nfcService.startScanNfc();
    // No text gives undefined. The text 'A1' without isAsset gives { epc_rfid: 'A1' }, and no
    // request is made.
    if (!epc_rfid || !this.isAsset) return epc_rfid ? { epc_rfid } : undefined;
    // If this lookup fails, the whole read fails: the tag's text isn't handed back alone.
    const { asset_id, asset_code, asset_name } = (await this.registerService.readEpcRfid(epc_rfid)).data.item;
    return { epc_rfid, asset: { asset_id, asset_code, asset_name, asset: words(asset_code, asset_name) } };
  }
  ngOnDestroy() {
    this.nfcService.stopScan();
  }
}
