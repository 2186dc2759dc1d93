import { Injectable, inject } from '@angular/core';
import { LoginCredentials } from './auth.service';
import { Covers } from './covers';
import { DialogService } from './dialog.service';
import { Unsaved } from './unsaved';
import { HttpErrorInfo, refusalOf, refusals } from './failure';
import { StorageService } from './storage.service';
import { TranslationService } from './translation.service';
import { REFRESH_TOKEN, SAVED_LOGIN, SavedLogin } from './user';
import { UserService } from './user.service';

/**
 * Ends a session that the server knows no more, or that another tab of the browser has ended. Whoever has entered something
 * signs in over it and finds it as he left it; all others go on at the login page.
 */
@Injectable({ providedIn: 'root' })
export class SessionEnd {
  private covers = inject(Covers);
  private dialogCtrl = inject(DialogService);
  private entries = inject(Unsaved);
  private storage = inject(StorageService);
  private translate = inject(TranslationService);
  private userService = inject(UserService);

  constructor() {
    this.dialogCtrl.session.end = (e) => this.end(e);
    this.storage.onChangedElsewhere(REFRESH_TOKEN, (isRemoved) => isRemoved && this.endElsewhere());
  }

  private async endElsewhere() {
    if (this.entries.exist) await this.dialogCtrl.handle_error(new HttpErrorInfo('SignedOut', 401, { elsewhere: true }));
    else await this.userService.logoutLocally({ elsewhere: true });
  }
  private async end({ error }: HttpErrorInfo) {
    const { keys, code, elsewhere } = error ?? {};
    const why = { message: keys?.manufacturer ? 'DIALOG.SESSION_REPLACED' : (refusals[code] ?? 'DIALOG.SESSION_EXPIRED'), option: keys };
    if (!this.entries.exist) await (await this.dialogCtrl.stdAlertParam('DIALOG.ERROR', why, 'DIALOG.CLOSE')).onDidDismiss();
    else if (await this.goOn(this.translate.instant(why.message, keys), elsewhere)) return;
    await this.userService.logoutLocally({ elsewhere });
  }
  /** Whether he has signed in again. What another tab's user has left here isn't shown before. */
  private async goOn(message: string, elsewhere = false): Promise<boolean> {
    const { dialogCtrl, userService } = this;
    const { name, user_email } = userService.user;
    const saved = await this.storage.get<SavedLogin>(SAVED_LOGIN);
    userService.ended.next();
    document.body.classList.toggle('orb-locked', elsewhere);
    for (let why: string | undefined = message; why;) {
      const typed = await dialogCtrl.stdPrompt(name, why, 'LOGIN_P.SIGN_IN', 'DIALOG.CLOSE', 'LOGIN_P.PASSWORD', '', 'password');
      if (typed) why = await this.signIn({ username: saved?.username ?? user_email, password: typed.inputted_text });
      else if (await dialogCtrl.askToLeave()) return false;
    }
    document.body.classList.remove('orb-locked');
    return true;
  }
  /** Why he isn't signed in. The call that has found the session gone may cover the page still. */
  private async signIn(credentials: LoginCredentials): Promise<string | undefined> {
    const cover = this.covers.begin();
    cover?.show();
    try {
      await this.userService.signIn(credentials);
      return undefined;
    } catch (e) {
      return this.translate.instant(refusalOf(e as HttpErrorInfo, true) ?? '') || this.dialogCtrl.reason(e);
    } finally {
      await cover?.end();
    }
  }
}
