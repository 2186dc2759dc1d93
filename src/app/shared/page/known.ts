import { isKept } from '../../core/same';
import { snapshot } from '../rows';
import { Drawn } from './drawn';
import { Place, changesOf } from './places';

/** The server stamps who has entered something, and when: only what was entered matters. */
const isStamp = /^((\w+_)?(updater|last_update_time|(added|created|result|saved|updated)_(by|by_id|at|time)))$/;

const isFile = ({ called }: Place) => /(^|\.)attachments\b/.test(called);

/**
 * What the user knows of a page: he decides on nothing else. What others have changed is news until he is told, looks at the page
 * anew, or the former value is back, however often the page was read meanwhile.
 */
export class Known {
  /** What the page shows at all. */
  readonly drawn: Drawn;
  /** The page right after the last reading. */
  private shown?: object;
  /** Where something else stands than what he knows. */
  private unheard = new Map<string, Place>();

  constructor(address?: string) {
    this.drawn = new Drawn(address);
  }

  /** A reading has changed the page. `isSeen`: a step of his own has, or he looks at it now; what was news before stays that. */
  read(before: object, after: object, isSeen = false): void {
    const entered = changesOf(this.shown ?? before, before);
    this.tell(entered);
    const own = new Set(entered.map(({ at }) => at));
    for (const place of changesOf(before, after)) {
      const news = this.unheard.get(place.at);
      if (!news && (!this.shown || isSeen)) continue;
      const { was } = news ?? place;
      const isKnown = was === place.text || (own.has(place.at) && (isFile(place) || isKept(place.text, was)));
      if (isKnown) this.unheard.delete(place.at);
      else this.unheard.set(place.at, { ...place, was });
    }
    this.shown = snapshot(after);
  }
  /** What others have changed, of all that the page shows; `ignored` are names that don't matter. */
  news(...ignored: (RegExp | undefined)[]): Place[] {
    return this.mattering([...this.unheard.values()], ...ignored);
  }
  /** Those of some changes that the page shows, and that matter. */
  mattering(changes: Place[], ...ignored: (RegExp | undefined)[]): Place[] {
    const isIgnored = (name: string) => [isStamp, ...ignored].some((names) => names?.test(name));
    return changes.filter((place) => {
      const { called, text } = place;
      return this.drawn.has(called) && !called.split('.').some(isIgnored) && !(isFile(place) && text); // only that one is gone matters
    });
  }
  /** He looks at the page. */
  see(): void {
    this.unheard.clear();
  }
  /** He has entered these rows, though he got no answer. */
  own(rows: object[]): void {
    if (rows.length) this.tell([...this.unheard.values()].filter((place) => place.rows.some((row) => rows.includes(row))));
  }
  /** He knows these. */
  tell(places: Place[]): void {
    for (const { at } of places) this.unheard.delete(at);
  }
}
