/*
 * These browser tests take improvement proposals and incidents through their life, from creation
 * to confirmation or archive. A test acts through the page as a signed-in demo user, then compares
 * the matching record in `server.factory`. That record is the live object the simulated server
 * works on, so a test can also change it in mid-flow to play a colleague. With `server.set` the
 * replies of matching requests are lost, delayed or replaced, mostly to prove that a repeated save
 * doesn't store twice.
 */
import { App, expect, picture, signal, test } from './support';

/** The record as the server has it. */
const stored = (server: any, id: unknown) => server.factory.workOrders.find(({ wo_id }: any) => String(wo_id) === String(id));
/**
 * Opens the picker of a field and confirms it untouched, so the field takes whatever moment the
 * picker starts with. The tests therefore check such a value by its shape and not by an exact
 * time.
 */
const takeNow = async (app: App, field: string) => {
  await app.row(field).click();
  await app.button('Ok').click();
};

test('a proposal is submitted, and approved by somebody else as he has read it', async ({ app, page, server }) => {
  // Playwright triples the time limit here, as two users sign in and two approvals are gone
  // through.
  test.slow();
  await app.signIn('tina', '/maintenance/wo-improvement/main/create');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('改善名称').fill('Second hose at the filler');
  await app.button('Save').click();
  await expect(page).toHaveURL(/main\/\d+$/);
  const id = page.url().split('/').pop();
  // The reference is fetched once and stays valid, because the server changes this same object.
  // The later checks on `proposal` see its current state without another search.
  const proposal = stored(server, id);
  // Just the name was typed, so the page or the server has to supply these values on creation.
  expect(proposal).toMatchObject({ ur: 248, wo_type_id: 7, wo_priority_id: 2, wo_speciality_id: 3, wo_status: 0 });
  await app.choose('Asset', 'L2-FIL');
  // A chosen but unsaved asset takes Submit away. It comes back after Save, which the click two
  // lines further down waits for.
  await expect(app.button('Submit')).toBeHidden();
  await app.button('Save').click();
  await app.button('Submit').click();
  await app.row('Martin').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('1. Submitted');
  expect(proposal).toMatchObject({ submitted_to: 2, wo_status: 1 });

  await app.signIn('martin', `/maintenance/wo-improvement/main/${id}`);
  await app.button('核准').click();
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('指定负责人', 'Tom');
  await takeNow(app, 'Schedule Time');
  await takeNow(app, 'Target Time');
  proposal.wo_name = 'Third hose at the filler'; // by a colleague, while the approver chooses
  // The approval reaches the server and is stored, but its reply never gets back. With `times: 1`
  // the second Save is answered normally, and has to cope with a proposal that is approved
  // already.
  server.set({ match: 'POST customized_24069/24069_wo_improvement_valid', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('Save').click();
  await app.look(); // it had arrived
  await app.button('Close').click();
  await app.answer('Ok');
  // The approver's page was loaded with "Second hose at the filler". Had the approval sent the
  // whole record back, it would have undone the colleague's new name.
  await expect(app.input('改善名称')).toHaveValue('Third hose at the filler');
  await expect(app.row('Status')).toContainText('3. Scheduled');
  await expect(app.row('指定负责人')).toContainText('Tom');
  // The pattern wants ten digits or dashes, a blank, and hours and minutes up to the end:
  // "2031-03-02 08:00" fits, "2031-03-02 08:00:00" doesn't.
  expect(proposal).toMatchObject({
    wo_responsible_id: 5,
    wo_speciality_id: 3,
    wo_target_time: expect.stringMatching(/^[\d-]{10} \d\d:\d\d$/),
  });

  await app.open('/maintenance/wo-improvement/main/704');
  await app.button('核准').click();
  await expect(app.row('Schedule Time')).toContainText('Required');
  // This is the second approval in the same session, and the person chosen for the first one must
  // not be carried over.
  await expect(app.row('指定负责人')).not.toContainText('Tom');
  await app.choose('指定负责人', 'Tom');
  await takeNow(app, 'Schedule Time');
  await takeNow(app, 'Target Time');
  // Both dates lie far from the present moment that `takeNow` picks. The check at the end can thus
  // tell the colleague's dates from those of the late approver.
  const dates = { wo_schedule_time: '2031-03-01 08:00:00', wo_target_time: '2031-03-02 08:00:00' };
  Object.assign(stored(server, 704), { wo_status: 3, wo_responsible_id: 5, wo_speciality_id: 3, ...dates }); // a colleague was faster
  await app.button('Save').click();
  await app.look();
  await expect(app.button('核准')).toBeHidden();
  expect(stored(server, 704)).toMatchObject(dates);
});

test('an approved one is carried out, and archived when its spare parts are issued', async ({ app, server }) => {
  const improvement = stored(server, 706);
  const session = server.factory.people.find(({ login }) => login === 'martin')!.session!;
  // A step is dropped just when both numbers match: `valid_id` 6 with `page_id` 248 goes, while 6
  // with 250 stays. It is done before he signs in, and makes the check for the hidden cancel
  // button further down meaningful.
  session['jsWorflows'] = session['jsWorflows'].filter((step: Record<string, number>) => step['valid_id'] !== 6 || step['page_id'] !== 248); // he may cancel other work only
  await app.signIn('martin', '/maintenance/wo-improvement/main/706');
  await app.top.locator('ion-segment-button', { hasText: 'Employees' }).click();
  await app.button('Add myself').click();
  await app.top.locator('app-wo-employees .orb-row', { hasText: 'Martin' }).getByRole('button', { name: 'Start' }).click();
  // Starting his own clock on work that hasn't begun brings up a question first. Ok starts the
  // work order too, which the status 5 below proves.
  await app.alert('not started yet').getByRole('button', { name: 'Ok' }).click(); // the work comes before its clocks
  await expect(app.row('Status')).toContainText('5. On going');
  await app.top.locator('app-wo-employees .orb-row', { hasText: 'Martin' }).getByRole('button', { name: 'Stop' }).click();
  await expect(app.top.locator('ion-footer').getByRole('button', { name: 'Start' })).toBeDisabled(); // the work goes on without him
  // The feedback is typed before the work is finished and saved after it. The status change in
  // between must not empty the field.
  await app.input('Feedback').fill('Works well');
  await app.button('Finish Work order').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Finished');
  await app.button('保存反馈').click(); // what was typed is still there, however often it was read
  await expect(app.row('Works well')).toContainText('Martin');
  await expect(app.button('Cancel work order')).toBeHidden();
  await app.button('Archive').click();
  await app.answer('Ok');
  await app.alert('not issued yet').getByRole('button').click();
  // The refused archiving must leave the work order finished (6), not halfway to 8.
  expect(improvement.wo_status).toBe(6);
  improvement.sp[0].total_issue_qty = 2;
  await app.button('Archive').click();
  await app.answer('Ok');
  // The row that stays is awaited first. Otherwise the check for the missing 706 would pass on a
  // list that is still loading.
  await expect(app.row('705')).toBeVisible();
  await expect(app.row('706')).toBeHidden();
  // `toMatchObject` compares the length of arrays as well, so the feedback must be stored exactly
  // once.
  expect(improvement).toMatchObject({ wo_status: 8, wo_feedback: [{ feedback: 'Works well' }] });
});

test('one is started and confirmed on its page, whatever work orders on that machine or of that type need besides', async ({
  app,
  server,
}) => {
  const { assets, codes, permits } = server.factory;
  const improvement = stored(server, 705);
  // This and the next two lines plant requirements around work order 705: a permit, an
  // authorisation on its machine and a validation on its type. None of them may put a further step
  // between Start and the confirmation.
  Object.assign(permits[4], { wo_id: 705, permit_status: 0 });
  assets.find(({ asset_id }) => asset_id === improvement.wo_asset_id)!['asset_authorisation_required'] = 2;
  codes.types.imp.find(({ code }) => code === 'IMP')!['type_nb_valid'] = 1;
  await app.signIn('martin', '/maintenance/wo-improvement/main/705');
  for (const step of ['Start', 'Finish Work order']) {
    await app.button(step).click();
    await app.answer('Ok');
  }
  await app.button('Confirm Work Order').click();
  await app.row('Fully Executed').click();
  await app.button('Save').click();
  // Nothing on the page is awaited after Save, so the record is polled until the confirmation has
  // arrived.
  await expect.poll(() => improvement.wo_status).toBe(7);
});

test('one that starts with a photo does not wait for its upload', async ({ app, page, server }) => {
  server.set({ config: { 149: 'IMPR,IMP,MI,KZ' } });
  await app.signIn('martin', '/maintenance/wo-improvement/main/705');
  await expect(app.button('Start')).toBeVisible();
  // Nobody keeps this signal, so it can never be given and the upload stays unanswered. The status
  // can reach 5 just if the start doesn't wait for the photo.
  server.set({ match: 'POST files', wait: signal().given });
  // The listener has to exist before the click, since a chooser that opens earlier would be
  // missed. The promise is awaited after the question is answered.
  const chooser = page.waitForEvent('filechooser');
  await app.button('Start').click();
  await app.answer('Ok');
  await (await chooser).setFiles(picture);
  await expect.poll(() => stored(server, 705).wo_status).toBe(5);
});

test('a proposal that pauses while it is carried out is not submitted again', async ({ app, server }) => {
  server.set({ config: { 62: '1' } }); // whoever pauses says why
  await app.signIn('martin', '/maintenance/work-order-execute/709');
  await app.button('On hold').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('4. On hold');
  // Status 1 would mean that the pause had submitted the proposal, as Submit does in the first
  // test.
  expect(stored(server, 709).wo_status).toBe(4);
});

test('an incident is written, described, carried out and confirmed', async ({ app, page, server }) => {
  await app.signIn('martin', '/maintenance/wo-issue/main/create');
  await app.input('事项名称').fill('Oil on the floor');
  await app.button('Save').click();
  await expect(page).toHaveURL(/main\/\d+$/);
  const incident = stored(server, page.url().split('/').pop());
  expect(incident).toMatchObject({ ur: 250, wo_type_id: 10, wo_schedule_time: expect.stringMatching(/^\d{4}-/) });
  await app.button('Edit').click();
  await app.top.locator('.ql-editor').fill(' ');
  await app.button(/^Save$/).click();
  await expect(app.toast('mandatory')).toBeVisible(); // blanks say nothing
  await app.top.locator('.ql-editor').fill('Below the press');
  await app.button(/^Save$/).click();
  // The editor closes once the text is stored. Waiting for that allows the record to be read
  // directly in the next line, without polling.
  await expect(app.top.locator('.ql-editor')).toBeHidden();
  expect(incident.wo_description).toBe('Below the press');
  await expect(app.button('Finish Work order')).toBeHidden();
  // Start appears twice on purpose: once for a new incident and once to resume it after a pause.
  for (const [step, status] of [
    ['Start', '5. On going'],
    ['On hold', '4. On hold'],
    ['Start', '5. On going'],
    ['Finish Work order', '6. Finished'],
  ]) {
    await app.button(step).click();
    await app.answer('Ok');
    // Waiting for the status keeps the steps apart. Without it the next click could hit a button
    // of the previous state.
    await expect(app.row('Status')).toContainText(status);
  }
  await app.button('Confirm Work Order').click();
  await app.row('Failure Not Fixed').click();
  await app.input('Feedback').fill('Still drips');
  await app.button('Save').click();
  await expect.poll(() => incident).toMatchObject({ wo_status: 7, wo_confirmation: 1, wo_feedback: [{ feedback: 'Still drips' }] });
});

for (const [kind, label] of [
  ['wo-issue', '事项名称'],
  ['wo-improvement', '改善名称'],
]) {
  // The table yields one test per kind when the file is loaded. Both kinds must behave alike
  // although their name field is labelled differently.
  test(`a new ${kind} whose reply was lost stands there once, with what its writer has changed since`, async ({ app, page, server }) => {
    const { workOrders } = server.factory;
    const before = workOrders.length;
    await app.signIn('martin', `/maintenance/${kind}/main/create`);
    await app.input(label).fill('Oil on the floor');
    // The work order is created, but the page doesn't learn its number. The next Save has to find
    // this record and change it with a PUT instead of posting a second one.
    server.set({ match: 'POST maintenance/work_orders', answer: 'lost', times: 1 });
    await app.button('Save').click();
    await expect(app.toast('not connected')).toBeVisible();
    await app.input(label).fill('Oil below the press');
    await app.choose('Asset', 'L1-FIL');
    server.set({ match: 'PUT', answer: 'lost', times: 2 }); // it is sent twice
    await app.button('Save').click();
    await expect.poll(() => server.log.filter(({ call }) => call.startsWith('PUT')).length).toBe(2);
    await app.button('Save').click();
    await expect(page).toHaveURL(/main\/\d+$/);
    await expect(app.input(label)).toHaveValue('Oil below the press');
    // Three clicks on Save and three lost replies may add just one record, and it carries the name
    // and asset entered after the first attempt.
    expect(workOrders).toHaveLength(before + 1);
    expect(stored(server, page.url().split('/').pop())).toMatchObject({ wo_name: 'Oil below the press', wo_asset_id: 3 });
  });
}

test('an incident is linked to a defect and shared with a department', async ({ app, server }) => {
  const incident = stored(server, 751);
  await app.signIn('tina', '/maintenance/wo-issue/list/execute');
  await expect(app.row('751')).toBeVisible();
  await expect(app.row('752')).toBeHidden(); // Tom's
  await app.top.locator('ion-segment-button', { hasText: 'Later' }).click();
  await expect(app.row('751')).toBeHidden();
  await app.top.locator('ion-segment-button', { hasText: 'Today' }).click();
  await app.button('仅看未完成').click();
  // Gives the latest request for the list in readable form, as commas in a query can arrive
  // encoded as %2C. It is a function so that `expect.poll` looks at the log anew on each try.
  const asked = () => decodeURIComponent(server.log.filter(({ call }) => call.startsWith('GET maintenance/work_orders?')).at(-1)!.call);
  // Statuses from 6, "Finished", upwards are left out of the request.
  await expect.poll(asked).toContain('filter_status=0,1,2,3,4,5');
  await app.row('751').click();
  await app.top.getByRole('radio', { name: '是' }).click();
  await app.choose(/^\s*Defect/, 'DEF-002');
  await app.button(/^Save$/).click();
  await expect(app.toast('saved')).toBeVisible();
  // The free field stores the label 是 (yes) itself, while the defect is stored by its id.
  expect(incident).toMatchObject({ wo_ff_10: '是', defect_id: 2 });

  await app.top.locator('app-lines').getByRole('button', { name: 'Add' }).click();
  await app.choose('协同部门负责人', 'Martin');
  await app.input('协同事项描述').fill('Keep the bottles');
  server.set({ match: 'POST customized_24069/24069_work_orders', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  // The form is left without a second Save. The line shows up nevertheless, because the list is
  // read from the server, where the first attempt had arrived.
  await app.button('Close').click();
  await app.answer('Ok');
  await expect(app.row('Keep the bottles')).toContainText('Martin');
  expect(incident.cooperations).toHaveLength(1);

  await app.signIn('martin', '/maintenance/wo-issue/main/751');
  await expect(app.row(/^\s*Defect/)).toContainText('DEF-002');
  await expect(app.row('Keep the bottles')).toContainText('Martin');
  // 不 (no) also removes the link: `defect_id` must become null and not keep a defect that no
  // longer applies.
  await app.top.getByRole('radio', { name: '不' }).click();
  await app.button(/^Save$/).click();
  await expect(app.toast('saved')).toBeVisible();
  expect(incident).toMatchObject({ wo_ff_10: '不', defect_id: null });

  await app.open('/maintenance/wo-issue/main/754');
  const helper = app.top.locator('app-lines .orb-row', { hasText: 'Tina' });
  await helper.getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(helper).toBeHidden();
  // The array must have exactly this one entry, so Tina's line is gone and the other helper is
  // untouched.
  expect(stored(server, 754).cooperations).toMatchObject([{ responsible_id: 2 }]);
});
