import { NgZone, inject } from '@angular/core';

/** What the tabs of a browser share is done by one of them at a time, in the order in which it was asked for. */
export class Turns {
  private zone = inject(NgZone);
  private last: Promise<unknown> = Promise.resolve();

  constructor(private name: string) {}

  take<T>(work: () => Promise<T>): Promise<T> {
    const turn = this.last.then(() => this.lock(work));
    this.last = turn.catch(() => {});
    return turn;
  }
  private lock<T>(work: () => Promise<T>): Promise<T> {
    if (!('locks' in navigator)) return work(); // only addresses with https have them
    // A lock calls back outside of Angular's zone, where pages break when they are drawn. Without `async` the zone would report a failure
    // before its caller could catch it.
    return navigator.locks.request(this.name, async () => this.zone.run(work)) as Promise<T>;
  }
}
