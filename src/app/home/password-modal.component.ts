/*
 * Lets the user replace his password, checking the new one against the rules while he types and
 * sending both passwords encrypted. check sets the messages when an entry is left, canSave governs
 * the button, and save fetches the public key, seals both passwords and then submits them. A
 * refusal from the server ends up in errorTip1 or as a thrown Refusal; success switches the
 * template to the confirmation, after which even an expired password no longer blocks closing.
 */
import { Component, Input, OnDestroy, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../core/dialog.service';
import { Refusal } from '../core/failure';
import { StatusBarService } from '../core/status-bar.service';
import { UserService } from '../core/user.service';
import { AccountsService } from '../services/records/accounts.service';
import { AdminService } from '../services/records/admin.service';
import { ShowPasswordComponent } from '../shared/display/show-password.component';
import { UI } from '../shared/ui';
import { HomeSettings } from './home-settings';
import { PasswordRule, passwordRules } from './password-rules';

/**
 * Error codes of the server that get a message inside the form; save throws for a code not listed
 * here.
 */
const refusals: Record<string, string> = {
  NEW_PASSWORD_REJECTED: 'EMPLOYEE_P.NEW_PASSWORD_REJECTED',
  OLD_PASSWORD_IDENTICAL: 'EMPLOYEE_P.NEW_PASSWORD_IS_SAME',
  OLD_PASSWORD_NOT_GOOD: 'EMPLOYEE_P.OLD_PASSWORD_NOT_GOOD',
};

/** A new password for the signed-in user, who knows the old one. */
@Component({
  selector: 'app-password-modal',
  imports: [UI, ShowPasswordComponent],
  styles: `
    .orb-page {
      max-width: 460px;
    }
    ion-input {
      margin-top: var(--orb-4);
    }
    ul {
      margin: 0 0 var(--orb-4);
      padding: 0;
      list-style: none;
    }
    li {
      display: flex;
      align-items: center;
      gap: var(--orb-2);
      min-height: 28px;
    }
    li ion-icon {
      flex: none;
      font-size: 20px;
    }
    .done {
      text-align: center;
    }
    .done ion-icon {
      font-size: 72px;
    }
  `,
  template: `
    <app-header heading="EMPLOYEE_P.RESET_PASSWORD" (closing)="dismissModal()" />
    <ion-content>
      @if (reset_pwd_success) {
        <div class="orb-page done">
          <ion-icon name="checkmark-circle-outline" color="success" />
          <p>{{ 'DIALOG.SUBMITTED_SUCCESSFULLY' | translate }} !</p>
          <ion-button expand="block" (click)="dismissModal()">{{ 'OK' | translate }}</ion-button>
        </div>
      } @else {
        <form class="orb-page" (ngSubmit)="save()">
          @for (entry of entries; track entry.name) {
            <ion-input
              fill="outline"
              labelPlacement="stacked"
              [name]="entry.name"
              [autocomplete]="entry.name === 'oldPassword' ? 'current-password' : 'new-password'"
              [label]="entry.label | translate"
              [placeholder]="(entry.placeholder | translate) + '...'"
              [type]="showPasswordsList ? 'text' : 'password'"
              [(ngModel)]="this[entry.name]"
              (ionBlur)="check(entry.name)"
            >
              <app-show-password slot="end" [(shown)]="showPasswordsList" />
            </ion-input>
            @if (entry.name === 'oldPassword' && errorTip1) {
              <p class="orb-text-error" role="alert">{{ errorTip1 | translate }}</p>
            }
            @if (entry.name === 'newPassword' && !pwdEqualCheck) {
              <p class="orb-text-error" role="alert">{{ 'EMPLOYEE_P.PASSWORDS_DO_NOT_MATCH' | translate }}</p>
            }
          }
          <p class="orb-note">{{ 'EMPLOYEE_P.PASSWORD.YOUR_ORGANIZATION_REQUIREMENTS' | translate }}</p>
          <ul>
            @for (rule of rules; track rule) {
              @let met = rule.met(password);
              <li [class.orb-text-error]="!met">
                <ion-icon
                  aria-hidden="false"
                  [name]="met ? 'checkmark-circle-outline' : 'close-circle-outline'"
                  [color]="met ? 'success' : undefined"
                  [attr.aria-label]="met ? '✓' : '✗'"
                />
                <span>
                  @for (label of rule.labels; track label) {
                    {{ $first ? '' : ' / ' }}{{ label | translate: rule.params }}
                  }
                </span>
              </li>
            }
          </ul>
          <ion-button expand="block" type="submit" [disabled]="!canSave()">{{ 'SAVE' | translate }}</ion-button>
        </form>
      }
    </ion-content>
  `,
})
export class PasswordModalComponent implements OnInit, OnDestroy {
  private accounts = inject(AccountsService);
  private admin = inject(AdminService);
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private statusBar = inject(StatusBarService);
  private userService = inject(UserService);
  /** With an expired password the dialog can't be closed before there is a new one. */
  @Input() pwd_change_type: 'normal' | 'resetted' | 'expired' = 'normal';

  /**
   * The names are fields of this class, bound through this[entry.name], and as const lets the
   * compiler check that. Mind the naming: password holds the new password and newPassword its
   * repetition.
   */
  readonly entries = [
    { name: 'oldPassword', label: 'EMPLOYEE_P.OLD_PASSWORD', placeholder: 'EMPLOYEE_P.ENTER_OLD_PASSWORD' },
    { name: 'password', label: 'EMPLOYEE_P.NEW_PASSWORD', placeholder: 'EMPLOYEE_P.DEFINE_NEW_PASSWORD' },
    { name: 'newPassword', label: 'EMPLOYEE_P.ENTER_CONFIRM_PASSWORD', placeholder: 'EMPLOYEE_P.ENTER_CONFIRM_PASSWORD' },
  ] as const;
  readonly rules: PasswordRule[] = passwordRules(inject(HomeSettings).password);
  oldPassword = '';
  password = '';
  newPassword = '';
  showPasswordsList = false;
  /**
   * Starts as true so that no mismatch is reported before anything has been entered.
   */
  pwdEqualCheck = true;
  /**
   * A translation key, or empty for no message. Both check and save write it, and it appears under
   * the old password.
   */
  errorTip1 = '';
  reset_pwd_success = false;

  ngOnInit() {
    this.userService.normalHeader();
  }
  ngOnDestroy() {
    this.statusBar.textColor('white');
  }

  /** Tells what doesn't fit once an entry is left, not while it is typed. */
  check(entry: 'oldPassword' | 'password' | 'newPassword') {
    // Leaving the old password judges nothing; whether it is right only the server can tell, in
    // save.
    if (entry === 'oldPassword') return;
    // An empty repetition counts as equal, so leaving the new password first doesn't raise a
    // mismatch too early.
    this.pwdEqualCheck = !this.newPassword || this.newPassword === this.password;
    if (entry === 'password' && this.password) {
      // Also clears a refusal left by an earlier save, once a different new password has been
      // entered.
      this.errorTip1 = this.password === this.oldPassword ? 'EMPLOYEE_P.NEW_PASSWORD_IS_SAME' : '';
    }
  }
  canSave(): boolean {
    const { oldPassword, password, newPassword } = this;
    // The test for a non-empty password matters on its own: with a minimum length of 0, the length
    // rule alone would accept an empty one.
    return !!password && password === newPassword && password !== oldPassword && this.rules.every(({ met }) => met(password));
  }

  async save() {
    // Repeats the button's condition, so a submit that arrives some other way sends nothing
    // either.
    if (!this.canSave()) return;
    await this.dialogCtrl.run(async () => {
      const { code } = this.userService.user;
      // The key is read anew for each attempt, and its absence makes encryptData throw.
      const public_key = (await this.accounts.read(code)).data['public_key'];
      // Despite the names, these hold RSA ciphertext, not hashes. Both are finished before the
      // request, so a failure in either leaves the password unchanged.
      const passwords = {
        old_password_hashed: await encryptData(this.oldPassword, public_key),
        new_password_hashed: await encryptData(this.newPassword, public_key),
      };
      const { data } = await this.admin.employeesPassword(code, passwords);
      // Without an error the lookup finds nothing and the message is cleared.
      this.errorTip1 = refusals[data.error ?? ''] ?? '';
      // A code missing from refusals would otherwise leave the form standing with neither a
      // message nor a success.
      if (data.error && !this.errorTip1) throw new Refusal('DIALOG.UNKNOWN_ERROR');
      this.reset_pwd_success = !data.error;
    });
  }

  async dismissModal() {
    // Once the new password is accepted, the expired case falls through to the normal dismissal.
    if (this.pwd_change_type === 'expired' && !this.reset_pwd_success) {
      await this.dialogCtrl.stdAlert('ALERT', 'EMPLOYEE_P.PASSWORD_EXPIRED', 'OK');
    } else await this.dialog.dismiss();
  }
}

/** Seals a password for the server alone; nothing is sent when that fails. */
async function encryptData(password: string, key: string): Promise<string> {
  // Loaded on demand, so the library costs nothing until a password is saved.
  const { default: JSEncrypt } = await import('jsencrypt');
  const rsa = new JSEncrypt();
  rsa.setPublicKey(key);
  // The time in whole seconds is sealed along with the password, so the same password gives a
  // different text later. An empty key short-circuits to an empty string, and encrypt returns
  // false when it fails; the next line catches both.
  const sealed = key && rsa.encrypt(JSON.stringify({ password, timestamp: Math.floor(Date.now() / 1000) }));
  if (!sealed) throw new Refusal('EMPLOYEE_P.NEW_PASSWORD_REJECTED');
  return sealed;
}
