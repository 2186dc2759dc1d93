import { Drawn } from './drawn';
import { Place, Places, changesOf, withPlaces } from './places';

/**
 * Why a page reads its record: its user opens it, or comes back to it; a step of his is answered, or a field that he has filled (names
 * of what follows from it); or to see what moves by itself, right after another reading.
 */
export type Reason = 'opened' | 'answered' | RegExp | 'again';

/** Who has changed a record last, and when, follows from what he has changed. */
const besides = /^((\w+_)?(updater|last_update_time|updated_(by|by_id|at|time)))$/;
/** Who was told so often of one place sees that it moves. */
const ENOUGH = 2;
const isStamp = /_(by|by_id|at|time)$/;

/**
 * What the user knows of a page: he decides on nothing else. What others have changed is news until he is told, opens the page
 * anew, or the former value is back, however often the page was read meanwhile.
 */
export class Known {
  /** What the page shows at all. */
  readonly drawn = new Drawn();
  private known: Places = new Map();
  /** The page right after the last reading. */
  private shown: Places = new Map();
  /** Rows into which he has written: what the server stamps there is his, too. */
  private touched = new Set<string>();
  /** How often he was told of a place since he opened the page or took a step: what moves by itself holds nobody up for good. */
  private told = new Map<string, number>();

  /** A reading has changed the page. */
  read(before: Places, after: Places, reason?: Reason): void {
    const own = changesOf(this.shown, before);
    const changes = changesOf(before, after);
    for (const { at } of own) this.touched.add(rowOf(at));
    const isNews = ({ at }: Place) => this.known.get(at)?.text !== before.get(at)?.text; // it differs for the second time
    if (reason === 'again') for (const { at } of changes.filter(isNews)) this.told.set(at, Infinity);
    const isOpened = reason === 'opened' || !this.shown.size;
    if (isOpened || reason === 'answered') this.told = new Map([...this.told].filter(([, times]) => times === Infinity));
    this.known = isOpened ? after : withPlaces(this.known, own, before);
    const follows = changes.filter(({ called }) => reason === 'answered' || (reason instanceof RegExp && reason.test(called)));
    this.known = withPlaces(this.known, follows, after);
    this.shown = after;
  }

  /** What others have changed, of all that the page shows; `ignored` are names that don't matter. */
  news(...ignored: (RegExp | undefined)[]): Place[] {
    const isNews = ({ at }: Place) => !(isStamp.test(at) && this.touched.has(rowOf(at))) && this.timesTold(at) < ENOUGH;
    return this.changes(this.known, this.shown, ignored).filter(isNews);
  }
  /** Where two moments differ in what matters. */
  changes(before: Places, after: Places, ignored: (RegExp | undefined)[] = []): Place[] {
    const isIgnored = (name: string) => [besides, ...ignored].some((names) => names?.test(name));
    return changesOf(before, after).filter(({ called, owner, text }) => {
      const names = called.split('.');
      const isFile = names.includes('attachments');
      if (isFile && (text || !('id' in owner))) return false; // only that one is gone matters, which the server had
      return this.drawn.has(called) && !names.some(isIgnored);
    });
  }
  /** He is told, and looks at the page again. */
  tell(news: Place[]): void {
    this.known = withPlaces(this.known, news, this.shown);
    for (const { at } of news) this.told.set(at, this.timesTold(at) + 1);
  }
  private timesTold(at: string): number {
    return this.told.get(at) ?? 0;
  }
  /** He was told of one of these before: it may be a clock. */
  mayMove(news: Place[]): boolean {
    return news.some(({ at }) => this.timesTold(at));
  }
}
const rowOf = (at: string) => at.slice(0, at.lastIndexOf('/'));
