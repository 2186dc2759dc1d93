import type { Factory } from '../server/factory';
import { assign } from '../server/factory/permits';
import type { Row } from '../server/rows';
import { App, DemoUser, expect, password, test } from './support';

// Two people on one record: a decision hits only what its maker has seen, and what is closed keeps what it has.

/** However it is put: somebody else was faster. */
const TOLD = /has changed since|can't be changed any more|no longer available/i;

/** Answers what is asked after the last tap; `meanwhile` runs while the last question is open. */
type Answer = (app: App, meanwhile: () => unknown) => Promise<unknown>;
const answer =
  (text?: string): Answer =>
  async (app, meanwhile) => {
    await expect(app.alert()).toBeVisible();
    meanwhile();
    await app.answer('Ok', text);
  };
const yes = answer();
const WHY = 'Not needed any more';
const reason = answer(WHY);
const person: Answer = async (app, meanwhile) => {
  await app.row('Martin Keller').click();
  await yes(app, meanwhile);
};
const time: Answer = async (app, meanwhile) => {
  const ok = app.button(/^ok$/i);
  await expect(ok).toBeVisible();
  meanwhile();
  await ok.click();
};
const login: Answer = async (app, meanwhile) => {
  await app.input('账号').fill('rosa');
  await app.input('密码').fill(password);
  meanwhile();
  await app.button('确认').click();
};
const signature: Answer = async (app, meanwhile) => {
  await draw(app);
  meanwhile();
  await app.button('Save').click();
};

const draw = (app: App) => app.draw();
const people = ({ top }: App) => top.locator('ion-segment-button', { hasText: 'Employees' }).click();
const tasks = ({ top }: App) => top.locator('app-work-order-tasks ion-item').first().click();

/** On a button or a row; "Name = text" types something. */
type Tap = string | ((app: App) => Promise<unknown>);
function press(app: App, tap: Tap): Promise<unknown> {
  if (typeof tap === 'function') return tap(app);
  const [label, text] = tap.split(' = ');
  return text ? app.input(label).fill(text) : app.reachable(app.button(tap).or(app.row(tap)).first()).click();
}

type Change = (factory: Factory) => unknown;
/** What a colleague changes in a record, or in what lies below it: `'details', 0` is its first line. */
const put = (record: Row, values: Row, below: (string | number)[]) =>
  Object.assign(
    below.reduce((row, part) => row[part], record),
    values,
  );
/** The same in the record with this number or code. */
const set =
  (list: string, name: string | number, values: Row, ...below: (string | number)[]): Change =>
  ({ lifeCycle, operation, ...factory }) => {
    const lists: Row = { ...lifeCycle, ...operation, ...factory };
    const rows: Row[] = lists[list].rows ?? lists[list];
    put(
      rows.find((row) => Object.values(row).includes(name))!,
      values,
      below,
    );
  };
const line = (list: string, name: string, values: Row) => set(list, name, values, 'details', 0);
const permit =
  (id: number, values: Row, ...below: (string | number)[]): Change =>
  ({ permits }) =>
    put(permits[id - 1], values, below);
const wo = (id: number, values: Row, ...below: (string | number)[]) => set('workOrders', id, values, ...below);

const work = (id: number) => `/maintenance/work-order-execute/${id}`;
const reassign: [...way: Tap[], last: string] = [
  'Re-assign',
  'Responsible',
  'Tom Weber',
  'Speciality',
  'ELE',
  'Schedule Time',
  'Ok',
  'Target Time',
  'Ok',
  'Re-assign',
];
const cancel = (id: number) => wo(id, { wo_status: 9 });
const worked = (id: number) => wo(id, { wo_worked_hour: '07:55' }, 'employees', 0);
const say = (id: number) => wo(id, { wo_feedback: [{ wo_feedback_id: 1, feedback: 'Hoses are here' }] });
const planPart = (id: number) =>
  wo(id, { sp: [{ wo_spare_part_id: 9, sp: 'SP-1001 Seal', wo_sp_planned_quantity: 7, total_issue_qty: 0 }] });
const makePermit = (wo_id: number) => permit(5, { wo_id });
const tasksOf1077 = ({ workOrders }: Factory): Row[] => workOrders.find(({ wo_id }) => wo_id === 1077)!.tasks[0].rows;
const addTask: Change = (factory) => {
  const rows = tasksOf1077(factory);
  rows.push({ ...rows[0], wo_task_id: 9000, task_name: 'Paint the guard' });
};
const crewAtWork: Change = (factory) => {
  wo(1077, { wo_status: 5 })(factory);
  wo(1077, { wo_ff_3: 'Tina' }, 'wo_freefields')(factory);
};
/** They record their results, and say something. */
const crewDone: Change = (factory) => {
  for (const task of tasksOf1077(factory)) Object.assign(task, { task_result_code: 1, wo_task_remark: 'Clean', reading: 7 });
  say(1077)(factory);
};
/** A check of the level that is due. */
const check = (line_result: string) => permit(2, { line_result }, 'details', 1, 'lines', 0);
const exam = 'Electrical work, refresher';
const answerExam: Change = ({ exams }) => exams[1].questions.forEach((question: Row) => (question.question_answer_inputted ??= '1'));
const archive = set('calibrations', 41, { calibration_status: 8 });
const approve = set('indicatorGroups', 'IG-0004', { status: 6 });
/** The request on the page is decided, and somebody asks for another. */
const moveOn: Change = ({ assets }) => {
  const movements: Row[] = assets.find(({ asset_code }) => asset_code === 'L2-LAB')!['movements'];
  movements.push({ ...movements[0], movement_id: 90, to_location: 'WH Warehouse' });
  movements[0]['movement_status'] = 6;
};
const putInGroup: Change = ({ assets, assetGroups }) => {
  const { asset_id } = assets.find(({ asset_code }) => asset_code === 'L3-FIL')!;
  assetGroups[1]['members'].push({ group_id: 900, asset_id });
};
const machines = (...details: Row[]) => set('installations', 'IN-26-006', { details });

type Case = [
  by: DemoUser,
  at: string,
  /** The button that saves or decides, and the way there; "Tab" leaves a field that is saved at once. */
  taps: string | RegExp | [...way: Tap[], last: string | RegExp],
  /** Null: nothing, so the colleague comes before the last tap. */
  asked: Answer | null,
  meanwhile: Change,
  /** What the page tells of it; '': it doesn't offer the last tap any more. */
  shows: string | RegExp,
  more?: {
    config?: Record<number, string | number>;
    given?: Change;
    /** Why it can't be decided yet. */
    barred?: string;
    /** What is told to have changed. */
    names?: string | RegExp;
  },
];

