import { makeApproval, sign, transfer, withdraw } from '../approval';
import { label, now, pick, Row } from '../rows';
import type { Call } from '../store';
import type { Person } from './people';

const field = (text: string, i: number): Row => {
  const [name, translation_key, type = 'text', marks = ''] = text.split(':');
  const is = (mark: string) => (marks.includes(mark) ? 1 : 0);
  return {
    ...{ name, translation_key, type, tab_id: null, tab_status: 1, field_order: i + 1 },
    ...{ status: 1 - is('hidden'), required: is('required'), readonly: is('locked') },
  };
};
/** One page as the customer has laid it out: each field with its label, type and marks. */
export const layout = (fields: string, more: Record<string, Row[]> = {}): Record<string, Row[]> => ({
  buttons: [],
  fields: fields.split(',').map(field),
  tabs: [{ id: 21, name: 'detail', description: 'Points to check', status: 1 }],
  ...more,
});
/** What the documents about equipment, new or in use, are made with. */
export function documentMakers(people: Person[], locations: Row[]) {
  const [, martin, tina] = people;
  const longName = people.find(({ employee_name }) => employee_name.split(' ').length > 2)!;

  const by = (employee_id: unknown) => ({ user: pick(people, 'employee_id', employee_id), factory: { people } }) as Call;
  /** What has happened to a document until it came to its status; `level`: whose turn it is in one that is being decided. */
  const bring = (approval: Row, status: number, level: number) => {
    const answer = (result: number, remarks: string) => {
      const step = approval.steps[approval.next_level - 1];
      sign(approval, { level: step.level, result, remarks }, by(step.employees[0].id));
    };
    const agreeUpTo = (last: number) => {
      while (approval.next_level < last) answer(1, approval.next_level % 2 ? '' : 'Fits the plan for this year.');
    };
    if (status === 1 || status === 2) {
      agreeUpTo(2);
      answer(2, 'Two offers for comparison are missing.');
    }
    if (status === 2) {
      agreeUpTo(2);
      transfer(approval, { level: 2, transfer_to: longName.employee_id }, by(tina.employee_id));
      withdraw(approval, by(martin.employee_id));
    }
    if (status === 5) agreeUpTo(level);
    if (status === 6) agreeUpTo(approval.steps.length + 1);
    approval.history.forEach((entry: Row, i: number) => (entry.added_time = now(i - approval.history.length, '10:15:00')));
    return approval;
  };

  /** Levels by name, role and validators. The creator of a new document chooses them from the second level on. */
  type Level = [name: string, role: Row | undefined, ...validators: Person[]];
  const approvals = (levels: Level[]) => {
    const make = (chosen: boolean) =>
      makeApproval(levels.map(([name, role, ...all], i) => ({ name, roles: role && [role], validators: chosen || !i ? all : [] })));
    return { blank: () => make(false), at: (status: number, level: number) => bring(make(true), status, level) };
  };
  /** What all documents carry. */
  const head = (i: number, code: string, name: string, status: number, creator = martin): Row => {
    const department = locations[1 + (i % (locations.length - 1))];
    return {
      id: i,
      code,
      name,
      status,
      promoter_id: creator.employee_id,
      promoter: label(creator, 'employee_'),
      promoter_dep_id: department.location_id,
      promoter_department: department.location,
      added_by: label(creator, 'employee_'),
      added_by_id: creator.employee_id,
      added_time: now(i - 60, '08:20:00'),
      updated_by: '',
      updated_time: '',
    };
  };
  const day = (days: number) => now(days).slice(0, 10);
  const newestFirst = (count: number, make: (i: number) => Row) => Array.from({ length: count }, (_, i) => make(count - i));
  return { by, approvals, head, day, newestFirst };
}
