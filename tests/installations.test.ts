/*
 * These tests follow machines from their arrival through installation to acceptance, and cover the
 * check lists of pre-acceptances and the form of preliminary ones. They pick suitable records from
 * `server.factory.lifeCycle` by status, work on them through the page and then check the same
 * objects. Approvals need people at their levels first, which `staff` writes into the record,
 * after which `approve` signs as them in turn. Replies that are refused, lost or held back show
 * what the page keeps, takes back or sends again.
 */
import { machineOf } from '../server/factory/life_cycle';
import { App, DemoUser, expect, signal, test } from './support';

/**
 * 审核中 means that the approval is running. Once this has passed, the server has taken the
 * submission and the record can be read without polling.
 */
const submitted = (app: App) => expect(app.row('Status')).toContainText('5. 审核中');
/** The colleagues of all levels agree, one after the other. */
const approve = async (app: App, address: string, users: DemoUser[]) => {
  // The order of `users` must follow the levels, as a colleague finds the button 同意 (agree) only
  // when his level is due.
  for (const user of users) {
    await app.signIn(user, address);
    await app.row('审批流程').click();
    await app.button('同意').click();
    // The confirmation is awaited before the next one signs in, so that a signature isn't cut off
    // by the change of user.
    await expect(app.toast('saved')).toBeVisible();
    await expect(app.button('同意')).toHaveCount(0);
  }
};
/** Everybody is asked whom the creator could choose. */
const staff = ({ approval }: Record<string, any>, ...people: number[]) =>
  people.forEach((id, i) => (approval.steps[i].employees = [{ id, label: '' }]));

test('two machines of an arrival are installed, each once though a reply was lost', async ({ app, page, server }) => {
  test.slow();
  const { arrivals, installations } = server.factory.lifeCycle;
  // Three machines are needed: two get installed, and the third must still be on offer afterwards.
  const arrival = arrivals.rows.find(({ details }) => details.length > 2)!;
  const [first, second] = arrival.details;
  await app.signIn('martin', '/life_cycle/installations/create');
  await app.choose('到货单号', arrival.name);
  await app.choose(/发起人/, 'Tina Brandt');
  await app.button('Save').click();
  await expect(page).toHaveURL(/installations\/IN-26-010$/);
  // New records stand first in `rows`, so the first one is the installation just created.
  const [installation] = installations.rows;
  // The first level gets the person with id 1 and the second the one with id 3, which matches the
  // order rosa, tina in which they sign at the end.
  staff(installation, 1, 3);
  for (const machine of [first, second]) {
    await app.button('Add').click();
    // The class can't be opened before a category is chosen, hence the order of the next choices.
    await expect(app.row('设备中类').getByRole('button')).toHaveCount(0);
    await app.choose('设备名称', machine.asset_code);
    await app.choose('设备种类', 'Machines');
    await app.choose('设备中类', 'Conveyors');
    await app.choose('安装位置', 'Packing 1');
    await app.choose('关键性', 'Stops production');
    // Everything but the result of the test run is filled in, and that alone must hold Save back.
    await expect(app.button('Save')).toBeDisabled();
    await app.input('运行结果').fill('Runs');
    if (machine === first) {
      // The line is stored although the page hears nothing. The second Save then asks before it
      // sends again. The test declines with Cancel and leaves the form, and the machine must be on
      // the list all the same.
      server.set({ match: `POST customized_24069/24069_lf_installation/${installation.code}/details`, answer: 'lost', times: 1 });
      await app.button('Save').click();
      await expect(app.toast('not connected')).toBeVisible();
      await app.button('Save').click();
      await app.answer('Cancel');
      await app.button('Back').click();
      await app.answer('Ok');
    } else await app.button('Save').click();
    await expect(app.row(machine.asset_code)).toContainText('Stops production');
  }
  // Exactly two lines, in the order of installation: the first machine wasn't doubled by its
  // second Save.
  expect(installation.details).toMatchObject([{ asset_id: first.id }, { asset_id: second.id, class: 'CONV Conveyors', result: 'Runs' }]);
  server.set({ match: 'GET admin/tags/register', answer: 403 }); // the code lists are no must
  await app.button('Add').click();
  await app.alert('not allowed').getByRole('button').click();
  await app.row('设备名称').click();
  // The third machine proves that the choice has loaded. Only then does the absence of the first
  // one show that installed machines are no longer offered.
  await expect(app.row(arrival.details[2].asset_code)).toBeVisible();
  await expect(app.row(first.asset_code)).toHaveCount(0);
  await app.button('Close').click();
  await app.back();
  await expect(app.row(second.asset_code)).toBeVisible();
  await expect(app.row('到货单号').getByRole('button')).toHaveCount(0); // its machines are on the list
  await app.button('发起审批').click();
  await submitted(app);
  await approve(app, `/life_cycle/installations/${installation.code}`, ['rosa', 'tina']);
  expect(installation.status).toBe(6);
});

