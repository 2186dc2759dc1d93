/** What the tabs of a browser share is done by one of them at a time, in the order in which it was asked for. */
export class Turns {
  private last: Promise<unknown> = Promise.resolve();

  constructor(private name: string) {}

  take<T>(work: () => Promise<T>): Promise<T> {
    const hasLocks = 'locks' in navigator; // only addresses with https have them
    const turn = this.last.then<T>(() => (hasLocks ? (navigator.locks.request(this.name, work) as Promise<T>) : work()));
    this.last = turn.catch(() => {});
    return turn;
  }
}
