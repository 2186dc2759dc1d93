// Finds Chromium for the browser tests: in CHROMIUM, on the PATH, or as Debian's package, which root may install. The shell
// without a window is the quickest by far.
import { execSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const INSTALL = 'apt-get update -qq && apt-get install -y -qq chromium-headless-shell fonts-noto-cjk';

function find() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = (process.env.PATH ?? '').split(delimiter);
  const places = NAMES.flatMap((name) => folders.map((folder) => join(folder, name)));
  return places.find((place) => {
    try {
      accessSync(place, constants.X_OK);
      return true;
    } catch {
      return false;
    }
  });
}

export function chromium() {
  const found = find();
  if (found) return found;
  if (process.getuid?.() !== 0) {
    console.error(`The browser tests need Chromium. Name yours in CHROMIUM, or let root install it:\n\n  ${INSTALL}\n`);
    process.exit(1);
  }
  console.log('Installing Chromium …');
  execSync(INSTALL, { stdio: ['ignore', 'ignore', 'inherit'], env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } });
  return find();
}
