import { HttpErrorInfo, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { asText } from '../values';

/** The lines of a record, as a page knows them. */
export interface LineList<Line> {
  /** The field that holds a line's id. */
  key: keyof Line;
  /** Fields that tell which line is which while no id is known. */
  same: readonly (keyof Line)[];
  /** The lines that the page shows … */
  shown(): readonly Line[];
  /** … and those that the server has. */
  read(): Promise<readonly Line[]>;
}

/**
 * Adds lines to a record, none of them twice: one that was sent without an answer may have been stored. Before the same is
 * sent again the record is read, and a new line of it counts as the answer.
 */
export class NewLines<Line extends object> {
  private unanswered: { line: Partial<Line>; before: unknown[] }[] = [];

  constructor(private list: LineList<Line>) {}

  /** Sends a line; the id that the server gave it. */
  async add(line: Partial<Line>, send: () => Promise<any>): Promise<Id> {
    const { key } = this.list;
    const stored = await this.find(line);
    if (stored) return stored[key] as Id;
    const before = this.list.shown().map((shown) => shown[key]);
    try {
      return idOf(await send());
    } catch (e) {
      if ((e as HttpErrorInfo).noAnswer) this.unanswered.push({ line: { ...line }, before });
      throw e;
    }
  }

  /** The line as it is stored, when it was sent before without an answer. */
  async find(line: Partial<Line>): Promise<Line | undefined> {
    const { key } = this.list;
    const earlier = this.unanswered.find((sent) => isSame(sent.line, line, this.list.same));
    if (!earlier) return undefined;
    const lines = await this.list.read();
    this.unanswered.splice(this.unanswered.indexOf(earlier), 1);
    return lines.find((stored) => !earlier.before.includes(stored[key]) && isSame(stored, earlier.line, this.list.same));
  }
}

export const isSame = <Line>(a: Partial<Line>, b: Partial<Line>, fields: readonly (keyof Line)[]): boolean =>
  fields.every((field) => asText(a[field]) === asText(b[field]));

/** The new line's id, if the server tells it. Id 0 or no row: it has stored nothing. */
export function idOf(reply: any): Id {
  const { id, rowCount } = reply?.data ?? reply ?? {};
  if (id === 0 || rowCount === 0) throw new Refusal('DIALOG.NOTHING_SAVED');
  return id;
}

/**
 * Sends rows one after the other; what the server took leaves the list. A row that it refused stays there and doesn't hold up
 * the others unless it `stops` them, the first reason is thrown at the end. Without an answer the rest isn't sent.
 */
export async function sendEach<Row>(list: Row[], rows: readonly Row[], send: (row: Row) => Promise<unknown>, { stops = false } = {}) {
  let refused: unknown;
  for (const row of [...rows]) {
    try {
      await send(row);
      const at = list.indexOf(row);
      if (at >= 0) list.splice(at, 1);
    } catch (e) {
      if (stops || (e as HttpErrorInfo).noAnswer) throw e;
      refused ??= e;
    }
  }
  if (refused) throw refused;
}
