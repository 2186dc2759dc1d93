/*
 * Plays work permits through the app's pages and checks twice: what the page shows, and what the
 * factory behind the test server holds. A permit passes from writing (status 0) to its validators
 * (5), who sign level by level until it is finished (6), returned (2) or cancelled (9). Permits
 * picked from the factory are live objects: a test changes them to play a colleague, and reads
 * them later to see what the server has stored. Scripted replies from server.set stand for
 * refused, late or lost answers, so they have to be set before the tap that meets them.
 */
import { WORK } from '../server/factory/work-orders';
import { App, DemoUser, expect, signal, test } from './support';

/**
 * The exact name keeps "Level 1" from also matching a heading such as "Level 10".
 */
const section = (app: App, level: number) => app.top.getByRole('heading', { name: `Level ${level}`, exact: true });
/**
 * The anchors leave out buttons whose name merely contains "Sign". The click's promise is
 * returned, so callers have to await it.
 */
const sign = (app: App) => app.button(/^Sign$/).click();

test('a permit is made for a work order, and goes to its validators when each level has some', async ({ app, server }) => {
  const { people, permitTypes } = server.factory;
  // Tina's and Sven's roles become valid for the second level of HGT, next to whatever the type
  // holds already. This has to happen before the permit is made from that type.
  for (const { login, employee_role: wp_valid_role } of people)
    if (['tina', 'sven'].includes(login!))
      permitTypes.find(({ wp_code }) => wp_code === 'HGT')!['valid'].push({ wp_valid_sequence: 2, wp_valid_role });
  await app.signIn('martin', '/maintenance/work-order-execute/1075');
  await app.button('Create work permit').click();
  await app.choose('Work Permit', 'HGT');
  await app.button('Save').click();
  await expect(section(app, 2)).toBeVisible();
  // A new permit is put at the head of the list, so it is read after the save has shown its
  // levels. The reference stays good for the check of its status further down.
  const [permit] = server.factory.permits;
  // The "Add" buttons stand in the order of the levels and nth counts from 0, so level 2 presses
  // the button at index 1.
  const add = async (level: number, name: string) => {
    await app.top
      .getByRole('button', { name: 'Add', exact: true })
      .nth(level - 1)
      .click();
    await app.row(name).click();
    await app.answer('Ok');
  };
  await add(1, 'Tina');
  // The picker is opened by hand here because its rows are checked before one is chosen, which the
  // helper leaves no room for.
  await app.top.getByRole('button', { name: 'Add', exact: true }).first().click();
  await expect(app.row('Anna')).toBeVisible();
  await expect(app.row('Tina')).toBeHidden(); // nobody is assigned twice
  await app.row('Anna').click();
  await app.answer('Ok');
  // The two are Tina and Anna. Anna is taken off again, which leaves Tina alone on level 1.
  await app.button('Employees Assigned (2)').click();
  await app.row('Anna').getByRole('button', { name: 'Delete' }).click();
  await app.answer('Ok');
  await expect(app.row('Anna')).toBeHidden();
  await expect(app.row('Tina')).toBeVisible();
  // Level 2 has nobody yet, so confirming ends in an alert that names this level. The same button
  // gets through once three people stand there.
  await app.button('Confirm').click();
  await app.alert('level 2').getByRole('button').click();
  await add(2, 'Martin');
  await add(2, 'Tina');
  await add(2, 'Sven'); // his role signs this level only
  await app.button('Employees Assigned (3)').click();
  await expect(app.row('E002 Martin')).toBeVisible();
  await app.button('Confirm').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('5. On Going');
  // Martin validates level 2, but the turn is at level 1, which is Tina's. Hence he gets no
  // button, and the next sequence is still 1.
  await expect(app.button(/^Sign$/)).toBeHidden();
  expect(permit).toMatchObject({ wo_id: 1075, permit_status: 5, permit_wp_next_sequence: 1 });
  await app.button('Cancel for good').click();
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('9. Cancelled');
});

