/*
 * Helps a user who has lost his password, in one or two requests. `resetPassword` sends the
 * account, and the answer decides what follows: a form for a code, a button to a page at the
 * server, or a note that mail was sent. With a code, `setNewPassword` sends it along with the new
 * password, and only a confirmation remains. The fields `link`, `displayOtpForm` and
 * `passwordChanged` choose what the template shows. Both requests go through `post`, which marks
 * them as anonymous.
 */
import { HttpClient, HttpContext } from '@angular/common/http';
import { Component, OnDestroy, ViewChild, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from 'ionicons';
import { ANONYMOUS } from '../core/anonymous';
import { BasicService } from '../core/basic.service';
import { DeviceService } from '../core/device.service';
import { DialogService } from '../core/dialog.service';
import { answer } from '../core/failure';
import { IabService } from '../core/iab.service';
import { IONIC } from '../core/ionic';
import { StorageService } from '../core/storage.service';
import { TranslationService } from '../core/translation.service';
import { UrlService } from '../core/url.service';
import { User } from '../core/user';
import { ShowPasswordComponent } from '../shared/display/show-password.component';
import { HeaderComponent } from '../shared/page/header.component';
import * as icons from './icons';

/**
 * How long the submit button stays disabled after a press, which spaces out the requests for a
 * code.
 */
const WAIT_SECONDS = 60;

/** A new password by mail, by a link or by a code sent to the phone. */
@Component({
  selector: 'app-password-lost',
  imports: [IONIC, HeaderComponent, ShowPasswordComponent],
  styles: `
    ion-input {
      margin-bottom: var(--orb-4);
    }
    .orb-page {
      max-width: 460px;
    }
    h2.orb-heading {
      margin: var(--orb-5) 0 var(--orb-4);
    }
    .sent {
      padding: var(--orb-4);
      background: var(--ion-color-success);
      color: var(--ion-color-success-contrast);
    }
    .done {
      text-align: center;
    }
    .done ion-icon {
      font-size: 72px;
    }
  `,
  template: `
    <app-header heading="LOGIN_P.PASSWORD_LOST" />
    <ion-content>
      <div class="orb-page">
        @if (!passwordChanged) {
          <form (ngSubmit)="resetPassword()">
            <ion-input
              #accountInput
              name="account"
              fill="outline"
              labelPlacement="stacked"
              inputmode="email"
              autocomplete="username"
              enterkeyhint="send"
              [label]="('LOGIN_P.EMAIL' | translate) + ' \\\\ ' + ('LOGIN_P.PHONE' | translate)"
              [placeholder]="'REQUIRED' | translate"
              [(ngModel)]="account"
            />
            <ion-button expand="block" type="submit" [disabled]="otpSend">
              {{ 'SUBMIT' | translate }}{{ otpSend ? ' (' + remainingTime + ')' : '' }}
            </ion-button>
          </form>
        }
        @if (link && !displayOtpForm) {
          <ion-button expand="block" color="success" (click)="setPassword()">{{ 'EMPLOYEE_P.DEFINE_NEW_PASSWORD' | translate }}</ion-button>
        }
        @if (link === '' && !displayOtpForm) {
          <p class="orb-card sent" role="status">{{ 'LOGIN_P.CHECKOUT_EMAIL' | translate }}</p>
        }
        @if (displayOtpForm && !passwordChanged) {
          <form #form="ngForm" (ngSubmit)="setNewPassword()">
            <h2 class="orb-heading">{{ 'EMPLOYEE_P.OTP_RECEIVED' | translate }}</h2>
            <ion-input
              name="otp"
              type="tel"
              fill="outline"
              labelPlacement="stacked"
              autocomplete="one-time-code"
              required
              [label]="'EMPLOYEE_P.INPUT_OTP' | translate"
              [placeholder]="'REQUIRED' | translate"
              [(ngModel)]="otp"
            />
            @for (field of passwordFields; track field.name) {
              <ion-input
                fill="outline"
                labelPlacement="stacked"
                autocomplete="new-password"
                required
                [name]="field.name"
                [label]="field.label | translate"
                [type]="showPasswordsList ? 'text' : 'password'"
                [placeholder]="field.name === 'password1' ? ('REQUIRED' | translate) : ''"
                [(ngModel)]="this[field.name]"
              >
                <app-show-password slot="end" [(shown)]="showPasswordsList" />
              </ion-input>
            }
            <ion-button expand="block" type="submit" [disabled]="form.invalid || !newPasswordValid || password1 !== password2">
              {{ 'CONFIRM' | translate }}
            </ion-button>
            @if (!newPasswordValid) {
              <p class="orb-note">{{ 'EMPLOYEE_P.PASSWORD_AT_LEASET_6' | translate }}</p>
            } @else if (password1 !== password2) {
              <p class="orb-text-error">{{ 'EMPLOYEE_P.PASSWORDS_DO_NOT_MATCH' | translate }}</p>
            }
          </form>
        }
        @if (passwordChanged) {
          <div class="done">
            <ion-icon name="checkmark-circle-outline" color="success" />
            <p>{{ 'EMPLOYEE_P.PASSWORD_UPDATED' | translate }}</p>
            <ion-button expand="block" (click)="dismissModal()">{{ 'OK' | translate }}</ion-button>
          </div>
        }
      </div>
    </ion-content>
  `,
})
export default class PasswordLostPage implements OnDestroy {
  private http = inject(HttpClient);
  private basic = inject(BasicService);
  private device = inject(DeviceService);
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private iab = inject(IabService);
  private storage = inject(StorageService);
  private translate = inject(TranslationService);
  private urlService = inject(UrlService);
  @ViewChild('accountInput') private accountInput!: IonInput;

  account = '';
  /** A path to the page that sets the password; '' when the server mailed it. */
  link: string | null = null;
  /**
   * Once true it stays true: a later answer without a code leaves the form open, and the button
   * and note for `link` stay hidden.
   */
  displayOtpForm = false;
  password1 = '';
  password2 = '';
  otp = '';
  otpSend = false;
  remainingTime = 0;
  showPasswordsList = false;
  passwordChanged = false;
  /**
   * `as const` keeps the names as literals, so `this[field.name]` in the template is known to be
   * `password1` or `password2`.
   */
  readonly passwordFields = [
    { name: 'password1', label: 'EMPLOYEE_P.NEW_PASSWORD' },
    { name: 'password2', label: 'EMPLOYEE_P.ENTER_CONFIRM_PASSWORD' },
  ] as const;
  private timer?: ReturnType<typeof setInterval>;

  constructor() {
    addIcons({ ...icons });
  }

  get newPasswordValid(): boolean {
    // Six characters with at least one letter from A to Z and one digit: 'abc123' passes, 'abcdef'
    // and 'ab123' don't. Other characters are allowed. The template compares the two fields
    // separately.
    return this.password1.length >= 6 && /[A-Za-z]/.test(this.password1) && /[0-9]/.test(this.password1);
  }

  async resetPassword() {
    if (!this.account) return void this.accountInput.setFocus();
    // Comes before the request, so a second press can't send another one while the first is
    // running. A failure doesn't release the button early; the full wait applies.
    this.disableButton();
    await this.dialogCtrl.run(async () => {
      // Asked inside the action, so a failure here reaches `run` just like one of the request.
      const { manufacturer, model } = await this.device.getDevice();
      const { data } = await this.post<{ data: { otp_sent: boolean; link: string } }>('password_lost', {
        url: this.urlService.purl,
        user_email: this.account.trim(),
        push_id: await this.getPushId(),
        manufacturer,
        model,
        lg: this.translate.currentLang,
        send_otp: true,
      });
      if (data.otp_sent) this.displayOtpForm = true;
      // Before the first answer it is null, and then neither the button nor the mail note shows;
      // '' brings the note, a path the button.
      this.link = data.link;
    });
  }
  /** The push id names a phone's owner: it goes only with his own account. */
  private async getPushId(): Promise<string> {
    const user = await this.storage.get<Partial<User>>('mobile_user');
    // `String` lets a phone number kept as a number match the typed text. The comparison is exact,
    // so an address in other capitals doesn't count as his own.
    const own = [user?.email, user?.user_email, user?.phone, user?.user_phone].map(String).includes(this.account.trim());
    // Gives '' whenever a link of the chain is missing: another account, no stored user, no copy
    // for his id, or no push id in it.
    return (own && user && this.basic.getCopy(user.id!)?.user?.push_id) || '';
  }
  disableButton() {
    // Ends a countdown that is still running; two timers would lower the same number twice a
    // second. Before the first press `timer` is undefined, which `clearInterval` ignores.
    clearInterval(this.timer);
    this.otpSend = true;
    this.remainingTime = WAIT_SECONDS;
    this.timer = setInterval(() => {
      // Counts down from 60 and returns while the result isn't 0. The sixtieth tick goes from 1 to
      // 0, stops the timer and frees the button.
      if (--this.remainingTime) return;
      clearInterval(this.timer);
      this.otpSend = false;
    }, 1000);
  }
  ngOnDestroy() {
    // Otherwise the timer would go on after the modal is closed, until its minute is over.
    clearInterval(this.timer);
  }

  setPassword() {
    // The language is appended with `&`, so `link` must already contain a query. The template
    // offers this button only for a link that isn't empty.
    this.iab.create(`${this.urlService.purl}${this.link}&lg=${this.translate.currentLang}`);
  }
  async setNewPassword() {
    // Code and passwords are taken at the moment of the press. The code travels under the name
    // `sms_otp`.
    const { otp: sms_otp, password1, password2 } = this;
    // The account is trimmed as in the first request, so that both name the same one.
    const send = () => this.post('password_reset', { key: '', sms_otp, password1, password2, account: this.account.trim() });
    // The result of `run` decides the view: true brings the confirmation, false leaves the form
    // with its input for another try.
    this.passwordChanged = await this.dialogCtrl.run(send, { toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  dismissModal() {
    return this.dialog.dismiss();
  }

  /**
   * `T` is only the caller's claim about the answer; nothing checks it at run time.
   */
  private post<T>(path: string, body: object): Promise<T> {
    // The context is a note for the interceptors inside the app and isn't sent to the server. A
    // new request needs this mark too if it must work before anybody has signed in.
    return answer(this.http.post<T>(`api/v1/${path}`, body, { context: new HttpContext().set(ANONYMOUS, true) }));
  }
}
