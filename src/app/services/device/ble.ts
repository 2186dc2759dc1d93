/*
 * Finds a Bluetooth meter, connects it and passes on the numbers it sends. `connect` leads through
 * permission, scan, connection and notifications, and `status` and `meter` tell how far it has
 * come. From then on each message is decoded to text, turned into a number and emitted on
 * `readings`, which outlives the connection. A failure, a lost meter and `disconnect` all end in
 * `forget`, after which `connect` can start anew. Outside a native platform a simulated meter
 * stands in behind the same interface.
 */
import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { BleClientInterface } from '@capacitor-community/bluetooth-le';
import { Subject } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { TranslationService } from '../../core/translation.service';

type Bluetooth = Pick<
  BleClientInterface,
  'initialize' | 'isEnabled' | 'requestLEScan' | 'stopLEScan' | 'connect' | 'startNotifications' | 'disconnect'
>;
interface Meter {
  deviceId: string;
  name: string;
}

/** What the meters' names begin with. */
const KINDS = ['ZC1000', 'ZC1500'];
const SERVICE = '0000ffe0-0000-1000-8000-00805f9b34fb';
const MEASUREMENT = '0000ffe4-0000-1000-8000-00805f9b34fb';
/**
 * Milliseconds for the scan, and again for each of the two tries to connect: 30 seconds at worst
 * for these steps.
 */
const LIMIT = 10_000;

/** A made-up meter that sends a value every few seconds. As on Android, the first try to connect it fails. */
class BrowserBluetooth implements Bluetooth {
  private timer?: ReturnType<typeof setInterval>;
  private tries = 0;
  async initialize() {}
  async isEnabled() {
    return true;
  }
  async requestLEScan(_: object, told: Parameters<Bluetooth['requestLEScan']>[1]) {
    // The first device must be passed over, and the second one's trailing space trimmed.
    for (const name of ['Headphones', 'ZC1000-A7 ']) setTimeout(() => told({ device: { deviceId: name, name }, localName: name }), 500);
  }
  async stopLEScan() {}
  async connect(_: string, disconnected: () => void) {
    // The count is never reset, so only the very first try fails; connecting again later works at
    // once.
    if (this.tries++) return;
    disconnected();
    throw new Error('Connection failed');
  }
  async startNotifications(_: string, __: string, ___: string, told: (value: DataView) => void) {
    const values = [' 54.5 C', ' -1.5 C', ' 23.7 C'];
    let at = 0;
    this.timer = setInterval(() => told(new DataView(new TextEncoder().encode(values[at++ % values.length]).buffer)), 4000);
  }
  async disconnect() {
    clearInterval(this.timer);
  }
}
/**
 * Made once, so that `connect` and `disconnect` talk to the same object. The plugin is loaded only
 * on a phone.
 */
const bluetooth: Promise<Bluetooth> = Capacitor.isNativePlatform()
  ? import('@capacitor-community/bluetooth-le').then((plugin) => plugin.BleClient)
  : Promise.resolve(new BrowserBluetooth());

/** The Bluetooth meter. Once connected it serves one task after the other, until it is disconnected or out of reach. */
@Injectable({ providedIn: 'root' })
export class NativeBleService {
  private dialogCtrl = inject(DialogService);
  private translate = inject(TranslationService);
  private zone = inject(NgZone);
  status: 'disconnected' | 'connecting' | 'connected' = 'disconnected';
  /**
   * Set as soon as the scan has found it, so `device_name` is filled while the status is still
   * "connecting".
   */
  private meter?: Meter;
  /** What the meter measures. */
  readonly readings = new Subject<number>();

  get device_name(): string {
    return this.meter?.name ?? '';
  }

