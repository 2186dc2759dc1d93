import { Injectable } from '@angular/core';

/** Milliseconds in which nobody has read what is new on the screen. */
const GLANCE = 350;
const OVERLAYS = ['Alert', 'ActionSheet', 'Modal', 'Popover'];

/** What has just come into view takes no taps: the second half of a double tap was meant for what stood there before. */
@Injectable({ providedIn: 'root' })
export class Taps {
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    const changes = ['ionViewWillEnter', ...OVERLAYS.flatMap((kind) => [`ion${kind}WillPresent`, `ion${kind}WillDismiss`])];
    for (const change of changes) addEventListener(change, () => this.pause(), { capture: true });
  }
  pause() {
    clearTimeout(this.timer);
    document.body.classList.add('orb-changing');
    this.timer = setTimeout(() => document.body.classList.remove('orb-changing'), GLANCE);
  }
}
