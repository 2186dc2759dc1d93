/*
 * Checks that what is entered on the screen ends up in the right field of the right row on the
 * server. Tables describe the cases, and a loop turns each entry into a test of its own: filling a
 * form once, correcting a value after a lost answer, and offering a button only with its grant.
 * The tables hold functions that pick a row out of the factory rather than the rows themselves,
 * because the factory comes with each test. Two plain tests at the end look at how stored numbers
 * and cancelled records are shown.
 */
import type { Row } from '../server/rows';
import { WORK } from '../server/factory/work-orders';
import { App, DemoUser, Server, expect, test } from './support';

/** What goes into a row of a form: a text, a duration, a day of the month, or one of a list; and where the server has it then. */
type Entry = [entered: string | number | [choice: string], field: string, stored?: number];

/**
 * Takes the id first and the factory later, so that a table entry can name a work order before any
 * server exists. The exclamation mark only quiets the type checker: an unknown id still gives
 * undefined, and the entries that go on to its employees or spare parts would then throw.
 */
const byId = (id: number) => (factory: Server['factory']) => factory.workOrders.find(({ wo_id }) => wo_id === id)!;

/** Forms whose rows are easily taken for one another, by their address and what is tapped there. */
const forms: Record<string, [record: (factory: Server['factory']) => Row | undefined, entries: Record<string, Entry>, user?: DemoUser]> = {
  '/assets/parameter-create/L1-RIN-T': [
    ({ parameters }) => parameters[1],
    {
      'Alarm Low': ['-11', 'parameter_alarm_low'],
      'Warning Low': ['12', 'parameter_warning_low'],
      'Alarm High': ['14', 'parameter_alarm_high'],
      'Warning High': ['13', 'parameter_warning_high'],
      'Associated maintenance plan': [['MP-003'], 'mp_id', 3],
    },
  ],
  '/assets/calibrations/42': [
    ({ calibrations }) => calibrations[1],
    {
      'Certificate Number': ['C-77', 'calibration_certificate_number'],
      'Calibration Company': [['Baltic Seals'], 'calibration_supplier_id', 2],
      'Planned Date': [11, 'calibration_planned_date'],
      'Sent Date': [12, 'calibration_sent_date'],
      'Returned Date': [13, 'calibration_returned_date'],
      'Certificate Date': [14, 'calibration_certificate_date'],
    },
  ],
  '/assets/repairables-edit/REP-002': [
    ({ assets }) => assets.find(({ asset_code }) => asset_code === 'REP-002'),
    {
      'Serial Number': ['S-77', 'asset_serial_number'],
      'Manufacture Date': [11, 'asset_manufacture_date'],
      'Installation Date': [12, 'asset_installation_date'],
      'Service Start Date': [13, 'asset_service_start_date'],
      'Warranty Date': [14, 'asset_warranty_date'],
    },
  ],
  '/assets/register-create/L1-CAP': [
    ({ assets }) => assets.find(({ asset_code }) => asset_code === 'L1-CAP'),
    {
      'Cost Center': [['4500'], 'asset_cost_center_id', 5],
      Supplier: [['Baltic Seals'], 'supplier_id', 2],
      Manufacturer: [['Carbon Drives'], 'manufacturer_id', 3],
      'Serial Number': ['S-77', 'asset_serial_number'],
      'Alternative Code': ['A-77', 'asset_alternative_code'],
    },
  ],
  '/assets/asset-group-create/GRP-02': [
    ({ assetGroups }) => assetGroups[1],
    { Location: [['WS Workshop'], 'location_id', 16], 'Cost Center': [['4500'], 'asset_cost_center_id', 5] },
  ],
  '/assets/moulds-detail?asset_code=MLD-05&use_id=500': [
    ({ mouldUses }) => mouldUses[0],
    { Remark: ['Leaks', 'use_remarks'], 'Start Time': [11, 'use_start_time'], End: [12, 'use_end_time'], Quantity: ['77', 'use_quantity'] },
  ],
  '/moulds/moulds-receipt/MRC-0003': [
    ({ mouldReceipts }) => mouldReceipts[2],
    { Requester: [['Tina Brandt'], 'requester_id', 3], 'New store': [['WH2 Finished goods'], 'to_stock_id', 15] },
  ],
  '/moulds/moulds-receipt/MRC-0004': [({ mouldReceipts }) => mouldReceipts[1], { 'Maintenance amount': ['77', 'receipt_repair_money'] }],
  '/moulds/moulds-issue/MIS-0001': [
    ({ mouldIssues }) => mouldIssues[6],
    { Requester: [['Sven Olsen'], 'requester_id', 4], Submitter: [['Tom Weber'], 'submitted_to_id', 5] },
  ],
  '/engineering/mp-groups-create/2': [
    ({ planGroups }) => planGroups[1],
    { Name: ['Two weeks in July', 'mp_group_name'], Location: [['WS Workshop'], 'mp_group_location_id', 16] },
  ],
  '/engineering/tasks-create/2': [
    ({ tasks }) => tasks[1],
    { Family: [['Cleaning'], 'task_family_id', 3], 'Asset Class': [['Compressors'], 'task_asset_class_id', 5] },
  ],
  '/engineering/tasks-group-create/2': [
    ({ taskGroups }) => taskGroups[1],
    { Name: ['In March', 'task_group_name'], 'Asset Class': [['Compressors'], 'asset_class_id', 5] },
  ],
  '/engineering/maintenance-plans-edit/MP-002': [
    ({ plans }) => plans[1],
    { Responsible: [['Tom Weber'], 'mp_responsible_id', 5], 'Cost Center': [['4100'], 'mp_cost_center_id', 1] },
  ],
  '/engineering/projects/PRJ-032': [
    ({ engineeringProjects }) => engineeringProjects[2],
    {
      Entity: [['H2 Packing hall'], 'project_location_id', 6],
      'Project manager': [['Tina Brandt'], 'project_manager_id', 3],
      'Start Date': [11, 'project_start_date'],
      'End Date': [12, 'project_planned_end_date'],
      'Adjusted end date': [13, 'project_adjusted_end_date'],
      Sponsor: ['The board', 'project_ff_1'],
    },
  ],
  '/life_cycle/arrivals/AR-26-010/details': [
    ({ lifeCycle }) => lifeCycle.arrivals.rows.find(({ code }) => code === 'AR-26-010')!['details'][1],
    {
      资产名称: ['Pump', 'asset_name'],
      供应商: [['Baltic Seals'], 'supplier_id', 2],
      生产厂家: [['Birch Pallets'], 'manufacturer_id', 28],
      规格型号: ['S-77', 'asset_model'],
      出厂编号: ['F-77', 'factory_code'],
      出厂日期: [11, 'production_date'],
    },
    'sven',
  ],
  '/life_cycle/projects/PRJ-26-006': [
    ({ lifeCycle }) => lifeCycle.projects.rows.find(({ id }) => id === 6),
    {
      项目经理: [['Tom Weber'], 'project_manager_id', 5],
      计划开始日期: [11, 'start_date'],
      实际开始日期: [13, 'actual_start_date'],
    },
  ],
  '/operation/scraps/SC-26-001/details/21': [
    ({ operation }) => operation.scraps.rows.at(-1)!['details'][1],
    { '报废原因\\s': ['Rusty', 'scrap_reason'], 报废原因补充: ['Under the paint', 'more_scrap_reason'], 已用年限: ['7', 'used_years'] },
  ],
  '/risks/skills-trainings?employee_code=E003': [
    ({ people }) => people[2]['trainings'][2],
    {
      Name: ['Burns', 'employee_training_name'],
      'Estimated start': [11, 'employee_training_estimated_start_date'],
      'Estimated end': [12, 'employee_training_estimated_end_date'],
      'Actual start': [13, 'employee_training_actual_start_date'],
      'Actual end': [14, 'employee_training_actual_end_date'],
      Trainer: ['Nils', 'employee_training_trainer'],
      'Current situation': ['Faints', 'employee_training_current_situation'],
    },
  ],
  '/risks/certificate/1': [
    ({ certificates }) => certificates[0],
    {
      'Certificate Number': ['C-77', 'certificate_number'],
      Employees: [['Sven Olsen'], 'certificate_employee_id', 4],
      Type: [['First aid'], 'certificate_type_id', 5],
    },
  ],
  '/risks/tests/1': [
    ({ tests }) => tests[0],
    { 'Test Number': ['T-77', 'test_number'], Asset: [['L1-RIN'], 'test_asset_id', 2], Type: [['Load test'], 'test_type_id', 3] },
  ],
  '/risks/work-permits-detail?wp_code=HGT&wp_valid_sequence=2': [
    ({ permitTypes }) => permitTypes[1]['levels'].find(({ level }: Row) => level === 2),
    { Description: ['Safety', 'name'], Details: ['Looks at the ropes', 'description'] },
  ],
  '/admin/accounts-create?employee_code=E005': [
    ({ people }) => people[4],
    {
      Phone: ['+49 77', 'employee_phone'],
      'Hire date': [11, 'employee_hire_date'],
      Entity: [['H2 Packing hall'], 'employee_location_id', 6],
      'Stock scope': [['Tool store'], 'employee_sp_location_id', 103],
      Speciality: [['Hydraulics'], 'employee_speciality_id', 4],
    },
  ],
  '/maintenance/work-order-create?asset_id=3&asset=L1-FIL%20Filler%20L1': [
    ({ workOrders }) => workOrders[0],
    {
      'Work order name': ['Belt slips', 'wo_name'],
      Responsible: [['Tom Weber'], 'wo_responsible_id', 5],
      Type: [['Breakdown'], 'wo_type_id', 2],
      Priority: [['This week'], 'wo_priority_id', 3],
      Speciality: [['Hydraulics'], 'wo_speciality_id', 4],
      'Failure Time': [11, 'wo_failure_time'],
      'Target Time': [13, 'wo_target_time'], // stays when the schedule changes
      'Schedule Time': [12, 'wo_schedule_time'],
      Description: ['At the infeed', 'wo_description'],
    },
  ],
  '/maintenance/work-order-execute/1010 > Update Work Order': [
    byId(WORK.underWay),
    {
      'Failure Time': [11, 'wo_failure_time'],
      'Schedule Time': [12, 'wo_schedule_time'],
      'Target Time': [13, 'wo_target_time'],
      'Start Time': [14, 'wo_start_time'],
      Responsible: [['Tom Weber'], 'wo_responsible_id', 5],
      Type: [['Breakdown'], 'wo_type_id', 2],
      Speciality: [['Hydraulics'], 'wo_speciality_id', 4],
      'Cost Center': [['4500'], 'wo_cost_center_id', 5],
      'External Costs': ['77', 'wo_external_cost'],
    },
  ],
  '/maintenance/work-order-execute/1010 > Employees > Tom Weber': [
    (factory) => byId(WORK.underWay)(factory)['employees'][0],
    {
      Speciality: [['Hydraulics'], 'wo_employee_speciality_id', 4],
      'Allocated time': [11, 'wo_allocated_time'],
      'Allocated hours': ['01:20', 'wo_allocated_hour'],
      'Worked Time': [12, 'wo_worked_time'],
      'Worked Hours': ['02:30', 'wo_worked_hour'],
    },
    'tom',
  ],
  '/maintenance/work-order-execute/1003 > Spare Parts > SP-': [
    (factory) => byId(WORK.scheduled)(factory)['sp'][0],
    {
      'Planned Quantity': ['7', 'wo_sp_planned_quantity'],
      Remarks: ['For both sides', 'wo_sp_remarks'],
      Safe: ['1', 'wo_sp_cond_safe'],
      Acceptable: ['2', 'wo_sp_cond_ok'],
      Unfit: ['4', 'wo_sp_cond_unfit'],
    },
  ],
  '/maintenance/wo-improvement/main/705': [
    byId(705),
    {
      改善提案时间: [11, 'wo_failure_time'],
      'Schedule Time': [12, 'wo_schedule_time'],
      'Target Time': [13, 'wo_target_time'],
      指定负责人: [['Sven Olsen'], 'wo_responsible_id', 4],
    },
  ],
};
// An entry without a third element is run as martin. The addresses serve as keys and as part of
// the test names, so a second case for the same address needs a different way behind it, or it
// would replace the first.
for (const [form, [record, entries, user = 'martin']] of Object.entries(forms)) {
  test(`what is entered is stored under the name that its row has: ${form}`, async ({ app, server }) => {
    server.set({ config: { 154: '3' } }); // only technicians change worked times
    // Whatever follows the address is tapped in turn. "/maintenance/work-order-execute/1010 >
    // Employees > Tom Weber" opens the address, then Employees, then the row of Tom Weber.
    const [address, ...way] = form.split(' > ');
    await app.signIn(user, address);
    // A step may be a row, a button or a segment, and the table does not say which. If several
    // match, the first on the page is taken; that is how "SP-" opens the first spare part.
    for (const step of way) {
      const segment = app.top.locator('ion-segment-button', { hasText: step });
      await app.reachable(app.row(step).or(app.button(step)).or(segment).first()).click();
    }
    // Rows are filled in the order of the table, and this can matter: for a new work order the
    // target time is entered before the schedule time, to show that the later change leaves it
    // alone.
    for (const [label, [entered]] of Object.entries(entries)) {
      // The label must open the row, so a word further along in another row does not count. It is
      // used as a pattern, not as plain text: the \\s behind 报废原因 demands a space there and so
      // keeps that row apart from 报废原因补充, which begins with the same characters.
      const row = app.row(new RegExp(`^\\s*${label}`));
      // Two digits, a colon and two digits mean a duration. "01:20" gives "01" and "20" as groups
      // 1 and 2, while a day such as 11 or a choice from a list gives null.
      const duration = /^(\d\d):(\d\d)$/.exec(String(entered));
      // Plain text goes straight into the field of its row. Durations are texts too, but they are
      // entered in a dialog and have to get past this branch.
      if (typeof entered === 'string' && !duration) {
        await app.reachable(row.locator('input, textarea')).fill(entered);
        continue;
      }
      // What is left is a choice, a duration or a day, and for each of them the tap on the row
      // opens something to pick from.
      await row.click();
      // A tap on the entry of the list settles the choice, so no Ok follows here, unlike for
      // durations and days.
      if (Array.isArray(entered)) await app.row(entered[0]).click();
      else {
        // Group 0 of the match is the whole text, therefore i + 1: Hour gets group 1 and Minute
        // group 2.
        if (duration) for (const [i, part] of ['Hour', 'Minute'].entries()) await app.input(part).fill(duration[i + 1]);
        else await app.day(Number(entered)).click();
        // Nothing is taken over from the dialog before this tap. The label is matched in whatever
        // case it is written.
        await app.button(/^ok$/i).click();
      }
    }
    // Matches the whole label, so that a button which merely contains the word is not tapped
    // instead.
    await app.button(/^Save$/).click();
    // Finds the record anew at each call. A form that creates something has no record of its own
    // until the server has stored it: workOrders[0] is another order at first, and a record not
    // found gives the text "undefined", which simply fails that round of the poll.
    const now = () => Object.values(entries).map(([, field]) => String(record(server.factory)?.[field]));
    // Both sides are compared as text, so 77 and "77" count as equal. [['Tom Weber'],
    // 'wo_responsible_id', 5] expects "5", a plain text expects itself, and the day 11 expects any
    // date that ends in -11, since the month depends on the day of the run.
    const stored = Object.values(entries).map(([entered, , id]) =>
      typeof entered === 'number' ? expect.stringMatching(`^\\d{4}-\\d\\d-${entered}`) : String(id ?? entered),
    );
    // The fields are compared together, and the dates within one form have different days. If Sent
    // Date (12) and Returned Date (13) were swapped on their way, both places in the list would be
    // wrong.
    await expect.poll(now).toEqual(stored);
  });
}

