/*
 * Follows requests and their work orders from the report to the confirmation, as different users
 * who sign in one after the other. The tests act through the app and then look at server.factory,
 * where new requests and work orders stand at the front of their lists. Some of them change those
 * records while a page is open, or make the server refuse, drop or lose a call. What the user has
 * entered must survive that, and nothing may be stored twice or over somebody else's change.
 * Settings go in through server.set before the sign-in.
 */
import type { Row } from '../server/rows';
import { App, expect, picture, test } from './support';

test('a failure is reported, validated, planned and handed to people', async ({ app, server }) => {
  await app.signIn('rosa', '/request/request-create');
  await app.button('Scan').click();
  // The scanned text may be a whole address; the app has to take the asset's code out of it.
  await app.answer('OK', 'https://plant.example/?eq_code=L1-FIL');
  await expect(app.row('L1-FIL Filler L1')).toBeVisible();
  await app.button('Scan').click();
  await app.answer('OK', 'L1-FOL'); // nobody knows it: the report must not stay with the one before
  await app.alert().getByRole('button').click();
  await expect(app.row('Please select an asset')).toBeVisible();
  await app.choose('Asset', 'L1-FIL');
  await app.input('Request Name').fill('Drips at valve 12');
  await expect(app.button('Save')).toBeDisabled(); // without a priority
  await app.row('Today').click();
  await app.choosePhoto();
  await expect(app.row('valve.png')).toBeVisible();
  await app.button('Save').click();
  await expect(app.toast('valve.png')).toBeVisible();
  await expect(app.row('Drips at valve 12')).toContainText('Created');
  const [{ mr_id, mr_asset_id, mr_failure_time }] = server.factory.requests;
  expect(mr_asset_id).toBe(3);
  // The Swedish form, such as 2030-01-02 03:04:05, is one that Date.parse can read. The difference
  // may be up to 300,000 ms, or five minutes.
  const clock = new Date().toLocaleString('sv', { timeZone: 'Europe/Berlin' }); // the phone's
  expect(Date.parse(clock) - Date.parse(mr_failure_time)).toBeLessThan(300_000);

  await app.signIn('martin', `/request/request-view/${mr_id}`);
  await expect(app.row('valve.png')).toBeVisible();
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Responsible')).toContainText('Martin');
  // Validating the request has created this one. It is the server's own object, so later checks
  // see each change to it.
  const [workOrder] = server.factory.workOrders;
  await app.choose('Responsible', 'Tina');
  // The list of people may be asked for more than once; the last call is the one for this choice.
  const people = server.log.filter(({ call }) => call.startsWith('GET admin/employees?')).at(-1)!;
  expect(people.call).toMatch(new RegExp(`&wo_id=${workOrder.wo_id}&.*resp=true&in_wo=false`)); // who may be
  const speciality = app.top.locator('app-request-schedule ion-item', { hasText: 'Speciality' });
  await speciality.click();
  await app.row('Electrics').click();
  await app.button('Schedule Work Order').click();
  await expect(app.row('E002 Martin')).toBeVisible();
  const { wo_schedule_time, wo_target_time } = workOrder;
  // 60,000 ms are a minute, so a start at 08:00 has to give a target of 10:00.
  expect(Math.round((Date.parse(wo_target_time) - Date.parse(wo_schedule_time)) / 60_000)).toBe(120);
  await app.input('Feedback').fill('Bring the long ladder');
  await app.button('Save').click();
  await expect(app.top.locator('app-text.orb-card')).toHaveText('Bring the long ladder');
  await expect(app.input('Feedback')).toHaveValue('');
  // Saving the feedback reads the record again, and the plan must come out of that unchanged.
  await expect(app.row('Responsible')).toContainText('Tina');
  await expect(speciality).toContainText('Electrics');
  workOrder.wo_speciality_id = 4; // by a colleague
  await app.choose('Responsible', 'Tom');
  await app.button('Schedule Work Order').click();
  await expect.poll(() => workOrder.wo_responsible_id).toBe(5);
  // Only the responsible person was chosen this time. The plan is sent with all its fields, so the
  // speciality has to be the one now in the record, not the one the page had shown before.
  expect(workOrder.wo_speciality_id).toBe(4);
  const plans = server.log.filter(({ call }) => call.endsWith('/schedule')).map(({ body }) => Object.keys(body).length);
  // Each plan that was sent is compared with 10, whatever the number of plans.
  expect(plans).toEqual(plans.map(() => 10)); // always whole

  // One of the people works on it already: he stays on the list, with the reason.
  await app.button('Add').click();
  for (const name of ['Tom', 'Anna Roth', 'Ben Schulz', 'Tina']) await app.row(name).click();
  await app.button(/^Add/).click();
  await app.row('Anna Roth').getByLabel('Delete').click();
  await expect(app.row('Anna Roth')).toBeHidden();
  // Refuses one of the calls, a single time; the others go through, and so does the next try.
  server.set({
    match: `POST maintenance/work_orders/${workOrder.wo_id}/employees`,
    times: 1,
    answer: 412,
    body: { message: 'This employee works on it already.' },
  });
  await app.button('Allocate Work Order').click();
  await app.alert('works on it already').getByRole('button').click();
  await expect(app.button('Allocate Work Order')).toBeEnabled();
  // Four people are on the list after the deletion. One was refused, so three are stored, and the
  // button stays usable for the one that is left.
  expect(workOrder.employees).toHaveLength(3);
  await app.button('Allocate Work Order').click();
  // The second press may add only the missing one, without doubling the three. map() makes a new
  // array, so sorting it leaves the server's list as it is.
  await expect.poll(() => workOrder.employees.map(({ employee_id }: Row) => employee_id).sort()).toEqual([2, 3, 5, 9]);
});

