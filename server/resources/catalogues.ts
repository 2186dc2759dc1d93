import type { Factory } from '../factory';
import type { Area } from '../store';

/** Suppliers, contracts and the other lists that every area picks from. */
export default ({ suppliers }: Factory): Area => ({
  entries: [
    {
      path: 'purchase/suppliers',
      key: 'supplier_code',
      id: 'supplier_id',
      rows: suppliers,
      row: (s) => ({ id: s.supplier_id, code: s.supplier_code, name: s.supplier_name, label: `${s.supplier_code} ${s.supplier_name}` }),
      sections: (s) => ({ details: s.contacts }),
      lines: { contacts: 'supplier_contact_id' },
    },
  ],
});
