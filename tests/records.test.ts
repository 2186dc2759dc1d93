/*
 * Checks what the app does with records when replies come late, get lost or are refused, and when
 * somebody else changes the same data. The tests set rules on the server that hold, drop or
 * replace the answer to a matching call, then act through the app. The outcome is read in three
 * places: the page, server.log for what was sent, and server.factory for what is stored. Objects
 * taken from server.factory are the server's own, so changing one acts like a colleague's edit.
 * Rules and session changes have to be in place before the action that they are meant for.
 */
import type { Row } from '../server/rows';
import { WORK } from '../server/factory/work-orders';
import { App, expect, signal, test } from './support';

test('what was read before a step, and arrives after it, brings nothing back', async ({ app, server }) => {
  const request = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  const { mr_id } = request;
  await app.signIn('martin', `/request/request-view/${mr_id}`);
  await app.page.route('**/requests/**', (route) => route.continue()); // without it this browser holds back equal requests
  await app.top.getByRole('link', { name: 'Update Request' }).click();
  await app.input('Request Name').fill('Belt torn');
  // The held answer is released by hand, so the test decides that it arrives after the step is
  // done.
  const reading = signal();
  // The two rules work as a pair: the first matching reading passes by the rule below, and the
  // next one waits for reading.give(). That one was asked for before the validation and so carries
  // the old status.
  server.set({ match: `GET requests/request/${mr_id}`, late: reading.given, times: 1 });
  server.set({ match: `GET requests/request/${mr_id}`, times: 1 }); // the one before it is sent
  await app.button('Save').click();
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Validated');
  reading.give();
  // The status is right already, so without this pause the check below would pass before the old
  // answer could overwrite it.
  await app.page.waitForTimeout(500);
  await expect(app.row('Status')).toContainText('6. Validated');
  await expect(app.row('Belt torn')).toBeVisible();
});

test('a step is sent once, however slowly the record is read afterwards', async ({ app, page, server }) => {
  const { mr_id } = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  const validations = () => server.log.filter(({ call }) => call === `POST requests/request/${mr_id}/valid`);
  await app.signIn('martin', `/request/request-view/${mr_id}`);
  // The place is taken while the button is still there. Later a bare mouse click goes to this
  // spot, as a locator's click would first wait for the button to be ready.
  const { x, y } = (await app.button('Validation').boundingBox())!;
  const reading = signal();
  server.set({ match: `GET requests/request/${mr_id}`, late: reading.given, times: 1 });
  server.set({ match: `GET requests/request/${mr_id}`, times: 1 }); // the one before it is sent
  await app.button('Validation').click();
  await app.answer('Ok');
  // The server has done the step by now, but the reading after it is still held: the moment in
  // which an impatient user presses again.
  await expect.poll(() => validations()[0]?.status).toBe(200);
  await page.mouse.click(x + 5, y + 5);
  reading.give();
  await expect(app.row('Status')).toContainText('6. Validated');
  // A second press that got through would have opened the question again.
  await expect(app.alert()).toHaveCount(0);
  expect(validations()).toHaveLength(1);
});

test('a step whose reply was lost is not sent again: the record tells that it was done', async ({ app, server }) => {
  const { mr_id } = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  await app.signIn('martin', `/request/request-view/${mr_id}`);
  await expect(app.button('Validation')).toBeVisible();
  const reply = signal();
  // With "lost" the server carries out the step and only its reply goes missing, unlike "none"
  // further down, where the call has no effect.
  server.set({ match: `POST requests/request/${mr_id}/valid`, answer: 'lost', late: reply.given, times: 1 });
  await app.button('Validation').click();
  await app.answer('Ok');
  // The next rule may only be set once the step has reached the server, or it would swallow the
  // reading that comes before the step.
  await expect.poll(() => server.log.at(-1)!.call).toContain('/valid');
  server.set({ match: 'GET requests/request', answer: 'none', times: 2 }); // the reading that follows is lost too
  reply.give();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Validated');
  await expect(app.row('Responsible')).toContainText('Martin Keller'); // as proposed
  // The second press was answered from the record, so the log still holds one call.
  expect(server.log.filter(({ call }) => call.endsWith('/valid'))).toHaveLength(1);
});