/** What is decided while a colleague changes something: it has to be seen first, then the same tap counts. */
const decisions: Case[] = [
  ['tina', work(1003), 'Start', yes, wo(1003, { wo_responsible_id: 4 }), 'Sven Olsen'],
  ['tina', work(1003), 'Start', yes, makePermit(1003), 'Work Permits', { barred: 'permits are still open' }],
  ['tina', work(1003), 'Start', yes, wo(1003, { wo_status: 2 }), '2. Waiting outsource', { names: 'Status: 2. Waiting outsource' }],
  ['martin', work(1003), reassign, null, wo(1003, { wo_status: 5 }), '5. On going', { names: 'Status: 5. On going' }],
  ['martin', work(1010), 'Finish Work order', yes, planPart(1010), '/ 7.00'],
  ['martin', work(1010), 'Finish Work order', yes, makePermit(1010), 'Work Permits (1)'],
  [
    'martin',
    work(1077),
    'Finish Work order',
    yes,
    addTask,
    'L1-LAB',
    { given: crewAtWork, config: { 22: 0 }, names: 'Tasks: Paint the guard' },
  ],
  ['martin', work(1010), [draw, 'Finish Work order'], null, worked(1010), '07:55', { config: { 89: 1 } }],
  ['martin', work(1006), ['Confirm Work Order', 'Failure Completely Repaired', 'Save'], null, wo(1006, { wo_prod_losses: 7800 }), '02:10'],
  ['martin', work(1021), ['Shift leader', 'Shift leader'], yes, worked(1021), '07:55'],
  ['martin', work(1006), 'Archive', yes, worked(1006), '07:55', { names: 'Employees: E005 Tom Weber, 07:55' }],
  ['martin', work(1006), 'Archive', yes, wo(1006, { wo_prod_losses: 7800 }), '02:10', { names: 'Production Losses: 02:10' }],
  ['martin', work(1003), 'Cancel work order', reason, wo(1003, { wo_status: 5 }), '5. On going'],
  [
    'martin',
    work(1040),
    '发起审批',
    yes,
    wo(1040, { wo_ff_16: 'E009 Ben' }, 'wo_freefields'),
    'E009 Ben',
    { given: wo(1040, { outsource_status: 0 }, 'wo_freefields') },
  ],
  ['tina', work(1040), ['审批流程', '同意'], null, wo(1040, { wo_ff_20: 99000 }, 'wo_freefields'), '99000'],

  ['tina', '/maintenance/wo-improvement/main/702', 'Submit', person, wo(702, { wo_asset_id: 11 }), 'L2-FIL'],
  [
    'martin',
    '/maintenance/wo-improvement/main/704',
    ['核准', '指定负责人', 'Tom Weber', 'Schedule Time', 'Ok', 'Target Time', 'Ok', 'Save'],
    null,
    wo(704, { wo_asset_id: 11 }),
    'L2-FIL',
  ],
  ['martin', '/maintenance/wo-improvement/main/709', 'Finish Work order', yes, planPart(709), '/ 7.00'],
  ['martin', '/maintenance/wo-issue/main/755', 'Cancel work order', reason, wo(755, { wo_asset_id: 11 }), 'L2-FIL'],

  ['martin', '/maintenance/permits/3', 'Confirm', yes, permit(3, { permit_ff_1: 312 }), '312', { names: 'Gas measured: 312 ppm' }],
  ['martin', '/maintenance/permits/3', 'Confirm', yes, permit(3, { validators: [] }, 'details', 0), 'Level 1', { barred: 'level 1' }],
  ['martin', '/maintenance/permits/2', /^Sign$/, yes, permit(2, { permit_ff_1: 312 }), '312', { given: check('Complete') }],
  [
    'martin',
    '/maintenance/permits/2',
    /^Sign$/,
    signature,
    check('Incomplete'),
    'Incomplete',
    { config: { 68: 1 }, given: check('Complete') },
  ],
  ['martin', '/maintenance/permits/2', ['Remarks = No lock', 'Decline'], null, permit(2, { permit_ff_1: 312 }), '312'],

  [
    'martin',
    '/request/request-view/544',
    'Validation',
    yes,
    set('requests', 544, { mr_asset_id: 11 }),
    'L2-FIL',
    { names: /last read\.\s*Asset: L2-FIL Filler L2[A-Z]/ }, // next comes a button,
  ],
  ['martin', '/request/request-view/544', 'Pre-valid', yes, set('requests', 544, { mr_asset_id: 11 }), 'L2-FIL', { config: { 105: 1 } }],
  ['martin', '/request/request-view/544', 'Decline', reason, set('requests', 544, { mr_asset_id: 11 }), 'L2-FIL'],
  [
    'rosa',
    '/request/request-view/507',
    ['Confirm Work Order', 'Failure Completely Repaired', 'Save'],
    null,
    wo(1051, { wo_prod_losses: 7800 }),
    '02:10',
  ],

  [
    'martin',
    '/assets/register-movement?asset_code=L2-LAB',
    'Validation',
    yes,
    set('assets', 'L2-LAB', { to_location: 'WH Warehouse' }, 'movements', 0),
    'WH Warehouse',
  ],
  ['martin', '/assets/register/L2-FIL', ['设备更换', '确认更换'], yes, set('exchanges', 1, { target: 'L3-CAP Capper L3' }), 'L3-CAP'],
  ['martin', '/assets/register/P%20202', 'Valid', null, set('assets', 'P 202', { disposal_ff_3: 'Museum' }), 'Museum'],
  [
    'martin',
    '/assets/asset-inventory/INV-0003',
    'Confirm',
    yes,
    set('stockTakings', 'INV-0003', { results: [{ id: 1, asset_id: 1, result: 1 }] }),
    /Found\s*1/,
  ],
  [
    'martin',
    '/assets/calibrations/41',
    'Archive',
    null,
    set('calibrations', 41, { record_value_read: '99.9' }, 'points', 0),
    '99.9',
    { given: set('calibrations', 41, { calibration_result: 1 }) },
  ],
  ['martin', '/assets/indicator-group/IG-0004', 'Delete', yes, line('indicatorGroups', 'IG-0004', { indicator_name: 'Litres' }), 'Litres'],
  [
    'martin',
    '/assets/parameter/P%20201-V',
    ['Reading data = 7', 'Save'],
    null,
    set('parameters', 'P 201-V', { parameter_alarm_high: 90 }),
    'P 201-V',
    { names: 'Alarm High: 90' },
  ],

  [
    'martin',
    '/purchase/requisition/REQ-0067',
    'Validation',
    yes,
    line('requisitions', 'REQ-0067', { requisition_qty: 444 }),
    '444 pc',
    { names: /Requisition List: SP-\d+ .+, 444 pc/ },
  ],
  ['martin', '/purchase/purchase-order/PO-0033', 'Validation', yes, line('orders', 'PO-0033', { order_qty: 444 }), '444 pc'],
  ['martin', '/stock/issue/ISS-0035', 'Validation', yes, line('issues', 'ISS-0035', { issue_qty: 3 }), '3 pc'],
  ['martin', '/stock/issue/ISS-0035', 'Decline', reason, line('issues', 'ISS-0035', { issue_qty: 3 }), '3 pc'],
  ['martin', '/stock/receipt/REC-0031', 'Validation', yes, line('receipts', 'REC-0031', { receipt_qty: 444 }), '444 pc'],
  ['martin', '/stock/return/RET-0007', 'Validation', yes, line('returns', 'RET-0007', { return_qty: 2 }), '2 pc'],
  ['martin', '/stock/adjustment/ADJ-0004', 'Validation', yes, line('adjustments', 'ADJ-0004', { adjustment_qty_counted: 999 }), '999 pc'],
  ['martin', '/stock/movements/534', 'Validation', null, set('repairableMovements', 534, { profile_id: 5 }), 'PF-05'],

  ['sven', '/moulds/moulds-issue/MIS-0006', 'Validation', null, line('mouldIssues', 'MIS-0006', { asset_code: 'MLD-33' }), 'MLD-33'],
  ['sven', '/moulds/moulds-receipt/MRC-0004', 'Validation', null, line('mouldReceipts', 'MRC-0004', { asset_code: 'MLD-33' }), 'MLD-33'],
  ['sven', '/moulds/moulds-scrap/MSC-0004', 'Submit', person, line('mouldScraps', 'MSC-0004', { asset_code: 'PFM-05' }), 'PFM-05'],

  ['sven', '/life_cycle/purchases/PR-26-0010', '发起审批', null, line('purchases', 'PR-26-0010', { tax_amount: 7777 }), '7777'],
  ['rosa', '/life_cycle/purchases/PR-26-0033', ['审批流程', '同意'], login, line('purchases', 'PR-26-0033', { tax_amount: 7777 }), '7777'],
  ['sven', '/life_cycle/arrivals/AR-26-006', ['审批流程', '同意'], null, line('arrivals', 'AR-26-006', { factory_code: 'SN 1' }), 'SN 1'],
  [
    'martin',
    '/life_cycle/pre-acceptance/PA-26-004',
    '发起审批',
    null,
    line('preAcceptances', 'PA-26-004', { standard: 'Silent' }),
    'Silent',
  ],
  [
    'martin',
    '/operation/changes/CH-26-003',
    '发起审批',
    null,
    line('changes', 'CH-26-003', { after_location: 'WH Warehouse' }),
    'WH Warehouse',
  ],
  ['rosa', '/operation/scraps/SC-26-003', ['审批流程', '同意'], null, line('scraps', 'SC-26-003', { asset: 'The new one' }), 'The new one'],

  [
    'tina',
    '/risks/exams/2',
    'Validation',
    yes,
    set('exams', exam, { question_name: 'How many locks?' }, 'questions', 0),
    'How many locks?',
    { given: answerExam },
  ],
  [
    'martin',
    '/engineering/projects/PRJ-033',
    'Validate project',
    null,
    set('engineeringProjects', 'PRJ-033', { project_location_id: 2 }),
    'H1 Filling hall',
  ],
  [
    'martin',
    '/engineering/projects/PRJ-032',
    'Close project',
    yes,
    set('engineeringProjects', 'PRJ-032', { project_location_id: 2 }),
    'H1 Filling hall',
  ],
  ['martin', '/engineering/maintenance-plans/MP-001', 'Release work order', time, wo(1077, { mp_id: 1 }), '1077'],
  [
    'martin',
    '/engineering/mp-groups/1',
    ['MP-001', 'Release work order'],
    yes,
    set('plans', 'MP-001', { mp_next_date: '2031-05-06 07:00:00' }),
    '2031/05/06',
    { names: 'Maintenance Plans' },
  ],
];

