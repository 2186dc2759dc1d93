import { inject } from '@angular/core';
import { Router } from '@angular/router';
import type { AlertOptions, ToastButton } from '@ionic/angular';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { AlertController } from '@ionic/angular/alert-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { Covers } from './covers';
import { Taps } from './taps';
import { TranslationService } from './translation.service';

export interface ConflictEntry {
  module: string;
  page: string;
  item_id: string | number;
}

/** What the app says to the user, and asks him. Texts are translation keys; others are shown as they are. */
export abstract class Messages {
  private alerts = inject(AlertController);
  private sheets = inject(ActionSheetController);
  private toasts = inject(ToastController);
  protected covers = inject(Covers);
  protected router = inject(Router);
  readonly taps = inject(Taps);
  protected translate = inject(TranslationService);

  /** A short message at the top of the screen. What lies below it can be tapped all the same. */
  async presentToast(message: string) {
    const options = { duration: 2000, position: 'top', color: 'dark', cssClass: 'orb-passing' } as const;
    const toast = await this.toasts.create({ message: this.text(message), ...options });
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
    return this.show(header, this.text(message), { cancel: button });
  }
  alert(message: string, button = 'DIALOG.CLOSE') {
    return this.stdAlert('ALERT', message, button);
  }
  stdAlertParam(header: string, { message, option }: { message: string; option: object }, button: string) {
    return this.show(header, this.text(message, option), { cancel: button });
  }
  /** Some servers send the entries as an object, or the only one by itself. */
  stdAlertConflicts(header: string, message: string, entries: Record<number, ConflictEntry> | ConflictEntry, button: string) {
    const label = (name: string) => this.text(`MENU.${String(name).toUpperCase()}`);
    const listed: ConflictEntry[] = 'item_id' in Object(entries) ? [entries] : Object.values(entries);
    const lines = listed.map((e) => `${label(e.module)} - ${label(e.page)} - ${e.item_id}`);
    return this.show(header, [this.text(message), ...lines].filter(Boolean).join('\n'), { cancel: button });
  }

  /** What is asked after a click on a row's own button, "Delete" as a rule, names that row. */
  stdConfirm(header: string, message: string, ok: string, cancel: string): Promise<boolean> {
    return this.stdConfirmParam(header, { message }, ok, cancel);
  }
  async stdConfirmParam(
    header: string,
    { message, option }: { message: string; option?: object },
    ok: string,
    cancel: string,
  ): Promise<boolean> {
    const question = [this.taps.rowInQuestion, this.text(message, option)].filter(Boolean).join('\n\n');
    return (await this.choose(header, question, { cancel, ok })) === 'ok';
  }
  confirm(): Promise<boolean> {
    return this.stdConfirm('CONFIRM', 'DIALOG.ARE_YOU_SURE', 'DIALOG.OK', 'DIALOG.CANCEL');
  }
  async stdSelections(header: string, message: string, selection1: string, selection2: string, cancel: string) {
    const role = await this.choose(header, message, { selection1, selection2, cancel });
    return role === 'selection1' || role === 'selection2' ? role : false;
  }
  /** The role of the button tapped. */
  async choose(header: string, message: string, buttons: Record<string, string>): Promise<string | undefined> {
    return (await (await this.show(header, this.text(message), buttons)).onDidDismiss()).role;
  }
  /** Asks for one text: what was entered, or false. */
  async stdPrompt(
    header: string,
    message: string,
    ok: string,
    cancel: string,
    placeholder = '',
    value = '',
    type: 'text' | 'password' = 'text',
  ) {
    const input = { name: 'inputted_text', type, value: value ?? '', placeholder: placeholder && this.text(placeholder) };
    const options = { inputs: [input], backdropDismiss: false }; // what is typed would be lost with a touch beside it
    const alert = await this.show(header, message && this.text(message), { cancel, ok }, options);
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

  protected text(key: string, params?: object): string {
    return key && this.translate.instant(key, params);
  }
  /** Lies above whatever covers the page. */
  protected async show(header: string, message: string, buttons: Record<string, string>, options: AlertOptions = {}) {
    const named = Object.entries(buttons).map(([role, text]) => ({ text: this.text(text), role }));
    const alert = await this.alerts.create({ header: this.text(header), message, buttons: named, ...options });
    const closed = alert.onDidDismiss();
    await this.covers.current?.giveWay(closed);
    await alert.present();
    alert.onWillDismiss().then(() => (this.covers.closing = closed));
    return alert;
  }
}
