/*
 * Opens many pages of the app and collects what makes them hard to read or to use: violations
 * found by axe in the light and the dark theme, and layout faults found by a scan inside the
 * browser. Each group of addresses is one test that gathers its faults in a list and expects it to
 * be empty at the end, so one run can name several. Two tests on a small phone follow, for
 * confirming a date and for tapping a row after a search.
 */
import AxeBuilder from '@axe-core/playwright';
import { WORK } from '../server/factory/work-orders';
import { expect, test } from './support';

/**
 * Each inner array becomes one test named after its first address. These must differ, because
 * Playwright refuses two tests of the same title in a file.
 */
const pages = [
  ['/tabs/tab1', '/tabs/tab2', '/tabs/tab4', '/menu1', '/homepage-search-modal', '/request/request-list/all', '/request/request-view/543'],
  [
    '/request/request-create',
    '/maintenance/work-order-list/confirm',
    '/maintenance/work-order-filter',
    `/maintenance/work-order-execute/${WORK.finished}`,
    '/maintenance/permits/5',
    '/maintenance/history/944',
    '/maintenance/wo-improvement/list/all',
    '/maintenance/wo-issue/main/754',
  ],
  [
    '/assets/register-list',
    '/assets/register/P%20101',
    '/assets/asset-inventory/INV-0006',
    '/stock/spare-parts-list',
    '/stock/issue/ISS-0040',
    '/life_cycle/purchases',
  ],
  ['/collaboration/notification', '/collaboration/chat-discussion/1', '/collaboration/chat-group/2', '/collaboration/chat-create'],
  [
    '/life_cycle/installations/IN-26-005',
    '/life_cycle/pre-acceptance/PA-26-010',
    '/operation/disposal-list',
    '/operation/disposal/DI-26-003/details/60',
  ],
  ['/purchase/requisition/REQ-0068', '/purchase/supplier/SUP-01'],
  ['/assets/moulds/MLD-05', '/moulds/moulds-issue-list', '/moulds/moulds-issue/MIS-0006'],
  ['/reports/report-monthly-digest', '/reports/report-customized-list', '/reports/report-customized-details/1'],
  ['/engineering/projects/PRJ-032', '/engineering/maintenance-plans/MP-001', '/engineering/mp-groups/1'],
  ['/risks/exams/7', '/risks/trainings-list', '/risks/certificate/1', '/risks/work-permits/HGT', '/admin/accounts-create'],
  ['/blocks', '/blocks?show=form', '/blocks?show=states', '/blocks?show=charts', `/lines/${WORK.preventive}`, '/select-user-batch-modal'],
];
/**
 * runOnly selects rules by tag. The two named below carry none of these tags, so they have to be
 * switched on one by one.
 */
const rules = {
  runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
  rules: { 'page-has-heading-one': { enabled: true }, 'aria-dialog-name': { enabled: true } },
};

/** What people stumble over: small buttons, broken words, contents beyond the edge, titles that aren't heard. */
const stumbles = (page: HTMLElement) => {
  // Runs in the page through evaluate, so only the argument and the browser's globals are at hand.
  const found: string[] = [];
  // What scrolls sideways or is hidden may reach beyond the edge. closest() skips these elements
  // and everything within them.
  const scrolled = 'ion-segment, .orb-scroll, .slider, .ql-toolbar, app-chart, app-chart-reading, [aria-hidden=true], .orb-hidden';
  const tell = (fault: string, element: Element) =>
    found.push(`${fault}: ${element.localName} "${element.textContent.trim().slice(0, 60)}"`);
  for (const element of page.querySelectorAll<HTMLElement>('*')) {
    if (!element.checkVisibility() || element.closest(scrolled)) continue;
    const { width, height, right } = element.getBoundingClientRect();
    if (right > innerWidth + 1) tell('beyond the edge', element);
    // The shorter side counts: a button of 120 by 40 pixels is told, one of 44 by 44 is not.
    if (element.matches('button, ion-button, ion-back-button, ion-select') && Math.min(width, height) < 43.5) tell('small', element);
    // The heading lies in the shadow root, which a query from outside does not enter.
    if (element.matches('ion-item-divider') && !element.shadowRoot!.querySelector('[role=heading]')) tell('no heading', element);
    for (const text of element.childNodes) {
      if (!(text instanceof Text)) continue;
      // A word of 13 letters or more does not match, so it may be broken.
      for (const word of text.data.matchAll(/\b[a-z]{3,12}\b/gi)) {
        const range = new Range();
        range.setStart(text, word.index);
        range.setEnd(text, word.index + word[0].length);
        // A range has a rectangle for each line it touches. Tops of 100 and 124 make a set of two,
        // so the word is broken; equal tops collapse into one.
        if (new Set([...range.getClientRects()].map(({ top }) => top)).size > 1) tell(`broken "${word[0]}"`, element);
      }
    }
  }
  return found;
};

for (const addresses of pages) {
  test(`${addresses[0]} and others are read by everybody, in both themes`, async ({ app, page }) => {
    // Triples the time limit, as a group has up to eight addresses, each checked in two themes and
    // two letter sizes.
    test.slow();
    const faults: string[] = [];
    for (const address of addresses) {
      await app.signIn('martin', address);
      await expect(app.top.locator('h1')).not.toBeEmpty();
      await page.waitForLoadState('networkidle');
      for (const theme of ['light', 'dark']) {
        // The second argument sets the class instead of flipping it, so "light" is light whatever
        // came before.
        await page.evaluate((dark) => document.body.classList.toggle('dark', dark), theme === 'dark');
        await page.waitForTimeout(400); // some colours change slowly
        const { violations } = await new AxeBuilder({ page }).options(rules).analyze();
        for (const { id, nodes } of violations) faults.push(...nodes.map(({ html }) => `${address} ${theme} ${id}: ${html}`));
      }
      const size = page.viewportSize()!;
      for (const letters of ['100%', '200%']) {
        await page.addStyleTag({ content: `html { font-size: ${letters} }` });
        faults.push(...(await app.top.evaluate(stumbles)).map((fault) => `${address} ${letters} ${fault}`));
        // Comes at the end of a round: 100% is measured at the usual size, 200% on the narrow
        // screen.
        await page.setViewportSize({ width: 360, height: 640 });
      }
      // Otherwise axe would check the next address on the narrow screen.
      await page.setViewportSize(size);
    }
    expect(faults).toEqual([]);
  });
}

test.describe('on a small phone', () => {
  test.use({ viewport: { width: 360, height: 640 } });

  test('a date is confirmed with letters twice as large', async ({ app, page }) => {
    await app.signIn('martin', '/request/request-create');
    await page.addStyleTag({ content: 'html { font-size: 200% }' });
    await app.row('Failure time').click();
    await app.day(1).click();
    // The whole button has to be visible; by default a single pixel would do.
    await expect(app.button('Ok')).toBeInViewport({ ratio: 1 });
    await app.button('Ok').click();
    await expect(app.row('Failure time')).toContainText(/\/01 \d\d:\d\d/);
  });

  test('the row tapped after a search is the one that opens', async ({ app }) => {
    await app.signIn('martin', '/request/request-list/all');
    await app.top.getByRole('searchbox').tap();
    const row = app.row('Filler L3');
    const title = await row.locator('h2').innerText();
    // The press lasts 100 ms. If the list moved while the search field loses the focus, another
    // row would lie under the finger at its release.
    await row.click({ delay: 100, position: { x: 100, y: 10 } });
    await expect(app.top.getByRole('heading', { level: 1 })).toBeFocused(); // where a screen reader goes on
    await expect(app.row(title)).toBeVisible();
  });
});
