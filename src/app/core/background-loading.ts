import { Injectable } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import { EMPTY, Observable, catchError, switchMap, timer } from 'rxjs';

const AFTER_START = 4000;

/** Loads the areas once the first page stands, so that a first tap finds them on the phone. */
@Injectable({ providedIn: 'root' })
export class BackgroundLoading implements PreloadingStrategy {
  private last: Promise<unknown> = Promise.resolve();

  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return timer(AFTER_START).pipe(
      switchMap(() => this.fetch(route)),
      switchMap(load),
      catchError(() => EMPTY),
    );
  }
  /** One file after the other: on a weak network a tap must not wait behind all of them. `load` then finds it there. */
  private fetch({ loadChildren, loadComponent }: Route): Promise<unknown> {
    const file = this.last.then(() => Promise.all([loadChildren?.(), loadComponent?.()]));
    this.last = file.catch(() => {}); // one that fails holds up no other
    return file;
  }
}