test('an arrival belongs to a project and a purchase that are approved', async ({ app, page, server }) => {
  const { arrivals, projects, purchases } = server.factory.lifeCycle;
  // Gives a pair for projects and one for purchases: the first row with status 6, then the first
  // with status 5. So `project[0]` is approved and `project[1]` is still being decided.
  const [project, purchase] = [projects, purchases].map(({ rows }) => [6, 5].map((status) => rows.find((row) => row.status === status)!));
  await app.signIn('martin', '/life_cycle/arrivals/create');
  await app.input('到货名称').fill('Two labellers');
  for (const [field, [approved, open]] of Object.entries({ 项目: project, 采购申请: purchase })) {
    // The label is tied to the start of the row, so a row that merely mentions the word further on
    // doesn't match.
    await app.row(new RegExp(`^\\s*${field}`)).click();
    // The approved one is awaited first, as the other would also count as hidden while the list is
    // loading.
    await expect(app.row(approved.code)).toBeVisible();
    await expect(app.row(open.code)).toBeHidden();
    await app.row(approved.code).click();
  }
  await app.choose('发起人', 'Tina Brandt');
  await app.row('发起时间').click();
  await app.button('OK').click();
  await app.button('Save').click();
  await expect(page).toHaveURL(/arrivals\/AR/);
  expect(arrivals.rows[0]).toMatchObject({ name: 'Two labellers', project_id: project[0].id, purchase_id: purchase[0].id });

  // A draft that Martin (id 2) has written himself.
  const { code } = purchases.rows.find(({ status, added_by_id }) => status === 0 && added_by_id === 2)!;
  await app.open(`/life_cycle/purchases/${code}/details`); // so does what is purchased
  await app.row(/^\s*项目/).click();
  await expect(app.row(project[0].code)).toBeVisible();
  await expect(app.row(project[1].code)).toBeHidden();
});

test('a machine is accepted as it was installed', async ({ app, page, server }) => {
  const { arrivals, installations, acceptances } = server.factory.lifeCycle;
  // The second machine of the installation is used, so that a page which takes the first line
  // regardless would be caught.
  const installation = installations.rows.find(({ status, details }) => status === 6 && details.length > 1)!;
  const { asset_id, location } = installation.details[1];
  // Manufacturer and code are looked up in the arrivals, as the test takes just the id and the
  // location from the installation's line.
  const machine = machineOf(arrivals.rows, { asset_id });
  await app.signIn('martin', '/life_cycle/acceptances/create');
  await app.choose('安装运行单号', installation.code);
  await app.input('验收申请描述').fill('Runs since Monday');
  await app.choose('资产类别', 'Machines');
  await app.choose(/发起人/, 'Tina Brandt');
  await app.button('Save').click();
  await expect(page).toHaveURL(/acceptances\/AC-26-008$/);
  const [acceptance] = acceptances.rows;
  // Fills the two levels directly in the record, without going through the page, so that the
  // acceptance can be submitted.
  staff(acceptance, 3, 2);
  await app.button('Add').click();
  await app.button('Close').click(); // nothing is picked: back
  await expect(app.row('验收申请描述')).toBeVisible();
  await app.button('Add').click();
  await app.row(machine['asset_code']).click();
  // Nobody typed this on the acceptance. It is the result recorded when the machine was installed.
  await expect(app.input('安装运行调试情况')).toHaveValue('Runs');
  await app.button('Save').click();
  await expect(app.row(machine['asset_code'])).toContainText(machine['manufacturer']);
  expect(acceptance.detail).toMatchObject([{ asset_code: machine['asset_code'], location, result: 'Runs' }]);
  await app.button('发起审批').click();
  await submitted(app);
});