test('when only the reading after a step is lost, nobody hears that something went wrong', async ({ app, page, server }) => {
  const { mr_id } = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  // The query is cut off, so that two readings of one record compare as equal.
  const calls = () => server.log.map(({ call }) => call.split('?')[0]);
  await app.signIn('martin', `/request/request-view/${mr_id}`);
  await expect(app.button('Validation')).toBeVisible();
  const reply = signal();
  // The reply does come here, only late, which leaves time to set the rule that drops the readings
  // after it.
  server.set({ match: `POST requests/request/${mr_id}/valid`, late: reply.given });
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect.poll(() => calls().at(-1)).toContain('/valid');
  server.set({ match: 'GET requests/request', answer: 'none' });
  reply.give();
  await expect.poll(() => calls().slice(-2)).toEqual(Array(2).fill(`GET requests/request/${mr_id}`)); // it is asked twice
  await page.waitForTimeout(500);
  // count() looks once and does not retry, so the half second before it is what gives a toast the
  // time to show.
  expect(await app.toast('not connected').count()).toBe(0);
});

test('a step that other records stand against tells which, in a list or not', async ({ app, server }) => {
  const issue = { module: 'stock', page: 'issues', item_id: 'ISS-0040' };
  const { mr_id } = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  await app.signIn('martin', `/request/request-view/${mr_id}`);
  // The server may name the records as a list, as an object with numbers for keys, or as one bare
  // record. All three have to end in the same line of the alert.
  for (const items of [[issue], { 3: issue }, issue]) {
    server.set({ match: `POST requests/request/${mr_id}`, answer: 409, body: { data: { type: 'archive', items } } });
    await app.button('Validation').click();
    await app.answer('Ok');
    await expect(app.alert('these records are still open')).toContainText('Stock - Issues - ISS-0040');
    await app.answer('Close');
  }
});

test('who follows a link back to the page he came from is asked before his entries go', async ({ app, page, server }) => {
  await app.signIn('martin', '/collaboration/notification');
  await expect.poll(() => server.connected('martin')).toBe(true);
  // The type and id make the row lead to a record with a field to fill in, so there is an entry
  // that could be lost.
  server.set({ push: { to: 'martin', alert: 'Look at this', type: 'calibrations', id: 46 } });
  await app.row('Look at this').click();
  await app.input('Remark').fill('Changed');
  await app.button('Notifications').click();
  // Cancel has to keep both the page and the text; only the Ok further down lets go of them.
  await app.alert('leave this page').getByRole('button', { name: 'Cancel' }).click();
  await expect(app.input('Remark')).toHaveValue('Changed');
  await app.button('Notifications').click();
  await app.answer('Ok');
  await expect(page).toHaveURL(/notification$/);
});

test('a list that can not be read says so once, on its first page and on the next', async ({ app, server }) => {
  // Refuses one page of the list by its number, so the others are still answered.
  const refuse = (page: number) => server.set({ match: `GET requests/request?p=${page}`, answer: 412, body: { message: 'Too many' } });
  refuse(1);
  await app.signIn('martin', '/request/request-list/all');
  await app.answer('Close');
  await app.page.waitForTimeout(600); // longer than a list waits before it fills the screen
  await expect(app.alert()).toHaveCount(0);
  // Page 1 has to load this time, else the list would never get as far as asking for page 2.
  server.set({ clear: true });
  refuse(2);
  await app.open('/request/request-list/all');
  // Reaching the last row is what makes the list ask for its next page.
  await app.top.locator('[role=list] ion-item').last().scrollIntoViewIfNeeded();
  await expect(app.alert('Too many')).toBeVisible();
});

test('saving changes what was edited, and nothing that a colleague has changed meanwhile', async ({ app, server }) => {
  const request = server.factory.requests.find(({ mr_status }) => mr_status === 0)!;
  await app.signIn('martin', `/request/request-create/${request.mr_id}`);
  await app.input('Request Name').fill('Belt torn');
  // The form was read before this, so it still holds the old description. Sending the whole form
  // back would undo the change; only the edited name may go out.
  request.mr_description = 'Smells burnt';
  await app.button('Save').click();
  await expect.poll(() => request.mr_name).toBe('Belt torn');
  expect(request.mr_description).toBe('Smells burnt');
});

/**
 * Calls for which the app asks the user before it repeats them, instead of finding out by itself
 * whether they were done. Each entry gives the page, the call as the log writes it, how to fill in
 * the form and how to send it.
 */
const unlisted: Record<
  string,
  [address: string, call: string, enter: (app: App, text: string) => Promise<void>, send: (app: App) => Promise<void>]
