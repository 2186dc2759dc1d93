/** So long a tap waits for another tab. */
const PATIENCE = 3_000;

/** The tabs of a browser work on what they share one at a time, each as long as it has anything to do there. */
export class Turns {
  private works = 0;
  private current?: Promise<() => void>;
  /** False in a turn that was begun while another tab still has its own. */
  isOwn = true;

  /** `begin` comes first in every turn: another tab may have changed something. */
  constructor(
    private name: string,
    private begin: () => Promise<void>,
  ) {}

  async take<T>(work: () => Promise<T>): Promise<T> {
    this.works++;
    const turn = (this.current ??= this.next());
    try {
      await turn;
      return await work();
    } finally {
      if (!--this.works) {
        this.current = undefined;
        turn.then(
          (end) => end(),
          () => {},
        );
      }
    }
  }
  private async next(): Promise<() => void> {
    const end = await this.lock();
    try {
      await this.begin();
      return end;
    } catch (e) {
      end();
      throw e;
    }
  }
  private lock(): Promise<() => void> {
    return new Promise((begin) => {
      const start = (isOwn: boolean, end = () => {}) => {
        this.isOwn = isOwn;
        begin(end);
      };
      if (!('locks' in navigator)) return start(true); // only addresses with https have them
      const waiting = new AbortController();
      const { signal } = waiting;
      setTimeout(() => waiting.abort(), PATIENCE);
      navigator.locks.request(this.name, { signal }, () => new Promise<void>((end) => start(true, end))).catch(() => start(false));
    });
  }
}