test('class and type of a machine go with its category', async ({ app, server }) => {
  const { arrivals, installations } = server.factory.lifeCycle;
  const { code, arrival_id } = installations.rows.find(({ status }) => status === 0)!;
  const [machine] = arrivals.rows.find(({ id }) => id === arrival_id)!.details;
  await app.signIn('martin', `/life_cycle/installations/${code}/details`);
  await app.choose('设备名称', machine.asset_code);
  await expect(app.row('资产编码')).toContainText(machine.asset_code);
  await app.choose('设备种类', 'Machines');
  await app.choose('设备中类', 'Filling machines');
  await app.choose('设备小类', 'Rotary');
  // Class and type were both chosen under Machines. Changing the category must clear the two of
  // them, not just the class directly below it.
  await app.choose('设备种类', 'Utilities');
  await expect(app.row('设备中类')).not.toContainText('Filling'); // it was of another category
  await expect(app.row('设备小类')).not.toContainText('Rotary');
});

test('a check list shows what the server has, and is submitted with its last answer', async ({ app, server }) => {
  const record = server.factory.lifeCycle.preAcceptances.rows.find(({ status }) => status === 0)!;
  const { code, details, documents } = record;
  const patch = `PATCH life_cycle/pre_acceptances/${code}/details`;
  // One document of the draft is made optional, so that its first submission is stopped by the
  // missing results and not by a missing file.
  Object.assign(documents[1], { required: 0 });
  const point = (name: string) => app.top.locator('app-check-items .orb-card > div', { hasText: name });
  const mark = (text: string) => app.row(text).locator('ion-icon');
  const declined = server.factory.lifeCycle.preAcceptances.rows.find(({ status }) => status === 1)!;
  // The declined record loses the files of the same entry but not the demand for them, so its
  // submission is refused for that reason.
  declined.documents[1].documents = [];
  await app.signIn('martin', `/life_cycle/pre-acceptance/${declined.code}`);
  await app.button('发起审批').click();
  await expect(app.alert('部分文档尚未上传')).toBeVisible();
  await app.open(`/life_cycle/pre-acceptance/${code}`);
  await app.button('发起审批').click();
  await app.alert('验收结果不能为空').getByRole('button').click();

  // The server refuses this answer once. The page must then show what is stored, which is no
  // answer: neither the radio nor the icon may keep the 是 (yes).
  server.set({ match: patch, answer: 412, body: { message: 'Somebody else checks this.' }, times: 1 });
  await point('Safety').getByRole('radio', { name: '是' }).click();
  await app.alert('Somebody else').getByRole('button').click();
  await expect(point('Safety').getByRole('radio', { name: '是' })).not.toBeChecked();
  await expect(mark('Safety')).toHaveCount(0);

  await point('Safety').getByRole('radio', { name: '否' }).click();
  // Answering 否 (no) leads straight to the remark.
  await expect(point('Safety').getByRole('textbox')).toBeFocused();
  await expect(mark('Safety')).toHaveAccessibleName(/否/);
  // This time the request gets no answer at all. Unlike the refused one, the entry stays on the
  // page and is marked as not synced.
  server.set({ match: patch, answer: 'none', times: 1 });
  await point('Safety').getByRole('textbox').fill('One switch is stuck');
  await point('Safety').getByRole('textbox').blur();
  await expect(app.toast('not connected')).toBeVisible();
  await expect(mark('Safety')).toHaveAccessibleName('Not synced');
  // Going into the field and out again without a change is enough to send the waiting remark once
  // more.
  await point('Safety').getByRole('textbox').focus();
  await point('Safety').getByRole('textbox').blur();
  await expect(mark('Safety')).toHaveAccessibleName(/否/);
  await expect.poll(() => details[0]).toMatchObject({ result: 0, remark: 'One switch is stuck' });

  const reply = signal();
  // The answer for "Papers" is held back while the submission is clicked. The submission has to
  // wait for it, otherwise the last point could be missing from what is submitted.
  server.set({ match: patch, late: reply.given });
  await point('Papers').getByRole('radio', { name: '是' }).click();
  await app.button('发起审批').click();
  reply.give();
  await submitted(app);
  expect(record).toMatchObject({ status: 5 });
  expect(details[4].result).toBe(1);
});