/** How a value is entered and saved where it stands already; the row that holds it, under which name, and something else. */
const corrected: Record<
  string,
  [
    enter: (app: App, value: string) => Promise<unknown>,
    row: (factory: Server['factory']) => Row,
    field: string,
    wrong: string,
    user?: DemoUser,
  ]
> = {
  '/purchase/requisition/REQ-0068': [
    async (app, text) => {
      // Each of these functions does the whole step, entering and saving, because the test calls
      // it twice: with the wrong value and then with the former one.
      await app.input('Description').fill(text);
      await app.button('Save').click();
    },
    ({ requisitions }) => requisitions.find(({ requisition_code }) => requisition_code === 'REQ-0068')!,
    'requisition_description',
    'For line 3',
  ],
  '/operation/scraps/SC-26-001/details/21': [
    async (app, code) => {
      await app.choose('设备名称', code);
      await app.button('Save').click();
    },
    ({ operation }) => operation.scraps.rows.at(-1)!['details'][1],
    'asset_id',
    'L1-RIN',
  ],
  '/stock/receipt/REC-0034/details/3400': [
    async (app, code) => {
      // The label is tied to the start of the row, so that another row with Code somewhere in it
      // is not opened.
      await app.choose(/^\s*Code/, code);
      await app.button('Save').click();
    },
    ({ receipts }) => receipts.find(({ receipt_code }) => receipt_code === 'REC-0034')!['details'][0],
    'sp_id',
    'SP-1020', // which the server describes otherwise than the picker
  ],
  '/maintenance/permits/5': [
    async (app, text) => {
      await app.input('Remarks on the place').fill(text);
      // There is no Save to tap for this field. Leaving it is what sends the text.
      await app.page.keyboard.press('Tab');
    },
    ({ permits }) => permits[4]['details'][0]['lines'][5],
    'line_result',
    '0 %',
    'tina',
  ],
};
// The case behind this loop: the app hears nothing after a save and still holds the value it
// loaded. If it compared the next entry with that value, going back to it would look like no
// change, nothing would be sent, and the wrong value would stay on the server.
for (const [address, [enter, row, field, wrong, user = 'martin']] of Object.entries(corrected)) {
  test(`the former value is stored again when something else may have arrived: ${address}`, async ({ app, server }) => {
    const { assets, spareParts } = server.factory;
    // Finds the asset or spare part that the field refers to, by the same field name and the same
    // id. Asking whether the field exists matters: without it, a field that is unset in the row
    // would equal one that assets do not have, and a text would pass for a reference.
    const chosen = ([...assets, ...spareParts] as Row[]).find((one) => field in one && one[field] === row(server.factory)[field]);
    if (!chosen) row(server.factory)[field] = '25 %, STOP';
    const former = row(server.factory)[field];
    await app.signIn(user, address);
    // The page has to have loaded the former value before it is changed, otherwise there would be
    // nothing outdated for the app to compare with.
    await expect(app.row(/\S/)).toBeVisible();
    // POST, PUT and PATCH begin with this letter, so it does not matter which of them a form uses
    // to save. Only one answer is lost; the correction gets its own.
    server.set({ match: 'P', answer: 'lost', times: 1 });
    await enter(app, wrong);
    await expect(app.toast('not connected')).toBeVisible();
    // The request did arrive, although the user was told there is no connection. Without this
    // check, the test would also pass if nothing had ever been stored.
    expect(row(server.factory)[field]).not.toBe(former);
    // A picker is searched by code, while the row stores an id. So a reference is entered as its
    // asset_code or sp_code, and a text as it was.
    await enter(app, chosen?.['asset_code'] ?? chosen?.['sp_code'] ?? former);
    await expect.poll(() => row(server.factory)[field]).toBe(former);
  });
}

