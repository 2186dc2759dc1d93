import { HttpErrorResponse } from '@angular/common/http';
import { Observable, firstValueFrom, timeout } from 'rxjs';

/** How a failed call reaches its caller. */
export class HttpErrorInfo extends Error {
  /** True once `handle_error` has shown it. */
  catched = false;
  constructor(
    override name: string,
    readonly status?: number,
    readonly error?: any,
  ) {
    super(`${name} ${status ?? ''}`);
  }

  /** The server hasn't answered: a time-out, a lost network, or something on the way that spoke in its place. */
  get noAnswer(): boolean {
    return this.name === 'TimeoutError' || isForeign(this.status);
  }
}
/** The server refuses the call for good: trying again won't help, as it may after all other failures. */
export const isRefused = (e: unknown): boolean => !(e instanceof HttpErrorInfo) || !(e.noAnswer || !e.status || e.status === 401);
/** Why the sign-in server refuses somebody, by the code of its 403. */
export const refusals: Record<string, string> = {
  590: 'DIALOG.ACCOUNT_LOCKED',
  591: 'DIALOG.EXTERNAL_ACCESS_UNAUTHORIZED',
};
/** Why the server refuses a sign-in. A 401 is a wrong password only if one was typed: otherwise the session has ended. */
export const refusalOf = ({ status, error }: HttpErrorInfo, isTyped: boolean): string | undefined =>
  status === 403 ? refusals[error?.code] : isTyped && status === 401 ? 'DIALOG.LOGIN_FAILED' : undefined;
/** Not the server's own reply, but that of a gateway, or the page of a guest network. */
export const isForeign = (status?: number): boolean => status !== undefined && (status < 400 || [502, 503, 504, 511].includes(status));

/** The server refuses somebody with data. A text is the page of a guest network: it says nothing of him, and counts as no answer. */
const statusOf = ({ error, status }: HttpErrorResponse): number =>
  [400, 401, 403].includes(status) && error && typeof error === 'string' ? 0 : status;

/** The server answered, but did not do what was asked; the message key tells the user why. */
export class Refusal extends Error {}

/** Nothing was sent, and nothing is wrong: the user hears what to mind. */
export class Notice extends Refusal {
  /** The user has heard it. */
  catched = false;
  constructor(
    message: string,
    /** Lines that stand below the message, untranslated. */
    readonly details: string[] = [],
  ) {
    super(message);
  }
}

/** The answer to a request; it fails with an `HttpErrorInfo`, after `limit` milliseconds at the latest (0: no limit). */
export async function answer<T>(call: Observable<T>, limit = 10_000): Promise<T> {
  try {
    return await firstValueFrom(limit ? call.pipe(timeout(limit)) : call);
  } catch (e: any) {
    if (e instanceof HttpErrorInfo) throw e;
    throw e instanceof HttpErrorResponse ? new HttpErrorInfo(e.name, statusOf(e), e.error) : new HttpErrorInfo(e?.name ?? 'Error');
  }
}
