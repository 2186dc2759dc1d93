import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { DialogService } from '../../core/dialog.service';
import type { CodeReader } from '../../shared/inputs/code-reader';
import { UI } from '../../shared/ui';
import type { StockIssueLine } from './issue.service';

/** Whoever validates an issue scans each of its parts first. */
@Component({
  selector: 'app-sp-scan-modal',
  imports: [UI, IonFooter],
  template: `
    <app-header title="ISSUE_P.LIST_ISSUES" [modal]="true" />
    <ion-content>
      <div class="orb-card">
        @for (line of lines(); track line) {
          <ion-item>
            <ion-label class="ion-text-wrap">{{ line.sp_code }} {{ line.sp_name }}</ion-label>
            @if (reader.isFound(line)) {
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
      <ion-button fill="outline" (click)="reader.scan('DIALOG.SCAN_QR_CODE_SP')">{{ 'TASK_P.SCAN' | translate }}</ion-button>
      <ion-button [disabled]="!reader.complete" (click)="dialogCtrl.close(true)">{{ 'VALIDATION' | translate }}</ion-button>
    </ion-footer>
  `,
})
export class ScanCheckComponent {
  dialogCtrl = inject(DialogService);
  @Input({ required: true }) reader!: CodeReader<StockIssueLine>;
  /** As the page has them now: it may be reading them again. */
  @Input({ required: true }) lines!: () => readonly StockIssueLine[];
}
