/*
 * Gathers what the user can set for himself: picture, language, password, dark mode and scanner,
 * besides the information on the app and signing out. Choices are applied to the shared services
 * at once, and dark mode and scanner are also written to storage. Signing out first counts what
 * still waits to be sent, so the question can mention it. Repeated taps on the version or build
 * line switch on a debug mode, which here shows the button that ends it.
 */
import { Component, OnInit, inject } from '@angular/core';
import { DeviceService } from '../core/device.service';
import { DialogService } from '../core/dialog.service';
import { IabService } from '../core/iab.service';
import { privacyPolicy, settings } from '../core/settings';
import { StorageService } from '../core/storage.service';
import { TranslationService } from '../core/translation.service';
import { UserService } from '../core/user.service';
import { NativeAvatarService } from '../services/native-avatar';
import { BarcodeScannerService } from '../services/device/scanner';
import { SyncWorkorderService } from '../services/offline/sync-workorder.service';
import { PictureComponent } from '../shared/files/picture.component';
import { LanguageModalComponent, languages } from '../shared/inputs/language.component';
import { NotificationsComponent } from '../shared/messages/notification-bell.component';
import { ChatsService } from '../shared/messages/chats.service';
import { NotificationService } from '../shared/messages/notification.service';
import { UI } from '../shared/ui';
import { PasswordModalComponent } from './password-modal.component';
import { Survey } from './survey';

/** When this app was built; set by the build. */
declare const BUILD_TIME: string;

/**
 * The least number of taps in one series that turns debug mode on.
 */
const DEBUG_TAPS = 7;
/**
 * Milliseconds without a tap after which a series counts as finished.
 */
const DEBUG_PAUSE = 1000;

