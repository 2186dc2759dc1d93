import { Locator, Page, test as base, errors, expect } from '@playwright/test';
import { demoUsers, startServer } from '../server/server';

export { expect };
export type Server = Awaited<ReturnType<typeof startServer>>;
export type DemoUser = (typeof demoUsers)[number]['login'];
const { password } = demoUsers[0];

const pixel = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
/** A photo, as a file chooser takes it. */
export const picture = { name: 'valve.png', mimeType: 'image/png', buffer: Buffer.from(pixel, 'base64') };

/** Something that waits until the test lets it happen. */
export function signal() {
  let give = () => {};
  const given = new Promise<void>((resolve) => (give = resolve));
  return { given, give };
}

/** The app on a phone, as its user handles it. */
export class App {
  constructor(
    readonly page: Page,
    private server: Server,
  ) {}

  /** The page on top, or the modal over it, also while that opens or closes. */
  get top(): Locator {
    return this.page.locator('ion-modal, ion-router-outlet > .ion-page:not(.ion-page-hidden):not(:has(ion-router-outlet))').last();
  }
  /** What looks like one; some are links. Also behind an alert or a cover: only what is gone from the page counts as hidden. */
  button(name: string | RegExp): Locator {
    const found = { name, includeHidden: true };
    const link = this.top.locator('ion-button').getByRole('link', found);
    return this.reachable(this.top.getByRole('button', found).or(link).filter({ visible: true }).first());
  }
  row(text: string | RegExp): Locator {
    return this.reachable(this.top.locator('.orb-row, ion-item').filter({ hasText: text, visible: true }).first()); // a row's own buttons stand beside its item
  }
  input(label: string | RegExp): Locator {
    return this.reachable(this.top.getByLabel(label).locator('visible=true').first());
  }
  /** Is tapped and filled only when no cover lies over it, and is looked for anew if the page has changed meanwhile. */
  reachable(target: Locator): Locator {
    const isFree = () => !document.querySelector('ion-loading');
    const once = async (act: (timeout: number) => Promise<void>, tries = 4): Promise<void> => {
      await this.page.waitForFunction(isFree);
      return act(4000).catch((e) => {
        if (tries < 2 || !(e instanceof errors.TimeoutError)) throw e;
        return once(act, tries - 1);
      });
    };
    const click = target.click.bind(target);
    const fill = target.fill.bind(target);
    /** A tap that has landed is none that failed, however late the page is to say so: it isn't repeated. */
    const tap = async (timeout: number, options?: object) => {
      const tap = `tap-${Math.random()}`;
      const note = (element: Element, tap: string) =>
        element.addEventListener('click', () => sessionStorage.setItem('tap', tap), { once: true, capture: true });
      await target.evaluate(note, tap, { timeout });
      await click({ timeout, ...options }).catch(async (e) => {
        if ((await this.page.evaluate(() => sessionStorage.getItem('tap'))) !== tap) throw e;
      });
    };
    return Object.assign(target, {
      click: (options?: object) => once((timeout) => tap(timeout, options)),
      fill: (text: string) => once((timeout) => fill(text, { timeout })),
    });
  }
  /** Leaves the page or the modal on top; what is tapped next stands on the one below. */
  async back() {
    const left = (await this.top.elementHandle())!;
    await this.button(/^back$/i).click();
    await left.waitForElementState('hidden');
  }
  /** Fills a field by its picker. */
  async choose(field: string | RegExp, choice: string) {
    await this.row(field).click();
    await this.row(choice).click();
  }
  /** A day of the month that a calendar shows; others wait beside it. Before it is ready it lies there unseen, a month behind. */
  day(day: number): Locator {
    return this.page.locator(`ion-datetime.datetime-ready .calendar-month:nth-child(2) [data-day="${day}"]`);
  }
  /** Chooses photos where a button asks for them. */
  async choosePhoto({ by = this.button('Open Album'), names = [picture.name] } = {}) {
    const chooser = this.page.waitForEvent('filechooser');
    await by.click();
    await (await chooser).setFiles(names.map((name) => ({ ...picture, name })));
  }
  /** Chooses a filter above a list: of the rows that stand there, one stays and another one goes. */
  async narrow(filter: string | RegExp, stays: string | RegExp, goes: string | RegExp) {
    await expect(this.row(goes)).toBeVisible();
    await this.top.locator('ion-segment-button', { hasText: filter }).first().click();
    await expect(this.row(goes)).toBeHidden(); // also while the list is read
    await expect(this.row(stays)).toBeVisible();
    await expect(this.row(goes)).toBeHidden();
  }
  toast(text: string | RegExp): Locator {
    return this.page.locator('ion-toast').filter({ hasText: text });
  }
  alert(text: string | RegExp = ''): Locator {
    return this.page.locator('ion-alert').filter({ hasText: text });
  }
  /** Answers the question that is asked. */
  async answer(button: string | RegExp, entered?: string) {
    const alert = this.page.locator('ion-alert').last();
    if (entered !== undefined) await alert.locator('input').fill(entered);
    const name = typeof button === 'string' ? new RegExp(`^${button}$`, 'i') : button;
    const press = alert.getByRole('button', { name });
    const id = await press.evaluate((element) => element.closest('ion-alert')!.id);
    await press.click();
    await expect(this.page.locator(`[id="${id}"]`)).toBeHidden(); // the next one may be there already
  }

