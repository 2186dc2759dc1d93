import { DestroyRef, ElementRef, Injectable, inject } from '@angular/core';

/** Knows where something is entered that isn't stored yet. */
@Injectable({ providedIn: 'root' })
export class Unsaved {
  /** Who may hold entries, each with its place on the screen. */
  private holders = new Map<() => boolean, Element>();

  /** Called while a component is built. */
  guard(holdsEntries: () => boolean) {
    this.holders.set(holdsEntries, inject(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => this.holders.delete(holdsEntries));
  }
  areIn(page: Element): boolean {
    return this.some((place) => page.contains(place));
  }
  /** A dialog above the page holds entries. */
  get areInDialog(): boolean {
    return this.some((place) => !!place.closest('ion-modal'));
  }
  /** Something is entered anywhere, also where nobody asks before it is lost: the reason for a step, or a text in a chat. */
  get exist(): boolean {
    const texts = document.querySelectorAll<HTMLInputElement>(':is(textarea, ion-alert input):not([readonly], [disabled])');
    return this.some(() => true) || [...texts].some(({ value }) => value);
  }
  /** A closed dialog's entries are gone, though the dialog is still on the screen for a moment. */
  drop(dialog: Element) {
    for (const [holdsEntries, place] of this.holders) if (dialog.contains(place)) this.holders.delete(holdsEntries);
  }
  private some(isMeant: (place: Element) => boolean): boolean {
    return [...this.holders].some(([holdsEntries, place]) => isMeant(place) && holdsEntries());
  }
}
