/*
 * Checks the approval rules against hand-made levels and records: who may sign, transfer or choose
 * validators, and which signatures `prepared` keeps. Two small factories build the data, so a
 * table row names only what matters for its case. Ids appear as numbers and as texts, since the
 * rules must treat both alike.
 */
import { ApprovalWorkflow, WorkflowStep, canChooseValidators, canSign, canTransfer, prepared } from './workflow';

const [ME, CREATOR] = [7, 2];
/**
 * `signed` lists verdicts, each given by ME: `level(2, [1])` is a second level that ME validates
 * and has agreed with, `level(2, [2])` one he has declined.
 */
const level = (number: number, signed: number[] = [], validators = [ME]): WorkflowStep => ({
  level: number,
  name: `Level ${number}`,
  roles: [],
  employees: [],
  employees_id: validators,
  signatures: signed.map((result) => ({ employee_id: ME, result })) as WorkflowStep['signatures'],
});
const workflow = (next_level: number, steps: WorkflowStep[]): ApprovalWorkflow => ({ state: { next_level }, steps, list: [], history: [] });

describe('who signs a level, hands it on, and chooses its validators', () => {
  it.each([
    ['his level', 5, 2, level(2), 'sign transfer'],
    ['his level, ids as texts', 5, 2, level(2, [], ['7' as any]), 'sign transfer'],
    ['somebody else’s', 5, 2, level(2, [], [8]), ''],
    ['a later one', 5, 2, level(3), 'transfer'],
    ['one that is passed', 5, 3, level(2), ''],
    ['one he has agreed with', 5, 2, level(2, [1]), ''],
    ['one he has declined', 5, 2, level(2, [2]), 'sign transfer'],
    ['the first, signed already', 5, 1, level(1, [1]), 'sign'],
    ['a document that nobody has submitted', 2, 1, level(1), ''],
    ['an approved one', 6, 2, level(2), ''],
  ])('%s', (_, status, next_level, step, expected) => {
    const record = { id: 1, code: 'A', status, added_by_id: CREATOR, workflow: workflow(next_level, [step]) };
    const may = { sign: canSign(record, step, ME), transfer: canTransfer(step, status, next_level, ME) };
    // Allowed actions are gathered in the order of `may`, so a row must say 'sign transfer', not
    // the reverse. An empty text splits into `['']`, which the filter turns into `[]`: nothing
    // allowed.
    expect(Object.entries(may).flatMap(([action, allowed]) => (allowed ? [action] : []))).toEqual(expected.split(' ').filter(Boolean));
  });

  it.each([
    [CREATOR, 0, 2, true],
    [String(CREATOR), 2, 3, true],
    [CREATOR, 1, 1, false],
    [CREATOR, 4, 2, false],
    [ME, 0, 2, false],
  ])('user %s, status %s, level %s', (user, status, number, expected) => {
    expect(canChooseValidators({ id: 1, code: 'A', status, added_by_id: CREATOR }, level(number), user)).toBe(expected);
  });
});

it('back at the first level, what was signed counts no longer', () => {
  const steps = [level(1, [1]), level(2, [1])];
  expect(prepared(workflow(2, steps)).steps).toEqual(steps);
  // Level 2 loses its signature as well, not only the level that is next.
  expect(prepared(workflow(1, steps)).steps.map(({ signatures }) => signatures)).toEqual([[], []]);
  expect(prepared(undefined).steps).toEqual([]);
});
