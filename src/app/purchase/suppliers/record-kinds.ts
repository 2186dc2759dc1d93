import type { Type } from '@angular/core';
import { Contract, ContractService } from '../../services/records/contract.service';
import { Supplier, SupplierService } from '../../services/records/supplier.service';
import type { Resource } from '../../services/resource';
import type { Field, Fields } from '../../shared/form/form.component';
import type { Pickers } from '../../shared/pickers/pickers';
import type { PurchaseSettings } from '../purchase-settings';
import { rights } from '../rights';

/** A record that one page shows and another edits. */
export interface RecordKind<T extends object = any> {
  title: string;
  /** Its page below /purchase; the form and the list are called after it. */
  path: 'contracts' | 'supplier';
  right: number;
  service: Type<Resource<T>>;
  blank: Type<T>;
  code: keyof T & string;
  /** The fields, card by card; the form shows some of them only. */
  cards: (isForm: boolean, pickers: Pickers, settings: PurchaseSettings) => Fields<T>[];
  freeFields: string;
  /** A new one is shown on its page; otherwise the list tells its code. */
  opensNew: boolean;
}

export const contracts: RecordKind<Contract> = {
  title: 'CONTRACT',
  path: 'contracts',
  right: rights.contracts,
  service: ContractService,
  blank: Contract,
  code: 'contract_code',
  cards: (isForm, { supplier, location }, { currency }) => [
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
  ],
  freeFields: 'pur_contract',
  opensNew: true,
};

const role = (key: keyof Supplier, label: string): Field<Supplier> => ({ key, label, kind: 'check' });
export const suppliers: RecordKind<Supplier> = {
  title: 'SUPPLIER',
  path: 'supplier',
  right: rights.suppliers,
  service: SupplierService,
  blank: Supplier,
  code: 'supplier_code',
  cards: () => [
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
  ],
  freeFields: 'pur_supplier',
  opensNew: false,
};