const removeFile: Change = ({ files }) => files.splice(-1);
const addFile =
  (kind: string, owner: number): Change =>
  ({ files }) =>
    files.push({ id: 900, kind, owner, name: 'Escape plan.pdf', ext: 'pdf', base64: '' });
const addToPermit = addFile('permit', 2);
const safe: Change = (factory) => [addToPermit, check('Complete')].forEach((change) => change(factory));
const arrivalOf = ({ lifeCycle }: Factory) => lifeCycle.arrivals.rows.find(({ code }) => code === 'AR-26-006')!;
decisions.push(
  ['martin', '/maintenance/permits/2', /^Sign$/, yes, removeFile, 'Level 2', { given: safe, names: 'Attachments' }],
  [
    'sven',
    '/life_cycle/arrivals/AR-26-006',
    ['审批流程', '同意'],
    null,
    removeFile,
    'AR-26-006',
    { given: (factory) => addFile('lf_arrival', arrivalOf(factory).id)(factory), names: 'Attachments' },
  ],
  [
    'martin',
    '/engineering/projects/PRJ-032',
    'Close project',
    yes,
    ({ files }) =>
      files.splice(
        files.findIndex(({ name }) => name === 'offer.xlsx')!,
        1,
      ),
    'PRJ-032',
    { names: 'Attachments: offer.xlsx, Deleted' },
  ],
  [
    'martin',
    '/engineering/projects/PRJ-032',
    'Close project',
    yes,
    set('engineeringProjects', 'PRJ-032', { project_feedback: '<p>Wait for Rosa</p>' }),
    'Wait for Rosa',
    { names: 'Feedback: Wait for Rosa' },
  ],
  [
    'martin',
    '/assets/register/P%20202',
    'Valid',
    null,
    set('assets', 'P 202', { asset_safety_instruction: '<p>Full of oil</p>' }),
    'Full of oil',
    { names: /Safety Instructions: Full of oil/i },
  ],
  [
    'martin',
    work(1077),
    'Archive',
    yes,
    wo(1077, { task_result_code: 3 }, 'tasks', 0, 'rows', 0),
    'L1-LAB',
    { given: wo(1077, { wo_status: 6 }), names: /Tasks: .+, Result: Problem Found/i },
  ],
  [
    'martin',
    '/maintenance/permits/2',
    /^Sign$/,
    yes,
    ({ permits }) =>
      permits[1].details[0].signatures.push({ ...permits[1].details[0].signatures[0], signature_id: 900, signature_done_by: 'Sven' }),
    'Sven',
    { given: check('Complete'), names: /Decision: Accepted, .*Signed By: Sven/ },
  ],
);

const underWay = { given: wo(1047, { wo_status: 5 }) };