  /** Connects the first meter near by. */
  async connect(): Promise<void> {
    // A second call while one is under way, or when a meter is connected, does nothing.
    if (this.status !== 'disconnected') return;
    this.status = 'connecting';
    // An expected obstacle comes back as a message key; whatever is thrown, such as a scan without
    // result, is logged and told as "not found".
    const failure = await this.reach().catch((e) => {
      console.error(e);
      return 'PARAMETER_P.NO_BLUETOOTH_DEVICE_FOUND';
    });
    if (!failure) return;
    this.forget();
    await this.dialogCtrl.alert(failure);
  }
  /** Answers why it can't. */
  private async reach(): Promise<string | undefined> {
    const ble = await bluetooth;
    // Success resolves to undefined, so a value here is the error itself.
    const denied = await ble.initialize({ androidNeverForLocation: true }).catch((e) => e as Error);
    if (denied) return /denied/i.test(denied.message) ? 'PARAMETER_P.BLUETOOTH_NEARBY_DEVICE_PERMISSION_NOT_ENABLED' : BLUETOOTH_OFF;
    if (!(await ble.isEnabled())) return BLUETOOTH_OFF;
    this.meter = await this.find(ble);
    const { deviceId } = this.meter;
    // During the failed first try the status is still "connecting", so the meter is kept for the
    // second. Only a loss after that forgets it.
    const isLeft = () => this.status === 'connected' && this.zone.run(() => this.forget());
    const connect = () => ble.connect(deviceId, isLeft, { timeout: LIMIT });
    await connect().catch(connect); // the first try often fails, and says that the meter is disconnected
    await ble.startNotifications(deviceId, SERVICE, MEASUREMENT, (value) => this.tell(value));
    this.status = 'connected';
    this.say('PARAMETER_P.BLUETOOTH_DEVICE_IS_CONNECTED');
    return undefined;
  }
  private async find(ble: Bluetooth): Promise<Meter> {
    let timer: ReturnType<typeof setTimeout>;
    try {
      // The first match settles the promise; later devices and the timer then change nothing.
      return await new Promise<Meter>((found, failed) => {
        timer = setTimeout(() => failed(new Error('No meter')), LIMIT);
        const told = ({ deviceId, name = '' }: Partial<Meter>) =>
          KINDS.some((kind) => name.startsWith(kind)) && found({ deviceId: deviceId!, name: name.trim() });
        ble.requestLEScan({}, ({ device, localName }) => told({ ...device, name: localName ?? device.name })).catch(failed);
      });
    } finally {
      clearTimeout(timer!);
      // Scanning ends whether a meter was found or not, and a failure to stop it must not hide the
      // result.
      await ble.stopLEScan().catch(() => {});
    }
  }
  private tell(value: DataView) {
    const reading = readingIn(new TextDecoder().decode(value));
    if (!Number.isNaN(reading)) this.zone.run(() => this.readings.next(reading)); // a phone calls from outside
  }

  async disconnect(): Promise<void> {
    // Needs a connected meter. It is held here because the loss may be reported during the call,
    // which clears the field before the toast needs the name.
    const { meter } = this;
    await (await bluetooth).disconnect(meter!.deviceId).catch(() => {}); // it may be gone already
    this.say('PARAMETER_P.BLUETOOTH_DEVICE_IS_DISCONNECTED', meter);
    this.forget();
  }
  private forget() {
    this.meter = undefined;
    this.status = 'disconnected';
  }
  private say(message: string, device = this.meter) {
    this.dialogCtrl.presentToast(this.translate.instant(message, { device: device!.name }));
  }
}
const BLUETOOTH_OFF = 'PARAMETER_P.BLUETOOTH_NOT_ACTIVATED';

/** The number in what a meter sends: " -1.5 C" → -1.5; NaN when there is none. */
export function readingIn(text: string): number {
  // "T=-.5 bar" has its first digit or point at 3 with "-" just before, so ".5" becomes -0.5. In
  // "A- 12 3" a space stands before the 1: no minus, and the digits join to 123.
  const first = text.search(/\.?\d/);
  return parseFloat(text.replace(/[^\d.]/g, '')) * (text[first - 1] === '-' ? -1 : 1);
}
