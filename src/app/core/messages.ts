import { inject } from '@angular/core';
import { Router } from '@angular/router';
import type { AlertOptions, ToastButton } from '@ionic/angular';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { Taps } from './taps';
import { TranslationService } from './translation.service';

export interface ConflictEntry {
  module: string;
  page: string;
  item_id: string | number;
}

export interface Question {
  header?: string;
  /** What stands in the message's placeholders. */
  params?: object;
  ok?: string;
  cancel?: string;
}

/** What the app says to the user, and asks him. Texts are translation keys; others are shown as they are. */
export abstract class Messages {
  private alerts = inject(AlertController);
  private loadings = inject(LoadingController);
  private sheets = inject(ActionSheetController);
  private toasts = inject(ToastController);
  protected taps = inject(Taps);
  protected router = inject(Router);
  protected translate = inject(TranslationService);

  /** A short message at the top of the screen. What lies below it can be tapped all the same. */
  async presentToast(message: string) {
    const options = { duration: 2000, position: 'top', color: 'dark', cssClass: 'orb-passing' } as const;
    const toast = await this.toasts.create({ message: this.text(message), ...options });
    await toast.present();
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
    if (this.translate.currentLang === 'cn') await this.notice(message, [{ text: this.text('知道了 · OK'), role: 'cancel' }]);
  }
  /** Says what a permission is used for, where the law asks for the user's consent, and waits for it. */
  async askPermission(message: string): Promise<'agreed' | 'refused' | 'not asked'> {
    if (this.translate.currentLang !== 'cn') return 'not asked';
    const toast = await this.notice(message, [
      { text: this.text('取消 · CANCEL'), role: 'cancel' },
      { text: this.text('知道了 · OK'), role: 'agreed' },
    ]);
    return (await toast.onDidDismiss()).role === 'agreed' ? 'agreed' : 'refused';
  }
  private async notice(message: string, buttons: ToastButton[]) {
    const toast = await this.toasts.create({
      header: this.text('使用说明 · INFORMATION'),
      message,
      position: 'top',
      color: 'dark',
      buttons,
    });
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
  /** A message with what stands against it. Some servers send these entries as an object, or a single one by itself. */
  stdAlertConflicts(header: string, message: string, entries: Record<number, ConflictEntry> | ConflictEntry, button: string) {
    const label = (name: string) => this.text(`MENU.${String(name).toUpperCase()}`);
    const listed: ConflictEntry[] = 'item_id' in Object(entries) ? [entries] : Object.values(entries);
    const lines = listed.map((e) => `${label(e.module)} - ${label(e.page)} - ${e.item_id}`);
    return this.show(header, [this.text(message), ...lines].filter(Boolean).join('\n'), { cancel: button });
  }

  /** Asks a question; true for OK. */
  async ask(message: string, { header = 'ALERT', params, ok = 'OK', cancel = 'CANCEL' }: Question = {}): Promise<boolean> {
    return (await this.choose(header, this.text(message, params), { cancel, ok })) === 'ok';
  }
  /** "Are you sure?", below the name of what it is about. */
  confirm(name = ''): Promise<boolean> {
    const question = [name, this.text('DIALOG.ARE_YOU_SURE')].filter(Boolean).join('\n\n');
    return this.ask(question, { header: 'CONFIRM', ok: 'DIALOG.OK', cancel: 'DIALOG.CANCEL' });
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

  /** Covers the screen until it is dismissed. Questions lie above it. */
  async showLoading() {
    const loading = await this.loadings.create({ message: `${this.text('DIALOG.LOADING')}...`, animated: false });
    await loading.present();
    return loading;
  }

  protected text(key: string, params?: object): string {
    return key && this.translate.instant(key, params);
  }
  protected async show(header: string, message: string, buttons: Record<string, string>, options: AlertOptions = {}) {
    this.taps.pause(); // a second tap would ask twice
    const named = Object.entries(buttons).map(([role, text]) => ({ text: this.text(text), role }));
    const alert = await this.alerts.create({ header: this.text(header), message, buttons: named, ...options });
    await alert.present();
    return alert;
  }
}
