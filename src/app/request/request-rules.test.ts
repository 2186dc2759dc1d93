/*
 * Checks which actions a user gets on a request, when a work order can be scheduled, and what the
 * request form shows and starts with. Each case builds its own session from configuration items
 * and rights, then asks the real services. The order matters: `session` resets the injector first,
 * the master data is filled in next, and only then are the services under test injected. Expected
 * results are short strings, so that a table row reads as one situation.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { BasicService } from '../core/basic.service';
import { DialogService } from '../core/dialog.service';
import { TranslationService } from '../core/translation.service';
import { UserService } from '../core/user.service';
import { MaintenanceRequest, RequestSchedule } from './request';
import { requestChoices } from './request-choices';
import { RequestLogicService } from './request-logic.service';
import { RequestSettings } from './request-settings';

const ME = 7;

/** A session with these configuration items and workflow rights. */
function session(config: Record<number, string>, workflows: Record<number, number> = {}) {
  // Empty objects are enough to satisfy injection; a case that really called a dialog or a
  // translation would fail.
  const unused = [DialogService, TranslationService].map((provide) => ({ provide, useValue: {} }));
  // The reset drops the services of the previous case, so no cached settings or user leak into the
  // next one.
  TestBed.resetTestingModule().configureTestingModule({ providers: [provideHttpClient(), unused] });
  const basic = TestBed.inject(BasicService);
  basic.basic_data.config = Object.entries(config).map(([id, value]) => ({ id: Number(id), value }));
  const rights = Object.entries(workflows).map(([i, v]) => ({ i: Number(i), v }));
  // The cast allows a user with only the properties that these cases need.
  TestBed.inject(UserService).setUser({ id: ME, workflows: rights, jsWorkflows: [{ page_id: 2, valid_id: 22 }] } as any);
  return basic;
}

describe('what may be done with a request', () => {
  // `as const` keeps the literal names, so that `logic[action]` is known to be a method taking an
  // opened request.
  const actions = ['showEditButton', 'showPreValidButton', 'showValidButton', 'showDeclineButton', 'canConfirm'] as const;
  // Workflow number to level, the form in which `session` expects its rights.
  const validator = { 1: 1 };
  const prevalidator = { 35: 1 };
  const mine = { mr_requester_id: ME };
  // The literal type of `mr_status` is kept because a plain number is wider than the status
  // values.
  const done = { mr_status: 6 as const, wo_status: 6, type_type: 'CORR', type_code: 'CM' };
  // The columns are title, configuration, workflows, record, overrides and the expected actions.
  // Rows without `mr_status` rely on a new request starting as created. The pre-validator with one
  // step gets 'Edit' alone: editing asks only for his right, while pre-validating, and declining
  // through it, also need the two-step setting.
  it.each([
    ['requester', {}, {}, mine, {}, 'Edit Decline'],
    ['requester, pre-validated', { 105: '1' }, {}, { ...mine, mr_status: 1 }, {}, 'Decline'],
    ['validator, one step', {}, validator, {}, {}, 'Edit Valid Decline'],
    ['validator, two steps, first open', { 105: '1' }, validator, {}, {}, 'Edit'],
    ['validator, two steps, second open', { 105: '1' }, validator, { mr_status: 1 }, {}, 'Edit Valid Decline'],
    ['pre-validator, two steps', { 105: '1' }, prevalidator, {}, {}, 'Edit PreValid Decline'],
    ['pre-validator, two steps, first given', { 105: '1' }, prevalidator, { mr_status: 1 }, {}, ''],
    ['pre-validator, one step', {}, prevalidator, {}, {}, 'Edit'],
    ['validator, refused for this request', {}, validator, { mr_status: 1 }, { override_valid: 0 }, ''],
    ['nobody, granted for this request', {}, {}, {}, { override_valid: 1 }, 'Edit Valid Decline'],
    ['requester of finished work', { 49: '1' }, {}, { ...mine, ...done }, {}, 'canConfirm'],
    ['requester, other types only', { 49: 'PM,INSP' }, {}, { ...mine, ...done }, {}, ''],
    ['confirmer of corrective work', {}, { 10: 1 }, done, {}, 'canConfirm'],
    ['confirmer of preventive work', {}, { 9: 1 }, done, {}, ''],
    ['confirmer, confirmed work order', {}, { 10: 1 }, { ...done, wo_status: 7 }, {}, 'canConfirm'],
    ['confirmer, cancelled work order', {}, { 10: 1 }, { ...done, wo_status: 9 }, {}, ''],
  ])('%s', (_, config, workflows, record, overrides, expected) => {
    session(config, workflows).basic_data.confirm_types = ['CM'];
    // Injected after `session`, so that whatever the services read on creation comes from this
    // row's configuration.
    const logic = TestBed.inject(RequestLogicService);
    const open = { ...overrides, attachments: [], item: new MaintenanceRequest({ mr_id: 1, ...(record as object) }) };
    // 'showValidButton' shortens to 'Valid', while 'canConfirm' has nothing to strip. The result
    // follows the order of `actions`, and so must the expected strings.
    const offered = actions.filter((action) => logic[action](open)).map((action) => action.replace(/show|Button/g, ''));
    expect(offered.join(' ')).toBe(expected);
  });
});

