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

  /** No answer came: a time-out or a lost network. */
  get noAnswer(): boolean {
    return this.name === 'TimeoutError' || this.status === 0 || this.status === 504;
  }
}

/** The server answered, but did not do what was asked; the message key tells the user why. */
export class Refusal extends Error {}

/** Nothing was sent, and nothing is wrong: the user hears what to mind. */
export class Notice extends Refusal {}

/** The answer to a request; it fails with an `HttpErrorInfo`, after `limit` milliseconds at the latest (0: no limit). */
export async function answer<T>(call: Observable<T>, limit = 10_000): Promise<T> {
  try {
    return await firstValueFrom(limit ? call.pipe(timeout(limit)) : call);
  } catch (e: any) {
    if (e instanceof HttpErrorInfo) throw e;
    throw e instanceof HttpErrorResponse ? new HttpErrorInfo(e.name, e.status, e.error) : new HttpErrorInfo(e?.name ?? 'Error');
  }
}
