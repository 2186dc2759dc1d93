import { DestroyRef, ElementRef, Injectable, inject } from '@angular/core';

/** Knows where something is entered that isn't stored yet. */
@Injectable({ providedIn: 'root' })
export class Unsaved {
  /** Each with the place on the screen where it stands. */
  private holders = new Map<() => boolean, Element>();

  /** Called while a component is built. */
  guard(holdsEntries: () => boolean) {
    this.holders.set(holdsEntries, inject(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => this.holders.delete(holdsEntries));
  }
  areIn(page: Element): boolean {
    return this.some((place) => page.contains(place));
  }
  /** A dialog above the page holds some. */
  get areInDialog(): boolean {
    return this.some((place) => !!place.closest('ion-modal'));
  }
  /** Also those for which nobody asks when their page is left, like the reason for a step, or what is written in a chat. */
  get exist(): boolean {
    const texts = document.querySelectorAll<HTMLInputElement>(':is(textarea, ion-alert input):not([readonly], [disabled])');
    return this.some(() => true) || [...texts].some(({ value }) => value);
  }
  /** They went with their dialog. */
  drop(dialog: Element) {
    for (const [holdsEntries, place] of this.holders) if (dialog.contains(place)) this.holders.delete(holdsEntries);
  }
  private some(isMeant: (place: Element) => boolean): boolean {
    return [...this.holders].some(([holdsEntries, place]) => isMeant(place) && holdsEntries());
  }
}