> = {
  feedback: [
    '/request/request-view/543',
    'POST maintenance/work_orders/1078/feedback',
    (app, text) => app.input('Feedback').fill(text),
    (app) => app.button('Save').click(),
  ],
  'a collected task': [
    `/dialogs/${WORK.finished}`,
    'POST assets/register/L1-LAB/tasks_collected',
    async (app, text) => {
      // The form may still be open when this runs for the second time, and then there is no need
      // to open it again.
      if (!(await app.button('Create').isVisible())) await app.button('collect a task').click();
      await app.input('Task').first().fill(text);
    },
    (app) => app.button('Create').click(),
  ],
  'a released plan': [
    '/engineering/maintenance-plans/MP-001',
    'POST engineering/maintenance_plans/MP-001/release_wo',
    async () => {},
    async (app) => {
      await app.button('Release').click();
      await app.button(/^ok$/i).click();
    },
  ],
};
for (const [what, [address, call, enter, send]] of Object.entries(unlisted)) {
  test(`${what} that got no answer goes out again only when the user says so`, async ({ app, server }) => {
    const sent = () => server.log.filter((one) => one.call === call).length;
    await app.signIn('martin', address);
    await enter(app, 'Belt torn');
    // Two lost replies: one for the first sending, one for the sending after the second enter. The
    // third one is answered normally.
    server.set({ match: call, answer: 'lost', times: 2 });
    await send(app);
    await expect(app.toast('not connected')).toBeVisible();
    await send(app);
    await expect(app.alert('may have been saved')).toBeVisible();
    await app.answer('Cancel');
    // The count runs 1, 2, 3: Cancel leaves it at 1, the next sending makes it 2 without a
    // question, and Save in the question makes it 3.
    expect(sent()).toBe(1);
    await enter(app, 'Belt changed'); // that is there, and this is something else
    await send(app);
    await expect.poll(sent).toBe(2);
    await send(app);
    await app.answer('Save');
    await expect.poll(sent).toBe(3);
  });
}

test('a receipt that is looked at twice waits for the one who was asked', async ({ app, server }) => {
  server.set({ config: { 132: 1 } });
  // The session is changed before he signs in, so that the app starts with the shortened list.
  const session = server.factory.people.find(({ login }) => login === 'sven')!.session!;
  session['workflows'] = session['workflows'].filter(({ i }: Row) => i !== 40); // else he looks at it himself
  await app.signIn('sven', '/stock/receipt/REC-0034');
  await app.button('Pre-submit').click();
  // Whoever is first in the list will do, as long as the row carries a code such as E002.
  await app.row(/E\d+/).click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('1. Pre-submitted');
});

test('the photo that came with a report shows in the app', async ({ app, server }) => {
  const { owner } = server.factory.files.find(({ kind }) => kind === 'request')!;
  await app.signIn('tina', `/request/request-view/${owner}`);
  await app.row('machine.jpg').click();
  await expect(app.top.getByRole('img', { name: 'machine.jpg' })).toBeInViewport();
});

test('a page that is used again for another record reads that one', async ({ app, server }) => {
  // The two years differ, so the row tells which of the records the page has read. With equal
  // dates a page that kept the old one would pass.
  for (const [code, date] of Object.entries({ 'L1-FIL': '2030-01-02', 'CMP/01': '2031-07-08' })) {
    server.factory.assets.find(({ asset_code }) => asset_code === code)!.asset_warranty_date = date;
  }
  await app.signIn('martin', '/assets/register/L1-FIL');
  await app.row('Life cycle').click();
  await expect(app.row('Warranty Date')).toContainText('2030');
  // The slash in CMP/01 has to be encoded, or the address would have one part more and lead
  // elsewhere.
  await app.follow('/assets/register/CMP%2F01');
  // Waiting for the new name keeps the next click from hitting the row of the record before.
  await expect(app.row('Compressor 1')).toBeVisible();
  await app.row('Life cycle').click();
  await expect(app.row('Warranty Date')).toContainText('2031');
});

/**
 * Several sections of an asset have a link called New, so the section's title has to narrow it
 * down.
 */
const section = (app: App, title: string) => app.top.locator('app-asset-section', { hasText: title }).getByRole('link', { name: 'New' });
const writeRequest = async (app: App) => {
  await app.input('Request Name').fill('Drips');
  await app.row('Today').click();
};
const writeWork = async (app: App) => {
  await app.input('Work order name').fill('Drips');
  for (const [field, choice] of Object.entries({ Type: 'Breakdown', Priority: 'Today', Speciality: 'Mechanics' }))
    await app.choose(field, choice);
};
/**
 * Each entry starts from one record and adds another to it. The field named by link has to hold
 * the id of the first one in the end: 11 for L2-FIL, 28 for PRJ-028.
 */
