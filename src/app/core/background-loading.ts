import { Injectable } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import { EMPTY, Observable, catchError, switchMap, timer } from 'rxjs';

const AFTER_START = 4000;

/** Loads the areas once the first page stands, so that a first tap finds them on the phone. */
@Injectable({ providedIn: 'root' })
export class BackgroundLoading implements PreloadingStrategy {
  preload(_: Route, load: () => Observable<unknown>): Observable<unknown> {
    return timer(AFTER_START).pipe(
      switchMap(load),
      catchError(() => EMPTY),
    );
  }
}