it.each([
  ['a plan', {}, true],
  ['nobody is responsible', { wo_responsible_id: 0 }, false],
  ['no start', { wo_schedule_time: '' }, false],
  ['no target', { wo_target_time: null }, false],
])('%s: it can be scheduled, or not', (_, missing, expected) => {
  session({});
  // The plan is complete until `missing`, spread last, replaces one value; each failing row thus
  // fails for that value alone.
  const plan = { wo_responsible_id: 5, wo_schedule_time: '2026-03-01 08:00:00', wo_target_time: '2026-03-01 10:00:00', ...missing };
  expect(TestBed.inject(RequestLogicService).canSchedule(new RequestSchedule(plan))).toBe(expected);
});

describe('the form of a request', () => {
  // `more` comes last, so a case can add `is_default` or override `in_mr`.
  const code = (id: number, more = {}) => ({ id, code: `C${id}`, name: `Name ${id}`, in_mr: 1, ...more });
  const none = { corr: [], prev: [], imp: [] };
  /** Shown groups and details, the required ones in capitals. */
  const form = (config: Record<number, string>, types = [code(1), code(2)], priorities = [code(3), code(4)]) => {
    // Must come before `requestChoices` runs, which would otherwise find no types, priorities or
    // specialities of this case.
    Object.assign(session(config).basic_data, {
      types: { ...none, corr: types },
      priorities: { ...none, corr: priorities },
      specialities: [code(5), code(6)],
    });
    // Lets the function call `inject` outside a constructor.
    const choices = TestBed.runInInjectionContext(requestChoices);
    const { impact, failureMode, errorMessage, descriptionRequired } = TestBed.inject(RequestSettings);
    const mark = (name: string, required: boolean) => (required ? name.toUpperCase() : name);
    const shown = [
      ...choices.filter((choice) => choice.shown).map(({ kind, required }) => mark(kind, required)),
      ...Object.entries({ impact, failureMode, errorMessage })
        .filter(([, detail]) => !detail.hidden)
        .map(([name, { required }]) => mark(name, required)),
      mark('description', descriptionRequired),
    ];
    // A group without a preset becomes null, which keeps the three positions fixed: type,
    // priority, speciality.
    return { shown: shown.join(' '), preset: choices.map(({ preset }) => preset?.id ?? null) };
  };

  // Item 52 holds one entry for each detail, in the order impact, failureMode, errorMessage.
  // '2,2,2' leaves impact in small letters because only item 33 makes it required, and '1,1,1'
  // hides it even when item 33 is set.
  it.each([
    [{}, 'TYPE PRIORITY impact failureMode errorMessage description'],
    [{ 10: '1', 34: '1', 77: '2' }, 'TYPE priority speciality impact failureMode errorMessage DESCRIPTION'],
    [{ 10: '2', 138: '1' }, 'TYPE SPECIALITY impact failureMode errorMessage description'],
    [{ 33: '1' }, 'TYPE PRIORITY IMPACT failureMode errorMessage description'],
    [{ 52: '1,1,1', 33: '1' }, 'TYPE PRIORITY description'],
    [{ 52: '2,2,2' }, 'TYPE PRIORITY impact FAILUREMODE ERRORMESSAGE description'],
    [{ 52: '2,0,2', 33: '1' }, 'TYPE PRIORITY IMPACT failureMode ERRORMESSAGE description'],
  ])('%j shows %s', (config, shown) => {
    expect(form(config as Record<number, string>).shown).toBe(shown);
  });

  // `undefined` brings in the default lists of two entries, so nothing is preset merely for being
  // the only choice. Of the two usual priorities, 3 and 4, the later one is expected.
  it.each([
    ['nothing told', {}, undefined, undefined, [null, null, null]],
    ['the settings name a type and a speciality', { 125: '2', 90: '6' }, undefined, undefined, [2, null, 6]],
    ['a type that is not offered', { 125: '9' }, undefined, undefined, [null, null, null]],
    ['one of each', {}, [code(1)], [code(3)], [1, 3, null]],
    ['two usual priorities', {}, undefined, [code(3, { is_default: 1 }), code(4, { is_default: 1 })], [null, 4, null]],
  ])('%s: a new request starts with it', (_, config, types, priorities, preset) => {
    expect(form(config as Record<number, string>, types, priorities).preset).toEqual(preset);
  });
});
