/*
 * Tests signing in, renewing and ending a session with the real services, interceptor and storage;
 * the dialogs, the translations and the server are replaced. `answer` plays the server: a sign-in
 * or renewal raises `jwt` and hands out tokens with that number, and only the newest bearer is
 * accepted. A test therefore raises `jwt` to let the session expire, puts replies in `answers` to
 * make a path fail, and reads from `calls` and `shown` what was sent and which errors reached the
 * user.
 */
import {
  HttpBackend,
  HttpClient,
  HttpErrorResponse,
  HttpRequest,
  HttpResponse,
  provideHttpClient,
  withInterceptors,
} from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, throwError } from 'rxjs';
import { BasicService } from './basic.service';
import { DialogService } from './dialog.service';
import { sessionInterceptor } from './session.interceptor';
import { StorageService } from './storage.service';
import { TranslationService } from './translation.service';
import { UrlService } from './url.service';
import { UserService } from './user.service';

/**
 * A status of 0 means that no answer came at all.
 */
interface Answer {
  status: number;
  body?: unknown;
}

/**
 * Signing in with the stored token; the path without "login" renews a session that is already
 * running.
 */
const SIGN_IN = 'auth/refresh?no_error=true&login=1';
const REFRESH = 'auth/refresh?no_error=true';
const BASIC_DATA = 'admin/basic_data?from=mobile';
/**
 * Sign-ins report this date and `keepCopy` uses it too, so a copy counts as current unless a test
 * dates it back.
 */
const UPDATED = '2026-03-01 08:00:00';
const credentials = { username: 'tina', password: 'secret' };
/** What a guest network says in the server's place. */
const PAGE = '<html>Please accept our terms</html>';
const tina = { id: 7, code: 'E7', name: 'Tina Berg' };

