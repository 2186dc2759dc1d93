/*
 * Turns whatever was thrown into what the user sees: handle_error picks an alert, a toast or the
 * end of the session, and reason finds the sentence for it. Kinds are told apart first by class,
 * then by a missing answer, last by HTTP status. The session object is shared state: its end does
 * nothing until the holder of the session replaces it.
 */
import { HttpErrorInfo, Notice, Refusal, refusals } from './failure';
import { Messages } from './messages';

const messages: Record<number, string> = {
  400: 'DIALOG.BAD_REQUEST',
  401: 'DIALOG.SESSION_EXPIRED',
  403: 'DIALOG.FORBIDDEN',
  404: 'DIALOG.NOT_FOUND',
  500: 'DIALOG.INTERNAL_ERROR',
  501: 'DIALOG.METHOD_NOT_ALLOWED',
  507: 'DIALOG.INSUFFICIENT_STORAGE',
};
const conflictIntros: Record<string, string> = {
  archive: 'WO_P.DIALOG.WORK_ORDER_CANNOT_BE_ARCHIVED',
  valid_issue: 'ISSUE_P.QUANTITY_IS_NOT_ENOUGH',
};

/** Tells the user what went wrong. */
export abstract class Failures extends Messages {
  /** Whoever holds the session tells how it ends. */
  readonly session = { end: async (_: HttpErrorInfo) => {}, isEnding: false };

  /** Shows a failure, once. A 401 that comes here has outlasted the renewal of the session, and ends it. */
  async handle_error(e: any): Promise<void> {
    if (e?.catched) return;
    // Marked before the first await, so that a second handler given the same object returns at
    // once, even while the alert is still being made.
    if (e instanceof HttpErrorInfo) e.catched = true;
    if (e instanceof Notice) return void (await this.notify(e));
    if (e instanceof Refusal) return void (await this.stdAlert('DIALOG.ERROR', e.message, 'DIALOG.CLOSE'));
    if (!(e instanceof HttpErrorInfo)) console.error(e);
    if (e?.noAnswer) return void this.presentToast(this.reason(e));

    const { status, error: body } = e ?? {};
    if (status === 401) return this.endSession(e);
    if (status === 409) {
      // An unknown type gives an empty intro, which stdAlertConflicts leaves out: the alert then
      // lists only the entries.
      const intro = conflictIntros[body?.data?.type] ?? '';
      return void (await this.stdAlertConflicts('DIALOG.CONFLICT', intro, body?.data?.items ?? [], 'DIALOG.CLOSE'));
    }
    const more = status === 501 && body?.error?.more;
    await this.show(more ? 'DIALOG.METHOD_NOT_ALLOWED' : 'DIALOG.ERROR', more ? String(more) : this.reason(e), { cancel: 'DIALOG.CLOSE' });
  }
  private notify({ message, details }: Notice) {
    return this.show('ALERT', [this.text(message), ...details].join('\n\n'), { cancel: 'DIALOG.CLOSE' });
  }
  /** Why something failed, in a sentence. */
  reason(e: any): string {
    const { name, status, error } = e ?? {};
    if (e instanceof Refusal) return this.text(e.message);
    if (status === 412 && error?.message) return String(error.message);
    // A known code in the error goes first; without one, only a TimeoutError is told apart from a
    // lost network.
    if (e?.noAnswer) return this.text(refusals[error?.code] ?? (name === 'TimeoutError' ? 'DIALOG.TIMEOUT' : 'DIALOG.NO_NETWORK'));
    return this.text(status === 409 ? 'DIALOG.CONFLICT' : (messages[status] ?? 'DIALOG.UNKNOWN_ERROR'));
  }
  /** However many calls find the session gone, it ends once. */
  private async endSession(e: HttpErrorInfo) {
    const { session } = this;
    if (session.isEnding) return;
    session.isEnding = true;
    // Freed on failure too, or no later session could end; the rejection itself still reaches the
    // caller.
    await session.end(e).finally(() => (session.isEnding = false));
  }
}
