import { Injectable, inject } from '@angular/core';
import { BasicService } from './basic.service';
import { Refusal } from './failure';
import { settings } from './settings';
import { StorageService } from './storage.service';
import { REFRESH_TOKEN } from './user';

/** The servers the user entered, and which one is in use. */
export interface ServerConfig {
  /** "0" the preset server, "1" and "2" the user's own, "3" the second preset one */
  server_id: string | number;
  server1_http: string | boolean;
  server1_ip: string;
  server2_http: string | boolean;
  server2_ip: string;
  serviceURL?: string;
  ldap_ip?: string;
}

const KEY = 'server_config';
const scheme = (value: string | boolean) => (typeof value === 'boolean' ? (value ? 'https' : 'http') : value);
const host = (text: string) => text.trim().replace(/\/+$/, '');

@Injectable({ providedIn: 'root' })
export class UrlService {
  private storage = inject(StorageService);
  private basic = inject(BasicService);
  /** Scheme, host and port of the server in use, without a closing slash. */
  purl = settings.server;
  /** No request may leave before the stored choice is known. */
  readonly ready = this.getUrl().then((config) => {
    this.purl = config?.serviceURL ?? settings.server;
  });

  getUrl(): Promise<ServerConfig | null> {
    return this.storage.get<ServerConfig>(KEY);
  }

  /** `before` a new address is used, the user may have to tell whether it leads to the same server. */
  async setUrl({ server_id, ldap_ip, ...config }: ServerConfig, before?: (address: string) => Promise<void>): Promise<void> {
    await this.ready;
    const server1_http = scheme(config.server1_http);
    const server2_http = scheme(config.server2_http);
    const server1_ip = host(config.server1_ip);
    const server2_ip = host(config.server2_ip);
    const addresses = [settings.server, `${server1_http}://${server1_ip}`, `${server2_http}://${server2_ip}`, settings.server2];
    const serviceURL = addresses[parseInt(String(server_id), 10)] ?? '';
    if (serviceURL.endsWith('://')) throw new Refusal('DIALOG.MANDATORY_FIELD_EMPTY');
    if (serviceURL !== this.purl) await before?.(serviceURL);
    if (serviceURL !== this.purl) {
      // Neither the old server's settings nor its token are for the new one: they go first, whatever ends the app in between.
      this.basic.dropCopy();
      await this.storage.setSecret(REFRESH_TOKEN, null);
    }
    await this.storage.set(KEY, { server_id, server1_http, server1_ip, server2_http, server2_ip, serviceURL, ldap_ip });
    this.purl = serviceURL;
  }
}
