/*
 * Checks WorkOrderRules against tables of cases, each with settings, a work order and the expected
 * outcome. A case passes its settings to rules, which sets up a new test module, and its work
 * order to opened, which fills in whatever the case leaves out. Refusals are compared by a
 * fragment of their message key, so the rest of the wording is free to change. The user is a stub
 * with fixed rights, role and id, so the settings and the work order make the difference.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { BasicService } from '../../core/basic.service';
import { UserService } from '../../core/user.service';
import { WorkOrder, WorkOrderEmployee, WorkOrderFreeFieldValues, WorkOrderTask } from '../../services/records/work-order';
import { WorkOrderData } from './work-order-data';
import { WorkOrderRules } from './work-order-rules';

const TECHNICIAN = 3;
/**
 * The workflow grants every type but OUT. The id is a number here, while rows may carry it as
 * text.
 */
const user = {
  getWorkFlowByCode: (_: number, type: string) => (type === 'OUT' ? 0 : 1),
  getEmployeeRole: () => TECHNICIAN,
  getUserId: () => 7,
};
/**
 * Resetting the module gives each call new services, so no setting leaks from one case into the
 * next. BasicService is filled before WorkOrderRules is injected, so that anything read while the
 * rules are created already finds the settings.
 */
function rules(config: Record<number, string>, freefields: object[] = []) {
  TestBed.resetTestingModule().configureTestingModule({
    providers: [provideHttpClient(), { provide: UserService, useValue: user }],
  });
  const { basic_data } = TestBed.inject(BasicService);
  basic_data.config = Object.entries(config).map(([id, value]) => ({ id: Number(id), value }));
  // The case's own keys come last and win: a field with status 'INSP' replaces the default 1,
  // which shows it for all types.
  basic_data.freefields = freefields.map((field) => ({ module: 'wo', description: '', type: 'string', status: 1, ...field }) as never);
  return TestBed.inject(WorkOrderRules);
}
const unsigned = { base64: '', found: false, time: '', uploader: '' };
/** A work order as the server gives it; a downloaded one is the same, and says so. */
const opened = (item: object, more: object, isCopy = false): WorkOrderData => ({
  item: Object.assign(new WorkOrder(), item),
  wo_feedback: [],
  documents: [],
  tasks: [],
  permits: [],
  attachments: [],
  sp: [],
  employees: [],
  acceptance: unsigned,
  authorization: unsigned,
  wo_freefields: new WorkOrderFreeFieldValues(),
  sop_plans: [],
  sop_wos: [],
  previous_wos: [],
  son_wos: [],
  apiVersion: 2,
  isCopy,
  ...more,
});

/**
 * One permit for each number: permits(6, 2) gives a finished one and one that is still open, which
 * is enough to refuse a start.
 */
const permits = (...statuses: number[]) => ({ permits: statuses.map((permit_status) => ({ permit_status })) });
const needs = (asset_authorisation_required: number) => ({ asset_authorisation_required });
it.each([
  ['nothing asked for', {}, {}, undefined],
  ['it pauses', { wo_status: 4 }, {}, undefined],
  ['it is under way', { wo_status: 5 }, {}, 'LOOK_AGAIN'],
  ['a reminder only', needs(1), {}, undefined],
  ['nobody has signed', needs(2), {}, 'NOT_AUTHORIZED_YET'],
  ['somebody has signed', needs(2), { authorization: { ...unsigned, uploader: 'E002 Martin Keller' } }, undefined],
  ['no permit', needs(3), {}, 'NO_PERMIT_FINISHED_YET'],
  ['a cancelled permit', needs(3), permits(9), 'NO_PERMIT_FINISHED_YET'],
  ['a finished permit', needs(3), permits(6, 9), undefined],
  ['another was sent back', needs(3), permits(6, 2), 'NO_PERMIT_FINISHED_YET'],
  ['an open permit that nobody asked for', {}, permits(0), 'PERMITS_ARE_STILL_OPEN'],
  ['a procedure at 60 %', { asset_sop_id: 7 }, { sop_wos: [{ rate: 100 }, { rate: 60 }] }, 'SOP_NOT_FINISHED'],
  ['the asset has no procedures any more', { asset_sop_id: null }, { sop_wos: [{ rate: 60 }] }, undefined],
])('what stops a start: %s', (_, item, more, reason) => {
  // A copy must give the same answer as the original, since startRefusal doesn't look at isCopy.
  for (const isCopy of [false, true]) {
    const refusal = rules({}).startRefusal(opened(item, more, isCopy));
    if (reason) expect(refusal).toContain(reason);
    else expect(refusal).toBeUndefined();
  }
});

