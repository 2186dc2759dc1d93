/*
 * Drives the app in a browser against a test server and follows attachments from the file chooser
 * to upload, retry, opening and deletion. Each test signs in on a page with attachments, holds
 * back or spoils chosen replies through `server.set`, and then compares what the page shows with
 * `server.factory.files` and the calls in `server.log`. The factory's records are live objects
 * that tests both prepare and read back, so preparation comes before the page that shows them is
 * opened. Files and log grow as a test runs, which is why counts are taken before a step and
 * compared after it.
 */
import { WORK } from '../server/factory/work-orders';
import { stored } from './offline';
import { expect, picture, signal, test } from './support';

test('a photo is taken, sent with an expired token, seen and deleted', async ({ app, page, server }) => {
  await app.signIn('tina', `/queue/${WORK.preventive}`);
  // The wait starts before the tap, because a chooser that opens before anyone listens would be
  // missed. It is awaited only where the file is handed over.
  const chooser = page.waitForEvent('filechooser');
  await app.button('Take').click();
  // Set only after sign-in and with the chooser already asked for, so that the upload is what
  // meets the expired token.
  server.set({ expire: true });
  await (await chooser).setFiles(picture);
  await expect(app.toast('Successfully uploaded')).toBeVisible();
  // Reads the files anew at each call, so it can be polled. Both ids become strings, so an owner
  // kept as a number matches one kept as text.
  const names = () => server.factory.files.filter(({ owner }) => String(owner) === String(WORK.preventive)).map(({ name }) => name);
  const photo = names().at(-1);
  // A name such as 2024-03-05_14_07_09_Work_Order.png fits: day, time and record, joined by
  // underscores.
  expect(photo).toMatch(/^\d{4}-\d\d-\d\d_\d\d_\d\d_\d\d_Work_Order\.png$/);

  await app.choosePhoto({ names: ['pump.png', 'seal.png'] });
  await expect.poll(names).toEqual(expect.arrayContaining(['pump.png', 'seal.png']));
  // The last three uploads are the photo taken and then the two chosen ones. Counting from the end
  // leaves out whatever attempts the log holds before them.
  const uploads = server.log.filter(({ call }) => call === 'POST files/attachments').slice(-3);
  expect(uploads.map(({ body }) => body['watermark'])).toEqual(['true', undefined, undefined]); // place and time, of what was taken here
  // Taken once the poll has seen both chosen files, so the list holds all three. The comparison at
  // the end takes the photo out of it, and so also proves that nothing else was lost or added.
  const before = names();
  await expect(app.top.locator('ion-progress-bar')).toHaveCount(0); // their replies have come
  await page.reload();
  const row = app.row(photo);
  await app.row('seal.png').click();
  await expect(app.top.getByRole('img', { name: 'seal.png' })).toBeInViewport();
  const { id } = server.factory.files.find(({ name }) => name === 'seal.png')!;
  expect(server.log.at(-1)!.call).toBe(`GET files/attachments/${id}`);
  await app.button('Close').click();
  await row.getByRole('button', { name: 'Delete', exact: true }).click();
  await app.alert(photo).getByRole('button', { name: 'Ok' }).click();
  await expect(app.toast('Deleted')).toBeVisible();
  await expect(row).toBeHidden();
  for (const name of ['pump.png', 'seal.png']) await expect(app.row(name)).toBeVisible();
  expect(names()).toEqual(before.filter((name) => name !== photo));
});