  /** Somebody else was faster: the user hears that he has to look again. */
  async look() {
    const told = this.alert('has changed since');
    await told.getByRole('button').click();
    await expect(told).toHaveCount(0);
  }

  /** Signs by hand. */
  async draw(pad = this.top.locator('canvas').last()) {
    await pad.hover({ position: { x: 40, y: 40 } });
    const { x, y } = (await pad.boundingBox())!;
    await this.page.mouse.down();
    await this.page.mouse.move(x + 150, y + 90, { steps: 5 });
    await this.page.mouse.up();
  }

  /** Opens a page as somebody who signed in before; whoever used the app until now is forgotten. */
  async signIn(user: DemoUser, path = '/tabs') {
    const { refresh_token, data } = this.server.signIn(user);
    const stored = { mobile_refresh_token: refresh_token, mobile_user: data.user, privacy_agreed: true, lang: 'en' };
    await this.open('/assets/i18n/en.json');
    await this.page.evaluate((values) => {
      localStorage.clear();
      sessionStorage.setItem('orb_started', '1'); // no cover over the first seconds
      for (const [key, value] of Object.entries(values)) localStorage.setItem(`CapacitorStorage.${key}`, JSON.stringify(value));
    }, stored);
    await this.open(path);
  }
  async open(path: string) {
    await this.page.goto(this.server.url + path);
  }
  /** Goes on to a page without a new start, as a notification leads there. */
  async follow(path: string) {
    await this.page.evaluate((path) => {
      history.pushState({}, '', path);
      dispatchEvent(new PopStateEvent('popstate', { state: {} }));
    }, path);
  }
}

export const test = base.extend<{ app: App }, { server: Server }>({
  server: [
    async ({}, use) => {
      const server = await startServer({ dist: process.env['DIST'] ?? 'dist-test' });
      await use(server);
      await server.close();
    },
    { scope: 'worker' },
  ],
  app: async ({ browser, page, server }, use, test) => {
    server.reset();
    await page.addInitScript(() => {
      const tests = new CSSStyleSheet();
      tests.replaceSync('.orb-changing::after { display: none }'); // they read faster than people
      document.adoptedStyleSheets.push(tests);
    });
    const said: string[] = [];
    page.on('console', (message) => said.push(`${message.type()}: ${message.text()}`));
    page.on('pageerror', (error) => said.push(`error: ${error.message}`));
    await use(new App(page, server));
    // The phones of other people would go on asking the server, which serves the next test by then.
    for (const context of browser.contexts()) if (context !== page.context()) await context.close();
    if (test.status !== test.expectedStatus) console.log(`The page said:\n${said.join('\n')}`);
    expect(server.refused, 'what no server could take, though the test did not ask for it').toEqual([]);
  },
});

export { password };
