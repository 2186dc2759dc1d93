/*
 * Drives the pages under /risks in a browser, signed in as tina or martin, and checks the outcome
 * on the page and in the records of `server.factory`. Tests take a record from there first and
 * keep the reference, so a later assertion sees what the calls of the page have done to that same
 * object. Changes made straight to a record stand for what happened elsewhere, and have to come
 * before the page loads it if the page is to show them. `server.set` makes chosen calls fail, lose
 * their reply or wait, and a `signal` decides when a waiting reply goes out.
 */
import { expect, signal, test } from './support';

test('an exam counts exactly the answers that the server has taken', async ({ app, server }) => {
  const exam = server.factory.exams.find(({ exam_id }) => exam_id === 1)!;
  await app.signIn('tina', '/risks/exams-list');
  await app.row('1 Electrical work, basics').click();
  // Validation is offered only for an exam that has been started, so this has to be checked before
  // the start.
  await expect(app.button('Validation')).toBeHidden();
  await app.button('Start the exam').click();
  await app.answer('Ok');

  await app.row('What do you say').click();
  await app.input('Your answer').fill('Attention');
  await app.button('Next question').click();
  await expect(app.top.getByText('How many metres')).toBeVisible();
  await app.input('Your answer').fill('1,5');
  // This one refusal is why the count below is 1/4 although two questions were filled in:
  // 'Attention' was taken, '1,5' was not. With `times: 1` the later attempt gets through.
  server.set({ match: 'PATCH risks/exams_questions', answer: 500, times: 1 });
  await app.button('Next question').click();
  await app.alert('Error').getByRole('button').click();
  await app.button('Close').click();
  await app.answer('Ok'); // the answer would be lost
  await expect(app.top.getByText('Done: 1/4')).toBeVisible();

  await app.row('Who may remove').click();
  await app.top.getByRole('radio', { name: 'Whoever has put it on' }).click();
  await app.button('Next question').click();
  // These two ticks are dropped by closing the question and confirming, which is why no box may be
  // ticked when the question is opened again further down.
  await app.top.getByRole('checkbox', { name: 'Earth' }).click();
  await app.top.getByRole('checkbox', { name: 'Disconnect' }).click();
  await app.button('Close').click();
  await app.answer('Ok');
  await app.button('Validation').click();
  await app.alert('Some questions are not answered').getByRole('button').click();
  // Two of the four questions are still open here, so the refused validation must leave the status
  // as it was and give no score.
  expect(exam).toMatchObject({ exam_status: 5, exam_total_score: null });

  await app.row('How many metres').click();
  await app.input('Your answer').fill('1.5');
  await app.button('Next question').click();
  // The question after the one with the metres is the radio one, answered earlier: its stored
  // choice has to come back with it.
  await expect(app.top.getByRole('radio', { name: 'Whoever has put it on' })).toBeChecked();
  await app.button('Next question').click();
  await expect(app.top.getByRole('checkbox', { checked: true })).toHaveCount(0);
  // 'Whistle' is clicked twice and so ends unticked. What remains is Earth, then Disconnect, in
  // the order of the clicks, and that order is part of the answer.
  for (const rule of ['Earth', 'Whistle', 'Disconnect', 'Whistle']) await app.top.getByRole('checkbox', { name: rule }).click();
  await app.button('Next question').click();
  await app.button('Validation').click();
  await app.answer('Ok');

  // A score of 70 passes although one of the four questions has failed.
  await expect(app.row('Result: Passed')).toContainText('your score is 70');
  await expect(app.row('How many metres').getByRole('img', { name: 'Passed' })).toBeVisible();
  await expect(app.row('five safety rules').getByRole('img', { name: 'Failed' })).toBeVisible(); // ticked in another order
  await expect(app.row('five safety rules')).toContainText('Your answer: Earth and short-circuit, Disconnect');
  // Each kind of question stores its own form: the text as typed, '1.5' as the number 1.5, the
  // radio choice as one id, and the ticks as ids joined by commas in the order of ticking.
  expect(exam.questions.map((question: any) => question.question_answer_inputted)).toEqual(['Attention', 1.5, 2, '6,4']);
});