const additions: [
  what: string,
  from: string,
  add: (app: App) => Promise<void>,
  made: 'requests' | 'workOrders',
  link: string,
  id: number,
][] = [
  ['a request for an asset', '/assets/register/L2-FIL', (app) => section(app, 'Requests').click(), 'requests', 'mr_asset_id', 11],
  ['work on an asset', '/assets/register/L2-FIL', (app) => section(app, 'Work Orders').click(), 'workOrders', 'wo_asset_id', 11],
  [
    'a request that work has led to',
    `/maintenance/work-order-execute/${WORK.finished}`,
    (app) => app.button('Create Request').click(),
    'requests',
    'mr_previous_wo_id',
    WORK.finished,
  ],
  [
    'work that follows other work',
    `/maintenance/work-order-execute/${WORK.finished}`,
    (app) => app.button('Create follow-up').click(),
    'workOrders',
    'wo_previous_wo_id',
    WORK.finished,
  ],
  [
    'work for a project',
    '/engineering/projects/PRJ-028',
    async (app) => {
      await app.button(/Work Orders/).click();
      await app.button('Add').click();
      await app.row('Please select an asset').click();
      await app.row('L1-DEP').click();
    },
    'workOrders',
    'wo_project_id',
    28,
  ],
];
for (const [what, from, add, made, link, id] of additions) {
  test(`${what} belongs to it once it is saved`, async ({ app, server }) => {
    // The number is copied here, since the list itself grows when the record is saved.
    const { length } = server.factory[made];
    await app.signIn('martin', from);
    await add(app);
    await (made === 'requests' ? writeRequest : writeWork)(app);
    await app.button('Save').click();
    // Saving a work order brings up a question first; a request is stored without one.
    if (made === 'workOrders') await app.answer('Ok');
    await expect.poll(() => server.factory[made].length).toBe(length + 1);
    // New records stand at the front of the list. Number() makes the comparison hold for an id
    // that was stored as text too.
    expect(Number(server.factory[made][0][link])).toBe(id);
  });
}

test('a list shows what its filter says, and the way to a new record to who may write one', async ({ app, server }) => {
  const session = server.factory.people.find(({ login }) => login === 'martin')!.session!;
  // This is the object in the server's session, so a change to it counts from the next sign-in on.
  const right = session['user_rights'].find(({ p }: Row) => p === 17);
  const shown = async () => {
    const badges = await app.top.locator('[role=list] app-badge-status').allTextContents();
    // Rows share their states; the Set leaves one text for each state that occurs.
    return [...new Set(badges.map((badge) => badge.trim()))];
  };
  await app.signIn('martin', '/stock/issue-list');
  await expect(app.button('Add')).toBeVisible();
  // The full list has to show more than one state, else a filter that does nothing would pass the
  // loop below.
  await expect.poll(async () => (await shown()).length).toBeGreaterThan(1);
  for (const filter of await app.top.locator('ion-segment-button').filter({ hasNotText: 'All' }).all()) {
    await filter.click();
    // The label Pre-submitted, for instance, gives a pattern that fits "1. Pre-submitted". The
    // array has one element, so a second state fails, and so does an empty list.
    await expect.poll(shown).toEqual([expect.stringMatching(new RegExp(`^\\d\\. ${(await filter.innerText()).trim()}$`))]);
  }
  // The right is lowered, not removed: the list must still show its rows while Add is gone.
  right.u = 1;
  await app.signIn('martin', '/stock/issue-list');
  await expect(app.top.locator('[role=list] ion-item').first()).toBeVisible();
  await expect(app.button('Add')).toBeHidden();
});

test('a list keeps its place when it is read again, however far down that is', async ({ app, server }) => {
  const { suppliers } = server.factory;
  // Codes run from Z0 to Z69 and ids from 900 to 969, enough rows that the list has to be read in
  // several pages.
  const more = Array.from({ length: 70 }, (_, i) => ({ supplier_id: 900 + i, supplier_code: `Z${i}`, supplier_name: `Zinc ${i}` }));
  suppliers.push(...more.map((supplier) => ({ ...suppliers[0], ...supplier })));
  await app.signIn('martin', '/purchase/supplier-list');
  // Each try scrolls to the last row loaded so far, which brings more. The short timeout lets the
  // next try begin soon, until the last supplier is there.
  await expect(async () => {
    await app.top.locator('[role=list] ion-item').last().scrollIntoViewIfNeeded();
    await expect(app.row('Zinc 69')).toBeVisible({ timeout: 300 });
  }).toPass();
  await app.row('Zinc 50').click();
  await app.button('Edit').click();
  await app.input('Name').fill('Zinc and Sons');
  await app.button('Save').click();
  await app.back();
  // Being in the list is not enough. The row lies far down, so it is in view only if the list has
  // loaded that far again and gone back to its place.
  await expect(app.top.locator('[role=list]').getByText('Zinc and Sons')).toBeInViewport();
});
