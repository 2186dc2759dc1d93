/*
 * Checks which texts `numbered` turns into numbers, by the field's name and by the spelling of its
 * value.
 */
import { numbered } from './numbered';

it('ids are numbers however the server writes them; codes and what else looks like a number stay texts', () => {
  // '0012' stays a text: as a number it would lose its zeros.
  const reply = {
    item: { wo_id: '12', wo_name: '12', ext_id: 'A-12', epc_id: '0012' },
    rows: [{ id: '0', phone_id: '', author_push_id: '17' }, null],
  };
  expect(numbered(reply)).toEqual({
    item: { wo_id: 12, wo_name: '12', ext_id: 'A-12', epc_id: '0012' },
    rows: [{ id: 0, phone_id: '', author_push_id: '17' }, null],
  });
});

it('amounts are numbers however the server writes them; nothing stays nothing', () => {
  const line = {
    issue_qty: '12.500',
    adjustment_qty_expected: '-3',
    sp_unit_price: '',
    order_qty: null,
    cost_center: '4400',
    sp_code: '7',
  };
  // A copy goes in, as `numbered` changes its argument; otherwise `line` would be compared with
  // itself.
  expect(numbered({ ...line })).toEqual({ ...line, issue_qty: 12.5, adjustment_qty_expected: -3 });
});
