import { FreeFieldDefinition } from '../../core/basic.service';
import { PermitLine, PermitSignature, PermitStatus } from './permit';
import { freeFieldsOf, isDue, isMissing, isValidator, lastTurn, mayFill } from './permit-rules';

it.each<[status: unknown, required: unknown, wp_code: string, shown: number[]]>([
  ['1', '0', 'HOT', [0]],
  [1, 1, 'HOT', [1]],
  ['0', '1', 'HOT', []],
  [0, '1', 'HOT', []],
  ['HOT,CONF', 'CONF', 'HOT', [0]],
  ['HOT,CONF', 'HOT', 'HOT', [1]],
  ['HOT', '1', 'CONF', []],
  ['1', 'HOT,CONF', 'ELEC', [0]],
  ['WP10,WP2', '0', 'WP1', [0]],
])('a free field shown for %s and required for %s, on a permit of the kind %s', (status, required, wp_code, shown) => {
  const definition = { name: 'permit_ff_1', status, required } as FreeFieldDefinition;
  expect(freeFieldsOf([definition], wp_code).map((field) => field.required)).toEqual(shown);
  expect(definition.required).toBe(required);
});

const statuses: PermitStatus[] = [0, 2, 5, 6, 9];
const openAt = (test: (permit_status: PermitStatus) => boolean) => statuses.filter(test);

it.each<[type: PermitLine['line_type'], turn: number, open: number[]]>([
  ['text', 1, []],
  ['date_time', 1, []],
  ['select', 1, [0, 2, 5]],
  ['checkbox', 1, [0, 2, 5]],
  ['text', 2, [0, 2, 5]],
  ['employee', 2, [0, 2, 5]],
  ['text', 3, []],
  ['checkbox', 3, []],
])('a line of level 2 (%s) while level %i has its turn', (line_type, permit_wp_next_sequence, open) => {
  const line = { line_type, line_sequence: 2 };
  expect(openAt((permit_status) => mayFill(line, { permit_status, permit_wp_next_sequence }))).toEqual(open);
});

it.each([
  [1, 2, []],
  [2, 2, [5]],
  [3, 2, []],
])('level 2 is decided while level %i of %i has its turn', (permit_wp_next_sequence, wp_level, open) => {
  expect(openAt((permit_status) => isDue({ level: 2 }, { permit_status, permit_wp_next_sequence, wp_level }))).toEqual(open);
});

it.each<[turn: number | null, accepted: number[], last: number]>([
  [3, [1, 2], 3],
  [1, [1, 2], 1], // moved back: both sign again
  [3, [2], 1],
  [null, [1], 2],
])('with the turn at %s, after acceptances of %j, it can be moved up to level %i', (permit_wp_next_sequence, accepted, last) => {
  const details = [1, 2, 3].map((level) => {
    const signature_result = accepted.includes(level) ? 6 : 2;
    return { level, signatures: [{ signature_result } as PermitSignature] };
  });
  expect(lastTurn({ permit_wp_next_sequence, wp_level: 3 }, details)).toBe(last);
});

it('its validators decide, however the server writes their ids', () => {
  const validators = [{ validator_id: 1, validator_employee_id: '3', employee_name: '' }];
  expect([3, 1].map((user) => isValidator({ validators }, user))).toEqual([true, false]);
});

it.each<[result: PermitLine['line_result'], missing: boolean]>([
  [null, true],
  ['', true],
  [[], true],
  [[1], false],
  ['None', false],
])('the answer %j to a question that needs one', (line_result, missing) => {
  const line = { line_result, line_is_required: 1 } as PermitLine;
  expect(isMissing(line)).toBe(missing);
  expect(isMissing({ ...line, line_is_required: 0 })).toBe(false);
});