test('an answer that was only looked at is not sent back over a newer one', async ({ app, server }) => {
  const [first, second] = server.factory.exams.find(({ exam_id }) => exam_id === 2)!.questions;
  // Set before signing in, so that the page loads this value and shows it in the field.
  first.question_answer_inputted = 'Attention';
  await app.signIn('tina', '/risks/exams/2');
  await app.row(first.question_name).click();
  await expect(app.input('Your answer')).toHaveValue('Attention');
  // The page still holds 'Attention' now. If going on sent the untouched field, 'Stop' would be
  // overwritten.
  first.question_answer_inputted = 'Stop'; // on her other phone
  await app.button('Next question').click();
  // The record may be checked only after the page has moved on; right after the click it would
  // still read 'Stop' in either case.
  await expect(app.top.getByText(second.question_name)).toBeVisible();
  expect(first.question_answer_inputted).toBe('Stop');
});

test('choices that come late never belong to the next question', async ({ app, server }) => {
  await app.signIn('tina', '/risks/exams/2');
  const choices = signal();
  // Only the first request for choices waits, the one for 'Who may remove'. The next question gets
  // its own at once and so overtakes it.
  server.set({ match: 'GET risks/trainings/3/questions_options', late: choices.given, times: 1 });
  await app.row('Who may remove').click();
  await app.button('Next question').click();
  // The three boxes of the second question must be there before the held reply is let go, or the
  // replies would not arrive in the wrong order.
  await expect(app.top.getByRole('checkbox')).toHaveCount(3);
  choices.give();
  // A reply that is rightly ignored leaves nothing on the page to wait for, so a fixed time gives
  // it the chance to do harm before the checks.
  await app.page.waitForTimeout(500);
  await expect(app.top.getByText('Disconnect')).toBeVisible();
  await expect(app.top.getByText('Everybody')).toBeHidden();
});

/**
 * What differs between the two kinds of records: the list page, the row to open, the prefix of the
 * field names, and the key in `server.factory`, which is also part of the call's path. `as const`
 * keeps the literal types, so that `records` can index the factory.
 */
const renewed = [
  { list: 'certificate-list', name: 'Electrical work', prefix: 'certificate', records: 'certificates' },
  { list: 'tests-list', name: 'Tightness', prefix: 'test', records: 'tests' },
] as const;
for (const { list, name, prefix, records } of renewed) {
  test(`a renewal and a picture come to one of the ${records}, and change nothing else`, async ({ app, server }) => {
    const [record, ...others] = server.factory[records];
    // A deep copy is needed, since the server adds to the same `renewals` array that `record`
    // holds. The other records are copied too, so that a change to a neighbour is noticed.
    const before: any = structuredClone({ ...record, others });
    await app.signIn('martin', `/risks/${list}`);
    await app.row(name).click();
    await app.top.getByRole('button', { name: 'Renewals (1)' }).click();
    await app.button('Add').click();
    await app.row('Expiration Date').click();
    await app.button('Ok').click();
    await app.input('Issuer').fill('Fire brigade');
    // With 'lost' the server carries out the call and only its reply goes missing. The page
    // reports no connection, yet the count goes from 1 to 2 once it is left.
    server.set({ match: `POST risks/${records}_renewals`, answer: 'lost', times: 1 });
    await app.button('Save').click();
    await expect(app.toast('not connected')).toBeVisible();
    await app.button('Back').click();
    await app.answer('Ok');
    await expect(app.top.getByRole('button', { name: 'Renewals (2)' })).toBeVisible();

    await app.choosePhoto();
    await expect(app.toast('valve.png')).toBeVisible();
    await app.open(`/risks/${prefix === 'test' ? 'tests' : prefix}/1`);
    await expect(app.row('valve.png')).toBeVisible();

    // The renewals are taken out to be compared by themselves, as one of them is new. Below, the
    // old ones are put back in, and then everything else has to equal the copy exactly.
    const { renewals, ...rest } = { ...record, others } as any;
    expect(renewals).toEqual([
      ...before.renewals,
      expect.objectContaining({
        [`${prefix}_renewal_issuer`]: 'Fire brigade',
        [`${prefix}_renewal_expiration_date`]: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
        [`${prefix}_renewal_saved_by`]: 'E002 Martin Keller',
      }),
    ]);
    expect({ ...rest, renewals: before.renewals }).toEqual(before);

    await app.top.getByRole('button', { name: 'Renewals (2)' }).click();
    // Rows with a digit in them are left out, which has to leave a single row: Playwright refuses
    // to click when several elements match.
    const undated = app.top.locator('app-lines .orb-row').filter({ hasNotText: /\d/ }); // the new one
    await undated.getByRole('button', { name: 'Delete' }).click();
    await app.answer('Ok');
    await expect.poll(() => record.renewals).toEqual(before.renewals);
  });
}