test('an answer that got no reply is taken back on a check list, whose points stay where they are', async ({ app, server }) => {
  const { code, details } = server.factory.lifeCycle.preAcceptances.rows.find(({ status }) => status === 0)!;
  const at = `life_cycle/pre_acceptances/${code}`;
  const points = app.top.locator('app-check-items h2');
  const answer = (name: string) => app.top.getByRole('radio', { name }).first().click();
  // The points all start with 否 and a remark. The click on 是 below is then a change of a stored
  // answer, and 否 is what the page falls back to.
  for (const line of details) Object.assign(line, { result: 0, remark: 'One switch is stuck' });
  await app.signIn('martin', `/life_cycle/pre-acceptance/${code}`);
  // `allInnerTexts` doesn't wait by itself, so the list must be complete before its order is
  // noted.
  await expect(points).toHaveCount(details.length);
  const order = await points.allInnerTexts();
  // The page may sort its points differently from `details`, so the record of the topmost point is
  // found by its text.
  const first = details.find(({ item }: any) => item === order[0]);
  const reply = signal();
  server.set({ match: `PATCH ${at}/details`, answer: 'lost', late: reply.given, times: 1 });
  await answer('是');
  // The server must have stored the 是 before the readings are blocked and the reply is let go. At
  // this moment the page knows nothing of it yet.
  await expect.poll(() => first.result).toBe(1);
  // The reading after the lost reply fails too, so the page can't find out that 是 was stored.
  server.set({ match: `GET ${at}`, answer: 'none', times: 2 });
  reply.give();
  await expect(app.toast('not connected')).toBeVisible();
  // The page is back at 否 while the server holds 1. The click must be sent all the same: if it
  // were taken for no change, the server would keep the 是.
  await answer('否');
  await expect.poll(() => first.result).toBe(0);
  await expect(app.row(first.item).locator('ion-icon')).toHaveAccessibleName(/否/);
  await expect(points).toHaveText(order);
});

test('what is typed for a point is never stored for another one that takes its place', async ({ app, server }) => {
  const record: Record<string, any> = server.factory.lifeCycle.preAcceptances.rows.find(({ status }) => status === 0)!;
  const point = (id: number, item: string) => ({ id, item, standard: '', result: 1, remark: '', pre_acceptance_id: record['id'] });
  record['details'] = [point(901, 'Safety')];
  await app.signIn('martin', `/life_cycle/pre-acceptance/${record['code']}`);
  await app.input('备注').fill('One switch is stuck');
  // Another point takes the place of 901 while its remark is typed but not sent. Leaving the field
  // then sends the text for the old id, which the server no longer finds.
  record['details'] = [point(902, 'Papers')];
  await app.input('备注').blur();
  await app.alert('not been found').getByRole('button').click();
  await app.open(`/life_cycle/pre-acceptance/${record['code']}`);
  await expect(app.row('Papers')).toBeVisible();
  await expect(app.input('备注')).toHaveValue('');
  // Point 902 stands where 901 stood, and must not have received its text.
  expect(record['details']).toMatchObject([{ id: 902, remark: '' }]);
  // `splice(0)` empties the list of refused requests as well as returning it. The one refusal
  // expected here, a PATCH, is thereby compared and cleared.
  expect(server.refused.splice(0)).toEqual([expect.stringContaining('PATCH')]);
});

