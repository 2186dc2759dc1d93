import { Component, EventEmitter, Input, OnChanges, Output, SimpleChanges, ViewChild, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { ConvertDatetimePipe } from '../display/convert-datetime.pipe';
import { SignatureCanvasComponent } from './signature-canvas.component';
import { SignaturePadModalComponent } from './signature-pad-modal.component';

/** The signature already stored for a record. */
export interface AcceptanceSignature {
  base64: string;
  found: boolean;
  time: string;
  uploader: string;
}

/** A place to sign by hand. A stored signature can't be drawn over until it is cleared. */
@Component({
  selector: 'app-signature-pad',
  host: { '[attr.title]': 'null' }, // it is no tooltip
  imports: [IONIC, ConvertDatetimePipe, SignatureCanvasComponent],
  styles: `
    .pad {
      position: relative;
    }
    .expand {
      position: absolute;
      top: 0;
      right: 0;
      --color: #333;
    }
  `,
  template: `
    <ion-item-divider>{{ title | translate }}</ion-item-divider>
    <div class="orb-card pad">
      <app-signature-canvas [height]="126" [frozen]="frozen || !showActionBtn" [picture]="signatureData.base64" />
      @if (showActionBtn && !frozen) {
        <ion-button class="expand" fill="clear" [attr.aria-label]="'ENLARGE' | translate" (click)="expand()">
          <ion-icon slot="icon-only" name="expand-outline" />
        </ion-button>
      }
    </div>
    @if (signatureData.found) {
      <p class="orb-end">
        {{ 'SAVED_BY' | translate }} {{ signatureData.uploader }} {{ signatureData.time | convertDatetime: 'date_time_s' }}
      </p>
    }
    @if (showActionBtn) {
      <div class="orb-actions">
        @if (canClear) {
          <ion-button fill="outline" (click)="clear()">{{ 'CLEAR' | translate }}</ion-button>
        }
        @if (canSave) {
          <ion-button (click)="save()">{{ saveText | translate }}</ion-button>
        }
      </div>
    }
  `,
})
export class SignaturePadComponent implements OnChanges {
  private dialogCtrl = inject(DialogService);
  @ViewChild(SignatureCanvasComponent) private canvas!: SignatureCanvasComponent;
  @Input() title = 'ACCEPTED_BY';
  @Input() saveText = 'SAVE';
  @Input() canSave = true;
  @Input() canClear = true;
  @Input() showActionBtn = true;
  @Input() signatureData: AcceptanceSignature = { base64: '', found: false, time: '', uploader: '' };
  @Output() saveSignature = new EventEmitter<{ data_URI: string }>();
  @Output() clearSignature = new EventEmitter<void>();
  frozen = false;

  ngOnChanges({ signatureData }: SimpleChanges) {
    if (signatureData) this.frozen = !!this.signatureData.base64; // what the page did not take can be saved again
  }
  clear() {
    this.canvas.clear();
    this.frozen = false;
    this.clearSignature.emit();
  }
  save() {
    if (this.frozen || this.canvas.isEmpty()) return;
    this.frozen = true;
    this.saveSignature.emit({ data_URI: this.canvas.read() });
  }
  async expand() {
    const signed = await this.dialogCtrl.open<{ imgData: string }>(SignaturePadModalComponent, { imgData: this.canvas.read() });
    if (signed?.imgData) this.canvas.draw(signed.imgData);
    else if (signed) this.canvas.clear();
  }
}
