/*
 * Waits for one tag and answers its text, through the reader plugin on a phone and through a
 * prompt elsewhere. On a phone a reading is a promise whose resolver lies in `end`, so a tag with
 * text, the end of the session and `stopScan` all settle it the same way. A new start first ends
 * the former reading and waits for its cleanup.
 */
import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { NfcTag } from '@capgo/capacitor-nfc';
import { DialogService } from '../../core/dialog.service';

/** Reads the text of NFC tags. */
@Injectable({ providedIn: 'root' })
export class NfcService {
  private dialogCtrl = inject(DialogService);
  lastNfcValue = '';
  isScanning = false;
  btnColor = 'success';
  private end?: (text?: string) => void;
  private reading?: Promise<string | undefined>;

  /** The text of the next tag; nothing when the reading is stopped or the phone can't read. */
  async startScanNfc(): Promise<string | undefined> {
    await this.stopScan();
    this.isScanning = true;
    this.btnColor = 'danger';
    try {
      const text = await (this.reading = Capacitor.isNativePlatform() ? this.readTag() : this.typeTag());
      if (text) this.lastNfcValue = text;
      return text || undefined;
    } finally {
      this.isScanning = false;
      this.btnColor = 'success';
    }
  }
  async stopScan(): Promise<void> {
    // A promise settles once, so calling an old `end` again does nothing. The wait lets the former
    // listeners go first; a failure is left to whoever started that reading.
    this.end?.();
    await this.reading?.catch(() => {});
  }

  private async readTag(): Promise<string | undefined> {
    // Made before the first await: a stop during the import or the status check already settles
    // it, and the wait below then returns at once.
    const done = new Promise<string | undefined>((resolve) => (this.end = resolve));
    const { CapacitorNfc } = await import('@capgo/capacitor-nfc');
    const { status } = await CapacitorNfc.getStatus();
    if (['NO_NFC', 'NFC_DISABLED'].includes(status)) {
      if (await this.displayError(status)) await CapacitorNfc.showSettings();
      return undefined;
    }
    const readsOnce = Capacitor.getPlatform() === 'ios';
    const listeners = [
      await CapacitorNfc.addListener('nfcEvent', ({ tag }) => {
        const text = tagText(tag);
        if (!text) this.dialogCtrl.stdAlert('ALERT', 'DIALOG.NFC_IS_EMPTY', 'DIALOG.CLOSE');
        // On iOS a tag without text ends the reading too, with ''; elsewhere the wait goes on for
        // another tag.
        if (text || readsOnce) this.end?.(text);
      }),
      await CapacitorNfc.addListener('nfcSessionEnd', () => this.end?.()),
    ];
    try {
      await CapacitorNfc.startScanning();
      return await done;
    } finally {
      listeners.forEach((listener) => listener.remove());
      await CapacitorNfc.stopScanning().catch(() => {});
    }
  }
  private async typeTag(): Promise<string | undefined> {
    const entered = await this.dialogCtrl.stdPrompt('NFC', 'DIALOG.SCANNING_NFC_TAG', 'OK', 'CANCEL');
    return entered ? entered.inputted_text.trim() : undefined;
  }

  /** Tells why no tag can be read; true when the user wants to switch NFC on. */
  async displayError(code: string): Promise<boolean> {
    if (code === 'NFC_DISABLED') return this.dialogCtrl.ask('DIALOG.NFC_IS_NOT_ACTIVATED');
    await this.dialogCtrl.stdAlert('ALERT', 'DIALOG.NFC_IS_NOT_SUPPORTED', 'DIALOG.CLOSE');
    return false;
  }
}

/** A text record's first byte tells how long the language code is that stands before the text. */
export function tagText(tag: Pick<NfcTag, 'ndefMessage'>): string {
  // With the bytes 2, 'e', 'n', 'H', 'i' the low six bits give 2, the slice starts at index 3 and
  // 'Hi' is left. Without a message the payload is empty, and so is the text.
  const payload = tag.ndefMessage?.[0]?.payload ?? [];
  const bytes = new Uint8Array(payload.slice(1 + (payload[0] & 0x3f)));
  return new TextDecoder(payload[0] & 0x80 ? 'utf-16' : 'utf-8').decode(bytes);
}
