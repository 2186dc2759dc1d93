/*
 * Makes the suppliers and the service contracts with them. Suppliers come first, numbered by their
 * place in the list of names, and the contracts then read names and ids from the first twelve.
 * Special cases sit at fixed positions, such as a supplier without contacts and a contract with an
 * end date of zeros.
 */
import type { Row } from '../rows';
import { picture } from './pictures';

/**
 * Thirty names, each of two words. The email and web addresses turn only the first space into a
 * hyphen, so a third word would leave a space in them.
 */
const SUPPLIERS =
  'Alpine Bearings,Baltic Seals,Carbon Drives,Delta Pumps,Elbe Electric,Falcon Lifts,Granite Tools,Harbour Steel,Iris Sensors,Juniper Lubricants,Kestrel Belts,' +
  'Lagoon Filters,Meridian Motors,Northwind Air,Orchard Labels,Pinnacle Packing,Quarry Chains,Riverside Valves,Summit Safety,Tidal Hydraulics,Umber Paints,' +
  'Vista Glass,Willow Hoses,Xenon Lighting,Yarrow Chemicals,Zenith Controls,Amber Cables,Birch Pallets,Copper Coils,Drift Cooling';
/**
 * The first supplier gets a contact for all three, the second none, and the others just Sales.
 */
const ROLES = ['Sales', 'Service', 'Accounts'];
const CITIES = ['Hamburg', 'Lyon', 'Rotterdam', 'Milan', 'Gdansk', 'Malmo'];

/** Exactly one full page. */
const makeSuppliers = (): Row[] =>
  SUPPLIERS.split(',').map((supplier_name, i) => ({
    supplier_id: i + 1,
    supplier_code: i === 1 ? 'BAL/02' : `SUP-${String(i + 1).padStart(2, '0')}`,
    supplier_name,
    supplier_addr_line_1: `${i + 3} Harbour Street`,
    supplier_addr_line_2: '',
    supplier_post_code: String(20000 + i * 111),
    supplier_city: CITIES[i % CITIES.length],
    supplier_country: 'Europe',
    supplier_phone: `+49 40 7700 ${100 + i}`,
    supplier_email: `sales@${supplier_name.toLowerCase().replace(' ', '-')}.example`,
    supplier_website: `https://${supplier_name.toLowerCase().replace(' ', '-')}.example`,
    supplier_is_supplier: 1,
    supplier_is_manufacturer: i % 3 === 0 ? 1 : 0,
    supplier_is_sub_contractor: i % 7 === 0 ? 1 : 0,
    supplier_description: '',
    supplier_creation_time: '2023-01-10 09:00:00',
    supplier_creator: 'E002 Martin Keller',
    contacts: ROLES.slice(0, i === 0 ? 3 : i === 1 ? 0 : 1).map((contact_role, k) => ({
      contact_id: i * 10 + k,
      contact_name: ['Nora Falk', 'Ivo Brandt', 'Maria del Mar Ortiz'][(i + k) % 3],
      contact_role,
      contact_email: `${contact_role.toLowerCase()}@${supplier_name.toLowerCase().replace(' ', '-')}.example`,
      contact_phone_1: `+49 40 7700 ${100 + i}-${k}`,
      contact_phone_2: k ? '' : `+49 171 7700 ${100 + i}`,
    })),
  }));

/**
 * The first contract differs from the next eleven by its marked-up description, zero end date and
 * picture. The thirteenth has four fields only and no supplier among them, so readers must cope
 * with missing values. Its id is written out and would clash if the slice took more than twelve.
 */
const makeContracts = (suppliers: Row[]): Row[] => [
  ...suppliers.slice(0, 12).map((supplier, i) => ({
    contract_id: i + 1,
    contract_code: `CON-${2024 + (i % 3)}-${i + 1}`,
    contract_name: `Service by ${supplier.supplier_name}`,
    contractor_id: supplier.supplier_id,
    supplier_id: supplier.supplier_id,
    contract_description: i
      ? 'Yearly service and spare parts at list price.'
      : '<p>Bearings <b>within a day</b>, all else within a week.</p>',
    contract_start_date: '2026-01-01',
    contract_end_date: i ? '2027-12-31' : '0000-00-00',
    contract_lump_sum_price: String(5000 + i * 750),
    contract_location_id: 1 + i,
    contract_creation_time: '2025-11-20 10:00:00',
    contract_creator: 'E002 Martin Keller',
    base64: i ? '' : picture('part').address,
  })),
  { contract_id: 13, contract_code: 'CON-2026-13', contract_name: 'Still to be negotiated', contract_creation_time: '2026-02-02 08:15:00' },
];

export default () => {
  const suppliers = makeSuppliers();
  return { suppliers, contracts: makeContracts(suppliers) };
};
