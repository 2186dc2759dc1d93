import { Injectable, Type, inject } from '@angular/core';
import { GuardsCheckEnd } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { filter } from 'rxjs';
import { HttpErrorInfo } from './failure';
import { Failures } from './failures';
import { Id } from './id';
import { Unsaved } from './unsaved';

export type { ConflictEntry } from './messages';

export interface RunOptions {
  /** The question asked first. */
  confirm?: string;
  /** What is deleted, as the screen calls it: the question names it. */
  deletes?: string;
  /** What is said after success. */
  toast?: string;
  /** False: the screen stays usable while the call runs. */
  overlay?: boolean;
}

/** Nobody waits longer for the file of a dialog. */
const PATIENCE = 10_000;

/** Some phones leave a field open while a button is tapped: what was typed there counts, and is sent where fields save themselves. */
export function leaveField(): boolean {
  const field = document.querySelector<HTMLElement>(':is(input, textarea, [contenteditable]):focus');
  field?.blur();
  return !!field;
}
const nextTurn = () => new Promise((resolve) => setTimeout(resolve));

/** A dialog is called what its heading says. */
function name(modal: HTMLIonModalElement) {
  const heading = modal.querySelector('h1');
  modal.shadowRoot!.querySelector('[role=dialog]')!.ariaLabel = heading && heading.textContent.trim();
}

/** Buttons run their calls here, and dialogs open; messages, questions and failures come with it. */
@Injectable({ providedIn: 'root' })
export class DialogService extends Failures {
  private modals = inject(ModalController);
  private nav = inject(NavController);
  private unsaved = inject(Unsaved);
  /** Calls under way that cover the page. */
  private readonly covering = new Set<Promise<unknown>>();
  /** Calls under way that leave the screen usable. */
  private readonly beside = new Set<Promise<unknown>>();
  /** Dialogs that are about to appear. */
  private readonly opening = new Set<Type<unknown>>();
  private readonly leaving = this.router.events.pipe(filter((event) => event instanceof GuardsCheckEnd && event.shouldActivate));

  /**
   * Runs what a button does: asks, covers the page, calls, says that it is done. A failure is shown.
   * True only when the call succeeded. A second tap while one runs does nothing.
   */
  async run(call: () => Promise<unknown>, options: RunOptions = {}): Promise<boolean> {
    if (options.overlay !== false) return !this.covering.size && this.runNow(call, options);
    const running = this.runNow(call, options);
    this.beside.add(running);
    const isDone = await running;
    this.beside.delete(running);
    return isDone;
  }
  private async runNow(call: () => Promise<unknown>, options: RunOptions): Promise<boolean> {
    const { deletes, overlay = true, toast = deletes === undefined ? '' : 'DIALOG.DELETED' } = options;
    try {
      if (!(await this.isWanted(options))) return false;
      await (overlay ? this.cover(call) : call());
      if (toast) this.presentToast(toast);
      return true;
    } catch (e: any) {
      await this.handle_error(e);
      return false;
    }
  }
  private async isWanted({ confirm, deletes }: RunOptions): Promise<boolean> {
    if (deletes !== undefined) return this.confirm(deletes);
    return !confirm || this.ask(confirm, { header: 'CONFIRM' });
  }
  /** Waits for what a dialog needs before it opens, like its file on a slow line: meanwhile a tap hits nothing. */
  async load<Needed>(needed: Promise<Needed>): Promise<Needed> {
    const limit = new Promise<never>((_, fail) => setTimeout(() => fail(new HttpErrorInfo('TimeoutError')), PATIENCE));
    const loaded = Promise.race([needed, limit]);
    await this.cover(() => loaded);
    return loaded;
  }
  /** Nothing on the page can be tapped until the call ends. Whoever leaves the page waits no longer. */
  private async cover(call: () => Promise<unknown>): Promise<void> {
    const loading = this.showLoading();
    const covering = (async () => call())(); // also a call that throws at once uncovers the page
    this.covering.add(covering);
    const uncover = async () => {
      await (await loading).dismiss();
      this.covering.delete(covering);
    };
    const leaving = this.leaving.subscribe(uncover);
    try {
      await covering;
    } finally {
      leaving.unsubscribe();
      await uncover();
      this.taps.pause(); // what it has changed is yet to be read
    }
  }
  /**
   * Before the screen goes: waits for what is being saved. A call that covers the page may itself be what leaves it, and both would wait
   * for each other: it is waited for only when the user goes back.
   */
  async settled(): Promise<void> {
    if (leaveField()) await nextTurn(); // what was typed there sets out
    const running = () => [...this.beside, ...(this.isGoingBack ? this.covering : [])];
    if (!running().length) return;
    const loading = await this.showLoading();
    while (running().length) {
      await Promise.allSettled(running());
      await nextTurn(); // the fields of a form follow each other
    }
    await loading.dismiss();
  }

  /**
   * Opens a dialog; what it hands back, or nothing when it is closed without a choice. It goes with the page below it. The dialog
   * closes itself: `dialog = inject(IonModalToken)`, and `this.dialog.dismiss(result)`.
   */
  async open<R>(component: Type<unknown>, inputs: object = {}, cssClass?: string): Promise<R | undefined> {
    if (this.opening.has(component)) return undefined; // a double tap
    this.opening.add(component);
    const modal = await this.create(component, inputs, cssClass);
    const leaving = this.leaving.subscribe(() => modal.dismiss(undefined, 'handler')); // with the page, which has asked
    const closed = modal.onWillDismiss<R>();
    await modal.present();
    this.opening.delete(component);
    const { data } = await closed;
    leaving.unsubscribe();
    this.unsaved.drop(modal);
    return data;
  }
  private async create(component: Type<unknown>, inputs: object, cssClass?: string): Promise<HTMLIonModalElement> {
    const canDismiss = async (result?: unknown, role = 'backdrop') => {
      if (result !== undefined || role !== 'backdrop') return true;
      if (this.unsaved.areIn(modal)) await this.settled(); // what was typed last may be on its way
      return !this.unsaved.areIn(modal) || this.askToLeave();
    };
    const modal = await this.modals.create({ component: component as any, componentProps: inputs as any, cssClass, canDismiss });
    modal.addEventListener('ionModalWillPresent', () => name(modal));
    return modal;
  }
  /** Called while a component is built: the page or modal in which it stands asks before its entries are lost. */
  guard(holdsEntries: () => boolean) {
    this.unsaved.guard(holdsEntries);
  }
  isPageDirty(page: Element): boolean {
    return this.unsaved.areIn(page);
  }
  /** A modal above the page holds entries, which would go with it. */
  get isModalDirty(): boolean {
    return this.unsaved.areInDialog;
  }
  askToLeave(): Promise<boolean> {
    return this.ask('DIALOG.WANT_TO_LEAVE_PAGE', { header: 'CONFIRM' });
  }

  /** The user leaves by the browser's own "back", or the phone's. */
  get isGoingBack(): boolean {
    return this.router.currentNavigation()?.trigger === 'popstate';
  }
  /** Back one page; after a reload there is none: then to the one named. A code is a part of its own: it may hold blanks and slashes. */
  async pop(otherwise: string | Id[] = '/tabs') {
    if (!this.isGoingBack && !(await this.nav.pop())) await this.nav.navigateRoot(otherwise);
  }
}
