import { HttpClient, HttpErrorResponse, HttpEvent, HttpEventType, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, catchError, filter, fromEvent, map, takeUntil, tap, timeout } from 'rxjs';
import { HttpErrorInfo, answer, isForeign } from '../core/failure';
import { Attachment, filesIn } from './attachment';
import { numbered } from './numbered';

/** A path under api/v1/ with every value encoded as one segment. Only `url` makes one. */
export type Path = string & { readonly made: 'by url' };

export function url(texts: readonly string[], ...values: (string | number)[]): Path {
  return ('api/v1/' + texts.reduce((path, text, i) => path + segment(values[i - 1]) + text)) as Path;
}

/** A path to something that the server first had for one customer: his number stands in it, whoever uses the app. */
export function customUrl([first, ...texts]: readonly string[], ...values: (string | number)[]): Path {
  return url([`customized_24069/24069_${first}`, ...texts], ...values);
}

export function segment(value: string | number): string {
  const text = String(value ?? '').trim();
  if (['', '.', '..'].includes(text)) throw new Error(`No record "${text}"`);
  return encodeURIComponent(text);
}

export type Query = Record<string, unknown>;

export interface CallOptions {
  /** Leaves out the query's fields that are '' / that are '', null or an empty list; undefined ones always. */
  omit?: 'empty' | 'null';
  /** Seconds for which an equal GET may be answered from memory. */
  cache?: number;
  /** Milliseconds, 10,000 unless told; 0 for none. */
  timeout?: number;
  /** Sends a failed call once more: only for calls that may be done twice. */
  again?: boolean;
  /**
   * Lists that the reply's data must have, "items" unless told: servers leave out empty ones. "steps.roles" is a list in each of the
   * steps; "signature." is no list, but a record.
   */
  lists?: readonly string[];
}

const REMEMBERED = 50;
const LIMIT = 10_000;
/** After so long the offline queue has tried again. */
const PAUSE = 12_000;
/** Files may take as long as they like, but not stand still. */
const STALLED = 60_000;

@Injectable({ providedIn: 'root' })
export class Api {
  private http = inject(HttpClient);
  private replies = new Map<string, { at: number; text: string }>();
  private sources = new WeakMap<Attachment[], Path>();
  private silentUntil = 0;
  private sent = 0;

  async get<T = any>(path: Path, query: Query = {}, { omit, cache = 0, lists = ['items'], ...rest }: CallOptions = {}): Promise<T> {
    const address = withQuery(path, query, omit) as Path;
    const reply = await this.read<T>(address, cache, { lists, ...rest });
    for (const files of filesIn(reply)) this.sources.set(files, address);
    return reply;
  }
  private async read<T>(address: string, cache: number, options: CallOptions): Promise<T> {
    const held = this.replies.get(address);
    if (held && Date.now() - held.at < cache * 1000) return JSON.parse(held.text);
    const { writes } = this;
    const reply = await this.ask<T>(onceMore(this.http.get<T>(address)), options);
    if (writes === this.writes) this.remember(address, reply);
    return reply;
  }
  /** Where a list of files was read: there it shows whether one more has arrived. */
  sourceOf(files: Attachment[]): Path | undefined {
    return this.sources.get(files);
  }

  post<T = any>(path: Path, body: unknown = {}, options?: CallOptions): Promise<T> {
    return this.write('POST', path, body, options);
  }
  put<T = any>(path: Path, body: unknown, options?: CallOptions): Promise<T> {
    return this.write('PUT', path, body, options);
  }
  patch<T = any>(path: Path, body: unknown, options?: CallOptions): Promise<T> {
    return this.write('PATCH', path, body, options);
  }
  delete<T = any>(path: Path): Promise<T> {
    return this.write('DELETE', path);
  }

  /** Sends a form with a file; `progress` is told what part of it has left, from 0 to 1. */
  upload<T = any>(path: Path, form: FormData, progress: (part: number) => void = () => {}): Promise<T> {
    const events = this.http.post<T>(path, form, { observe: 'events', reportProgress: true });
    const told = events.pipe(
      tap((event) => event.type === HttpEventType.UploadProgress && event.total && progress(event.loaded / event.total)),
    );
    return this.counted(moved(told));
  }

