import { Injectable } from '@angular/core';
import { Browser } from '@capacitor/browser';

/** Web pages outside the app. */
@Injectable({ providedIn: 'root' })
export class IabService {
  /** In the app's own browser. */
  create(url: string): Promise<void> {
    return Browser.open({ url, presentationStyle: 'fullscreen' });
  }
  /** In the phone's browser. */
  openBrowser(url: string) {
    window.open(url, '_system');
  }
}