/**
 * An id for all four steps of the analysis; a case clears one of them to make it incomplete.
 */
const analysed = {
  wo_failure_mode_id: 1,
  wo_failure_mechanism_subdivision_id: 2,
  wo_failure_cause_subdivision_id: 3,
  wo_maintenance_activity_id: 4,
};
const repair = { wo_status: 5, type_type: 'CORR', type_code: 'BR', ...analysed };
const planned = { wo_status: 5, type_type: 'PREV', type_code: 'PM' };
/**
 * Each pair is one person's date and hours. Null in either place means that this person's time is
 * not filled in.
 */
const worked = (...clocks: [string | null, string | null][]) => ({
  employees: clocks.map(([wo_worked_time, wo_worked_hour]) => Object.assign(new WorkOrderEmployee(), { wo_worked_time, wo_worked_hour })),
});
/**
 * Each array is a group of tasks and each number a result: tasks([1], [2, 0]) has one task without
 * a result, in the second group.
 */
const tasks = (...codes: number[][]) => ({
  tasks: codes.map((group) => ({ rows: group.map((task_result_code) => Object.assign(new WorkOrderTask(), { task_result_code })) })),
});
/**
 * A repair of type OUT whose last analysis step is 0, which counts as not filled in.
 */
const open = { ...repair, wo_status: 4, type_code: 'OUT', wo_maintenance_activity_id: 0 };
/**
 * With these settings the first case meets every obstacle that a repair without people can have.
 * An empty list of people gives NO_EMPLOYEE but not WORK_HOUR, because every() is true for no
 * rows, and TASKS is left to planned work.
 */
const strict = { 6: '1', 7: '0,1', 21: 'OUT', 35: 'OUT', 97: 'OUT' };
it.each([
  ['everything, in this order', strict, open, {}, '外协 ANALYSIS FEEDBACK MANDATORY REQUIRED_FIELD NO_EMPLOYEE PICTURE'],
  ['nothing', {}, repair, {}, ''],
  ['a step that is hidden', { 11: '1,1,1,0' }, { ...repair, wo_maintenance_activity_id: 0 }, {}, ''],
  ['a type that is not analysed', { 21: 'CM,PM' }, { ...repair, wo_failure_mode_id: null }, {}, ''],
  ['a comment, analysed or not', { 21: '0', 27: '2,0,0,0' }, repair, {}, 'ANALYSIS'],
  ['a comment of blanks', { 21: '0', 27: '2,0,0,0' }, repair, { wo_freefields: { wo_failure_mode_comment: '  ' } }, 'ANALYSIS'],
  ['planned work needs neither, nor losses', { 6: '1', 7: '0,3', 21: '1', 27: '2,2,2,2' }, planned, tasks([1, 4]), ''],
  ['one task without a result', {}, planned, tasks([1], [2, 0]), 'TASKS'],
  ['tasks that nobody asks for', { 22: '0' }, planned, tasks([0]), ''],
  ['tasks of a repair', {}, repair, tasks([0]), ''],
  ['a downtime that was cleared', { 7: '0,1' }, { ...repair, wo_downtime: '' }, {}, 'REQUIRED_FIELD'],
  ['no losses at all', { 7: '0,2', 8: 'pc' }, { ...repair, wo_prod_losses: 0 }, {}, ''],
  ['one of two people has no hours', { 35: '1' }, repair, worked(['2026-03-01', '01:00'], ['2026-03-01', null]), 'WORK_HOUR'],
])('what stops a finish: %s', (_, config, item, more, reasons) => {
  // The first field is required for OUT alone, so it stops just the first case. The second is
  // required everywhere but shown for INSP only, and must never stop anything.
  const fields = [
    { name: 'wo_ff_3', required: 'OUT' },
    { name: 'wo_ff_4', required: 1, status: 'INSP' }, // not shown here
  ];
  const obstacles = rules(config as Record<number, string>, fields).finishObstacles(opened(item, more));
  // Splitting '' gives [''], so without the filter a case with no reasons would expect one
  // obstacle.
  const wanted = reasons.split(' ').filter(Boolean);
  // A message that contains the fragment at its position is replaced by it, any other stays whole.
  // This way order and number are checked together, and a failure shows the real message.
  expect(obstacles.map(({ message }, i) => (message.includes(wanted[i]) ? wanted[i] : message))).toEqual(wanted);
  // Missing hours are the one obstacle the user may pass after being asked.
  expect(obstacles.filter(({ asks }) => asks)).toHaveLength(reasons.includes('WORK_HOUR') ? 1 : 0);
});

