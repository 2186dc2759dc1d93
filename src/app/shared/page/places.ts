import { Row, isRow, textOf } from '../../core/same';
import { apart, keyOf } from '../rows';

/** One value of a record, a row, or a list that differs in two moments. */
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
  /** What it said, and says by now. */
  was: string;
  text: string;
}

type Above = Pick<Place, 'at' | 'called' | 'rows' | 'list'>;

/** Pictures are looked at on their own. */
const isPicture = /^(base64|src|data_URI)$/;
const NOTHING: Row = {};

/** Where two moments of a page differ. What is the same costs next to nothing: a document may have thousands of lines. */
export function changesOf(before: object, after: object): Place[] {
  const changes: Place[] = [];
  const compare = (was: Row, now: Row, above: Above) => {
    const owner = now === NOTHING ? was : now;
    for (const field in { ...was, ...now }) {
      const [a, b] = [was[field], now[field]];
      if (a === b || isPicture.test(field)) continue;
      const here = { ...above, at: above.at + field, called: above.called + field };
      if (isRow(a) || isRow(b)) compare(isRow(a) ? a : NOTHING, isRow(b) ? b : NOTHING, below(here));
      else if (!compareRows(rowsIn(a), rowsIn(b), { ...here, list: (b ?? a) as object })) {
        const texts = { was: textOf(a), text: textOf(b) };
        if (texts.was !== texts.text) changes.push({ ...here, owner, ...texts });
      }
    }
  };
  const compareRows = (former: Rows, rows: Rows, { at, ...above }: Above): boolean => {
    for (const [key, owner] of new Map([...former, ...rows])) {
      const [was, now] = [former.get(key), rows.get(key)];
      const here = { ...above, at: `${at}/${key}`, rows: [...above.rows, owner] };
      if (!was || !now) changes.push({ ...here, owner, was: was ? 'row' : '', text: now ? 'row' : '' });
      compare(was ?? NOTHING, now ?? NOTHING, below(here));
    }
    return former.size + rows.size > 0;
  };
  compare(before as Row, after as Row, { at: '', called: '', rows: [] });
  return changes;
}
const below = (place: Above): Above => ({ ...place, at: `${place.at}/`, called: `${place.called}.` });
type Rows = Map<number, Row>;
const rowsIn = (value: unknown): Rows => new Map(Array.isArray(value) ? apart(value.filter(isRow)).map((row) => [keyOf(row), row]) : []);
