import { HttpErrorResponse, HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { catchError, from, switchMap } from 'rxjs';
import { ANONYMOUS } from './anonymous';
import { UrlService } from './url.service';
import { UserService } from './user.service';

/** Sends `api/…` paths to the chosen server with the session's token; renews an expired token once for all and sends again. */
export const sessionInterceptor: HttpInterceptorFn = (request, next) => {
  if (!request.url.startsWith('api/')) return next(request);
  const user = inject(UserService);
  const urls = inject(UrlService);
  const anonymous = request.context.get(ANONYMOUS);
  let bearer: string | null = null;
  const send = () => {
    bearer = anonymous ? null : user.access_token;
    const url = `${urls.purl}/orbek/${request.url}`;
    return next(request.clone(bearer ? { url, setHeaders: { Authorization: `Bearer ${bearer}` } } : { url }));
  };
  const sent = from(urls.ready).pipe(switchMap(send));
  if (anonymous) return sent;
  return sent.pipe(
    catchError((failure: HttpErrorResponse) =>
      from(readable(failure)).pipe(
        switchMap((e) => {
          const { keys } = e.error ?? {};
          const renewed = !!user.access_token && bearer !== user.access_token; // by another call, while this one was on its way
          const expired = e.status === 401 && (renewed || keys === false || keys === 'L109' || bearer === 'offline_token');
          if (!expired) throw e;
          return from(renewed ? Promise.resolve() : user.refreshJWT(keys)).pipe(switchMap(send));
        }),
      ),
    ),
  );
};

/** Whoever asks for a file's bytes gets the server's refusal as bytes too. */
async function readable(failure: HttpErrorResponse): Promise<HttpErrorResponse> {
  if (!(failure.error instanceof Blob)) return failure;
  const text = await failure.error.text();
  let error: unknown = text;
  try {
    error = JSON.parse(text);
  } catch {
    // no JSON: the text as it is
  }
  const { headers, status, statusText, url } = failure;
  return new HttpErrorResponse({ error, headers, status, statusText, url: url ?? undefined });
}
