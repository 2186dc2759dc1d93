import { inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import type { HttpErrorInfo } from '../../core/failure';

/**
 * What a page reads once beside its record, like the lists that its fields offer: `choices = beside(() => …, {})`, and in `load`
 * `await this.choices()`. Where the server refuses it, the user hears that, and the page goes on with `otherwise`.
 */
export function beside<T>(reading: () => Promise<T>, otherwise: T): () => Promise<T> {
  const dialogCtrl = inject(DialogService);
  let known: T | undefined;
  const read = () =>
    reading().catch((e: HttpErrorInfo) => {
      if (e.noAnswer) throw e;
      void dialogCtrl.handle_error(e);
      return otherwise;
    });
  return async () => (known ??= await read());
}
