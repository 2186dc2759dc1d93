/*
 * Checks the server by itself, through real HTTP calls and without a page. One server is started
 * for the whole run of these tests and reset before each of them, so that a test may change
 * records and switches freely. `ask` sends every call with the token in `jwt`, which is renewed
 * before each test and replaced by the session test when its token has run out. What comes back is
 * compared with the reply expected and often with `server.factory`, where the server keeps its
 * records.
 */
import { expect, test } from '@playwright/test';
import { createCipheriv, randomBytes } from 'node:crypto';
import { startServer } from '../server/server';

let server: Awaited<ReturnType<typeof startServer>>;
let jwt: string;
test.beforeAll(async () => {
  server = await startServer();
});
// The sign-in comes after the reset, so that the token belongs to the state the test starts with.
test.beforeEach(() => {
  server.reset();
  jwt = server.signIn('martin').data.jwt;
});
test.afterAll(() => server.close());

/**
 * Takes the method and path as one string, split at the blank, so a path must have its own blanks
 * encoded. The status is merged with the fields of the JSON reply, which lets a test compare both
 * at once; a field named `status` in the reply would win. A reply that is not JSON makes it throw.
 */
async function ask(call: string, body?: object) {
  const [method, path] = call.split(' ');
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${jwt}` };
  const response = await fetch(`${server.url}/orbek/api/v1/${path}`, { method, headers, body: body && JSON.stringify(body) });
  return { status: response.status, ...(await response.json()) };
}
/**
 * Encrypts a password as the login call expects it: 16 random bytes, then the ciphertext, all in
 * base64. 'Factory1' has 8 bytes and is padded to 16, which gives 32 bytes, or 44 characters. The
 * key must have 32 bytes for aes-256, and the same password looks different each time because of
 * the random vector.
 */
function seal(password: string) {
  const vector = randomBytes(16);
  const cipher = createCipheriv('aes-256-cbc', '0123456789abcdef0123456789abcdef', vector);
  return Buffer.concat([vector, cipher.update(password), cipher.final()]).toString('base64');
}

// The two 403 cases differ only in `code`, so the code has to be in the reply for a caller to tell
// them apart.
for (const [user_email, password, outcome] of [
  ['tina', 'Factory1', { status: 200, data: { user: { name: 'Tina Brandt' } } }],
  ['tina', 'wrong', { status: 401 }],
  ['lena', 'Factory1', { status: 403, code: 590 }],
  ['bert', 'Factory1', { status: 403, code: 591 }],
] as const) {
  test(`sign-in of ${user_email} with "${password}": ${outcome.status}`, async () => {
    expect(await ask('POST login', { user_email, hashed_password: seal(password) })).toMatchObject(outcome);
  });
}

test('a session: a token runs out, is renewed, and ends', async () => {
  const { refresh_token } = server.signIn('martin');
  server.set({ expire: true });
  expect(await ask('GET purchase/suppliers')).toEqual({ status: 401, keys: false });
  // The brackets around the assignment are needed, or the opening brace would start a block. It
  // replaces the shared `jwt`, so the calls below go out with the new token.
  ({ jwt } = (await ask('POST auth/refresh', { refresh_token })).data);
  expect((await ask('GET purchase/suppliers')).status).toBe(200);
  await ask('POST auth/logout');
  // Signing out ends the refresh token too, not just the token in use.
  expect((await ask('POST auth/refresh', { refresh_token })).status).toBe(401);
});

test('records: list, search, read by id and code, change, lines', async () => {
  // A page past the end may come without `items`, which counts as 0.
  const count = async (query: string) => (await ask(`GET purchase/suppliers?${query}`)).data.items?.length ?? 0;
  expect([await count('p=1'), await count('p=2'), await count('q=baltic')]).toEqual([30, 0, 1]);
  // The new record answers to its code and its id alike: the PUT uses one, the PATCH the other.
  // Both leave the fields they do not name as they were.
  const { id, new_code } = (await ask('POST purchase/suppliers', { supplier_name: 'New' })).data;
  await ask(`PUT purchase/suppliers/${new_code}`, { supplier_city: 'Oslo' });
  await ask(`PATCH purchase/suppliers/${id}/`, { field: 'supplier_phone', value: '1' });
  await ask(`POST purchase/suppliers/${id}/contacts/`, { contact_name: 'Ann' });
  const { data } = await ask(`GET purchase/suppliers/${id}`);
  expect(data).toMatchObject({
    item: { supplier_name: 'New', supplier_city: 'Oslo', supplier_phone: '1' },
    details: [{ contact_name: 'Ann', contact_id: 1 }],
  });
  await ask(`DELETE purchase/suppliers/${id}`);
  expect((await ask(`GET purchase/suppliers/${id}`)).status).toBe(404);
  // This code has a slash in it, which must stay encoded to count as one part of the path.
  expect((await ask('GET purchase/suppliers/BAL%2F02')).data.item.supplier_name).toBe('Baltic Seals');
});

test('switches: not done, done with a lost reply, refused once', async () => {
  // A failed fetch becomes 'no reply'. The caller sees the same for 'none' and 'lost'; only the
  // name on the server tells whether the change was made.
  const rename = (value: string) => ask('PATCH purchase/suppliers/1', { field: 'supplier_name', value }).catch(() => 'no reply');
  const name = () => server.factory.suppliers[0].supplier_name;
  server.set({ match: 'PATCH purchase', answer: 'none', times: 1 });
  // The elements are evaluated from left to right, so `name()` reads the record after the rename
  // has ended.
  expect([await rename('A'), name()]).toEqual(['no reply', 'Alpine Bearings']);
  server.set({ match: 'PATCH purchase', answer: 'lost', times: 1 });
  expect([await rename('B'), name()]).toEqual(['no reply', 'B']);
  server.set({ match: 'PATCH purchase', answer: 412, body: { message: 'No.' }, times: 1 });
  expect([await rename('C'), name()]).toEqual([{ status: 412, message: 'No.' }, 'B']);
  expect([(await rename('D')).status, name()]).toEqual([200, 'D']);
});

for (const [call, body, message] of [
  ['PATCH assets/register/L1-FIL', { field: 'location_id', value: 'Line 1' }, 'location_id is a number, not "Line 1"'],
  ['PUT purchase/suppliers/1', { supplier_nmae: 'New' }, 'it has no supplier_nmae'],
] as const) {
  test(`what no server could take is refused, and told to the test: ${message}`, async () => {
    expect(await ask(call, body)).toEqual({ status: 400, message });
    expect(server.refused).toEqual([expect.stringContaining(call)]);
  });
}

test('what is closed takes no changes', async () => {
  const { issues, permits, workOrders } = server.factory;
  const work = workOrders.find(({ wo_id }) => wo_id === 1077)!;
  const { wo_task_id } = work.tasks[0].rows[0];
  const issue = issues.find(({ issue_status }) => issue_status === 6)!;
  work.wo_status = 9;
  permits[0].permit_status = 9;
  // The whole factory is compared as text, so a refused call that had changed something before it
  // was refused would be noticed, wherever that was.
  const before = JSON.stringify(server.factory);
  for (const [call, body] of [
    ['PUT maintenance/work_orders/1077/status', { wo_status: 5 }],
    ['PATCH maintenance/work_orders/1077', { field: 'wo_name', value: 'Kept?' }],
    ['PATCH maintenance/work_orders/1077/freefields', { field: 'wo_ff_2', value: 5 }],
    ['POST maintenance/work_orders/1077/feedback', { wo_feedback: 'Kept?' }],
    [`PUT maintenance/work_orders/1077/tasks/${wo_task_id}`, { task_result_code: 1 }],
    ['POST assets/parameters/L1-FIL-T/readings', { value: 7, wo_task_id }],
    ['POST maintenance/sync', { d: [{ w: 1003, s: 5 }], e: [{ i: wo_task_id, c: 1 }] }],
    ['PATCH maintenance/permits/1', { field: 'permit_ff_1', value: 5 }],
    [`PUT stock/issues/${issue.issue_code}`, { issue_to_other: 'Kept?' }],
  ] as const) {
    expect(await ask(call, body), call).toMatchObject({ status: 412 });
  }
  expect(JSON.stringify(server.factory)).toBe(before);
});

test('no more of a part comes back than was issued', async () => {
  const { issues, returns } = server.factory;
  const { issue_id, details } = issues.find(({ issue_status }) => issue_status === 6)!;
  // The return is tied to the issue and emptied, so nothing has come back yet and the full issued
  // quantity is still open.
  const { return_code } = Object.assign(returns[0], { issue_id, details: [] });
  const line = { sp_id: details[0].sp_id, return_qty: details[0].issue_qty + 900 };
  expect((await ask(`POST stock/returns/${return_code}/details`, line)).message).toMatch(/^Only \d+ of this part/);
  expect(returns[0].details).toEqual([]);
});

test('a part in one store: what that one holds', async () => {
  // The quantity has to be the 2 pieces in store 102, not a sum over several stores.
  const [part] = (await ask('GET stock/spare_parts?stock_id=102&q=SP-1002')).data.items;
  expect(part.sp_current_quantity).toBe(2);
});