test('the list shows the permits of one status, and those that wait for the user', async ({ app, server }) => {
  await app.signIn('tina', '/maintenance/permits-list');
  const badges = app.top.locator('app-list .orb-badge');
  // Equal badges fall together in the set, so the result tells which statuses are listed, not how
  // many permits. An empty list gives [] and fails the comparison.
  const states = async () => [...new Set(await badges.allInnerTexts())];
  const show = (state: string) => app.top.locator('ion-segment-button', { hasText: state }).click();
  await show('Finished');
  // The list changes some time after the tap, so the texts are read again until they fit.
  await expect.poll(states).toEqual(['6. Finished']);
  await show('All');
  await app.button('To Valid').click();
  await expect.poll(states).toEqual(['5. On Going']);
  // The row has to begin with the number 5 and a space, so numbers such as 15 or 50 don't match.
  await app.row(/^\s*5 /).click();
  await expect(app.button(/^Sign$/)).toBeVisible();
  server.set({ match: 'PATCH maintenance/permits', answer: 412, body: { message: 'Somebody else edits it.' } });
  await app.input('Who watches').fill('Nobody');
  // Going to the second field takes the focus from the first. Leaving a field is what saves its
  // text, and here the save is refused.
  await app.input(/^Remarks$/).fill('No extinguisher');
  await app.alert('Somebody else').getByRole('button').click();
  await app.button('Decline').click(); // whatever became of the answers
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('9. Cancelled');
});

test('each level is signed after its checks, and only what the server has taken counts', async ({ app, server }) => {
  const permit = server.factory.permits.find(({ permit_id }) => permit_id === 5)!;
  await app.signIn('martin', '/maintenance/permits/5'); // he made it, and signs the second level
  await expect(app.button('Cancel for good')).toBeVisible();
  await expect(app.button(/^Sign$/)).toBeHidden();
  await app.signIn('tina', '/maintenance/permits/5');
  await expect(app.button(/^Sign$/)).toBeVisible();
  await expect(app.button('Cancel for good')).toBeHidden();
  await app.row('Valid until').click();
  await app.button('Ok').click();
  // The slash shows that some date was taken. The day itself depends on when the test runs, so it
  // is not compared.
  await expect(app.row('Valid until')).toContainText('/');
  await app.choose('Fire watch', 'Anna Roth');
  await app.row('Measures taken').click();
  await app.row('Area fenced off').click();
  await app.row('Main switch locked').click();
  // The first tap chooses the option, the second takes it back. The stored answer therefore has
  // two entries, [2, 1], although three options were tapped.
  for (let tap = 1; tap <= 2; tap++) await app.row('Neighbours told').click();
  await app.button('Save').click();
  await expect(app.row('Measures taken')).toContainText('Area fenced off, Main switch locked');
  // Blanks alone count as empty for a mandatory field, and the page then scrolls to the field that
  // the alert names.
  await app.input('Who watches').fill('  ');
  await sign(app);
  await app.alert('A mandatory field is empty: Who watches').getByRole('button').click();
  await expect(app.input('Who watches')).toBeInViewport();
  // Two refusals, one for each round of the loop. The third attempt after it meets the normal
  // server and succeeds.
  server.set({ match: 'PATCH maintenance/permits', answer: 412, body: { message: 'Somebody else edits it.' }, times: 2 });
  await app.input('Who watches').fill('Rosa');
  for (let tap = 1; tap <= 2; tap++) {
    await sign(app); // the first tap makes the text leave its field
    await app.alert('Somebody else').getByRole('button').click();
    // The alert has to be gone before the next tap. Otherwise the second round could find the
    // alert of the first.
    await expect(app.alert()).toHaveCount(0);
  }
  // A refused answer stays in its field for another try, and no signature is stored for a level
  // whose answer the server hasn't taken.
  await expect(app.input('Who watches')).toHaveValue('Rosa');
  expect(permit.details[0].signatures).toEqual([]);
  await sign(app);
  await app.answer('Ok');
  await expect(app.row('Accepted')).toBeVisible();
  // Once the level is accepted, its answers are plain text and no longer fields.
  await expect(app.input('Who watches')).toBeHidden();
  // The answers come in the order of the lines. A date is stored as year-month-day though the page
  // shows slashes, a person as code and name, and an untouched line as null.
  const answers = permit.details[0].lines.map(({ line_result }: any) => line_result);
  expect(answers).toEqual(['Rosa', expect.stringMatching(/^\d{4}-\d\d-\d\d$/), [2, 1], null, 'E008 Anna Roth', null]);

  await app.signIn('martin', '/maintenance/permits/5');
  // The refusal is held back until reply.give(), so "Sign" is tapped while the answer before it is
  // still on its way. The signature has to wait for that answer and must not go through when it is
  // refused.
  const reply = signal();
  server.set({
    match: 'PATCH maintenance/permits',
    answer: 412,
    body: { message: 'Somebody else edits it.' },
    late: reply.given,
    times: 1,
  });
  await app.choose('Protective equipment', 'Complete');
  await sign(app);
  reply.give();
  await app.alert('Somebody else').getByRole('button').click();
  await expect(app.alert()).toHaveCount(0);
  // The refused choice has to be made again. The toast shows that the server has it now, which the
  // next step relies on.
  await app.choose('Protective equipment', 'Complete');
  await expect(app.toast('updated')).toBeVisible();
  await app.input('Remarks').fill('Seen');
  permit.details[1].lines.find(({ line_name }: any) => line_name.startsWith('Protective equipment')).line_result = ''; // a colleague's doing
  // The page still shows "Complete" while the server's answer is empty. Signing must go by the
  // server's state, so it ends in an alert that names the line.
  await sign(app);
  await app.answer('Ok');
  await app.alert('Protective equipment').getByRole('button').click();
  await app.choose('Protective equipment', 'Complete');
  await sign(app);
  await app.answer('Ok');
  await expect(app.row('Status')).toContainText('6. Finished');
  await expect(app.row('Seen')).toBeVisible();
  // A finished permit offers nothing to write or tap: no text field, no line that acts as a
  // button, no button in the footer.
  await expect(app.top.locator('ion-textarea, app-permit-lines [role=button], ion-footer ion-button')).toHaveCount(0);
});

