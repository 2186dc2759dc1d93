import { Injectable, NgZone, inject } from '@angular/core';
import { PluginListenerHandle, WebPlugin, registerPlugin } from '@capacitor/core';
import { DialogService } from '../../core/dialog.service';
import { Refusal } from '../../core/failure';

export interface RfidInventoryResult {
  epc: string;
}
/** The UHF reader of a handheld terminal. */
export interface RfidReaderPlugin {
  start(): Promise<void>;
  stop(): Promise<void>;
  addListener(event: 'tag', told: (tag: RfidInventoryResult) => void): Promise<PluginListenerHandle>;
}

/** Made-up tags, read again and again as a real reader does. */
class WebReader extends WebPlugin implements RfidReaderPlugin {
  private timer?: ReturnType<typeof setInterval>;
  async start() {
    const tags = ['E200001', 'E200001', 'E200002', 'E200003', 'E200002', 'E200004'];
    let at = 0;
    this.timer = setInterval(() => this.notifyListeners('tag', { epc: tags[at++ % tags.length] }), 400);
  }
  async stop() {
    clearInterval(this.timer);
  }
}
const reader = registerPlugin<RfidReaderPlugin>('RfidReader', { web: () => new WebReader() });
const LIMIT = 10_000;

@Injectable({ providedIn: 'root' })
export class RfidService {
  private dialogCtrl = inject(DialogService);
  private zone = inject(NgZone);
  status: 'stopped' | 'starting' | 'scanning' = 'stopped';
  lastRfidValue: string | null = null;

  /** One tag; fails with a refusal when none is near within ten seconds. */
  async scanRfid(): Promise<RfidInventoryResult> {
    let stop = () => {};
    try {
      return await new Promise((found, failed) => {
        const timer = setTimeout(() => failed(new Refusal('DIALOG.TIMEOUT')), LIMIT);
        const started = this.inventory(found);
        started.catch(failed);
        stop = () => {
          clearTimeout(timer);
          started.then((end) => end()).catch(() => {});
        };
      });
    } finally {
      stop();
    }
  }

  /** Every tag around, until the answered function is called. A tag that is read twice running is told once. */
  async inventory(onTag: (tag: RfidInventoryResult) => void): Promise<() => Promise<void>> {
    this.status = 'starting';
    let last: string | undefined;
    let listener: PluginListenerHandle | undefined;
    try {
      listener = await reader.addListener('tag', (tag) => {
        if (tag.epc === last) return;
        last = tag.epc;
        this.zone.run(() => onTag(tag)); // a phone's reader calls from outside, and the screen would stand still
      });
      await reader.start();
    } catch (e) {
      this.status = 'stopped';
      listener?.remove();
      throw e;
    }
    this.status = 'scanning';
    return async () => {
      try {
        await reader.stop();
      } catch (e) {
        return this.dialogCtrl.handle_error(e); // it reads on, until it is stopped once more
      }
      this.status = 'stopped';
      await listener.remove();
    };
  }
}
