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
    <ion-item-divider>{{ heading | translate }}</ion-item-divider>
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
  @ViewChild(SignatureCanvasComponent) private canvas?: SignatureCanvasComponent;
  @Input() heading = 'ACCEPTED_BY';
  @Input() saveText = 'SAVE';
  @Input() canSave = true;
  @Input() canClear = true;
  @Input() showActionBtn = true;
  @Input() signatureData: AcceptanceSignature = { base64: '', found: false, time: '', uploader: '' };
  @Output() saveSignature = new EventEmitter<{ data_URI: string }>();
  @Output() clearSignature = new EventEmitter<void>();
  frozen = false;

  constructor() {
    this.dialogCtrl.guard(() => this.isDrawn);
  }
  ngOnChanges({ signatureData, showActionBtn }: SimpleChanges) {
    const { base64 } = this.signatureData;
    if (signatureData && signatureData.previousValue?.base64 !== base64) this.frozen = !!base64;
    if (!showActionBtn || this.showActionBtn || !this.isDrawn) return;
    this.canvas!.clear(); // nobody can store it any more, and it would look like the record's own
  }
  /** Signed by hand, and not stored yet: neither leaving nor a failure may lose it unasked. */
  get isDrawn(): boolean {
    return !!this.canvas?.isDrawn;
  }
  clear() {
    this.canvas!.clear();
    this.frozen = false;
    this.clearSignature.emit();
  }
  /** Hands the signature to the page. If that can't store it, the next tap hands it over again. */
  save() {
    if (!this.isDrawn) return void this.dialogCtrl.alert('PLEASE_SIGN_SIGNATURE');
    this.frozen = true;
    this.saveSignature.emit({ data_URI: this.canvas!.read() });
  }
  async expand() {
    const signed = await this.dialogCtrl.open<{ imgData: string }>(SignaturePadModalComponent, { imgData: this.canvas!.read() });
    if (signed) this.canvas!.draw(signed.imgData);
  }
}
