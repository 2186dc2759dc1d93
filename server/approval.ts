import { label, now, Row } from './rows';
import { Call, done, Refused } from './store';

// The approval that the documents of equipment and the outsourcing of work orders go through: levels, each with its validators.

interface Level {
  name: string;
  /** Whose members may be chosen; none: everybody. */
  roles?: Row[];
  validators?: Row[];
}
const named = (person: Row) => ({ id: person.employee_id, label: label(person, 'employee_') });
const isValidator = (level: Row, { user }: Pick<Call, 'user'>) => level.employees.some(({ id }: Row) => id === user.employee_id);

export const makeApproval = (levels: Level[]): Row => ({
  next_level: 1,
  steps: levels.map(({ name, roles = [], validators = [] }, i) => ({
    level: i + 1,
    name,
    roles: roles.map((role) => ({ id: role.id, label: role.name })),
    employees: validators.map(named),
    signatures: [],
  })),
  list: [],
  history: [],
});

/** As the app reads it. */
export const approvalView = ({ next_level, steps, list, history }: Row): Row => ({
  state: { next_level },
  list,
  steps: steps.map((level: Row) => ({ ...level, employees_id: level.employees.map(({ id }: Row) => id) })),
  history,
});

const levelOf = (approval: Row, number: unknown): Row => {
  const level = approval.steps.find((step: Row) => step.level === number);
  if (!level) throw new Refused(404);
  return level;
};
/** Adds to the history; a signature also stands in the lists of signatures. */
const remember = (approval: Row, call: Call, more: Row): Row => {
  const { user: added_by, time: added_time } = done(call);
  const entry = { type: 'signature', employee_id: call.user.employee_id, remarks: '', transfer_to: '', added_by, added_time, ...more };
  approval.history.push(entry);
  return entry;
};
/** From the first level on everybody signs anew. */
const restart = (approval: Row) => {
  approval.next_level = 1;
  for (const level of approval.steps) level.signatures = [];
};

/** Whether somebody is asked to sign now; whether he has signed before. */
export const isAsked = (approval: Row, call: Call): boolean =>
  approval.steps.some((level: Row) => level.level === approval.next_level && isValidator(level, call));
export const hasSigned = (approval: Row, { user }: Call): boolean =>
  approval.list.some(({ employee_id }: Row) => employee_id === user.employee_id);

export function addValidator(approval: Row, { level, employee_id }: Row, call: Call): Row {
  const { employees } = levelOf(approval, level);
  const person = call.factory.people.find((p) => p.employee_id === employee_id);
  if (!person) throw new Refused(404);
  if (!employees.some(({ id }: Row) => id === employee_id)) employees.push(named(person));
  return done(call);
}
export function removeValidator(approval: Row, { level, employee_id }: Row, call: Call): Row {
  const step = levelOf(approval, level);
  step.employees = step.employees.filter(({ id }: Row) => id !== employee_id);
  return done(call);
}

/** Agrees with the present level or declines it. `withPassword`: the validator has to say who he is. */
export function sign(approval: Row, { level, result, remarks, esignature }: Row, call: Call, withPassword = false): Row {
  const step = levelOf(approval, level);
  const { employee_id, login, password } = call.user;
  if (level !== approval.next_level || !isValidator(step, call))
    throw new Refused(412, { message: 'This level is not yours to sign now.' });
  if (withPassword && (esignature.login !== login || esignature.password !== password)) {
    throw new Refused(412, { message: 'Account or password is wrong.' });
  }
  const signature = remember(approval, call, { level, name: step.name, remarks, result });
  approval.list.push(signature);
  if (result === 1) {
    step.signatures.push(signature);
    approval.next_level++;
  } else restart(approval);
  const completed = approval.next_level > approval.steps.length;
  return done(call, { employee_id, workflow: { next_level: approval.next_level, completed } });
}

/** What waits for somebody's decision stands in his list, until it is decided: then nobody is asked. */
export function ask({ factory: { approvals } }: Call, record: Row, employee_id?: unknown) {
  const known = approvals.findIndex(({ type, record_code }) => type === record.type && record_code === record.record_code);
  if (known >= 0) approvals.splice(known, 1);
  if (employee_id) approvals.push({ ...record, employee_id: Number(employee_id), record_status: 5, time: now() });
}

/** The creator takes his record back. */
export function withdraw(approval: Row, call: Call) {
  restart(approval);
  remember(approval, call, { type: 'return', level: 0, name: '', result: 0 });
}

/** A validator hands his level to somebody else. */
export function transfer(approval: Row, { level, transfer_to }: Row, call: Call): Row {
  const step = levelOf(approval, level);
  if (step.employees.some(({ id }: Row) => id === transfer_to))
    throw new Refused(412, { message: 'This colleague signs the level already.' });
  addValidator(approval, { level, employee_id: transfer_to }, call);
  removeValidator(approval, { level, employee_id: call.user.employee_id }, call);
  const { label: to } = step.employees.find(({ id }: Row) => id === transfer_to);
  remember(approval, call, { type: 'transfer', level, name: step.name, transfer_to: to, result: 0 });
  return { workflow: approvalView(approval) };
}
