import type { Factory } from '../factory';
import { label, pick } from '../rows';
import { Area, audit } from '../store';

/** Suppliers and contracts. */
export default ({ contracts, locations, suppliers }: Factory): Area => {
  const supplier = (id: unknown) => label(pick(suppliers, 'supplier_id', id), 'supplier_');
  return {
    entries: [
      {
        path: 'purchase/suppliers',
        key: 'supplier_code',
        id: 'supplier_id',
        rows: suppliers,
        row: (s) => ({ id: s.supplier_id, code: s.supplier_code, name: s.supplier_name, label: label(s, 'supplier_') }),
        filter: { manufacturer: (s, value) => value !== '1' || !!s.supplier_is_manufacturer },
        sections: (s) => ({ details: s.contacts ?? [] }),
        lines: { contacts: 'supplier_contact_id' },
        ...audit('supplier_'),
      },
      {
        path: 'purchase/contracts',
        key: 'contract_code',
        id: 'contract_id',
        rows: contracts,
        view: (c) => ({
          ...c,
          contractor: supplier(c.contractor_id ?? c.supplier_id),
          location: pick(locations, 'location_id', c.contract_location_id).location ?? '',
        }),
        row: (c) => ({
          id: c.contract_id,
          code: c.contract_code,
          name: c.contract_name,
          label: label(c, 'contract_'),
          contractor: c.contractor,
        }),
        ...audit('contract_'),
      },
    ],
  };
};
