import { inject } from '@angular/core';
import { DialogService, RunOptions, leaveField } from '../../core/dialog.service';
import { Notice, Refusal } from '../../core/failure';
import { Api } from '../../services/api';
import { MANY } from '../form/naming';
import type { RecordPage } from './record-page';

/** What a button does to the stored record. */
export interface Action<Answer = any> extends Omit<RunOptions, 'overlay'> {
  /** Asks what has to be known; nothing when the user backs out. */
  ask?: () => Promise<Answer | undefined>;
  /** That takes a while, like scanning each part: the record is read before it, too. */
  asksMuch?: boolean;
  /** It isn't possible, or why it isn't: asked at the tap, and again after the last reading. */
  blocked: () => string | boolean | undefined;
  /** The record is gone from here: the page is left. */
  leaves?: boolean;
  /** Whoever takes it stands by what was typed in `formsBefore`: the server has that first. */
  vouches?: boolean;
  /** It may wait on the phone: where nothing answers, what was read before has to do. */
  waits?: boolean;
  /** Sections and fields that don't matter to it, as colleagues work on them at the same time. */
  besides?: RegExp;
  /** What has to go ahead of it. */
  first?: () => Promise<unknown>;
  /** An earlier try got no answer: whether it was done all the same. */
  isStored?: () => Promise<boolean>;
}
/** How a step was begun, and what its user was told since. */
export interface Begun {
  /** It was barred already when he tapped; the page was in view. */
  isBarred: boolean;
  inView: boolean;
  /** How much of his entries had been lost by then: of what is lost since he has heard. */
  losses: number;
  /** How often he was told of a place, and whether he has answered at once. */
  told: Map<string, number>;
  isQuick?: boolean;
  /** The dialog in which he decides, where it reads more than the page below: what has changed there is told, too. */
  reads?: RecordPage<any, any>;
  /** The page has changed, and he looks at it: the dialog over it gives way. */
  looks?: () => void;
}

/** Whoever answers so soon decides on what he has just read. */
const AT_ONCE = 10_000;

/** Takes the steps of a page: none hits anything that its user doesn't know. */
export class Decisions {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  /** Where he was sent to look, as no message could say what stands there, and how often: at his next try he may go on. */
  private lookedAt = new Map<string, number>();

  constructor(private page: RecordPage<any, any>) {}

  async act<Answer>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>): Promise<boolean> {
    const begun = await this.begin(action);
    return !!begun && this.take(call, action, begun);
  }
  /** Nothing when the server doesn't have all that was typed in forms that save their fields one by one: the user hears why not. */
  async begin(action: Action<any>): Promise<Begun | undefined> {
    const { dialogCtrl, page } = this;
    leaveField();
    page.isSeen = false; // he decides on what stands there now, whatever is read behind a question
    const isBarred = !!page.screen.drawn.asks(() => action.blocked());
    const begun = { isBarred, inView: page.inView, losses: dialogCtrl.losses, told: new Map<string, number>() };
    const forms = page.formsBefore(action).filter((form) => form.changed);
    let areStored = true;
    const wait = async () => {
      areStored = (await Promise.all(forms.map((form) => form.areStored()))).every(Boolean);
    };
    return !forms.length || ((await dialogCtrl.run(wait)) && areStored) ? begun : undefined;
  }

  /** Asks, reads and tells, sends, and shows what has become of it: the page is covered until that stands there, or the page is left. */
  async take<Answer>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>, begun: Begun): Promise<boolean> {
    const { ask, asksMuch, confirm, first, isStored, leaves, toast, waits } = action;
    const { dialogCtrl, page } = this;
    if ((asksMuch || begun.isBarred) && !(await dialogCtrl.run(() => this.look(action, begun)))) return false;
    const answer = await ask?.();
    if (ask && answer === undefined) return false;
    let isSent = false;
    const send = async () => {
      while (await this.look(action, begun));
      await first?.();
      isSent = true;
      const reply: any = await page.crossing(() => call(answer!));
      if (reply?.data?.rowCount === 0) throw new Refusal('DIALOG.UNKNOWN_ERROR'); // it has done nothing
    };
    const step = async () => {
      if (!(await isStored?.())) await send();
      this.lookedAt.clear();
      if (!leaves && !(waits && this.api.isSilent)) await page.showStored();
    };
    const isDone = await dialogCtrl.run(step, { confirm, toast });
    if (isDone && leaves) await page.leave();
    else if (isSent && !isDone && page.inView) void page.readQuietly();
    return isDone;
  }

  /**
   * Reads again. Of what others have changed the user hears, and goes on or looks at it first: true when he was told, and has to be
   * told again if it has changed meanwhile. What he has heard of twice moves by itself, or three times if he takes long to answer.
   */
  async look({ besides, blocked, waits = false }: Action<any>, begun: Begun): Promise<boolean> {
    const { isBarred, isQuick, looks, losses, reads, told } = begun;
    const { dialogCtrl, page } = this;
    if (!waits) await dialogCtrl.allSaved(); // what is saved in a line is told there
    const pages = reads ? [page, reads] : [page];
    await this.read(pages, waits, begun);
    const timesTold = (at: string) => told.get(at) ?? 0;
    const news = pages.map((one) => one.newsFor(besides).filter(({ at }) => timesTold(at) < (isQuick ? 2 : 3)));
    const places = news.flat().map(({ at }) => at);
    const why = blocked();
    if (why && (isBarred || !places.length)) throw new Notice(why === true ? 'DIALOG.LOOK_AGAIN' : why);
    if (!places.length) return false;

    const messages = pages.flatMap((one, i) => (news[i].length ? one.tellNews(news[i]) : []));
    const texts = [...new Set(messages.flatMap((one) => one.texts))];
    const enough = texts.length > MANY ? 2 : 1; // what a cut message leaves out is looked at again, unless it moves by itself
    const timesLooked = (at: string) => this.lookedAt.get(at) ?? 0;
    const isTold = messages.every(({ isWhole }) => isWhole) || places.every((at) => timesLooked(at) >= enough);
    for (const at of places) {
      this.lookedAt.set(at, timesLooked(at) + 1);
      told.set(at, timesTold(at) + 1);
    }
    const giveWay = () => {
      if (news[0].length) looks?.();
      page.showNews(news[0]);
    };
    if (isTold && !why) {
      begun.isQuick = (await dialogCtrl.goOn(texts, giveWay)) < AT_ONCE;
      return true;
    }
    giveWay();
    if (dialogCtrl.losses > losses) throw page.tooLate(losses);
    throw new Notice('DIALOG.LOOK_AGAIN', texts);
  }
  private async read(pages: RecordPage<any, any>[], waits: boolean, { inView, losses }: Begun) {
    const { dialogCtrl, page } = this;
    for (const one of pages) await one.readAgain(waits);
    if (dialogCtrl.losses > losses) throw page.tooLate(losses);
    if (inView && !page.inView) throw page.tooLate(-1); // "back" has left the question behind
  }
}