test('a photo for which the phone ended the app goes to its record, under the name of who took it', async ({ app, page, server }) => {
  await app.signIn('tina', `/queue/${WORK.preventive}`);
  const camera = page.waitForEvent('filechooser');
  await app.button('Take').click();
  await camera;
  // The chooser is left unanswered, like a camera during which the app ends. What the app has
  // noted by now tells for whom the photo is, and it is kept here to be replayed later.
  const noted = await page.evaluate(() => localStorage['CapacitorStorage.orb_photo_for']);
  /** The next start: the phone hands over what its camera has taken. */
  const start = async () => {
    const listens = () => page.evaluate(() => (window as any).Capacitor.Plugins.App.hasListeners('appRestoredResult'));
    // The whole opening is repeated until the listener is there. The short limit on the inner poll
    // matters: without it, one load that never registers the listener would use up the time for
    // another try.
    await expect(async () => {
      await app.open('/tabs');
      await expect(page.locator('ion-tab-bar')).toBeVisible();
      await expect.poll(listens, { timeout: 3000 }).toBe(true); // never, if asked while a browser's plugin is being loaded
    }).toPass();
    const webPath = `data:${picture.mimeType};base64,${picture.buffer.toString('base64')}`;
    const taken = { pluginId: 'Camera', methodName: 'getPhoto', success: true, data: { webPath } };
    await page.evaluate(
      ([noted, taken]) => {
        // The note must be back in storage before the event is fired, as the app finds the record
        // through it. It is written at each start, so the second start replays Tina's note while
        // Martin is signed in.
        localStorage['CapacitorStorage.orb_photo_for'] = noted;
        return (window as any).Capacitor.Plugins.App.notifyListeners('appRestoredResult', taken);
      },
      [noted, taken] as const,
    );
  };
  const photos = () =>
    server.factory.files.filter(({ owner, name }) => String(owner) === String(WORK.preventive) && name.endsWith('Work_Order.png')).length;
  const before = photos();
  await start();
  await expect(app.toast('Successfully uploaded')).toBeVisible();
  expect(photos()).toBe(before + 1);

  await app.signIn('martin');
  await start();
  // Waiting for the stored photo comes first. An unchanged count on the server would otherwise
  // prove nothing, since the app might not have handled the event yet.
  await expect.poll(() => stored(app)).toContain('Work Order.png');
  expect(photos()).toBe(before + 1);
  await app.signIn('tina'); // with her it leaves by itself
  await expect.poll(photos, { timeout: 40_000 }).toBe(before + 2);
});

test('a PDF opens beside the app: a link in it leads nowhere else', async ({ app, page, server }) => {
  // Runs before the app's own scripts on every load, so the app finds a browser that says it can
  // show PDFs, whatever the test browser says.
  await page.addInitScript(() => Object.defineProperty(navigator, 'pdfViewerEnabled', { value: true }));
  const { id } = Object.assign(
    server.factory.files.find(({ name }) => name === 'five rules.pdf')!,
    { ext: null },
  ); // its name tells
  await app.signIn('martin', '/risks/trainings/1');
  const beside = page.context().waitForEvent('page');
  await app.row('five rules.pdf').click();
  await beside;
  expect(server.log.at(-1)!.call).toBe(`GET files/attachments/${id}`);
  // The PDF has a page of its own: the app's page holds no frame for it and still shows the row
  // that was tapped.
  await expect(page.locator('iframe')).toHaveCount(0);
  await expect(app.row('five rules.pdf')).toBeVisible();

  const { wo_asset_id } = server.factory.workOrders.find(({ wo_id }) => wo_id === WORK.underWay)!;
  // Ties a document to the asset of this work order, so that the order's page lists it. The stored
  // record itself is changed, hence this comes before the page is opened.
  const { document_code } = Object.assign(server.factory.documents[1], { asset_id: wo_asset_id });
  await app.open(`/maintenance/work-order-execute/${WORK.underWay}`);
  const manual = page.context().waitForEvent('page');
  await app.row(document_code).click();
  await manual;
  expect(server.log.at(-1)!.call).toBe(`GET engineering/documents/${document_code}/releases/0`);
});

test('a file comes once, and no more once its page is left', async ({ app, page, server }) => {
  let opened = 0;
  // Counts each new page of the browser from here on, so a file that opens when it shouldn't is
  // noticed too.
  page.context().on('page', () => opened++);
  await app.signIn('martin', '/risks/trainings-list');
  await app.row('TR-01').click();
  const reply = signal();
  server.set({ match: 'GET files/attachments', late: reply.given });
  const pdf = app.row('five rules.pdf');
  await pdf.click();
  await expect(page.locator('ion-loading')).toBeVisible();
  await page.goBack();
  // The held reply is let go only after the page has been left. Opening the same record again then
  // gives a late file the chance to appear, and the count must still be 0.
  reply.give();
  await app.row('TR-01').click();
  await expect(pdf).toBeVisible();
  expect(opened).toBe(0);
  // The rule for late replies is still set, but its signal has been given, so this reply isn't
  // held. The first file to open is the one from this tap.
  await pdf.click();
  await expect.poll(() => opened).toBe(1);
});