/** What is saved or decided while a colleague closes the record: nothing of it counts any more. */
const closed: Case[] = [
  ['tina', work(1003), 'Start', yes, cancel(1003), '9. Cancelled'],
  ['martin', work(1010), 'On hold', yes, wo(1010, { wo_status: 6 }), '6. Finished', { config: { 62: 0 } }],
  ['martin', work(1010), [draw, 'Finish Work order'], null, cancel(1010), '9. Cancelled', { config: { 89: 1 } }],
  ['martin', work(1021), ['Shift leader', 'Description = 777', 'Return work order'], yes, wo(1021, { wo_status: 8 }), '8. Archived'],
  ['martin', work(1006), ['Personnel Evaluation', rate, 'Submit'], yes, wo(1006, { wo_status: 5 }), '5. On going', { config: { 135: 1 } }],
  ['martin', work(1010), ['Oil used = 777', 'Tab'], null, cancel(1010), '9. Cancelled'],
  ['martin', work(1063), 'Delete', yes, cancel(1063), '9. Cancelled'], // its photo
  [
    'tina',
    work(1077),
    [tasks, 'Clean sensors', 'Remark = 777', 'Issue Fixed'],
    null,
    cancel(1077),
    '9. Cancelled',
    { given: wo(1077, { wo_status: 5 }) },
  ],
  ['tina', work(1047), [tasks, 'Measure temperature', 'Reading = 55', 'Save'], null, cancel(1047), '9. Cancelled', underWay],
  ['tina', work(1047), [tasks, 'Check belt tension', 'gives way further'], null, cancel(1047), '9. Cancelled', underWay],
  ['martin', work(1003), ['SP-1003', 'Remarks = 777', 'Save'], null, cancel(1003), '9. Cancelled'],
  ['martin', work(1010), ['Update Work Order', 'Work order name = 777', 'Save'], null, cancel(1010), '9. Cancelled'],
  ['martin', work(1010), reassign, null, cancel(1010), '9. Cancelled'],
  ['martin', work(1010), ['Measurements', 'Add', 'Measuring point = 777', 'Save'], null, cancel(1010), '9. Cancelled'],
  ['martin', work(1034), ['描述 = 777', 'Tab'], null, cancel(1034), '9. Cancelled'],

  ['martin', '/maintenance/wo-improvement/main/705', ['改善名称 = 777', /^Save$/], null, cancel(705), '9. Cancelled'],
  ['martin', '/maintenance/wo-issue/main/756', [people, 'Delete'], yes, wo(756, { wo_status: 8 }), '8. Archived'], // somebody with his hours
  ['martin', '/maintenance/wo-improvement/main/711', 'Delete', yes, wo(711, { wo_status: 8 }), '8. Archived', { given: planPart(711) }],
  ['martin', '/maintenance/wo-issue/main/755', [people, 'Tina Brandt', '任务详情 = 777', 'Save'], null, cancel(755), '9. Cancelled'],
  ['tina', '/maintenance/permits/5', ['Who watches = 777', 'Tab'], null, permit(5, { permit_status: 9 }), '9. '],
  ['martin', '/maintenance/permits-create/7', ['Next Sequence = 1', 'Save'], null, permit(7, { permit_status: 9 }), ''],
  ['martin', '/collaboration/chat-group/2', 'Delete', null, ({ threads }) => void (threads[1].owner = 3), ''],
  ['martin', '/request/request-create/544', ['Request Name = 777', 'Save'], null, set('requests', 544, { mr_status: 6, wo_id: 1077 }), ''],
  [
    'martin',
    '/request/request-view/543',
    ['Responsible', 'Tom Weber', /Schedule W/],
    null,
    wo(1078, { wo_status: 6 }),
    'Work Order [1078]',
  ],

  [
    'martin',
    '/assets/register-movement?asset_code=L2-LAB',
    ['Remarks = 777', 'Save'],
    null,
    set('assets', 'L2-LAB', { movement_status: 6 }, 'movements', 0),
    '6. ',
  ],
  ['martin', '/assets/register-movement?asset_code=L2-LAB', ['Remarks = 777', 'Save'], null, moveOn, 'WH Warehouse'],
  ['martin', '/assets/asset-group-create/GRP-02', ['Add', 'L3-FIL'], null, putInGroup, 'L3-FIL', { names: 'Asset: L3-FIL' }],
  ['martin', '/assets/register/L2-FIL', ['设备更换', '确认更换'], yes, set('exchanges', 1, { status: 6 }), '6. Finished'],
  ['martin', '/assets/calibrations/41', ['Certificate Number = 777', 'Save'], null, archive, '8. Archived'],
  ['martin', '/assets/calibrations/41', 'Delete', yes, archive, '8. Archived'],
  ['martin', '/assets/calibrations-detail?calibration_id=41&record_id=1', ['Value Read = 777', 'Save'], null, archive, ''],
  ['martin', '/assets/indicator-group/IG-0004', ['指标组名 = 777', 'Save'], null, approve, '6. '],
  ['martin', '/assets/indicator-group/IG-0004', 'Delete', yes, approve, '6. '],
  ['martin', '/assets/indicator-group/IG-0004/details/1', ['指标组名 = 777', 'Save'], null, approve, ''],

  [
    'martin',
    '/purchase/requisition/REQ-0068',
    ['Description = 777', 'Save'],
    null,
    set('requisitions', 'REQ-0068', { requisition_status: 6 }),
    '6. Validated',
  ],
  [
    'martin',
    '/purchase/requisition/REQ-0068/details/680',
    ['Quantity = 777', 'Save'],
    null,
    set('requisitions', 'REQ-0068', { requisition_status: 6 }),
    '',
  ],
  [
    'martin',
    '/purchase/purchase-order/PO-0034',
    ['Description = 777', 'Save'],
    null,
    set('orders', 'PO-0034', { order_status: 6 }),
    '6. Validated',
  ],
  ['martin', '/purchase/purchase-order/PO-0034', 'Delete', yes, set('orders', 'PO-0034', { order_status: 6 }), '6. Validated'],
  [
    'martin',
    '/stock/issue/ISS-0040',
    ['MAIN Main store', 'LINE Line store', 'Save'],
    null,
    set('issues', 'ISS-0040', { details: [{ issue_details_id: 1, sp_id: 5, issue_qty: 2 }] }), // of the main store
    'MAIN Main store',
    { given: set('issues', 'ISS-0040', { details: [] }) },
  ],
  [
    'martin',
    '/stock/return/RET-0008',
    ['ISS-0034', 'ISS-0033', 'Save'],
    null,
    set('returns', 'RET-0008', { details: [{ return_details_id: 1, sp_id: 9, return_qty: 1 }] }),
    'ISS-0034',
    { given: set('returns', 'RET-0008', { details: [] }) },
  ],
  ['martin', '/stock/issue/ISS-0035', 'Decline', reason, ({ issues }) => issues.splice(0, issues.length), ''],
  ['martin', '/stock/issue/ISS-0040/details/4000', ['Remarks = 777', 'Save'], null, set('issues', 'ISS-0040', { issue_status: 6 }), ''],
  [
    'martin',
    '/stock/receipt/REC-0034',
    ['Delivery Note = 777', 'Save'],
    null,
    set('receipts', 'REC-0034', { receipt_status: 6 }),
    '6. Validated',
  ],
  [
    'martin',
    '/stock/adjustment/ADJ-0006/details/600',
    ['Counted Quantity = 777', 'Save'],
    null,
    set('adjustments', 'ADJ-0006', { adjustment_status: 6 }),
    '',
  ],
  ['martin', '/stock/movements/534', ['Delivery Note = 777', 'Save'], null, set('repairableMovements', 534, { movement_status: 6 }), '6. '],
  ['sven', '/moulds/moulds-issue/MIS-0006', ['BOM number = 777', 'Save'], null, set('mouldIssues', 'MIS-0006', { status: 6 }), ''],
  ['sven', '/moulds/moulds-issue/MIS-0006', 'Delete', yes, set('mouldIssues', 'MIS-0006', { status: 6 }), ''],
  [
    'sven',
    '/moulds/moulds-scrap/MSC-0004',
    'Delete',
    yes,
    set('mouldScraps', 'MSC-0004', { status: 5 }),
    '',
    { names: 'Status: 5. On going' },
  ],
  ['sven', '/moulds/moulds-receipt/MRC-0002', ['Add', 'PFM-10'], null, set('mouldReceipts', 'MRC-0002', { type_id: 2 }), '2.From another'],

  [
    'sven',
    '/life_cycle/purchases/PR-26-0010',
    ['采购订单名称 = 777', 'Save'],
    null,
    set('purchases', 'PR-26-0010', { status: 5 }),
    '5. 审核中',
  ],
  [
    'sven',
    '/life_cycle/purchases/PR-26-0010/details/100',
    ['含税金额 = 777', 'Save'],
    null,
    set('purchases', 'PR-26-0010', { status: 5 }),
    '',
  ],
  ['martin', '/life_cycle/pre-acceptance/PA-26-004', ['备注 = 777', 'Tab'], null, set('preAcceptances', 'PA-26-004', { status: 5 }), '5. '],
  [
    'martin',
    '/life_cycle/installations/IN-26-006',
    ['到货单号', 'AR-26-001', 'Save'],
    null,
    machines({ id: 1, asset_code: 'L9-PAL' }), // of the arrival that was named before
    'AR 26/011',
    { given: machines() },
  ],
  ['martin', '/operation/changes/CH-26-003', 'Delete', yes, set('changes', 'CH-26-003', { status: 5 }), '5. 审核中'],
  [
    'martin',
    '/operation/disposal/DI-26-004/details/80',
    ['Book value = 777', '保存'],
    null,
    set('disposals', 'DI-26-004', { status: 5 }),
    '',
  ],

  [
    'tina',
    '/risks/exams/2',
    ['What do you say', 'Your answer = 777', 'Next question'],
    null,
    set('exams', exam, { exam_status: 6 }),
    '6. ',
  ],
  [
    'martin',
    '/engineering/projects/PRJ-033',
    ['Budget = 777', 'Save'],
    null,
    set('engineeringProjects', 'PRJ-033', { project_status: 6 }),
    '6. ',
  ],
];

