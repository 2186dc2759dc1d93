import { Type, inject } from '@angular/core';
import { DialogService, RunOptions } from '../../core/dialog.service';
import { Api } from '../../services/api';
import type { Action, Begun, Decisions } from './decisions';
import type { RecordPage } from './record-page';

/** What a dialog hands over with what it sends. */
export interface Entered extends RunOptions, Pick<Begun, 'reads'> {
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

/** Steps for which much is entered, in a dialog over their page. */
export class StepDialogs {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  /** By their dialogs: what was entered stands there when they open again. */
  private kept = new Map<unknown, Kept>();

  constructor(
    private page: RecordPage<any, any>,
    private decisions: Decisions,
  ) {}

  get holdEntries(): boolean {
    return this.kept.size > 0;
  }
  /**
   * `ask` comes before what is entered. As the dialog covers the page, it closes when its user looks at what others have changed
   * there; he finds his entries when he opens it again. It answers what the dialog hands back.
   */
  async open<Result>(dialog: Type<unknown>, inputs: object, { ask, ...step }: Action, part: unknown): Promise<Result | undefined> {
    const { decisions, dialogCtrl } = this;
    const begun = await decisions.begin(step);
    // Where nothing answers it shows what was read before: what is sent from it is looked at again. A slow line is waited for.
    const look = async (waits: boolean): Promise<unknown> =>
      decisions.look({ ...step, waits }, begun!).catch((e) => (e.noAnswer && !waits ? look(true) : Promise.reject(e)));
    if (!begun || !(await dialogCtrl.run(() => look(this.api.isSilent)))) return undefined;
    if (ask && !(await ask())) return undefined;
    let close = () => {};
    const closing = new Promise<void>((resolve) => (close = resolve));
    let isUnsure = false;
    const send: Send = async (call, { entered, typed, isStored, reads, ...options }) => {
      const sendIt = () =>
        call().catch((e) => {
          isUnsure ||= e.noAnswer;
          throw e;
        });
      let isLate = false;
      const looks = () => {
        isLate = true;
        if (entered) this.kept.set(part, { entered, typed, isOffered: () => !step.blocked?.() });
        this.tell();
      };
      const asked = { ...step, ...options, isStored: isUnsure ? isStored : undefined };
      const isDone = await decisions.take(sendIt, asked, { ...begun, losses: dialogCtrl.losses, told: new Map(), looks, reads });
      if (isLate) close();
      return isDone;
    };
    const entered = this.kept.get(part)?.entered;
    this.kept.delete(part);
    return dialogCtrl.open<Result>(dialog, { ...inputs, ...entered, send }, undefined, closing);
  }
  /** What was entered for a step that can't be taken any more is told a last time. */
  tell() {
    for (const [part, { typed, isOffered }] of this.kept) {
      if (!this.page.isGone && isOffered()) continue;
      this.kept.delete(part);
      if (typed) this.dialogCtrl.tellLost([typed]);
    }
  }
}
