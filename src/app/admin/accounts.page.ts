/*
 * Shows one account read-only, with its lists of specialities, places and stocks, and offers two
 * changes from here: the picture and the password. `load` fetches the account by the `code` input,
 * and the template draws nothing of it until `item` is there. A reset puts the server's new
 * password into `password`, which makes the block at the end of the page appear, masked until
 * `isVisible` is switched on.
 */
import { Component, Input, ViewChild, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { NativeAvatarService } from '../services/native-avatar';
import { ShowPasswordComponent } from '../shared/display/show-password.component';
import { MediaViewerModalComponent } from '../shared/files/media-viewer.component';
import { PictureComponent } from '../shared/files/picture.component';
import { UI } from '../shared/ui';
import { employeeFields } from './employee';
import { EmployeePage } from './employee-page';

/** An employee's card. Here his password is set anew, and his picture changed. */
@Component({
  selector: 'app-accounts',
  imports: [UI, IonFooter, PictureComponent, ShowPasswordComponent],
  styles: `
    .picture {
      padding: 0 0 0 var(--orb-4);
      background: none;
    }
    .password {
      padding-block: var(--orb-3);
      font-family: ui-monospace, monospace;
      font-size: var(--orb-title);
      overflow-wrap: anywhere;
      user-select: text;
    }
  `,
  template: `
    <app-header heading="EMPLOYEES">
      @if (item) {
        <ion-button
          [attr.aria-label]="'EDIT' | translate"
          routerLink="/admin/accounts-create"
          [queryParams]="{ employee_code: item.employee_code }"
        >
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card">
          <div class="orb-row">
            @if (item.base64) {
              <button class="picture" [attr.aria-label]="'ENLARGE' | translate" (click)="showPicture()">
                <app-picture [path]="item.base64" />
              </button>
            }
            <ion-item [button]="canChangePicture" [detail]="canChangePicture" (click)="changePicture()">
              @if (!item.base64) {
                <app-picture slot="start" icon="person-outline" />
              }
              <ion-label>{{ 'EMPLOYEE_P.MY_PICTURE' | translate }}</ion-label>
            </ion-item>
          </div>
          <app-form [fields]="fields" [item]="item" [readonly]="true" />
        </div>
        @for (scope of scopes; track scope.rows) {
          @let rows = sections[scope.rows];
          <app-lines [heading]="titleOf(scope)" [rows]="rows" [(section)]="section">
            <ng-template [rowOf]="rows" let-row>
              <ion-label class="ion-text-wrap">{{ row[scope.text] }}</ion-label>
            </ng-template>
          </app-lines>
        }
        @if (password) {
          <ion-item-divider class="orb-text-error">{{ 'EMPLOYEE_P.NEW_PASSWORD' | translate }}</ion-item-divider>
          <ion-item lines="none" class="orb-card">
            <div class="password">{{ isVisible ? password : '••••••••' }}</div>
            <app-show-password slot="end" [(shown)]="isVisible" />
          </ion-item>
        }
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" fill="outline" (click)="resetPassword()">{{ 'EMPLOYEE_P.RESET_PASSWORD' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class AccountsPage extends EmployeePage {
  private avatars = inject(NativeAvatarService);
  @Input() code = '';
  @ViewChild(IonContent) private content!: IonContent;
  fields = employeeFields(false, this.pickers, this.translate);
  /**
   * `Number` lets both 1 and "1" count as administrator, while null or a missing value does not.
   * It is worked out once, when the page is created.
   */
  canChangePicture = Number(this.userService.user.is_admin) === 1;
  /** The new password that the server has just made. It is stored nowhere, and forgotten with the page. */
  password = '';
  isVisible = false;

  protected load() {
    return this.read(this.code);
  }

  /**
   * Reached only from the button that the template draws when `base64` is filled. The viewer takes
   * a list, so the one picture goes in as a list of one, opened at index 0.
   */
  showPicture() {
    const picture = { id: null, name: 'UserAvactar', ext: 'jpg', src: this.item!.base64 };
    return this.dialogCtrl.open(MediaViewerModalComponent, { attachments: [picture], initialIndex: 0 }, 'orb-viewerModal');
  }
  async changePicture() {
    // The item's click handler stays bound even when `[button]` is false, so the right has to be
    // tested here as well.
    if (!this.canChangePicture) return;
    await this.avatars.openActionSheet(this.item!.employee_id!, 'Back');
    await this.reloadIfStale(); // without an answer the picture may be stored all the same
  }

  /**
   * Hands the request to `act` together with the question to confirm and the message for success.
   * The old value is cleared before the request goes out, so after a failure the password block is
   * gone instead of showing a password that may no longer hold. `isVisible` is reset too, so a
   * second reset starts masked even if the first password was uncovered.
   */
  async resetPassword() {
    const reset = async () => {
      const { employee_code, employee_email } = this.item!;
      this.password = ''; // without an answer nobody knows whether the former one still holds
      this.isVisible = false;
      this.password = (await this.accounts.updatePassword(employee_code, employee_email)).data.password;
    };
    const asked = { confirm: 'EMPLOYEE_P.RESET_PASSWORD', toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    const done = await this.act(reset, { blocked: () => !this.canWrite, ...asked });
    // The password block is drawn below the lists, only once `password` is set. The 100 ms give
    // Angular time to render it; scrolling at once could stop at the former end of the page. The
    // scroll itself takes 300 ms.
    if (done) setTimeout(() => this.content.scrollToBottom(300), 100);
  }
}
