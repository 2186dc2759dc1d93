/*
 * Shows a small form for login and password and closes its modal with what was typed. Nothing is
 * checked or sent here; the entries go back to whoever opened the modal, such as the signing step
 * of the workflow dialog.
 */
import { Component, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IONIC } from '../../core/ionic';
import type { ElectronicSignature } from './workflow';

/** Asks a validator for account and password. Whether they are right is for the server to say. */
@Component({
  selector: 'app-modal-electronic-signature',
  imports: [IONIC],
  styles: `
    .orb-heading {
      text-align: center;
    }
    ion-input {
      margin: var(--orb-4);
      width: auto;
    }
  `,
  template: `
    <form (ngSubmit)="dialog.dismiss(signature)">
      <h1 class="orb-heading orb-wrap">{{ '请输入验证密码\\nWORKFLOW_P.ENTER_PASSWORD' | translate }}</h1>
      <ion-input
        name="login"
        fill="outline"
        [label]="'账号 · WORKFLOW_P.ACCOUNT' | translate"
        labelPlacement="stacked"
        autocapitalize="none"
        autocomplete="off"
        [(ngModel)]="signature.login"
      />
      <ion-input
        name="password"
        type="password"
        fill="outline"
        [label]="'密码 · LOGIN_P.PASSWORD' | translate"
        labelPlacement="stacked"
        autocomplete="off"
        [(ngModel)]="signature.password"
      />
      <div class="orb-actions">
        <ion-button fill="clear" (click)="dialog.dismiss()">{{ '取消 · CANCEL' | translate }}</ion-button>
        <ion-button type="submit">{{ '确认 · CONFIRM' | translate }}</ion-button>
      </div>
    </form>
  `,
})
export class ModalElectronicSignatureComponent {
  /**
   * Submitting dismisses with the signature, cancelling with nothing. The caller tells the two
   * apart by that, so cancel must not pass an object.
   */
  dialog = inject(IonModalToken);
  /**
   * Bound to both inputs. Submitted empty, it is still an object and so doesn't count as
   * cancelled.
   */
  signature: ElectronicSignature = { login: '', password: '' };
}