/** The user's own page: who he is, how the app looks and speaks to him, and the way out. */
@Component({
  selector: 'app-tab-4',
  imports: [UI, NotificationsComponent, PictureComponent],
  styles: `
    .user {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--orb-3);
      padding: var(--orb-5) var(--orb-4) var(--orb-2);
      font-size: var(--orb-heading);
      font-weight: 650;
      text-align: center;
    }
    .avatar {
      padding: 0;
      border: 0;
      border-radius: 50%;
      background: none;
    }
    app-picture {
      width: 88px;
      height: 88px;
      border-radius: 50%;
      font-size: 40px;
    }
    .foot button {
      display: block;
      width: 100%;
      min-height: 44px;
      border: 0;
      background: none;
      color: inherit;
      font: inherit;
    }
  `,
  template: `
    <ion-header class="orb-brand-header">
      <ion-toolbar>
        <ion-title>
          <h1>{{ 'MENU.ME' | translate }}</h1>
        </ion-title>
        <ion-buttons slot="end"><app-notifications /></ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <div class="orb-page">
        <div class="user">
          <button type="button" class="avatar" [attr.aria-label]="'DIALOG.CHANGE_AVATAR' | translate" (click)="changeEmployeeBase64()">
            <app-picture icon="person-outline" [path]="employee_base64" />
          </button>
          {{ currentUser }}
        </div>
        <div class="orb-card">
          <ion-item button [detail]="true" (click)="openLanguageModal()">
            <ion-icon slot="start" name="language-outline" />
            <ion-label>{{ 'EMPLOYEE_P.LANGUAGE' | translate }}</ion-label>
            <ion-note slot="end">{{ language }}</ion-note>
          </ion-item>
          <ion-item button [detail]="true" (click)="openPasswordModal()">
            <ion-icon slot="start" name="key-outline" />
            <ion-label>{{ 'LOGIN_P.PASSWORD' | translate }}</ion-label>
          </ion-item>
          <ion-item>
            <ion-icon slot="start" name="moon-outline" />
            <ion-toggle [checked]="!userService.light_mode" (ionChange)="swtichMode($event.detail.checked)">
              <span class="orb-wrap">{{ 'EMPLOYEE_P.TOGGLE_DARK_MODE' | translate }}</span>
            </ion-toggle>
          </ion-item>
          <ion-item>
            <ion-icon slot="start" name="scan" />
            <ion-label class="ion-text-wrap">{{ 'USE_FLASH_SCANNER' | translate }}</ion-label>
            <ion-select
              slot="end"
              [attr.aria-label]="'USE_FLASH_SCANNER' | translate"
              [interfaceOptions]="{ header: 'USE_FLASH_SCANNER' | translate }"
              [okText]="'DIALOG.OK' | translate"
              [cancelText]="'DIALOG.CANCEL' | translate"
              [value]="barcodeScanner.use_flash"
              (ionChange)="toggleFlash($event.detail.value)"
            >
              @for (scanner of scanners; track scanner.value) {
                <ion-select-option [value]="scanner.value">{{ scanner.label | translate }}</ion-select-option>
              }
            </ion-select>
          </ion-item>
        </div>
        <div class="orb-card">
          <ion-item>
            @let push = pushStates[notifications.statusPushServer];
            <ion-icon slot="start" [name]="push.icon" [color]="push.color" />
            <ion-label class="ion-text-wrap">
              {{ 'CHAT_P.PUSH_SERVER' | translate }}
              <p>{{ notifications.node_url }}</p>
            </ion-label>
          </ion-item>
          <ion-item button routerLink="/home/change-logs">
            <ion-icon slot="start" name="document-outline" />
            <ion-label>{{ 'CHANGELOG' | translate }}</ion-label>
          </ion-item>
          @if (privacyPolicy) {
            <ion-item button [detail]="true" (click)="iab.create(privacyPolicy)">
              <ion-icon slot="start" name="shield-checkmark-outline" />
              <ion-label>{{ 'EMPLOYEE_P.PRIVACY_POLICY' | translate }}</ion-label>
            </ion-item>
          }
          @if (settings.support.address) {
            <ion-item button [detail]="true" (click)="openMailClient()">
              <ion-icon slot="start" name="mail-outline" />
              <ion-label>{{ 'CONTACT_US' | translate }}</ion-label>
            </ion-item>
          }
          @if (survey.offered) {
            <ion-item button [detail]="true" (click)="survey.open()">
              <ion-icon slot="start" name="star" />
              <ion-label>{{ '2023年岚拓满意度调查 · SURVEY_P.TITLE' | translate }}</ion-label>
              @if (!survey.opened) {
                <ion-badge slot="end" color="danger">{{ 'NEW' | translate }}</ion-badge>
              }
            </ion-item>
          }
        </div>
        <ion-button expand="block" fill="outline" (click)="muteNotifications()">
          {{ 'PREFERENCES_P.MUTE_NOTIFICATIONS' | translate }}
        </ion-button>
        <ion-button expand="block" fill="outline" (click)="disconnect()">{{ 'MENU.LOGOUT' | translate }}</ion-button>
        @if (is_debug_mode) {
          <ion-button expand="block" color="danger" (click)="is_debug_mode = false">{{ 'MENU.CLOSE_DEBUG_MODE' | translate }}</ion-button>
        }
        <div class="orb-end foot">
          @if (settings.filing.text) {
            <button type="button" (click)="iab.create(settings.filing.address)">{{ settings.filing.text }}</button>
          }
          <button type="button" (click)="enterDebugMode()">
            {{ 'APP_NAME' | translate }} {{ userService.mobile_version }}{{ deviceInfo && ' - ' + deviceInfo }}
          </button>
          <button type="button" (click)="enterDebugMode()">Build: {{ build }}</button>
        </div>
      </div>
    </ion-content>
  `,
})
export default class Tab4Page implements OnInit {
  private avatars = inject(NativeAvatarService);
  private chats = inject(ChatsService);
  private device = inject(DeviceService);
  private dialogCtrl = inject(DialogService);
  private storage = inject(StorageService);
  private sync = inject(SyncWorkorderService);
  private translate = inject(TranslationService);
  notifications = inject(NotificationService);
  barcodeScanner = inject(BarcodeScannerService);
  iab = inject(IabService);
  survey = inject(Survey);
  userService = inject(UserService);

  readonly settings = settings;
  readonly build = BUILD_TIME;
  /**
   * The values are strings, "false" included, because they are compared with use_flash and stored
   * in the same form.
   */
  readonly scanners = [
    { value: 'false', label: 'NO' },
    { value: 'speedata', label: 'Speedata' },
    { value: 'idataT1', label: 'iData T1' },
    { value: 'urovo', label: 'Urovo' },
  ];
  /**
   * Keyed by notifications.statusPushServer. The template reads icon and color without a check, so
   * a new state needs an entry here.
   */
  pushStates = {
    connected: { icon: 'cloud-done-outline', color: 'success' },
    authenticate: { icon: 'sync-outline', color: 'warning' },
    unauthorized: { icon: 'alert-circle', color: 'danger' },
    off: { icon: 'cloud-offline-outline', color: 'medium' },
  };
  currentUser = this.userService.getEmployee();
  /**
   * Undefined until the picture has been read.
   */
  employee_base64?: string;
  deviceInfo = '';
  is_debug_mode = false;
  /**
   * Taps in the running series; it returns to 0 when the pause has passed.
   */
  private count = 0;
  private pause?: ReturnType<typeof setTimeout>;

