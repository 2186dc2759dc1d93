import { Type, inject } from '@angular/core';
import { DialogService, RunOptions, leaveField } from '../../core/dialog.service';
import { Notice, Refusal } from '../../core/failure';
import { Api } from '../../services/api';
import type { RecordPage } from './record-page';

/** What a button does to the stored record. */
export interface Action<Answer = any> extends Omit<RunOptions, 'overlay'> {
  /** Asks what has to be known; nothing when the user backs out. */
  ask?: () => Promise<Answer | undefined>;
  /** That takes a while, like scanning each part: the record is read before it, too. */
  asksMuch?: boolean;
  /** Why it can't be done. Said only when it still is so after a new reading. */
  blocked?: () => string | false | undefined;
  /** The record is gone from here: the page is left. */
  leaves?: boolean;
  /** It only adds something, like a message: whatever others have changed doesn't matter. */
  adds?: boolean;
  /** It may wait on the phone: where nothing answers, what was read before has to do. */
  waits?: boolean;
  /** Sections and fields that don't matter to it, as colleagues work on them at the same time. */
  besides?: RegExp;
  /** What has to go ahead of it. */
  first?: () => Promise<unknown>;
  /** An earlier try got no answer: whether it was done all the same. */
  isStored?: () => Promise<boolean>;
}
/** What a dialog hands over with what it sends. */
export interface Entered extends RunOptions {
  /** Its inputs that hold what was entered, if anything was: with them it opens again. */
  entered?: object;
  /** What was typed: the user can copy it when the dialog doesn't open any more. */
  typed?: string;
  /** Asked when a try got no answer: whether the server has what was entered. */
  isStored?: () => Promise<boolean>;
}
/** How a dialog over a page sends what was entered in it: as a step of that page. */
export type Send = (call: () => Promise<unknown>, options: Entered) => Promise<boolean>;

/** What was entered in a dialog that had to close. */
interface Kept extends Pick<Entered, 'entered' | 'typed'> {
  isOffered: () => boolean;
}
/** How a step is watched while it is taken. */
interface Watch {
  /** It was barred already when the user tapped. */
  isBarred: boolean;
  /** Others have changed the record. */
  late?: () => void;
}

/** For so long no clock stands still. */
const A_SECOND = 1100;

/** Takes the steps of a page: none hits anything that its user doesn't know. */
export class Decisions {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  /** By their dialogs: what was entered stands there when they open again. */
  private kept = new Map<unknown, Kept>();

  constructor(private page: RecordPage<any, any>) {}

