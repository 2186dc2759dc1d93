/*
 * These tests cover the approval of purchases, arrivals and projects: a creator submits a
 * document, the levels sign one after the other, and a decline sends it back to him.
 * `openApproval` brings a user to the signing page, and `confirm` enters the account and password
 * that purchases ask for with a signature. `signUnheard` stores a signature of which the page
 * learns nothing. Most of the difficult cases build on it or change the live record behind an open
 * page, then check `approval.list` or `status` for what was really signed.
 */
import { App, DemoUser, Server, expect, password, signal, test } from './support';

const openApproval = async (app: App, user: DemoUser, address: string) => {
  // Signing in replaces the previous user and leads to the document, whose row 审批流程 (approval
  // process) opens the signing page.
  await app.signIn(user, address);
  await app.row('审批流程').click();
};
/** Nobody has signed it yet. */
const isNew = ({ status, approval, details }: Record<string, any>) => status === 5 && approval.next_level === 1 && details.length > 0;
/** Tells who signs. */
const confirm = async (app: App, user: DemoUser) => {
  await app.input('账号').fill(user);
  await app.input('密码').fill(password);
  await app.button('确认').click();
};

/** Nothing comes back, neither the answer to a signature nor the reading that follows. */
const signUnheard = async (app: App, server: Server, button: string, arrival: string) => {
  const address = `customized_24069/24069_lf_arrival/${arrival}`;
  const reply = signal();
  // The signature is stored, but its reply is held until `reply.give()` and then lost. That pause
  // is needed to block the readings in time.
  server.set({ match: `POST ${address}/workflows`, answer: 'lost', late: reply.given, times: 1 });
  await app.button(button).click();
  // Waits until the signature is the latest request. Blocking the readings earlier could hit one
  // that the page makes before it signs.
  await expect.poll(() => server.log.at(-1)!.call).toContain('/workflows');
  // This must stand before `reply.give()`. If the page could read the document after the failure,
  // it would see the signature and the case would be another one.
  server.set({ match: `GET ${address}`, answer: 'none', times: 2 });
  reply.give();
  await expect(app.toast('not connected')).toBeVisible();
};

test('a purchase is written, gets its lines and validators, and is submitted', async ({ app, page, server }) => {
  await app.signIn('martin', '/life_cycle/purchases');
  await app.button('Add').click();
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('发起人', 'Tina Brandt');
  await app.row('发起时间').click();
  await app.button('OK').click();
  await app.choose('类别', '2--Replacement');
  await app.input('采购订单名称').fill('Labeller <new>');
  await app.choose('资产类别', 'Machines');
  await app.button('Save').click();
  await expect(page).toHaveURL(/purchases\/PR-26-0037$/);

  await app.button('发起审批').click();
  // The first submission fails for want of a line, the second below for want of people at the
  // levels. Both conditions are met one by one before the third goes through.
  await app.alert('请至少添加一个采购申请明细').getByRole('button').click();
  await app.button('Add').click();
  for (const [field, value] of Object.entries({
    资产编号: 'P 101',
    资产名称: 'Pump',
    规格型号: 'S3',
    订单数量: '2',
    含税单价: '0',
    含税金额: '0',
  })) {
    await app.input(field).fill(value);
  }
  await app.button('Save').click();
  await expect(app.row('P 101')).toBeVisible();
  await app.button('发起审批').click();
  await app.alert('部分审批层级未添加人员').getByRole('button').click();

  await app.row('审批流程').click();
  for (const [level, name] of Object.entries({ Maintenance: 'Tina Brandt', Purchasing: 'Sven Olsen' })) {
    // The search for Add is limited to the block of one level, as the levels have such a button of
    // their own.
    await app.top.locator('app-validators', { hasText: level }).getByRole('button', { name: 'Add' }).click();
    await expect(app.row(name)).toBeVisible();
    // Tina or Sven is awaited first, so the choice has loaded when Rosa's absence is checked.
    await expect(app.row('Rosa Blum')).toBeHidden(); // she has another role
    await app.row(name).click();
    await expect(app.row(name)).toBeVisible();
  }
  await app.button('Close').click();
  await app.button('发起审批').click();
  await expect(app.row('Status')).toContainText('5. 审核中');
  await app.back();
  await expect(app.row('Labeller <new>')).toContainText('审核中');
  await app.narrow('已创建', '已创建', 'Labeller <new>');
  const [purchase] = server.factory.lifeCycle.purchases.rows;
  // The typed texts are stored as numbers: "2" becomes 2, and "0" becomes a real 0 instead of
  // counting as empty. The department comes with the chosen promoter, since nobody entered it.
  expect(purchase).toMatchObject({ promoter_id: 3, promoter_dep_id: 5, status: 5, details: [{ order_quantity: 2, tax_amount: 0 }] });
});

