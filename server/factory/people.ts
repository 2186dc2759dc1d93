/*
 * Builds the staff of the demo factory: forty people, each with contact data, a role and the
 * session that the app receives at sign-in. The role name ties the tables together, from home
 * board and role number to page levels, workflow grants and work-order steps. All accounts are
 * laid end to end, and the position in that list gives the id and what is derived from it. A
 * person is made first, then his session from him, and at the end a few people are overwritten
 * with unusual values.
 */
import type { Row } from '../rows';

/** The home tab's boards. */
const BOARD = { requester: 0, manager: 1, technician: 2, stockKeeper: 3 };
/**
 * Taken from the keys of BOARD, so a role added there must also get an entry in ROLE_ID, rights,
 * workflows and steps before the file compiles.
 */
type Role = keyof typeof BOARD;

export interface Person extends Row {
  employee_id: number;
  employee_code: string;
  employee_name: string;
  employee_email: string;
  employee_phone: string;
  /** Only who has a password can sign in. */
  login?: string;
  password?: string;
  /** The account is locked (590) or barred from outside access (591). */
  refused?: number;
  /** What the app learns of the user when he signs in. */
  session?: Row;
}

const password = 'Factory1';

/** Who can sign in, for the command line and the tests. */
export const demoUsers = [
  { login: 'rosa', password, name: 'Rosa Blum', role: 'requester' },
  { login: 'martin', password, name: 'Martin Keller', role: 'manager' },
  { login: 'tina', password, name: 'Tina Brandt', role: 'technician' },
  { login: 'sven', password, name: 'Sven Olsen', role: 'stockKeeper' },
  { login: 'tom', password, name: 'Tom Weber', role: 'technician' },
] satisfies { login: string; password: string; name: string; role: Role }[];

/**
 * These two have a password like the demo users but also a refused code, so they stay out of the
 * exported list. The cast keeps role from widening to string, which makePeople would not accept;
 * demoUsers gets the same from satisfies.
 */
const refusedUsers = [
  { login: 'lena', password, name: 'Lena Hart', role: 'technician' as Role, refused: 590 },
  { login: 'bert', password, name: 'Bert Moser', role: 'technician' as Role, refused: 591 },
];

/**
 * Split at the bare comma, so a space after one would end up in the name. Seven accounts come
 * before these, which makes the first name id 8, and permits.ts writes its code E008 out in an
 * answer. New names belong at the end.
 */
const others =
  'Anna Roth,Ben Schulz,Carla Diaz,David Frank,Elena Petrov,Felix Baum,Greta Lang,Hassan Amiri,Ines Costa,Jonas Vogel,Karin Stein,Liam Murphy,' +
  'Maria Sanchez,Nils Berg,Olga Ivanova,Paul Richter,Qi Wang,Ralf Kuhn,Sara Lind,Theo Marks,Uta Klein,Viktor Horn,Wei Zhang,Xenia Popp,' +
  'Yusuf Demir,Zoe Fischer,Adam Nowak,Bianca Rossi,Chen Li,Dora Weiss,Emil Larsen,Fatima Khan,Ana Lucia Pereira';

/**
 * The ids run from 1 to 5 without a gap, because archived work orders choose one by arithmetic, 1
 * + (i % 5).
 */
export const specialities = [
  { id: 1, code: 'MEC', name: 'Mechanics' },
  { id: 2, code: 'ELE', name: 'Electrics' },
  { id: 3, code: 'AUT', name: 'Automation' },
  { id: 4, code: 'HYD', name: 'Hydraulics' },
  { id: 5, code: 'BLD', name: 'Building' },
];
export const roles = [
  { id: 1, code: 'OPE', name: 'Operator' },
  { id: 2, code: 'MGR', name: 'Maintenance manager' },
  { id: 3, code: 'TEC', name: 'Technician' },
  { id: 4, code: 'STK', name: 'Stock keeper' },
  { id: 5, code: 'HSE', name: 'Safety officer' },
];
/**
 * Must agree with the ids in roles. BOARD numbers differently, from 0: a technician is 3 here and
 * 2 there.
 */
