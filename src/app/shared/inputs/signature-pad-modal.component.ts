/*
 * Gives the signature canvas the whole screen and hands the result back as a picture. The picture
 * passed in as imgData is drawn first, and saving dismisses with a new imgData read from the
 * canvas, while the close button dismisses with nothing. The canvas takes its height from the
 * shorter side of the window, so 390 by 844 gives 334 whichever way the phone is held.
 */
import { Component, Input, OnDestroy, ViewChild, inject } from '@angular/core';
import { ScreenOrientation } from '@capacitor/screen-orientation';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { SignatureCanvasComponent } from './signature-canvas.component';

/** The whole screen to sign on, turned on its side while it is open. */
@Component({
  selector: 'app-signature-pad-modal',
  imports: [IONIC, SignatureCanvasComponent],
  styles: `
    ion-content {
      --padding-start: 0;
      --padding-end: 0;
    }
  `,
  template: `
    <h1 class="orb-hidden">{{ 'PLEASE_SIGN_SIGNATURE' | translate }}</h1>
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button [attr.aria-label]="'DIALOG.CLOSE' | translate" (click)="dialog.dismiss()">
            <ion-icon slot="icon-only" name="contract-outline" />
          </ion-button>
        </ion-buttons>
        <ion-buttons slot="end">
          <ion-button (click)="canvas.clear()">{{ 'CLEAR' | translate }}</ion-button>
          <ion-button color="primary" (click)="save()">{{ 'SAVE' | translate }}</ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content [scrollY]="false">
      <app-signature-canvas [height]="height" [thick]="true" [picture]="imgData" />
    </ion-content>
  `,
})
export class SignaturePadModalComponent implements OnDestroy {
  dialog = inject(IonModalToken);
  dialogCtrl = inject(DialogService);
  @ViewChild(SignatureCanvasComponent) canvas!: SignatureCanvasComponent;
  @Input() imgData = '';
  /** As high as the screen is wide: the phone is being turned. */
  readonly height = Math.min(innerWidth, innerHeight) - 56;

  constructor() {
    // The canvas doesn't exist yet while the constructor runs, so it is looked up each time the
    // guard asks; until then the answer is false.
    this.dialogCtrl.guard(() => !!this.canvas?.isDrawn);
    // `turn` is a const declared below the class, which works because no instance is made before
    // the module has been evaluated.
    turn('landscape');
  }
  ngOnDestroy() {
    turn('portrait');
  }
  save() {
    // An empty canvas reads as an empty string, which brings up the alert and leaves the modal
    // open.
    const imgData = this.canvas.read();
    return imgData ? this.dialog.dismiss({ imgData }) : this.dialogCtrl.alert('PLEASE_SIGN_SIGNATURE');
  }
}

/** Browsers refuse to turn unless the page fills the screen. */
const turn = (orientation: 'landscape' | 'portrait') => ScreenOrientation.lock({ orientation }).catch(() => {});