const join: Change = ({ workOrders }) => {
  const { employees } = workOrders.find(({ wo_id }) => wo_id === 1010)!;
  employees.push({ ...employees[0], wo_employee_id: 900, employee_id: 3 });
};
const remarkOnTask = wo(1077, { wo_task_remark: 'Loose' }, 'tasks', 0, 'rows', 0);
const askSven: Change = ({ permits, people }) => assign(permits[1], 2, people[3]);
/** What the level that is due asks, and in advance the next one. */
const answerFirst: Change = ({ permits }) => permits[4].details[0].lines.forEach((line: Row) => (line.line_result ??= '1'));
const prepareSecond = permit(5, { line_result: 'Complete' }, 'details', 1, 'lines', 0);
/** What colleagues do at the same time, beside what is decided: the first tap counts. */
const sideBySide: Case[] = [
  ['martin', work(1003), 'Start', yes, say(1003), 'Hoses are here'],
  ['tina', work(1003), 'Start', yes, wo(1003, { wo_status: 5 }), 'On going'],
  ['martin', work(1003), 'Delete', yes, wo(1003, { wo_downtime: '01:10' }), '01:10'], // a planned part
  ['martin', work(1077), 'On hold', yes, remarkOnTask, '4. ', { config: { 62: 0 }, given: wo(1077, { wo_status: 5 }) }],
  ['martin', work(1010), 'On hold', yes, worked(1010), '4. ', { config: { 62: 0 } }],
  ['martin', work(1010), 'On hold', yes, join, 'E003 Tina Brandt', { config: { 62: 0 } }],
  ['martin', work(1010), 'Finish Work order', yes, worked(1010), ''],
  ['martin', work(1010), 'Finish Work order', yes, wo(1003, { wo_previous_wo_id: 1010 }), 'Work'],
  ['tina', work(1003), 'Start', yes, set('people', 2, { employee_phone: '1' }), '5. On going'],
  ['martin', '/request/request-view/544', 'Validation', yes, set('people', 1, { employee_phone: '1' }), '6. Validated'],
  ['martin', work(1077), 'Cancel work order', reason, worked(1077), '1078'],
  ['martin', work(1010), reassign, null, say(1010), 'Hoses are here'],
  ['martin', work(1077), 'Finish Work order', yes, crewDone, '', { given: crewAtWork, config: { 22: 0 } }],
  ['martin', work(1077), [draw, 'Finish Work order'], null, crewDone, '', { given: crewAtWork, config: { 1: 'PM', 22: 0 } }],
  ['martin', '/maintenance/wo-improvement/main/705', 'Start', yes, makePermit(705), '5. On going'],
  ['martin', work(1063), 'Delete', yes, say(1063), 'Hoses are here'], // its photo
  ['martin', '/engineering/projects/PRJ-033', 'Validate project', null, wo(1077, { wo_project_id: 33 }), '5. '],
  ['martin', '/stock/adjustment/ADJ-0006', 'Validation', yes, set('spareParts', 'SP-1002', { sp_storage_bin: 'Z9' }), '6. Validated'],
  [
    'martin',
    '/stock/adjustment/ADJ-0006',
    'Validation',
    yes,
    set('adjustments', 'ADJ-0006', { adjustment_status: 5, submitted_to: 'E002 Martin Keller' }),
    'ADJ-0006',
  ],
  ['martin', '/maintenance/permits/2', /^Sign$/, yes, addToPermit, 'Escape plan', { given: check('Complete') }],
  ['martin', '/maintenance/permits/2', /^Sign$/, yes, askSven, 'Signed By', { given: check('Complete') }],
  ['tina', '/maintenance/permits/5', /^Sign$/, yes, prepareSecond, 'Signed By', { given: answerFirst }],
  ['martin', '/maintenance/permits/5', 'Cancel', yes, answerFirst, '9. Cancelled'],
  ['martin', '/maintenance/permits/5', ['Add', 'Anna Roth'], yes, answerFirst, 'Employees Assigned (2)'],
  [
    'martin',
    '/life_cycle/pre-acceptance/PA-26-004',
    '发起审批',
    null,
    set('preAcceptances', 'PA-26-004', { documents: [{ id: 1 }, { id: 2 }] }, 'documents', 0),
    '5. 审核中',
  ],
  [
    'martin',
    '/engineering/projects/PRJ-033',
    'Validate project',
    null,
    set('engineeringProjects', 'PRJ-033', { project_status: 1 }),
    'On going',
    { given: set('engineeringProjects', 'PRJ-033', { project_status: 0 }) },
  ],
];