test('certificates are found by whose they are; a training is added to what somebody has learned', async ({ app, server }) => {
  const tina = server.factory.people.find(({ login }) => login === 'tina')!;
  const { certificates } = server.factory;
  const held = certificates.find(({ certificate_number }) => certificate_number === 'C-2018')!;
  const renewals = [{ certificate_renewal_expiration_date: '2031-05-01' }];
  // The copy keeps the number C-2018, so only its name and the year 2031 tell its row from the
  // others. It has to be added before the list is loaded.
  certificates.push({ ...held, certificate_name: 'Renewed', renewals }); // listed once for each renewal
  await app.signIn('martin', '/risks/certificate-list');
  await app.narrow('Mine', 'Martin Keller', 'Tina Brandt');

  await app.open('/risks/skills/E003');
  await app.top.getByRole('button', { name: 'Certificates' }).click();
  await app.row('C-2018 Renewed').click();
  await expect(app.row('Expiration Date')).toContainText('2031');
  await app.back();
  await app.top.getByRole('button', { name: 'Trainings (2)' }).click();
  await app.button('Add').click();
  await app.choose('Type', 'First aid');
  await app.input('Name').fill('Burns');
  await app.input('Objective').fill('Cools at once');
  await app.row('Actual end').click();
  await app.day(15).click();
  await app.button('Ok').click();
  await app.button('Save').click();
  // The result is entered in a second save, on the training that the first one has created.
  await app.row('Burns').click();
  await app.input('Result').fill('Passed');
  await app.button('Save').click();
  // The tab said two trainings before, so `slice(2)` leaves what was added, and the pattern with
  // one element demands exactly one. Day 15 was picked in whatever month the calendar showed, so
  // only '-15' is checked.
  await expect
    .poll(() => tina.trainings.slice(2))
    .toMatchObject([
      {
        employee_training_type_id: 5,
        employee_training_objective: 'Cools at once',
        employee_training_result: 'Passed',
        employee_training_actual_end_date: expect.stringContaining('-15'),
      },
    ]);

  await app.open('/risks/trainings-list');
  await app.top.locator('ion-segment-button').first().click();
  // The reference is taken while the row is still open; after the click the filter would find a
  // different one. It has to be the person whose unpressed button comes first in the first row of
  // the page.
  const [marked] = server.factory.trainings.flatMap(({ employees }) => employees as any[]).filter((row) => row.training_completed === 0);
  await app.top.locator('.orb-row').first().getByRole('button', { pressed: false }).click();
  await app.answer('Ok');
  await expect.poll(() => marked.training_completed).toBe(1);
  await app.top.locator('.orb-row').first().getByRole('button', { pressed: true }).click(); // it was the wrong one
  await app.answer('Ok');
  await expect.poll(() => marked.training_completed).toBe(0);
});

