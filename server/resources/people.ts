/*
 * Serves employees with their specialities, locations, passwords, planned work and notifications.
 * The people array is the shared state: entries show it and special handlers change its rows.
 * Passwords arrive encrypted with a public key that is handed out with the employee's sections,
 * and open reverses this with the private half of the same pair.
 */
import { constants, generateKeyPairSync, privateDecrypt } from 'node:crypto';
import type { Factory } from '../factory';
import { roles } from '../factory/people';
import { flat, label, now, pick, Row } from '../rows';
import { Area, Call, done, Entry, find, Special } from '../store';

/** Seals passwords on their way to this server; made when first asked for. */
let keys: { publicKey: string; privateKey: string } | undefined;
/**
 * The pair is made once and then kept in memory, since both halves must match. After a restart a
 * new pair is made, and a public key fetched before no longer fits.
 */
const sealing = () =>
  (keys ??= generateKeyPairSync('rsa', {
    modulusLength: 2048,
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  }));

/** Node no longer takes the padding off by itself: 0, 2, filler, 0, text. */
function open(sealed: unknown): string | undefined {
  try {
    // Without padding handling the result is the whole block, filler included, which the next line
    // has to cut.
    const bytes = privateDecrypt({ key: sealing().privateKey, padding: constants.RSA_NO_PADDING }, Buffer.from(String(sealed), 'base64'));
    // The search starts at index 2 to pass over the leading 0. For 0, 2, 9, 9, 0 and then text, it
    // finds index 4 and the text starts at 5.
    return JSON.parse(bytes.subarray(bytes.indexOf(0, 2) + 1).toString()).password;
  } catch {
    // Input that cannot be decrypted or parsed ends as undefined, so the caller answers with an
    // error code and not with an exception.
    return undefined;
  }
}

export default (factory: Factory): Area => {
  const { people, locations, stocks, workOrders, notifications } = factory;
  const key = { rows: people, key: 'employee_code', id: 'employee_id' };
  const person = ({ args }: Call) => find(key, args[0]);
  // Work below status 6 to which the employee is assigned. The count in the list and the plan by
  // day both use it, so they agree.
  const working = (id: number) => workOrders.filter((wo) => wo.wo_status < 6 && wo.employees.some((e: Row) => e.employee_id === id));

  const employees: Entry = {
    ...key,
    path: 'admin/employees',
    // These four fields are picked out only to keep them from the answer. Any other field of the
    // row is passed on, so a new private one must be added here.
    view({ login: _login, password: _password, refused: _refused, signedOut: _signedOut, ...employee }) {
      return {
        ...flat(employee),
        employee_role_name: pick(roles, 'id', employee.employee_role).name ?? employee.employee_role_name ?? '',
        employee_location: pick(locations, 'location_id', employee.employee_location_id).location ?? '',
        employee_sp_location: label(pick(stocks, 'id', employee.employee_sp_location_id)),
        speciality: label(pick(factory.specialities, 'id', employee.employee_speciality_id)),
      };
    },
    // Being online is derived from the number, not from a session: employees 3 and 6 are shown
    // online, 4 and 5 are not.
    row: (e) => ({
      id: e.employee_id,
      code: e.employee_code,
      name: e.employee_name,
      label: label(e, 'employee_'),
      base64: e.base64,
      on_line: e.employee_id % 3 === 0 ? 1 : 0,
      nb_wo: working(e.employee_id).length,
    }),
    filter: {
      // '0' stands for every speciality.
      spe_id: (e, value) => value === '0' || String(e.employee_speciality_id) === value,
      role_range: 'employee_role',
      // The right must be both listed and switched on. An employee without a session has none and
      // is left out.
      workflow: (e, value) => !!e.session?.workflows.some((right: Row) => String(right.i) === value && right.v),
    },
    lines: { specialities: 'employee_speciality_id', locations: 'employee_location_id', sp_locations: 'employee_sp_location_id' },
    sections: ({ specialities, locations, sp_locations }) => ({ specialities, locations, sp_locations, public_key: sealing().publicKey }),
    create: () => ({ specialities: [], locations: [], sp_locations: [], employee_creation_time: now(), base64: '' }),
  };

  /** POST admin/employees_<section>/<code> adds by id what the record's section shows by its label. */
  const section = (name: string, sent: string, text: (id: unknown) => string): Special => ({
    [`POST admin/employees_${name}/:code`](call) {
      // The field name comes from the entry's lines, so what is added here carries the id that the
      // entry expects.
      const id = employees.lines![name];
      const shown = name === 'specialities' ? 'speciality' : 'location';
      (person(call)[name] ??= []).push({ [id]: call.body[sent], [shown]: text(call.body[sent]) });
      return { data: done(call, { id: call.body[sent] }) };
    },
  });

  const special: Special = {
    'PUT admin/employees/:code/password'(call) {
      const employee = person(call);
      const [before, after] = [open(call.body.old_password_hashed), open(call.body.new_password_hashed)];
      if (before !== employee.password) return { data: { error: 'OLD_PASSWORD_NOT_GOOD' } };
      if (after === before) return { data: { error: 'OLD_PASSWORD_IDENTICAL' } };
      // Seven characters are refused and eight accepted; a new password that could not be opened
      // also ends here.
      if (!after || after.length < 8) return { data: { error: 'NEW_PASSWORD_REJECTED' } };
      employee.password = after;
      return { data: done(call) };
    },
    'PUT admin/employees_password/:code'(call) {
      const password = `New${Math.random().toString(36).slice(2, 8)}1`;
      person(call).password = password;
      return { data: done(call, { password }) };
    },
    ...section('specialities', 'speciality_id', (id) => label(pick(factory.specialities, 'id', id))),
    ...section('locations', 'location_id', (id) => pick(locations, 'location_id', id).location ?? ''),
    ...section('sp_locations', 'sp_location_id', (id) => label(pick(stocks, 'id', id))),

    'GET admin/employees/:code/work_orders'(call) {
      const { employee_id } = person(call);
      const days = new Map<string, Row[]>();
      for (const wo of working(employee_id)) {
        // Work without a schedule time is gathered under an empty date.
        const date = (wo.wo_schedule_time ?? '').slice(0, 10);
        // This finds a row each time, because working has chosen only orders that list this
        // employee.
        const { wo_allocated_time, wo_allocated_hour } = wo.employees.find((e: Row) => e.employee_id === employee_id);
        days.set(date, [
          ...(days.get(date) ?? []),
          { wo_id: wo.wo_id, wo_name: wo.wo_name, wo_status: wo.wo_status, wo_allocated_time, wo_allocated_hour },
        ]);
      }
      // The default sort compares the pairs as text, which begins with the date; undated work
      // comes first.
      return { data: { items: [...days].sort().map(([date, wos]) => ({ date, wos })) } };
    },
    'GET admin/employees/:code/notifications'(call) {
      const { employee_id } = person(call);
      return { data: { items: notifications.filter((notice) => notice.user_id === employee_id) } };
    },
    'POST admin/employees_mute': (call) => ({ data: done(call) }),
    'GET collaboration/employee_push_id': ({ user }) => ({ data: { employee_push_id: user.employee_push_id } }),
    'GET admin/mic_roles': () => ({ data: { items: roles.map(({ id, name }) => ({ id, role_name: name })) } }),
  };
  return { entries: [employees], special };
};
