import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { DialogService } from '../../core/dialog.service';
import { Api, Path } from '../api';

/** Hands documents that the server made to the printer. */
@Injectable({ providedIn: 'root' })
export class PrintService {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);

  /** What a print button does. The server makes the document that stands at `path`. */
  print(path: Path): Promise<boolean> {
    return this.dialogCtrl.run(async () => this.printer((await this.getContenuPrint(path)).content));
  }
  getContenuPrint(path: Path): Promise<{ content: string }> {
    return this.api.get(path);
  }
  async printer(html: string): Promise<void> {
    if (!Capacitor.isNativePlatform()) return printInFrame(html);
    const { Printer } = await import('@capgo/capacitor-printer');
    await Printer.printHtml({ html });
  }
}

/** The document comes from outside: it may show itself, and run nothing. */
async function printInFrame(html: string) {
  const frame = document.createElement('iframe');
  frame.setAttribute('sandbox', 'allow-same-origin allow-modals');
  frame.style.cssText = 'position: fixed; width: 0; height: 0; border: 0';
  const shown = new Promise((loaded) => (frame.onload = loaded));
  frame.srcdoc = html;
  document.body.append(frame);
  await shown;
  frame.contentWindow!.addEventListener('afterprint', () => frame.remove());
  frame.contentWindow!.print();
}
