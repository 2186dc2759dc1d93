import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { AuthService, LoginCredentials } from './auth.service';
import { BasicService } from './basic.service';
import { DialogService } from './dialog.service';
import { HttpErrorInfo, answer, refusalOf } from './failure';
import { writtenNumber } from './number';
import { StatusBarService } from './status-bar.service';
import { StorageService } from './storage.service';
import { TimeService } from './time.service';
import { LANGUAGES, TranslationService } from './translation.service';
import { LoginReply, REFRESH_TOKEN, User } from './user';

const STORED_USER = 'mobile_user';
/** The bearer while the server has not yet answered: its first 401 makes the app renew it. */
const OFFLINE = 'offline_token';
export const SIGNED_OUT = 'orb_signed_out';
const NOBODY = new User().id;
const SHORT_LIMIT = 5000;

/** The session: who is signed in, with which rights, in which language. */
@Injectable({ providedIn: 'root' })
export class UserService {
  private http = inject(HttpClient);
  private auth = inject(AuthService);
  private basic = inject(BasicService);
  private dialogCtrl = inject(DialogService);
  private storage = inject(StorageService);
  private statusBar = inject(StatusBarService);
  private time = inject(TimeService);
  private translate = inject(TranslationService);
  private refreshing?: Promise<void>;
  private restoring?: Promise<boolean>;

  access_token: string | null = null;
  refresh_token: string | null = null;
  user = new User();
  /** The server knows this session: at sign-in, or when it answers for the first time after a start without a network. */
  readonly online = new Subject<void>();
  /** The app has started on what is stored; the server has yet to answer. */
  readonly offline = new Subject<void>();
  readonly ended = new Subject<void>();
  /** Hears when the user signs out in another tab. */
  readonly tabs = new BroadcastChannel(SIGNED_OUT);

  language = 'en';
  light_mode = true;
  readonly mobile_version = '3.3.9';
  /** The kind of work orders in use, a key of `pages`. */
  jsPage: keyof typeof this.pages = 'work_orders';
  readonly pages = { work_orders: 2, wo_public: 247, wo_improvement: 248, wo_overhaul: 249, wo_issue: 250 };

  date_s = '';
  date_time_s = '';
  readonly time_H_m = 'HH:mm';

  constructor() {
    this.setTimeFormat();
    // The browser's way back brings a page to life as it was left, whoever used it then.
    addEventListener('pageshow', ({ persisted }) => {
      if (!persisted) return;
      document.body.replaceChildren();
      location.reload();
    });
  }

  /**
   * Signs in with a name and a password, or as the user who signed in last. True: signed in, or started without a network
   * on what is stored. False: nobody signed in here before.
   */
  async login(credentials?: LoginCredentials): Promise<boolean> {
    try {
      return await this.signIn(credentials);
    } catch (e) {
      const message = refusalOf(e as HttpErrorInfo, !!credentials);
      if (message) {
        Object.assign(e as object, { catched: true });
        await this.dialogCtrl.stdAlert('DIALOG.ERROR', message, 'OK');
      }
      throw e;
    }
  }
  /** Signs in, and tells nobody why it failed. */
  async signIn(credentials?: LoginCredentials): Promise<boolean> {
    const former = this.user;
    if (!credentials) {
      // iPhones keep secrets when the app is deleted: a token without its user is that of a former installation.
      if (!(await this.storage.get(STORED_USER))) return false;
      this.refresh_token = await this.storage.getSecret(REFRESH_TOKEN);
      if (!this.refresh_token) return false;
      this.access_token = OFFLINE;
    }
    const language = this.setLanguage((await this.storage.get('lang')) ?? 'cn');
    try {
      const reply = await (credentials ? this.auth.loginNew(credentials) : this.auth.loginAgain(this.refresh_token!));
      if (!reply) throw new Error('No login result');
      if (!credentials) this.checkSession();
      await this.storage.set(STORED_USER, reply.data.user); // before his token: the app may die here, and must not start as the former user
      await this.take(reply);
      await this.loadBasicData(reply.data.last_update);
      this.online.next();
      return true;
    } catch (e) {
      const unreachable = e instanceof HttpErrorInfo && (e.noAnswer || e.status! >= 500);
      if (!credentials && unreachable && (await this.loadLocalLogin())) {
        language.catch(() => {}).then(() => this.dialogCtrl.handle_error(e)); // in his language
        return true;
      }
      this.access_token = this.refresh_token = null;
      this.user = former;
      // Whoever reads that it failed may hand the phone on: the next start must not sign him in.
      if (credentials || (e as HttpErrorInfo).status === 401) await this.storage.setSecret(REFRESH_TOKEN, null);
      await language.catch(() => {}); // whoever shows it needs the texts
      throw e;
    }
  }