test('colleagues hand a level on, decline with a reason, and agree once the creator has changed it', async ({ app, server }) => {
  test.slow();
  const purchase = server.factory.lifeCycle.purchases.rows.find(isNew)!;
  const address = `/life_cycle/purchases/${purchase.code}`;
  // Signs as one user from start to end, and returns when the button is gone. The next user can
  // rely on the level being through.
  const agree = async (user: DemoUser) => {
    await openApproval(app, user, address);
    await app.button('同意').click();
    await confirm(app, user);
    await expect(app.toast('saved')).toBeVisible();
    await expect(app.button('同意')).toHaveCount(0);
  };
  await openApproval(app, 'tina', address);
  await expect(app.row('Tina Brandt')).toBeVisible();
  // Tina is named at her level, but can't sign before Rosa has agreed on the level before.
  await expect(app.button('同意')).toHaveCount(0);
  await agree('rosa');
  await openApproval(app, 'tina', address);
  await app.input('反馈').fill('Ask for a discount');
  await app.button('转审').click();
  await expect(app.row('Tom Weber')).toBeVisible();
  await expect(app.row('Tina Brandt').locator('ion-item')).toHaveAttribute('aria-disabled', 'true'); // it is hers
  await app.row('Tom Weber').click();
  // After handing the level on with 转审 she has nothing left to sign herself.
  await expect(app.button('同意')).toHaveCount(0);
  await expect(app.input('反馈')).toHaveValue('Ask for a discount'); // it can still be copied

  await openApproval(app, 'tom', address);
  await app.button('驳回').click();
  // A decline without a reason isn't sent. The cursor goes to the field where the reason is
  // missing, and no account is asked for yet.
  await expect(app.input('反馈')).toBeFocused();
  await app.input('反馈').fill('Too dear');
  await app.button('驳回').click();
  await confirm(app, 'tom');
  await app.top.locator('ion-segment-button', { hasText: '审批历史' }).click();
  await expect(app.row('Too dear')).toContainText('驳回');

  await app.signIn('martin', address);
  await expect(app.row('Status')).toContainText('1. 已驳回');
  await app.input('采购订单名称').fill('A used one');
  // An unsaved change hides the submission, so the old text can't go out by mistake.
  await expect(app.button('发起审批')).toHaveCount(0);
  await app.button('Save').click();
  await app.button('发起审批').click();
  await expect(app.row('Status')).toContainText('5. 审核中');
  // After a decline the levels start again from the first. Tom signs in Tina's place, so the level
  // she handed on stays his. `as const` keeps the names as literal types, which `agree` requires.
  for (const user of ['rosa', 'tom', 'sven'] as const) await agree(user);
  await app.button('Close').click();
  await expect(app.row('Status')).toContainText('6. 已批准');
  expect(purchase).toMatchObject({ name: 'A used one', status: 6 });
});

test('a signature whose reply was lost stands once, and the next level is asked', async ({ app, server }) => {
  const arrival = server.factory.lifeCycle.arrivals.rows.find(isNew)!;
  const address = `/life_cycle/arrivals/${arrival.code}`;
  // Turns the two entries into lines numbered from 0: Noise gets id 0 and result 1, Leaks id 1 and
  // result 0. The page must show them as 是 and 否.
  arrival.standards = Object.entries({ Noise: 1, Leaks: 0 }).map(([item, result], id) => ({ id, item, standard: 'As agreed', result }));
  await app.signIn('sven', address);
  await expect(app.row('Noise')).toContainText('是');
  await expect(app.row('Leaks')).toContainText('否');
  await openApproval(app, 'sven', address);
  await app.input('反馈').fill('All there\nbut one '); // as a phone's keyboard ends it
  await signUnheard(app, server, '同意', arrival.code);
  // The text comes back without the final blank and with "\r\n" for "\n". The page has to
  // recognise its own signature in spite of that, or it would sign a second time.
  for (const entry of arrival.approval.history) entry.remarks = 'All there\r\nbut one';
  await app.button('同意').click();
  await app.look();
  await expect(app.row('#1 Sven Olsen')).toContainText('All there');
  await expect(app.button('同意')).toHaveCount(0);
  // Two clicks on 同意 have left one signature, on level 1.
  expect(arrival.approval.list).toMatchObject([{ level: 1 }]);
  await openApproval(app, 'tina', address);
  await expect(app.button('驳回')).toBeVisible();
});

