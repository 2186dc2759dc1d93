/*
 * Checks the pure rules on tasks with tables of cases: whether a scan is due, which task has to
 * wait for another, what a result still lacks and which limit a reading reaches. Small factories
 * build the rows, and a case states only the values that matter to it. No injector, device or
 * store takes part, so places and groups are put together by hand.
 */
import { WorkOrderTask } from '../../../services/records/work-order';
import { LastScans, TaskPlace, isScanDue, isTapEnough, isTooEarly, limitReached, missingFor, placeOf } from './task-rules';

/**
 * The code holds a space, so the text 'P 101 Feed pump' alone does not tell where it ends. The
 * group with asset_id 1 equals wo_asset_id and is therefore compared with asset_code as a whole.
 */
const wo = { wo_id: 7, wo_asset_id: 1, asset_code: 'P 101' };
const task = (values: Partial<WorkOrderTask> = {}) => Object.assign(new WorkOrderTask({ wo_task_id: 1 }), values);
const scan = (wo_task_man_scan: number, values: Partial<WorkOrderTask> = {}) => task({ wo_task_man_scan, ...values });
const own = { asset_id: 1, asset: 'P 101 Feed pump' };
const other = { asset_id: 2, asset: 'V 20 Valve' };
/**
 * The blank at the end puts the trim in labelOf to the test: a scanned 'P-101-T' has to match all
 * the same.
 */
const measured = { parameter_id: 3, parameter_code: 'P-101-T ' };

describe('a task is recorded without a scan', () => {
  // A scan belongs to work order 7 unless a case says otherwise; with 8 the task is still due,
  // whatever the code.
  const label = (code: string, wo_id = 7): Partial<LastScans> => ({ code, wo_id });
  it.each([
    ['nothing asked for', scan(0), own, {}, 0, true],
    ['nothing scanned yet', scan(1), own, {}, 0, false],
    ['its asset was scanned here', scan(1), own, label('P 101'), 0, true],
    ['the same asset in another work order', scan(1), own, label('P 101', 8), 0, false],
    ['an asset whose code begins alike', scan(1), own, label('P'), 0, false],
    ['other letters', scan(1), own, label('p 101'), 0, false],
    ['another asset of the round', scan(1), other, label('V 20'), 0, true],
    ['the asset before it', scan(1), other, label('P 101'), 0, false],
    ['part of its code', scan(1), other, label('V 2'), 0, false],
    ['a reading: its parameter was scanned', scan(1, measured), own, label('P-101-T'), 0, true],
    ['a reading: only its asset was', scan(1, measured), own, label('P 101'), 0, false],
    ['a reading where assets are scanned', scan(1, measured), own, label('P 101'), 1, true],
    ['a reading whose parameter has no code', scan(1, { parameter_id: 3 }), own, label('P 101'), 0, true],
    ['its RFID tag was read, in other letters', scan(2, { rfid_code: 'E20A' }), own, { rfid: 'e20a' }, 0, true],
    ['another RFID tag was', scan(2, { rfid_code: 'E20A' }), own, { rfid: 'E20B' }, 0, false],
    ['its NFC tag was read', scan(3, { rfid_code: 'Pump' }), own, { nfc: 'Pump' }, 0, true],
    ['an NFC tag in other letters', scan(3, { rfid_code: 'Pump' }), own, { nfc: 'pump' }, 0, false],
    ['a tag that nobody has named', scan(2), own, {}, 0, true],
  ])('%s', (_, row, asset, last, item17, free) => {
    const group = { ...asset, rows: [row] };
    const place = placeOf(wo, [group], 1) as TaskPlace;
    // The empty defaults stand for nothing read so far. The fifth column is 0 where parameters are
    // scanned: there 'P 101' is refused for a measured task, while with 1 it is accepted.
    expect(isScanDue(place, { code: '', wo_id: '', rfid: null, nfc: '', ...last }, item17 === 0)).toBe(!free);
  });
});

it.each([
  [0, 'abcde'],
  [1, 'ab'],
  [2, 'abd'],
])('when tasks are done in order %s, and only a is done, %s can be recorded', (order, open) => {
  const rows = (names: string) => [...names].map((name) => task({ task_name: name, task_result_code: name === 'a' ? 1 : 0 }));
  const groups = ['abc', 'de'].map((names) => ({ ...own, rows: rows(names) }));
  // The group objects themselves go into the places, since isTooEarly looks for the group before
  // by identity. With copies indexOf would give -1 and no first task of a group would ever wait.
  const places = groups.flatMap((group) => group.rows.map((row, at) => ({ wo, groups, group, at, task: row })));
  const free = places.filter((place) => !isTooEarly(place, order)).map((place) => place.task.task_name);
  // In order 1, d waits for c, the last row of the group before, so only b is free besides a. In
  // order 2, d is the first of its own group and has none before it: 'abd'.
  expect(free.join('')).toBe(open);
});

const reading = { parameter_id: 3 };
// A reading of 0 counts as entered. Result 4 needs nothing at all, and result 0 may lack a remark
// but no photo.
it.each([
  [1, reading, '', false, 'reading'],
  [1, { ...reading, reading: 0 }, '', false, undefined],
  [3, reading, '', false, 'remark'],
  [2, {}, ' ', false, undefined],
  [0, { req_remarks: 1 }, '', false, 'remark'],
  [1, { mp_task_req_pic: 1 }, '', false, 'photo'],
  [1, { mp_task_req_pic: 1 }, '', true, undefined],
  [0, { mp_task_req_pic: 1 }, '', false, undefined],
  [4, { ...reading, mp_task_req_pic: 1, req_remarks: 1 }, '', false, undefined],
] as const)('result %s of a task with %j, remark "%s", photo %s, lacks: %s', (code, values, remark, hasPhoto, missing) => {
  expect(missingFor(code, task(values), { remark, hasPhoto })).toBe(missing);
});

it('a tap is enough where nothing has to be entered, photographed or chosen', () => {
  const asks = [{}, reading, { req_remarks: 1 }, { mp_task_req_pic: 1 }, { mp_task_ff_clickable: 1 }];
  expect(asks.map((values) => isTapEnough(task(values)))).toEqual([true, false, false, false, false]);
});

// A reading of 70 reaches both upper limits in mode 0, and the alarm wins because it is looked at
// first. In mode 1 it is not beyond 70 but is 10 beyond 60, so the warning is left.
it.each([
  [70, 0, 'ALARM_HIGH'],
  [70, 1, 'WARNING_HIGH'],
  [60, 1, undefined],
  [3, 0, 'ALARM_LOW'],
  [7, 0, 'WARNING_LOW'],
  [99, 2, undefined],
])('a reading of %s, limits in mode %s: %s', (value, mode, name) => {
  const limits = { parameter_alarm_low: 5, parameter_warning_low: 10, parameter_warning_high: 60, parameter_alarm_high: 70 };
  expect(limitReached(value, task(limits), mode)?.message).toBe(name && `PARAMETER_P.${name}_REACHED`);
  // Without limits there is nothing to reach, in whatever mode.
  expect(limitReached(value, task(), mode)).toBeUndefined();
});
