import { DestroyRef, ElementRef, Injectable, Injector, Type, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import type { AlertButton, ToastButton } from '@ionic/angular';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { HttpErrorInfo, Notice, Refusal } from './failure';
import { Id } from './id';
import { TAP_PAUSE } from './tap-pause';
import { TranslationService } from './translation.service';

export interface RunOptions {
  /** The question asked first. */
  confirm?: string;
  /** What is said after success. */
  toast?: string;
  /** False: the screen stays usable while the call runs. */
  overlay?: boolean;
}

export interface ConflictEntry {
  module: string;
  page: string;
  item_id: string | number;
}

const messages: Record<number, string> = {
  400: 'DIALOG.BAD_REQUEST',
  401: 'DIALOG.SESSION_EXPIRED',
  403: 'DIALOG.FORBIDDEN',
  404: 'DIALOG.NOT_FOUND',
  500: 'DIALOG.INTERNAL_ERROR',
  501: 'DIALOG.METHOD_NOT_ALLOWED',
  507: 'DIALOG.INSUFFICIENT_STORAGE',
};
const conflictIntros: Record<string, string> = {
  archive: 'WO_P.DIALOG.WORK_ORDER_CANNOT_BE_ARCHIVED',
  valid_issue: 'ISSUE_P.QUANTITY_IS_NOT_ENOUGH',
};

const DOUBLE_TAP = 1000;

/**
 * Takes all taps for a moment, and until what was tapped for is there: the second half of a double tap, or the next tap of a
 * fast finger, would hit whatever lies there by then.
 */
export function shield(there?: Promise<unknown>) {
  const cover = Object.assign(document.createElement('div'), { className: 'orb-shield' });
  document.body.append(cover);
  const remove = () => cover.remove();
  setTimeout(() => Promise.resolve(there).then(remove, remove), TAP_PAUSE);
}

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

/** Everything the app says to the user. Texts are translation keys; others are shown as they are. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private alerts = inject(AlertController);
  private sheets = inject(ActionSheetController);
  private loadings = inject(LoadingController);
  private modals = inject(ModalController);
  private toasts = inject(ToastController);
  private nav = inject(NavController);
  private router = inject(Router);
  private translate = inject(TranslationService);
  private injector = inject(Injector);
  /** One for all: modals hold a service of their own, which inherits from this one. */
  private readonly state = {
    busy: false,
    /** Takes the cover from the screen while the call under it asks something; what it answers puts it back. */
    uncover: undefined as (() => Promise<() => void>) | undefined,
    sessionEnds: false,
    /** How often the user has heard that something he had entered isn't stored. */
    losses: 0,
    /** Ends when the modal or message closed last has left the screen. */
    closing: undefined as Promise<unknown> | undefined,
    /** Dialogs on the screen: a double tap asks for the same one twice. */
    opened: new Map<unknown, number>(),
    /** How many of the calls have ended that leave the screen usable … */
    saves: 0,
    /** … and those under way. */
    unseen: new Set<Promise<unknown>>(),
    /** The call for which the screen is covered. */
    covered: undefined as Promise<unknown> | undefined,
    /** Of each open modal: whether it holds entries. */
    entries: new Set<() => boolean>(),
    /** The same of whatever stands on a page, by its place. */
    onPages: new Map<() => boolean, Element>(),
    /** Signs the user out. */
    leaveSession: async () => {},
  };

  /** Rows per page of every paged list. */
  readonly itemsPerPage = 30;

  /**
   * Runs what a button does: asks, covers the screen, calls, says that it is done. A failure is shown.
   * True only when the call succeeded. A second tap while one runs does nothing.
   */
  async run(call: () => Promise<unknown>, options: RunOptions = {}): Promise<boolean> {
    const running = this.runNow(call, options);
    if (options.overlay !== false) return running;
    const { unseen } = this.state;
    unseen.add(running);
    const done = await running;
    unseen.delete(running);
    this.state.saves++;
    return done;
  }
  /** Counts what was saved while the screen stayed usable. */
  get saves(): number {
    return this.state.saves;
  }
  /** Waits for what is being saved while the screen stays usable, and when the user goes back also for what covers it. */
  async settled(): Promise<void> {
    if (leaveField()) await nextTurn(); // what was typed there sets out
    let covered: Promise<unknown> | undefined;
    while (this.isGoingBack && covered !== this.state.covered) {
      covered = this.state.covered;
      await covered;
      await nextTurn(); // often a second call follows
    }
    const { unseen } = this.state;
    if (!unseen.size) return;
    const cover = await this.showLoading();
    await Promise.all(unseen);
    await cover.dismiss();
  }
  private async runNow(call: () => Promise<unknown>, { confirm, toast, overlay = true }: RunOptions): Promise<boolean> {
    const { state } = this;
    if (overlay && state.busy) return false;
    state.busy ||= overlay;
    let cover: Promise<HTMLIonLoadingElement> | undefined;
    let end = () => {};
    let isOver = false; // others ask, too, while it runs
    const uncover = async () => {
      const shown = await cover;
      cover = undefined;
      await shown?.dismiss();
    };
    try {
      if (confirm && !(await this.stdConfirm('CONFIRM', confirm, 'OK', 'CANCEL'))) return false;
      const hide = () => void (isOver || (cover = this.showLoading()));
      if (overlay) {
        hide();
        state.uncover = () => uncover().then(() => hide);
      }
      if (overlay) state.covered = new Promise<void>((resolve) => (end = resolve));
      await call();
      if (toast) this.presentToast(toast);
      return true;
    } catch (e: any) {
      await uncover();
      if (!overlay && !e?.catched) state.losses++;
      await this.handle_error(e);
      return false;
    } finally {
      isOver = true;
      if (overlay) Object.assign(state, { busy: false, uncover: undefined });
      await uncover();
      end();
    }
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
    const guards = new Set<() => boolean>();
    const isDirty = () => [...guards].some((holdsEntries) => holdsEntries());
    const guard: DialogService['guard'] = (holdsEntries) => {
      guards.add(holdsEntries);
      inject(DestroyRef).onDestroy(() => guards.delete(holdsEntries));
    };
    const own: DialogService = Object.create(this, {
      close: { value: (result?: unknown) => modal.dismiss(result) },
      guard: { value: guard },
    });
    const injector = Injector.create({ parent: this.injector, providers: [{ provide: DialogService, useValue: own }] });
    const canDismiss = async (result?: unknown, role = 'backdrop') => {
      if (result !== undefined || role !== 'backdrop') return true;
      if (isDirty()) await this.settled(); // what was typed last may be on its way
      return !isDirty() || this.askToLeave();
    };
    const making = this.modals.create({ component: component as any, componentProps: inputs as any, cssClass, injector, canDismiss });
    shield(making);
    const modal = await making;
    const leave = () => modal.dismiss(undefined, 'handler'); // with the page, which has asked
    closing?.then(leave);
    const leaving = this.router.events.subscribe((e) => e instanceof NavigationEnd && e.id !== appearing && leave());
    this.state.entries.add(isDirty);
    modal.addEventListener('ionModalWillPresent', () => name(modal));
    const gone = modal.onDidDismiss();
    const closed = modal.onWillDismiss<R>(); // may come before the modal has wholly appeared
    const appears = modal.present();
    shield(appears);
    await appears;
    const { data } = await closed;
    opened.delete(component);
    shield();
    leaving.unsubscribe();
    this.state.entries.delete(isDirty);
    this.state.closing = gone;
    return data;
  }
  /** Called while a component is built: the page or modal in which it stands asks before its entries are lost. */
  guard(holdsEntries: () => boolean) {
    const { onPages } = this.state;
    onPages.set(holdsEntries, inject(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => onPages.delete(holdsEntries));
  }
  isPageDirty(page: Element): boolean {
    return [...this.state.onPages].some(([holdsEntries, place]) => page.contains(place) && holdsEntries());
  }
  /** A modal above the page holds entries, which would go with it. */
  get isModalDirty(): boolean {
    return [...this.state.entries].some((isDirty) => isDirty());
  }
  askToLeave(): Promise<boolean> {
    return this.stdConfirm('CONFIRM', 'DIALOG.WANT_TO_LEAVE_PAGE', 'OK', 'CANCEL');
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
    if (!(await this.nav.pop())) await this.nav.navigateRoot(otherwise);
  }

  /** Shows a failure, once. */
  async handle_error(e: any): Promise<void> {
    if (e?.catched) return;
    if (e instanceof HttpErrorInfo) e.catched = true;
    if (e instanceof Notice) return void (await this.show('ALERT', [this.text(e.message), ...e.details].join('\n\n')));
    if (e instanceof Refusal) return void (await this.stdAlert('DIALOG.ERROR', e.message, 'DIALOG.CLOSE'));
    if (!(e instanceof HttpErrorInfo)) console.error(e);
    if (e?.noAnswer) return void this.presentToast(e.name === 'TimeoutError' ? 'DIALOG.TIMEOUT' : 'DIALOG.NO_NETWORK');

    const { status, error: body } = e ?? {};
    if (status === 401) return this.endSession(body?.keys);
    if (status === 409) {
      const intro = conflictIntros[body?.data?.type] ?? '';
      return void (await this.stdAlertConflicts('DIALOG.CONFLICT', intro, body?.data?.items ?? [], 'DIALOG.CLOSE'));
    }
    const more = status === 501 && body?.error?.more;
    if (more) return void (await this.show('DIALOG.METHOD_NOT_ALLOWED', String(more)));
    await this.show('DIALOG.ERROR', this.reason(e));
  }
  /** Why something failed, in a sentence. */
  reason(e: any): string {
    if (e instanceof Refusal) return this.text(e.message);
    if (e?.status === 412 && e.error?.message) return String(e.error.message);
    return this.text(e?.status === 409 ? 'DIALOG.CONFLICT' : (messages[e?.status] ?? 'DIALOG.UNKNOWN_ERROR'));
  }

  /** However many calls find the session gone, it ends once. */
  private async endSession(keys?: { manufacturer?: string }) {
    const { state } = this;
    if (state.sessionEnds) return;
    state.sessionEnds = true;
    const alert = keys?.manufacturer
      ? await this.stdAlertParam('DIALOG.ERROR', { message: 'DIALOG.SESSION_REPLACED', option: keys }, 'DIALOG.CLOSE')
      : await this.stdAlert('DIALOG.ERROR', messages[401], 'DIALOG.CLOSE');
    await alert.onDidDismiss();
    await state.leaveSession();
    state.sessionEnds = false;
  }
  /** Whoever holds the session tells how it is left. */
  set leaveSession(leave: () => Promise<void>) {
    this.state.leaveSession = leave;
  }

  /** A short message at the top of the screen. */
  async presentToast(message: string) {
    const toast = await this.toasts.create({ message: this.text(message), duration: 2000, position: 'top', color: 'dark' });
    await toast.present();
  }
  error(message: string) {
    return this.presentToast(message);
  }
  saved() {
    return this.presentToast('DIALOG.SUCCESSFULLY_SAVED');
  }
  updated() {
    return this.presentToast('DIALOG.SUCCESSFULLY_UPDATED');
  }
  deleted() {
    return this.presentToast('DIALOG.DELETED');
  }
  fieldEmpty() {
    return this.presentToast('DIALOG.MANDATORY_FIELD_EMPTY');
  }
  async newVersionAvailable() {
    const toast = await this.toasts.create({
      message: this.text('CONGRATULATIONS_NEW_VERSION'),
      duration: 10_000,
      position: 'top',
      color: 'dark',
      buttons: [{ text: this.text('CHANGELOG'), handler: () => void this.router.navigate(['/home/change-logs']) }],
    });
    await toast.present();
  }
  /** Says, where the law asks for it, what a permission is used for. */
  async toastPermission(message: string) {
    if (this.translate.currentLang === 'cn') await this.notice(message, [{ text: '知道了', role: 'cancel' }]);
  }
  /** The same, and waits for the answer. */
  async askPermission(message: string): Promise<'agreed' | 'refused' | 'not asked'> {
    if (this.translate.currentLang !== 'cn') return 'not asked';
    const toast = await this.notice(message, [
      { text: '取消', role: 'cancel' },
      { text: '知道了', role: 'agreed' },
    ]);
    return (await toast.onDidDismiss()).role === 'agreed' ? 'agreed' : 'refused';
  }
  private async notice(message: string, buttons: ToastButton[]) {
    const toast = await this.toasts.create({ header: '使用说明', message, position: 'top', color: 'dark', buttons });
    await toast.present();
    return toast;
  }

  stdAlert(header: string, message: string, button: string) {
    return this.show(header, this.text(message), [{ text: this.text(button), role: 'cancel' }]);
  }
  alert(message: string, button = 'DIALOG.CLOSE') {
    return this.stdAlert('ALERT', message, button);
  }
  /** Somebody came first: what the user had entered can't be saved any more. He can read it here, and copy it. */
  tellLost(entered: string[], why = 'DIALOG.LOCKED_MEANWHILE') {
    this.state.losses++;
    return this.show('ALERT', [this.text(why), ...entered].join('\n\n'));
  }
  get losses(): number {
    return this.state.losses;
  }
  stdAlertParam(header: string, { message, option }: { message: string; option: object }, button: string) {
    return this.show(header, this.text(message, option), [{ text: this.text(button), role: 'cancel' }]);
  }
  stdAlertConflicts(header: string, message: string, entries: ConflictEntry[], button: string) {
    const label = (name: string) => this.text(`MENU.${String(name).toUpperCase()}`);
    const lines = entries.map((e) => `${label(e.module)} - ${label(e.page)} - ${e.item_id}`);
    return this.show(header, [this.text(message), ...lines].filter(Boolean).join('\n'), [{ text: this.text(button), role: 'cancel' }]);
  }

  stdConfirm(header: string, message: string, ok: string, cancel: string): Promise<boolean> {
    return this.stdConfirmParam(header, { message }, ok, cancel);
  }
  async stdConfirmParam(
    header: string,
    { message, option }: { message: string; option?: object },
    ok: string,
    cancel: string,
  ): Promise<boolean> {
    return (await this.choose(header, this.text(message, option), { cancel, ok })) === 'ok';
  }
  confirm(): Promise<boolean> {
    return this.stdConfirm('CONFIRM', 'DIALOG.ARE_YOU_SURE', 'DIALOG.OK', 'DIALOG.CANCEL');
  }
  async stdSelections(header: string, message: string, selection1: string, selection2: string, cancel: string) {
    const role = await this.choose(header, message, { selection1, selection2, cancel });
    return role === 'selection1' || role === 'selection2' ? role : false;
  }

  /** Asks for one text: what was entered, or false. */
  async stdPrompt(header: string, message: string, ok: string, cancel: string, placeholder = '', value = '') {
    shield();
    const alert = await this.alerts.create({
      header: this.text(header),
      message: message && this.text(message),
      backdropDismiss: false, // what is typed would be lost with a touch beside it
      inputs: [{ name: 'inputted_text', value: value ?? '', placeholder: placeholder && this.text(placeholder) }],
      buttons: [
        { text: this.text(cancel), role: 'cancel' },
        { text: this.text(ok), role: 'ok' },
      ],
    });
    await alert.present();
    const { role, data } = await alert.onDidDismiss<{ values: { inputted_text: string } }>();
    return role === 'ok' && data ? data.values : false;
  }

  /** "camera", "album" or "cancel". */
  async openActionSheet(header = 'ASSET_P.UPLOAD_PICTURE'): Promise<string | undefined> {
    const sheet = await this.sheets.create({
      header: this.text(header),
      buttons: [
        { text: this.text('DIALOG.TAKE_PICTURE'), role: 'camera' },
        { text: this.text('DIALOG.OPEN_ALBUM'), role: 'album' },
        { text: this.text('DIALOG.CANCEL'), role: 'cancel' },
      ],
    });
    await sheet.present();
    return (await sheet.onDidDismiss()).role;
  }

  async showLoading(): Promise<HTMLIonLoadingElement> {
    await this.state.closing; // two overlays that leave together would leave the page hidden from screen readers
    const cover = await this.loadings.create({ message: `${this.text('DIALOG.LOADING')}...`, animated: false });
    await cover.present();
    return cover;
  }

  private text(key: string, params?: object): string {
    return key && this.translate.instant(key, params);
  }
  private async show(header: string, message: string, buttons?: AlertButton[]) {
    buttons ??= [{ text: this.text('DIALOG.CLOSE'), role: 'cancel' }];
    shield();
    const alert = await this.alerts.create({ header: this.text(header), message, buttons });
    await alert.present();
    alert.onWillDismiss().then(() => (this.state.closing = alert.onDidDismiss()));
    return alert;
  }
  /** The role of the button tapped. */
  async choose(header: string, message: string, buttons: Record<string, string>): Promise<string | undefined> {
    const cover = await this.state.uncover?.();
    const alert = await this.show(
      header,
      this.text(message),
      Object.entries(buttons).map(([role, text]) => ({ text: this.text(text), role })),
    );
    const { role } = await alert.onDidDismiss();
    cover?.();
    return role;
  }
}
