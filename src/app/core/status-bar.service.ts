import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { StatusBar, Style } from '@capacitor/status-bar';

/** Android's web views older than this keep below the status bar, on a ground and with a text in the colours of the phone. */
const LIES_BELOW = 140;
const version = Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1] ?? LIES_BELOW);

/** The phone's status bar, which lies over the app's own head. Where it can't be changed it stays as it is. */
@Injectable({ providedIn: 'root' })
export class StatusBarService {
  overlaysWebView() {
    if (Capacitor.isNativePlatform()) StatusBar.setOverlaysWebView({ overlay: true }).catch(() => {});
  }
  /** "white" for dark heads; anything else gives dark text. */
  textColor(colour: string) {
    if (Capacitor.isNativePlatform() && version >= LIES_BELOW)
      StatusBar.setStyle({ style: colour === 'white' ? Style.Dark : Style.Light }).catch(() => {});
  }
}
