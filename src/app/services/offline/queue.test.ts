/*
 * Runs the offline queue from entering a change to sending it, on a phone that exists only in
 * memory. A test enters changes through `sendOrQueue`, sets how the server answers, starts a run
 * and compares `phone.sent` with what still waits. `phone.sent` holds just what goes out as a
 * request, so a call that merely returns a value leaves no trace there. Starting the phone again
 * keeps its disk, which shows what was really stored.
 */
import { Phone, addPhoto, enter, feedback, field, lost, status, tick } from './phone.testing';
import { Change } from './sync-workorder.service';

let phone: Phone;
beforeEach(() => (phone = new Phone()));

it('an older change never overwrites a newer one', async () => {
  const sync = await phone.start();
  // Two quick changes of one field; the first gets no answer after a while.
  const slow = sync.sendOrQueue(() => new Promise((resolve) => setTimeout(resolve, 20)).then(lost), field('A'));
  // B's call returns how many requests had gone out by then. The 1 is A: its own call was lost
  // after 20 ms, so it was sent again ahead of B.
  expect(await Promise.all([slow, sync.sendOrQueue(async () => phone.sent.length, field('B'))])).toEqual([undefined, 1]);
  expect([phone.sent[0].body.value, sync.nbToSync()]).toEqual(['A', 0]);

  // The server refuses the start but takes the pause that followed: the start must not come back with the next run.
  await sync.sendOrQueue(lost, status(5));
  // Steps travel in `d` and a field change has none, so 412 meets the steps alone.
  phone.server = (_, { d = [] }) => (d.length ? 412 : undefined);
  await sync.syncAll();
  expect(phone.sent.map(({ body }) => body.value ?? body.d[0].s)).toEqual(['A', 5]);
  expect(sync.lastFailure?.text).toContain('7: No');
  expect(await sync.sendOrQueue(async () => 'taken', status(4))).toBe('taken');
  // Zero after a restart means that the refused start has left the disk too, not just the memory.
  expect((await phone.start()).nbToSync()).toBe(0);
});

it('two quick changes leave in their order, also when something waits before them', async () => {
  const sync = await phone.start();
  await sync.sendOrQueue(lost, field('A'));
  const left: string[] = [];
  const change = (value: string) => sync.sendOrQueue(async () => left.push(value), field(value));
  await Promise.all([change('B'), change('C')]);
  // The single request is A, flushed ahead of B. C then finds nothing older waiting, and its call
  // comes after B's.
  expect([phone.sent.length, left]).toEqual([1, ['B', 'C']]);
});

it('a full phone keeps nothing half, and what the server has is not sent again', async () => {
  const sync = await phone.start();
  await sync.sendOrQueue(lost, feedback('Belt changed'));
  // From here on each write of a record fails, while removing one still works.
  phone.room = 0;
  await expect(sync.sendOrQueue(lost, status(5))).rejects.toThrow('NOT_STORED');
  expect(sync.nbToSync()).toBe(1);
  await sync.syncAll();
  // A second run would send the feedback twice if its leaving the queue depended on a write.
  await sync.syncAll();
  expect(phone.sent).toHaveLength(1);
  phone.room = Infinity;
  await sync.sendOrQueue(lost, field(5));
  expect((await phone.start()).queue.waiting.map(({ kind }) => kind)).toEqual(['field']);
});

it('one user neither sees nor sends nor clears what another entered', async () => {
  let sync = await phone.start();
  await sync.sendOrQueue(lost, status(5));
  await sync.copies.download(7);
  // The user changes without a restart, so the entries of user 1 are still in memory and must be
  // filtered by owner.
  phone.user = 2;
  expect([sync.nbToSync(), sync.statusOf(7, 3), sync.copies.ids, await sync.copies.read(7)]).toEqual([0, 3, [], undefined]);
  await sync.clear(sync.queue.own('status'));
  await sync.syncAll();
  expect(phone.sent).toEqual([]);
  phone.user = 1;
  sync = await phone.start();
  await vi.waitFor(() => expect([sync.nbToSync(), sync.copies.ids]).toEqual([1, [7]])); // copies are looked for at the start
  // The server still has status 3, as nothing was sent; the 5 comes from the start that waits.
  expect((await sync.copies.read(7))!.data.item.wo_status).toBe(5);
});