  /** Whether somebody is signed in; if not, the one who signed in last is signed in again. */
  async restore(): Promise<boolean> {
    if (this.access_token && !this.restoring) return true;
    return (this.restoring ??= this.loginAgain());
  }
  private async loginAgain() {
    try {
      return await this.login();
    } finally {
      this.restoring = undefined;
    }
  }

  /** Starts on what is stored, without the server. False: nothing is. */
  async loadLocalLogin(): Promise<boolean> {
    const user = await this.storage.get<Partial<User>>(STORED_USER);
    if (!user) return false;
    this.setUser(user);
    const copy = this.basic.getCopy(this.user.id);
    if (!copy) return false;
    this.basic.basic_data = copy;
    this.setCustTranslation();
    this.offline.next();
    return true;
  }

  /** Nobody works without these settings: they are read, or this user's copy of them serves. */
  private async loadBasicData(last_update?: string) {
    const copy = this.basic.getCopy(this.user.id);
    const stale = !copy || (last_update && (!copy.last_update || this.time.isAfter(last_update, copy.last_update)));
    try {
      if (stale) await this.basic.getBasicDataPromise(this.user.id);
      else this.basic.basic_data = copy;
    } catch (e) {
      if (!copy) throw e;
      this.basic.basic_data = copy;
      this.dialogCtrl.handle_error(e);
    }
    this.setCustTranslation();
  }

  /** The server's own wording, over the app's. */
  private setCustTranslation() {
    try {
      const texts: Record<string, object> = JSON.parse(this.basic.basic_data.cust_translation || '{}');
      for (const [language, table] of Object.entries(texts)) this.translate.setTranslation(language, table);
    } catch {
      // not readable: the app's own texts stand
    }
  }

  /** One refresh at a time; everybody who asks meanwhile gets its outcome. "L109": the server asks for the phone's language. */
  refreshJWT(keys?: unknown): Promise<void> {
    return (this.refreshing ??= this.refresh(keys));
  }
  private async refresh(keys: unknown) {
    try {
      if (keys === 'L109') this.setLanguage(this.getPhoneLanguage());
      const wasOffline = this.access_token === OFFLINE;
      if (await this.isReplaced()) throw new HttpErrorInfo('SignedOut', 401);
      const stored = await this.storage.getSecret(REFRESH_TOKEN); // perhaps renewed by another tab
      this.checkSession();
      if (stored) this.refresh_token = stored;
      const reply = await this.auth.refresh(this.refresh_token);
      this.checkSession();
      await this.take(reply, !!(await this.storage.getSecret(REFRESH_TOKEN)));
      if (wasOffline) this.online.next();
    } finally {
      this.refreshing = undefined;
    }
  }
  /** A colleague has signed in since, in another tab. What is stored is his. */
  async isReplaced(): Promise<boolean> {
    const last = await this.storage.get<User>(STORED_USER);
    return String(last?.id) !== String(this.user.id);
  }
  /** Signed out meanwhile: the session must not come back, and nobody needs to hear of it. */
  private checkSession() {
    if (!this.refresh_token) throw Object.assign(new HttpErrorInfo('SignedOut'), { catched: true });
  }
  /** A token that is forgotten already, as the user signs out, isn't stored again. */
  private async take({ refresh_token, data }: LoginReply, isKept = true) {
    const keep = () => this.storage.setSecret(REFRESH_TOKEN, refresh_token, { inBrowser: true }); // a reload needs it
    if (this.user.id !== NOBODY && String(this.user.id) !== String(data.user.id)) {
      await keep();
      location.assign('/tabs'); // nothing that the former user has entered may go out under his name: this page never gets his token
      await new Promise(() => {});
    }
    this.access_token = data.jwt;
    this.refresh_token = refresh_token;
    this.setUser(data.user);
    if (isKept) await keep();
  }

