import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { Api } from '../../services/api';
import { pageAbove } from '../page/page-route';
import type { RecordPage } from '../page/record-page';
import { isEmpty, isSame } from '../values';
import { Sent, Unanswered, backedOut, isAnswer } from './unanswered';

/** The lines of a record, as a page knows them. */
export interface LineList<Line> {
  /** The field that holds a line's id. */
  key: keyof Line;
  /** Fields that tell which line is which while no id is known. */
  same: readonly (keyof Line)[];
  /** The lines that the page has read, before anything is sent. */
  shown(): readonly Line[];
  /** Where the page doesn't read them: those that the server has, added `since`, that may be the one `sent`. */
  read?(since: number, sent: Partial<Line>): Promise<readonly Line[]>;
  /** Each is there or not, whoever has added it. Other lines are typed, one after the other: only the last one may still be meant. */
  areMembers?: boolean;
  /** Nobody else enters such lines. Otherwise only the user knows whether one like his is his. */
  isOwn?: boolean;
  /** Something else stands in the form by now: what was sent isn't corrected, but followed by another line. */
  isOther?(sent: Partial<Line>): boolean;
  /** What the address says of a new line: one without an answer stands again only where it says the same, or nothing. */
  given?(): Id[];
  /** Puts such a line into its form, where that takes more than its values. */
  restore?(line: Partial<Line>): Promise<unknown>;
  /** … and it turns out that it is stored: what belongs to it can follow. */
  hasArrived?(stored: Line): void;
  /** The address of the page that shows them, where it isn't this one; with a slash at its end, of the pages below. */
  shownOn?: string;
}

const PATIENCE = 3000;

/**
 * Adds lines to a record, none of them twice: one that was sent without an answer may have been stored. Before anything is sent
 * again the record is read, and a new line of it may be the answer.
 */
export class NewLines<Line extends object> {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private unanswered = inject(Unanswered);
  private page = location.pathname;
  /** Some addresses name their record only in the query, which the page above knows. */
  private above = pageAbove(inject(ActivatedRoute).snapshot);
  private form = Symbol();

  constructor(private list: LineList<Line>) {}

  private nameOf(line: Partial<Line>): string {
    const { areMembers, given, key, same } = this.list;
    const which = areMembers ? same.map((field) => line[field]) : (given?.() ?? []);
    return [this.page, ...(this.above ?? []), [key, ...same, ...which].join()].join('_');
  }
  /** Nobody but the user knows whose a line is. */
  private get asks(): boolean {
    return !this.list.areMembers && !this.list.isOwn;
  }

  /**
   * Sends a line, unless it has arrived before; its id. What is typed after another line may correct that one, or come on top of it:
   * if that has arrived, the user hears it first.
   */
  async add(line: Partial<Line>, call: () => Promise<unknown>): Promise<Id> {
    const stored = await this.find(line);
    if (!stored) return this.send(line, call);
    if (!isSame(stored, line, this.list.same)) throw new Notice('DIALOG.HAS_ARRIVED');
    return stored[this.list.key] as Id;
  }
  async send(line: Partial<Line>, call: () => Promise<unknown>): Promise<Id> {
    const { key, same, shownOn = decodeURIComponent(this.page) } = this.list;
    const before = this.list.shown().map((shown) => shown[key]);
    const sent: Sent<Line> = { line: { ...line }, before, at: Date.now(), shownOn, key, same, form: this.form };
    return idOf(await this.unanswered.send([this.nameOf(line)], sent, call));
  }

  /** What was sent last without an answer, or that very member, as the server has it by now. */
  async find(line: Partial<Line> = {}, patience?: number): Promise<Line | undefined> {
    const { list } = this;
    const name = this.nameOf(line);
    const sent = await this.unanswered.of<Sent<Line>>(name, this.form);
    if (!sent || list.isOther?.(sent.line)) return undefined;
    const read = () => list.read?.(sent.at, sent.line) ?? list.shown();
    const rows = await (patience ? this.api.within(patience, read) : read());
    const alike = rows.filter((row) => isAnswer(row, sent));
    if (!alike.length) return undefined; // it may come still
    if (this.asks && !(await this.isHis())) {
      sent.before.push(...alike.map((row) => row[list.key]));
      return undefined;
    }
    await this.unanswered.forget(name);
    return alike[0];
  }
  /** The same, where nobody waits for long if nothing answers: then nobody knows. */
  findSoon(): Promise<Line | undefined> {
    return this.find({}, PATIENCE).catch(() => undefined);
  }
  private async isHis(): Promise<boolean> {
    const answer = await this.dialogCtrl.stdSelections('CONFIRM', 'DIALOG.IS_IT_YOURS', 'YES', 'NO', 'CANCEL');
    if (!answer) throw backedOut();
    return answer === 'selection1';
  }

  /**
   * What was sent on an earlier visit without an answer stands in its form again, before anything else can be typed, unless the
   * server has it by now. Each visit finds it until it is sent or dropped, or a page has shown it.
   */
  async recall(page: RecordPage<object>): Promise<void> {
    const { dialogCtrl, list, unanswered } = this;
    if (!isEmpty((page.item as Partial<Line>)[list.key])) return; // it shows one that the server has
    const name = this.nameOf({});
    if (list.given?.().length === 0) await unanswered.takeOver(name);
    const sent = await unanswered.of<Sent<Line>>(name, this.form);
    if (!sent) return;
    const restore = async (line: object) => (list.restore ? list.restore(line) : Object.assign(page.item!, line));
    const blank = { ...page.item! };
    await restore(sent.line);
    let stored: Line | undefined;
    if (page.inView) await dialogCtrl.run(async () => (stored = await this.findSoon())); // if nobody knows, it is looked for before it is sent
    if (!stored) {
      if (!page.inView || !(await dialogCtrl.stdConfirm('ALERT', 'DIALOG.STANDS_AGAIN', 'DELETE', 'OK'))) return;
      if (!(await dialogCtrl.confirm())) return;
      await unanswered.forget(name);
    }
    if (stored) list.hasArrived?.(stored);
    await restore(blank);
    await page.reload(true);
    if (stored && !this.asks) await (await dialogCtrl.alert('DIALOG.HAS_ARRIVED')).onDidDismiss();
  }
}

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