it('the copy on the phone knows what has arrived', async () => {
  let sync = await phone.start();
  // The server of the tests never updates its sections: the result 1 and the feedback expected
  // below can come only from the phone.
  phone.sections['tasks'] = [{ rows: [{ wo_task_id: 3, task_result_code: 0, wo_task_remark: '' }] }];
  await sync.copies.download(7);
  await sync.sendOrQueue(lost, tick, feedback('Runs'));
  await sync.syncAll();
  sync = await phone.start();
  const copy = () => sync.copies.read(7);
  await vi.waitFor(async () => expect((await copy())!.data['tasks'][0].rows[0].task_result_code).toBe(1));
  expect((await copy())!.data['wo_feedback']).toHaveLength(1);
  for (const [hours, isThere] of Object.entries({ 11: true, 13: false })) {
    // This moves the date but leaves timers running, so `waitFor` can still poll. Without the
    // reset at the end of the pass, 13 hours would be added to the 11 before.
    vi.setSystemTime(Date.now() + Number(hours) * 3_600_000);
    sync = await phone.start();
    await vi.waitFor(async () => expect([hours, !!(await copy())]).toEqual([hours, isThere]));
    vi.useRealTimers();
  }
});

it('a step waits for what was done before it, but for no photo; what is refused holds it up once', async () => {
  const sync = await phone.start();
  await addPhoto(sync);
  await sync.sendOrQueue(lost, field('B'));
  phone.server = () => 412;
  await expect(sync.flushWorkOrder(7)).rejects.toThrow('FAILURE_ANALYSIS WORK_ORDERS_SHORT 7: No');
  await sync.flushWorkOrder(7);
  // The one request is the refused field, which isn't tried again. It still counts as unsent, and
  // so does the photo: 2.
  expect([phone.sent.length, sync.nbToSync()]).toEqual([1, 2]);
});

// Each row gives a name, what the server's row holds, what was tapped, and how many requests must
// follow.
it.each([
  ['a colleague’s, stopped before', { employee_id: 2, wo_worked_hour: '06:10' }, { wo_worked_hour: '20:10' }, 0],
  ['a colleague’s, stopped with the work, which went ahead', { employee_id: 2, wo_worked_hour: '21:00' }, { wo_worked_hour: '20:10' }, 1],
  ['his own, moved by a step that went ahead', { employee_id: 1, wo_worked_hour: '00:00' }, { wo_worked_hour: '20:10' }, 1],
  ['started before', { employee_id: 1, wo_worked_time: '2026-03-02 06:00:00' }, { wo_worked_time: '2026-03-02 10:00:00' }, 0],
  ['never started', { employee_id: 2, wo_worked_time: '0000-00-00 00:00:00' }, { wo_worked_time: '2026-03-02 10:00:00' }, 1],
  ['paused, and going on', { employee_id: 1, wo_worked_hour: '02:00' }, { wo_worked_time: '2026-03-02 10:00:00', wo_worked_hour: null }, 1],
])('a clock that was tapped without a network: %s', async (_, stored, change, sent) => {
  const sync = await phone.start();
  // The line is silent here, so the change is queued without any try.
  await enter(sync, { kind: 'employee', wo_id: 7, employee: { wo_employee_id: 3, ...change } });
  phone.sections['employees'] = [{ wo_employee_id: 3, wo_worked_time: '2026-03-02 06:00:00', ...stored }];
  await sync.syncAll();
  // Nothing waits in either case: a change that is found to have arrived leaves the queue without
  // a request.
  expect([phone.sent.length, sync.nbToSync()]).toEqual([sent, 0]);
});

it('somebody whose row was changed keeps what a colleague has written in it since', async () => {
  const sync = await phone.start();
  const change: Change = { kind: 'employee', wo_id: 7, employee: { wo_employee_id: 3, wo_worked_hour: '02:41' } };
  await sync.sendOrQueue(lost, change);
  phone.sections['employees'] = [{ wo_employee_id: 3, helpers: 'Tom' }];
  await sync.syncAll();
  // The row is read again when the change is sent, and only the changed hours are laid over it; a
  // row remembered from before would wipe out `helpers`.
  expect(phone.sent[0].body).toEqual({ wo_employee_id: 3, helpers: 'Tom', wo_worked_hour: '02:41' });
});
