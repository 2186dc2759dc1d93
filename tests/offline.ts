import { App, Server, expect } from './support';

// What a technician does with what waits on the phone.

export const sync = (app: App) => app.button('Click to sync');
export const waiting = (app: App, count: number) => expect(app.button(`Details (${count})`)).toBeVisible();
/** The bar is gone from the page itself: behind a dialog that still closes, no button can be found anyway. */
export const allSent = (app: App) => expect(app.page.locator('app-sync-bar ion-footer').filter({ visible: true })).toHaveCount(0);
/** What the phone has stored of it: that outlives the app. */
export const stored = async ({ page }: App): Promise<string> => {
  const read = () => {
    const { Filesystem } = (window as any).Capacitor.Plugins;
    return Filesystem.readFile({ path: 'offline_changes.json', directory: 'DATA', encoding: 'utf8' }).catch(() => ({ data: '' }));
  };
  return (await page.evaluate(read)).data;
};
/** The page of a new work order, ready to be saved. */
export const fillNew = async (app: App, name: string, from = 'asset_id=3&asset=L1-FIL%20Filler%20L1') => {
  await app.signIn('tina', `/maintenance/work-order-create?${from}`);
  await app.input('Work order name').fill(name);
  await app.choose('Type', 'Breakdown');
  await app.choose('Priority', 'Today');
  await app.choose('Speciality', 'Mechanics');
  await app.choosePhoto();
  await expect(app.row('valve.png')).toBeVisible();
};
/** Opens the page of a new work order that waits on the phone: its request got lost, or only the answer. */
export const openNew = async (app: App, server: Server, name: string, answer: 'none' | 'lost') => {
  server.set({ config: { 6: 0, 21: '0', 62: '0', 89: 1 } });
  await fillNew(app, name);
  server.set({ match: 'POST maintenance/work_orders', answer });
  await app.button('Save').click();
  await app.answer('Ok');
  server.set({ clear: true });
  await app.open('/maintenance/work-order-list/i_created');
  await app.row('Not synced').click();
  await expect(app.button('Start')).toBeVisible();
};
/** The phone's storage fails, as the app's own script sees it; until the page loads anew, or so many times. */
export const breakStorage = ([method, times]: ['get' | 'put', number?]) => {
  const store = IDBObjectStore.prototype as any;
  const works = store[method];
  let left = times ?? Infinity;
  store[method] = function (...args: any[]) {
    if (String(args[0].path ?? args[0]).includes('offline_changes') && left-- > 0) throw new DOMException('Full', 'QuotaExceededError');
    return works.apply(this, args);
  };
};