test('an answer counts once, and what was written too late can still be read', async ({ app, server }) => {
  // The code becomes part of the address, so codes with a slash are left out.
  const [first, second] = server.factory.lifeCycle.arrivals.rows.filter(({ code, status }) => status === 5 && !code.includes('/'));
  // Level 2 is the one Tina signs, so both arrivals are put there directly.
  for (const { approval } of [first, second]) approval.next_level = 2;
  await openApproval(app, 'tina', `/life_cycle/arrivals/${first.code}`);
  await signUnheard(app, server, '同意', first.code);
  await app.input('反馈').fill('One is scratched');
  // Her agreement was stored unheard and has completed the approval. The decline must not replace
  // it, yet its text stays in the field.
  await app.button('驳回').click();
  await app.look();
  await expect(app.input('反馈')).toHaveValue('One is scratched');
  await expect(app.row('#2 Tina Brandt')).toContainText('同意');
  expect(first.status).toBe(6);

  await openApproval(app, 'tina', `/life_cycle/arrivals/${second.code}`);
  await app.input('反馈').fill('Two are missing');
  // `Object.assign` returns `second`, so this one statement sets both the status and the next
  // level.
  Object.assign(second, { status: 6 }).approval.next_level = 3; // a colleague was faster
  await app.button('驳回').click();
  await app.look();
  await expect(app.input('反馈')).toHaveValue('Two are missing');
  await expect(app.button('驳回')).toHaveCount(0);
  expect(second.status).toBe(6);
});

test("a decline that got no answer doesn't stand for a document that is submitted again", async ({ app, server }) => {
  const arrival = server.factory.lifeCycle.arrivals.rows.find(isNew)!;
  const { approval, code } = arrival;
  approval.next_level = 2;
  await openApproval(app, 'tina', `/life_cycle/arrivals/${code}`);
  await app.input('反馈').fill('One is missing');
  await signUnheard(app, server, '驳回', code);
  expect(arrival.status).toBe(1);
  // The creator's new submission is played here. The arrival is at the same level as before, and
  // the earlier decline is still in its list.
  Object.assign(arrival, { status: 5 }).approval.next_level = 2;
  await app.button('驳回').click();
  // An entry like the new one exists already, and the page can't know whether it was meant for
  // this round. It therefore asks instead of taking the decline for done.
  await expect(app.alert('may have been saved')).toBeVisible();
  await app.answer('Save');
  await expect(app.toast('saved')).toBeVisible();
  expect(arrival.status).toBe(1);
  // The second decline is stored beside the first. Were the old one taken for the answer, the
  // arrival would have stayed at status 5.
  expect(approval.list).toHaveLength(2);
});

test('nobody signs a document that was changed after he had opened it', async ({ app, server }) => {
  const purchase = server.factory.lifeCycle.purchases.rows.find(isNew)!;
  const { approval, details } = purchase;
  await openApproval(app, 'rosa', `/life_cycle/purchases/${purchase.code}`);
  await app.input('反馈').fill('As agreed');
  // The page was opened with the former amount. Rosa would sign a sum she has never seen, so her
  // first attempt must store nothing.
  details[0].tax_amount = 9_999_999; // withdrawn, changed and submitted again
  await app.button('同意').click();
  await confirm(app, 'rosa');
  await app.look();
  expect(approval.list).toEqual([]);
  // The document has been read anew by now, and the same click counts. The account is asked for
  // again, while the remark is still there.
  await app.button('同意').click();
  await confirm(app, 'rosa');
  await expect.poll(() => approval.list).toMatchObject([{ remarks: 'As agreed' }]);
  // The request carries the roles twice, as a list and as texts. With a single role, `role_ids` is
  // just its id as a string and `role_names` its label.
  const { roles, ...signed } = server.log.filter(({ call }) => /^POST.*workflows/.test(call)).at(-1)!.body as any;
  expect(signed).toMatchObject({ role_ids: String(roles[0].id), role_names: roles[0].label });
});