const ROLE_ID: Record<Role, number> = { requester: 1, manager: 2, technician: 3, stockKeeper: 4 };

/** The pages that each module's rights guard: module number -> page ids. */
const modules: Record<number, number[]> = {
  1: [10, 12, 13, 26, 33, 62, 69, 72, 73],
  2: [1, 4, 9, 11],
  3: [2, 3, 22, 25, 38, 39, 40, 42, 43, 46, 49, 50, 52, 53, 54, 56, 58, 59, 60, 61, 247, 248, 249, 250],
  4: [6, 14, 16, 17, 18, 19, 34, 35, 45],
  5: [15, 20, 31, 32],
  6: [5, 8, 21, 23, 24, 36, 44],
  7: [27, 28, 29, 30, 37, 41],
  8: [7, 47, 48, 51, 55, 57],
  9: [64, 68, 70, 71],
  10: [63, 65, 66, 67],
  11: [101, 102, 103, 104, 105, 106, 107, 108, 109, 110, 111, 112, 113, 114, 115],
  12: [205],
};
/** Level by module, and by page where it differs: 0 none, 1 read, 2 write. */
const rights: Record<Role, { module: Record<number, number>; page?: Record<number, number> }> = {
  requester: { module: { 1: 1, 2: 1, 9: 1 }, page: { 1: 2, 2: 1 } },
  manager: { module: { 1: 2, 2: 2, 3: 2, 4: 2, 5: 2, 6: 2, 7: 2, 8: 2, 9: 2, 10: 2, 11: 2, 12: 2 } },
  technician: {
    module: { 1: 1, 2: 2, 3: 2, 4: 1, 6: 1, 8: 1, 9: 1, 10: 1 },
    page: { 13: 2, 17: 2, 45: 2, 7: 2, 73: 2, 101: 1, 105: 1, 108: 1 },
  },
  stockKeeper: {
    module: { 1: 1, 2: 1, 4: 2, 5: 2, 9: 1, 10: 2 },
    page: { 1: 2, 2: 1, 248: 1, 250: 1, 36: 2, 53: 2, 72: 2, 101: 2, 105: 2, 108: 2 },
  },
};

/** Grants by workflow number, some for certain work-order types only; the manager holds all. */
const workflows: Record<Role, Record<number, number | string>> = {
  requester: { 15: 1 },
  manager: Object.fromEntries(Array.from({ length: 60 }, (_, i) => [i + 1, 1])),
  technician: { 2: 1, 5: 1, 7: 1, 9: 'CM,INSP', 15: 1, 19: 1, 26: 1, 28: 1 },
  stockKeeper: { 10: 1, 11: 1, 12: 1, 13: 1, 14: 1, 15: 1, 24: 1, 40: 1 },
};
/** What may be done on the pages of work orders: 3 archive, 5 create, 6 cancel, 16 see all, 22 allocate, 100 execute, 101 be responsible. */
const WORK_ORDER_PAGES = [2, 247, 248, 249, 250];
const steps: Record<Role, number[]> = {
  requester: [],
  manager: [3, 5, 6, 16, 22, 100, 101, 103],
  technician: [5, 16, 100, 101],
  stockKeeper: [],
};
/**
 * Pairs each of the five pages with each step of the role: 5 x 8 = 40 rows for a manager, 5 x 4 =
 * 20 for a technician, none for a role with an empty list.
 */
const pageSteps = (role: Role) => WORK_ORDER_PAGES.flatMap((page_id) => steps[role].map((valid_id) => ({ page_id, valid_id })));

/**
 * One row per page: the level of the page itself wins, then that of its module, then 0. For a
 * technician page 13 gets 2 although module 1 gives 1, page 10 gets that 1, and page 15 gets 0
 * because module 5 is not listed. With ?? an explicit 0 for a page would also win over its module.
 */