test('a kind of work permit gets a third level and somebody who may sign there', async ({ app, server }) => {
  const type = server.factory.permitTypes.find(({ wp_code }) => wp_code === 'HGT')!;
  await app.signIn('martin', '/risks/work-permits-list');
  await app.row('HGT').click();
  await expect(app.input('Name')).toHaveValue('Work at height');
  await app.button('Add').click();
  await app.button('Save').click();
  await expect(app.button('Save')).toBeHidden();
  // The number after the level is how many roles may sign there: 0 for the level just added, and 1
  // when the page is returned to.
  await app.row(/Level 3\s*0/).click();
  await expect(app.top.getByText('Role (0)')).toBeVisible();
  await app.button('Add').click();
  await app.row('Safety officer').click();
  await expect(app.top.getByText('Role (1)')).toBeVisible();
  await app.page.goBack();
  await expect(app.row(/Level 3\s*1/)).toBeVisible();
  expect(type).toMatchObject({ wp_level: 3, wp_name: 'Work at height' });
  // The new entry comes last in `valid`, and its sequence of 3 ties the role to the third level.
  expect(type.valid.at(-1)).toMatchObject({ wp_valid_role: 5, wp_valid_sequence: 3 });
});

test('a kind of work permit has a name and a code of its own', async ({ app, server }) => {
  const types = server.factory.permitTypes;
  await app.signIn('martin', '/risks/work-permits');
  await app.input('Name').fill(' ');
  await app.input('Code').fill('HOT 2');
  await expect(app.button('Save')).toBeDisabled();
  await app.input('Name').fill('Work on roofs');
  const reply = signal();
  // The answer about the code is held back, so Save is clicked while the check is still under way.
  // The save has to wait for it and end in the alert, not in a second 'HGT'.
  server.set({ match: 'POST admin/codes', late: reply.given });
  await app.input('Code').fill('HGT');
  await app.button('Save').click(); // before the code is known to be taken
  reply.give();
  await app.alert('already exists').getByRole('button').click();
  await expect(app.button('Save')).toBeDisabled();
  expect(types.filter(({ wp_code }) => wp_code === 'HGT')).toHaveLength(1);

  await app.input('Code').fill('ROOF');
  await app.input('Name').click(); // its code is asked about
  // The server stores 'ROOF' under the first name although the page hears nothing. The second save
  // then meets its own record, and the stored name has to stay 'Work on roofs'.
  server.set({ match: 'POST risks/work_permits', answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.input('Name').fill('Work on steep roofs');
  await app.button('Save').click();
  await app.answer('Save');
  await app.alert('already exists').getByRole('button').click(); // it is stored
  expect(types.filter(({ wp_code }) => wp_code === 'ROOF')).toMatchObject([{ wp_name: 'Work on roofs' }]);
});

test('whoever may only read sees all of the area, and changes nothing', async ({ app, server }) => {
  const tina = server.factory.people.find(({ login }) => login === 'tina')!;
  // Changed before the sign-in, so that the app starts with this right.
  tina.session!.user_rights.find(({ p }: { p: number }) => p === 7).u = 1;
  // Each address comes with a text that must be visible first. Without it, a page that is empty or
  // still loading would pass the checks for missing inputs and buttons.
  const pages = {
    '/risks/work-permits/HGT': 'Work at height',
    '/risks/work-permits-detail?wp_code=HGT&wp_valid_sequence=2': 'Safety officer',
    '/risks/certificate/1': 'C-2000',
    '/risks/certificate-detail?certificate_id=1&certificate_renewal_id=1': 'Training centre North',
    '/risks/tests/1': 'T-310',
    '/risks/skills/E003': 'Tina Brandt',
    '/risks/skills-trainings?employee_code=E003&employee_training_id=1': 'Nils Berg',
  };
  await app.signIn('tina');
  for (const [address, text] of Object.entries(pages)) {
    await app.open(address);
    await expect(app.row(text), address).toBeVisible();
    await expect(app.top.locator('input, textarea'), address).toHaveCount(0);
    for (const name of ['Add', 'Save', 'Delete']) await expect(app.top.getByRole('button', { name }), `${name} on ${address}`).toBeHidden();
  }
});