  get holdsEntries(): boolean {
    return this.kept.size > 0;
  }
  /**
   * The cover stays until the record is read again, or the page is left. After the last question it is read: nothing is sent when
   * others have changed what the user was deciding on, and he hears what.
   */
  async act<Answer>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>): Promise<boolean> {
    const watch = this.begin(action);
    return (await this.isEntered(action)) && this.perform(call, action, watch);
  }
  /**
   * `ask` comes before what is entered. As the dialog covers the page, it closes when others have changed the record since it
   * opened; then the user sees that, and finds his entries when he opens it again. It answers what the dialog hands back.
   */
  async actIn<Result>(dialog: Type<unknown>, inputs: object, action: Action, part: unknown): Promise<Result | undefined> {
    const { ask, ...step } = action;
    const watch = this.begin(step);
    if (!(await this.isEntered(step)) || !(await this.dialogCtrl.run(() => this.mustBeKnown(step, watch)))) return undefined;
    if (ask && !(await ask())) return undefined;
    let close = () => {};
    const closing = new Promise<void>((resolve) => (close = resolve));
    let isUnsure = false;
    const send: Send = async (call, { entered, typed, isStored, ...options }) => {
      const sendIt = () =>
        call().catch((e) => {
          isUnsure ||= e.noAnswer;
          throw e;
        });
      let isLate = false;
      const late = () => {
        isLate = true;
        if (entered) this.kept.set(part, { entered, typed, isOffered: () => !step.blocked?.() });
        this.tellKept();
      };
      const isDone = await this.perform(sendIt, { ...step, ...options, isStored: isUnsure ? isStored : undefined }, { ...watch, late });
      if (isLate) close();
      return isDone;
    };
    const entered = this.kept.get(part)?.entered;
    this.kept.delete(part);
    return this.dialogCtrl.open<Result>(dialog, { ...inputs, ...entered, send }, undefined, closing);
  }
  /** What was entered for a step that can't be taken any more is told a last time. */
  tellKept() {
    for (const [part, { typed, isOffered }] of this.kept) {
      if (!this.page.isGone && isOffered()) continue;
      this.kept.delete(part);
      if (typed) this.dialogCtrl.tellLost([typed]);
    }
  }

  private begin({ blocked }: Action<any>): Watch {
    leaveField();
    return { isBarred: !!this.page.screen.drawn.asks(() => blocked?.()) };
  }
  /** The server has all that was typed in forms that save their fields one by one; else the user hears why not. */
  private async isEntered(step: Action<any>): Promise<boolean> {
    const forms = this.page.formsBefore(step).filter((form) => form.changed);
    let areStored = true;
    const wait = async () => {
      areStored = (await Promise.all(forms.map((form) => form.areStored()))).every(Boolean);
    };
    return !forms.length || ((await this.dialogCtrl.run(wait)) && areStored);
  }

  private async perform<Answer>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>, watch: Watch): Promise<boolean> {
    const { ask, asksMuch, adds, first, isStored, leaves, waits, confirm, toast } = action;
    const { dialogCtrl, page } = this;
    const { losses } = dialogCtrl;
    const look = () => this.mustBeKnown(action, watch, losses);
    if ((asksMuch || watch.isBarred) && !(await dialogCtrl.run(look))) return false;
    const answer = await ask?.();
    if (ask && answer === undefined) return false;
    let isSent = false;
    let isHalfDone = false;
    let isUnsure = false;
    const { inView } = page;
    const send = async () => {
      await (adds ? page.readAgain(true) : look()); // what shows from here on follows from the step
      await first?.();
      isSent = true;
      const { writes } = this.api;
      const reply: any = await page
        .crossing(() => call(answer!))
        .catch((e) => {
          isUnsure = e.noAnswer;
          isHalfDone = !isUnsure && this.api.writes > writes + 1; // of several requests the first was taken
          throw e;
        });
      if (reply?.data?.rowCount === 0) throw new Refusal('DIALOG.UNKNOWN_ERROR'); // it has done nothing
    };
    const step = async () => {
      if (inView && !page.inView) throw page.tooLate(-1); // "back" has left the question behind
      if (!(await isStored?.())) await send();
      if (!leaves && !(waits && this.api.isSilent)) await page.refresh('answered').catch((e) => dialogCtrl.handle_error(e));
    };
    const isDone = await dialogCtrl.run(step, { confirm, toast });
    if (isDone && leaves) await page.leave();
    if (isSent && (leaves ? page.inView : !isDone)) {
      const { blocked } = action;
      const reading = page.readQuietly(isHalfDone || (isUnsure && !blocked) ? 'answered' : undefined);
      // Without an answer it was done if it isn't offered any more: then what shows follows from it.
      void reading.then(() => isUnsure && blocked?.() && page.screen.tell(page.newsFor()));
    }
    return isDone;
  }
  /** Reads again, and fails when others have changed what matters: the user is told, and sees it now. */
  private async mustBeKnown(action: Action<any>, { isBarred, late }: Watch, losses = this.dialogCtrl.losses): Promise<void> {
    const { blocked, waits, besides } = action;
    const { dialogCtrl, page } = this;
    if (!waits) await dialogCtrl.settled(); // what is saved in a line is told there
    await page.readAgain(waits);
    if (dialogCtrl.losses > losses) throw page.tooLate(losses);
    let news = page.newsFor(besides);
    if (news.length) {
      if (page.screen.mayMove(news)) await new Promise((resolve) => setTimeout(resolve, A_SECOND));
      await page.readAgain(waits, 'again'); // what differs once more moves by itself
      news = page.newsFor(besides);
    }
    const why = blocked?.();
    if (news.length) {
      this.api.writes++; // the pages behind don't know either
      late?.();
      if (dialogCtrl.losses > losses) throw page.tooLate(losses);
      if (!why || !isBarred) throw new Notice('DIALOG.LOOK_AGAIN', page.tellNews(news));
    }
    if (why) throw new Notice(why);
  }
}