const tables = {
  'decides only on what was seen': decisions,
  'changes nothing that is closed': closed,
  'goes on beside the work of others': sideBySide,
};
for (const [title, cases] of Object.entries(tables)) {
  for (const [by, at, taps, asked, meanwhile, shows, { config, given, barred, names = '' } = {}] of cases) {
    const way = [taps].flat() as Tap[];
    const path = way.map((tap) => (typeof tap === 'function' ? tap.name : tap)).join(', ');
    const last = way.pop() as string | RegExp;
    test(`${at}: ${path} ${title} (${shows})`, async ({ app, page, server }) => {
      const sent = () => server.log.filter(({ call }) => !/^GET|^POST auth/.test(call));
      const come = async () => {
        for (const tap of way) await press(app, tap);
      };
      const decide = async (change = () => {}) => {
        if (!asked) change();
        await (last === 'Tab' ? page.keyboard.press('Tab') : app.button(last).click());
        await asked?.(app, change);
      };
      given?.(server.factory);
      if (config) server.set({ config });
      await app.signIn(by, at);
      await come();
      if (last !== 'Tab') await expect(app.button(last)).toBeEnabled();
      server.log.length = 0;

      await decide(() => void meanwhile(server.factory));
      if (cases === sideBySide) {
        await expect.poll(() => sent().at(-1)?.status).toBe(200);
        return void (await expect(page.locator('ion-app')).toContainText(shows));
      }
      const told = app.alert(barred ? new RegExp(`${TOLD.source}|${barred}`, 'i') : TOLD);
      await expect.poll(async () => sent().length || told.count()).toBeTruthy();
      expect(sent()).toEqual([]);
      await expect(told).toContainText(names);
      const [, typed = ''] = / = ([^,]+)/.exec(cases === closed && asked === reason ? ` = ${WHY}` : path) ?? [];
      const fields = await page.locator('input, textarea').evaluateAll((all) => all.map((field) => (field as HTMLInputElement).value));
      expect([await told.innerText(), ...fields].join()).toContain(typed); // it is in its field, or can be copied from the message
      if (cases === closed) await expect(told.getByRole('button', { name: 'Go on' })).toHaveCount(0);
      await told.getByRole('button').first().click();
      await expect(told).toHaveCount(0);
      // Who decides again has the change before his eyes, not below a dialog.
      if (shows) await expect(cases === decisions ? app.top : page.locator('ion-app')).toContainText(shows);
      else await expect(app.button(last)).toBeHidden();
      expect(sent()).toEqual([]);
      if (cases === closed) return;

      if (way.length) {
        await app.open(at);
        await come();
      }
      if (barred) {
        await app.button(last).click();
        return void (await expect(app.alert(barred)).toBeVisible());
      }
      await decide();
      await expect.poll(() => sent().at(-1)?.status).toBe(200);
    });
  }
}

const point = (values: Row) => set('preAcceptances', 'PA-26-010', values, 'details', 0);
/** One of the points to check, wherever the server lists it. */
const pointOf = ({ top }: App, name: string) => top.locator('app-check-items .orb-card > div', { hasText: name });
const answerNo = (app: App) => pointOf(app, 'Safety').getByRole('radio', { name: '否' }).click();
const remarkOnPoint = (app: App) => pointOf(app, 'Safety').getByRole('textbox').fill('777');
const note = (app: App) => app.answer('Save', 'Missing');
const leaveField = ({ page }: App) => page.keyboard.press('Tab');

