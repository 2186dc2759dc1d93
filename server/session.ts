import { createDecipheriv, randomUUID } from 'node:crypto';
import type { Factory, Person } from './factory';
import { Refused, Row } from './store';

/** The key with which the app seals the password of the sign-in; the app's own settings hold the same. */
const loginKey = '0123456789abcdef0123456789abcdef';
const HOUR = 3_600_000;
/** A refresh token just replaced still counts for a while: its successor may have been lost on the way. */
const GRACE = 30_000;

/** Who is signed in, with which tokens. */
export class Sessions {
  private tokens = new Map<string, { user: Person; until: number }>();
  private refreshTokens = new Map<string, { user: Person; until: number }>();
  private codes = new Map<string, string>();

  constructor(
    private factory: Factory,
    private lastUpdate: () => string,
  ) {}

  /** All tokens run out; the refresh tokens stay. */
  expire() {
    this.tokens.clear();
  }

  login({ user_email = '', hashed_password = '' }: Row): Row {
    const user = this.account(user_email);
    if (!user || open(hashed_password) !== user.password) throw new Refused(401, { keys: 'wrong' });
    if (user.refused) throw new Refused(403, { code: user.refused });
    return this.start(user);
  }

  /** A sign-in without the password, for tests. */
  enter(login: string): { refresh_token: string; data: { jwt: string; user: Row } } {
    return this.start(this.account(login)!) as ReturnType<Sessions['enter']>;
  }

  refresh({ refresh_token }: Row): Row {
    const held = this.refreshTokens.get(refresh_token);
    if (!held || held.until < Date.now()) throw new Refused(401, { keys: 'unknown' });
    if (held.user.refused) throw new Refused(403, { code: held.user.refused });
    held.until = Math.min(held.until, Date.now() + GRACE);
    return this.start(held.user);
  }

  /** The user behind a bearer; one that ran out is to be refreshed. */
  user(authorization = ''): Person {
    const held = this.tokens.get(authorization.replace('Bearer ', ''));
    if (!held || held.until < Date.now()) throw new Refused(401, { keys: false });
    return held.user;
  }

  logout(user: Person) {
    for (const tokens of [this.tokens, this.refreshTokens]) {
      for (const [token, held] of tokens) if (held.user === user) tokens.delete(token);
    }
  }

  /** Accounts that are a phone number get a code, known to the demo: 123456. Others get a link. */
  passwordLost({ user_email = '', send_otp }: Row): Row {
    const user = this.account(user_email);
    if (!user) throw new Refused(412, { message: 'This account is unknown.' });
    const otp_sent = !!send_otp && user_email === user.employee_phone;
    if (otp_sent) this.codes.set(user_email, '123456');
    return { data: { otp_sent, link: '' } };
  }

  passwordReset({ sms_otp, password1, password2, account }: Row): Row {
    const user = this.account(account);
    if (!user || !sms_otp || this.codes.get(account) !== sms_otp) throw new Refused(412, { message: 'The code is wrong or has run out.' });
    if (!password1 || password1 !== password2) throw new Refused(412, { message: 'The passwords differ.' });
    this.codes.delete(account);
    user.password = password1;
    return { data: { rowCount: 1 } };
  }

  private account(name: string): Person | undefined {
    const text = String(name).trim().toLowerCase();
    return this.factory.people.find(
      (p) => p.password && [p.login, p.employee_email, p.employee_phone].some((a) => a?.toLowerCase() === text),
    );
  }

  private start(user: Person): Row {
    const jwt = randomUUID();
    const refresh_token = randomUUID();
    this.tokens.set(jwt, { user, until: Date.now() + HOUR });
    this.refreshTokens.set(refresh_token, { user, until: Date.now() + 24 * 30 * HOUR });
    return { refresh_token, data: { jwt, user: user.session, last_update: this.lastUpdate() } };
  }
}

/** What the app sealed with AES-256-CBC: Base64 of the vector and the ciphertext. */
function open(sealed: string): string | undefined {
  try {
    const bytes = Buffer.from(sealed, 'base64');
    const cipher = createDecipheriv('aes-256-cbc', Buffer.from(loginKey), bytes.subarray(0, 16));
    return Buffer.concat([cipher.update(bytes.subarray(16)), cipher.final()]).toString();
  } catch {
    return undefined;
  }
}