  /** A file's bytes, unless the user gives it up. */
  file(path: Path, { signal: givenUp } = new AbortController()): Promise<Blob> {
    const events = this.http.get(path, { responseType: 'blob', observe: 'events', reportProgress: true });
    return moved(events.pipe(takeUntil(fromEvent(givenUp, 'abort'))));
  }

  /** Nothing has answered for a moment: whoever can do without an answer doesn't wait. */
  get isSilent(): boolean {
    return Date.now() < this.silentUntil;
  }

  /** Goes up with each write. Lists and records that were read before it are read again when their page comes back. */
  get writes(): number {
    return this.sent;
  }
  /** What was read until now is old: after a write, or because a page has found what others have changed. */
  markStale() {
    this.sent++;
    this.clearCache();
  }
  /** The last write didn't reach the server, and waits on the phone. Pages show it already, so it doesn't make them old. */
  uncountWrite() {
    this.sent--;
  }

  clearCache() {
    this.replies.clear();
  }

  private remember(address: string, reply: unknown) {
    this.replies.delete(address);
    this.replies.set(address, { at: Date.now(), text: JSON.stringify(reply) });
    if (this.replies.size > REMEMBERED) this.replies.delete(this.replies.keys().next().value!);
  }

  private write<T>(method: string, path: Path, body?: unknown, options: CallOptions = {}): Promise<T> {
    return this.counted(this.ask<T>(this.http.request<T>(method, path, { body }), options));
  }
  /** Counts a write also when it failed: the server may have done it, and only its reply was lost. */
  private async counted<T>(write: Promise<T>): Promise<T> {
    try {
      return await write;
    } finally {
      this.markStale();
    }
  }

  private async ask<T>(call: Observable<T>, { timeout = LIMIT, again, lists = [] }: CallOptions): Promise<T> {
    const staySilent = () => (this.silentUntil = Math.max(this.silentUntil, Date.now() + timeout + PAUSE));
    if (this.isSilent) staySilent(); // this call may hang, too
    try {
      const reply = withLists(numbered(await answer(again ? twice(call) : call, timeout)), lists);
      this.silentUntil = 0;
      return reply;
    } catch (e) {
      if ((e as HttpErrorInfo).noAnswer) staySilent();
      else this.silentUntil = 0;
      throw e;
    }
  }
}

/** A reading that got no answer is asked once more. */
function onceMore<T>(reading: Observable<T>): Observable<T> {
  const again = (first: HttpErrorResponse) => {
    if (!isForeign(first.status)) throw first;
    return reading;
  };
  return reading.pipe(catchError(again));
}

/** Sends a failed call once more. If the first try got no answer it may have been done, and a refusal of the second says nothing. */
function twice<T>(call: Observable<T>): Observable<T> {
  const again = (first: HttpErrorResponse) => {
    if (first.status === 412) throw first;
    return call.pipe(
      catchError((second) => {
        throw isForeign(first.status) ? first : second;
      }),
    );
  };
  return call.pipe(catchError(again));
}

/** The reply to a request that carries a file. */
function moved<T>(events: Observable<HttpEvent<T>>): Promise<T> {
  const reply = events.pipe(
    timeout(STALLED),
    filter((event) => event instanceof HttpResponse),
    map((response) => response.body as T),
  );
  return answer(reply, 0);
}

/** Empty lists and records where the server has left some out, or sends null: see `CallOptions.lists`. */
export function withLists<T>(reply: T, lists: readonly string[]): T {
  const data = (reply as any)?.data ?? reply ?? {};
  for (const list of lists) {
    const above = list.split('.');
    const name = above.pop()!;
    const records = above.reduce((found, field) => found.flatMap((record) => (record[field] ??= {})), [data]);
    if (name) for (const record of records) record[name] ??= [];
  }
  return reply;
}

function withQuery(path: string, query: Query, omit?: 'empty' | 'null'): string {
  const isLeftOut = (v: unknown) =>
    v === undefined || (omit && v === '') || (omit === 'null' && (v === null || (Array.isArray(v) && !v.length)));
  const fields = Object.entries(query).filter(([, v]) => !isLeftOut(v));
  const text = new URLSearchParams(fields.map(([k, v]) => [k, String(v)])).toString();
  return text ? path + (path.includes('?') ? '&' : '?') + text : path;
}
