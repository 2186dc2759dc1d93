import { Injectable, inject } from '@angular/core';
import { LoginCredentials } from './auth.service';
import { DialogService } from './dialog.service';
import { HttpErrorInfo, refusalOf, refusals } from './failure';
import { StorageService } from './storage.service';
import { TranslationService } from './translation.service';
import { Unsaved } from './unsaved';
import { SAVED_LOGIN, SavedLogin } from './user';
import { UserService } from './user.service';

/**
 * Ends a session that the server knows no more. Whoever has entered something signs in over it and finds it as he left it; all
 * others go on at the login page.
 */
@Injectable({ providedIn: 'root' })
export class SessionEnd {
  private dialogCtrl = inject(DialogService);
  private storage = inject(StorageService);
  private translate = inject(TranslationService);
  private unsaved = inject(Unsaved);
  private userService = inject(UserService);

  constructor() {
    this.dialogCtrl.session.end = (e) => this.end(e);
    // Whoever signs out in one tab has left them all.
    this.userService.tabs.addEventListener('message', () => {
      if (this.unsaved.exist) this.dialogCtrl.handle_error(new HttpErrorInfo('SignedOut', 401));
      else this.userService.logoutLocally();
    });
  }

  private async end({ error }: HttpErrorInfo) {
    this.userService.ended.next(); // the phone may lie anywhere: no more messages
    const { keys, code } = error ?? {};
    const why = { message: keys?.manufacturer ? 'DIALOG.SESSION_REPLACED' : (refusals[code] ?? 'DIALOG.SESSION_EXPIRED'), option: keys };
    if (!this.unsaved.exist) await (await this.dialogCtrl.stdAlertParam('DIALOG.ERROR', why, 'DIALOG.CLOSE')).onDidDismiss();
    else if (await this.goOn(this.translate.instant(why.message, keys))) return;
    await this.userService.logoutLocally();
  }
  /** Whether he has signed in again. */
  private async goOn(message: string): Promise<boolean> {
    const { dialogCtrl, userService } = this;
    const { name, user_email } = userService.user;
    const saved = (await userService.isReplaced()) ? undefined : await this.storage.get<SavedLogin>(SAVED_LOGIN);
    for (let why: string | undefined = message; why;) {
      const typed = await dialogCtrl.stdPrompt(name, why, 'LOGIN_P.SIGN_IN', 'DIALOG.CLOSE', 'LOGIN_P.PASSWORD', '', 'password');
      if (typed) why = await this.signIn({ username: saved?.username ?? user_email, password: typed.inputted_text });
      else if (await dialogCtrl.askToLeave()) return false;
    }
    return true;
  }
  /** Why he isn't signed in. */
  private async signIn(credentials: LoginCredentials): Promise<string | undefined> {
    const loading = await this.dialogCtrl.showLoading();
    try {
      await this.userService.signIn(credentials);
      return undefined;
    } catch (e) {
      return this.translate.instant(refusalOf(e as HttpErrorInfo, true) ?? '') || this.dialogCtrl.reason(e);
    } finally {
      await loading.dismiss();
    }
  }
}
