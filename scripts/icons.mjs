// node scripts/icons.mjs: draws src/assets/icon/app.svg as icons and start pictures of the phone apps, after it was changed.
// The colours behind it stand in the projects: colors.xml (Android) and Start.colorset (iOS).
import { mkdirSync, readFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { chromium as browsers } from '@playwright/test';
import { chromium } from './chromium.mjs';

const drawing = readFileSync('src/assets/icon/app.svg', 'utf8');
const RES = 'android/app/src/main/res';
const ASSETS = 'ios/App/App/Assets.xcassets';
const densities = { mdpi: 1, hdpi: 1.5, xhdpi: 2, xxhdpi: 3, xxxhdpi: 4 };

const browser = await browsers.launch({ executablePath: chromium() });
const page = await browser.newPage();

/** `drawn`: how large the drawing is on a picture of that size. Its ground, the first shape, fills the picture or is left out. */
async function draw(path, size, drawn, { ground = false } = {}) {
  mkdirSync(dirname(path), { recursive: true });
  await page.setViewportSize({ width: size, height: size });
  await page.setContent(`<style>
    body { overflow: hidden }
    svg { position: absolute; top: 50%; left: 50%; width: ${drawn}px; height: ${drawn}px; translate: -50% -50%; overflow: visible }
    svg > :first-child { ${ground ? 'scale: 9; transform-origin: center' : 'display: none'} }
  </style>${drawing}`);
  await page.screenshot({ path, omitBackground: !ground });
}

for (const [density, scale] of Object.entries(densities)) {
  await draw(`${RES}/mipmap-${density}/ic_launcher_foreground.png`, 108 * scale, 72 * scale);
  await draw(`${RES}/drawable-${density}/start.png`, 288 * scale, 192 * scale);
  await draw(`${RES}/drawable-${density}/ic_notice.png`, 24 * scale, 30 * scale);
}
await draw(`${ASSETS}/AppIcon.appiconset/icon.png`, 1024, 1024, { ground: true });
await draw(`${ASSETS}/AppIcon.appiconset/icon-dark.png`, 1024, 1024);
await draw(`${ASSETS}/AppIcon.appiconset/icon-tinted.png`, 1024, 1024);
for (const scale of [1, 2, 3]) await draw(`${ASSETS}/Start.imageset/start-${scale}x.png`, 192 * scale, 192 * scale);
await browser.close();
