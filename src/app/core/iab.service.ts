import { Injectable } from '@angular/core';
import { Browser } from '@capacitor/browser';
import { Capacitor } from '@capacitor/core';

/** Web pages outside the app. */
@Injectable({ providedIn: 'root' })
export class IabService {
  /** In the app's own browser. */
  async create(url: string): Promise<void> {
    if (Capacitor.isNativePlatform()) await Browser.open({ url, presentationStyle: 'fullscreen' });
    else this.openBrowser(url);
  }
  /** In the phone's browser. */
  openBrowser(url: string) {
    // Beside the app in a browser, the page must not get hold of the app's own tab.
    window.open(url, '_system', Capacitor.isNativePlatform() ? '' : 'noopener');
  }
}