/** What is saved in a row while a colleague enters something else there: nobody replaces that unseen, but he may once he knows. */
const rows: [by: DemoUser, at: string, way: Tap[], taps: Tap[], meanwhile: Change, told: string, shows?: string, given?: Change][] = [
  ['martin', work(1010), [people, 'Tom Weber', 'Worked hours', 'Hour = 2', 'Ok'], ['Save'], worked(1010), 'Worked Hours: 07:55'],
  [
    'martin',
    '/maintenance/wo-issue/main/755',
    [people, 'Tina Brandt', '任务详情 = 777'],
    ['Save'],
    wo(755, { tasks: 'Fetch the ladder' }, 'employees', 0),
    '任务详情: Fetch the ladder',
  ],
  [
    'tina',
    work(1047),
    [tasks, 'Measure temperature', 'Tool used = 777'],
    [leaveField],
    wo(1047, { wo_task_ff_1: 'Feeler gauge' }, 'tasks', 0, 'rows', 0),
    'Tool used: 777',
    'Feeler gauge',
    wo(1047, { wo_status: 5 }),
  ],
  ['martin', work(1034), ['描述 = 777'], [leaveField], wo(1034, { wo_ff_18: 'Rewind it' }, 'wo_freefields'), '描述: 777', 'Rewind it'],
  ['martin', '/life_cycle/pre-acceptance/PA-26-010', [], [answerNo], point({ result: 1, remark: 'By Rosa' }), '否', 'By Rosa'],
  [
    'martin',
    '/life_cycle/pre-acceptance/PA-26-010',
    [remarkOnPoint],
    [leaveField],
    point({ remark: 'Oil leaks at the gearbox' }),
    '备注: 777',
    'Oil leaks at the gearbox',
  ],
  [
    'tina',
    '/maintenance/permits/5',
    [],
    ['Anything that burns', 'Nothing'],
    permit(5, { line_result: 'Removed' }, 'details', 0, 'lines', 3),
    'metres: Nothing',
    'Removed',
  ],
  [
    'martin',
    '/assets/register/L3-FIL',
    ['Reason = 777'],
    [leaveField],
    set('assets', 'L3-FIL', { disposal_ff_1: 'Bent shaft' }),
    'Reason: 777',
    'Bent shaft',
  ],
  [
    'martin',
    '/assets/asset-inventory-results-list/INV-0003',
    [],
    ['Remark', note],
    set('stockTakings', 'INV-0003', { remarks: 'Lent to plant 2' }, 'results', 0),
    'Remark: Lent to plant 2',
    'Lent to plant 2',
  ],
];
/** A line is one statement: another part is never saved with the quantity that a colleague has entered for the former one. */
rows.push(
  [
    'sven',
    '/stock/issue/ISS-0040/details/4000',
    ['Spare Parts', 'SP-1020'],
    ['Save'],
    line('issues', 'ISS-0040', { issue_qty: 5 }),
    'Quantity: 5',
  ],
  [
    'sven',
    '/stock/receipt/REC-0034/details/3400',
    ['Code', 'SP-1020'],
    ['Save'],
    line('receipts', 'REC-0034', { receipt_qty: 500 }),
    'Quantity: 500',
  ],
  [
    'martin',
    work(1003),
    ['SP-1003', 'Select a spare part', 'SP-1020'],
    ['Save'],
    wo(1003, { wo_sp_planned_quantity: 50 }, 'sp', 0),
    'Planned Quantity: 50',
  ],
);
rows.push(
  [
    'martin',
    '/operation/disposal/DI-26-004/details/80',
    ['Book value = 777'],
    ['保存'],
    line('disposals', 'DI-26-004', { scrap_desciption: 'Sold to Rosa' }),
    'Remark: Sold to Rosa',
    'Sold to Rosa',
  ],
  [
    'martin',
    '/operation/disposal/DI-26-004/details/80',
    ['Remark = 777'],
    ['保存'],
    line('disposals', 'DI-26-004', { asset_id: 11, code: 'L2-FIL', name: 'Filler L2' }),
    'L2-FIL',
    'L2-FIL',
  ],
);
for (const [by, at, way, taps, meanwhile, told, shows, given] of rows) {
  test(`${at}: a colleague's value isn't replaced unseen (${told})`, async ({ app, page, server }) => {
    const sent = () => server.log.filter(({ call }) => !/^GET|^POST auth/.test(call));
    const save = async () => {
      for (const tap of taps) await press(app, tap);
    };
    given?.(server.factory);
    await app.signIn(by, at);
    for (const tap of way) await press(app, tap);
    await expect(app.top.locator('ion-item').first()).toBeVisible();
    server.log.length = 0;
    meanwhile(server.factory);
    await save();
    await expect(app.alert(TOLD)).toContainText(told);
    expect(sent()).toEqual([]);
    await app.look();
    if (shows) {
      const fields = () => page.locator('input, textarea').evaluateAll((all) => all.map((field) => (field as HTMLInputElement).value));
      await expect.poll(async () => [await app.top.innerText(), ...(await fields())].join()).toContain(shows);
      const typed = way.at(-1);
      if (typed) await press(app, typed);
    }
    await save();
    await expect.poll(() => sent().at(-1)?.status).toBe(200);
  });
}

const answerSecond = (app: App) => pointOf(app, 'Noise').getByRole('radio', { name: '否' }).click();
/** Opens the work order of a request, and comes back. */
const lookAtWork = async (app: App) => {
  await app.top.locator('app-request-schedule').getByRole('link').click();
  await expect(app.button('Start')).toBeVisible();
  await app.back();
};
/** What comes with readings that nobody has asked for: he was at work elsewhere on the page, and hears it before he decides. */
const silently: [by: DemoUser, at: string, own: Tap[], meanwhile: Change, last: string | RegExp, told: string, given?: Change][] = [
  [
    'martin',
    '/maintenance/permits/2',
    ['Protective equipment', 'Complete'],
    permit(2, { permit_ff_1: 900 }),
    /^Sign$/,
    'Gas measured: 900',
  ],
  [
    'martin',
    '/maintenance/permits/2',
    ['Add', 'Anna Roth', (app) => app.answer('Ok')],
    permit(2, { permit_ff_1: 950 }),
    /^Sign$/,
    'Gas measured: 950',
    check('Complete'),
  ],
  [
    'martin',
    '/life_cycle/pre-acceptance/PA-26-004',
    [answerSecond],
    line('preAcceptances', 'PA-26-004', { remark: 'The guard is missing' }),
    '发起审批',
    '备注: The guard is missing',
  ],
  ['martin', '/life_cycle/pre-acceptance/PA-26-004', [answerSecond], line('preAcceptances', 'PA-26-004', { result: 0 }), '发起审批', '否'],
  [
    'martin',
    '/request/request-view/543',
    ['Responsible', 'Tom Weber', lookAtWork],
    wo(1078, { wo_responsible_id: 3 }),
    'Schedule Work Order',
    'Responsible: E003 Tina Brandt',
  ],
];
for (const [by, at, own, meanwhile, last, told, given] of silently) {
  test(`${at}: what was read silently is told before "${last}" (${told})`, async ({ app, server }) => {
    given?.(server.factory);
    await app.signIn(by, at);
    await expect(app.button(last)).toBeVisible();
    meanwhile(server.factory);
    for (const tap of own) await press(app, tap);
    await expect(app.alert()).toHaveCount(0);
    if (own[0] !== 'Responsible') await expect(app.toast(/saved|updated/)).toBeVisible();
    server.log.length = 0;
    await app.button(last).click();
    await app.look(told);
    expect(server.log.filter(({ call }) => !call.startsWith('GET'))).toEqual([]);
    await app.button(last).click();
    if (last instanceof RegExp) await app.answer('Ok');
    await expect.poll(() => server.log.filter(({ call }) => /^P/.test(call)).at(-1)?.status).toBe(200);
  });
}

for (const answer of [412, 'none'] as const) {
  test(`what a colleague changes while a signature gets nowhere is told before the next try (${answer})`, async ({ app, server }) => {
    check('Complete')(server.factory);
    await app.signIn('martin', '/maintenance/permits/2');
    server.set({ match: 'POST maintenance/permits_signatures/2', wait: 500, answer, body: { message: 'The server restarts.' }, times: 1 });
    const tries = () => server.log.filter(({ call }) => call.startsWith('POST maintenance/permits_signatures/2')).length;
    const sign = async () => {
      await app.button(/^Sign$/).click();
      await app.answer('Ok');
    };
    await sign();
    await expect.poll(tries).toBe(1);
    permit(2, { permit_ff_1: 900 })(server.factory);
    if (answer === 412) await app.alert('The server restarts').getByRole('button').click();
    await expect(app.row('Gas measured')).toContainText('900');
    await app.button(/^Sign$/).click();
    await app.look('Gas measured: 900');
    expect(tries()).toBe(1);
    await sign();
    await expect.poll(tries).toBe(2);
  });
}

