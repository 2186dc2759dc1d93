import { inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal } from '../core/failure';
import { Id } from '../core/id';

/**
 * Sends something new, like a record, a line or a text. A try that got no answer may have stored it: before the next one it is looked for,
 * if there is a way to `find` it. Otherwise the user is asked once; whoever backs out finds it in its list, which reads itself again.
 */
export class Creation {
  private dialogCtrl = inject(DialogService);
  private mayBeSaved = false;

  async send<Reply>(call: () => Promise<Reply>, find?: () => Promise<Reply | undefined>): Promise<Reply> {
    if (this.mayBeSaved) {
      const found = await find?.();
      if (found) return found;
      this.mayBeSaved = false;
      if (!find && !(await this.dialogCtrl.ask('DIALOG.MAY_BE_SAVED', { header: 'CONFIRM', ok: 'SAVE' }))) throw looksFirst();
    }
    try {
      return stored(await call());
    } catch (e) {
      this.mayBeSaved = (e as HttpErrorInfo).noAnswer;
      throw e;
    }
  }
}

/** The user has been asked, and looks first: he need not hear of it again. */
const looksFirst = () => Object.assign(new Notice('DIALOG.LOOK_AGAIN'), { catched: true });

/** Whether one of the rows stands for this record, like a member of a group: then it isn't added again. */
export const holds = <Row extends object>(rows: readonly Row[], field: keyof Row, id: Id | null): boolean =>
  rows.some((row) => String(row[field]) === String(id));

/**
 * Sends rows one after the other; what the server took leaves the list. A row that it refused stays there and doesn't hold up
 * the others unless it `stops` them, the first reason is thrown at the end. Without an answer the rest isn't sent.
 */
export async function sendEach<Row>(list: Row[], rows: readonly Row[], send: (row: Row) => Promise<unknown>, { stops = false } = {}) {
  let refused: unknown;
  for (const row of [...rows]) {
    try {
      stored(await send(row));
      const at = list.indexOf(row);
      if (at >= 0) list.splice(at, 1);
    } catch (e) {
      if (stops || (e as HttpErrorInfo).noAnswer) throw e;
      refused ??= e;
    }
  }
  if (refused) throw refused;
}

/** With id 0 or no row the server says that it has stored nothing. */
function stored<Reply>(reply: Reply): Reply {
  const { id = reply, rowCount } = (reply as any)?.data ?? reply ?? {};
  if (id === 0 || rowCount === 0) throw new Refusal('DIALOG.NOTHING_SAVED');
  return reply;
}
