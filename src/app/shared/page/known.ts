import { Drawn } from './drawn';
import { Place, Places, changesOf, withPlaces } from './places';

/** Why a page reads its record again: something that its user has done is answered, or to see what moves by itself, right after another reading. */
export type Reason = 'answered' | 'again';

/** Who has changed a record last, and when, follows from what he has changed. */
const besides = /^((\w+_)?(updater|last_update_time|updated_(by|by_id|at|time)))$/;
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
  /** Places that differ at each reading. */
  private restless = new Set<string>();
  private told = new Set<string>();
  private isOpening = false;

  /** Its user opens the page, or comes back to it: what the next reading shows he knows. */
  open(): void {
    this.isOpening = true;
  }
  /** A reading has changed the page. */
  read(before: Places, after: Places, reason?: Reason): void {
    const own = changesOf(this.shown, before);
    const changes = changesOf(before, after);
    for (const { at } of own) this.touched.add(rowOf(at));
    if (reason === 'again') for (const { at } of changes) this.restless.add(at);
    this.known = this.isOpening ? after : withPlaces(this.known, own, before);
    if (reason === 'answered') this.known = withPlaces(this.known, changes, after);
    this.isOpening = false;
    this.shown = after;
  }

  /** What others have changed, of all that the page shows; `ignored` are names that don't matter. */
  news(...ignored: (RegExp | undefined)[]): Place[] {
    const isNews = ({ at }: Place) => !(isStamp.test(at) && this.touched.has(rowOf(at))) && !this.restless.has(at);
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
    for (const { at } of news) this.told.add(at);
  }
  /** He was told of one of these before: it may be a clock. */
  mayMove(news: Place[]): boolean {
    return news.some(({ at }) => this.told.has(at));
  }
}
const rowOf = (at: string) => at.slice(0, at.lastIndexOf('/'));
