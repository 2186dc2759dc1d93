/*
 * Defines what contracts and suppliers are to the shared record pages: their pages, rights,
 * services, blank records and cards of fields. The cards function gets isForm and returns the
 * cards in the order they are shown. A card is either a plain list of fields or a function of the
 * record, used where a field depends on the record's state. Both kinds take the card for the
 * customer's own fields from one helper, with a different module name.
 */
import { inject } from '@angular/core';
import { Contract, ContractService } from '../../services/records/contract.service';
import { Supplier, SupplierService } from '../../services/records/supplier.service';
import type { Field } from '../../shared/form/field';
import { Pickers } from '../../shared/pickers/pickers';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { PurchaseSettings } from '../purchase-settings';
import { rights } from '../rights';

/** The card of the customer's own fields. */
export const ownFields = (module: string) => ({
  title: 'MENU.FREEFIELD/FREE_TABLE',
  fields: freeFields(module, { areOpen: true, others: 'text' }),
});

/**
 * The customer's own fields are on the form and on the page alike, unlike those of suppliers.
 */
export const contracts: RecordKind<Contract> = {
  title: 'CONTRACT',
  page: '/purchase/contracts',
  right: rights.contracts,
  service: ContractService,
  // A function, so that each new contract starts from an object of its own and no entries carry
  // over from the one before.
  blank: () => new Contract(),
  cards: (isForm) => {
    // These calls need an injection context, so cards must be called in one. The card function
    // below only uses the results and may run later, when the context is gone.
    const { supplier, location } = inject(Pickers);
    const { currency } = inject(PurchaseSettings);
    return [
      ({ contract_id }) => [
        { key: 'contract_code', label: 'CONTRACT_P.CODE', readonly: contract_id !== null },
        { key: 'contract_name', label: 'CONTRACT_P.NAME', required: true },
        { key: 'contractor', id: 'contractor_id', label: 'CONTRACT_P.CONTRACTOR', required: 'marked', pick: supplier },
        { key: 'location', id: 'contract_location_id', label: 'ENTITY', required: 'marked', pick: location },
        { key: 'contract_start_date', label: 'CONTRACT_P.START_DATE', kind: 'date' },
        { key: 'contract_end_date', label: 'CONTRACT_P.END_DATE', kind: 'date' },
        { key: 'contract_lump_sum_price', label: 'CONTRACT_P.LUMP_SUM_PRICE', kind: 'number', unit: currency, required: 'marked' },
        { key: 'contract_creation_time', label: 'CONTRACT_P.CREATION_TIME', kind: 'date-time', hidden: isForm },
        { key: 'contract_creator', label: 'CONTRACT_P.CREATOR', hidden: isForm },
      ],
      [{ key: 'contract_description', label: 'DESCRIPTION', kind: 'area' }],
      ownFields('pur_contract'),
    ];
  },
  toast: 'DIALOG.SUCCESSFULLY_UPDATED',
  opens: 'page',
};

/**
 * Typing the key as keyof Supplier makes a misspelt field a compile error.
 */
const role = (key: keyof Supplier, label: string): Field<Supplier> => ({ key, label, kind: 'check' });
/** Only the form has the customer's own fields here: the supplier's page shows them itself, below the contacts. */
export const suppliers: RecordKind<Supplier> = {
  title: 'SUPPLIER',
  page: '/purchase/supplier',
  right: rights.suppliers,
  service: SupplierService,
  blank: () => new Supplier(),
  // The form gets four cards and the page three, as the last is spread in only when isForm is
  // true. In the first card the code can be typed while supplier_id is null; a supplier with id 7
  // shows it read-only.
  cards: (isForm) => [
    ({ supplier_id }) => [
      { key: 'supplier_code', label: 'SUPPLIER_P.CODE', placeholder: 'OPTIONAL', readonly: supplier_id !== null },
      { key: 'supplier_name', label: 'SUPPLIER_P.NAME', required: true },
      { key: 'supplier_phone', label: 'SUPPLIER_P.CONTACTS', inputmode: 'tel' },
    ],
    [
      { key: 'supplier_addr_line_1', label: 'SUPPLIER_P.ADDRESS_LINE_1' },
      { key: 'supplier_addr_line_2', label: 'SUPPLIER_P.ADDRESS_LINE_2' },
      { key: 'supplier_post_code', label: 'SUPPLIER_P.POST_CODE' },
      { key: 'supplier_city', label: 'SUPPLIER_P.CITY' },
      { key: 'supplier_country', label: 'SUPPLIER_P.COUNTRY' },
      { key: 'supplier_website', label: 'SUPPLIER_P.WEBSITE', inputmode: 'url' },
    ],
    [
      role('supplier_is_supplier', 'SUPPLIER_P.IS_SUPPLIER'),
      role('supplier_is_manufacturer', 'SUPPLIER_P.IS_MANUFACTURER'),
      role('supplier_is_sub_contractor', 'SUPPLIER_P.IS_SUB_CONTRACTOR'),
    ],
    ...(isForm ? [ownFields('pur_supplier')] : []),
  ],
  added: ['DIALOG.SUCCESSFUL', 'DIALOG.SUCCESSFULLY_SAVED'],
};
