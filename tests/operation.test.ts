/*
 * Tests of documents that go through approval: asset changes, disposals and scraps, with a
 * pre-acceptance beside them. A document is filled in through the pages, gets its asset lines and
 * is submitted, after which its status is 5 and its lines can no longer be edited. The tests put
 * known employees into the approval steps or alter rows directly in `server.factory`, whose
 * objects are live, so the same variables later show the result. Field and button labels are
 * matched as the pages display them, partly in Chinese.
 */
import { expect, test } from './support';

test('a change names the asset that was meant, with its own place and status, and is approved', async ({ app, page, server }) => {
  test.slow(); // four people, one after the other
  const { changes } = server.factory.operation;
  const [first, second] = ['L1-RIN', 'L2-FIL'];
  await app.signIn('martin', '/operation/changes/create');
  await expect(app.row('发起人部门').getByRole('button')).toHaveCount(0);
  await app.choose('变更类型', 'Taken out of service');
  await app.choose('资产类别', 'Machines');
  await app.choose(/发起人/, 'Tina Brandt');
  await expect(app.row('发起人部门')).toContainText('L3 Line 3');
  await app.button('Save').click();
  await expect(page).toHaveURL(/changes\/CH-26-009$/);
  const [change] = changes.rows;
  // Gives every step one approver: step 0 gets employee 1, step 1 gets 3 and step 2 gets 2. The
  // loop further down signs in rosa, tina and martin in just that order, and the list serves three
  // steps only.
  change.approval.steps.forEach((step: any, i: number) => (step.employees = [{ id: [1, 3, 2][i], label: '' }]));

  await app.button('Add').click();
  await app.choose('设备名称', first);
  await expect(app.row('变更前位置')).toContainText('L1 Line 1');
  await expect(app.row('变更前状态')).toContainText('In use');
  // Reading the second asset fails once, after the user has already picked it. The form must fall
  // back to the first as a whole, not keep the new name beside the old place and status.
  server.set({ match: 'GET customized_24069/24069_lf_change_asset', answer: 500, times: 1 });
  await app.choose('设备名称', second);
  await app.alert().getByRole('button').click();
  await expect(app.row('设备名称')).toContainText('Rinser L1');
  await app.input('变更原因').fill('Line 1 is rebuilt');
  await app.choose('变更后位置', 'Packing 2');
  await app.choose('变更后状态', 'Stand-by');
  await app.button('Save').click();
  await expect(app.row('Rinser L1')).toContainText('STB Stand-by');
  // Place and status before the change are those of L1-RIN. Values of L2-FIL here would mean that
  // the failed choice had left something behind.
  const before = { pre_location_id: 3, pre_location: 'L1 Line 1', pre_status_id: 1 };
  const after = { after_location: 'PK2 Packing 2', after_status_id: 2 };
  // Comparing with an array of one element also shows that a single line was stored.
  expect(change.details).toMatchObject([{ asset: 'Rinser L1', ...before, ...after }]);

  await app.button('Add').click();
  await app.choose('设备名称', first);
  await app.alert('on the list already').getByRole('button').click();
  await app.back();
  await app.button('发起审批').click();
  await expect(app.row('Status')).toContainText('5. 审核中');
  for (const user of ['rosa', 'tina', 'martin'] as const) {
    await app.signIn(user, `/operation/changes/${change.code}`);
    await app.row('审批流程').click();
    await app.button('同意').click();
    await expect(app.toast('saved')).toBeVisible();
    // The button has to be gone before the next person signs in, so that each step is decided
    // before the following one begins.
    await expect(app.button('同意')).toHaveCount(0);
  }
  expect(change.status).toBe(6);
});

test('assets are picked for a disposal, each once though the reply was lost, and completed before it is submitted', async ({
  app,
  page,
  server,
}) => {
  // A function, because the new disposal does not exist yet. Once it is created it stands first,
  // and every call reads the lines it has at that moment.
  const lines = () => server.factory.operation.disposals.rows[0].details;
  await app.signIn('martin', '/operation/disposal-list');
  await app.button('Add').click();
  await app.button('Save').click();
  await expect(page).toHaveURL(/disposal\/DI-26-109$/);
  const [disposal] = server.factory.operation.disposals.rows;
  disposal.approval.steps.forEach((step: any) => (step.employees = [{ id: 3, label: '' }]));
  const pick = async () => {
    for (const asset of ['L1-RIN', 'L1-FIL']) await app.row(asset).click();
    await app.button('Add').click();
  };
  // Without a single line the disposal cannot be submitted; the message asks for at least one
  // asset.
  await app.button('发起审批').click();
  await app.alert('请至少添加一个设备').getByRole('button').click();
  await app.button('Add').click();
  // Both lines are stored by the first attempt, though the phone sees a failure. Picking the same
  // two again must leave two lines, not four.
  server.set({ match: `POST operations/disposals/${disposal.code}/details_batch`, answer: 'lost', times: 1 });
  await pick();
  await expect(app.toast('not connected')).toBeVisible();
  await app.button('批量选择').click();
  await pick();
  await expect(app.row('L1-FIL Filler L1')).toBeVisible();
  expect(lines()).toMatchObject([{ code: 'L1-RIN' }, { code: 'L1-FIL' }]);

  // The first line now shows L2-FIL without being saved. Choosing the same asset in the second
  // line must still be refused, so the check looks at the form and not just at stored lines.
  // Afterwards the first line is set back.
  await app.choose('L1-RIN Rinser L1', 'L2-FIL');
  await app.choose('L1-FIL Filler L1', 'L2-FIL'); // not saved yet, but chosen
  await app.alert('on the list already').getByRole('button').click();
  await app.choose('L2-FIL Filler L2', 'L1-RIN');
  await expect(app.row('L1-RIN Rinser L1')).toBeVisible();
  await app.back();
  await app.button('发起审批').click();
  // The message names the fields that are still missing, and the disposal stays unsubmitted.
  await app.alert('Used by, Book value为必填项').getByRole('button').click();
  for (const { code, cur_user } of lines()) {
    await app.row(code).click();
    // Some assets bring their user along, so only an empty field is filled.
    if (!cur_user) await app.input('Used by').fill('Nobody');
    // Zero is a valid book value. A check that took 0 for missing would refuse the next
    // submission; the number 0 is compared once more after it.
    await app.input('Book value').fill('0');
    await app.button('保存').click();
    await expect(app.button('发起审批')).toBeVisible();
  }
  await app.button('发起审批').click();
  await expect(app.row('Status')).toContainText('5. 审核中');
  expect(lines()).toMatchObject([{ book_value: 0 }, { book_value: 0 }]);

  await app.open(`/operation/disposal/${disposal.code}/details`); // nothing is added to what is being decided
  await expect(app.row('Status')).toContainText('5. 审核中'); // back on its page
  await expect(app.button('批量选择')).toHaveCount(0);
});

