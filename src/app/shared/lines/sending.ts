import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Notice, Refusal, looksFirst } from '../../core/failure';
import { Id } from '../../core/id';
import { areKept, isSame } from '../../core/same';
import { TranslationService } from '../../core/translation.service';
import { Api } from '../../services/api';
import { Field, Fields, isFixed, tableOf } from '../form/field';
import { FormTexts } from '../form/form-texts';
import { pageAbove } from '../page/page-route';
import type { RecordCopy } from '../page/record-copy';
import type { RecordPage } from '../page/record-page';
import { isEmpty } from '../values';
import { Sent, Unanswered, isNew } from './unanswered';

/** The lines of a record, as a page knows them. */
export interface LineList<Line> {
  /** The field that holds a line's id. */
  key: keyof Line;
  /** Fields that tell which line is which while no id is known. */
  same: readonly (keyof Line)[];
  /** The form in which they are typed: it also tells the user what stands there. */
  fields?: Fields<Line>;
  /** The lines that the page has read, before anything is sent. */
  shown(): readonly Line[];
  /** Where the page doesn't read them: those that the server has, added `since`, that may be the one `sent`. */
  read?(since: number, sent: Partial<Line>): Promise<readonly Line[]>;
  /** Each is there or not, whoever has added it. Other lines are typed, one after the other: only the last one may still be meant. */
  areMembers?: boolean;
  /** Nobody else enters such lines. Otherwise only the user knows whether one like his is his. */
  isOwn?: boolean;
  /** Puts such a line into its form, where that takes more than its values. */
  restore?(line: Partial<Line>): Promise<unknown>;
  /** It turns out that it is stored: what belongs to it can follow, also when another one stands in the form by now. */
  hasArrived?(stored: Line, sent: Partial<Line>): void;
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
  private texts = inject(FormTexts);
  private translate = inject(TranslationService);
  protected unanswered = inject(Unanswered);
  private page = location.pathname;
  /** Some addresses name their record only in the query, which the page above knows. */
  private above = pageAbove(inject(ActivatedRoute).snapshot);
  private form = Symbol();

  constructor(private list: LineList<Line>) {}

  protected nameOf(line: Partial<Line>): string {
    const { areMembers, key, same } = this.list;
    const which = areMembers ? same.map((field) => line[field]) : [];
    return [this.page, ...(this.above ?? []), [key, ...same, ...which].join()].join('_');
  }
  /** Nobody but the user knows whose a line is. */
  private get asks(): boolean {
    return !this.list.areMembers && !this.list.isOwn;
  }
  private fieldsOf(line: Partial<Line>): Field<Line>[] {
    return tableOf(this.list.fields ?? [], line as Line);
  }
  /** What was chosen, like a part, machine or person, says what a line is about; all else may be corrected. */
  private chosenIn(line: Partial<Line>): (keyof Line)[] {
    const chosen = this.fieldsOf(line).flatMap(({ key, id, pick }) => (pick ? [id ?? key] : [])) as (keyof Line)[];
    return this.list.same.filter((field) => chosen.includes(field));
  }

  /**
   * Sends a line, unless it has arrived before; its id. What is typed after another line may correct that one, or come on top of it:
   * if that has arrived, the user hears it first.
   */
  async add(line: Partial<Line>, call: () => Promise<unknown>): Promise<Id> {
    const found = await this.find(line);
    if (!found) return this.send(line, call);
    if (!isSame(found.sent, line, this.list.same)) throw new Notice('DIALOG.HAS_ARRIVED');
    return found.stored[this.list.key] as Id;
  }
  /** The same for a form: it goes on as the stored line, and what was typed in it since is a change of that one. */
  async goOn(form: RecordCopy<Line>): Promise<Line | undefined> {
    const line = { ...form.item! };
    const found = await this.find(line);
    if (!found) return undefined;
    form.read({ ...line, ...found.sent });
    Object.assign(form.item!, line);
    const typed = form.edits();
    form.read({ ...line, ...found.stored });
    Object.assign(form.item!, typed);
    return found.stored;
  }
  async send(line: Partial<Line>, call: () => Promise<unknown>): Promise<Id> {
    const { asks, form } = this;
    const { hasArrived, key, isOwn, same, shownOn = decodeURIComponent(this.page) } = this.list;
    const before = this.list.shown().map((shown) => shown[key]);
    const typed = isOwn ? this.fieldsOf(line).flatMap((field) => (isFixed(field) ? [] : [field.id ?? field.key])) : [];
    const told = { shownOn, key, same: [...same, ...typed], stays: asks || !!hasArrived };
    const sent: Sent<Line> = { line: { ...line }, before, at: Date.now(), ...told, form };
    return idOf(await this.unanswered.send([this.nameOf(line)], sent, call));
  }