describe('UserService', () => {
  let userService: UserService;
  let http: HttpClient;
  let storage: StorageService;
  let shown: unknown[];
  let calls: string[];
  // Replies by path, query included, that go before the usual ones.
  let answers: Record<string, Answer>;
  /** The only bearer that the server knows, and what it says to others. */
  let jwt: number;
  let keys: unknown;
  // The refresh token sent with the last renewal.
  let renewedWith: unknown;

  function answer(request: HttpRequest<unknown>): Answer {
    // Needs a server's address in front of "/api/v1/"; `get` below gives none and relies on the
    // interceptor for it.
    const path = request.url.split('/api/v1/')[1];
    calls.push(path);
    if (path === REFRESH) renewedWith = (request.body as { refresh_token: string }).refresh_token;
    if (answers[path]) return answers[path];
    if (path === 'login' || path.startsWith('auth/refresh')) {
      // Raised once, then used again, so both tokens bear the same number: from 1 come "token 2"
      // and "jwt 2".
      return { status: 200, body: { refresh_token: `token ${++jwt}`, data: { jwt: `jwt ${jwt}`, user: tina, last_update: UPDATED } } };
    }
    // Sign-in and renewal are answered above, since they have to work without a valid bearer.
    if (request.headers.get('Authorization') !== `Bearer jwt ${jwt}`) return { status: 401, body: { keys } };
    return { status: 200, body: { data: { last_update: UPDATED, config: [{ id: 29, value: 'server' }] } } };
  }

  beforeEach(async () => {
    localStorage.clear();
    // The counter starts at 1 to go with the "token 1" stored below.
    [shown, calls, answers, jwt, keys] = [[], [], {}, 1, false];
    // `HttpClient` reports a failed status as an error of the stream, so the replaced backend has
    // to do so as well.
    const handle = (request: HttpRequest<unknown>) => {
      const { status, body } = answer(request);
      return status === 200 ? of(new HttpResponse({ body })) : throwError(() => new HttpErrorResponse({ status, error: body }));
    };
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptors([sessionInterceptor])),
        { provide: HttpBackend, useValue: { handle } },
        { provide: DialogService, useValue: { handle_error: (e: unknown) => shown.push(e), stdAlert: async () => {} } },
        { provide: TranslationService, useValue: { use: async () => {} } },
      ],
    });
    userService = TestBed.inject(UserService);
    http = TestBed.inject(HttpClient);
    storage = TestBed.inject(StorageService);
    // A browser has no protected store: without `inBrowser` nothing would be kept, and the tests
    // would start with nobody signed in.
    await storage.setSecret('mobile_refresh_token', 'token 1', { inBrowser: true });
    await storage.set('mobile_user', tina);
  });

  // Writes the settings as if left by an earlier run. Their value "copy", against the server's
  // "server", tells later which ones are in use.
  const keepCopy = (owner: number, last_update = UPDATED) => {
    localStorage.setItem('last_bd_user', String(owner));
    localStorage.setItem('basic_data_velto', JSON.stringify({ last_update, config: [{ id: 29, value: 'copy' }] }));
  };
  const settings = () => TestBed.inject(BasicService).getConfig(29);
  const get = (path: string) => firstValueFrom(http.get(`api/v1/${path}`));

  // By the server's answer: signing in again with stored data, without, and by password. A number is the failure's status.
  const signedIn = 'jwt 2';
  // Stands in place of a bearer when the app starts on stored data alone.
  const offline = 'offline_token';
  it.each([
    ['200', { status: 200 }, signedIn, signedIn, signedIn],
    ['401', { status: 401, body: { keys: 'wrong' } }, 401, 401, 401],
    ['400', { status: 400 }, 401, 401, 400],
    ['403', { status: 403, body: {} }, 401, 401, 403],
    ['403, locked', { status: 403, body: { code: 590 } }, 403, 403, 403],
    ['403, from outside', { status: 403, body: { code: 591 } }, 403, 403, 403],
    ['400 with a page', { status: 400, body: PAGE }, offline, 0, 0],
    ['401 with a page', { status: 401, body: PAGE }, offline, 0, 0],
    ['403 with a page', { status: 403, body: PAGE }, offline, 0, 0],
    ['500', { status: 500 }, offline, 500, 500],
    ['504', { status: 504 }, offline, 504, 504],
    ['no answer', { status: 0 }, offline, 0, 0],
  ] as const)('signs in when the server says %s', async (_, reply, withStored, without, byPassword) => {
    // Both ways of signing in get the same reply, so the columns differ only by what the phone has
    // stored.
    if (reply.status !== 200) answers = { [SIGN_IN]: reply, login: reply };
    const outcome = async (typed?: typeof credentials) => {
      // Nothing of the outcome before may count, and with the counter back at 1 a success gives
      // "jwt 2" again.
      userService.access_token = userService.refresh_token = null;
      jwt = 1;
      return userService.login(typed).then(
        () => userService.access_token,
        (e) => e.status,
      );
    };
    expect(await outcome()).toBe(without);
    // Puts back the token, whatever the first attempt has left in the store.
    await storage.setSecret('mobile_refresh_token', 'token 1', { inBrowser: true });
    keepCopy(tina.id);
    expect(await outcome()).toBe(withStored);
    expect(await outcome(credentials)).toBe(byPassword);
  });

  it.each(['mobile_refresh_token', 'mobile_user'])('asks the server nothing when nobody signed in before: no %s', async (key) => {
    await storage.remove(key);
    expect([await userService.login(), calls]).toEqual([false, []]);
  });

  it("works with this user's settings only, and with the newest", async () => {
    // The copy belongs to user 8 and Tina is 7: her settings must come from the server, and if
    // that fails, so does the sign-in.
    keepCopy(8);
    answers = { [BASIC_DATA]: { status: 500 } };
    await expect(userService.login(credentials)).rejects.toMatchObject({ status: 500 });

    answers = {};
    await userService.login(credentials);
    expect(settings()).toBe('server');

    keepCopy(tina.id);
    calls = [];
    await userService.login(credentials);
    // Her own copy is as new as the server's date, so the settings aren't requested.
    expect([settings(), calls]).toEqual(['copy', ['login']]);

    // A day older than what the server reports: the copy is replaced.
    keepCopy(tina.id, '2026-02-28 08:00:00');
    await userService.login();
    expect(settings()).toBe('server');
  });

  it('sends no settings or token of one server to another', async () => {
    keepCopy(tina.id);
    const urls = TestBed.inject(UrlService);
    // `true` means https, and the spaces and the closing slash have to go. The second address is
    // empty, so choosing it is refused.
    const config = { server_id: '1', server1_http: true, server1_ip: ' plant.example:8443/ ', server2_http: 'http', server2_ip: '' };
    await urls.setUrl(config);
    expect(urls.purl).toBe('https://plant.example:8443');
    expect(TestBed.inject(BasicService).getCopy(tina.id)).toBeUndefined();
    expect(await storage.getSecret('mobile_refresh_token')).toBeNull();
    await expect(urls.setUrl({ ...config, server_id: '2' })).rejects.toThrow('DIALOG.MANDATORY_FIELD_EMPTY');
    // The refusal came before anything was stored, so the first choice still holds.
    expect(await urls.getUrl()).toMatchObject({ server_id: '1', serviceURL: urls.purl });
    await urls.setUrl({ ...config, server_id: '2', server2_ip: '10.0.0.7' });
    expect(urls.purl).toBe('http://10.0.0.7');
  });

  it('leaves no ended session behind when signing in again fails', async () => {
    await userService.login(credentials);
    answers = { login: { status: 0 } };
    await expect(userService.signIn(credentials)).rejects.toThrow();
    await userService.logoutLocally();
    // The first session's token would otherwise sign the user in again at the next start.
    expect(await storage.getSecret('mobile_refresh_token')).toBeNull();
  });

  it('renews an expired token once for all calls, and connects after a start without a network', async () => {
    keepCopy(tina.id);
    answers = { [SIGN_IN]: { status: 0 } };
    let connected = 0;
    userService.online.subscribe(() => connected++);
    await userService.login();
    expect(connected).toBe(0);

    calls = [];
    await Promise.all(['a', 'b', 'c'].map(get));
    // Three calls are refused, one renewal serves them all, and each is sent again: seven
    // requests. Sorted, because their order isn't fixed.
    expect(calls.sort()).toEqual(['a', 'a', REFRESH, 'b', 'b', 'c', 'c'].sort());
    // The one error shown is that of the start without an answer; the refused calls show none.
    expect([connected, shown]).toEqual([1, [expect.objectContaining({ status: 0 })]]);

    jwt++; // expired
    keys = 'L109';
    // The token in the store is newer than the one in memory, and the renewal has to send the
    // stored one.
    await storage.setSecret('mobile_refresh_token', 'renewed by another tab', { inBrowser: true });
    expect(await get('a')).toMatchObject({ data: {} });
    expect([renewedWith, await storage.get('lang')]).toEqual(['renewed by another tab', 'en']); // the phone's language
  });

  // Nothing but the sign-in server's own refusal says that a session has ended: whatever was to be sent can wait.
  it.each([
    ['401', { status: 401 }, 401, false],
    ['400', { status: 400 }, 401, false],
    ['403', { status: 403, body: {} }, 401, false],
    ['403, locked', { status: 403, body: { code: '590' } }, 401, false],
    ['403, from outside', { status: 403, body: { code: 591 } }, 0, true],
    ['401 with a page', { status: 401, body: PAGE }, 0, true],
    ['500', { status: 500 }, 0, true],
    ['no answer', { status: 0 }, 0, true],
  ])('tells all calls the same when renewing the session gives %s', async (_, reply, status, noAnswer) => {
    await userService.login(credentials);
    // The bearer just received is "jwt 2" and the server now wants 3, so the calls below are
    // refused and need a renewal.
    jwt++;
    answers = { [REFRESH]: reply };
    const failures = await Promise.all(['a', 'b', 'c'].map((path) => get(path).catch((e) => e)));
    // Callers see 0 and `noAnswer` even where the server did reply, with 500 or code 591 for
    // example: they can tell "try later" from "signed out".
    expect(failures).toEqual(Array(3).fill(expect.objectContaining({ status, noAnswer })));
  });

  it("leaves another user's session alone, who has signed in in another tab", async () => {
    const stored = () => storage.getSecret('mobile_refresh_token');
    const reply = { refresh_token: 'his', data: { jwt: 'his', user: { id: 8 } } };
    await userService.login(credentials);
    // The renewal comes back with user 8, though Tina is signed in here.
    answers = { [REFRESH]: { status: 200, body: reply } };
    jwt++;
    get('a'); // is never answered: the page loads anew
    await vi.waitFor(async () => expect(await stored()).toBe('his'));
    // This tab must not go on as the other user: its bearer and user stay as they were while the
    // store already holds his.
    expect([userService.access_token, userService.user.id]).toEqual(['jwt 2', tina.id]);

    await storage.set('mobile_user', reply.data.user);
    // The stored user is no longer the one of this tab, so signing out here must leave the stored
    // token.
    await userService.logoutLocally();
    expect(await stored()).toBe('his');
  });

  it("speaks the phone's language", () => {
    const phone = vi.spyOn(navigator, 'language', 'get');
    // The region decides between the Chinese tables, also with a script in between. A language
    // without a table, like Portuguese, gives "cn".
    const languages = { 'zh-CN': 'cn', 'zh-HK': 'hk', 'zh-Hant-HK': 'hk', 'fr-FR': 'fr', en: 'en', 'ko-KR': 'kr', 'pt-PT': 'cn' };
    for (const [tag, code] of Object.entries(languages)) {
      phone.mockReturnValue(tag);
      expect(userService.getPhoneLanguage(), tag).toBe(code);
    }
    const dates = {
      'de-DE': ['5/3/2024', '05/03/2024 14:07'],
      'zh-CN': ['2024-3-5', '2024-03-05 14:07'],
      en: ['2024/3/5', '2024/03/05 14:07'],
    };
    for (const [tag, texts] of Object.entries(dates)) {
      phone.mockReturnValue(tag);
      // Has to follow the change of language, as the format is set here and not at each
      // conversion.
      userService.setTimeFormat();
      expect((['date_s', 'date_time_s'] as const).map((field) => userService.convertDateTime('2024-03-05 14:07:00', field))).toEqual(texts);
    }
    // Still in the format of "en", the last language of the loop above. A date inside a longer
    // text, as in "PR-2024-03-05", is left alone.
    const written = ['2024-03-05 14:07:00', '2024-03-05', '0000-00-00', 'PR-2024-03-05', 3, null];
    expect(written.map((value) => userService.display(value))).toEqual(['2024/03/05 14:07', '2024/3/5', '', 'PR-2024-03-05', '3', '']);
    phone.mockRestore();
  });

  it('knows what the user may do', () => {
    userService.setUser({
      id: 0,
      user_rights: [{ p: 17, m: 4, u: '2' }],
      workflows: [
        { i: 1, v: 1 },
        { i: 2, v: 'PM,CM' },
      ],
      jsWorflows: [{ page_id: 2, valid_id: 30 }],
    });
    // An id of 0 is no user.
    expect(userService.getUserId()).toBe(-1);
    expect([17, 18].map((page) => userService.getUserRight(page))).toEqual([2, 0]);
    expect([1, 3].map((number) => userService.getWorkflow(number))).toEqual([1, 0]);
    // The valid id comes first, then the page.
    expect([userService.getJsWorkflow(30, 2), userService.getJsWorkflow(30, 3)]).toEqual([1, 0]);
    // One row for each type, one column for each workflow. A grant of 1 holds for any type, a list
    // only for the codes in it: "C" doesn't match "CM".
    const grants = ['CM', 'INSP', 'C'].map((type) => [1, 2, 3].map((number) => userService.getWorkFlowByCode(number, type)));
    expect(grants).toEqual([
      [1, 1, 0],
      [1, 0, 0],
      [1, 0, 0],
    ]);
  });
});