  /** Signs out: the phone forgets first, whether or not the server hears of it. */
  async logout(): Promise<void> {
    sessionStorage.setItem(SIGNED_OUT, '1'); // the login page says so
    await this.storage.setSecret(REFRESH_TOKEN, null);
    this.tabs.postMessage('');
    await this.dialogCtrl.run(() => answer(this.http.post('api/v1/auth/logout?no_error=true', {}), SHORT_LIMIT).catch(() => {}));
    await this.logoutLocally();
  }
  /** The app loads anew at the login page, so that nothing of this user stays in memory. */
  async logoutLocally(): Promise<void> {
    const { refresh_token } = this;
    this.access_token = this.refresh_token = null;
    this.ended.next();
    // In another tab somebody may have signed in since.
    if ((await this.storage.getSecret(REFRESH_TOKEN)) === refresh_token) await this.storage.setSecret(REFRESH_TOKEN, null);
    if (this.user.id !== NOBODY) location.assign('/login');
  }

  muteNotififcations(): Promise<unknown> {
    return answer(this.http.post('api/v1/admin/employees_mute?no_error=true', {}), SHORT_LIMIT);
  }
  getPushID(): Promise<{ data: { employee_push_id?: string } }> {
    return answer(this.http.get<any>('api/v1/collaboration/employee_push_id'), SHORT_LIMIT);
  }

  setUser(record: Partial<User>) {
    this.user = new User(record);
  }
  getUserId() {
    return this.user.id;
  }
  getEmployee(): string {
    return `${this.user.code} ${this.user.name}`;
  }
  getEmployeeRole() {
    return this.user.role;
  }

  /** 0 none, 1 read, 2 write */
  getUserRight(page: number): number {
    return Number(this.user.user_rights.find((right) => right.p === page)?.u ?? 0);
  }
  getWorkflow(number: number): number {
    return Number(this.user.workflows.find((right) => right.i === number)?.v ?? 0);
  }
  getJsWorkflow(step: number, page: number): 0 | 1 {
    return this.user.jsWorflows.some((right) => right.page_id === page && right.valid_id === step) ? 1 : 0;
  }
  /** Whether a workflow is granted for work orders of a type. */
  getWorkFlowByCode(number: number, type: string): 0 | 1 {
    const grants = this.user.workflows.filter((right) => right.i === number);
    return grants.some(({ v }) => Number(v) === 1 || String(v).split(',').includes(type)) ? 1 : 0;
  }

  async setLanguage(code: string): Promise<void> {
    this.language = code;
    await Promise.all([this.storage.set('lang', code), this.translate.use(code)]);
  }
  getLanguage(): string {
    return this.translate.currentLang;
  }
  getPhoneLanguage(): string {
    const [language, ...rest] = navigator.language.split('-');
    if (language === 'zh' && rest.includes('HK')) return 'hk';
    if (language === 'ko') return 'kr';
    return LANGUAGES.includes(language) ? language : 'cn';
  }
  /** What is stored or, when that is none of ours, the phone's. */
  async getStoredLanguage(): Promise<string> {
    const stored = await this.storage.get<string>('lang');
    return stored && LANGUAGES.includes(stored) ? stored : this.getPhoneLanguage();
  }

  setDark(dark: boolean) {
    this.light_mode = !dark;
    document.body.classList.toggle('dark', dark);
  }

  /** Dates as they are written where the phone's language is spoken. */
  setTimeFormat() {
    const language = this.getPhoneLanguage();
    if (['fr', 'de', 'vi'].includes(language)) [this.date_s, this.date_time_s] = ['d/M/y', 'DD/MM/y HH:mm'];
    else if (['cn', 'hk', 'th'].includes(language)) [this.date_s, this.date_time_s] = ['y-M-d', 'y-MM-DD HH:mm'];
    else [this.date_s, this.date_time_s] = ['y/M/d', 'y/MM/DD HH:mm'];
  }
  convertDateTime(time: string | null | undefined, field: 'date_s' | 'date_time_s' | 'time_H_m' = 'date_time_s'): string {
    return this.time.formatTime(time, this.pattern(field));
  }
  /** A value as a text, numbers in the user's language. What is shaped like the server's dates and times shows in his pattern. */
  display(value: unknown): string {
    const text = typeof value === 'number' ? writtenNumber(value) : String(value ?? '');
    if (!/^\d{4}-\d\d-\d\d([ T]\d\d:\d\d(:\d\d)?)?$/.test(text)) return text;
    return this.convertDateTime(text, text.length > 10 ? 'date_time_s' : 'date_s');
  }
  /** The user's pattern in the letters of the date library. */
  pattern(field: 'date_s' | 'date_time_s' | 'time_H_m'): string {
    return this[field].replace(/y/g, 'YYYY').replace(/d/g, 'D');
  }

  /** The phone's own texts above a usual header. */
  normalHeader() {
    this.statusBar.textColor(this.light_mode ? 'black' : 'white');
  }
}
