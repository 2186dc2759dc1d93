import { numbered } from './numbered';

it('ids are numbers however the server writes them; codes and what else looks like a number stay texts', () => {
  const reply = {
    item: { wo_id: '12', wo_name: '12', ext_id: 'A-12', epc_id: '0012' },
    rows: [{ id: '0', phone_id: '', author_push_id: '17' }, null],
  };
  expect(numbered(reply)).toEqual({
    item: { wo_id: 12, wo_name: '12', ext_id: 'A-12', epc_id: '0012' },
    rows: [{ id: 0, phone_id: '', author_push_id: '17' }, null],
  });
});