  async ngOnInit() {
    // Not awaited, so the picture doesn't wait for the device information. While that is empty,
    // the version line leaves out the dash as well.
    this.device.getInfo().then((info) => (this.deviceInfo = info.trim()));
    this.employee_base64 = await this.avatars.getAvatar(this.userService.user.code);
  }

  /**
   * A getter, so the name follows when the language is changed while this page stays open.
   */
  get language(): string {
    return languages[this.userService.language as keyof typeof languages];
  }
  /**
   * Depends on the language too; an empty result hides the entry.
   */
  get privacyPolicy(): string {
    return privacyPolicy(this.userService.language);
  }

  async changeEmployeeBase64() {
    const { id, code } = this.userService.user;
    // The answer may lack a picture. Then the stored one is read again, and if that fails as well,
    // the picture on display stays.
    const uploaded = await this.avatars.openActionSheet(id, 'Front');
    // Without an answer the picture may be stored all the same.
    this.employee_base64 = uploaded?.base64_pic ?? (await this.avatars.getAvatar(code).catch(() => this.employee_base64));
  }
  openLanguageModal() {
    // Called here for the language dialog; the password dialog does the same for itself in
    // ngOnInit.
    this.userService.normalHeader();
    return this.dialogCtrl.open(LanguageModalComponent);
  }
  openPasswordModal() {
    return this.dialogCtrl.open(PasswordModalComponent);
  }
  /**
   * The toggle means dark, while the service's light_mode means the opposite, hence the negation
   * in the template and none here.
   */
  async swtichMode(dark: boolean) {
    // Applied before it is stored, so the look changes without waiting for the storage.
    this.userService.setDark(dark);
    await this.storage.set('velto_is_dark', dark);
  }
  async toggleFlash(scanner: string) {
    // Choosing the scanner already in use writes nothing and shows no message.
    if (scanner === this.barcodeScanner.use_flash) return;
    this.barcodeScanner.use_flash = scanner;
    // Awaited before the message, so success is reported only once the choice is stored.
    await this.storage.set('flash_scanner', scanner);
    this.dialogCtrl.presentToast('DIALOG.SUCCESSFULLY_UPDATED');
  }
  openMailClient() {
    const { address, subject } = settings.support;
    // The subject is encoded because a space, & or # in it would otherwise break the address or
    // cut the subject short.
    this.iab.openBrowser(`mailto:${address}?subject=${encodeURIComponent(subject)}`);
  }

  /** Says nothing when it fails: then notifications simply go on. */
  muteNotifications() {
    // Not awaited: the button returns at once, and the empty second handler keeps a failure from
    // surfacing as an unhandled rejection.
    this.userService.muteNotififcations().then(
      () => this.dialogCtrl.presentToast('PREFERENCES_P.NOTIFICATIONS_MUTED_SUCCESSFULLY'),
      () => {},
    );
  }
  async disconnect() {
    // The entries are counted only after the queue reports ready, so that the number isn't taken
    // too early. A queue that fails to get ready must not keep the user from signing out, so its
    // error is dropped.
    await this.sync.queue.ready.catch(() => {});
    const count = this.sync.queue.entries.length + this.chats.outbox.length; // it stays on the phone until the user signs in again
    // With 3 entries in the queue and 1 message in the outbox, the question gains a paragraph
    // ending in ": 4". With nothing waiting the array is empty and the question stands alone.
    const waiting = count ? [`${this.translate.instant('PATROL.DATA_NOT_SYNCED')}: ${count}`] : [];
    // Joined with an empty line between the question and the warning.
    const question = [this.translate.instant('PREFERENCES_P.ARE_YOU_SURE_TO_LOGOUT'), ...waiting].join('\n\n');
    const sure = await this.dialogCtrl.ask(question, { cancel: 'DIALOG.CLOSE' });
    // Waiting data only adds the warning; it doesn't prevent signing out.
    if (sure) await this.userService.logout();
  }

  /**
   * Both lines at the foot of the page call this and share one count, so taps on either add up.
   */
  enterDebugMode() {
    this.count++;
    // Each tap restarts the pause, so the series is judged once, after its last tap, and not at
    // the seventh.
    clearTimeout(this.pause);
    this.pause = setTimeout(() => {
      // Seven taps less than a second apart turn the mode on one second after the last; six leave
      // it as it was. The ||= keeps a mode already on, so a short series never ends it; the red
      // button does.
      this.is_debug_mode ||= this.count >= DEBUG_TAPS;
      // Reset whatever the outcome, so taps from separate series don't add up.
      this.count = 0;
    }, DEBUG_PAUSE);
  }
}
