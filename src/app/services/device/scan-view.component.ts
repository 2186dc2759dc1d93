/*
 * Shows the camera picture in a modal and dismisses it with the first code that is decoded.
 * Loading the library and starting the camera both take time, and the user may leave meanwhile, so
 * `closed` is checked after each of these waits. The same flag lets only one call of `close`
 * dismiss the modal.
 */
import { AfterViewInit, Component, Input, OnDestroy, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import type { Html5Qrcode } from 'html5-qrcode';
import { IONIC } from '../../core/ionic';

/** The browser's camera looking for a code. Closes with the code, with '' to have it typed, or with nothing. */
@Component({
  selector: 'app-scan-view',
  imports: [IONIC],
  styles: `
    :host {
      justify-content: space-between;
      padding: max(env(safe-area-inset-top), var(--orb-5)) 0 max(env(safe-area-inset-bottom), var(--orb-4));
      background: #000;
      color: #fff;
    }
    h1 {
      margin: 0;
      padding: 0 var(--orb-5);
      text-align: center;
      font-size: var(--orb-heading);
    }
    ion-button {
      --color: #fff;
      --border-color: #fff;
    }
  `,
  template: `
    <h1>{{ prompt | translate }}</h1>
    <div id="orb-camera"></div>
    <div class="orb-actions">
      <ion-button fill="outline" (click)="close()">{{ 'CANCEL' | translate }}</ion-button>
      <ion-button fill="outline" (click)="close('')">{{ 'DIALOG.TYPE_CODE' | translate }}</ion-button>
    </div>
  `,
})
export class ScanViewComponent implements AfterViewInit, OnDestroy {
  private dialog = inject(IonModalToken);
  @Input() prompt = '';
  private camera?: Html5Qrcode;
  private closed = false;

  async ngAfterViewInit() {
    try {
      const { Html5Qrcode } = await import('html5-qrcode');
      if (this.closed) return;
      const camera = new Html5Qrcode('orb-camera', { useBarCodeDetectorIfSupported: true, verbose: false });
      const videoConstraints = { facingMode: 'environment', width: { ideal: 1920 } };
      // The last callback hears of frames without a code, which is the normal case while the user
      // aims.
      await camera.start(
        { facingMode: 'environment' },
        { fps: 10, videoConstraints },
        (code) => this.close(code),
        () => {},
      );
      // Set only once the camera runs. When the view is destroyed during the start, `ngOnDestroy`
      // finds nothing to stop, and the check below does it instead.
      this.camera = camera;
      if (this.closed) await camera.stop();
    } catch {
      this.close(''); // no camera, or the user refused it
    }
  }
  ngOnDestroy() {
    this.closed = true;
    this.camera?.stop();
  }
  close(code?: string) {
    // Ten frames a second can deliver the same code again before the modal is gone.
    if (this.closed) return;
    this.closed = true;
    this.dialog.dismiss(code);
  }
}
