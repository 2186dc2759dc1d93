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
const NAMES = 'server_names';
const scheme = (value: string | boolean) => (typeof value === 'boolean' ? (value ? 'https' : 'http') : value);
const host = (text: string) => text.trim().replace(/\/+$/, '');

@Injectable({ providedIn: 'root' })
export class UrlService {
  private storage = inject(StorageService);
  private basic = inject(BasicService);
  /** Scheme, host and port of the server in use, without a closing slash. */
  purl = settings.server;
  /** Of addresses that lead to one server (inside and outside the plant): the name that they share. */
  private names: Record<string, string> = {};
  /** No request may leave before the stored choice is known. */
  readonly ready = Promise.all([this.getUrl(), this.storage.get(NAMES)]).then(([config, names]) => {
    this.purl = config?.serviceURL ?? settings.server;
    this.names = names ?? {};
  });

  constructor() {
    // Another tab has chosen another server: what this one has read, or is about to send, is none of that.
    this.storage.onChangedElsewhere(KEY, () => location.reload());
  }

  getUrl(): Promise<ServerConfig | null> {
    return this.storage.get<ServerConfig>(KEY);
  }

  /** The server behind an address, or the one in use. */
  serverAt(address = this.purl): string {
    return this.names[address] ?? address;
  }
  /** From now on two addresses lead to one server. */
  async join(address: string, other: string): Promise<void> {
    const [name, former] = [this.serverAt(address), this.serverAt(other)];
    const known = Object.keys(this.names).filter((one) => this.names[one] === former);
    for (const one of [former, ...known]) this.names[one] = name;
    await this.storage.set(NAMES, this.names);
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