/** What each grant of the server lets its holder do. */
const grants: Record<number, [address: string, button: string]> = {
  2: ['/engineering/maintenance-plans/MP-001', 'Release work order'],
  5: ['/engineering/projects/PRJ-032', 'Add'],
  7: ['/engineering/projects/PRJ-033', 'Validate project'],
  17: ['/assets/register-list', 'Add'],
  19: ['/assets/register-movement?asset_code=L2-LAB', 'Save'],
  20: ['/assets/register-movement?asset_code=L2-LAB', 'Validation'],
  25: ['/assets/register/P%20202', 'Valid'],
  26: ['/assets/register/L3-FIL', 'Submit'],
};
// The keys of the table are numbers, but Object.entries hands them over as text. That is why the
// id of a workflow is turned into text below, and why 19 is compared as a string.
for (const [grant, [address, button]] of Object.entries(grants)) {
  test(`"${button}" on ${address} is offered to who was granted it, and to nobody else`, async ({ app, server }) => {
    const { session } = server.factory.people.find(({ login }) => login === 'martin')!;
    // The full list is kept aside before the session gets a shortened one, since the second half
    // of the test needs all the grants but this one.
    const { workflows } = session!;
    const isThis = ({ i }: Row) => String(i) === grant;
    // First with this grant alone, which shows that it is enough by itself. Later with the others
    // and without it, which shows that none of them can replace it.
    session!.workflows = workflows.filter(isThis);
    await app.signIn('martin', address);
    // The Add button of this case belongs to the Work Orders part of the project, so that has to
    // be opened first, in both halves.
    if (address.includes('PRJ-032')) await app.button(/Work Orders/).click();
    if (grant === '19') await app.input('Remarks').fill('Soon'); // there is something to save
    await expect(app.button(button)).toBeVisible();
    session!.workflows = workflows.filter((row: Row) => !isThis(row));
    // Signs in once more, so that the app starts again with the changed session.
    await app.signIn('martin', address);
    // A button counts as hidden on a page that is still empty as well. Some content must be there
    // before its absence means anything.
    await expect(app.row(/\S/)).toBeVisible();
    if (address.includes('PRJ-032')) await app.button(/Work Orders/).click();
    await expect(app.button(button)).toBeHidden();
  });
}