test('who has reported a failure confirms that it is repaired, and sees how it went', async ({ app, page, server }) => {
  // Work order 1051 belongs to request 507, so the work can be checked while the page is that of
  // the request.
  const workOrder = server.factory.workOrders.find(({ wo_id }) => wo_id === 1051)!;
  const { asset_code } = server.factory.assets.find(({ asset_id }) => asset_id === workOrder.wo_asset_id)!;
  await app.signIn('rosa', '/request/request-view/507');
  await app.button('Confirm Work Order').click();
  await app.row('Failure Completely Repaired').click();
  await app.input('Feedback').fill('Runs well again');
  await app.button('Save').click();
  await expect.poll(() => workOrder.wo_feedback.at(-1)?.feedback).toBe('Runs well again');
  expect(workOrder).toMatchObject({ wo_status: 7, wo_confirmation: 3 });
  // Opening the page again shows what the server has stored, not what the dialog left behind.
  await app.open('/request/request-view/507');
  await expect(app.row('Failure Completely Repaired')).toBeVisible();
  await expect(app.top).toContainText('Runs well again');
  await app.button('Work Order Timeline').click();
  await expect(app.top.locator('section.latest')).toContainText('Confirmed');
  await app.button('Close').click();
  await app.row(asset_code).click();
  await expect(page).toHaveURL(new RegExp(`/assets/register/${asset_code}$`));
});

// entries() gives 0 with "confirmed" and 1 with "rated and confirmed". The number is both the
// value of the two settings and the switch for the extra steps.
for (const [withRating, way] of ['confirmed', 'rated and confirmed'].entries()) {
  test(`work that was cancelled meanwhile is not ${way}`, async ({ app, server }) => {
    server.set({ config: { 146: withRating, 148: withRating } });
    const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1051)!;
    const { asset_code } = server.factory.assets.find(({ asset_id }) => asset_id === work.wo_asset_id)!;
    await app.signIn('rosa', '/request/request-view/507');
    await app.button('Confirm Work Order').click();
    if (withRating) {
      await app.answer('OK', 'SP-1001'); // she stands before something else
      await app.alert('does not match').getByRole('button').click();
      await app.button('Confirm Work Order').click();
      await app.answer('OK', asset_code);
    }
    await app.row('Failure Completely Repaired').click();
    await expect(app.button('Save')).toBeVisible();
    // Gives four stars in each row. Without rating there are no rows and the loop does nothing.
    for (const stars of await app.top.locator('app-stars').all()) await stars.locator('button').nth(3).click();
    // The work is cancelled on the server while the dialog is open, so the dialog still believes
    // that it can be confirmed.
    work.wo_status = 9;
    await app.button('Save').click();
    await app.look();
    await app.button('Close').click();
    if (withRating) await app.answer('Ok'); // her stars go with it
    await expect(app.button('Confirm Work Order')).toBeHidden();
    // The late confirmation must not have moved the work from 9 back to a confirmed state.
    expect(work.wo_status).toBe(9);
  });
}