test('a signature that was stored without a reply is not given again while others still sign its level', async ({ app, server }) => {
  const { code, approval } = server.factory.lifeCycle.arrivals.rows.find(isNew)!;
  // Holds the level at 1 as though others had still to sign it. The empty setter is needed,
  // because assigning to a property with just a getter throws an error in a module.
  Object.defineProperty(approval, 'next_level', { get: () => 1, set: () => {} });
  await openApproval(app, 'sven', `/life_cycle/arrivals/${code}`);
  await app.input('反馈').fill('All there');
  server.set({ match: `POST customized_24069/24069_lf_arrival/${code}/workflows`, answer: 'lost', times: 1 });
  await app.button('同意').click();
  await expect(app.toast('not connected')).toBeVisible();
  // Unlike in `signUnheard` the readings work here, so the stored signature can be seen in the
  // history.
  await app.top.locator('ion-segment-button', { hasText: '审批历史' }).click();
  await expect(app.row('#1 Sven Olsen')).toBeVisible();
  await app.top.locator('ion-segment-button', { hasText: '审批 · Validation' }).click();
  await app.button('同意').click();
  // The level is still open and the button still offered, so only this question keeps her
  // colleague Sven from signing twice.
  await expect(app.alert('may have been saved')).toBeVisible();
  await app.answer('Cancel');
  expect(approval.list).toHaveLength(1);
});

test('what is being decided changes no more, not even from a page that was opened before', async ({ app, server }) => {
  const purchase = server.factory.lifeCycle.purchases.rows.find(
    ({ status, added_by_id, details }) => status === 0 && added_by_id === 2 && details.length,
  )!;
  const { code, name, details } = purchase;
  // Taken before anything is typed, to compare with at the end, since `details` itself would
  // change along with the record.
  const { id, tax_amount } = details[0];
  await app.signIn('martin', `/life_cycle/purchases/${code}`);
  await app.input('采购订单名称').fill('Something else');
  // Submitted behind the back of the open page, which still offers Save.
  purchase.status = 5;
  await app.button('Save').click();
  await app
    .alert(/can't be changed any more[^]*Something else/)
    .getByRole('button')
    .click();
  await app.open(`/life_cycle/purchases/${code}`);
  for (const [step, status] of [
    ['撤回', 2],
    ['取消', 9],
  ] as const) {
    // The status is polled after each step, since 取消 (cancel) follows 撤回 (withdraw) and needs the
    // document to be withdrawn first.
    await app.button(step).click();
    await app.answer('Ok');
    await expect.poll(() => purchase.status).toBe(status);
  }

  purchase.status = 0;
  // The same is tried with a single line, whose page has a Save of its own.
  await app.open(`/life_cycle/purchases/${code}/details/${id}`);
  await app.input('含税金额').fill('1');
  purchase.status = 5;
  await app.button('Save').click();
  await app.alert("can't be changed any more").getByRole('button').click();
  await expect(app.button('Save')).toHaveCount(0);
  // Neither the name nor the amount may have got through, and no line was added or removed.
  expect(purchase).toMatchObject({ name, details: [{ id, tax_amount }, ...details.slice(1)] });
});

test('a kind of document asks for what it needs: no name, and lines that are only added', async ({ app, server }) => {
  const arrival = server.factory.lifeCycle.arrivals.rows.find(({ status, details }) => status === 0 && details.length)!;
  Object.assign(arrival, { name: '' });
  await app.signIn('sven', `/documents/handovers/${arrival.code}`);
  // A stored line has no button here, neither to change nor to delete it.
  await expect(app.row(arrival.details[0].factory_code).getByRole('button')).toHaveCount(0);
  await app.row('到货时间').click();
  await app.button('OK').click();
  await expect(app.button('Save')).toBeVisible();
  // Lines can't be added while the date is unsaved. Add returns after Save.
  await expect(app.button('Add')).toHaveCount(0);
  await app.button('Save').click();
  await expect(app.button('Add')).toBeVisible();
  // The name is still empty, and this kind of document must be submitted without it.
  await app.button('发起审批').click();
  await expect(app.row('Status')).toContainText('5. 审核中');
});

test('who approves without the right to the lists reads what was chosen', async ({ app, server }) => {
  // The question mark limits the refusal to the lists. A single document has a slash and its code
  // at that place and can still be read.
  for (const list of ['purchases', 'projects']) server.set({ match: `GET life_cycle/${list}?`, answer: 403 });
  await app.signIn('rosa', '/life_cycle/purchases/PR-26-0033');
  await expect(app.row('类别')).toContainText('New equipment');
  await app.signIn('rosa', '/life_cycle/projects/PRJ-26-005');
  await expect(app.row('项目类别')).toContainText('Safety');
  await expect(app.row('项目属性')).toContainText('Unplanned');
  // A list that can be read but no longer has the chosen category. The page must still show its
  // name and not an empty field.
  const others = { data: { items: [] }, purchases_types: [{ id: 9, label: 'Others' }] };
  server.set({ match: 'GET life_cycle/purchases?', answer: 200, body: others });
  await app.signIn('martin', '/life_cycle/purchases/PR-26-0033');
  await expect(app.row('类别')).toContainText('New equipment'); // it isn't offered any more
});
