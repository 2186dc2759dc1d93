import { HttpClient, HttpContext } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { ANONYMOUS } from './anonymous';
import { DeviceService } from './device.service';
import { HttpErrorInfo, Refusal, answer, refusals } from './failure';
import { settings } from './settings';
import { LoginReply } from './user';

export interface LoginCredentials {
  username: string;
  password: string;
}

const LIMIT = 5000;
const REFRESH_LIMIT = 10_000;
/** What the server calls an account that is locked. */
const LOCKED = 590;

/** The calls that open a session; they carry none. */
@Injectable({ providedIn: 'root' })
export class AuthService {
  private http = inject(HttpClient);
  private device = inject(DeviceService);

  async loginNew({ username, password }: LoginCredentials): Promise<LoginReply> {
    if (settings.loginKey.length !== 32) throw new Refusal('This app was built without its login key.');
    const { manufacturer, model } = await this.device.getDevice();
    const hashed_password = await this.encrypt(password, settings.loginKey);
    const body = { user_email: username.trim(), user_password: '*', from_mobile: 1, manufacturer, model, hashed_password };
    return this.post('api/v1/login', body, LIMIT);
  }
  /** The sign-in of a user who signed in before. */
  loginAgain(refresh_token: string): Promise<LoginReply> {
    return this.renew('api/v1/auth/refresh?no_error=true&login=1', { refresh_token }, LIMIT);
  }
  /** Only the sign-in server's own refusal ends a session. After every other failure nobody knows: what was to be sent can wait. */
  refresh(refresh_token: string | null): Promise<LoginReply> {
    return this.renew('api/v1/auth/refresh?no_error=true', { refresh_token }, REFRESH_LIMIT).catch((e: HttpErrorInfo) => {
      const hasEnded = e.status === 401 || Number(e.error?.code) === LOCKED;
      throw e.noAnswer ? e : new HttpErrorInfo(e.name, hasEnded ? 401 : 0, e.error);
    });
  }

  /** AES-256-CBC: Base64 of the random vector and the ciphertext. The browser's own cryptography is missing on plain http. */
  async encrypt(text: string, key: string): Promise<string> {
    const { cbc } = await import('@noble/ciphers/aes.js');
    const bytes = new TextEncoder();
    const vector = crypto.getRandomValues(new Uint8Array(16));
    const sealed = cbc(bytes.encode(key), vector).encrypt(bytes.encode(text));
    return btoa(String.fromCharCode(...vector, ...sealed));
  }

  /** A session that the server won't renew has ended, whatever it calls that. Why an account is locked or barred it says itself. */
  private renew(path: string, body: object, limit: number): Promise<LoginReply> {
    return this.post(path, body, limit).catch((e: HttpErrorInfo) => {
      const hasEnded = e.status === 400 || (e.status === 403 && !refusals[e.error?.code]);
      throw hasEnded ? new HttpErrorInfo(e.name, 401, e.error) : e;
    });
  }
  private post(path: string, body: object, limit: number): Promise<LoginReply> {
    return answer(this.http.post<LoginReply>(path, body, { context: new HttpContext().set(ANONYMOUS, true) }), limit);
  }
}