const userRights = (role: Role) =>
  Object.entries(modules).flatMap(([m, pages]) =>
    pages.map((p) => ({ p, m: Number(m), u: rights[role].page?.[p] ?? rights[role].module[Number(m)] ?? 0 })),
  );

function makePeople(): Person[] {
  // The order matters: permits.ts takes people out of the first five by index, and other files
  // write out codes such as E002. The names from others have no login, and their roles go round in
  // fours: id 8 technician, 9 requester, 10 technician, 11 manager.
  const accounts: { login?: string; password?: string; name: string; role: Role; refused?: number }[] = [
    ...demoUsers,
    ...refusedUsers,
    ...others.split(',').map((name, i) => ({ name, role: (['technician', 'requester', 'technician', 'manager'] as const)[i % 4] })),
  ];
  return accounts.map(({ name, role, ...account }, i) => {
    const id = i + 1;
    const speciality = specialities[i % specialities.length];
    const person: Person = {
      employee_id: id,
      employee_code: `E${String(id).padStart(3, '0')}`,
      employee_name: name,
      employee_email: `${name.toLowerCase().replace(/ /g, '.')}@factory.example`,
      employee_phone: `+49 30 5550 ${100 + id}`,
      employee_push_id: `push-${id}`,
      employee_creation_time: '2022-05-01 08:00:00',
      employee_hire_date: `20${10 + (i % 14)}-09-01`,
      employee_hourly_rate: '38',
      employee_language: 'en',
      employee_location_id: 1,
      employee_role: ROLE_ID[role],
      employee_scope_locked: 0,
      employee_sp_location_id: 101,
      employee_speciality_id: speciality.id,
      employee_status: 1,
      base64: '',
      specialities: [{ employee_speciality_id: speciality.id, speciality: `${speciality.code} ${speciality.name}` }],
      locations: [{ employee_location_id: 1, location: 'PLANT Bottling plant' }],
      sp_locations: [{ employee_sp_location_id: 101, location: 'MAIN Main store' }],
      ...account,
    };
    // Made after the person, since it copies his code, push id, email and telephone. Everybody
    // gets one, even without a password. What oddAccounts changes later does not reach these
    // copies.
    person.session = {
      user_id: id,
      id,
      code: person.employee_code,
      name,
      push_id: person.employee_push_id,
      date_format: 'YYYY-MM-DD',
      email: person.employee_email,
      user_email: person.employee_email,
      phone: person.employee_phone,
      user_phone: person.employee_phone,
      site_id: 1,
      speciality_id: speciality.id,
      role: ROLE_ID[role],
      is_admin: account.login === 'tom' ? 2 : role === 'manager' ? 1 : 0,
      need_mfa: 0,
      need_pwd: 0,
      role_can_be_wo_resp: role === 'manager' || role === 'technician' ? 1 : 0,
      user_rights: userRights(role),
      workflows: Object.entries(workflows[role]).map(([number, v]) => ({ i: Number(number), v })),
      jsWorflows: pageSteps(role),
      canConfirm: role !== 'stockKeeper',
      translations: '',
      language: 'en',
      homepage: BOARD[role],
      chat_account: person.employee_email,
      socket: { protocol: '', port: '' },
      location: { id: 1, code: 'PLANT', name: 'Bottling plant' },
      // managers keep no store of their own
      stock: role === 'manager' ? undefined : { id: 101, code: 'MAIN', name: 'Main store' },
    };
    return person;
  });
}

/** Accounts as they come with the years: without a telephone, closed, with a language and a role that the lists lack. */
const oddAccounts: Record<string, Row> = {
  'Dora Weiss': { employee_phone: '' },
  'Emil Larsen': { employee_status: 0, employee_scope_locked: 1 },
  'Fatima Khan': { employee_language: 'de', employee_role: 9, employee_role_name: 'Visitor' },
};

/**
 * Object.assign returns the same person and ignores undefined, so whoever has no entry in
 * oddAccounts passes through unchanged.
 */
export default () => ({
  people: makePeople().map((person) => Object.assign(person, oddAccounts[person.employee_name])),
  specialities,
});
