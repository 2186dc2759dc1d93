import { Injectable, inject } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { DialogService } from '../../core/dialog.service';
import { isLabelOf } from '../../core/labels';
import { StorageService } from '../../core/storage.service';
import { TranslationService } from '../../core/translation.service';
import { PermissionNotices } from './permission-notices';

/** The built-in reader of a handheld terminal; `text` is missing when nothing was read. */
export interface TerminalScannerPlugin {
  scan(options: { engine: TerminalEngine }): Promise<{ text?: string }>;
}
const ENGINES = ['idataT1', 'urovo', 'speedata'] as const;
type TerminalEngine = (typeof ENGINES)[number];
const terminal = registerPlugin<TerminalScannerPlugin>('TerminalScanner');

export interface ScanOptions {
  /** A scanned address comes back whole. */
  allowURL?: boolean;
}

/** Reads QR codes and barcodes. */
@Injectable({ providedIn: 'root' })
export class BarcodeScannerService {
  private dialogCtrl = inject(DialogService);
  private notices = inject(PermissionNotices);
  private translate = inject(TranslationService);
  /** "false": the camera; otherwise the terminal's engine. */
  use_flash = 'false';
  private is_scanning = false;
  private cameraLooks = false;

  constructor() {
    inject(StorageService)
      .get<string>('flash_scanner')
      .then((stored) => (this.use_flash = stored ?? 'false'));
  }

  /** The code read, or nothing when the user backs out. `prompt`: a text key, or a text. */
  async scan(prompt = 'DIALOG.SCAN_QR_CODE_ASSET', { allowURL }: ScanOptions = {}): Promise<string | undefined> {
    if (this.is_scanning || !(await this.notices.ask('camera'))) return undefined;
    const engine = ENGINES.find((name) => name === this.use_flash && Capacitor.isPluginAvailable('TerminalScanner'));
    const text = engine ? await this.scanWithTerminal(engine) : await this.scanWithCamera(prompt);
    if (!text?.trim()) return undefined;
    return allowURL && !engine ? text.trim() : getAssetCode(text);
  }

  /** The label that is expected, or nothing when the user reads another or backs out. */
  async scanLabel(expected: string, prompt = 'DIALOG.SCAN_QR_CODE_ASSET', accepts = (code: string) => code === expected) {
    return this.compare(await this.scan(`${this.translate.instant(prompt)}: ${expected}`), expected, accepts);
  }
  /** Whether the user stands before the asset that is expected. Always by camera. */
  async scanExpectedAssetCode(code: string, label = ''): Promise<boolean> {
    const expected = code || label; // without a code the label begins with it
    const text = await this.scanWithCamera(`${this.translate.instant('DIALOG.SCAN_QR_CODE_ASSET')}: ${expected}`);
    return !!(await this.compare(text && getAssetCode(text), expected, (scanned) => (code ? scanned === code : isLabelOf(label, scanned))));
  }
  private async compare(scanned: string | undefined, expected: string, accepts: (code: string) => boolean) {
    if (!scanned || accepts(scanned)) return scanned || undefined;
    await this.dialogCtrl.stdAlertParam('ALERT', { message: 'DIALOG.QR_CODE_DO_NOT_MATCH', option: { expected, scanned } }, 'DIALOG.CLOSE');
    return undefined;
  }

  private async scanWithTerminal(engine: TerminalEngine): Promise<string | undefined> {
    if (engine === 'idataT1') {
      this.is_scanning = true; // this reader takes no second order for a while, and may never answer the first
      setTimeout(() => (this.is_scanning = false), 3000);
    }
    return (await terminal.scan({ engine })).text;
  }
  private async scanWithCamera(prompt: string): Promise<string | undefined> {
    if (this.cameraLooks) return undefined; // a second tap
    this.cameraLooks = true;
    try {
      const found = await (Capacitor.isNativePlatform() ? this.scanOnPhone(prompt) : this.scanInBrowser(prompt));
      return found === '' ? await this.typeCode() : found;
    } finally {
      this.cameraLooks = false;
    }
  }
  /** The code, or '' when it has to be typed. */
  private async scanOnPhone(prompt: string): Promise<string | undefined> {
    const scanner = await import('@capacitor/barcode-scanner');
    const options = {
      hint: scanner.CapacitorBarcodeScannerTypeHint.ALL,
      scanInstructions: this.translate.instant(prompt),
      scanOrientation: scanner.CapacitorBarcodeScannerScanOrientation.PORTRAIT,
    };
    return scanner.CapacitorBarcodeScanner.scanBarcode(options).then(
      ({ ScanResult }) => ScanResult,
      (failure) => (/cancel/i.test(failure.message) ? undefined : ''),
    );
  }
  private async scanInBrowser(prompt: string): Promise<string | undefined> {
    if (!(await hasCamera())) return '';
    const { ScanViewComponent } = await import('./scan-view.component');
    return this.dialogCtrl.open<string>(ScanViewComponent, { prompt }, 'orb-viewerModal');
  }
  private async typeCode(): Promise<string | undefined> {
    const entered = await this.dialogCtrl.stdPrompt('DIALOG.TYPE_CODE', '', 'OK', 'CANCEL');
    return entered ? entered.inputted_text : undefined;
  }
}

/** The code that a label stands for: an address that carries `eq_code=` is reduced to it. */
export function getAssetCode(text: string): string {
  const code = text
    .split('?')[1]
    ?.split('&')
    .find((part) => part.startsWith('eq_code='))
    ?.slice('eq_code='.length);
  if (code === undefined) return text.trim();
  try {
    return decodeURIComponent(code).trim();
  } catch {
    return code.trim();
  }
}

async function hasCamera(): Promise<boolean> {
  const devices = (await navigator.mediaDevices?.enumerateDevices().catch(() => [])) ?? [];
  return devices.some(({ kind }) => kind === 'videoinput');
}