// The levels count from 1 without gaps: with two levels, a signature on the second alone is not
// enough. Zero or undefined levels leave nothing to sign.
it.each([
  [0, [], true],
  [undefined, [], true],
  [2, [1], false],
  [2, [1, 2], true],
  [2, [2], false],
])('%s levels, signed: %j', (type_nb_valid, signed, valid) => {
  const fields = Object.fromEntries(signed.map((level) => [`wo_valid${level}_by`, 'E001 Rosa Blum']));
  expect(rules({}).isValidated(opened({ type_nb_valid }, { wo_freefields: fields }))).toBe(valid);
});

// Corrective work is accepted by default. Setting 89 at '0' turns that off, yet a type named in
// setting 1 still needs the signature; '1' there covers all planned work.
it.each([
  [{}, 'CORR', 'CM', true],
  [{ 89: '0' }, 'CORR', 'BR', false],
  [{ 89: '0', 1: 'BR' }, 'CORR', 'BR', true],
  [{ 1: '1' }, 'PREV', 'PM', true],
  [{ 1: 'INSP' }, 'PREV', 'PM', false],
])('%j: the requester signs for a %s work order of type %s: %s', (config, type_type, type_code, signs) => {
  expect(rules(config as Record<number, string>).mustBeAccepted({ type_type, type_code })).toBe(signs);
});

// The first number decides what is shown: 1 hides the downtime, 2 the losses, 3 both. lossFields
// returns both fields each time and marks them hidden, hence the filter.
it.each([
  ['0,0', 'wo_downtime wo_prod_losses'],
  ['1,0', 'wo_prod_losses'],
  ['2,0', 'wo_downtime'],
  ['3,0', ''],
])('losses with "%s": %s', (setting, shown) => {
  const fields = rules({ 7: setting }).lossFields(new WorkOrder());
  expect(
    fields
      .filter(({ hidden }) => !hidden)
      .map(({ key }) => key)
      .join(' '),
  ).toBe(shown);
});

it('only finished work is confirmed, and by whom the workflow alone lets do it not on a copy', () => {
  const may = (wo_status: number, isCopy = false) => rules({}).mayConfirm(opened({ wo_status, type_code: 'CM' }, {}, isCopy));
  expect([5, 6, 7, 8, 9].filter((status) => may(status))).toEqual([6, 7]);
  expect(may(6, true)).toBe(false);
  // The stub answers 0 for OUT, and without settings the role must not grant it either.
  expect(rules({}).mayConfirm(opened({ wo_status: 6, type_code: 'OUT' }, {}))).toBe(false); // not granted for its type
});

/**
 * One level to sign and no signature. With a procedure at 60 the refusal names the procedure, so
 * that check has to come before the levels; at 100 the missing signature is reported.
 */
const procedure = { asset_sop_id: 7, type_nb_valid: 1 };
it.each([
  ['nothing', {}, {}, {}, undefined],
  ['a procedure, before its levels', {}, procedure, { sop_wos: [{ rate: 60 }] }, 'SOP_NOT_FINISHED'],
  ['a level that nobody has signed', {}, procedure, { sop_wos: [{ rate: 100 }] }, 'NOT_FULLY_VALIDATED'],
  ['it is his own work', { 117: '1' }, { is_finisher: 1 }, {}, 'OWN_WORK'],
  ['his own work, where that is no matter', {}, { is_finisher: 1 }, {}, undefined],
])('what stops a confirmation: %s', (_, config, item, more, reason) => {
  const refusal = rules(config).confirmRefusal(opened({ wo_status: 6, ...item }, more));
  if (reason) expect(refusal).toContain(reason);
  else expect(refusal).toBeUndefined();
});

// Without settings all roles may change everything. Setting 109 is about the user's own rows:
// '2,3' includes the technician's 3, '2' does not.
it.each([
  [{}, 'own others parts'],
  [{ 108: '2', 109: '2,3', 110: '2' }, 'own'],
  [{ 108: '3', 109: '2', 110: '3' }, 'others parts'],
])('with the roles %j a technician changes: %s', (config, rows) => {
  const may = rules(config);
  // The own row has '7' as text against the user's number 7, so the ids have to be compared as
  // strings.
  const row = (employee_id: unknown) => Object.assign(new WorkOrderEmployee(), { employee_id });
  const found = { own: may.mayEdit(row('7')), others: may.mayEdit(row(8)), parts: may.mayAddSpareParts };
  // flatMap drops what is not allowed, because an empty array adds nothing, and keeps the names in
  // the order of found.
  expect(Object.entries(found).flatMap(([name, isAllowed]) => (isAllowed ? name : []))).toEqual(rows.split(' '));
});
