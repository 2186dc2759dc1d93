import { Injectable, Injector, Type, inject } from '@angular/core';
import { NavigationEnd } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { Unsaved } from './unsaved';
import { Failures } from './failures';
import { Id } from './id';

export type { ConflictEntry } from './messages';

export interface RunOptions {
  /** The question asked first. */
  confirm?: string;
  /** What is said after success. */
  toast?: string;
  /** False: the screen stays usable while the call runs. */
  overlay?: boolean;
}

const DOUBLE_TAP = 1000;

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
  private entries = inject(Unsaved);
  private injector = inject(Injector);
  private modals = inject(ModalController);
  private nav = inject(NavController);
  /** One for all: modals hold a service of their own, which inherits from this one. */
  private readonly state = {
    /** How many of the calls have ended that leave the screen usable … */
    saves: 0,
    /** … and those under way. */
    beside: new Set<Promise<unknown>>(),
    /** Dialogs on the screen: one that is read first is asked for twice by a double tap. */
    opened: new Map<unknown, number>(),
  };

  /** Rows per page of every paged list. */
  readonly itemsPerPage = 30;

  /**
   * Runs what a button does: asks, covers the page, calls, says that it is done. A failure is shown.
   * True only when the call succeeded. A second tap while one runs does nothing.
   */
  async run(call: () => Promise<unknown>, options: RunOptions = {}): Promise<boolean> {
    const running = this.runNow(call, options);
    if (options.overlay !== false) return running;
    const { beside } = this.state;
    beside.add(running);
    const done = await running;
    beside.delete(running);
    this.state.saves++;
    return done;
  }
  private async runNow(call: () => Promise<unknown>, { confirm, toast, overlay = true }: RunOptions): Promise<boolean> {
    const cover = overlay ? this.covers.begin() : undefined;
    if (overlay && !cover) return false;
    try {
      if (confirm && !(await this.stdConfirm('CONFIRM', confirm, 'OK', 'CANCEL'))) return false;
      cover?.show();
      await call();
      if (toast) this.presentToast(toast);
      return true;
    } catch (e: any) {
      await cover?.end();
      if (!overlay && !e?.catched) this.countLoss();
      await this.handle_error(e);
      return false;
    } finally {
      await cover?.end();
    }
  }
  /** Counts what was saved while the screen stayed usable. */
  get saves(): number {
    return this.state.saves;
  }
  /** Before the screen goes: waits for what is being saved, and when the user goes back also for what covers it. */
  async settled(): Promise<void> {
    while (this.isGoingBack && this.covers.current?.isOver === false) {
      await this.covers.current.over;
      await nextTurn(); // often a second call follows
    }
    await this.allSaved();
  }
  /** Waits for what is being saved while the screen stays usable. */
  async allSaved(): Promise<void> {
    if (leaveField()) await nextTurn(); // what was typed there sets out
    const { beside } = this.state;
    if (!beside.size) return;
    const cover = this.covers.begin();
    cover?.show();
    while (beside.size && (await Promise.all(beside)).every(Boolean)) await nextTurn(); // the fields of a form follow each other
    await cover?.end();
  }

  /**
   * Opens a modal; what it hands back, or nothing when it is closed without a choice. It goes with the page below it, or when
   * `closing` says so.
   */
  async open<R>(component: Type<unknown>, inputs: object = {}, cssClass?: string, closing?: Promise<void>): Promise<R | undefined> {
    const appearing = this.router.currentNavigation()?.id; // the page itself, when it opens the modal at once
    const { opened } = this.state;
    if (Date.now() - (opened.get(component) ?? 0) < DOUBLE_TAP) return undefined;
    opened.set(component, Date.now());
    // What stands in a modal closes that modal, and no other, however late it does so.
    const close = (result?: unknown) => this.taps.hold(modal.dismiss(result));
    const own: DialogService = Object.create(this, { close: { value: close } });
    const injector = Injector.create({ parent: this.injector, providers: [{ provide: DialogService, useValue: own }] });
    const canDismiss = async (result?: unknown, role = 'backdrop') => {
      if (result !== undefined || role !== 'backdrop') return true;
      if (this.entries.areIn(modal)) await this.settled(); // what was typed last may be on its way
      return !this.entries.areIn(modal) || this.askToLeave();
    };
    const making = this.modals.create({ component: component as any, componentProps: inputs as any, cssClass, injector, canDismiss });
    const appears = making.then((modal) => {
      modal.addEventListener('ionModalWillPresent', () => name(modal));
      return modal.present();
    });
    this.taps.hold(appears);
    const modal = await making;
    const leave = () => modal.dismiss(undefined, 'handler'); // with the page, which has asked
    closing?.then(leave);
    const leaving = this.router.events.subscribe((e) => e instanceof NavigationEnd && e.id !== appearing && leave());
    const gone = modal.onDidDismiss();
    const { data } = await modal.onWillDismiss<R>(); // may come before the modal has wholly appeared
    opened.delete(component);
    leaving.unsubscribe();
    this.entries.drop(modal);
    this.covers.closing = gone;
    return data;
  }
  /** Called while a component is built: the page or modal in which it stands asks before its entries are lost. */
  guard(holdsEntries: () => boolean) {
    this.entries.guard(holdsEntries);
  }
  isPageDirty(page: Element): boolean {
    return this.entries.areIn(page);
  }
  get isDialogOpen(): boolean {
    return this.state.opened.size > 0;
  }
  /** A modal above the page holds entries, which would go with it. */
  get isModalDirty(): boolean {
    return this.entries.areInDialog;
  }
  /** About the whole page, whichever row was used last. */
  async askToLeave(): Promise<boolean> {
    return (await this.choose('CONFIRM', 'DIALOG.WANT_TO_LEAVE_PAGE', { cancel: 'CANCEL', ok: 'OK' })) === 'ok';
  }
  /** Closes the modal in which it is called, and hands back its result. One that was opened as a page goes back. */
  async close(_result?: unknown): Promise<void> {
    await this.pop();
  }

  /** The user leaves by the browser's own "back", or the phone's. */
  get isGoingBack(): boolean {
    return this.router.currentNavigation()?.trigger === 'popstate';
  }
  /** Back one page; after a reload there is none: then to the one named. A code is a part of its own: it may hold blanks and slashes. */
  async pop(otherwise: string | Id[] = '/tabs') {
    if (this.isGoingBack) return;
    await this.taps.hold(this.goBack(otherwise));
  }
  private async goBack(otherwise: string | Id[]) {
    if (!(await this.nav.pop())) await this.nav.navigateRoot(otherwise);
  }
}