test('what the server has as a number is told in words', async ({ app, server }) => {
  const emil = server.factory.people.find(({ employee_name }) => employee_name === 'Emil Larsen')!;
  await app.signIn('martin');
  // One address is put together from the employee's code, so it follows the factory if that
  // changes. The address is also handed to expect, which names it when a check in this loop fails.
  for (const [address, text] of Object.entries({
    '/assets/repairables/REP-001': 'In Warehouse',
    '/assets/repairables/REP-002': 'In Work Shop',
    '/assets/instruments/TH-01': '1.Active',
    [`/admin/accounts/${emil.employee_code}`]: '0. Inactive',
  })) {
    await app.open(address);
    await expect(app.row(text), address).toBeVisible();
  }
});

test('nothing is done any more to what was cancelled', async ({ app }) => {
  await app.signIn('martin');
  for (const address of ['/assets/indicator-group/IG-0001', '/assets/calibrations/45', '/engineering/projects/PRJ-030']) {
    await app.open(address);
    // Waits for the cancelled status to be shown. The count of buttons below would otherwise be 0
    // simply because the record has not loaded.
    await expect(app.row('9. '), address).toBeVisible();
    // Only the beginning of a label is compared, so Valid also covers Validation and Validate
    // project, and Close covers Close project.
    await expect(app.top.getByRole('button', { name: /^(Add|Archive|Cancel|Close|Delete|Save|Submit|Valid)/ }), address).toHaveCount(0);
  }
});
