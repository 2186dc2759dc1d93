import { Injectable, NgZone, inject } from '@angular/core';
import { takesAllTaps } from './all-taps';

/** A finger that has rested for so long means what it finds … */
const REST = 1000;
/** … and nobody reads faster than this. */
const GLANCE = 350;
/** The second half of a double tap lands no farther away. */
const FINGER = 60;

/** What is tapped as a whole. */
const BUTTONS = 'ion-button, ion-item, ion-back-button, ion-segment-button, ion-tab-button, button, a, tr';
const ROWS = '.orb-row, ion-item, tr';
/** What stands together here gives way to others together. */
const BARS = `ion-footer, ${ROWS}`;
const OVERLAYS = { 'ion-alert': 'Alert', 'ion-action-sheet': 'ActionSheet', 'ion-popover': 'Popover', 'ion-modal': 'Modal' };
const overlays = Object.keys(OVERLAYS).join();

/** A button that stood where it was tapped. */
interface Stood {
  area: DOMRect;
  says: string;
}

/**
 * A finger taps what it has meant. What the app does at once may put another button where one was tapped: the second half of a
 * double tap, and an impatient one, would hit that. Clicks without a pointer, as keyboards and screen readers make them, are meant.
 */
@Injectable({ providedIn: 'root' })
export class Taps {
  /** The last tap that counted, what stood there, and since when something else may show. */
  private last?: { tap: MouseEvent; since: number; layer: Element | null; area: DOMRect; stood: Map<Element, Stood> };
  /** The last tap, whether it counted or not. */
  private touched = 0;
  private appeared = new WeakMap<Element, number>();
  private giveWay = new Set<Element[]>();
  /** What was clicked last. */
  private button?: Element;
  /** The row of which a button of its own was clicked last, … */
  private row?: { place: Element; text: string };

  constructor() {
    inject(NgZone).runOutsideAngular(() => {
      addEventListener('click', (click) => this.judge(click), { capture: true });
      // Whoever has scrolled sees something else there, and means it.
      for (const scroll of ['pointercancel', 'wheel']) addEventListener(scroll, () => (this.last = undefined), { passive: true });
      for (const kind of Object.values(OVERLAYS)) {
        addEventListener(`ion${kind}WillPresent`, ({ target }) => this.appeared.set(target as Element, performance.now()));
      }
    });
  }

  /** What stands on the screen takes no clicks until something has come in its place: a cover, a dialog, another page. */
  hold<T>(change: Promise<T>): Promise<T> {
    const pages = [...document.querySelectorAll('ion-app .ion-page:not(.ion-page-hidden)')];
    this.giveWay.add(pages);
    this.showHeld();
    const release = () => {
      this.giveWay.delete(pages);
      this.showHeld();
      if (this.last) this.last.since = performance.now(); // what shows by now is yet to be read
    };
    const drawn = () => requestAnimationFrame(() => requestAnimationFrame(release));
    change.then(drawn, drawn);
    return change;
  }
  private showHeld() {
    document.body.classList.toggle('orb-held', this.giveWay.size > 0);
  }

  /** … as its user has read it: what he is asked now is about that row. */
  get rowInQuestion(): string {
    return this.row?.place.getClientRects().length ? this.row.text : '';
  }

  /** The button that was clicked for a call shows as long as that takes, while everything else can be used. */
  async showBusy<T>(call: Promise<T>): Promise<T> {
    const { button } = this;
    button?.classList.add('orb-busy');
    try {
      return await call;
    } finally {
      button?.classList.remove('orb-busy');
    }
  }

  private judge(click: MouseEvent) {
    const target = click.target as Element;
    const button = target.closest(BUTTONS) ?? target;
    const isLeft = [...this.giveWay].some((pages) => pages.some((page) => page.contains(target)));
    const isMeant = !click.detail || takesAllTaps() || this.isMeant(button, click);
    this.touched = click.timeStamp;
    if (isMeant && !isLeft) return this.remember(button, click);
    click.preventDefault();
    click.stopImmediatePropagation();
  }
  private isMeant(button: Element, tap: MouseEvent): boolean {
    const now = tap.timeStamp; // the app may have been busy since
    const overlay = button.closest(overlays);
    if (overlay && now - this.appeared.get(overlay)! < GLANCE) return false;
    const { last } = this;
    if (!last || button.matches('ion-back-button')) return true;
    const isSameLayer = last.layer === layerOf(button);
    if (isSameLayer ? !isIn(last.area, tap) : !isNear(last.tap, tap)) return true;
    const before = last.stood.get(button);
    if (before && isIn(before.area, tap)) return true;
    const [rested, shown] = [now - this.touched, now - last.since];
    if (shown < GLANCE) return false;
    if (rested > REST) return true;
    // Another dialog or page is seen to be another one: who taps it again and again means it.
    if (!isSameLayer) return shown > REST && rested > GLANCE;
    return [...last.stood.values()].some((one) => one.says === textOf(button) && isIn(one.area, tap)); // drawn anew, or the next of its kind
  }
  private remember(button: Element, tap: MouseEvent) {
    if (!button.matches(BUTTONS)) return void this.last?.stood.set(button, asItStands(button)); // a calendar takes the next one, too
    this.button = button;
    const place = button.matches('ion-button, button') && rowOf(button);
    if (!button.closest('ion-alert')) this.row = place ? { place, text: linesOf(place) } : undefined; // an answer is about the same one
    if (!tap.detail) return;
    const bar = button.closest(BARS) ?? button;
    const stood = new Map([bar, button, ...bar.querySelectorAll(BUTTONS)].map((one) => [one, asItStands(one)]));
    this.last = { tap, since: tap.timeStamp, layer: layerOf(button), area: bar.getBoundingClientRect(), stood };
  }
}

const isIn = ({ left, right, top, bottom }: DOMRect, { clientX: x, clientY: y }: MouseEvent) =>
  x >= left && x <= right && y >= top && y <= bottom;
const isNear = (one: MouseEvent, other: MouseEvent) => Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) < FINGER;
const layerOf = (button: Element) => button.closest(`.ion-page, ${overlays}`);
/** A button's own row; one that stands beside the row's item belongs to it, too. */
const rowOf = (button: Element) => button.closest('.orb-row') ?? button.closest(ROWS);
const textOf = (button: Element) => [button.querySelector('ion-icon')?.name, button.textContent, rowOf(button)?.textContent].join('|');
const asItStands = (button: Element): Stood => ({ area: button.getBoundingClientRect(), says: textOf(button) });
const linesOf = (row: Element) => ((row.querySelector('ion-item') ?? row) as HTMLElement).innerText.replace(/\s*\n\s*/g, '\n').trim();
