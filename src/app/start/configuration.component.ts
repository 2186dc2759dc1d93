import { HttpClient } from '@angular/common/http';
import { Component, OnInit, inject } from '@angular/core';
import { IonRadio, IonRadioGroup } from '@ionic/angular';
import { retry } from 'rxjs';
import { DialogService } from '../core/dialog.service';
import { HttpErrorInfo, answer } from '../core/failure';
import { IONIC } from '../core/ionic';
import { settings } from '../core/settings';
import { ServerConfig, UrlService } from '../core/url.service';
import { HeaderComponent } from '../shared/header.component';
import { LanguageModalComponent } from '../shared/language.component';

const TEST_LIMIT = 7000;

/** Which server the app talks to, and in which language. */
@Component({
  selector: 'app-configuration-modal',
  imports: [IONIC, IonRadio, IonRadioGroup, HeaderComponent],
  template: `
    <app-header title="LOGIN_P.CONFIGURATION" [modal]="true" />
    <ion-content>
      <div class="orb-card">
        <ion-item button (click)="openLanguageModal()">
          <ion-icon slot="start" name="language-outline" />
          <ion-label>{{ 'EMPLOYEE_P.LANGUAGE' | translate }}</ion-label>
        </ion-item>
      </div>
      <form (ngSubmit)="onSubmit()">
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
                  labelPlacement="stacked"
                  [name]="'ip' + n"
                  [label]="config[scheme(n)] + '://'"
                  [placeholder]="'LOGIN_P.IP_DOMAIN' | translate"
                  [(ngModel)]="config[host(n)]"
                />
                <ion-button slot="end" fill="outline" [disabled]="!config[host(n)]" (click)="test(n)">{{ 'TEST' | translate }}</ion-button>
              </ion-item>
            </div>
          }
        </ion-radio-group>
        <div class="orb-actions">
          <ion-button expand="block" type="submit">{{ 'DIALOG.VALID' | translate }}</ion-button>
        </div>
      </form>
    </ion-content>
  `,
})
export class ConfigurationModalComponent implements OnInit {
  private http = inject(HttpClient);
  private dialogCtrl = inject(DialogService);
  private urlService = inject(UrlService);

  readonly preset = new URL(settings.server).host;
  readonly own = ['1', '2'] as const;
  config = { server_id: '0', server1_http: 'http', server1_ip: '', server2_http: 'http', server2_ip: '', ldap_ip: '' };

  async ngOnInit() {
    const stored = await this.urlService.getUrl();
    if (stored) this.config = { ...this.config, ...(stored as typeof this.config), server_id: String(stored.server_id) };
  }

  scheme(n: '1' | '2') {
    return `server${n}_http` as const;
  }
  host(n: '1' | '2') {
    return `server${n}_ip` as const;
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
    const reply = this.http.get(`${address}/orbek/api/v1/engineering/mp?p=1&q=&test=true&no_error=true`);
    const call = () => answer(reply.pipe(retry(1)), TEST_LIMIT);
    const answered = await this.dialogCtrl.run(() =>
      call().catch((e: HttpErrorInfo) => {
        if (e.status !== 401) throw e;
      }),
    );
    if (!answered) return;
    this.config.server_id = n;
    const alert = await this.dialogCtrl.stdAlert('DIALOG.SUCCESSFUL', 'DIALOG.CONFIGURED_SUCCESSFULLY', 'DIALOG.CLOSE');
    await alert.onDidDismiss();
    await this.onSubmit();
  }
  async onSubmit() {
    await this.urlService.setUrl(this.config satisfies ServerConfig);
    this.dialogCtrl.close({ dismissed: true });
  }
}
