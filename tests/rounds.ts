import { Locator, Page, Route } from '@playwright/test';

/**
 * Opens a page and tells what it asks for until something shows, round by round: what a round brings arrives only when the page
 * has asked for all that it can ask for without it.
 */
export async function rounds(page: Page, address: string, shows: Locator): Promise<string[][]> {
  await page.goto('about:blank'); // a former page asks for nothing more
  const rounds = [[address]];
  let asked: Route[] = [];
  await page.route('**', (route) => (route.request().isNavigationRequest() ? route.continue() : void asked.push(route)));
  await page.goto(address, { waitUntil: 'commit' });
  for (;;) {
    await page.waitForTimeout(100);
    await page.evaluate(() => new Promise((done) => requestIdleCallback(done)));
    if (await shows.isVisible()) break;
    if (!asked.length) continue;
    const round = asked;
    asked = [];
    rounds.push(round.map((route) => route.request().url()));
    await Promise.all(round.map((route) => route.continue()));
    await Promise.all(round.map(async (route) => (await route.request().response())?.finished()));
  }
  await page.unroute('**');
  return rounds;
}
