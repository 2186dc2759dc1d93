/*
 * Adds seven moulds to the assets and builds their uses and the issues, receipts and scraps that
 * name them. The moulds are pushed onto the array of the caller, so whoever reads it afterwards
 * sees them too. Numbering comes next, and only then the documents, because their lines copy code,
 * name and number from the mould at that moment. A mould code that is not among the assets makes
 * the build throw.
 */
import { label, nextId, now, Row } from '../rows';
import { NATURE } from './assets';
import type { Person } from './people';
import { picture } from './pictures';

/** Beside those for bottles; codes hold what people really write. */
const PREFORMS = 'PFM-05:Preform mould 0.5 l,PFM-10:Preform mould 1.0 l,PFM-15:Preform mould 1.5 l,PFM 20/2:Preform mould 2.0 l';
/**
 * Joined with the preforms and split at commas and colons, so no code or name may contain either.
 */
const CAPS = 'CAP-28:Cap mould 28 mm,CAP-38:Cap mould 38 mm,CAP-38B:Cap mould 38 mm spare';

type Before = Record<'assets' | 'locations', Row[]> & { people: Person[] };

/** Moulds with their uses, and the documents by which they leave their store, come back and are retired. */
export default ({ assets, locations, people }: Before) => {
  const [, martin, tina, sven, tom] = people;
  const first = nextId(assets, 'asset_id');
  // At least one mould must be there already: it lends the new ones every field they do not set
  // themselves.
  const model = assets.find(({ asset_nature }) => asset_nature === NATURE.mould)!;
  const more = `${PREFORMS},${CAPS}`.split(',').map((text, i): Row => {
    const [asset_code, asset_name] = text.split(':');
    const more = {
      asset_model: `P${40 + i}`,
      asset_serial_number: `SN-${31000 + i * 17}`,
      asset_epc_rfid: '',
      base64: i % 3 ? '' : picture('part').address,
    };
    return { ...model, ...more, asset_id: first + i, asset_code, asset_name, asset_description: `<p>${asset_name}, four plates.</p>` };
  });
  assets.push(...more);
  const moulds = assets.filter(({ asset_nature }) => asset_nature === NATURE.mould);
  // The numbers go onto the very objects in assets, old moulds and new ones alike. The sixth mould
  // gets M-2-15 and 4.
  moulds.forEach((mould, i) => Object.assign(mould, { asset_ff_1: `M-${1 + (i % 4)}-${10 + i}`, asset_ff_2: String(2 + 2 * (i % 4)) }));
  const mouldOf = (code: string) => moulds.find(({ asset_code }) => asset_code === code)!;

  /** The mould with the longest history runs, another one has just begun; the others are free. */
  const machines = assets.filter(({ asset_code }) => /^L\d-FIL$/.test(asset_code));
  // Index 0 is the use still running, without end or quantity. Higher ones lie further back and do
  // not overlap: index 1 runs from day -12 to day -4, and index 0 starts on day -3.
  const use = (code: string, i: number): Row => ({
    asset_id: mouldOf(code).asset_id,
    used_in_asset_id: machines[i % machines.length].asset_id,
    use_remarks: i % 4 ? '' : 'Runs quietly.',
    use_start_time: now(-i * 9 - 3, '06:00:00'),
    use_end_time: i ? now(-i * 9 + 5, '14:30:00') : null,
    use_quantity: i ? 120_000 + i * 700 : null,
    is_finished: i > 0,
  });
  const mouldUses = [...Array.from({ length: 34 }, (_, i) => use('MLD-05', i)), use('MLD-10', 0), use('MLD-10', 1), use('MLD-15', 2)];
  // Ids are given after joining, because the index passed to use repeats between moulds. They fall
  // from 500, so a newer use of a mould has the higher id.
  mouldUses.forEach((row, i) => (row.used_in_id = 500 - i));

  // Shared by all three kinds of document, so a line id occurs once among them.
  let line = 0;
  // A higher id means a later day: 7 lies 19 days back, 1 lies 37. Only status 6 adds a
  // validation, as spreading false adds nothing. Fields in more replace the common ones, but never
  // the details, which come last.
  const document = (prefix: string, id: number, status: number, requester: Person, codes: string[], more: Row): Row => ({
    id,
    code: `${prefix}-${String(id).padStart(4, '0')}`,
    status,
    requester: label(requester, 'employee_'),
    requester_id: requester.employee_id,
    created_at: now(id * 3 - 40, '08:00:00'),
    created_by: label(requester, 'employee_'),
    ...(status === 6 && { validated_by: label(martin, 'employee_'), validated_time: now(id * 3 - 40, '15:00:00') }),
    ...more,
    details: codes.map((code) => {
      const { asset_id, asset_code, asset_name, asset_ff_1 } = mouldOf(code);
      return { id: ++line, asset_id, asset_code, asset_name, asset_ff_1 };
    }),
  });
  const at = (id: number) => now(id * 3 - 40, '09:30:00');

  const issue = (id: number, status: number, type_id: string, codes: string[], more: Row = {}) =>
    document('MIS', id, status, tina, codes, { type_id, issue_time: at(id), bom_code: '', submiter: null, submitted_to_id: null, ...more });
  const mouldIssues = [
    issue(7, 0, '', []),
    issue(6, 0, '1', ['PFM 20/2'], { bom_code: 'BOM-2201' }),
    issue(5, 6, '3', ['CAP-28', 'CAP-38']),
    issue(4, 6, '2', ['PFM-15'], { submiter: label(sven, 'employee_'), submitted_to_id: sven.employee_id }),
    issue(3, 6, '1', ['PFM-05', 'PFM-10'], { bom_code: 'BOM-2188' }),
    issue(2, 6, '1', ['MLD-20'], { bom_code: 'BOM-2140' }),
    issue(1, 0, '2', ['MLD-33']),
  ];

  const receipt = (id: number, status: number, type_id: number, codes: string[], more: Row = {}) =>
    document('MRC', id, status, sven, codes, {
      type_id,
      request_time: at(id),
      use_remark: '',
      quantity_produced: '',
      receipt_repair_money: '',
      to_stock: '',
      to_stock_id: '',
      ...more,
    });
  const workshop = locations.find(({ location_code }) => location_code === 'WS')!;
  const mouldReceipts = [
    receipt(5, 0, 0, []),
    receipt(4, 0, 3, ['CAP-28'], { receipt_repair_money: '480' }),
    receipt(3, 0, 2, [], { to_stock: workshop.location, to_stock_id: workshop.location_id }),
    receipt(2, 0, 1, []),
    receipt(1, 6, 1, ['MLD-20'], { use_remark: 'Batch 7', quantity_produced: '84000' }),
  ];

  // Without an approver the field holds an empty text, not null as in an issue.
  const scrap = (id: number, status: number, codes: string[], approver?: Person) =>
    document('MSC', id, status, tom, codes, { request_time: at(id), submitted_to_id: approver?.employee_id ?? '', scrap_reason: '' });
  const mouldScraps = [
    scrap(5, 0, []),
    scrap(4, 0, ['MLD-33']),
    scrap(3, 5, ['CAP-38B'], martin),
    scrap(2, 5, ['MLD-20'], sven),
    scrap(1, 6, ['MLD-15'], martin),
  ];
  return { mouldUses, mouldIssues, mouldReceipts, mouldScraps };
};
