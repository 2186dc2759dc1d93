import { apart, keyOf } from '../rows';
import { isRow, textOf } from '../values';

/** One value of a record, a row, or a list. */
export interface Place {
  /** Where it stands: "details/3/lines/17/qty", with the keys of the rows; … */
  at: string;
  /** … and what it is called: "details.lines.qty", the same in all of them. */
  called: string;
  /** What says it: a record, a row, or a list. */
  owner: object;
  /** The rows in which it stands, the outermost first, and the list of the last one. */
  rows: readonly object[];
  list?: object;
  text: string;
}
export type Places = Map<string, Place>;

/** Pictures are looked at on their own. */
const isPicture = /^(base64|src|data_URI)$/;

/** All that a record says at this moment. */
export function placesOf(record: object): Places {
  const places: Places = new Map();
  const put = (place: Place) => places.set(place.at, place);
  const add = (owner: object, above: Pick<Place, 'at' | 'called' | 'rows' | 'list'>) => {
    for (const [field, value] of Object.entries(owner)) {
      if (isPicture.test(field)) continue;
      const here = { ...above, at: above.at + field, called: above.called + field };
      const isList = Array.isArray(value) && value.some(isRow);
      if (isRow(value)) add(value, { ...here, at: `${here.at}/`, called: `${here.called}.` });
      else if (!isList) put({ ...here, owner, text: textOf(value) });
      if (!isList) continue;
      for (const row of apart(value.filter(isRow))) {
        const inside = { ...here, at: `${here.at}/${keyOf(row)}`, rows: [...here.rows, row], list: value };
        put({ ...inside, owner: row, text: 'row' });
        add(row, { ...inside, at: `${inside.at}/`, called: `${here.called}.` });
      }
    }
  };
  add(record, { at: '', called: '', rows: [] });
  return places;
}

/** Where two moments of a page differ: as it stands there by now. */
export const changesOf = (before: Places, after: Places): Place[] =>
  [...new Map([...before, ...after]).values()].flatMap((place) => {
    const now = after.get(place.at) ?? { ...place, text: '' };
    return (before.get(place.at)?.text ?? '') === now.text ? [] : now;
  });
/** The same, but for some places, which are as in another moment. */
export function withPlaces(places: Places, changed: Place[], other: Places): Places {
  const result = new Map(places);
  for (const { at } of changed) {
    const place = other.get(at);
    if (place) result.set(at, place);
    else result.delete(at);
  }
  return result;
}