test('all files of a round stand below their machine and task, and each opens itself', async ({ app, server }) => {
  const { files, workOrders } = server.factory;
  const { wo_id, tasks } = workOrders.find(({ wo_id }) => wo_id === WORK.round)!;
  // Skips the first entry of `tasks` and takes the rows of the second, whose first task gets the
  // files below.
  const [, { rows }] = tasks;
  const file = (id: number, kind: string, owner: unknown, name: string) => ({
    id,
    kind,
    owner: String(owner),
    name,
    ext: 'png',
    base64: '',
  });
  files.push(file(900, 'wo', wo_id, 'hall.png'), file(901, 'wo_task', rows[0].wo_task_id, 'leak.png'));
  // A second file on the same task: opening it by name shows that a button opens its own file and
  // not simply the first of its task.
  files.push(file(902, 'wo_task', rows[0].wo_task_id, 'seal.png'));
  await app.signIn('tina', `/maintenance/work-order-execute/${wo_id}`);
  await app.top.locator('app-attachments').getByRole('button', { name: 'All', exact: true }).click();
  await expect(app.row('Check for leaks')).toBeVisible();
  await app.button('seal.png').click();
  await expect(app.top.getByRole('img', { name: 'seal.png' })).toBeInViewport();
});

test('a photo that could not be sent is still there after a reload, and arrives once', async ({ app, page, server }) => {
  await app.signIn('tina', `/queue/${WORK.preventive}`);
  server.set({ match: 'POST files/attachments', answer: 'none' });
  await app.choosePhoto({ names: ['valve.png', 'pump.png'] });
  await expect(app.row('pump.png')).toContainText('Not synced');

  await page.reload();
  // The server answers again only after the reload, so the rows found there come from what the
  // phone has kept.
  server.set({ clear: true });
  const sent = () => server.factory.files.filter(({ owner }) => String(owner) === String(WORK.preventive)).map(({ name }) => name);
  const before = sent();
  // Only one of the two is retried. The other must stay marked as waiting, and the exact list
  // below shows that pump.png arrived once and valve.png not at all.
  await app.row('pump.png').getByRole('button', { name: 'Retry', exact: true }).click();
  await expect(app.row('pump.png')).not.toContainText('Not synced');
  await expect(app.row('valve.png')).toContainText('Not synced');
  await expect.poll(sent).toEqual([...before, 'pump.png']);
});

test('photos that the phone still stores stay on the page that is saved meanwhile, and hold up who submits it', async ({
  app,
  page,
  server,
}) => {
  const purchase = server.factory.lifeCycle.purchases.rows.find((row) => row.status === 2 && row.details.length)!;
  for (const step of purchase.approval.steps) step.employees = [{ id: 3, label: '' }];
  /** Another tab writes to what waits on the phone. */
  const block = () =>
    page.evaluate(() => void navigator.locks.request('offline_changes', () => new Promise((free) => Object.assign(window, { free }))));
  const free = () => page.evaluate(() => (window as any).free());
  const names = ['valve.png', 'pump.png'];

  await app.signIn('martin', '/assets/calibrations/41');
  await expect(app.button('Open Album')).toBeVisible();
  await block();
  await app.choosePhoto({ names });
  await app.input('Certificate Number').fill('C-77');
  await app.button('Save').click();
  // The record is saved while the lock is still held, so saving doesn't wait for the photos. They
  // must show up on the page after `free`.
  await expect(app.toast('updated')).toBeVisible();
  await free();
  for (const name of names) await expect(app.row(name)).toBeVisible();

  await app.open(`/life_cycle/purchases/${purchase.code}`);
  await expect(app.button('Open Album')).toBeVisible();
  await block();
  await app.choosePhoto({ names });
  await app.button('发起审批').click();
  // Freed only after the tap on submit, so the photos are still being stored when it is made. The
  // alert then stops it, and the purchase keeps its status 2.
  await free();
  await app.alert('not been sent yet').getByRole('button').click();
  expect(purchase.status).toBe(2);
});

