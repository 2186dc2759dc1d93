import { createDecipheriv, createHmac, randomUUID } from 'node:crypto';
import type { Factory, Person } from './factory';
import type { Row } from './rows';
import { Refused } from './store';

/** The key with which the app seals the password of the sign-in; the app's own settings hold the same. */
const loginKey = '0123456789abcdef0123456789abcdef';
const HOUR = 3_600_000;

/** Who is signed in, with which tokens. */
export class Sessions {
  private tokens = new Map<string, { user: Person; until: number }>();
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
    const [id, time, random, seal] = String(refresh_token).split('.');
    const user = this.factory.people.find((p) => String(p.employee_id) === id);
    const valid = seal === sign(id, time, random) && Number(time) > (user?.signedOut ?? 0);
    if (!user || !valid) throw new Refused(401, { keys: 'unknown' });
    if (user.refused) throw new Refused(403, { code: user.refused });
    return this.start(user);
  }

  /** The user behind a bearer; one that ran out is to be refreshed. */
  user(authorization = ''): Person {
    const held = this.tokens.get(authorization.replace('Bearer ', ''));
    if (!held || held.until < Date.now()) throw new Refused(401, { keys: false });
    return held.user;
  }

  logout(user: Person) {
    user.signedOut = Date.now();
    for (const [token, held] of this.tokens) if (held.user === user) this.tokens.delete(token);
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
    const parts = [user.employee_id, Date.now(), randomUUID()] as const;
    const refresh_token = [...parts, sign(...parts)].join('.');
    this.tokens.set(jwt, { user, until: Date.now() + HOUR });
    return { refresh_token, data: { jwt, user: user.session, last_update: this.lastUpdate() } };
  }
}

/** Makes refresh tokens that outlive a restart of this server. */
const sign = (...parts: unknown[]) => createHmac('sha256', loginKey).update(parts.join('.')).digest('hex');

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
