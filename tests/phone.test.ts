/*
 * Checks that the Android and iOS projects fit what the app uses, and that its pages leave room
 * for the phone's own bar. The first two tests compare files on disk and need no browser; their
 * paths count from the folder in which the tests are started. The table of features is the
 * expected side for both systems, so a new right has to be entered there as well as in the
 * projects. The last test measures real pages.
 */
import type { Locator } from '@playwright/test';
import { readFileSync, readdirSync } from 'node:fs';
import { expect, test } from './support';

const read = (path: string) => readFileSync(path, 'utf8');
/**
 * The pattern needs the g flag, or matchAll throws, and one group, which is the name that is kept.
 * Sorting makes the order in the file irrelevant, but a name found twice stays twice.
 */
const found = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, name]) => name).sort();

/** What the app does with the phone, the rights that Android asks for it, and those for which iOS names a reason. */
const features: { does: string; android?: string[]; ios?: string[] }[] = [
  { does: 'reach the server, also in the plant', android: ['INTERNET'], ios: ['NSLocalNetwork'] },
  { does: 'take photos and videos, scan codes', android: ['CAMERA'], ios: ['NSCamera'] },
  { does: 'record voice', android: ['RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS'], ios: ['NSMicrophone'] },
  { does: 'open the album', ios: ['NSPhotoLibrary', 'NSPhotoLibraryAdd'] },
  { does: 'read tags', android: ['NFC'], ios: ['NFCReader'] },
  { does: 'show notifications', android: ['POST_NOTIFICATIONS'] },
  { does: 'read meters', android: ['BLUETOOTH_SCAN', 'BLUETOOTH_CONNECT'], ios: ['NSBluetoothAlways'] },
  { does: 'read meters up to Android 11', android: ['BLUETOOTH', 'BLUETOOTH_ADMIN', 'ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'] },
];

test('the phone apps ask for the rights that the features need, for no others, and say why', () => {
  // Entries with "remove" later on the same line are left out: they take a right away that a
  // library would bring along. The dot doesn't cross line breaks, so such an entry has to stand on
  // one line.
  const asked = found(
    read('android/app/src/main/AndroidManifest.xml'),
    /<uses-permission android:name="android\.permission\.(\w+)"(?!.*remove)/g,
  );
  // Duplicates are kept on both sides, so a right that two features share may be listed under one
  // of them alone.
  expect(asked).toEqual(features.flatMap(({ android = [] }) => android).sort());

  const plist = read('ios/App/App/Info.plist');
  const languages = plist.match(/<key>CFBundleLocalizations<\/key>\s*<array>(.*?)<\/array>/s)![1];
  expect(languages.match(/<string>/g)).toHaveLength(readdirSync('src/assets/i18n').length); // iOS says "Cancel" in the others
  // The group gives back the fixed ending: NSCameraUsageDescription is found as NSCamera, the form
  // used in the table.
  const reasons = found(plist, /<key>(\w+)UsageDescription</g);
  expect(reasons).toEqual(features.flatMap(({ ios = [] }) => ios).sort());
  const { strings } = JSON.parse(read('ios/App/App/InfoPlist.xcstrings'));
  for (const reason of reasons) {
    const { en, 'zh-Hans': cn } = strings[`${reason}UsageDescription`].localizations;
    // The English text has to be the same in both files. The line break and the tab are part of
    // the comparison, so the layout of the plist counts too.
    expect(plist).toContain(`<key>${reason}UsageDescription</key>\n\t<string>${en.stringUnit.value}</string>`);
    // One Chinese character is enough to pass, but an English text left in its place fails.
    expect(cn.stringUnit.value).toMatch(/\p{Script=Han}/u);
  }
});

test('both phone projects hold the plug-ins of package.json: `npm run phone` has run since', () => {
  // A package counts as a plug-in when its own package.json names both an Android and an iOS part,
  // so the packages have to be installed before this runs.
  const plugins = Object.keys(JSON.parse(read('package.json')).dependencies).filter((name) => {
    const { capacitor } = JSON.parse(read(`node_modules/${name}/package.json`));
    return capacitor?.android && capacitor.ios;
  });
  // Makes sure that the filter finds plug-ins at all, since two empty lists would be equal as
  // well.
  expect(plugins).toContain('@capacitor/camera');
  const folders = /node_modules\/(@[\w-]+\/(?!android|ios)[\w-]+)/g;
  for (const file of ['android/capacitor.settings.gradle', 'ios/App/CapApp-SPM/Package.swift']) {
    expect(found(read(file), folders)).toEqual(plugins.sort());
  }
  const versions = ['core', 'android', 'ios'].map((name) => JSON.parse(read(`node_modules/@capacitor/${name}/package.json`)).version);
  expect(new Set(versions).size).toBe(1);
});

test('what can be tapped ends above the bar that the phone draws over the page', async ({ app, page }) => {
  const bar = 48;
  const phone = await page.context().newCDPSession(page);
  // This goes through Chromium's DevTools protocol, so the test needs a Chromium browser. The page
  // then sees a safe area of 48 pixels at its bottom edge.
  await phone.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: bar, bottomMax: bar } });
  // With a viewport 800 pixels high, for example, a button may end at 752 at the lowest. The
  // bottom edge measured below counts from the top of the viewport as well, so the two compare
  // directly.
  const free = page.viewportSize()!.height - bar;
  const end = (target: Locator) => target.evaluate((element) => element.getBoundingClientRect().bottom);
  await app.signIn('tina', '/request/request-create');
  expect(await end(app.button('Save'))).toBeLessThanOrEqual(free);
  await app.open('/tabs/tab1');
  expect(await end(page.locator('ion-tab-button').first())).toBeLessThanOrEqual(free);
});
