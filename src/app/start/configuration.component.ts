/*
 * Lets the user pick the preset server or one of two own servers, test an own one, and change the
 * language. The form edits `config`, which starts with defaults and takes over what is stored.
 * Submitting hands it to `UrlService`, with `meet` as a callback that asks about queued data of
 * other servers, and then closes the modal. A successful test selects the server and submits by
 * itself.
 */
import { HttpClient } from '@angular/common/http';
import { Component, Injector, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { retry } from 'rxjs';
import { DialogService } from '../core/dialog.service';
import { HttpErrorInfo, answer } from '../core/failure';
import { IONIC } from '../core/ionic';
import { settings } from '../core/settings';
import { ServerConfig, UrlService } from '../core/url.service';
import { UserService } from '../core/user.service';
import { LanguageModalComponent, languages } from '../shared/inputs/language.component';
import { HeaderComponent } from '../shared/page/header.component';

const TEST_LIMIT = 7000;

/** Which server the app talks to, and in which language. */
@Component({
  selector: 'app-configuration-modal',
  imports: [IONIC, IonFooter, IonRadio, IonRadioGroup, HeaderComponent],
  styles: `
    ion-input {
      margin-block: var(--orb-3); /* its label stands on its upper edge */
    }
  `,
  template: `
    <app-header heading="LOGIN_P.CONFIGURATION" />
    <ion-content>
      <div class="orb-card">
        <ion-item button [detail]="true" (click)="openLanguageModal()">
          <ion-label>{{ 'EMPLOYEE_P.LANGUAGE' | translate }}</ion-label>
          <ion-note slot="end">{{ language }}</ion-note>
        </ion-item>
      </div>
      <form id="orb-servers" (ngSubmit)="onSubmit()">
        <ion-radio-group name="server_id" [(ngModel)]="config.server_id">
          <div class="orb-card">
            <ion-item
              ><ion-radio value="0" labelPlacement="end" justify="start">{{ preset }}</ion-radio></ion-item
            >
          </div>
          @for (n of own; track n) {
            <div class="orb-card">
              <ion-item>
                <ion-radio [value]="n" labelPlacement="end" justify="start">{{ 'LOGIN_P.SERVER_' + n | translate }}</ion-radio>
              </ion-item>
              <ion-item>
                <ion-toggle
                  [name]="'https' + n"
                  [checked]="config[scheme(n)] === 'https'"
                  (ionChange)="toggleHttp(n, $event.detail.checked)"
                >
                  HTTPS
                </ion-toggle>
              </ion-item>
              <ion-item>
                <ion-input
                  inputmode="url"
                  autocapitalize="off"
                  fill="outline"
                  labelPlacement="stacked"
                  [name]="'ip' + n"
                  [label]="config[scheme(n)] + '://'"
                  [placeholder]="'LOGIN_P.IP_DOMAIN' | translate"
                  [(ngModel)]="config[host(n)]"
                  (ionChange)="split(n)"
                />
                <ion-button slot="end" fill="outline" size="default" [disabled]="!config[host(n)]" (click)="test(n)">
                  {{ 'TEST' | translate }}
                </ion-button>
              </ion-item>
            </div>
          }
        </ion-radio-group>
      </form>
    </ion-content>
    <ion-footer class="orb-actions">
      <ion-button expand="block" type="submit" form="orb-servers">{{ 'DIALOG.VALID' | translate }}</ion-button>
    </ion-footer>
  `,
})
export class ConfigurationModalComponent implements OnInit {
  private http = inject(HttpClient);
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private injector = inject(Injector);
  private urlService = inject(UrlService);
  private userService = inject(UserService);

  /**
   * Host and port without scheme or path, for display only. `settings.server` must be an absolute
   * address, or `new URL` throws while the component is created.
   */
  readonly preset = new URL(settings.server).host;
  readonly own = ['1', '2'] as const;
  /**
   * `server_id` is '0' for the preset and '1' or '2' for an own server, as text like the values of
   * the radios.
   */
  config = { server_id: '0', server1_http: 'http', server1_ip: '', server2_http: 'http', server2_ip: '', ldap_ip: '' };

  async ngOnInit() {
    const stored = await this.urlService.getUrl();
    // Stored values lie over the defaults, so a key that the store lacks keeps its default.
    // `server_id` becomes text because a number 1 would not match the radio value '1'.
    if (stored) this.config = { ...this.config, ...(stored as typeof this.config), server_id: String(stored.server_id) };
  }

  /**
   * `as const` narrows the result to the two real keys, so that `config[scheme(n)]` stays
   * type-checked.
   */
  scheme(n: '1' | '2') {
    return `server${n}_http` as const;
  }
  host(n: '1' | '2') {
    return `server${n}_ip` as const;
  }
  get language(): string {
    return languages[this.userService.language as keyof typeof languages];
  }
  /** Who pastes a whole address finds its parts where they belong. */
  split(n: '1' | '2') {
    // Cuts surrounding blanks, a leading scheme and closing slashes; a path in the middle stays.
    // `secure` is 's' for https, '' for http and undefined without a scheme. Each part is
    // optional, so an empty field matches too and gives an empty host.
    const [, secure, host] = /^\s*(?:http(s?):\/\/)?(.*?)[\s/]*$/i.exec(this.config[this.host(n)])!;
    this.config[this.host(n)] = host;
    // Without a typed scheme the toggle keeps its position.
    if (secure !== undefined) this.toggleHttp(n, secure !== '');
  }
  toggleHttp(n: '1' | '2', secure: boolean) {
    this.config[this.scheme(n)] = secure ? 'https' : 'http';
  }
  openLanguageModal() {
    this.dialogCtrl.open(LanguageModalComponent);
  }

  /** Any server that answers will do, even when it asks who is there. */
  async test(n: '1' | '2') {
    const address = `${this.config[this.scheme(n)]}://${this.config[this.host(n)]}`;
    // Nothing is sent yet: the request goes out when `call` subscribes to it, and `retry(1)` sends
    // it a second time if the first try fails.
    const reply = this.http.get(`${address}/orbek/api/v1/engineering/mp?p=1&q=&test=true&no_error=true`);
    let asked = false;
    const call = () =>
      answer(reply.pipe(retry(1)), TEST_LIMIT).catch((e: HttpErrorInfo) => {
        // A 401 proves that a server is there, so it is swallowed and counts as success. Other
        // failures are thrown on to `run`.
        asked = e.status === 401;
        if (!asked) throw e;
      });
    if (!(await this.dialogCtrl.run(call))) return;
    // Chosen only now, so a failed test leaves the selection as it was.
    this.config.server_id = n;
    const alert = await this.dialogCtrl.stdAlert('DIALOG.SUCCESSFUL', 'DIALOG.CONFIGURED_SUCCESSFULLY', 'DIALOG.CLOSE');
    // After a plain answer the settings are saved once the alert is closed; after a 401 they are
    // saved without waiting for that.
    if (!asked) await alert.onDidDismiss();
    await this.onSubmit();
  }
  async onSubmit() {
    // The modal closes only after this has succeeded; if it throws, the dialog stays open with the
    // input in it.
    await this.urlService.setUrl(this.config satisfies ServerConfig, (address) => this.meet(address));
    this.dialog.dismiss({ dismissed: true });
  }
  /** What waits on the phone is for one server. Only its user knows whether a new address leads there too. */
  private async meet(address: string) {
    // The queue is loaded only when it is needed, which is why it comes from the injector here and
    // not from a field.
    const { OfflineQueue } = await import('../services/offline/offline-queue');
    const queue = this.injector.get(OfflineQueue);
    // The queue must be ready before it is asked what it holds.
    await queue.ready;
    // One text per waiting entry, so repeats give the count: `['a', 'a', 'b']` leads to two
    // questions, with count 2 for a and 1 for b.
    const servers = queue.elsewhere(address).map(({ server }) => server);
    for (const server of new Set(servers)) {
      const params = { server, address, count: servers.filter((one) => one === server).length };
      const question = { header: 'PATROL.DATA_NOT_SYNCED', params, ok: 'YES', cancel: 'NO' };
      // Questions come one after another, and a move is finished before the next one. After a "no"
      // that server's entries are not moved.
      if (await this.dialogCtrl.ask('PATROL.SAME_SERVER', question)) await queue.move(server, address);
    }
  }
}