test('a photo that arrives while the saved record is read stays on the page', async ({ app, server }) => {
  const record = 'GET assets/calibrations/41';
  const [first, second, reading, again] = [signal(), signal(), signal(), signal()];
  const calls = (start: string) => server.log.filter(({ call }) => call.startsWith(start)).length;
  await app.signIn('martin', '/assets/calibrations/41');
  await expect(app.button('Open Album')).toBeVisible();
  server.set({ match: 'POST files', wait: second.given });
  // The rule set last is met first. This one serves a single upload, so the first photo waits for
  // `first` and the next falls through to the rule above and waits for `second`.
  server.set({ match: 'POST files', wait: first.given, times: 1 });
  await app.choosePhoto({ names: ['valve.png', 'pump.png'] });
  await expect.poll(() => calls('POST files')).toBe(1);
  const before = calls(record);
  server.set({ match: record, late: again.given });
  server.set({ match: record, late: reading.given, times: 1 });
  // Three rules for the same call, again used from the last to the first: the read before saving
  // passes freely, the next is held by `reading`, and later ones by `again`.
  server.set({ match: record, times: 1 }); // before it is saved
  await app.input('Certificate Number').fill('C-77');
  await app.button('Save').click();
  // With 1 read before, the count goes to 3 here: one ahead of the save and one after it, which is
  // now held. The first photo arrives during that read, which leads to a further one, the 4th,
  // during which the second photo arrives.
  await expect.poll(() => calls(record)).toBe(before + 2);
  first.give();
  await expect.poll(() => calls('POST files')).toBe(2);
  reading.give();
  await expect.poll(() => calls(record)).toBe(before + 3);
  second.give();
  await expect(app.toast('pump.png')).toBeVisible();
  again.give();
  await expect(app.toast('updated')).toBeVisible();
  const rows = (name: string) => app.top.locator('app-attachments .orb-row', { hasText: name });
  // Exactly one row each: a photo must be neither dropped by a read that began without it nor
  // listed twice.
  for (const name of ['valve.png', 'pump.png']) await expect(rows(name)).toHaveCount(1);
});

test('a photo whose deletion got no answer is gone from the page once the record is read without it', async ({ app, server }) => {
  await app.signIn('tina', `/maintenance/work-order-execute/${WORK.underWay}`);
  await app.choosePhoto({ names: ['blurry.png'] });
  await expect(app.toast('uploaded')).toBeVisible();
  server.set({ match: 'DELETE files', answer: 'lost', times: 1 });
  await app.row('blurry.png').getByRole('button', { name: 'Delete', exact: true }).click();
  await app.answer('Ok');
  await expect(app.row('blurry.png')).toBeHidden();
  // The server did carry out the deletion, though its reply was lost. The row therefore has to go
  // without the app ever being told of the success.
  expect(server.factory.files.filter(({ name }) => name === 'blurry.png')).toEqual([]);
});

test('a photo whose reply was lost is one row once it is known to have arrived, and is deleted by that', async ({ app, page, server }) => {
  await app.signIn('tina', `/queue/${WORK.preventive}`);
  await expect(app.button('start')).toBeVisible();
  server.set({ match: 'POST files/attachments', answer: 'lost', times: 1 });
  server.set({ match: 'GET files/attachments', answer: 'none' }); // so nothing goes out by itself
  await app.choosePhoto();
  const rows = app.top.locator('.orb-row', { hasText: 'valve.png' });
  await expect(rows).toContainText('Not synced');
  await page.reload();
  // One row is the file that reached the server, the other the copy that still waits on the phone
  // because no reply confirmed it.
  await expect(rows).toHaveCount(2);
  server.set({ clear: true });
  await rows.last().getByRole('button', { name: 'Retry', exact: true }).click();
  // The retry joins both rows instead of storing the photo again, so the server still has one
  // file. Deleting the remaining row must then remove that file.
  await expect(rows).toHaveCount(1);
  const sent = () => server.factory.files.filter(({ name }) => name === 'valve.png').length;
  expect(sent()).toBe(1);

  await rows.getByRole('button', { name: 'Delete', exact: true }).click();
  await app.answer('Ok');
  await expect(rows).toHaveCount(0);
  expect(sent()).toBe(0);
});

test('the first photo of a request is stored once, though its reply was lost', async ({ app, server }) => {
  const { mr_id } = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  const { files } = server.factory;
  const own = () => files.filter(({ kind, owner }) => kind === 'request' && owner === String(mr_id)).map(({ name }) => name);
  // Empties the array in place and puts back all files but those of requests. A new array wouldn't
  // do, as `files` is the very one the server works with.
  files.splice(0, Infinity, ...files.filter(({ kind }) => kind !== 'request'));
  await app.signIn('martin', `/request/request-create/${mr_id}`);
  server.set({ match: 'POST files/attachments', answer: 'lost', times: 1 });
  await app.choosePhoto();
  // Opening the page reads the request once, so the answer is false at 1 call and true at 2, when
  // the app has looked whether the photo arrived.
  const lookedUp = () => server.log.filter(({ call }) => call === `GET requests/request/${mr_id}`).length > 1;
  await expect.poll(lookedUp).toBe(true);
  await expect(app.row('valve.png')).not.toContainText('Not synced');
  expect(own()).toEqual(['valve.png']);
});

