/*
 * Shows the parts of an issue and ticks off those whose code has been scanned. The button that
 * confirms the check stays disabled until every line is matched, and then closes the modal with
 * `true`. Codes are added directly to the `scanned` set handed in by the opener, which is how
 * progress outlives the modal.
 */
import { Component, Input, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IonFooter } from '@ionic/angular/ion-footer';
import { DialogService } from '../../core/dialog.service';
import { BarcodeScannerService } from '../../services/device/scanner';
import { UI } from '../../shared/ui';
import type { StockIssueLine } from './issue.service';

/** Whoever validates an issue scans each of its parts first. */
@Component({
  selector: 'app-sp-scan-modal',
  imports: [UI, IonFooter],
  template: `
    <app-header heading="ISSUE_P.LIST_ISSUES" />
    <ion-content>
      <div class="orb-card">
        @for (line of lines; track line) {
          <ion-item>
            <ion-label class="ion-text-wrap">{{ line.sp_code }} {{ line.sp_name }}</ion-label>
            @if (isScanned(line)) {
              <ion-icon
                slot="end"
                name="checkmark-circle"
                color="success"
                aria-hidden="false"
                [attr.aria-label]="'INVENTORY_P.FOUND' | translate"
              />
            }
          </ion-item>
        }
      </div>
    </ion-content>
    <ion-footer class="orb-actions">
      <ion-button fill="outline" (click)="scan()">{{ 'TASK_P.SCAN' | translate }}</ion-button>
      <ion-button [disabled]="!isComplete" (click)="dialog.dismiss(true)">{{ 'VALIDATION' | translate }}</ion-button>
    </ion-footer>
  `,
})
export class ScanCheckComponent {
  private scanner = inject(BarcodeScannerService);
  dialog = inject(IonModalToken);
  dialogCtrl = inject(DialogService);
  @Input({ required: true }) lines!: readonly StockIssueLine[];
  /** The codes read so far. The page keeps them: this check may be closed and opened again. */
  @Input({ required: true }) scanned!: Set<string | null>;

  /**
   * An arrow function, because `isComplete` hands it to `every` without its object; an ordinary
   * method would lose `this` there. Lines that share a code are all ticked by one scan.
   */
  isScanned = ({ sp_code }: StockIssueLine): boolean => this.scanned.has(sp_code);
  get isComplete(): boolean {
    // True for an empty list as well, as `every` finds nothing that fails.
    return this.lines.every(this.isScanned);
  }
  /** The scanner opens again after each part until the last one. */
  async scan(): Promise<void> {
    const code = await this.scanner.scan('DIALOG.SCAN_QR_CODE_SP');
    // No code was read, so the round ends here. What was scanned before is kept.
    if (!code) return;
    // The code must equal `sp_code` exactly. An unknown one shows a message and ends the round
    // without being added; the user starts the next scan with the button.
    if (!this.lines.some(({ sp_code }) => sp_code === code)) {
      return this.dialogCtrl.presentToast('您扫取的备件编码不在出库明细中\nISSUE_P.NOT_ON_LIST');
    }
    // Added before `isComplete` is asked, or the last part would open the scanner once more.
    // Reading the same code twice changes nothing in a set.
    this.scanned.add(code);
    // With lines A, B and B, scanning A opens the scanner again, and scanning B then completes the
    // list after two scans.
    if (!this.isComplete) await this.scan();
  }
}
