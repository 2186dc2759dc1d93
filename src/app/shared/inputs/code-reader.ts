import { DestroyRef, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { RfidService } from '../../services/device/rfid';
import { BarcodeScannerService } from '../../services/device/scanner';

/** A text is told to the user. */
type Outcome = string | ((code: string) => unknown);
interface Rows<Row> {
  rows?: () => readonly Row[];
  /** The fields that hold a row's codes. */
  by?: (keyof Row)[];
  /** Tells a row that the page has read anew from others: it need not be found again. */
  key?: (row: Row) => unknown;
  /** What else happens when a row has the code, and when none has. */
  known?: Outcome;
  unknown?: Outcome;
}

/**
 * Finds rows by their codes: by labels, one after the other until the user backs out, or by all tags around until he stops.
 * It belongs to the page or service that makes it, and stops with it.
 */
export class CodeReader<Row> {
  private dialogCtrl = inject(DialogService);
  private rfid = inject(RfidService);
  private scanner = inject(BarcodeScannerService);
  private reading?: Promise<() => Promise<void>>;
  /** The keys of rows whose code was read. */
  private found = new Set<unknown>();
  /** Each tag heard since the last start, once. */
  tags?: Set<string>;

  constructor(private list: Rows<Row> = {}) {
    inject(DestroyRef).onDestroy(() => this.stop());
  }
  private get rows(): readonly Row[] {
    return this.list.rows?.() ?? [];
  }
  private keyOf(row: Row): unknown {
    return this.list.key ? this.list.key(row) : row;
  }
  isFound(row: Row): boolean {
    return this.found.has(this.keyOf(row));
  }
  get complete(): boolean {
    return this.rows.every((row) => this.isFound(row));
  }
  get status() {
    return this.rfid.status;
  }

  /** The scanner opens again after each label, until the last row is found or there is something to tell. */
  async scan(prompt?: string): Promise<void> {
    let code: string | undefined;
    do code = await this.scanner.scan(prompt);
    while (code && (await this.take(code)));
  }

  async start(): Promise<void> {
    if (this.status !== 'stopped') return;
    const tags = (this.tags = new Set());
    this.reading = this.rfid.inventory(({ epc }) => {
      if (tags.has(epc)) return;
      tags.add(epc);
      beep();
      this.take(epc);
    });
    await this.reading;
  }
  /** Whether there was anything to stop. A reader that refuses reads on, and can be stopped once more. */
  async stop(): Promise<boolean> {
    const { reading } = this;
    this.reading = undefined;
    const end = await reading?.catch(() => undefined);
    await end?.();
    if (end && this.status !== 'stopped') this.reading = reading;
    return !!end;
  }

  private async take(code: string): Promise<boolean> {
    const { by = [], known, unknown } = this.list;
    const found = this.rows.filter((row) => by.some((field) => row[field] === code));
    for (const row of found) this.found.add(this.keyOf(row));
    const outcome = found.length ? known : unknown;
    if (typeof outcome === 'string') {
      this.dialogCtrl.presentToast(outcome);
      return false;
    }
    await outcome?.(code);
    return !found.length || !this.complete;
  }
}

let audio: AudioContext | undefined;
/** Whoever reads tags looks at the shelves, not at the screen. */
function beep() {
  try {
    audio ??= new AudioContext();
    const tone = audio.createOscillator();
    tone.frequency.value = 880;
    tone.connect(audio.destination);
    tone.start();
    tone.stop(audio.currentTime + 0.08);
  } catch {
    // Not every device lets an app sound; the count goes on.
  }
}