  /** What was sent last without an answer, or that very member, as the server has it by now. */
  async find(line: Partial<Line>): Promise<{ stored: Line; sent: Partial<Line> } | undefined> {
    const name = this.nameOf(line);
    const sent = await this.unanswered.of<Sent<Line>>(name, this.form);
    const isOther = !!sent && !isSame(sent.line, line, this.chosenIn(line)); // that one isn't corrected, but followed by another
    if (!sent || (isOther && !this.list.hasArrived)) return undefined;
    const rows = await this.read(sent).catch(async (e: HttpErrorInfo) => {
      if (e.noAnswer) throw e;
      if (!(await this.unanswered.isWanted([name]))) throw looksFirst(); // he may not read them here: only he can look elsewhere
      return [];
    });
    const stored = await this.settle(name, sent, rows);
    if (stored && isOther) throw new Notice('DIALOG.HAS_ARRIVED');
    return stored && { stored, sent: sent.line };
  }
  /** The same before anything is sent. Nobody waits for long: if nothing answers, nobody knows. What a page has shown may be gone by now. */
  async isStored(): Promise<boolean> {
    const name = this.nameOf({});
    const sent = await this.unanswered.of<Sent<Line>>(name, this.form);
    if (!sent) return false;
    const { list } = this;
    const own = { ...sent.line, [list.key]: sent.shown } as Line;
    const known = () => list.shown().find((row) => isSame(row, own, [list.key])) ?? own;
    const rows = async () => (sent.shown ? [known()] : this.api.within(PATIENCE, () => this.read(sent)));
    return !!(await rows()
      .then((rows) => this.settle(name, sent, rows))
      .catch(() => undefined));
  }
  private async read({ at, line }: Sent<Line>): Promise<readonly Line[]> {
    return this.list.read?.(at, line) ?? this.list.shown();
  }
  /** Only one that nobody else can have entered, and that says the same, is taken for it without a question. */
  private async settle(name: string, sent: Sent<Line>, rows: readonly Line[]): Promise<Line | undefined> {
    const { asks, list } = this;
    const added = rows.filter((row) => isNew(row, sent));
    const own = added.find((row) => !asks && areKept(row, sent.line, sent.same));
    const chosen = list.read ? [] : this.chosenIn(sent.line); // what the page doesn't list may be older, and of anybody
    const alike = added.filter((row) => areKept(row, sent.line, chosen.length ? chosen : list.same));
    const stored = own ?? (await this.choose(alike, sent));
    if (!stored) return undefined; // it may come still
    await this.unanswered.forget(name);
    list.hasArrived?.(stored, sent.line);
    return stored;
  }
  /** He isn't asked again about those that are none of his. */
  private async choose(rows: Line[], { before }: Sent<Line>): Promise<Line | undefined> {
    for (const row of rows) {
      const fields = this.fieldsOf(row);
      const told = fields.map(({ key }) => key);
      const question = [this.translate.instant('DIALOG.IS_IT_YOURS'), ...this.texts.of(fields, row, told)].join('\n\n');
      const answer = await this.dialogCtrl.stdSelections('CONFIRM', question, 'YES', 'NO', 'CANCEL');
      if (!answer) throw looksFirst();
      if (answer === 'selection1') return row;
      before.push(row[this.list.key]);
    }
    return undefined;
  }

  /**
   * What was sent on an earlier visit without an answer stands in its form again, before anything else can be typed, unless the
   * server has it by now. Each visit finds it until it is sent or dropped, or a page has shown it.
   */
  async recall(page: RecordPage<object>): Promise<void> {
    const { dialogCtrl, list, unanswered } = this;
    if (!isEmpty((page.item as Partial<Line>)[list.key])) return; // it shows one that the server has
    const name = this.nameOf({});
    const sent = await unanswered.of<Sent<Line>>(name, this.form);
    if (!sent) return;
    const restore = async (line: object) => (list.restore ? list.restore(line) : Object.assign(page.item!, line));
    const blank = { ...page.item! };
    await restore(sent.line);
    let isStored = false;
    if (page.inView) await dialogCtrl.run(async () => (isStored = await this.isStored())); // if nobody knows, it is looked for before it is sent
    if (!isStored) {
      if (!page.inView || !(await dialogCtrl.stdConfirm('ALERT', 'DIALOG.STANDS_AGAIN', 'DELETE', 'OK'))) return;
      if (!(await dialogCtrl.confirm())) return;
      await unanswered.forget(name);
    }
    await restore(blank);
    await page.reload(true);
    if (isStored && !this.asks) await (await dialogCtrl.alert('DIALOG.HAS_ARRIVED')).onDidDismiss();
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
