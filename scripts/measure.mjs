// node scripts/measure.mjs [folder …]: how the app starts over a mobile line, from `dist` or from several builds in turn.
import { createServer } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { gzipSync } from 'node:zlib';
import { chromium as browsers } from '@playwright/test';
import { register } from 'tsx/esm/api';
import { chromium } from './chromium.mjs';

// Has to run before the two imports below, which load TypeScript. That is why they are dynamic.
register();
const { startServer } = await import('../server/server.ts');
const { rounds } = await import('../tests/rounds.ts');

const RUNS = 5;
/**
 * Throughput counts in bytes per second, hence the division: 1.6 Mbit/s are 200,000 bytes. Latency
 * is in milliseconds.
 */
const LINE = { offline: false, latency: 150, downloadThroughput: 1.6e6 / 8, uploadThroughput: 0.8e6 / 8 };
const starts = {
  'first visit': { isFirst: true, shows: 'app-privacy-acceptance ion-button' },
  'sign-in page': { user: null, shows: 'app-login ion-button[type=submit]' },
  'home tab': { user: 'tina', shows: 'app-tab-1 app-tiles button' },
};

/** The stand-in server, with compressed replies. */
async function serve(dist) {
  const server = await startServer({ dist });
  const proxy = createServer(async (request, response) => {
    const { method, url, headers } = request;
    const body = method === 'POST' ? await buffer(request) : undefined;
    const reply = await fetch(server.url + url, { method, body, headers: { authorization: headers.authorization ?? '' } });
    // `fetch` has already unpacked the reply, so it is packed anew and labelled as gzip.
    const content = gzipSync(await reply.arrayBuffer());
    response.writeHead(reply.status, { 'content-type': reply.headers.get('content-type') ?? '', 'content-encoding': 'gzip' }).end(content);
  });
  // Port 0 lets the system pick a free one, so several builds can be served side by side.
  await new Promise((done) => proxy.listen(0, 'localhost', done));
  return { dist, server, url: `http://localhost:${proxy.address().port}` };
}

/** A browser in which nothing is kept but what an earlier visit has stored. */
async function visit({ server, url }, { user, isFirst, shows }, look) {
  // Each visit starts from the same server data, whatever the one before it changed.
  server.reset();
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'en-GB' });
  const page = await context.newPage();
  const stored = isFirst ? {} : { privacy_agreed: true, lang: 'en' };
  if (user) {
    const { refresh_token, data } = server.signIn(user);
    Object.assign(stored, { mobile_refresh_token: refresh_token, mobile_user: data.user });
  }
  // Storage belongs to an origin. The picture comes from the app's own, so values can be stored
  // before any code of the app runs.
  await page.goto(`${url}/assets/icon/app.svg`);
  await page.evaluate((values) => {
    sessionStorage.setItem('orb_started', '1'); // no cover over the first seconds
    for (const [key, value] of Object.entries(values)) localStorage.setItem(`CapacitorStorage.${key}`, JSON.stringify(value));
  }, stored);
  // An untimed visit lets the app store what it keeps for this user. Going back to the picture
  // ends the app before the measurement.
  if (user) {
    await page.goto(url);
    await page.locator(shows).first().waitFor();
    await page.goto(`${url}/assets/icon/app.svg`);
  }
  const line = await context.newCDPSession(page);
  await line.send('Network.enable');
  // Drops the files that the untimed visit loaded, while local storage stays.
  await line.send('Network.clearBrowserCache');
  const result = await look(page, line);
  await context.close();
  return result;
}

/**
 * Must be called before the app is opened: the line is slowed down and the script put in place
 * first.
 */
async function time(page, line, url, shows) {
  let bytes = 0;
  line.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength));
  await line.send('Network.emulateNetworkConditions', LINE);
  // Runs in the new page before its own scripts and looks once per frame until the element has a
  // height. `performance.now()` counts from the start of the navigation, so the value is the whole
  // waiting time.
  await page.addInitScript((shows) => {
    const look = () => (document.querySelector(shows)?.offsetHeight ? (window.shown = performance.now()) : requestAnimationFrame(look));
    look();
  }, shows);
  await page.goto(url, { waitUntil: 'commit' });
  const shown = await page.waitForFunction(() => window.shown);
  return { ms: await shown.jsonValue(), kb: bytes / 1024 };
}

const browser = await browsers.launch({ executablePath: chromium() });
const folders = process.argv.slice(2);
const builds = await Promise.all((folders.length ? folders : ['dist']).map(serve));
for (const [name, start] of Object.entries(starts)) {
  const times = builds.map(() => []);
  for (let run = 0; run < RUNS; run++) {
    // The builds take turns within each run, so that a machine growing slower affects them alike.
    for (const [i, build] of builds.entries()) {
      times[i].push(await visit(build, start, (page, line) => time(page, line, build.url, start.shows)));
    }
  }
  for (const [i, build] of builds.entries()) {
    // Files and rounds are counted in a visit of their own, without the slow line.
    const asked = await visit(build, start, (page) => rounds(page, build.url, page.locator(start.shows).first()));
    // The median by time: of five sorted runs the one at index 2. Its KB come from the same run.
    const { ms, kb } = times[i].sort((a, b) => a.ms - b.ms)[RUNS >> 1];
    const figures = `${asked.flat().length} files in ${asked.length} rounds, ${Math.round(kb)} KB, ${(ms / 1000).toFixed(2)} s`;
    console.log(`${name}, ${build.dist}: ${figures}`);
  }
}
// The servers are still listening and would keep the process alive.
process.exit();
