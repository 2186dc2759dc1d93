import type { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { asText, isEmpty } from '../values';
import type { Sent, Unanswered } from './unanswered';

/** The lines of a record, as a page knows them. */
export interface LineList<Line> {
  /** The field that holds a line's id. */
  key: keyof Line;
  /** Fields that tell which line is which while no id is known. */
  same: readonly (keyof Line)[];
  /** The lines that the page shows … */
  shown(): readonly Line[];
  /** … and those that the server has; where that is a long list, the ones added `since` that may be the one `sent`. */
  read(since: number, sent: Partial<Line>): Promise<readonly Line[]>;
  /**
   * Where typed lines are kept that got no answer: they outlast the page. A colleague may have entered the same, so another
   * line like one of them counts as the answer only if `isOwn` or the user says so. Without it any does: members are there or not.
   */
  unanswered?: Unanswered;
  /** Where a line tells who has entered it: whether it is the one that was sent. */
  isOwn?(line: Line, sent: Partial<Line>): boolean;
  /** What the address says of a new line: one without an answer stands again only where it says the same, or nothing. */
  given?(): Id[];
  /** Puts such a line into its form, where that takes more than its values. */
  restore?(line: Partial<Line>): Promise<unknown>;
  /** … and it turns out that it is stored: what belongs to it can follow. */
  hasArrived?(stored: Line): void;
  /** The address of the pages that show such a record, where they don't stand above its form. */
  shownOn?: string;
}
/** The form in which what got no answer stands again. */
interface Form {
  item?: object;
  inView: boolean;
  dialogCtrl: DialogService;
  reload(discard: boolean): Promise<void>;
}

/**
 * Adds lines to a record, none of them twice: one that was sent without an answer may have been stored. Before the same is
 * sent again the record is read, and a new line of it may be the answer.
 */
export class NewLines<Line extends object> {
  /** Sent from here without an answer. */
  private unanswered: Sent<Line>[] = [];

  constructor(private list: LineList<Line>) {}

  /**
   * Sends a line; the id that the server gave it. What is typed after another line may correct that one, or come on top of it: if
   * that has arrived, the user hears it first.
   */
  async add(line: Partial<Line>, send: () => Promise<any>): Promise<Id> {
    const { key, same, unanswered } = this.list;
    await this.remember();
    const stored = await this.find(unanswered ? undefined : line);
    if (stored && !isSame(stored, line, same)) throw new Notice('DIALOG.HAS_ARRIVED');
    if (stored) return stored[key] as Id;
    const before = [...this.list.shown().map((shown) => shown[key]), ...this.sentAs(line).flatMap((earlier) => earlier.before)];
    this.unanswered = this.unanswered.filter((earlier) => !isSame(earlier.line, line, same));
    const shownOn = this.list.shownOn ?? unanswered?.shownOn ?? '';
    const sent = { line: { ...line }, before, at: Date.now(), shownOn, key, same };
    try {
      return idOf(await (unanswered ? unanswered.send(this.name, sent, send) : send()));
    } catch (e) {
      if ((e as HttpErrorInfo).noAnswer) this.unanswered.push(sent);
      throw e;
    }
  }

  /** The line as it is stored, when it was sent before without an answer; or whichever was. */
  async find(line?: Partial<Line>): Promise<Line | undefined> {
    for (const sent of line ? this.sentAs(line) : [...this.unanswered]) {
      const stored = await this.lookFor(sent);
      if (stored) return stored;
    }
    return undefined;
  }
  private async lookFor(earlier: Sent<Line>): Promise<Line | undefined> {
    const { list } = this;
    const { at, before, line: sent } = earlier;
    const known = before.map(String);
    const isIt = (one: Line) => !known.includes(String(one[list.key])) && isSame(one, sent, list.same) && list.isOwn?.(one, sent) !== false;
    const alike = (await list.read(at, sent)).filter(isIt);
    if (!alike.length) return undefined; // it may come still
    if (this.asks && !(await list.unanswered!.isHis())) {
      before.push(...alike.map((one) => one[list.key]));
      await list.unanswered!.keep(this.name, earlier);
      return undefined;
    }
    await this.forget(sent);
    return alike[0];
  }
  /** Nobody but the user knows whose a line is. */
  private get asks(): boolean {
    return !!this.list.unanswered && !this.list.isOwn;
  }
  private sentAs(line: Partial<Line>): Sent<Line>[] {
    return this.unanswered.filter((sent) => isSame(sent.line, line, this.list.same));
  }
  /** What was sent last from this form, and got no answer. */
  get last(): Partial<Line> | undefined {
    return this.unanswered.at(-1)?.line;
  }

  /**
   * What was sent on an earlier visit without an answer stands in its form again, before anything else can be typed, unless the
   * server has it by now. Each visit finds it until it is sent or dropped, or a page has shown it.
   */
  async recall(form: Form): Promise<void> {
    const { list } = this;
    const { key, given, unanswered } = list;
    if (!isEmpty((form.item as Partial<Line>)[key])) return; // it shows one that the server has
    const restore = async (line: object) => (list.restore ? list.restore(line) : Object.assign(form.item!, line));
    if (given?.().length === 0) await unanswered?.takeOver(this.name);
    await this.remember();
    const sent = this.last;
    if (!sent) return;
    const { dialogCtrl } = form;
    const blank = { ...form.item! };
    await restore(sent);
    let stored: Line | undefined;
    const look = async () => (stored = await this.findSoon().catch(() => undefined)); // if nobody knows, it is looked for again before it is sent
    if (form.inView) await dialogCtrl.run(look);
    if (!stored) {
      if (!form.inView || !(await dialogCtrl.stdConfirm('ALERT', 'DIALOG.STANDS_AGAIN', 'DELETE', 'OK'))) return;
      if (!(await dialogCtrl.confirm())) return;
      await this.forget(sent);
    }
    if (stored) list.hasArrived?.(stored);
    await restore(blank);
    await form.reload(true);
    if (stored && !this.asks) await (await dialogCtrl.alert('DIALOG.HAS_ARRIVED')).onDidDismiss();
  }
  /** The same as `find`, where nobody waits for long if nothing answers. */
  findSoon(): Promise<Line | undefined> {
    return this.list.unanswered!.soon(() => this.find());
  }
  private async remember() {
    const sent = !this.unanswered.length && (await this.list.unanswered?.of<Sent<Line>>(this.name));
    if (sent) this.unanswered = [sent];
  }
  async forget(line: Partial<Line>): Promise<void> {
    this.unanswered = this.unanswered.filter((sent) => !isSame(sent.line, line, this.list.same));
    await this.list.unanswered?.forget(this.name);
  }
  private get name(): string {
    const { key, same, given, unanswered } = this.list;
    return unanswered!.here([key, ...same, ...(given?.() ?? [])].join());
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