test('a signature whose reply was lost stands there once, and the next level has its turn', async ({ app, server }) => {
  server.set({ config: { 68: '1' } });
  const permit = server.factory.permits.find(({ permit_id }) => permit_id === 2)!;
  // Employee 2 is Martin. He gets level 3 as well, so that the turn comes to him again after he
  // has signed level 2 and he can return the permit from there.
  permit.details[2].validators[0].validator_employee_id = 2;
  permit.details[1].lines[0].line_result = 'Complete';
  await app.signIn('martin', '/maintenance/permits/2');
  // A list of patterns checks number and order too: exactly three descriptions, one for each
  // level.
  await expect(app.top.locator('ion-item', { hasText: /^\s*Description/ })).toHaveText([/Shift leader/, /Safety officer/, /Manager/]);
  await app.input('Remarks').fill('Seen');
  await sign(app);
  await app.draw();
  // Closing with an unsaved drawing asks first. "Cancel" keeps the drawing, which the save below
  // still needs.
  await app.button('Close').click();
  await app.alert('leave this page').getByRole('button', { name: 'Cancel' }).click();
  // A lost reply means that the server has stored the signature but the page hears of no success.
  // The page has to look at the server's state instead of leaving the user to sign twice.
  server.set({ match: 'POST maintenance/permits_signatures', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await expect(app.row('Next Sequence')).toContainText('3');
  await expect(app.row('Martin Keller 20')).toHaveCount(1);
  // Level 1 was signed from the start, level 2 has the new signature once, and level 3 has none
  // yet.
  expect(permit.details.map(({ signatures }: any) => signatures.length)).toEqual([1, 1, 0]);
  expect(permit.signed_with).toContain('data:image/png');

  // What was drawn belongs to an acceptance.
  await app.button(/^Return$/).click();
  // Returning without a remark is stopped by an alert. The last "Remarks" field is the one of the
  // level whose turn it is.
  await app.alert('reason').getByRole('button').click();
  await app.top.getByLabel('Remarks').last().fill('The lock is missing');
  await app.button(/^Return$/).click();
  await expect(app.row('Status')).toContainText('2. Returned');
  expect(permit.signed_with).toBe('');
});

test('a permit is written for a work order that its writer looks up', async ({ app, server }) => {
  await app.signIn('martin', '/maintenance/permits-create');
  await app.choose('Work Permit', 'HGT');
  await app.row('Work Order').click();
  await app.top.getByPlaceholder('Search').fill(String(WORK.scheduled));
  await app.row(String(WORK.scheduled)).click();
  await app.button('Save').click();
  await expect(app.button('To Valid')).toBeVisible();
  expect(server.factory.permits[0]).toMatchObject({ wo_id: WORK.scheduled, permit_status: 0 });
});

/** What ends a validator's turn while he writes. */
const turnEnds = {
  'a colleague has signed': { permit_wp_next_sequence: 3 },
  'somebody else signs now': { validators: [] },
};
// Makes one test for each entry, with its key as part of the title, so the keys have to differ.
for (const [why, change] of Object.entries(turnEnds)) {
  test(`a remark for a level that ${why} is neither dropped silently nor put on the next`, async ({ app, page, server }) => {
    const permit = server.factory.permits.find(({ permit_id }) => permit_id === 2)!;
    permit.details[1].lines[0].line_result = 'Complete';
    // Martin validates the next level too. When the turn moves on, he has an empty form in front
    // of him at once, which is where his remark could wrongly end up.
    permit.details[2].validators[0].validator_employee_id = 2;
    await app.signIn('martin', '/maintenance/permits/2');
    await app.input('Remarks').fill('Gas measured');
    // The validators belong to a level, the next sequence to the permit, so the key decides which
    // object is changed. It happens after the typing, when the page can't know of it yet.
    Object.assign('validators' in change ? permit.details[1] : permit, change);
    await sign(app);
    await app.answer('Ok');
    await app.look();
    await expect(app.input('Remarks')).toHaveValue('Gas measured'); // it can still be copied
    // Without validators nobody may sign. In the other case the last "Remarks" field is that of
    // level 3, and it has to be empty.
    if ('validators' in change) await expect(app.button(/^Sign$/)).toBeHidden();
    else await expect(app.top.getByLabel('Remarks').last()).toHaveValue('');
    expect(permit.details.map(({ signatures }: any) => signatures.length)).toEqual([1, 0, 0]);
    // The remark is still unsaved, so leaving asks first, and "Ok" gives it up.
    await app.button(/^back$/i).click();
    await app.answer('Ok');
    await expect(page).toHaveURL(/permits-list/);
  });
}

test('the turn is moved back only: an answer may have changed under an old signature', async ({ app, server }) => {
  const permit = server.factory.permits.find(({ permit_id }) => permit_id === 2)!;
  // Level 2 borrows the signature of level 1, so that both count as signed and a next sequence of
  // 3 fits a returned permit.
  permit.details[1].signatures = permit.details[0].signatures;
  Object.assign(permit, { permit_status: 2, permit_wp_next_sequence: 3 });
  await app.signIn('martin', '/maintenance/permits-create/2');
  await app.input('Next Sequence').fill('2');
  await app.button('Save').click();
  await expect(app.row('Next Sequence')).toContainText('2');
  await app.button('Edit').click();
  await app.input('Next Sequence').fill('3');
  // Going from 3 to 2 was saved, but 2 to 3 can't be, although level 2 still has its old
  // signature.
  await expect(app.button('Save')).toBeDisabled();
  expect(permit.permit_wp_next_sequence).toBe(2);
});

test('files come at every status, and stay once a level has accepted what it saw', async ({ app, server }) => {
  const [, signed, permit] = server.factory.permits;
  // Taken from a permit with a signed level, to make permit 3 look signed whenever a case needs
  // it.
  const { signatures } = signed.details[0];
  const plan = { id: 900, kind: 'permit', owner: 3, name: 'Escape plan.jpg', ext: 'jpg', base64: '' };
  server.factory.files.push(plan);
  const remove = app.row(plan.name).getByRole('button', { name: 'Delete', exact: true });
  // Of the four cases, deleting is offered just to Martin at status 5 with nothing signed. That
  // case has to stay last, because the steps after the loop go on from its page.
  const cases: [by: DemoUser, permit_status: number, signatures: unknown[], deletes: boolean][] = [
    ['rosa', 0, [], false],
    ['martin', 9, [], false],
    ['martin', 5, signatures, false],
    ['martin', 5, [], true],
  ];
  for (const [by, permit_status, signatures, deletes] of cases) {
    permit.permit_status = permit_status;
    permit.details[0].signatures = signatures;
    await app.signIn(by, '/maintenance/permits/3');
    await expect(app.row(plan.name)).toBeVisible();
    await expect(app.button('Take')).toBeVisible();
    await expect(remove).toHaveCount(deletes ? 1 : 0);
  }
  await remove.click();
  // A colleague accepts the level while the question is still open. The button was offered
  // rightly, yet the file has to stay, on the page and in the factory.
  permit.details[0].signatures = signatures;
  await app.answer('Ok');
  await app.look();
  await expect(remove).toHaveCount(0);
  expect(server.factory.files).toContain(plan);
  // With the signature gone and the page opened anew, the same steps do delete the file.
  permit.details[0].signatures = [];
  await app.open('/maintenance/permits/3');
  await remove.click();
  await app.answer('Ok');
  await expect(app.row(plan.name)).toBeHidden();
  expect(server.factory.files).not.toContain(plan);
});
