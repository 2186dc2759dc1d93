import { Injectable, inject } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { DeviceService } from '../../core/device.service';
import { UserService } from '../../core/user.service';
import { PushNode } from '../push-node';

export type PushProvider = 'xiaomi' | 'oppo' | 'vivo' | 'huawei' | 'apns_fcm';

/** The service with which a phone's maker wakes apps that don't run. */
export interface PushServicePlugin {
  register(options: { provider: PushProvider }): Promise<{ token: string }>;
}
const pushService = registerPlugin<PushServicePlugin>('PushService', { web: { register: async () => ({ token: '' }) } });

const makers: [PushProvider, string[]][] = [
  ['xiaomi', ['xiaomi']],
  ['oppo', ['oppo', 'oneplus', 'realme']],
  ['vivo', ['vivo']],
  ['huawei', ['huawei', 'honor', 'ptac', 'cdmc', 'tianyi', 'liantong', 'conquest', 'tdtech', 'wiko', 'chainway']],
];

/** Whose service reaches the phones of a maker; nothing when none does. */
export function pushProvider(manufacturer: string): PushProvider | undefined {
  if (Capacitor.getPlatform() === 'ios') return 'apns_fcm';
  const maker = manufacturer.trim().toLowerCase();
  return makers.find(([, names]) => names.includes(maker))?.[0];
}

@Injectable({ providedIn: 'root' })
export class PushRegistration {
  private device = inject(DeviceService);
  private node = inject(PushNode);
  private userService = inject(UserService);

  /** Tells the push node how to reach this phone while the app is closed. */
  async register(push_id: string) {
    const { manufacturer } = await this.device.getDevice();
    const provider = pushProvider(manufacturer);
    this.node.register({
      employee_push_id: push_id,
      push_provider: provider ?? '',
      mobile_version: this.userService.mobile_version,
      device_manufacturer: manufacturer,
      device_token: provider ? (await pushService.register({ provider })).token : '',
    });
  }
}
