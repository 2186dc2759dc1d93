import { Injectable } from '@angular/core';
import { LocalNotifications } from '@capacitor/local-notifications';
import { Badge } from '@capawesome/capacitor-badge';

/** The number on the app's icon. Not every phone shows one. */
@Injectable({ providedIn: 'root' })
export class BadgeService {
  async set(count: number): Promise<void> {
    try {
      if ((await Badge.isSupported()).isSupported) await Badge.set({ count });
    } catch {
      // the app goes without
    }
  }
}

/** Notices on the phone, beside those of other apps. Its user may have forbidden them. */
@Injectable({ providedIn: 'root' })
export class LocalNotificationService {
  async localNotification(text: string): Promise<void> {
    try {
      if ((await LocalNotifications.requestPermissions()).display !== 'granted') return;
      // Exact ones lead Android's users to the settings of alarms, each time.
      const id = Math.floor(Math.random() * 2 ** 31); // of an earlier one it would take the place
      await LocalNotifications.schedule({ notifications: [{ id, title: '霁维盾', body: text, isExactNotification: false }] });
    } catch {
      // the app goes without
    }
  }
  /** Takes them off the phone's list. */
  async clear(): Promise<void> {
    try {
      await LocalNotifications.removeAllDeliveredNotifications();
    } catch {
      // the app goes without
    }
  }
}