test('an open request is changed, gets a photo, and is declined with a reason', async ({ app, server }) => {
  server.set({ config: { 118: '1' } });
  await app.signIn('martin', '/request/request-list/all');
  const [{ mr_id, mr_name, mr_asset_id }] = server.factory.requests;
  // Created comes last on purpose: the search below goes on in that list, where the open request
  // is.
  for (const [segment, tab] of Object.entries({ Finished: 'finished', Validated: '6', Created: '0' })) {
    const button = app.top.locator('ion-segment-button', { hasText: segment });
    await button.click();
    await expect.poll(() => server.log.some(({ call }) => call.includes(`mr_status_tab=${tab}`))).toBe(true);
    await expect(button).toContainText(/\d/);
    const [count] = (await button.innerText()).match(/\d+/)!;
    // A list loads 30 rows at first, so a count of 42 shows 30 of them and a count of 7 shows all
    // 7.
    await expect(app.top.getByRole('listitem')).toHaveCount(Math.min(Number(count), 30));
  }
  await app.top.getByPlaceholder('Search').fill(mr_name);
  await app.row(mr_name).click();
  await app.top.getByRole('link', { name: 'Update Request' }).click();
  await app.input('Request Name').fill('Belt torn');
  await app.button('Other').click();
  await app.row('Failure Mode').click();
  // Failure modes depend on the asset, so the call has to name the one of this request.
  await expect.poll(() => server.log.some(({ call }) => call.includes(`failure_modes?asset_id=${mr_asset_id}&`))).toBe(true);
  await app.choose('MEC Machines', 'LEA Leaks');
  await app.choose('Error Message', 'E03 Motor overload');
  await app.button('Save').click();
  // Saving is held up until there is a photo. What was filled in before has to outlast this.
  await app.alert('请上传附件').getByRole('button').click();
  await app.choosePhoto();
  await expect(app.toast('valve.png')).toBeVisible();

  // Only the first try fails. The form must keep its entries, so that the second one can send all
  // of them.
  server.set({ match: `PUT requests/request/${mr_id}`, answer: 'none', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await expect(app.input('Request Name')).toHaveValue('Belt torn');
  await app.button('Save').click();
  await expect(app.row('Belt torn')).toBeVisible();
  await expect(app.row('LEA Leaks')).toBeVisible();
  await expect(app.row('E03 Motor overload')).toBeVisible();
  await expect(app.row('valve.png')).toBeVisible();

  await app.button('Decline').click();
  // A blank is not a reason: the request stays open and the user is told.
  await app.answer('Ok', ' ');
  await app.alert('did not fill the reason').getByRole('button').click();
  await app.button('Decline').click();
  await app.answer('Ok', 'Reported twice');
  await expect(app.row('Belt torn')).toBeHidden();
  await app.open('/request/request-list/cancelled');
  await app.top.getByPlaceholder('Search').fill('torn');
  await expect(app.top.getByRole('listitem')).toHaveCount(1);
  await app.row('Belt torn').click();
  await expect(app.row('Reported twice')).toBeVisible();
  await expect(app.row('Canceller')).toContainText('Martin Keller');
});

test('a photo that could not be sent waits with its request', async ({ app, page, server }) => {
  await page.addInitScript(() => Object.defineProperty(document, 'hidden', { get: () => true })); // nothing leaves by itself
  await app.signIn('rosa', '/request/request-create?asset_id=3&asset=L1-FIL%20Filler%20L1');
  await app.input('Request Name').fill('Drips');
  await app.row('Today').click();
  // Of the two photos one is deleted before saving, so that only the other may wait and be sent.
  await app.choosePhoto({ names: ['pump.png', 'valve.png'] });
  await app.row('pump.png').getByLabel('Delete').click();
  await app.answer('Ok');
  await expect(app.row('valve.png')).toBeVisible();
  // The request itself is stored; only its photo gets no answer.
  server.set({ match: 'POST files/attachments', answer: 'none' });
  await app.button('Save').click();
  await expect(app.toast('Not synced')).toBeVisible();
  await app.row('Drips').click();
  await expect(app.row('valve.png')).toContainText('Not synced');
  server.set({ clear: true });
  await app.row('valve.png').getByLabel('Retry').click();
  await expect(app.toast('valve.png')).toBeVisible();
  // After a reload the page knows only what was stored, which tells a photo that was sent from one
  // merely shown as sent.
  await page.reload();
  await expect(app.row('valve.png')).not.toContainText('Not synced');
});

test('where a photo has to come along, a new request starts with the camera, and is not sent without one', async ({
  app,
  page,
  server,
}) => {
  const { requests, files } = server.factory;
  const { length } = requests;
  server.set({ config: { 93: '1', 118: '1' } });
  await app.signIn('rosa', '/tabs/tab1');
  // The listening has to start before the click, as the file chooser may open at once and would be
  // missed.
  const camera = page.waitForEvent('filechooser');
  await app.top.getByText('Create Request').click();
  const taken = await camera;
  await app.choose('Asset', 'L1-FIL');
  await app.input('Request Name').fill('Drips');
  await app.row('Today').click();
  await app.button('Save').click();
  await app.alert('请上传附件').getByRole('button').click();
  expect(requests).toHaveLength(length);
  // The chooser was left open all the while, and its photo still has to reach the form.
  await taken.setFiles(picture);
  await expect(app.row('Request.png')).toBeVisible();
  await app.button('Save').click();
  await expect(app.toast('Request.png')).toBeVisible();
  // The ids are compared as text, since a file's owner and a request's id need not be of the same
  // type.
  expect(files.filter(({ kind, owner }) => kind === 'request' && String(owner) === String(requests[0].mr_id))).toHaveLength(1);
});

// With "none" the request is not stored, with "lost" it is stored and only the reply is missing.
// The app sees the same in both cases and has to find out which it was.
for (const answer of ['none', 'lost'] as const) {
  test(`a request that got no answer (${answer}) is stored once, with its photo and what was changed since`, async ({ app, server }) => {
    const { files, people, requests } = server.factory;
    const calls = (call: string) => server.log.filter((entry) => entry.call.startsWith(call)).length;
    const { employee_id: mr_requester_id } = people.find(({ login }) => login === 'rosa')!;
    const drips = { mr_name: 'Drips', mr_asset_id: 3, mr_requester_id };
    // Name, asset and requester are the same, but the time is an older one. The app must not take
    // this for the request that it has just sent.
    requests.unshift({ ...requests[0], ...drips, mr_id: 900, mr_request_time: '2026-01-02 03:04:05' }); // this one is another
    const { length } = requests;
    await app.signIn('rosa', '/request/request-create');
    await app.row('Asset').click();
    await app.row('L1-FIL').click();
    const lists = server.log.filter(({ call }) => call.startsWith('GET assets/register?'));
    expect(lists.at(-1)!.call).toMatch(/scope_user_right=1&.*from_page=request$/); // only where she may report
    await app.input('Request Name').fill('Drips');
    await app.row('Today').click();
    await app.choosePhoto();
    server.set({ match: 'POST requests/request', answer, times: 1 });
    await app.button('Save').click();
    await expect(app.toast('not connected')).toBeVisible();

    // Both tries to look it up fail. As long as the app can't tell, it must not send the request
    // again.
    server.set({ match: 'GET requests/request?', answer: 'none', times: 2 }); // nobody can tell whether it is there
    await app.button('Save').click();
    await expect.poll(() => calls('GET requests/request?')).toBe(2);
    // The text is changed while the fate of the first sending is open, so what is stored in the
    // end has to carry the new name.
    await app.input('Request Name').fill('Drips at valve 12');
    await app.button('Save').click();
    await expect(app.toast('valve.png')).toBeVisible();
    await expect(app.row('Drips at valve 12')).toBeVisible();
    expect(requests).toHaveLength(length + 1);
    expect(requests[0]).toMatchObject({ ...drips, mr_name: 'Drips at valve 12' });
    expect(files.filter(({ kind, owner }) => kind === 'request' && String(owner) === String(requests[0].mr_id))).toHaveLength(1);
    // After "none" it has to be sent a second time. After "lost" the stored one is found and
    // changed, so there is just the first POST.
    expect(calls('POST requests/request')).toBe(answer === 'none' ? 2 : 1);
  });
}

test('a planner who may not read work orders plans one, with the speciality that he sees', async ({ app, server }) => {
  const work = server.factory.workOrders.find(({ wo_id }) => wo_id === 1078)!;
  // Neither the work order nor the request names a speciality, so the one on the page can only be
  // a proposal.
  work.wo_speciality_id = server.factory.requests.find(({ mr_id }) => mr_id === 543)!.mr_speciality_id = null;
  server.set({ match: 'GET maintenance/work_orders/1078', answer: 403 });
  await app.signIn('martin', '/request/request-view/543');
  await expect(app.top.locator('app-request-schedule')).toContainText('ELE Electrics'); // his own
  await app.choose('Responsible', 'Tina');
  await app.button('Schedule Work Order').click();
  await expect(app.toast('saved')).toBeVisible();
  // The proposal was never touched by the user, yet it has to be sent: what the page shows is what
  // gets planned.
  expect(work).toMatchObject({ wo_responsible_id: 3, wo_speciality_id: 2 });
});

test('where requests are validated in two steps, the first gives the priority', async ({ app, server }) => {
  server.set({ config: { 91: '0', 105: '1', 138: '1' } });
  const [request] = server.factory.requests;
  // 0 stands for no priority here, and the first step has to ask for one.
  request.mr_priority_id = 0;
  const open = async (list: string) => {
    await app.open(`/request/request-list/${list}`);
    await app.row(String(request.mr_id)).click();
  };
  await app.signIn('martin');
  await open('pre-validate');
  await app.button('Pre-valid').click();
  await app.alert('A mandatory field is empty: Priority').getByRole('button').click();
  // The choice is sent as soon as it is made. The first try is refused with a message, the second
  // gets no answer, and the third is made by the step itself.
  server.set({ match: 'PATCH requests/request', answer: 412, body: { message: 'Somebody else edits it.' }, times: 1 });
  await app.choose('Priority · Required', 'Today');
  await app.alert('Somebody else').getByRole('button').click();
  server.set({ match: 'PATCH requests/request', answer: 'none' });
  await app.choose('Priority · Required', 'Today');
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('back').click();
  await app.answer('Cancel'); // it isn't stored yet
  server.set({ clear: true }); // each step sends it first
  await app.button('Pre-valid').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('Pre-validated');
  await app.back();
  // The request has left the list of the first step and is now found in the one for the second.
  await expect(app.row(String(request.mr_id))).toBeHidden();
  await open('validate');
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Validated');
  await app.button('Schedule Work Order').click();
  await expect.poll(() => server.factory.workOrders[0].wo_responsible_id).toBe(2); // as proposed
  await expect(app.button('Allocate Work Order')).toBeDisabled(); // not to him unless he says so
});

/**
 * Each entry names a page, how to write something there without saving it, and the text that must
 * still be there after the question was cancelled.
 */
const halfWritten: [what: string, page: string, write: (app: App) => Promise<void>, written: string][] = [
  ["a request's plan", '/request/request-view/507', (app) => app.choose('Responsible', 'Tom'), 'Tom Weber'],
  [
    "a proposal's description",
    '/maintenance/wo-improvement/main/704',
    async (app) => {
      await app.top.locator('ion-item-divider', { hasText: '提案描述' }).getByRole('button', { name: 'Edit' }).click();
      await app.top.locator('.ql-editor').fill('More light');
    },
    'More light',
  ],
  [
    'a dialog',
    '/request/request-view/507',
    async (app) => {
      await app.button('Confirm Work Order').click();
      await app.input('Feedback').fill('Drips still');
    },
    'Drips still',
  ],
];
for (const [what, address, write, written] of halfWritten) {
  test(`"back" loses nothing of ${what} without a question`, async ({ app, page, server }) => {
    // The button that opens the dialog needs the work at 6; the other cases run with it at 3.
    server.factory.workOrders.find(({ wo_id }) => wo_id === 1051)!.wo_status = what === 'a dialog' ? 6 : 3;
    // A list is opened first, so that there is a page inside the app to go back to.
    await app.signIn('martin', '/request/request-list/all');
    await expect(app.button('Back')).toBeVisible();
    await app.follow(address);
    await write(app);
    // Goes back as the browser's own button does, past the app's buttons, so the question has to
    // come from the navigation itself.
    await page.evaluate(() => history.back());
    await app.alert('leave this page').getByRole('button', { name: 'Cancel' }).click();
    await expect(app.top).toContainText(written);
  });
}

test('who leaves a request half written is asked first, unless he finds it again', async ({ app, page }) => {
  await app.signIn('rosa', '/tabs/tab1');
  await app.top.getByText('Create Request').click();
  await app.input('Request Name').fill('Drips');
  // Going on to another page asks nothing, because the form is still there on the way back.
  await app.button('Notifications').click();
  await expect(page).toHaveURL(/notification/);
  await app.back();
  await expect(app.input('Request Name')).toHaveValue('Drips');
  // This way would drop the form, so the question comes: Cancel keeps the entry, Ok gives it up
  // and leads to the first tab.
  await app.button('back').click();
  await app.answer('Cancel');
  await expect(app.input('Request Name')).toHaveValue('Drips');
  await app.button('back').click();
  await app.answer('Ok');
  await expect(page).toHaveURL(/tab1/);
});
