import { Drawn } from './drawn';
import { Places, placesOf } from './places';

/** Why a page reads its record again: something that its user has done is answered, or to see what moves by itself, right after another reading. */
export type Reason = 'answered' | 'again';

/** Pictures are looked at on their own. */
const isPicture = /^(base64|src|data_URI)$/;
/** Who has changed a record last, and when, follows from what he has changed. */
const besides = /^((\w+_)?(updater|last_update_time|updated_(by|by_id|at|time)))$/;
const isStamp = /_(by|by_id|at|time)$/;

/** All that a page shows at one moment. */
export class Shot {
  private text: string;
  constructor(
    screen: object = {},
    private found?: Places,
  ) {
    this.text = found ? '' : JSON.stringify(screen, (field, value) => (isPicture.test(field) ? undefined : value));
  }
  get places(): Places {
    return (this.found ??= placesOf(JSON.parse(this.text)));
  }
  /** Where another one says something else. */
  changes(other: Shot): string[] {
    if (this === other || (this.text && this.text === other.text)) return [];
    const keys = new Set([...this.places.keys(), ...other.places.keys()]);
    return [...keys].filter((key) => (this.places.get(key)?.text ?? '') !== (other.places.get(key)?.text ?? ''));
  }
  /** The same, but for what stands otherwise in another one at some places. */
  with(keys: string[], other: Shot): Shot {
    if (!keys.length) return this;
    const places = new Map(this.places);
    for (const key of keys) {
      const place = other.places.get(key);
      if (place) places.set(key, place);
      else places.delete(key);
    }
    return new Shot({}, places);
  }
}

/**
 * What the user knows of a page: he decides on nothing else. What others have changed is news until he is told, opens the page
 * anew, or the former value is back, however often the page was read meanwhile.
 */
export class Known {
  /** What the page shows at all. */
  readonly drawn = new Drawn();
  private known = new Shot();
  /** The page right after the last reading. */
  private shown = new Shot();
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
  read(before: Shot, after: Shot, reason?: Reason): void {
    const own = this.shown.changes(before);
    const changes = before.changes(after);
    for (const key of own) this.touched.add(rowOf(key));
    if (reason === 'again') for (const key of changes) this.restless.add(key);
    this.known = this.isOpening ? after : this.known.with(own, before);
    if (reason === 'answered') this.known = this.known.with(changes, after);
    this.isOpening = false;
    this.shown = after;
  }

  /** What others have changed, of all that the page shows; `ignored` are names that don't matter. */
  news(...ignored: (RegExp | undefined)[]): string[] {
    const isNews = (key: string) => !(isStamp.test(key) && this.touched.has(rowOf(key))) && !this.restless.has(key);
    return this.changes(this.known, this.shown, ignored).filter(isNews);
  }
  /** Where two moments differ in what matters. */
  changes(before: Shot, after: Shot, ignored: (RegExp | undefined)[] = []): string[] {
    const isIgnored = (name: string) => [besides, ...ignored].some((names) => names?.test(name));
    return before.changes(after).filter((key) => {
      const now = after.places.get(key);
      const { called, owner } = now ?? before.places.get(key)!;
      const names = called.split('.');
      const isFile = names.includes('attachments');
      if (isFile && (now || !('id' in owner))) return false; // only that one is gone matters, which the server had
      return this.drawn.has(called) && !names.some(isIgnored);
    });
  }
  /** He is told, and looks at the page again. */
  tell(news: string[]): void {
    this.known = this.known.with(news, this.shown);
    for (const key of news) this.told.add(key);
  }
  /** He was told of one of these before: it may be a clock. */
  mayMove(news: string[]): boolean {
    return news.some((key) => this.told.has(key));
  }
}
const rowOf = (key: string) => key.slice(0, key.lastIndexOf('/'));