test('a colleague deletes one line of a disposal: the others are saved', async ({ app, server }) => {
  const disposal = server.factory.operation.disposals.rows.find(({ code }) => code === 'DI-26-004')!;
  await app.signIn('martin', `/operation/disposal/${disposal.code}/details`);
  for (const asset of ['L1-RIN', 'L1-FIL', 'L2-FIL']) await app.row(asset).click();
  await app.button('Add').click();
  const values = app.top.getByLabel('Book value');
  await expect(values).toHaveCount(3);
  for (const i of [0, 1, 2]) {
    await app.top.getByLabel('Used by').nth(i).fill('Nobody');
    await values.nth(i).fill('777');
  }
  // Searched by code, because positions shift: once L1-RIN is removed, L1-FIL moves from index 1
  // to 0.
  const lineOf = (code: string) => disposal.details.find((line: any) => line.code === code);
  // Removed straight from the server's data after the form was filled, so the page still shows
  // three lines when it saves.
  disposal.details.splice(disposal.details.indexOf(lineOf('L1-RIN')), 1);
  await app.button('保存').click();
  await expect(app.toast('saved')).toBeVisible();
  // `Number` accepts the value whether it is stored as text or as a number.
  expect(['L1-FIL', 'L2-FIL'].map((code) => Number(lineOf(code).book_value))).toEqual([777, 777]);
});

test('a disposal and a pre-acceptance are read and written though none of their layout lists can be read', async ({ app, server }) => {
  // No count is given, so the rule holds for both pages in turn. Each must still show its field
  // under the plain name and save it.
  server.set({ match: 'GET life_cycle/configurations', answer: 500 });
  for (const [at, field] of [
    ['/operation/disposal/DI-26-004', 'department'],
    ['/life_cycle/pre-acceptance/PA-26-004', 'location'],
  ] as const) {
    await app.signIn('martin', at);
    await app.input(field).fill('Hall 9');
    await app.button('Save').click();
    await expect(app.toast('saved')).toBeVisible();
  }
});

test('who approves a disposal without the right to its layout looks at the machine', async ({ app, server }) => {
  // Any disposal under approval will do, but it needs at least one line, since the first one is
  // opened below.
  const { code, details } = server.factory.operation.disposals.rows.find(({ status, details }) => status === 5 && details.length)!;
  // Here the right is refused, where the test before has the server fail. The line must open all
  // the same, with nothing to save.
  server.set({ match: 'GET life_cycle/configurations', answer: 403 });
  await app.signIn('rosa', `/operation/disposal/${code}`);
  await app.row(details[0].code).click();
  await expect(app.row('Asset')).toContainText(details[0].name);
  await expect(app.button('保存')).toHaveCount(0);
});

test('another asset, chosen after a line got no answer, is another line', async ({ app, server }) => {
  const { assets, operation } = server.factory;
  const scrap = operation.scraps.rows.find(({ status }) => status === 1)!;
  const [first, second] = ['L1-RIN', 'L2-FIL'].map((code) => assets.find(({ asset_code }: any) => asset_code === code)!);
  // The second asset's model is overwritten before the page reads it, so a model carried over from
  // the first would show up in the final comparison.
  second.asset_model = '';
  scrap.details = [];
  await app.signIn('martin', `/operation/scraps/${scrap.code}`);
  await app.button('Add').click();
  await app.choose('设备名称', 'L1-RIN');
  await expect(app.row('规格型号')).toContainText(first.asset_model);
  await app.input('报废原因').fill('Worn out');
  await app.input('已用年限').fill('0');
  // The first line is stored although its answer is lost. The form stays open, and the user turns
  // to another asset there.
  server.set({ match: `POST customized_24069/24069_lf_scrap/${scrap.code}/details`, answer: 'lost', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('not connected')).toBeVisible();
  await app.choose('设备名称', 'L2-FIL');
  await app.button('Save').click();
  // The app asks before it saves the changed line, and the user confirms.
  await app.answer('Save');
  await expect(app.row(second.asset_name)).toContainText('Worn out');
  await expect(app.row(first.asset_name)).toContainText('Worn out');
  // Two lines in this order, each with its own asset and model. Taking the second Save for a
  // repetition of the first would leave one. The years typed as '0' must arrive as the number 0.
  expect(scrap.details).toMatchObject([
    { asset_id: first.asset_id, asset_model: first.asset_model, used_years: 0 },
    { asset_id: second.asset_id, asset_model: '', used_years: 0 },
  ]);
  await app.button('发起审批').click();
  await expect(app.row('Status')).toContainText('5. 审核中');
});
