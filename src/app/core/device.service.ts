import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Device } from '@capacitor/device';

/** Who made this phone, and which one it is; both empty in a browser. */
@Injectable({ providedIn: 'root' })
export class DeviceService {
  manufacturer = '';
  model = '';

  async getDevice(): Promise<{ manufacturer: string; model: string }> {
    if (Capacitor.isNativePlatform()) {
      const { manufacturer, model } = await Device.getInfo();
      Object.assign(this, { manufacturer, model });
    }
    return this;
  }
  async getInfo(): Promise<string> {
    const { manufacturer, model } = await this.getDevice();
    return `${manufacturer} ${model}`;
  }
}