test('who comes back to a page decides on what still stands there, however late it is read again', async ({ app, page, server }) => {
  await app.signIn('martin', '/request/request-view/544');
  await app.button('Update Request').click();
  await app.input('Request Name').fill('Runs hot');
  server.set({ match: 'PUT requests/request/544', late: 1500 });
  await app.button('Save').click();
  await expect.poll(() => server.log.some(({ call }) => call.startsWith('PUT requests/request/544'))).toBe(true);
  server.set({ match: 'GET requests/request/544', wait: 8000, times: 1 });
  set('requests', 544, { mr_asset_id: 11 })(server.factory);
  await expect(page).toHaveURL(/request-view/);
  await app.button('Validation').click();
  await app.answer('Ok');
  await expect(app.alert('has changed since').filter({ hasText: 'L2-FIL' })).toBeVisible();
});

test('a remark on somebody who is taken off the work while he is rated can be copied', async ({ app, server }) => {
  const [record] = server.factory.workOrders.filter(({ wo_id }) => wo_id === 1006);
  server.set({ config: { 146: 1 } });
  await app.signIn('martin', work(1006));
  await app.button('Confirm Work Order').click();
  await app.row('Failure Completely Repaired').click();
  await app.top.locator('app-stars button').nth(4).click();
  await app.top.getByPlaceholder('Remarks').fill('Very patient');
  Object.assign(record, { employees: [], evaluations: undefined });
  await app.button('Save').click();
  await app.alert(TOLD).getByRole('button').first().click();
  await app.button('Confirm Work Order').click();
  await expect(app.alert('Very patient')).toBeVisible();
});

test('who corrects himself at once meets no colleague, however late the answers are', async ({ app, page, server }) => {
  const { assets, workOrders } = server.factory;
  const work1010 = workOrders.find(({ wo_id }) => wo_id === 1010)!;
  const asset = assets.find(({ asset_code }) => asset_code === 'L3-FIL')!;
  work1010.wo_freefields.wo_ff_2 = 5;
  asset['disposal_ff_3'] = 'Scrap dealer';
  server.set({ match: 'PATCH', late: 1500 });
  await app.signIn('martin', work(1010));
  for (const text of ['7', '77']) {
    await app.input('Oil used').fill(text);
    await page.keyboard.press('Tab');
  }
  await expect.poll(() => Number(work1010.wo_freefields.wo_ff_2)).toBe(77);
  await expect(app.input('Oil used')).toHaveValue('77');

  await app.open('/assets/register/L3-FIL');
  await app.choose('Goes to', 'Museum');
  await app.choose('Goes to', 'Buyer');
  await expect.poll(() => asset['disposal_ff_3']).toBe('Buyer');
  await expect(app.row('Goes to')).toContainText('Buyer');
  await expect(app.alert()).toHaveCount(0);
});

test('what was entered in a dialog is told once the step is no longer offered', async ({ app, page, server }) => {
  await app.signIn('martin', work(1006));
  await app.button('Confirm Work Order').click();
  await app.row('Failure Completely Repaired').click();
  await app.input('Feedback').fill('Runs well');
  worked(1006)(server.factory);
  await app.button('Save').click();
  await app.alert(TOLD).getByRole('button').first().click();
  wo(1006, { wo_status: 8 })(server.factory);
  await app.button('Confirm Work Order').click();
  await app.alert('Runs well').getByRole('button').click();
  await expect(app.button('Confirm Work Order')).toBeHidden();
  await app.back();
  await expect(page).toHaveURL(/work-order-list/); // nothing is left that could be lost
});

/** What is done in a dialog, though its answer is lost: the second tap finds it done. */
const unanswered: [way: Tap[], last: string, at: string, asks: boolean, done: (work: Row) => unknown][] = [
  [['Personnel Evaluation', rate], 'Submit', work(1006), true, ({ evaluations }) => evaluations[0].remarks],
  [
    ['Re-assign', 'Responsible', 'Tom Weber', 'Speciality', 'ELE', 'Schedule Time', 'Ok', 'Target Time', 'Ok'],
    'Re-assign',
    work(1010),
    false,
    ({ wo_responsible_id }) => wo_responsible_id === 5 && 'Very patient',
  ],
  [
    ['Shift leader', 'Description = Very patient '],
    'Shift leader',
    work(1021),
    true,
    ({ wo_freefields }) => wo_freefields.wo_valid1_remarks,
  ],
  [
    ['Confirm Work Order', 'Failure Completely Repaired', 'Feedback = Very patient'],
    'Save',
    work(1006),
    false,
    ({ wo_feedback }) => wo_feedback.at(-1)?.feedback,
  ],
];
async function rate(app: App) {
  await expect(app.button('Submit')).toBeVisible();
  for (const stars of await app.top.locator('app-stars').all()) await stars.locator('button').nth(4).click();
  await app.top.getByPlaceholder('Remarks').first().fill('Very patient');
}
for (const [way, last, at, asks, done] of unanswered) {
  test(`${at}: ${way[0]} counts as done when its answer is lost`, async ({ app, page, server }) => {
    const record = server.factory.workOrders.find(({ wo_id }) => at.endsWith(String(wo_id)))!;
    server.set({ config: { 135: 1 } });
    await app.signIn('martin', at);
    for (const tap of way) await press(app, tap);
    server.set({ match: 'P', answer: 'lost' });
    const save = async () => {
      await app.button(last).click();
      if (asks) await app.answer('Ok');
    };
    await save();
    await expect(app.toast('not connected')).toBeVisible();
    server.set({ clear: true });
    server.log.length = 0;
    await save();
    await expect(page.locator('ion-modal')).toHaveCount(0);
    await expect.poll(() => done(record)).toBe('Very patient');
    await expect(app.alert()).toHaveCount(0);
    expect(server.log.filter(({ call }) => /^P/.test(call) && !/feedback|auth/.test(call))).toEqual([]);
  });
}

test('a slow server is waited for; where nothing answers at all, nobody waits long', async ({ app, page, server }) => {
  const open = async () => {
    await app.signIn('martin', '/stock/issue/ISS-0035');
    await expect(app.button('Validation')).toBeVisible();
  };
  const validate = async () => {
    await app.button('Validation').click();
    await app.answer('Ok');
  };
  await open();
  await page.route('**/*', () => {}); // never answered
  await validate();
  await expect(app.toast('Timeout')).toBeVisible({ timeout: 6000 });
  await page.unroute('**/*');
  await open();
  server.set({ match: 'GET', late: 4000 });
  await validate();
  await expect(app.row('6. Validated')).toBeVisible();
});
