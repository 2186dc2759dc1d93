/*
 * Mirrors the state of the injected Bluetooth service and offers the one action that fits it:
 * disconnect while connected, connect otherwise. While connecting, the button is disabled, so no
 * second attempt starts from here.
 */
import { Component, inject } from '@angular/core';
import { IONIC } from '../../../core/ionic';
import { NativeBleService } from '../../../services/device/ble';

/** Connects a Bluetooth meter, and tells which one is. */
@Component({
  selector: 'app-meter',
  imports: [IONIC],
  template: `
    <div class="orb-row">
      <ion-item>
        <ion-icon slot="start" name="bluetooth-outline" />
        <ion-label>{{ ble.device_name || 'Bluetooth' }}</ion-label>
        @if (ble.status === 'connecting') {
          <ion-spinner slot="end" aria-hidden="true" />
        }
      </ion-item>
      @if (ble.status === 'connected') {
        <ion-button fill="outline" (click)="ble.disconnect()">{{ 'PARAMETER_P.DISCONNECT' | translate }}</ion-button>
      } @else {
        <ion-button fill="outline" [disabled]="ble.status === 'connecting'" (click)="ble.connect()">
          {{ 'PARAMETER_P.CONNECT' | translate }}
        </ion-button>
      }
    </div>
  `,
})
export class MeterComponent {
  /**
   * The connection belongs to the service: this component has no teardown, so leaving it doesn't
   * call disconnect.
   */
  ble = inject(NativeBleService);
}