test('an upload that stands still is given up after a minute, and waits', async ({ app, page, server }) => {
  // Installed before the page is opened, so that the timers the app starts there follow this
  // clock.
  await page.clock.install();
  await app.signIn('tina', `/queue/${WORK.preventive}`);
  server.set({ match: 'POST files/attachments', answer: 'none', wait: 30_000 });
  await app.choosePhoto();
  await expect.poll(() => server.log.at(-1)!.call).toBe('POST files/attachments');
  // Until the clock is moved the upload counts as under way, so the mark that appears later is due
  // to the minute having passed.
  await expect(app.row('valve.png')).not.toContainText('Not synced');
  await expect(async () => {
    await page.clock.runFor(61_000); // the last part may leave only now, and a new minute begins
    await expect(app.row('valve.png')).toContainText('Not synced', { timeout: 500 });
  }).toPass();
});

test('a video ends by itself after 15 seconds, and arrives with its thumbnail', async ({ app, page, server }) => {
  await page.addInitScript(() => {
    // A camera that films a grey wall.
    const wall = Object.assign(document.createElement('canvas'), { width: 64, height: 48 });
    // A canvas stream gives a new frame only when the canvas is painted, so the wall is repainted
    // every 50 ms in changing widths.
    setInterval(() => wall.getContext('2d')!.fillRect(0, 0, 32 * Math.random(), 48), 50);
    Object.defineProperty(navigator, 'mediaDevices', { value: { getUserMedia: async () => wall.captureStream() } });
  });
  await page.clock.install();
  await app.signIn('tina', `/queue/${WORK.preventive}`);
  await app.button('Video').click();
  await app.button(/^Start$/).click();
  await expect(app.top.getByText(/00:0[1-9] \/ 00:15/)).toBeVisible();
  // At least one second has been counted by now, and 14 more reach the limit of 15. No button is
  // tapped to stop the recording.
  await page.clock.runFor(14_000);
  await expect(app.toast('Successfully uploaded')).toBeVisible();
  const video = server.factory.files.filter(({ owner }) => String(owner) === String(WORK.preventive)).at(-1)!;
  expect(video.name).toMatch(/^[\d_-]+\.(mp4|webm)$/);
  expect(video.base64).toMatch(/^data:image\/jpeg;base64,.{100}/);
});

test("a record's new picture lies under the header until the page scrolls", async ({ app, page, server }) => {
  const asset = server.factory.assets.find(({ base64 }) => !base64)!;
  await app.signIn('martin', `/picture/${asset.asset_code}`);
  // A custom property comes back as the text it was given, not as a computed colour. That is why
  // the same white is expected once as #fff and later as rgba with an opacity.
  const ground = () => app.top.locator('ion-toolbar').evaluate((bar) => getComputedStyle(bar).getPropertyValue('--background'));
  await expect(app.row(asset.asset_code)).toBeVisible();
  expect(await ground()).toBe('#fff');

  await app.button('Upload picture').click();
  await app.choosePhoto({ by: page.getByRole('button', { name: 'Open Album' }) });
  await expect(app.button(/^Picture$/)).toBeVisible();
  expect(asset.base64).toContain('data:image/png');
  // With a picture the bar is fully clear at the top, opacity 0, and fully white once the content
  // is scrolled down, opacity 1.
  await expect.poll(ground).toBe('rgba(255, 255, 255, 0)');
  await app.top.locator('ion-content').evaluate((content: any) => content.scrollToBottom());
  await expect.poll(ground).toBe('rgba(255, 255, 255, 1)');

  await app.open('/tabs/tab4');
  await app.button('Change').click();
  await app.choosePhoto({ by: page.getByRole('button', { name: 'Open Album' }) });
  await expect.poll(() => server.factory.people.find(({ login }) => login === 'martin')!.base64).toContain('data:image/png');
});