test('a declined preliminary acceptance gets another asset, and stays what and whose it was', async ({ app, server }) => {
  const record = server.factory.lifeCycle.preliminaryAcceptances.rows.find(({ status }) => status === 1)!;
  // The values are copied out now, because `record` is the live object and changes with the save.
  const { code, name, asset_code, added_by, added_time } = record;
  const { fields } = server.factory.configurations['110'];
  // Adds one more free field to the form, modelled on an existing one. The next line fills it for
  // the old asset, and the last check wants it empty once another asset is chosen.
  fields.push({ ...fields.find(({ name }) => name === 'preliminary_acc_ff_1'), name: 'preliminary_acc_ff_11', translation_key: 'Lent to' });
  Object.assign(record, { preliminary_acc_ff_11: 'Line 7' });
  await app.signIn('martin', `/life_cycle/preliminary-acc/${code}`);
  const register = 'GET life_cycle/preliminary_acc_register';
  // The details of the new asset can't be read the first time. The form must then keep the old
  // asset, not show a new code beside old details.
  server.set({ match: register, answer: 500, times: 1 });
  await app.choose('Accepted asset', 'L1-RIN');
  await app.alert().getByRole('button').click();
  await expect(app.row('Accepted asset')).toContainText(asset_code);
  await app.choose('Accepted asset', 'L1-RIN');
  await expect(app.row('Accepted asset')).toContainText('L1-RIN');
  await expect(app.row('Location')).toContainText('Line 1');
  // A decimal comma is typed, and the number 71.5 has to be stored.
  await app.input('Noise in dB').fill('71,5');
  await app.button('Save').click();
  await expect(app.button('发起审批')).toBeVisible();
  await expect(app.row('Accepted asset').getByRole('button')).toBeVisible();
  // Saving a declined record changes the asset and the measurement, but not its status, code,
  // name, author or time of creation.
  expect(record).toMatchObject({ code, name, status: 1, added_by, added_time, asset_code: 'L1-RIN', preliminary_acc_ff_2: 71.5 });
  expect(record).toMatchObject({ preliminary_acc_ff_11: '' });
});

test('nothing is submitted while something is entered that is not stored yet', async ({ app, server }) => {
  const { code } = server.factory.lifeCycle.preliminaryAcceptances.rows.find(({ status }) => status === 1)!;
  await app.signIn('martin', `/life_cycle/preliminary-acc/${code}`);
  await app.choose('Accepted asset', 'L1-RIN');
  await expect(app.row('Accepted asset')).toContainText('L1-RIN');
  await expect(app.button('发起审批')).toBeHidden(); // it would go out as it is stored
  await app.button('Save').click();
  await expect(app.button('发起审批')).toBeVisible();
});

test('a new pre-acceptance starts with the department, and takes what purchase and material bring along', async ({ app, page, server }) => {
  await app.signIn('martin', '/life_cycle/pre-acceptance-list');
  await app.button('Add').click();
  await expect(app.input('Department')).toHaveValue('H1 Filling hall');
  await app.input('What is checked').fill('Filler <4>');
  // The choice 是 is stored as "1" here, as the last check shows.
  await app.choose('Somebody else goes there', '是');
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('Purchase', 'PR-26-0031');
  await app.row('Material').click();
  const material = app.row('NEW 31-2');
  await material.click();
  // The model wasn't typed, it comes with the chosen material.
  await expect(app.input('Model')).toHaveValue('Series 4');
  await app.button('Save').click();
  await expect(page).toHaveURL(/pre-acceptance\/PA-26-011$/);
  await app.choose('Purchase', 'PR-26-0035');
  // The material belonged to the first purchase, so another purchase takes the model away again.
  await expect(app.input('Model')).toHaveValue('');
  // The second purchase was never saved, so the record still holds the material of the first. The
  // angle brackets in the name must arrive unchanged.
  expect(server.factory.lifeCycle.preAcceptances.rows[0]).toMatchObject({ material_code: 'NEW 31-2', delegation: '1', name: 'Filler <4>' });
});
