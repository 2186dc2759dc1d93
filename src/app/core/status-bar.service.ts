import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { StatusBar, Style } from '@capacitor/status-bar';

/** The phone's status bar, which lies over the app's own head. */
@Injectable({ providedIn: 'root' })
export class StatusBarService {
  overlaysWebView() {
    if (Capacitor.isNativePlatform()) StatusBar.setOverlaysWebView({ overlay: true });
  }
  /** "white" for dark heads; anything else gives dark text. */
  textColor(colour: string) {
    if (Capacitor.isNativePlatform()) StatusBar.setStyle({ style: colour === 'white' ? Style.Dark : Style.Light });
  }
}
